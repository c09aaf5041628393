import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

interface Modules {
  getModuleInfo: (id: string) => Record<'importedIds' | 'dynamicallyImportedIds', readonly string[]> | null
}

const source = (path: string) => fileURLToPath(new URL(`../src/${path}`, import.meta.url)).replaceAll('\\', '/')

/** Finds all modules that are loaded together with the given ones. */
function loadedWith(modules: Modules, ids: readonly string[]): Set<string> {
  const found = new Set(ids)
  // The loop also visits entries that are added to the set meanwhile.
  for (const id of found) {
    const module = modules.getModuleInfo(id)
    if (!module) throw new Error(`${id} isn't part of the client`)
    for (const next of module.importedIds) found.add(next)
  }
  return found
}

type Test = (id: string) => boolean

function testsFor(modules: Modules): Record<string, Test> {
  const loadedWithAny = (...paths: string[]) => loadedWith(modules, paths.map(source))
  const start = loadedWithAny('main.ts', 'layouts/BlankPageLayout.vue', 'auth/LoginPage.vue')
  const frame = loadedWithAny('layouts/MainLayout.vue')
  const dashboard = loadedWithAny('features/home/IndexPage.vue')
  const signup = loadedWithAny('auth/SignupPage.vue')
  const screens = ['screens', 'staffScreens'].flatMap(
    (name) => modules.getModuleInfo(source(`app/router/${name}.ts`))?.dynamicallyImportedIds ?? [],
  )
  const loads = screens.map((id) => loadedWith(modules, [id]))
  const screensWith = (id: string) => loads.filter((screen) => screen.has(id)).length
  return {
    start: (id) => start.has(id) || (signup.has(id) && frame.has(id)),
    frame: (id) => frame.has(id),
    blocks: (id) => screensWith(id) > (dashboard.has(id) ? 0 : screens.length / 5),
  }
}

let tests: Record<string, Test> | undefined

/**
 * Decides which modules are shipped in one file. Modules that are mostly loaded together share one, since on a phone
 * each request costs more than a few needless bytes. The dashboard opens first, so all modules that it shares with any
 * screen are in one file too. A screen, and modules that few screens share, stay by themselves. The sign-in screen is
 * so small that it comes with the start.
 */
export const chunks = ['start', 'frame', 'blocks'].map((debugName, place) => ({
  debugName,
  priority: 9 - place,
  name(id: string, modules: Modules): string | null {
    tests ??= testsFor(modules)
    return tests[debugName]?.(id) ? debugName : null
  },
}))

/**
 * Marks the file of the start for browsers that compile a file ahead of time if it begins with this line. Most of that
 * code runs at once.
 */
export const compileAhead: Plugin = {
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      for (const file of Object.values(bundle)) {
        if (file.type === 'chunk' && file.name === 'start') file.code = `//# allFunctionsCalledOnLoad\n${file.code}`
      }
    },
  },
}
