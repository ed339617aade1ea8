// Where a text box lies. It takes after what is under it: whole squares on a grid, whole rules on lines, its own size on free paper.
import { clamp } from '../base/numbers.ts'
import { roundHalfAway } from '../base/text.ts'
import type { TextBoxPlace } from '../inserts/attachments.ts'
import { TEXT_BOX_LIMITS } from '../inserts/text-boxes.ts'
import type { PageForm } from '../inserts/forms.ts'
import { type SquaredGrid, thousandths, tidyRegion, type WritingRegion } from '../page/regions.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'

/**
 * Both ends are allowed; the pair is spread into `clamp` as its last two arguments.
 */
type Range = readonly [least: number, most: number]

/**
 * The `ln` sizes count rules or squares to one row of writing, the `fs` sizes are those of
 * letters. A new box on a grid gets 2 * 20 = 40, the same size as on free paper.
 */
const TEXT_BOX_SIZES = {
  lnLine: [1, 3] as Range,
  lnGrid: [1, 6] as Range,
  lnGridDefault: 2,
  fsPerCell: 20,
  fsFree: [24, 200] as Range,
  fsFreeDefault: 40,
  fsFreeStep: 1.25,
  freePitchPerFs: 1.903,
  freeDefaultW: 600,
} as const

const S = { ...TEXT_BOX_SIZES, minW: TEXT_BOX_LIMITS.minW }
const PAGE = PAGE_DESIGN_SIZE.daily

export interface BoxRuling {
  readonly ruling: 'grid' | 'line' | 'free'
  /** The rows that the box may fill, down to the end of what it lies on. */
  readonly region: WritingRegion
  /** The height of one square or rule under it. */
  readonly step: number | null
}

/** The ruled or squared region under a point. */
export function writingRegionAt({ regions }: PageForm, x: number, y: number): WritingRegion | null {
  const holds = ({ mode, grid, left, width, top, pitch, count }: WritingRegion) => {
    // Rules can be pressed up to 8 units beside their ends; a grid ends exactly at its outer
    // squares.
    const [x0, x1] = grid ? [grid.x0, grid.x0 + grid.cols * grid.cell] : [left - 8, left + width + 8]
    // A centred region counts only if it has a grid. The lower edge is left out, so a point on it
    // belongs to what follows below.
    return (mode === 'sit' || (mode === 'centre' && grid)) && x >= x0 && x <= x1 && y >= top && y < top + pitch * count
  }
  return regions.find(holds) ?? null
}

/** A new box at a pressed point; it reaches to the right end of its ruling. */
export function snapTextBox(form: PageForm, x: number, y: number): TextBoxPlace {
  const under = writingRegionAt(form, x, y)
  if (under?.grid) {
    const { x0, y0, cell, first, last, rows } = under.grid
    const ln = S.lnGridDefault
    // Starting no later than two squares before the end leaves a new box at least two squares
    // wide.
    const column = clamp(Math.floor((x - x0) / cell), first, last - 2)
    // Half the height is taken off so that the box lies around the press: 5.3 squares down with
    // `ln` 2 gives 4.3, so it covers squares 4 to 6.
    const row = clamp(roundHalfAway((y - y0) / cell - ln / 2), 0, rows - ln)
    return rounded({ x: x0 + column * cell, y: y0 + row * cell, w: (last - column) * cell, ln })
  }
  if (under) {
    // Floor, not rounding, keeps the box on the rule that was pressed, even near its lower edge.
    const top = under.top + Math.floor((y - under.top) / under.pitch) * under.pitch
    // An endless width is cut by `alongRules` to what is left up to the end of the rules.
    return rounded({ ...alongRules(under, x, Infinity), y: top, ln: 1 })
  }
  // A free row is 40 * 1.903 = 76.12 high; half of it goes above the press, as far as the page
  // allows.
  const pitch = S.fsFreeDefault * S.freePitchPerFs
  const left = clamp(x, 0, PAGE.width - S.minW)
  const top = clamp(y - pitch / 2, 0, PAGE.height - pitch)
  return rounded({ x: left, y: top, w: Math.min(S.freeDefaultW, PAGE.width - left), fs: S.fsFreeDefault })
}

/**
 * Turns a stored place into rows to write on; moving and resizing start from its result. On a
 * ruling the rounded corner is set back onto the exact square or rule first, and a missing or
 * unfit `ln` or `fs` is replaced or clamped.
 */
export function textBoxRuling(form: PageForm, box: TextBoxPlace): BoxRuling {
  const under = regionOf(form, box)
  const rows = (mode: 'sit' | 'centre', at: TextBoxPlace, pitch: number, bottom: number, fs: number) => {
    // Floor drops a row that does not fit whole, so the quotient is tidied first, or a tiny
    // shortfall would cost a full row. One row remains even where less is left.
    const count = Math.max(1, Math.floor(thousandths((bottom - at.y) / pitch)))
    return tidyRegion({ field: 'box', mode, top: at.y, pitch, count, left: at.x, width: at.w, fs })
  }
  if (under?.grid) {
    const { y0, cell, rows: squares } = under.grid
    const ln = clamp(whole(box.ln, S.lnGridDefault), ...S.lnGrid)
    const region = rows('centre', onSquares(under.grid, box, ln), ln * cell, y0 + squares * cell, S.fsPerCell * ln)
    return { ruling: 'grid', region, step: cell }
  }
  if (under) {
    const { top, pitch, count, fs } = under
    const ln = clamp(whole(box.ln, 1), ...S.lnLine)
    const region = rows('sit', onRules(under, box, 1), ln * pitch, top + count * pitch, fs * ln)
    return { ruling: 'line', region, step: pitch }
  }
  const fs = clamp(whole(box.fs, S.fsFreeDefault), ...S.fsFree)
  const at = { ...box, w: clamp(box.w, S.minW, PAGE.width) }
  return { ruling: 'free', region: rows('centre', at, fs * S.freePitchPerFs, PAGE.height, fs), step: null }
}

/** On another ruling the box keeps the size of its writing as well as that allows. */
export function moveTextBox(form: PageForm, box: TextBoxPlace, dx: number, dy: number): TextBoxPlace {
  const { ruling, region } = textBoxRuling(form, box)
  const x = clamp(region.left + dx, 0, PAGE.width - S.minW)
  const to = { x, y: clamp(region.top + dy, 0, PAGE.height - region.pitch), w: region.width }
  const under = regionOf(form, to)
  if (under?.grid) {
    // Between grids the number of squares is kept. From elsewhere the letters decide: 80 / 20
    // makes rows four squares high.
    const cells = ruling === 'grid' ? region.pitch / under.grid.cell : region.fs / S.fsPerCell
    const ln = clamp(Math.round(cells), ...S.lnGrid)
    return rounded({ ...onSquares(under.grid, to, ln), ln })
  }
  if (under) {
    // Between rules the number of rules is kept; otherwise the letter size is divided by that of
    // the new rules.
    const ln = clamp(Math.round(ruling === 'line' ? region.pitch / under.pitch : region.fs / under.fs), ...S.lnLine)
    return rounded({ ...onRules(under, to, ln), ln })
  }
  return rounded({ ...to, w: clamp(to.w, S.minW, PAGE.width - x), fs: clamp(Math.round(region.fs), ...S.fsFree) })
}

/** Larger (1) or smaller (-1) writing. */
export function resizeTextBox(form: PageForm, box: TextBoxPlace, by: 1 | -1): TextBoxPlace {
  const { ruling, region, step } = textBoxRuling(form, box)
  const { x, y, w } = box
  // Built from `x`, `y` and `w` alone, so that no `ln` stays beside the new `fs`. A size of 190
  // would grow to 237.5 and stops at 200.
  if (step === null) return { x, y, w, fs: clamp(Math.round(region.fs * S.fsFreeStep ** by), ...S.fsFree) }
  return { x, y, w, ln: clamp(Math.round(region.pitch / step) + by, ...(ruling === 'grid' ? S.lnGrid : S.lnLine)) }
}

/** The box with another width. */
export function textBoxFrame(form: PageForm, box: TextBoxPlace, width: number): TextBoxPlace {
  const under = regionOf(form, box)
  const wanted = { ...box, w: width }
  if (!under) return rounded({ ...box, w: clamp(width, S.minW, PAGE.width - box.x) })
  // Only the width is taken from the snapped place; the stored corner stays, so widening never
  // shifts the box.
  return rounded({ ...box, w: (under.grid ? onSquares(under.grid, wanted, 1) : onRules(under, wanted, 1)).w })
}

/** One unit inside the corner, which is stored rounded and may lie just outside of its ruling. */
const regionOf = (form: PageForm, { x, y }: TextBoxPlace) => writingRegionAt(form, x + 1, y + 1)

function onSquares({ x0, y0, cell, first, last, rows }: SquaredGrid, box: TextBoxPlace, ln: number): TextBoxPlace {
  const column = clamp(roundHalfAway((box.x - x0) / cell), first, last - 1)
  const row = clamp(roundHalfAway((box.y - y0) / cell), 0, rows - ln)
  // Rounding brings a stored width of 503 back to ten whole squares; at least one is kept, and
  // none beyond the last.
  return { x: x0 + column * cell, y: y0 + row * cell, w: clamp(Math.round(box.w / cell), 1, last - column) * cell }
}

function onRules(rules: WritingRegion, box: TextBoxPlace, ln: number): TextBoxPlace {
  // The lowest start leaves `ln` rules below it, so that one full row fits.
  const row = clamp(roundHalfAway((box.y - rules.top) / rules.pitch), 0, rules.count - ln)
  return { ...alongRules(rules, box.x, box.w), y: rules.top + row * rules.pitch }
}

function alongRules({ left, width }: WritingRegion, wantedX: number, wantedW: number) {
  // The start stops short of the end by the least width. With rules ending at 1219, a box of 600
  // moved to 900 keeps 319.
  const x = clamp(wantedX, left, left + width - S.minW)
  return { x, w: clamp(wantedW, S.minW, left + width - x) }
}

/**
 * Undefined, fractions and NaN all give way to the default.
 */
const whole = (value: number | undefined, otherwise: number) => (Number.isInteger(value) ? value! : otherwise)

const rounded = (box: TextBoxPlace): TextBoxPlace => ({
  ...box,
  x: roundHalfAway(box.x),
  y: roundHalfAway(box.y),
  w: roundHalfAway(box.w),
})
