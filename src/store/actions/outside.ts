// Changes of the open planner that are no edits of its user: other devices, other windows, repeats that write themselves. They leave
// no undo step, and the steps that are there take them in.
import { produce } from '../../core/base/produce.ts'
import { editedKeys } from '../../core/base/tables.ts'
import type { PlannerPeriod } from '../../core/calendar/period.ts'
import { MAX_DDAYS } from '../../core/ddays/ddays.ts'
import { placeRepeatsOnDay } from '../../core/edits/repeats.ts'
import { mergeBookData } from '../../core/merge/planner.ts'
import { newPlannerData } from '../../core/records/planner.ts'
import type { DayKey, DDay, Library, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import { markOccurrenceMade } from '../../core/repeats/repeating-tasks.ts'
import { noteArrival } from '../as-seen.ts'
import { openPeriod } from './context.ts'
import { isEditable, type Kernel } from '../kernel.ts'
import { without } from '../library/library.ts'
import type { Operations } from '../library/operations.ts'
import type { Saving, Writer } from '../files/save.ts'

export interface OutsideParts {
  readonly saving: Saving
  readonly writer: Writer
  readonly operations: Operations
  forgetOwners(taskIds: Iterable<string>): void
}

export function createOutside(kernel: Kernel, parts: OutsideParts) {
  const { saving, writer, operations } = parts

  /** Takes the new data over; false when it is the old. */
  function takeIn(data: PlannerData): boolean {
    const before = kernel.get().data
    if (data === before) return false
    kernel.snapshots.move(before, data)
    kernel.commit({ data })
    saving.scheduleSave()
    return true
  }

  function noteOthersWork(before: PlannerData, after: PlannerData): void {
    if (after === before) return
    noteArrival(kernel, before, after)
    // Copies that other devices have worked on are no longer this window's to withdraw.
    for (const day of editedKeys(before.days, after.days))
      for (const { days } of [before, after]) parts.forgetOwners((days[day]?.tasks ?? []).map((task) => task.id))
  }

  /** What writes itself into the planner; false when nothing did. */
  function write(edit: (data: PlannerDraft, period: PlannerPeriod | null) => unknown): boolean {
    if (!isEditable(kernel.get())) return false
    return takeIn(produce(kernel.get().data, (draft) => edit(draft as PlannerDraft, openPeriod(kernel))))
  }

  /** A day has more than it carries only where several have put theirs there apart. */
  function tellDDaysWithoutRoom(before: readonly DDay[], now: readonly DDay[]): void {
    const gone = before.length > MAX_DDAYS ? before.filter(({ id }) => !now.some((dday) => dday.id === id)) : []
    if (gone.length)
      void import('../../core/ddays/texts.ts').then(({ ddayText }) => {
        for (const { title: name } of gone)
          kernel.pushNotice({ level: 'info', message: ddayText('savedToList', { name, n: MAX_DDAYS }) })
      })
  }

  return {
    takeIn,
    outside: {
      /** Writes the repeating tasks and D-days that are due on these days, as one change. */
      materialize(days: readonly DayKey[], today: DayKey): boolean {
        const { editingDDay: editing, data: before } = kernel.get()
        const hasWritten = write((data, period) => {
          for (const day of days) placeRepeatsOnDay(data, period, day, today, { editing })
        })
        for (const day of days) tellDDaysWithoutRoom(before.days[day]?.ddays ?? [], kernel.get().day(day).ddays)
        return hasWritten
      },
      /** The task that a rule wrote on a day was taken away: it is not written again. */
      noteOccurrenceGone(day: DayKey, rule: string): void {
        write((data) => markOccurrenceMade(data, rule, day))
      },
      /** Applies an edit that belongs to no undo step; false when the planner takes none now. */
      applyLinked(edit: (data: PlannerDraft) => void): boolean {
        if (!isEditable(kernel.get()) || operations.running) return false
        takeIn(produce(kernel.get().data, (draft) => edit(draft as PlannerDraft)))
        return true
      },
      /** What other devices changed while the planner is open. */
      syncApplyLive(transform: (data: PlannerData) => PlannerData): boolean {
        if (!isEditable(kernel.get()) || !kernel.adapter) return false
        const before = kernel.get().data
        const after = transform(before)
        noteOthersWork(before, after)
        takeIn(after)
        return true
      },
      /** The same, written at once; true when it is on the disk. */
      async syncApplyOpenBook(transform: (data: PlannerData) => PlannerData): Promise<boolean> {
        if (!isEditable(kernel.get())) return false
        const { data: before, dataOf, missingFiles } = kernel.get()
        let after = transform(before)
        // The planner's file was missing and comes back: what was written into the empty one in the meantime goes into it.
        if (dataOf !== null && Object.hasOwn(missingFiles, dataOf)) after = mergeBookData(after, kernel.opened, before)
        noteOthersWork(before, after)
        takeIn(after)
        kernel.opened = after
        return saving.saveNow()
      },
      /** The list of planners as other devices have it. It never changes which one is open here. */
      syncSetLibrary(library: Library): boolean {
        const state = kernel.get()
        if (state.blocked !== null || state.libraryUnreadable) return false
        const { activeID } = state.library
        kernel.commit({ library: { ...library, activeID } })
        void writer.libraryChanged()
        return true
      },
      /** Leaves no planner open, for the first one that other devices bring. */
      async syncCloseBook(): Promise<void> {
        if (!(await saving.saveNow()) || kernel.get().dirty) return
        const { activeID: _, ...library } = kernel.get().library
        kernel.commit({ library, data: newPlannerData(), dataOf: null })
        await writer.libraryChanged()
      },
      setInSyncGroup(inGroup: boolean): void {
        kernel.inSyncGroup = inGroup
      },
      syncNoteMissing(id: string): void {
        const { missingFiles } = kernel.get()
        const left = without(missingFiles, id)
        if (left !== missingFiles) kernel.set({ missingFiles: left })
      },
    },
  }
}
