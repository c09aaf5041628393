/** A row with the time at which it was read: the ages on its card are those of then. */
export type Reading<Row> = Row & { readAt: number }

export const readNow = <Row extends object>(row: Row): Reading<Row> => ({ ...row, readAt: Date.now() })
