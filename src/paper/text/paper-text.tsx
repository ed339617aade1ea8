// Text drawn on a page. Printed and stamped words are drawn at the width they were measured with, in any window and on any machine.

import { Fragment, type CSSProperties, type ReactNode, type SVGAttributes } from 'react'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { fitTextPieces } from '../../core/lettering/print-text.ts'
import { stampTextWidth } from '../../core/lettering/stamp-text.ts'
import {
  baselineFor,
  codePointCount,
  roleFamily,
  roleMetrics,
  roleSize,
  svgAnchors,
  type SvgAnchor,
  type TextRole,
  type TextRun,
} from './role-text.ts'
import { useHand } from './use-hand-font.ts'

type TextAttributes = SVGAttributes<SVGTextElement>

const asTyped: CSSProperties = { whiteSpace: 'pre' }

/** Stretches a stamped text to its measured width; nothing for characters that the table lacks. */
export function stampTextLength(text: string, size: number, tracking = 0): TextAttributes {
  const width = text && stampTextWidth(text)
  if (!width) return {}
  return { textLength: width * size + tracking * codePointCount(text), lengthAdjust: 'spacingAndGlyphs' }
}

/** Marks handwriting, so that a stroke in its own colour can make it bolder. */
export function handInk(fill?: string): TextAttributes {
  return fill ? { stroke: fill, strokeWidth: 0, className: 'hand-ink' } : {}
}

export interface FittedSvgTextProps {
  readonly text: string
  readonly size: number
  readonly weight?: number
  readonly tracking?: number
}

/** Printed text in pieces of exact length; goes into a text element. */
export function FittedSvgText({ text, size, weight = 400, tracking = 0 }: FittedSvgTextProps): ReactNode {
  const pieces = fitTextPieces(text, size, weight, tracking)
  if (!pieces) return text
  return pieces.map(({ text: piece, length, adjust }, index) => (
    <tspan key={index} textLength={length} lengthAdjust={adjust}>
      {piece}
    </tspan>
  ))
}

/** The classic handwriting lacks "○": the one of the next font is drawn smaller and a little raised. */
export function ClassicCircleText({ text, px }: { text: string; px: number }): ReactNode {
  const hand = useHand()
  if (!text.includes('○') || hand.id !== 'classic') return text
  const lift = px * 0.1
  return text.split('○').map((piece, index, pieces) => (
    <Fragment key={index}>
      {index > 0 && (
        // One circle right behind another stands as high already.
        <tspan fontSize={px * 0.62} dy={index > 1 && !pieces[index - 1] ? 0 : -lift}>
          ○
        </tspan>
      )}
      {piece && (index > 0 ? <tspan dy={lift}>{piece}</tspan> : piece)}
    </Fragment>
  ))
}

const anchorOf = (share: number) => (share <= 0.01 ? 'start' : share >= 0.99 ? 'end' : 'middle')

export interface PaperTextProps {
  readonly x: number
  readonly y: number
  /** Which point of the text lies at x and y. */
  readonly anchor?: SvgAnchor
  readonly role?: TextRole
  readonly size?: number
  readonly weight?: number
  readonly tracking?: number
  readonly fill?: string
  readonly opacity?: number
  /** Leaves the spacing after the last letter out of the alignment. */
  readonly inkAlign?: boolean
  /** Several texts on one baseline, in place of the children. */
  readonly runs?: readonly TextRun[]
  readonly children?: string
  readonly style?: CSSProperties
  readonly scale?: number
}

export function PaperText({
  x,
  y,
  anchor = 'leading',
  role = 'print',
  size = 12,
  weight = 400,
  tracking = 0,
  fill,
  opacity,
  inkAlign = false,
  runs,
  children = '',
  style,
  scale = 1,
}: PaperTextProps) {
  const hand = useHand()
  const parts: readonly TextRun[] = runs ?? [{ text: children, size }]
  const tallest = (side: 'ascent' | 'descent') =>
    Math.max(
      0,
      ...parts.map(
        (run) => roleMetrics(run.role ?? role, hand)[side] * roleSize(run.role ?? role, run.size * scale, hand),
      ),
    )
  const [across, down] = svgAnchors[anchor]
  const spacing = tracking * scale

  const attributesOf = (run: TextRun): TextAttributes => {
    const own = run.role ?? role
    const colour = run.fill ?? fill
    return {
      fill: colour,
      opacity: run.opacity,
      fontFamily: roleFamily(own, hand),
      fontSize: roleSize(own, run.size * scale, hand),
      fontWeight: own === 'hand' ? 400 : (run.weight ?? weight),
      ...(own === 'stamp' ? stampTextLength(run.text, run.size * scale, spacing) : {}),
      ...(own === 'hand' ? handInk(colour) : {}),
    }
  }

  return (
    <text
      x={x + (inkAlign ? tracking * across : 0)}
      y={baselineFor(y, down, tallest('ascent'), tallest('descent'))}
      textAnchor={anchorOf(across)}
      letterSpacing={spacing || undefined}
      style={{ ...asTyped, ...style }}
      {...(runs ? {} : attributesOf(parts[0]!))}
      opacity={opacity}
    >
      {runs ? (
        runs.map((run, index) => (
          <tspan key={index} {...(attributesOf(run) as SVGAttributes<SVGTSpanElement>)}>
            {run.text}
          </tspan>
        ))
      ) : role === 'print' ? (
        <FittedSvgText text={children} size={size * scale} weight={weight} tracking={spacing} />
      ) : role === 'hand' ? (
        <ClassicCircleText text={children} px={roleSize('hand', size * scale, hand)} />
      ) : (
        children
      )}
    </text>
  )
}

export interface AlignedSvgTextProps {
  readonly text: string
  readonly x: number
  readonly baseline: number
  /** 0 starts at x, 1 ends there, anything else is centred. */
  readonly align?: number
  readonly size: number
  readonly weight?: number
  readonly tracking?: number
  readonly fill?: string
  /** Stretches the text to this length. */
  readonly textLength?: number
}

/** A printed text on a given baseline. */
export function AlignedSvgText({
  text,
  x,
  baseline,
  align = 0,
  size,
  weight = 400,
  tracking = 0,
  fill = PAPER_INK.print,
  textLength,
}: AlignedSvgTextProps) {
  return (
    <text
      x={x + tracking * align}
      y={baseline}
      textAnchor={align === 0 ? 'start' : align === 1 ? 'end' : 'middle'}
      fill={fill}
      fontFamily={FONT_STACKS.print}
      fontSize={size}
      fontWeight={weight}
      letterSpacing={tracking || undefined}
      style={asTyped}
      {...(textLength === undefined ? {} : { textLength, lengthAdjust: 'spacingAndGlyphs' })}
    >
      {textLength === undefined ? <FittedSvgText text={text} size={size} weight={weight} tracking={tracking} /> : text}
    </text>
  )
}
