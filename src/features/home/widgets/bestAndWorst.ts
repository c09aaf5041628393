const MOST = 5

/** Finds the largest profits and the largest losses, up to five each. Equal ones keep their order. */
export function bestAndWorst<Row>(rows: readonly Row[], pnlOf: (row: Row) => number) {
  const ranked = (sign: 1 | -1) =>
    rows
      .filter((row) => sign * pnlOf(row) > 0)
      .sort((one, other) => sign * (pnlOf(other) - pnlOf(one)))
      .slice(0, MOST)
  return { best: ranked(1), worst: ranked(-1) }
}
