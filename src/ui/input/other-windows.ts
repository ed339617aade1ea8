// What was pressed in another window before the hand came to the planner. That window may hear of it later than the planner of the next press, and
// what it says then is on its way for a while. So the planner asks the window that the hand has left, which answers once it has said all.
import type { BusService } from '../../bridge/members/bus.ts'

const ASKED = 'input.asked'
const ANSWERED = 'input.answered'

/** A window that is busy for longer, or has crashed, holds up no more than the one press. */
const ANSWERS_WITHIN_MS = 3000

/** The last visit of the hand to another window, by its view and the time. Nothing but a cookie is seen in all windows at once. */
const lastVisit = () => /hand=([\w.]*)/.exec(document.cookie)?.[1] ?? ''
const visit = (where: string) => void (document.cookie = `hand=${where}; SameSite=Strict`)

export function answerPlanner(bus: BusService, view: string): void {
  document.documentElement.addEventListener('pointerenter', () => visit(`${view}.${Date.now()}`))
  bus.on(({ type, payload, at }) => void (type === ASKED && payload === view && bus.post({ type: ANSWERED, at: at! })))
  addEventListener('pagehide', () => {
    if (lastVisit().startsWith(`${view}.`)) visit('')
    bus.post({ type: ANSWERED })
  })
}

let planner: BusService | null = null

/** The visit that was asked about last. */
let asked = ''

/** The question that has no answer yet. */
let due: { readonly view: string; readonly at: number } | null = null

export const isAnswerDue = (): boolean => due !== null

/** Once for each visit. */
export function askOthers(): void {
  const left = planner && lastVisit()
  if (!left || left === asked) return
  asked = left
  const question = { view: left.split('.')[0]!, at: Date.now() }
  due = question
  planner!.post({ type: ASKED, payload: question.view, at: question.at })
  setTimeout(() => due === question && (due = null), ANSWERS_WITHIN_MS)
}

export function followOthers(bus: BusService): void {
  planner = bus
  // What was pressed before this window was there has led to it, and that of the last start may be gone.
  visit('')
  bus.on(({ type, at = due?.at, from }) => {
    if (type === ANSWERED && from === due?.view && at === due?.at) due = null
  })
  // On a calm computer the answer is there long before the hand presses.
  const come = ({ pointerType }: PointerEvent) => pointerType !== 'touch' && askOthers()
  document.documentElement.addEventListener('pointerenter', come)
}
