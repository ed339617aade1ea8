// The part of a planner's extension bag that its cover is made of, so that a cover can be designed apart from its planner.
import { isRecord } from '../base/json.ts'
import type { ExtBag, ExtRecord } from '../records/types.ts'
import { diffExt } from './changes.ts'

/** Pads and stickers count, since any of them may sit on the cover. */
export const isCoverNamespace = (ns: string): boolean => /^(?:cover$|photo$|cimg-|pad-|deco-)/.test(ns)

const filtered = (ext: ExtBag, keeps: (ns: string) => boolean): ExtBag =>
  Object.fromEntries(Object.entries(ext).filter(([ns]) => keeps(ns)))

export const coverExtOf = (ext: ExtBag): ExtBag => filtered(ext, isCoverNamespace)

export const withCoverExt = (ext: ExtBag, cover: ExtBag): ExtBag => ({
  ...filtered(ext, (ns) => !isCoverNamespace(ns)),
  ...cover,
})

/** Null removes the record. */
export interface CoverExtChange {
  readonly ns: string
  readonly id: string
  readonly after: ExtRecord | null
}

/** Records that are the very same objects are not looked into. */
export const coverExtChanges = (from: ExtBag, to: ExtBag): CoverExtChange[] =>
  from === to ? [] : diffExt(from, to).flatMap(({ ns, id, after }) => (isCoverNamespace(ns) ? { ns, id, after } : []))

export function isCoverExtChange(change: unknown): change is CoverExtChange {
  if (!isRecord(change)) return false
  const { ns, id, after } = change
  return typeof ns === 'string' && isCoverNamespace(ns) && typeof id === 'string' && (after === null || isRecord(after))
}

/** Pads and stickers on the pages stay. */
export function stripCoverDesign(ext: ExtBag): ExtBag {
  const isOnCover = ({ loc }: ExtRecord) => isRecord(loc) && loc.at === 'cover'
  const offCover = Object.entries(filtered(ext, (ns) => /^(?:pad|deco)-/.test(ns))).flatMap(([ns, records]) => {
    const left = Object.entries(records).filter(([, record]) => !isOnCover(record))
    return left.length ? [[ns, Object.fromEntries(left)] as const] : []
  })
  return withCoverExt(ext, Object.fromEntries(offCover))
}
