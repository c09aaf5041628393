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
// Some of Debian's packages would ask for the time zone, and wait.
process.env.DEBIAN_FRONTEND = 'noninteractive'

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
  return names.flatMap((name) => folders.map((folder) => join(folder, name))).filter((file) => existsSync(file))
}

/**
 * Whether the tests can use a browser. Ubuntu's `chromium-browser` may only say what to install, and a browser in a snap
 * can't share files with them.
 */
function isUsable(browser) {
  const { status, stdout } = spawnSync(browser, ['--version'], { encoding: 'utf8', timeout: 20_000 })
  return status === 0 && !stdout.includes('snap')
}

/** The browser for the tests, where one is named or found: CHROMIUM_PATH, else one on PATH. */
export const knownChromium = () =>
  process.env.CHROMIUM_PATH ||
  onPath('chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable').find(
    isUsable,
  )

/** Whether this machine lets us install the packages of Debian or Ubuntu. */
const takesPackages = () => process.getuid?.() === 0 && spawnSync('apt-get', ['--version']).status === 0

/** Installs Debian's packages and tells whether that worked: Ubuntu doesn't have them all. */
function installFromDebian(...packages) {
  if (!takesPackages()) return false
  try {
    run('apt-get', ['update', '-qq'])
    run('apt-get', ['install', '-y', '-qq', '--no-install-recommends', ...packages])
    return true
  } catch {
    return false
  }
}

/**
 * Finds the browser for the tests, or installs Debian's package where that can be done, else the one that Playwright
 * downloads, with the libraries that it needs. Returns its path, or undefined for Playwright's own.
 */
export function ensureChromium() {
  const known = knownChromium()
  if (known) return known
  if (installFromDebian('chromium-headless-shell', 'fonts-noto-core')) return knownChromium()
  const playwright = join(root, 'node_modules', '@playwright', 'test', 'cli.js')
  run(process.execPath, [playwright, 'install', ...(takesPackages() ? ['--with-deps'] : []), 'chromium'])
  return undefined
}

/**
 * Finds the driver of WebKit, Safari's engine, and a screen for it to draw on, or installs both from Debian's packages.
 * Returns the driver's path, or undefined where they can't be had.
 */
export function ensureWebkit() {
  const find = () => onPath('Xvfb')[0] && onPath('WebKitWebDriver')[0]
  return find() ?? (installFromDebian('webkit2gtk-driver', 'xvfb') ? find() : undefined)
}
