// Names of the fields that can be written on paper. One of them at most is being edited (`ui/state/editing.ts`), and its name is
// the scope in which edits join one undo step.
import { isDayKey, mondayOfKey } from '../core/calendar/day-key.ts'
import type { DayKey } from '../core/records/types.ts'

export const taskEditKey = (day: DayKey, taskId: string) => `t|${day}|${taskId}`
/** The slip beside a task. It lies over the page, which is not written meanwhile. */
export const taskDetailEditKey = (day: DayKey, taskId: string) => `td|${day}|${taskId}`
export const commentEditKey = (day: DayKey) => `c|${day}`
export const noteEditKey = (day: DayKey, noteId: string) => `tn|${day}|${noteId}`
export const timeLogMemoEditKey = (day: DayKey) => `tlm|${day}`
export const ddayEditKey = (day: DayKey, ddayId: string) => `dd|${day}|${ddayId}`
/** Without a slot it is the start of every key of that day. */
export const linkEditKey = (day: DayKey, slot: number | '') => `lk|${day}|${slot}`
export const weekGoalEditKey = (week: DayKey) => `wg|${week}`
export const weekReviewEditKey = (week: DayKey) => `wr|${week}`
/** The line in a day's cell. A day at the edge of a month stands on two monthly pages, and its line belongs to one of them. */
export const addTaskEditKey = (month: string, day: DayKey) => `ma|${month}|${day}`
export const planEditKey = (month: string, field: string) => `mp|${month}|${field}`
export const insertEditKey = (pageId: string, field: string) => `ins|${pageId}|${field}`
/** A line of the note in one of the ledger's own records. */
export const ledgerNoteEditKey = (record: string, line: number) => `lg|${record}|${line}`
export const MOTTO_EDIT_KEY = 'motto'

export const isTaskEditKey = (key: string | null): key is string => key?.startsWith('t|') ?? false
export const isDDayEditKey = (key: string | null): key is string => key?.startsWith('dd|') ?? false
export const isNoteEditKey = (key: string | null): key is string => key?.startsWith('tn|') ?? false

/** The day, week or inserted page that the field is on. */
export const placeOfEditKey = (key: string | null): string | undefined => key?.split('|')[1]

/** Lines of one list have ids of their own there, or numbers; those of a ledger have three fields. */
const listOfEditKey = (key: string) => key.replace(/(?<=^(t|dd)\|[^|]*\|).*|(?<=\|)l[ica]\d+$|\d+$/, '')

export const isLineOfList = (key: string): boolean => listOfEditKey(key) !== key

export const areInOneList = (one: string | null, other: string): boolean =>
  one !== null && listOfEditKey(one) === listOfEditKey(other)

/** A field for money, where a blank would part the figure. */
export const isAmount = (key: string | null): boolean => /\|la\d+$/.test(key ?? '')

/** The task of that day that the key names, or null. */
export function editedTaskId(day: DayKey, key: string | null): string | null {
  const start = `t|${day}|`
  return key?.startsWith(start) ? key.slice(start.length) : null
}

export const padEditKey = (ns: string, id: string) => `pd|${ns}/${id}`

export function parsePadEditKey(key: string | null): { readonly ns: string; readonly id: string } | null {
  const [, ns, id] = /^pd\|(pad-\d{4}-\d{2})\/([^|]+)$/.exec(key ?? '') ?? []
  return ns && id ? { ns, id } : null
}

/** A field that holds one text of the planner. */
export type FieldRef =
  | { readonly kind: 'motto' }
  | { readonly kind: 'goal'; readonly week: DayKey }
  | { readonly kind: 'pad'; readonly ns: string; readonly id: string }
  | { readonly kind: 'comment'; readonly day: DayKey }
  | { readonly kind: 'memo' | 'memoTag'; readonly day: DayKey; readonly i: number }
  | { readonly kind: 'task' | 'note' | 'dday'; readonly day: DayKey; readonly id: string }

export function parseFieldKey(key: string | null): FieldRef | null {
  if (key === MOTTO_EDIT_KEY) return { kind: 'motto' }
  const pad = parsePadEditKey(key)
  if (pad) return { kind: 'pad', ...pad }
  const [prefix, day, rest = ''] = key?.split('|') ?? []
  if (!isDayKey(day)) return null
  if (prefix === 'c') return { kind: 'comment', day }
  if (prefix === 'wg') return { kind: 'goal', week: mondayOfKey(day) }
  if (prefix === 'm' || prefix === 'mt')
    return /^(\d|1[0-5])$/.test(rest) ? { kind: prefix === 'm' ? 'memo' : 'memoTag', day, i: Number(rest) } : null
  const kind = prefix === 't' ? 'task' : prefix === 'tn' ? 'note' : prefix === 'dd' ? 'dday' : null
  return kind && rest ? { kind, day, id: rest } : null
}
