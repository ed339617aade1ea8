// The box under TOTAL TIME: the painted time of a day or its counted tasks, and a line of marker times.

import { memo, useLayoutEffect, useRef } from 'react'
import { DailyPageGeometry as P, headerBoxInner } from '../../core/page/daily.ts'
import { FONT_STACKS } from '../../core/page/fonts.ts'
import { translate } from '../../core/texts/translate.ts'
import { previousCharAt, useRollingDigits } from '../../ui/look/rolling-digits.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'

const box = headerBoxInner(P.totalBox)
const ascent = 0.9668
const lineHeight = 1.1777
const markerRoom = 34
const stretch = 1.1

export interface MarkerStatsProps {
  readonly minutes: number
  readonly accent: string
  readonly markers?: string
}

const sizeOf = (letter: string) => (letter === 'H' || letter === 'M' ? 50 : 98)

/** The time as "2H05M". While somebody paints, the changed figures roll on. */
export const MarkerStats = memo(function MarkerStats({ minutes, accent, markers = '' }: MarkerStatsProps) {
  const text = `${Math.floor(minutes / 60)}H${String(minutes % 60).padStart(2, '0')}M`
  const letters = Array.from(text)
  const roll = useRollingDigits(text, minutes)
  const line = useRef<SVGTextElement>(null)
  const figures = useRef<SVGGElement>(null)
  useLayoutEffect(() => {
    // Where the figures stand is only known once the line is laid out; a page that is not shown has none.
    const places = line.current!
    if (!roll || places.getNumberOfChars() < text.length) return
    for (const [index, at] of roll.changed.entries())
      figures.current!.children[index]!.setAttribute('transform', `translate(${places.getStartPositionOfChar(at).x})`)
  }, [roll, text])

  const width = letters.reduce((sum, letter) => sum + measureText(letter, 'stamp', sizeOf(letter), 900, -1.5), 0)
  const scale = Math.max(0.5, Math.min(1, (box.width - 36) / (width * stretch)))
  const room = markers ? markerRoom : 0
  const height = 98 * scale * lineHeight
  const baseline = box.y + 6 + (box.height - room - 6 - height) / 2 + 98 * scale * ascent
  return (
    <PageDrawing>
      <g
        transform={`translate(${box.x + box.width / 2} ${baseline}) scale(${stretch} 1)`}
        fontFamily={FONT_STACKS.stamp}
        fontWeight={900}
        fill={accent}
        style={{ fontVariantNumeric: 'tabular-nums', opacity: minutes ? 1 : 0.12, transition: 'opacity 0.28s' }}
      >
        <text ref={line} textAnchor="middle" letterSpacing={-1.5 * scale}>
          {letters.map((letter, at) => (
            <tspan key={at} fontSize={sizeOf(letter) * scale} fillOpacity={roll?.changed.includes(at) ? 0 : 1}>
              {letter}
            </tspan>
          ))}
        </text>
        <g ref={figures} aria-hidden>
          {roll?.changed.map((at) => (
            <g key={`${roll.key} ${at}`} fontSize={sizeOf(letters[at]!) * scale}>
              <text className={`qm-roll-out ${roll.dir}`}>{previousCharAt(roll.prev, text, at)}</text>
              <text className={`qm-roll-in ${roll.dir}`}>{letters[at]}</text>
            </g>
          ))}
        </g>
      </g>
      {markers && <MarkerLine text={markers} accent={accent} />}
    </PageDrawing>
  )
})

export interface TaskCountStatProps {
  readonly done: number
  readonly marked: number
  readonly accent: string
  readonly ring?: boolean
  readonly markers?: string
}

/** Done tasks of all that count. */
export const TaskCountStat = memo(function TaskCountStat(props: TaskCountStatProps) {
  const { done, marked, accent, ring = true, markers = '' } = props
  const room = markers ? markerRoom : 0
  return (
    <PageDrawing>
      <text
        role="img"
        aria-label={translate('완료 {done} / {marked}', { done, marked })}
        x={box.x + box.width / 2}
        y={box.y + 6 + (box.height - room - 6) / 2 + 30.24}
        textAnchor="middle"
        fontFamily={FONT_STACKS.stamp}
        fontWeight={900}
        fontSize={84}
        fill={accent}
        fillOpacity={marked ? 1 : 0.12}
        style={{ fontVariantNumeric: 'tabular-nums', whiteSpace: 'pre' }}
      >
        {ring && <tspan fontSize={52.08}>{'○ '}</tspan>}
        {done}
        <tspan fontSize={50.4}>{' / '}</tspan>
        {marked}
      </text>
      {markers && <MarkerLine text={markers} accent={accent} />}
    </PageDrawing>
  )
})

function MarkerLine({ text, accent }: { text: string; accent: string }) {
  const natural = measureText(text, 'stamp', 30, 700)
  const size = 30 * Math.max(0.5, Math.min(1, (box.width - 36) / natural))
  return (
    <text
      x={box.x + box.width / 2}
      y={box.y + box.height - size * 0.2109}
      textAnchor="middle"
      fontFamily={FONT_STACKS.stamp}
      fontWeight={700}
      fontSize={size}
      fill={accent}
      fillOpacity={0.85}
    >
      {text}
    </text>
  )
}
