// Turning pages and changing the view by key and by wheel.
import { effectivePens } from '../../core/pens/pens.ts'
import type { PageKind } from '../../core/records/types.ts'
import { flip } from '../../store/nav/flip.ts'
import { goToday, switchKind } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { combinationOf, isModalOpen, isPaperTarget, keyCodeOf, pageStepOfKey, penOfKey } from './key-rules.ts'
import type { KeyRoute } from './shortcuts.ts'

const combinations: Readonly<Record<string, () => void>> = {
  'Ctrl+BracketLeft': () => flip(-1),
  'Ctrl+BracketRight': () => flip(1),
  'Ctrl+KeyT': goToday,
  'Ctrl+Digit0': () => switchKind('monthly'),
  'Ctrl+Digit1': () => switchKind('weekly'),
  'Ctrl+Digit2': () => switchKind('daily'),
}

/** Without Ctrl only on the desktop: the touch forms leave letters to the fields of the page. */
const letters: Readonly<Record<string, () => void>> = {
  KeyT: goToday,
  KeyM: () => switchKind('monthly'),
  KeyH: () => switchKind('monthly'),
  KeyW: () => switchKind('weekly'),
  KeyD: () => switchKind('daily'),
  KeyE: () => setSharedStore({ tool: 'eraser' }),
}

function pickPen(index: number): boolean {
  const pen = effectivePens(plannerStore.getState().data)[index]
  if (pen) setSharedStore({ tool: 'highlighter', category: pen.id })
  return pen !== undefined
}

export const navigationKeys: KeyRoute = (event) => {
  if (isModalOpen()) return false
  const combination = combinations[combinationOf(event)]
  if (combination) {
    if (!event.repeat) combination()
    return true
  }
  const writing = isEditableTarget(event.target)
  const code = keyCodeOf(event)
  if (event.ctrlKey || event.metaKey || event.altKey || event.shiftKey) return false
  const step = !writing || isPaperTarget(event.target) ? pageStepOfKey(sharedStore.getState().kind, code) : 0
  if (step) {
    flip(step)
    return true
  }
  if (writing || event.repeat) return false
  const letter = isTouchForm() ? undefined : letters[code]
  letter?.()
  return letter !== undefined || pickPen(penOfKey(code))
}

/** The way in which a wheel or two fingers turn the pages of a kind; null when they don't. */
export function wheelAxis(kind: PageKind, fx: number, fy: number): 'x' | 'y' | null {
  if (fx !== 0 && Math.abs(fx) > 1.2 * Math.abs(fy)) return 'x'
  return kind !== 'daily' && fy !== 0 && Math.abs(fy) > 1.2 * Math.abs(fx) ? 'y' : null
}

/** Whether the element scrolls that way itself. */
export function canScrollAlong(element: Element, axis: 'x' | 'y'): boolean {
  const style = getComputedStyle(element)
  const [overflow, more] =
    axis === 'x'
      ? [style.overflowX, element.scrollWidth - element.clientWidth]
      : [style.overflowY, element.scrollHeight - element.clientHeight]
  return /auto|scroll/.test(overflow) && more > 1
}

const TURN_AT = 40
const PAUSE_MS = 160

/** One turn for each swipe or notch, however long it coasts. Returns a function that stops it. */
export function installWheelTurns(): () => void {
  let pushed = 0
  let last = 0
  let turned = false
  const onWheel = (event: WheelEvent) => {
    if (event.ctrlKey || isModalOpen()) return
    const axis = wheelAxis(sharedStore.getState().kind, event.deltaX, event.deltaY)
    if (!axis) return
    for (let at = event.target as Element | null; at; at = at.parentElement) if (canScrollAlong(at, axis)) return
    const now = nowMs()
    if (now - last > PAUSE_MS) [pushed, turned] = [0, false]
    last = now
    pushed += axis === 'x' ? event.deltaX : event.deltaY
    if (turned || Math.abs(pushed) < TURN_AT) return
    turned = true
    flip(pushed > 0 ? 1 : -1)
  }
  addEventListener('wheel', onWheel, { passive: true })
  return () => removeEventListener('wheel', onWheel)
}
