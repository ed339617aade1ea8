// What the planner window does for handwriting wherever a press lands. It runs from the start, and so loads nothing of the ink itself.
import { movedBeyond } from '../../core/timetable/strokes.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { chooseInkTool, onPaperToolsClose, paperInk, penPalmWindow, toggleInk } from '../../ui/state/paper-tools.ts'
import { clearInkPick, inkSessionStore } from './session-store.ts'

export const INK_PLACES = '[data-insert-page], [data-paper-pad], [data-cover-pad]'

/** Returns a function that removes them. */
export function installInkListeners(): () => void {
  let toldWhere = false
  const tellWhere = () => {
    toldWhere = true
    void import('../../core/ink/texts.ts').then(({ inkText }) => setTimeout(showInfo, 0, inkText('inkOnlyHere')))
  }
  const onPress = (event: PointerEvent) => {
    const { target, pointerType } = event
    if (!(target instanceof Element)) return
    if (pointerType === 'pen' && !toldWhere && leavesNoInk(target)) whenStroked(event, tellWhere)
    if (!target.closest('[data-page-kind]')) return
    const onPlace = target.closest(INK_PLACES) !== null
    if (pointerType === 'pen' && onPlace && !inkSessionStore.getState().stylusUsed)
      inkSessionStore.setState({ stylusUsed: true })
    if (pointerType === 'touch' && penPalmWindow()) {
      event.preventDefault()
      return event.stopImmediatePropagation()
    }
    // A button writes nothing: the one over a phone's whole page brings that closer, which may well be a place for ink.
    const writes = !onPlace && !target.closest('button')
    if (!toldWhere && writes && pointerType !== 'pen' && paperInk.getState().on) tellWhere()
  }
  addEventListener('pointerdown', onPress, true)
  const stops = [
    () => removeEventListener('pointerdown', onPress, true),
    onPaperToolsClose(() => {
      toggleInk(false)
      clearInkPick()
    }),
    // The palette's eraser is the same one as E.
    sharedStore.subscribe(({ tool }, before) => {
      if (tool === 'eraser' && before.tool !== 'eraser' && paperInk.getState().on) chooseInkTool('eraser')
    }),
  ]
  return () => stops.forEach((stop) => stop())
}

/** A day's paper and its memo page, but for what a pen paints, drags or selects there. */
const leavesNoInk = (target: Element): boolean =>
  target.closest('[data-page-kind="daily"], [data-memo-page]') !== null &&
  !target.closest(`${INK_PLACES}, [data-timetable], [data-cover-deco], textarea, input, button`)

const STROKE = { px: 24, ms: 400 }

/** Taps and long presses are no strokes. */
function whenStroked(press: PointerEvent, stroked: () => void): void {
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  const onMove = (event: PointerEvent) => {
    if (event.pointerType !== 'pen' || !movedBeyond(press, event, STROKE.px)) return
    listeners.abort()
    if (event.timeStamp - press.timeStamp < STROKE.ms) stroked()
  }
  addEventListener('pointermove', onMove, options)
  for (const type of ['pointerup', 'pointercancel'] as const) addEventListener(type, () => listeners.abort(), options)
}
