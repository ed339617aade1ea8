// The web links kept on a day.
import {
  type DayLink,
  editDayLink,
  migrateDayLinks,
  needsLinkMigration,
  setLinkMeta,
} from '../../core/links/day-links.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { TaskFace } from '../../core/tasks/rows.ts'
import { usageFirstUse } from '../../core/usage/usage.ts'
import { isOpenAndEditable } from './guard.ts'
import { undoLabel } from '../history/labels.ts'
import type { ActionContext } from './context.ts'

/** Each names the planner it means: a late answer or a field that was left must not write into the next one. */
export function linkActions({ kernel, stepEdit, stepCleanup }: ActionContext) {
  const now = () => kernel.env.now()
  const recordOf = (day: DayKey) => kernel.get().day(day)
  return {
    /** See `editDayLink`. */
    setDayLink(book: string, day: DayKey, face: TaskFace, index: number, text: string, was?: string): boolean {
      if (!isOpenAndEditable(kernel, book)) return false
      const label = undoLabel(text.trim() ? 'link' : 'removeLink')
      stepEdit(label, (data) => editDayLink(data, day, recordOf(day), face, index, text, now(), was), true)
      usageFirstUse('link')
      return true
    },
    /** Memos of older planners become links when the day is opened for writing. */
    takeMemosAsLinks(book: string, day: DayKey, face: TaskFace): void {
      if (isOpenAndEditable(kernel, book) && needsLinkMigration(kernel.get().data, day, recordOf(day)))
        stepCleanup((data) => migrateDayLinks(data, day, recordOf(day), face, now()))
    },
    /** Keeps what a link's page says of itself. */
    noteLinkPreview(book: string, day: DayKey, url: string, found: Readonly<Partial<Pick<DayLink, 't' | 'i'>>>): void {
      if (isOpenAndEditable(kernel, book)) stepCleanup((data) => setLinkMeta(data, day, url, found))
    },
  }
}
