import type { MachineSource } from './figures'
import type { ServerTask } from './useMachineActions'

interface TaskButton extends ServerTask {
  button: string
  icon: string
}

const command = (button: string, icon: string, id: string, label: string, color?: string): TaskButton => ({
  kind: 'command',
  button,
  icon,
  id,
  label,
  ...(color && { color }),
})

const OF_HUB = [
  command('Sync', 'sync', 'app:sync-derivative', 'Sync Derivative'),
  command('Holidays', 'event_busy', 'app:sync-holidays-from-upstox', 'Sync Holidays'),
  command('Clean', 'cleaning_services', 'app:derivatives:clean', 'Clean Derivatives'),
  command('Expired', 'auto_delete', 'app:remove-expired-scripts', 'Remove Expired'),
]

/** Lists the tasks of a part of the service. Both parts run on one machine, which gets the same order from either. */
export const tasksOf = ({ source, title }: Pick<MachineSource, 'source' | 'title'>): TaskButton[] => [
  ...(source === 'hub' ? OF_HUB : []),
  command('Flush Q', 'delete_sweep', 'queue:flush', 'Flush Queue', 'warning'),
  command('Flush C', 'cached', 'cache:clear', 'Flush Cache', 'warning'),
  command('Flush F', 'settings_backup_restore', 'config:clear', 'Flush Config', 'warning'),
  {
    kind: 'script',
    button: 'Deploy',
    icon: 'rocket_launch',
    color: 'negative',
    id: 'deployHub',
    label: `Deploy ${title}`,
  },
  command('Reboot', 'restart_alt', 'app:reboot-machine', `Reboot ${title} Machine`, 'negative'),
]
