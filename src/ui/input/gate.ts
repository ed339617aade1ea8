// The gate for presses: it drops the second one of a double click where something new has come, and queues presses, letters and the keys that
// lead on the page until that has loaded.
//
// A press does what the person saw when the hand began. What has only come under it since, within the time of a double press, takes none. What
// has gone from under it, as the lines of a list do once an empty one is left, gets the rest of the press, and the second one of a double press.
//
// Whoever presses while a page, a planner or another shape of the window is still on its way means what is coming. What brings one says so
// here. A turn ends at once, and the press goes to the new page. For all else presses wait in their order, each with the letters after it.
import { flushSync } from 'react-dom'
import type { BusService } from '../../bridge/members/bus.ts'
import { interactive } from '../../bridge/rule.ts'
import { type Point, type Rect, rectContains } from '../../core/base/rect.ts'
import { movedBeyond } from '../../core/timetable/strokes.ts'
import { arePartsLoading } from '../first-need.tsx'
import { isUnseenLine } from '../state/edit-marks.ts'
import { takeBackSince, TAKES_WHOLE_SYLLABLES, wholeSyllable, writing } from '../state/editing.ts'
import { nextFrame, pause, waitUntil } from '../state/waiting.ts'
import { isEditableTarget, PRESS_OPENS } from './focus.ts'
import { changesLetters, isLetterKey } from './key-code.ts'
import { pressKey } from './keyboard.ts'
import { keepWords, typeOn } from './kept-words.ts'
import { clockTimeOf } from './motion.ts'
import { answerPlanner, askOthers, followOthers, isAnswerDue } from './other-windows.ts'
import { isLine, isWritten, leaveTextFor } from './press.ts'
import { followDoublePresses } from './pressed-word.ts'
import {
  arePressLetters,
  beginAhead,
  COMES_WITHIN_MS,
  endTypedAhead,
  followTypedAhead,
  haveLettersToWait,
  offerLetters,
  readyField,
  readyForPress,
  typesAhead,
} from './type-ahead.ts'

/** What brings a page by itself. One in somebody's hand is not its matter. */
export interface Bringing {
  /** From the wish until it lies there. */
  isComing(): boolean
  /** Everything that was asked for has happened, and the page lies there. Without it a press waits. */
  land?(): void
  /** Somebody waits. */
  hurry?(): void
  /** Nobody has asked for it, and it goes again for whoever asks for a page. */
  readonly givesWay?: true
}

const bringing = new Set<Bringing>([{ isComing: isAnswerDue }])
let queue: readonly Kept[] = []

export const isPageComing = (): boolean => [...bringing].some((each) => each.isComing())

/** Returns a function that ends it. */
export function bringPages(each: Bringing): () => void {
  bringing.add(each)
  return () => void bringing.delete(each)
}

/** Hears every press of the window before anything answers it. */
export function followPresses(): void {
  followDoublePresses()
  addEventListener('pointerdown', pressed, true)
  addEventListener('pointerup', (event) => tap && event.isTrusted && isNear(event, tap) && watch(tap), true)
  for (const type of ['mousedown', 'mouseup', 'click', 'contextmenu'] as const) addEventListener(type, lifted, true)
  // A finger may scroll or turn the page: only its tap is a press.
  const tapped = ({ target, button }: MouseEvent) => tap?.pointerType === 'touch' && leaveTextFor(target, button)
  addEventListener('mousedown', tapped, true)
  // Whoever uses the keys in between has begun something else.
  const onKey = () => {
    held = null
    if (tap && tap.ended > 0) tap = null
  }
  addEventListener('keydown', onKey, true)
  followTypedAhead()
}

const PRESSED = 'input.pressed'

/** Of no window but the one that was pressed. */
const ELSEWHERE: Answering = [null, 'another window', undefined]

let tellOthers: (press: Tap) => void = () => {}

/**
 * A window that moves away or closes leaves what lies beneath it under the hand. The others hear of each press before anything that it brings
 * about, so that the second one of a double press is no first one there.
 */
export function sharePresses(bus: BusService, view: string): void {
  tellOthers = ({ hand }) => bus.post({ type: PRESSED, payload: hand })
  if (view === 'main') followOthers(bus)
  else if ((interactive as readonly string[]).includes(view)) answerPlanner(bus, view)
  bus.on(({ type, payload }) => {
    const now = performance.now()
    if (type === 'input.uncovered') uncovered = { area: payload as Rect, at: now }
    if (type !== PRESSED) return
    const hand = payload as Point
    tap = { pointerType: 'mouse', hand, at: hand, on: ELSEWHERE, thing: null, ended: now, seen: now }
  })
}

/** The last press, in whichever window. */
interface Tap {
  readonly pointerType: string
  /** On the screen: a window may move under the hand, and learns late where it is meanwhile. */
  readonly hand: Point
  /** The same by where the window says it is. */
  readonly at: Point
  readonly on: Answering
  /** Null in another window. */
  readonly thing: Thing | null
  /** When the press ended, unless it was a drag. */
  ended: number
  /** Until when that was there since. */
  seen: number
}

/** What another window lay over, with a hand on it, until it went by itself. */
let uncovered: { readonly area: Rect; readonly at: number } | null = null

const isUncovered = (press: PointerEvent): boolean =>
  uncovered !== null && press.timeStamp - uncovered.at <= DOUBLE_PRESS.ms && rectContains(uncovered.area, handOf(press))

/** What lay under the hand, and where. */
interface Thing {
  readonly element: Element
  readonly box: DOMRect
  /** A press there begins to write. */
  readonly isText: boolean
}

/** The press of whichever button, until it is answered. */
let held: Tap | null = null

let tap: Tap | null = null

function tapOn(target: EventTarget | null, press: PointerEvent): Tap {
  const { pointerType } = press
  const thing =
    target instanceof Element
      ? { element: target, box: target.getBoundingClientRect(), isText: isWritten(target) }
      : null
  const never = { ended: -Infinity, seen: -Infinity }
  return { pointerType, hand: handOf(press), at: onScreen(press), on: answering(target), thing, ...never }
}

/** Two presses of somebody who presses everything twice come within this time, and so near each other. */
export const DOUBLE_PRESS = { ms: 500, px: 8 }

/** In whichever window. */
export const hasPressed = (withinMs: number): boolean => performance.now() - (tap?.ended ?? -Infinity) < withinMs

/** What a press brings up may take this long on a busy machine. */
const ANSWERED_WITHIN_MS = 3000

/**
 * What answers a press: a control, or else the panel it lies on. On a page that shows another day, at another step of a wizard, or with
 * other words on it, it is another one.
 */
type Answering = readonly [element: Element | null, shows: string | undefined, says: string | undefined]

const CONTROLS =
  'button, a, label, select, input:is([type=range], [type=checkbox], [type=radio]), [role^=menuitem], [role=option], [data-category-cell]'

/** What opens, turns on or makes something, though only a sign says so. */
const TAKES_ONE = '[aria-expanded], [aria-pressed], [role=switch], [type=checkbox], [data-once]'

/**
 * A control that says in words what it does takes one press of a double one, unless it has an answer to both. Arrows and signs are pressed
 * again and again on purpose.
 */
const takesOne = ([control, , says]: Answering): boolean =>
  control?.matches(says ? ':not([data-twice])' : `:is(${TAKES_ONE}):not([data-twice])`) === true

function answering(target: EventTarget | null): Answering {
  if (!(target instanceof Element)) return [null, undefined, undefined]
  const shows = target.closest<HTMLElement>('[data-page-pos], [data-step]')?.dataset
  const under = target.closest(CONTROLS)
  const control = (under instanceof HTMLLabelElement && under.control) || under
  // A number may grow with each press.
  const says = control?.textContent.replace(/\P{L}/gu, '')
  return [control ?? target.closest('#qm-overlays > *'), shows?.pagePos ?? shows?.step, says]
}

const areSame = (one: Answering, other: Answering) => one.every((each, index) => each === other[index])

const onScreen = ({ clientX, clientY }: MouseEvent): Point => ({ x: clientX + screenX, y: clientY + screenY })

const handOf = ({ screenX: x, screenY: y }: MouseEvent): Point => ({ x, y })

const isNear = (press: MouseEvent, { hand }: Tap) => !movedBeyond(hand, handOf(press), DOUBLE_PRESS.px)

/** What was pressed still lies there. */
const isThere = ({ at, on }: Tap): boolean =>
  areSame(answering(document.elementFromPoint(at.x - screenX, at.y - screenY)), on)

async function watch(watched: Tap): Promise<void> {
  watched.ended = performance.now()
  tellOthers(watched)
  const until = watched.ended + ANSWERED_WITHIN_MS
  while (tap === watched && watched.seen < until) {
    watched.seen = performance.now()
    if (!isThere(watched)) return painted(watched)
    await pause(DOUBLE_PRESS.ms / 5)
  }
}

/** What has come is not seen before its first frame, which takes a busy machine longer than a double press. */
async function painted(watched: Tap): Promise<void> {
  watched.seen = Infinity
  await nextFrame()
  await nextFrame()
  watched.seen = performance.now()
  if (tap === watched) tellOthers(watched)
}

const isSecond = (press: PointerEvent, first: Tap, since: number, withinMs = DOUBLE_PRESS.ms) =>
  press.button === 0 && isNear(press, first) && press.timeStamp - since <= withinMs

const isOnSame = (press: PointerEvent, { on }: Tap) => areSame(answering(press.target), on)

/** Whoever goes steadily through the steps of a panel means each press of the button that stays, and lifts the hand for longer than this. */
const UNMEANT_MS = 200

/** The second press of a double one must not spoil what the first has done: neither by what has come under it, nor by taking it back. */
function spoils(press: PointerEvent, first: Tap, target: EventTarget | null): boolean {
  const on = answering(target)
  if (areSame(on, first.on)) return isSecond(press, first, first.ended) && takesOne(first.on)
  const [button, , says] = on
  if (button?.matches('[data-step] button') && button === first.on[0] && says === first.on[2])
    return isSecond(press, first, first.ended, UNMEANT_MS)
  return isSecond(press, first, first.seen) && !isThere(first)
}

/** True for what lies elsewhere by now, and still is what it was. */
function hasMoved({ thing, on }: Tap): boolean {
  const { element, box } = thing!
  const { x, y, width, height } = element.getBoundingClientRect()
  const isInPlace = x === box.x && y === box.y && width === box.width && height === box.height
  return !isInPlace && element.checkVisibility() && !element.closest('[inert]') && areSame(answering(element), on)
}

/** What has gone from under a hand that rests. */
function goneFrom(event: MouseEvent, press: Tap | null): Element | null {
  if (!press?.thing || !isNear(event, press)) return null
  const { element } = press.thing
  return !element.contains(event.target as Node) && hasMoved(press) ? element : null
}

/** For a press that closes a panel: answers what lay there beneath it, if that goes from under the hand meanwhile. */
export function seenBeneath(element: Element | null, press: PointerEvent): () => Element | null {
  const seen = tapOn(element, press)
  return () => (seen.thing && hasMoved(seen) ? element : null)
}

/** A text has become its field by then, and another one may lie there. */
function goneSince(press: PointerEvent, first: Tap | null): Element | null {
  if (!first?.thing || !isSecond(press, first, first.ended)) return null
  const { element, isText } = first.thing
  if (element.isConnected) return goneFrom(press, first)
  const { activeElement: field } = document
  return isText && field === writing.field && field !== press.target && isWritten(press.target) ? field : null
}

/** Around all that belongs to one line of a list, such as its words, its amount and its ticks. */
const LINE = '[data-line]'
const FIELD = '[data-ruled-field], textarea'
/** A field in which something stands. */
const WORDS = '[data-words]'

/** So long somebody who types on may not have seen that their line is another one now. */
const UNSEEN_MS = 6000

/** Where somebody wrote until their line made way to that of somebody else. */
let wentFrom: { readonly line: Element; readonly at: number } | null = null

/** Before the writing goes on in the next free line. */
export function noteLineGoes(): void {
  const line = (writing.field as Element | null)?.closest(LINE)
  wentFrom = line ? { line, at: performance.now() } : null
}

/**
 * Whoever then presses the amount, say, of the old line means that of their own: the first press counts so, while they still write there. Words that
 * they have seen are pressed for themselves, and so is all beside them while the own line is empty.
 */
function goneWithLine({ target, clientX, clientY }: PointerEvent): Element | null {
  const went = wentFrom
  wentFrom = null
  const line = writing.field === document.activeElement && document.activeElement!.closest(LINE)
  if (!went || !line || !went.line.contains(target as Node) || performance.now() - went.at > UNSEEN_MS) return null
  const isBegun = (document.activeElement as HTMLTextAreaElement).value || line.querySelector(WORDS)
  const meant = isBegun
    ? [(target as Element).closest<HTMLElement>(WORDS)]
    : went.line.querySelectorAll<HTMLElement>(WORDS)
  if ([...meant].some((each) => each && !isUnseenLine(each.dataset.ruledField!, each.dataset.words!))) return null
  const [was, now] = [went.line, line].map((each) => each.querySelector(FIELD)!.getBoundingClientRect().y)
  return document.elementFromPoint(clientX, clientY + now! - was!)
}

/**
 * The browser sends a click and a menu to what lies under the hand by then, and so all of a finger's tap. Nothing is pressed that has only come
 * there since.
 */
function lifted(event: MouseEvent): void {
  const gone = event.isTrusted ? goneFrom(event, held) : null
  // A label presses its control with a click of its own.
  if (event.isTrusted && /^(click|contextmenu)$/.test(event.type)) held = null
  if (gone) return passOn(event, gone)
  if (!tap || tap.pointerType === 'mouse' || isThere(tap)) return
  // The browser gives a finger's press to the nearest thing that answers one: beside the rows of a menu, as on a heading, that is no choice.
  const menu = (event.target as Element).closest?.('[role="menu"]')
  if (menu || !areSame(answering(event.target), tap.on)) drop(event)
}

function passOn(event: MouseEvent, to: Element): void {
  drop(event)
  const { type, detail } = event
  const isPointers = event instanceof PointerEvent
  const goesOn = to.dispatchEvent(isPointers ? pointerEvent(type, event, { detail }) : mouseEvent(type, event))
  if (goesOn && type === 'mousedown') to.closest<HTMLElement>(FOCUSABLE)?.focus()
}

/** Also what the browser would do, as with a box to tick. A key's click has no kind of pointer. */
function drop(event: MouseEvent & { readonly pointerType?: string }): void {
  if (event.type === 'click' && event.pointerType === '') return
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** The code of the first page of a kind comes with that page: until then there is only its bare sheet. */
const isBareSheet = (on: EventTarget | null): boolean =>
  on instanceof Element && on.matches('[data-page-kind]:not(:has([data-writing-place]))') && arePartsLoading()

/** It would take the focus from whatever is written by then. */
const isFormComing = () => typesAhead() && arePartsLoading()

const hasToWait = (on: EventTarget | null): boolean =>
  queue.length > 0 || isPageComing() || isFormComing() || isBareSheet(on)

const PANEL = '[role="menu"], [role="dialog"], [role="alertdialog"]'

/** What is told may lie over a line: whoever presses its words means that line. Those of an error can be copied. */
function lineBeneath({ target, button, pointerType, clientX, clientY }: PointerEvent): Element | null {
  const told = (target as Element).closest?.('.sh-notices > :not(.error)')
  if (!told || button !== 0 || pointerType === 'touch' || (target as Element).closest('button')) return null
  const beneath = document.elementsFromPoint(clientX, clientY).find((each) => !told.contains(each))!
  return isLine(beneath) ? beneath : null
}

function pressed(event: PointerEvent): void {
  const { isTrusted, isPrimary, button, pointerType, clientX, clientY } = event
  if (!isTrusted || !isPrimary) return
  held = null
  const gone = goneSince(event, tap) ?? goneWithLine(event) ?? lineBeneath(event)
  if (isUncovered(event) || (tap && spoils(event, tap, gone ?? event.target))) return void takePress(event)
  const follow = (on: EventTarget | null) => {
    // Where it lies before the text that is left moves it.
    held = tapOn(on, event)
    if (pointerType !== 'touch') leaveTextFor(on, button)
    if (button === 0 && pointerType === 'mouse' && isWritten(on)) readyForPress()
    tap = button === 0 ? held : null
    if (on && on !== event.target) redirect(event, on as Element)
  }
  // A busy window may not hear that the hand was away.
  if (pointerType !== 'touch') askOthers()
  // Panels are out of reach while letters wait for a press.
  const isReady = offerLetters()
  const target = gone ?? (isReady ? document.elementFromPoint(clientX, clientY) : event.target)
  const isOver = (target as Element | null)?.closest?.(`[data-curl-corner], .wc-caption, ${PANEL}`)
  if (isOver || !hasToWait(target)) return follow(target)
  // Of a double one both are for what was there, and none is for the page that the first has brought.
  const first = tap && isOnSame(event, tap) && isSecond(event, tap, tap.ended) ? tap : null
  if (!first) tap = null
  if (pointerType === 'touch') return touched(event)
  landPages()
  const under = document.elementFromPoint(clientX, clientY)
  if (first && (hasToWait(under) || !areSame(answering(under), first.on))) return void takePress(event)
  if (hasToWait(under)) {
    if (pointerType === 'pen') return void keepStroke(event)
    return void (button === 0 && keepInOrder(event))
  }
  follow(under)
}

/** The page that one of them has brought may go on as a turn of another. */
export function landPages(): void {
  const next = () => [...bringing].find((each) => each.land && each.isComing())
  for (let each; (each = next());) flushSync(() => each.land!())
}

/**
 * For what has come over the page unasked. Whoever presses there and goes on in words has not looked up yet: both are for the page beneath,
 * which `giveWay` brings back. Whoever presses a button of it has. Returns a function that ends it.
 */
export function yieldToWords(giveWay: () => void): () => void {
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  let press: PointerEvent | null = null
  let since: readonly PointerEvent[] = []
  let ready: ReturnType<typeof readyField> | null = null
  const end = () => {
    listening.abort()
    ready?.end()
  }
  const onPress = (event: PointerEvent) => {
    press = event.button === 0 ? event : null
    if ((event.target as Element).closest('button')) end()
  }
  const onLift = (event: PointerEvent) => {
    since = [event]
    ready ??= readyField()
    ready.field.focus({ preventScroll: true })
  }
  const onKey = (event: KeyboardEvent) => {
    const isLetter = isLetterKey(event)
    if (changesLetters(event.key) || (isLetter && !press)) return
    if (!isLetter) return end()
    event.stopImmediatePropagation()
    giveWay()
    // Nothing has answered it.
    tap = null
    keepInOrder(press!, { since, letGo: () => false })
    end()
  }
  addEventListener('pointerdown', onPress, options)
  addEventListener('pointerup', onLift, options)
  addEventListener('keydown', onKey, options)
  return end
}

function keepInOrder(press: PointerEvent, hand = keepHand(press)): void {
  const newest = keepPress(press, hand)
  // Who presses once more as nothing happens means one press. A quick row of them is meant as it is.
  void sendInOrder([...queue.filter((each) => !each.isRepeatedBy?.(press)), newest])
}

let isSending = false

async function sendInOrder(kept: readonly Kept[]): Promise<void> {
  queue = kept
  for (const each of bringing) each.hurry?.()
  if (isSending) return
  isSending = true
  while (queue.length) {
    await queue.at(-1)!.listen()
    await pageThere()
    // The field that has the letters goes from press to press.
    if (queue.length > 1) {
      await wholeSyllable()
      queue.at(-1)!.close()
    }
    const first = queue[0]!
    await first.send()
    queue = queue.filter((each) => each !== first)
  }
  isSending = false
}

/** Opens a page after the presses that wait by now, and the letters after them: they are for the one before it. */
export function afterPresses(open: () => void): void {
  const last = queue.at(-1)
  if (!last && ![...bringing].some((each) => each.givesWay && each.isComing())) return open()
  last?.close()
  if (!arePressLetters()) endTypedAhead()
  // No page that another window has asked for overtakes it.
  const at = last?.at ?? 0
  void sendInOrder([...queue, { at, listen() {}, close() {}, send: () => queueMicrotask(open) }])
}

/** What a hand does with its press. */
interface Hand {
  readonly since: readonly PointerEvent[]
  /** False when it has lifted. */
  letGo(): boolean
}

/** Keeps it from the page, until the hand lifts or somebody lets go of it. */
function keepHand(press: PointerEvent): Hand {
  const since: PointerEvent[] = []
  const keeping = new AbortController()
  const keep = (event: PointerEvent) => {
    // A press before this one may just get to its page.
    if (!event.isTrusted || event.pointerId !== press.pointerId) return
    const between = event.type === 'pointermove' ? (event.getCoalescedEvents?.() ?? []) : []
    since.push(...(between.length ? between : [event]))
    event.preventDefault()
    event.stopImmediatePropagation()
    if (event.type !== 'pointermove') keeping.abort()
  }
  for (const type of ['pointermove', 'pointerup', 'pointercancel'] as const)
    addEventListener(type, keep, { capture: true, signal: keeping.signal })
  return {
    since,
    letGo() {
      const isHeld = !keeping.signal.aborted
      keeping.abort()
      return isHeld
    },
  }
}

/** What a pen draws before its page is there goes to it whole. */
async function keepStroke(press: PointerEvent): Promise<void> {
  const hand = keepHand(press)
  press.preventDefault()
  press.stopImmediatePropagation()
  await pageThere()
  hand.letGo()
  const page = document.elementFromPoint(press.clientX, press.clientY)
  for (const each of [press, ...hand.since]) page?.dispatchEvent(new PointerEvent(each.type, each))
}

/** Also for a page whose code is still on its way. Somebody waits for it: a turn ends at once. */
export async function pageThere(): Promise<void> {
  while (isPageComing() || arePartsLoading()) {
    landPages()
    await nextFrame()
  }
}

/** An input method on a busy computer keeps letters for so long, and no key of theirs is heard before. */
const METHOD_KEEPS_MS = 250

/** Whoever closes the window right after a press and a word means both. Null when all of it has come where it was meant. */
export function inputArrives(): Promise<unknown> | null {
  const isThere = () => queue.length === 0 && !haveLettersToWait()
  const isWritten = isEditableTarget(document.activeElement)
  return isThere() && !isWritten ? null : arrive(isThere)
}

async function arrive(isThere: () => boolean): Promise<void> {
  await waitUntil(isThere, COMES_WITHIN_MS)
  let typed: string | null
  do {
    typed = writing.typed
    await pause(METHOD_KEEPS_MS)
  } while (writing.typed !== typed)
}

const TAP_PX = 10

/** These follow the pointer by themselves, and answer no click. */
const FOLLOWS_HAND = '[data-timetable], [data-ink-surface], [data-paper-pad]'

/** A finger may have come to catch the leaf. Only once it lifts as a tap the page lands, and all of the tap goes there. */
function touched(press: PointerEvent): void {
  const { pointerId, target, clientX, clientY } = press
  const listening = new AbortController()
  const options = { capture: true, signal: listening.signal }
  // Nothing of the old page is painted or moved.
  const follows = target instanceof Element && target.closest(FOLLOWS_HAND)
  if (follows) follows.addEventListener('pointerdown', (event) => event.stopPropagation(), { ...options, once: true })
  const lifted = (event: PointerEvent) => {
    if (event.pointerId !== pointerId || !event.isTrusted) return
    listening.abort()
    const moved = Math.hypot(event.clientX - clientX, event.clientY - clientY)
    if (event.type !== 'pointerup' || moved > TAP_PX) return
    landPages()
    // The browser brings its click.
    const there = document.elementFromPoint(clientX, clientY)
    if (there?.closest(FOLLOWS_HAND))
      for (const each of [press, event]) there.dispatchEvent(pointerEvent(each.type, each))
  }
  addEventListener('pointerup', lifted, options)
  addEventListener('pointercancel', lifted, options)
}

/** A press, a key that leads on the page, or a page that was asked for after one. */
interface Kept {
  /** When the person did it. */
  readonly at: number
  /** That press does no more than this one. */
  isRepeatedBy?(press: PointerEvent): boolean
  /** The letters typed from now on are no more its own. */
  close(): void
  /** They are again. What was sent meanwhile may have taken the field along. */
  listen(): Promise<void> | void
  /** To what lies there now, with the letters typed since. */
  send(): Promise<void> | void
}

/** Keeps a press until the page is there that it means. */
function keepPress(press: PointerEvent, hand: Hand): Kept {
  const listen = takePress(press)
  const isAt = (event: MouseEvent) => !movedBeyond(handOf(press), handOf(event), DOUBLE_PRESS.px)
  const isDrag = () => !hand.since.every(isAt)
  const words = keepWords()
  return {
    at: clockTimeOf(press),
    ...words,
    isRepeatedBy: (next) =>
      !words.hasAny() && !isDrag() && isAt(next) && next.timeStamp - press.timeStamp > DOUBLE_PRESS.ms,
    async send() {
      const under = ({ clientX, clientY } = placeNow(press)) => document.elementFromPoint(clientX, clientY)
      if (under()?.closest(`[${TAKES_WHOLE_SYLLABLES}]`)) await wholeSyllable()
      const at = placeNow(press)
      // Past a panel that was asked for before the press.
      const to = under(at)
      offerLetters(PRESS_OPENS)
      // The window has another shape by now, and nothing lies there.
      if (!to) return words.refuse()
      const first = tap
      tap = tapOn(to, press)
      tap.ended = press.timeStamp
      const isDone =
        first !== null && isSecond(press, first, first.ended) && (!areSame(tap.on, first.on) || takesOne(tap.on))
      leaveTextFor(to, press.button)
      const isHeld = hand.letGo()
      passedTo = null
      const focuses = flushSync(() => {
        if (isDone) return false
        const isPressed = pressDown(to, press, at)
        // A panel that it has closed may have passed it on. Whatever has begun with it has to hear its end.
        const on = passedTo ?? to
        const heard = on.isConnected ? on : document.documentElement
        for (const each of hand.since) heard.dispatchEvent(pointerEvent(each.type, each, placeNow(each)))
        if (!isHeld) {
          on.dispatchEvent(mouseEvent('mouseup', press, { ...at, buttons: 0 }))
          if (!isDrag()) on.dispatchEvent(mouseEvent('click', press, { ...at, buttons: 0 }))
        }
        return isPressed
      })
      if (isHeld && !passedTo) liftFrom(to, press, listen)
      await words.goOn(() => focuses && to.closest<HTMLElement>(FOCUSABLE)?.focus())
    },
  }
}

/** True for a key that leads on the page that is coming, and waits for it as a press does. */
export function keyWaits(event: KeyboardEvent): boolean {
  if (!event.isTrusted) return false
  askOthers(!document.documentElement.matches(':hover'))
  const isComing = () => hasToWait(document.querySelector('[data-page-kind]'))
  if (isComing()) landPages()
  if (!isComing()) return false
  event.preventDefault()
  leadWhenThere(() => pressKey(document.body, event), clockTimeOf(event))
  return true
}

/** Once the page is there, `lead` opens a text for the letters from now on. */
export function leadWhenThere(lead: () => void, at = Date.now()): void {
  const words = keepWords()
  const send = () => {
    offerLetters(PRESS_OPENS)
    flushSync(lead)
    return words.goOn()
  }
  void sendInOrder([...queue, { at, ...words, send }])
}

/** While the window glides, only the place on the screen is sure. */
const placeNow = (event: MouseEvent) => ({ clientX: event.screenX - screenX, clientY: event.screenY - screenY })

/**
 * Runs a command that another window gave at that time. Letters that were typed behind it may come first: they are no part of the text before,
 * and go where it leads.
 */
export async function inOrder<Result>(at: number, run: () => Promise<Result>): Promise<Result> {
  // So may presses, which have letters of their own: they wait for what it brings.
  const behind = queue.filter((each) => each.at > at)
  if (!behind.length) offerLetters()
  const typed = behind.length ? null : takeBackSince(at)
  queue = queue.filter((each) => each.at <= at)
  const running = run()
  queue = [...queue, ...behind]
  const result = await running
  if (!typed || typed.putBack() || beginAhead(typed.words)) return result
  await wholeSyllable()
  // What was typed meanwhile comes behind them.
  const since = takeBackSince(at)?.words ?? ''
  typeOn(typed.putBack() ? since : typed.words + since)
  return result
}

/** Where the last press went that was not for what it hit. */
let passedTo: Element | null = null

/** The browser sends the rest of a press to where it began, if that is still there: all of it goes to what lies there now. */
export function redirect(press: PointerEvent, to: Element): void {
  passedTo = to
  const listen = takePress(press)
  if (pressDown(to, press)) {
    to.closest<HTMLElement>(FOCUSABLE)?.focus()
    const caret = document.caretPositionFromPoint?.(press.clientX, press.clientY)
    const field = to as HTMLInputElement
    if (caret?.offsetNode === to && typeof field.selectionStart === 'number')
      field.setSelectionRange(caret.offset, caret.offset)
  }
  liftFrom(to, press, listen)
}

/** The rest of a press that has begun there, which may lie elsewhere by now. */
function liftFrom(to: Element, press: PointerEvent, listen: ReturnType<typeof takePress>): void {
  listen('pointerup', (event) => {
    const { target } = event
    if (!(target instanceof Element)) return
    target.dispatchEvent(mouseEvent('mouseup', event))
    const rests = !movedBeyond(handOf(press), handOf(event), DOUBLE_PRESS.px)
    if (rests || to.contains(target)) to.dispatchEvent(mouseEvent('click', event))
  })
}

/** As from the browser: a pointer that the page has taken, for a stroke say, presses nothing. True when the focus follows. */
const pressDown = (to: Element, press: PointerEvent, at?: MouseEventInit) =>
  to.dispatchEvent(pointerEvent('pointerdown', press, at)) && to.dispatchEvent(mouseEvent('mousedown', press, at))

/** Nothing on the page hears of the press any more. What is answered listens until the next one. */
export function takePress(press: PointerEvent) {
  held = null
  const rest = new AbortController()
  const listen = (type: string, handle: (event: MouseEvent) => void, capture = false) =>
    addEventListener(type, (event) => event.isTrusted && handle(event as MouseEvent), { capture, signal: rest.signal })
  press.stopImmediatePropagation()
  // The browser sends no mouse events of its own then, and leaves the focus where it is.
  press.preventDefault()
  // The browser's own sliders follow a finger by these.
  addEventListener('touchstart', (event) => event.preventDefault(), {
    capture: true,
    passive: false,
    signal: rest.signal,
  })
  for (const type of ['click', 'dblclick', 'contextmenu']) listen(type, drop, true)
  listen('pointerdown', (event) => event !== press && rest.abort(), true)
  return listen
}

const FOCUSABLE = 'input, textarea, select, button, a[href], [tabindex], [contenteditable]'

function pointerEvent(type: string, press: PointerEvent, changed?: MouseEventInit): PointerEvent {
  const { pointerId, pointerType, isPrimary, pressure, tiltX, tiltY } = press
  const pointer = { pointerId, pointerType, isPrimary, pressure, tiltX, tiltY }
  return new PointerEvent(type, { ...initOf(press), ...pointer, detail: 0, ...changed })
}

const mouseEvent = (type: string, event: MouseEvent, changed?: MouseEventInit) =>
  new MouseEvent(type, { ...initOf(event), ...changed })

function initOf(event: MouseEvent): MouseEventInit {
  const { clientX, clientY, screenX, screenY, button, buttons, ctrlKey, shiftKey, altKey, metaKey } = event
  const place = { clientX, clientY, screenX, screenY, view: window, detail: 1 }
  const held = { button, buttons, ctrlKey, shiftKey, altKey, metaKey }
  return { ...place, ...held, bubbles: true, cancelable: true, composed: true }
}
