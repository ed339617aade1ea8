// A press on a pad or sticker of the panel or the menu: a tap sticks it on, a hold or a pull peels it off to be carried.
import { createStore } from 'zustand/vanilla'
import type { Point } from '../../../core/base/rect.ts'
import { padSideFor, type PadSize } from '../../../core/pads/geometry.ts'
import { PAPER_PERCENT } from '../../../core/pads/placing.ts'
import { MEMO_TIMING, PAD_PRESS } from '../../../core/pads/spacing.ts'
import { squareAround } from '../../../core/touch/pads/model.ts'
import { swallowNextClick } from '../../../paper/gestures/held-drag.ts'
import type { StickerFinish } from '../../../paper/pads/carry/carry-ghost.tsx'
import { coverFrontShown } from '../../../paper/pads/cover/placing.ts'
import {
  carriedStickerSide,
  createPadFromDrawer,
  PAD_GRIP,
  padSideOnCover,
  stickerPlacement,
} from '../../../paper/pads/drawer/item-specs.ts'
import { paperScale } from '../../../paper/pads/hit-test.ts'
import type { FxAsk } from '../../../paper/pads/motion/queue.ts'
import { padPaperNow } from '../../../paper/pads/page-in-front.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { showCarried } from '../pads/desk.ts'
import { followPress, leanMeter } from '../pads/follow-press.ts'

export type DecoThing =
  | { readonly kind: 'pad'; readonly look: string; readonly sz: PadSize }
  | {
      readonly kind: 'deco'
      readonly k: string
      readonly accent: string
      readonly s: number
      readonly finish: StickerFinish
    }

export interface CarriedThing {
  readonly thing: DecoThing
  /** Its middle on the screen. */
  readonly centre: Point
  readonly side: number
  readonly lean: number
}

/** Where a carried thing would go, if it were let go now. */
export type Verdict = 'paper' | 'desk' | 'refused' | 'nowhere'

/** What differs between the phone's panel and the tablet's menu. */
export interface PeelRules {
  tap(thing: DecoThing): void
  begin?(thing: DecoThing): void
  follow(carried: CarriedThing): Verdict
  /** Answers whether it was stuck on. */
  drop(carried: CarriedThing): boolean
  /** After every drag that has begun, however it ended. */
  end?(thing: DecoThing, placed: boolean): void
}

export interface Ghost extends CarriedThing {
  readonly verdict: Verdict
  readonly leaving: boolean
}

export const ghostStore = createStore<{ readonly ghost: Ghost | null }>(() => ({ ghost: null }))

export function showGhost(ghost: Ghost | null): void {
  // The panel steps aside by a class alone: the pressed cell has to stay.
  document.documentElement.classList.toggle('tp-dec-away', ghost !== null && !ghost.leaving)
  ghostStore.setState({ ghost })
}

/** A pad hangs from the finger by its top edge, so that it can be seen. */
export const PAD_BELOW_FINGER = 0.5 - PAD_GRIP.fy

function decoSizeOnPage(thing: DecoThing): number {
  if (thing.kind === 'deco') return carriedStickerSide(thing.s)
  if (coverFrontShown()) return padSideOnCover(thing.sz)
  return padSideFor(thing.sz, padPaperNow()?.kind ?? 'daily', PAPER_PERCENT) * (paperScale() ?? 0.35)
}

/** On the paper or the cover under it. A refusal there is told by them. */
export function stickCarried({ thing, centre, lean }: CarriedThing): boolean {
  const spec =
    thing.kind === 'pad'
      ? createPadFromDrawer(thing.look, thing.sz)
      : stickerPlacement(thing.k, thing.accent, thing.s, thing.finish)
  return spec.drop(centre, null, lean)
}

export const landingFx = ({ centre, side, lean }: CarriedThing): FxAsk => ({
  move: 'stick',
  from: squareAround(centre, side),
  lean,
})

let callOff: (() => void) | null = null

/** Leaves nothing of a press behind. */
export function stopPeeling(): void {
  callOff?.()
  showGhost(null)
}

export const isPeeling = (): boolean => callOff !== null

/** A press that lifts before it has peeled is left to the cell's own click. */
export function pressAndPeel(down: PointerEvent, thing: DecoThing, rules: PeelRules): void {
  if (callOff || !down.isPrimary || down.button !== 0) return
  const leanAt = leanMeter(down)
  let ghost: Ghost | null = null
  let dragged = false

  function follow(event: PointerEvent): Ghost {
    if (!ghost) {
      clearTimeout(timer)
      hapticFeedback.tap()
      rules.begin?.(thing)
    }
    const side = decoSizeOnPage(thing)
    const centre = { x: event.clientX, y: event.clientY + (thing.kind === 'pad' ? PAD_BELOW_FINGER * side : 0) }
    const carried = { thing, centre, side, lean: leanAt(event) }
    ghost = { ...carried, verdict: rules.follow(carried), leaving: false }
    showGhost(ghost)
    return ghost
  }
  function end(lifted: PointerEvent | null): void {
    callOff = null
    clearTimeout(timer)
    stop()
    if (!ghost) return
    // Whether the browser makes a click of a long press depends on how long it was.
    swallowNextClick()
    const placed = lifted !== null && dragged && rules.drop(follow(lifted))
    const tapped = lifted !== null && !dragged
    showCarried(null)
    showGhost(placed || tapped ? null : { ...ghost, leaving: true })
    rules.end?.(thing, placed)
    if (tapped) rules.tap(thing)
  }
  const timer = setTimeout(() => follow(down), MEMO_TIMING.holdPeel)
  const stop = followPress(down, {
    move(event) {
      dragged ||= Math.hypot(event.clientX - down.clientX, event.clientY - down.clientY) > PAD_PRESS.android.slop
      if (dragged) follow(event)
    },
    up: end,
    cancel: () => end(null),
  })
  callOff = () => end(null)
}
