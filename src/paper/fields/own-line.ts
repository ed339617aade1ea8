// Whoever begins to write in a long text while somebody else writes there gets a line of their own. The caret may stand in the other's
// line, which was still free a moment ago, and words in it would tear that line apart.
import { isLetterKey } from '../../ui/input/key-code.ts'
import { othersLineIn } from '../../ui/state/edit-marks.ts'
import { writing } from '../../ui/state/editing.ts'

export function keepOwnLines(): () => void {
  const onKey = (event: KeyboardEvent) => {
    const { field, key, typed } = writing
    if (typed !== null || key === null || event.target !== field || !isLetterKey(event)) return
    if (!(field instanceof HTMLTextAreaElement)) return
    const { value, selectionStart, selectionEnd } = field
    const start = value.lastIndexOf('\n', selectionStart - 1) + 1
    const line = value.slice(start).split('\n', 1)[0]!
    if (selectionStart !== selectionEnd || othersLineIn(key, line) !== 'long') return
    // An input method begins its syllable behind this key, and so in the new line.
    field.setRangeText('\n', start + line.length, start + line.length, 'end')
  }
  addEventListener('keydown', onKey, true)
  return () => removeEventListener('keydown', onKey, true)
}
