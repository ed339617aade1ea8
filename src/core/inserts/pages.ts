// Inserted pages: found, made when something is first written on them, and deleted with all that hangs on them.

import { isUuid, uuidV5 } from '../base/ids.ts'
import { rememberedFor } from '../base/remember.ts'
import { remembered } from '../base/produce.ts'
import { monthKeyAt } from '../calendar/day-key.ts'
import { toIsoSeconds } from '../calendar/local-dates.ts'
import type { WeekStartNumber } from '../calendar/weeks.ts'
import { hasItemsAt, itemsAt } from '../pads/on-page.ts'
import {
  extBagOf,
  type ExtEntry,
  extList,
  extRecord,
  extRemove,
  extSet,
  type HasExt,
  monthNamespaces,
  namespaceFits,
} from '../records/ext-bag.ts'
import { namespaceIndex, perNamespace } from '../records/per-namespace.ts'
import type { DayKey, ExtRecord, IsoTime, PageKey, PlannerDraft } from '../records/types.ts'
import { deleteInkOfTarget, deletePhotosOf, deleteTextBoxesOf, pageHasPhotos, pageHasWriting } from './attachments.ts'
import { INSERT_FIELDS, type NoteLook, noteLookOf } from './kinds.ts'

/** A stored page. Its written fields stand beside these members. */
export interface InsertPage extends ExtRecord {
  readonly k: string
  /** What the page stands before or after: "d:" a day, "w:" a week, "m:" a month, "y:" a year, "b:" the book. */
  readonly at: PageKey
  readonly pos: 'before' | 'after'
  readonly t: IsoTime
  /** The rule of the page plan that promised it. */
  readonly r?: string
  /** Made as the other face of one day. */
  readonly swap?: true
  readonly look?: NoteLook
  /** Of a week's plan: the first day of the week by which its Sundays are told apart. */
  readonly ws?: WeekStartNumber
}

export type InsertEntry = ExtEntry<InsertPage>

export const INSERT_NS_RE = monthNamespaces('ins')
export const TASK_ITEM = 'task'

export function insertNamespaceAt(time: Date, timeZone?: string): string {
  return `ins-${monthKeyAt(time, timeZone)}`
}

const storedPages = namespaceIndex(
  INSERT_NS_RE,
  (entry) => (entry.item.k === TASK_ITEM ? null : readPage(entry)),
  ({ id }) => id,
)

/** The pages at the front and the back of the book are asked for together. */
export const BOOK_ANCHORS = 'b:'

const anchoredPages = namespaceIndex(
  INSERT_NS_RE,
  (entry) => (entry.item.k === TASK_ITEM ? null : readPage(entry)),
  ({ item }) => (item.at.startsWith(BOOK_ANCHORS) ? BOOK_ANCHORS : item.at),
)

const namespaces = perNamespace(INSERT_NS_RE, (_, ns) => ns)

const storedTasks = namespaceIndex(
  INSERT_NS_RE,
  (entry) => (entry.item.k === TASK_ITEM ? entry : null),
  ({ item }) => (typeof item.in === 'string' ? item.in : null),
)

/** A damaged page keeps its writing; without a place or a kind that can be read it stands among those without a place. */
function readPage({ ns, id, item }: ExtEntry): InsertEntry {
  const { k, at } = item
  const sound = typeof k === 'string' && typeof at === 'string'
  const page = sound ? item : { ...item, k: typeof k === 'string' ? k : '', at: typeof at === 'string' ? at : '' }
  return { ns, id, item: page as InsertPage }
}

export function listInsertPages(data: HasExt): readonly InsertEntry[] {
  return storedPages.all(data)
}

/** The pages before and after a day, a week, a month or a year. */
export function insertPagesAt(data: HasExt, at: PageKey): readonly InsertEntry[] {
  return anchoredPages.at(data, at)
}

export const hasInserts = (data: HasExt): boolean => namespaces(data).length > 0

/** The tasks written on inserted pages. */
export function listInsertTasks(data: HasExt): readonly ExtEntry[] {
  return storedTasks.all(data)
}

export function tasksOfInsert(data: HasExt, id: string): readonly ExtEntry[] {
  return storedTasks.at(data, id)
}

export function findInsertPage(data: HasExt, id: string): InsertEntry | null {
  return storedPages.at(data, id)[0] ?? null
}

const hasWrittenField = remembered((page: ExtRecord) =>
  INSERT_FIELDS.some((field) => typeof page[field] === 'string' && page[field].trim() !== ''),
)

/** Whether the page holds a text, a task, a pad, a sticker, ink, a written text box or a photo. */
export function insertPageWritten(data: HasExt, id: string): boolean {
  const page = findInsertPage(data, id)
  if (!page) return false
  const key = `i:${id}`
  return (
    hasWrittenField(page.item) ||
    tasksOfInsert(data, id).some(({ item }) => typeof item.text === 'string' && item.text.trim()) ||
    hasItemsAt(data, key) ||
    pageHasWriting(data, key) ||
    pageHasPhotos(data, key)
  )
}

/** Goes through all pages after any edit: not for what runs with every key press. */
export const writtenInsertIds = rememberedFor(
  (data: HasExt) => [extBagOf(data)],
  (data): ReadonlySet<string> => {
    const written = listInsertPages(data).filter(({ id, item }) => hasWrittenField(item) || insertPageWritten(data, id))
    return new Set(written.map(({ id }) => id))
  },
)

/** How many pages at the back of the book hold writing. */
export const writtenPagesAtBack = (data: HasExt): number =>
  insertPagesAt(data, BOOK_ANCHORS).filter(({ id, item }) => item.pos === 'after' && insertPageWritten(data, id)).length

// Making pages

export type MadePage =
  | { readonly ok: true; readonly ns: string; readonly id: string; readonly made: boolean }
  | { readonly ok: false; readonly refused: 'monthFull' }

export interface NewInsertPage {
  readonly rule?: string
  readonly k: string
  readonly at: PageKey
  readonly pos: 'before' | 'after'
  readonly look?: NoteLook
  readonly ns: string
  readonly now: Date
  /** Taken when no id follows from the rule and the place. */
  readonly randomId: string
  /** The page is the other face of a day; `id` is the same on every device where one can be derived. */
  readonly swap?: { readonly id: string | null }
}

/** The id of the page that a rule promises at a place: the same on every device. */
export function promisedPageId(rule: string | undefined, at: PageKey, pos: string): string | null {
  return isUuid(rule) ? uuidV5(rule, `page/${at}/${pos}`) : null
}

/** Makes a page, or answers the one that another device made at the same place. */
export function createInsertPage(data: PlannerDraft, page: NewInsertPage): MadePage {
  const derived = page.swap ? page.swap.id : promisedPageId(page.rule, page.at, page.pos)
  const known = derived ? findInsertPage(data, derived) : null
  if (known?.item.at === page.at) return { ok: true, ns: known.ns, id: known.id, made: false }
  if (!namespaceFits(data, page.ns)) return { ok: false, refused: 'monthFull' }
  const id = derived && !known ? derived : page.randomId
  const look = noteLookOf(page.look)
  extSet(data, page.ns, id, {
    k: page.k,
    at: page.at,
    pos: page.pos,
    t: toIsoSeconds(page.now),
    ...(page.rule ? { r: page.rule } : {}),
    ...(page.swap ? { swap: true } : {}),
    ...(page.k === 'note' && look !== 'line' ? { look } : {}),
  })
  return { ok: true, ns: page.ns, id, made: true }
}

/** One more page after a day, without a rule. */
export function createInsertPageAt(
  data: PlannerDraft,
  day: DayKey,
  kind: string,
  now: Date,
  id: string,
  options: { readonly timeZone?: string; readonly look?: NoteLook } = {},
): MadePage {
  const { timeZone, look } = options
  const ns = insertNamespaceAt(now, timeZone)
  return createInsertPage(data, { k: kind, at: `d:${day}`, pos: 'after', look, ns, now, randomId: id })
}

/** A page as the page sequence names it: stored, or only promised. */
export interface PageEntry {
  readonly kind: string
  readonly page?: string
  readonly rule?: string
  readonly id?: string
  readonly at: PageKey
  readonly pos: 'before' | 'after'
  readonly swap?: boolean
  readonly look?: NoteLook
}

/** The stored page of an entry. */
export function findPlanPage(data: HasExt, entry: PageEntry): InsertEntry | null {
  if (entry.page) return findInsertPage(data, entry.page)
  const stored = entry.id ? findInsertPage(data, entry.id) : null
  return stored && stored.item.at === entry.at && stored.item.pos === entry.pos ? stored : null
}

/** What an edit of an inserted page is told about it. */
export interface PageRequest {
  readonly page?: string
  readonly rule?: string
  readonly k: string
  readonly at: PageKey
  readonly pos: 'before' | 'after'
  readonly look?: NoteLook
  readonly swap?: { readonly id: string | null }
  /** To be kept with what is written. */
  readonly ws?: WeekStartNumber
}

export function requestInsertPage(data: HasExt, entry: PageEntry): PageRequest {
  const stored = findPlanPage(data, entry)
  const look = noteLookOf(entry.swap ? entry.look : entry.rule ? extRecord(data, 'layout', entry.rule)?.look : null)
  return {
    ...(stored ? { page: stored.id } : {}),
    ...(entry.rule ? { rule: entry.rule } : {}),
    k: entry.kind,
    at: entry.at,
    pos: entry.pos,
    ...(look === 'line' ? {} : { look }),
    ...(entry.swap ? { swap: { id: entry.id ?? null } } : {}),
  }
}

/** The page of a request, made when nothing was written on it before. */
export function ensurePlanPage(
  data: PlannerDraft,
  request: PageRequest,
  now: Date,
  id: string,
  timeZone?: string,
): MadePage {
  const stored = request.page ? findInsertPage(data, request.page) : null
  if (stored) return { ok: true, ns: stored.ns, id: stored.id, made: false }
  return createInsertPage(data, {
    // A page that was named and is gone was deleted; a new one there no longer belongs to its rule.
    rule: request.page && !request.swap ? undefined : request.rule,
    k: request.k,
    at: request.at,
    pos: request.pos,
    look: request.look,
    ns: insertNamespaceAt(now, timeZone),
    now,
    randomId: id,
    swap: request.swap,
  })
}

/** Deletes a page with its tasks, pads, stickers, ink, text boxes, photos and bookmarks. False when it is gone already. */
export function deleteInsertPage(data: PlannerDraft, id: string): boolean {
  const page = findInsertPage(data, id)
  if (!page) return false
  const at = `i:${id}`
  for (const task of tasksOfInsert(data, id)) extRemove(data, task.ns, task.id)
  removeItemsAt(data, at)
  for (const mark of extList(data, /^bmk$/)) if (mark.item.at === at) extRemove(data, mark.ns, mark.id)
  deleteInkOfTarget(data, at)
  deleteTextBoxesOf(data, id)
  deletePhotosOf(data, id)
  extRemove(data, page.ns, id)
  return true
}

/** Removes the pads and stickers of a page key with the ink on them. */
export function removeItemsAt(data: PlannerDraft, at: PageKey): void {
  const { pads, decos } = itemsAt(data, at)
  for (const pad of pads) {
    deleteInkOfTarget(data, `p:${pad.id}`)
    extRemove(data, pad.ns, pad.id)
  }
  for (const deco of decos) extRemove(data, deco.ns, deco.id)
}
