// Builds the client and serves it together with the local service.
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { ensurePackages, root } from './machine.mjs'

ensurePackages()
const vite = join(root, 'node_modules', 'vite', 'bin', 'vite.js')
const run = (...args) => spawnSync(process.execPath, [vite, ...args], { cwd: root, stdio: 'inherit' }).status ?? 1
const outDir = ['--outDir', '.cache/demo']
process.exitCode =
  run('build', '--mode', 'demo', '--logLevel', 'warn', '--emptyOutDir', ...outDir) ||
  run('preview', '--mode', 'demo', ...outDir, ...process.argv.slice(2))
