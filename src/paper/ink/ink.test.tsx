/*
 * Drives handwriting in a real browser page, from pointer events to the stored planner and the
 * painted pixels. Most tests open a planner with one inserted sheet `P`, trace strokes over it,
 * and then compare the ink groups in the store with what the canvases show. New strokes stay
 * unwritten until a pause, an undo or `writeDrafts` stores them, so the order of tracing, waiting
 * and reading matters. The store, the tool state and the notices are shared by all tests and are
 * put back after each one.
 */
import { afterEach, expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { InkPoint } from '../../core/ink/codec.ts'
import { inkBounds, placedFrame } from '../../core/ink/frames.ts'
import { listInkGroups, shownGroupsOf } from '../../core/ink/groups.ts'
import { inkNamespaceOf } from '../../core/inserts/attachments.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { choosePaint, chooseInkTool, paperInk, pressInkTool, readPaperInkState } from '../../ui/state/paper-tools.ts'
import {
  bookId,
  choose,
  find,
  openPlanner,
  plannerData,
  showInsert,
  showPage,
  withPlannerPage,
} from '../inserts/testing.tsx'
import { cleanPageCopy } from '../picture/page-markup.ts'
import { sampleDay } from '../sample-planner.ts'
import { loops, penStyle, throughCorners, withPressure, writeSampleInk } from './sample-ink.ts'
import { installInkListeners } from './listeners.ts'
import { inkSessionStore } from './session-store.ts'
import { onScreen, pointAt, trace } from './testing.ts'

withPlannerPage()
// Fake clocks, the tool in hand and open notices would otherwise reach into the next test, where a
// leftover tool lets the mouse write and an old notice spoils an exact list.
afterEach(() => {
  vi.useRealTimers()
  paperInk.setState({ on: false, ...readPaperInkState(null) })
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
})

const diary = { k: 'diary', at: `d:${sampleDay}`, pos: 'after' } as const
/**
 * The page that sample ink is written to directly, without any pointer events.
 */
const target = { page: { ...diary, page: 'P' } }
const mouse = { pointerType: 'mouse', pointerId: 1 }

const openDiary = (ink: ExtBag[string] = {}) => openSheet('diary', ink)

/**
 * Both kinds of sheet get the same id and place, so the helpers below can look for ink under `i:P`
 * whichever was opened. `ink` is what the sheet already holds.
 */
async function openSheet(k: 'diary' | 'note', ink: ExtBag[string] = {}): Promise<void> {
  openPlanner({ 'ins-2026-03': { P: { ...diary, k } }, [inkNamespaceOf('i:P')]: ink })
  await showInsert(1)
}

const groups = () => shownGroupsOf(listInkGroups(plannerData(), 'i:P'))
const strokeCounts = () => groups().map(({ strokes }) => strokes.length)
/**
 * Gives x, y, width and height of each group as it lies on the page, after its shift and scale.
 * Rounding keeps the expected numbers free of fractions.
 */
const frames = () =>
  groups().map((group) => Object.values(placedFrame(inkBounds(group.strokes), group)).map(Math.round))
const notices = () => plannerStore.getState().notices.map(({ message }) => message)
const upright = (x: number) => throughCorners([x, 600], [x, 700])
/**
 * Lets one microtask pass, after which the tests read the canvas.
 */
const drawn = () => Promise.resolve()

/**
 * Reads the alpha of one pixel. The canvas width over 1277 turns page units into pixels: on a
 * canvas 2554 wide the scale is 2, and x 200 is read at 400. A layer without a canvas counts as
 * not inked.
 */
function isInked([x, y]: InkPoint, layer = 'pen'): boolean {
  const canvas = document.querySelector<HTMLCanvasElement>(`[data-ink-layer="${layer}"]`)
  const scale = (canvas?.width ?? 0) / 1277
  return (canvas?.getContext('2d')!.getImageData(x * scale, y * scale, 1, 1).data[3] ?? 0) > 0
}

test('strokes show at once, are written after a pause as one group, and are taken back one by one', async () => {
  await openDiary()
  // Faked after the sheet is open, because opening waits in real time. `performance` is faked too,
  // so that the measured gaps between strokes follow the advanced timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  trace(withPressure(upright(200)))
  await drawn()
  // The line is on the canvas while the store still has no group.
  expect([isInked([200, 650]), strokeCounts()]).toEqual([true, []])
  vi.advanceTimersByTime(2500)
  expect(strokeCounts()).toEqual([1])
  trace(upright(240))
  // The stroke at 240 follows the first soon enough to join its group. After these 3100 ms the
  // next two start a second group.
  vi.advanceTimersByTime(3100)
  trace(upright(280))
  trace(upright(300))
  // The last two strokes are not written yet when the first undo comes; it has to store them
  // before it takes one back. From [2, 2] the steps lead to [2, 1], [2], [2, 1] and [2, 2].
  const counts = [plannerStore.undo, plannerStore.undo, plannerStore.redo, plannerStore.redo].map((step) => {
    step()
    return strokeCounts()
  })
  expect(counts).toEqual([[2, 1], [2], [2, 1], [2, 2]])
  // Four strokes take four steps, though they were stored as two groups.
  for (let line = 0; line < 4; line++) plannerStore.undo()
  await drawn()
  expect([isInked([200, 650]), strokeCounts()]).toEqual([false, []])
})

test('who draws on and on without a pause is written every few seconds, and a stroke that is still drawn when the program is put away stays', async () => {
  await openDiary()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] })
  // Ten strokes, 400 ms apart: no gap is long enough to count as a pause, yet more than five must
  // be stored by the end of the 4000 ms.
  for (let x = 200; x < 400; x += 20) {
    trace(upright(x))
    vi.advanceTimersByTime(400)
  }
  expect(groups().flatMap(({ strokes }) => strokes).length).toBeGreaterThan(5)
  // With `null` the pointer stays down. Hiding the page must store this eleventh stroke as well as
  // those still waiting.
  trace(upright(600), {}, null)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(groups().flatMap(({ strokes }) => strokes)).toHaveLength(11)
})

test('a dot is as wide as it was pressed, though the pen came down and went up lightly', async () => {
  await openDiary()
  // Three samples on one spot become a single point, which keeps the highest pressure of the
  // three, 230.
  trace([20, 230, 60].map((pressure): InkPoint => [200, 600, pressure]))
  plannerStore.writeDrafts()
  expect(groups()).toMatchObject([{ strokes: [{ points: [[expect.any(Number), expect.any(Number), 230]] }] }])
})

test('the mouse writes only with a tool in hand; a stroke that is called off, or still drawn, is no part of the page', async () => {
  await openSheet('note')
  // No tool is chosen yet, so this line must leave nothing behind.
  trace(upright(200), mouse)
  chooseInkTool('marker')
  trace(upright(240), mouse)
  trace(upright(280), mouse, null)
  await drawn()
  // Copied while the stroke at 280 is still under the pointer. The one finished layer becomes an
  // image, and no canvas may remain in the copy, the live stroke's included.
  const copy = await cleanPageCopy(find('[data-insert-page]'))
  expect([copy.querySelectorAll('img').length, copy.querySelectorAll('canvas').length]).toEqual([1, 0])
  pointAt('cancel', [280, 700], mouse)
  plannerStore.writeDrafts()
  // Only the line at x 240 is left. Its frame reaches 9 units beyond it on all sides: 240 - 9 =
  // 231, and 100 + 18 = 118 high.
  expect([frames(), isInked([240, 650], 'marker')]).toEqual([[[231, 591, 18, 118]], true])
})

test('a highlighter paints a diary, with Shift straight along its row', async () => {
  await openDiary()
  const pen = plannerData().prefs.categories[2]!
  choosePaint(pen.id)
  // The corners zigzag between y 380 and 470, but Shift reduces them to two points on one level.
  trace(throughCorners([300, 380], [500, 470], [100, 400]), { ...mouse, shiftKey: true })
  plannerStore.writeDrafts()
  expect(groups()).toMatchObject([{ pa: true, strokes: [{ color: pen.hex, points: { length: 2 } }] }])
  // The line runs from x 100 to 500, the farthest the pointer went either way, and its frame adds
  // 21 on each side: 79 to 521 is 442 wide. The height of 42 is those margins alone, so the line
  // is flat.
  expect(frames()).toEqual([[79, 396, 442, 42]])
})

test('a highlighter taken on another page is the one that is offered here, and a press on that one puts it away', async () => {
  // Each row takes the highlighter that belongs to the other kind of sheet. The stroke must be
  // stored as this sheet's own kind, and a press on the offered tool must count as a press on the
  // one in hand.
  for (const [k, taken, offered, pa] of [
    ['diary', 'marker', 'paint', true],
    ['note', 'paint', 'marker', false],
  ] as const) {
    await openSheet(k)
    chooseInkTool(taken)
    trace(upright(300), mouse)
    plannerStore.writeDrafts()
    pressInkTool(offered)
    expect([k, groups()[0]?.pa, paperInk.getState().on]).toEqual([k, pa, false])
  }
})

test('the stylus’s button erases unwritten strokes and those between two samples, and leaves the rest as it was', async () => {
  await openDiary()
  for (const x of [200, 240, 310]) trace(upright(x))
  // Neither sample touches a stroke; the straight way between them crosses those at 200 and 240
  // and ends 45 short of the one at 310.
  const sweep: InkPoint[] = [
    [100, 650],
    [265, 650],
  ]
  // A sweep that is called off erases nothing, but the three waiting strokes are stored.
  trace(sweep, { buttons: 2 }, 'cancel')
  expect(strokeCounts()).toEqual([3])
  trace(sweep, { buttons: 2 })
  await drawn()
  // Read at y 610, well away from the sweep at 650: a touched stroke goes as a whole.
  expect([strokeCounts(), [200, 240, 310].map((x) => isInked([x, 610]))]).toEqual([[1], [false, false, true]])
})

test('a group that changes under the eraser or in the hand is left alone', async () => {
  await openDiary()
  const id = writeSampleInk(plannerStore, target, penStyle(), upright(200), upright(240))
  // Moves the group straight in the store while the pointer is still down, as an edit from
  // elsewhere would.
  const changeBehind = (y: number) =>
    plannerStore.boxesAndInk.placeInk(bookId(), { kind: 'page', pageId: 'P' }, id, { x: 198, y }, 'move')
  // First the eraser, then a drag by mouse. The index gives each round another y, so that the
  // second move is a real change too.
  for (const [index, init] of [{ buttons: 2 }, mouse].entries()) {
    trace(
      [
        [200, 650],
        [200, 690],
      ],
      init,
      null,
    )
    changeBehind(590 + index)
    pointAt('up', [200, 690], init)
    // Lifting must neither erase a stroke nor put the group where the drag would have left it.
    expect(groups()).toMatchObject([{ y: 590 + index, strokes: { length: 2 } }])
  }
})

test('handwriting is picked, dragged, scaled, nudged no farther than the edge, and deleted', async () => {
  await openDiary()
  writeSampleInk(plannerStore, target, penStyle(), throughCorners([102, 602], [198, 698]))
  trace(
    [
      [150, 650],
      [170, 650],
      [250, 750],
    ],
    mouse,
  )
  await drawn()
  // Dragged by 100 both ways, so the frame goes from 100, 600 to 200, 700. The middle of the mark
  // is inked at its new place and bare at the old one.
  expect([frames(), isInked([250, 750]), isInked([150, 650])]).toEqual([[[200, 700, 100, 100]], true, false])
  trace(
    [
      [300, 800],
      [400, 900],
    ],
    mouse,
    null,
  )
  // A cancelled drag must leave the frame as it was, which the sizes after the scaling below
  // depend on.
  pointAt('cancel', [400, 900], mouse)
  const handle = find('[data-ink-handle="se"]')
  // Sent to the handle itself, at the frame's lower right corner. Pulling it 100 farther each way
  // doubles the frame from 100 to 200, with the upper left corner held.
  handle.dispatchEvent(new PointerEvent('pointerdown', { ...mouse, bubbles: true, ...onScreen([300, 800]) }))
  pointAt('move', [400, 900], mouse)
  pointAt('up', [400, 900], mouse)
  expect(frames()).toEqual([[200, 700, 200, 200]])
  // Six large steps would carry the frame past the left edge, so x stops at 0. The plain step down
  // adds 10 to y.
  await userEvent.keyboard('{Shift>}{ArrowLeft>6/}{/Shift}{ArrowDown}')
  expect(frames()).toEqual([[0, 710, 200, 200]])
  find('[data-ink-picked]').dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, ...onScreen([20, 880]) }))
  await choose('처음 크기로')
  // The first size comes back around the same upper left corner.
  expect(frames()).toEqual([[0, 710, 100, 100]])
  await userEvent.keyboard('{Delete}')
  expect(frames()).toEqual([])
})

test('a press on marked words picks the mark, and one more writes there', async () => {
  await openSheet('note')
  writeSampleInk(plannerStore, target, penStyle(), throughCorners([102, 602], [198, 698]))
  await drawn()
  trace([[150, 650]], mouse)
  const isPicked = () => document.querySelector('[data-ink-picked]') !== null
  await expect.poll(isPicked).toBe(true)
  // The same press again: now that the mark is picked, it drops the pick and puts the caret in the
  // text.
  trace([[150, 650]], mouse)
  await expect.poll(() => [document.activeElement?.tagName, isPicked()]).toEqual(['TEXTAREA', false])
})

test('a press on a dot that a pen has left on a line writes there', async () => {
  await openSheet('note')
  // A single point, which must not catch the press as the long mark in the test before does.
  writeSampleInk(plannerStore, target, penStyle(), [[150, 650]])
  await drawn()
  trace([[150, 650]], mouse)
  await expect.poll(() => document.activeElement?.tagName).toBe('TEXTAREA')
})

test('a stroke whose page goes away under the pen is finished on that page', async () => {
  await openDiary()
  trace(upright(200), {}, null)
  // The sheet leaves the screen with the pointer still down, so no lift ever reaches it.
  await showPage({ slot: 0 }, '[data-timetable]')
  await expect.poll(strokeCounts).toEqual([1])
})

test('strokes wait for their own planner while it takes no edits', async () => {
  await openDiary()
  // Taken before the stroke, so `data` holds no ink: what is counted at the end can only come from
  // the waiting list.
  const [own, data] = [plannerStore.getState().activeBook()!, plannerData()]
  trace(upright(200), {}, null)
  openPlanner({}, 'B0000000-0000-4000-8000-000000000002')
  await expect.poll(() => inkSessionStore.getState().waiting).toHaveLength(1)
  // The other planner must get neither the stroke nor a notice about it.
  expect([plannerData().ext, notices()]).toEqual([{}, []])
  plannerStore.useMemoryBook(own, data)
  await expect.poll(strokeCounts).toEqual([1])
})

test('a page whose other part is full says so at once, and keeps what was drawn before', async () => {
  // The stored text stops 100 characters short of 131,072. That leaves room for one short line but
  // not for the loops.
  await openDiary({ FULL: { loc: { at: 'i:P', pg: 'i2', x: 0, y: 0 }, st: '?'.repeat(131_072 - 100) } })
  trace(upright(200))
  trace(loops(200, 650, 8))
  // Told before anything is written; the refused loops must not take the earlier line with them.
  expect(notices()).toEqual([expect.stringContaining('이 장에는 필기를 더 할 수 없어요')])
  plannerStore.writeDrafts()
  expect(strokeCounts()).toEqual([1])
})

test('a tilted pad takes the stroke under the tip, and its page takes none of it', async () => {
  const loc = { at: 'i:P', pg: 'i', on: 'page', x: 400, y: 600 }
  openPlanner({
    'ins-2026-03': { P: diary },
    'pad-2026-03': { PAD: { loc, sz: 'l', look: 'base/butter', text: '', pr: 100 } },
  })
  await showPage({ slot: 1 }, '[data-paper-pad][data-ink-surface]')
  // Turned after it is shown, so the pad has to map the press through its own rotation to find the
  // place on its paper.
  find('[data-paper-pad]').style.transform = 'rotate(25deg)'
  trace([[500, 750]])
  plannerStore.writeDrafts()
  await drawn()
  const dot = find('[data-paper-pad] [role="img"]').getBoundingClientRect()
  const { clientX, clientY } = onScreen([500, 750])
  // The middle of a box stays the same however it is turned, so it can be compared with the point
  // that was pressed.
  expect(Math.hypot(dot.x + dot.width / 2 - clientX, dot.y + dot.height / 2 - clientY)).toBeLessThan(0.5)
  document.body.dispatchEvent(new PointerEvent('pointerdown', { ...mouse, button: 2 }))
  find('[data-paper-pad]').dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, clientX, clientY }))
  expect([listInkGroups(plannerData(), 'p:PAD').length, strokeCounts()]).toEqual([1, []])
  await choose('필기 지우기')
  expect(listInkGroups(plannerData(), 'p:PAD')).toEqual([])
})

test('who draws where no ink stays is told each time; taps, long presses, painted times and buttons are no strokes', async () => {
  // Bare markup with the listeners alone: nothing here can draw, and the notices come from where a
  // press lands.
  const paper = document.body.appendChild(document.createElement('div'))
  paper.innerHTML = `
    <p data-page-kind="monthly">line<span data-timetable>6</span><button>closer</button><b data-paper-pad>sticker</b></p>
    <div data-insert-page><i data-paper-pad>sticker</i></div>
    <i data-touch-desk-pad></i>
    <section><em data-memo-page style="position: fixed; inset: 0 0 auto; height: 9px; pointer-events: none"></em></section>`
  const stop = installInkListeners()
  // Runs after a failure too; listeners left on the window would answer the strokes of later
  // tests.
  onTestFinished(() => {
    stop()
    paper.remove()
  })
  // Presses at x 0 and moves once to `clientX`. `timeStamp` is read-only on an event, so it is
  // laid over it to make the move come `restMs` after the press.
  const strokeOn = (selector: string, clientX: number, restMs = 0) => {
    const began = performance.now()
    for (const type of ['down', 'move', 'up']) {
      const init = { pointerType: 'pen', bubbles: true, clientX: type === 'down' ? 0 : clientX }
      const event = new PointerEvent(`pointer${type}`, init)
      Object.defineProperty(event, 'timeStamp', { value: began + (type === 'down' ? 0 : restMs) })
      paper.querySelector(selector)!.dispatchEvent(event)
    }
  }
  // Strokes that need no word: on painted times, on a sheet, on a pad upon a sheet, one of 5
  // pixels that is a tap, and one that rested 900 ms and is a long press.
  strokeOn('[data-timetable]', 60)
  strokeOn('[data-insert-page]', 60)
  strokeOn('[data-insert-page] i', 60)
  strokeOn('p', 5)
  strokeOn('p', 60, 900)
  chooseInkTool('pen')
  paper.querySelector('button')!.dispatchEvent(new PointerEvent('pointerdown', { pointerType: 'touch', bubbles: true }))
  // A notice comes after a lazy import and a timer. Without this wait the empty list would prove
  // nothing.
  await new Promise((later) => setTimeout(later, 50))
  expect(notices()).toEqual([])
  // Plain paper comes twice to show that the telling is repeated. `section` stands for the desk
  // under the memo page, which lets presses through and is found by its rectangle.
  for (const place of ['p', 'p', 'b', 'section']) {
    strokeOn(place, 20)
    await expect.poll(notices).toEqual([expect.stringContaining('필기는 속지와 메모지 위에')])
    // Cleared each round, so that the next stroke has to bring a notice of its own.
    for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  }
  strokeOn('[data-touch-desk-pad]', 60)
  await expect.poll(notices).toEqual([expect.stringContaining('옆 종이로 옮기면')])
})
