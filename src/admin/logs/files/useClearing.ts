import { remoteCall } from '@/app/remoteCall'
import { toNumber } from '@/shared/formats/formatters'
import { useAction } from '@/shared/steps/useAction'
import { doneOf, reasonOr } from '../answers'
import type { LogFiles } from './useLogFiles'

export const countOf = (count: number, what = 'log file') => `${count} ${what}${count === 1 ? '' : 's'}`

/** Empties one log file, all files that are no archives, or all archives. */
export function useClearing(logs: LogFiles) {
  const one = useAction(
    async ({ id }: { id: string; name: string }) =>
      doneOf(await remoteCall('admin', 'adminLogFileClear', { file: id })),
    {
      ask: ({ name }) => ({
        title: 'Confirm Clear Log File',
        message: `Are you sure you want to clear the log file "${name}"? This action cannot be undone.`,
        danger: true,
      }),
      done: (_, { name }) => `Successfully deleted log file "${name}".`,
      failed: reasonOr('Failed to clear log file'),
      then: (_, { id }) => logs.close(id),
      shows: logs.load,
    },
  )
  const all = useAction(async () => doneOf(await remoteCall('admin', 'adminLogFilesClearAll')), {
    done: ({ clearedCount }) => `Successfully cleared ${countOf(toNumber(clearedCount))}.`,
    timeout: 3000,
    failed: reasonOr('Failed to clear all log files'),
    then: () => logs.leave(),
    shows: logs.load,
  })
  const archives = useAction(async () => doneOf(await remoteCall('admin', 'adminLogArchivesClearAll')), {
    done: ({ clearedCount }) => `Successfully cleared ${countOf(toNumber(clearedCount), 'archive log file')}.`,
    timeout: 3000,
    failed: reasonOr('Failed to clear archive log files'),
    shows: logs.load,
  })
  return { one, all, archives }
}
