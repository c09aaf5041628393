import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import ChatButtons from './ChatButtons.vue'
import ChatComposer from './ChatComposer.vue'
import ChatFiles from './ChatFiles.vue'
import { messageDays } from './messageDays'

const global = {
  provide: { _q_: { platform: { is: { desktop: true } } } },
  stubs: { QIcon: true, QSpinner: true, QBtn: true, QDialog: true, QInput: { template: '<textarea />' } },
}

const rows = [
  [
    { text: 'Yes', callback: 'yes' },
    { text: 'Guide', url: '/faq', callback: 'no' },
  ],
  [{ text: 'Bad', url: 'javascript:alert(1)' }, { text: 'Neither' }, { text: 'Call', url: 'tel:+911' }],
]

it('shows links before answers, safe ones alone, and takes each answer once', async () => {
  const press = vi.fn()
  const buttons = mount(ChatButtons, { props: { rows, onPress: press }, global })
  expect(buttons.findAll('a, button').map((one) => one.text())).toEqual(['Guide', 'Yes', 'Call'])
  expect(buttons.findAll('a').map((link) => [link.attributes('href'), link.attributes('rel')])).toEqual([
    ['/faq', 'noopener noreferrer'],
    ['tel:+911', 'noopener noreferrer'],
  ])
  const answer = buttons.get('button')
  await answer.trigger('click')
  await answer.trigger('click')
  expect(press.mock.calls).toEqual([['yes']])
  expect(mount(ChatButtons, { props: { rows }, global }).findAll('button')).toHaveLength(0)
})

it.each([
  ['Scan.PNG', 'https://files.example/1', 'img'],
  ['report.pdf', 'https://files.example/2', 'a'],
  ['png', '/files/3', 'a'],
  ['photo.jpg', 'data:text/html,x', 'span'],
  ['photo\u202egpj.exe', 'https://files.example/4', 'a[download="photogpj.exe"]'],
])('shows the file %s at %s as %s', (original_name, url, tag) => {
  const files = mount(ChatFiles, { props: { files: [{ original_name, url }] }, global })
  expect(files.find(`li ${tag}`).exists()).toBe(true)
  expect(files.findAll('li a, li img')).toHaveLength(tag === 'span' ? 0 : 1)
})

it('sends on Enter alone, and only what can be sent', async () => {
  const props = { modelValue: 'Hi', canSend: true, label: 'Message', placeholder: '' }
  const composer = mount(ChatComposer, { props, global })
  const press = (how = {}) => composer.get('textarea').trigger('keydown', { key: 'Enter', ...how })
  await press({ shiftKey: true })
  await press({ isComposing: true })
  await press({ keyCode: 229 })
  expect(composer.emitted('send')).toBeUndefined()
  await press()
  await composer.setProps({ sending: true })
  await press()
  await composer.setProps({ sending: false, canSend: false })
  await press()
  expect(composer.emitted('send')).toHaveLength(1)
})

it('groups messages below their days, in the order in which the days first occur', () => {
  const now = new Date('2026-03-10T12:00:00')
  const times = ['2026-03-10T09:00:00', '2026-03-09T23:59:00', '', '2026-03-10T10:00:00', '2025-12-31T10:00:00']
  const days = messageDays(
    times.map((created_at) => ({ created_at })),
    now,
  )
  expect(days.map(({ label, messages }) => [label, messages.length])).toEqual([
    ['Today', 2],
    ['Yesterday', 1],
    ['', 1],
    [expect.stringMatching(/2025/), 1],
  ])
})
