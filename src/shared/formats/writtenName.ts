/** A file's name in the order it is written: marks of writing direction would show "invoicexe.pdf" for "invoicfdp.exe". */
export const writtenName = (name: string) => name.replace(/\p{Bidi_Control}/gu, '')
