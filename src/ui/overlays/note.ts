// A few words right where they matter, seen in any window and over any dialog.
import { clamp } from '../../core/base/numbers.ts'
import type { Point, Size } from '../../core/base/rect.ts'
import { waitUntil } from '../state/waiting.ts'
import { covers, openPanels, seenField, type Sides, wordsIn } from './in-use.ts'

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
/** On the field that it is about. Others may lie as near. */
const NOTED = 'data-noted'
let ending: ReturnType<typeof setTimeout> | undefined

function hide(): void {
  shown?.note.remove()
  shown?.about?.removeAttribute(NOTED)
}

/** What a field lies on. The field itself may go as soon as it is left, when its words are still to be read about. */
const HOLDS_FIELD = '[role="dialog"], [data-page-pos], main'

/** A card that has closed and a page that was turned take it along. */
async function goWith(place: Element, note: HTMLElement, unread: () => void): Promise<void> {
  await waitUntil(() => !note.isConnected || !place.checkVisibility({ visibilityProperty: true }), Infinity)
  if (!note.isConnected) return
  hide()
  unread()
}

/** When the form is scrolled, such as by the key that leads on from the field. */
function goAlong(field: Element, note: HTMLElement): void {
  const { top } = field.getBoundingClientRect()
  const follow = ({ target }: Event) => {
    if (!note.isConnected) removeEventListener('scroll', follow, true)
    else if (target instanceof Element && target.contains(field)) {
      const [box, seen] = [field.getBoundingClientRect(), target.getBoundingClientRect()]
      note.style.translate = `0 ${box.top - top}px`
      note.style.visibility = box.bottom > seen.top && box.top < seen.bottom ? '' : 'hidden'
    }
  }
  addEventListener('scroll', follow, true)
}

/** What was said holds no longer: about this field, or about any. */
export function endNote(about = shown?.about): void {
  if (shown?.about === about) hide()
}

/** About that field, or about any. */
export const isNoted = (text: string, about = shown?.about): boolean =>
  shown?.text === text && shown.about === about && shown.note.isConnected

/** So far from its field it is still seen with it. */
const REACH = 140
const STEP = 5
/** Right above is best, then to the left or right: one writes on below. These count like so much more distance. */
const IS_BESIDE = 20
const IS_BELOW = 60

/** What can be seen of the window, on whichever screen it is: that of the pads beside the paper is larger than its screen. */
export function seenOfWindow(): Sides {
  const {
    availLeft = 0,
    availTop = 0,
    availWidth,
    availHeight,
  } = screen as Screen & Partial<Record<'availLeft' | 'availTop', number>>
  const [left, top] = [availLeft - screenX, availTop - screenY]
  return {
    left: Math.max(0, left),
    top: Math.max(0, top),
    right: Math.min(innerWidth, left + availWidth),
    bottom: Math.min(visualViewport?.height ?? innerHeight, top + availHeight),
  }
}

interface Place extends Point {
  /** How far it is from what it is about, and the more the more words it covers. */
  readonly cost: number
}

/** The nearest place that covers no words, such as the head of a form, or the fewest where all is written. */
function placeBeside(
  box: Sides,
  { width, height }: Size,
  room: Sides,
  words: readonly Sides[],
  panels: readonly Sides[],
): Place {
  const within = (x: number) => clamp(x, room.left + GAP, room.right - width - GAP)
  const highest = room.top + GAP
  const [above, below] = [box.top - GAP - height, box.bottom + GAP]
  const farOf = ({ x, y }: Point) => {
    const aside = Math.max(0, box.left - x - width, x - box.right)
    const over = Math.max(0, box.top - y - height, y - box.bottom)
    // Of places that are as near, the one in line with the field.
    const off = (aside ? 0 : Math.abs(x - within(box.left)) / 4) + Math.abs(2 * y + height - box.top - box.bottom) / 100
    return aside + over + off + (aside && IS_BESIDE) + (y >= box.bottom ? IS_BELOW : 0)
  }
  const isUnder = ({ x, y }: Point) => covers({ left: x, right: x + width, top: y, bottom: y + height })
  const field = { left: box.left - GAP, right: box.right + GAP, top: box.top - GAP, bottom: below }
  const places: Point[] = []
  for (let y = above - REACH; y < below + REACH; y += STEP)
    if (y >= highest && y + height + GAP <= room.bottom) {
      places.push({ x: within(field.left - width), y })
      for (let x = box.left; x > box.left - width - REACH; x -= STEP) places.push({ x: within(x), y })
      for (let x = box.left + STEP; x < box.right + REACH; x += STEP) places.push({ x: within(x), y })
    }
  const near = places.filter((place) => farOf(place) < REACH && !isUnder(place)(field))
  const free = near.filter((place) => !panels.some(isUnder(place)))
  let best = {
    x: within(box.left),
    y: above < highest && below + height < room.bottom ? below : Math.max(highest, above),
  }
  let [least, cost] = [Infinity, Infinity]
  for (const place of (free.length ? free : near).sort((one, other) => farOf(one) - farOf(other))) {
    const covered = words.filter(isUnder(place)).length
    if (covered < least) [best, least, cost] = [place, covered, farOf(place) + covered * REACH]
    if (!covered) break
  }
  return { ...best, cost }
}

/** On two lines it may fit right beside its field where all around is written. No line leaves room behind it. */
function fold(note: HTMLElement): void {
  const words = document.createRange()
  words.selectNodeContents(note)
  const { offsetWidth } = note
  const edges = offsetWidth - words.getBoundingClientRect().width
  note.style.width = `${0.65 * offsetWidth}px`
  note.style.width = `${Math.ceil(words.getBoundingClientRect().width + edges)}px`
}

/**
 * Beside what it is about, else at the foot of the window. It stays while the same is said again. `unread` is called
 * when the place of that field goes before the words do.
 */
export function showNote(text: string, about: Element | null = null, unread = () => {}): void {
  clearTimeout(ending)
  ending = setTimeout(hide, SHOWN_MS)
  const seen = about && seenField(about)
  const box = seen?.getBoundingClientRect()
  const at = `${box?.left} ${box?.top}`
  if (shown?.about === about && shown.text === text && shown.at === at && shown.note.isConnected) return
  hide()
  about?.setAttribute(NOTED, '')
  const holder = seen?.closest(HOLDS_FIELD)
  const words = wordsIn(holder ?? document.body)
  const panels = openPanels(seen).map((panel) => panel.getBoundingClientRect())
  const note = document.createElement('div')
  note.role = 'status'
  note.className = 'qm-note'
  // A window that is cut to what it draws shows it, too.
  note.dataset.cut = ''
  note.textContent = text
  document.body.append(note)
  const room = seenOfWindow()
  const middle = (room.left + room.right - note.offsetWidth) / 2
  const foot = { left: middle, right: middle + note.offsetWidth, top: room.bottom, bottom: room.bottom }
  const find = () =>
    placeBeside(box ?? foot, { width: note.offsetWidth, height: note.offsetHeight }, room, words, panels)
  let place = find()
  if (seen && place.cost > IS_BESIDE) {
    fold(note)
    const folded = find()
    if (folded.cost < place.cost) place = folded
    else note.style.width = ''
  }
  note.style.left = `${place.x}px`
  note.style.top = `${place.y}px`
  shown = { about, text, at, note }
  if (seen) goAlong(seen, note)
  if (holder) void goWith(holder, note, unread)
}
