import { answersOnAccounts } from './accountQuestions'
import { answersOnTrading } from './tradingQuestions'

export interface Question {
  question: string
  /** The first line of a list leads to the others. */
  answer: string | readonly string[]
}

export interface QuestionGroup {
  id: string
  title: string
  icon: string
  questions: readonly Question[]
}

export const QUESTIONS: readonly QuestionGroup[] = [...answersOnTrading, ...answersOnAccounts]

const linesOf = ({ answer }: Question) => (typeof answer === 'string' ? [answer] : answer)

/** Finds the questions that hold a text, in themselves or in their answers. */
export function matching(groups: readonly QuestionGroup[], text: string): readonly QuestionGroup[] {
  if (!text.trim()) return groups
  const wanted = text.toLowerCase()
  const holds = (line: string) => line.toLowerCase().includes(wanted)
  return groups
    .map((group) => ({
      ...group,
      questions: group.questions.filter((entry) => [entry.question, ...linesOf(entry)].some(holds)),
    }))
    .filter(({ questions }) => questions.length)
}
