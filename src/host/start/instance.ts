// One host for each data folder. The first keeps a socket that only this user can open; a later start says there what it
// was started with, and ends.
import { chmodSync, realpathSync } from 'node:fs'
import { mkdir, rm, rmdir, stat } from 'node:fs/promises'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { basename, dirname, join } from 'node:path'
import { errorCode } from '../../services/data/failures.ts'
import type { DataFolder } from '../data/folder.ts'
import { handedOverArgs } from './switches.ts'

const answerMs = 2000
const pauseMs = 20
const staleMs = 5000
const longestPath = 100
const mostCharacters = 16_384

export interface Instance {
  /** Hears the arguments of later starts, those that came before it listens included. */
  onOpened(listener: (args: string[]) => void): void
  release(): Promise<void>
}

/** Null when a host runs on this folder already; it has the arguments now. */
export async function claimInstance(folder: DataFolder, args: readonly string[]): Promise<Instance | null> {
  folder.ensure()
  const path = await socketPath(folder)
  const early: string[][] = []
  let hear: (opened: string[]) => void = (opened) => early.push(opened)
  const server = createServer((socket) => listenTo(socket, (opened) => hear(opened)))

  while (!(await listen(server, path))) {
    if (await callFirst(path, args)) return null
    // Nobody answers there: the last host was killed. Of several starts one clears its socket away.
    const clearing = `${path}.clearing`
    if (await claimFolder(clearing)) {
      if (!(await callFirst(path, null))) await rm(path, { force: true })
      await rmdir(clearing)
    }
    await new Promise((done) => setTimeout(done, pauseMs))
  }
  if (process.platform !== 'win32') chmodSync(path, 0o600)
  return {
    onOpened(listener) {
      hear = listener
      for (const opened of early.splice(0)) listener(opened)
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
    const onError = (error: Error) => (errorCode(error) === 'EADDRINUSE' ? done(false) : fail(error))
    server.once('error', onError)
    reach(path, (near) =>
      server.listen(near, () => {
        server.off('error', onError)
        server.unref()
        done(true)
      }),
    )
  })
}

/** Hears one line of arguments. */
function listenTo(socket: Socket, opened: (args: string[]) => void): void {
  let text = ''
  socket.setEncoding('utf8').setTimeout(answerMs, () => socket.destroy())
  socket.on('error', () => socket.destroy())
  socket.on('data', (part) => {
    text += part
    if (text.length > mostCharacters) socket.destroy()
  })
  socket.on('end', () => {
    socket.end()
    try {
      const args: unknown = JSON.parse(text)
      if (Array.isArray(args)) opened(handedOverArgs(args.filter((arg) => typeof arg === 'string')))
    } catch {
      // Whoever wrote this, or nothing, is no start of the program.
    }
  })
}

/** Whether a host listens at the socket, however busy it is. It gets the arguments; null only looks. */
function callFirst(path: string, args: readonly string[] | null): Promise<boolean> {
  return new Promise((done) => {
    let reached = false
    const socket = reach(path, connect)
    socket.on('connect', () => {
      reached = true
      socket.end(args ? JSON.stringify(handedOverArgs(args)) : '')
    })
    socket.setTimeout(answerMs, () => socket.destroy())
    socket.on('error', () => socket.destroy())
    socket.on('close', () => done(reached))
    socket.resume()
  })
}
