// The caret, the selection and the line under a half-made syllable, on one part of a diary.
import { caretPosition, xInLine } from '../../core/diary/caret.ts'
import type { DiaryLayout, DiaryMeasure } from '../../core/diary/flow.ts'
import type { DiaryPart } from '../../core/diary/layout.ts'
import type { LineAlign } from '../../core/lettering/ruled-text.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import type { WritingRegion } from '../../core/page/regions.ts'
import type { ShownDiary } from './edit-store.ts'

interface DiaryCaretProps {
  readonly shown: ShownDiary
  readonly layout: DiaryLayout
  readonly part: DiaryPart
  readonly body: WritingRegion
  readonly measure: DiaryMeasure
  readonly align: LineAlign
}

/** A selected line break shows as this much. */
const BREAK_WIDTH = 14
/** Above and below the letters of a row. */
const INSET = 9

export function DiaryCaret({ shown, layout, part, body, measure, align }: DiaryCaretProps) {
  const { value, start, end, caret: at, compose, focused } = shown
  const onRow = (row: number) => ({ top: body.top + row * body.pitch + INSET, height: body.pitch - 2 * INSET })
  const marks = (className: string, from: number, to: number) =>
    layout.lines
      .filter((line) => line.part === part && line.from < to && line.to >= from)
      .map((line) => {
        const left = xInLine(line, from, measure)
        const width = xInLine(line, to, measure) - left + (to > line.to && value[line.to] === '\n' ? BREAK_WIDTH : 0)
        return <div key={line.from} className={className} style={{ ...onRow(line.row), left, width }} />
      })
  const caret = start === end && focused ? caretPosition(layout, at, measure, align) : null
  return (
    <div aria-hidden className="diary-marks" style={{ color: PAPER_INK.text }}>
      {start < end && marks('diary-selection', start, end)}
      {compose && marks('diary-composed', ...compose)}
      {/* A caret that has moved begins its blink anew, and so stays lit while one types. */}
      {caret?.part === part && (
        <div
          key={`${end} ${value.length}`}
          data-caret=""
          className="diary-caret"
          style={{ ...onRow(caret.row), left: caret.x }}
        />
      )}
    </div>
  )
}
