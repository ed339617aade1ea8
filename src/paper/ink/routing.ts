// Decides what a press on a page or pad is to the ink: a stroke, erasing, picking a group, or nothing.
import { isSingleWindow } from '../../bridge/single-window.ts'
import { inkGroupAt } from '../../core/ink/hits.ts'
import type { StoredGroup } from '../../core/ink/groups.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { isWritten } from '../../ui/input/press.ts'
import { paperInk, penOnlyInEffect, penPalmWindow } from '../../ui/state/paper-tools.ts'
import { drawGesture } from './drawing.ts'
import { eraseGesture } from './erasing.ts'
import { type InkGesture, runningInkDrag, startInkDrag, stopInkDrag } from './gesture.ts'
import { INK_PLACES } from './listeners.ts'
import { letGoOfOthers, moveGesture, pickedGroupOf, pickGroupAt, scaleGesture } from './picking.ts'
import { clearInkPick } from './session-store.ts'
import { inkCornerMap, type InkSurface, storedGroupsOf } from './surfaces.ts'

/** The button on a stylus's barrel, and its other end. */
const ERASING_BUTTONS = 2 | 32

export function inkPointerAction(
  { pointerType, buttons }: Pick<PointerEvent, 'pointerType' | 'buttons'>,
  singleWindow: boolean,
): 'draw' | 'erase' | null {
  const { on, tool } = paperInk.getState()
  const erasing = on && tool === 'eraser'
  if (pointerType === 'pen') return erasing || buttons & ERASING_BUTTONS ? 'erase' : 'draw'
  if (!on || (pointerType === 'touch' && singleWindow && penOnlyInEffect())) return null
  return erasing ? 'erase' : 'draw'
}

/** What keeps its presses whatever tool is in hand. */
const OWN_PRESSES = '[data-text-box-handle], [data-diary-ask], [role="menu"]'

/** The page or pad that an element lies on; a pad on a page is a place of its own. */
export const inkPlaceAround = (element: Element): HTMLElement | null => element.closest<HTMLElement>(INK_PLACES)

/** For the capture phase of the place's element: a press that the ink takes reaches nothing on it. */
export function inkPointerGuard(surface: InkSurface): (event: PointerEvent) => void {
  return (event) => {
    const { target, currentTarget } = event
    if (!(target instanceof Element) || inkPlaceAround(target) !== currentTarget || target.closest(OWN_PRESSES)) return
    if (!routeInkPointer(surface, event, target)) return
    event.preventDefault()
    event.stopPropagation()
  }
}

function routeInkPointer(surface: InkSurface, event: PointerEvent, target: Element): boolean {
  const { pointerType, pointerId, button } = event
  if (pointerType === 'touch' && penPalmWindow()) return true
  if (pointerType === 'mouse' && button !== 0) return false
  const earlier = runningInkDrag()?.press
  // The same pointer again: its end was lost. A stylus after a finger: that was the hand coming down first.
  if (earlier?.pointerId === pointerId) stopInkDrag(true)
  else if (earlier?.pointerType === 'touch' && pointerType === 'pen') stopInkDrag(false)
  else if (earlier) return true
  const gesture = gestureOf(surface, event, target)
  if (gesture) startInkDrag(surface, event, gesture)
  return gesture !== null
}

function gestureOf(surface: InkSurface, event: PointerEvent, target: Element): InkGesture | null {
  const map = inkCornerMap(surface)
  const point = map?.toUnits(event)
  if (!map || !point) return null
  const picked = pickedGroupOf(surface)
  const corner = target.closest<HTMLElement>('[data-ink-handle]')?.dataset.inkHandle
  if (picked && corner) return scaleGesture(surface, picked, point, corner)

  const holdsEraser = !isSingleWindow() && sharedStore.getState().tool === 'eraser'
  const onStroke = () => inkGroupAt(storedGroupsOf(surface.home), point, 1 / map.k) !== undefined
  const action = inkPointerAction(event, isSingleWindow()) ?? (holdsEraser && onStroke() ? 'erase' : null)
  if (action) {
    letGoOfOthers()
    clearInkPick()
    if (action === 'erase') return eraseGesture(surface, point, map)
    return { ...drawGesture(surface, event, map), onButton: target.closest('button') !== null }
  }
  const write = () => event.pointerType === 'mouse' && writeBeneath(surface, event)
  if (picked && target.closest('[data-ink-picked]')) return moveGesture(surface, picked, point, write)
  if (event.pointerType === 'touch' || isEditableTarget(target) || target.closest('[data-being-written]')) return null
  if (target.closest('[data-paper-photo]')) {
    clearInkPick()
    return null
  }
  const group = pickGroupAt(surface, point, InkLimits.hitSlop / map.k)
  return group ? moveGesture(surface, group, point, isDot(group) ? write : undefined) : null
}

/** It marks no words. Who pressed to write with a pen still in hand has left one, and presses there again. */
const isDot = ({ strokes: [stroke, ...others] }: StoredGroup): boolean =>
  others.length === 0 && stroke !== undefined && new Set(stroke.points.map(([x, y]) => `${x} ${y}`)).size === 1

/** Words that are marked or crossed out are reached by one press more. */
function writeBeneath({ element }: InkSurface, { clientX, clientY }: MouseEvent): void {
  const place = inkPlaceAround(element)
  const line = document
    .elementsFromPoint(clientX, clientY)
    .find((each) => isWritten(each) && inkPlaceAround(each) === place)
  line?.dispatchEvent(new MouseEvent('mousedown', { clientX, clientY, bubbles: true, cancelable: true, view: window }))
}
