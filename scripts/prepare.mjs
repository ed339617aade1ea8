// Makes sure of what every command needs: a fitting Node, the packages, a browser. Imports nothing from node_modules,
// since nothing may be there yet.
import { spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { findBrowser } from './browser.mjs'

export const projectFolder = dirname(dirname(fileURLToPath(import.meta.url)))

/** Ends the command with one sentence that says what to do. */
export function giveUp(sentence) {
  console.error(sentence)
  process.exit(1)
}

export function prepare() {
  if (!isNodeFitting())
    giveUp(`Quillmoor needs Node 20.19, 22.12 or newer; this is ${process.versions.node}. Please install it.`)
  installPackages()
  installBrowser()
}

/** Whether `prepare` has nothing to do. */
export const isPrepared = () => isNodeFitting() && arePackagesInstalled() && findBrowser() !== null

function isNodeFitting() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  return major > 22 || (major === 22 && minor >= 12) || (major === 20 && minor >= 19)
}

const stamp = join(projectFolder, 'node_modules', '.installed-lock')
const fingerprintOfLock = () =>
  createHash('sha256')
    .update(readFileSync(join(projectFolder, 'package-lock.json')))
    .digest('hex')
const arePackagesInstalled = () => existsSync(stamp) && readFileSync(stamp, 'utf8') === fingerprintOfLock()

function installPackages() {
  if (arePackagesInstalled()) return
  console.log('Installing packages …')
  // Without `--include=dev` a machine set to production would get no build tools.
  const wanted = ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error']
  if (runNpm(wanted) !== 0)
    giveUp('The packages could not be installed. Check the connection to the package registry and try again.')
  writeFileSync(stamp, fingerprintOfLock())
}

function installBrowser() {
  if (findBrowser()) return
  const advice = 'Please install Chromium, Chrome or Edge, or name one in QUILLMOOR_BROWSER.'
  if (!hasDebianPackages()) giveUp(`No browser was found that can show the windows. ${advice}`)
  console.log('Installing Chromium …')
  // The planner is written in Korean; without a Korean font its words would be boxes.
  installDebianPackages('chromium', 'fonts-noto-cjk')
  if (!findBrowser()) giveUp(`Chromium could not be installed. ${advice}`)
}

const hasDebianPackages = () => process.platform === 'linux' && hasProgram('apt-get')

export const hasProgram = (name) => !spawnSync(name, ['--version'], { stdio: 'ignore' }).error

/** Does nothing on a system that has none. */
export function installDebianPackages(...names) {
  if (!hasDebianPackages()) return
  const asRoot = process.getuid?.() === 0 ? [] : ['sudo']
  for (const words of [['update'], ['install', '-y', '--no-install-recommends', ...names]]) {
    const [program, ...rest] = [...asRoot, 'apt-get', '-qq', ...words]
    runNow(program, rest, {
      stdio: ['inherit', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  }
}

export function runNpm(words, options = {}) {
  const npm = process.env.npm_execpath
  return npm
    ? runNow(process.execPath, [npm, ...words], options)
    : runNow('npm', words, { shell: process.platform === 'win32', ...options })
}

function runNow(program, words, options = {}) {
  const { status } = spawnSync(program, words, { cwd: projectFolder, stdio: 'inherit', ...options })
  return status ?? 1
}
