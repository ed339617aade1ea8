// A sheet of a layout in miniature.
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import {
  cutLineGeometry,
  fitPageInFrame,
  layoutKindOf,
  pageFrameOf,
  pagesPerSheet,
  type PrintLayout,
  sheetSizeOf,
} from '../../core/print/layouts.ts'

/**
 * Draws a small picture of a print layout as an SVG whose coordinates are the sheet's own units.
 * Each page position on the sheet is placed with the same geometry functions that the layouts
 * module offers, and then filled with a rough day or a grid of columns. Line widths are divided by
 * the scales in force, so they look alike at any icon size.
 */
const [ACCENT, TINT, RULE] = ['#E0674B', '#FAD0C2', '#C9C6BF']

/** `size` is the longer side. */
export function PaperLayoutIcon({ layout, size }: { layout: PrintLayout; size: number }) {
  const sheet = sheetSizeOf(layout)
  const kind = layoutKindOf(layout)
  // Pixels per sheet unit. With a size of 40 the longer side becomes 40 pixels and the shorter one
  // keeps its proportion.
  const k = size / Math.max(sheet.width, sheet.height)
  return (
    <svg
      className="pf-sheet"
      width={sheet.width * k}
      height={sheet.height * k}
      viewBox={`0 0 ${sheet.width} ${sheet.height}`}
      aria-hidden
    >
      {Array.from({ length: pagesPerSheet(layout) }, (_, position) => {
        // The group shrinks its strokes by `scale` and the view box by `k`, so a width of 1 / (k *
        // scale) comes out as one pixel.
        const { x, y, scale } = fitPageInFrame(kind, pageFrameOf(layout, position))
        return (
          <g
            key={position}
            transform={`translate(${x} ${y}) scale(${scale})`}
            stroke={RULE}
            strokeWidth={1 / (k * scale)}
          >
            {kind === 'daily' ? <Day /> : <Columns rows={kind === 'monthly' ? 4 : 1} />}
          </g>
        )
      })}
      {layout === 'dailyHalf' && (
        <path d={cutLineGeometry(sheet).dashed} stroke="#9A96A0" strokeWidth={0.8 / k} strokeDasharray={1.6 / k} />
      )}
    </svg>
  )
}

const Day = () => (
  <>
    <rect x={110} y={130} width={620} height={190} rx={70} fill={ACCENT} stroke="none" />
    <path d={[680, 1060, 1440, 1820].map((y) => `M110 ${y}H760`).join('')} />
    <rect x={870} y={520} width={300} height={1340} rx={60} fill={TINT} stroke="none" />
  </>
)

function Columns({ rows }: { rows: number }) {
  const { width, height } = PAGE_DESIGN_SIZE.weekly
  // Leaves 90 units free on the left and right, and 40 below: 290 at the top plus 40 make the 330
  // taken off the height.
  const [left, top, across, down] = [90, 290, width - 180, height - 330]
  // Seven columns need eight lines, the last one at 7/7 on the right edge. Rows work likewise: 4
  // rows give 5 lines.
  const columns = Array.from({ length: 8 }, (_, at) => `M${left + (across * at) / 7} ${top}v${down}`)
  const lines = Array.from({ length: rows + 1 }, (_, at) => `M${left} ${top + (down * at) / rows}h${across}`)
  return (
    <>
      <rect x={left} y={30} width={640} height={150} rx={60} fill={ACCENT} stroke="none" />
      <path d={[...columns, ...lines].join('')} />
    </>
  )
}
