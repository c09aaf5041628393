import { fileURLToPath } from 'node:url'
import { build, type Plugin, type Rollup } from 'vite'

const path = (name: string) => fileURLToPath(new URL(`../src/${name}`, import.meta.url)).replaceAll('\\', '/')

/** It has to be there before the client, and shares no file with it. */
async function buildOpening(mode: string): Promise<{ code: string; style: string }> {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    mode,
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
    outputs.map((file) => (file.type !== type ? '' : file.type === 'chunk' ? file.code : String(file.source))).join('')
  return { code: textOf('chunk'), style: textOf('asset') }
}

/** The addresses of the files that come with a module, besides those that the page names already. */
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
 * Puts the opening into the page, before all that the client needs: its script draws it, and knows what to load ahead.
 */
export function opening(): Plugin {
  let mode = ''
  let script = ''
  let style = ''
  return {
    name: 'opening',
    apply: 'build',
    configResolved: (config) => void (mode = config.mode),
    generateBundle: {
      // The page is written in this step too.
      order: 'pre',
      async handler() {
        const built = await buildOpening(mode)
        style = built.style
        script = this.getFileName(this.emitFile({ type: 'asset', name: 'opening.js', source: built.code }))
      },
    },
    transformIndexHtml: {
      order: 'post',
      handler(html, { bundle }) {
        if (!bundle) return html
        const sheets = html.match(/ *<link rel="stylesheet"[^>]*>\n/g) ?? []
        const head = [
          `<style id="opening">${style}</style>`,
          `<link rel="preload" as="script" href="/${script}">`,
          '<link rel="preload" as="image" href="/logo.svg">',
        ].join('\n    ')
        const frame = filesWith(bundle, 'layouts/MainLayout.vue', html)
        const dashboard = filesWith(bundle, 'features/home/IndexPage.vue', html)
        const tag = `<script src="/${script}" data-frame="${frame}" data-dashboard="${dashboard}"></script>`
        // What follows a stylesheet isn't shown before it has loaded: the client's comes last.
        return sheets
          .reduce((page, sheet) => page.replace(sheet, ''), html)
          .replace('<title>', () => `${head}\n    <title>`)
          .replace('<div id="app"></div>', () => `<div id="app">${tag}</div>\n${sheets.join('')}`)
      },
    },
  }
}
