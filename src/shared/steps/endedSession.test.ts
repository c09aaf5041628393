import { expect, test, vi } from 'vitest'
import { keepDraftsOf } from '@/shared/forms/keptDrafts'
import { endSession } from '@/shared/loads/sessionGuard'
import { tellStepUndone } from './endedSession'

const create = vi.hoisted(() => vi.fn())
vi.mock('quasar', () => ({ Notify: { create } }))

test('whoever signs in next is not told of the former person’s step, however late its answer comes', () => {
  const takeBack = vi.fn()
  create.mockReturnValue(takeBack)
  keepDraftsOf('1')
  endSession()
  tellStepUndone()
  expect(takeBack).not.toHaveBeenCalled()
  endSession()
  expect(takeBack).toHaveBeenCalledOnce()
  keepDraftsOf('2')
  tellStepUndone()
  expect(create).toHaveBeenCalledOnce()
})
