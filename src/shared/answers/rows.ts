export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The rows of a list that may be missing or, by a fault of the service, be no list. */
export const rowsOf = <Row>(rows?: readonly Row[] | null): readonly Row[] => (Array.isArray(rows) ? rows : [])

/** The entries of a list that are records. A missing list has none. */
export const recordsOf = <Row>(rows?: readonly Row[] | null): Extract<Row, object>[] =>
  rowsOf(rows).filter((row): row is Extract<Row, object> => isRecord(row))

/** The members of a record. The service may leave out the record, or send null for a member. */
export const membersOf = <Member extends object>(record?: Readonly<Record<string, Member | null>> | null): Member[] =>
  Object.values(record ?? {}).filter((member) => member !== null)
