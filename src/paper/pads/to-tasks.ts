// A pad's lines become tasks: which day takes them, the question before it, and the notice after it.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { pageHasInk } from '../../core/inserts/attachments.ts'
import { seenDayOfView } from '../../core/pads/on-page.ts'
import { dayOfPlace } from '../../core/pads/paper-page.ts'
import { paperPadText } from '../../core/pads/paper-texts.ts'
import { normalizePad, padNamespaceOf } from '../../core/pads/records.ts'
import { padText } from '../../core/pads/texts.ts'
import { taskLineCount, type ToTasksPlan } from '../../core/pads/to-tasks.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { taskFitMode } from '../../store/device/task-fit.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { tasksInSight } from '../tasks/row-editing.ts'
import { tellUndoable } from './notices.ts'
import { pageViewNow } from './page-in-front.ts'
import type { PaperItemRef } from './selection.ts'
import { dropPadWriting, recordOf } from './writing.ts'

export interface ToTasksRequest {
  readonly bookId: string
  readonly id: string
  /** On the memo board a pad without a day of its own goes to today, elsewhere to the day that is open. */
  readonly from?: string
  readonly choice?: 'each' | 'one'
}

export function applyToTasksRequest(
  { bookId, id, from, choice }: ToTasksRequest,
  shown = pageViewNow(),
): ToTasksPlan | null {
  const ns = padNamespaceOf(plannerStore.getState().data, id)
  const pad = ns === null ? null : ({ kind: 'pad', bookId, ns, id } as const)
  const record = pad && recordOf(pad)
  if (!record) return null
  dropPadWriting(pad)
  const today = todayKey()
  const seen = from === 'board' ? today : seenDayOfView(shown, today)
  const day = dayOfPlace(normalizePad(record).at) ?? seen
  const plan = plannerStore.pads.toTasks(bookId, pad.ns, id, day, { choice, mode: taskFitMode() })
  if (plan && !plan.disabled && plan.notice.key !== 'toTasksNoRow')
    tellUndoable(noticeOf(plan, day), 'checkmark', plan.notice.key === 'toTasksDone')
  else if (plan) showInfo(noticeOf(plan, day))
  return plan
}

/** Names the day whose list takes them where another page is open. */
function noticeOf(plan: ToTasksPlan, day: DayKey): string {
  if (plan.disabled === 'skipped') return padText('toTasksSkipped')
  if (plan.disabled) return paperPadText(`toTasks.${plan.disabled}`)
  const { notice } = plan
  if (notice.key === 'toTasksNoRow') return paperPadText('toTasks.noRow')
  if (notice.key === 'toTasksPartial') return padText('toTasksPartial', { n: notice.n })
  const { n } = notice
  return document.querySelector(tasksInSight(day))
    ? padText('toTasksDone', { n })
    : padText('toTasksOn', { n, date: dayLabel(day) })
}

export interface ToTasksQuestion {
  readonly pad: PaperItemRef
  readonly lines: number
  /** Handwriting goes with the pad. */
  readonly hasInk: boolean
}

export const toTasksQuestionStore = createStore<{ readonly question: ToTasksQuestion | null }>(() => ({
  question: null,
}))

export const useToTasksQuestion = () => useStore(toTasksQuestionStore, ({ question }) => question)
export const closeToTasksQuestion = (): void => toTasksQuestionStore.setState({ question: null })

/** Without handwriting one line needs no question, nor does a pad on the desk of a touch form, whose toast takes it back. */
export function askToTasks(pad: PaperItemRef): void {
  endEdit()
  const { text, where } = normalizePad(recordOf(pad) ?? {})
  const lines = taskLineCount(text)
  if (lines === 0) return
  const hasInk = pageHasInk(plannerStore.getState().data, `p:${pad.id}`)
  if (hasInk || (lines > 1 && !(where === 'desk' && isTouchForm())))
    toTasksQuestionStore.setState({ question: { pad, lines, hasInk } })
  else applyToTasksRequest(pad)
}
