// The keys of the diary's text. Its field knows nothing of the rows, so whatever moves along them is done here.
import { type Caret, caretPosition, caretUpDown, endOfLine, lineOfCaret } from '../../core/diary/caret.ts'
import { DIARY_METRICS } from '../../core/diary/layout.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { asksForAll } from '../../ui/input/mark-all.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { alignShortcutOf } from '../fields/align-target.ts'
import { stepsBelow } from '../fields/key-machine.ts'
import type { DiaryEditor } from './editor.ts'

export function diaryKeys(editor: DiaryEditor): (event: KeyboardEvent) => void {
  /** Where Up and Down aim, for as long as the caret is where they left it. */
  let goal: { readonly x: number; readonly offset: number } | null = null

  function caretAfter({ key, shiftKey, ctrlKey, metaKey }: KeyboardEvent): Caret | null {
    const { caret } = editor
    const { length } = editor.field.value
    if (key === 'ArrowUp' || key === 'ArrowDown') {
      const shown = editor.layoutOf()
      const x =
        goal?.offset === caret.offset
          ? goal.x
          : (caretPosition(shown, caret, editor.measure)?.x ?? DIARY_METRICS.bodyLeft)
      const row = lineOfCaret(shown, caret)?.ri
      const rowStart = shown.lines.find(({ ri }) => ri === row)?.from ?? 0
      // As in any text: the next words would run into the front of its first one.
      if (key === 'ArrowUp' && rowStart === 0 && !shiftKey) return caret
      // The row above may have to come into sight first.
      const layout = key === 'ArrowUp' && rowStart > 0 ? editor.layoutOf(rowStart - 1) : shown
      const next = caretUpDown(layout, caret, key === 'ArrowUp' ? -1 : 1, x, editor.measure, length)
      goal = { x, offset: next.offset }
      return next
    }
    if (key !== 'Shift') goal = null
    if (key !== 'Home' && key !== 'End') return null
    const layout = editor.layoutOf()
    const line = ctrlKey || metaKey ? undefined : lineOfCaret(layout, caret)
    if (key === 'Home') return { offset: line?.from ?? 0 }
    return line ? endOfLine(layout, line) : { offset: length }
  }

  function take(event: KeyboardEvent): boolean {
    const { key, shiftKey, altKey, ctrlKey, metaKey } = event
    const align = alignShortcutOf(event)
    const goBelow = () => editor.addBlankRows(editor.rowsBelow())
    if (align) editor.chooseAlign(align)
    else if (stepsBelow(event, () => editor.rowsBelow() > 0, goBelow)) return true
    else if (isComposing(event) || altKey) return false
    else if (asksForAll(event)) editor.markAll()
    else if (key === 'Escape' || (key === 'Enter' && (ctrlKey || metaKey))) endEdit()
    else if (key === 'End' && (ctrlKey || metaKey) && !shiftKey) editor.selectEnd()
    else if (key !== 'PageUp' && key !== 'PageDown') {
      const caret = caretAfter(event)
      if (caret === null) return false
      editor.select(shiftKey ? editor.selection.anchor : caret.offset, caret)
    }
    return true
  }

  return (event) => {
    if (!take(event)) return
    event.preventDefault()
    event.stopPropagation()
  }
}
