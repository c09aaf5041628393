import { describe, expect, it } from 'vitest'
import { clockText, isMaintenance, windowEnd, windowStart } from './maintenanceWindow'

describe('the maintenance window', () => {
  it.each([
    ['15:54', false],
    ['15:55', true],
    ['16:01', true],
    ['16:02', false],
  ])('holds at %s in India: %s', (time, expected) => {
    expect(isMaintenance(new Date(`2026-03-08T${time}:59+05:30`))).toBe(expected)
  })

  it('is written on a 12-hour clock', () => {
    expect(windowStart).toBe('3:55 PM')
    expect(windowEnd).toBe('4:02 PM')
    expect(clockText(0, 5)).toBe('12:05 AM')
    expect(clockText(12, 0)).toBe('12:00 PM')
  })
})
