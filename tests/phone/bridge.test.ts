// The phone's bridge by itself, over the stand-in.
import { join } from 'node:path'
import type { Browser } from 'playwright'
import { PNG } from 'pngjs'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import type { Bridge } from '../../src/bridge/contract.ts'
import { findFault } from '../../src/services/data/faults.ts'
import { bookPath } from '../../src/services/data/names.ts'
import { type PeerAnswer, startPeer } from '../peer.ts'
import { BOOK, launchBrowser, openPhone, type Phone, today, usedPlanner } from './testing.ts'

declare const bridge: Required<Bridge>

let browser: Browser
beforeAll(async () => void (browser = await launchBrowser()))
afterAll(() => browser.close())

async function newPhone(options?: Parameters<typeof openPhone>[1]): Promise<Phone> {
  const phone = await openPhone(browser, options)
  // Registers with the running test, so this helper has to be called from inside one. The phone
  // also ends when the test fails.
  onTestFinished(phone.end)
  return phone
}

async function peerThat(answer: PeerAnswer) {
  const peer = await startPeer(answer)
  onTestFinished(peer.close)
  return peer
}

/** Long enough to go in slices, with a character of two halves at every second place. */
const longPlanner = (sign: string) =>
  JSON.stringify({ days: {}, weeks: {}, prefs: {}, ext: { a: { b: { c: sign.repeat(150_000) } } } })

// Each round saves, snapshots and deletes one planner and kills the app at a chosen call, until a
// round gets through unharmed. Rounds lie seven calls apart from a start that differs by the
// clock: a start of 3 kills at calls 3, 10, 17 and so on, so several runs together reach the calls
// between.
test('killed at any call of saving, backing up and deleting, every planner reads whole', async () => {
  const phone = await newPhone()
  // The leading space keeps the second text valid JSON but different from the first, so a file can
  // be matched to one of them exactly.
  const texts = [longPlanner('🌿'), ` ${longPlanner('🌱')}`]
  phone.give({ ...usedPlanner(), text: texts[0]! })
  const seed = Date.now() % 7
  for (let last = seed, ended = false; !ended; last += 7) {
    // The round before may have replaced or deleted the book, so the old text is put back before
    // the page opens.
    phone.write(bookPath(BOOK), texts[0]!)
    const page = await phone.openBridge()
    let calls = 0
    let killed: Promise<void> | undefined
    // Set after the bridge has opened, so the count starts at 0 with the first call of the save.
    // The kill is not waited for here, because it also waits for shell work that is still running.
    phone.before = () => void (calls++ === last && (killed = phone.kill()))
    // Closing the page makes `evaluate` reject, which counts as an unfinished round only when the
    // kill caused it. Any other rejection fails the test.
    ended = await page
      .evaluate(
        async ([id, text]) => {
          // As a save gives it: short pieces, and a long one.
          await bridge.storage.writeBook(id, { pieces: text.split(/(?<=:)/) })
          await bridge.storage.snapshotNow()
          await bridge.storage.deleteBook(id)
          return true
        },
        [BOOK, texts[1]!] as const,
      )
      .catch((error: unknown) => (killed ? false : Promise.reject(error)))
    phone.before = undefined
    // Work that the shell had begun must end before the files are read. A round that was not
    // killed closes its page here too.
    await (killed ?? phone.kill())

    // Snapshot folders have names of digits, underscores and hyphens. This leaves out `deleted`,
    // which the next line lists by itself.
    const backups = phone.names(join(phone.folder, 'backups')).filter((name) => /^[\d_-]+$/.test(name))
    const places = ['books', 'backups/deleted', ...backups.map((name) => `backups/${name}/books`)]
    const files = places.flatMap((place) => phone.names(join(phone.folder, place)).map((name) => `${place}/${name}`))
    // Only finished names count, so a part-written file under another ending is allowed.
    const planners = files.filter((path) => path.endsWith('.json'))
    expect(
      planners.filter((path) => !texts.includes(phone.read(path))),
      `killed at call ${last}`,
    ).toEqual([])
    // A copy in a snapshot is not enough: the planner must be in its own place or among the
    // deleted ones at every moment.
    expect(
      planners.some((path) => /^books|deleted/.test(path)),
      `killed at call ${last}`,
    ).toBe(true)
  }
  // The last round ran to its end, so the folder must be empty, without leftovers of the killed
  // rounds either.
  expect(phone.names(join(phone.folder, 'books'))).toEqual([])
  // Without this the test could pass with a save that never went in slices.
  expect(phone.asked('QuillmoorNative.appendText').length).toBeGreaterThan(2)
})

test('a long text goes whole where it cannot go in slices, and a broken one does not go at all', async () => {
  const phone = await newPhone({ has: (name) => name !== 'QuillmoorNative.appendText' })
  const page = await phone.openBridge()
  const write = (text: string) =>
    page.evaluate(([id, given]) => bridge.storage.writeBook(id, given), [BOOK, text] as const)
  const text = longPlanner('가')
  await write(text)
  // The text ends in a quote and four braces, so cutting nine characters also takes four signs and
  // leaves a string without its end. The first 12 characters of the fault are enough to recognise
  // the message.
  await expect(write(text.slice(0, -9))).rejects.toThrow(findFault('book', text.slice(0, -9))!.slice(0, 12))
  expect(phone.read(bookPath(BOOK))).toBe(text)
  expect(phone.complaints).toEqual([])
})

test('pen sets come back from their own file, and the next write goes through', async () => {
  const phone = await newPhone()
  // There is no `shared-settings.json` yet, so the read has to fall back on this file. The
  // revision it gives must still be accepted by the write that follows.
  phone.write('pen-sets-backup.json', '{"penset.a":{"n":1}}')
  const page = await phone.openBridge()
  const next = '{"penset.a":{"n":2},"other":1}'
  const read = await page.evaluate(async (text) => {
    const found = await bridge.storage.readShared()
    await bridge.storage.writeShared(text, found.revision)
    return found
  }, next)
  expect(read).toMatchObject({ status: 'ok', text: '{"penset.a":{"n":1}}' })
  // The write makes the main file with the whole text, and the backup takes over only the pen set,
  // without `other`.
  expect([phone.read('shared-settings.json'), phone.read('pen-sets-backup.json')]).toEqual([
    next,
    '{"penset.a":{"n":2}}',
  ])
})

test('notifications follow the reminders of their planner, and go with it', async () => {
  const phone = await newPhone()
  phone.state.exactAlarms = false
  const page = await phone.openBridge()
  const at = Date.now() + 3_600_000
  const reminder = (book: string, task: string, sig = '1', time = at) => ({
    id: `rm.${book}.${task}`,
    at: time,
    title: sig,
    body: '',
    book,
    day: today,
    task,
    sig,
  })
  const schedule = (book: string, ...records: ReturnType<typeof reminder>[]) =>
    page.evaluate(([id, list]) => bridge.reminders.schedule(id, list), [book, records] as const)
  const pending = () => phone.state.notifications.map(({ extra }) => extra.task + extra.sig).sort()

  await schedule('other', reminder('other', 'x'))
  await schedule(BOOK, reminder(BOOK, 'a'), reminder(BOOK, 'b'), reminder(BOOK, 'c'), reminder(BOOK, 'past', '1', 5))
  // The second list replaces the first for this planner: `a` is unchanged, `b` has a new `sig`,
  // and `c` is gone. The one timed at 5 lies in 1970 and must not be pending either.
  await schedule(BOOK, reminder(BOOK, 'a'), reminder(BOOK, 'b', '2'))
  expect(pending()).toEqual(['a1', 'b2', 'x1'])
  // Only `b` was sent again; the unchanged `a` was left alone.
  expect(phone.asked('LocalNotifications.schedule').at(-1)!.notifications).toHaveLength(1)
  // The id in lower case must still find the planner's reminders, and those of `other` must stay.
  await page.evaluate((id) => bridge.storage.deleteBook(id.toLowerCase()), BOOK)
  await expect.poll(pending).toEqual(['x1'])
})

test('a link gets its card from the open web only, whatever it redirects to', async () => {
  const phone = await newPhone()
  const picture = PNG.sync.write(new PNG({ width: 900, height: 300 }))
  // Stands for a server inside the home network. It would answer anything, so its empty list of
  // requests at the end shows that nobody asked.
  const inner = await peerThat(() => 200)
  const site = await peerThat(({ path }, out) => {
    if (path === '/away') return void out.writeHead(302, { location: inner.address }).end()
    if (path === '/a.png') return void out.writeHead(206, { 'content-type': 'image/png' }).end(picture)
    const head = `<title>고사리</title><meta property="og:image" content="/a.png"><link rel="icon" href="${inner.address}/i">`
    return void out.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(head)
  })
  phone.state.hosts = { 'ferns.example': site.address }
  const page = await phone.openBridge()
  const preview = (address: string) => page.evaluate((link) => bridge.links.preview(link), address)

  // A site has five seconds, which a busy machine may not keep.
  await expect.poll(async () => (await preview('https://ferns.example/'))?.image).toBeDefined()
  const card = await preview('https://ferns.example/')
  expect([card?.title, card?.icon]).toEqual(['고사리', undefined])
  const size = await page.evaluate(async (id) => {
    const image = Object.assign(new Image(), { src: (await bridge.links.image(id))! })
    await image.decode()
    return [image.width, image.height]
  }, card!.image!)
  // The picture of 900 by 300 comes back at two thirds, 600 by 200, with its proportions kept.
  expect(size).toEqual([600, 200])
  expect([await preview('https://ferns.example/away'), await preview(inner.address), inner.requests]).toEqual([
    null,
    null,
    [],
  ])
  // Both ends of a range count, so this asks for 1,048,577 bytes.
  expect(site.requests[0]!.headers.range).toBe('bytes=0-1048576')
})

test('only a debug build speaks to servers on this computer', async () => {
  const peer = await peerThat(({ path }, out) => {
    if (path === '/news.json') return { version: 1, items: [] }
    return void out.writeHead(path === '/usage' ? 204 : 200, { 'content-type': 'application/json' }).end('{"a":1}')
  })
  const ask = async (info: object) => {
    const phone = await newPhone()
    Object.assign(phone.state.info, { qa: `newsUrl=${peer.address}/news.json` }, info)
    const page = await phone.openBridge()
    return page.evaluate(async (address) => {
      // The news must have had its turn before the requests are counted, or an empty list would
      // prove nothing about it.
      await new Promise((turn) => bridge.news.onTurn!(turn))
      return [await bridge.partner.get(`${address}/plans/${'A'.repeat(22)}`), await bridge.shell.usagePost!('[{}]')]
    }, peer.address)
  }
  expect([await ask({}), peer.requests]).toEqual([[{ status: 0 }, 0], []])
  expect(await ask({ debug: true, usageUrl: `${peer.address}/usage` })).toEqual([{ status: 200, text: '{"a":1}' }, 204])
  // Sorted, because the order of arrival is not fixed. The first `ask` left no request, so all
  // three come from the debug build.
  expect(peer.requests.map(({ path }) => path.slice(0, 6)).sort()).toEqual(['/news.', '/plans', '/usage'])
  expect(peer.requests.find(({ method }) => method === 'POST')!.body).toBe('[{}]')
})

test('the link that started the app comes once, and not again after a reload', async () => {
  const phone = await newPhone()
  const link = 'https://www.quillmoor.example/PLAN/abc'
  const heard = async (page: Awaited<ReturnType<Phone['openBridge']>>) => {
    // Waits until this load of the page has asked for the launch link: more than 0 times at first,
    // more than 1 after the reload.
    await expect.poll(() => phone.asked('App.getLaunchUrl').length).toBeGreaterThan(asked++)
    await phone.send('App.appUrlOpen', { url: 'https://elsewhere.example/plan/x' })
    // This link marks the end: `heard` gives back its list once it arrives, so an unwanted link
    // sent before it would show up there.
    await phone.send('App.appUrlOpen', { url: `${link}/last` })
    return page.evaluate(() => {
      const links: string[] = []
      return new Promise((all) => bridge.addLinks.on((one) => links.push(one) && one.endsWith('last') && all(links)))
    })
  }
  let asked = 0
  const page = await phone.openBridge(link)
  expect(await heard(page)).toEqual([link, `${link}/last`])
  await page.reload()
  await phone.makeBridge(page)
  expect(await heard(page)).toEqual([`${link}/last`])
})

test('what the shell refuses or lacks is answered as such', async () => {
  const phone = await newPhone({ has: (name) => name !== 'QuillmoorHaptics.perform' })
  const page = await phone.openBridge()
  const failing = <Answer>(call: string, message: string, work: () => Promise<Answer>) => {
    phone.before = ({ name }) => name === call && Promise.reject(new Error(message))
    return page.evaluate(work)
  }
  const exporting = () => bridge.shell.saveTextFile('a.json', '{}')
  expect(await failing('Share.share', 'Share canceled', exporting)).toEqual({ ok: false, canceled: true })
  expect(await failing('QuillmoorNative.writeShareFile', 'full', exporting)).toEqual({ ok: false, error: 'full' })
  // `String` serves as a callback without effect. On a refusal the answer is the class of the root
  // element, so an empty one shows that the scanning look was taken off again.
  const scanning = () => bridge.qr.start(String, String).then(String, () => document.documentElement.className)
  expect(await failing('BarcodeScanner.startScan', 'busy', scanning)).toBe('')
  expect(await failing('QuillmoorLock.confirmSensitive', 'no', () => bridge.lock.confirmSensitive('link'))).toBe(false)

  await phone.send('QuillmoorLock.change', { locked: true })
  const credentials = { gid: 'g'.repeat(8), deviceId: 'd'.repeat(8), token: 't'.repeat(8), key: 'k'.repeat(8) }
  const answers = await page.evaluate(async (secret) => {
    bridge.haptics.impact('medium')
    open('mailto:somebody@elsewhere.example')
    await bridge.sync.setCredentials(secret)
    return [bridge.lock.initial().locked, (await bridge.sync.getCredentials()).credentials]
  }, credentials)
  // `initial` keeps the state from the start, although a change to locked was sent before.
  expect(answers).toEqual([false, credentials])
  await expect.poll(() => phone.asked('Haptics.impact')).toEqual([{ style: 'MEDIUM' }])
  expect(phone.asked('QuillmoorNative.openExternal')).toEqual([])
  // The token must not go through the ordinary file calls.
  expect(JSON.stringify(phone.asked('QuillmoorNative.writeAtomic'))).not.toContain(credentials.token)
  expect(phone.complaints).toEqual(['[shell] blocked external url mailto:…'])
})
