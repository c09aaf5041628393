import { expect, it } from 'vitest'
import { messageOf, ServiceFailure } from './failures'

it.each([
  ['with a reason from the service', new ServiceFailure('No such bot', { status: 404 }), 'No such bot'],
  ['whose reason the service keeps back', new ServiceFailure('Server Error', { status: 500 }), 'Could not load'],
  [
    'with a reason from the client',
    new Error('Pinned notifications cannot be deleted'),
    'Pinned notifications cannot be deleted',
  ],
  ['without any reason', new Error(''), 'Could not load'],
  [
    "of the browser's script engine",
    new TypeError("Cannot destructure property 'size' of 'undefined'"),
    'Could not load',
  ],
  ['of the browser itself', new DOMException('The operation was aborted'), 'Could not load'],
])('finds the text that users see for an error %s', (_, error, text) => {
  expect(messageOf(error, 'Could not load')).toBe(text)
})
