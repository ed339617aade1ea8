// A carry begins in one window and ends wherever the pointer is, so the host holds what is carried and decides where it lands.
import { insetRect, type Point, rectCentre, rectContains } from '../../core/base/rect.ts'
import {
  type CarryWatch,
  carryWatchStep,
  centreOfSquare,
  drawnCarry,
  type Held,
  heldAt,
  heldFromPlanner,
  isForBoard,
  isOverPaper,
  paperSheet,
  previewLanding,
  rectOfHeld,
  refusalText,
  stuckToast,
} from '../../core/pads/desk/carry.ts'
import type { CarryAnswer, CarryRequest, PaperCarry } from '../../core/pads/desk/records.ts'
import type { DeskLayout } from '../../core/pads/desk/screen-layout.ts'
import { drawnPad } from '../../core/pads/desk/side-model.ts'
import { spotOf } from '../../core/pads/desk/squares.ts'
import { normalizePad } from '../../core/pads/records.ts'
import type { Host } from '../services/host.ts'
import type { Column } from './column.ts'
import type { Requests } from './requests.ts'

/**
 * Milliseconds between two looks at the mouse button while something is carried, about 25 a
 * second.
 */
const WATCH_MS = 40
/** Held over the tab for so long, a pad unfolds the column. */
const SPRING_MS = 500

/** For pads that are taken up in the column. */
export interface Carrying {
  /**
   * Does nothing when the column has no such pad or does not draw it at the moment. A `move` or
   * `end` for a pad that is not the one being held is ignored too.
   */
  start(id: string, grab: Point): void
  move(id: string): void
  end(id: string, cancel: boolean): void
  running(): boolean
  callOff(): void
}

/**
 * Carries from both windows share one `held`. Pads of the column come in through the returned
 * methods and have the source 'side'; the planner's come in through 'deskpads.carry'. Both pass
 * through `begin`, `follow` and `letGo`, and differ in who is told and who makes the edit.
 */
export function serveCarrying(host: Host, column: Column, requests: Requests): Carrying {
  const { bridge, clock, desktop, windows } = host
  let held: Held | null = null
  /** A pad that was let go on the paper: it does not show in the column again while the planner window takes it. */
  let leaving: string | null = null
  // Whether the planner was last given a picture to draw. It lets `showOnPaper` clear that picture
  // once instead of pushing null at every step.
  let overPaper = false
  let stopWatching = () => {}
  let stopSpring: (() => void) | null = null

  // From the screen to the planner window: with its corner at 100, 50, the pointer at 130, 90
  // becomes 30, 40.
  const inPlanner = ({ x, y }: Point): Point => {
    const corner = windows.of('main')?.bounds() ?? { x: 0, y: 0 }
    return { x: x - corner.x, y: y - corner.y }
  }
  // The right and bottom edges are already outside: in a window 800 wide, x = 799 is inside and x
  // = 800 is not. Without a planner window everything is outside.
  function isOutside(): boolean {
    const size = windows.of('main')?.bounds()
    const { x, y } = inPlanner(desktop.pointer())
    return !size || x < 0 || y < 0 || x >= size.width || y >= size.height
  }

  function showOnPaper(carry: PaperCarry | null): void {
    const planner = windows.of('main')
    if (planner && (carry || overPaper)) bridge.push(planner, 'deskpads.onPaperCarry', carry)
    overPaper = carry !== null
  }

  // The former carry is called off first, so that its clock stops and its window hears of the end
  // before `held` is replaced.
  function begin(next: Held): void {
    callOff()
    held = next
    let state: CarryWatch = {}
    // The button is watched here as well, so a carry can end although no window reports the
    // release. 'ask' starts an ordinary letting go, 'force' ends the carry without a landing.
    stopWatching = clock.every(WATCH_MS, () => {
      const step = carryWatchStep(state, desktop.mouseButtonDown(), clock.now().getTime())
      state = step.state
      if (step.act === 'ask') askToLetGo()
      if (step.act !== 'force') return
      callOff()
      column.refresh()
    })
    follow()
  }

  // The pointer is read before the refresh, because the refresh draws from `held` through
  // `withCarry`.
  function follow(): void {
    held &&= heldAt(held, desktop.pointer())
    column.refresh()
    const layout = column.layout()
    // `held` is tested after the refresh, since `withCarry` may have called the carry off in the
    // meantime.
    if (!held || !layout) return
    springTab(held, layout)
    if (held.source !== 'side' || !isOverPaper(held, layout)) return showOnPaper(null)
    const { id, look, sz, text, fold } = held.pad
    const sheet = paperSheet(held, layout)
    showOnPaper({ id, ...inPlanner(sheet), s: sheet.s, look, sz, text, fold, pr: normalizePad(held.old ?? {}).pr })
  }

  function springTab(carried: Held, { tab }: DeskLayout): void {
    // Negative, so the inset enlarges the tab: a pad of side 100 gives -50, and its centre counts
    // from 50 outside the tab's edge.
    const near = -carried.pad.s / 2
    const area = tab?.why === 'collapsed' && !carried.deco && insetRect(tab, near, near, near, near)
    // `??=` keeps the clock that already runs, so moves within the area do not start the wait
    // anew. Leaving the area stops it, and the next visit waits the full time again.
    if (area && rectContains(area, rectCentre(rectOfHeld(carried))))
      return void (stopSpring ??= clock.after(SPRING_MS, () => column.setCollapsed(false)))
    stopSpring?.()
    stopSpring = null
  }

  // Only empties the state and stops both clocks; telling the windows is left to the caller, who
  // gets what was held.
  function drop(): Held | null {
    const was = held
    held = null
    stopWatching()
    stopSpring?.()
    stopSpring = null
    return was
  }

  // May be called with nothing held. It does not refresh the column: `withCarry` calls it in the
  // middle of a draw, so callers outside a draw refresh afterwards.
  function callOff(): void {
    const was = drop()
    const planner = windows.of('main')
    showOnPaper(null)
    if (was?.source === 'side') column.window.push('deskpads.onCarryOff')
    else if (was && planner) bridge.push(planner, 'deskpads.onCarryEnded', null)
  }

  // A pad from the column lands right here. For one from the planner only the pointer's place is
  // sent, and `held` stays until the planner's 'end' request arrives or the watch forces the end.
  function askToLetGo(): void {
    const planner = windows.of('main')
    if (held?.source === 'side') {
      column.window.push('deskpads.onCarryOff')
      letGoInColumn(false)
    } else if (planner) bridge.push(planner, 'deskpads.onCarryEnded', inPlanner(desktop.pointer()))
  }

  /** No landing when it was called off. */
  function letGo(cancel: boolean) {
    // Something must be held, which every caller has checked. The pointer is read once more, as it
    // may have moved since the last `follow`.
    const was = heldAt(drop()!, desktop.pointer())
    const layout = column.layoutAnyway()
    const landing = cancel || !layout ? null : previewLanding(was, layout)
    if (landing?.act === 'stick') {
      const { id } = was.pad
      // Noted before the callers refresh, so that the pad is drawn at its new place without
      // waiting for the next snapshot.
      if (landing.loc) column.expect(id, landing.loc)
      column.cue({ settle: { id, how: 'stick' } })
      if (landing.kindChanged) column.cue({ toast: { id, text: stuckToast(landing.at) } })
    }
    return { was, layout, landing }
  }

  function letGoInColumn(cancel: boolean): void {
    const { was, layout, landing } = letGo(cancel)
    const { id } = was.pad
    const bookId = column.snapshot()?.bookId ?? ''
    if (landing?.act === 'paper') {
      leaving = id
      const show = () => {
        // Another pad may have been let go on the paper since, and that one must stay marked.
        if (leaving === id) leaving = null
        column.refresh()
      }
      // `show` is given to the clock and to the request, so the pad comes back into view after two
      // seconds at the latest, even without an answer.
      clock.after(2000, show)
      requests.ask('toPaper', { bookId, id, ...inPlanner(centreOfSquare(paperSheet(was, layout!))) }, show)
    } else if (landing?.act === 'stick') {
      const { loc } = landing
      if (loc) requests.post('move', { bookId, id, ...spotOf(loc) })
    } else {
      // Far from the column the pad was out of its window, and the reason with it.
      column.cue({
        settle: { id, how: 'back' },
        ...(landing && { toast: { id, text: refusalText(was, landing.why) } }),
      })
    }
    showOnPaper(null)
    column.refresh()
  }

  /** The planner window makes the edit itself, from the answer. */
  function letGoForPlanner(cancel: boolean): CarryAnswer {
    const { was, landing } = letGo(cancel)
    const outside = isOutside()
    // It is written at once, and must be seen.
    if (landing?.act === 'stick' && was.source === 'drawer' && column.collapsed()) column.setCollapsed(false)
    column.refresh()
    // The column refuses, but the refusal is one that the board deals with: the answer is 'stick'
    // without a `loc`.
    if (landing?.act === 'back' && isForBoard(was, landing.why)) return { outside, end: 'stick' }
    if (landing?.act === 'back') return { outside, end: 'back', refusal: refusalText(was, landing.why) }
    if (landing?.act === 'stick' && landing.loc) return { outside, end: 'stick', loc: landing.loc }
    // A cancelled carry ends here as 'back' without a refusal text, and so does a 'stick' that has
    // no `loc`.
    return { outside, end: landing?.act === 'paper' ? 'paper' : 'back' }
  }

  column.withCarry = (layout, content) => {
    // A new pad brings back those that are out of sight.
    const canLand = layout ?? (held?.source === 'side' ? null : column.layoutAnyway())
    // A pad from the column also loses its carry when it is no longer in the snapshot. With
    // nothing held, this call changes little: there is no window to tell.
    if (!canLand || (held?.source === 'side' && !column.pad(held.pad.id))) callOff()
    const away = held?.pad.id ?? leaving
    const pads = content.pads.map((pad) => (pad.id === away ? { ...pad, held: true as const } : pad))
    if (!held || !layout) return { ...content, pads }
    // A pad from the column is measured against the paper, one from the planner by whether the
    // pointer is within the planner window.
    const onPaper = held.source === 'side' ? isOverPaper(held, layout) : !isOutside()
    return { ...content, pads, ...(!(held.deco && onPaper) && drawnCarry(held, layout, onPaper)) }
  }

  bridge.serve({
    'deskpads.carry'(_, request: CarryRequest) {
      if (request.t === 'start') begin(heldFromPlanner(request))
      // Tested after `begin`, whose first refresh can already have called the carry off. The
      // planner's requests do not touch a carry that belongs to the column.
      if (!held || held.source === 'side') return { outside: false }
      if (request.t === 'end') return letGoForPlanner(request.cancel === true)
      if (request.t === 'move') follow()
      return { outside: isOutside() }
    },
  })

  const holds = (id: string) => held?.source === 'side' && held.pad.id === id
  return {
    start(id, grab) {
      const [pad, spot] = [column.pad(id), column.layout()?.pads.find((drawn) => drawn.id === id)]
      if (pad && spot) begin({ source: 'side', pad: drawnPad(pad, spot), grab, old: pad.item, paperItem: false })
    },
    move: (id) => void (holds(id) && follow()),
    end: (id, cancel) => void (holds(id) && letGoInColumn(cancel)),
    running: () => held !== null,
    callOff,
  }
}
