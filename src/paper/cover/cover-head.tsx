// What is printed on every cover: the head line with its rule, and the maker's word at the foot.

import type { CSSProperties } from 'react'
import { type Rect, rectXYWH } from '../../core/base/rect.ts'
import { DailyPageGeometry as P } from '../../core/daily/layout.ts'
import { coverFaceLayout } from '../../core/front/layout.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import type { PageKind } from '../../core/records/types.ts'
import { AlignedSvgText } from '../text/paper-text.tsx'
import { measureText } from '../text/role-text.ts'

const size = 19.8
const tracking = 3.2
const weight = 700
const word = 'PLANNER'
/** Between a text and the rule beside it. */
const gap = 13

/** The head line of a cover: a word, a rule, and a text at the right end. */
export function plannerHeaderLayout(kind: PageKind, right?: string) {
  const face = coverFaceLayout(kind)
  const width = (text: string) => measureText(text, 'print', size, weight, tracking) - tracking
  const ruleStart = face.left + 0.7 + width(word) + gap
  const ruleEnd = right ? face.right - width(right) - gap : face.right
  return { face, baseline: face.headY + 0.5 + (0.708 * size) / 2, ruleStart, ruleEnd }
}

/** As long as this in every window, picture and print. */
const WORDMARK_ADVANCE = 4.1677
const wordmarkTracking = 0.78

export const wordmarkLength = (wordSize: number) => WORDMARK_ADVANCE * wordSize + wordmarkTracking * P.wordmark.length

interface WordmarkProps {
  readonly right: number
  readonly baseline: number
  readonly size?: number
  readonly fill?: string
}

export function Wordmark({ right, baseline, size: wordSize = P.wordmarkFont.size, fill }: WordmarkProps) {
  return (
    <AlignedSvgText
      text={P.wordmark}
      x={right}
      baseline={baseline}
      align={1}
      size={wordSize}
      weight={800}
      tracking={wordmarkTracking}
      fill={fill}
      textLength={wordmarkLength(wordSize)}
    />
  )
}

interface CoverHeadProps {
  readonly kind: PageKind
  readonly years?: string | undefined
  readonly head?: boolean
  readonly mark?: boolean
  readonly ink?: PrintInk | undefined
  readonly markInk?: PrintInk | undefined
}

export interface PrintInk {
  readonly fill: string
  /** A picture is light here and dark there: a thin rim keeps the words apart from it. */
  readonly onPicture: boolean
}

export const inkRim = ({ fill, onPicture }: PrintInk): CSSProperties | undefined =>
  onPicture
    ? {
        paintOrder: 'stroke',
        stroke: hexWithAlpha(fill === PAPER_INK.paper ? PAPER_INK.text : PAPER_INK.paper, 0.32),
        strokeWidth: 4.5,
        strokeLinejoin: 'round',
      }
    : undefined

const PRINT: PrintInk = { fill: PAPER_INK.print, onPicture: false }

/** Where the head line and the wordmark stand, for whoever asks what lies below them. */
export function printedPlaces(kind: PageKind): Readonly<Record<'head' | 'mark', Rect>> {
  const { left, right, headY, wordmark } = coverFaceLayout(kind)
  const [length, height] = [wordmarkLength(P.wordmarkFont.size), P.wordmarkFont.size]
  return {
    head: rectXYWH(left, headY - size / 2, right - left, size),
    mark: rectXYWH(wordmark.x - length, wordmark.y - 0.75 * height, length, height),
  }
}

/** Goes into a drawing of the page. */
export function CoverHead(props: CoverHeadProps) {
  const { kind, years, head = true, mark = true, ink = PRINT, markInk = ink } = props
  const { fill } = ink
  const { face, baseline, ruleStart, ruleEnd } = plannerHeaderLayout(kind, years)
  const print = { baseline, size, weight, tracking, fill }
  return (
    <>
      {head && (
        <g style={inkRim(ink)}>
          <AlignedSvgText text={word} x={face.left + 0.7} {...print} />
          {years && <AlignedSvgText text={years} x={face.right} align={1} {...print} />}
          <rect
            x={ruleStart}
            y={face.headY - P.heavy / 2}
            width={Math.max(0, ruleEnd - ruleStart)}
            height={P.heavy}
            fill={fill}
          />
        </g>
      )}
      {mark && (
        <g style={inkRim(markInk)}>
          <Wordmark right={face.wordmark.x} baseline={face.wordmark.y} fill={markInk.fill} />
        </g>
      )}
    </>
  )
}
