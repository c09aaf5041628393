/** Markdown as plain text, without its marks. Of a link only the words are left. */
export const markdownText = (markdown: string) =>
  markdown.replace(/\[([^\]]*)\]\([^)]*\)/g, '$1').replace(/\*\*|__|`/g, '')
