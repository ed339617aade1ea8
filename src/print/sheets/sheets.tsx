// Pages on A4 sheets, one sheet below the other, as a browser prints them.
import { memo, useMemo } from 'react'
import type { PrintRenderRequest } from '../../bridge/members/print.ts'
import type { Size } from '../../core/base/rect.ts'
import { firstDayOfWeek } from '../../core/calendar/weeks.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import {
  cutLineGeometry,
  fitPageInFrame,
  layoutKindOf,
  pageFrameOf,
  type PrintLayout,
  PX_PER_PT,
  sheetSizeOf,
} from '../../core/print/layouts.ts'
import type { PrintItem } from '../../core/print/plan.ts'
import type { DayKey } from '../../core/records/types.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PaperSheet } from '../../paper/frame/paper-sheet.tsx'
import { FurtherSheet } from '../../paper/inserts/further-sheet.tsx'
import { FaceWithLayers } from '../../paper/page-face.tsx'
import { useHand } from '../../paper/text/use-hand-font.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { FixedToday } from '../../ui/state/today.ts'

/**
 * A subset of the render request, so a caller that holds one can pass these four fields on as they
 * are.
 */
export type SheetsProps = Pick<PrintRenderRequest, 'layout' | 'sheets' | 'cutGuides' | 'today'>

/** In a hidden window time stands still: what fades in would be printed before it shows. */
const AT_REST = '[data-print-sheet] * { animation: none !important; transition: none !important }'

/**
 * Each sheet is keyed by its first item as JSON, so a sheet stays mounted when others are put
 * before it; two sheets must not begin with the same item. `AT_REST` comes after the given css and
 * holds for what lies inside a sheet.
 */
export function PrintSheets({ layout, sheets, cutGuides, today, css }: SheetsProps & { readonly css: string }) {
  return (
    <FixedToday value={today}>
      <style>{`${css} ${AT_REST}`}</style>
      {sheets.map((items, index) => (
        <PrintSheet key={JSON.stringify(items[0])} {...{ layout, items, cutGuides, today }} first={index === 0} />
      ))}
    </FixedToday>
  )
}

/**
 * The margin is zero because the sheets are as large as the paper and the frames are placed from
 * its edge; a margin would push a full sheet past the page.
 */
const pageRule = ({ width, height }: Size) => `@page { size: ${width}pt ${height}pt; margin: 0 }`
/**
 * Overrides the layout of the host page: a fixed height or hidden overflow there would cut off
 * what follows the first sheet. The text ends without a semicolon, so whatever is appended has to
 * bring one.
 */
const FLOWING =
  'position: static !important; height: auto !important; overflow: visible !important; background: #fff !important; print-color-adjust: exact'

/**
 * These rules hold on screen as well as on paper, so they suit a document that shows nothing but
 * sheets.
 */
export const printCss = (sheet: Size): string =>
  `${pageRule(sheet)} html, body, #root { ${FLOWING}; scrollbar-width: none }`

/**
 * The element with this id has to be a direct child of `body`: in print the other children are
 * hidden, and it would vanish along with a parent.
 */
export const WINDOW_PRINT_ID = 'qm-print-root'

/** For a window that prints itself: on screen nothing of the sheets shows, on paper nothing else. */
export const windowPrintCss = (sheet: Size): string => `
  @media screen {
    #${WINDOW_PRINT_ID} { position: fixed; left: 0; top: 0; z-index: -1; width: 0; height: 0; overflow: hidden; visibility: hidden; pointer-events: none }
  }
  @media print {
    ${pageRule(sheet)}
    html, body { ${FLOWING} }
    body > :not(#${WINDOW_PRINT_ID}) { display: none !important }
  }`

interface SheetProps extends Omit<SheetsProps, 'sheets'> {
  /**
   * The place in this list picks the frame on the sheet, so reordering items moves pages.
   */
  readonly items: readonly PrintItem[]
  readonly first: boolean
}

/**
 * The memo compares props by identity: a sheet is skipped on a new render as long as its `items`
 * array is the same object. `contain: strict` leaves the contents out of the size, which is why
 * width and height are both set.
 */
const PrintSheet = memo(function PrintSheet({ layout, items, cutGuides, today, first }: SheetProps) {
  const sheet = sheetSizeOf(layout)
  return (
    <div
      data-print-sheet=""
      style={{
        position: 'relative',
        width: `${sheet.width}pt`,
        // Rounded up by the browser, a whole sheet would spill onto a second one.
        height: `calc(${sheet.height}pt - 0.5px)`,
        contain: 'strict',
        background: '#fff',
        breakBefore: first ? undefined : 'page',
        breakInside: 'avoid',
      }}
    >
      {items.map((item, position) => (
        <PrintPageFrame key={position} {...{ layout, item, position, today }} />
      ))}
      {cutGuides && <CutLine {...sheet} />}
    </div>
  )
})

/**
 * Fits one page into its frame: the outer box is placed in points and clips, the inner one has the
 * design size and is zoomed down to it.
 */
function PrintPageFrame({
  layout,
  item,
  position,
  today,
}: {
  layout: PrintLayout
  item: PrintItem
  position: number
  today: DayKey
}) {
  const kind = layoutKindOf(layout)
  const { x, y, width, height, scale } = fitPageInFrame(kind, pageFrameOf(layout, position))
  // The fit is reckoned in points, while `zoom` works on CSS pixels, 96 of them to 72 points: a
  // scale of 0.6 becomes a zoom of 0.8.
  const zoom = scale * PX_PER_PT
  // Kept while the zoom stays the same, since a new object would render again whatever reads this
  // context.
  const view = useMemo(() => ({ ...plainPaper, mode: 'print', scale: zoom }) as const, [zoom])
  // Both go into the key of the inner box, so a change of either mounts the page afresh instead of
  // updating it.
  const [hand, weekStart] = [useHand(), useWeekStart()]
  // The item is spread last and wins over the defaults: `{ day }` alone gives slot 0, no front and
  // `further` 0, which draws the face and not a further sheet.
  const { day, slot, front, further } = { day: today, slot: 0, front: null, further: 0, ...item }
  return (
    <div
      style={{
        position: 'absolute',
        left: `${x}pt`,
        top: `${y}pt`,
        width: `${width}pt`,
        height: `${height}pt`,
        overflow: 'clip',
      }}
    >
      {/* Not a transform: the page would still be broken into sheets by its whole height, and lose its lower half. */}
      <div
        key={`${hand.id} ${weekStart}`}
        data-page-kind={kind}
        data-hand={hand.id}
        style={{ position: 'relative', ...PAGE_DESIGN_SIZE[kind], zoom }}
      >
        <PaperViewContext value={view}>
          <PaperSheet kind={kind} printing />
          {further ? (
            <FurtherSheet {...{ day, slot, further }} />
          ) : (
            <FaceWithLayers {...{ kind, day, slot, front }} week={firstDayOfWeek(day, weekStart)} interactive={false} />
          )}
        </PaperViewContext>
      </div>
    </div>
  )
}

/**
 * The viewBox counts in points, so the paths take sheet coordinates directly and a stroke width of
 * 0.5 is half a point on paper.
 */
function CutLine({ width, height }: Size) {
  const { dashed, ticks } = cutLineGeometry({ width, height })
  return (
    <svg
      width={`${width}pt`}
      height={`${height}pt`}
      viewBox={`0 0 ${width} ${height}`}
      stroke="#B8B8B8"
      style={{ position: 'absolute', left: 0, top: 0 }}
    >
      <path d={dashed} strokeWidth={0.5} strokeDasharray="3 3" />
      <path d={ticks} strokeWidth={0.8} />
    </svg>
  )
}
