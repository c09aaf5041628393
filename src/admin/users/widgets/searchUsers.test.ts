import { expect, it } from 'vitest'
import { isRecord } from '@/shared/answers/rows'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { UserRecord } from '@/types/user'
import { countUsers, userChoice, userSearch } from './searchUsers'

it.each<[UserRecord, string, string]>([
  [{ id: 7, name: 'Meera', userName: 'mk', email: 'm@a.example' }, 'Meera', 'Meera'],
  [{ id: 7, name: '', userName: 'mk', userEmail: 'm@a.example' }, 'mk', 'mk'],
  [{ id: 7, email: 'm@a.example' }, 'User #7', 'm@a.example'],
  [{ id: 7 }, 'User #7', 'User #7'],
])('%j is offered as "%s", or as "%s" where an address names too', (user, label, byEmail) => {
  const choice = userChoice(user)
  expect(choice.label).toEqual(label)
  expect(userChoice(user, { byEmail: true }).label).toEqual(byEmail)
  expect(choice.caption).toBe(user.email ?? user.userEmail ?? '')
})

it('asks the service for who fits, and names those who are chosen already', async () => {
  const sent = fakeService(({ body }) => {
    if (!isRecord(body) || body.method === 'userList') return { data: [{ id: 1, name: 'Asha' }, null] }
    return body.userId === 4711 ? { data: { id: 4711, name: 'Meera' } } : new Refusal(404)
  })
  const search = userSearch({ scope: 'relevant' })
  const names = async (text: string, chosen?: unknown) => (await search(text, chosen)).map(({ label }) => label)
  expect(await names(' ash ', [4711])).toEqual(['Asha'])
  expect(sent.map(({ body }) => body)).toMatchObject([{ method: 'userList', search: 'ash', scope: 'relevant' }])
  expect(await names('', [4711, 1, 9])).toEqual(['Meera', 'Asha'])
  expect(await names('', 4711)).toEqual(['Meera', 'Asha'])
})

it.each([
  [{ data: [{ id: 1 }], meta: { total: '5014' } }, 5014],
  [{ data: [{ id: 1 }] }, null],
])('counts the users in %j', async (answer, count) => {
  fakeService(() => answer)
  expect(await countUsers()).toBe(count)
})
