// The desk that a touch form shows now, for the menus, sheets and panels that act on it, and what is being carried over it.
import { createStore } from 'zustand/vanilla'
import { usePagesJson } from '../../../book/open/book-reports.ts'
import { type Point, type Rect, rectCentre } from '../../../core/base/rect.ts'
import { memoFrame } from '../../../core/pads/desk/memo-page.ts'
import type { PadSize } from '../../../core/pads/geometry.ts'
import type { PageView } from '../../../core/pads/on-page.ts'
import {
  type DeskCarry,
  type DeskDrop,
  deskRefusalText,
  judgeDrop,
  tabletRefusalText,
  type TouchRefusal,
} from '../../../core/touch/pads/drops.ts'
import { deskPadSide, type PadDeskScene, squareAround, type TouchDeskModel } from '../../../core/touch/pads/model.ts'
import { coverPointAt } from '../../../paper/pads/cover/placing.ts'
import { memoViewEvent, memoViewStore } from '../../../paper/pads/desk/memo-view.ts'
import { paperPageAt } from '../../../paper/pads/hit-test.ts'
import { frameOf, type LayerFrame } from '../../../paper/pads/layer/live-layers.ts'
import { pageViewNow } from '../../../paper/pads/page-in-front.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { showToast } from '../../../ui/overlays/toast.ts'
import { formFactor } from '../../../ui/state/device.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'
import { turnToMemoLead } from './memo-lead.ts'

/** What a form tells of its desk and its camera. */
export interface TouchDeskSurface {
  readonly scene: PadDeskScene
  /** From the scene's pixels to the units of the layer that the camera moves: (x − ox) × scale. */
  readonly layer: { readonly ox: number; readonly oy: number; readonly scale: number }
  /** Comes closer to a pad on the screen. Answers the way back, or null when nothing moved. */
  approach(box: Rect): (() => void) | null
  /** Zooms out until these parts of the scene show. */
  reveal(rects: readonly Rect[]): void
  fit(): void
  /** The answer brings back at once what is in view now. */
  keepView(): () => void
}

export interface ShownTouchDesk {
  readonly surface: TouchDeskSurface
  readonly model: TouchDeskModel
  /** Has the scene's pixels for its units, wherever the camera has taken it since. */
  readonly element: HTMLElement
}

export const touchDeskStore = createStore<{ readonly desk: ShownTouchDesk | null }>(() => ({ desk: null }))
export const currentTouchDesk = () => touchDeskStore.getState().desk
export const useTouchDesk = storeHook(touchDeskStore)

export const deskFrame = (): LayerFrame => frameOf(currentTouchDesk()?.element ?? null) ?? { left: 0, top: 0, u: 1 }

/** A point of the screen in the scene's pixels. */
export function onDesk({ x, y }: Point): Point {
  const { left, top, u } = deskFrame()
  return { x: (x - left) / u, y: (y - top) / u }
}

export function onScreen({ x, y }: Point): Point {
  const { left, top, u } = deskFrame()
  return { x: left + x * u, y: top + y * u }
}

export interface CarriedOverDesk {
  readonly carry: DeskCarry
  readonly drop: DeskDrop
}

/** Changes with every move of the finger: only the guides follow it. */
export const deskCarryStore = createStore<{ readonly carried: CarriedOverDesk | null }>(() => ({ carried: null }))

export function showCarried(carried: CarriedOverDesk | null): void {
  if (carried !== deskCarryStore.getState().carried) deskCarryStore.setState({ carried })
}

/** The page itself is asked what it is: only it knows which of a week's or a month's pages it shows. */
export function judgeCarry(model: TouchDeskModel, carry: DeskCarry): CarriedOverDesk {
  const { x, y } = onScreen(rectCentre(carry.rect))
  const over = paperPageAt(x, y)?.page ?? (coverPointAt(x, y, 'deco') && ({ kind: 'cover' } as const))
  return { carry, drop: judgeDrop(model, { ...carry, over, tempMemo: memoViewStore.getState().temp }) }
}

/** For what comes from the paper or a panel, by its middle on the screen. */
export function judgeArrival(
  model: TouchDeskModel,
  centre: Point,
  sz: PadSize,
  from: Omit<DeskCarry, 'rect' | 'travel'>,
) {
  return judgeCarry(model, { ...from, rect: squareAround(onDesk(centre), deskPadSide(model, sz)), travel: Infinity })
}

export function refusalText(why: TouchRefusal): string {
  return formFactor() === 'tablet' ? tabletRefusalText(why) : deskRefusalText(why)
}

export const tellRefusal = (why: TouchRefusal): void => showToast(refusalText(why), { glyph: 'infoCircle' })

/** For the drag of a pad alone. In an open book the memo page would take the place of a page that the pad is meant for. */
export function openMemoForCarry(): void {
  const { model } = currentTouchDesk() ?? {}
  if (model?.device === 'tablet' && model.layout === 'single') memoViewEvent('dragPadStart')
}

/**
 * A memo page that opens beside a single page lies out of sight, as one in a book that was brought closer may do, and from a day's further pages
 * one has to turn to it.
 */
export function revealMemoPage(): void {
  const { model, surface } = currentTouchDesk() ?? {}
  if (model?.device !== 'tablet') return
  turnToMemoLead()
  if (model.layout === 'book') return surface?.fit()
  const { M } = memoFrame({ ...model, memo: true })
  if (M) surface?.reveal([M])
}

/** The page in front, for as long as it is the same one. */
export function usePageInFront(): PageView {
  useNav((nav) => nav)
  useShared(({ kind }) => kind)
  useWeekStart()
  return usePagesJson(() => pageViewNow())
}
