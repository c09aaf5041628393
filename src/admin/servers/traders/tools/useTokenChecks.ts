import { reactive } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import type { TraderManager } from '@/types/traderManager'
import type { RowAction } from '@/ui/RowActions.vue'

/** Whether the token that the hub expects from a machine agrees with the one in the machine's environment file. */
export interface TokenState {
  synced: boolean
  hub: string
  env: string
  isRevealed: boolean
}

/** Checks and mends the machines' tokens. What was found out about them is kept until the screen is left. */
export function useTokenChecks() {
  const states = reactive(new Map<number, TokenState>())

  const check = useAction(({ id }: TraderManager) => remoteCall('traderManager', 'checkAuthTokenSync', { id }), {
    reads: 'each',
    failed: 'Check failed.',
    then({ synced, expected_token, env_token }, { id, name }) {
      if (typeof synced !== 'boolean') return states.delete(id)
      states.set(id, { synced, hub: expected_token ?? '', env: env_token ?? '', isRevealed: false })
      if (synced) notify('positive', `${name}: auth token is synced.`)
      else notify('warning', `${name}: auth token mismatch detected. Click sync icon again to fix.`)
    },
  })

  const sync = useAction(({ id }: TraderManager) => remoteCall('traderManager', 'syncAuthToken', { id }), {
    done: ({ message }, { name }) => message || `${name}: auth token synced.`,
    failed: 'Sync failed.',
    repeatable: true,
    then(_, { id }) {
      const state = states.get(id)
      if (state) state.synced = true
    },
  })

  /** After a failed check, it is unknown whether the tokens agree. */
  async function checkTokens(manager: TraderManager): Promise<void> {
    if (!(await check.run(manager))) states.delete(manager.id)
  }

  function tokenAction(manager: TraderManager): RowAction {
    const busy = check.isBusy(manager) || sync.isBusy(manager)
    const state = states.get(manager.id)
    if (state?.synced === false)
      return {
        name: 'Auth token mismatch — click to sync',
        icon: 'sync_problem',
        tone: 'warn',
        busy,
        run: () => sync.run(manager),
      }
    const run = () => checkTokens(manager)
    if (state) return { name: 'Auth token synced', icon: 'sync', busy, run }
    return { name: 'Check auth token sync', icon: 'sync_lock', busy, run }
  }

  return { states, tokenAction }
}
