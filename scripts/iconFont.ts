import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { Blob, Buffer, Face, Font, shape } from 'harfbuzzjs'
import subsetFont from 'subset-font'
import type { Plugin } from 'vite'

const folder = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url))
const SOURCES = folder('src')
const KIT_ICONS = folder('node_modules/quasar/icon-set/material-icons.js')
const FONTS = folder('node_modules/@quasar/extras/material-icons/web-font')

/** All words in quotes in the client's and the kit's code: any of them may be an icon's name. */
function quotedWords(): string[] {
  const files = readdirSync(SOURCES, { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.(ts|vue)$/.test(name) && !name.endsWith('.test.ts'))
    .map((name) => join(SOURCES, name))
  const words = [...files, KIT_ICONS].flatMap(
    (file) => readFileSync(file, 'utf8').match(/(?<=['"`])[a-z\d_]{2,}(?=['"`])/g) ?? [],
  )
  return [...new Set(words)].sort()
}

const charactersBetween = (first: number, last: number) =>
  String.fromCodePoint(...Array.from({ length: last - first + 1 }, (_, place) => first + place))

/**
 * Cuts the icon font down to the icons that the client names. The font draws a name as one glyph, which also has a
 * private character. The cutter is asked for these characters and the letters of the names, without the glyphs that the
 * letters could form by chance, so that all other icons are left out.
 */
async function cutFont(): Promise<{ names: string[]; font: Uint8Array }> {
  const file = readdirSync(FONTS).find((name) => name.endsWith('.woff2'))
  if (!file) throw new Error('The icon font has gone')
  const whole = readFileSync(join(FONTS, file))
  const readable = await subsetFont(whole, charactersBetween(0x20, 0x7e) + charactersBetween(0xe000, 0xf8ff), {
    targetFormat: 'sfnt',
  })
  const face = new Face(new Blob(readable))
  const font = new Font(face)
  const characters = new Map([...face.collectUnicodes()].map((code) => [font.nominalGlyph(code), code]))
  const iconOf = (word: string) => {
    const buffer = new Buffer()
    buffer.addText(word)
    buffer.guessSegmentProperties()
    shape(font, buffer)
    const [glyph, ...others] = buffer.getGlyphInfos()
    return others.length ? undefined : characters.get(glyph?.codepoint)
  }
  const icons = quotedWords().flatMap((name) => {
    const code = iconOf(name)
    return code ? [{ name, code }] : []
  })
  const names = icons.map(({ name }) => name)
  const text = names.join('') + String.fromCodePoint(...icons.map(({ code }) => code))
  return { names, font: await subsetFont(whole, text, { noLayoutClosure: true }) }
}

const NAMES = 'virtual:icons-in-use'
const FILE = 'icons.woff2'

/**
 * Ships the client's icons in a font of their own, a fifth of the whole one, and tells the client which icons it has.
 * During development the whole font is used.
 */
export function iconFont(): Plugin {
  let base = ''
  let isBuild = false
  return {
    name: 'icon-font',
    configResolved(config) {
      base = config.base
      isBuild = config.command === 'build'
    },
    resolveId: (id) => (id === NAMES ? `\0${NAMES}` : undefined),
    async load(id) {
      if (id !== `\0${NAMES}`) return
      if (!isBuild) return 'export default []'
      const { names, font } = await cutFont()
      this.emitFile({ type: 'asset', name: FILE, source: font })
      return `export default '${names.join(' ')}'.split(' ')`
    },
    transformIndexHtml: {
      order: 'post',
      handler(_, { bundle }) {
        if (!bundle) return
        const file = Object.values(bundle).find((file) => file.type === 'asset' && file.names.includes(FILE))
        if (!file) throw new Error('The icons in use were not cut')
        const source = `url('${base}${file.fileName}') format('woff2')`
        const face = `@font-face { font-family: 'Icons in use'; font-display: block; src: ${source}; }`
        // No other font may stand behind the small one: Firefox would load it for a space, which icon fonts lack.
        const use = `.material-icons:not(.from-whole-font) { font-family: 'Icons in use'; }`
        return [{ tag: 'style', children: `${face} ${use}`, injectTo: 'head' }]
      },
    },
  }
}
