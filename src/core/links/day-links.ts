// The web links kept on a day. Days from before there were links show the lines of their memos instead, until the links are edited.
import { isRecord } from '../base/json.ts'
import { entriesOf } from '../base/tables.ts'
import { extRecord, extRemove, extSet, type HasExt } from '../records/ext-bag.ts'
import type { Day, DayKey, ExtRecord, PlannerData, PlannerDraft } from '../records/types.ts'
import type { TaskFace } from '../tasks/rows.ts'

const LINKS = 'links'
/** How many a day keeps, whatever its page shows. */
export const MOST_LINKS = 5

/** How many links a day's page shows and takes. */
export const LINK_LIMITS = { daily: 3, tasks: 5 } as const satisfies Record<TaskFace, number>

export interface DayLink {
  /** As the person wrote it; not every line is an address. */
  readonly u: string
  /** When it was written, in milliseconds; 0 for a memo line that only shows as a link. */
  readonly at: number
  /** The page's title and the id of its picture, once they are known. */
  readonly t?: string
  readonly i?: string
}

/** What links may stem from. */
export type DayMemos = Pick<Day, 'memos' | 'memoTags'>

export function decodeDayLink(value: unknown): DayLink | null {
  if (!isRecord(value) || typeof value.u !== 'string' || !value.u) return null
  const { u, at, t, i } = value
  return {
    u,
    at: typeof at === 'number' && Number.isFinite(at) ? Math.trunc(at) : 0,
    ...(typeof t === 'string' && t ? { t } : {}),
    ...(typeof i === 'string' && i ? { i } : {}),
  }
}

function linksRecord(data: HasExt, day: DayKey): ExtRecord | null {
  const record = extRecord(data, LINKS, day)
  return record && ('links' in record || 'linksMigrated' in record) ? record : null
}

/** Null when the day has no links of its own yet. */
export function storedDayLinks(data: HasExt, day: DayKey): readonly DayLink[] | null {
  const record = linksRecord(data, day)
  if (!record) return null
  return Array.isArray(record.links) ? record.links.flatMap((link) => decodeDayLink(link) ?? []) : []
}

/** Every written line of the memos, the first of each behind its tag. */
export function memoLinesOf(record: DayMemos): readonly string[] {
  const count = Math.max(record.memos.length, record.memoTags.length)
  return Array.from({ length: count }, (_, at) => {
    const tag = (record.memoTags[at] ?? '').trim()
    const [first, ...more] = (record.memos[at] ?? '')
      .split(/\r?\n/)
      .map((line) => line.trim())
      .filter(Boolean)
    const head = [tag, first].filter(Boolean).join(' ')
    return head ? [head, ...more] : []
  }).flat()
}

/** One link a line; the last takes all that is left, so that nothing of a memo is lost. */
export function linksFromLines(lines: readonly string[], max: number, at: number): readonly DayLink[] {
  if (!lines.length || max < 1) return []
  const single = lines.length > max ? lines.slice(0, max - 1) : lines
  const rest = lines.slice(single.length)
  return [...single, ...(rest.length ? [rest.join('\n')] : [])].map((u) => ({ u, at }))
}

/** The links that a day's page shows. */
export function dayLinks(data: HasExt, day: DayKey, record: DayMemos, face: TaskFace, at = 0): readonly DayLink[] {
  return storedDayLinks(data, day) ?? linksFromLines(memoLinesOf(record), LINK_LIMITS[face], at)
}

export function needsLinkMigration(data: HasExt, day: DayKey, record: DayMemos): boolean {
  return linksRecord(data, day) === null && memoLinesOf(record).length > 0
}

/** Some day still shows the lines of its memos as links. */
export const hasOldMemos = (data: HasExt & Pick<PlannerData, 'days'>): boolean =>
  entriesOf(data.days).some(([day, record]) => needsLinkMigration(data, day, record))

/** `record` is the day whose memos the links may stem from. */
export function writeDayLinks(data: PlannerDraft, day: DayKey, links: readonly DayLink[], record?: DayMemos): void {
  const { links: _, ...kept } = extRecord(data, LINKS, day) ?? {}
  const migrated = 'linksMigrated' in kept || (record !== undefined && needsLinkMigration(data, day, record))
  // An empty list stays on a migrated day, or its memo lines would show again.
  if (links.length || migrated) {
    const stored = links.slice(0, MOST_LINKS).map((link) => ({ ...link }))
    extSet(data, LINKS, day, { ...kept, links: stored, ...(migrated ? { linksMigrated: 1 } : {}) })
  } else if (Object.keys(kept).length) extSet(data, LINKS, day, kept)
  else extRemove(data, LINKS, day)
}

/** Takes the memo lines over as links, when the day's links are shown for editing. */
export function migrateDayLinks(
  data: PlannerDraft,
  day: DayKey,
  record: DayMemos,
  face: TaskFace,
  at: number,
): boolean {
  if (!needsLinkMigration(data, day, record)) return false
  writeDayLinks(data, day, dayLinks(data, day, record, face, at), record)
  return true
}

/**
 * Writes the link at a place, adds one behind the last, or removes it when the text is blank. Whoever has been writing there says what it
 * `was`: by now another device may have put its own link in that place.
 */
export function editDayLink(
  data: PlannerDraft,
  day: DayKey,
  record: DayMemos,
  face: TaskFace,
  index: number,
  text: string,
  at: number,
  was?: string,
): void {
  const url = text.trim()
  const links = dayLinks(data, day, record, face, at)
  const isOwn = was === undefined || links[index]?.u === was.trim()
  const place = isOwn ? index : links.findIndex(({ u }) => u === was.trim())
  const before = links[place]
  // There was room for it when it was begun.
  const most = was === undefined ? LINK_LIMITS[face] : MOST_LINKS
  let next = links
  if (!url) next = before ? links.toSpliced(place, 1) : links
  else if (before) next = before.u === url ? links : links.with(place, { u: url, at })
  else if (links.length < most) next = [...links, { u: url, at }]
  if (next !== links || needsLinkMigration(data, day, record)) writeDayLinks(data, day, next, record)
}

/** Notes what the preview of an address found, with every stored link to it. */
export function setLinkMeta(
  data: PlannerDraft,
  day: DayKey,
  url: string,
  meta: Readonly<Partial<Pick<DayLink, 't' | 'i'>>>,
): boolean {
  const links = storedDayLinks(data, day) ?? []
  const found = Object.fromEntries(Object.entries(meta).filter(([, value]) => value !== undefined))
  const differs = (link: DayLink) =>
    link.u === url && Object.entries(found).some(([name, value]) => link[name as 't' | 'i'] !== value)
  if (!links.some(differs)) return false
  writeDayLinks(
    data,
    day,
    links.map((link) => (link.u === url ? { ...link, ...found } : link)),
  )
  return true
}
