// Text on the ruled rows of a page. A press turns it into an editor at the pressed row, written or not.
import { type CSSProperties, type MouseEvent, useEffect } from 'react'
import { wholeLine } from '../../core/lettering/caret.ts'
import { endLine } from '../../core/lettering/cut.ts'
import type { HandFont } from '../../core/lettering/hand-fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import {
  alignOf,
  alignsOf,
  alignWord,
  fitPadTextRows,
  type LineAlign,
  rowsGivenWay,
  type RuledRows,
} from '../../core/lettering/ruled-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { trimLineBreaks } from '../../core/lettering/wrap.ts'
import { pressBelowField } from '../../ui/input/below-words.ts'
import { keepFocusPress, type PressedPoint } from '../../ui/input/press.ts'
import { beginEdit, useIsEditing } from '../../ui/state/editing.ts'
import { searchFlashStore, useSearchFlash } from '../../ui/state/search-flash.ts'
import { usePaperView } from '../frame/page-context.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { ellipsizeToWidth } from '../text/role-text.ts'
import { useHand } from '../text/use-hand-font.ts'
import { addBlankRows, RuledTextEditor } from './ruled-editor.tsx'
import { writingPlace } from './reading-order.ts'
import {
  ONE_LINE_FLOOR,
  pressedPart,
  ruledFieldSlots,
  type RuledSlots,
  type RuledTextFieldProps,
} from './ruled-slots.ts'

/**
 * Shows RuledTextView while the field rests and RuledTextEditor while its key is being edited. On
 * paper that is not live it stays at rest, even if its key is the edited one.
 */
export function RuledTextField(props: RuledTextFieldProps) {
  const interactive = usePaperView().mode === 'live' && props.interactive
  const editing = useIsEditing(props.fieldKey) && interactive
  if (!editing) return <RuledTextView {...props} interactive={interactive} />
  const { cell } = props.slots
  return (
    <>
      {/* Whoever presses its row again goes on writing. */}
      {cell && (
        <div
          data-begins-writing=""
          style={rectStyle(cell)}
          onMouseDown={(event) => {
            // Without this the browser would take the focus from the open editor when the cell is
            // pressed.
            event.preventDefault()
            if (!props.oneLine) pressBelowField(event)
          }}
        />
      )}
      <RuledTextEditor {...props} />
    </>
  )
}

interface RuledLine {
  readonly text: string
  /** The paragraph that it belongs to. */
  readonly para: number
  readonly from: number
}

/**
 * A row's paragraph is the number of line breaks before it: with "ab", a break and "cd", the
 * second row starts at offset 3, has one break before it and gets para 1. Empty text gives no
 * rows.
 */
export function ruledFieldLines(text: string, size: number, width: number, hand: HandFont): RuledLine[] {
  if (!text) return []
  return TextFit.lineRanges(text, size, width, hand.id).map(({ location, length }) => ({
    text: trimLineBreaks(text.slice(location, location + length)),
    para: text.slice(0, location).split('\n').length - 1,
    from: location,
  }))
}

/** The first row to show, so that words are seen which a search has found below the last one. */
function useFirstRow(fieldKey: string, interactive: boolean, rows: readonly RuledLine[], count: number): number {
  const found = useSearchFlash(({ text }) => (interactive && text?.key === fieldKey ? text : null))
  useEffect(
    () => () => {
      // Runs when another find replaces this one or the view goes away, as it does when the editor
      // opens. A newer find in the store is a different object and is left alone.
      if (found && searchFlashStore.getState().text === found) searchFlashStore.setState({ text: null })
    },
    [found],
  )
  const row = found ? rows.findLastIndex(({ from }) => from <= found.offset) : 0
  // Puts the found row second, as far as no row stays empty at the end. Counted from 0, with 12
  // rows and room for 5, row 8 gives min(7, 7) = 7 and shows 7 to 11. Row 4 gives 3, since the
  // last row in view may be cut short. Rows 0 to 3 move nothing.
  return row < count - 1 ? 0 : Math.max(0, Math.min(row - 1, rows.length - count))
}

function RuledTextView(props: RuledTextFieldProps) {
  const hand = useHand()
  const {
    value,
    fieldKey,
    shown,
    al = '',
    interactive,
    title,
    oneLine,
    fitOneLine,
    ellipsis,
    placeholder,
    faint,
    ink,
  } = props
  const inviting = usePaperView().mode === 'live'
  const text = shown ?? value
  const { slots, scale, clip } = ruledFieldSlots(props, text, hand)
  const size = slots.fs * scale
  // A single row then stands for the entire text, so the press area must not wrap it again when it
  // looks for the caret.
  const isWhole = fitOneLine || (oneLine && ellipsis)
  const cut = (line: string) => ellipsizeToWidth(line, 'hand', size, slots.width, 400, hand)
  const all =
    fitOneLine && text
      ? [{ text: TextFit.oneLineFit(text, slots.fs, slots.width, ONE_LINE_FLOOR, hand.id).line, para: 0, from: 0 }]
      : oneLine && ellipsis && text
        ? [{ text: cut(text), para: 0, from: 0 }]
        : ruledFieldLines(text, size, slots.width, hand)
  const above = rowsGivenWay(text, all.length, slots.count)
  const first = Math.max(above, useFirstRow(fieldKey, interactive, all, slots.count))
  const lines = all.slice(first, first + slots.count)
  const last = lines.at(-1)
  // Marks that rows were passed over for a find: "buy milk" becomes "… milk". A row of a single
  // word stays as it is, so that the word is not lost.
  if (first > above) lines[0] = { ...lines[0]!, text: lines[0]!.text.replace(/^\S+(?=\s)/, '…') }
  // When more rows follow than fit, the last one in view is made anew with the next row's text and
  // cut to the width. Without title, clip or ellipsis the rest is left off unmarked.
  if (last && all.length > first + lines.length && (title || clip || ellipsis))
    lines[lines.length - 1] = { ...last, text: cut(endLine(last.text, all[first + lines.length]!.text)) }
  // Paragraphs count from 0, hence the added 1. Without any row one alignment is still asked for,
  // which the placeholder uses.
  const aligns = alignsOf(al, (last?.para ?? 0) + 1)

  const row = (index: number, align: LineAlign | undefined, color: string): CSSProperties => ({
    position: 'absolute',
    left: slots.left,
    top: slots.top + index * slots.pitch,
    width: slots.width,
    height: slots.pitch,
    fontFamily: hand.stack,
    fontSize: handFontSize(size, hand),
    lineHeight: `${slots.pitch}px`,
    textAlign: alignWord(align ?? 'l'),
    whiteSpace: 'pre',
    color,
    pointerEvents: 'none',
  })
  return (
    <>
      {lines.map((line, index) => (
        <div key={index} style={row(index, aligns[line.para], faint ? PAPER_INK.soft : (ink ?? PAPER_INK.text))}>
          {line.text}
        </div>
      ))}
      {!value && placeholder && inviting && (
        <div aria-hidden style={row(0, aligns[0], PAPER_INK.faint)}>
          {placeholder}
        </div>
      )}
      {interactive && (
        <PressArea {...props} slots={{ ...slots, fs: size, ...(isWhole && { breakLines: wholeLine }) }} first={first} />
      )}
    </>
  )
}

interface PressAreaProps extends RuledTextFieldProps {
  readonly slots: RuledSlots & Pick<RuledRows, 'breakLines'>
  readonly first: number
}

/**
 * Lies over the drawn rows, which let the pointer through, and turns a press into a caret and an
 * open edit.
 */
function PressArea(props: PressAreaProps) {
  const hand = useHand()
  const { value, shown, isValue, slots, al, max, fieldKey, hitRows, oneLine, title, label, placeholder, first } = props
  const { onContextMenu } = props
  const top = slots.top - (props.freeAbove ?? 0)
  const { cell } = props.slots
  const rows = Math.min(slots.count, hitRows ?? slots.count)
  if (rows <= 0) return null
  const press = (event: MouseEvent<HTMLElement>) => {
    // Measured while the event is being handled, since currentTarget is null afterwards and
    // placeAt is handed on to others.
    const area = event.currentTarget.getBoundingClientRect()
    // Screen pixels for each unit of the page: 300 pixels for a width of 200 make 1.5, so a press
    // 30 pixels in lies 20 units in.
    const scale = area.width / slots.width || 1
    // The rows passed over above count too, because y is moved down by them: with first at 3, a
    // press on the second row in view means the fifth.
    const all = { ...slots, count: slots.count + first }
    const rowsAt = ({ clientX, clientY }: PressedPoint) => {
      const x = slots.left + (clientX - area.left) / scale
      const y = top + (clientY - area.top) / scale + first * slots.pitch
      return fitPadTextRows(shown ?? value, all, x, y, alignOf(al), max, hand.id)
    }
    const placeAt = (pressed: PressedPoint) => Math.min(rowsAt(pressed).caret, value.length)
    // An amount that is shown with its currency is typed over as a whole.
    const isShown = shown === undefined || shown === value
    const open = () => {
      const { caret, fill } = rowsAt(event)
      const grows = fill > 0 && !oneLine && !title
      if (grows) addBlankRows(fieldKey, fill)
      const written = isShown ? placeAt(event) : value.length
      // An uncapped caret, which may lie past the written text, is used only when blank rows were
      // added for it. Where the shown text differs from the value its offsets mean nothing, so the
      // caret goes to the end.
      beginEdit(fieldKey, 'press', isValue ? 'all' : grows ? caret : written)
    }
    keepFocusPress(event, open, isShown ? placeAt : undefined)
  }
  return (
    <div
      role="textbox"
      aria-multiline={!oneLine}
      aria-label={label}
      aria-placeholder={placeholder}
      data-ruled-field={fieldKey}
      data-words={(oneLine && value) || undefined}
      {...writingPlace(fieldKey)}
      onMouseDown={press}
      onContextMenu={onContextMenu}
      style={{
        position: 'absolute',
        left: slots.left,
        top,
        width: slots.width,
        height: slots.top - top + rows * slots.pitch,
        cursor: 'text',
        ...pressedPart(props, value, slots, hand),
      }}
    >
      {cell && <div style={rectStyle({ ...cell, x: cell.x - slots.left, y: cell.y - slots.top })} />}
    </div>
  )
}
