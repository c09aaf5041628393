/** Markdown as one line of plain text: its marks are gone, and of a link its words are left. */
export const markdownText = (markdown: string) =>
  markdown.replace(/\[([^\]]*)\]\([^)]*\)/g, '$1').replace(/\*\*|__|`/g, '')
