// What becomes of the past of pens whose name or colour was changed: the questions that wait for their answers in the planner window.
import { create } from 'zustand'
import { mergePendingPenChange, type PenPendingChange } from '../../core/pens/new-pen.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { isAtWork, yieldToPage } from '../../ui/overlays/unasked.ts'
import { editStore } from '../../ui/state/editing.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { choosePen } from '../../ui/state/tool.ts'
import { keepPenChanges, takeKeptPenChanges } from './kept-changes.ts'

export interface PenQuestion {
  readonly pen: number
  readonly change: PenPendingChange
}

/** Somebody in a hurry goes on with the next pen: each is asked until it is answered. */
export const usePenQuestions = create<{ readonly waiting: readonly PenQuestion[] }>(() => ({ waiting: [] }))
const waiting = () => usePenQuestions.getState().waiting

export const changeOf = (pen: number): PenPendingChange | null =>
  waiting().find((question) => question.pen === pen)?.change ?? null

let follows = false

/** Without a change there is nothing to ask. */
export function ask(pen: number, change: PenPendingChange | null): void {
  const others = waiting().filter((question) => question.pen !== pen)
  usePenQuestions.setState({ waiting: change ? [...others, { pen, change }] : others })
  const changes = Object.fromEntries(waiting().map((question) => [question.pen, question.change]))
  keepPenChanges('planner', plannerStore.getState().dataOf, changes)
  if (follows) return
  follows = true
  overlayStore.subscribe(() => queueMicrotask(askNext))
  plannerStore.beforeLeaving(answerAll)
}

/** Whoever leaves the question without an answer has changed the pen all the same: the past stays as it is. */
export function answer(pen: number, scope: 'forward' | 'all' = 'forward'): void {
  const change = changeOf(pen)
  if (!change) return
  ask(pen, null)
  const { category, tool } = sharedStore.getState()
  const next = plannerStore.editPen(pen, change, scope)
  if (next !== pen && category === pen && tool === 'pen') choosePen(next)
}

/** As the planner closes nobody answers any more. */
export const answerAll = (): void => waiting().forEach(({ pen }) => answer(pen))

/** For a pen that was changed in the settings, which have closed without an answer. */
export function askLater(pen: number, change: PenPendingChange): void {
  ask(pen, change)
  askNext()
}

/** What had no answer when the program ended all at once. */
export function askAnew(): () => void {
  const asked = new Set<string>()
  const look = () => {
    const { dataOf: book, data } = plannerStore.getState()
    // Later they are those of this run.
    if (book === null || asked.has(book)) return
    asked.add(book)
    const kept = takeKeptPenChanges(book)
    for (const pen of data.prefs.categories) {
      const patch = mergePendingPenChange(pen, null, kept[pen.id] ?? {})
      if (patch) sendCommand('cat.edit', { id: pen.id, patch: { ...patch }, scope: 'ask', book })
    }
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
  const { categories } = plannerStore.getState().data.prefs
  const next = waiting().find((question) => categories.some(({ id }) => id === question.pen))
  if (!next || pen || dday || page) return
  if (isAtWork() || editStore.getState().key !== null) return void (retry = setTimeout(askNext, ASK_AGAIN_MS))
  const editor = { id: next.pen, anchorY: null, isLate: true } as const
  yieldToPage({ isOpen: () => overlayStore.getState().pen === editor, putOff: () => putOff(next) })
  overlayStore.setState({ pen: editor })
}

/** As its editor closes it would be answered. */
function putOff({ pen, change }: PenQuestion): void {
  ask(pen, null)
  overlayStore.getState().close()
  ask(pen, change)
}
