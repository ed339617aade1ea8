// npm start: installs what is missing, builds what changed and runs the program until it ends.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { fetchElectron, wantsElectron, withoutElectron } from './electron.mjs'
import { giveUp, prepare, projectFolder } from './prepare.mjs'

/** The host ends with this code when it wants to be started anew, for example in another language. */
const startAgain = 75
const args = process.argv.slice(2)
const built = (...parts) => join(projectFolder, 'dist', ...parts)

prepare()
const { buildForElectron, buildWhenChanged, hasChanged, isBuilt } = await import('./build.mjs')
const notBuilt = (error) => giveUp(`The program could not be built: ${error.message}`)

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

async function runInElectron() {
  await buildWhenChanged().catch(notBuilt)
  const program = fetchElectron()
  await buildForElectron(built('electron')).catch(notBuilt)
  // The terminal of an editor may have set it, and Electron would be a plain Node then.
  const { ELECTRON_RUN_AS_NODE: _, ...env } = process.env
  await run(program, [built('electron', 'main.mjs')], env)
}

/**
 * The host runs in this process, which spares a second start of Node. One that is started anew gets its own. Whether the build
 * is still that of the sources is looked at while the browser comes up, and the start is taken back if it is not.
 */
async function runInBrowser() {
  const host = built('host', 'host.mjs')
  if (!isBuilt()) await buildWhenChanged().catch(notBuilt)
  const begun = await import(pathToFileURL(built('host', 'begin.mjs')).href)
    .then(({ beginProgram }) => beginProgram())
    // The sources may have been mended since.
    .catch((error) => ({ run: () => Promise.reject(error), giveWay() {} }))
  if (!begun.isOpenAlready && hasChanged()) {
    await begun.giveWay()
    await buildWhenChanged().catch(notBuilt)
    return run(process.execPath, [host])
  }
  process.once('beforeExit', (code) => code === startAgain && run(process.execPath, [host]))
  await begun.run()
}

if (!wantsElectron(process.platform, args, process.env)) await runInBrowser()
else
  await runInElectron().catch((error) => {
    console.error(withoutElectron(error))
    return runInBrowser()
  })
