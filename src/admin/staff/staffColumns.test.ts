import { expect, it } from 'vitest'
import { firstErrorMessage, ServiceFailure } from '@/shared/answers/failures'
import type { UserRecord } from '@/types/user'
import { cellText, cellTone } from '@/ui/columns'
import { staffColumns } from './staffColumns'

const cell = (name: string, staff: Partial<UserRecord>) => {
  const column = staffColumns.find((one) => one.name === name)
  return column && [cellText(column, { id: 1, ...staff }), cellTone(column, { id: 1, ...staff })]
}

it('says how an account stands: locked before anything else', () => {
  expect(cell('status', { status: 'approved', locked: true })).toEqual(['Locked', 'loss'])
  expect(cell('status', { status: 'pending' })).toEqual(['Pending', 'warn'])
  expect(cell('status', { status: '' })).toEqual(['Unknown', 'profit'])
  expect(cell('status', { status: 'frozen' })).toEqual(['Frozen', undefined])
})

it('tells a login that never was from one that cannot be read', () => {
  expect(cell('last_login_at', { last_login_at: null })?.[0]).toBe('Never')
  expect(cell('last_login_at', { last_login_at: 'soon' })?.[0]).toBe('—')
  expect(cell('last_login_at', { last_login_at: '2026-03-05T04:07:00Z' })?.[0]).toBe('5 Mar, 09:37 am')
})

it('shows the first of several messages alone', () => {
  const textOf = (body: object) => firstErrorMessage(new ServiceFailure('422', { status: 422, body }), 'Failed')
  expect(textOf({ message: 'Two faults', errors: { email: ['Taken', 'Too long'], name: ['Missing'] } })).toBe('Taken')
  expect(textOf({ message: 'Two faults', errors: { email: [] } })).toBe('Two faults')
  expect(textOf({})).toBe('Failed')
})
