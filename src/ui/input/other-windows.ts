// What was pressed in another window before the hand came to the planner. That window may hear of it later than the planner of the next press, and
// what it says then is on its way for a while. So the planner asks the window that the hand has left, which answers once it has said all.
import type { BusService } from '../../bridge/members/bus.ts'
import { BESIDE_LETTERS } from '../state/editing.ts'
import { isLetterKey } from './key-code.ts'
import { pressKey, pressTyped } from './keyboard.ts'
import { hasPlaceForWord, keepFirst, takeFirst, tellWhoTypesOn } from './still-writing.ts'
import { HAS_WORDS, isNobodys, isReadyField, restAgain } from './type-ahead.ts'

const ASKED = 'input.asked'
const ANSWERED = 'input.answered'
const LIFTED = 'input.lifted'

/** A window that is busy for longer, or has crashed, holds up no more than the one press. */
const ANSWERS_WITHIN_MS = 3000

/** The last visit of the hand to another window, by its view and the time. Nothing but a cookie is seen in all windows at once. */
const lastVisit = () => /hand=([\w.]*)/.exec(document.cookie)?.[1] ?? ''
const visit = (where: string) => void (document.cookie = `hand=${where}; SameSite=Strict`)

export function answerPlanner(bus: BusService, view: string): void {
  document.documentElement.addEventListener('pointerenter', () => visit(`${view}.${Date.now()}`))
  addEventListener('pointerup', () => bus.post({ type: LIFTED }), true)
  bus.on(({ type, payload, at }) => void (type === ASKED && payload === view && bus.post({ type: ANSWERED, at: at! })))
  addEventListener('pagehide', () => {
    if (lastVisit().startsWith(`${view}.`)) visit('')
    bus.post({ type: ANSWERED })
  })
}

let planner: BusService | null = null

/** The visit that was asked about last, and one about which nothing was answered in time. */
let [asked, silent] = ['', '']

/** The question that has no answer yet. */
let due: { readonly view: string; readonly at: number } | null = null

export const isAnswerDue = (): boolean => due !== null

/** Once for each visit, or again while the hand `isThere`. */
export function askOthers(isThere = false): void {
  const left = planner && lastVisit()
  if (!left || left === silent || (left === asked && !isThere)) return
  asked = left
  const question = { view: left.split('.')[0]!, at: Date.now() }
  due = question
  planner!.post({ type: ASKED, payload: question.view, at: question.at })
  const giveUp = () => {
    if (due !== question) return
    silent = left
    settle()
  }
  setTimeout(giveUp, ANSWERS_WITHIN_MS)
}

function settle(): void {
  due = null
  pressKept()
}

export function followOthers(bus: BusService): void {
  planner = bus
  // What was pressed before this window was there has led to it, and that of the last start may be gone.
  visit('')
  bus.on(({ type, at = due?.at, from }) => {
    // The keys are still here, also where that press did nothing.
    if (type === LIFTED) tellWhoTypesOn()
    if (type === ANSWERED && from === due?.view && at === due?.at) settle()
  })
  const { documentElement } = document
  // On a calm computer the answer is there long before the hand presses.
  documentElement.addEventListener('pointerenter', ({ pointerType }) => pointerType !== 'touch' && askOthers())
  const keep = (event: KeyboardEvent) => {
    if (!event.isTrusted || !mayBeKept(event)) return
    askOthers(!documentElement.matches(':hover'))
    if (due) keepLetter(event)
  }
  addEventListener('keydown', keep, true)
}

/** Letters that may be for something to write in that was asked for in another window. */
let kept: readonly KeyboardEvent[] = []

const mayBeKept = (event: KeyboardEvent): boolean =>
  isReadyField(event.target) &&
  (kept.length > 0
    ? isLetterKey(event) || BESIDE_LETTERS.includes(event.key)
    : isLetterKey(event) && isNobodys(event.target as HTMLElement))

/** They stay in the field that has the keys while nothing is written. It goes along to what opens. */
function keepLetter(event: KeyboardEvent): void {
  event.stopImmediatePropagation()
  keepFirst()
  kept = [...kept, event]
  ;(event.target as HTMLElement).dataset.waitingField = HAS_WORDS
}

/** Where nothing has opened they are commands, or words that go nowhere. A word that has a place to begin at takes them as they stand. */
function pressKept(): void {
  const keys = kept
  kept = []
  if (!keys.length) return
  const field = keys[0]!.target as HTMLTextAreaElement
  const isIn = hasPlaceForWord() && isReadyField(field)
  if (!isIn && !restAgain(field)) return void takeFirst()
  for (const pressed of keys) {
    const { key, code, shiftKey } = pressed
    if (isIn) pressTyped(pressed)
    else pressKey(document.activeElement ?? document.body, { key, code, keyCode: 0, shiftKey })
  }
}
