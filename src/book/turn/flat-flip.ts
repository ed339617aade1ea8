// The flat turn: a sheet that swings about the bound edge of its page.

import { bindingEdgeOf } from '../../core/page/sizes.ts'
import type { Rect, Size } from '../../core/base/rect.ts'
import type { PageKind } from '../../core/records/types.ts'
import { clamp01 } from '../../core/base/numbers.ts'

/** 1 turns to the next page, -1 back. */
export type TurnStep = 1 | -1

const FLIP_MS = 400
const EASING = 'cubic-bezier(0.42, 0.06, 0.3, 1)'
/** Where the sheet stands after most of the time; it fades out over the rest. */
const [LATE, LATE_ANGLE, LAST_ANGLE] = [0.7, 62, 92]
const [LATE_SHADE, LAST_SHADE] = [0.07, 0.14]

/** A sheet on a touch form has one shade all the way. */
export const TOUCH_SHADE = 0.06

/** How dark the turning sheet is at a time from 0 to 1. */
export function flipShade(step: TurnStep, time: number): number {
  const lifted = clamp01(step > 0 ? time : 1 - time)
  if (lifted <= LATE) return (lifted / LATE) * LATE_SHADE
  return LATE_SHADE + ((LAST_SHADE - LATE_SHADE) * (lifted - LATE)) / (1 - LATE)
}

/** How a page is held while it turns, in pixels of the window. */
export interface SheetHold {
  readonly kind: PageKind
  readonly page: Rect
  readonly window: Size
  readonly phone: boolean
  readonly touch: boolean
}

/** The middle of the bound edge, about which the sheet turns. */
export function turnOrigin({ kind, page }: SheetHold): string {
  return bindingEdgeOf(kind) === 'leading'
    ? `${page.x}px ${page.y + page.height / 2}px`
    : `${page.x + page.width / 2}px ${page.y}px`
}

export function turnTransform({ kind, page, window, phone }: SheetHold, angle: number): string {
  const leading = bindingEdgeOf(kind) === 'leading'
  const distance = phone ? 5 * (leading ? page.width : page.height) : 2.4 * Math.max(window.width, window.height)
  return `perspective(${distance}px) ${leading ? `rotateY(${-angle}deg)` : `rotateX(${angle}deg)`}`
}

export interface FlipParts {
  readonly sheet: HTMLElement
  /** Darkens the sheet. */
  readonly veil: HTMLElement | null
  /** The shadow on the page below. */
  readonly shade: HTMLElement | null
}

/** Plays the turn once. The first of the animations is that of the sheet. */
export function playFlip({ sheet, veil, shade }: FlipParts, hold: SheetHold, step: TurnStep): Animation[] {
  const timing: KeyframeAnimationOptions = { duration: FLIP_MS, easing: EASING, fill: 'both' }
  const frames: Keyframe[] = [
    { offset: 0, transform: turnTransform(hold, 0), opacity: 1 },
    { offset: LATE, transform: turnTransform(hold, LATE_ANGLE), opacity: 1 },
    { offset: 1, transform: turnTransform(hold, LAST_ANGLE), opacity: 0 },
  ]
  const backward = frames.map((frame) => ({ ...frame, offset: 1 - Number(frame.offset) })).toReversed()
  const shades = [0, step > 0 ? LATE : 1 - LATE, 1].map((offset) => ({
    offset,
    opacity: hold.touch ? TOUCH_SHADE : flipShade(step, offset),
  }))
  return [
    sheet.animate(step > 0 ? frames : backward, timing),
    ...(veil ? [veil.animate(shades, timing)] : []),
    ...(shade ? [shade.animate({ opacity: step > 0 ? [1, 0] : [0, 1] }, timing)] : []),
  ]
}
