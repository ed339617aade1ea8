// The box under TOTAL TIME: the painted time of a day or its counted tasks, and a line of marker times.

import { memo } from 'react'
import { DailyPageGeometry as P, headerBoxInner } from '../../core/page/daily.ts'
import { FONT_STACKS } from '../../core/page/fonts.ts'
import { translate } from '../../core/texts/translate.ts'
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

/** The time as "2H05M". */
export const MarkerStats = memo(function MarkerStats({ minutes, accent, markers = '' }: MarkerStatsProps) {
  const pieces: [text: string, size: number][] = [
    [String(Math.floor(minutes / 60)), 98],
    ['H', 50],
    [String(minutes % 60).padStart(2, '0'), 98],
    ['M', 50],
  ]
  const natural = pieces.reduce((sum, [text, size]) => sum + measureText(text, 'stamp', size, 900, -1.5), 0) * stretch
  const scale = Math.max(0.5, Math.min(1, (box.width - 36) / natural))
  const room = markers ? markerRoom : 0
  const height = 98 * scale * lineHeight
  const baseline = box.y + 6 + (box.height - room - 6 - height) / 2 + 98 * scale * ascent
  return (
    <PageDrawing>
      <text
        transform={`translate(${box.x + box.width / 2} ${baseline}) scale(${stretch} 1)`}
        textAnchor="middle"
        fontFamily={FONT_STACKS.stamp}
        fontWeight={900}
        letterSpacing={-1.5 * scale}
        fill={accent}
        style={{ fontVariantNumeric: 'tabular-nums', opacity: minutes ? 1 : 0.12, transition: 'opacity 0.28s' }}
      >
        {pieces.map(([text, size], index) => (
          <tspan key={index} fontSize={size * scale}>
            {text}
          </tspan>
        ))}
      </text>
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
