// New places for pads beside the planner, and for stickers whose place cannot be read.
import { extRecord, type HasExt } from '../../records/ext-bag.ts'
import { perNamespace } from '../../records/per-namespace.ts'
import type { DayKey, PageKey, PlannerDraft } from '../../records/types.ts'
import { DECO_NS_RE, mergeLoc, normalizeDeco, normalizePad, padNamespaceOf, patchPadRecord } from '../records.ts'
import { changedLoc, deskLoc } from './squares.ts'

export interface DeskPlacement {
  readonly id: string
  readonly side: 'l' | 'r'
  readonly dx: number
  readonly dy: number
  readonly onMemo?: boolean
  /** It is kept there, but can't be seen. */
  readonly noRoom?: boolean
}

/** Without these a pad keeps its day. */
export interface DeskDays {
  readonly toAt?: PageKey
  /** For a pad whose own place cannot be read. */
  readonly lostAt?: PageKey
}

/** The places come from another process: one that does not fit is passed over, and so is a pad that lies on paper by now. */
export function applyDeskPlacementsIn(
  data: PlannerDraft,
  places: readonly DeskPlacement[],
  { toAt, lostAt }: DeskDays,
): boolean {
  const moves = places.flatMap(({ id, side, dx, dy, onMemo }) => {
    const ns = padNamespaceOf(data, id)
    if (ns === null || !['l', 'r'].includes(side) || ![dx, dy].every(Number.isInteger)) return []
    const record = extRecord(data, ns, id)!
    const { where, lost, at } = normalizePad(record)
    const loc =
      where === 'desk' && changedLoc(record, deskLoc(toAt ?? (lost ? lostAt : null) ?? at, side, dx, dy, onMemo))
    return loc ? { ns, id, loc } : []
  })
  for (const { ns, id, loc } of moves) patchPadRecord(data, ns, id, { loc })
  return moves.length > 0
}

const lostByMonth = perNamespace(DECO_NS_RE, (stickers) => stickers.filter(({ item }) => !normalizeDeco(item).drawn))

export const lostStickersOf = (data: HasExt) => lostByMonth(data).flat()

const GATHERED = { x: 558, y: 960, step: 40, perRow: 5, rows: 22 }

/** In rows around the middle of the day's page; they start over before they would leave it. */
export function gatherLostStickersIn(data: PlannerDraft, today: DayKey): boolean {
  const lost = lostStickersOf(data)
  const { x, y, step, perRow, rows } = GATHERED
  for (const [at, { ns, id, item }] of lost.entries()) {
    const spot = { x: x + (at % perRow) * step, y: y + (Math.floor(at / perRow) % rows) * step }
    patchPadRecord(data, ns, id, { loc: mergeLoc(item.loc, { at: `d:${today}`, pg: 'd', ...spot }) })
  }
  return lost.length > 0
}
