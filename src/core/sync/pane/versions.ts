// The earlier versions of a day or a week, told in a line each. Another device wrote them, so no member is relied on.
import { isRecord, listOf, type PlainRecord } from '../../base/json.ts'
import { cutCharacters, pad2 } from '../../base/text.ts'
import { HOUR_MS } from '../../base/waits.ts'
import { formatDayKey } from '../../calendar/local-dates.ts'
import { textTable } from '../../texts/text-table.ts'
import { durationText } from '../../timetable/slots.ts'
import { relativeSyncTime, syncClockText } from '../status-texts.ts'
import type { HistoryPage, SyncVersion } from '../view.ts'
import { timeOr } from './lists.ts'

/**
 * Turns stored versions of a day or a week into list rows with a summary, a preview and the first
 * change since the version before. versionRows picks the summariser for the kind, gives it each
 * value, and then compares the `lines` of neighbours by seq; those lines serve only that
 * comparison and are dropped from the row. The summarisers check the type of each member they
 * read, so a malformed one counts as missing instead of throwing. versionTimeText words the time
 * of a version separately.
 */
interface Summary {
  readonly summary: string
  readonly preview: readonly string[]
  /** Everything that is written on the page, line by line. */
  readonly lines: readonly string[]
}

/**
 * The raw value stays behind as well; the other members of a version, seq among them, pass through
 * unchanged.
 */
export type VersionRow = Omit<SyncVersion, 'value'> &
  Omit<Summary, 'lines'> & {
    /** The first line in which it differs from the version before it; empty when it differs in none. */
    readonly change: string
  }

const words = textTable({
  empty: ['비어 있음', 'Empty'],
  gone: ['지움: {line}', 'Removed: {line}'],
  tasks: ['할 일 {n}개', { one: '{n} task', other: '{n} tasks' }],
  painted: ['칠한 시간 {paintedText}', 'Painted {paintedText}'],
  memos: ['메모 {memos}개', '{memos} note{memos|s}'],
  comment: ['한 줄 평', 'One-line review'],
  goal: ['목표', 'Goal'],
  review: ['돌아보기', 'Review'],
  stars: ['별 {stars}개', '{stars} star{stars|s}'],
  today: ['오늘 {time}', 'Today {time}'],
})

/**
 * A task's `mark` is the index here, so the order must not change: mark 3 on "Read" gives "×
 * Read". Mark 0 and numbers outside the list give no symbol.
 */
const MARK_SYMBOLS = ['', '○', '△', '×', '→']
const SLOT_MINUTES = 10
/**
 * Only week previews are cut. The lines that are compared stay whole, so a change behind the cut
 * is still found.
 */
const PREVIEW_CHARACTERS = 80

export function versionRows(kind: HistoryPage['kind'], versions: readonly SyncVersion[]): VersionRow[] {
  const summarise = kind === 'day' ? dayVersionSummary : weekVersionSummary
  // A value that is no record is summarised as an empty one and reads as "Empty", so the version
  // still gets its row.
  const told = versions.map(({ value, ...version }) => ({ ...version, ...summarise(isRecord(value) ? value : {}) }))
  // A sorted copy, because the rows have to go back in the order the caller gave.
  const byAge = told.toSorted((one, other) => one.seq - other.seq)
  // With seq 7, 5 and 2, version 7 is compared with 5, and 5 with 2. The oldest finds index -1,
  // gets an empty list to compare with, and so shows its own first line as the change.
  return told.map(({ lines, ...version }) => ({
    ...version,
    change: firstChange(lines, byAge[byAge.findIndex(({ seq }) => seq === version.seq) - 1]?.lines ?? []),
  }))
}

/**
 * A new line wins over a vanished one. From "○ Read", "Run" to "Run", "Walk" it tells "Walk"; to
 * "Run" alone it tells "Removed: ○ Read". A changed mark makes a new line, while a mere change of
 * order gives an empty text, as do painted time, DAY OFF and stars, which are not among the lines.
 */
function firstChange(lines: readonly string[], before: readonly string[]): string {
  const added = lines.find((line) => !before.includes(line))
  const gone = before.find((line) => !lines.includes(line))
  return added ?? (gone === undefined ? '' : words('gone', { line: gone }))
}

/** Today's versions may be seconds apart, and older ones never read "just now". */
export function versionTimeText(at: number, now: number): string {
  return timeOr(at, () => {
    const date = new Date(at)
    // Moving `now` to at least an hour after the version keeps one from 23:59:50, looked at 20
    // seconds later, from reading as seconds old.
    if (formatDayKey(date) !== formatDayKey(new Date(now))) return relativeSyncTime(at, Math.max(now, at + HOUR_MS))
    // The seconds follow the minutes, on whichever side the language puts the half of the day.
    return words('today', { time: syncClockText(date).replace(/:\d\d/, `$&:${pad2(date.getSeconds())}`) })
  })
}

function dayVersionSummary(day: PlainRecord): Summary {
  const tasks = listOf(day.tasks)
    .filter(isRecord)
    .filter(({ text }) => textOf(text))
  // Pen 0 counts as painted; negative numbers and anything that is no number do not. Nine painted
  // slots make 90 minutes.
  const slots = listOf(day.slots).filter((pen) => typeof pen === 'number' && pen >= 0).length
  const memos = listOf(day.memos).map(textOf).filter(Boolean)
  // Notes appear in neither the summary nor the preview, only in the lines, so an edited note can
  // still show up as the change.
  const notes = listOf(day.notes).map((note) => textOf(isRecord(note) && note.text))
  const comment = textOf(day.comment)
  const quoted = comment ? [`“${comment}”`] : []
  // The trim takes away the space left in front when a task has no symbol.
  const taskLines = tasks.map(({ mark, text }) =>
    `${(typeof mark === 'number' && MARK_SYMBOLS[mark]) || ''} ${textOf(text)}`.trim(),
  )
  return {
    summary: joined([
      tasks.length > 0 && words('tasks', { n: tasks.length }),
      slots > 0 && words('painted', { paintedText: durationText(slots * SLOT_MINUTES) }),
      memos.length > 0 && words('memos', { memos: memos.length }),
      comment && words('comment'),
      day.dayOff === true && 'DAY OFF',
    ]),
    preview: [...taskLines, ...quoted],
    lines: [...taskLines, ...memos, ...notes.filter(Boolean), ...quoted],
  }
}

function weekVersionSummary(week: PlainRecord): Summary {
  const [goal, review] = [textOf(week.goal), textOf(week.review)]
  const stars = typeof week.stars === 'number' ? week.stars : 0
  // The goal stands first, so when both texts are new the change tells the goal.
  const lines = [goal, review].filter(Boolean)
  return {
    lines,
    summary: joined([goal && words('goal'), review && words('review'), stars > 0 && words('stars', { stars })]),
    preview: lines.map((text) => cutCharacters(text, PREVIEW_CHARACTERS)),
  }
}

/**
 * Blank text becomes empty too, which lets the callers drop it with a plain truth test.
 */
const textOf = (value: unknown): string => (typeof value === 'string' ? value.trim() : '')
/**
 * Parts that are false or empty fall out, and when none is left the summary reads "Empty".
 */
const joined = (parts: readonly (string | false)[]): string => parts.filter(Boolean).join(' · ') || words('empty')
