// Words, figures and rules on the ledger's pages. A figure is never cut: it shrinks to its room. All of it goes into a `PageDrawing`.
import { rectXYWH, type Rect } from '../../core/base/rect.ts'
import { highlightStroke } from '../../core/lettering/hand-shapes.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { ruleBar, ruleColumn, ruleStrength } from '../ruling/rule-path.ts'
import { useRulePixels } from '../ruling/rule-pixels.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { AlignedSvgText, handInk } from '../text/paper-text.tsx'
import { measureText } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import { useHandMeasure } from '../text/use-hand-measure.ts'

interface TextProps {
  readonly text: string
  readonly x: number
  /** The baseline. */
  readonly y: number
  readonly size: number
  readonly fill?: string
  /** 0 starts at x, 0.5 is centred on it, 1 ends there. */
  readonly align?: 0 | 0.5 | 1
  /** The widest that it may get. */
  readonly room?: number
}

export interface Highlight {
  readonly colour: string
  readonly pad?: number
  /** Under the lower third of the letters only. */
  readonly low?: boolean
  readonly alpha?: number
}

interface HandTextProps extends TextProps {
  /** A name, which ends in "…" where a figure would shrink. */
  readonly cut?: boolean
  readonly highlight?: Highlight | undefined
}

const ANCHORS = { 0: 'start', 0.5: 'middle', 1: 'end' } as const

const shrinkTo = (room: number, width: number) => (width > room ? Math.max(room, 1) / width : 1)

/** `size` is nominal: the hand has a scale of its own. */
export function HandText(props: HandTextProps) {
  const { x, y, size, fill = PAPER_INK.text, align = 0, room = Infinity, cut, highlight } = props
  const hand = useHand()
  const { widthOf, cutToWidth } = useHandMeasure()
  const text = cut ? cutToWidth(props.text, size, room) : props.text
  if (!text) return null
  const natural = widthOf(text, size)
  const scale = shrinkTo(room, natural)
  const [width, drawn] = [natural * scale, size * scale * hand.scale]
  return (
    <>
      {highlight && <RowHighlight x={x - width * align} y={y} width={width} size={drawn} {...highlight} />}
      <text
        x={x}
        y={y}
        textAnchor={ANCHORS[align]}
        fontFamily={hand.stack}
        fontSize={drawn}
        fill={fill}
        style={{ whiteSpace: 'pre' }}
        {...handInk(fill)}
      >
        {text}
      </text>
    </>
  )
}

export function PrintText(props: TextProps & { readonly weight?: number; readonly tracking?: number }) {
  const { text, y, size, weight = 500, tracking = 0, room, ...passed } = props
  useFontsVersion()
  const scale = room === undefined ? 1 : shrinkTo(room, measureText(text, 'print', size, weight, tracking))
  return (
    <AlignedSvgText
      {...passed}
      text={text}
      baseline={y}
      size={size * scale}
      weight={weight}
      tracking={tracking * scale}
    />
  )
}

export function HighlightSwash({ box, colour, alpha = 0.78 }: { box: Rect; colour: string; alpha?: number }) {
  if (box.width <= 0) return null
  return <path d={highlightStroke(box)} fill={colour} fillOpacity={alpha} style={{ mixBlendMode: 'multiply' }} />
}

/** Behind a text on the baseline `y`, by its width and its drawn size. */
export function RowHighlight(props: Highlight & { x: number; y: number; width: number; size: number }) {
  const { x, y, width, size, pad = 8, low, ...look } = props
  const box = rectXYWH(x - pad, y - (low ? 0.32 : 0.72) * size, width + 2 * pad, (low ? 0.32 : 0.86) * size)
  return <HighlightSwash box={box} {...look} />
}

const WEIGHTS = {
  hair: { width: 1.2, fill: PAPER_INK.rule },
  soft: { width: 1.2, fill: PAPER_INK.soft },
  medium: { width: 1.35, fill: PAPER_INK.print },
  heavy: { width: 2.7, fill: PAPER_INK.print },
} as const

interface RulesProps {
  readonly weight?: keyof typeof WEIGHTS
  readonly across?: readonly (readonly [x0: number, x1: number, y: number])[]
  readonly down?: readonly (readonly [x: number, y0: number, y1: number])[]
}

/** Rules of one weight, fitted to the pixels of the screen. */
export function Rules({ weight = 'hair', across = [], down = [] }: RulesProps) {
  const pixels = useRulePixels()
  const { width, fill } = WEIGHTS[weight]
  const bars = across.map(([x0, x1, y]) => ruleBar(x0, x1, y, width, pixels))
  const columns = down.map(([x, y0, y1]) => ruleColumn(x, y0, y1, width, pixels))
  return <path d={[...bars, ...columns].join('')} fill={fill} fillOpacity={ruleStrength(width, pixels)} />
}

export function DashedColumns({ xs, top, bottom }: { xs: readonly number[]; top: number; bottom: number }) {
  const d = xs.map((x) => `M${x} ${top}V${bottom}`).join('')
  return <path d={d} fill="none" stroke={PAPER_INK.rule} strokeWidth={1.2} strokeDasharray="3 5" />
}

/** A printed name with a heavy rule from it to `x1`, and a second one that closes its cell. */
export function SectionLabel(props: { text: string; x0: number; x1: number; y: number; close?: number }) {
  const { text, x0, x1, y, close } = props
  const from = x0 + measureText(text, 'print', 18, 600, 0.6) + 13
  return (
    <>
      <PrintText text={text} x={x0} y={y + 7} size={18} weight={600} tracking={0.6} />
      <Rules weight="heavy" across={[[Math.min(from, x1), x1, y], ...(close ? [[x0, x1, close] as const] : [])]} />
    </>
  )
}

export const countTo = (count: number): number[] => Array.from({ length: count }, (_, at) => at)
