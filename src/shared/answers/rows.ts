export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** The rows of a member that may be missing, or be no list. */
export const rowsOf = <Row>(rows?: readonly Row[] | null): readonly Row[] => (Array.isArray(rows) ? rows : [])

/** The same for a list of records, without what is none. */
export const recordsOf = <Row>(rows?: readonly Row[] | null): Extract<Row, object>[] =>
  rowsOf(rows).filter((row): row is Extract<Row, object> => isRecord(row))

/** The members of a record; the service may leave the record out, or have nothing for a name. */
export const membersOf = <Member extends object>(record?: Readonly<Record<string, Member | null>> | null): Member[] =>
  Object.values(record ?? {}).filter((member) => member !== null)
