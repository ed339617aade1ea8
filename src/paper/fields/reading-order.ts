// Tab leads from field to field as a page is read, Shift+Tab back, and past the last one it ends the writing. While nothing is written it
// goes on behind what was pressed last, or begins at the top of the page. One rule for every page: the places to write at, and what can be
// pressed between them, are in the document in the order in which they are read.
import { flushSync } from 'react-dom'
import { isComposing, isInputMethods } from '../../ui/input/composition.ts'
import { focusables, isEditableTarget, isOverlayOpen, taskMark } from '../../ui/input/focus.ts'
import { keyWaits } from '../../ui/input/gate.ts'
import { changesLetters, isLetterKey } from '../../ui/input/key-code.ts'
import { isNobodys, isReadyField } from '../../ui/input/type-ahead.ts'
import { beginBelow, beginEdit, BESIDE_LETTERS, editStore, endEdit, writing } from '../../ui/state/editing.ts'
import { isLineOfList, parseFieldKey, placeOfEditKey } from '../../store/edit-keys.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { positionKey } from '../../store/nav/position.ts'
import { taskKeys } from './key-machine.ts'

interface Place {
  /** Begins to write there, from above or from below. What `isNew` begins a free line of a list. */
  readonly open: (down: boolean, isNew?: boolean) => void
  /**
   * For a list, or a text behind which another one can begin: from the line that is being written to the one beside it; false at its end. From the one that was `left`, as by a press on its
   * box, to a free one: what is written next is no part of a text that stands there.
   */
  readonly step?: (down: boolean, left?: string) => boolean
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

const PAGE = '[data-page-kind]'
const PLACE = '[data-writing-place]'
/** Cards of links lead from one to the next by themselves. */
const LINKS = '[data-links]'
const CARD = '[data-link-card]'
/** How far a text begins beside its head or the margin, as a part of the page's width. */
const BESIDE = 0.1
/** One day on a page of several. Its lines stand above its hours. */
const DAY = '[data-week-day]'
const OWN_KEYS = '[role="dialog"], [role="menu"]'
const HAS_OWN_TAB = `${LINKS}, ${OWN_KEYS}`

interface Pressed {
  readonly pressed: readonly EventTarget[]
  /** Where in the window, by a pointer. */
  readonly by?: { readonly clientX: number; readonly clientY: number }
}

/** Behind a text that Enter has ended. */
interface Ended {
  /** Begins the text that Tab would have begun there. False where the page goes on with what comes `next`. */
  readonly goOn: () => boolean
  readonly next: Element | 'end'
}

/** Where Tab begins. */
interface Start {
  /** On this page. Once another one is in front, Tab begins at the top of that. */
  readonly on: string
  /**
   * At its top, behind what was pressed, or at the place behind a text that Enter has ended. Behind its last text that is its end, where Tab
   * stays for one key, as from within that text. Once the page is read Tab goes to the next one. A text that was left by another key leads to
   * what stands beside it, such as the mark of a task. Whoever has typed on since, or pressed something beside the page, has `left` it for what
   * comes behind it. What was pressed may be gone by now, as the hint of a highlighter that was chosen: what was around it still stands there.
   */
  readonly at: Element | Pressed | Ended | 'top' | 'end' | 'read' | 'beside' | 'left'
}

let start: Start = { on: '', at: 'top' }

const inFront = () => positionKey(currentPos())

/** A press is heard before it brings its page to the front. */
const startFrom = (element: Element, at: Start['at']): Start => ({
  on: element.closest<HTMLElement>(PAGE)?.dataset.pagePos ?? inFront(),
  at,
})

/** Up and down are of no use in a line: they lead to the one above or below. A task's field has its own keys for that. */
const LINE = '[data-insert-field]:not([enterkeyhint="enter"]), [data-hand-field][rows="1"]'
const arrows: Readonly<Record<string, boolean>> = { ArrowUp: false, ArrowDown: true }

const isChanged = ({ altKey, ctrlKey, metaKey }: KeyboardEvent) => altKey || ctrlKey || metaKey
/** An input method in mid-syllable has each key first, also the one that leads on. */
const isTyped = (event: KeyboardEvent) =>
  isLetterKey(event) || BESIDE_LETTERS.includes(event.key) || isInputMethods(event)
const isTab = (event: KeyboardEvent) => event.key === 'Tab' && !isChanged(event)

const LEADS = { value: '', end: endEdit, canMove: () => true }

export function followTab(): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const options = { capture: true, signal }
  const onKey = (event: KeyboardEvent) => {
    const { target, shiftKey } = event
    if (changesLetters(event.key)) return
    const way = isChanged(event) || !isEditableTarget(target) ? undefined : arrows[event.key]
    if (way !== undefined) {
      const field = target as HTMLElement
      const lead = field.matches(LINE) ? wayBeside(field, way) : undefined
      const arrow = { key: event.key, composing: isComposing(event), shift: event.shiftKey }
      const answer = taskKeys.keyDown(arrow, { ...LEADS, canMove: () => lead !== undefined, move: () => lead?.() })
      // The text to which it has led has the keys by now, and would move its caret.
      if (answer === 'handled') {
        event.preventDefault()
        event.stopPropagation()
      }
      if (answer === 'handled' || field.matches(LINE)) return
    }
    if (!isTab(event)) {
      const ended = event.key === 'Enter' && (writtenLink(target) ?? writtenPlace(target))
      if (ended) start = behind(ended)
      else if (isEditableTarget(target)) start = { on: inFront(), at: 'beside' }
      // Letters that go nowhere lead nowhere.
      else if (isTyped(event)) leaveText()
      else if (event.key === 'Escape' || !isOverlayOpen()) start = { ...start, at: 'top' }
      // A mark, a link or a button of the window that the keys had reached is let go, and Tab begins at the top of the page again.
      if (event.key === 'Escape' && !isOverlayOpen() && !isEditableTarget(target)) releaseButton(target)
      return
    }
    const here = writtenPlace(target)
    if (!here) return
    event.preventDefault()
    // As an arrow: a syllable that is being composed is finished first.
    const arrow = { key: shiftKey ? 'ArrowUp' : 'ArrowDown', composing: isComposing(event) }
    // Whoever pressed elsewhere before the syllable was whole has left this field.
    const move = (down: boolean) => here.isConnected && stepFrom(here, down)
    taskKeys.keyDown(arrow, { ...LEADS, move })
  }
  // What is picked takes the key first.
  const onFreeKey = (event: KeyboardEvent) => {
    const isFree = event.target === document.body || isReadyField(event.target)
    if (!isTab(event) || !isFree) return
    if (isOverlayOpen() || document.querySelector('[role="dialog"]') || keyWaits(event)) return
    if (start.on !== inFront()) start = { on: inFront(), at: 'top' }
    const button = start.at === 'beside' && !event.shiftKey ? buttonBeside(writing.key) : null
    if (button) button.focus()
    else if (!(event.shiftKey ? goBack() : beginPage())) return
    event.preventDefault()
  }
  addEventListener('keydown', onKey, options)
  addEventListener('keydown', onFreeKey, { signal })
  const onPress = (event: PointerEvent) => {
    const { target } = event
    const isOnPage = target instanceof Element && target.closest(`${OWN_KEYS}, ${PAGE}`)?.matches(PAGE)
    if (isOnPage) start = startFrom(target, { pressed: event.composedPath(), by: event })
    else leaveText()
  }
  addEventListener('pointerdown', onPress, options)
  return () => listening.abort()
}

/** Where the field that has the keys stands on its page. */
function writtenPlace(field: EventTarget | null): Element | undefined {
  if (!isEditableTarget(field) || (field as Element).closest(HAS_OWN_TAB)) return
  return (field as Element).closest('[data-page-kind]') ? (field as Element) : placeOfKey(editStore.getState().key)
}

const writtenLink = (field: EventTarget | null) =>
  isEditableTarget(field) && (field as Element).closest(LINKS) ? (field as Element) : undefined

/** Of a text that is written outside of the pages. One that runs over two of them is left from where its caret stands. */
function placeOfKey(editKey: string | null): Element | undefined {
  if (editKey === null) return
  const places = [...document.querySelectorAll(`[data-page-kind] [data-writing-place="${CSS.escape(editKey)}"]`)]
  return places.find((place) => place.closest('[data-page-kind]')!.querySelector('[data-caret]')) ?? places[0]
}

/** The mark of the task that was written, or the first button on the page of another text. */
function buttonBeside(editKey: string | null): HTMLElement | null {
  const field = parseFieldKey(editKey)
  if (field?.kind === 'task') {
    const mark = taskMark(field.id)
    if (mark) return mark
  }
  const page = placeOfKey(editKey)?.closest('[data-page-kind]')
  return (page && focusables(page)[0]) ?? null
}

function releaseButton(target: EventTarget | null): void {
  if (target instanceof HTMLElement && !isNobodys(target) && !target.closest('[role="dialog"]')) target.blur()
}

function leaveText(): void {
  if (start.at === 'beside') start = { ...start, at: 'left' }
}

function beginPage(): boolean {
  // Nothing stands beside that text, as when it was an empty line, which is gone.
  leaveText()
  const left = start.at === 'left' && placeOfKey(writing.key)
  if (left) start = startFrom(left, { pressed: [left] })
  if (typeof start.at === 'object' && 'goOn' in start.at) {
    if (start.at.goOn()) return true
    start = { ...start, at: start.at.next }
  }
  const { at } = start
  const [pages, on] = [shownPages(), pageInFront()]
  // The next key must not press a button.
  if (at === 'end') {
    start = { ...start, at: 'read' }
    return true
  }
  const pressed = pressedOn(on)
  if (pressed && on!.querySelector(PLACE)) {
    const { by } = at as Pressed
    if (by && isPaper(pressed, on!)) goBelowPress(pressed, by)
    else stepFrom(pressed, true, true)
    return true
  }
  const first = Math.max(0, pages.indexOf(on!)) + (at === 'read' ? 1 : 0)
  const isShown = at instanceof Element && on?.contains(at)
  const place = isShown ? at : pages.slice(first).flatMap((each) => each.querySelector(PLACE) ?? [])[0]
  if (place) open(place, true)
  return place !== undefined
}

const shownPages = () => [...document.querySelectorAll<HTMLElement>(PAGE)].filter((each) => !each.closest('[inert]'))

/** The only one need not say what it shows. */
function pageInFront(): HTMLElement | undefined {
  const pages = shownPages()
  return pages.find(({ dataset }) => dataset.pagePos === inFront()) ?? pages[0]
}

/** What was pressed last, or what is left of it. */
function pressedOn(page: HTMLElement | undefined): Element | undefined {
  const { at } = start
  if (!page || typeof at !== 'object' || !('pressed' in at)) return
  return at.pressed.find((each): each is Element => each instanceof Element && page.contains(each))
}

/** All texts of the page stand on it, and its heads are printed there. */
const isPaper = (pressed: Element, page: Element) =>
  pressed.querySelectorAll(PLACE).length === page.querySelectorAll(PLACE).length

/** To the text beside or under the head that was pressed. Where something else stands there, to what comes behind that. */
function goBelowPress(paper: Element, { clientX: x, clientY: y }: NonNullable<Pressed['by']>): void {
  const { width, bottom } = paper.getBoundingClientRect()
  const beside = x + width * BESIDE
  const next =
    firstOn(paper, x, y, beside, y) ?? firstOn(paper, x, y, x, bottom) ?? firstOn(paper, beside, y, beside, bottom)
  const place = next?.closest(`${PLACE}, ${CARD}`)
  if (place) open(place.parentElement!.closest(PLACE) ?? place, true, true)
  else if (next) stepFrom([next, ...next.querySelectorAll('*')].at(-1)!, true, true)
  else start = startFrom(paper, 'read')
}

/** The first thing that stands on the paper between two points of the window. */
function firstOn(paper: Element, fromX: number, fromY: number, toX: number, toY: number): Element | undefined {
  for (let step = 0; step < 100; step++) {
    const under = document.elementFromPoint(fromX + ((toX - fromX) * step) / 100, fromY + ((toY - fromY) * step) / 100)
    if (under && under !== paper && paper.contains(under)) return under
  }
}

/** To the text before what was pressed, as that of the line to whose box it belongs. */
function goBack(): boolean {
  const page = pageInFront()
  const pressed = pressedOn(page)
  const isBefore = (place: Element) =>
    (pressed!.compareDocumentPosition(place) & Node.DOCUMENT_POSITION_PRECEDING) !== 0 && !place.contains(pressed!)
  const place = pressed && [...page!.querySelectorAll(PLACE)].findLast(isBefore)
  if (place) open(place, false)
  return place !== undefined
}

/** Goes on in the next place to write of the page. */
export const writeBelow = (field: Element): void => stepFrom(field, true)

/** Leads to what is written below or above a text in the same column; undefined where nothing is. */
export function wayBeside(field: HTMLElement, down: boolean): (() => void) | undefined {
  const beside = placeBeside(field, down)
  return beside && (() => void (beside.isConnected && open(beside, down)))
}

/** Words for which a full list has no line go on in the next text of the same page that is no list. False where there is none. */
export function writeBehindList(field: Element): boolean {
  const list = editStore.getState().key
  const takesWords = ({ dataset: { writingPlace: key } }: HTMLElement) =>
    !!key && !isLineOfList(key) && placeOfEditKey(key) === placeOfEditKey(list)
  const next = placesBeside(field, true).find(takesWords)
  if (next) open(next, true)
  return next !== undefined
}

/** From the field that is being written, or from what was left. */
function stepFrom(from: Element, down: boolean, isLeft = false): void {
  const own = from.closest(PLACE)
  // Whoever has pressed something of a day writes on in that one.
  const day = isLeft ? from.closest(DAY) : null
  // A pad is no place of the page on which it lies.
  const list = own?.parentElement!.closest(PLACE) ?? own ?? day?.querySelector(PLACE) ?? from.parentElement
  if (list && places.get(list)?.step?.(down, isLeft ? lineAt(list, from) : undefined)) return
  // A text of the timetable belongs to its hour: nobody begins words of their own in it.
  const isNext = (place: HTMLElement) =>
    !isLeft || ((!day || day.contains(place)) && parseFieldKey(place.dataset.writingPlace!)?.kind !== 'note')
  const next = placesBeside(from, down).find(isNext)
  if (next) return open(next, down, isLeft)
  if (down) start = startFrom(from, 'read')
  endEdit()
}

/** The edit key of the line to which it belongs. */
const lineAt = (list: Element, pressed: Element) =>
  [...list.querySelectorAll<HTMLElement>(PLACE)].find((line) => line.parentElement!.contains(pressed))?.dataset
    .writingPlace ?? ''

function behind(field: Element): Start {
  const next = nextPlace(field, true) ?? 'end'
  // In a list Enter itself leads on.
  const step = field.closest(PLACE) ? undefined : places.get(field.parentElement!)?.step
  return startFrom(field, step ? { goOn: () => step(true), next } : next)
}

/** The places before or behind the field, the nearest first. */
function placesBeside(field: Element, down: boolean): readonly HTMLElement[] {
  const here = field.closest(PLACE) ?? field
  const links = field.closest(LINKS)
  const all =
    links?.querySelectorAll<HTMLElement>(CARD) ?? here.closest('[data-page-kind]')!.querySelectorAll<HTMLElement>(PLACE)
  const beside = down ? Node.DOCUMENT_POSITION_FOLLOWING : Node.DOCUMENT_POSITION_PRECEDING
  // Lines are reached through their list.
  const isBeside = (place: Element) =>
    !place.parentElement!.closest(PLACE) && (here.compareDocumentPosition(place) & beside) !== 0
  const found = [...all].filter(isBeside)
  return down ? found : found.toReversed()
}

const nextPlace = (field: Element, down: boolean): Element | undefined => placesBeside(field, down)[0]

/** The nearest place in the same column. */
function placeBeside(field: Element, down: boolean): Element | undefined {
  const own = field.getBoundingClientRect()
  const middle = own.top + own.height / 2
  const distance = ({ top, bottom }: DOMRect) => (down ? top - middle : middle - bottom)
  const places = [...(field.closest('[data-page-kind]')?.querySelectorAll(PLACE) ?? [])]
  return places
    .map((place) => ({ place, box: place.getBoundingClientRect() }))
    .filter(({ box }) => box.height > 0 && box.left < own.right && box.right > own.left && distance(box) >= 0)
    .toSorted((a, b) => distance(a.box) - distance(b.box))[0]?.place
}

function open(element: Element, down: boolean, isNew = false): void {
  const place = places.get(element)
  if (place) return place.open(down, isNew)
  flushSync(() => beginEdit((element as HTMLElement).dataset.writingPlace!, 'key'))
  // Whoever has pressed something else has not chosen this text: what they add to it is told.
  if (isNew && writing.field === document.activeElement) beginBelow(writing.field as HTMLTextAreaElement)
}
