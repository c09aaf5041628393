/** The period that a report shows. */
export type DataViewScope = 'today' | 'overall'
