// npm run test:windows: the calls to Windows, the signature check and the installer, run under wine. It installs what it needs.
// Where that cannot be had, it says why and fails; with --if-possible that is no failure.
import { statfsSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { hasProgram, installDebianPackages, prepare, projectFolder } from './prepare.mjs'
import { koffiForWindows, nodeForWindows } from './windows/packages.mjs'

const programs = ['wine', 'makensis', 'osslsigncode', 'openssl', 'Xvfb', 'xdotool']
const packages = ['wine', 'wine64', 'nsis', 'osslsigncode', 'openssl', 'xvfb', 'xdotool']
const neededBytes = 3e9

prepare()
try {
  setUp()
} catch (error) {
  console.error(`The tests for Windows were not run: ${error.message}.`)
  process.exit(process.argv.includes('--if-possible') ? 0 : 1)
}

const { startVitest } = await import('vitest/node')
process.chdir(projectFolder)
const wanted = process.argv.slice(2).filter((word) => !word.startsWith('--'))
const vitest = await startVitest('test', wanted, { config: 'tests/windows/vitest.config.ts', watch: false, run: true })
await vitest.close()
process.exit()

function setUp() {
  if (process.platform !== 'linux' || process.arch !== 'x64') throw new Error('they need Linux on x64')
  const { bavail, bsize } = statfsSync(tmpdir())
  if (bavail * bsize < neededBytes) throw new Error(`wine needs 3 GB in ${tmpdir()}`)
  if (!programs.every(hasProgram)) {
    console.log('Installing wine and the tools for installers …')
    installDebianPackages(...packages)
  }
  const missing = programs.filter((name) => !hasProgram(name))
  if (missing.length > 0) throw new Error(`${missing.join(', ')} could not be installed`)
  koffiForWindows()
  nodeForWindows()
}
