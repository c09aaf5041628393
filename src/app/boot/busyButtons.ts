import { QBtn } from 'quasar'
import { cloneVNode, type SetupContext, type VNode } from 'vue'

/** What Quasar's button is made of, which its type doesn't tell. */
interface Button {
  setup: (props: { loading?: boolean | null }, context: SetupContext) => () => VNode
}

/** Lets screen readers, too, tell that a button takes no press while it shows a spinner. */
export function busyButtonsBoot(): void {
  const button = QBtn as unknown as Button
  const { setup } = button
  button.setup = (props, context) => {
    const draw = setup(props, context)
    return () => (props.loading ? cloneVNode(draw(), { 'aria-disabled': 'true' }) : draw())
  }
}
