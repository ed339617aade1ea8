// The picture of the lesson on the kinds of pages: a week, a month and a day, each with its key, and a few planners.
import type { CSSProperties, ReactNode } from 'react'
import { rectXYWH, type Size } from '../../../core/base/rect.ts'
import { lessonText } from '../../../core/first-run/lesson-texts.ts'
import { PAPER_INK as INK } from '../../../core/page/colours.ts'
import { RING_HOLES } from '../../../core/page/rings.ts'
import { translate } from '../../../core/texts/translate.ts'
import { FlatKeyCap } from '../../../ui/controls/keys.tsx'
import { fittedHandStyle, handTextStyle, penInk, printTextStyle } from '../kit/lettering.tsx'
import { MiniBook } from '../kit/things.tsx'
import { Stamp, times } from './mini-day.tsx'

/**
 * Draws three overlapping thumbnails of a week, a month and a day, each with the key cap that
 * belongs to it, above a short row of small planners. `ViewsPicture` sets the places, `Thumb`
 * gives each drawing its paper, ring holes and key, and the drawings fill the same SVG with bars
 * and cells. Their patterns come from remainders of the row and column numbers, so they look
 * varied but are the same on each render.
 */
const wide = { width: 168, height: 107 }

export function ViewsPicture() {
  // Cover colour and name. The colour also serves as the React key, so no two may be equal. The
  // place comes from the position in the list: left edges at 6, 36 and 66, tilts of -6, 0 and 6
  // degrees, and at a width of 38 each covers 8 of the one before.
  const covers = [
    [0, translate('내 플래너')],
    [4, '2027'],
    [3, lessonText('gym')],
  ] as const
  return (
    <div className="ob-picture" aria-hidden>
      <Thumb size={wide} place={{ left: 0, top: 14, rotate: '-4deg' }} keyName="W" keyPlace={{ left: -6, bottom: -8 }}>
        <WeeklyThumb />
      </Thumb>
      <Thumb size={wide} place={{ left: 92, top: 0, rotate: '3.5deg' }} keyName="M" keyPlace={{ right: -6, top: -8 }}>
        <MonthlyThumb />
      </Thumb>
      <Thumb
        size={{ width: 92, height: 144 }}
        place={{ left: 84, top: 96, rotate: '-1deg' }}
        keyName="D"
        keyPlace={{ right: -9, bottom: -8 }}
      >
        <DailyThumb />
      </Thumb>
      {covers.map(([cover, name], at) => (
        <MiniBook
          key={cover}
          cover={cover}
          style={{
            left: 6 + 30 * at,
            top: 262,
            width: 38,
            height: 50,
            rotate: `${6 * at - 6}deg`,
            transformOrigin: 'bottom',
          }}
        >
          <span style={fittedHandStyle(name, 10, 24, 0.4)}>{name}</span>
        </MiniBook>
      ))}
      <div style={{ left: 122, top: 268, color: INK.pen }}>
        <FlatKeyCap compact label="Ctrl" /> <FlatKeyCap compact label="," />
        <p style={fittedHandStyle(lessonText('views.caption'), 17, 140)}>{lessonText('views.caption')}</p>
      </div>
    </div>
  )
}

interface ThumbProps {
  /**
   * Sizes the paper and the SVG alike, so one unit in a drawing is one pixel. It also decides on
   * which side the holes are.
   */
  readonly size: Size
  readonly place: CSSProperties
  readonly keyName: string
  /**
   * Negative offsets let the cap hang over the edge of the paper, which works because it lies
   * beside the SVG and not in it.
   */
  readonly keyPlace: CSSProperties
  readonly children: ReactNode
}

function Thumb({ size, place, keyName, keyPlace, children }: ThumbProps) {
  // A sheet wider than high has its holes along the top, another one down its left side. The
  // counts fit the two sizes in use: 21 holes end at 20 + 7 * 20 + 3.5 = 163.5 of 168, and 19 end
  // at 7 + 7 * 18 + 3.5 = 136.5 of 144. Another size needs other counts.
  const lying = size.width > size.height
  return (
    <div className="ob-scrap" style={{ ...size, ...place }}>
      <svg {...size}>
        {times(lying ? 21 : 19).map((at) => (
          <rect
            key={at}
            {...(lying ? rectXYWH(20 + 7 * at, 3, 3.5, 2.6) : rectXYWH(3, 7 + 7 * at, 2.6, 3.5))}
            rx={0.8}
            fill={RING_HOLES.holeFill}
          />
        ))}
        {children}
      </svg>
      <span style={{ position: 'absolute', display: 'flex', ...keyPlace }}>
        <FlatKeyCap label={keyName} />
      </span>
    </div>
  )
}

/**
 * Without a pen the bar is a faint line of writing. The test is against undefined because 0 is a
 * pen as well and would fail a plain truth test.
 */
const Bar = ({
  x,
  y,
  width,
  height = 1.8,
  pen,
}: {
  x: number
  y: number
  width: number
  height?: number
  pen?: number
}) => <rect {...{ x, y, width, height }} rx={0.9} fill={pen === undefined ? INK.faint : penInk(pen)} />

/**
 * `from` is where the rule begins after the words. It is set by hand and not measured, so longer
 * words need a larger one: 38 for 'MY GOAL', 47 for 'THIS MONTH'.
 */
const Label = ({ text, from }: { text: string; from: number }) => (
  <>
    <text x={8} y={17} fill={INK.print} style={printTextStyle(5.5, 700)}>
      {text}
    </text>
    <path d={`M${from} 16H160`} stroke={INK.print} strokeWidth={0.8} />
  </>
)

const WeeklyThumb = () => (
  <>
    <Label text="MY GOAL" from={38} />
    {times(7).map((day) => (
      <g key={day} transform={`translate(${8 + 22.1 * day} 23)`}>
        <rect width={19.1} height={77} fill="none" stroke={INK.rule} strokeWidth={0.5} />
        {times(day < 5 ? 3 : 1).map((line) => (
          <Bar key={line} x={2} y={6 + 6 * line} width={15 - 3 * ((day + line) % 3)} />
        ))}
        {times(day < 5 ? 5 : 0).map((line) => (
          <Bar
            key={line}
            x={1.5}
            y={32 + 8.5 * line}
            width={19.1 * (0.35 + 0.13 * ((day + line) % 5))}
            height={5}
            pen={(day + line) % 5}
          />
        ))}
      </g>
    ))}
  </>
)

/**
 * Five rows of seven cells on the left, seven columns of a small chart on the right. The chart's
 * bars are measured up from y = 96: a share of 0.5 starts at 70 and is 26 high, so changing the 52
 * must be done in both places.
 */
const MonthlyThumb = () => (
  <>
    <Label text="THIS MONTH" from={47} />
    {times(35).map((at) => {
      // Cell 17 is row 2, column 3, which puts it at x = 8 + 39 = 47 and y = 25 + 29 = 54.
      const [row, column] = [Math.floor(at / 7), at % 7]
      // Each third cell, counted from 0, and the last five stay outlines. Cell 17 is filled with
      // pen (2 + 3) % 4 = 1.
      const look = at < 30 && at % 3 ? { fill: penInk((row + column) % 4) } : { fill: 'none', stroke: INK.rule }
      return (
        <rect key={at} {...rectXYWH(8 + 13 * column, 25 + 14.5 * row, 11, 12.5)} rx={1.5} strokeWidth={0.5} {...look} />
      )
    })}
    {[0.5, 0.8, 0.65, 0.95, 0.7, 0.35, 0.25].map((share, at) => (
      <Bar key={at} x={107 + 7.8 * at} y={96 - 52 * share} width={5.5} height={52 * share} pen={at % 5} />
    ))}
    <Stamp x={133} y={38} size={15} hours="128" />
  </>
)

// oxfmt-ignore
const RUNS = [[0, 1, 5], [1, 0, 5], [2, 0, 2], [3, 2, 5], [5, 0, 4], [6, 0, 5], [8, 1, 3]] as const

/**
 * Writing on the left, time on the right in six steps of 5 from x = 56 to 86. A run names its row
 * and its first and last step, both included, hence the + 1: [2, 0, 2] starts at 56 and is 15
 * wide. The row is the React key, so a row can hold one run only.
 */
const DailyThumb = () => (
  <>
    <text x={11} y={20} fill={INK.text} style={handTextStyle(13)}>
      0929
    </text>
    <Stamp x={70} y={19} size={9} hours="6" minutes="40" />
    <path d="M11 27H86" stroke={INK.print} strokeWidth={0.8} />
    <path
      d={times(11)
        .map((row) => `M11 ${37 + 10 * row}H52M56 ${37 + 10 * row}H86`)
        .join('')}
      stroke={INK.rule}
      strokeWidth={0.5}
    />
    {times(5).map((row) => (
      <Bar key={row} x={13} y={31.5 + 10 * row} width={32 - 6 * (row % 3)} />
    ))}
    {RUNS.map(([row, first, last]) => (
      <Bar
        key={row}
        x={56 + 5 * first}
        y={29 + 10 * row}
        width={5 * (last - first + 1)}
        height={6}
        pen={(row + first) % 5}
      />
    ))}
  </>
)
