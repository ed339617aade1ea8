// The blank at which a text wraps shows nowhere. Whoever stands at the end of that row, by End or by a press, means the end of its last word,
// but the browser has them behind the blank: their words would stick to the first one of the next row.

/** A new line takes the blank's place, and what is dragged has a place of its own. */
const GOES_BEHIND = /Break|Paragraph|Drop|Drag/

/** Called before something is typed or rubbed out there. Where the last word goes as a whole, the blank before it is enough. */
export function stayBeforeWrap(field: HTMLTextAreaElement, inputType = ''): void {
  const { value, selectionStart: start, selectionEnd: end, selectionDirection: direction } = field
  if (field.wrap === 'off' || GOES_BEHIND.test(inputType)) return
  if (value[end - 1] !== ' ' || !/\S/.test(value[end] ?? '')) return
  const isCaret = start === end
  if (!isCaret && (start === end - 1 || (inputType.startsWith('delete') && !/\S/.test(value[start - 1] ?? '')))) return
  // At one place the browser knows a caret at the end of a row from one at the start of the next, and says so only by where it goes on.
  if (!isCaret) field.setSelectionRange(end - 1, end - 1)
  getSelection()!.modify('move', 'forward', 'lineboundary')
  const to = field.selectionEnd === end ? end - 1 : end
  field.setSelectionRange(isCaret ? to : start, to, direction)
}
