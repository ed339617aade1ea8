// npm start: installs what is missing, builds what changed and runs the program until it ends.
import { spawn } from 'node:child_process'
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { wantsElectron } from './wants-electron.mjs'

/** The host ends with this code when it wants to be started anew, for example in another language. */
const startAgain = 75
const args = process.argv.slice(2)
const built = (path) => new URL(`../dist/${path}`, import.meta.url)
const runHost = () => run(process.execPath, [fileURLToPath(built('host/host.mjs'))])

/** Rejects when the system does not start the program. */
async function run(program, words, env = process.env) {
  let host
  // Ctrl+C reaches the host as well; this script waits until it has ended in order.
  const wait = () => {}
  const passOn = () => host.kill('SIGTERM')
  process.on('SIGINT', wait).on('SIGTERM', passOn)
  try {
    do {
      host = spawn(program, [...words, ...args], { stdio: 'inherit', env })
      process.exitCode = await new Promise((done, fail) => host.on('exit', (code) => done(code ?? 1)).on('error', fail))
    } while (process.exitCode === startAgain)
  } finally {
    process.off('SIGINT', wait).off('SIGTERM', passOn)
  }
}

async function prepareAndBuild() {
  const { giveUp, prepare } = await import('./prepare.mjs')
  prepare()
  const { buildForElectron, buildWhenChanged } = await import('./build.mjs')
  const notBuilt = (error) => giveUp(`The program could not be built: ${error.message}`)
  await buildWhenChanged().catch(notBuilt)
  return { buildForElectron: (folder) => buildForElectron(folder).catch(notBuilt) }
}

async function runInElectron() {
  const { buildForElectron } = await prepareAndBuild()
  const { fetchElectron, withoutElectron } = await import('./electron.mjs')
  try {
    const program = fetchElectron()
    await buildForElectron(fileURLToPath(built('electron')))
    // The terminal of an editor may have set it, and Electron would be a plain Node then.
    const { ELECTRON_RUN_AS_NODE: _, ...env } = process.env
    await run(program, [fileURLToPath(built('electron/main.mjs'))], env)
  } catch (error) {
    console.error(withoutElectron(error))
    await runInBrowser()
  }
}

/**
 * The host runs in this process, which spares a second start of Node. One that is started anew gets its own. The browser takes
 * longest to come up: whether packages and build are those of the sources is looked at meanwhile, and the start is taken back if
 * they are not.
 */
async function runInBrowser() {
  const begun = existsSync(built('.built')) && (await begin())
  if (!begun || (!begun.isOpenAlready && (await hasChanged()))) {
    if (begun) await begun.giveWay()
    await prepareAndBuild()
    return runHost()
  }
  process.once('beforeExit', (code) => code === startAgain && runHost())
  await begun.run()
}

const begin = () =>
  import(built('host/begin.mjs'))
    .then(({ beginProgram }) => beginProgram())
    // The sources may have been mended since.
    .catch((error) => ({ run: () => Promise.reject(error), giveWay() {} }))

async function hasChanged() {
  const [{ isPrepared }, { isUpToDate }] = await Promise.all([import('./prepare.mjs'), import('./build.mjs')])
  return !isPrepared() || !isUpToDate()
}

await (wantsElectron(process.platform, args, process.env) ? runInElectron() : runInBrowser())
