// Says which Node.js is needed where it is older, as that of Debian 12 and Ubuntu 24.04 is. The scripts of package.json
// load this before anything else, and it keeps to old syntax: some of the older ones can't even read the other files.
// eslint-disable-next-line @typescript-eslint/no-require-imports -- only such a file can be loaded before the others
const { engines } = require('../package.json')

const needed = engines.node.replace('>=', '')
if (process.versions.node.localeCompare(needed, 'en', { numeric: true }) < 0) {
  console.error(`Node.js ${needed} or later is needed. This is ${process.versions.node}.`)
  process.exit(1)
}
