/*
 * Mounts the open planner page in a browser and checks how it turns: with the curl drawn on the
 * GPU, flat without one, and under presses, letters, strokes and input method syllables that
 * arrive before their page does. The stores are shared by the whole module, so the setup puts a
 * fresh sample planner into them and the teardown undoes what a test has left. Many tests register
 * a gate with `bringPages`, act while its `isComing` says true, then let it say false and poll the
 * planner for what was written. Cleanups go either onto `stop` or to `onTestFinished`, so they
 * also run when an expectation fails. Syllables, pen strokes and dragged strokes are sent through
 * the browser's debugging protocol.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { attachedCurl } from '../../book/turn/attached-curl.ts'
import { PageCurlRenderer } from '../../book/gpu/renderer.ts'
import type { PaperCurl } from '../../book/turn/paper-curl.ts'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import type { DeskPadsService } from '../../bridge/members/deskpads.ts'
import type { BusMessage } from '../../bridge/records.ts'
import { DAY_MS } from '../../core/base/waits.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { redateDay } from '../../core/edits/redate.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { followTab } from '../../paper/fields/reading-order.ts'
import { penStyle, throughCorners, writeSampleInk } from '../../paper/ink/sample-ink.ts'
import { monthEventDraftStore } from '../../paper/monthly/events/draft.ts'
import { type NewDeskPad, setDeskLink } from '../../paper/pads/desk-link.ts'
import { newPad } from '../../paper/pads/sticking.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { showWhatIsRestored } from '../../paper/tools/show-restored.ts'
import { flip } from '../../store/nav/flip.ts'
import { currentPos, isTurning, navStore, setPlannerEnded } from '../../store/nav/nav-store.ts'
import { openDay } from '../../store/nav/open.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { holdPicturesFor, onFirstNeed } from '../../ui/first-need.tsx'
import { penModeStore } from '../../ui/input/pen-mode.ts'
import { scopeTyping } from '../../paper/fields/typing-steps.ts'
import { bringPages, followPresses, inOrder, isPageComing } from '../../ui/input/gate.ts'
import { endTypedAhead, isNobodys, isReadyField } from '../../ui/input/type-ahead.ts'
import { besidePalette, holdTimer, standAtOrigin } from '../../ui/input/testing.ts'
import { HAND_MS } from '../../ui/input/unasked-page.ts'
import { Catcher } from '../../ui/overlays/floating.tsx'
import { askQuestion, closeQuestion } from '../../ui/overlays/question.tsx'
import { editStore, endEdit } from '../../ui/state/editing.ts'
import { closeGalleryList, galleryListOpen, openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { paperInk } from '../../ui/state/paper-tools.ts'
import { pause } from '../../ui/state/waiting.ts'
import { runCommand } from '../commands/run.ts'
import { installShortcuts } from '../keys/shortcuts.ts'
import { followToday } from '../shell/new-day.ts'
import { overlays } from '../shell/overlays.ts'
import { MorphFade } from './chrome/morph-fade.tsx'
import { endMorph, followMorph, morphStore } from './chrome/morph.ts'
import { OpenPage } from './open-page.tsx'

/**
 * The day after `sampleDay`, written out so that an expectation does not rest on the same day
 * arithmetic that it checks.
 */
const nextDay = '2026-03-12'
/**
 * Tests that mount the view anew assign their root here, because the teardown unmounts whatever
 * root this holds at the end.
 */
let root: Root
/**
 * Filled afresh before each test and run in order after it. Whatever a test starts and pushes here
 * ends even if the test fails halfway.
 */
let stop: (() => void)[]
// Called once for the module and not put on `stop`, so presses are followed through all tests and
// not only through one.
followPresses()

// Order matters here: the planner and the day are in their stores before the view renders, so the
// first page that is drawn is already that of `sampleDay`.
beforeEach(async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  // Some tests switch to the weekly or monthly page, and the store outlives them, so the kind is
  // set back here.
  sharedStore.setState({ kind: 'daily' })
  stop = [startNavSync(), installShortcuts()]
  navStore.getState().set({ day: sampleDay })
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<OpenPage />)
})
// Writing is ended while the view still stands, then the view goes, and only then do the listeners
// and gates on `stop` end.
afterEach(() => {
  endEdit()
  root.unmount()
  for (const each of stop) each()
  // Notices live in the shared store. One that stayed would turn up in the next test that compares
  // the list of messages exactly.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
})

/**
 * The cast hides that there may be no curl yet. Before the view has attached one this gives null,
 * which is why `pictured` asks with `?.` while the later helpers rely on `pictured` having been
 * awaited.
 */
const curl = () => attachedCurl() as PaperCurl
/**
 * The day of the current position, which changes when a turn lands and not when it begins. During
 * a glide this is still the old day.
 */
const shownDay = () => currentPos().day
/** The open page and both of its neighbours are pictured. */
const pictured = () => vi.waitUntil(() => curl()?.status.captures >= 3)
/**
 * Looks every 4 ms, much more often than the default of `waitUntil`, because a phase can be over
 * before a slower look comes round.
 */
const phase = (name: string) => vi.waitUntil(() => curl().status.phase === name, { interval: 4 })
const corner = (direction: string) => document.querySelector<HTMLElement>(`[data-curl-corner="${direction}"]`)!

test('a page curls over with a key, and the next one lies there', async () => {
  await pictured()
  await userEvent.keyboard('{ArrowRight}')
  await phase('gliding')
  // While the sheet glides the position has not changed yet, so a failure here means that the day
  // was switched too early or that the page turned without a curl.
  expect([shownDay(), curl().status.takesTurns]).toEqual([sampleDay, true])
  await phase('idle')
  // The text of the sample day must be gone from the page itself. The day in the store alone would
  // not show that the view had followed.
  expect([shownDay(), document.querySelector('[data-page]')!.textContent]).toEqual([
    nextDay,
    expect.not.stringContaining('서두르지'),
  ])
})

// Five presses forward and one back make 5 - 1 = 4 days, so the first expectation fails if a press
// is swallowed while an earlier sheet is still in the air.
test('each quick press of a key turns a page, and one that is held turns none after its end', async () => {
  await pictured()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}{ArrowLeft}{ArrowRight}')
  await phase('idle')
  expect(shownDay()).toBe(addDaysToKey(sampleDay, 4))
  // `>30/` sends thirty keydowns without a release between them and then lets go, which is what a
  // held key with its repeats looks like.
  await userEvent.keyboard('{ArrowLeft>30/}')
  // The page in the air still lands.
  const next = addDaysToKey(shownDay(), -1)
  await phase('idle')
  // Day keys are written year, month, day, so comparing them as strings compares the dates.
  // Landing one page further back than at the release is allowed, two are not; `>=` also admits
  // that no sheet was in the air.
  expect(shownDay() >= next).toBe(true)
})

/**
 * Throws what the canvas throws when an element has no paint record yet, so that a test can bring
 * this about at will.
 */
const unpainted = () => {
  throw new DOMException('No cached paint record for element.', 'InvalidStateError')
}
// The two cases differ in how the first drawing fails: one throws, the other returns quietly and
// leaves the canvas empty. The second is the harder one, since nothing but the picture itself
// tells of it.
test.each([
  ['has not painted', unpainted],
  ['has painted without its paper', () => {}],
])('a page that the engine %s yet is pictured once it has', async (_, draw) => {
  const surface = CanvasRenderingContext2D.prototype as { drawElementImage?(element: Element): unknown }
  // Only the first call is replaced. Later calls reach the browser's own method, so a second
  // attempt can succeed.
  const drawn = vi.spyOn(surface, 'drawElementImage').mockImplementationOnce(draw)
  await pictured()
  // The failed drawing must be repeated but not counted: three pictures take four calls, and 4 - 1
  // = 3. A count equal to the calls would mean that the empty picture was kept as a good one.
  expect([curl().status.takesTurns, curl().status.captures]).toEqual([true, drawn.mock.calls.length - 1])
  drawn.mockRestore()
})

test('a picture that is taken while the window takes another shape costs no curl', async () => {
  const surface = CanvasRenderingContext2D.prototype as { drawElementImage?(element: Element): unknown }
  // Lays the curl out again from within a drawing call, as a resize at that very moment would, and
  // draws nothing. The size of the picture being taken is thereby out of date.
  const besideThePage = () => {
    const { x, y, width, height } = document.querySelector('[data-curl-overlay]')!.getBoundingClientRect()
    curl().layout({ x, y, width, height }, devicePixelRatio)
  }
  const drawn = vi.spyOn(surface, 'drawElementImage')
  // Two replacements in a row, so that the attempt after the first disturbed one is disturbed as
  // well. From the third call on the browser draws again.
  drawn.mockImplementationOnce(besideThePage).mockImplementationOnce(besideThePage)
  await pictured()
  // An interrupted picture must not be recorded as an error or switch the curl off for the rest of
  // the session; both would show here.
  expect(curl().status).toMatchObject({ takesTurns: true, lastError: '' })
  drawn.mockRestore()
})

// A turning sheet shows the version that is not interactive and the page at rest the interactive
// one. If their texts differed, words would change at the moment of landing.
test.each(['daily', 'weekly'] as const)('a %s page says the same while it turns', async (kind) => {
  await pictured()
  const view = { ...plainPaper, nowLine: true }
  const draw = (interactive: boolean) => {
    const place = document.createElement('div')
    const page = <PageFace kind={kind} day={nextDay} week="2026-04-08" front={null} interactive={interactive} />
    // `flushSync` makes React finish rendering before the next line, since `render` alone would
    // leave the element empty when its text is read.
    flushSync(() => createRoot(place).render(<PaperViewContext value={view}>{page}</PaperViewContext>))
    return place.textContent
  }
  expect(draw(false)).toBe(draw(true))
})

// The hover and the click go to the same corner with opposite demands: the first must leave the
// field open, the second must close it and keep what it holds.
test('passing over a corner never ends writing, and turning keeps every word', async () => {
  await pictured()
  await userEvent.click(document.querySelector('[data-page] [data-share-comment] > div')!)
  // Ctrl+A selects the sample comment, so the letters replace it and the expected text at the end
  // is only what is typed here.
  await userEvent.keyboard('{Control>}a{/Control}천천히')
  await userEvent.hover(corner('forward'))
  // Time for a curl that the hover might wrongly begin. Without the wait the check would pass
  // before anything could have happened.
  await new Promise((done) => setTimeout(done, 100))
  expect([curl().status.phase, editStore.getState().key !== null]).toEqual(['idle', true])
  await userEvent.keyboard(' 걷기')
  await userEvent.click(corner('forward'))
  await vi.waitUntil(() => shownDay() === nextDay)
  // The text has both parts, the one from before the hover and the one from after it, and the null
  // key shows that the turn closed the field.
  expect([plannerStore.getState().day(sampleDay).comment, editStore.getState().key]).toEqual(['천천히 걷기', null])
})

test('a page opened while another one turns stays open', async () => {
  await pictured()
  flip(1)
  await phase('gliding')
  openDay('2026-05-05')
  // Checked without waiting: opening a day ends the glide at once and does not let it run out.
  expect(curl().status.phase).toBe('idle')
  // Long enough for the abandoned turn to land if it were still alive. It would then replace the
  // opened day with the one after `sampleDay`.
  await new Promise((done) => setTimeout(done, 900))
  expect(shownDay()).toBe('2026-05-05')
})

/**
 * Presses where `place` lies although the veil covers it. The centre is measured in window
 * coordinates and handed over as an offset within the veil, which fits as long as the veil begins
 * at the window's corner.
 */
async function pressThroughVeil(place: Element): Promise<void> {
  const { x, y, width, height } = place.getBoundingClientRect()
  standAtOrigin()
  const veil = await vi.waitUntil(() => document.querySelector('.wc-veil'))
  // `force` skips the check whether the element can be clicked, which would wait for a fading or
  // moving veil to come to rest.
  await userEvent.click(veil, { position: { x: x + width / 2, y: y + height / 2 }, force: true })
}

test.each([
  ['while the window takes another shape', 'out'],
  ['as the veil fades', 'in'],
] as const)('a press %s goes to the page that is coming, with the letters after it', async (_, phase) => {
  // `phase` is here the phase of the veil from the table and hides the helper of the same name for
  // the length of this test.
  const veil = createRoot(document.body.appendChild(document.createElement('div')))
  veil.render(<MorphFade />)
  // A minute is far longer than the test, so the veil leaves this phase only when the test says
  // so.
  morphStore.setState({ phase, ms: 60_000 })
  sharedStore.setState({ kind: 'weekly' })
  const line = await vi.waitUntil(() => document.querySelector('[data-task-line^="wg|"]'))
  await pressThroughVeil(line)
  await userEvent.keyboard('p')
  // The letter was meant for the line. If it were taken as a shortcut instead, it could switch the
  // ink on.
  expect(paperInk.getState().on).toBe(false)
  if (phase === 'out') {
    // Behind a veil that is still closing no field may open yet; the press is only remembered. In
    // the other case the page is already coming into view and the field may open right away.
    expect(editStore.getState().key).toBeNull()
    morphStore.setState({ phase: 'in', ms: 1 })
  }
  await vi.waitUntil(() => editStore.getState().key !== null)
  await userEvent.keyboard('p')
  // One letter was typed before the field existed and one after it, so both ways of arriving end
  // in the same text and in the right order.
  expect(document.activeElement).toMatchObject({ value: 'pp' })
  veil.unmount()
})

// The box starts at mark 0. Three presses 130 ms apart all count and lead to 3. Three presses 900
// ms apart are taken as one impatient press repeated, and lead to 1.
test.each([
  ['a quick row of presses', 130, 3],
  ['presses of somebody who sees nothing happen', 900, 1],
])('%s on a box of a coming page', async (_, between, mark) => {
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  const { tasks } = plannerStore.getState().day(sampleDay)
  const task = tasks.find((one) => one.mark === 0)!
  const box = await vi.waitUntil(() => document.querySelector(`[data-page] [data-task-mark="${task.id}"]`))
  standAtOrigin()
  let now = performance.now()
  const times = new WeakMap<Event, number>()
  // Gives events the times of the table and not those of the machine. An event takes `now` when
  // its time is first read and keeps it, so the events of one press agree however often they are
  // asked.
  const clock = vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(function (this: Event) {
    if (!times.has(this)) times.set(this, now)
    return times.get(this)!
  })
  onTestFinished(() => clock.mockRestore())
  // With 130 the presses are stamped t, t + 130 and t + 260; with 900 they are t, t + 900 and t +
  // 1800, although the test itself does not wait in between.
  for (let press = 0; press < 3; press++, now += between) await userEvent.click(box)
  comes = false
  // The store is asked only after the gate has let go, since the presses are held until then.
  await expect.poll(isPageComing).toBe(false)
  await expect
    .poll(
      () =>
        plannerStore
          .getState()
          .day(sampleDay)
          .tasks.find(({ id }) => id === task.id)!.mark,
    )
    .toBe(mark)
})

test('a press that waited, and closes what lies over its line by then, goes on to the line and ends there', async () => {
  navStore.getState().set({ day: '2026-05-05' })
  const line = await vi.waitUntil(() => document.querySelector('[data-page] [data-free-row="9"]'))
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  standAtOrigin()
  await userEvent.click(line)
  const over = createRoot(document.body.appendChild(document.createElement('div')))
  // The catcher must lie over the line before the gate opens, so it is rendered synchronously. Its
  // `onAway` takes it off again, which uncovers the line in the middle of answering the press.
  flushSync(() => over.render(<Catcher onAway={() => over.render(null)}>{null}</Catcher>))
  stop.push(() => over.unmount())
  const heard: string[] = []
  // Keeps only events that a script has dispatched; those of the browser's own click are trusted
  // and are passed over.
  const hear = ({ type, isTrusted }: Event) => void (isTrusted || heard.push(type))
  for (const type of ['pointerdown', 'pointerup']) {
    addEventListener(type, hear)
    stop.push(() => removeEventListener(type, hear))
  }
  comes = false
  await vi.waitUntil(() => editStore.getState().key !== null)
  // Exactly one pair: the press that closed the catcher is carried on to the line and not played a
  // second time from the start.
  expect(heard).toEqual(['pointerdown', 'pointerup'])
  endEdit()
})

// Two things are late here, first the shape of the window and then the code of the page. The
// letters have to outlive both waits.
test('letters typed before the window has its shape go to whatever field the press opens, also if its code comes late', async () => {
  plannerStore.stepCleanup((data) => extSet(data, 'looks', 'pages', { m: 'events' }))
  const layers = createRoot(document.body.appendChild(document.createElement('div')))
  const MonthEventEditorLayer = overlays.MonthEventEditorLayer!
  layers.render([<MorphFade key="veil" />, <MonthEventEditorLayer key="editor" />])
  morphStore.setState({ phase: 'out', ms: 60_000 })
  sharedStore.setState({ kind: 'monthly' })
  await pressThroughVeil(await vi.waitUntil(() => document.querySelector('.mp-press:enabled')))
  await userEvent.keyboard('pen')
  // The veil does not wait longer than a second for the page.
  let pageComes = () => {}
  // Stands for code that is still loading: until this promise is fulfilled, pictures and whatever
  // else waits for late code are held back.
  holdPicturesFor(new Promise<void>((done) => (pageComes = done)))
  endMorph()
  await pause(100)
  // The veil is gone, but the page is not complete, so the press must not have been answered by
  // what lies there now.
  expect(monthEventDraftStore.getState().draft).toBeNull()
  pageComes()
  await vi.waitUntil(() => document.activeElement?.closest('[role="dialog"]'))
  await userEvent.keyboard('s')
  // `pen` was typed before there was a field and `s` after it had taken the focus. A field that
  // opened empty would hold only the last letter.
  expect(document.activeElement).toMatchObject({ value: 'pens' })
  layers.unmount()
})

// The press hits a sheet without any lines, so it can be matched to a line only by its place, once
// the page is there.
test('a press on the bare sheet of a page whose code still comes begins the line that will be there, with the letters after it', async () => {
  const day = '2026-05-05'
  navStore.getState().set({ day })
  const line = await vi.waitUntil(() => document.querySelector('[data-page] [data-free-row="9"]'))
  // Measured before the bare sheet covers the page. After that the same coordinates hit the sheet,
  // and after its removal the line again.
  const { x, y } = line.getBoundingClientRect()
  const sheet = document.body.appendChild(document.createElement('div'))
  // Marks the plain element as a page of this kind, so that a press on it counts as one on a page
  // and not on something foreign.
  sheet.dataset.pageKind = 'daily'
  sheet.style.cssText = 'position: fixed; inset: 0; z-index: 9'
  let codeComes = () => {}
  holdPicturesFor(new Promise<void>((done) => (codeComes = done)))
  standAtOrigin()
  await userEvent.click(sheet, { position: { x: x + 9, y: y + 9 } })
  await userEvent.keyboard('pen')
  // Nothing may have happened yet: no field has opened, and the letters have not acted as
  // shortcuts on the way.
  expect([editStore.getState().key, paperInk.getState().on]).toEqual([null, false])
  sheet.remove()
  codeComes()
  await expect.poll(() => plannerStore.getState().day(day).tasks).toMatchObject([{ row: 9, text: 'pen' }])
})

// Three presses with words of their own wait together, the last one with a syllable still being
// composed. If letters were gathered apart from the presses, they would end up in the wrong lines.
test('presses, letters and Enter that come before their page keep their order, and no syllable falls apart', async () => {
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  // Sets the unfinished text of an input method with the caret at its end. Each call replaces the
  // unfinished text of the call before and commits nothing.
  const compose = (text: string) =>
    input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  const day = '2026-05-05'
  navStore.getState().set({ day })
  const line = (row: number) =>
    vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="${row}"]`))
  const lines = await Promise.all([3, 6, 9].map(line))
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  standAtOrigin()
  // The lines at 3, 6 and 9 are pressed in turn. The Enter within the first words opens the line
  // below, which is why `milk` is expected in row 4, where nobody pressed.
  for (const [at, words] of ['tea{Enter}milk', 'jam', 'pen'].entries()) {
    await userEvent.click(lines[at]!)
    await userEvent.keyboard(words)
  }
  await compose('ㅂ')
  comes = false
  await pause(100)
  // The syllable grows to its full form, the composition is emptied, and the text is then inserted
  // as final. If the field had changed in between, the syllable would be lost or split into its
  // letters.
  for (const part of ['밥', '']) await compose(part)
  await input.send('Input.insertText', { text: '밥' })
  const written = () =>
    plannerStore
      .getState()
      .day(day)
      .tasks.map(({ row, text }) => `${row} ${text}`)
  await expect.poll(written).toEqual(['3 tea', '4 milk', '6 jam', '9 pen밥'])
  expect(document.activeElement).toMatchObject({ value: 'pen밥' })
  endEdit()
})

test.each(['hot', '한'])(
  'what is typed for a press keeps its order while the one before it takes long: tea %s',
  async (word) => {
    const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
    const compose = (text: string) =>
      input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
    const button = document.body.appendChild(document.createElement('button'))
    button.style.cssText = 'position: fixed; z-index: 9; top: 0; left: 0; width: 40px; height: 40px'
    // Answering the first press makes pages come again, so the press on the line behind it has to
    // wait a second time. `comes` is declared further down, which is fine because this runs only
    // on the click.
    const pressed = vi.fn(() => (comes = true))
    button.addEventListener('click', pressed)
    const day = '2026-05-05'
    navStore.getState().set({ day })
    const line = await vi.waitUntil(() =>
      document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="12"]`),
    )
    let comes = true
    stop.push(bringPages({ isComing: () => comes }), () => button.remove())
    standAtOrigin()
    await userEvent.click(button)
    await userEvent.click(line!)
    await userEvent.keyboard('tea')
    comes = false
    // From here on the first press is answered and the second is still held, so the space and the
    // word are typed in the gap between the two answers.
    await vi.waitFor(() => expect(pressed).toHaveBeenCalled())
    await userEvent.keyboard(' ')
    // The syllable begins before the line opens and is finished after it, while the plain word is
    // typed as a whole before. Both must stand behind `tea` and the space.
    if (word === '한') await compose('하')
    else await userEvent.keyboard(word)
    comes = false
    await pause(100)
    if (word === '한') {
      await compose('한')
      await input.send('Input.insertText', { text: '한' })
    }
    await expect.poll(() => plannerStore.getState().day(day).tasks).toMatchObject([{ row: 12, text: `tea ${word}` }])
  },
)

test('what is typed for presses that still wait comes into what each of them opens, and Escape ends it there', async () => {
  const before = getBridge()
  // A copy with one more member, so the bridge from before stays as it was and can be installed
  // again at the end.
  installBridge({ ...before, deskpads: {} as DeskPadsService })
  const asked: NewDeskPad[] = []
  // Takes the place of the desk: requests for new pads are collected in `asked`, together with the
  // words typed for them, and no window opens.
  setDeskLink({
    carry: async () => null,
    placeFor: async () => null,
    newPad: (pad) => void asked.push(pad),
    setHidden() {},
    unfold() {},
  })
  const button = document.body.appendChild(document.createElement('button'))
  button.style.cssText = 'position: fixed; z-index: 9; top: 0; left: 0; width: 40px; height: 40px'
  button.onclick = () => newPad()
  const ruler = document.body.appendChild(document.createElement('hr'))
  // Something that can be pressed but offers no place to write, for the last part of the test.
  ruler.style.cssText = 'position: fixed; z-index: 9; top: 0; left: 200px; width: 40px; height: 40px'
  const day = '2026-05-05'
  navStore.getState().set({ day })
  const line = (row: number) =>
    vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="${row}"]`))
  const lines = await Promise.all([3, 6, 9].map(line))
  let comes = true
  stop.push(
    bringPages({ isComing: () => comes }),
    () => installBridge(before),
    () => setDeskLink(null),
    () => button.remove(),
    () => ruler.remove(),
    endTypedAhead,
  )
  const written = () =>
    plannerStore
      .getState()
      .day(day)
      .tasks.map(({ row, text }) => `${row} ${text}`)
  standAtOrigin()

  await userEvent.click(lines[0]!)
  // Escape has to wait its turn like the letters. Applied at once, it would close nothing, and the
  // line would stay open after its words had come.
  await userEvent.keyboard('tea{Escape}')
  comes = false
  await expect.poll(() => [written(), editStore.getState().key]).toEqual([['3 tea'], null])

  comes = true
  await userEvent.click(button)
  // The Backspace works on words that have no field yet: `milj` loses its last letter and becomes
  // `milk`.
  await userEvent.keyboard('milj{Backspace}k')
  await userEvent.click(lines[1]!)
  await userEvent.keyboard('jam{Escape}')
  await userEvent.click(button)
  await userEvent.keyboard('eggs')
  comes = false
  await vi.waitUntil(() => asked.length === 2)
  const words: string[] = []
  // Asks for the words of the first pad as if that pad could not take them. They must be its own
  // and not those typed for the second.
  asked[0]!.ahead!.orElse((typed) => words.push(typed))
  await expect.poll(() => (document.activeElement as HTMLTextAreaElement).value).toBe('eggs')
  await userEvent.keyboard('!')
  // The exclamation mark came after the second pad had been asked for and is still part of its
  // words, since nobody had taken them until now.
  expect([words, written(), asked[1]!.ahead!.takeWords()]).toEqual([['milk'], ['3 tea', '6 jam'], 'eggs!'])

  comes = true
  await userEvent.click(lines[2]!)
  await userEvent.keyboard('pen')
  await userEvent.click(ruler)
  await userEvent.keyboard('ny')
  comes = false
  // `ny` was typed after a press on something that takes no text. It must not run on into the line
  // before, which would then read `penny`.
  await expect.poll(() => [written().at(-1), editStore.getState().key]).toEqual(['9 pen', null])
})

// No expected text is written down. The same keys go to a page that lies there, and what the
// browser makes of them there is the measure for the page that is still coming.
test.each([
  '{End} tea{Home}a ',
  'a{ArrowLeft}{ArrowLeft}b{Backspace}{Delete}',
  '{Shift>}{End}{/Shift}s',
  '{Control>}{Backspace}{ArrowRight}{/Control}!',
  '{Control>}a{/Control}tea{Enter}jam',
  '{ArrowDown}jam',
])('keys do the same in a text whose page is still coming as on one that lies there: %s', async (keys) => {
  let comes = false
  stop.push(bringPages({ isComing: () => comes }))
  standAtOrigin()
  // Writes the same start text on a day of its own, presses it at the same spot and types the
  // keys. With `early` the page counts as coming during the press and the keys, and as there only
  // afterwards.
  const write = async (day: string, early: boolean) => {
    plannerStore.setTaskText(day, plannerStore.addTask(day, 3), 'buy green milk')
    navStore.getState().set({ day })
    const line = await vi.waitUntil(() => document.querySelector(`[data-page] [data-task-line^="t|${day}|"]`))
    comes = early
    await userEvent.click(line, { position: { x: 30, y: 9 } })
    await userEvent.keyboard(keys)
    comes = false
  }
  const written = (day: string) =>
    plannerStore
      .getState()
      .day(day)
      .tasks.map(({ text }) => text)
  await write('2026-05-05', false)
  // The first field is closed before the second round, which would otherwise begin with a field
  // open and not wait for its press.
  endEdit()
  await write('2026-05-06', true)
  await expect.poll(() => written('2026-05-06')).toEqual(written('2026-05-05'))
  endEdit()
})

test.each([
  ['in the palette', () => runCommand('nav.flip', { delta: 1 })],
  ['by key', () => userEvent.keyboard('{Control>}]{/Control}')],
])(
  'a page that is asked for %s comes after what was pressed and typed before, however late that is',
  async (_, ask) => {
    const [day, next] = ['2026-05-05', '2026-05-06']
    navStore.getState().set({ day })
    const line = (row: number) =>
      vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="${row}"]`))
    // Another page may lie there by the time of the press.
    const lines = (await Promise.all([3, 6, 9].map(line))).map((each) => each!.getBoundingClientRect())
    // Presses a place in the window and not an element, since the line that was measured may have
    // been replaced by that of another page.
    const press = ({ x, y }: DOMRect) => userEvent.click(document.body, { position: { x: x + 9, y: y + 9 } })
    let comes = true
    stop.push(bringPages({ isComing: () => comes }))
    standAtOrigin()
    await press(lines[0]!)
    await userEvent.keyboard('tea{Enter}milk')
    // Asked for between two groups of presses while everything waits: what came before belongs to
    // the old day and what comes after to the next one.
    await ask()
    await press(lines[1]!)
    await press(lines[2]!)
    await userEvent.keyboard('jam')
    comes = false
    const written = () =>
      [day, next].map((each) =>
        plannerStore
          .getState()
          .day(each)
          .tasks.map(({ row, text }) => `${row} ${text}`),
      )
    // `tea` and `milk` stay on the first day in rows 3 and 4. The press on row 6 had no letters
    // and leaves no task, and `jam` lands in row 9 of the following day.
    await expect.poll(written).toEqual([['3 tea', '4 milk'], ['9 jam']])
    endEdit()
  },
)

test('Tab leads on the page that comes, and takes the letters and the press behind it along in their order', async () => {
  const [day, next] = ['2026-05-05', '2026-05-06']
  navStore.getState().set({ day })
  const line = await vi.waitUntil(() =>
    document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="9"]`),
  )
  const { x, y } = line.getBoundingClientRect()
  let comes = true
  // The order of Tab is followed only where `followTab` has been started, so this test starts and
  // ends it for itself.
  stop.push(followTab(), bringPages({ isComing: () => comes }))
  standAtOrigin()
  await userEvent.keyboard('{Tab}tea{Tab}milk')
  await userEvent.click(document.body, { position: { x: x + 9, y: y + 9 } })
  await userEvent.keyboard('pen')
  // The day changes while the keys still wait, so Tab has to look for its fields on the page that
  // arrives and not on the one that was there when it was pressed.
  navStore.getState().set({ day: next })
  comes = false
  const written = (on: string) => {
    const { comment, tasks } = plannerStore.getState().day(on)
    return [comment, ...tasks.map(({ row, text }) => `${row} ${text}`)]
  }
  // The first Tab leads to the comment, the second to the first line, row 0, and the press to row
  // 9. The old day stays empty, as the check below confirms.
  await expect.poll(() => written(next)).toEqual(['tea', '0 milk', '9 pen'])
  expect(written(day)).toEqual([''])
  endEdit()
})

test('a syllable that is half made as Tab comes to the written text of its page goes on there', async () => {
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) => input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  const day = '2026-05-05'
  plannerStore.setComment(day, '물')
  navStore.getState().set({ day })
  await vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row]`))
  let comes = true
  stop.push(followTab(), bringPages({ isComing: () => comes }))
  await userEvent.keyboard('{Tab}')
  await compose('하')
  comes = false
  await vi.waitUntil(() => editStore.getState().key !== null)
  await compose('한')
  await input.send('Input.insertText', { text: '한' })
  // The new syllable goes behind the text that was there, set off by a space, and arrives whole
  // although it began before the field was open.
  await expect.poll(() => plannerStore.getState().day(day).comment).toBe('물 한')
  endEdit()
})

/** A hand with a mouse or a pen. It says where it is by parts of that place. */
function handOn(place: DOMRect, pointerType: 'mouse' | 'pen' = 'mouse') {
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  // The tests may run in a frame, while the debugging protocol counts from the outer page. Without
  // a frame the offset is 0 and the scale 1.
  const frame = frameElement?.getBoundingClientRect()
  // The frame may be shown smaller than it is laid out: 400 wide outside and 800 inside give 0.5,
  // so a point at 200 lies 100 from the frame's left edge.
  const scale = frame ? frame.width / innerWidth : 1
  // `across` and `down` are parts of the place from 0 to 1, so 0.3 and 0.6 mean three tenths from
  // the left and six tenths from the top, whatever size the page has.
  return (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', across: number, down: number) => {
    const x = (frame?.x ?? 0) + (place.x + place.width * across) * scale
    const y = (frame?.y ?? 0) + (place.y + place.height * down) * scale
    return input.send('Input.dispatchMouseEvent', {
      type,
      x,
      y,
      pointerType,
      button: 'left',
      buttons: 1,
      clickCount: 1,
    })
  }
}

/**
 * Counts hours and not slots. Six slots in a row share one hour, so slots 6 to 11 count once,
 * while 5 and 6 count as two; negative slots are empty.
 */
const paintedHours = (day: string) =>
  new Set(
    plannerStore
      .getState()
      .day(day)
      .slots.flatMap((slot, at) => (slot >= 0 ? [Math.floor(at / 6)] : [])),
  ).size

test.each([
  ['that was seen', async () => {}, '2026-05-05'],
  ['that was seen before the first one', async () => void plannerStore.undo(), '2026-05-05'],
  ['that was asked for meanwhile', () => userEvent.keyboard('{ArrowRight}'), '2026-05-10'],
])('a press right after Ctrl+Z writes on the page %s, and what was taken back is named', async (_, meanwhile, day) => {
  // Without this nobody would turn to the page of what was taken back, and the press could not
  // come into conflict with that turn.
  stop.push(showWhatIsRestored())
  const other = '2026-05-09'
  navStore.getState().set({ day: '2026-05-05' })
  const line = await vi.waitUntil(() =>
    document.querySelector(`[data-page] [data-page-pos="daily:2026-05-05"] [data-free-row="3"]`),
  )
  const { x, y } = line!.getBoundingClientRect()
  standAtOrigin()
  plannerStore.setComment('2026-05-20', 'farther')
  // Written last and therefore taken back first: the first undo leads to this day. The second case
  // undoes once more and gets to the day of the comment before it.
  plannerStore.setComment(other, 'far')
  await pictured()
  // Holds back the timer that decides when a page nobody asked for counts as seen. Until `seePage`
  // runs, a press is meant for the page from before.
  const seePage = holdTimer(HAND_MS)
  plannerStore.undo()
  // Either state will do, because the turn may already have landed by the time this looks.
  await vi.waitUntil(() => isTurning() || shownDay() === other, { interval: 4 })
  await meanwhile()
  await userEvent.click(document.body, { position: { x: x + 9, y: y + 9 } })
  await userEvent.keyboard('tea')
  seePage()
  const written = () => plannerStore.getState().day(day).tasks
  await expect.poll(written).toMatchObject([{ row: 3, text: 'tea' }])
  const notices = () => plannerStore.getState().notices.map(({ message }) => message)
  await expect.poll(notices).toContainEqual(expect.stringMatching(/^되돌리기 — /))
  // In the third case the arrow key goes on from the 9th to the 10th, a page that was asked for,
  // so the press is meant for that one. The length shows that the word was written once.
  expect([shownDay(), written().length]).toEqual([day, 1])
  endEdit()
})

test('what was pressed in another window comes before a press and a stroke here, unless that window never says so', async () => {
  onTestFinished(scopeTyping())
  const palette = besidePalette()
  const [day, next] = ['2026-05-05', '2026-05-06']
  navStore.getState().set({ day })
  const place = (what: string) =>
    vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${day}"] ${what}`))
  const [line, hours] = await Promise.all(['[data-free-row="3"]', '[data-timetable]'].map(place))
  const [at, from] = [line!.getBoundingClientRect(), hours!.getBoundingClientRect()]
  standAtOrigin()
  const written = () =>
    [day, next].map((each) =>
      plannerStore
        .getState()
        .day(each)
        .tasks.map(({ text }) => text),
    )

  await userEvent.keyboard('{Escape}')
  await vi.waitUntil(() => isNobodys() && document.activeElement !== document.body)
  // Gives the moment of a press in the other window. Everything done here afterwards has to wait
  // until that window has answered.
  const arrow = await palette.visit()
  await userEvent.click(document.body, { position: { x: at.x + 9, y: at.y + 9 } })
  await userEvent.keyboard('jam')
  // The flip is reported late but with the earlier moment, so it goes before the press and `jam`
  // is written on the next day.
  await inOrder(arrow, () => runCommand('nav.flip', { delta: 1 }))
  palette.answer()
  await expect.poll(written).toEqual([[], ['jam']])
  // Typed after the answer into a field that is open by now. It joins the held letters, and the
  // undo below takes back all of them in one step.
  await userEvent.keyboard('s')
  expect(written()).toEqual([[], ['jams']])
  endEdit()
  // It is one word, whenever its field came.
  plannerStore.undo()
  expect(written()).toEqual([[], []])

  const hand = handOn(from)
  await palette.visit()
  await hand('mousePressed', 0.3, 0.3)
  await hand('mouseMoved', 0.5, 0.3)
  await pause(100)
  // The stroke has begun, but the other window has not answered, so it must not be painted on any
  // page yet.
  expect(paintedHours(next)).toBe(0)
  // The hand may still be at it.
  palette.answer()
  await pause(100)
  // The rest of the stroke comes live after the answer. Its held beginning and this end must make
  // one stroke, hence one painted hour and not two.
  await hand('mouseMoved', 0.9, 0.3)
  await hand('mouseReleased', 0.9, 0.3)
  await expect.poll(() => paintedHours(next)).toBe(1)

  await palette.visit()
  await hand('mousePressed', 0.3, 0.6)
  await hand('mouseReleased', 0.3, 0.6)
  expect(paintedHours(next)).toBe(1)
  // The other window gives up and never answers. The held press is then carried out all the same,
  // which adds the second hour.
  palette.giveUp()
  await expect.poll(() => paintedHours(next)).toBe(2)
})

test.each([
  ['is in it', 'ui.ddayEditor', 'g'],
  ['is a command where none opens', 'nav.today', 'gallery'],
])('a letter that comes before a form that was asked for in another window %s', async (_, command, leadsTo) => {
  const palette = besidePalette()
  await userEvent.keyboard('{Escape}')
  await vi.waitUntil(() => isNobodys() && document.activeElement !== document.body)
  // The root element denies every selector for the length of the test, so the result does not
  // depend on where the pointer happens to be.
  const isOver = vi.spyOn(document.documentElement, 'matches').mockReturnValue(false)
  onTestFinished(() => {
    isOver.mockRestore()
    closeGalleryList()
    overlayStore.getState().close()
    endTypedAhead()
  })
  const pressed = await palette.visit()
  await userEvent.keyboard('g')
  // The letter is held and not yet used as a shortcut, since the other window could still have
  // asked for a form before it.
  expect(galleryListOpen()).toBe(false)
  await inOrder(pressed, () => runCommand(command))
  palette.answer()
  // Tells the two outcomes apart: either the letter acted as a shortcut and the gallery is open,
  // or it stands in the field that has the focus.
  const found = () => (galleryListOpen() ? 'gallery' : (document.activeElement as HTMLTextAreaElement).value)
  await expect.poll(found).toBe(leadsTo)
})

/**
 * Each entry names a panel, the host that shows it and the way to ask for it. The tests below pick
 * from this list by position, so its order matters.
 */
const panels: [what: string, host: string, ask: () => Promise<unknown>][] = [
  ['the D-days', 'DDayOverlayHost', () => runCommand('ui.ddayEditor')],
  ['a pen', 'PenPopoverHost', () => runCommand('ui.penEditor', { id: 0 })],
  ['the gallery', 'PageGalleryHost', () => runCommand('ui.gallery')],
  ['a question', 'QuestionDialogHost', async () => askQuestion({ body: 'Sure?', ok: 'Yes', onOk() {} })],
]
// Seven cases: all four panels reported late by another window, and the first three asked for here
// while their code is late. The question is left out of the second group.
test.each([
  ...panels.map((panel) => ['is heard', ...panel] as const),
  ...panels.slice(0, 3).map((panel) => ['has its code', ...panel] as const),
])(
  'letters belong to the press before them, also where what was asked for earlier %s only now: %s',
  async (late, _, name, ask) => {
    const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
    const compose = (text: string) =>
      input.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
    const Host = overlays[name]!
    const host = createRoot(document.body.appendChild(document.createElement('div')))
    const palette = besidePalette()
    onTestFinished(() => {
      // Fulfils the promise also after a failure, since what waits for it would otherwise stay
      // held back in the tests that follow.
      codeComes()
      endEdit()
      overlayStore.getState().close()
      closeQuestion()
      host.unmount()
    })
    const day = '2026-05-05'
    navStore.getState().set({ day })
    const line = await vi.waitUntil(() =>
      document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="3"]`),
    )
    standAtOrigin()
    let codeComes = () => {}
    holdPicturesFor(new Promise<void>((done) => (codeComes = done)))
    // A moment from the other window means that the panel is reported only later. The 0 means that
    // it is asked for at once, on the line below, and merely its code is late.
    const pressed = late === 'is heard' ? await palette.visit() : 0
    if (!pressed) await ask()
    await userEvent.click(line!, { position: { x: 9, y: 9 } })
    await userEvent.keyboard('tea')
    await compose('ㅂ')
    host.render(<Host />)
    if (pressed) await inOrder(pressed, ask)
    palette.answer()
    // `$=` compares the end of the role, so this finds an `alertdialog` as well as a `dialog`.
    const panel = () => document.querySelector('#qm-overlays [role$="dialog"]')
    await vi.waitUntil(panel)
    await pause(100)
    await compose('밥')
    await input.send('Input.insertText', { text: '밥' })
    // Keys that are both letters and moves: 0 at the end, then Home and 1 at the front. The result
    // `1tea밥0` shows that they all went to the line and not to the panel.
    await userEvent.keyboard('0{Home}1{End}')
    codeComes()
    const written = () => plannerStore.getState().day(day).tasks
    await expect.poll(written).toMatchObject([{ row: 3, text: '1tea밥0' }])
    // The panel that was asked for before the press has given way to it, and the line still has
    // the focus.
    expect([panel(), document.activeElement]).toMatchObject([null, { value: '1tea밥0' }])
  },
)

test.each([panels[0]!, panels[2]!])(
  'a press on a line begins it, also where %s came over it late and cannot have been seen yet',
  async (_, name, ask) => {
    const Host = overlays[name]!
    const host = createRoot(document.body.appendChild(document.createElement('div')))
    const palette = besidePalette()
    const day = '2026-05-05'
    navStore.getState().set({ day })
    const lines = () => [...document.querySelectorAll(`[data-page] [data-page-pos="daily:${day}"] [data-free-row]`)]
    await vi.waitUntil(() => lines().length)
    // Its picture is on its way for as long as the test takes.
    const { animate } = Element.prototype
    // Starts animations as usual but stops those whose keyframes contain `pointerEvents`, which
    // keeps the panel in the state in which nobody can have seen it yet.
    const painting = vi.spyOn(Element.prototype, 'animate').mockImplementation(function (this: Element, ...how) {
      const animation = animate.apply(this, how)
      if (how[0] && 'pointerEvents' in how[0]) animation.pause()
      return animation
    })
    onTestFinished(() => {
      painting.mockRestore()
      endEdit()
      closeGalleryList()
      overlayStore.getState().close()
      host.unmount()
    })
    await ask()
    await pause(20)
    host.render(<Host />)
    const panel = () => document.querySelector('#qm-overlays [role="dialog"]')
    const over = (await vi.waitUntil(panel))!.getBoundingClientRect()
    const places = lines().map((each) => each.getBoundingClientRect())
    // Looks for a line whose pressed point, 9 to the right and 9 down, lies beneath the panel. A
    // line beside it would pass without testing anything.
    const { x, y } = places.find((at) => at.x + 9 > over.x && at.y > over.y && at.y + 18 < over.bottom)!
    standAtOrigin()
    await palette.visit()
    await userEvent.click(document.body, { position: { x: x + 9, y: y + 9 } })
    // The gallery has keys of its own, such as this digit.
    await userEvent.keyboard('tea 0')
    palette.answer()
    const written = () =>
      plannerStore
        .getState()
        .day(day)
        .tasks.map(({ text }) => text)
    await expect.poll(written).toEqual(['tea 0'])
    // The panel goes although the press hit it, because the press was meant for the line that was
    // seen there.
    expect(panel()).toBeNull()
  },
)

test('letters belong to the newest of several presses also while what was asked for between them loads', async () => {
  const day = '2026-05-05'
  navStore.getState().set({ day })
  const line = (row: number) =>
    vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-free-row="${row}"]`))
  const lines = await Promise.all([3, 6].map(line))
  const Host = overlays['DDayOverlayHost']!
  const host = createRoot(document.body.appendChild(document.createElement('div')))
  let [comes, codeComes] = [true, () => {}]
  // Starts a new wait for code at the moment the form is asked for, so the form stays unfinished
  // until `codeComes` is called.
  const asksForCode = overlayStore.subscribe(({ dday }) => {
    if (dday) holdPicturesFor(new Promise<void>((done) => (codeComes = done)))
  })
  stop.push(bringPages({ isComing: () => comes }), asksForCode, () => {
    overlayStore.getState().close()
    host.unmount()
  })
  standAtOrigin()
  await userEvent.click(lines[0]!)
  await userEvent.keyboard('tea')
  await runCommand('ui.ddayEditor')
  await userEvent.click(lines[1]!)
  await userEvent.keyboard('ja')
  comes = false
  await vi.waitUntil(() => overlayStore.getState().dday)
  // Four stages end in one word: `ja` while the page is coming, `m` after the form was asked for,
  // `s` while its host is up without its code, and `!` when everything is there.
  await userEvent.keyboard('m')
  host.render(<Host />)
  await vi.waitUntil(() => document.querySelector('#qm-overlays [role="dialog"]'))
  await userEvent.keyboard('s')
  codeComes()
  const written = () =>
    plannerStore
      .getState()
      .day(day)
      .tasks.map(({ row, text }) => `${row} ${text}`)
  await expect.poll(written).toEqual(['3 tea', '6 jams'])
  await userEvent.keyboard('!')
  // The form that was asked for between the two presses is gone again, since the later press on
  // row 6 outdoes it.
  expect([written().at(-1), overlayStore.getState().dday]).toEqual(['6 jams!', null])
  endEdit()
})

test('all strokes that a pen draws before their page is there come to it', async () => {
  const day = '2026-05-05'
  navStore.getState().set({ day })
  const hours = await vi.waitUntil(() =>
    document.querySelector(`[data-page] [data-page-pos="daily:${day}"] [data-timetable]`),
  )
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  const pen = handOn(hours!.getBoundingClientRect(), 'pen')
  // Two whole strokes, each pressed, drawn and lifted before the page is there. Keeping only the
  // newest would paint one hour and not two.
  for (const down of [0.3, 0.6]) {
    await pen('mousePressed', 0.3, down)
    await pen('mouseMoved', 0.9, down)
    await pen('mouseReleased', 0.9, down)
  }
  comes = false
  await expect.poll(() => paintedHours(day)).toBe(2)
})

test('words that are typed after a press on a coming page where nothing is written are said to go nowhere', async () => {
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  const paper = await vi.waitUntil(() => document.querySelector('[data-page] [data-page-kind]'))
  // The corner of the paper has no line and no field, so the words that follow have no place to
  // go.
  await userEvent.click(paper, { position: { x: 4, y: 4 } })
  await userEvent.keyboard('tea')
  comes = false
  const notices = () => plannerStore.getState().notices.map(({ message }) => message)
  // Compared as a whole list: the hint comes once and not once for each letter.
  await expect.poll(notices).toEqual(['쓰고 싶은 곳을 먼저 눌러 주세요.'])
})

test('an input method is on while nothing is written; the line that is pressed goes on with its field', async () => {
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  let turns = true
  // `land` is called when a press wants the coming page at once. Here it ends the coming, so the
  // press on the line can be answered.
  stop.push(bringPages({ isComing: () => turns, land: () => void (turns = false) }))
  navStore.getState().set({ day: '2026-05-05' })
  const line = await vi.waitUntil(() => document.querySelector('[data-page] [data-free-row="9"]')!)
  await userEvent.keyboard('q')
  const field = document.activeElement
  expect(field?.tagName).toBe('TEXTAREA')
  await input.send('Input.imeSetComposition', { text: 'ㅎ', selectionStart: 1, selectionEnd: 1 })
  await userEvent.click(line)
  await vi.waitUntil(() => editStore.getState().key !== null)
  await input.send('Input.imeSetComposition', { text: '하', selectionStart: 1, selectionEnd: 1 })
  await input.send('Input.insertText', { text: '하' })
  // It must be the same element and not one with equal text, since moving the focus to another
  // field would break off the syllable being composed.
  expect(document.activeElement).toBe(field)
  expect(field).toMatchObject({ value: '하' })

  endEdit()
  turns = true
  await userEvent.keyboard('q')
  const next = document.activeElement as HTMLElement
  expect(next).not.toBe(document.body)
  turns = false
  // Once no page is coming, the field that caught the letter is turned into one that merely waits,
  // and it then carries the title of the window as its label.
  await expect.poll(() => next.ariaLabel).toBe(document.title)
  // It stays for the next press, and holds nothing that comes before.
  await input.send('Input.imeSetComposition', { text: 'ㅎ', selectionStart: 1, selectionEnd: 1 })
  expect(document.activeElement).toBe(next)
  // What is composed without a press has no place to go. It is dropped, so that it does not appear
  // in the line that is pressed next.
  expect(next).toMatchObject({ value: '' })
  await userEvent.click(document.querySelector('[data-page] [data-page-kind]')!, { position: { x: 4, y: 4 } })
  await pause(50)
  expect(isReadyField(document.activeElement)).toBe(true)
})

async function closeGallery(): Promise<void> {
  const PageGalleryHost = overlays.PageGalleryHost!
  const host = createRoot(document.body.appendChild(document.createElement('div')))
  stop.push(() => host.unmount())
  host.render(<PageGalleryHost />)
  openGalleryList()
  // The expression gives the element itself and not just true, so the wait returns the search
  // field for the check below.
  const search = await vi.waitUntil(() => document.activeElement?.matches('[type=search]') && document.activeElement)
  await userEvent.keyboard('{Escape}')
  // The gallery fades before it is removed, and only its removal counts as closed here.
  await vi.waitUntil(() => !search.isConnected)
}

/**
 * Built by hand because the kind of pointer decides the outcome and a click of the test driver
 * would always come from a mouse.
 */
const clicked = (pointerType: string) =>
  document.querySelector('[data-page]')!.dispatchEvent(new PointerEvent('click', { pointerType, bubbles: true }))
test.each([
  ['a press', () => clicked('mouse'), true],
  ['a key', () => userEvent.keyboard('{Escape}'), true],
  ['a gallery that fades', closeGallery, true],
  ['a finger, which would see the soft keyboard', () => clicked('touch'), false],
])('an input method is on after %s', async (_, act, isOn) => {
  await vi.waitUntil(() => document.querySelector('[data-page]') !== null)
  ;(document.activeElement as HTMLElement).blur()
  await act()
  // Lets the tasks that the act has queued run first, since the focus may be set only after the
  // event itself.
  await pause(0)
  expect(isReadyField(document.activeElement)).toBe(isOn)
})

test('a turn that was decided happens, also when the GPU goes away; from then on pages turn flat', async () => {
  await pictured()
  flip(1)
  await phase('gliding')
  // Takes the context away in the middle of the glide, as a driver reset would. The turn has been
  // decided by then and must still arrive.
  curl().renderer.gl.getExtension('WEBGL_lose_context')!.loseContext()
  await vi.waitUntil(() => shownDay() === nextDay)
  expect(curl().takesTurns()).toBe(false)
  flip(1)
  // Read right after the flip without waiting: a flat turn changes the day at once and moves the
  // sheets afterwards.
  expect(shownDay()).toBe('2026-03-13')
  await vi.waitUntil(() => document.querySelector('[data-turn-veil]') !== null)
  await vi.waitUntil(() => document.querySelector('[data-turn-veil]') === null)
  expect(document.querySelectorAll('[data-page-kind]')).toHaveLength(1)

  // The page before lies there until the next one has its code.
  let codeComes = () => {}
  // A part whose code arrives when the test says so. Rendering it once is what starts the wait, so
  // it is drawn into an element outside the document.
  const LatePart = onFirstNeed(() => new Promise<() => null>((come) => (codeComes = () => come(() => null))))
  const late = createRoot(document.createElement('div'))
  onTestFinished(() => late.unmount())
  flushSync(() => late.render(<LatePart />))
  flip(1)
  await vi.waitUntil(() => document.querySelector('[data-turn-veil]') !== null)
  // Far longer than a flat turn takes, so two pages after it mean that the old one is being kept
  // on purpose.
  await pause(1000)
  expect(document.querySelectorAll('[data-page-kind]')).toHaveLength(2)
  codeComes()
  await vi.waitUntil(() => document.querySelectorAll('[data-page-kind]').length === 1)
})

test('a view that goes away gives its GPU back and takes only its own hook along', async () => {
  // Browsers allow only so many live contexts and warn in the console when they drop the oldest.
  // Twenty rounds without a warning show that each one is given back.
  const complaints = vi.spyOn(console, 'warn')
  for (let round = 0; round < 20; round++) {
    const before = attachedCurl()
    root.unmount()
    root = createRoot(document.body.appendChild(document.createElement('div')))
    root.render(<OpenPage />)
    // The new view must have attached a curl of its own. If the old view cleared the hook on
    // leaving without looking whose it is, this could wait forever.
    await vi.waitUntil(() => attachedCurl() !== null && attachedCurl() !== before)
    if (before) expect((before as PaperCurl).renderer.gl.isContextLost()).toBe(true)
  }
  await pictured()
  expect(complaints).not.toHaveBeenCalled()
})

test('where there is no GPU a finger turns the page flat, back and forth', async () => {
  const noGpu = vi.spyOn(PageCurlRenderer, 'create').mockReturnValue(null)
  // The view from the setup already has a renderer, so it has to be mounted again for the missing
  // GPU to count.
  root.unmount()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<OpenPage />)
  const paper = await vi.waitUntil(() => document.querySelector('[data-page] [data-page-kind]'))
  const swipe = (distance: number) => {
    // On `touchend` the list of touches is empty, as it is when the last finger leaves the glass.
    const finger = (name: string, clientX: number) => {
      const touches = [new Touch({ identifier: 1, target: paper, clientX, clientY: 300 })]
      paper.dispatchEvent(new TouchEvent(name, { bubbles: true, touches: name === 'touchend' ? [] : touches }))
    }
    finger('touchstart', 200)
    // The way is cut into ten moves: for -800 they go from 200 to 120, 40 and on to -600. A single
    // jump would not look like a hand that slides.
    for (let step = 1; step <= 10; step++) finger('touchmove', 200 + (distance * step) / 10)
    finger('touchend', 200 + distance)
  }
  // The hand that slides along under a pen turns nothing.
  penModeStore.setState({ penDown: true })
  swipe(-innerWidth)
  expect([shownDay(), document.querySelectorAll('[data-page-kind]').length]).toEqual([sampleDay, 1])
  penModeStore.setState({ penDown: false })
  swipe(-innerWidth)
  await vi.waitUntil(() => shownDay() === nextDay)
  await vi.waitUntil(() => document.querySelectorAll('[data-page-kind]').length === 1)
  swipe(innerWidth)
  await vi.waitUntil(() => shownDay() === sampleDay)
  expect(document.querySelector<HTMLElement>('[data-page]')!.style.transform).toBe('')

  // A press lands the sheet that the finger has let go, however slow the machine is.
  const noFrame = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0)
  swipe(-innerWidth)
  // Without frames the let go sheet cannot move, so it stays in the air: the old day is still
  // shown, and a page is coming.
  expect([shownDay(), isPageComing()]).toEqual([sampleDay, true])
  await userEvent.click(document.body, { position: { x: 2, y: 2 } })
  expect([shownDay(), isPageComing()]).toEqual([nextDay, false])
  // So does the next swipe.
  swipe(innerWidth)
  swipe(-innerWidth)
  // The swipe back first only puts its sheet in the air. The next swipe lands it, which gives
  // `sampleDay`, and sends off one of its own.
  expect([shownDay(), isPageComing()]).toEqual([sampleDay, true])
  noFrame.mockRestore()
  noGpu.mockRestore()
})

test('a diary’s caret turns the page to its second part and back, and every key of the turn is written', async () => {
  // Nineteen lines with no break after the last, which fill the first part so far that a further
  // line belongs to the second.
  const text = '줄\n'.repeat(19).trimEnd()
  const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after', pp: 2, text }
  plannerStore.stepCleanup((data) => extSet(data, 'ins-2026-03', 'P', diary))
  navStore.getState().set({ slot: 1 })
  const body = (part: number) => vi.waitUntil(() => document.querySelector(`[data-page] [data-diary-body="${part}"]`))
  await userEvent.click(await body(1), { position: { x: 2, y: 2 } })
  await userEvent.keyboard('{Control>}{End}{/Control}{Enter}tdw')
  expect(curl().status.takesTurns).toBe(true)
  await body(2)
  // The caret stands in the first line of the second part, so the arrow up leads back to the
  // first. The question mark follows at once, while the page is still turning.
  await userEvent.keyboard('!{ArrowUp}?')
  await body(1)
  await userEvent.keyboard('.')
  // Shows where each key went: `?` and `.` behind the nineteenth line, `tdw!` in the twentieth. A
  // key lost in either turn would be missing here.
  expect(findInsertPage(plannerStore.getState().data, 'P')!.item.text).toBe(`${text}?.\ntdw!`)
})

test.each([
  ['a card of the links', '[data-link-card="0"]'],
  ['the D-days', '[data-begins-writing][aria-label^="D-DAY"]'],
])('a syllable that is half made as its press is answered goes on in what that opens: %s', async (_, pressed) => {
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) => input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  const host = createRoot(document.body.appendChild(document.createElement('div')))
  const DDayOverlayHost = overlays.DDayOverlayHost!
  host.render(<DDayOverlayHost />)
  stop.push(() => (overlayStore.getState().close(), host.unmount()))
  const day = '2026-05-05'
  navStore.getState().set({ day })
  const place = await vi.waitUntil(() =>
    document.querySelector(`[data-page] [data-page-pos="daily:${day}"] ${pressed}`),
  )
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  standAtOrigin()
  await userEvent.click(place)
  await userEvent.keyboard('hot ')
  await compose('바')
  const field = document.activeElement!
  const left = vi.fn<() => void>()
  field.addEventListener('blur', left)
  comes = false
  // The field that gathered the letters hangs in the body at first. Once it has another parent, it
  // has been taken over by what the press opened.
  await vi.waitUntil(() => field.parentElement !== document.body)
  await compose('밥')
  await input.send('Input.insertText', { text: '밥' })
  // The same element without a single blur in between: losing the focus even briefly would end the
  // composition and split the syllable.
  expect([document.activeElement, left.mock.calls]).toEqual([field, []])
  expect(field).toMatchObject({ value: 'hot 밥' })
  endEdit()
})

test('a diary that comes while one writes goes on with the field that has the letters, and with a whole syllable', async () => {
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) => input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after', text: 'tea' }
  plannerStore.stepCleanup((data) => extSet(data, 'ins-2026-03', 'P', diary))
  navStore.getState().set({ slot: 1 })
  const body = await vi.waitUntil(() => document.querySelector('[data-page] [data-diary-body]'))
  let comes = true
  stop.push(bringPages({ isComing: () => comes }))
  standAtOrigin()
  await userEvent.click(body!, { position: { x: 2, y: 2 } })
  await userEvent.keyboard('hot ')
  await compose('바')
  const field = document.activeElement
  const left = vi.fn<() => void>()
  // Counts each loss of focus, also one that is made good at once and that a look at the focused
  // element afterwards would miss.
  field!.addEventListener('blur', left)
  comes = false
  await pause(100)
  await compose('밥')
  await input.send('Input.insertText', { text: '밥' })
  const written = () => findInsertPage(plannerStore.getState().data, 'P')!.item.text
  await expect.poll(written).toMatch(/hot 밥/)
  expect(document.activeElement).toBe(field)
  expect(left).not.toHaveBeenCalled()
  endEdit()
})

test('whoever writes on an inserted page that somebody else moves to another day goes along, and on', async () => {
  const { entry } = samplePlanner('ko')
  plannerStore.stepCleanup((data) =>
    extSet(data, 'ins-2026-03', 'P', { k: 'diary', at: `d:${sampleDay}`, pos: 'after' }),
  )
  navStore.getState().set({ slot: 1 })
  const body = await vi.waitUntil(() => document.querySelector('[data-page] [data-diary-body]'))
  await userEvent.click(body!, { position: { x: 2, y: 2 } })
  await userEvent.keyboard('hot ')
  // Moves the day's content as a change from elsewhere would, in the middle of writing. The inner
  // expectation makes sure that there was something to move.
  plannerStore.applyLinked((data) => expect(redateDay(data, entry, sampleDay, nextDay, () => 'Q')).toBe(true))
  await userEvent.keyboard('tea')
  expect([shownDay(), currentPos().slot]).toEqual([nextDay, 1])
  // The page keeps its id `P` and both words, the one from before the move and the one from after
  // it, so the field went along with the page.
  expect(findInsertPage(plannerStore.getState().data, 'P')!.item).toMatchObject({ at: `d:${nextDay}`, text: 'hot tea' })
  endEdit()
})

test('the picture of a turning page shows its ink', async () => {
  const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after' } as const
  plannerStore.stepCleanup((data) => extSet(data, 'ins-2026-03', 'P', diary))
  const paint = { ...penStyle('blue', 260), tool: 'marker', pa: true } as const
  writeSampleInk(plannerStore, { page: { ...diary, page: 'P' } }, paint, throughCorners([200, 1010], [1000, 1010]))
  await pictured()
  // Pictures that were already taken are thrown away, so that the one examined is drawn anew with
  // the stroke on it.
  curl().snapshots.clear()
  await curl().snapshots.capture([{ ...currentPos(), slot: 1 }])
  const picture = document.querySelector<HTMLCanvasElement>('.bk-capture')!
  // The stroke runs at height 1010 from 200 to 1000. On a page 2000 high that is 1010 / 2000 =
  // 0.505, and the middle of the page lies between its ends.
  const [red, , blue] = picture.getContext('2d')!.getImageData(picture.width / 2, picture.height * 0.505, 1, 1).data
  // On white or grey paper red and blue are about equal and the difference is near 0, so a clear
  // surplus of blue can only come from the marker.
  expect(blue! - red!).toBeGreaterThan(100)
})

test('the week is drawn day by day behind the veil, in the size that the window will have, and shows once it is whole', async () => {
  // However long that takes here, the veil waits.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  let tell: (message: BusMessage) => void = () => {}
  // Catches the listener so that the test can play the host. It has to be in place before
  // `followMorph` subscribes, or `tell` would remain the empty function.
  const heard = vi.spyOn(getBridge().bus, 'on').mockImplementation((listener) => {
    tell = listener
    return () => {}
  })
  const { window } = getBridge()
  const covered = vi.fn()
  window.covered = covered
  const stopFollowing = followMorph()
  onTestFinished(() => {
    vi.useRealTimers()
    delete window.covered
    stopFollowing()
    heard.mockRestore()
    endMorph()
    sharedStore.setState({ kind: 'daily' })
  })
  const before = [innerWidth, innerHeight] as const
  const next = [innerWidth + 200, innerHeight] as const
  onTestFinished(() => page.viewport(...before))
  const [width, height] = next
  const morph = (phase: 'out' | 'in') =>
    tell({ type: 'window.morph', from: 'host', payload: { phase, ms: 40, width, height } } as BusMessage)
  const seen: [days: number, width: number, phase: string][] = []
  const look = () => {
    const week = document.querySelector<HTMLElement>('[data-page] [data-page-kind="weekly"]')
    const days = week?.querySelectorAll('[data-week-day]').length
    const state = [
      days ?? 0,
      Math.round(week?.getBoundingClientRect().width ?? 0),
      morphStore.getState().phase,
    ] as const
    // Notes a state only if it differs from the one before, since the observer also reports
    // changes that leave the number of days, the width and the phase alone.
    if (days && state.join() !== seen.at(-1)?.join()) seen.push([...state])
  }
  const watch = new MutationObserver(look)
  watch.observe(document, { childList: true, subtree: true })
  onTestFinished(() => watch.disconnect())

  morph('out')
  sharedStore.setState({ kind: 'weekly' })
  await vi.waitUntil(() => seen.at(-1)?.[0] === 7)
  // For this the host waits.
  await vi.waitUntil(() => covered.mock.calls.length === 1)
  // The window really changes its size only now, after the week has been drawn. The widths noted
  // before show whether it was drawn for this size in advance.
  await page.viewport(...next)
  morph('in')
  await vi.waitUntil(() => morphStore.getState().phase === 'in')
  // The phase may change without a change in the document, which the observer would not report, so
  // the last state is looked at by hand.
  look()
  const last = seen.at(-1)![1]
  // The days come one at a time, all in the final width and behind the closed veil, and the phase
  // turns to `in` only with all seven there. A jump in width would add an entry and fail.
  expect(seen).toEqual([...[1, 2, 3, 4, 5, 6, 7].map((days) => [days, last, 'out']), [7, last, 'in']])
})

test('a window left open overnight turns to the new day; a press that brings it to the front is for the page that was seen', async () => {
  // Only the date is false. Timers and frames run on, so turns and pauses take their usual time
  // while whole nights pass in between.
  vi.useFakeTimers({ now: new Date(`${sampleDay}T23:00`), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const comeBack = () => dispatchEvent(new Event('focus'))
  const bringing = new AbortController()
  onTestFinished(() => bringing.abort())
  // A press that brings a window to the front gives it the focus first. Listening in the capture
  // phase on the window puts the focus event ahead of the page's own handling.
  addEventListener('pointerdown', comeBack, { capture: true, signal: bringing.signal })
  stop.push(followToday())
  await pictured()
  const sleep = () => vi.setSystemTime(Date.now() + DAY_MS)
  const seen = (what: string) =>
    vi.waitUntil(() => document.querySelector(`[data-page] [data-page-pos="daily:${shownDay()}"] ${what}`))
  const stays = async () => {
    const day = shownDay()
    // Twice the time that a page needs to count as seen, so a turn that was merely put off would
    // have begun by now.
    await pause(2 * HAND_MS)
    expect([shownDay(), isTurning()]).toEqual([day, false])
  }

  // The night belongs to the sheet on which it began.
  for (const time of ['00:30', '05:50']) {
    vi.setSystemTime(new Date(`${nextDay}T${time}`))
    comeBack()
    await stays()
  }
  vi.setSystemTime(new Date(`${nextDay}T06:10`))
  comeBack()
  await expect.poll(shownDay).toBe(nextDay)
  await phase('idle')
  vi.setSystemTime(new Date(`${sampleDay}T23:00`))
  openDay(sampleDay)

  sleep()
  await userEvent.click(await seen('[data-free-row]'))
  await userEvent.keyboard('tea')
  await stays()
  // Coming back during writing must not turn the page away under the hand. Only after `endEdit`
  // does the same event lead to the new day.
  comeBack()
  await stays()
  expect(plannerStore.getState().day(sampleDay).tasks.at(-1)).toMatchObject({ text: 'tea' })
  endEdit()
  comeBack()
  await expect.poll(shownDay).toBe(nextDay)
  await phase('idle')

  sleep()
  // This press hits a place where nothing is written, so in contrast to the one on a line it does
  // not hold the page back.
  await userEvent.click(await seen('[data-daily-day]'), { position: { x: 3, y: 3 } })
  await expect.poll(shownDay).toBe('2026-03-13')
  await phase('idle')

  sleep()
  // The day was opened on purpose after the night had passed, so coming back leaves it open and
  // does not lead to today.
  openDay(sampleDay)
  comeBack()
  await stays()

  const tellsOfEnd = vi.fn<() => void>()
  stop.push(setPlannerEnded(tellsOfEnd))
  vi.setSystemTime(new Date('2026-12-31T23:00'))
  openDay('2026-12-31')
  sleep()
  comeBack()
  // The day after the last one has no page in this planner. In place of a turn the handler is
  // told, and told once.
  await expect.poll(() => tellsOfEnd.mock.calls.length).toBe(1)
})
