// The groups of a page or pad with their strokes read. A text is read once, however often its group is moved or ordered.
import { remembered } from '../base/produce.ts'
import { compareText } from '../base/text.ts'
import { inkNamespaceOf, type InkLocation, inkRecordsOf, splitPartKey } from '../inserts/attachments.ts'
import { extNamespace, type ExtNamespace, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, PageKey } from '../records/types.ts'
import { decodeStrokes, encodeStrokes, type InkPoint, type InkStroke } from './codec.ts'
import { drawableOf, sweepHitsStroke } from './drawables.ts'
import { frameAround, framesOverlap, inkBounds, type InkPlacement, strokeFrame } from './frames.ts'
import { INK_LIMITS } from './limits.ts'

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

/** The groups of the part that the key names, the lowest first; the same list for as long as no ink of the place changes. */
export function listInkGroups(data: HasExt, key: PageKey): readonly InkGroupEntry[] {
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
      .sort((a, b) => a.location.z - b.location.z || compareText(timeOf(a), timeOf(b)) || compareText(a.id, b.id))
    lists.set(key, list)
  }
  return list
}

export const shownGroupsOf = remembered((entries: readonly InkGroupEntry[]): readonly ShownGroup[] =>
  entries.flatMap(({ id, strokes, location: { x, y, s, pa = false } }) => (strokes ? [{ id, x, y, s, pa, strokes }] : [])),
)

/** The text to store. Whoever reads it later gets these very strokes, with all that was computed for them. */
export function storedText(strokes: readonly InkStroke[]): string {
  const text = encodeStrokes(strokes)
  keepStrokes(text, strokes)
  return text
}

/** The indexes of the strokes that a circle touches on its way between two points of the place. */
export function strokesAlong(group: ShownGroup, from: InkPoint, to: InkPoint, radius: number): number[] {
  const factor = group.s / INK_LIMITS.scale.usual
  const inGroup = ([x, y]: InkPoint): InkPoint => [(x - group.x) / factor, (y - group.y) / factor]
  const [a, b, reach] = [inGroup(from), inGroup(to), radius / factor]
  const way = frameAround([a, b], reach)
  if (!framesOverlap(way, inkBounds(group.strokes))) return []
  return group.strokes.flatMap((stroke, index) =>
    framesOverlap(way, strokeFrame(stroke)) && sweepHitsStroke(drawableOf(stroke), a, b, reach) ? [index] : [],
  )
}

/** The topmost group with a stroke near the point. */
export function inkGroupAt(groups: readonly ShownGroup[], point: InkPoint, radius: number): ShownGroup | undefined {
  return groups.findLast((group) => strokesAlong(group, point, point, radius).length > 0)
}

const NONE: readonly InkGroupEntry[] = []
const listsOf = remembered((_: ExtNamespace) => new Map<PageKey, readonly InkGroupEntry[]>())
const timeOf = ({ item }: { item: ExtRecord }) => (typeof item.t === 'string' ? item.t : '')

const readStrokes = remembered(({ st }: ExtRecord): Pick<InkGroupEntry, 'state' | 'strokes'> => {
  const known = typeof st === 'string' ? strokesByText.get(st)?.deref() : undefined
  const strokes = known ?? decodeStrokes(st)
  if (strokes === null || strokes === 'newer') return { state: strokes ?? 'bad', strokes: null }
  if (!known) keepStrokes(st as string, strokes)
  return { state: 'ok', strokes }
})

/** A moved group is a new record with the old text. The strokes are kept by their records; this only finds them again. */
const strokesByText = new Map<string, WeakRef<readonly InkStroke[]>>()
const forgotten = new FinalizationRegistry<string>((text) => {
  if (!strokesByText.get(text)?.deref()) strokesByText.delete(text)
})

function keepStrokes(text: string, strokes: readonly InkStroke[]): void {
  strokesByText.set(text, new WeakRef(strokes))
  forgotten.register(strokes, text)
}
