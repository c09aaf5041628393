import { expect, it } from 'vitest'
import { messageOf, ServiceFailure } from './failures'

it.each([
  ['the service gives', new ServiceFailure('No such bot', { status: 404 }), 'No such bot'],
  ['the service keeps back', new ServiceFailure('Server Error', { status: 500 }), 'Could not load'],
  ['the client gives', new Error('Pinned notifications cannot be deleted'), 'Pinned notifications cannot be deleted'],
  ['nobody gives', new Error(''), 'Could not load'],
  ["is the engine's", new TypeError("Cannot destructure property 'size' of 'undefined'"), 'Could not load'],
  ["is the browser's", new DOMException('The operation was aborted'), 'Could not load'],
])('shows a reason that %s or its fallback', (_, error, text) => {
  expect(messageOf(error, 'Could not load')).toBe(text)
})
