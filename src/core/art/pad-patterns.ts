// The lines, squares, dots and checks printed on a pad. They keep their spacing at every pad size, as the writing does.
import { padMetrics } from '../pads/paper-layout.ts'
import { BASE_PACK } from './base-pack.ts'
import { type ArtOp, patternColourOf, ruledStroke } from './ops.ts'
import type { PackItem } from './pack.ts'
import { circlePath, linePath, type Path, rectPath, scalePath } from './path.ts'

/** `height` is that of the shown paper, in page units. */
export function patternOps(item: PackItem | null, sz: unknown, height: number, k: number): ArtOp[] {
  const { colors } = BASE_PACK
  const { step, ruleW, gridW, dotR, gingham } = BASE_PACK.pad.pattern
  // Measured without `k`, so the spacing is worked out in page units and scaled once, in `drawn`.
  const { w, glue, textTop, line } = padMetrics(sz)
  const across = (y: number) => linePath(0, y, w, y)
  const columns = steps(step, step, w)
  const rows = steps(glue + step, step, height)
  // Joins the pieces into one path and so one operation. With no pieces there is none, rather than
  // one with an empty path.
  const drawn = (paths: Path[], op: (d: Path) => ArtOp) => (paths.length > 0 ? [op(scalePath(paths.flat(), k))] : [])

  switch (item?.pattern) {
    case 'lined':
      // The first rule lies one line below the top of the text, under the first row of writing.
      return drawn(steps(textTop + line, line, height).map(across), (d) =>
        ruledStroke(patternColourOf(item, colors.rule), ruleW * k, d),
      )
    case 'grid':
      return drawn([...columns.map((x) => linePath(x, glue, x, height)), ...rows.map(across)], (d) =>
        ruledStroke(patternColourOf(item, colors.grid), gridW * k, d),
      )
    case 'dot':
      return drawn(
        rows.flatMap((y) => columns.map((x) => circlePath(x, y, dotR))),
        (d) => ({ op: 'fill', color: patternColourOf(item, colors.dot), d }),
      )
    case 'gingham': {
      // Bands are half a step wide and start a quarter in. With a step of 40 they cover 10 to 30,
      // 50 to 70 and so on; one that would pass the edge is cut there.
      const [first, band] = [gingham.step / 4, gingham.step / 2]
      const upright = steps(first, gingham.step, w).map((x) => rectPath(x, glue, Math.min(band, w - x), height - glue))
      const lying = steps(glue + first, gingham.step, height).map((y) => rectPath(0, y, w, Math.min(band, height - y)))
      // Two fills, so that the crossings come out darker.
      return [upright, lying].flatMap((bands) =>
        drawn(bands, (d) => ({ op: 'fill', color: patternColourOf(item, colors.grid), a: gingham.a, d })),
      )
    }
    case undefined:
      return []
  }
}

/**
 * Positions from `first` up to, but not including, `end`: 10, 40, 100 gives 10, 50, 90, while an
 * end of 90 gives 10, 50. An end before `first` gives none, as on a low folded pad. `step` must be
 * above zero.
 */
function steps(first: number, step: number, end: number): number[] {
  return Array.from({ length: Math.max(0, Math.ceil((end - first) / step)) }, (_, at) => first + at * step)
}
