// One host for each data folder. The first keeps a socket that only this user can open; a later start says there what it
// was started with, and ends.
import { createHash, randomUUID } from 'node:crypto'
import { chmod, mkdir, rm, stat } from 'node:fs/promises'
import { connect, createServer, type Server, type Socket } from 'node:net'
import { tmpdir, userInfo } from 'node:os'
import { join } from 'node:path'
import type { DataFolder } from '../data/folder.ts'
import { errorCode } from '../data/write.ts'
import { handedOverArgs } from './switches.ts'

const answerMs = 2000
const settleMs = 100
/** The systems allow a little over a hundred bytes. */
const longestPath = 100
const mostCharacters = 16_384

export interface Instance {
  /** Hears the arguments of later starts, those that came before it listens included. */
  onOpened(listener: (args: string[]) => void): void
  release(): Promise<void>
}

/** Null when a host runs on this folder already; it has the arguments now. */
export async function claimInstance(folder: DataFolder, args: readonly string[]): Promise<Instance | null> {
  const path = await socketPath(folder)
  const own = randomUUID()
  const early: string[][] = []
  let hear: (opened: string[]) => void = (opened) => early.push(opened)
  const server = createServer((socket) => answer(socket, own, (opened) => hear(opened)))
  let tookOver = false

  while (!(await listen(server, path))) {
    if (await callFirst(path, args)) return null
    // Nobody answers there: the host was killed, and the new one takes its place.
    await rm(path, { force: true })
    tookOver = true
  }
  if (process.platform !== 'win32') await chmod(path, 0o600)
  if (tookOver) {
    // Another start may have done the same just now; the one whose socket is reached stays.
    await new Promise((done) => setTimeout(done, settleMs))
    if ((await callFirst(path, [], own)) === 'other') {
      server.close()
      await callFirst(path, args)
      return null
    }
  }
  return {
    onOpened(listener) {
      hear = listener
      for (const opened of early.splice(0)) listener(opened)
    },
    release: () => new Promise((done) => server.close(() => done())),
  }
}

async function socketPath(folder: DataFolder): Promise<string> {
  const name = `quillmoor-${createHash('sha256').update(folder.root).digest('hex').slice(0, 16)}`
  if (process.platform === 'win32') return `\\\\.\\pipe\\${name}`
  const path = join(folder.session, 'host.sock')
  if (Buffer.byteLength(path) <= longestPath) return path
  const own = join(tmpdir(), `${name}-${userInfo().uid}`)
  await mkdir(own, { recursive: true, mode: 0o700 })
  const { uid, mode } = await stat(own)
  if (uid !== userInfo().uid || (mode & 0o77) !== 0) throw new Error(`${own} belongs to somebody else`)
  return join(own, 'host.sock')
}

function listen(server: Server, path: string): Promise<boolean> {
  return new Promise((done, fail) => {
    const onError = (error: Error) => (errorCode(error) === 'EADDRINUSE' ? done(false) : fail(error))
    server.once('error', onError)
    server.listen(path, () => {
      server.off('error', onError)
      server.unref()
      done(true)
    })
  })
}

/** Says who it is, then hears one line of arguments. */
function answer(socket: Socket, own: string, opened: (args: string[]) => void): void {
  let text = ''
  socket.setEncoding('utf8').setTimeout(answerMs, () => socket.destroy())
  socket.on('error', () => socket.destroy())
  socket.write(`${own}\n`)
  socket.on('data', (part) => {
    text += part
    if (text.length > mostCharacters) return void socket.destroy()
    if (!text.endsWith('\n')) return
    socket.end()
    try {
      const args: unknown = JSON.parse(text)
      if (Array.isArray(args)) opened(handedOverArgs(args.filter((arg) => typeof arg === 'string')))
    } catch {
      // Whoever wrote this is no start of the program.
    }
  })
}

/** Reaches the host at the socket; null when there is none. With `own`, only looks who answers. */
function callFirst(path: string, args: readonly string[], own?: string): Promise<'own' | 'other' | null> {
  return new Promise((done) => {
    const socket = connect(path)
    let id = ''
    socket.setEncoding('utf8').setTimeout(answerMs, () => socket.destroy())
    socket.on('error', () => socket.destroy())
    socket.on('close', () => done(id === '' ? null : id === own ? 'own' : 'other'))
    socket.on('data', (part) => {
      id = String(part).trim()
      if (own === undefined) socket.end(`${JSON.stringify(handedOverArgs(args))}\n`)
      else socket.destroy()
    })
  })
}
