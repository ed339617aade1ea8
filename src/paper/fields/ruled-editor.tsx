// The editor of a text on ruled rows. It takes no more than its rows hold.
import { type KeyboardEvent, type MouseEvent, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { fitInserted, losesWords, withoutBreaks } from '../../core/base/text.ts'
import { INSERT_TITLE_REGION } from '../../core/page/regions.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { handFontSize } from '../../core/lettering/current-font.ts'
import { isOnEdgeLine } from '../../core/lettering/caret.ts'
import {
  alignOf,
  alignWord,
  type LineAlign,
  leadsBelow,
  linesOnRows,
  padFillRows,
  padTextLineCount,
  rowsGivenWay,
  titleEnterAction,
  titleTextOf,
  trimLineEnd,
} from '../../core/lettering/ruled-text.ts'
import { TextFit } from '../../core/lettering/text-fit.ts'
import { isAmount } from '../../store/edit-keys.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { isEnterKey, isEscapeKey } from '../../ui/input/composition.ts'
import { asksForEnd } from '../../ui/input/key-code.ts'
import { refuseLine, tellFull, tellUnseen } from '../../ui/input/limits.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { putCaret } from '../../ui/input/text-height.ts'
import { holdsValue } from '../../ui/input/values.ts'
import { useLatest } from '../../ui/overlays/floating.tsx'
import { beginEdit, endEdit, onEditKeyChange, onNewRun, wasWritten, writing } from '../../ui/state/editing.ts'
import { useHand } from '../text/use-hand-font.ts'
import { alignShortcutOf, setAlignTarget } from './align-target.ts'
import { FIELD_STYLE, useFieldFocus } from './field-focus.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { stepsBelow } from './key-machine.ts'
import { wayBeside, writeBehindList, writeBelow } from './reading-order.ts'
import { pressedPart, type RuledTextFieldProps, ruledFieldSlots } from './ruled-slots.ts'

/** Rows that a press below the text asks for, by field, until its editor opens. */
const blankRows = new Map<string, number>()
export const addBlankRows = (fieldKey: string, rows: number) => void blankRows.set(fieldKey, rows)

const breaksIn = (text: string) => text.split('\n').length - 1
/** Where somebody else has begun in that row meanwhile, a new one follows. */
function blankUpTo(row: number, text: string): number {
  const lines = text.split('\n')
  return lines[row] === '' ? 0 : Math.max(row + 1 - lines.length, lines.at(-1) ? 1 : 0)
}

/** Blanks at the end of a line take no room of their own: a full field would take any number of them. */
const hasRoom = (text: string, fits: (text: string) => boolean) =>
  fits(text.replace(/ +$/, (blanks) => '\u00a0'.repeat(blanks.length)))

/** As much as a text from earlier days had, which finds none by now: its person may write other words in it. */
function hasFormerRoom(text: string, fits: (text: string) => boolean): boolean {
  const former = writing.start ?? ''
  return text.length <= former.length && breaksIn(text) <= breaksIn(former) && !hasRoom(former, fits)
}

interface Selected {
  readonly text: string
  readonly start: number
  readonly end: number
}

export function RuledTextEditor(props: RuledTextFieldProps) {
  const hand = useHand()
  const { value, fieldKey, max, al, oneLine, title, fitOneLine, hitRows, ink = PAPER_INK.text, label } = props
  const { onChange, onAlign, fits, onEscape, nextKey } = props
  const field = useRef<HTMLTextAreaElement>(null)
  const hasRows = !oneLine && !title
  const [pressedRow, setPressedRow] = useState(() => {
    // Words of their own begin below those that are written.
    const isNext = hasRows && value !== '' && writing.caret === 'next'
    const next = isNext ? Math.min(1, padFillRows(value, props.slots, Infinity, max, hand.id)) : 0
    const rows = blankRows.get(fieldKey) ?? next
    return rows ? breaksIn(value) + rows : null
  })
  /** The empty row that was just begun. It stays when others take it out, and goes when its person takes it back. */
  const [begunRow, setBegunRow] = useState<number | null>(null)
  const planner = usePlanner()
  /** The row to which the writing was led, which is there again once its words are taken back. */
  const [ledTo] = useState({ row: pressedRow, value })
  const takenBack = value === ledTo.value ? ledTo.row : null
  const openRow = pressedRow ?? (planner.getState().canRedo ? takenBack : begunRow)
  const blank = openRow === null ? 0 : blankUpTo(openRow, value)
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  const [waitingAlign, setWaitingAlign] = useState<LineAlign | null>(null)
  const text = value + '\n'.repeat(blank)
  const { slots, scale } = ruledFieldSlots(props, text, hand)
  const size = slots.fs * scale
  const lines = padTextLineCount(text, size, slots.width, hand.id)
  const rows = hitRows === undefined ? slots.count : Math.max(1, Math.min(slots.count, Math.max(hitRows, lines) + 1))
  /** A syllable stands there before it is judged: where no row is left for it, all others would be scrolled out of sight. */
  const isOver = hasRows && fits && writing.composing && lines === slots.count + 1
  const align = waitingAlign ?? alignOf(al)

  const unseenRows = (part: string) => {
    const needed = padTextLineCount(part, size, slots.width, hand.id)
    return Math.max(0, needed - rowsGivenWay(part, needed, slots.count) - slots.count)
  }

  /** What the field held before the last key, or before the syllable that is being composed. */
  const before = useRef<Selected>({ text, start: 0, end: 0 })
  /** The text has a syllable that was not judged yet, even if an input method has taken it out to put it in whole. */
  const isOpen = useRef(false)
  /** The text that has refused a letter. A narrower one behind it might find room, and bits of words would stand there. */
  const full = useRef<string | null>(null)
  useEffect(() => onNewRun(() => void (full.current = null)), [])
  const pressedAt = useRef(-Infinity)
  const caret = useRef<number | null>(null)
  const latest = useRef(props)
  useLayoutEffect(() => {
    latest.current = props
    if (caret.current !== null && field.current) putCaret(field.current, caret.current)
    caret.current = null
  })

  const leave = useFieldFocus(field, fieldKey)
  useEffect(() => {
    blankRows.delete(fieldKey)
    return onEditKeyChange((previous) => {
      const { value: written, onTrim, onChange: write } = latest.current
      const trimmed = trimLineEnd(written)
      if (previous === fieldKey && trimmed !== written) (onTrim ?? write)(trimmed)
    })
  }, [fieldKey])

  const chooseAlign = useRef<(next: LineAlign) => void>(() => {})
  useLayoutEffect(() => {
    chooseAlign.current = (next) => {
      setWaitingAlign(value ? null : next)
      if (value) onAlign?.(next)
    }
  })
  const aligns = onAlign !== undefined
  useEffect(
    () => (aligns ? setAlignTarget({ key: fieldKey, align, set: (next) => chooseAlign.current(next) }) : undefined),
    [aligns, fieldKey, align],
  )

  const note = () => {
    const area = field.current!
    // The caret has been elsewhere.
    if (area.selectionEnd !== before.current.end) full.current = null
    before.current = { text: area.value, start: area.selectionStart, end: area.selectionEnd }
  }
  /** Empty rows behind the caret that were only pressed go as soon as somebody writes above them. */
  const withoutPressed = (part: string, caretAt: number) => {
    const behind = /\n*$/.exec(part.slice(caretAt))![0].length
    return part.slice(0, part.length - Math.min(blank, behind))
  }
  const change = (typed: string) => {
    const plain = (part: string) => (oneLine ? withoutBreaks(part) : part)
    const end = field.current?.selectionEnd ?? typed.length
    let next = title ? titleTextOf(plain(typed)) : plain(typed)
    let to = plain(typed.slice(0, end)).length
    next = withoutPressed(next, to)
    const known = {
      ...before.current,
      text: isOpen.current ? before.current.text : withoutPressed(text, before.current.end),
    }
    isOpen.current = writing.composing
    const grew = next.length > known.text.length
    // In place of a longer selection less may find room.
    const replaced = next.length > known.text.length - (known.end - known.start)
    const isJudged = fits && !writing.composing && (grew || replaced)
    // A syllable that is being composed is judged when it is done, against the text from before it.
    const isFull = full.current === known.text
    if (isJudged && (isFull || (!hasRoom(next, fits) && !hasFormerRoom(next, fits)))) {
      const kept = isFull ? null : fitInserted(known.text, next, to, (part) => hasRoom(part, fits))
      next = kept?.text ?? known.text
      to = kept?.caret ?? Math.min(known.end, next.length)
    }
    // A field that is given another text than it holds puts its caret at the end.
    if (next !== typed) {
      caret.current = to
      redraw()
      if (next === known.text || losesWords(typed, next)) {
        full.current = next
        tellFull(field.current!)
      }
    }
    if (next === text) return
    const isUnseen = unseenRows(next.slice(0, to)) > 0 || unseenRows(next) > unseenRows(text)
    if (hasRows && grew && isUnseen) tellUnseen(field.current!)
    setPressedRow(null)
    setBegunRow(next.endsWith('\n') && to === next.length ? breaksIn(next) : null)
    if (waitingAlign === null || !next) return onChange(next)
    setWaitingAlign(null)
    onChange(next, waitingAlign)
  }

  const region = { ...slots, fs: size }
  const goBelow = useLatest((rows: number) => {
    setPressedRow(breaksIn(text) + rows)
    caret.current = text.length + rows
  })
  const takes = (next: string) => !fits || fits(next)
  const isOnFoot = () => isOnEdgeLine(linesOnRows(text, region, hand.id), field.current!.selectionEnd, true)
  const hasRowBelow = () =>
    hasRows && takes(`${text}\n`) && leadsBelow(text, region, field.current!.selectionEnd, max, hand.id)
  /** Where down leads from the last line: to a new one, or to what is written below the text. */
  const wayDown = (): (() => void) | undefined => {
    if (hasRowBelow()) return () => flushSync(() => goBelow.current(1))
    if (oneLine || !isOnFoot()) return
    // Whoever pressed elsewhere before a syllable was whole has left it.
    return title ? () => field.current && writeBelow(field.current) : wayBeside(field.current!, true)
  }

  const onKeyDown = (event: KeyboardEvent) => {
    if (!writing.composing) note()
    const take = () => {
      event.preventDefault()
      event.stopPropagation()
    }
    const chosen = onAlign ? alignShortcutOf(event) : null
    if (chosen) {
      take()
      return chooseAlign.current(chosen)
    }
    if (isEscapeKey(event)) {
      take()
      return (onEscape ?? endEdit)()
    }
    if (blank && !writing.composing && asksForEnd(event)) {
      take()
      setPressedRow(null)
      setBegunRow(null)
      caret.current = value.length
      return
    }
    const down = event.key === 'ArrowDown' ? wayDown() : undefined
    const leads = () => down !== undefined
    if (stepsBelow(event, leads, () => down?.())) return take()
    if (!isEnterKey(event)) return
    const command = event.ctrlKey || event.metaKey
    if (oneLine) {
      take()
      const next = nextKey?.(wasWritten())
      if (next) return beginEdit(next, 'other', isAmount(next) ? 'all' : 'next')
      // Below the last line of a list the first free one follows, if that is not the line itself.
      if (!props.newLine?.()) endEdit()
      return
    }
    if (title) {
      const { two, width } = INSERT_TITLE_REGION
      const action = titleEnterAction(text, TextFit.lineRanges(text, two.fs, width, hand.id).length, command)
      if (action === 'newline') return
      take()
      // A title takes no third line: what is written next belongs below it.
      if (action === 'end') return endEdit()
      const below = nextKey?.(true)
      return below ? beginEdit(below) : writeBelow(field.current!)
    }
    if (command) {
      take()
      return endEdit()
    }
    const { selectionStart, selectionEnd } = field.current!
    const broken = withoutPressed(`${text.slice(0, selectionStart)}\n${text.slice(selectionEnd)}`, selectionStart + 1)
    const needed = padTextLineCount(broken, size, slots.width, hand.id)
    if (needed - rowsGivenWay(broken, needed, slots.count) <= slots.count && takes(broken)) return
    take()
    refuseLine(field.current!)
  }

  /** Below the text the writing goes on at the pressed row. */
  const onMouseDown = (event: MouseEvent) => {
    event.stopPropagation()
    const fresh = nowMs() - pressedAt.current < 1000
    if (event.button !== 0 || !hasRows || writing.composing || !fresh) return
    const area = field.current!
    const rect = area.getBoundingClientRect()
    const y = slots.top + (event.clientY - rect.top) / (rect.width / area.offsetWidth || 1)
    const rows = padFillRows(text, region, y, max, hand.id)
    if (!rows) return
    event.preventDefault()
    goBelow.current(rows)
  }

  /** Below a text of several rows the next one is open already, if there is any. */
  const beginLine = (isLed: boolean) => {
    if (hasRows) return false
    const isBegun = props.newLine?.()
    return isBegun === false && isLed ? writeBehindList(field.current!) : isBegun
  }

  const px = handFontSize(size, hand)
  return (
    <PaperField
      field={field}
      attributes={{
        'data-insert-field': fieldKey,
        'aria-label': label,
        'data-limit': `${max}`,
        ...(props.isValue && holdsValue(props.shown)),
        inputmode: props.keyboard,
        enterkeyhint: oneLine ? (nextKey ? 'next' : 'done') : 'enter',
      }}
      value={text}
      breaks={!oneLine}
      newLine={beginLine}
      onPaste={note}
      onChange={change}
      onKeyDown={onKeyDown}
      onCompositionStart={note}
      onCompositionEnd={({ data }) => data && fits && change(field.current!.value)}
      onPointerDown={(event) => {
        event.stopPropagation()
        pressedAt.current = nowMs()
      }}
      onMouseDown={onMouseDown}
      onBlur={leave}
      style={{
        ...FIELD_STYLE,
        left: slots.left,
        top: slots.top,
        width: slots.width,
        height: (isOver ? lines : rows) * slots.pitch,
        fontFamily: hand.stack,
        fontSize: px,
        lineHeight: `${slots.pitch}px`,
        textAlign: alignWord(align),
        color: ink,
        caretColor: ink,
        ...((oneLine || fitOneLine) && { whiteSpace: 'pre' }),
        ...pressedPart({ ...props, al: align }, text, slots, hand),
      }}
    />
  )
}
