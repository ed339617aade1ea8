// A short handwritten text that fills a box of the page and is written where it stands: goals, quotes, the motto.
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { type CSSProperties, type MouseEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { withoutBreaks } from '../../core/base/text.ts'
import type { HandFont } from '../../core/lettering/hand-fonts.ts'
import { highlightStroke, STRIKE_OPACITY, strikeStroke, strikeWidth } from '../../core/lettering/hand-shapes.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { hexWithAlpha, PAPER_INK } from '../../core/page/colours.ts'
import { caretIndexOnLine } from '../../core/lettering/caret.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { keepWritingKeys } from '../../ui/input/focus.ts'
import { keepFocusPress, type PressedPoint } from '../../ui/input/press.ts'
import { goOnBelow } from '../../ui/input/still-writing.ts'
import { beginEdit, endEdit, useIsEditing } from '../../ui/state/editing.ts'
import { usePageScale, usePaperView } from '../frame/page-context.ts'
import { useFontsVersion } from '../text/canvas-measurers.ts'
import { useHand } from '../text/use-hand-font.ts'
import { placesUnderHand } from './caret-under-press.ts'
import { useFieldFocus } from './field-focus.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { writingPlace } from './reading-order.ts'

/**
 * The text belongs to the caller: `onChange` gets the whole new text on each change, and the field
 * shows it only once it comes back as `value`. `editKey` says which edit in the shared store is
 * this field's, so two fields on a page need different keys.
 */
export interface HandTextFieldProps {
  readonly value: string
  readonly onChange: (text: string) => void
  readonly editKey: string
  /** Nominal. */
  readonly size: number
  readonly placeholder?: string
  readonly label?: string
  readonly lines?: number
  /** In characters. */
  readonly max?: number
  readonly align?: 'leading' | 'center'
  readonly readOnly?: boolean
  /** The colour of a highlighter behind the text. */
  readonly highlight?: string | undefined
  readonly strike?: boolean
  /** Enter in a field with text; without it Enter ends the edit. */
  readonly onSubmit?: () => void
  /** The field was left. */
  readonly onEnd?: () => void
  readonly onContextMenu?: (event: MouseEvent<HTMLElement>) => void
}

/**
 * Draws the text, or the editor in its place while the store names this field's key. Both stand in
 * the same box with the same alignment, so the writing keeps its place when the edit begins.
 */
export function HandTextField(props: HandTextFieldProps) {
  const { editKey, lines = 1, align = 'leading', onContextMenu } = props
  // A page that is not live is only looked at: it takes no press, shows no placeholder, and shows
  // no editor even if the store names this key.
  const still = usePaperView().mode !== 'live'
  const readOnly = (props.readOnly ?? false) || still
  const editing = useIsEditing(editKey) && !readOnly
  // Several lines begin at the top of the box; a single line, or centred text, stands in the
  // middle of its height.
  const style: CSSProperties = {
    position: 'absolute',
    inset: 0,
    display: 'flex',
    alignItems: lines > 1 && align !== 'center' ? 'flex-start' : 'center',
    justifyContent: align === 'center' ? 'center' : 'flex-start',
  }
  return editing ? (
    <div style={style} onContextMenu={onContextMenu}>
      <HandTextEditor key={editKey} {...props} />
    </div>
  ) : (
    <HandTextView {...props} readOnly={readOnly} still={still} style={style} />
  )
}

/**
 * Shared by the view and the editor, so that letters have the same size and line height in both
 * and do not jump. With several lines, 'keep-all' keeps Korean words whole, and 'anywhere' still
 * breaks a word that is longer than a line. A single line gets no wrapping rule here; each caller
 * adds its own.
 */
function handText(size: number, lines: number, align: 'leading' | 'center', hand: HandFont): CSSProperties {
  const px = handFontSize(size, hand)
  return {
    fontFamily: hand.stack,
    fontSize: px,
    lineHeight: `${px}px`,
    fontWeight: 400,
    textAlign: align === 'center' ? 'center' : 'left',
    ...(lines > 1 && { whiteSpace: 'pre-wrap', wordBreak: 'keep-all', overflowWrap: 'anywhere' }),
  }
}

function HandTextView(props: HandTextFieldProps & { still: boolean; style: CSSProperties }) {
  const hand = useHand()
  const { value, placeholder, size, editKey, lines = 1, align = 'leading', readOnly, still, style } = props
  const { highlight, strike, onContextMenu } = props
  // Widths measured before the face was there are wrong.
  useFontsVersion()
  // The width of the whole text as one line, even where the box cuts it off. The press needs it to
  // find where centred text starts, and the highlighter and the strike are drawn as wide as this.
  const width = TextFit.width(value, size, hand.id)
  const height = handFontSize(size, hand)

  // Turns the point of the press into an offset in the text and begins the edit there. The event
  // stops here, so handlers of the page above do not act on the same press.
  const press = (event: MouseEvent<HTMLElement>) => {
    event.stopPropagation()
    const box = event.currentTarget
    const area = box.getBoundingClientRect()
    // The rectangle is in screen pixels, `offsetWidth` in those of the layout. A box 400 wide that
    // is drawn 200 wide gives 0.5, and a press 60 from its left edge is then at 120. A box without
    // width gives NaN or 0, and 1 takes its place.
    const scale = area.width / box.offsetWidth || 1
    // Centred text of width 100 in a box of 400 starts at 150, so a press at 170 is 20 into the
    // words.
    const start = align === 'center' ? (box.offsetWidth - width) / 2 : 0
    const room = box.offsetWidth
    const placeAt =
      lines > 1
        ? placesUnderHand(box, value)
        : ({ clientX }: PressedPoint) =>
            caretIndexOnLine(value, size, room, (clientX - area.left) / scale - start, hand.id)
    // An empty text has no place to find, so null is passed, and the caret goes to the end, which
    // is 0.
    keepFocusPress(event, () => beginEdit(editKey, 'press', value ? placeAt(event) : null), placeAt)
  }
  // Cuts what does not fit and ends it with an ellipsis. For several lines this takes all four
  // properties together: the line clamp has no effect without the old box display and its
  // orientation, and the lines beyond it would show without the hidden overflow.
  const clamp: CSSProperties =
    lines > 1
      ? { display: '-webkit-box', WebkitBoxOrient: 'vertical', WebkitLineClamp: lines, overflow: 'hidden' }
      : { display: 'block', whiteSpace: 'nowrap', overflow: 'hidden', textOverflow: 'ellipsis' }
  // The highlighter comes before the words and the strike after them, so that one is painted
  // beneath and the other on top. Neither is drawn for an empty text, where a placeholder may
  // stand instead.
  return (
    <div
      {...(!readOnly && writingPlace(editKey))}
      style={{ ...style, cursor: readOnly ? 'default' : 'text' }}
      onContextMenu={onContextMenu}
      onMouseDown={readOnly ? undefined : press}
      onClick={readOnly ? undefined : (event) => event.stopPropagation()}
    >
      <span style={{ position: 'relative', maxWidth: '100%' }}>
        {highlight && value && <HandHighlight color={highlight} width={width} height={height} />}
        <span
          style={{
            position: 'relative',
            ...handText(size, lines, align, hand),
            ...clamp,
            color: value ? PAPER_INK.text : PAPER_INK.faint,
          }}
        >
          {value ? lines > 1 ? value : <CutWords text={value} /> : still ? '' : placeholder}
        </span>
        {strike && value && <HandTextStrike width={width} height={height} />}
      </span>
    </div>
  )
}

/**
 * These drawings lie over or under the words and reach beyond their own box; without 'none' they
 * would catch the press that is meant for the text.
 */
const overlay: CSSProperties = { position: 'absolute', overflow: 'visible', pointerEvents: 'none' }

/** The swash of a highlighter behind a text, as thick on the screen at any size of the page. */
export function HandHighlight({ color, width, height }: { color: string; width: number; height: number }) {
  // One screen pixel in units of the page: at a scale of 0.5 this is 2, so the 4 pixels that the
  // swash reaches out on either side stay 4 on the screen.
  const pixel = 1 / (usePageScale() || 1)
  // At scale 1, a text of 100 by 40 gets a swash of 108 by 36. On a very small page the
  // subtraction can reach 0 or less, for example 40 - 4 * 10 at a scale of 0.1, so the height is
  // kept at 1 or more.
  const rect = { x: 0, y: 0, width: width + 8 * pixel, height: Math.max(1, height - 4 * pixel) }
  return (
    <svg
      aria-hidden
      width={rect.width}
      height={rect.height}
      style={{ ...overlay, left: -4 * pixel, top: 3 * pixel, mixBlendMode: 'multiply' }}
    >
      <path d={highlightStroke(rect, false, false)} fill={hexWithAlpha(color, 0.78)} />
    </svg>
  )
}

/**
 * Measured in units of the page, unlike the highlighter, so the line grows and shrinks with the
 * words that it crosses.
 */
export function HandTextStrike({ width, height }: { width: number; height: number }) {
  return (
    <svg aria-hidden data-strike="" width={width} height={height} style={{ ...overlay, left: 0, top: 0 }}>
      <path
        d={strikeStroke(0, 0, width, height)}
        fill="none"
        stroke={PAPER_INK.text}
        strokeOpacity={STRIKE_OPACITY}
        strokeWidth={strikeWidth(height)}
        strokeLinecap="round"
      />
    </svg>
  )
}

/**
 * Each change goes straight to `onChange`, so ending the edit has nothing left to save. The focus
 * and the caret come from `useFieldFocus` on mount; Escape, Enter or leaving the field ends the
 * edit, and the parent then draws the view again.
 */
function HandTextEditor(props: HandTextFieldProps) {
  const hand = useHand()
  const { value, onChange, editKey, size, lines = 1, align = 'leading', label, placeholder, onSubmit, onEnd } = props
  const field = useRef<HTMLTextAreaElement>(null)
  // The effect that calls `onEnd` runs its cleanup only on unmount and would otherwise hold the
  // function of the first render. The layout effect renews the ref after each render, so the
  // latest one is called, in whichever way the edit ended.
  const ended = useRef(onEnd)
  useLayoutEffect(() => void (ended.current = onEnd))
  useEffect(() => () => ended.current?.(), [])
  const leave = useFieldFocus(field, editKey)

  const onKeyDown = (event: React.KeyboardEvent) => {
    keepWritingKeys(event)
    // While a syllable is being composed, Enter and Escape belong to the input method; acting on
    // them would end the edit in the middle of it.
    if (isComposing(event)) return
    // Escape keeps what was written, since it has been handed over already.
    if (event.key === 'Escape') {
      event.preventDefault()
      endEdit()
    }
    // With several lines, Shift+Enter and Alt+Enter are left to the field; in a field of one line
    // they act like plain Enter.
    if (event.key !== 'Enter' || (lines > 1 && (event.altKey || event.shiftKey))) return
    event.preventDefault()
    // With text and an `onSubmit`, the caller decides what comes next, and the edit is not ended
    // here. An empty field goes on to the lines below and simply ends.
    if (onSubmit && value) return onSubmit()
    // Only where a line is left: with `lines` at 3, 'a\nb' has two and qualifies, three do not. A
    // field of one line never does, as even an empty text counts as one.
    if (value.split('\n').length < lines) goOnBelow()
    endEdit()
  }
  // The height follows the text between one row and `lines`: five lines of text in a field of
  // three still give 3 rows. A field of one line drops line breaks before `onChange`, so a pasted
  // one cannot get into the stored text. Presses inside the editor stop here, so they only move
  // the caret.
  return (
    <PaperField
      field={field}
      attributes={{
        'data-hand-field': editKey,
        'aria-label': label ?? placeholder,
        placeholder,
        'data-limit': props.max?.toString(),
        rows: `${Math.min(Math.max(1, value.split('\n').length), lines)}`,
      }}
      value={value}
      breaks={lines > 1}
      onChange={(typed) => onChange(lines > 1 ? typed : withoutBreaks(typed))}
      onBlur={leave}
      onKeyDown={onKeyDown}
      onPointerDown={(event) => event.stopPropagation()}
      onMouseDown={(event) => event.stopPropagation()}
      style={
        {
          ...handText(size, lines, align, hand),
          width: '100%',
          color: PAPER_INK.text,
          caretColor: PAPER_INK.pen,
          ...(lines > 1 ? { fieldSizing: 'content' } : { whiteSpace: 'pre', height: '1em' }),
        } as CSSProperties
      }
    />
  )
}
