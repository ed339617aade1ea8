/*
 * Runs the catalog cache, its fetcher and its proof against a sticker server started for each
 * test, with a Map in place of the device's database. Most tests begin with `start`, which
 * publishes catalog 5 and has it accepted; they then change what the server sends or what the Map
 * holds, and look at the answer and at what is left. The two tables list forged catalogs, which
 * arrive whole but must be refused, and failing servers, which must leave the Map as it was. The
 * source rules and the key-value store are tested without a server.
 */
import { type Answer, endless, startStickerServer } from '../../../tests/sticker-server.ts'
import { expect, onTestFinished, test, vi } from 'vitest'
import { assetsOf, catalogAssetsToKeep, catalogStateOf } from '../../core/stickers/catalog.ts'
import { catalogSource } from '../../core/stickers/source.ts'
import { StickerCatalogCache } from './cache.ts'
import { catalogFetcher } from './fetcher.ts'
import { stickerKvStore } from './kv-store.ts'
import { verifyCatalog } from './verify.ts'

type Server = Awaited<ReturnType<typeof startStickerServer>>

/** A device that has accepted the fifth catalog. */
async function start(items = (server: Server): object[] => [server.item('night')]) {
  const server = await startStickerServer()
  const source = catalogSource(server.env)!
  // Handed out with the rest, so that a test can compare or damage the raw texts behind the
  // cache's back.
  const kept = new Map<string, string>()
  const cache = new StickerCatalogCache(
    { get: async (key) => kept.get(key) ?? null, set: async (key, text) => void kept.set(key, text) },
    source,
  )
  const fetcher = catalogFetcher(source)
  // Five leaves room on both sides: later tests send 4 as older, 6 as newer and another 5 as a
  // clash.
  server.publish(server.envelope(5, items(server)))
  expect(await cache.refresh(fetcher)).toBe('updated')
  return { server, source, kept, cache, fetcher, items: (await cache.catalog())!.items }
}

test('only a run with both a host on this machine and a key for tests has a catalog', () => {
  const key = `test-1:${'A'.repeat(43)}=`
  const sourceOf = (url?: string, given?: string) =>
    catalogSource({ QUILLMOOR_STICKER_URL: url, QUILLMOOR_STICKER_KEY: given })
  expect(sourceOf('http://127.0.0.1:81/', key)).toMatchObject({ catalogHost: 'http://127.0.0.1:81', release: false })
  // In the third address a URL parser takes what stands before the @ for a user name and password,
  // so the host is the one after it.
  const refused = [
    sourceOf(),
    sourceOf('http://127.0.0.1:81'),
    sourceOf('http://127.0.0.1:81@else.example', key),
    sourceOf('http://localhost:81', `qm${key}`),
  ]
  expect(refused).toEqual([null, null, null, null])
})

/**
 * `outer` changes the envelope around the signed body, `inner` the body itself. The older one with
 * a new number says 6 outside and 4 inside; were the two not compared, an old catalog could be
 * played again under any number.
 */
const forged: [name: string, reason: string, make: (server: Server) => string][] = [
  ['a list', 'bad-shape', () => '[]'],
  ['the key "constructor"', 'unknown-key', ({ envelope }) => envelope(6, [], { outer: { keyId: 'constructor' } })],
  ['the key "__proto__"', 'unknown-key', ({ envelope }) => envelope(6, [], { outer: { keyId: '__proto__' } })],
  ['a swapped body', 'bad-sha', ({ envelope }) => envelope(6, [], { outer: { body: '{}' } })],
  [
    'a signature for something else',
    'bad-sig',
    ({ envelope }) => envelope(6, [], { label: 'quillmoor-sticker-catalog/v1' }),
  ],
  ['an older one with a new number', 'bad-body', ({ envelope }) => envelope(4, [], { outer: { seq: 6 } })],
  [
    'pictures elsewhere',
    'bad-body',
    ({ envelope }) => envelope(6, [], { inner: { assetBase: 'https://else.example/' } }),
  ],
  ['an older one', 'old', ({ envelope }) => envelope(4, [])],
  ['another of the same number', 'same-seq-other', ({ envelope }) => envelope(5, [])],
]
test.each(forged)('%s is rejected as "%s", and the last good catalog stays', async (_, reason, make) => {
  const { server, cache, fetcher, items } = await start()
  server.publish(make(server))
  // The elements are awaited in order, so the catalog is read after the refusal and must still be
  // the one from `start`.
  expect([await cache.refresh(fetcher), (await cache.catalog())?.items]).toEqual([`rejected:${reason}`, items])
})

const failing: [name: string, result: string, answer: Answer][] = [
  ['is gone', 'none', (response) => response.writeHead(404).end()],
  ['fails', 'failed', (response) => response.writeHead(500).end()],
  ['redirects', 'failed', (response) => response.writeHead(302, { Location: '/elsewhere' }).end()],
  ['stalls', 'failed', (response) => response.write('{')],
  ['never ends', 'failed', endless],
  ['swaps what it sends', 'rejected:bad-shape', (response) => response.end('<svg/>')],
]
test.each(failing)('a server that %s changes nothing', async (name, result, answer) => {
  const { server, source, cache, kept, items } = await start()
  const before = new Map(kept)
  // Only the stalling server is cut off by time. With 600,000 ms the other cases must end for
  // another reason, such as the status or the size.
  const patience = name === 'stalls' ? 100 : 600_000
  const fetcher = catalogFetcher(source, { catalog: patience, picture: patience })
  // Set only after `start`, since the first catalog has to arrive undisturbed.
  Object.assign(server.odd, { catalog: answer, picture: answer })
  expect([await cache.refresh(fetcher), await cache.fetchAssets(assetsOf(items), fetcher), kept]).toEqual([
    result,
    0,
    before,
  ])
  expect(server.asked.map(({ path }) => path)).not.toContain('/elsewhere')
})

test('what is damaged on the device is fetched again, but never as an older catalog', async () => {
  const { server, cache, kept, fetcher, items } = await start()
  const again = async () => [await cache.refresh(fetcher), await cache.fetchAssets(assetsOf(items), fetcher)]
  // The state is spared, so the tag, number and digest outlive the catalog they describe.
  const damage = () => kept.forEach((_, key) => key.endsWith('.state') || kept.set(key, 'AAAA'))
  // `start` fetches no pictures, so the first round brings both of the one item and the second
  // finds them stored.
  expect([await again(), await again()]).toEqual([
    ['not-modified', 2],
    ['not-modified', 0],
  ])
  damage()
  // With no readable catalog the tag is not sent, so the server answers in full. Number 5 with the
  // noted digest is accepted once more.
  expect(await again()).toEqual(['updated', 2])
  damage()
  server.publish(server.envelope(4, []))
  // The catalog is lost again, but the noted number 5 still refuses 4.
  expect(await cache.refresh(fetcher)).toBe('rejected:old')
})

test('a catalog replaces nothing that is built in; what is retired is kept where it is in use', async () => {
  const { items } = await start(({ item }) => [
    ...['basement', 'partner-duvedizo', '__proto__'].map((id) => item(id, { pack: 'other' })),
    item('stars', { pack: 'base', sticker: 'star' }),
    item('constructor', { paper: 'ffeedd', finish: 'velvet' }),
    item('old', { kind: 'pad', status: 'retired' }),
  ])
  const { sheets, pads, shelfPads } = catalogStateOf(items, () => null)
  // Of six items one sheet remains, its unusable paper and finish replaced by defaults. The
  // retired pad can still be looked up but is not on the shelf.
  expect([[...sheets.values()], [...pads.keys()], shelfPads]).toMatchObject([
    [{ id: 'constructor', paper: 'FFFFFF', finish: 'matte', stickers: [{ s: 1 }] }],
    ['old/pad'],
    [],
  ])
  // Each item has two pictures: those of `constructor` are always kept, those of the retired pad
  // only while it is in use, hence 2 and 4.
  expect([[], ['old/pad']].map((inUse) => catalogAssetsToKeep(items, inUse).length)).toEqual([2, 4])
})

test('without the platform’s check the library answers the same; a release takes no key for tests', async () => {
  const { server, source } = await start()
  expect(await verifyCatalog(server.envelope(1, []), { ...source, release: true })).toBe('test-key')
  // Forces the way through the library. The spy sits on the global `crypto`, so it must be taken
  // off even when an expectation fails.
  const missing = vi.spyOn(crypto.subtle, 'importKey').mockRejectedValue(new Error('not supported'))
  onTestFinished(() => missing.mockRestore())
  expect(await verifyCatalog(server.envelope(1, []), source)).toMatchObject({ seq: 1 })
  // The library has to refuse as well, not merely answer.
  expect(await verifyCatalog(server.envelope(1, [], { label: '' }), source)).toBe('bad-sig')
})

test('what could not be written is still what is read', async () => {
  // Every read finds 'older' and every write fails, so 'newer' can only come from the texts held
  // in memory.
  const store = stickerKvStore((async (mode: string) =>
    mode === 'readonly' ? 'older' : Promise.reject(new Error('full'))) as never)
  await store.set('key', 'newer')
  expect([await store.get('key'), await store.get('other')]).toEqual(['newer', 'older'])
})
