import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

interface Modules {
  getModuleInfo: (id: string) => Record<'importedIds' | 'dynamicallyImportedIds', readonly string[]> | null
}

const source = (path: string) => fileURLToPath(new URL(`../src/${path}`, import.meta.url)).replaceAll('\\', '/')

/** Every module that is loaded together with the given ones. */
function loadedWith(modules: Modules, ids: readonly string[]): Set<string> {
  const found = new Set(ids)
  // A set is walked on to what is added meanwhile.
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
 * The files that the client is shipped in: what is mostly loaded together comes in one, since on a phone each request
 * costs more than its few bytes. So does all that the dashboard shares with any screen: it opens first. A screen, and
 * what few others share, stays by itself. The sign-in screen weighs so little that it comes with the start.
 */
export const chunks = ['start', 'frame', 'blocks'].map((debugName, place) => ({
  debugName,
  priority: 9 - place,
  name(id: string, modules: Modules): string | null {
    tests ??= testsFor(modules)
    return tests[debugName]?.(id) ? debugName : null
  },
}))

/** Most of the start runs at once: browsers that know this line compile it while it still loads. */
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
