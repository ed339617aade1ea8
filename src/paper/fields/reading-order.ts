// Tab leads from field to field as a page is read, Shift+Tab back, and past the last one it ends the writing. One rule for every page:
// the places to write at are in the document in the order in which they are read.
import { isComposing } from '../../ui/input/composition.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { beginEdit, editStore, endEdit } from '../../ui/state/editing.ts'
import { taskKeys } from './key-machine.ts'

interface Place {
  /** Begins to write there, from above or from below. */
  readonly open: (down: boolean) => void
  /** For a list: from the line that is being written to the one beside it; false at its end. */
  readonly step?: (down: boolean) => boolean
}

const places = new WeakMap<Element, Place>()

/** The properties of the element of a field that its edit key opens. */
export const writingPlace = (editKey: string) => ({ 'data-writing-place': editKey })

/** Of one that takes more to open, and of a list with lines of its own. */
export const ownWritingPlace = (place: Place) => ({
  ...writingPlace(''),
  ref: (element: Element | null) => void (element && setPlace(element, place)),
})

export const setPlace = (element: Element, place: Place): void => void places.set(element, place)

const PLACE = '[data-writing-place]'
/** Cards of links lead from one to the next by themselves. */
const HAS_OWN_TAB = '[data-links], [role="dialog"], [role="menu"]'

export function followTab(): () => void {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  const onKey = (event: KeyboardEvent) => {
    const { key, target, shiftKey, altKey, ctrlKey, metaKey } = event
    if (key !== 'Tab' || altKey || ctrlKey || metaKey || !isEditableTarget(target)) return
    const field = target as HTMLElement
    const here = field.closest('[data-page-kind]') ? field : placeOfKey(editStore.getState().key)
    if (!here || field.closest(HAS_OWN_TAB)) return
    event.preventDefault()
    // As an arrow: a syllable that is being composed is finished first.
    const arrow = { key: shiftKey ? 'ArrowUp' : 'ArrowDown', composing: isComposing(event) }
    taskKeys.keyDown(arrow, { value: '', end: endEdit, canMove: () => true, move: (down) => stepFrom(here, down) })
  }
  addEventListener('keydown', onKey, options)
  addEventListener('compositionend', () => taskKeys.compositionEnd(), options)
  return () => listening.abort()
}

/** Of a text that is written outside of the pages. One that runs over two of them is left from where its caret stands. */
function placeOfKey(editKey: string | null): Element | undefined {
  if (editKey === null) return
  const places = [...document.querySelectorAll(`[data-page-kind] [data-writing-place="${CSS.escape(editKey)}"]`)]
  return places.find((place) => place.closest('[data-page-kind]')!.querySelector('[data-caret]')) ?? places[0]
}

function stepFrom(field: Element, down: boolean): void {
  const list = field.closest(PLACE)
  if (list && places.get(list)?.step?.(down)) return
  const here = list ?? field
  const page = here.closest('[data-page-kind]')!
  // Lines are reached through their list.
  const others = [...page.querySelectorAll(PLACE)].filter((place) => !place.parentElement!.closest(PLACE))
  const beside = down ? Node.DOCUMENT_POSITION_FOLLOWING : Node.DOCUMENT_POSITION_PRECEDING
  const isBeside = (place: Element) => (here.compareDocumentPosition(place) & beside) !== 0
  const next = down ? others.find(isBeside) : others.findLast(isBeside)
  if (!next) return endEdit()
  const place = places.get(next)
  if (place) place.open(down)
  else beginEdit((next as HTMLElement).dataset.writingPlace!, 'key')
}
