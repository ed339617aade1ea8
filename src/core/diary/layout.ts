// The printed form of a diary page. A diary has one part, or two when the day needs more room; ONE LINE stays at the foot of the last.
import type { PageForm } from '../inserts/forms.ts'
import { INSERT_TITLE_REGION, thousandths, type WritingRegion } from '../page/regions.ts'
import { type DiaryModule, isDiaryModule } from './modules.ts'

export type DiaryPart = 1 | 2

/**
 * A row piece narrower than bodyWidth is taken to lie beside a photo, so this has to equal the
 * width of a whole row after rounding to thousandths.
 */
export const DIARY_METRICS = {
  left: 55.4,
  right: 1226.99,
  pitch: 76.12,
  bodyLeft: 63.4,
  bodyWidth: 1155.59,
  fs: 50,
  bandRuleY: 356,
} as const

const M = DIARY_METRICS

export const DIARY_MODULE_BAND = { top: 226, bottom: 356, middle: 291, gutter: 20, labelColumn: 134.6 } as const
export const DIARY_ICON_ROW = { size: 56, step: 76 } as const

/**
 * The top is that of the first row, not a baseline; row n, counted from 0, ends at top + pitch *
 * (n + 1).
 */
const ruled = (field: string, top: number, count: number): WritingRegion => ({
  field,
  mode: 'sit',
  top,
  pitch: M.pitch,
  count,
  left: M.bodyLeft,
  width: M.bodyWidth,
  fs: M.fs,
})

export const DIARY_ONE_LINE = { baseline: 1730, ruleY: 1724, slots: ruled('line', 1736, 1) } as const

export interface DiaryBounds {
  readonly x0: number
  readonly y0: number
  readonly x1: number
  readonly y1: number
}

export interface DiaryPartLayout {
  readonly part: DiaryPart
  readonly expanded: boolean
  readonly body: WritingRegion
  readonly oneLine: WritingRegion | null
  /** Where photos may lie. */
  readonly zone: DiaryBounds
}

function partLayout(part: DiaryPart, expanded: boolean, top: number, rows: number): DiaryPartLayout {
  const isLast = part === 2 || !expanded
  // Photos may start 8 above the first row. On the last part they stop at 1716, 8 short of the
  // rule of ONE LINE; elsewhere they may go down to 1880.
  const zone = { x0: 31.4, y0: thousandths(top - 8), x1: 1250.99, y1: isLast ? 1716 : 1880 }
  return { part, expanded, body: ruled('text', top, rows), oneLine: isLast ? DIARY_ONE_LINE.slots : null, zone }
}

/**
 * The second part begins three pitches higher than the first, 364 - 3 * 76.12 = 135.64, so its 20
 * rows end at 1658.04, just where the 17 of a single page do. Built once and shared by all
 * callers.
 */
const layouts = {
  only: partLayout(1, false, 364, 17),
  first: partLayout(1, true, 364, 19),
  second: partLayout(2, true, 135.64, 20),
}

export function diaryPageLayout(part: DiaryPart, expanded: boolean): DiaryPartLayout {
  return part === 2 ? layouts.second : expanded ? layouts.first : layouts.only
}

/**
 * Text such as '2' and fractions do not count, and integers above 2 still mean two parts.
 */
export const isTwoPageDiary = (pp: unknown): boolean => Number.isInteger(pp) && (pp as number) >= 2

/** What text boxes snap to. */
export function diaryPartForm(part: DiaryPart, expanded: boolean): PageForm {
  const { body, oneLine } = diaryPageLayout(part, expanded)
  // Spreading false adds no key, so the second part has no title at all.
  return {
    kind: 'diary',
    ...(part === 1 && { title: INSERT_TITLE_REGION }),
    regions: oneLine ? [body, oneLine] : [body],
  }
}

export interface DiaryModuleSlot {
  readonly id: DiaryModule
  readonly x: number
  readonly w: number
  /** The room beside the label, as one line of writing. */
  readonly text: WritingRegion
}

/**
 * Two modules get (1171.59 - 20) / 2 = 575.795 each. A count of zero gives an empty list.
 */
export function moduleBandSlots(count: number): { readonly x: number; readonly w: number }[] {
  const { gutter } = DIARY_MODULE_BAND
  const w = thousandths((M.right - M.left - gutter * (count - 1)) / count)
  return Array.from({ length: count }, (_, index) => ({ x: thousandths(M.left + index * (w + gutter)), w }))
}

/** A module of a later version keeps its room and shows nothing. */
export function diaryModuleSlots(modules: readonly string[]): DiaryModuleSlot[] {
  const { middle, labelColumn } = DIARY_MODULE_BAND
  return moduleBandSlots(modules.length).flatMap(({ x, w }, index) => {
    const id = modules[index]
    // Dropped only after the widths are shared out, so the modules beside it do not move.
    if (!isDiaryModule(id)) return []
    const room = { left: thousandths(x + labelColumn), width: thousandths(w - labelColumn - 8) }
    // The order of the spreads matters: room replaces the body's left and width. One row of 76.12
    // centred on 291 starts at 252.94.
    const text = { ...ruled(id, thousandths(middle - M.pitch / 2), 1), ...room, mode: 'centre', fs: 44 } as const
    return [{ id, x, w, text }]
  })
}

/** Two D-days share the height of the band. */
export function ddaySlots(slot: WritingRegion, count: number): WritingRegion[] {
  const { middle } = DIARY_MODULE_BAND
  // Two rows of 52 meet at the middle, from 239 to 343, inside the band's 226 to 356. A count
  // above two still gives two.
  return count <= 1 ? [slot] : [middle - 52, middle].map((top) => ({ ...slot, top, pitch: 52, fs: 34 }))
}
