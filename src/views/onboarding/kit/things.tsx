// Things that lie about in the welcome's pictures: a highlighter, small closed planners, and the cover of the one being made.
import type { CSSProperties, ReactNode } from 'react'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { currentHandFontId } from '../../../core/lettering/current-font.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import { extNamespace } from '../../../core/records/ext-bag.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import type { DesignedCoverProps } from './designed-cover.tsx'
import { handTextStyle, penInk } from './lettering.tsx'
import './things.css'

/**
 * Supplies the props of the welcome's pictures: a pen, a small closed book, and covers on rings.
 * BookCover chooses between two covers: if the store holds that planner's data and its cover
 * namespace has entries, the designed cover is loaded on demand; otherwise MiniCover builds one
 * from name, period and palette colour. Both kinds draw their wires with Rings.
 */
export const HighlighterPen = ({ pen, style }: { pen: number; style?: CSSProperties }) => (
  <span className="ob-pen" aria-hidden style={{ color: penInk(pen), ...style }}>
    <i />
    <i />
    <i />
  </span>
)

export const MiniBook = ({ cover, style, children }: { cover: number; style: CSSProperties; children: ReactNode }) => (
  <span className="ob-book" style={{ backgroundColor: paletteColour(cover).accent, ...style }}>
    <span>{children}</span>
  </span>
)

/** The cover is laid out at this width, and shown at any. */
const [WIDTH, HEIGHT] = [170, 228]
/**
 * Text room inside the label in layout pixels: 0.64 * 170 - 20 = 88.8. The name and the period are
 * both fitted to it.
 */
const LABEL_ROOM = 0.64 * WIDTH - 20
/**
 * Twenty rings from 9 to 218, which stays inside the height of 228.
 */
const RING_YS = Array.from({ length: 20 }, (_, at) => 9 + 11 * at)
/**
 * Only the type is imported at the top. That module takes Rings from this one, so a static import
 * of the component would make a cycle and load the cover code for every picture.
 */
const DesignedCover = onFirstNeed<DesignedCoverProps>(async () => (await import('./designed-cover.tsx')).DesignedCover)

interface MiniCoverProps {
  readonly name: string
  readonly period: string
  readonly cover: number
  readonly width?: number
  readonly tilt: number
}

export function MiniCover({ name, period, cover, width = WIDTH, tilt }: MiniCoverProps) {
  // Estimates a letter at 0.52 of the size. Up to 21 characters keep size 8, 30 give about 5.7,
  // and from 36 on the floor of 0.6 holds it at 4.8. An empty period divides by zero, and the
  // infinite ratio is capped at 1.
  const periodSize = 8 * Math.min(1, Math.max(0.6, LABEL_ROOM / (period.length * 8 * 0.52)))
  // Layout stays at 170 by 228 and zoom does the resizing, so line breaks are the same at any
  // width; a width of 85 gives a zoom of 0.5.
  const look = { width: WIDTH, height: HEIGHT, zoom: width / WIDTH, rotate: `${tilt}deg` }
  return (
    <div className="ob-cover" style={{ ...look, backgroundColor: paletteColour(cover).accent }}>
      <PaperGrain opacity={1} style={{ borderRadius: 'inherit' }} />
      <div className="ob-cover-label">
        <small>PLANNER</small>
        <span style={{ ...handTextStyle(24 * coverNameScale(name)), lineHeight: 1.1 }}>{name}</span>
        <hr />
        <span style={{ fontSize: periodSize }}>{period}</span>
      </div>
      <Rings ys={RING_YS} />
    </div>
  )
}

/**
 * Each y is also a React key, so the values must differ.
 */
export function Rings({ ys }: { ys: readonly number[] }) {
  // A wire rises by 1 from left to right. The same path is stroked twice, dark and wide, then pale
  // and thin on top, which reads as a shine.
  const wires = ys.map((y) => `M-6 ${y + 1.6}L6 ${y + 0.6}`).join('')
  return (
    <svg width={12} height={HEIGHT} aria-hidden strokeLinecap="round">
      {ys.map((y) => (
        <circle key={y} cx={6} cy={y} r={2} opacity={0.45} />
      ))}
      <path d={wires} stroke="#5E6168" strokeWidth={2.2} />
      <path d={wires} stroke="#C9CCD2" strokeWidth={1.1} />
    </svg>
  )
}

interface BookCoverProps {
  readonly book: BookEntry
  readonly width?: number
  readonly tilt: number
}

/** The cover that was chosen for a planner, or the usual one where it has no design of its own. */
export function BookCover({ book, width = WIDTH, tilt }: BookCoverProps) {
  // The store holds the data of one planner at a time. For another one this is null, and the plain
  // cover is shown.
  const ext = usePlannerStore(({ dataOf, data }) => (dataOf === book.id ? data.ext : null))
  if (ext && Object.keys(extNamespace({ ext }, 'cover')).length)
    return <DesignedCover book={{ ...book, ext }} width={0.86 * width} tilt={tilt} />
  return <MiniCover name={book.name} cover={book.cover} period={plannerPeriodLabel(book)} width={width} tilt={tilt} />
}

/** The name takes two lines at most, unless it would have to become too small. */
function coverNameScale(name: string): number {
  // Shrinks by 3% a step until the name fits two lines. A very long name ends after 20 steps at
  // about 0.54, just under the limit, and may still take more lines.
  let scale = 1
  while (scale > 0.55 && TextFit.wrap(name, 24 * scale, LABEL_ROOM, currentHandFontId()).length > 2) scale *= 0.97
  return scale
}
