import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rollup } from 'vite'
import { withoutRules } from './kitStyles.ts'
import { mediaRanges } from './mediaRanges.ts'

const path = (name: string) => fileURLToPath(new URL(`../src/${name}`, import.meta.url)).replaceAll('\\', '/')

/**
 * Leaves out the kit's rules. The kit comes with the client, and its rules would only hold up the page's first picture.
 */
const withoutKit = (style: string) => withoutRules(style, (selector) => selector.includes('.q-'))

/** Builds the opening by itself: it has to run before the client, and shares no file with it. */
async function buildOpening(mode: string): Promise<{ code: string; style: string }> {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    mode,
    plugins: [mediaRanges],
    resolve: { alias: { '@': path('') } },
    build: {
      write: false,
      copyPublicDir: false,
      target: 'es2022',
      lib: { entry: path('opening/opening.ts'), formats: ['iife'], name: 'opening' },
    },
  })
  const outputs = [result].flat().flatMap((built) => ('output' in built ? built.output : []))
  const textOf = (type: 'chunk' | 'asset') =>
    outputs
      .filter((file) => file.type === type)
      .map((file) => (file.type === 'chunk' ? file.code : String(file.source)))
      .join('')
  return { code: textOf('chunk').trim(), style: withoutKit(textOf('asset')) }
}

/** The first import in the client's entry file. */
const CLIENT = /^import"(\.\/start[^"]*)";/
/**
 * Lets the opening start the client, so that it can tell when that fails. If the opening itself has failed, the client
 * starts without it.
 */
const START = "(window.startClient ?? ((load) => load()))(() => import('$1'));"

/**
 * A script behind the style sheets. WebKit starts the client without waiting for them, but never before it has run this
 * script, which does wait.
 */
const AFTER_STYLES = '/* The client starts after this script, which waits for the styles. */'

const hashOf = (script: string) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`

/** The files that a module needs besides those that the page names already. */
function filesWith(bundle: Rollup.OutputBundle, module: string, page: string): string {
  const files = new Set<string>()
  const add = (name: string) => {
    const file = bundle[name]
    if (file?.type !== 'chunk' || files.has(name)) return
    files.add(name)
    for (const style of file.viteMetadata?.importedCss ?? []) files.add(style)
    file.imports.forEach(add)
  }
  const holder = Object.values(bundle).find((file) => file.type === 'chunk' && path(module) in file.modules)
  if (!holder) throw new Error(`${module} isn't part of the client`)
  add(holder.fileName)
  return [...files]
    .filter((name) => !page.includes(name))
    .map((name) => `/${name}`)
    .join(' ')
}

/**
 * Puts the opening into the page, before all that the client needs: its script draws the first picture and knows which
 * files to load ahead.
 */
export function opening(): Plugin {
  let mode = ''
  let built = { code: '', style: '' }
  return {
    name: 'opening',
    apply: 'build',
    configResolved: (config) => void (mode = config.mode),
    generateBundle: {
      // The page is written in this step, too.
      order: 'pre',
      async handler(_, bundle) {
        built = await buildOpening(mode)
        const entry = Object.values(bundle).find((file) => file.type === 'chunk' && file.isEntry)
        if (entry?.type !== 'chunk' || !CLIENT.test(entry.code)) throw new Error('The client begins in another way')
        entry.code = entry.code.replace(CLIENT, START)
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        if (!bundle) return html
        const { code, style } = built
        const sheets = html.match(/ *<link rel="stylesheet"[^>]*>\n/g) ?? []
        const head = `<style id="opening">${style}</style>\n    <link rel="preload" as="image" href="/logo.svg">`
        const frame = filesWith(bundle, 'layouts/MainLayout.vue', html)
        const dashboard = filesWith(bundle, 'features/home/IndexPage.vue', html)
        const tag = `<script data-frame="${frame}" data-dashboard="${dashboard}">${code}</script>`
        // The browser shows nothing that stands after a stylesheet before this has loaded: the client's own comes last.
        return sheets
          .reduce((page, sheet) => page.replace(sheet, ''), html)
          .replace('script-src ', `script-src ${hashOf(code)} ${hashOf(AFTER_STYLES)} `)
          .replace('<title>', () => `${head}\n    <title>`)
          .replace(
            '<div id="app"></div>',
            () => `<div id="app">${tag}</div>\n${sheets.join('')}<script>${AFTER_STYLES}</script>`,
          )
      },
    },
  }
}
