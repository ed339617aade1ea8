// npm start: installs what is missing, builds what changed and runs the program until it ends.
import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { giveUp, prepare, projectFolder } from './prepare.mjs'

/** The host ends with this code when it wants to be started anew, for example in another language. */
const startAgain = 75

prepare()
const { buildWhenChanged } = await import('./build.mjs')
await buildWhenChanged().catch((error) => giveUp(`The program could not be built: ${error.message}`))

// Ctrl+C reaches the host as well; this script waits until it has ended in order.
process.on('SIGINT', () => {})
let host
process.on('SIGTERM', () => host?.kill('SIGTERM'))
do {
  host = spawn(
    process.execPath,
    ['--enable-source-maps', join(projectFolder, 'dist', 'host', 'host.mjs'), ...process.argv.slice(2)],
    { stdio: 'inherit' },
  )
  process.exitCode = await new Promise((done) => host.on('exit', (code) => done(code ?? 1)))
} while (process.exitCode === startAgain)
