// Groups of pen strokes on inserted pages and memo pads, with the strokes in their encoded form.
import { extPatch, extRecord, extSet, type HasExt } from '../records/ext-bag.ts'
import type { ExtRecord, IsoTime, PageKey, PlannerDraft } from '../records/types.ts'
import { deleteInkGroup, inkCharsOfTarget, inkNamespaceOf, inkRecordsOf, pageGroupOfPart } from './attachments.ts'
import { moveInStack, orderAbove } from './stacking.ts'

/** Encoded characters that one place may hold. */
export const INK_LIMITS = { page: 131_072, pad: 32_768 } as const

const USUAL_SCALE = 1000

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

/** The groups of the place, the lowest first. */
export function inkGroupsAt(data: HasExt, place: InkPlace) {
  const part = place.kind === 'page' ? (place.part ?? 1) : 1
  const ns = inkNamespaceOf(inkTargetOfPlace(place))
  return inkRecordsOf(data, inkTargetOfPlace(place))
    .filter(({ location }) => (location.part ?? 1) === part)
    .map((group) => ({ ns, ...group }))
    .sort((a, b) => a.location.z - b.location.z || (a.id < b.id ? -1 : 1))
}

/** Writes a group or rewrites it; false when the place has no room for its strokes. */
export function writeInkIn(data: PlannerDraft, place: InkPlace, group: InkGroupInput, now: IsoTime): boolean {
  const target = inkTargetOfPlace(place)
  const ns = inkNamespaceOf(target)
  const before = extRecord(data, ns, group.id)
  const held = inkCharsOfTarget(data, target) - (typeof before?.st === 'string' ? before.st.length : 0)
  if (held + group.strokes.length > INK_LIMITS[place.kind]) return false
  const at = { x: Math.round(group.x), y: Math.round(group.y) }
  const s = group.s === undefined ? before?.s : group.s === null || group.s === USUAL_SCALE ? undefined : group.s
  if (before) {
    extPatch(data, ns, group.id, { loc: { ...(before.loc as ExtRecord), ...at }, st: group.strokes, s })
    return true
  }
  const part = place.kind === 'page' ? { pg: pageGroupOfPart(place.part) } : {}
  extSet(data, ns, group.id, {
    loc: { at: target, ...part, ...at },
    st: group.strokes,
    z: group.z ?? orderAbove(inkGroupsAt(data, place).map(({ location }) => location.z)),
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
  return moveInStack(data, inkGroupsAt(data, place), id, step)
}
