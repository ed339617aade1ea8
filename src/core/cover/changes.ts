// What an edit of a cover changed, record by record, so that it can be taken back while others change the rest of the planner.
import { produce } from '../base/produce.ts'
import { sameJson } from '../base/same.ts'
import { editedKeys } from '../base/tables.ts'
import { extNamespace, extRecord, extRemove, extSet, KEEP_ID } from '../records/ext-bag.ts'
import type { ExtBag, ExtRecord, PlannerDraft } from '../records/types.ts'
import { coverDesignOf } from './design.ts'
import { LAYER_IMAGE_NS, layerImageId, layerImagesOfExt } from './images.ts'
import { readCoverBackground } from './layer-records.ts'
import type { CoverBook } from './model.ts'

/**
 * Two versions of one value. `before` is also the condition for applying the change later, see
 * applicableChanges.
 */
interface Change<Value> {
  readonly before: Value
  readonly after: Value
}

/** Null is an absent record. */
export interface RecordChange extends Change<ExtRecord | null> {
  readonly ns: string
  readonly id: string
}

export interface CoverChanges {
  readonly items: readonly RecordChange[]
  readonly cover: Change<number> | null
  readonly name: Change<string> | null
}

export const NO_CHANGES: CoverChanges = { items: [], cover: null, name: null }

/**
 * `cover` and `name` are objects or null here, so a change to cover 0 or to an empty name still
 * counts.
 */
export const hasChanges = ({ items, cover, name }: CoverChanges): boolean => Boolean(items.length || cover || name)

const changeOf = <Value>(before: Value, after: Value) => (before === after ? null : { before, after })
const keysOf = (one: object, other: object) => [...new Set([...Object.keys(one), ...Object.keys(other)])].sort()

/**
 * Sorting both the namespaces and the ids makes the list independent of the order in which records
 * were added. An id that stands on one side only is found too, because keysOf joins the keys of
 * both.
 */
export function diffExt(from: ExtBag, to: ExtBag): RecordChange[] {
  const changesIn = (ns: string) =>
    keysOf(extNamespace({ ext: from }, ns), extNamespace({ ext: to }, ns)).flatMap((id) => {
      const [before, after] = [extRecord({ ext: from }, ns, id), extRecord({ ext: to }, ns, id)]
      // The record under KEEP_ID is never reported, so taking an edit back does not touch it.
      return id === KEEP_ID || sameJson(before, after) ? [] : { ns, id, before, after }
    })
  return editedKeys(from, to).sort().flatMap(changesIn)
}

export const diffCover = (from: CoverBook, to: CoverBook): CoverChanges => ({
  items: diffExt(from.ext, to.ext),
  cover: changeOf(from.cover, to.cover),
  name: changeOf(from.name, to.name),
})

/** Both as one. What has come back to where it began is no change. */
export function joinChanges(first: CoverChanges, second: CoverChanges): CoverChanges {
  const items = new Map<string, RecordChange>()
  for (const item of [...first.items, ...second.items]) {
    // The zero character keeps the two parts apart: without it "a" with "bc" and "ab" with "c"
    // would share a key.
    const key = `${item.ns}\0${item.id}`
    // The oldest `before` meets the newest `after`: A to B and then B to C becomes A to C. This
    // holds only when `first` is the earlier edit.
    items.set(key, { ...item, before: (items.get(key) ?? item).before })
  }
  // With a change on both sides the ends are compared, so cover 2 to 5 and then 5 to 2 gives null.
  const join = <Value>(one: Change<Value> | null, other: Change<Value> | null) =>
    one && other ? changeOf(one.before, other.after) : (one ?? other)
  return {
    items: [...items.values()].filter(({ before, after }) => !sameJson(before, after)),
    cover: join(first.cover, second.cover),
    name: join(first.name, second.name),
  }
}

const swapped = <One extends Change<unknown>>(one: One): One => ({ ...one, before: one.after, after: one.before })

/**
 * The old `after` becomes the `before` that applicableChanges compares with the book, so a value
 * is taken back only while it is still what the edit left.
 */
export const reversed = ({ items, cover, name }: CoverChanges): CoverChanges => ({
  items: items.map(swapped),
  cover: cover && swapped(cover),
  name: name && swapped(name),
})

/** Those that overwrite nothing which was changed since, and delete no picture that is still shown. */
export function applicableChanges(book: CoverBook, { items, cover, name }: CoverChanges): CoverChanges {
  // Each record is judged by itself: one that was changed since is left out, and the others still
  // go through.
  const untouched = items.filter(({ ns, id, before }) => sameJson(extRecord(book, ns, id), before))
  return {
    items: keepUsedImages(book, untouched),
    cover: cover?.before === book.cover ? cover : null,
    name: name?.before === book.name ? name : null,
  }
}

/**
 * Writes into the draft without comparing anything, so conflicts have to be sorted out beforehand.
 */
export function applyExtChanges(data: PlannerDraft, items: readonly Omit<RecordChange, 'before'>[]): void {
  for (const { ns, id, after } of items) {
    if (after) extSet(data, ns, id, after)
    else extRemove(data, ns, id)
  }
}

/**
 * The changes are first tried on a copy of the bag, because what matters is what the cover shows
 * afterwards. A photo may go when the same changes also replace the look that shows it.
 */
function keepUsedImages({ ext }: CoverBook, items: readonly RecordChange[]): readonly RecordChange[] {
  const result = produce({ ext }, (draft) => applyExtChanges(draft as PlannerDraft, items))
  const layers = layerImagesOfExt(result)
  const { art } = coverDesignOf(result)
  const bg = readCoverBackground(extRecord(result, 'cover', 'bg')?.bg)
  const behind = [art.kind === 'photo' && art.photo, bg?.kind === 'image' && bg.img]
  const isShown = ({ ns, id }: RecordChange) =>
    ns === 'photo' ? behind.includes(id) : LAYER_IMAGE_NS.test(ns) && layers.has(layerImageId(ns))
  // Only removals are held back. Records outside the photo and layer image namespaces never count
  // as shown.
  return items.filter((item) => item.after || !isShown(item))
}
