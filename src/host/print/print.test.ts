/*
 * Runs the whole way from the print form to the finished file or print dialog against a test host,
 * whose windows are recorded and whose desktop gives prepared answers. Each test starts with an
 * open form and an old file in the place where the PDF goes. A helper starts a run and plays the
 * planner and the sheet window on a timer, and a test can step in at a chosen batch to break,
 * cancel or watch it. What is checked is the result, the file on the disk, the windows left and
 * what the person was asked or told.
 */
import { readdir, readFile, mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { PDFDocument } from '@cantoo/pdf-lib'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { PrintProgress, PrintRenderRequest, PrintRunResult } from '../../bridge/members/print.ts'
import { bookToText, emptyPlannerData } from '../../core/records/planner.ts'
import type { RecordedWindow } from '../desktop/recorded.ts'
import { announceLockEngaged } from '../lock/gate.ts'
import { heard, settled, startTestHost, type TestHost } from '../start/test-host.ts'

let host: TestHost
let form: RecordedWindow
let folder: string
/**
 * A function, because `folder` gets its value only before each test.
 */
const file = () => join(folder, 'plan.pdf')
const find = (view: string) => host.desktop.windows.all().find((window) => window.view() === view)
/**
 * Looks every 5 ms until the result is truthy, and gives up after 30 seconds.
 */
const waitFor = <T>(look: () => T) => vi.waitUntil(look, { timeout: 30_000, interval: 5 })

/**
 * The pages are slightly larger than A4, 842 × 596 against 841.89 × 595.28 points, so that the cut
 * can be seen. All are drawn alike, which lets a test check that equal content is stored once.
 */
async function blankPdf(pages: number): Promise<Uint8Array> {
  const pdf = await PDFDocument.create()
  for (let page = 0; page < pages; page++) pdf.addPage([842, 596]).drawRectangle({ width: 9, height: 9 })
  return pdf.save()
}

beforeEach(async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  host = await startTestHost()
  await mkdir((folder = join(host.root, 'out')))
  // The old content shows whether a failed run has touched the file.
  await writeFile(file(), 'old')
  host.desktop.answer('files.save', file())
  // One page more than a batch of 12 needs. The joiner takes only as many pages as the batch has
  // sheets and fails only when there are too few.
  host.desktop.answer('pdf', () => blankPdf(13))
  host.planner.send('print.openForm')
  host.planner.send('print.openForm')
  form = await waitFor(() => find('pdf'))
})
afterEach(async () => {
  await host.end()
  vi.restoreAllMocks()
})

/** Forty half sheets. The windows answer as their views do, until `instead` takes a batch. */
async function run(instead?: (sheets: RecordedWindow, batch: PrintRenderRequest) => boolean, output = 'pdf') {
  const asked = form.call('print.run', { layout: 'dailyHalf', from: '2026-01-01', to: '2026-03-19', output })
  const book = { id: 'A', name: '공부', start: '2026-01-01' }
  // Every 2 ms this answers all that has been asked so far, so the same answer may go out several
  // times. Ids and tokens tell which request each one belongs to.
  const acting = setInterval(() => {
    for (const id of heard(host.planner, 'print.onCollect'))
      host.planner.send('print.snapshot', id, { book }, bookToText(emptyPlannerData()))
    // The sheet window opens some time after the run has begun and may be gone again, so it is
    // looked up anew on each tick.
    const sheets = find('print')
    sheets?.send('print.viewReady')
    const batch = sheets && (heard(sheets, 'print.onRender').at(-1) as PrintRenderRequest | undefined)
    // Only the latest batch is answered. When `instead` returns true the answer is held back and
    // the batch stays open.
    if (batch && !instead?.(sheets, batch)) sheets.send('print.rendered', batch.token)
  }, 2)
  // The timer is stopped on failure too; otherwise it would go on sending into the next test's
  // host.
  return (await asked.finally(() => clearInterval(acting))) as PrintRunResult
}

test('a form that its person has turned away from is gone before it can be seen', async () => {
  form.destroy()
  host.planner.send('print.openForm')
  host.planner.send('print.openForm', false)
  // The second destroy is awaited first: right after the call, finding no form could also mean
  // that it has not opened yet.
  await waitFor(() => host.desktop.asked('destroy').length === 2)
  expect(find('pdf')).toBeUndefined()
})

test('a PDF is drawn in batches, joined, cut to A4 and opened', async () => {
  const batches = new Map<number, string>()
  const result = await run(
    (_, { token, sheets, snapshot, append }) => !batches.set(token, `${sheets.length} ${Boolean(snapshot)} ${append}`),
  )
  expect([result, host.desktop.asked('outside.openFile')]).toEqual([{ ok: true, path: file() }, [[file()]]])
  // Forty sheets make 12 + 12 + 12 + 4, and only the first batch carries the snapshot. The map is
  // keyed by token, so repeated ticks do not add entries.
  expect([...batches.values()]).toEqual(['12 true false', '12 false false', '12 false false', '4 false false'])
  const told = (heard(form, 'print.onProgress') as PrintProgress[]).map(
    ({ running, phase, done }) => running && `${phase} ${done}`,
  )
  // The last message has `running` false, which turns into plain `false` here.
  expect(told).toEqual(['collect 0', 'render 0', 'render 12', 'render 24', 'render 36', 'render 40', 'save 40', false])
  const pdf = await PDFDocument.load(await readFile(file()))
  // Pages count from 0, so this is the fortieth, from the last and shorter batch.
  const { width, height } = pdf.getPage(39).getSize()
  expect([pdf.getPageCount(), width, height.toFixed(2), pdf.getTitle()]).toEqual([
    40,
    841.89,
    '595.28',
    '공부 — A4 반쪽 · 두 장씩',
  ])
  // Forty equal pages have one content.
  expect((await readFile(file(), 'latin1')).match(/endstream/g)).toHaveLength(1)
  // The sheet window is closed after the run, while the form stays.
  expect(host.desktop.windows.all().filter((window) => ['pdf', 'print'].includes(window.view()))).toEqual([form])
})

/**
 * Fails the way Node's file calls do when the disk is full: the message says little, the code
 * tells the reason.
 */
const noSpace = () => Promise.reject(Object.assign(new Error('failed'), { code: 'ENOSPC' }))
/**
 * `goesOn` marks the mishaps that only change what the desktop returns as PDF. Their batch must
 * still be reported as drawn, or that PDF would never be asked for. The others strike while the
 * batch is open.
 */
const mishaps: [name: string, act: (sheets: RecordedWindow) => unknown, says: string, goesOn?: true][] = [
  ['a cancel', () => form.send('print.cancel'), 'canceled'],
  ['the lock', announceLockEngaged, 'canceled'],
  ['closing the form', () => form.destroy(), 'canceled'],
  ['a dead window', (sheets) => sheets.emit('gone', { reason: 'memory' }), '창이 멈췄어요 (memory)'],
  [
    'a page that throws',
    (sheets) => sheets.send('print.rendered', 2, 'broken page'),
    'PDF를 만들지 못했어요: broken page',
  ],
  ['a batch that never ends', () => host.clock.pass(90_000), '너무 오래 걸려요'],
  ['a lost sheet', () => host.desktop.answer('pdf', () => blankPdf(11)), '담기지 않았어요', true],
  ['no answer', () => host.desktop.answer('pdf', null), '담기지 않았어요', true],
  ['bytes that are no PDF', () => host.desktop.answer('pdf', Buffer.from('nonsense')), 'PDF를 만들지 못했어요', true],
  ['a full disk', () => host.desktop.answer('pdf', noSpace), '빈 곳이 모자라요', true],
]
for (const [name, act, says, goesOn] of mishaps)
  test(`after ${name} the old file is as it was, nothing is left over, and the next run works`, async () => {
    // Batch 1 is answered as usual. At batch 2 the mishap happens, then `!goesOn` decides: true
    // holds the answer back, false lets the run go on into the bad PDF.
    const result = await run((sheets, { token }) => token === 2 && (act(sheets), !goesOn))
    expect(JSON.stringify(result)).toContain(says)
    // The folder listing also shows that no half-written file stays beside the old one.
    expect([result.ok, await readdir(folder), await readFile(file(), 'utf8'), find('print')]).toEqual([
      false,
      ['plan.pdf'],
      'old',
      undefined,
    ])
    // Some mishaps have destroyed the form, so the next run starts from a fresh settings window.
    form = await host.open('settings')
    host.desktop.answer('pdf', () => blankPdf(12))
    expect((await run()).ok).toBe(true)
  })

test.each([
  ['a PDF', 'pdf', 'outside.openFile', { ok: true, path: expect.any(String), unopened: true }],
  ['the print dialog', 'print', 'printDialog', { ok: true }],
] as const)(
  '%s that is ready while somebody writes opens once they press its notice',
  async (_, output, opens, ended) => {
    host.desktop.answer('printDialog', 'done')
    const { planner, desktop } = host
    planner.listen('window.onAskWriting')
    const acting = setInterval(() => {
      // They have gone back to the planner.
      if (find('print')) planner.focus()
      if (heard(planner, 'window.onAskWriting').length > 0) planner.send('window.answerWriting', true)
      const [ready] = (heard(planner, 'window.onReady').at(-1) ?? []) as { id: string }[]
      if (!ready) return
      // Nothing may open before the notice is taken, so this is checked just before pressing it.
      expect(desktop.asked(opens)).toEqual([])
      planner.send('window.takeReady', ready.id, true)
    }, 2)
    try {
      // The run ends without waiting for the notice; `unopened` tells the form that the PDF has
      // been made but not shown.
      expect(await run(undefined, output)).toEqual(ended)
      await waitFor(() => desktop.asked(opens).length === 1)
      expect(heard(planner, 'window.onReady').at(-1)).toEqual([])
    } finally {
      clearInterval(acting)
    }
  },
)

test.each([
  ['the form is closed', () => form.destroy(), 1],
  ['the program is locked', announceLockEngaged, 1],
  ['the person stops it', () => form.send('print.cancel'), 0],
] as const)('while a PDF is made %s: who counts on it is told', async (_, act, told) => {
  // Returning true keeps batch 2 open, so the act falls in the middle of the run.
  await run((_, { token }) => token === 2 && (act(), true))
  // Whoever presses cancel knows it already, so only the other two ways lead to a message.
  expect(host.desktop.asked('ask')).toHaveLength(told)
})

test('whoever closes the program while a PDF is made is asked, and keeps both or neither', async () => {
  // The first answer keeps planner and run going, the second gives up the run.
  const answers = [0, 1]
  host.desktop.answer('ask', () => answers.shift())
  let closes = 0
  const close = () => {
    host.planner.close()
    host.planner.send('window.close')
  }
  const ended = await run((_, { token }) => {
    // `closes` is counted only at batch 2. Its first tick passes with 0 and closes the planner;
    // later ticks return true and merely hold the batch open.
    if (token !== 2 || closes++) return token === 2
    close()
    void settled().then(() => {
      expect(host.planner.destroyed()).toBe(false)
      close()
    })
    return true
  })
  expect(ended).toEqual({ ok: false, canceled: true })
  expect(JSON.stringify(host.desktop.asked('ask'))).toMatch(/아직 만들고.*아직 만들고/)
  // It closes as ever from then on, once the planner has saved.
  host.planner.send('window.close')
  expect(host.planner.destroyed()).toBe(true)
})

test('a run from the settings goes on without them, and says in the planner window what went wrong', async () => {
  form = await host.open('settings')
  host.desktop.answer('pdf', noSpace)
  // The form goes away, but false lets the batches be answered, so the run reaches the full disk
  // without it.
  await run(() => (form.destroy(), false))
  expect(JSON.stringify(host.desktop.asked('ask'))).toContain('빈 곳이 모자라요')
})

test('a file is replaced only on the word of its owner, also when its ending was left out; a new folder is made', async () => {
  // The first place becomes `plan.pdf`, which exists, so there is one question and then a new
  // choice. The second lies in a folder that is not there yet and needs no question.
  const places = [join(folder, 'plan'), join(folder, 'new', 'plan')]
  host.desktop.answer('files.save', () => places.shift())
  expect(await run()).toEqual({ ok: true, path: join(folder, 'new', 'plan.pdf') })
  expect([host.desktop.asked('ask').length, await readFile(file(), 'utf8')]).toEqual([1, 'old'])
})

test('the print dialog gets all sheets at once, keeps other runs out, and may be left', async () => {
  let second: unknown
  host.desktop.answer('printDialog', async () => {
    // Asked for from inside the dialog's answer, when the first run is certainly still going.
    second = await form.call('print.run', { layout: 'weekly' })
    return 'cancelled'
  })
  const appended = new Map<number, boolean>()
  expect(await run((_, { token, append }) => !appended.set(token, append), 'print')).toEqual({
    ok: false,
    canceled: true,
  })
  expect([[...appended.values()], second]).toEqual([
    [false, true],
    { ok: false, message: '지금 다른 PDF를 만들고 있어요. 끝나면 다시 해 주세요.' },
  ])
})
