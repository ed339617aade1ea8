// What the planner window does for handwriting wherever a press lands. It runs from the start, and so loads nothing of the ink itself.
import { movedBeyond } from '../../core/timetable/strokes.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import {
  chooseInkTool,
  onPaperToolsClose,
  paperInk,
  penOnlyInEffect,
  penPalmWindow,
  toggleInk,
} from '../../ui/state/paper-tools.ts'
import { clearInkPick, inkSessionStore } from './session-store.ts'

export const INK_PLACES = '[data-insert-page], [data-paper-pad], [data-cover-pad]'

/** Returns a function that removes them. */
export function installInkListeners(): () => void {
  const told = new Set<Where>()
  const tell = (where: Where) => {
    if (told.has(where)) return
    told.add(where)
    void import('../../core/ink/texts.ts').then(({ inkText }) => setTimeout(showInfo, 0, inkText(where)))
  }
  const onPress = (event: PointerEvent) => {
    const { target, pointerType } = event
    if (!(target instanceof Element)) return
    const { on } = paperInk.getState()
    const where = pointerType === 'pen' || (on && !penOnlyInEffect()) ? whereInkStays(target) : null
    if (where) whenStroked(event, () => tell(where))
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
    if (writes && pointerType !== 'pen' && on) tell('inkOnlyHere')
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

type Where = 'inkOnlyHere' | 'inkOnPaperPads'

/** What to say where a stroke leaves nothing, unless it paints, drags or selects there. */
function whereInkStays(target: Element): Where | null {
  if (target.closest('textarea, input, button, [data-pad-hold]')) return null
  if (target.closest('[data-touch-desk-pad]')) return 'inkOnPaperPads'
  const isBare = !target.closest(`${INK_PLACES}, [data-timetable], [data-cover-deco]`)
  return isBare && target.closest('[data-page-kind="daily"], [data-memo-page]') ? 'inkOnlyHere' : null
}

const STROKE = { px: 24, ms: 400 }

/** Taps and long presses are no strokes. */
function whenStroked(press: PointerEvent, stroked: () => void): void {
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  const onMove = (event: PointerEvent) => {
    if (event.pointerId !== press.pointerId || !movedBeyond(press, event, STROKE.px)) return
    listeners.abort()
    if (event.timeStamp - press.timeStamp < STROKE.ms) stroked()
  }
  addEventListener('pointermove', onMove, options)
  for (const type of ['pointerup', 'pointercancel'] as const) addEventListener(type, () => listeners.abort(), options)
}
