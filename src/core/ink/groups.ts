// The groups of a page or pad with their strokes read. A text is read once, however often its group is moved or ordered.
import { remembered, settled } from '../base/produce.ts'
import { inkNamespaceOf, type InkLocation, inkRecordsOf, splitPartKey } from '../inserts/attachments.ts'
import { byStackOrder } from '../inserts/stacking.ts'
import { extNamespace, type ExtNamespace, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, PageKey } from '../records/types.ts'
import { decodeStrokes, encodeStrokes, type InkStroke } from './codec.ts'
import type { InkPlacement } from './frames.ts'

export interface InkGroupEntry {
  readonly ns: string
  readonly id: string
  readonly item: ExtRecord
  readonly location: InkLocation
  readonly state: 'ok' | 'bad' | 'newer'
  /** Only of a group that could be read. The others are never drawn or rewritten, but count and go with their page. */
  readonly strokes: readonly InkStroke[] | null
}

/** What is drawn of a group. */
export interface ShownGroup extends InkPlacement {
  readonly id: string
  readonly pa: boolean
  readonly strokes: readonly InkStroke[]
}

export interface StoredGroup extends ShownGroup {
  /** A gesture that finds another record at its end leaves the group alone. */
  readonly item: ExtRecord
}

/** The groups of the part that the key names, the lowest first; the same list for as long as no ink of the place changes. */
export function listInkGroups(planner: HasExt, key: PageKey): readonly InkGroupEntry[] {
  const data = settled(planner)
  const { at, part } = splitPartKey(key)
  const ns = inkNamespaceOf(at)
  const records = extNamespace(data, ns)
  if (!data.ext || !Object.hasOwn(data.ext, ns)) return NONE
  const lists = listsOf(records)
  let list = lists.get(key)
  if (!list) {
    list = inkRecordsOf(data, at)
      .filter(({ location }) => (location.part ?? 1) === part)
      .map((group) => ({ ns, ...group, ...readStrokes(group.item) }))
      .sort(byStackOrder)
    lists.set(key, list)
  }
  return list
}

export const shownGroupsOf = remembered((entries: readonly InkGroupEntry[]): readonly StoredGroup[] =>
  entries.flatMap(({ id, item, strokes, location: { x, y, s, pa = false } }) =>
    strokes ? [{ id, item, x, y, s, pa, strokes }] : [],
  ),
)

/** The text to store. Whoever reads it later gets these very strokes, with all that was computed for them. */
export function storedText(strokes: readonly InkStroke[]): string {
  const text = encodeStrokes(strokes)
  keepStrokes(text, strokes)
  return text
}

const NONE: readonly InkGroupEntry[] = []
const listsOf = remembered<ExtNamespace, Map<PageKey, readonly InkGroupEntry[]>>(() => new Map())

const readStrokes = remembered(({ st }: ExtRecord): Pick<InkGroupEntry, 'state' | 'strokes'> => {
  const known = typeof st === 'string' ? strokesByText.get(st)?.deref() : undefined
  const strokes = known ?? decodeStrokes(st)
  if (strokes === null || strokes === 'newer') return { state: strokes ?? 'bad', strokes: null }
  if (!known) keepStrokes(st as string, strokes)
  return { state: 'ok', strokes }
})

/** Null for a text that can't be read. */
export function strokesOfText(text: string): readonly InkStroke[] | null {
  const strokes = strokesByText.get(text)?.deref() ?? decodeStrokes(text)
  return strokes === 'newer' ? null : strokes
}

/** A moved group is a new record with the old text. The strokes are kept by their records; this only finds them again. */
const strokesByText = new Map<string, WeakRef<readonly InkStroke[]>>()
const forgotten = new FinalizationRegistry<string>((text) => {
  if (!strokesByText.get(text)?.deref()) strokesByText.delete(text)
})

function keepStrokes(text: string, strokes: readonly InkStroke[]): void {
  strokesByText.set(text, new WeakRef(strokes))
  forgotten.register(strokes, text)
}
