// What becomes of the past of pens whose name or colour was changed: the questions that wait for their answers in the planner window.
import { create } from 'zustand'
import { mergePendingPenChange, type PenPendingChange } from '../../core/pens/new-pen.ts'
import { isPenUsed } from '../../core/pens/pen-sets.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockedNow } from '../../store/shared/lock.ts'
import { setSharedStore, sharedStore } from '../../store/shared/view-state.ts'
import { isAtWork, yieldToPage } from '../../ui/overlays/unasked.ts'
import { editStore } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { tellStep } from '../tools/tell-step.ts'
import { keepPenChanges, keptPenChanges } from './kept-changes.ts'

export interface PenQuestion {
  readonly pen: number
  readonly change: PenPendingChange
}

/** Somebody in a hurry goes on with the next pen: each is asked until it is answered. */
export const usePenQuestions = create<{ readonly waiting: readonly PenQuestion[] }>(() => ({ waiting: [] }))
const waiting = () => usePenQuestions.getState().waiting

/** The pen of another may have been deleted meanwhile. */
export const nextQuestion = (): PenQuestion | undefined => {
  const { categories } = plannerStore.getState().data.prefs
  return waiting().find((question) => categories.some(({ id }) => id === question.pen))
}

export const changeOf = (pen: number): PenPendingChange | null =>
  waiting().find((question) => question.pen === pen)?.change ?? null

/** After a sudden end they are asked anew, and so is the one that a name will bring which is still being typed. */
export function holdQuestions(...typed: readonly PenQuestion[]): void {
  const changes = Object.fromEntries([...waiting(), ...typed].map(({ pen, change }) => [pen, change]))
  keepPenChanges(plannerStore.getState().dataOf, changes)
}

let follows = false

/** Without a change there is nothing to ask, and an editor that came for its question goes with it. */
export function ask(pen: number, change: PenPendingChange | null): void {
  const others = waiting().filter((question) => question.pen !== pen)
  usePenQuestions.setState({ waiting: change ? [...others, { pen, change }] : others })
  holdQuestions()
  const { pen: editor, close } = overlayStore.getState()
  if (!change && editor?.isLate && editor.id === pen) close()
  if (follows) return
  follows = true
  overlayStore.subscribe(() => queueMicrotask(askNext))
  plannerStore.beforeLeaving(answerAll)
}

/** What is changed last counts, here or in the settings. A pen without a past, or that is as it was before, asks nothing. */
export function changeAndAsk(id: number, patch: PenPendingChange): void {
  const { data } = plannerStore.getState()
  const pen = data.prefs.categories.find((other) => other.id === id)
  const change = pen ? mergePendingPenChange(pen, changeOf(id), patch) : null
  if (isPenUsed(data, id)) ask(id, change)
  else answer(id, 'all', change)
}

export function answer(pen: number, scope: 'forward' | 'all' = 'forward', change = changeOf(pen)): number {
  ask(pen, null)
  if (!change) return pen
  const next = plannerStore.editPen(pen, change, scope)
  // The palette goes on with the pen that took the place of the chosen one.
  const { category, penAuto } = sharedStore.getState()
  if (next !== pen && category === pen) setSharedStore({ category: next, penAuto })
  return next
}

/** Whoever leaves the question without an answer has changed the pen all the same: the past stays as it is, and they are told so. */
export function leaveUnanswered(pen: number): void {
  const change = changeOf(pen)
  if (!change) return
  const { categories } = plannerStore.getState().data.prefs
  const name = change.name ?? categories.find(({ id }) => id === pen)?.name ?? ''
  answer(pen)
  tellStep(translate('‘{name}’ 형광펜을 앞으로만 바꿨어요. 이미 칠한 칸 · 할 일은 예전 그대로예요.', { name }))
}

/** As the planner closes nobody answers any more. */
export const answerAll = (): void => waiting().forEach(({ pen }) => void answer(pen))

/** The settings have closed without an answer. */
export const askHere = (): void => (lockedNow() ? answerAll() : askNext())

/** What had no answer when the program ended all at once. */
export function askAnew(): () => void {
  const asked = new Set<string>()
  const look = () => {
    const { dataOf: book } = plannerStore.getState()
    // Later they are those of this run.
    if (book === null || asked.has(book)) return
    asked.add(book)
    for (const [pen, change] of Object.entries(keptPenChanges(book))) changeAndAsk(Number(pen), change)
    askHere()
  }
  look()
  return plannerStore.subscribe(look)
}

const ASK_AGAIN_MS = 500
let retry: ReturnType<typeof setTimeout> | undefined

/** The editor of a pen comes with the question that nobody has seen there, once no other panel lies open and nobody writes. */
function askNext(): void {
  clearTimeout(retry)
  const { pen, dday, page } = overlayStore.getState()
  const next = nextQuestion()
  if (!next || pen || dday || page) return
  if (isAtWork() || editStore.getState().key !== null) return void (retry = setTimeout(askNext, ASK_AGAIN_MS))
  const editor = { id: next.pen, anchorY: null, isLate: true } as const
  yieldToPage({ isOpen: () => overlayStore.getState().pen === editor, putOff: () => putOff(next) })
  overlayStore.setState({ pen: editor })
}

/** As its editor closes it would be answered. */
function putOff({ pen, change }: PenQuestion): void {
  ask(pen, null)
  ask(pen, change)
}
