import { effectScope, nextTick } from 'vue'
import { expect, test } from 'vitest'
import { useZoomGestures } from './useZoomGestures'

test.each([
  ['a notch of the wheel with Ctrl', { ctrlKey: true, deltaY: -100 }, 1, 1],
  ['a pinch on a pad, in a few steps', { ctrlKey: true, deltaY: -2.5 }, 20, 5],
  ['the wheel alone', { deltaY: -100 }, 3, 0],
])('after %s the chart hears of as much as it is to zoom by', async (_, turn, events, expected) => {
  const box = document.createElement('div')
  const canvas = document.createElement('canvas')
  box.append(canvas)
  let heard = 0
  canvas.addEventListener('wheel', () => heard++)
  const scope = effectScope()
  scope.run(() => useZoomGestures(() => box))
  await nextTick()
  for (let count = 0; count < events; count++) {
    canvas.dispatchEvent(Object.assign(new Event('wheel', { bubbles: true }), turn))
  }
  scope.stop()
  expect(heard).toBe(expected)
})
