// For tests: all that stands on or beside pages, and goes along when a page is moved to another day.
import { deleteTaskIn, editDayRecord, setCommentIn, setMemoIn, setMemoTagIn } from '../core/edits/day.ts'
import { removePenIn } from '../core/edits/pens.ts'
import { redateDay, redateRefusal } from '../core/edits/redate.ts'
import { deleteInsertPage } from '../core/inserts/pages.ts'
import { editDayLink, memoLinesOf, storedDayLinks } from '../core/links/day-links.ts'
import { emptyDay } from '../core/records/day.ts'
import { extList, extPatch, extRemove, extSet } from '../core/records/ext-bag.ts'
import type { ExtRecord, PlannerData, PlannerDraft } from '../core/records/types.ts'
import { setTimeLogMemo, timeLogMemo } from '../core/time-log/time-log.ts'
import { bookEntry, bookId } from '../store/testing.ts'
import type { Random } from './random-runs.ts'

/**
 * Pieces are placed, found and moved on these days alone. They span three months, so a move can
 * also cross from one month to another.
 */
const DAYS = ['2026-03-02', '2026-03-09', '2026-04-03', '2026-04-08', '2026-05-04'] as const

/**
 * A piece is a snapshot of one text together with the ways to change it in a draft. A text that
 * belongs to a day has no move of its own and goes along only with its page.
 */
export interface Piece {
  /**
   * For whatever stands on a day the name ends with that day, as in "task 60 2026-03-02" or "pad
   * 60 d:2026-03-02". movePage depends on that ending.
   */
  readonly name: string
  readonly text: string
  write(data: PlannerDraft, text: string): unknown
  move?(data: PlannerDraft, random: Random): unknown
  remove?(data: PlannerDraft): unknown
}

/** The texts of a day itself. */
export const onDay = {
  comment: [setCommentIn, (data, day) => data.days[day]?.comment],
  memo: [(data, day, text) => setMemoIn(data, day, 0, text), (data, day) => data.days[day]?.memos[0]],
  tag: [(data, day, text) => setMemoTagIn(data, day, 0, text), (data, day) => data.days[day]?.memoTags[0]],
  log: [setTimeLogMemo, timeLogMemo],
  // An address is one word: each stands by itself.
  links: [
    (data, day, text) => {
      const words = text.split(' ').filter(Boolean)
      // The list is taken before anything changes, so the new addresses get the positions behind
      // it. With a and b there, the text "a c d" puts c at 2 and d at 3, and then b is taken off.
      const there = storedDayLinks(data, day)?.map(({ u }) => u) ?? []
      for (const [at, u] of words.filter((word) => !there.includes(word)).entries())
        editDayLink(data, day, emptyDay(), 'tasks', there.length + at, u, 5)
      // Removal comes last, because removing first would shift the positions used for the
      // additions.
      for (const u of there) if (!words.includes(u)) editDayLink(data, day, emptyDay(), 'tasks', 0, '', 5, u)
    },
    // Whoever brings links to a day with memos gets those as links, too.
    (data, day) => {
      // Links that repeat a memo line are left out, so the result holds only those that were added
      // as links.
      const memos = memoLinesOf(data.days[day] ?? emptyDay())
      const links = storedDayLinks(data, day)?.map(({ u }) => u)
      return links?.filter((link) => !memos.includes(link)).join(' ')
    },
  ],
} satisfies Record<
  string,
  [
    write: (data: PlannerDraft, day: string, text: string) => unknown,
    read: (data: PlannerData, day: string) => string | undefined,
  ]
>

/**
 * Each entry names the namespace, the field with the text and the fixed fields, while placedAt
 * supplies the place. Three kinds share one namespace and differ only in k.
 */
const records: Record<string, [ns: string, field: string, record: ExtRecord]> = {
  diary: ['ins-2026-03', 'text', { k: 'diary', pos: 'after' }],
  notes: ['ins-2026-03', 'cue', { k: 'cornell', pos: 'after' }],
  ledger: ['ins-2026-03', 'li0', { k: 'ledger', pos: 'after' }],
  pad: ['pad-2026-03', 'text', { look: 'plain', sz: 'm' }],
  caption: ['dpic-2026-03', 'cap', { img: 'none' }],
  box: ['wbox-2026-03', 'text', {}],
  bookmark: ['bmk', 'name', {}],
  payment: ['lgr', 'name', { k: 'sub' }],
  repeat: ['rtask', 'text', { created: '2026-03-08T15:00:00Z' }],
}
const kinds = Object.keys(records)

const isLocated = (record: ExtRecord) => 'loc' in record
/**
 * Payments and repeats have no place. Pads, captions and boxes keep theirs in loc, and the others
 * name the day in at.
 */
const placedAt = (kind: string, day: string): ExtRecord => {
  if (kind === 'payment' || kind === 'repeat') return {}
  return /pad|caption|box/.test(kind)
    ? { loc: { at: `d:${day}`, on: 'page', pg: 'd', x: 5, y: 5 } }
    : { at: `d:${day}` }
}

export function addPiece(data: PlannerDraft, random: Random, id: string, word: string): void {
  const day = random.pick(DAYS)!
  const kind = random.pick(['task', ...Object.keys(onDay), ...kinds])!
  if (kind === 'task') editDayRecord(data, day, ({ tasks }) => void tasks.push({ id, text: word, mark: 0 }))
  else if (kind in onDay) {
    const [write, read] = onDay[kind as keyof typeof onDay]
    // The new word goes behind what is there already, so "w1" becomes "w1 w2" and no earlier word
    // is lost. The filter drops a missing or empty text, which would leave a stray space.
    write(data, day, [read(data as PlannerData, day), word].filter(Boolean).join(' '))
  } else {
    const [ns, field, record] = records[kind]!
    extSet(data, ns, id, { ...record, ...placedAt(kind, day), [field]: word })
  }
}

/**
 * Texts and names are those at the time of the call, while the write functions look up tasks and
 * pens by id in the draft they get. A piece whose task or pen has gone since then throws on
 * writing.
 */
export function piecesOf(data: PlannerData): Piece[] {
  const written = DAYS.flatMap((day): Piece[] => [
    ...Object.entries(onDay).flatMap(([kind, [write, read]]) => {
      const text = read(data, day) ?? ''
      // The texts of a day have no record of their own to delete, so writing an empty one removes
      // them.
      const remove = (draft: PlannerDraft) => write(draft, day, '')
      return text
        ? [{ name: `${kind} ${day}`, text, write: (draft: PlannerDraft, t: string) => write(draft, day, t), remove }]
        : []
    }),
    ...(data.days[day]?.tasks ?? []).map(({ id, text }) => ({
      name: `task ${id.slice(-2)} ${day}`,
      text,
      write: (draft: PlannerDraft, t: string) =>
        editDayRecord(draft, day, ({ tasks }) => void (tasks.find((task) => task.id === id)!.text = t)),
      remove: (draft: PlannerDraft) => deleteTaskIn(draft, day, id),
    })),
  ])
  const stored = kinds.flatMap((kind) => {
    const [ns, field, { k }] = records[kind]!
    // The pattern is anchored, so only the exact namespace matches. The filter also compares k,
    // and for kinds without one both sides are undefined.
    return extList(data, new RegExp(`^${ns}$`))
      .filter(({ item }) => item.k === k && typeof item[field] === 'string')
      .map(({ id, item }): Piece => ({
        name: `${kind} ${id.slice(-2)} ${String((item.loc as ExtRecord | undefined)?.at ?? item.at)}`,
        text: String(item[field]),
        write: (draft, text) => extPatch(draft, ns, id, { [field]: text }),
        move: (draft, random) => {
          const to = random.pick(DAYS)!
          // Sometimes the record goes to the desk beside the page, with no coordinates. This
          // matters only for records with a loc.
          const loc = random.chance(0.3) ? { at: `d:${to}`, on: 'desk' } : placedAt(kind, to).loc
          // For a payment or a repeat the patch is empty, so moving it changes nothing.
          extPatch(draft, ns, id, isLocated(item) ? { loc } : placedAt(kind, to))
        },
        // Inserted pages have their own way of being deleted, and the other records are simply
        // taken out.
        remove: (draft) => (ns.startsWith('ins') ? deleteInsertPage(draft, id) : extRemove(draft, ns, id)),
      }))
  })
  const pens = data.prefs.categories.map(({ id, name }): Piece => ({
    name: `pen ${id}`,
    text: name,
    write: (draft, text) => void (draft.prefs.categories.find((pen) => pen.id === id)!.name = text),
    remove: (draft) => removePenIn(draft, id),
  }))
  // Only texts with a word that starts with a small w count, which leaves out pens whose names
  // have none. Words given to addPiece must therefore start with w to be found again.
  return [...written, ...stored, ...pens].filter(({ text }) => /\bw/.test(text))
}

/** Everything on a day goes to another one. */
export function movePage(data: PlannerDraft, random: Random): void {
  const book = bookEntry(1)
  // All 25 pairs of days are tried. A pair stays if something stands on the first day and
  // redateRefusal has no objection, which leaves the choice among moves that can be made.
  const moves = DAYS.flatMap((from) => DAYS.map((to) => [from, to] as const)).filter(
    ([from, to]) =>
      piecesOf(data as PlannerData).some(({ name }) => name.endsWith(from)) &&
      !redateRefusal(data as PlannerData, book, from, to),
  )
  // With no possible move the pick gives nothing, both days stay undefined and the data is left as
  // it is.
  const [from, to] = random.pick(moves) ?? []
  if (from && to) redateDay(data, book, from, to, () => bookId(40))
}
