// What sync costs two real programs. One walk for each planner takes all the figures: found a group, join it, write, start again.
import { statSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'fflate'
import type { Page } from 'playwright'
import { cryptoReady, bytesOf, labels, newKey, seal, stretchNow } from '../../src/sync/engine/sealing.ts'
import { canonicalJson } from '../../src/core/base/json.ts'
import { Hlc } from '../../src/core/sync/clock.ts'
import { diffFlat } from '../../src/core/sync/diff.ts'
import { parseKey, type PartKey } from '../../src/core/sync/keys.ts'
import { flattenPart, partOf, recordKeysOf } from '../../src/core/sync/planner-parts.ts'
import { EMPTY_FLAT } from '../../src/core/sync/schema.ts'
import { bodyOf } from '../../src/sync/engine/group-keys.ts'
import { newDataFolder } from '../program.ts'
import { startSyncServer } from '../sync-server/listen.ts'
import { isInStep, pair, startSyncing, type SyncingProgram } from '../syncing-program.ts'
import { type Bench, figuresOf, timed } from './bench.ts'
import type { FullPlanner } from './full-planner.ts'
import { folderWith } from './planner-folder.ts'
import { workOf } from './thread-work.ts'

const KEYS = 30
/** A quick writer; slow enough that every key is a draft of its own. */
const KEY_EVERY_MS = 120
/** A person reads the question whether to merge before they answer it, and the device reads ahead meanwhile. */
const QUESTION_MS = 2000
/** Until the save and the push that follow an edit are over. */
const AFTERMATH_MS = 4000

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

/** Packing and sealing the same records, and nothing else. */
async function bareSealingMs({ entry, data }: FullPlanner): Promise<number> {
  await cryptoReady()
  const [group, clock] = [newKey(), new Hlc('0'.repeat(16), null, Date.now)]
  const bodies = recordKeysOf(entry.id, data).map((key) => {
    const pk = parseKey(key) as PartKey
    const state = diffFlat(pk.kind, EMPTY_FLAT, flattenPart(pk, partOf(data, pk)), clock)
    return bytesOf(canonicalJson(bodyOf(key, state)))
  })
  const sealAll = () => bodies.map((body) => seal(group, gzipSync(body, { level: 6, mtime: 0 }), 'rid'))
  // The first time it is also compiled, which takes longer than to seal a year.
  sealAll()
  const times: number[] = []
  while (times.length < 5) times.push(await timed(sealAll))
  return times.toSorted((a, b) => a - b)[2]!
}

/** A first import also makes the recovery code, whose stretching is slow by design and no sealing: the bare side pays for it too. */
const bareStretchingMs = () => timed(() => stretchNow('A'.repeat(24), labels.recovery))

/**
 * Until the moment at which the device was done by its own account: it is only asked now and then, and may be looking for edits
 * again by then.
 */
async function syncingMs({ ask, viewWith }: SyncingProgram, command: string): Promise<number> {
  const start = Date.now()
  await ask(command)
  const { lastSyncAt } = await viewWith((view) => view.lastSyncAt)
  await viewWith(isInStep)
  return lastSyncAt! - start
}

async function longestBlockMs(page: Page, during: () => Promise<unknown>): Promise<number> {
  const blocks = await page.evaluateHandle(() => {
    const durations = [0]
    new PerformanceObserver((list) => durations.push(...list.getEntries().map(({ duration }) => duration))).observe({
      type: 'longtask',
    })
    return durations
  })
  await during()
  return Math.max(...(await blocks.jsonValue()))
}

async function walk(planner: FullPlanner) {
  const { url, service, close } = await startSyncServer()
  const [full, empty] = [await folderWith(planner), newDataFolder()]
  const started: SyncingProgram[] = []
  const start = async (path: string) => started[started.push(await startSyncing(path, url)) - 1]!
  try {
    const [first, second] = [await start(full.path), await start(empty.path)]
    await first.viewWith(({ known }) => known)
    const loadedKb = await first.page.evaluate(() =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        .filter(({ name }) => /engine|sodium|sealing|stretch/.test(name))
        .reduce((sum, { decodedBodySize }) => sum + decodedBodySize / 1024, 0),
    )
    const write = async () => {
      const task = first.page.locator('[data-page] [data-task-line]').first()
      await ((await task.count()) ? task : first.page.locator('[data-page] [data-free-row="0"]')).click({
        position: { x: 250, y: 12 },
      })
      await first.page.keyboard.press('Control+a')
      await first.page.keyboard.type('a')
      await pause(AFTERMATH_MS)
      const pages = [first.page, second.page]
      const work = await workOf(pages, () =>
        first.page.keyboard.type('b'.repeat(KEYS), { delay: KEY_EVERY_MS }).then(() => pause(AFTERMATH_MS)),
      )
      await first.page.keyboard.press('Escape')
      return work
    }
    // The first writing also loads and compiles what writing needs.
    await write()
    const [plainMs] = await write()

    let importMs = 0
    const importBlockMs = await longestBlockMs(first.page, async () => {
      importMs = await syncingMs(first, 'sync.create')
    })
    await first.ask('sync.recovery.done')
    await pair(first, second, 'qr')
    await pause(QUESTION_MS)
    let joinMs = 0
    const joinBlockMs = await longestBlockMs(second.page, async () => {
      joinMs = await syncingMs(second, 'sync.join.accept')
    })
    await pause(AFTERMATH_MS)
    const [typingMs, receivingMs] = await write()

    const group = [...service.groups.values()][0]!
    const requests: string[] = []
    await pause(AFTERMATH_MS)
    await second.program.end()
    service.overhear = (text) => void (text.startsWith('/') && requests.push(text))
    await first.page.locator('[data-page] [data-task-mark]').first().click()
    await pause(2 * AFTERMATH_MS)
    const requestsOfAnEdit = requests.length

    await first.program.end()
    const file = join(full.path, 'books', `${planner.entry.id}.json`)
    const [head, written] = [group.head, statSync(file).mtimeMs]
    await (await start(full.path)).viewWith(isInStep)
    await pause(AFTERMATH_MS)
    const bareMs = await bareSealingMs(planner)
    return {
      loadedKb,
      typing: typingMs! / plainMs!,
      receiving: receivingMs! / plainMs!,
      requestsOfAnEdit,
      writesOfAStart: group.head - head + Number(statSync(file).mtimeMs !== written),
      importing: importMs / (bareMs + (await bareStretchingMs())),
      joining: joinMs / bareMs,
      importBlockMs,
      joinBlockMs,
    }
  } finally {
    await Promise.allSettled(started.map(({ program }) => program.end()))
    await Promise.all([close(), full.remove(), empty.remove()])
  }
}

const figure = figuresOf(walk)

const row = (name: string, of: Parameters<typeof figure>[0], unit: Bench['unit'], most: number): Bench => ({
  name,
  unit,
  goal: { most },
  ...figure(of),
})

export default [
  row('a key in a group, to one without', 'typing', '×', 2),
  row('a received draft, to a key without sync', 'receiving', '×', 3),
  row('requests to the server for one edit', 'requestsOfAnEdit', 'count', 1),
  row('writes of a start with nothing changed', 'writesOfAStart', 'count', 0),
  row('first import and push, to bare sealing', 'importing', '×', 5),
  row('join and apply, to bare sealing', 'joining', '×', 5),
  row('longest block of the first import', 'importBlockMs', 'ms', 100),
  row('longest block of a join', 'joinBlockMs', 'ms', 100),
  row('engine and crypto loaded outside a group', 'loadedKb', 'KB', 0),
] satisfies Bench[]
