// Lines that are pasted into a list go where they would if they were typed: each Enter leads to the next free line.
import { flushSync } from 'react-dom'
import { listOf } from '../../core/base/pasted-cells.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { pressKey, typeWords } from '../../ui/input/keyboard.ts'
import { isCutTold, tellFull } from '../../ui/input/limits.ts'
import { endNote } from '../../ui/overlays/note.ts'
import { beginEdit, editStore, goOnWith, writing } from '../../ui/state/editing.ts'

/** A longer text is no list of things to do. It stays one: on a day's page so many lines are as small as the letters of such a text. */
const MOST_LINES = 40

export function followPastes(): () => void {
  const listening = new AbortController()
  addEventListener('paste', onPaste, { signal: listening.signal })
  return () => listening.abort()
}

function onPaste(event: ClipboardEvent): void {
  const { key } = editStore.getState()
  const field = writing.field as HTMLTextAreaElement
  if (event.defaultPrevented || key === null || event.target !== field || field.enterKeyHint !== 'next') return
  const text = event.clipboardData?.getData('text/plain') ?? ''
  const lines = listOf(text)
  if (lines.length < 2) return
  // What was told before is about other words.
  endNote()
  // The browser's own paste comes first, and may have more to tell.
  if (lines.length > MOST_LINES) return void setTimeout(tellTogether, 0, field)
  event.preventDefault()
  // A blank that comes first parts them from the word before the caret.
  const isApart = /^\s/.test(text) && /\S$/.test(field.value.slice(0, field.selectionStart))
  if (isApart) lines[0] = ` ${lines[0]}`
  plannerStore.inHistoryGroup(null, () => writeLines(/[\r\n]$/.test(text) ? [...lines, ''] : lines))
}

function writeLines(lines: readonly string[]): void {
  for (const [at, line] of lines.entries()) {
    const { key } = editStore.getState()
    if (at > 0) {
      // Also from a written line: what stands in the next one is no part of this list.
      goOnWith(writing.typed)
      pressKey(writing.field as Element)
    }
    // A full page may begin a line that it does not show.
    if (editStore.getState().key !== null && document.activeElement!.closest('[data-page-kind]')) typeWords(line)
    else {
      // Below the last free line the rest goes on in it, in a field of its own.
      const isCut = isCutTold()
      flushSync(() => beginEdit(key!, 'other', 'next'))
      const rest = lines.slice(at).join(' ')
      typeWords(rest)
      if (rest) (isCut ? tellFull : tellTogether)(writing.field as Element)
      return
    }
  }
}

function tellTogether(field: Element): void {
  tellFull(field, translate('줄이 너무 많아 한곳에 이어 적었어요. 다 보이지 않을 수 있어요.'))
}
