import type { MenuEntry } from './menuEntry'

export interface MenuSection {
  name: string
  links: MenuEntry[]
}

/** Finds the entries whose title or section holds the text. Each is captioned with its section. */
export function findEntries(sections: MenuSection[], text: string): MenuEntry[] {
  const query = text.trim().toLowerCase()
  const holdsQuery = (words: string) => words.toLowerCase().includes(query)
  return sections.flatMap(({ name, links }) =>
    links
      .filter(({ title }) => holdsQuery(title) || holdsQuery(name))
      .map((entry) => ({ ...entry, caption: name, tag: entry.link?.startsWith('/admin') ? 'Admin' : undefined })),
  )
}
