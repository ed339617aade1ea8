// The free text of a day, written in the middle of its box. It shrinks as it grows.

import { memo, useEffect, useRef, type CSSProperties, type KeyboardEvent } from 'react'
import type { HandFontId } from '../../core/lettering/hand-fonts.ts'
import { PAPER_INK } from '../../core/page/colours.ts'
import { partnerLinkOf, proverbLines } from '../../core/partner/link.ts'
import type { DayKey } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { isComposing } from '../../ui/input/composition.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { refuseLine } from '../../ui/input/limits.ts'
import { keepFocusPress } from '../../ui/input/press.ts'
import { isOnBottomLine } from '../../ui/input/text-height.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { commentEditKey } from '../../store/edit-keys.ts'
import { othersStart } from '../../ui/state/edit-marks.ts'
import { beginEdit, endEdit, onEditKeyChange, useIsEditing } from '../../ui/state/editing.ts'
import { usePlanner, usePlannerStore } from '../../store/planner-store.ts'
import { caretUnderPress, placesUnderHand } from '../fields/caret-under-press.ts'
import { useFieldFocus } from '../fields/field-focus.ts'
import { PaperField } from '../../ui/controls/paper-field.tsx'
import { stepsBelow } from '../fields/key-machine.ts'
import { writeBelow, writingPlace } from '../fields/reading-order.ts'
import { handStyleOf, rectStyle } from '../frame/page-drawing.tsx'
import { useHand, useHandFontId } from '../text/use-hand-font.ts'
import { acceptCommentChange, COMMENT_FIT, commentFit, commentLines } from './comment-fit.ts'
import { ProverbLines } from './proverb-lines.tsx'

export interface CommentBoxProps {
  readonly day: DayKey
  readonly comment: string
  /**
   * When false, the box lets presses through and never turns into a field.
   */
  readonly interactive: boolean
}

/**
 * Shows one of three things: the field while this day is being edited, the lines of a proverb, or
 * the comment as drawn text. A press on either of the last two begins the edit, which swaps in the
 * field.
 */
export const CommentBox = memo(function CommentBox({ day, comment, interactive }: CommentBoxProps) {
  const hand = useHand()
  const planner = usePlanner()
  const fieldKey = commentEditKey(day)
  // The same day may be drawn in a second place that is not interactive; that one keeps showing
  // plain text during the edit.
  const editing = useIsEditing(fieldKey) && interactive
  // Listens only while this box is being edited, and the returned function ends the listening. The
  // comment is read from the store at the moment of the change, since the one from the last
  // drawing may be out of date.
  useEffect(() => {
    if (!editing) return
    return onEditKeyChange(() => {
      // Somebody else may just have begun a line there.
      if (othersStart(fieldKey, planner.getState().data.days[day]?.comment ?? '') === null) planner.trimComment(day)
    })
  }, [editing, planner, day, fieldKey])
  // `text` is null while editing, so the field is never given a shortened comment, which would
  // then be saved over the whole one. Outside editing it holds the cut version if the comment
  // doesn't fit even at the smallest scale.
  const { text, scale } = commentFit(comment, editing, hand.id)
  const { lines, keepWords } = commentLines(text ?? comment, scale, hand.id)

  const px = COMMENT_FIT.size * hand.scale * scale
  // The line height is at least 1.044 times the letter size and grows for a taller hand: at 20px,
  // an ascender of 0.9 and a descender of -0.3 give 1.2, thus 24px.
  const style: CSSProperties = {
    ...handStyleOf(hand, px),
    lineHeight: `${px * Math.max(1.044, hand.ascender - hand.descender)}px`,
    textAlign: 'center',
    width: COMMENT_FIT.width,
  }
  // False unless the planner has a partner link, so the same words in another planner are drawn as
  // an ordinary comment.
  const proverb = usePlannerStore((state) => partnerLinkOf(state.data) !== null) && proverbLines(comment)
  const press = interactive && !editing
  // Set only while the drawn text is on the page. Over a proverb it is null, and the edit then
  // begins without a caret from the press.
  const shown = useRef<HTMLDivElement>(null)
  return (
    <div
      {...(press && writingPlace(fieldKey))}
      title={press && !isTouchForm() ? translate('Enter 줄 바꿈 · Ctrl+Enter · Esc · 바깥을 누르면 끝') : undefined}
      onMouseDown={
        press
          ? (event) => {
              // The caret is worked out from the drawn lines, so it has to be taken now, before
              // the edit replaces them with the field.
              const caret = shown.current && caretUnderPress(event, shown.current, comment)
              keepFocusPress(
                event,
                () => beginEdit(fieldKey, 'press', caret),
                placesUnderHand(event.currentTarget, comment),
              )
            }
          : // Whoever presses beside the words goes on writing.
            (event) => event.preventDefault()
      }
      style={{
        ...rectStyle(COMMENT_FIT.box),
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        cursor: interactive ? 'text' : undefined,
        pointerEvents: interactive ? undefined : 'none',
      }}
    >
      {editing ? (
        <DailyCommentField
          value={comment}
          fieldKey={fieldKey}
          style={{
            ...style,
            whiteSpace: 'pre-wrap',
            wordBreak: keepWords ? 'keep-all' : 'normal',
            overflowWrap: 'anywhere',
          }}
          onChange={(next) => planner.setComment(day, next)}
        />
      ) : proverb ? (
        <ProverbLines lines={proverb} />
      ) : (
        <div ref={shown} style={style}>
          {lines.join('\n')}
        </div>
      )}
    </div>
  )
})

interface DailyCommentFieldProps {
  readonly value: string
  readonly fieldKey: string
  readonly style: CSSProperties
  readonly onChange: (value: string) => void
}

/** What a key does in the comment. "native" leaves it to the field. */
export function commentKeyStep(event: KeyboardEvent, composing: boolean, font: HandFontId): 'native' | 'handled' {
  // This check comes first because Enter and Escape during composition belong to the input method:
  // they must neither end the edit nor break the line.
  if (composing || (event.key !== 'Enter' && event.key !== 'Escape')) return 'native'
  if (event.key === 'Escape' || event.ctrlKey || event.metaKey) {
    endEdit()
    return 'handled'
  }
  const field = event.target as HTMLTextAreaElement
  const { value, selectionStart, selectionEnd } = field
  // Tries the break before it is made, with the selection replaced as the browser would do it:
  // "ab" and "cd" around the caret become "ab", a break and "cd". If that is turned down, the key
  // counts as handled and nothing is inserted.
  if (!acceptCommentChange(value, `${value.slice(0, selectionStart)}\n${value.slice(selectionEnd)}`, font)) {
    refuseLine(field)
    return 'handled'
  }
  // Enter without Alt is left to the browser, and its break then comes back through `onChange`
  // like other typing.
  if (!event.altKey) return 'native'
  // With Alt the browser inserts nothing by itself; as typed input the break can be undone like any other.
  document.execCommand('insertText', false, '\n')
  return 'handled'
}

/**
 * The field lies over a hidden copy of its text and takes its size from it. Both get the same
 * `style`, which keeps their lines breaking alike; a change to the type or wrapping of only one
 * would let the text outgrow the field.
 */
export function DailyCommentField({ value, fieldKey, style, onChange }: DailyCommentFieldProps) {
  const field = useRef<HTMLTextAreaElement>(null)
  const planner = usePlanner()
  // The key check and the change check both use this font, so they agree on whether a break fits.
  const font = useHandFontId()

  const leave = useFieldFocus(field, fieldKey)

  return (
    <div style={{ position: 'relative', width: style.width }}>
      {/* This copy gives the field its height: its last line counts even while it is empty. */}
      <div aria-hidden style={{ ...style, visibility: 'hidden' }}>
        {/(^|[\r\n])$/.test(value) ? `${value}\u200b` : value}
      </div>
      <PaperField
        field={field}
        attributes={{ 'data-daily-field': fieldKey, 'aria-label': 'COMMENT' }}
        value={value}
        breaks
        onChange={(typed) => {
          // A refused change never reaches the planner, so `value` stays as it was. By the rule in
          // `acceptCommentChange` this can only happen to a change that adds nothing but line
          // breaks, such as a pasted one.
          if (acceptCommentChange(value, typed, font)) onChange(typed)
          else hapticFeedback.bump()
        }}
        onKeyDown={(event) => {
          const below = () => field.current && writeBelow(field.current)
          // Stepping to the place below is tried first. If it takes the key, `commentKeyStep` is
          // not called at all, so one press can't both move on and end the edit or add a break.
          const isTaken = stepsBelow(event.nativeEvent, () => isOnBottomLine(field.current!), below)
          if (!isTaken && commentKeyStep(event, isComposing(event), font) === 'native') return
          event.preventDefault()
          event.stopPropagation()
        }}
        onPointerDown={(event) => event.stopPropagation()}
        onMouseDown={(event) => event.stopPropagation()}
        // What is typed in one field is one undo step.
        onFocus={() => planner.setTypingScope(fieldKey)}
        onBlur={() => {
          // Takes back the scope set on focus, so that later typing elsewhere doesn't join this
          // field's undo step.
          planner.setTypingScope(null)
          leave()
        }}
        style={{
          ...style,
          position: 'absolute',
          inset: 0,
          height: '100%',
          caretColor: PAPER_INK.text,
        }}
      />
    </div>
  )
}
