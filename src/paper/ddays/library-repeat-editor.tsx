// Changes the repeat of one saved D-day. Nothing is written before "save".
import { useEffect, useRef, useState } from 'react'
import { dayOfStamp, formatDayKey } from '../../core/calendar/local-dates.ts'
import { ddayName, hasUnreadableRule } from '../../core/ddays/ddays.ts'
import { draftFromRepeatRule, isDraftComplete, repeatRuleFromDraft } from '../../core/ddays/repeat-draft.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DDay, RepeatRule } from '../../core/records/types.ts'
import { repeatLineText } from '../../core/repeats/rule-texts.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { useEscape } from '../../ui/overlays/floating.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { AnswerButton } from '../repeats/controls.tsx'
import { DDayRepeatEditor } from './repeat-editor.tsx'

interface LibraryRepeatEditorProps {
  readonly dday: DDay
  /** It stands under a row that names the D-day already. */
  readonly inline?: boolean
  /** Null ends the repeating. */
  readonly onSave: (rule: RepeatRule | null) => void
  readonly onDone: () => void
}

export function LibraryRepeatEditor({ dday, inline = false, onSave, onDone }: LibraryRepeatEditorProps) {
  const [today] = useState(() => formatDayKey(new Date()))
  const [draft, setDraft] = useState(() => draftFromRepeatRule(dday.rep, today))
  const panel = useRef<HTMLDivElement>(null)
  // In a low window it would open below the edge, and the press would seem to have done nothing.
  useEffect(() => void panel.current?.scrollIntoView({ block: 'nearest' }), [])
  // Escape closes one thing at a time: this editor first, and the sheet around it with the next press.
  useEscape(onDone, !isTouchForm())
  const save = () => {
    onSave(repeatRuleFromDraft(draft, today))
    hapticFeedback.success()
    onDone()
  }
  return (
    <div
      ref={panel}
      className={`rp-stack dd-repeat ${inline ? 'inline' : ''}`}
      role="group"
      aria-label={`${ddayText('repeat')} · ${ddayName(dday)}`}
      data-library-repeat-editor=""
    >
      {!inline && (
        <h4>
          {ddayText('repeat')}
          <span className="rp-cut">
            <CutWords text={ddayName(dday)} />
          </span>
        </h4>
      )}
      {hasUnreadableRule(dday) && (
        <p className="rp-warning" role="alert">
          {repeatLineText('unreadable')}
        </p>
      )}
      <DDayRepeatEditor
        draft={draft}
        anchor={dayOfStamp(dday.date) ?? today}
        base={today}
        from={today}
        onChange={setDraft}
      />
      <p className="rp-note">{ddayText('editorNote')}</p>
      <div className="rp-answers">
        <AnswerButton onClick={onDone}>{ddayText('cancel')}</AnswerButton>
        <AnswerButton kind="primary" disabled={!isDraftComplete(draft)} onClick={save}>
          {ddayText('save')}
        </AnswerButton>
      </div>
    </div>
  )
}
