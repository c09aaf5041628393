/** The rows of a member that may be missing, or be no list. */
export const rowsOf = <Row>(rows?: readonly Row[] | null): readonly Row[] => (Array.isArray(rows) ? rows : [])
