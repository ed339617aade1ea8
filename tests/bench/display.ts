// A display that nobody sees, for measurements of real windows.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import type { Readable } from 'node:stream'

/** Runs the work with `DISPLAY` set to a display of its own. */
export async function onOwnDisplay<T>(work: (display: string) => Promise<T>): Promise<T> {
  const server = spawn('Xvfb', ['-displayfd', '3', '-screen', '0', '1920x1080x24', '-nolisten', 'tcp'], {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe'],
  })
  const failed = once(server, 'error').then(() => {
    throw new Error('Measuring windows needs Xvfb.')
  })
  const [number] = await Promise.race([once(server.stdio[3] as Readable, 'data'), failed])
  const before = process.env.DISPLAY
  process.env.DISPLAY = `:${String(number).trim()}`
  try {
    return await work(process.env.DISPLAY)
  } finally {
    if (before === undefined) delete process.env.DISPLAY
    else process.env.DISPLAY = before
    server.kill()
  }
}
