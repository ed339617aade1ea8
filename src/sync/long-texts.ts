// For tests: a text of each kind in which several may write at once.
import { editDayRecord, editTask, editWeekRecord, setCommentIn, setMemoIn } from '../core/edits/day.ts'
import { extRecord, extRemove, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord, PlannerData, PlannerDraft } from '../core/records/types.ts'
import {
  commentEditKey,
  insertEditKey,
  padEditKey,
  planEditKey,
  taskDetailEditKey,
  weekReviewEditKey,
} from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'

/**
 * One date keys both the day's records and the week's (`weeks`, `wdia`), so changing it moves both
 * kinds.
 */
const DAY = '2026-03-02'
const PAGE = bookId(70)
const NOTES = bookId(76)
const TASK = bookId(71)

/**
 * `read` gives '' where nothing is stored, so a text that was never written and one that was
 * emptied look alike.
 */
export interface JoinedText {
  readonly what: string
  readonly editKey: string | null
  /** What is written beside the page, such as on a task's slip, shows its own words until it is left. */
  readonly isBeside?: true
  readonly write: (data: PlannerDraft, text: string) => unknown
  readonly read: (data: PlannerData) => string
  /** Deletes what the text stands on, where that is possible. */
  readonly remove?: (data: PlannerDraft) => unknown
}

/**
 * Makes the three functions around one record, found by `ns` and `id`. PAGE can thus serve the
 * diary, the memo pad and the text box at once, as these differ in their namespace.
 */
export const ofRecord = (
  what: string,
  editKey: string | null,
  ns: string,
  id: string,
  field: string,
  record: ExtRecord = {},
): JoinedText => ({
  what,
  editKey,
  // An empty text spreads to nothing, so the field is left out instead of being stored as ''.
  // Emptying the diary passes only `{ k: 'diary', at: 'd:2026-03-02' }`; the fields of `record` go
  // along with each write.
  write: (data: PlannerDraft, text: string) => extSet(data, ns, id, { ...record, ...(text && { [field]: text }) }),
  read: (data: PlannerData) => String(extRecord(data, ns, id)?.[field] ?? ''),
  remove: (data: PlannerDraft) => extRemove(data, ns, id),
})

export const longTexts: readonly JoinedText[] = [
  {
    what: 'comment',
    editKey: commentEditKey(DAY),
    write: (data, text) => setCommentIn(data, DAY, text),
    read: ({ days }) => days[DAY]?.comment ?? '',
  },
  ofRecord('diary', insertEditKey(PAGE, 'text'), 'ins-2026-03', PAGE, 'text', { k: 'diary', at: `d:${DAY}` }),
  ofRecord('cue of notes', insertEditKey(NOTES, 'cue'), 'ins-2026-03', NOTES, 'cue', { k: 'cornell', at: `d:${DAY}` }),
  ofRecord("week's diary", `wdia|${DAY}`, 'wdia-2026-03', DAY, 'text'),
  ofRecord('memo pad', padEditKey('pad-2026-03', PAGE), 'pad-2026-03', PAGE, 'text', { look: 'plain', sz: 'm' }),
  ofRecord('memo of a month', planEditKey('2026-03', 'memo'), 'month-2026-03', 'memo', 'text'),
  ofRecord('text box', `wbox|${PAGE}`, 'wbox-2026-03', PAGE, 'text'),
  ofRecord("note of a ledger's week", `lg|w-${DAY}|0`, 'lgr', `w-${DAY}`, 'one', { k: 'lw' }),
  {
    what: 'memo of a day',
    editKey: `m|${DAY}|0`,
    write: (data, text) => setMemoIn(data, DAY, 0, text),
    read: ({ days }) => days[DAY]?.memos[0] ?? '',
  },
  {
    what: "week's review",
    editKey: weekReviewEditKey(DAY),
    write: (data, text) => editWeekRecord(data, DAY, (week) => void (week.review = text)),
    read: ({ weeks }) => weeks[DAY]?.review ?? '',
  },
  {
    what: 'note of a task',
    editKey: taskDetailEditKey(DAY, TASK),
    isBeside: true,
    // The task is made on the first write, and again after `remove`, under the same id. The check
    // keeps a second write from adding a twin, and `editTask` then finds the task in the same
    // draft.
    write(data, text) {
      if (!data.days[DAY]?.tasks.some(({ id }) => id === TASK))
        editDayRecord(data, DAY, ({ tasks }) => tasks.push({ id: TASK, text: '·', mark: 0 }))
      editTask(data, DAY, TASK, (task) => {
        // An emptied note loses its field, which `read` turns into '' again.
        if (text) task.dt = text
        else delete task.dt
      })
    },
    read: ({ days }) => days[DAY]?.tasks.find(({ id }) => id === TASK)?.dt ?? '',
    remove: (data) => editDayRecord(data, DAY, (day) => void (day.tasks = day.tasks.filter(({ id }) => id !== TASK))),
  },
]
