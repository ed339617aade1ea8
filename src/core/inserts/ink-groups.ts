// Groups of pen strokes on inserted pages and memo pads, with the strokes in their encoded form.
import { listInkGroups } from '../ink/groups.ts'
import { inkFits, InkLimits } from '../ink/limits.ts'
import { extPatch, extRecord, extSet, KEEP_ID } from '../records/ext-bag.ts'
import type { ExtRecord, IsoTime, PageKey, PlannerDraft } from '../records/types.ts'
import {
  deleteInkGroup,
  ensureKeepRecord,
  inkCharsOfTarget,
  inkNamespaceOf,
  pageGroupOfPart,
  partPageKey,
} from './attachments.ts'
import { moveInStack, orderAbove } from './stacking.ts'

export type InkPlace =
  | { readonly kind: 'page'; readonly pageId: string; readonly part?: 1 | 2 }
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

/** Writes a group or rewrites it; false when the place has no room for its strokes. */
export function writeInkGroup(data: PlannerDraft, place: InkPlace, group: InkGroupInput, now: IsoTime): boolean {
  if (group.id === KEEP_ID) return false
  const target = inkTargetOfPlace(place)
  const ns = inkNamespaceOf(target)
  const before = extRecord(data, ns, group.id)
  const added = group.strokes.length - (typeof before?.st === 'string' ? before.st.length : 0)
  // Two devices together may have filled a place beyond its limit. What adds nothing is still taken there.
  if (added > 0 && !inkFits(place.kind, inkCharsOfTarget(data, target), added)) return false
  const at = { x: Math.round(group.x), y: Math.round(group.y) }
  const s =
    group.s === undefined ? before?.s : group.s === null || group.s === InkLimits.scale.usual ? undefined : group.s
  if (before) {
    extPatch(data, ns, group.id, { loc: { ...(before.loc as ExtRecord), ...at }, st: group.strokes, s })
    return true
  }
  const part = place.kind === 'page' ? { pg: pageGroupOfPart(place.part) } : {}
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

export interface InkRest {
  readonly id: string
  /** What is left of the group; null when nothing is. */
  readonly strokes: string | null
}

export function eraseInkIn(data: PlannerDraft, place: InkPlace, rests: readonly InkRest[]): boolean {
  const target = inkTargetOfPlace(place)
  const ns = inkNamespaceOf(target)
  let changed = false
  for (const { id, strokes } of rests) {
    if (!extRecord(data, ns, id)) continue
    if (strokes === null) deleteInkGroup(data, target, id)
    else extPatch(data, ns, id, { st: strokes })
    changed = true
  }
  return changed
}

export function orderInkIn(data: PlannerDraft, place: InkPlace, id: string, step: 1 | -1): boolean {
  return moveInStack(data, listInkGroups(data, pageOrPadKey(place)), id, step)
}
