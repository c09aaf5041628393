const KINDS: readonly (readonly [test: RegExp, icon: string, name: string])[] = [
  [/^image\//, 'image', 'Image'],
  [/^video\//, 'movie', 'Video'],
  [/^audio\//, 'audio_file', 'Audio'],
  [/pdf/, 'picture_as_pdf', 'PDF document'],
  [/zip|rar|tar/, 'folder_zip', 'Archive'],
  [/text|json|csv/, 'description', 'Text document'],
  [/sheet|excel/, 'table_chart', 'Spreadsheet'],
  [/word|document/, 'article', 'Document'],
]

/** Tells by its media type what a file is. */
export function kindOf(type?: string | null) {
  const [, icon = 'insert_drive_file', name = 'File'] = KINDS.find(([test]) => test.test(type ?? '')) ?? []
  return { icon, name }
}

const UNITS = ['B', 'KB', 'MB', 'GB']

/** Writes a size as "1.50 KB". */
export function sizeText(bytes: number): string {
  let size = bytes
  let unit = 0
  while (size >= 1024 && unit < UNITS.length - 1) {
    size /= 1024
    unit += 1
  }
  return `${size.toFixed(2)} ${UNITS[unit]}`
}
