/*
 * Exercises the online side of the desktop host (news, partner calls, the daily ping and usage
 * reports) against a local peer whose answers each test sets, and on a clock the tests move by
 * hand. Some tests call through the planner window as the real views do; others build NewsService
 * or DailyPing directly on test parts, to control the files beneath them. The requests a peer has
 * received are the evidence for what was sent and, just as often, for what was not. Whatever a
 * test starts is registered in ends and shut down after it.
 */
import { readFile, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { afterEach, expect, test, vi } from 'vitest'
import { type PeerAnswer, startPeer } from '../../../tests/peer.ts'
import type { PingRecord } from '../../bridge/members/usage.ts'
import { version } from '../../core/program/version.ts'
import { AppSettings } from '../../services/data/app-settings.ts'
import { NewsService } from '../../services/news/service.ts'
import { plainRequests } from '../../services/publisher.ts'
import { DailyPing } from '../../services/usage/daily-ping.ts'
import { appInfoOf } from '../services/app-info.ts'
import { createTestParts, settled, startTestHost } from '../start/test-host.ts'

const HOUR = 3_600_000
const CODE = 'A'.repeat(22)
const ends: (() => unknown)[] = []
afterEach(async () => {
  // splice empties the list while handing it over, so the next test begins with none. The ends run
  // one after another in the order of the list, which is why the last step of the welcome test
  // puts its own in front.
  for (const end of ends.splice(0)) await end()
  vi.restoreAllMocks()
})

async function peerThat(answer: PeerAnswer) {
  const peer = await startPeer(answer)
  ends.push(peer.close)
  return peer
}

async function hostWith(env: Record<string, string>) {
  const host = await startTestHost({
    env: { QUILLMOOR_NO_NEWS: '', ...env },
    settings: { 'news.lastSeenAppVersion': version },
  })
  host.planner.startValues()
  ends.push(host.end)
  return host
}

/**
 * Its id is what the notice test and the kept-feed test look for in lists, cards and stored
 * settings.
 */
const item = {
  id: 'a',
  date: '2026-03-01',
  kind: 'notice',
  importance: 'important',
  title: { ko: '제목' },
  body: { ko: '글' },
}
const feed = { version: 1, items: [item] }

test('with no address set nothing is asked of anybody, and the release note is listed', async () => {
  const fetched = vi.spyOn(globalThis, 'fetch')
  const { planner, clock } = await hostWith({})
  // More than a day, so that a daily refresh would have come due as well.
  clock.pass(25 * HOUR)
  expect(await planner.call('news.list', {})).toMatchObject({ feedHost: null, rows: [{ id: `app-${version}` }] })
  expect(await planner.call('shell.usage')).toMatchObject({ flag: false, target: null })
  expect(await planner.call('shell.telemetry')).toMatchObject({ hasReceiver: false })
  expect(await planner.call('shell.usagePost', '[{}]')).toBe(0)
  // Checked last, so that it covers the start, the 25 hours and every call above.
  expect(fetched).not.toHaveBeenCalled()
})

test('a notice comes once, after an hour away; the feed is asked for no more often than that', async () => {
  // The first answer carries a tag, and a request that repeats the tag gets 304 without a body.
  // The notice opened after the second request must therefore come from the kept copy.
  const peer = await peerThat(({ headers }, response) => {
    response.setHeader('etag', '"one"')
    return headers['if-none-match'] === '"one"' ? 304 : feed
  })
  const { planner, clock, desktop, heard, root } = await hostWith({ QUILLMOOR_NEWS_URL: peer.address })
  // Waits until the fetch of the start has landed; otherwise the request counts below would race
  // with it.
  await expect.poll(() => heard(planner, 'news.onChange')).toHaveLength(1)
  const awayFor = async (ms: number) => {
    desktop.emit('suspend', null)
    clock.sleep(ms)
    // The focus has to come before the resume, since a return is ignored while no window of the
    // program is focused.
    planner.focus()
    desktop.emit('resume', null)
    await settled()
  }
  // One millisecond short of the limit: neither a turn nor a second request.
  await awayFor(HOUR - 1)
  expect([peer.requests.length, heard(planner, 'news.onTurn')]).toEqual([1, []])
  // Exactly an hour is long enough, as the limit itself counts as away.
  await awayFor(HOUR)
  await expect.poll(() => heard(planner, 'news.onTurn')).toEqual([{ paperFront: true }])
  expect(peer.requests).toHaveLength(2)
  expect(await planner.call('news.open', {})).toMatchObject({ type: 'notice', id: 'a' })
  // Opening the notice marked it as seen, so a second call finds nothing. The stored settings
  // below keep that for later starts.
  expect(await planner.call('news.open', {})).toBe(null)
  expect(JSON.parse(await readFile(join(root, 'app-settings.json'), 'utf8'))['news.seen']).toContain('a')

  await planner.call('news.setFetchEnabled', false)
  // Long enough for a return and a daily refresh, yet the count stays at two with fetching
  // switched off.
  await awayFor(30 * HOUR)
  expect(peer.requests).toHaveLength(2)
})

test('the next start lists the kept feed whatever the server does, and starts empty on a damaged one', async () => {
  const peer = await peerThat(() => feed)
  const { folder, clock, end } = await createTestParts()
  ends.push(end)
  // A start is a new service over the same folder and clock, so only what lies in the files
  // carries over from one to the next.
  const start = async () => {
    const parts = {
      request: plainRequests,
      clock,
      settings: null,
      feed: { address: peer.address, files: folder.files },
    }
    const service = new NewsService({ ...parts, platform: 'win', lang: () => 'ko' })
    // Puts an hour between the starts, so that the refresh is not held back as too recent.
    clock.sleep(HOUR)
    await service.refresh('open')
    return (await service.list({})).rows.some(({ id }) => id === 'a')
  }
  expect(await start()).toBe(true)
  const empty = { version: 1, items: [] }
  // A server error, an unknown feed version and a body of more than 65,536 characters. None of
  // them may replace the feed kept by the first start, so the item is still listed.
  for (const answer of [() => 500, () => ({ ...empty, version: 2 }), () => ({ ...empty, more: 'x'.repeat(65_536) })]) {
    peer.answer = answer
    expect(await start()).toBe(true)
  }
  await writeFile(join(folder.session, 'news', 'news.json'), '{"v":1,"body":"%%","etag":"x"}')
  // The peer still gives the oversized answer, so nothing can fill the gap left by the damaged
  // file.
  expect(await start()).toBe(false)
  // The tag must be dropped together with the body: a 304 to it would leave the program with no
  // feed at all.
  expect(peer.requests.at(-1)!.headers['if-none-match']).toBeUndefined()
})

/**
 * Zeros pack down to a few kilobytes, so the gzip case is small on the wire and breaks the limit
 * only once unpacked.
 */
const twoMegabytes = Buffer.alloc(2_097_152)
/**
 * A status of 0 stands for no usable answer. The plain oversized case never ends its response, so
 * the failure has to come from the size while the body is still being read.
 */
const partnerCases: [name: string, answer: PeerAnswer, expected: object][] = [
  ['is read', () => ({ a: 1 }), { status: 200, text: '{"a":1}' }],
  ['that redirects is not followed', (_, out) => void out.writeHead(302, { location: '/x' }).end(), { status: 302 }],
  [
    'of 429 says how long',
    (_, out) => void out.writeHead(429, { 'retry-after': '90' }).end('x'),
    { status: 429, retryAfter: 90 },
  ],
  ['that is too long fails', (_, out) => void out.write(twoMegabytes), { status: 0 }],
  [
    'that is too long once unpacked fails',
    (_, out) => void out.writeHead(200, { 'content-encoding': 'gzip' }).end(gzipSync(twoMegabytes)),
    { status: 0 },
  ],
]
for (const [name, answer, expected] of partnerCases)
  test(`a partner's answer ${name}`, async () => {
    const peer = await peerThat(answer)
    const { planner } = await hostWith({})
    expect(await planner.call('partner.get', `${peer.address}/plans/${CODE}`)).toEqual(expected)
    // For the redirect this proves that its target was not asked for.
    expect(peer.requests).toHaveLength(1)
  })

test('an answer that stalls in its body ends, and a refused POST says why', async () => {
  // A GET receives the first byte of a body that never ends; a POST is refused with 409 and a
  // text.
  const peer = await peerThat(
    ({ method }, out) => void (method === 'GET' ? out.write('{') : out.writeHead(409).end('no')),
  )
  const { planner, clock } = await hostWith({})
  const stalled = planner.call('partner.get', `${peer.address}/plans/${CODE}`)
  // The request has to be under way before the clock moves, or the ten seconds could pass before
  // its time limit is running.
  await expect.poll(() => peer.requests.length).toBe(1)
  await settled()
  clock.pass(10_000)
  expect(await stalled).toEqual({ status: 0 })
  expect(await planner.call('partner.post', `${peer.address}/plans/${CODE}/link`, '{}')).toEqual({
    status: 409,
    text: 'no',
  })
  expect(await planner.call('partner.post', `${peer.address}/plans/${CODE}/link`, '{')).toEqual({ status: 0 })
  expect(await planner.call('partner.post', `${peer.address}/other`, '{}')).toEqual({ status: 0 })
  // The stalled GET and the refused POST. The broken JSON and the path outside the plans were
  // turned down before anything was sent.
  expect(peer.requests).toHaveLength(2)
})

test('the ping is what the pane shows, goes once a day, and takes the reports with it when it is switched off', async () => {
  const peer = await peerThat(() => 500)
  const { planner, clock } = await hostWith({ QUILLMOOR_PING_URL: peer.address, QUILLMOOR_USAGE_URL: peer.address })
  const record = async () => (await planner.call('shell.telemetry')) as PingRecord
  clock.pass(5000)
  // What was sent must equal the preview character for character.
  await expect.poll(() => peer.requests.map(({ body }) => body)).toEqual([await planner.call('shell.telemetryPreview')])
  // Pins the exact fields and their order, so a field added to the ping has to be added here too.
  expect(Object.keys(JSON.parse(peer.requests[0]!.body))).toEqual(['arch', 'b', 'id', 'lang', 'os', 'p', 'v'])
  await planner.call('shell.setTelemetryEnabled', true)
  // The 500 does not count as sent: no day is noted, and the ping stays due.
  expect((await record()).lastPingDay).toBe('')

  peer.answer = () => 204
  // Together with the first five seconds this makes exactly two hours, by which time the ping has
  // been tried again.
  clock.pass(2 * HOUR - 5000)
  await expect.poll(async () => (await record()).lastPingDay).toBe('2026-03-01')
  clock.pass(3 * HOUR)
  // A batch of eight is not sent and gives 0, while the batch of one below goes out.
  expect(await planner.call('shell.usagePost', JSON.stringify(Array(8).fill({})))).toBe(0)
  expect(await planner.call('shell.usagePost', '[{}]')).toBe(204)
  await planner.call('shell.setTelemetryEnabled', false)
  // Would cover two more daily pings if the switch did not hold.
  clock.pass(48 * HOUR)
  expect(await planner.call('shell.usagePost', '[{}]')).toBe(0)
  // Two pings, answered 500 and 204, and one usage batch.
  expect(peer.requests).toHaveLength(3)
})

test('settings that cannot be read may hold a no: nothing is sent', async () => {
  const peer = await peerThat(() => 204)
  const host = await createTestParts()
  ends.push(host.end)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The text breaks off inside the word false, so the choice can no longer be read and has to
  // count as a no.
  await writeFile(host.folder.file('settings'), '{"telemetryEnabled": fal')
  const settings = await AppSettings.load(host.folder.files, host.pending)
  const facts = () => appInfoOf(host)
  const ping = new DailyPing({ request: plainRequests, clock: host.clock, settings, address: peer.address, facts })
  expect(ping.record().enabled).toBe(false)
  // Switching it on does not help either while the stored choice is unreadable.
  await ping.setEnabled(true)
  expect([await ping.ping(), ping.allowed, peer.requests]).toEqual([null, false, []])
})

test('a link that ends the welcome opens the planner window for it', async () => {
  const { desktop, clock, startAgain, end } = await startTestHost({ newOwner: true })
  ends.push(end)
  // Watched only from here on, so the first recorded call is the window that the link opens.
  const opened = vi.spyOn(desktop.windows, 'open')
  await startAgain('quillmoor://plan/p/abc')
  clock.pass(4000)
  await expect.poll(() => opened.mock.calls[0]?.[0].view).toMatchObject({ view: 'main', query: { plink: '1' } })
  await settled()
  // The end waits for the planner window to say that it has saved.
  ends.unshift(() => desktop.windows.all().forEach((window) => window.destroy()))
})

test('a view that dies is noted only while the statistics watch, and told once', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { planner } = await hostWith({ QUILLMOOR_USAGE_QA: '1' })
  const take = () => planner.call('shell.usageEvents', { watch: true })
  // Nobody watches yet, so this hang is dropped. The first take returns no hang and starts the
  // watching.
  planner.emit('hung', null)
  expect(await take()).toMatchObject({ hang: 0 })
  planner.emit('gone', { reason: 'memory' })
  planner.emit('hung', null)
  // A death for want of memory appears twice, as a kind in crash and in the oom count.
  expect(await take()).toEqual({ crash: ['oom'], hang: 1, oom: 1, taps: [] })
  // The take before removed the file, so nothing is told again.
  expect(await take()).toMatchObject({ crash: [], hang: 0 })
})
