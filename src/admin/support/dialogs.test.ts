import { flushPromises, mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { isRecord } from '@/shared/answers/rows'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { fakeService, Refusal, type SentRequest } from '@/testing/fakeService'
import FieldSet from '@/ui/FieldSet.vue'
import FormDialog from '@/ui/FormDialog.vue'
import SupportEditUserDialog from './SupportEditUserDialog.vue'
import SupportNewChatDialog from './SupportNewChatDialog.vue'
import SupportPage from './SupportPage.vue'
import { useUserEditor } from './useUserEditor'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))
const global = {
  stubs: {
    FormDialog: { props: ['canSave'], emits: ['submit'], template: '<div><slot /></div>' },
    FieldSet: true,
    SearchSelect: true,
    QInput: true,
  },
}

/** Stands in for what the kit knows of the window's size. */
const QUASAR = { _q_: { screen: { gt: { sm: true } } } }

beforeEach(() => {
  vi.mocked(notify).mockClear()
  vi.spyOn(console, 'error').mockReturnValue()
})

const reload = () => Promise.resolve(true)

type Search = (text: string, chosen: unknown, signal: AbortSignal) => Promise<unknown>

it.each([
  ['opens once the user has loaded', 7, true],
  ['stays closed when another conversation was chosen meanwhile', 8, false],
])('the editor of a user %s', async (_, chosenUser, expected) => {
  const user = { id: 7, name: 'Abcde', email: 'a@orvixbot.example' }
  const answer = deferred<unknown>()
  fakeService(() => answer.promise)
  const { edit, isOpen } = useUserEditor((userId) => userId === chosenUser)
  const editing = edit(user)
  answer.resolve({ data: user })
  await editing
  expect(isOpen.value).toBe(expected)
})

it('searches users from two characters on', async () => {
  const sent = fakeService(() => ({ data: [{ id: 7, name: 'Abcde', email: 'a@orvixbot.example' }] }))
  const dialog = mount(SupportNewChatDialog, { props: { modelValue: true, reload }, global })
  const search = dialog.getComponent({ name: 'SearchSelect' }).props('search') as Search
  const { signal } = new AbortController()
  expect(await search('a', null, signal)).toEqual([])
  expect(await search('ab', null, signal)).toEqual([{ value: 7, label: 'Abcde', caption: 'a@orvixbot.example' }])
  expect(sent.map(({ params }) => params)).toEqual([{ q: 'ab', limit: 10 }])
})

it('starts a chat without the fields that were left blank, and stays open when the service refuses', async () => {
  const replies: unknown[] = [new Refusal(422, { message: 'The user is locked' }), { data: { id: 5 } }]
  const sent: SentRequest[] = fakeService(() => replies.shift())
  const user = { id: 7, name: 'Meera', email: 'm@orvixbot.example' }
  const dialog = mount(SupportNewChatDialog, { props: { modelValue: true, user, reload }, global })
  const [subject, message] = dialog.findAllComponents({ name: 'QInput' })
  subject?.vm.$emit('update:modelValue', '  ')
  message?.vm.$emit('update:modelValue', ' Hello ')
  const form = dialog.getComponent(FormDialog)
  form.vm.$emit('submit')
  await flushPromises()
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'The user is locked')
  expect(dialog.emitted('update:modelValue')).toBeUndefined()
  form.vm.$emit('submit')
  await flushPromises()
  expect(sent.map(({ body }) => body)).toEqual(Array(2).fill({ user_id: 7, message: 'Hello' }))
  expect(dialog.emitted('started')).toEqual([[{ id: 5 }]])
})

it('saves the names of its own user, keeps an unusual role, and sends a password only where one was typed', async () => {
  const user = { id: 9, name: 'Old', email: 'o@orvixbot.example', role: '2' }
  const sent: unknown[] = []
  fakeService(({ body }) => {
    if (isRecord(body) && body.method === 'getUser') return { data: user }
    sent.push(body)
    return { success: true }
  })
  const dialog = mount(SupportEditUserDialog, { props: { modelValue: true, user }, global })
  const fields = dialog.getComponent(FieldSet)
  expect(
    fields
      .props('fields')
      .find(({ name }) => name === 'role')
      ?.options?.at(-1),
  ).toEqual({ label: '2', value: 2 })
  const save = async (changes: object) => {
    fields.vm.$emit('update:modelValue', changes)
    dialog.getComponent(FormDialog).vm.$emit('submit')
    await flushPromises()
  }
  await save({ name: 'New' })
  await save({ password: 'secret-enough' })
  const data = { userId: 9, name: 'New', email: 'o@orvixbot.example', role: 2 }
  expect(sent).toEqual([
    { method: 'updateUser', data },
    { method: 'updateUser', data: { ...data, password: 'secret-enough' } },
  ])
  expect(dialog.emitted('saved')?.[0]).toEqual([9, { name: 'New', email: 'o@orvixbot.example' }])
})

it.each([
  [false, { modelValue: true, user: { id: 7, name: 'Meera', email: '' } }],
  [true, { modelValue: true, user: undefined }],
])('begins the chat that the address asks for, unless another is being written: %s', async (isWriting, shown) => {
  const late = deferred<unknown>()
  fakeService(({ body }) => (isRecord(body) && body.method === 'getUser' ? late.promise : { data: [] }))
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  await router.push('/?action=new&userId=7')
  const stubs = {
    FullPage: { template: '<div><slot /></div>' },
    DeskChat: true,
    LoadState: true,
    QBtn: true,
    ConversationPane: { name: 'ConversationPane', emits: ['new'], template: '<i />' },
    SupportNewChatDialog: { name: 'SupportNewChatDialog', props: ['modelValue', 'user'], template: '<i />' },
  }
  const page = mount(SupportPage, { global: { plugins: [createPinia(), router], provide: QUASAR, stubs } })
  if (isWriting) page.getComponent(stubs.ConversationPane).vm.$emit('new')
  late.resolve({ data: { id: 7, name: 'Meera' } })
  await flushPromises()
  expect(page.getComponent(stubs.SupportNewChatDialog).props()).toEqual(shown)
  page.unmount()
})
