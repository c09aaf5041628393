import { expect, it } from 'vitest'
import type { UserRecord } from '@/types/user'
import { userChoice } from './useUserChoices'

it.each<[UserRecord, string, string]>([
  [{ id: 7, name: 'Meera', userName: 'mk', email: 'm@a.example' }, 'Meera', 'Meera'],
  [{ id: 7, name: '', userName: 'mk', userEmail: 'm@a.example' }, 'mk', 'mk'],
  [{ id: 7, email: 'm@a.example' }, 'User #7', 'm@a.example'],
  [{ id: 7 }, 'User #7', 'User #7'],
])('%j is offered as "%s", or as "%s" where an address names too', (user, label, byEmail) => {
  const choice = userChoice(user)
  expect([choice.label, userChoice(user, { byEmail: true }).label]).toEqual([label, byEmail])
  expect(choice.words).toContain('7')
  expect(choice.caption).toBe(user.email ?? user.userEmail ?? '')
})
