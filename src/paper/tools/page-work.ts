// Moving, skipping, restoring and changing a day's page in the open planner: each is one undo step and an entry of the journal,
// and says what it did.

import { applyEntry, writeChanges } from '../../core/journal/apply.ts'
import {
  entryFaceChoice,
  type EntryState,
  isJournalOp,
  type JournalOp,
  type PageWork,
} from '../../core/journal/entry.ts'
import { journalRows } from '../../core/journal/journal.ts'
import { nextVisibleDay } from '../../core/page-plan/hidden-days.ts'
import { dayHasWriting } from '../../core/page-plan/written-days.ts'
import { pageKindName } from '../../core/page-plan/kind-names.ts'
import { redateText as text } from '../../core/page-work/redate-texts.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { stepLabels } from '../../store/history/step-label.ts'
import { currentJournal, markEntry, recordEntry } from '../../store/journal/keeper.ts'
import { isEditable } from '../../store/kernel.ts'
import { activePlanner } from '../../store/nav/nav-store.ts'
import { movePageTo, openDay } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { formFactor } from '../../ui/state/device.ts'
import { finishWriting } from './open-date-menu.ts'
import { tellStep } from './tell-step.ts'

const journalLabel = stepLabels({
  'undo.redate': ['날짜 옮기기 되돌리기', 'Undo Moving the Date'],
  'redo.redate': ['날짜 옮기기 다시 하기', 'Redo Moving the Date'],
  'undo.skip': ['날 생략하기 되돌리기', 'Undo Skipping the Day'],
  'redo.skip': ['날 생략하기 다시 하기', 'Redo Skipping the Day'],
  'undo.restore': ['날 되살리기 되돌리기', 'Undo Restoring the Day'],
  'redo.restore': ['날 되살리기 다시 하기', 'Redo Restoring the Day'],
  'undo.swap': ['속지 바꾸기 되돌리기', 'Undo Changing the Page Type'],
  'redo.swap': ['속지 바꾸기 다시 하기', 'Redo Changing the Page Type'],
})

// Each answers whether the step happened.

export function redatePage(from: DayKey, to: DayKey, follow: boolean): boolean {
  finishWriting()
  const move = () => journalled({ op: 'redate', from, to }, follow, () => plannerStore.redate(from, to))
  return follow ? turning(from, to, move) : move()
}

export function skipDayWithJournal(day: DayKey, follow = false): boolean {
  finishWriting()
  const shown = (step: 1 | -1) => nextVisibleDay(plannerStore.getState().data, activePlanner(), day, step)
  const to = shown(1) ?? shown(-1) ?? day
  const skip = () => journalled({ op: 'skip', from: day, to }, follow, () => plannerStore.skipDay(day))
  return follow ? turning(day, to, skip) : skip()
}

export function restoreDayWithJournal(day: DayKey, follow = false): boolean {
  finishWriting()
  const done = journalled({ op: 'restore', from: day, to: day }, follow, () => plannerStore.restoreDay(day))
  if (done && follow) openDay(day)
  return done
}

export function swapPageWithJournal(day: DayKey, choice: string): boolean {
  finishWriting()
  return journalled({ op: 'swap', from: day, to: day }, false, () => plannerStore.swapPage(day, choice), choice)
}

/** For the answer to a question, during which another device may have changed the day. */
export function sayIfRefused(done: boolean): void {
  if (!done) showInfo(text('changedMeanwhile'))
}

/** Undoes the newest entry that is in effect, or redoes the one that was undone last. */
export function runRecentEntry(id: string, way: 'undo' | 'redo'): boolean {
  finishWriting()
  const journal = currentJournal()
  const row = journal && journalRows(journal).find(({ entry }) => entry.id === id)
  const state = plannerStore.getState()
  if (row?.action !== way || !isEditable(state)) return false
  const { op, from, to } = row.entry
  if (!isJournalOp(op)) return false

  const undo = way === 'undo'
  const applied = applyEntry(state.data, row.entry, undo)
  if (applied.outcome !== 'changed') {
    if (applied.outcome === 'already') markEntry(id, undo ? 'undone' : 'done')
    showInfo(text(applied.outcome === 'occupied' && op !== 'redate' ? 'inTheWay' : applied.outcome))
    return applied.outcome === 'already'
  }
  plannerStore.stepEdit(journalLabel(`${way}.${op}`), (data) => writeChanges(data, state.data, applied.data))
  const [undone, done] = [arrival(id, 'undone', from), arrival(id, 'done', to)]
  const [forth, back] = undo ? [undone, done] : [done, undone]
  const said = undo
    ? text(`undone.${op}`, { day: dayLabel(from) })
    : doneText({ op, from, to }, entryFaceChoice(row.entry))
  const moved = undo ? text('keptOn', { day: dayLabel(to) }) : text('keptBackOn', { day: dayLabel(from) })
  const kept = applied.kept ? ` ${op === 'redate' ? moved : text('kept')}` : ''
  finishStep({ undo: back, redo: forth }, said + kept, !undo && op !== 'restore')
  forth()
  return true
}

function journalled(work: PageWork, follow: boolean, step: () => boolean, choice = ''): boolean {
  const before = plannerStore.getState()
  if (!isEditable(before) || !step()) return false
  const id = recordEntry(work, before.data, plannerStore.getState().data)
  const [back, forth] = [arrival(id, 'undone', follow ? work.from : null), arrival(id, 'done', follow ? work.to : null)]
  const undo = () => {
    back()
    // The notice was answered after more had been written on the moved page.
    if (work.op === 'redate' && dayHasWriting(plannerStore.getState().data, work.to))
      showInfo(text('keptOn', { day: dayLabel(work.to) }))
  }
  finishStep({ undo, redo: forth }, doneText(work, choice), work.op !== 'restore')
  return true
}

function arrival(entry: string | null, state: EntryState, day: DayKey | null): () => void {
  return () => {
    if (entry) markEntry(entry, state)
    if (day) openDay(day)
  }
}

/** The effects hang on the step itself, so that every way of undoing keeps the journal right. */
function finishStep(effect: { undo(): void; redo(): void }, said: string, namesKey: boolean): void {
  plannerStore.addCrossEffect(effect)
  tellStep(said, namesKey)
}

function doneText({ op, from, to }: PageWork, choice: string): string {
  const day = dayLabel(from)
  const texts: Record<JournalOp, () => string> = {
    redate: () => text('moved', { from: day, to: dayLabel(to) }),
    skip: () => text('skipped', { day }),
    restore: () => text('restored', { day }),
    swap: () => datePageText('swapped', { date: day, to: pageKindName(choice) }),
  }
  return texts[op]()
}

function turning(from: DayKey, to: DayKey, step: () => boolean): boolean {
  if (formFactor() !== 'tablet') return movePageTo(from, to, step)
  const done = step()
  if (done) openDay(to)
  return done
}
