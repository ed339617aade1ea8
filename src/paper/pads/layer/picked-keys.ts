// What the keys do to the picked pad or sticker. They are seen before those of the window, which would turn the page.
import { flushSync } from 'react-dom'
import { nextItem } from '../../../core/pads/page-items.ts'
import type { PaperPage } from '../../../core/pads/paper-page.ts'
import { NUDGE_STEPS } from '../../../core/pads/spacing.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { isComposing } from '../../../ui/input/composition.ts'
import { isEditableTarget, isOverlayOpen } from '../../../ui/input/focus.ts'
import { combinationOf, keyCodeOf } from '../../../ui/input/key-code.ts'
import { markAllIn } from '../../../ui/input/mark-all.ts'
import { writing } from '../../../ui/state/editing.ts'
import { removeItem, textOfPad } from '../changing.ts'
import { nudge } from '../moving.ts'
import { clearPadSelection, type PaperItemRef, selectPad } from '../selection.ts'
import { duplicateDeco, itemsOn } from '../sticking.ts'
import { askToTasks } from '../to-tasks.ts'
import { beginPadWriting } from '../writing.ts'
import { frameOf, topBandOf } from './live-layers.ts'

const arrows: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

/** What is typed next takes the place of its text. */
function writeOver(pad: PaperItemRef): void {
  if (!flushSync(() => beginPadWriting(pad))) return
  const field = writing.field as HTMLTextAreaElement
  // The pad shows the beginning of a text that is longer.
  field.scrollTop = 0
  markAllIn(field)
}

/** Answers what stops it. */
export function watchPickedKeys(page: PaperPage, picked: PaperItemRef, layer: HTMLElement): () => void {
  // An arrow key that is held down is one undo step.
  let nudging = false
  const endNudge = () => {
    if (nudging) plannerStore.endHistoryGroup()
    nudging = false
  }

  function move([dx, dy]: readonly [number, number], far: boolean): void {
    if (!nudging) plannerStore.beginHistoryGroup()
    nudging = true
    const step = far ? NUDGE_STEPS.shift : NUDGE_STEPS.plain
    const frame = frameOf(layer)
    nudge(page, picked, dx * step, dy * step, frame ? topBandOf(frame) : 0)
  }

  function take(event: KeyboardEvent): boolean {
    const { key, shiftKey, ctrlKey, metaKey } = event
    const code = keyCodeOf(event)
    const arrow = arrows[key]
    if (!arrow && key !== 'Shift') endNudge()
    if (ctrlKey || metaKey) {
      if (picked.kind === 'deco' && code === 'KeyD' && !shiftKey) duplicateDeco(page, picked)
      else if (picked.kind === 'pad' && key === 'Enter') askToTasks(picked)
      else if (picked.kind === 'pad' && code === 'KeyA' && !shiftKey) writeOver(picked)
      else return false
    } else if (arrow) move(arrow, shiftKey)
    else if (key === 'Escape') clearPadSelection()
    else if (key === 'Delete' || key === 'Backspace') removeItem(picked)
    else if (key === 'Enter') return beginPadWriting(picked, 'next')
    else if (key === 'Tab') {
      const next = nextItem(itemsOn(page), picked.id, shiftKey)
      if (next) selectPad({ kind: next.kind, bookId: picked.bookId, ns: next.ns, id: next.id })
    } else return false
    return true
  }

  function onKeyDown(event: KeyboardEvent): void {
    const isHeld = layer.querySelector('[data-held]') !== null
    if (event.altKey || isHeld || isEditableTarget(event.target) || isOverlayOpen() || layer.closest('[inert]')) return
    const isLetter = isComposing(event) || (event.key.length === 1 && !event.ctrlKey && !event.metaKey)
    if (isLetter && picked.kind === 'pad') {
      endNudge()
      // The letter goes on into the pad's waiting field, which is that of its text from now on, and no further.
      const field = layer.querySelector<HTMLTextAreaElement>('[data-waiting-field]')
      field?.focus({ preventScroll: true })
      // Nobody can see what Home did there.
      if (field && field.selectionStart < field.value.length) field.selectionStart = field.value.length
      flushSync(() => beginPadWriting(picked, 'next'))
      event.stopPropagation()
    } else if (picked.kind === 'pad' && combinationOf(event) === 'Ctrl+KeyV') {
      // Its waiting field takes the words. A timetable under the pointer would take them, too.
      event.stopImmediatePropagation()
    } else if (take(event)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }

  function onCopy(event: ClipboardEvent): void {
    const text = picked.kind === 'pad' && !isEditableTarget(event.target) ? textOfPad(picked) : ''
    if (!text) return
    event.preventDefault()
    event.clipboardData!.setData('text/plain', text)
  }

  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  addEventListener('keydown', onKeyDown, options)
  addEventListener('copy', onCopy, options)
  addEventListener('keyup', ({ key }) => arrows[key] && endNudge(), options)
  addEventListener('pointerdown', endNudge, options)
  addEventListener('blur', endNudge, { signal: listening.signal })
  return () => {
    listening.abort()
    endNudge()
  }
}
