/**
 * Selects whose options arrive late, as on a phone's network. The frame imports this rather than the client's start,
 * which does without the code of selects.
 */
import { useResizeObserver } from '@vueuse/core'
import { QItem, QItemSection, QMenu, QSelect } from 'quasar'
import { getCurrentInstance, h, type SetupContext } from 'vue'

/** What Quasar's components are made of, which their types don't tell. */
interface Component {
  setup: (props: object, context: SetupContext) => unknown
}
const select = QSelect as unknown as Component
const menu = QMenu as unknown as Component
const { setup: setUpSelect } = select
const { setup: setUpMenu } = menu

const nothing = () =>
  h(QItem, { dense: true }, () =>
    h(QItemSection, { class: 'muted', role: 'alert' }, () => 'Nothing to choose from yet'),
  )

/**
 * Lets a select open before it has options, which it then lists as they arrive. Without this slot Quasar would ignore
 * the press, and on a phone open a box that stays empty.
 */
select.setup = (props, context) => {
  const slots = new Proxy(context.slots, {
    get: (own, name) => Reflect.get(own, name) ?? (name === 'no-option' ? nothing : undefined),
  })
  return setUpSelect(props, { ...context, slots })
}

/** Lets an open menu find room anew when its content grows. Otherwise a long list would end below the screen. */
menu.setup = (props, context) => {
  const render = setUpMenu(props, context)
  const opened = getCurrentInstance()?.proxy as QMenu | null
  useResizeObserver(
    () => opened?.contentEl as HTMLElement | undefined,
    () => requestAnimationFrame(() => opened?.updatePosition()),
  )
  return render
}
