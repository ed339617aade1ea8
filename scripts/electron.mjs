// Electron's program, which its package does not hold but fetches.
import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { projectFolder } from './prepare.mjs'

/** The path of the program; it is fetched only when it is not there yet. Throws with the reason. */
export function fetchElectron({ folder = join(projectFolder, 'node_modules', 'electron'), env = {} } = {}) {
  const { status, stderr } = spawnSync(process.execPath, [join(folder, 'install.js')], {
    stdio: ['ignore', 'inherit', 'pipe'],
    encoding: 'utf8',
    env: { ...process.env, ...env },
  })
  if (status !== 0)
    throw new Error(`it could not be fetched: ${/^\w*Error.*/m.exec(stderr)?.[0] ?? 'no reason was given'}`)
  return join(folder, 'dist', readFileSync(join(folder, 'path.txt'), 'utf8'))
}

export const withoutElectron = (error) =>
  `Electron does not run (${error.message}), so a browser shows the windows: without the shape of the paper, the lock, the tray and the key for every program.`
