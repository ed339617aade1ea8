// A display that nobody sees, for measurements of real windows.
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { createInterface } from 'node:readline'
import type { Readable } from 'node:stream'

export const canHaveDisplay = (): boolean => !spawnSync('Xvfb', ['-help'], { stdio: 'ignore' }).error

let started: Promise<string> | undefined
let stop = () => {}

/** For a test, whose process is ended without a word. */
export function stopOwnDisplay(): void {
  stop()
  started = undefined
}

/**
 * Runs the work with `DISPLAY` set to a display of its own. All measurements share it: the names that a program has once asked a
 * display for are numbers there, which mean something else on the next one.
 */
export async function onOwnDisplay<T>(work: (display: string) => Promise<T>): Promise<T> {
  const before = process.env.DISPLAY
  process.env.DISPLAY = await (started ??= startDisplay())
  try {
    return await work(process.env.DISPLAY)
  } finally {
    if (before === undefined) delete process.env.DISPLAY
    else process.env.DISPLAY = before
  }
}

async function startDisplay(): Promise<string> {
  const options = ['-displayfd', '3', '-screen', '0', '1920x1080x24', '-nolisten', 'tcp', '-noreset']
  const server = spawn('Xvfb', options, { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] })
  const failed = once(server, 'error').then(() => {
    throw new Error('Measuring windows needs Xvfb.')
  })
  const told = server.stdio[3] as Readable
  // The line's end comes in a write of its own, and the server ends when nobody is left to read that.
  const [number] = await Promise.race([once(createInterface(told), 'line'), failed])
  told.destroy()
  server.unref()
  stop = () => void server.kill()
  process.once('exit', stop)
  return `:${String(number).trim()}`
}
