import { promiseTimeout, tryOnScopeDispose } from '@vueuse/core'
import { remoteCall } from '@/app/remoteCall'
import { notify } from '@/shared/steps/notify'
import { endReload, reloadable } from '@/shared/steps/reloads'
import { useAction } from '@/shared/steps/useAction'
import type { TraderManager } from '@/types/traderManager'
import type { RowAction } from '@/ui/RowActions.vue'
import { SERVER_PATIENCE } from '../widgets/patience'
import { REBOOT, REPLOY, START, STOP, type ServerAction } from './serverActions'

/** Loads the list again once it can show the effect of a step. Until then the machine takes no further step. */
function useLaterReload(reload: () => Promise<boolean>) {
  const { load, reload: later } = reloadable(
    async (delay: number) => {
      await promiseTimeout(delay)
      return reload()
    },
    [0],
  )
  tryOnScopeDispose(() => endReload(later))
  return load
}

/** Lists the last buttons of a machine's card. They depend on whether its server is rented and running. */
export function useServerActions(reload: () => Promise<boolean>, edit: (manager: TraderManager) => void) {
  const reloadAfter = useLaterReload(reload)

  function useServerAction({ method, icon, name, ask, begins, done, failed, reloadsAfter }: ServerAction) {
    const { run, isBusy } = useAction(
      async ({ id }: TraderManager) => {
        if (begins) notify('info', begins)
        try {
          return await remoteCall('traderManager', method, { trader_manager_id: id }, SERVER_PATIENCE)
        } catch (error) {
          void reloadAfter(reloadsAfter)
          throw error
        }
      },
      {
        ask: (manager) => ask(manager.name),
        done,
        failed,
        record: 'trader manager',
        shows: reload,
        then: () => reloadAfter(reloadsAfter),
      },
    )
    return (manager: TraderManager): RowAction => ({ name, icon, busy: isBusy(manager), run: () => run(manager) })
  }
  const start = useServerAction(START)
  const whileRunning = [REPLOY, REBOOT, STOP].map(useServerAction)

  const status = useAction(
    ({ id }: TraderManager) => remoteCall('traderManager', 'cloudStatus', { trader_manager_id: id }),
    {
      reads: 'each',
      failed: 'The status could not be refreshed.',
      then({ is_online }) {
        notify('info', `Status: ${is_online ? 'Online' : 'Offline'}`)
        void reload()
      },
    },
  )

  const termination = useAction(
    ({ id }: TraderManager) => remoteCall('traderManager', 'cloudDestroy', { trader_manager_id: id }, SERVER_PATIENCE),
    {
      ask: ({ name }) => ({
        title: 'Terminate Cloud Instance',
        message: `Terminate the VPS for "${name}"? This will destroy the cloud instance and delete the manager.`,
        ok: 'Terminate',
        danger: true,
      }),
      done: 'Cloud instance terminated.',
      failed: 'Failed to terminate cloud instance.',
      record: 'trader manager',
      shows: reload,
    },
  )

  const removal = useAction(({ id }: TraderManager) => remoteCall('traderManager', 'destroy', { id }), {
    ask: ({ name }) => ({ title: 'Delete Trader Manager', message: `Delete "${name}"?`, ok: 'Delete', danger: true }),
    done: 'Trader manager deleted.',
    failed: 'Failed to delete trader manager.',
    record: 'trader manager',
    shows: reload,
  })

  return (manager: TraderManager): RowAction[] => {
    const action = ({ run, isBusy }: typeof removal) => ({ busy: isBusy(manager), run: () => run(manager) })
    const terminate = { name: 'Terminate', icon: 'cloud_off', tone: 'loss' as const, ...action(termination) }
    if (!manager.cloud_instance)
      return [
        { name: 'Edit', icon: 'edit', run: () => edit(manager) },
        { name: 'Delete', icon: 'delete', tone: 'loss', ...action(removal) },
      ]
    if (manager.cloud_instance.status !== 'running') return [start(manager), terminate]
    return [
      { name: 'Refresh', icon: 'cloud_sync', ...action(status) },
      ...whileRunning.map((offer) => offer(manager)),
      terminate,
    ]
  }
}
