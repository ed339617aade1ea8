// What the planner window does for handwriting wherever a press lands. It runs from the start, and so loads nothing of the ink itself.
import { type Point, rectContains } from '../../core/base/rect.ts'
import { movedBeyond, PEN_DRAWS_PX, pressSlop } from '../../core/timetable/strokes.ts'
import { isTurning } from '../../store/nav/nav-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { endEdit, leaveWriting } from '../../ui/state/editing.ts'
import {
  chooseInkTool,
  onPaperToolsClose,
  paperInk,
  penOnlyInEffect,
  penPalmWindow,
  toggleInk,
} from '../../ui/state/paper-tools.ts'
import { insideSelectedPaperPad } from '../pads/selection.ts'
import { clearInkPick, inkSessionStore } from './session-store.ts'

export const INK_PLACES = '[data-insert-page], [data-paper-pad], [data-cover-pad]'

/** Returns a function that removes them. */
export function installInkListeners(): () => void {
  let toldOnPress = false
  const onPress = (event: PointerEvent) => {
    const { target, pointerType } = event
    if (!(target instanceof Element)) return
    const { on } = paperInk.getState()
    const where = pointerType === 'pen' || (on && !penOnlyInEffect()) ? whereInkStays(event, target) : null
    if (where) whenStroked(event, () => movesPaper() || refuse(where))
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
    if (!writes || pointerType === 'pen' || !on || toldOnPress) return
    toldOnPress = true
    tell('inkOnlyHere')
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

const tell = (where: Where) =>
  void import('../../core/ink/texts.ts').then(({ inkText }) => setTimeout(showInfo, 0, inkText(where)))

/** Its press may have opened the line beneath: what is typed next would go over those words. */
function refuse(where: Where): void {
  leaveWriting()
  endEdit()
  tell(where)
}

/** Where a stroke writes, paints or marks words. */
const WRITTEN = 'textarea, input, [data-insert-page], [data-ink-surface], [data-timetable]'
/** Where it carries something. A phone says itself what its whole page takes. */
const CARRIED = '[data-pad-hold], [data-cover-pad], [data-cover-deco], [data-tap]'

/** What to say on all other paper. */
function whereInkStays({ clientX: x, clientY: y }: PointerEvent, target: Element): Where | null {
  if (target.closest(`${WRITTEN}, ${CARRIED}`) || insideSelectedPaperPad(target)) return null
  if (target.closest('[data-touch-desk-pad]')) return 'inkOnPaperPads'
  return target.closest('[data-page-kind]') || isOnMemoPage({ x, y }, target) ? 'inkOnlyHere' : null
}

/** It lets presses through to the desk. */
function isOnMemoPage(point: Point, desk: Element): boolean {
  const memo = document.querySelector('[data-memo-page]')
  return memo !== null && desk.contains(memo) && rectContains(memo.getBoundingClientRect(), point)
}

/** On a phone a stylus moves and turns the paper as a finger does. */
const movesPaper = () => isTurning() || document.querySelector('[data-in-motion]') !== null

const STROKE = { px: PEN_DRAWS_PX, ms: 400 }

/** Taps and long presses are no strokes, nor is what stays on the button that it presses. A slow hand writes as well as a quick one. */
function whenStroked(press: PointerEvent, stroked: () => void): void {
  const button = (press.target as Element).closest('button')
  const listeners = new AbortController()
  const options = { capture: true, signal: listeners.signal }
  let isHeld = true
  const onMove = (event: PointerEvent) => {
    const isBeyond = (px: number) => event.pointerId === press.pointerId && movedBeyond(press, event, px)
    if (isHeld && !isBeyond(pressSlop(press.pointerType))) return
    if (isHeld && event.timeStamp - press.timeStamp >= STROKE.ms) return listeners.abort()
    isHeld = false
    if (!isBeyond(STROKE.px) || button?.contains(document.elementFromPoint(event.clientX, event.clientY))) return
    listeners.abort()
    stroked()
  }
  addEventListener('pointermove', onMove, options)
  for (const type of ['pointerup', 'pointercancel'] as const) addEventListener(type, () => listeners.abort(), options)
}
