// Puts a text that has changed elsewhere into its field. Whoever writes there goes on at their place, or over what they have selected.
import { besideOthers, selectedBesideOthers } from '../../core/base/text.ts'
import { writing } from '../state/editing.ts'
import { putCaret } from './text-height.ts'
import { valueField } from './values.ts'

export function showIn(area: HTMLTextAreaElement, text: string, breaks: boolean): void {
  const { value: before, selectionStart: start, selectionEnd: end } = area
  if (before === text) return
  const isByOthers = !writing.isOwnChange && document.activeElement === area
  // A value that is being typed is never joined with somebody else's, and one that has come is typed over.
  const isOthersValue = isByOthers && valueField(area) !== null
  if (isOthersValue && writing.typed !== null) return
  const beside = besideOthers(before, end, text)
  // The empty line in which its person is about to write stays, unless they take it back themselves.
  const shown = isByOthers && breaks && start === end ? beside.text : text
  if (before === shown) return
  area.value = shown
  if (isOthersValue) area.select()
  else if (isByOthers && start < end) area.setSelectionRange(...selectedBesideOthers(before, start, end, shown))
  else putCaret(area, beside.caret)
}
