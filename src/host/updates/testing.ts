// A publisher's server on this machine, and an updater that asks it.
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, readdir, rm } from 'node:fs/promises'
import { createServer, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createHandClock } from '../../services/clock.ts'
import { createUpdater, type UpdaterSurroundings } from './updater.ts'

export interface Publishing extends Partial<Pick<UpdaterSurroundings, 'signatureOf'>> {
  /** Its text, or what differs from a sound one. */
  feed?: string | object
  /**
   * Answers for the installer in the server's place, so that a test can shorten it, change it or
   * leave it hanging.
   */
  send?: (response: ServerResponse, installer: Buffer) => void
}

export async function publish(installer: Buffer, { feed = {}, send, ...more }: Publishing = {}) {
  const sha512 = createHash('sha512').update(installer).digest('base64')
  // Size and digest are taken from the real bytes, so a feed object that replaces one field spoils
  // that one alone.
  const sound = { version: '1.10.0', file: 'new.exe', size: installer.length, sha512 }
  const seen = { requests: [] as string[], states: [] as string[], launched: [] as string[][], quits: 0, restarts: 0 }
  const server = createServer(({ url = '' }, response) => {
    // Noted before the answer is chosen, so requests that end in 404 are listed too.
    seen.requests.push(url)
    if (url === '/win/update.json')
      response.end(typeof feed === 'string' ? feed : JSON.stringify({ ...sound, ...feed }))
    else if (url !== '/win/new.exe') response.writeHead(404).end()
    else if (send) send(response, installer)
    else response.end(installer)
  })
  // Port 0 lets the system pick a free one. It is known only once the server listens, and start
  // reads it for the address of the feed.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const folder = await mkdtemp(join(tmpdir(), 'update-'))
  const clock = createHandClock(0)
  // Each call makes another updater on the same folder, clock and notes, as a later run of the
  // program would find them.
  const start = () =>
    createUpdater({
      feed: `http://127.0.0.1:${(server.address() as AddressInfo).port}/win/update.json`,
      publisher: 'The Makers',
      version: '1.9.3',
      folder,
      clock,
      fetch,
      signatureOf: async () => ({ signer: 'The Makers' }),
      // Only noted, never run: the installer is random bytes in the tests.
      launch: async (path, args) => void seen.launched.push([path, ...args]),
      quit: () => void seen.quits++,
      startAgain: () => void seen.restarts++,
      // A state reported several times in a row is noted once, so the list shows the changes
      // alone.
      changed: ({ state }) => void (seen.states.at(-1) === state || seen.states.push(state)),
      ...more,
    })
  return {
    start,
    seen,
    clock,
    files: async () => (await readdir(folder)).map((name) => join(folder, name)),
    async end() {
      // Answers that a test left hanging would keep their connections open, so these are closed by
      // force.
      server.close().closeAllConnections()
      await rm(folder, { recursive: true })
    },
  }
}
