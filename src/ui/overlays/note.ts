// A few words right where they matter, seen in any window and over any dialog.
import { clamp } from '../../core/base/numbers.ts'
import { waitUntil } from '../state/waiting.ts'

const GAP = 6
const SHOWN_MS = 5000
interface Shown {
  readonly about: Element | null
  readonly text: string
  /** One field goes along from line to line. */
  readonly at: string
  readonly note: HTMLElement
}
let shown: Shown | null = null
let ending: ReturnType<typeof setTimeout> | undefined

/** What a field lies on. The field itself may go as soon as it is left, when its words are still to be read about. */
const HOLDS_FIELD = '[role="dialog"], [data-page-pos], main'

/** A card that has closed and a page that was turned take it along. */
async function goWith(place: Element, note: HTMLElement, unread: () => void): Promise<void> {
  await waitUntil(() => !note.isConnected || !place.checkVisibility({ visibilityProperty: true }), Infinity)
  if (!note.isConnected) return
  note.remove()
  unread()
}

/** What was said holds no longer: about this field, or about any. */
export function endNote(about = shown?.about): void {
  if (shown?.about === about) shown?.note.remove()
}

export const isNoted = (text: string): boolean => shown?.text === text && shown.note.isConnected

/**
 * Above what it is about, since one writes on below that; else at the foot of the window. It stays while the same is said again. `unread` is called
 * when the place of that field goes before the words do.
 */
export function showNote(text: string, about: Element | null = null, unread = () => {}): void {
  clearTimeout(ending)
  ending = setTimeout(() => shown?.note.remove(), SHOWN_MS)
  // A diary is written in a field that nobody sees.
  const seen = about && about.clientWidth <= 2 ? (document.querySelector('[data-caret]') ?? about) : about
  const box = seen?.getBoundingClientRect()
  const at = `${box?.left} ${box?.top}`
  if (shown?.about === about && shown.text === text && shown.at === at && shown.note.isConnected) return
  shown?.note.remove()
  const note = document.createElement('div')
  note.role = 'status'
  note.className = 'qm-note'
  // A window that is cut to what it draws shows it, too.
  note.dataset.cut = ''
  note.textContent = text
  document.body.append(note)
  const { offsetWidth, offsetHeight } = note
  // The window of the pads beside the paper is larger than the screen.
  const height = Math.min(visualViewport?.height ?? innerHeight, screen.height - screenY)
  const middle = (Math.max(0, -screenX) + Math.min(innerWidth, screen.width - screenX)) / 2
  const foot = { left: middle - offsetWidth / 2, top: height, bottom: height }
  const { left, top, bottom } = box ?? foot
  const above = top - GAP - offsetHeight
  const goesBelow = above < GAP && bottom + GAP + offsetHeight < height
  note.style.left = `${clamp(left, GAP, innerWidth - offsetWidth - GAP)}px`
  note.style.top = `${goesBelow ? bottom + GAP : Math.max(GAP, above)}px`
  shown = { about, text, at, note }
  const place = seen?.closest(HOLDS_FIELD)
  if (place) void goWith(place, note, unread)
}
