// One host for each data folder. The first keeps a socket that only this user can open; a later start says there what it
// was started with, and ends. While the first has no window to show for it, because it still starts or closes already, the later
// start asks again, and takes its place as soon as it has gone.
import { chmodSync, realpathSync } from 'node:fs'
import { mkdir, rm, rmdir, stat } from 'node:fs/promises'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { basename, dirname, join } from 'node:path'
import { jsonOrNull } from '../../core/base/json.ts'
import { errorCode } from '../../services/data/failures.ts'
import type { DataFolder } from '../data/folder.ts'
import { handedOverArgs } from './switches.ts'

const wordsMs = 2000
const pauseMs = 20
const staleMs = 5000
const longestPath = 100
const mostCharacters = 16_384
const notNow = 'not now'

/** Hears what a later start was started with. False when nothing can open for it now: it will ask again. */
type Opened = (args: string[]) => boolean

export interface Instance {
  onOpened(listener: Opened): void
  /** The next start uses the folder, and all that lies in it, from here on. */
  release(): Promise<void>
}

/** Null when a host runs on this folder already; it has the arguments now. */
export async function claimInstance(folder: DataFolder, args: readonly string[]): Promise<Instance | null> {
  folder.ensure()
  const path = await socketPath(folder)
  let hear: Opened = () => false
  const server = createServer({ allowHalfOpen: true }, (socket) => listenTo(socket, (opened) => hear(opened)))

  while (!(await listen(server, path))) {
    const first = await callFirst(path, args)
    if (first === 'opens') return null
    // Nobody answers there: the last host was killed. Of several starts one clears its socket away.
    const clearing = `${path}.clearing`
    if (first === 'gone' && (await claimFolder(clearing))) {
      if ((await callFirst(path, null)) === 'gone') await rm(path, { force: true })
      // Another start may have found it stale, where this one was held up.
      await rmdir(clearing).catch(() => {})
    }
    await new Promise((done) => setTimeout(done, pauseMs))
  }
  if (process.platform !== 'win32') chmodSync(path, 0o600)
  return {
    onOpened(listener) {
      hear = listener
    },
    async release() {
      // The system would look for it by the short name. Whoever starts from here on makes a new one.
      if (isTooLong(path)) await rm(path, { force: true })
      await new Promise((done) => server.close(done))
    },
  }
}

/** True for one caller at a time. Whoever was killed in between holds it for a few seconds only. */
async function claimFolder(path: string): Promise<boolean> {
  try {
    await mkdir(path)
    return true
  } catch {
    const made = await stat(path).catch(() => null)
    // Also when the clock was set back since.
    if (made && Math.abs(Date.now() - made.mtimeMs) > staleMs) await rmdir(path).catch(() => {})
    return false
  }
}

async function socketPath(folder: DataFolder): Promise<string> {
  if (process.platform !== 'win32') return join(folder.session, 'host.sock')
  // One folder has one name here, whichever way its path is written.
  const root = realpathSync.native(folder.root).toLowerCase()
  const { createHash } = await import('node:crypto')
  return `\\\\.\\pipe\\quillmoor-${createHash('sha256').update(root).digest('hex').slice(0, 16)}`
}

const isTooLong = (path: string) => process.platform !== 'win32' && Buffer.byteLength(path) > longestPath

/**
 * The systems allow a little over a hundred bytes for the path of a socket. A longer one is reached from within its folder: anywhere else
 * somebody could take the place first.
 */
function reach<T>(path: string, go: (path: string) => T): T {
  if (!isTooLong(path)) return go(path)
  const before = process.cwd()
  process.chdir(dirname(path))
  try {
    return go(basename(path))
  } finally {
    process.chdir(before)
  }
}

function listen(server: Server, path: string): Promise<boolean> {
  return new Promise((done, fail) => {
    const onError = (error: Error) => {
      server.off('listening', onListening)
      if (errorCode(error) === 'EADDRINUSE') done(false)
      else fail(error)
    }
    const onListening = () => {
      server.off('error', onError)
      server.unref()
      done(true)
    }
    server.once('error', onError).once('listening', onListening)
    reach(path, (near) => server.listen(near))
  })
}

/** Hears one line of arguments. */
function listenTo(socket: Socket, opened: Opened): void {
  let text = ''
  socket.setEncoding('utf8').setTimeout(wordsMs, () => socket.destroy())
  socket.on('error', () => socket.destroy())
  socket.on('data', (part) => {
    text += part
    if (text.length > mostCharacters) socket.destroy()
  })
  socket.on('end', () => {
    const args = jsonOrNull(text)
    // Whoever wrote anything else, or nothing, is no start of the program.
    const isStart = Array.isArray(args)
    socket.end(isStart && !opened(handedOverArgs(args.filter((arg) => typeof arg === 'string'))) ? notNow : '')
  })
}

/** What the host at the socket does with the arguments, however long it is busy; null only looks whether there is one. */
function callFirst(path: string, args: readonly string[] | null): Promise<'opens' | 'later' | 'gone'> {
  return new Promise((done) => {
    let reached = false
    let answer = ''
    const socket = reach(path, connect)
    socket.on('connect', () => {
      reached = true
      socket.end(args ? JSON.stringify(handedOverArgs(args)) : '')
    })
    socket.on('error', () => socket.destroy())
    socket.on('data', (part) => (answer += part))
    socket.on('close', () => done(!reached ? 'gone' : answer === notNow ? 'later' : 'opens'))
  })
}
