// What is ticked, stamped and circled on the ledger's pages. All of it goes into a `PageDrawing`.
import { ledgerText } from '../../core/ledger/texts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { dot } from '../ruling/rule-path.ts'
import { useHand } from '../text/use-hand-font.ts'
import { useHandMeasure } from '../text/use-hand-measure.ts'
import { LEDGER_INKS } from './inks.ts'
import { useInviting } from './use-ledger.ts'
import { countTo, HandText, PrintText } from './writing.tsx'
import { Dots } from '../ruling/dots.tsx'

/**
 * Draws small marks as SVG, each placed by coordinates from its caller. Shapes are worked out in
 * the page's own units and mostly grow with one size or radius, so a larger mark keeps its
 * proportions. The loop around the word is the exception: its width comes from measuring the text
 * and its outline from a seeded calculation, which gives the same points on each render.
 */
const { noSpend } = LEDGER_INKS
const pen = { fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round' } as const

export function DotBox(props: { x: number; y: number; size: number; on: boolean; ink?: string }) {
  const { x, y, size, on, ink = PAPER_INK.red } = props
  // Each side carries six dots and only one of its two corners, so the 24 dots go round the square
  // without doubling at a corner.
  const dots = countTo(6).flatMap((at) => {
    const step = (at * size) / 6
    const sides = [
      [step, 0],
      [size, step],
      [size - step, size],
      [0, size - step],
    ] as const
    return sides.map(([dx, dy]) => dot(x + dx, y + dy, 1.75))
  })
  // The ring stays inside the dots: at size 43 its radius is 16.34 and its stroke 5.6, so it
  // reaches 19.14 from the centre, while the sides lie at 21.5.
  return (
    <>
      <Dots d={dots.join('')} fill={PAPER_INK.dot} />
      {on && (
        <circle
          cx={x + size / 2}
          cy={y + size / 2}
          r={0.38 * size}
          {...pen}
          stroke={ink}
          strokeWidth={(5.6 * size) / 43}
        />
      )}
    </>
  )
}

/** The sums lack something that was written there. */
export const UncountedMark = (place: { x: number; y: number; size: number }) =>
  useInviting() && <PrintText text="?" {...place} weight={600} fill={PAPER_INK.red} />

/** Each day's stamp comes down at an angle of its own. */
export function NoSpendStamp({ x, y, r, day }: { x: number; y: number; r: number; day: number }) {
  const words = { x, align: 0.5, weight: 700, fill: noSpend } as const
  // The remainder by 3 gives three angles in turn: day 15 stands at -12 degrees, day 16 at -4 and
  // day 17 at 4.
  return (
    <g transform={`rotate(${-12 + (day % 3) * 8} ${x} ${y})`} opacity={0.92} data-ledger-stamp={day}>
      <circle cx={x} cy={y} r={r} {...pen} stroke={noSpend} strokeWidth={r / 11.25} />
      <circle cx={x} cy={y} r={r * 0.806} {...pen} stroke={noSpend} strokeWidth={r / 30} />
      <PrintText {...words} text={ledgerText('noSpendWord')} y={y + 0.12 * r} size={0.42 * r} room={1.42 * r} />
      <PrintText {...words} text={ledgerText('fixedM', { d: day })} y={y + 0.5 * r} size={0.26 * r} room={r} />
    </g>
  )
}

const OVAL_SIZE = 30

/**
 * The padding of 0.84 adds 25.2 units to the measured word, 12.6 at either end. The loop takes
 * half of this width as its radius, so space kept with this hook fits what is drawn.
 */
export const useNoSpendOvalWidth = (): number =>
  useHandMeasure().widthOf(ledgerText('noSpendWord'), OVAL_SIZE) + 0.84 * OVAL_SIZE

/** A loop by hand around the word; the same one for the same seed. */
export function NoSpendOval({ x, y, seed }: { x: number; y: number; seed: number }) {
  const drawn = OVAL_SIZE * useHand().scale
  const [a, b] = [useNoSpendOvalWidth() / 2, drawn * 0.62]
  return (
    <g data-ledger-ns-oval="">
      <polyline points={loopPoints(x, y, a, b, seed)} {...pen} stroke={noSpend} strokeWidth={2.4} />
      <HandText
        text={ledgerText('noSpendWord')}
        x={x}
        y={y + drawn * 0.3}
        size={OVAL_SIZE}
        fill={noSpend}
        align={0.5}
      />
    </g>
  )
}

/**
 * Each draw lies from -0.5 up to, but not including, 0.5. The product in it stays below 2 ** 53,
 * so it is exact before `>>> 0` cuts it to 32 bits.
 */
function loopPoints(x: number, y: number, a: number, b: number, seed: number): string {
  let state = (seed * 2654435761 + 12345) >>> 0
  const draw = () => (state = (state * 1664525 + 1013904223) >>> 0) / 2 ** 32 - 0.5
  // The order of the draws matters: swapping two of them changes the loop for every seed. The tilt
  // comes out between -0.10 and -0.04 radians, which lifts the right end, and the start lies at
  // the upper left.
  const [tilt, start, twice, thrice] = [-0.07 + draw() * 0.06, -2.3 + draw() * 0.3, draw() * 0.05, draw() * 0.04]
  const points = countTo(53).map((at) => {
    // 48 steps make a full turn of 7.5 degrees each; the points after that overlap the beginning.
    const angle = start + (at / 48) * 2 * Math.PI
    // The pen runs on past its start, a little further out.
    const reach = 1 + twice * Math.sin(2 * angle + 0.7) + thrice * Math.sin(3 * angle + 1.9) + (at > 48 ? 0.05 : 0)
    const [dx, dy] = [a * reach * Math.cos(angle), b * reach * Math.sin(angle)]
    // Turning comes after stretching by a and b, so the whole oval leans and keeps its shape.
    const turned = [x + dx * Math.cos(tilt) - dy * Math.sin(tilt), y + dx * Math.sin(tilt) + dy * Math.cos(tilt)]
    return turned.map((value) => value.toFixed(1)).join()
  })
  return points.join(' ')
}

/** The round arrow of a regular payment. It is drawn, since few of the fonts have its character. */
export function RepeatMark({ x, y, r, ink = PAPER_INK.print }: { x: number; y: number; r: number; ink?: string }) {
  // The path is drawn for a radius of 1, and the scale widens the stroke too: r = 8 gives a line
  // of 1.92.
  return (
    <path
      transform={`translate(${x} ${y}) scale(${r})`}
      d="M.62 -.78A1 1 0 1 1 -.42 -.91M-1.08 -1.08L-.36 -.94L-.56 -.24"
      {...pen}
      stroke={ink}
      strokeWidth={0.24}
    />
  )
}
