// The rule of who may import whom. Paths are resolved first, so that aliases, relative paths and lazy imports count
// alike.
import { dirname, join, relative } from 'node:path'
import { fileURLToPath } from 'node:url'

const src = fileURLToPath(new URL('src', import.meta.url))

/**
 * Lowest first. Code may import from its own layer and from lower ones. Only screens use the building blocks in `ui`,
 * which have a rule of their own for what they import.
 */
const LAYERS = [['types'], ['shared'], ['app'], ['stores'], ['ui', 'features', 'admin', 'auth', 'layouts']]

/** The router, the start-up modules and the tests' helpers join all layers together, so they may import anything. */
const JOINING = /^(app\/(router|boot)\/|app\/App\.vue$|opening\/|main\.ts$|testing\/)/

const heightOf = (path) => LAYERS.findIndex((layer) => layer.includes(path.split('/')[0]))

/** Finds the folder whose inside is closed to others: a feature, a part of the administration, `auth` or `layouts`. */
const unitOf = (path) => path.match(/^((features|admin)\/[^/]+|auth|layouts)\//)?.[1]

function complaint(from, to) {
  if (JOINING.test(from)) return undefined
  if (from.startsWith('ui/'))
    return /^(ui|shared|types)\//.test(to) ? undefined : 'Building blocks use src/shared alone.'
  if (heightOf(to) > heightOf(from)) return 'A lower layer does not know the ones above it.'
  const own = unitOf(from)
  const other = unitOf(to)
  if (!other) return undefined
  const isShared = to.startsWith(`${other}/widgets/`)
  if (own !== other && !isShared) return `Only what lies in ${other}/widgets is for others.`
  if (from.startsWith(`${own}/widgets/`) && !isShared) return 'Widgets use only widgets and lower layers.'
  return undefined
}

export const layers = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const from = relative(src, context.filename).replaceAll('\\', '/')
    const check = ({ source }) => {
      const wanted = source?.value
      if (typeof wanted !== 'string' || !/^(@\/|\.)/.test(wanted)) return
      const path = wanted.startsWith('@/') ? join(src, wanted.slice(2)) : join(dirname(context.filename), wanted)
      const message = complaint(from, relative(src, path).replaceAll('\\', '/'))
      if (message) context.report({ node: source, message })
    }
    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportNamedDeclaration: check,
      ExportAllDeclaration: check,
    }
  },
}
