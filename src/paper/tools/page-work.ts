// Moving, skipping, restoring and changing a day's page in the open planner, and deleting an inserted one: each is one undo step and an
// entry of the journal, and says what it did.

import { applyEntry, writeChanges } from '../../core/journal/apply.ts'
import {
  deletedPage,
  entryFaceChoice,
  type EntryState,
  isJournalOp,
  type JournalOp,
  type PageWork,
} from '../../core/journal/entry.ts'
import { journalRows } from '../../core/journal/journal.ts'
import { writtenBeside } from '../../core/edits/redate.ts'
import { findInsertPage, insertPageWritten } from '../../core/inserts/pages.ts'
import { shownChoice, swapPageCheck } from '../../core/page-plan/faces.ts'
import { nextVisibleDay } from '../../core/page-plan/hidden-days.ts'
import { pageKeyFirstDay } from '../../core/page-plan/page-keys.ts'
import { pageKindName } from '../../core/page-plan/kind-names.ts'
import { redateText as text } from '../../core/page-work/redate-texts.ts'
import { carriedText, swapQuestion } from '../../core/page-work/sentences.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import type { DayKey, PlannerData } from '../../core/records/types.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { stepLabels } from '../../store/history/step-label.ts'
import { currentJournal, markEntry, recordEntry } from '../../store/journal/keeper.ts'
import { isEditable } from '../../store/kernel.ts'
import { activePlanner } from '../../store/nav/nav-store.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { movePageTo, openDay, openInsert } from '../../store/nav/open.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { askQuestion } from '../../ui/overlays/question.tsx'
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
  'undo.delete': ['속지 지우기 되돌리기', 'Undo Deleting the Insert'],
  'redo.delete': ['속지 지우기 다시 하기', 'Redo Deleting the Insert'],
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

/** An inserted page with everything on it, of which nothing is said. An empty one is no loss. */
export function deletePageWithJournal(book: string, id: string): boolean {
  const { data } = plannerStore.getState()
  const wasWritten = insertPageWritten(data, id)
  const day = pageKeyFirstDay(String(findInsertPage(data, id)?.item.at)) ?? todayKey()
  if (!plannerStore.inserts.deletePage(book, id)) return false
  const work = { op: 'delete', from: day, to: day } as const
  const entry = wasWritten ? recordEntry(work, data, plannerStore.getState().data) : null
  plannerStore.addCrossEffect({ undo: arrival(entry, 'undone', () => openInsert(id)), redo: arrival(entry, 'done') })
  return true
}

/** For the answer to a question, during which another device may have changed the day. */
export function sayIfRefused(done: boolean): void {
  if (!done) showInfo(text('changedMeanwhile'))
}

/** For the undo key, which reaches back to the last start only. */
export function tellOfRecentWork(): void {
  const journal = currentJournal()
  if (journal && journalRows(journal).some(({ action }) => action === 'undo')) showInfo(text('undoRecent'))
}

/** Undoes the newest entry that is in effect, or redoes the one that was undone last. What takes writing out of sight is asked first. */
export function runRecentEntry(id: string, way: 'undo' | 'redo', asked = false): boolean {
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
    const isOver = applied.outcome !== 'occupied'
    // Older steps wait for one of which nothing is left to take back. A deleted page stands alone, and can still come back later.
    const isPassed = applied.outcome === 'already' || (isOver && undo && op !== 'delete')
    if (isPassed) markEntry(id, undo ? 'undone' : 'done')
    showInfo(text(!isOver && op !== 'redate' ? 'inTheWay' : applied.outcome))
    return isOver
  }
  if (op === 'swap') {
    const choice = shownChoice(applied.data, from)
    const check = swapPageCheck(state.data, from, choice)
    const page = { date: dayLabel(from), to: pageKindName(choice) }
    if (check === 'same') {
      // The rule stays too: without it the page would change once the writing that holds it is cleared.
      markEntry(id, undo ? 'undone' : 'done')
      showInfo(datePageText('swapStays', page))
      return true
    }
    if (check === 'ask' && !asked) {
      const title = datePageText('swapAskDayTitle', page)
      const onOk = () => sayIfRefused(runRecentEntry(id, way, true))
      askQuestion({ ...swapQuestion(state.data, from, choice), title, onOk })
      return false
    }
  }
  plannerStore.stepEdit(journalLabel(`${way}.${op}`), (data) => writeChanges(data, state.data, applied.data))
  const page = op === 'delete' ? deletedPage(row.entry) : null
  const undone = arrival(id, 'undone', () => (page ? openInsert(page.id) : openDay(from)))
  const done = arrival(id, 'done', () => !page && openDay(to))
  const [forth, back] = undo ? [undone, done] : [done, undone]
  const said = undo
    ? text(`undone.${op}`, { day: dayLabel(from) })
    : doneText({ op, from, to }, state.data, entryFaceChoice(row.entry))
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
  const back = arrival(id, 'undone', () => follow && openDay(work.from))
  const forth = arrival(id, 'done', () => follow && openDay(work.to))
  const isWritten = ({ data }: typeof before) => work.op === 'redate' && writtenBeside(data, work.from, work.to)
  const wasWritten = isWritten(before)
  const undo = () => {
    back()
    // The notice was answered after more had been written on the moved page.
    if (!wasWritten && isWritten(plannerStore.getState())) showInfo(text('keptOn', { day: dayLabel(work.to) }))
  }
  finishStep({ undo, redo: forth }, doneText(work, before.data, choice), work.op !== 'restore')
  return true
}

function arrival(entry: string | null, state: EntryState, open: () => unknown = () => {}): () => void {
  return () => {
    if (entry) markEntry(entry, state)
    open()
  }
}

/** The effects hang on the step itself, so that every way of undoing keeps the journal right. */
function finishStep(effect: { undo(): void; redo(): void }, said: string, namesKey: boolean): void {
  plannerStore.addCrossEffect(effect)
  tellStep(said, namesKey)
}

/** Of a step, given the planner as it was before. */
function doneText({ op, from, to }: PageWork, data: PlannerData, choice: string): string {
  const day = dayLabel(from)
  const texts: Record<JournalOp, () => string> = {
    redate: () =>
      [text('moved', { from: day, to: dayLabel(to) }), carriedText(data, activePlanner() ?? null, from, to)]
        .filter(Boolean)
        .join(' '),
    skip: () => text('skipped', { day }),
    restore: () => text('restored', { day }),
    swap: () => datePageText('swapped', { date: day, to: pageKindName(choice) }),
    delete: () => text('deleted'),
  }
  return texts[op]()
}

function turning(from: DayKey, to: DayKey, step: () => boolean): boolean {
  if (formFactor() !== 'tablet') return movePageTo(from, to, step)
  const done = step()
  if (done) openDay(to)
  return done
}
