import type { Duty } from '../operations/programs'

/** Trouble in the logs, with the assistant's view of it. */
export interface Trouble {
  severity: 'critical' | 'error' | 'warning'
  text: string
  review: string
  fix: string
}

/** Lines that are written while all goes well. */
export const USUAL: Record<Duty, readonly string[]> = {
  feed: ['Quotes of NIFTY 50 stored', 'Quotes of BANK NIFTY stored', 'Quotes of SENSEX stored', 'Option chain stored'],
  open: ['Bot looked at: no entry', 'Bot looked at: entry within reach', 'Order sent to the broker', 'Order filled'],
  close: ['Position looked at: held', 'Stop moved up', 'Order to close sent', 'Position closed'],
  telegram: ['Message delivered', 'Command /status answered', 'No new messages'],
  jobs: ['Job taken', 'Job done', 'Cache renewed', 'Mail handed over'],
}

export const TROUBLES: Record<Duty, readonly Trouble[]> = {
  feed: [
    {
      severity: 'warning',
      text: 'Quotes of SENSEX are 14 seconds old',
      review: 'The exchange sent nothing for three intervals. Bots on SENSEX waited meanwhile.',
      fix: 'None is needed while it happens rarely. Otherwise reconnect the feed.',
    },
    {
      severity: 'error',
      text: 'Connection to the market feed was lost: reset by the other side',
      review: 'The provider closed the connection. It was open again after two seconds.',
      fix: 'Wait longer before each further try, so that the provider does not turn the client away.',
    },
  ],
  open: [
    {
      severity: 'error',
      text: 'Order refused by the broker: margin of ₹12,480.00 is missing',
      review: 'The account had less money than the bot was allowed to use.',
      fix: "Compare the bot's budget with the account's margin before an order is sent.",
    },
    {
      severity: 'critical',
      text: 'Deadlock found when trying to get lock; the transaction was rolled back (trades)',
      review: 'Two workers changed the same two rows in a different order.',
      fix: 'Lock the rows in the order of their ids.',
    },
  ],
  close: [
    {
      severity: 'error',
      text: 'The broker did not answer within 20 seconds; the order is looked up',
      review: 'The order had reached the broker. Its state was read from the order book.',
      fix: 'None: the order was not sent twice.',
    },
    {
      severity: 'warning',
      text: 'Price of the closing order lies 1.8 % away from the last quote',
      review: 'The contract was hardly traded in this minute.',
      fix: 'Use a limit for contracts with few trades.',
    },
  ],
  telegram: [
    {
      severity: 'warning',
      text: 'Too many messages: the next one waits for 3 seconds',
      review: 'Daily reports went out all at once.',
      fix: 'Spread the reports over some minutes.',
    },
  ],
  jobs: [
    {
      severity: 'error',
      text: 'Mail was not delivered: mailbox unavailable',
      review: 'The address of the user no longer exists.',
      fix: 'Mark the address, and ask the user for another one at the next visit.',
    },
    {
      severity: 'warning',
      text: 'A job took 48 seconds of the 60 that it may take',
      review: 'The report covers a year and is made in one piece.',
      fix: 'Make the report month by month.',
    },
  ],
}

export const stoppedAs = (name: string, queue: string): Trouble => ({
  severity: 'critical',
  text: `${name} was stopped: nothing takes the jobs of ${queue}`,
  review: 'All processes of the program ended at the same time, as they do when somebody stops it.',
  fix: 'Start the program again, and see its queue shrink.',
})
