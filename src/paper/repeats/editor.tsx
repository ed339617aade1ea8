// On which days a task comes back. The editor writes nothing: it hands a rule to whoever opened it.
import { type KeyboardEvent, useState } from 'react'
import { enteredOver } from '../../core/base/same.ts'
import { startsOnSunday } from '../../core/calendar/weeks.ts'
import type { DayKey, RepeatRule } from '../../core/records/types.ts'
import { type RepeatChoices, ruleOfChoices, taskRepeatChoices } from '../../core/repeats/choices.ts'
import type { RepeatingTask } from '../../core/repeats/repeating-tasks.ts'
import { isBiweeklyMix } from '../../core/repeats/rule-texts.ts'
import { isValidRepeatRule, nextOccurrences } from '../../core/repeats/rules.ts'
import { dayChoiceText, repeatDayLabel, repeatPreview, repeatText } from '../../core/repeats/texts.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { KitCheck, KitDateChip, KitSegmented } from '../../ui/adaptive.tsx'
import { GlassButton } from '../../ui/controls/buttons.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { isEnterKey } from '../../ui/input/composition.ts'
import { NavBar, Sheet, useSheetContext } from '../../ui/overlays/sheet.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { useToday } from '../../ui/state/today.ts'
import { MonthDayGrid, WeekdayChips, YearDayChooser } from './chips.tsx'
import { AnswerButton } from './controls.tsx'
import { inAccent } from './look.ts'

/**
 * Turns a stored rule into choices, lets the controls change them and derives a rule from them
 * again on every render. `RepeatEditorBody` holds the choices as state; the controls for the days
 * and for the end receive them together with `set`, which merges a patch. As long as no rule
 * results, nothing can be submitted, and the preview tells what is missing. The body can stand by
 * itself or in the sheet, where cancelling goes through the sheet's own close.
 */
const PREVIEW_DAYS = 3

export interface RepeatEditorProps {
  readonly day: DayKey
  /** The text of the task. */
  readonly title: string
  /** Null for a task that does not repeat yet. */
  readonly stored: RepeatingTask | null
  readonly accent: string
  /** Whether the task that it was opened for stays on its day as an ordinary one. */
  readonly becomesOrdinary?: (rule: RepeatRule) => boolean
  /** Whether the task can be written on a day; on any when it is not known. */
  readonly hasPage?: (day: DayKey) => boolean
  /** Whether it was taken from a day on which it repeats. */
  readonly isGone?: (day: DayKey) => boolean
  readonly onCancel: () => void
  /**
   * Nothing here closes the editor after a submission, so whoever passes this has to do that as
   * well.
   */
  readonly onSubmit: (rule: RepeatRule) => void
}

/**
 * Without a `zIndex` the sheet is opened as a stacked one; the two ways exclude each other, hence
 * the spread of either one or the other.
 */
export function RepeatEditorSheet({ zIndex, ...editor }: RepeatEditorProps & { zIndex?: number }) {
  return (
    <Sheet
      label={repeatText('editorTitle')}
      width={560}
      sheetHeight="tall"
      tone="paper"
      {...(zIndex === undefined ? { stacked: true } : { zIndex })}
      onClose={editor.onCancel}
    >
      <EditorInSheet {...editor} />
    </Sheet>
  )
}

/**
 * Has to be rendered inside the sheet, because the context comes from there. `onCancel` stands
 * after the spread so that it replaces the one from the props, which the sheet itself calls as its
 * `onClose`.
 */
const EditorInSheet = (props: RepeatEditorProps) => <RepeatEditorBody {...props} onCancel={useSheetContext().close} />

type Coming = Pick<RepeatEditorProps, 'hasPage' | 'isGone'>

/**
 * Without `hasPage` every day counts as writable, and without `isGone` none counts as taken out.
 */
function previewOf(rule: RepeatRule, today: DayKey, { hasPage = () => true, isGone = () => false }: Coming): string {
  const days = nextOccurrences(rule, today, PREVIEW_DAYS, (day) => hasPage(day) && !isGone(day))
  // Compares the rule with and without the pages: it has a day to come, but none that can be
  // written on. `isGone` is left out on purpose of this test, so days that were merely taken out
  // do not lead to the words about missing pages.
  const lacksPages = !nextOccurrences(rule, today, 1, hasPage).length && nextOccurrences(rule, today, 1).length > 0
  return lacksPages ? repeatText('noPages') : repeatPreview(days, today)
}

export function RepeatEditorBody(props: RepeatEditorProps) {
  const { day, title, stored, accent, becomesOrdinary, hasPage, isGone, onCancel, onSubmit } = props
  const today = useToday()
  // Kept from the first render on, even if the stored rule changes meanwhile. `submit` needs this
  // state to tell what was entered from what was already there.
  const [opened] = useState(() => taskRepeatChoices(day, stored?.rule))
  const [choices, setChoices] = useState(opened)
  const touch = isTouchForm()
  // On the desktop such a rule brings a warning, but the choices stay usable; on touch forms the
  // controls and the submit button are left out as well.
  const unreadable = stored !== null && !isValidRepeatRule(stored.rule)
  // A later version may have written that rule; a slip of the finger must not replace it.
  const closed = touch && unreadable
  const rule = closed ? null : ruleOfChoices(choices)
  const submit = () => {
    // The stored rule may have changed while the editor was open, so its choices are read once
    // more and go in beside those of the opening and the present ones. The test of `rule` comes
    // first because Enter gets here without the button, whose `disabled` would not hold it back.
    const now = rule && ruleOfChoices(enteredOver(opened, choices, taskRepeatChoices(day, stored?.rule)))
    if (now) onSubmit(now)
  }
  const onKeyDown = (event: KeyboardEvent) => {
    // Buttons, lists and date fields use Enter themselves. Without this exception, pressing a
    // focused chip by Enter would submit the rule too.
    if (isEnterKey(event) && !(event.target as Element).closest('button, select, [type="date"]')) submit()
  }
  const done = repeatText(stored ? 'save' : 'create')
  const controls = {
    choices,
    day,
    today,
    // The patch is laid over the choices of this render, so two calls within one event would keep
    // only the second. A control that changes several fields has to put them into one patch.
    set: (patch: Partial<RepeatChoices>) => setChoices({ ...choices, ...patch }),
  }
  return (
    <div {...inAccent(accent, 'rp-stack rp-editor')} tabIndex={-1} data-autofocus="" onKeyDown={onKeyDown}>
      {touch && (
        <NavBar
          title={repeatText('editorTitle')}
          leading={<GlassButton onClick={onCancel}>{repeatText('cancel')}</GlassButton>}
          trailing={
            !closed && (
              <GlassButton strong disabled={!rule} onClick={submit}>
                {done}
              </GlassButton>
            )
          }
        />
      )}
      <header>
        <KitIcon name="refresh" size={touch ? 18 : 15} />
        {!touch && <h2>{repeatText('editorTitle')}</h2>}
        <span className={touch ? 'rp-cut-two' : 'rp-cut'} data-repeat-task="">
          <CutWords text={title} />
        </span>
      </header>
      {unreadable && (
        <p className="rp-warning" role="alert">
          {repeatText('unreadable')}
        </p>
      )}
      {!closed && (
        <div className="rp-room">
          <div className="rp-stack">
            <Days {...controls} />
            <End {...controls} />
            <p className={`rp-preview ${rule ? '' : 'missing'}`} aria-live="polite" data-repeat-preview="">
              {rule ? previewOf(rule, today, { hasPage, isGone }) : repeatText(`missing.${choices.freq}`)}
            </p>
            {rule && becomesOrdinary?.(rule) && <p className="rp-note">{repeatText('notThisDay')}</p>}
            <p className="rp-note">{repeatText('editorNote')}</p>
          </div>
          {!touch && <MonthsRoom {...controls} />}
        </div>
      )}
      {!touch && (
        <div className="rp-answers">
          <AnswerButton onClick={onCancel}>{repeatText('cancel')}</AnswerButton>
          <AnswerButton kind="primary" disabled={!rule} onClick={submit}>
            {done}
          </AnswerButton>
        </div>
      )}
    </div>
  )
}

/** The days of a month need the most room. It is there from the start: whoever chooses them is about to press the button below. */
function MonthsRoom({ choices, ...controls }: ControlsProps) {
  // The same controls with the kind forced to monthly, so their height is that of the month grid
  // whatever is chosen. Being hidden they still take up room, and `inert` keeps them out of the
  // focus order and away from assistive technology.
  const monthly = { ...controls, choices: { ...choices, freq: 'monthly' } as const }
  return (
    <div className="rp-stack" style={{ visibility: 'hidden' }} inert>
      <Days {...monthly} />
      <End {...monthly} />
      <p className="rp-preview">{repeatText('monthly')}</p>
      <p className="rp-note">{repeatText('editorNote')}</p>
    </div>
  )
}

interface ControlsProps {
  readonly choices: RepeatChoices
  readonly set: (patch: Partial<RepeatChoices>) => void
  readonly day: DayKey
  readonly today: DayKey
}

function Days({ choices, set, day }: ControlsProps) {
  // Each kind has its own list in the choices and the switch changes `freq` alone. Whoever goes
  // from weekly to yearly and back finds the weekdays as they were.
  const { freq, every, weekly } = choices
  const sundayFirst = startsOnSunday(useWeekStart())
  // The ids serve twice: as values of `freq` and as keys of the texts.
  const kinds = (['weekly', 'monthly', 'yearly'] as const).map((id) => ({ id, title: repeatText(id) }))
  // Four times "Every … weeks" does not fit into a row.
  const intervals = [1, 2, 3, 4].map((n) => ({
    id: n,
    title: n === 1 ? repeatText('everyWeekShort') : repeatText('everyWeeksShort', { n }),
    help: n === 1 ? repeatText('everyWeek') : repeatText('everyWeeks', { n }),
  }))
  return (
    <>
      <KitSegmented
        label={repeatText('editorTitle')}
        options={kinds}
        value={freq}
        onChange={(id) => set({ freq: id })}
      />
      {freq === 'weekly' && <WeekdayChips chosen={choices.weekly} onChange={(weekly) => set({ weekly })} />}
      {freq === 'weekly' && isBiweeklyMix(every, weekly, sundayFirst) && (
        <p className="rp-note">{dayChoiceText('weeksFromMonday', { n: every })}</p>
      )}
      {freq === 'monthly' && <MonthDayGrid chosen={choices.monthly} onChange={(monthly) => set({ monthly })} />}
      {freq === 'yearly' && (
        <YearDayChooser chosen={choices.yearly} first={day} stands onChange={(yearly) => set({ yearly })} />
      )}
      {freq === 'weekly' ? (
        <div className="rp-row rp-interval">
          <span>{repeatText('intervalLabel')}</span>
          <KitSegmented
            label={repeatText('intervalLabel')}
            options={intervals}
            value={choices.every}
            onChange={(every) => set({ every })}
          />
        </div>
      ) : (
        <div className="rp-check" data-repeat-shift="">
          <KitCheck on={choices.shift} label={repeatText('shiftWorkday')} onChange={(shift) => set({ shift })} />
        </div>
      )}
    </>
  )
}

/**
 * `end` stays in the choices while `ends` is false, so switching to “never” and back shows the
 * same date again. Day keys compare as text in calendar order: with a start of 2030-05-10, an
 * answer of 2030-05-03 is raised to 2030-05-10.
 */
function End({ choices: { start, end, ends }, set, today }: ControlsProps) {
  const label = repeatText('endLabel')
  const options = (['endNever', 'endOn'] as const).map((id) => ({ id, title: repeatText(id) }))
  return (
    <div className="rp-row">
      <span>{label}</span>
      {ends && (
        <KitDateChip
          value={end}
          min={start}
          words={repeatDayLabel(end, today)}
          ariaLabel={label}
          // The system's own picker may answer an earlier one.
          onChange={(day) => set({ end: day < start ? start : day })}
        />
      )}
      <KitSegmented
        label={label}
        options={options}
        value={ends ? 'endOn' : 'endNever'}
        onChange={(id) => set({ ends: id === 'endOn' })}
      />
    </div>
  )
}
