import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { Fragment, h, nextTick } from 'vue'
import { translatedTextsBoot } from './translatedTexts'

translatedTextsBoot()
afterEach(() => void vi.useRealTimers())

function showFigures(...parts: string[]) {
  const partOf = (part: string) => {
    if (part.startsWith('+')) return h('b', { key: part[1] }, part)
    return part.startsWith('#') ? h(Fragment, { key: part }, [part]) : part
  }
  const Figures = ({ parts }: { parts: string[] }) => h('p', parts.map(partOf))
  Figures.props = ['parts']
  const page = mount(Figures, { props: { parts }, attachTo: document.body })
  return { page, show: (...parts: string[]) => page.setProps({ parts }) }
}

/** Asks for the translations of all texts, as Chrome does, and returns what later puts them in their places. */
function askFor(page: Element, replace = (text: Text, translation: Element) => text.replaceWith(translation)) {
  const texts: [Text, string][] = []
  const walker = document.createTreeWalker(page, NodeFilter.SHOW_TEXT)
  while (walker.nextNode()) {
    const text = walker.currentNode as Text
    texts.push([text, text.data.toUpperCase()])
  }
  return async () => {
    for (const [text, translated] of texts) {
      const translation = document.createElement('font')
      translation.textContent = translated
      replace(text, translation)
    }
    await nextTick()
  }
}

test('a translated page shows new figures, and new parts in their places', async () => {
  const { page, show } = showFigures('profit 5', '+1', 'today')
  await askFor(page.element)()
  expect(page.text()).toBe('PROFIT 5+1TODAY')
  await show('profit 6', '+1', 'today')
  expect(page.text()).toBe('profit 6+1TODAY')
  await show('profit 6', '+1', '+2', 'today')
  expect(page.text()).toBe('profit 6+1+2today')
  await askFor(page.element)()
  await show('+1')
  expect(page.text()).toBe('+1')
})

test('texts that change places do not stay behind', async () => {
  const { page, show } = showFigures('#1', '#2')
  await askFor(page.element)()
  await show('#2', '#1')
  expect(page.text()).toBe('#2#1')
})

test('a translation of what stood there before does not stay', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const { page, show } = showFigures('profit 5', 'today')
  const putFirst = askFor(page.element)
  await show('profit 6', 'today')
  const putSecond = askFor(page.element)
  await show('profit 7', 'today')
  await putFirst()
  expect(page.text()).toBe('profit 7TODAY')
  await putSecond()
  vi.runAllTimers()
  expect(page.text()).toBe('profit 7TODAY')
})

test('a translation that arrives twice does not bring back what stood there before', async () => {
  const { page, show } = showFigures('profit 5', 'today')
  const putFirst = askFor(page.element)
  const putSecond = askFor(page.element)
  await putFirst()
  await show('profit 6', 'today')
  await putSecond()
  expect(page.text()).toBe('profit 6TODAY')
})

test('no figure stands twice where the other language orders the words anew', async () => {
  const { page, show } = showFigures('profit', '+1', 'today')
  const figure = page.get('b').element
  await askFor(page.element, (text, translation) => {
    // The figure's element stays empty: a copy with the translation stands in the last text's.
    if (text.data === 'today') translation.append(Object.assign(document.createElement('b'), { textContent: '+1' }))
    if (text.parentNode === figure) translation.textContent = ''
    text.replaceWith(translation)
  })()
  expect(page.text()).toBe('PROFITTODAY+1')
  await show('profit', '+12', 'today')
  expect(page.text()).toBe('profit+12today')
})

test('no figure stands twice where one translation holds the words of two texts', async () => {
  const { page, show } = showFigures('3', ' losses', ' today')
  await askFor(page.element, (text, translation) => {
    if (text.data === '3') translation.textContent = '3 LOSSES'
    if (text.data === ' losses') translation.textContent = ''
    text.before(translation)
    text.remove()
  })()
  expect(page.text()).toBe('3 LOSSES TODAY')
  await show('3', ' gains', ' today')
  expect(page.text()).toBe('3 gains today')
})

test('texts that Edge has moved into an element change and stay', async () => {
  const { page, show } = showFigures('profit 5', 'today')
  const moveAll = () =>
    askFor(page.element, (text, translation) => {
      const translated = translation.textContent
      translation.textContent = ''
      text.before(translation)
      translation.append(text)
      text.data = translated
    })()
  await moveAll()
  expect(page.element.innerHTML).toBe('<font>PROFIT 5</font><font>TODAY</font>')
  await show('profit 6', '+1', 'today')
  expect(page.text()).toBe('profit 6+1TODAY')
  await moveAll()
  expect(page.element.innerHTML).toContain('<font>PROFIT 6</font>')
})

test('new parts find their places beside those that Edge has moved along with a text', async () => {
  const { page, show } = showFigures('profit 5', '+1', 'today')
  const translation = document.createElement('font')
  const parts = [...page.element.childNodes]
  page.element.prepend(translation)
  translation.append(...parts)
  await nextTick()
  await show('profit 5', '+2', '+1', 'today')
  expect(page.text()).toBe('profit 5+2+1today')
})
