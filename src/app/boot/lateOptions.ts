/**
 * Selects whose options arrive late, as on a phone's network. The frame imports this rather than the client's start,
 * which does without the code of selects.
 */
import { useResizeObserver } from '@vueuse/core'
import { QItem, QItemSection, QMenu, QSelect } from 'quasar'
import { getCurrentInstance, h } from 'vue'
import { changeSetup } from './kitSetup'

const nothing = () =>
  h(QItem, { dense: true }, () =>
    h(QItemSection, { class: 'muted', role: 'alert' }, () => 'Nothing to choose from yet'),
  )

// A select opens before it has options, and lists them as they arrive. Without a slot for that time, Quasar would ignore
// the press, and on a phone open a box that stays empty.
changeSetup(QSelect, (setup) => (props, context) => {
  const slots = new Proxy(context.slots, {
    get: (own, name) => Reflect.get(own, name) ?? (name === 'no-option' ? nothing : undefined),
  })
  return setup(props, { ...context, slots })
})

// An open menu finds room anew when its content grows. Otherwise a long list would end below the screen.
changeSetup(QMenu, (setup) => (props, context) => {
  const render = setup(props, context)
  const menu = getCurrentInstance()?.proxy as QMenu | null
  useResizeObserver(
    () => menu?.contentEl as HTMLElement | undefined,
    () => requestAnimationFrame(() => menu?.updatePosition()),
  )
  return render
})
