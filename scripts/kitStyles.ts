import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

/** Removes a style's rules whose selectors are all unneeded. */
export const withoutRules = (style: string, isUnneeded: (selector: string) => boolean) =>
  style.replace(/([^{}]*)\{[^{}]*\}/g, (rule, selectors: string) =>
    selectors.split(',').every(isUnneeded) ? '' : rule,
  )

/**
 * Parts of the kit that the client doesn't use and no other part is made of, by the beginnings of their class names.
 */
const PARTS = {
  bar: 'QBar',
  carousel: 'QCarousel',
  'color-picker': 'QColor',
  date: 'QDate',
  editor: 'QEditor',
  fab: 'QFab',
  img: 'QImg',
  message: 'QChatMessage',
  pagination: 'QPagination',
  parallax: 'QParallax',
  rating: 'QRating',
  splitter: 'QSplitter',
  stepper: 'QStepper',
  table: 'Q(Markup)?Table',
  tabs: 'QTabs',
  time: 'QTime',
  timeline: 'QTimeline',
  tree: 'QTree',
  uploader: 'QUploader',
  video: 'QVideo',
}

function clientSource(): string {
  const folder = fileURLToPath(new URL('../src/', import.meta.url))
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  return files.flatMap((file) => (/\.(vue|ts)$/.test(file) ? readFileSync(folder + file, 'utf8') : [])).join('\n')
}

/** Takes the styles of unused parts out of the kit's stylesheet, which would only hold up the first screen. */
export const kitStyles: Plugin = {
  name: 'kit-styles',
  apply: 'build',
  transform: {
    filter: { id: /\/kit\.css$/ },
    handler(css) {
      const source = clientSource()
      const unused = Object.entries(PARTS).filter(([, part]) => !new RegExp(`\\b${part}\\b`).test(source))
      const classes = new RegExp(`\\.q-(${unused.map(([name]) => name).join('|')})(?![a-z])`)
      return withoutRules(css, (selector) => classes.test(selector))
    },
  },
}
