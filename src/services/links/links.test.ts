/*
 * Checks which links the program may open or log, which addresses count as public, and how pages,
 * pictures and previews are fetched within limits of time, size and redirects. Fetches run either
 * against a real server on this machine, whose host names are resolved by a small table, or
 * against scripted answers that use no network. Both share a clock moved by hand and the same
 * options, and both can record what was asked, so that a test can show that a refused address got
 * no request.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { gzipSync } from 'node:zlib'
import { afterEach, expect, test } from 'vitest'
import { iconKeyOf, imageKeyOf } from '../../core/links/links.ts'
import { diskPictureCache } from '../../host/links/previews.ts'
import { publicRequests } from '../../host/links/request.ts'
import { createTestParts } from '../../host/start/test-host.ts'
import { createHandClock } from '../clock.ts'
import type { RequestFunction } from '../../bridge/web/request.ts'
import { describeLink, isAllowedAppLink } from './app-links.ts'
import { LinkPreviewService } from './previews.ts'
import { isPublicAddress } from './public-address.ts'
import { fetchPublic, type Web } from './public-fetch.ts'

// The host must match exactly and the scheme must be https. For mail, the decoded, lower-cased
// path must equal the one contact address, so a second recipient after a comma fails, and so does
// a bcc field.
test.each([
  ['https://www.quillmoor.example/help', true],
  ['http://quillmoor.example/help', false],
  ['https://quillmoor.example.evil.example/', false],
  ['mailto:HELLO%40quillmoor.example?subject=Hi', true],
  ['mailto:hello@quillmoor.example?bcc=all@evil.example', false],
  ['mailto:hello@quillmoor.example,other@evil.example', false],
  ['file:///etc/passwd', false],
  ['not a link', false],
])('the program itself may open %s: %s', (address, allowed) => expect(isAllowedAppLink(address)).toBe(allowed))

test('a log names no more of a link than its host', () => {
  expect(['http://a.example/secret?x', 'mailto:me@a.example', 'x'].map(describeLink)).toEqual([
    'http://a.example/…',
    'mailto:…',
    '(not a URL)',
  ])
})

test.each([
  ['93.184.216.34', true],
  ['2606:2800:220:1:248:1893:25c8:1946', true],
  ['127.0.0.1', false],
  ['10.1.2.3', false],
  ['100.100.0.1', false],
  ['169.254.169.254', false],
  ['172.31.255.255', false],
  ['192.168.0.1', false],
  ['224.0.0.1', false],
  ['0.0.0.0', false],
  ['::1', false],
  ['fe80::1', false],
  ['fd00::1', false],
  ['::ffff:127.0.0.1', false],
  ['::ffff:8.8.8.8', false],
  ['64:ff9b::7f00:1', false],
  ['2002:7f00:1::', false],
  ['2001:db8::1', false],
  ['2001:4860::8888', true],
  ['172.32.0.1', true],
  ['8.8.8.256', false],
  ['example.com', false],
])('%s lies in the open web: %s', (address, open) => expect(isPublicAddress(address)).toBe(open))

const clock = createHandClock(0)
let server: Server | null = null
afterEach(() => void server?.close())

/** A small web on this machine: "open.test" is a public host of it, "inside.test" is not. */
async function serve(answer: (request: IncomingMessage, response: ServerResponse) => void): Promise<[string, Web]> {
  server = createServer(answer)
  await new Promise<void>((done) => server!.listen(0, '0.0.0.0', done))
  const addresses: Record<string, string> = { 'open.test': '127.0.0.2', 'inside.test': '127.0.0.3' }
  return [
    `http://open.test:${(server.address() as AddressInfo).port}`,
    {
      clock,
      request: publicRequests({
        resolve: async (host) => [{ address: addresses[host] ?? '0.0.0.0', family: 4 }],
        // Takes the place of the real rule, which refuses loopback addresses and with them this
        // server.
        isPublic: (address) => address === '127.0.0.2',
      }),
    },
  ]
}
const options = { timeoutMs: 2000, mostBytes: 1000, accept: 'text/html' }

test('redirects are followed in the open web only, and without cookies', async () => {
  const asked: string[] = []
  const [web, network] = await serve((request, response) => {
    asked.push(`${request.headers.host!.split(':')[0]}${request.url} ${request.headers.cookie ?? ''}`.trim())
    const to = { '/a': '/b', '/in': web.replace('open', 'inside'), '/ip': 'http://127.0.0.1/', '/loop': '/loop' }[
      request.url!
    ]
    if (to) response.writeHead(302, { Location: to, 'Set-Cookie': 'x=1' }).end()
    else response.writeHead(200, { 'Content-Type': 'Text/HTML', 'Content-Encoding': 'gzip' }).end(gzipSync('page'))
  })
  const page = await fetchPublic(network, `${web}/a`, options)
  expect([page?.address, page?.type, new TextDecoder().decode(page?.bytes)]).toEqual([`${web}/b`, 'text/html', 'page'])
  expect(await fetchPublic(network, `${web}/in`, options)).toBe(null)
  expect(await fetchPublic(network, `${web}/ip`, options)).toBe(null)
  // inside.test leads to this same server, so a request to it would be listed here. The entries
  // would also end in x=1 if the cookie had been sent back.
  expect(asked).toEqual(['open.test/a', 'open.test/b', 'open.test/in', 'open.test/ip'])
  expect(await fetchPublic(network, `${web}/loop`, options)).toBe(null)
  // Four requests came before, so the loop was asked six times: the first request and five
  // redirects.
  expect(asked).toHaveLength(10)
})

test('a page is read as far as needed, a picture whole or not at all', async () => {
  const [web, network] = await serve((_, response) =>
    response.writeHead(200, { 'Content-Encoding': 'gzip' }).end(gzipSync('x'.repeat(50_000))),
  )
  // Packed, the 50,000 letters take far less than 1000 bytes, so the limit has to count them
  // unpacked.
  expect((await fetchPublic(network, web, options))?.bytes).toHaveLength(1000)
  expect(await fetchPublic(network, web, { ...options, whole: true })).toBe(null)
})

/** A host that cannot look names up, and answers as it is told. */
function scripted(status: number, location: string | undefined, pieces: readonly number[]): Web & { asked: string[] } {
  const asked: string[] = []
  // push returns the new length, so the first request gets the given status and later ones get
  // 200. Nothing here checks addresses, so a refusal must come from fetchPublic itself.
  const request: RequestFunction = async ({ address }) => ({
    status: asked.push(address) === 1 ? status : 200,
    header: (name) => (name === 'location' ? location : undefined),
    async *body() {
      for (const length of pieces) yield new Uint8Array(length)
    },
    close() {},
  })
  return { request, clock, asked }
}

// Exactly 1000 bytes pass and 1001 do not, whether the limit is reached within one piece or across
// several.
test.each([
  [[1000], 1000],
  [[400, 600], 1000],
  [[1000, 1], undefined],
  [[400, 600, 1], undefined],
])('a picture of at most 1000 bytes that comes in the pieces %j has the length %s', async (pieces, length) => {
  const picture = await fetchPublic(scripted(200, undefined, pieces), 'https://open.test/', { ...options, whole: true })
  expect(picture?.bytes.length).toBe(length)
})

test.each([
  'http://localhost/',
  'http://a.LOCALHOST./',
  'http://0x7f.1/',
  'http://[::ffff:10.0.0.1]/',
  'file:///etc/passwd',
])('no host is asked to follow a redirect to %s', async (location) => {
  const web = scripted(302, location, [])
  expect([await fetchPublic(web, 'https://open.test/', options), web.asked]).toEqual([null, ['https://open.test/']])
})

test('a page that stops in the middle is given up in time', async () => {
  // The answer is never ended. Once its first piece is written, the clock jumps by the whole time
  // limit, so the test need not wait two real seconds.
  const [web, network] = await serve((_, response) => response.write('<title>', () => clock.pass(options.timeoutMs)))
  expect(await fetchPublic(network, web, options)).toBe(null)
})

test('a preview is fetched once, and its pictures stay', async () => {
  const host = await createTestParts()
  const asked: string[] = []
  const [web, network] = await serve((request, response) => {
    asked.push(request.url!)
    if (request.url !== '/page') return response.end('picture')
    // Korean pages often still come in this charset.
    response.writeHead(200, { 'Content-Type': 'text/html; charset=euc-kr' })
    // The two bytes are one letter in EUC-KR, the 한 expected below; read as UTF-8 they would not
    // give it.
    return response.end(
      Buffer.concat([Buffer.from('<meta property="og:image" content="/a.png"><title>'), Buffer.from([0xc7, 0xd1])]),
    )
  })
  const previews = new LinkPreviewService(network, diskPictureCache(host))
  // Both calls start before either has an answer, so the second must share the first one's work:
  // /page is asked for once.
  const [preview, again] = await Promise.all([previews.preview(`${web}/page`), previews.preview(`${web}/page`)])
  expect(preview).toEqual({ title: '한', image: imageKeyOf(`${web}/a.png`), icon: iconKeyOf('open.test') })
  expect([again, asked.toSorted()]).toEqual([preview, ['/a.png', '/favicon.ico', '/page']])
  // The 7 is the length of "picture". Sorting compares the pairs as text, which puts 7,600 before
  // 7,64.
  expect(host.desktop.asked('shrinkPicture').toSorted()).toEqual([
    [7, 600],
    [7, 64],
  ])
  expect(await previews.image(preview!.image!)).toBe(`data:image/jpeg;base64,${btoa('picture')}`)
  expect([await previews.image('../../library'), await previews.preview('no link')]).toEqual([null, null])
  await host.end()
})
