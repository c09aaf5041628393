// Runs every check, side by side where possible. Ends with an error if any of them fails.
import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { constants, setPriority } from 'node:os'
import { join } from 'node:path'
import { capacity } from './capacity.mjs'
import { ensureChromium, ensurePackages, ensureWebkit, root } from './machine.mjs'

ensurePackages()
const env = { ...process.env, CHROMIUM_PATH: ensureChromium() ?? '', WEBKIT_DRIVER: ensureWebkit() ?? '' }

const BROWSER = new Set(['build', 'browser tests'])

/**
 * Runs one check, the script of a package, and prints its output in one piece when it ends. Only the browser tests show
 * at once how far they are.
 */
function check(name, script, ...args) {
  const started = Date.now()
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [join(root, 'node_modules', script), ...args], { cwd: root, env })
    // The browser tests take longest: the other checks only get the time that these leave.
    if (child.pid && !BROWSER.has(name)) setPriority(child.pid, constants.priority.PRIORITY_BELOW_NORMAL)
    const output = []
    child.stdout.on('data', (text) => (name === 'browser tests' ? process.stdout.write(text) : output.push(text)))
    child.stderr.on('data', (text) => output.push(text))
    child.on('close', (code) => {
      const seconds = ((Date.now() - started) / 1000).toFixed(1)
      const failed = code !== 0
      console.log(`${failed ? 'FAILED' : 'ok'}  ${name} (${seconds} s)`)
      if (failed || name.endsWith('tests')) process.stdout.write(Buffer.concat(output))
      resolve(!failed)
    })
  })
}

/** The browser tests open the built client, so they only run if the build succeeds. */
async function browserTests() {
  const demo = ['--mode', 'demo', '--logLevel', 'warn', '--emptyOutDir', '--outDir', '.cache/demo']
  const isBuilt = await check('build', 'vite/bin/vite.js', 'build', ...demo)
  // On a busy machine even a sound test may run out of time. One that passes only then is listed as flaky.
  return isBuilt && check('browser tests', '@playwright/test/cli.js', 'test', '--retries=2')
}

/**
 * ESLint's cache doesn't notice changes in our own rules: each version of the configuration gets a cache of its own.
 */
function lintCache() {
  const digest = createHash('sha256')
  for (const file of ['eslint.config.js', 'eslint.layers.js']) digest.update(readFileSync(join(root, file)))
  return `.cache/eslint-${digest.digest('hex').slice(0, 12)}`
}

const checks = [
  browserTests,
  () => check('formatting', 'prettier/bin/prettier.cjs', '--check', '--cache', '--log-level', 'warn', '.'),
  () => check('lint', 'eslint/bin/eslint.js', '--cache', '--cache-location', lintCache(), '--max-warnings', '0', '.'),
  () => check('types of the client', 'vue-tsc/bin/vue-tsc.js', '--noEmit', '-p', 'tsconfig.json'),
  () => check('types of tools and tests', 'vue-tsc/bin/vue-tsc.js', '--noEmit', '-p', 'tsconfig.node.json'),
  () => check('unused code', 'knip/bin/knip.js'),
  () => check('unit tests', 'vitest/vitest.mjs', 'run'),
]
const running = []
for (const start of checks) {
  const result = start()
  running.push(result)
  // A small machine has neither processors nor memory for two at once.
  if (capacity < 4) await result
}
const results = await Promise.all(running)
const failed = results.filter((passed) => !passed).length
console.log(`${results.length - failed} passed, ${failed} failed`)
if (!env.WEBKIT_DRIVER)
  console.log('Skipped: the tests in WebKit, Safari’s engine, which need Debian’s webkit2gtk-driver and xvfb')
process.exitCode = failed ? 1 : 0
