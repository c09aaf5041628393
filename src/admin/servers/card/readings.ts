/** A row with the time at which it was read: its card tells ages as of then. */
export type Reading<Row> = Row & { readAt: number }

export const readNow = <Row extends object>(row: Row): Reading<Row> => ({ ...row, readAt: Date.now() })
