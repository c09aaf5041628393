// Installs what the other scripts need. Uses plain Node.js, since no package may be installed yet.
import { execFileSync, execSync, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'

export const root = fileURLToPath(new URL('..', import.meta.url))
const installed = join(root, 'node_modules', '.installed')

// Containers often set this to "production": npm would then leave out all that builds and tests the client.
delete process.env.NODE_ENV

const run = (command, args) => execFileSync(command, args, { cwd: root, stdio: 'inherit' })

/** Installs the packages, unless those of the present lock file are installed already. */
export function ensurePackages() {
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex')
  if (existsSync(installed) && readFileSync(installed, 'utf8') === wanted) return
  // Windows only finds npm by a shell.
  execSync('npm ci --include=dev --no-audit --no-fund --loglevel=error', { cwd: root, stdio: 'inherit' })
  mkdirSync(join(root, 'node_modules'), { recursive: true })
  writeFileSync(installed, wanted)
}

function onPath(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter)
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).find((file) => existsSync(file))
}

/** The browser for the tests, where one is named or found: CHROMIUM_PATH, else one on PATH. */
export const knownChromium = () =>
  process.env.CHROMIUM_PATH ||
  onPath('chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable')

/** Installs Debian's packages and tells whether this machine lets us do so. */
function installFromDebian(...packages) {
  const mayInstall = process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0
  if (!mayInstall) return false
  run('apt-get', ['update', '-qq'])
  run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...packages])
  return true
}

/**
 * Finds the browser for the tests, or installs Debian's package where that can be done, else the one that Playwright
 * downloads. Returns its path, or undefined for Playwright's own.
 */
export function ensureChromium() {
  const known = knownChromium()
  if (known) return known
  if (installFromDebian('chromium-headless-shell', 'fonts-noto-core')) return knownChromium()
  run(process.execPath, [join(root, 'node_modules', '@playwright', 'test', 'cli.js'), 'install', 'chromium'])
  return undefined
}

/**
 * Finds the driver of WebKit, Safari's engine, and a screen for it to draw on, or installs both from Debian's packages.
 * Returns the driver's path, or undefined where they can't be had.
 */
export function ensureWebkit() {
  const find = () => onPath('Xvfb') && onPath('WebKitWebDriver')
  try {
    return find() ?? (installFromDebian('webkit2gtk-driver', 'xvfb') ? find() : undefined)
  } catch {
    return undefined
  }
}
