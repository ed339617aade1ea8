// What the sync pane costs the real program. One walk for each planner takes all the figures.
import type { Page } from 'playwright'
import type { HostPort } from '../../src/bridge/port.ts'
import type { BusMessage } from '../../src/bridge/records.ts'
import { bookToText } from '../../src/core/records/planner.ts'
import { startSyncServer } from '../sync-server/listen.ts'
import { isInStep, startSyncing } from '../syncing-program.ts'
import { type Bench, figuresOf } from './bench.ts'
import { type FullPlanner, withSameDaysNow } from './full-planner.ts'
import { folderWith } from './planner-folder.ts'
import { workOf } from './thread-work.ts'

declare const quillmoorHost: HostPort

const VERSIONS = 30
const TIMES = 7
/** Until the save and the push that follow an edit are over. */
const AFTERMATH_MS = 4000

/**
 * A plain timer that resolves with no value. Its only use in this bench is to let saves, pushes or
 * a countdown run their course.
 */
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
/**
 * The name must match exactly, and if several buttons carry it the last in the document is
 * pressed.
 */
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()

/** From a press until the nth of `drawn` is there, by the page's own clock. The median of a few. */
async function untilDrawnMs(page: Page, button: string, drawn: string, nth: number, back: string): Promise<number> {
  const times = []
  for (let turn = 0; turn < TIMES; turn++) {
    const pressed = page.getByRole('button', { name: button, exact: true })
    times.push(
      await pressed.evaluate(
        async (element: HTMLElement, [drawn, nth]) => {
          const start = performance.now()
          element.click()
          // Both the count of elements and the clock are read inside the page, so the way between
          // test and browser is not in the figure. The loop yields by a timer at each turn,
          // otherwise the page could never draw what is waited for.
          while (document.querySelectorAll(drawn).length < nth) await new Promise((next) => setTimeout(next))
          // Asking for a box forces the layout of what was just added, so that its cost falls
          // before the clock is read.
          document.body.getBoundingClientRect()
          return performance.now() - start
        },
        [drawn, nth] as const,
      ),
    )
    // Going back has to take the drawn elements away: if they stayed, the next turn would find
    // them at once and measure nothing.
    await press(page, back)
  }
  // Seven sorted times, and 7 >> 1 is 3: the fourth, with three below it and three above.
  return times.toSorted((a, b) => a - b)[TIMES >> 1]!
}

/** Names do not survive the build: the function is the shortest one whose code fits. */
async function countCalls(page: Page, code: RegExp): Promise<() => Promise<number>> {
  const session = await page.context().newCDPSession(page)
  await session.send('Profiler.enable')
  // Calls are counted from here on, so this has to run before the action of interest. Without
  // callCount the browser would only tell whether a function ran, not how often.
  await session.send('Profiler.startPreciseCoverage', { callCount: true })
  return async () => {
    const { result } = await session.send('Profiler.takePreciseCoverage')
    await session.send('Debugger.enable')
    const fitting = []
    for (const { scriptId, url, functions } of result) {
      if (!url.endsWith('.js')) continue
      const { scriptSource } = await session.send('Debugger.getScriptSource', { scriptId })
      // The first range of a function spans all of it, and its count is the number of calls. Later
      // ranges are blocks within it.
      const wholes = functions.map(({ ranges }) => ranges[0]!)
      fitting.push(
        ...wholes.filter(({ startOffset, endOffset }) => code.test(scriptSource.slice(startOffset, endOffset))),
      )
    }
    // A function around the wanted one contains the same code and fits too, hence the shortest. If
    // nothing fits, this throws instead of reporting zero calls.
    return fitting.toSorted((a, b) => a.endOffset - a.startOffset - (b.endOffset - b.startOffset))[0]!.count
  }
}

async function walk(planner: FullPlanner) {
  const { url, service, close } = await startSyncServer()
  const folder = await folderWith({ entry: planner.entry, text: bookToText(withSameDaysNow(planner.data)) })
  const { program, page, ask, viewWith } = await startSyncing(folder.path, url)
  try {
    // The group is founded and in step before anything is measured, so the first import does not
    // weigh on the writing.
    await ask('sync.create')
    await ask('sync.recovery.done')
    await viewWith(isInStep)
    const pane = await program.window('settings')
    // The list lives in the page and grows with each message on the bus. The handle lets
    // commandsOf read it again at any time.
    const commands = await page.evaluateHandle(() => {
      const names: string[] = []
      quillmoorHost.listen('bus.on', (heard) => void names.push((heard as BusMessage).type))
      return names
    })
    async function commandsOf(start: string, during: () => Promise<unknown>): Promise<number> {
      const before = (await commands.jsonValue()).length
      await during()
      // With 12 names before and 15 after, only the last three are looked at, and of those only
      // the ones with the wanted beginning count.
      return (await commands.jsonValue()).slice(before).filter((name) => name.startsWith(start)).length
    }
    async function write(): Promise<number> {
      // On a page without a task line the first free row is taken, so an empty day can be written
      // on as well.
      await page
        .locator('[data-page] [data-task-line], [data-page] [data-free-row="0"]')
        .first()
        .click({ position: { x: 250, y: 12 } })
      // What stands in the line is selected, so the first key replaces it and each round writes a
      // text of the same length.
      await page.keyboard.press('Control+a')
      const [ms] = await workOf([page], () =>
        page.keyboard.type('b'.repeat(30), { delay: 120 }).then(() => pause(AFTERMATH_MS)),
      )
      await page.keyboard.press('Escape')
      return ms!
    }

    // This round is thrown away: what happens only at the first writing would otherwise make the
    // closed pane look slow, and the ratio too good.
    await write()
    const closedMs = await write()
    const openingMs = await untilDrawnMs(pane, '동기화', '.sy-titled', 1, '정보')
    // The measurement above ended on the other pane, so the sync pane is opened once more and
    // stays open for the next writing.
    await press(pane, '동기화')
    await pane.waitForSelector('.sy-titled')
    let openMs = 0
    // One round gives two figures: the work of the thread, and the device lists asked for
    // meanwhile.
    const listsAsked = await commandsOf('sync.devices', async () => (openMs = await write()))

    for (let version = 0; version < VERSIONS; version++) {
      await page
        .locator('[data-page] [data-task-line]')
        .first()
        .click({ position: { x: 250, y: 12 } })
      await page.keyboard.press('Control+a')
      // Each round leaves another text, v0 to v29, so that every backup has something new to keep.
      await page.keyboard.insertText(`v${version}`)
      await page.keyboard.press('Escape')
      await ask('sync.backup')
      await ask('sync.now')
    }
    // The requests of the last edits have to be over before the counting below begins, or they
    // would pass for requests of the history.
    await pause(AFTERMATH_MS)
    let requests = 0
    service.overhear = (text) => void (text.startsWith('/') && requests++)
    const historyMs = await untilDrawnMs(pane, '이전 버전 보기…', '.sy-version', VERSIONS, '닫기')
    // The history was opened seven times: 7 requests in all give 1 for each opening, 14 give 2.
    const historyRequests = requests / TIMES

    // Counting starts before the button is pressed, so the encoding that first draws the code is
    // in the figure.
    const countEncodings = await countCalls(pane, /ecc:.*v1h-/s)
    await press(pane, '기기 추가')
    await pane.waitForSelector('.sy-qr')
    // The commands sent before the code stood are not counted, only those of the ten seconds
    // after.
    const countdownCommands = await commandsOf('sync.', () => pause(10_000))
    const encodings = await countEncodings()
    const strayKb = await pane.evaluate(async () => {
      const files = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'))
      const texts = await Promise.all(files.map(async ({ name }) => `${name} ${await (await fetch(name)).text()}`))
      // Each text is the address, a space and the source. The first half of the pattern cannot
      // cross that space and so judges the address alone, while the last word may stand anywhere
      // in the source.
      return texts.filter((text) => /^\S*(engine|sodium|sealing|stretch)|sy-scanner/.test(text)).join('').length / 1024
    })
    return {
      openingMs,
      strayKb,
      typing: openMs / closedMs,
      listsAsked,
      encodings,
      countdownCommands,
      historyMs,
      historyRequests,
    }
  } finally {
    // The program goes first, because it still uses both the server and the folder.
    await program.end()
    await Promise.all([close(), folder.remove()])
  }
}

const figure = figuresOf(walk)

const row = (name: string, of: Parameters<typeof figure>[0], unit: Bench['unit'], goal: Bench['goal']): Bench => ({
  name,
  unit,
  goal,
  ...figure(of),
})

export default [
  row('open the sync pane', 'openingMs', 'ms', { growth: 1.15 }),
  row('engine, crypto and touch form in the settings window', 'strayKb', 'KB', { most: 0 }),
  row('a key with the sync pane open, to one without', 'typing', '×', { most: 1.1 }),
  row('device lists asked for while writing', 'listsAsked', 'count', { most: 0 }),
  row('encodings in ten seconds of a QR code', 'encodings', 'count', { most: 1 }),
  row('commands in ten seconds of a QR code', 'countdownCommands', 'count', { most: 0 }),
  row("open a day's 30 versions", 'historyMs', 'ms', { growth: 1.15 }),
  row("requests for a day's versions", 'historyRequests', 'count', { most: 1 }),
] satisfies Bench[]
