// What both drivers know of the operating system.
import { release } from 'node:os'
import { version } from '../../core/program/version.ts'
import type { ProgramFacts, SignIn, Updater } from './contract.ts'

export const settingsPages = { signIn: 'ms-settings:signinoptions', notifications: 'ms-settings:notifications' }

/**
 * Any platform but Windows and macOS counts as Linux, so "freebsd" gives "linux". The release is
 * that of the running computer, whatever platform is passed.
 */
export const systemFacts = (platform: string = process.platform) =>
  ({
    version,
    platform: platform === 'win32' || platform === 'darwin' ? platform : 'linux',
    systemRelease: release(),
  }) satisfies Partial<ProgramFacts>

export const noUpdates: Updater = {
  status: () => ({ state: 'disabled' }),
  check: async () => ({ state: 'disabled' }),
  install: () => false,
}

/**
 * Used where there is no Windows system to ask: `ask` never answers `verified`, so nobody gets
 * through by it.
 */
export const noSignIn: SignIn = {
  state: async () => 'unsupported',
  ask: async () => 'failed',
  close() {},
  coverThumbnail() {},
}
