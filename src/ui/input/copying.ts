// Copying by key takes the marked words, or what answers the event of something picked, as a memo pad does. Where it finds nothing the
// clipboard keeps what it held: that is told, and the next Ctrl+V does not bring older words in its place.
import { getBridge } from '../../bridge/current.ts'
import { translate } from '../../core/texts/translate.ts'
import { inform } from '../overlays/inform.ts'
import { keyCodeOf } from './key-code.ts'

/** The last copy found nothing, and the clipboard still holds what it did then. */
let isOlder = false

/** For what copies without the browser's own keys. */
export async function copyText(text: string): Promise<boolean> {
  isOlder = false
  const clipboard = getBridge().clipboard ?? navigator.clipboard
  try {
    return (await clipboard.writeText(text)) !== false
  } catch {
    return false
  }
}

export function followCopies(): void {
  for (const type of ['copy', 'cut'] as const) addEventListener(type, onCopy)
  // Before anything else that pastes.
  addEventListener('keydown', onKey, true)
  // Whatever copies, another program too. It is never asked for what it holds: see `refreshClipboardFlag`.
  navigator.clipboard?.addEventListener('clipboardchange', () => (isOlder = false))
}

function onCopy({ defaultPrevented }: ClipboardEvent): void {
  const isTaken = defaultPrevented || getSelection()!.toString() !== ''
  isOlder = !isTaken
  if (!isTaken) void inform(translate('복사된 것이 없어요. 글 안에서 글자를 먼저 골라 주세요.'))
}

function onKey(event: KeyboardEvent): void {
  if (!isOlder || event.altKey || !(event.ctrlKey || event.metaKey) || keyCodeOf(event) !== 'KeyV') return
  isOlder = false
  event.preventDefault()
  event.stopImmediatePropagation()
  void inform(translate('전에 복사한 것은 Ctrl+V 를 한 번 더 누르면 붙어요.'))
}
