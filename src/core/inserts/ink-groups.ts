// Groups of pen strokes on inserted pages and memo pads, with the strokes in their encoded form.
import { listInkGroups, strokesOfText } from '../ink/groups.ts'
import { inkFits, InkLimits } from '../ink/limits.ts'
import { toInkMiddle } from '../ink/on-days.ts'
import { placeOnInsert } from '../pads/day-boxes.ts'
import { extMove, extPatch, extRecord, extSet, type HasExt, KEEP_ID } from '../records/ext-bag.ts'
import type { ExtRecord, IsoTime, PageKey, PlannerDraft } from '../records/types.ts'
import {
  deleteInkGroup,
  ensureKeepRecord,
  inkCharsOfTarget,
  inkNamespaceOf,
  pageGroupOfPart,
  partPageKey,
} from './attachments.ts'
import type { InsertDays } from './day-boxes.ts'
import { moveInStack, orderAbove } from './stacking.ts'

export type InkPlace =
  | {
      readonly kind: 'page'
      readonly pageId: string
      readonly part?: 1 | 2 | undefined
      readonly days?: InsertDays | undefined
    }
  | { readonly kind: 'pad'; readonly padId: string }

export interface InkGroupInput {
  readonly id: string
  /** The encoded strokes. */
  readonly strokes: string
  readonly x: number
  readonly y: number
  /** Scale in thousandths; null for the usual one, none keeps what the group has. */
  readonly s?: number | null
  readonly z?: number
  /** Painted with a highlighter pen. */
  readonly pa?: boolean
}

export const inkTargetOfPlace = (place: InkPlace): PageKey =>
  place.kind === 'page' ? `i:${place.pageId}` : `p:${place.padId}`

/** With "#2" for the second part of a page. */
export const pageOrPadKey = (place: InkPlace): PageKey =>
  partPageKey(inkTargetOfPlace(place), place.kind === 'page' ? place.part : 1)

/** The page or pad that keeps the group: that of the week beside it may keep what lies on a Sunday. */
export function inkKeeperOf(data: HasExt, place: InkPlace, id: string): PageKey {
  const target = inkTargetOfPlace(place)
  const beside = place.kind === 'page' && place.days?.beside
  const isBeside = beside && !extRecord(data, inkNamespaceOf(target), id)
  return isBeside && extRecord(data, inkNamespaceOf(`i:${beside.id}`), id) ? `i:${beside.id}` : target
}

/** Writes a group or rewrites it; false when the place has no room for its strokes. */
export function writeInkGroup(data: PlannerDraft, place: InkPlace, group: InkGroupInput, now: IsoTime): boolean {
  if (group.id === KEEP_ID) return false
  const target = inkTargetOfPlace(place)
  const ns = inkNamespaceOf(target)
  const keeper = inkKeeperOf(data, place, group.id)
  const before = extRecord(data, inkNamespaceOf(keeper), group.id)
  const added = group.strokes.length - (typeof before?.st === 'string' ? before.st.length : 0)
  // Two devices together may have filled a place beyond its limit. What adds nothing is still taken there.
  if (added > 0 && !inkFits(place.kind, inkCharsOfTarget(data, target), added)) return false
  const s =
    group.s === undefined ? before?.s : group.s === null || group.s === InkLimits.scale.usual ? undefined : group.s
  const at = placeOfGroup(place, group, s)
  const part = place.kind === 'page' ? { pg: pageGroupOfPart(place.part) } : {}
  if (before) {
    if (keeper !== target) {
      ensureKeepRecord(data, ns)
      extMove(data, inkNamespaceOf(keeper), group.id, ns, group.id)
    }
    const { spot: _, ...loc } = before.loc as ExtRecord
    const moved = keeper === target ? at : { at: target, ...part, ...at }
    extPatch(data, ns, group.id, { loc: { ...loc, ...moved }, st: group.strokes, s })
    return true
  }
  const z = group.z ?? orderAbove(listInkGroups(data, pageOrPadKey(place)).map(({ location }) => location.z))
  ensureKeepRecord(data, ns)
  extSet(data, ns, group.id, {
    loc: { at: target, ...part, ...at },
    st: group.strokes,
    z,
    t: now,
    ...(group.pa && place.kind === 'page' && { pa: 1 }),
    ...(s !== undefined && { s }),
  })
  return true
}

function placeOfGroup(place: InkPlace, { x, y, strokes }: InkGroupInput, s: unknown) {
  const point = { x: Math.round(x), y: Math.round(y) }
  const drawn = place.kind === 'page' && place.days ? strokesOfText(strokes) : null
  if (!drawn) return point
  const middle = toInkMiddle({ strokes: drawn, s: typeof s === 'number' ? s : InkLimits.scale.usual })
  const { days } = place as Extract<InkPlace, { kind: 'page' }>
  return placeOnInsert(days, point, { x: point.x + middle.x, y: point.y + middle.y })
}

export interface InkRest {
  readonly id: string
  /** What is left of the group; null when nothing is. */
  readonly strokes: string | null
}

export function eraseInkIn(data: PlannerDraft, place: InkPlace, rests: readonly InkRest[]): boolean {
  let changed = false
  for (const { id, strokes } of rests) {
    const keeper = inkKeeperOf(data, place, id)
    const ns = inkNamespaceOf(keeper)
    if (!extRecord(data, ns, id)) continue
    if (strokes === null) deleteInkGroup(data, keeper, id)
    else extPatch(data, ns, id, { st: strokes })
    changed = true
  }
  return changed
}

export function orderInkIn(data: PlannerDraft, place: InkPlace, id: string, step: 1 | -1): boolean {
  const key = partPageKey(inkKeeperOf(data, place, id), place.kind === 'page' ? place.part : 1)
  return moveInStack(data, listInkGroups(data, key), id, step)
}

export const removeInkIn = (data: PlannerDraft, place: InkPlace, id: string): boolean =>
  deleteInkGroup(data, inkKeeperOf(data, place, id), id)
