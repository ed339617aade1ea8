/*
 * Renders the real components in a browser and checks them by what they show, what they hand to
 * the bridge and the pictures they make. The tests share module-wide state: openSample puts a
 * sample planner into plannerStore and moves to a page, showForm replaces the bridge, and show
 * mounts a new React root in the body. So a test opens its planner before it mounts anything that
 * reads it. The bridge, the command runner and the spies go back after each test, while changes of
 * one test alone are undone through onTestFinished.
 */
import { type ReactNode, useState } from 'react'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Bridge } from '../bridge/contract.ts'
import { getBridge, useBridge as installBridge } from '../bridge/current.ts'
import type { PrintRunResult, PrintService } from '../bridge/members/print.ts'
import { setSingleWindow } from '../bridge/single-window.ts'
import { fitPlanToPlanner, normalizePrintRequest, planPrint, type PrintPlan } from '../core/print/plan.ts'
import { newPagePlanRule } from '../core/page-plan/rules.ts'
import type { ExtBag, PageKind } from '../core/records/types.ts'
import { faces } from '../paper/faces.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../paper/sample-planner.ts'
import { applyPosition } from '../store/nav/nav-store.ts'
import { plannerStore } from '../store/planner-store.ts'
import { mirrorStore } from '../store/shared/mirror.ts'
import { publishMirror } from '../store/shared/publish-mirror.ts'
import { sharedStore } from '../store/shared/view-state.ts'
import { setCommandRunner } from '../ui/commands.ts'
import { BottomSheet, SheetClosingContext } from '../ui/overlays/bottom-sheet.tsx'
import { pretendDevice } from '../ui/state/device.ts'
import { furtherSheetCounts } from './further-counts.ts'
import { PdfPane } from './form/pdf-pane.tsx'
import { makeSharePicture } from './share/picture.ts'
import { ShareSheet } from './share/share-sheet.tsx'
import { WindowPrintDocument } from './sheets/document.tsx'

/**
 * Taken before a test installs another, so that afterEach can return to it and a test can spread
 * its other members around the one it replaces.
 */
const plainBridge = getBridge()
afterEach(() => {
  installBridge(plainBridge)
  setSingleWindow(false)
  setCommandRunner(null)
  vi.restoreAllMocks()
})

/**
 * The week is fixed, so this fits only days from 2026-03-09 to 2026-03-15. The sample day, the
 * 11th, and the empty one, the 12th, both lie in it.
 */
const position = (kind: PageKind, day = sampleDay) => ({ kind, day, week: '2026-03-09', front: null })

/**
 * What is in `written` is laid over the fields of the sample day, while `ext` replaces the whole
 * bag of the planner. The kind goes to two stores, as the share sheet reads it from sharedStore
 * but the day from the nav store.
 */
function openSample(kind: PageKind, ext: ExtBag = {}, written = {}): void {
  const { entry, data } = samplePlanner('ko')
  const days = { [sampleDay]: { ...data.days[sampleDay]!, ...written } }
  plannerStore.useMemoryBook({ ...entry, end: '2036-12-31' }, { ...data, days, ext })
  sharedStore.setState({ kind })
  applyPosition(position(kind))
}

const show = (what: ReactNode) => createRoot(document.body.appendChild(document.createElement('div'))).render(what)
const button = (name: string | RegExp) => page.getByRole('button', { name })

/**
 * The form gets a print service with only `run` and a progress listener that never reports. The
 * mirror is published as long as the test lasts, as the function that publishMirror returns is
 * called at its end.
 */
function showForm(run: PrintService['run']): void {
  installBridge({ ...plainBridge, print: { run, onProgress: () => () => {} } as unknown as PrintService })
  onTestFinished(publishMirror())
  show(<PdfPane />)
}

test('the form begins with the open week, counts both of its pages, and is busy from the press to the answer', async () => {
  openSample('weekly', { looks: { pages: { w2: 'diary' } } })
  // The test holds the answer back, so that the form can be looked at while the run is still under
  // way.
  let answer!: (result: PrintRunResult) => void
  const run = vi.fn(() => new Promise<PrintRunResult>((done) => (answer = done)))
  showForm(run)
  // Four sheets are two for the cover and first page and two for the one week.
  await expect.element(page.getByText('표지·첫 장 + 1주 · A4 가로 4장')).toBeVisible()
  await button('PDF 만들기…').click()
  await expect.element(button('인쇄…')).toBeDisabled()
  expect(run.mock.calls).toMatchObject([[{ output: 'pdf', layout: 'weekly', from: '2026-03-09', to: '2026-03-15' }]])
  answer({ ok: false, message: '안 됐어요' })
  await expect.element(page.getByRole('alert')).toHaveTextContent('안 됐어요')
  // Another choice of layout takes the message of the failed run away.
  await page.getByRole('radio', { name: '월간' }).click()
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})

test('on a touch screen inserted pages count against the limit of the device', async () => {
  setSingleWindow(true)
  const rule = newPagePlanRule({ k: 'note', every: 'day', at: 'after' }, 0, '2026-01-01T00:00:00Z')
  openSample('daily', { layout: { '5A3B1E00-0000-4000-8000-000000000001': { ...rule } } })
  // Stands in for the count of inserted pages: none when they are switched off, 1 for a range that
  // ends on the sample day, 201 for any longer one.
  setCommandRunner(async (name, { to, inserts }) =>
    name === 'composition.pdfCount' ? { ok: true, data: !inserts ? 0 : to === sampleDay ? 1 : 201 } : { ok: true },
  )
  showForm(async () => ({ ok: true }))
  await expect.element(page.getByText(/1일 \+ 속지 1장 · /)).toBeVisible()
  // From 11 March to 27 September are 201 days. With 201 inserted pages that makes 402 sheets,
  // over the limit of 400; the days alone stay below it, which is why the switch makes the run
  // possible again.
  await page.getByLabelText(/^까지/).fill('2026-09-27')
  await expect.element(page.getByRole('alert')).toHaveTextContent('400장까지')
  await page.getByRole('switch', { name: '속지 넣기' }).click()
  await button(/^PDF 만들기/).click()
  await expect.element(page.getByText('마쳤어요')).toBeVisible()
  // The run has ended well by now, so the alert can only come from the blocked mirror.
  mirrorStore.setState({ blocked: true })
  await expect.element(page.getByRole('alert')).toHaveTextContent('데이터와 백업')
})

test('words for which an inserted page has no room are printed on further sheets', async () => {
  // Numbers in a row instead of prose, so that each word is unique and a lost one can be named:
  // words(1000) gives 1000 to 1399.
  const words = (first: number) => Array.from({ length: 400 }, (_, at) => first + at).join(' ')
  // A number and its space take five characters, so the cue of 900 holds 5000 to 5179 and the
  // summary of 600 holds 6000 to 6119. With four texts of 400 that makes 1900 numbers. The last
  // page is short and needs no further sheet.
  const written: Record<string, unknown>[] = [
    { k: 'diary', text: words(1000) },
    { k: 'diary', text: words(2000), pp: 2 },
    { k: 'note', text: words(3000) },
    { k: 'cornell', text: words(4000), cue: words(5000).slice(0, 900), sum: words(6000).slice(0, 600) },
    { k: 'diary', text: 'short' },
  ]
  const at = { at: `d:${sampleDay}`, pos: 'before', t: '2026-01-01T00:00:00Z' }
  const pages = written.map((fields, index) => [`5A3B1E00-0000-4000-8000-00000000000${index}`, { ...fields, ...at }])
  openSample('daily', { 'ins-2026-03': Object.fromEntries(pages) })
  const { data, activeBook } = plannerStore.getState()
  const request = normalizePrintRequest({ layout: 'dailyA4', from: sampleDay, to: sampleDay, frontMatter: false })!
  // The counts must be known before the plan is fitted, since fitPlanToPlanner asks for them by
  // page id without waiting. Pages left out of the record count as 0.
  const counts = await furtherSheetCounts(data, activeBook()!, request)
  const plan = planPrint(request, sampleDay) as PrintPlan
  const { items } = fitPlanToPlanner(plan, data, activeBook()!, true, (id) => counts[id] ?? 0)
  // Settles when the sheets report that they are drawn; read earlier, the text could lack pages.
  const printed = await new Promise<string>((told) =>
    show(
      <WindowPrintDocument
        store={plannerStore}
        token={1}
        layout="dailyA4"
        sheets={items.map((item) => [item])}
        cutGuides
        today={sampleDay}
        onRendered={() => told(document.body.textContent)}
      />,
    ),
  )
  // The length is checked too, because an empty list of numbers would make the search for missing
  // ones succeed without proving anything. An ellipsis in the print would mean that a text was cut
  // short.
  const all = written.flatMap(
    (fields) =>
      Object.values(fields)
        .join(' ')
        .match(/\b\d{4}\b/g) ?? [],
  )
  expect([all.length > 1600, all.filter((word) => !printed.includes(word)), printed.includes('…')]).toEqual([
    true,
    [],
    false,
  ])
})

for (const layout of ['weekly', 'monthly'] as const)
  test(`a ${layout} sheet looks the same whatever day it is printed on`, async () => {
    openSample(layout)
    const { data, activeBook } = plannerStore.getState()
    // Its D-days count from today.
    const days = { [sampleDay]: { ...data.days[sampleDay]!, ddays: [] } }
    // The preferences hold D-days as well, so emptying those of the day would not be enough.
    plannerStore.useMemoryBook(activeBook()!, { ...data, days, prefs: { ...data.prefs, ddays: [] } })
    // Each drawing has a place of its own, so that its markup holds nothing of the other. The
    // pattern takes out the ids of React's useId, which differ between two roots in one document.
    const drawnOn = (today: string) =>
      new Promise<string>((told) => {
        const place = document.body.appendChild(document.createElement('div'))
        createRoot(place).render(
          <WindowPrintDocument
            store={plannerStore}
            token={1}
            layout={layout}
            sheets={[[{ day: sampleDay }]]}
            cutGuides
            today={today}
            onRendered={() => told(place.innerHTML.replace(/«?_r_\w+_»?/g, ''))}
          />,
        )
      })
    expect(await drawnOn(sampleDay)).toBe(await drawnOn('2026-03-25'))
  })

test('sheets tell when they are drawn, and a page that throws fails them with its message', async () => {
  openSample('daily')
  // Gives the message when the sheets fail and the text of the body when they succeed, so one
  // helper serves both halves of the test.
  const drawn = () =>
    new Promise((told) =>
      show(
        <WindowPrintDocument
          store={plannerStore}
          token={1}
          layout="dailyHalf"
          sheets={[[{ day: sampleDay }]]}
          cutGuides
          today={sampleDay}
          onRendered={(_, error) => told(error ?? document.body.textContent)}
        />,
      ),
    )
  expect(await drawn()).toContain('엄마께 전화드리기')
  // React logs an error that a boundary catches; this one is expected and would only clutter the
  // output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { daily } = faces
  // `faces` is one object for all modules, so the torn page would stay for later tests if the real
  // one were not put back.
  onTestFinished(() => void Object.assign(faces, { daily }))
  Object.assign(faces, {
    daily() {
      throw new Error('torn')
    },
  })
  expect(await drawn()).toBe('torn')
})

test('what is hidden leaves no trace in the shared picture', async () => {
  const pictureWith = async (secret: string, hide: Parameters<typeof makeSharePicture>[1]) => {
    openSample('daily', {}, { comment: secret, memos: [secret, '', ''] })
    return (await makeSharePicture({ pos: position('daily'), words: '' }, hide, '3:4')).url
  }
  // Makes the picture twice with different words and the same parts hidden. Equal data addresses
  // mean that the words left no mark on a single pixel.
  const same = async (...hide: Parameters<typeof makeSharePicture>[1]) =>
    (await pictureWith('비밀', hide)) === (await pictureWith('다른 말', hide))
  // The two false results matter as much as the true one: with only one part hidden the words
  // still show in the other, so the comparison does notice them.
  expect([await same('comment', 'memo'), await same('comment'), await same('memo')]).toEqual([true, false, false])
  // The page that was mounted for the picture is gone again.
  expect(document.querySelector('[data-page-kind]')).toBeNull()
})

test('after a change of page only the new picture is shared, under its own name', async () => {
  openSample('daily')
  const shared: { name: string; base64: string }[] = []
  // `push` returns the new length, so the first call gives false, as if the person had left the
  // system's sheet, and the second gives true.
  const shareFile = async (file: (typeof shared)[number]) => shared.push(file) > 1
  installBridge({ ...plainBridge, share: { shareFile } as unknown as NonNullable<Bridge['share']> })
  const onClose = vi.fn()
  show(<ShareSheet onClose={onClose} />)
  await button('공유하기').click()
  expect(onClose).not.toHaveBeenCalled()
  applyPosition(position('daily', sampleEmptyDay))
  // The button is disabled until the picture of the new page is ready, and the click waits for
  // that.
  await button('공유하기').click()
  await expect.poll(() => onClose.mock.calls.length).toBe(1)
  expect(shared.map(({ name }) => name)).toEqual(['Quillmoor-2026-03-11-9x16.png', 'Quillmoor-2026-03-12-9x16.png'])
  expect(shared[0]!.base64 === shared[1]!.base64).toBe(false)
})

test('a bottom sheet follows a drag of its bar, and stays for its animation after it has been closed', async () => {
  await page.viewport(390, 800)
  pretendDevice('phone')
  onTestFinished(() => pretendDevice(null))
  const stages: string[] = []
  // Plays the part of an owner that unmounts the sheet late. While leaving, the context hands down
  // a function, and the sheet calls it once its animation is over.
  function Owner() {
    const [stage, setStage] = useState('open')
    // Notes a stage only when it changes, as a component may render more than once in the same
    // one.
    if (stages.at(-1) !== stage) stages.push(stage)
    return (
      <SheetClosingContext value={stage === 'leaving' ? () => setStage('gone') : null}>
        {stage !== 'gone' && (
          <BottomSheet size="large" title="날짜" onClose={() => setStage('leaving')}>
            <p>몸</p>
          </BottomSheet>
        )}
      </SheetClosingContext>
    )
  }
  show(<Owner />)
  const title = page.getByRole('heading')
  // A drag of 17 pixels is too short to close the sheet; the next one, to the middle of the
  // dialog, is long enough.
  await userEvent.dragAndDrop(title, title, { sourcePosition: { x: 5, y: 1 }, targetPosition: { x: 5, y: 18 } })
  expect(stages).toEqual(['open'])
  await userEvent.dragAndDrop(title, page.getByRole('dialog'))
  await expect.poll(() => stages).toEqual(['open', 'leaving', 'gone'])
})
