import { QBtn } from 'quasar'
import { cloneVNode, type VNode } from 'vue'
import { changeSetup } from './kitSetup'

/** Lets screen readers, too, tell that a button takes no press while it shows a spinner. */
export function busyButtonsBoot(): void {
  changeSetup<{ loading?: boolean | null }>(QBtn, (setup) => (props, context) => {
    const draw = setup(props, context) as () => VNode
    return () => (props.loading ? cloneVNode(draw(), { 'aria-disabled': 'true' }) : draw())
  })
}
