// Turning pages and changing the view by key and by wheel.
import { pageStepOfKey, wheelAxis } from '../../core/page/steps.ts'
import type { PageKind } from '../../core/records/types.ts'
import { usageFromUse } from '../../core/usage/usage.ts'
import { attachedCurl } from '../../book/turn/attached-curl.ts'
import { wheelTargetsScroller } from '../../book/turn/wheel-swipe.ts'
import { isInking } from '../../paper/ink/session-store.ts'
import { flip } from '../../store/nav/flip.ts'
import { dropWaitingTurn, isMorphing, isTurnWaiting } from '../../store/nav/nav-store.ts'
import { goToday, switchKind } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { openGalleryList } from '../../ui/state/gallery.ts'
import { ledgerToolsShow } from '../../ui/state/ledger-tools.ts'
import { chooseInkTool, paperInk, toggleInk } from '../../ui/state/paper-tools.ts'
import { chooseTool, takePen } from '../../ui/state/tool.ts'
import { onceShaped, onceThere } from './asked-pages.ts'
import { combinationOf, isModalOpen, isPageHeld, isPaperTarget, keyCodeOf, penOfKey } from './key-rules.ts'
import type { KeyRoute } from './shortcuts.ts'

const show = (kind: PageKind) => onceThere(() => switchKind(kind))

function openGallery(toSearch: boolean): void {
  usageFromUse('gallery', 'shortcut')
  openGalleryList({ toSearch })
}

const combinations: Readonly<Record<string, () => void>> = {
  'Ctrl+BracketLeft': () => onceShaped(() => flip(-1)),
  'Ctrl+BracketRight': () => onceShaped(() => flip(1)),
  'Ctrl+KeyT': () => onceThere(goToday),
  'Ctrl+KeyF': () => openGallery(true),
  'Ctrl+Digit0': () => show('monthly'),
  'Ctrl+Digit1': () => show('weekly'),
  'Ctrl+Digit2': () => show('daily'),
}

/** Without Ctrl only on the desktop: the touch forms leave letters to the fields of the page. */
const letters: Readonly<Record<string, () => void>> = {
  KeyT: () => onceThere(goToday),
  KeyM: () => show('monthly'),
  KeyH: () => show('monthly'),
  KeyW: () => show('weekly'),
  KeyD: () => show('daily'),
  KeyG: () => openGallery(false),
  // The eraser has a key of its own: after it, P must not go on erasing.
  KeyP: () => (paperInk.getState().tool === 'eraser' ? chooseInkTool('pen') : toggleInk()),
  KeyE() {
    if (paperInk.getState().on) chooseInkTool('eraser')
    else if (showsPens()) chooseTool('eraser')
  },
}

/** Nobody holds a tool that the palette does not offer here. */
const showsPens = () => !ledgerToolsShow(sharedStore.getState())

function pickPen(index: number): boolean {
  const pen = plannerStore.getState().data.prefs.categories[index]
  if (!pen || !showsPens()) return false
  takePen(pen.id)
  return true
}

/** A key that is held turns on at the pace of the pages. Whoever lets go of it is there: what it has asked for ahead does not come. */
function turnHeld(step: number): void {
  if (isMorphing() || isTurnWaiting()) return
  flip(step)
  if (isTurnWaiting()) addEventListener('keyup', dropWaitingTurn, { capture: true, once: true })
}

export const navigationKeys: KeyRoute = (event) => {
  const combination = combinations[combinationOf(event)]
  if (combination && !isPageHeld()) {
    if (!event.repeat) combination()
    return true
  }
  if (isModalOpen()) return false
  const writing = isEditableTarget(event.target)
  const code = keyCodeOf(event)
  if (event.ctrlKey || event.metaKey || event.altKey || event.shiftKey) return false
  const step = !writing || isPaperTarget(event.target) ? pageStepOfKey(sharedStore.getState().kind, code) : 0
  if (step) {
    if (event.repeat) turnHeld(step)
    else if (isMorphing()) onceShaped(() => flip(step))
    else flip(step)
    return true
  }
  if (writing || event.repeat) return false
  const letter = isTouchForm() ? undefined : letters[code]
  letter?.()
  return letter !== undefined || pickPen(penOfKey(code))
}

/** One event of at least this many pixels is a notch of a mouse wheel; smaller ones come from a trackpad. */
const NOTCH_PX = 40
const PAUSE_MS = 140

/**
 * Turns a page for each notch of a wheel, and one for each swipe on a trackpad however long it coasts. Swipes that pages
 * can follow are theirs. Returns a function that stops it.
 */
export function installWheelTurns(): () => void {
  let pushed = 0
  let last = -Infinity
  let used: 'notch' | 'swipe' | null = null
  const onWheel = (event: WheelEvent) => {
    // A camera that took the wheel has said so.
    if (isTouchForm() && event.defaultPrevented) return
    if (isInking() || attachedCurl()?.wheel(event) || event.ctrlKey || isModalOpen()) return
    const axis = wheelAxis(sharedStore.getState().kind, event.deltaX, event.deltaY)
    if (!axis || wheelTargetsScroller(event)) return
    const now = nowMs()
    if (now - last > PAUSE_MS) [pushed, used] = [0, null]
    last = now
    const delta = axis === 'x' ? event.deltaX : event.deltaY
    const notch = event.deltaMode !== 0 || Math.abs(delta) >= NOTCH_PX
    pushed += delta
    if (used === 'swipe' || (!notch && Math.abs(pushed) < NOTCH_PX)) return
    used = notch && (used === 'notch' || pushed === delta) ? 'notch' : 'swipe'
    flip(delta > 0 ? 1 : -1)
  }
  addEventListener('wheel', onWheel, { passive: true })
  return () => removeEventListener('wheel', onWheel)
}
