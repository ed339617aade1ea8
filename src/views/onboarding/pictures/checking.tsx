// The picture of the lesson on tasks: one box is pressed again and again.
import { clamp01 } from '../../../core/base/numbers.ts'
import { rectXYWH } from '../../../core/base/rect.ts'
import { lessonText } from '../../../core/first-run/lesson-texts.ts'
import { highlightStroke } from '../../../core/lettering/hand-shapes.ts'
import { TextFit } from '../../../core/lettering/text-fit.ts'
import { currentHandFontId } from '../../../core/lettering/current-font.ts'
import { PAPER_INK as INK } from '../../../core/page/colours.ts'
import type { Mark } from '../../../core/records/types.ts'
import { PaperGrain } from '../../../paper/frame/paper-sheet.tsx'
import { useAnimationClock } from '../kit/clock.ts'
import { fittedHandStyle, MarkPath, penInk, SectionLabel } from '../kit/lettering.tsx'
import { DottedRule, type SampleTask, times } from './mini-day.tsx'

/**
 * Draws a list of five sample tasks on which the box of one task is pressed over and over.
 * `TasksPicture` turns a single clock value into the mark to show and the time since the last
 * press, and `Row` works out the growing highlight and the shrinking mark from these. The other
 * rows get a `since` of 1 second, longer than either movement, so they stand finished. Nothing is
 * remembered between frames.
 */
const SAMPLE_TASKS: readonly SampleTask[] = [
  ['pen.focus', 'draft', 1, 0],
  [null, 'research', 0, 0],
  ['pen.meeting', 'weeklyMeeting', 1, 1],
  [null, 'minutes', 2, 1],
  ['pen.personal', 'exercise', 3, 5],
]
/**
 * Counted from 0, so this is the second task; its own mark in the list is replaced by the running
 * one. The pointer is placed by the same number, at 1 * 36 + 22 = 58, and follows if another row
 * is chosen.
 */
const PRESSED = 1
/**
 * Five marks of 1.25 s make a round of 6.25 s. It has to stay longer than the 0.35 s the highlight
 * takes to grow.
 */
const MARK_STEP_S = 1.25
/**
 * Text starts at 67 and may run to 67 + 130 = 197, which keeps it right of the dotted line at 58
 * and left of the boxes that begin at 204.
 */
const [ROW, TEXT_X, TEXT_ROOM] = [36, 67, 130]

export function TasksPicture({ active }: { active: boolean }) {
  // The caret in the empty row blinks by this clock too: it shows for the first 0.55 of each
  // second, independent of the presses.
  const seconds = useAnimationClock(active, 2.25)
  // At 2.25 s, floor(2.25 / 1.25) = 1, so mark 1 is shown. The remainder by 5 keeps the number
  // within 0 to 4, which is what the cast relies on.
  const mark = (Math.floor(seconds / MARK_STEP_S) % 5) as Mark
  // Falls back to 0 at the moment the mark changes, so each press starts the movements afresh. At
  // 2.25 s it is 1.0.
  const within = seconds % MARK_STEP_S
  const hint = lessonText('tasks.placeholder')
  return (
    <div className="ob-picture" aria-hidden>
      <div className="ob-scrap" style={{ left: 3, top: 36, width: 256, padding: '16px 14px', rotate: '-1.2deg' }}>
        <PaperGrain opacity={0.45} />
        <SectionLabel text="TASKS" />
        <svg width={228} height={216} dominantBaseline="central" fill={INK.text} style={{ marginTop: 2 }}>
          <path
            d={times(6)
              .map((row) => `M0 ${(row + 1) * ROW}H228`)
              .join('')}
            stroke={INK.rule}
            strokeWidth={0.8}
          />
          <DottedRule d="M58 3v213" dot={1.2} gap={4} />
          <DottedRule
            d={times(6)
              .map((row) => `M204 ${row * ROW + 9}h18v18h-18z`)
              .join('')}
            dot={1.3}
            gap={3}
          />
          {SAMPLE_TASKS.map((task, row) =>
            row === PRESSED ? (
              <Row key={row} row={row} task={[task[0], task[1], mark, task[3]]} since={within} />
            ) : (
              <Row key={row} row={row} task={task} since={1} />
            ),
          )}
          {seconds % 1 < 0.55 && <rect x={TEXT_X - 2} y={5 * ROW + 9} width={1.3} height={19} />}
          <text x={TEXT_X + 2} y={5.5 * ROW + 1} fill={INK.faint} style={fittedHandStyle(hint, 19, TEXT_ROOM)}>
            {hint}
          </text>
          <path
            d="M0 0v15l4-3.6 2.8 6.2 2.6-1.2-2.8-6H12z"
            transform={`translate(218 ${PRESSED * ROW + 22})`}
            fill="#fff"
            stroke={INK.print}
            strokeWidth={1.2}
            strokeLinejoin="round"
          />
        </svg>
      </div>
    </div>
  )
}

/** `since`: seconds since its box was pressed. */
function Row({ row, task: [tag, word, mark, pen], since }: { row: number; task: SampleTask; since: number }) {
  const text = lessonText(word)
  // The width is capped like the text itself, then widened by 8, because the stroke starts 4
  // before the text and should end 4 after it. A text 100 wide gives 108 when done and 54 at 0.175
  // s, half of the 0.35 s. Only mark 1 draws it.
  const stroke = (Math.min(TEXT_ROOM, TextFit.width(text, 19, currentHandFontId())) + 8) * clamp01(since / 0.35)
  return (
    <g transform={`translate(0 ${(row + 0.5) * ROW})`}>
      {mark === 1 && (
        <path d={highlightStroke(rectXYWH(TEXT_X - 4, -8, stroke, 19))} fill={penInk(pen)} opacity={0.78} />
      )}
      {tag && (
        <text x={27} y={1} textAnchor="middle" style={fittedHandStyle(lessonText(tag), 14, 52, 0.7)}>
          {lessonText(tag)}
        </text>
      )}
      <text x={TEXT_X} y={1} style={fittedHandStyle(text, 19, TEXT_ROOM)}>
        {text}
      </text>
      <g transform={`translate(213 0) scale(${1.25 - 0.25 * clamp01(since / 0.18)})`}>
        <MarkPath mark={mark} x={-8.5} y={-8.5} size={17} width={1.8} />
      </g>
    </g>
  )
}
