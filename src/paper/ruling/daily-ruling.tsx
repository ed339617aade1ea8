// The printed form of the daily page: every rule, dotted line, check box, label and hour number as one drawing.

import { memo } from 'react'
import { DailyPageGeometry as P, type DailyFace, type GridLabel } from '../../core/daily/layout.ts'
import { FONT_STACKS } from '../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { PRINT_WEIGHTS } from '../../core/lettering/print-text.ts'
import { TIMETABLE_MENU_GEOMETRY, timetableRuleShift } from '../../core/timetable/head.ts'
import { standardClock, type TimetableClock } from '../../core/timetable/clock.ts'
import { centredBaseline, GridLabelText } from './grid-label.tsx'
import { dotRun, ruleBar, ruleColumn, ruleStrength } from './rule-path.ts'
import { useRulePixels } from './rule-pixels.ts'
import { Dots } from './dots.tsx'

export interface DailyRulingProps {
  /**
   * Changes the lines and check boxes within the task block; the heavy rules around the block stay
   * where they are.
   */
  readonly taskRows?: number
  /** Whether the headings carry their menu signs, which push the rules behind them to the right. */
  readonly commentMenu?: boolean
  /**
   * Also shows the hour at which the clock starts, if the clock has a text for it.
   */
  readonly timetableMenu?: boolean
  readonly clock?: TimetableClock
  /**
   * "tasks" leaves out the timetable, carries the rules on to the right edge and always labels the
   * total DONE.
   */
  readonly face?: DailyFace
  /** The box for the total counts tasks instead of time. */
  readonly doneLabel?: boolean
}

/**
 * Builds one path string for each kind of ink and leaves the drawing to RulingDrawing. memo
 * compares the props by identity, so a clock object made anew on each render would have the whole
 * form drawn again.
 */
export const DailyRuling = memo(function DailyRuling(props: DailyRulingProps) {
  const { taskRows = P.taskCount, commentMenu, timetableMenu, clock = standardClock, face = 'daily', doneLabel } = props
  const pixels = useRulePixels()
  const timetable = face !== 'tasks'
  // Without a timetable the task rules run across the space where it would stand.
  const end = timetable ? P.leftEnd : P.timeRight
  const bar = (x0: number, x1: number, y: number, thickness: number = P.heavy) => ruleBar(x0, x1, y, thickness, pixels)
  const headShift = timetableMenu ? timetableRuleShift(clock.startText) : 0
  // Kept apart from the other rules because its start depends on the menu.
  const headRule = timetable ? bar(P.timetableRuleX, P.timeRight, P.hourY(0)) : ''

  // With the timetable menu the rule below that heading is left out here and drawn as a separate
  // shifted path. Left in, its unshifted start would run behind the menu signs and the start hour.
  const heavy =
    headerRules(!!commentMenu, !timetable || !!doneLabel, pixels) +
    bar(P.tasksRuleX, end, P.lineY(0)) +
    bar(P.left, end, P.lineY(15)) +
    bar(linksRuleX, end, P.memoTop) +
    bar(P.left, end, P.gridBottom) +
    (timetable ? bar(P.timeLeft, P.timeRight, P.hourY(24)) : '') +
    (timetableMenu ? '' : headRule)

  const task = taskLines(taskRows, end, pixels)
  // Hours 1 to 23 only: the lines at 0 and 24 are the heavy rules above. On the page of tasks the
  // string is empty.
  const hours = timetable
    ? Array.from({ length: 23 }, (_, h) => bar(P.timeLeft, P.timeRight, P.hourY(h + 1), P.hair)).join('') +
      ruleColumn(P.slotsLeft, P.gridTop + 18.5, P.gridBottom, P.hourRule, pixels)
    : ''

  // Five dotted columns, at two to six cells from the left edge of the timetable; the hour numbers
  // are centred in the first cell.
  const cells = timetable ? [2, 3, 4, 5, 6].map((k) => cellDots(P.timeLeft + k * P.cell, pixels)) : []
  // The boxes move by as much as the task rules grow: 0 on the daily face, the distance from
  // leftEnd to timeRight on the page of tasks. They so keep their place relative to the right end.
  const dots = [dividerDots(pixels), cells.join(''), checkBoxDots(taskRows, end - P.leftEnd, pixels)]

  return (
    <RulingDrawing hair={task.hair + hours} medium={task.medium} heavy={heavy} dots={dots} pixels={pixels}>
      {timetableMenu && timetable && (
        <path d={bar(P.timetableRuleX + headShift, P.timeRight, P.hourY(0))} fill={PAPER_INK.print} />
      )}
      <HeaderLabels done={!timetable || !!doneLabel} />
      <GridLabelText spec={P.labels.tasks} ruleY={P.gridTop} />
      <GridLabelText spec={linksLabel} ruleY={P.memoTop} />
      {timetable && (
        <GridLabelText
          spec={P.labels.timetable}
          ruleY={P.gridTop}
          end={timetableMenu ? P.timetableLabelEnd : undefined}
        />
      )}
      {timetable && timetableMenu && clock.startText && (
        <StartHourText
          text={clock.startText}
          x={TIMETABLE_MENU_GEOMETRY.startX}
          middle={TIMETABLE_MENU_GEOMETRY.arrowCY}
          size={TIMETABLE_MENU_GEOMETRY.startTextSize}
        />
      )}
      {timetable && (
        <HourNumbers
          clock={clock}
          x={P.timeLeft + P.cell / 2}
          top={P.gridTop}
          pitch={P.hourPitch}
          size={P.hours.size}
        />
      )}
    </RulingDrawing>
  )
})

// ---- what both forms of the page share ----

const linksLabel: GridLabel = { ...P.labels.memo, text: 'LINKS', tracking: 0.6 }
const linksRuleX = P.left + 61 + P.labels.gap
/**
 * Takes place and font from the label of the total and replaces only the word and its tracking, so
 * either can stand in the same spot.
 */
const doneLabelSpec: GridLabel = { ...P.labels.total, text: 'DONE', tracking: 0.4 }
/**
 * This and the next two widths let headerRules begin a rule one gap behind its label. Nothing
 * measures the text, so another word, size or tracking needs a new number here.
 */
const dateLabelWidth = 51.9
const ddayLabelWidth = 58.2
const doneLabelWidth = 54

/**
 * Stacks the paths in a fixed order, hair, medium, heavy, dots, with the children and the wordmark
 * above them. The drawing takes no pointer events, so presses reach what lies beneath it.
 */
export function RulingDrawing(props: {
  hair: string
  medium: string
  heavy: string
  /** Hundreds in each path. Where something is written only the ones below it are drawn again. */
  dots: readonly string[]
  /**
   * Sets only the opacity of the hair and medium rules here. The paths arrive finished, so they
   * should have been built with the same value.
   */
  pixels: number | undefined
  children: React.ReactNode
  form?: string
}) {
  const { hair, medium, heavy, dots, pixels, children, form } = props
  return (
    <svg
      width={1277}
      height={2000}
      viewBox="0 0 1277 2000"
      data-tlog-form={form}
      style={{ position: 'absolute', left: 0, top: 0, overflow: 'visible', pointerEvents: 'none' }}
    >
      <path d={hair} fill={PAPER_INK.rule} fillOpacity={ruleStrength(P.hair, pixels)} />
      <path d={medium} fill={PAPER_INK.print} fillOpacity={ruleStrength(P.medium, pixels)} />
      <path d={heavy} fill={PAPER_INK.print} />
      {dots.map((path, part) => (
        <Dots key={part} d={path} fill={PAPER_INK.dot} />
      ))}
      {children}
      <text
        x={P.wordmarkRight}
        y={P.wordmarkBaseline}
        textAnchor="end"
        fontFamily={FONT_STACKS.print}
        fontWeight={PRINT_WEIGHTS.bold}
        fontSize={P.wordmarkFont.size}
        letterSpacing={0.43}
        fill={PAPER_INK.print}
      >
        {P.wordmark}
      </text>
    </svg>
  )
}

/** The rules around the date, the D-days, the comment and the total. */
export function headerRules(commentMenu: boolean, done: boolean, pixels?: number): string {
  // The first three columns of the page end at leftEnd or timeRight, and each upper rule starts
  // behind its label. With the menu the comment rule starts commentMenuShift further right; with
  // DONE the rule of the total is placed by that word's width instead of totalRuleX.
  const rules: [from: number, to: number, y: number][] = [
    [P.commentRuleX + (commentMenu ? P.commentMenuShift : 0), P.leftEnd, P.headerY],
    [done ? P.timeLeft + doneLabelWidth + P.labels.gap : P.totalRuleX, P.timeRight, P.headerY],
    [P.left, P.leftEnd, P.closeY],
    [P.timeLeft, P.timeRight, P.closeY],
    [P.left + 0.7 + dateLabelWidth + P.labels.gap, P.leftEnd, P.dateRuleY],
    [P.timeLeft + ddayLabelWidth + P.labels.gap, P.timeRight, P.dateRuleY],
  ]
  return rules.map(([from, to, y]) => ruleBar(from, to, y, P.heavy, pixels)).join('')
}

/** The lines between the tasks; every fifth is darker. */
export function taskLines(rows: number, end: number, pixels?: number): { hair: string; medium: string } {
  // The outer edges are left to the caller. Fifteen rows give 14 lines: 5 and 10 are medium, the
  // other 12 hair. With one row or none both strings stay empty.
  const lines = { hair: '', medium: '' }
  for (let line = 1; line < rows; line++) {
    // The word serves twice, as the key of the string that grows and as the name of the thickness
    // in the geometry.
    const weight = line % 5 === 0 ? 'medium' : 'hair'
    lines[weight] += ruleBar(P.left, end, P.gridTop + line * P.taskPitch(rows), P[weight], pixels)
  }
  return lines
}

/** Between the highlighter cells and the tasks. */
export function dividerDots(pixels?: number): string {
  const x = P.categoryX
  // The run starts 7.2 below the upper rule and stops 1.2 above the lower one, so the dots do not
  // touch either.
  return dotRun([x, P.lineY(0) + 7.2, x, P.lineY(15) - 1.2], P.dotGap, P.dot, { pixels })
}

function cellDots(x: number, pixels?: number): string {
  return dotRun([x, P.gridTop + 6.8, x, P.gridBottom - 5.8], P.dotGap, P.slotDot, { pixels })
}

/** The outlines of all check boxes; corners belong to the upper and lower sides. */
export function checkBoxDots(rows: number, shift: number, pixels?: number): string {
  let path = ''
  for (let row = 0; row < rows; row++) {
    const box = P.box(row, rows)
    // Rounds to whole device pixels: at 2 pixels per unit 10.3 becomes 21 / 2 = 10.5. Without a
    // pixel value the number stays as it is.
    const onPixel = (value: number) => (pixels ? Math.round(value * pixels) / pixels : value)
    const [x0, y0] = [onPixel(box.x + shift), onPixel(box.y)]
    // Only the upper left corner is rounded and the size is added to it. Rounding both corners
    // could make boxes differ by a pixel from row to row.
    const [x1, y1] = [x0 + box.width, y0 + box.height]
    const gap = box.width / 6
    path += dotRun([x0, y0, x1, y0], gap, P.boxDot) + dotRun([x0, y1, x1, y1], gap, P.boxDot)
    // The upper and lower runs already hold the corner dots, so both upright sides leave out their
    // ends and no corner is drawn twice.
    path += dotRun([x0, y0, x0, y1], gap, P.boxDot, { ends: false })
    path += dotRun([x1, y0, x1, y1], gap, P.boxDot, { ends: false })
  }
  return path
}

/**
 * Each label sits on the height of its own header rule; done changes only the word over the total,
 * and headerRules needs the same choice for its rule to fit.
 */
export function HeaderLabels({ done }: { done: boolean }) {
  return (
    <>
      <GridLabelText spec={P.labels.date} ruleY={P.dateRuleY} />
      <GridLabelText spec={P.labels.dday} ruleY={P.dateRuleY} />
      <GridLabelText spec={P.labels.comment} ruleY={P.headerY} />
      <GridLabelText spec={done ? doneLabelSpec : P.labels.total} ruleY={P.headerY} />
    </>
  )
}

/** The hour at which this device's timetable begins, behind the heading. Page pictures leave it out. */
export function StartHourText(props: { text: string; x: number; middle: number; size: number }) {
  // SVG places text by its baseline, so the wanted middle is converted first.
  return (
    <text
      x={props.x}
      y={centredBaseline(props.middle, props.size)}
      fontFamily={FONT_STACKS.print}
      fontWeight={500}
      fontSize={props.size}
      fill={PAPER_INK.soft}
    >
      {props.text}
    </text>
  )
}

export function HourNumbers(props: { clock: TimetableClock; x: number; top: number; pitch: number; size: number }) {
  const { clock, x, top, pitch, size } = props
  return (
    <g
      fontFamily={FONT_STACKS.print}
      fontWeight={PRINT_WEIGHTS.bold}
      fontSize={size}
      fill={PAPER_INK.print}
      textAnchor="middle"
    >
      {Array.from({ length: 24 }, (_, row) => {
        // The row gives the position and the clock the text, so a timetable that starts at another
        // hour keeps its 24 rows in place.
        const label = clock.hourLabel(row)
        // Two characters are set closer together and moved one unit left to fit the narrow column.
        const wide = label.length === 2
        // Each number is centred in its row: row 3 lies 3.5 pitches below the top, plus the small
        // offset from the geometry.
        return (
          <text
            key={row}
            x={x + P.hours.dx - (wide ? 1 : 0)}
            y={centredBaseline(top + (row + 0.5) * pitch + P.hours.dy, size)}
            letterSpacing={wide ? -3 : undefined}
          >
            {label}
          </text>
        )
      })}
    </g>
  )
}
