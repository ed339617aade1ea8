// For tests: a text of each kind that takes one line.
import { editDayRecord, editWeekRecord, setMemoTagIn } from '../core/edits/day.ts'
import { extPatch, extRecord, extRemove, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord, PlannerData, PlannerDraft } from '../core/records/types.ts'
import {
  ddayEditKey,
  insertEditKey,
  MOTTO_EDIT_KEY,
  noteEditKey,
  planEditKey,
  taskEditKey,
  timeLogMemoEditKey,
  weekGoalEditKey,
} from '../store/edit-keys.ts'
import { bookId } from '../store/testing.ts'
import type { JoinedText } from './long-texts.ts'

/**
 * Stands for the week as well: the goal is read from `weeks[DAY]`. It is a Monday, so another day
 * put here has to be one under which a week is filed.
 */
const DAY = '2026-03-02'
const DATE = '2026-03-08T15:00:00Z'
/**
 * The same id on all devices. Two who write apart thereby write in one and the same item, not in
 * two that look alike.
 */
const ID = bookId(72)

export interface OneLineText extends JoinedText {
  /** It has its place before anything is written in it: two may begin there apart. */
  readonly isFixed?: true
}

interface Listed {
  readonly id: string
  [field: string]: unknown
}

/**
 * The first text creates the item together with `rest`. Later ones change just the field, so
 * whatever else the item has got since then stays. An empty text leaves the item there.
 */
function writeIn(list: unknown, field: string, text: string, rest: object): void {
  const items = list as Listed[]
  const item = items.find(({ id }) => id === ID)
  if (item) item[field] = text
  else items.push({ id: ID, [field]: text, ...rest })
}
/**
 * A missing list, item or field reads as an empty text, so a reader cannot tell a deleted item
 * from an empty one.
 */
const readIn = (list: unknown, field: string) =>
  String((list as Listed[] | undefined)?.find(({ id }) => id === ID)?.[field] ?? '')

/**
 * For what stands in a list of the day record. `remove` puts a filtered list in place of the old
 * one, so it does no harm if the item is already gone.
 */
const ofDay = (what: string, list: 'tasks' | 'notes' | 'ddays', field: string, key: string, rest: object) => ({
  what,
  editKey: key,
  write: (data: PlannerDraft, text: string) => editDayRecord(data, DAY, (day) => writeIn(day[list], field, text, rest)),
  read: ({ days }: PlannerData) => readIn(days[DAY]?.[list], field),
  remove: (data: PlannerDraft) =>
    editDayRecord(data, DAY, (day) =>
      Object.assign(day, { [list]: (day[list] as Listed[]).filter(({ id }) => id !== ID) }),
    ),
})

/**
 * Three records that share the namespace `ins-2026-03`, so each needs an id of its own. The task
 * on a page stands there too, under `ID`, and names `PAGE` as what it is in.
 */
const [PAGE, SHEET, DIARY] = [bookId(73), bookId(74), bookId(77)]

/**
 * For a text that is one field of an ext record. `record` holds the fields that such a record
 * needs besides, and goes in with the first text.
 */
const ofRecord = (
  what: string,
  editKey: string | null,
  [ns, id, field]: readonly [ns: string, id: string, field: string],
  record?: ExtRecord,
) => ({
  what,
  editKey,
  write(data: PlannerDraft, text: string) {
    // With the record there, just the one field is patched, and an empty text is handed over as
    // null. Without it the record is set with its other fields, and there an empty text goes in as
    // it is.
    if (extRecord(data, ns, id)) extPatch(data, ns, id, { [field]: text || null })
    else extSet(data, ns, id, { ...record, [field]: text })
  },
  // A missing record, a missing field and null all read as an empty text.
  read: (data: PlannerData) => String(extRecord(data, ns, id)?.[field] ?? ''),
  remove: (data: PlannerDraft) => extRemove(data, ns, id),
})

// Nobody removes its record: to empty it takes out the words that were known there.
const { remove: _, ...timeLogMemo } = ofRecord('memo of a time log', timeLogMemoEditKey(DAY), [
  'tlog-2026-03',
  DAY,
  'memo',
])

/**
 * The task has to stay first: the tests take `oneLineTexts[0]` for it and use its `remove` and its
 * edit key, which other kinds lack. New kinds can go in anywhere after it.
 */
export const oneLineTexts: readonly OneLineText[] = [
  ofDay('task', 'tasks', 'text', taskEditKey(DAY, ID), { mark: 0 }),
  ofDay('text in the timetable', 'notes', 'text', noteEditKey(DAY, ID), { kind: 'text', start: 60, end: 120 }),
  ofDay("day's D-day", 'ddays', 'title', ddayEditKey(DAY, ID), { date: DATE }),
  {
    what: 'tag of a memo',
    editKey: `mt|${DAY}|0`,
    write: (data, text) => setMemoTagIn(data, DAY, 0, text),
    read: ({ days }) => days[DAY]?.memoTags[0] ?? '',
    isFixed: true,
  },
  {
    what: "week's goal",
    editKey: weekGoalEditKey(DAY),
    // `void` keeps the callback from returning the text that it assigns.
    write: (data, text) => editWeekRecord(data, DAY, (week) => void (week.goal = text)),
    read: ({ weeks }) => weeks[DAY]?.goal ?? '',
    isFixed: true,
  },
  {
    what: 'motto',
    editKey: MOTTO_EDIT_KEY,
    write: ({ prefs }, text) => void (prefs.mottoText = text),
    read: ({ prefs }) => prefs.mottoText ?? '',
    isFixed: true,
  },
  {
    what: 'saved D-day',
    editKey: null,
    write: ({ prefs }, text) => writeIn(prefs.ddays, 'title', text, { date: DATE }),
    read: ({ prefs }) => readIn(prefs.ddays, 'title'),
    remove: ({ prefs }) => void (prefs.ddays = prefs.ddays.filter(({ id }) => id !== ID)),
  },
  {
    what: 'name of a pen',
    editKey: null,
    // Nothing is created here, so the planner must have a first pen already. There is no `remove`
    // either, as the pen itself has to stay.
    write: ({ prefs }, text) => void (prefs.categories[0]!.name = text),
    read: ({ prefs }) => prefs.categories[0]!.name,
  },
  {
    ...ofRecord('title of a page', insertEditKey(PAGE, 'title'), ['ins-2026-03', PAGE, 'title'], {
      k: 'note',
      at: `d:${DAY}`,
    }),
    isFixed: true,
  },
  ofRecord('item of a ledger', insertEditKey(SHEET, 'li3'), ['ins-2026-03', SHEET, 'li3'], {
    k: 'ledger',
    at: `d:${DAY}`,
  }),
  ofRecord('line of a diary', insertEditKey(DIARY, 'line'), ['ins-2026-03', DIARY, 'line'], {
    k: 'diary',
    at: `d:${DAY}`,
  }),
  ofRecord('task on a page', null, ['ins-2026-03', ID, 'text'], { k: 'task', in: PAGE }),
  ofRecord('goal of a month', planEditKey('2026-03', 'goal1'), ['month-2026-03', 'goals', 't1']),
  ofRecord('to-do of a month', planEditKey('2026-03', 'todo2'), ['month-2026-03', 'todo', 't2']),
  ofRecord('habit', planEditKey('2026-03', 'habit1'), ['month-2026-03', 'h1', 'name']),
  ofRecord('event', null, ['mev-2026-03', ID, 'text'], { s: DAY, c: 0 }),
  ofRecord('bookmark', null, ['bmk', ID, 'name'], { at: `d:${DAY}` }),
  ofRecord('caption', null, ['dpic-2026-03', ID, 'cap'], { img: 'none' }),
  ofRecord('payment', null, ['lgr', ID, 'name'], { k: 'sub' }),
  ofRecord('repeating task', null, ['rtask', ID, 'text'], { created: DATE }),
  ofRecord('text on a cover', null, ['cover', ID, 'text'], { k: 'text' }),
  { ...timeLogMemo, isFixed: true },
]
