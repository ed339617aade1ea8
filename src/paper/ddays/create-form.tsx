// The new D-day of a sheet.
import { memo, useEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { MAX_DDAYS } from '../../core/ddays/ddays.ts'
import { draftFromRepeatRule } from '../../core/ddays/repeat-draft.ts'
import { type DDayForm, ddayOfForm, formAfterAttaching } from '../../core/ddays/sheet.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { taskSettingText } from '../../core/tasks/settings-texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { FormField } from '../../ui/controls/fields.tsx'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { endNote, showNote } from '../../ui/overlays/note.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { AnswerButton, ExplainedCheck } from '../repeats/controls.tsx'
import { attachNewDDay, type DDayDraft } from './draft.ts'
import { DDayDate } from './parts.tsx'
import { DDayRepeatEditor } from './repeat-editor.tsx'

/**
 * Set as maxLength on touch forms. Elsewhere this form sets no limit on the name.
 */
const MOST_LETTERS_ON_TOUCH = 60

/**
 * The draft is a store and not a value: the form writes each change into it, and useDDayDraft
 * reads the same store when the sheet is left. What is typed is therefore kept or attached without
 * a press on the button.
 */
interface DDayCreateFormProps {
  readonly day: DayKey
  readonly draft: DDayDraft
  readonly full: boolean
}

/**
 * Letters typed come in through the subscription to the draft and not through props, so memo
 * spares the form the other renders of its parent without holding back its own.
 */
export const DDayCreateForm = memo(function DDayCreateForm({ day, draft, full }: DDayCreateFormProps) {
  const form = useStore(draft)
  // A shallow merge: fields that the patch doesn't name stay as they are.
  const change = (patch: Partial<DDayForm>) => draft.setState(patch)
  const repeats = form.repeat.kind !== 'none'
  /** As the last one has left it: an Enter too many would attach another, without a name. */
  const left = useRef<DDayForm>(null)
  // A repeat counts as saving even with form.save off. On a full day, save off and a weekly repeat
  // give true; save off and no repeat give false, and then there is nowhere for the D-day to go.
  const onlyToList = full && (form.save || repeats)
  // Foresees what attachNewDDay would refuse, so the two must change together. With room on the
  // day a form that makes a D-day is enough, even without a name. On a full day it must be bound
  // for the list and have a name: "  " is trimmed to nothing and leaves the button disabled.
  const isWhole = ddayOfForm(form) !== null && (!full || (onlyToList && form.title.trim() !== ''))
  // The form is reset only after the D-day was taken, so a refused one keeps what was typed. The
  // reset comes before left is set: left has to hold the very object that the next render gets,
  // since the Enter of the name field compares by identity. A single letter more makes a new
  // object, and Enter attaches again.
  const attach = () => {
    if (!attachNewDDay(day, form, true)) return
    hapticFeedback.success()
    draft.setState(formAfterAttaching(form))
    left.current = draft.getState()
  }
  const touch = isTouchForm()
  const most = { n: MAX_DDAYS }
  const name = useRef<HTMLTextAreaElement>(null)
  // Nothing shows this count. It goes up when a D-day is attached and down when one is taken off,
  // and either change runs the focus effect below.
  const attached = usePlannerStore((planner) => planner.day(day).ddays.length)
  // Runs on mounting too. A field that has the focus keeps it, so a date or a name being edited is
  // not interrupted. Touch forms are left out, where focus can bring up the on-screen keyboard.
  useEffect(() => {
    // The button that put a D-day on the day or took it off would hear the next one's name.
    if (!touch && !isEditableTarget(document.activeElement)) name.current?.focus({ preventScroll: true })
  }, [attached, touch])
  // The note about the full day is shown while typing, but room can come from a press elsewhere in
  // the sheet. It has to end then, without waiting for another letter.
  useEffect(() => {
    if (!full) endNote(name.current)
  }, [full])
  return (
    <div className="dd-form">
      <div className="dd-line">
        <FormField
          field={name}
          value={form.title}
          placeholder={ddayText('newPlaceholder')}
          label={full ? ddayText('newNameFull', most) : ddayText('newName')}
          {...(touch ? { disabled: full && !onlyToList, maxLength: MOST_LETTERS_ON_TOUCH } : { autoFocus: true })}
          onChange={(title) => {
            // The letter is kept even on a full day; the note only tells what will become of it. A
            // title has no part in onlyToList, so the value of this render still holds after the
            // change.
            change({ title })
            if (full) showNote(ddayText(onlyToList ? 'onlyToList' : 'fullNote', most), name.current)
          }}
          onEnter={() => form !== left.current && attach()}
        />
        {!repeats && (
          <DDayDate
            date={form.date}
            from={day}
            label={ddayText('newDate')}
            // A repeat that was tried before begins with the new date, too.
            onChange={(date) => change({ date, datePicked: true, repeat: draftFromRepeatRule(null, form.base) })}
            onEnter={() => {
              // The focus moves on even where attach has refused the D-day.
              attach()
              // What is typed next is a name.
              name.current?.focus()
            }}
          />
        )}
      </div>
      <DDayRepeatEditor
        draft={form.repeat}
        anchor={form.datePicked ? form.date : day}
        base={form.base}
        from={day}
        onChange={(repeat) => change({ repeat })}
      />
      <div className="dd-form-end">
        <div className="dd-boxes">
          <ExplainedCheck
            on={form.save || repeats}
            disabled={repeats}
            label={ddayText('saveToList')}
            help={ddayText(repeats ? 'savedToo' : 'saveToListHelp')}
            onChange={(save) => change({ save })}
          />
          {form.save && !repeats && (
            <ExplainedCheck
              on={form.att}
              label={ddayText('auto')}
              help={taskSettingText('ddayAutoOnceHint')}
              onChange={(att) => change({ att })}
            />
          )}
          <ExplainedCheck
            on={form.wd}
            label={ddayText('workdays')}
            help={ddayText('workdaysHelp')}
            onChange={(wd) => change({ wd })}
          />
        </div>
        <AnswerButton
          kind="primary"
          disabled={!isWhole}
          title={ddayText(onlyToList ? 'onlyToList' : full ? 'fullHelp' : 'attachHelp', most)}
          onClick={attach}
        >
          {ddayText(onlyToList ? 'toList' : 'attach')}
        </AnswerButton>
      </div>
    </div>
  )
})
