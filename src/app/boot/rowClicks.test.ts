import { expect, it, vi } from 'vitest'
import { rowClicksBoot } from './rowClicks'

rowClicksBoot()

it('keeps the second half of a double click from the row that has moved under the pointer', () => {
  document.body.innerHTML = `
    <table><tbody><tr><td><button>Stop A</button></td></tr><tr><td><button>Stop B</button></td></tr></tbody></table>
    <nav><button>2</button></nav>`
  const [stopA, stopB, page] = [...document.querySelectorAll('button')]
  const clicked = vi.fn()
  document.body.addEventListener('click', ({ target }) => clicked((target as Element).textContent))
  const click = (target?: Element, at: { x?: number; detail?: number } = {}) => {
    const { x = 10, detail = 1 } = at
    const event = new MouseEvent('click', { bubbles: true, clientX: x, clientY: 10, detail })
    target?.dispatchEvent(event)
  }

  click(stopA)
  click(stopB)
  click(stopB, { x: 90 })
  click(stopA, { x: 90, detail: 0 })
  click(page)
  click(page)
  expect(clicked.mock.calls.flat()).toEqual(['Stop A', 'Stop B', 'Stop A', '2', '2'])
})
