// Runs the program in Electron.
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import * as electron from 'electron'
import { systemClock } from '../../start/clock.ts'
import { installLastResort } from '../../start/last-resort.ts'
import { openWindowsSystem } from '../win32/system.ts'
import { launchInElectron } from './launch.ts'

/**
 * Hands the process's arguments, environment and build paths to the launch, once the last-resort
 * handling is installed.
 */
const { argv, env, platform } = process
const here = dirname(fileURLToPath(import.meta.url))

installLastResort()
// Only the preparation is awaited; the returned `running` is left alone.
await launchInElectron(electron, {
  argv,
  env,
  built: join(here, '..'),
  preload: join(here, 'preload.cjs'),
  // Called later, once Electron is ready.
  openSystem: () => (platform === 'win32' ? openWindowsSystem(env, systemClock) : null),
})
