/** A document that staff read, and may be able to write. */
export interface StaffDocument {
  title: string
  content: string
  updatedAt: number
}

const WORKFLOW = `# How trading runs

What happens between the market's opening and its close, and where it goes wrong.

## From a signal to an order

1. The market feed brings a price each second.
2. A bot's strategy reads the last ten minutes and decides.
3. The order manager of the user sends the order to the broker.
4. The broker's answer becomes a trade.

## Known faults

### A late feed

When the feed is late by more than **five seconds**, strategies decide on old prices. They have to wait instead.

### Orders that the broker refuses

| Reason | What to do |
| --- | --- |
| Too little margin | Lower the lots of the bot |
| The session has ended | Connect the broker again |
| The contract is frozen | Wait for the exchange |

## What to improve

- Read the index and the option from the same second.
- Write the CLOSE log before the position is marked as closed.
- Keep one connection for each broker instead of one for each user.

## Before a change goes live

Run the last thirty trading days with it, and compare:

\`\`\`
net result, win rate, longest loss, orders refused
\`\`\`
`

const skill = (title: string, about: string, rules: readonly string[], example: string) => `# ${title}

${about}

## Rules

${rules.map((rule) => `- ${rule}`).join('\n')}

## Example

${example}

## What it doesn't do

It gives no advice on money, and it names no user.
`

const SKILLS: readonly [file: string, title: string, content: string][] = [
  [
    'trade-review',
    'Trade Review',
    skill(
      'Trade Review',
      'How a closed trade is read, and what is said of it.',
      [
        'Begin with the entry, then the close.',
        'Name the condition that closed the trade.',
        'Three sentences at most.',
      ],
      'The price had risen for eight minutes when the bot bought. It sold when half of the gain was gone.',
    ),
  ],
  [
    'support',
    'Support Answers',
    skill(
      'Support Answers',
      'How a question of a user is answered.',
      ['Say what happened before saying why.', 'Link the screen that helps.', 'Ask one question at a time.'],
      'Your broker ended the session at 06:00. Connect it again under Settings, and your bots go on.',
    ),
  ],
  [
    'market-notes',
    'Market Notes',
    skill(
      'Market Notes',
      'How a day on the market is summed up for staff.',
      ['Figures first.', 'Compare with the last five days.', 'Tell which index moved most.'],
      'Bank Nifty moved by 1.2 percent, twice as far as on the days before.',
    ),
  ],
]

export function usualDocuments(now: number) {
  const updatedAt = now - 3 * 86_400_000
  return {
    workflow: { title: 'Workflow Analysis', content: WORKFLOW, updatedAt } as StaffDocument,
    skills: new Map<string, StaffDocument>(
      SKILLS.map(([file, title, content]) => [file, { title, content, updatedAt }]),
    ),
  }
}
