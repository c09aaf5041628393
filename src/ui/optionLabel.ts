/**
 * Makes the `option-label` of a select from what names an option. The kit also asks for the name of no option, when
 * somebody types a letter that fits none.
 */
export const optionLabel =
  <Option>(nameOf: (option: Option) => string) =>
  (option?: Option): string =>
    option ? nameOf(option) : ''
