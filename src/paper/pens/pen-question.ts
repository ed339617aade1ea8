// What becomes of the past of a pen whose name or colour was changed: the question that waits for its answer in the planner window.
import { create } from 'zustand'
import type { PenPendingChange } from '../../core/pens/new-pen.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { choosePen } from '../../ui/state/tool.ts'

export interface PenQuestion {
  readonly pen: number
  readonly change: PenPendingChange
  /** The person may be writing by now: it takes no key. */
  readonly isLate?: true
}

/** It stays while somebody in a hurry goes on with the next pen. */
export const usePenQuestion = create<{ readonly question: PenQuestion | null }>(() => ({ question: null }))
export const ask = (question: PenQuestion | null) => usePenQuestion.setState({ question })
export const openQuestion = () => usePenQuestion.getState().question

/** Whoever leaves the question without an answer has changed the pen all the same: the past stays as it is. */
export function answer(scope: 'forward' | 'all' = 'forward'): void {
  const question = openQuestion()
  if (!question) return
  ask(null)
  const { pen, change } = question
  const { category, tool } = sharedStore.getState()
  const next = plannerStore.editPen(pen, change, scope)
  if (next !== pen && category === pen && tool === 'pen') choosePen(next)
}

const late: PenQuestion[] = []
let follows = false

/** For a pen that was changed in the settings, which have closed without an answer: the editor of the pen comes with the question. */
export function askLater(pen: number, change: PenPendingChange): void {
  late.push({ pen, change, isLate: true })
  if (!follows) {
    overlayStore.subscribe(({ pen: shown }) => shown || queueMicrotask(askNext))
    plannerStore.beforeLeaving(() => {
      answer()
      for (const question of late.splice(0)) {
        ask(question)
        answer()
      }
    })
  }
  follows = true
  askNext()
}

function askNext(): void {
  if (openQuestion() || overlayStore.getState().pen) return
  const next = late.shift()
  if (!next) return
  ask(next)
  overlayStore.setState({ dday: null, pen: { id: next.pen, anchorY: null } })
}
