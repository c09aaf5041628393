/** A text that the service keeps for staff, in Markdown. */
export interface DocumentAnswer {
  content?: string
  updated_at?: string
}

/** One of the documents that the service's agents work by. */
export interface FileEntry {
  /** Names the document in requests. */
  file: string
  title: string
  filename: string
  /** In bytes. */
  size: number
  updated_at: string
}
