/*
 * Runs a real page server on a temporary folder and talks to it over local connections. One
 * server, started before the tests, is shared by nearly all of them, so its tickets and file list
 * carry over from test to test. Plain requests go through `get`, which keeps only the status and
 * two headers; the tests of sockets and broken-off requests open connections of their own. The
 * server runs in the test process itself, so its open files and the clock can be reached from
 * here.
 */
import { once } from 'node:events'
import { request } from 'node:http'
import { mkdirSync, mkdtempSync, readdirSync, readlinkSync, rmSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { WebSocket } from 'ws'
import { pageHost, pageOrigin } from './address.ts'
import { type PageServer, startPageServer } from './server.ts'

let folder: string
let server: PageServer

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'quillmoor-server-'))
  mkdirSync(join(folder, 'views'))
  writeFileSync(join(folder, 'secret.json'), '{}')
  writeFileSync(join(folder, 'views', 'index.html'), 'the program')
  // Large enough that the answer is still under way when a test breaks it off.
  writeFileSync(join(folder, 'views', 'large.txt'), Buffer.alloc(20_000_000))
  mkdirSync(join(folder, 'views', 'assets'))
  for (const name of ['main-1.js', 'some-worker-1.js']) writeFileSync(join(folder, 'views', 'assets', name), '')
  server = await startPageServer({ folder: join(folder, 'views'), reach: ['https://sync.example'] })
  // Written after the server has listed its files, so a request for it gets 404 although it is on
  // the disk.
  writeFileSync(join(folder, 'views', 'later.html'), 'not in the list')
})
afterAll(async () => {
  await server.close()
  rmSync(folder, { recursive: true })
})

interface Got {
  readonly status: number
  readonly policy: string
  readonly cache: string
}

/**
 * The default server is looked up at each call, after `beforeAll` has set it. The host is only a
 * header here; the connection goes to this machine whatever it says.
 */
function get(path: string, host = pageHost, { port } = server): Promise<Got> {
  return new Promise((resolve, reject) => {
    const asked = request({ port, path, headers: { host } }, (answer) => {
      // Nobody reads the body, and an answer left unread would hold its connection.
      answer.resume()
      const { 'content-security-policy': policy, 'cache-control': cache } = answer.headers
      resolve({ status: answer.statusCode!, policy: String(policy), cache: String(cache) })
    })
    asked.on('error', reject).end()
  })
}

test('only the files of the program are served, and only under the name of the windows', async () => {
  // URL parsing turns the third and fourth path into `/secret.json`, while `%2f` stays part of a
  // name in the last. None of these names is in the list.
  const paths = ['/?view=main', '/later.html', '/../secret.json', '/%2e%2e/secret.json', '/..%2fsecret.json']
  expect(await Promise.all(paths.map(async (path) => (await get(path)).status))).toEqual([200, 404, 404, 404, 404])
  expect((await get('/', `127.0.0.1:${server.port}`)).status).toBe(403)
  expect((await get('/', `evil.example:${server.port}`)).status).toBe(403)
})

test('any browser gets the planner, and none of the scenes that pictures are taken of', async () => {
  const hosts = ['localhost:1']
  // Giving `hosts` at all is what makes the server redirect scenes; the shared server has none and
  // answers the same path with 200 below.
  const open = await startPageServer({ folder: join(folder, 'views'), hosts: () => hosts })
  const statusOf = (path: string) => get(path, hosts[0], open).then(({ status }) => status)
  expect(await Promise.all(['/', '/?view=settings', '/?view=snap&shot=menu'].map(statusOf))).toEqual([200, 200, 302])
  await open.close()
  expect((await get('/?view=snap&shot=menu')).status).toBe(200)
})

// None of these parses as a URL, even against the page origin, so the server has to test them
// before it builds one.
test.each(['//', '//[', 'http://:80/'])('the request for %s is a bad one', async (path) =>
  expect((await get(path)).status).toBe(400),
)

test('a socket that is refused and then reset does nothing to the server', async () => {
  for (let count = 0; count < 20; count++) {
    const socket = connect(server.port, '127.0.0.1')
    // No ticket is sent along, so the server answers 403 and ends the socket.
    socket.write(`GET /bridge HTTP/1.1\r\nHost: ${pageHost}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`)
    // Before the refusal is written, and after it.
    await once(socket, count % 2 ? 'data' : 'connect')
    // A reset raises an error on the server's side of the socket; with no listener there it would
    // be thrown in this process.
    socket.resetAndDestroy()
  }
  expect((await get('/')).status).toBe(200)
})

test.runIf(process.platform === 'linux')('a page that breaks its request off leaves no file open', async () => {
  for (let count = 0; count < 20; count++) {
    const asked = request({ port: server.port, path: '/large.txt', headers: { host: pageHost } })
    const [answer] = await once(asked.end(), 'response')
    answer.destroy()
  }
  // Looks through this process's own descriptors, which include those of the server.
  const open = () => readdirSync('/proc/self/fd').filter((name) => linkOf(name).endsWith('large.txt'))
  // The files are closed some time after the client has gone, so this asks repeatedly.
  await vi.waitFor(() => expect(open()).toEqual([]))
})

function linkOf(handle: string): string {
  try {
    // A descriptor may be closed between the listing and this call, as the one used for the
    // listing itself is.
    return readlinkSync(`/proc/self/fd/${handle}`)
  } catch {
    return ''
  }
}

test('only the planner window reaches the addresses outside', async () => {
  const policies = [(await get('/?view=main')).policy, (await get('/?view=settings')).policy]
  expect(policies.map((policy) => policy.includes('https://sync.example'))).toEqual([true, false])
  // The pattern would find a plain `'unsafe-eval'` too, so the planner window is shown to have the
  // narrower form alone.
  expect(policies.map((policy) => policy.match(/'[a-z-]*unsafe-eval'/g))).toEqual([["'wasm-unsafe-eval'"], null])
})

test('a worker asks for its script at each start, as the addresses that it may reach come with it', async () => {
  const [page, worker] = [await get('/assets/main-1.js'), await get('/assets/some-worker-1.js')]
  expect([page.cache, worker.cache]).toEqual([expect.stringContaining('immutable'), 'no-cache'])
  // The request names no view, which counts as `main`, so the outside addresses are in the policy.
  expect(worker.policy).toContain('https://sync.example')
})

test('a file that is handed over can be fetched once, by the windows alone', async () => {
  const file = async () => ({ id: 'a', bytes: Buffer.from('{}') })
  const [path, missing, failing] = [file, async () => null, () => Promise.reject(new Error('gone'))].map(
    server.handOver,
  )
  // The host is tested before the ticket is redeemed, so this refusal leaves the file for the
  // first request below.
  expect((await get(path!, `127.0.0.1:${server.port}`)).status).toBe(403)
  const answers = [path!, path!, missing!, failing!, '/handed/guessed']
  const statuses: number[] = []
  // One after another, as the second request for the same path must come after the first has used
  // it up.
  for (const address of answers) statuses.push((await get(address)).status)
  expect(statuses).toEqual([200, 404, 404, 404, 404])
})

test('a socket needs a fresh ticket, the right origin and the right host', async () => {
  const taken: string[] = []
  const ticketFor = (name: string) => server.issueTicket(() => taken.push(name))
  const connect = (ticket: string, headers: { host?: string; origin?: string } = {}) =>
    new Promise<boolean>((done) => {
      const { host = pageHost, origin = pageOrigin } = headers
      // The ticket travels as the WebSocket subprotocol, where the server looks for it.
      const socket = new WebSocket(`ws://127.0.0.1:${server.port}/bridge`, ticket, { headers: { host }, origin })
      socket.on('open', () => done(true)).on('error', () => done(false))
    })

  const ticket = ticketFor('a')
  expect(await connect(ticket)).toBe(true)
  expect(await connect(ticket)).toBe(false)
  expect(await connect('guessed')).toBe(false)
  expect(await connect(ticketFor('b'), { origin: 'https://evil.example' })).toBe(false)
  expect(await connect(ticketFor('c'), { host: `127.0.0.1:${server.port}` })).toBe(false)
  const old = ticketFor('d')
  // A ticket lasts 30 seconds, so 31 seconds on this one has run out.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 31_000)
  expect(await connect(old)).toBe(false)
  vi.restoreAllMocks()
  // A refused connection never reaches the callback of its ticket.
  expect(taken).toEqual(['a'])
})
