// The text of a task on its rows: handwriting with its highlighter and its strike, and the field that takes its place while it is
// being written.
import { type CSSProperties, type MouseEvent, type PointerEvent } from 'react'
import { entryTop } from '../../core/daily/layout.ts'
import { handBaselineFactor, handInkFactor } from '../../core/lettering/fonts.ts'
import type { HandFont } from '../../core/lettering/hand-fonts.ts'
import { highlightStroke, STRIKE_OPACITY, strikeStroke, strikeWidth } from '../../core/lettering/hand-shapes.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import { clamp } from '../../core/base/numbers.ts'
import type { Rect } from '../../core/base/rect.ts'
import { caretIndexInLines, caretIndexOnLine } from '../../core/lettering/caret.ts'
import { handBaselineNow, handFontSize } from '../../core/lettering/current-font.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { keepFocusPress, type PressedPoint } from '../../ui/input/press.ts'
import { putCaret } from '../../ui/input/text-height.ts'
import { isUnseenLine } from '../../ui/state/edit-marks.ts'
import { beginEdit, isForOwnWords, writing } from '../../ui/state/editing.ts'
import { TaskTextField } from '../fields/daily-field.tsx'
import type { TaskKeyOptions } from '../fields/key-machine.ts'
import { writingPlace } from '../fields/reading-order.ts'
import { handStyleOf, PageDrawing } from '../frame/page-drawing.tsx'
import { useHand } from '../text/use-hand-font.ts'

export interface TaskLineProps {
  /** What the field is called when it is not seen. */
  readonly label: string
  readonly value: string
  readonly onChange: (text: string) => void
  readonly lines: readonly string[]
  readonly fieldKey: string
  readonly x: number
  /** The top of the first row. */
  readonly y: number
  /** As far as a press on the line is one on its text. What lies over that, such as the mark, has its own. */
  readonly width: number
  readonly wrapWidth: number
  readonly fontSize: number
  /** While it is written. */
  readonly editFontSize?: number
  readonly pitch: number
  /** Empty rows below, into which the text may grow while it is written. */
  readonly freeRows?: number
  readonly oneLine?: boolean
  /** The colour of the highlighter behind the text. */
  readonly highlight?: string | undefined
  readonly strike?: boolean | undefined
  /** Who marked the task in the person's place; its ink shimmers. */
  readonly shimmerLabel?: string | undefined
  /** The whole text of a line that was cut. */
  readonly fullText?: string | undefined
  /** Whether the text can be pressed. */
  readonly interactive: boolean
  readonly editing: boolean
  readonly onPointerDown?: (event: PointerEvent<HTMLElement>) => void
  readonly onContextMenu?: (event: MouseEvent<HTMLElement>) => void
  /** Begins a new task for words that are no part of this one, as after the task of that key; false where no line is free. */
  readonly writeBeside?: (after: string | null) => boolean
  readonly keys: TaskKeyOptions
}

export function TaskLine(props: TaskLineProps) {
  return props.editing ? <TaskLineField {...props} /> : <WrittenTaskLine {...props} />
}

function TaskLineField(props: TaskLineProps) {
  const hand = useHand()
  const { label, value, onChange, lines, fieldKey, x, y, wrapWidth, fontSize, editFontSize, pitch, keys } = props
  const { freeRows = 0 } = props
  const oneLine = props.oneLine ?? false
  const size = editFontSize ?? fontSize
  const rows = oneLine ? 1 : Math.max(lines.length, 1)
  const height = rows * pitch
  // What finds no room on its rows is written in closer lines, so that the task below can still be seen and pressed.
  const written = oneLine ? lines : TextFit.wrap(value, size, wrapWidth, hand.id)
  const line = height / clamp(written.length, rows, Math.floor(height / handFontSize(size, hand)))
  return (
    <div
      style={{ position: 'absolute', left: 0, top: 0, height }}
      // A finger that is held in a field picks a word.
      onPointerDownCapture={(event) => event.pointerType === 'mouse' && props.onPointerDown?.(event)}
    >
      <div
        onMouseDown={(press) => {
          press.preventDefault()
          if (press.button === 0 && !writing.composing)
            putCaret(
              writing.field as HTMLTextAreaElement,
              placeIn({ ...props, lines: written, fontSize: size, pitch: line }, press, hand)(press),
            )
        }}
        style={pressArea(props)}
      />
      <TaskTextField
        fieldKey={fieldKey}
        label={label}
        value={value}
        onChange={onChange}
        x={x}
        baseline={y + entryTop(line, size, hand) + handBaselineNow(hand) * handFontSize(size, hand)}
        width={wrapWidth}
        size={size}
        height={height}
        maxHeight={height + (oneLine ? 0 : freeRows) * pitch}
        line={line}
        singleLine={oneLine}
        newLine={() => props.writeBeside?.(isForOwnWords() ? writing.from : fieldKey)}
        keys={keys}
      />
    </div>
  )
}

function WrittenTaskLine(props: TaskLineProps) {
  const hand = useHand()
  const { lines, x, y, fontSize, pitch, highlight, strike, shimmerLabel, interactive } = props
  const px = handFontSize(fontSize, hand)
  const top = entryTop(pitch, fontSize, hand)
  // The ink stands this far above the line box.
  const rise = (hand.ascender - handBaselineFactor(hand)) * px
  const ink = handInkFactor(hand) * px
  const written = lines.flatMap((line, index) => {
    if (!line) return []
    const rowTop = y + index * pitch + top
    return [{ line, top: rowTop, inkTop: rowTop - rise, width: TextFit.width(line, fontSize, hand.id) }]
  })
  return (
    <>
      {highlight && (
        <PageDrawing style={{ mixBlendMode: 'multiply' }}>
          {written.map(({ inkTop, width }, index) => (
            <path
              key={index}
              d={highlightStroke(highlightBand(x, inkTop, width, ink), false, false)}
              fill={hexWithAlpha(highlight, 0.78)}
            />
          ))}
        </PageDrawing>
      )}
      {written.map((line, index) => (
        <div
          key={index}
          {...(shimmerLabel && { className: 'qm-partner-shimmer', 'data-partner-shimmer': '' })}
          style={{ position: 'absolute', left: x, top: line.top, ...handStyleOf(hand, px), pointerEvents: 'none' }}
        >
          {line.line}
        </div>
      ))}
      {strike && (
        <PageDrawing>
          {written.map(({ inkTop, width }, index) => (
            <path
              key={index}
              data-strike=""
              d={strikeStroke(x, inkTop, width, ink)}
              fill="none"
              stroke={PAPER_INK.text}
              strokeOpacity={STRIKE_OPACITY}
              strokeWidth={strikeWidth(ink)}
              strokeLinecap="round"
            />
          ))}
        </PageDrawing>
      )}
      {interactive && <PressArea {...props} />}
    </>
  )
}

/** A little lower than the letters. Small ones keep more of it, or it would look like a strike. */
function highlightBand(x: number, inkTop: number, width: number, ink: number): Rect {
  const less = Math.min(1, ink / 28)
  return { x: x - 4, y: inkTop + 3 * less, width: width + 8, height: ink - 4 * less }
}

function PressArea(props: TaskLineProps) {
  const hand = useHand()
  const { fullText, fieldKey, onPointerDown, onContextMenu } = props
  return (
    <div
      data-task-line={fieldKey}
      {...writingPlace(fieldKey)}
      title={fullText}
      role={fullText === undefined ? undefined : 'group'}
      aria-label={fullText}
      aria-description={props.shimmerLabel}
      onPointerDown={onPointerDown}
      onContextMenu={onContextMenu}
      onMouseDown={(event) => {
        const placeAt = placeIn(props, event, hand)
        const open = () => {
          if (isUnseenLine(fieldKey, props.value) && props.writeBeside?.(null)) return
          beginEdit(fieldKey, 'press', placeAt(event))
        }
        keepFocusPress(event, open, placeAt)
      }}
      style={{ ...pressArea(props), touchAction: onPointerDown && 'none' }}
    />
  )
}

const pressArea = ({ lines, x, y, width, pitch }: TaskLineProps): CSSProperties => ({
  position: 'absolute',
  left: x,
  top: y,
  width,
  height: Math.max(lines.length, 1) * pitch,
  cursor: 'text',
})

/** For the letters under a hand that has pressed the area. */
function placeIn(props: TaskLineProps, { currentTarget }: MouseEvent, hand: HandFont) {
  const area = currentTarget.getBoundingClientRect()
  const unit = area.width / props.width || 1
  return ({ clientX, clientY }: PressedPoint) =>
    caretAt(props, (clientX - area.left) / unit, (clientY - area.top) / unit, hand)
}

/** The place in the text that a press means, in page units from the top left of the first row. */
function caretAt(
  { value, lines, oneLine, fontSize, wrapWidth, pitch }: TaskLineProps,
  x: number,
  y: number,
  hand: HandFont,
): number {
  if (oneLine) return caretIndexOnLine(value.replaceAll('\n', ' '), fontSize, wrapWidth, x, hand.id)
  const ranges = TextFit.lineRanges(value, fontSize, wrapWidth, hand.id)
  const row = Math.floor(y / pitch)
  const room = row === lines.length - 1 ? wrapWidth : undefined
  return caretIndexInLines(value, ranges, row, x, (part) => TextFit.width(part, fontSize, hand.id), room)
}
