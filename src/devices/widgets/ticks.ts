// Brings the ticks made on widgets into their planner. The shell hands each over once, so none may be dropped after that.
import { randomUuid } from '../../core/base/ids.ts'
import { settled } from '../../core/base/produce.ts'
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { chooseMarkIn } from '../../core/edits/marks.ts'
import { setInsertItemMark } from '../../core/inserts/insert-tasks.ts'
import { applyMonthPlanPatch, monthNamespaceOf, monthPlanPatch } from '../../core/month-plan/plan.ts'
import type { BookEntry, PlannerDraft } from '../../core/records/types.ts'
import { readWidgetInbox, resolveWidgetItem, type WidgetEdit, type WidgetInboxItem } from '../../core/widgets/inbox.ts'
import { findBook, isEditable } from '../../store/kernel.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { isMissing, logAs } from '../android/calls.ts'
import type { QuillmoorWidgets } from '../android/native.ts'

/** Answers the function that takes those of the open planner. */
export function widgetTicks(plugin: Pick<QuillmoorWidgets, 'takeInbox'>): () => Promise<void> {
  // Turns false once the call proves missing; other failures leave it true, and the next run asks
  // again.
  let hasInbox = true
  /** Taken, but their planner refused the edit. */
  let waiting: { book: string; items: WidgetInboxItem[] }[] = []

  // Takes the open planner's inbox, then tries everything that waits, also from planners opened
  // earlier. It must not be called again before it has answered, because `waiting` is replaced at
  // the end.
  return async () => {
    const state = plannerStore.getState()
    const book = state.dataOf
    if (hasInbox && book !== null && isEditable(state))
      try {
        // The shell is asked with the id in capitals, but the list keeps the store's own spelling,
        // which is later compared with `dataOf`.
        const { items } = await plugin.takeInbox({ book: book.toUpperCase() })
        waiting.push({ book, items: readWidgetInbox(items, book) })
      } catch (error) {
        hasInbox = !isMissing(error)
        logAs('[widgets] ticks not taken')(error)
      }
    const refused: typeof waiting = []
    // Lists are applied one at a time in the order they were taken; empty ones are dropped here.
    for (const ticks of waiting.filter(({ items }) => items.length > 0))
      if (!(await applyWidgetInbox(ticks.book, ticks.items))) refused.push(ticks)
    waiting = refused
  }
}

/** One after the other: a second tap on a task starts from the mark of the first. False when they have to wait. */
async function applyWidgetInbox(book: string, items: readonly WidgetInboxItem[]): Promise<boolean> {
  // Read afresh, since another planner may have been opened during the awaits before this.
  const state = plannerStore.getState()
  const entry = findBook(state, book)
  // A planner that has left the library counts as done, else its ticks would wait for as long as
  // the app runs.
  if (!entry) return true
  if (state.dataOf === book && isEditable(state)) {
    for (const item of items) {
      // The data is fetched again for each item, so that it holds the edit just made. An item that
      // resolves to nothing is skipped and does not hold up the rest.
      const edit = resolveWidgetItem(plannerStore.getState().data, item)
      if (edit) editOpen(book, edit)
    }
    return true
  }
  // All items go into one draft, and `settled` lets each see the edits before it. If the write
  // fails or answers something falsy, the whole list waits for the next run.
  const editAll = (data: PlannerDraft) => {
    for (const item of items) {
      const edit = resolveWidgetItem(settled(data), item)
      if (edit) editClosed(data, entry, edit)
    }
  }
  return Boolean(await plannerStore.editBook(book, editAll).catch(logAs('[widgets] ticks not written')))
}

/**
 * Goes through the store's own actions, which work on the planner that is open; `setMark` is not
 * even told which one.
 */
function editOpen(book: string, edit: WidgetEdit): void {
  if (edit.source === 'day') plannerStore.setMark(edit.day, edit.id, edit.mark)
  else if (edit.source === 'due') plannerStore.inserts.setTaskMark(book, edit.ns, edit.id, edit.mark)
  else plannerStore.runMonthPlanOp(edit.month, edit.op)
}

/**
 * The same three cases as `editOpen`, written straight into the draft. A month plan edit is
 * stamped with the time it is applied, not the time of the tap.
 */
function editClosed(data: PlannerDraft, period: BookEntry, edit: WidgetEdit): void {
  if (edit.source === 'day')
    chooseMarkIn(data, edit.day, edit.id, edit.mark, { period, withdraw: 'now', spareId: randomUuid() })
  else if (edit.source === 'due') setInsertItemMark(data, edit.ns, edit.id, edit.mark)
  else applyMonthPlanPatch(data, monthNamespaceOf(edit.month)!, monthPlanPatch(edit.op, toIsoSeconds(new Date())))
}
