import type { SetupContext } from 'vue'

type Setup<Props> = (props: Props, context: SetupContext) => unknown

/**
 * Lets one of Quasar's components do something more, or something else, as it is set up. Every use of it has that then,
 * the kit's own included. Components are records with a `setup`, which Quasar's types don't tell.
 */
export function changeSetup<Props = object>(component: object, change: (setup: Setup<Props>) => Setup<Props>): void {
  const record = component as { setup: Setup<Props> }
  record.setup = change(record.setup)
}
