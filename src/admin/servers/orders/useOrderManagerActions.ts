import { reactive } from 'vue'
import { remoteCall, resultOf } from '@/app/remoteCall'
import { always } from '@/shared/answers/failures'
import type { Loaded } from '@/shared/loads/useLoad'
import { notify } from '@/shared/steps/notify'
import { useAction } from '@/shared/steps/useAction'
import type { HealthCheck, OrderManager } from '@/types/orderManager'
import type { RowAction } from '@/ui/RowActions.vue'
import { readNow, type Reading } from '../card/readings'
import { SERVER_PATIENCE } from '../widgets/patience'
import { checkHealth } from './api'

type Manager = Reading<OrderManager>
type Open = (manager: Manager) => void

/** Lists what can be done with each machine, and holds the last health check of each. */
export function useOrderManagerActions(list: Loaded<Manager[]>, edit: Open, assign: Open) {
  const checks = reactive(new Map<number, HealthCheck>())

  const health = useAction(async ({ id }: Manager) => ({ check: await checkHealth(id) }), {
    reads: 'each',
    then: ({ check }, { id }) => checks.set(id, check),
  })

  const status = useAction(
    async ({ id }: Manager) =>
      resultOf(await remoteCall('orderManager', 'cloudStatus', { order_manager_id: id }, { keepsSession: true })) ?? {},
    {
      reads: 'each',
      done: 'Cloud status refreshed',
      failed: always('Failed to refresh cloud status'),
      then({ cloud_instance, static_ip, last_seen_at }, { id }) {
        if (!cloud_instance) return
        list.data.value = list.data.value.map((manager) =>
          manager.id === id ? readNow({ ...manager, cloud_instance, static_ip, last_seen_at }) : manager,
        )
      },
    },
  )

  const removal = useAction(
    ({ id }: Manager) => remoteCall('orderManager', 'destroy', { id }, { keepsSession: true }),
    {
      ask: ({ name, static_ip }) => ({
        title: 'Delete Order Manager',
        message: `Are you sure you want to delete "${name}" (${static_ip})?`,
        danger: true,
      }),
      done: 'Order manager deleted',
      failed: always('Failed to delete order manager'),
      record: 'order manager',
      shows: list.load,
    },
  )

  const termination = useAction(
    ({ id }: Manager) => {
      notify('info', 'Terminating cloud instance...')
      return remoteCall(
        'orderManager',
        'cloudDestroy',
        { order_manager_id: id },
        { ...SERVER_PATIENCE, keepsSession: true },
      )
    },
    {
      ask: ({ cloud_instance, static_ip }) => ({
        title: 'Terminate Cloud Instance',
        message:
          `This will destroy the Vultr instance "${cloud_instance?.name}" (${static_ip}) and remove all related ` +
          'records. The instance cannot be recovered. Are you sure?',
        ok: 'Terminate',
        danger: true,
      }),
      done: 'Cloud instance terminated',
      failed: always('Failed to terminate cloud instance'),
      record: 'order manager',
      shows: list.load,
    },
  )

  function actionsOf(manager: Manager): RowAction[] {
    const { cloud_instance: rented, demate_accounts_model_id: account } = manager
    const isRunning = rented?.status === 'running'
    const action = ({ run, isBusy }: typeof removal) => ({ busy: isBusy(manager), run: () => run(manager) })
    const offers: (RowAction & { when: boolean })[] = [
      { when: isRunning, name: 'Refresh Cloud Status', icon: 'cloud_sync', ...action(status), main: true },
      { when: true, name: 'Health Check', icon: 'monitor_heart', ...action(health), main: true },
      { when: !rented, name: 'Edit', icon: 'edit', run: () => edit(manager), main: true },
      { when: !account, name: 'Assign Demate Account', icon: 'person_add', run: () => assign(manager), main: true },
      { when: isRunning, name: 'Terminate Cloud Instance', icon: 'cloud_off', tone: 'loss', ...action(termination) },
      { when: !rented, name: 'Delete', icon: 'delete', tone: 'loss', ...action(removal) },
    ]
    return offers.flatMap(({ when, ...offer }) => (when ? [offer] : []))
  }

  return { actionsOf, checks }
}
