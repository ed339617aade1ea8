// The box under TOTAL TIME: the painted time of a day or its counted tasks, and a line of marker times.

import { memo } from 'react'
import { DailyPageGeometry as P, headerBoxInner } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { translate } from '../../core/texts/translate.ts'
import { previousCharAt, useRollingDigits } from '../../ui/look/rolling-digits.ts'
import { PageDrawing } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'

/**
 * Fills the header box with one large figure, either a time or a count of tasks, and optionally a
 * line of marker times at its foot. The marker text is laid out first, because the number of its
 * lines decides how much height the figure loses. `MarkerStats` also draws its changed characters
 * twice while they roll, once leaving and once arriving. Both figures turn faint when there is
 * nothing to count.
 */
const box = headerBoxInner(P.totalBox)
const ascent = 0.9668
const lineHeight = 1.1777
const stretch = 1.1

export interface MarkerStatsProps {
  readonly minutes: number
  readonly accent: string
  readonly markers?: string
}

/**
 * The unit letters are about half as large as the figures. Measuring and drawing both use this, so
 * the widths agree.
 */
const sizeOf = (letter: string) => (letter === 'H' || letter === 'M' ? 50 : 98)

/** The time as "2H05M". While somebody paints, the changed figures roll on. */
export const MarkerStats = memo(function MarkerStats({ minutes, accent, markers = '' }: MarkerStatsProps) {
  // 125 minutes give "2H05M" and 600 give "10H00M". Hours are not padded, so the text may change
  // its length.
  const text = `${Math.floor(minutes / 60)}H${String(minutes % 60).padStart(2, '0')}M`
  const letters = Array.from(text)
  const roll = useRollingDigits(text, minutes)
  const rolls = (at: number) => roll?.changed.includes(at) ?? false
  const previous = letters.map((_, at) => (roll ? previousCharAt(roll.prev, text, at) : ''))
  // The outgoing line needs a character at each place to keep its width. Where there was no
  // previous one, the new character fills in, and `timeLine` is told to hide it.
  const left = letters.map((letter, at) => previous[at] || letter)

  const width = letters.reduce((sum, letter) => sum + measureText(letter, 'stamp', sizeOf(letter), 900, -1.5), 0)
  // The group is stretched sideways by 1.1, so the natural width is multiplied by that before
  // comparing. With 264 units free, letters of 300 become 330 and are drawn at 0.8.
  const scale = Math.max(0.5, Math.min(1, (box.width - 36) / (width * stretch)))
  const room = markerRoom(markers)
  const height = 98 * scale * lineHeight
  // Centres the line of text in what is left above the markers, 6 units below the top of the box.
  // Adding the ascent then leads from the top of the line to its baseline.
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
        {timeLine(letters, scale, (at) => !rolls(at))}
        {roll && (
          <g key={roll.key} aria-hidden>
            {timeLine(left, scale, (at) => rolls(at) && previous[at] !== '', `qm-roll-out ${roll.dir}`)}
            {timeLine(letters, scale, rolls, `qm-roll-in ${roll.dir}`)}
          </g>
        )}
      </g>
      {markers && <MarkerLine text={markers} accent={accent} />}
    </PageDrawing>
  )
})

/** A line whose figures stand where those of the others do, and shows some: so painting need not wait for their places. */
function timeLine(letters: readonly string[], scale: number, shows: (at: number) => boolean, className?: string) {
  return (
    <text className={className} textAnchor="middle" letterSpacing={-1.5 * scale} fontSize={98 * scale}>
      {letters.map((letter, at) => (
        <tspan key={at} fontSize={sizeOf(letter) * scale} fillOpacity={shows(at) ? 1 : 0}>
          {letter}
        </tspan>
      ))}
    </text>
  )
}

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
  // The figure is centred in the same remaining room as the time is, but its size is fixed: long
  // counts are not shrunk. The 30.24 added below is 0.36 of the font size and leads from the
  // middle down to the baseline.
  const room = markerRoom(markers)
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

/** What the times of the markers take from the room of the figure. */
const markerRoom = (text: string) => (text ? [34, 44][markerLines(text).lines.length - 1]! : 0)

/**
 * `least` decides when one line is given up for two. `onTwoLines` caps the letters after that, to
 * suit the fixed height that `markerRoom` sets aside.
 */
const markerSizes = { most: 30, least: 15, onTwoLines: 17 }
const between = ' · '

interface MarkerLines {
  readonly lines: readonly string[]
  readonly size: number
  readonly isCut: boolean
}

/** One line while its letters stay large enough, else two. What these cannot hold ends in "…". */
function markerLines(text: string): MarkerLines {
  const { most, least, onTwoLines } = markerSizes
  // Width grows in step with size, so one measurement at 30 is enough. With 264 units free, a text
  // of 396 fits at 20 and stays on one line, while one of 600 would need 13.2 and is broken.
  const sizeFor = (line: string) => (most * (box.width - 36)) / measureText(line, 'stamp', most, 700)
  const size = Math.min(most, sizeFor(text))
  if (size >= least) return { lines: [text], size, isCut: false }

  const parts = text.split(between)
  // The first round tries all parts. Each later one drops another from the end and puts "…" in its
  // place.
  for (let count = parts.length; ; count--) {
    const isCut = count < parts.length
    const shown = isCut ? [...parts.slice(0, count), '…'] : parts
    const broken = shown.map((_, at): MarkerLines => {
      // Tries a break after each part. The last try leaves the second line empty, and the filter
      // removes it, as an empty line has no width to divide by.
      const lines = [shown.slice(0, at + 1), shown.slice(at + 1)].map((line) => line.join(between)).filter(Boolean)
      // The longer line sets the size for both.
      return { lines, size: Math.min(...lines.map(sizeFor)), isCut }
    })
    // Lines of about the same length could have the largest letters.
    const best = broken.reduce((one, other) => (other.size > one.size ? other : one))
    // With one part left the loop ends whatever the size, so a very long single part may come out
    // smaller than 15.
    if (best.size >= least || count === 1) return { ...best, size: Math.min(onTwoLines, best.size) }
  }
}

const MarkerLine = memo(function MarkerLine({ text, accent }: { text: string; accent: string }) {
  // `markerRoom` derives its height from the same function and text, so the space set aside
  // matches the lines drawn here. A cut text carries its full wording as a title, and needs
  // pointer events for that to show on hover.
  const { lines, size, isCut } = markerLines(text)
  return (
    <text
      textAnchor="middle"
      fontFamily={FONT_STACKS.stamp}
      fontWeight={700}
      fontSize={size}
      fill={accent}
      fillOpacity={0.85}
      pointerEvents={isCut ? 'auto' : undefined}
    >
      {isCut && <title>{text}</title>}
      {lines.map((line, at) => (
        <tspan
          key={at}
          x={box.x + box.width / 2}
          y={box.y + box.height - size * (0.2109 + 1.1 * (lines.length - 1 - at))}
        >
          {line}
        </tspan>
      ))}
    </text>
  )
})
