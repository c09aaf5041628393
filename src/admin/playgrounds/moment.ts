/** The form of a time such as "03 Jan, 21:05:07". A list that reaches further back adds the year. */
export const MOMENT: Intl.DateTimeFormatOptions = {
  day: '2-digit',
  month: 'short',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  hourCycle: 'h23',
}
