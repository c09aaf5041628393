import { useAppStore } from '@/stores/appStore'

/** A row with the time at which it was read: its card tells ages as of then. */
export type Reading<Row> = Row & { readAt: number }

export const readNow = <Row extends object>(row: Row): Reading<Row> => ({ ...row, readAt: Date.now() })

/**
 * When a row was read, by the service's clock, which has told the row's own times. By a device's clock that is slow, a
 * machine that has long been silent would seem to be online.
 */
export const momentOf = ({ readAt }: Reading<object>): number => useAppStore().rightTime(new Date(readAt)).getTime()
