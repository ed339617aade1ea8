// Types or picks the time of a task.

import { type KeyboardEvent, useRef, useState } from 'react'
import { activePens, effectivePens, type Pen } from '../../../core/pens/pens.ts'
import type { Rect } from '../../../core/base/rect.ts'
import type { DayKey, Task } from '../../../core/records/types.ts'
import { repaintWouldChange } from '../../../core/time-log/paint.ts'
import {
  chosenTime,
  lastFor,
  openTimePicker,
  readTyped,
  startAt,
  stepTime,
  takesRange,
  type TimePart,
  type TimePickerState,
  typeTime,
  unreadTime,
} from '../../../core/time-log/picker.ts'
import { timeLogText, timeRangeOfDayText } from '../../../core/time-log/texts.ts'
import { defaultTimeRange, timeLogEntryOf, timeRangeText } from '../../../core/time-log/time-log.ts'
import type { TimeError } from '../../../core/time-log/typed-times.ts'
import { pad2 } from '../../../core/base/text.ts'
import { type PlannerStore, usePlanner } from '../../../store/planner-store.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { isComposing } from '../../../ui/input/composition.ts'
import { focusWhole } from '../../../ui/input/focus.ts'
import { HOLDS_VALUE } from '../../../ui/input/values.ts'
import { PopoverOrSheet } from '../../../ui/overlays/popovers.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { keptForm, useForm } from '../../../ui/state/form.ts'
import '../../../ui/controls/fields.css'
import './log.css'

/**
 * Minutes since local midnight, from 0 to 1439: 14:05 is 14 × 60 + 5 = 845.
 */
const currentMinute = () => {
  const now = new Date()
  return now.getHours() * 60 + now.getMinutes()
}

/** The pen that a task without one takes with its time. */
export function timeLogCategory(pens: readonly Pen[]): number | null {
  // Only active pens are considered. The pen in hand comes first, then the first one that counts,
  // then the first of all; with no active pen the answer is null.
  const own = activePens(pens)
  const { tool, category } = sharedStore.getState()
  // A category stays selected while another tool is in use, so it counts only when the tool is a
  // pen.
  const held = tool === 'pen' ? own.find((pen) => pen.id === category) : undefined
  return (held ?? own.find((pen) => pen.counts) ?? own[0])?.id ?? null
}

/** The end of the lowest time above the task. */
function endAbove(planner: PlannerStore, day: DayKey, tasks: readonly Task[], task: Task): number | null {
  const { data } = planner.getState()
  const above = tasks.slice(0, tasks.indexOf(task))
  // Each time found replaces the one before, and tasks without a time leave it standing. Ends of
  // 600, none and 660 give 660; null comes out when no task above has a time.
  return above.reduce<number | null>((end, other) => timeLogEntryOf(data, day, other.id)?.e ?? end, null)
}

export interface TimePickerProps {
  readonly day: DayKey
  readonly task: Task
  /** The tasks of the day in the order of their rows. */
  readonly tasks: readonly Task[]
  readonly anchor: Rect
  readonly accent: string
  readonly onClose: () => void
  /** Goes on with the next task. */
  readonly onNext: () => void
}

/**
 * Typing, the spin buttons and the quick buttons all lead to one state, and the planner learns of
 * it only when the time is stored: on done, through the form, or on leaving. Storing answers null
 * or the error, and that answer decides whether the picker closes or shows what is wrong.
 */
export function TimePicker({ day, task, tasks, anchor, accent, onClose, onNext }: TimePickerProps) {
  const planner = usePlanner()
  // Worked out once, when the picker opens. Later changes to the planner do not move the proposal,
  // against which the typed text is compared below.
  const [proposed] = useState(() => {
    const known = timeLogEntryOf(planner.getState().data, day, task.id)
    // The present minute helps to propose a time only for today; for other days it would mean
    // nothing.
    const now = day === todayKey() ? currentMinute() : null
    return openTimePicker(known, defaultTimeRange(endAbove(planner, day, tasks, task), now))
  })
  // The name carries the day and the task, so that an unfinished answer comes back only for the
  // task it was meant for.
  const [kept] = useState(() => keptForm(`time ${day} ${task.id}`))
  const [state, setState] = useState(() => kept.begin(proposed))
  const [error, setError] = useState<TimeError | null>(null)
  const field = useRef<HTMLInputElement>(null)
  // The steps hand back the same state object when they cannot go on from it, and that sameness is
  // the sign for an error. Any other change clears the error shown.
  const change = (next: TimePickerState) => {
    setState(next)
    // A button leaves what it cannot go on from.
    setError(next === state ? unreadTime(state) : null)
  }
  // Answers null when the time was taken, otherwise what is wrong with it. Pens are read at this
  // moment, so a pen changed while the picker was open is respected.
  const store = () =>
    planner.setTaskTime(day, task.id, chosenTime(state), timeLogCategory(effectivePens(planner.getState().data)))
  const form = useForm({
    kept,
    entered: () => state,
    // What is only proposed is no answer.
    opened: proposed,
    take: () => store() === null,
    // A time that the planner refuses is held together with its message instead of being lost.
    keep() {
      const wrong = store()
      if (wrong !== null) kept.holdUnread(state, timeLogText(`error.${wrong}`))
    },
    close: onClose,
  })
  // A refused time keeps the picker open, with the whole text selected.
  const done = (goOn = false) => {
    const wrong = store()
    setError(wrong)
    // What is typed next takes its place.
    if (wrong !== null) return focusWhole(field.current)
    // Closing comes first, because it clears the picked task; the next picker sets it anew
    // afterwards.
    form.close()
    if (goOn) onNext()
  }
  const onKey = (event: KeyboardEvent) => {
    // Enter during composition ends a syllable, not the answer. Shift is left alone so that
    // Shift+Tab still walks back through the controls.
    if (isComposing(event) || (event.key !== 'Enter' && event.key !== 'Tab') || event.shiftKey) return
    // A focused button is pressed by Enter itself, so this must not finish the picker as well. Tab
    // finishes from a button, too.
    if (event.key === 'Enter' && event.target instanceof HTMLButtonElement) return
    event.preventDefault()
    event.stopPropagation()
    done(event.key === 'Tab')
  }
  const { before, text } = state
  /** Whoever takes back what was typed has chosen nothing. */
  const typed = (next: string) => (next === proposed.text ? proposed : typeTime(state, next))
  // The spin buttons, the placeholder and the footer show this range, not the raw text.
  const { range } = readTyped(state)
  // Offered only for a task that already had a time when its state began, and only if painting
  // would alter something. The comparison uses the stored time, not what is being typed.
  const canRepaint = before !== null && repaintWouldChange(planner.getState().data, day, task.id)
  const spin = (part: TimePart, label: string, value: string) => (
    <TimeSpinButton label={label} text={value} step={(step) => change(stepTime(state, part, step))} />
  )
  // The hours are not padded but the minutes are: 845 shows as 14 and 05, while 545 shows as 9 and
  // 05.
  const hourOf = (minute: number) => String(Math.trunc(minute / 60))
  const [startText, endText] = [timeLogText('timeStart'), timeLogText('timeEnd')]
  return (
    <PopoverOrSheet
      anchor={anchor}
      width={340}
      label={timeLogText('timeHint')}
      onAway={form.away}
      onClose={form.giveUp}
      onLeave={() => {
        // A press beside the picker takes the proposal, too, and closes it in any case.
        if (store() !== null) form.away()
        return true
      }}
    >
      <div className="tl-picker" onKeyDown={onKey}>
        <header>
          <strong>{timeLogText('timeHint')}</strong>
          <span>{task.text}</span>
          {before && (
            <KitButton
              small
              kind="plain"
              onClick={() => {
                // An empty text takes the time away. No pen is needed for that.
                planner.setTaskTime(day, task.id, '')
                form.close()
              }}
            >
              {timeLogText('timeClear')}
            </KitButton>
          )}
        </header>
        <input
          ref={field}
          autoFocus={!isTouchForm()}
          className={`qm-ui kit-field ${error ? 'wrong' : ''}`}
          value={text}
          placeholder={timeRangeText(range)}
          aria-label={timeLogText('timeHint')}
          aria-invalid={error !== null}
          spellCheck={false}
          // Half a time that was typed goes on.
          {...(text === proposed.text && HOLDS_VALUE)}
          onChange={({ target }) => change(typed(target.value))}
          // Nobody looks for a blank behind a time.
          onBlur={() => text !== text.trim() && setState(typed(text.trim()))}
        />
        <div className="tl-said">{error && <p role="alert">{timeLogText(`error.${error}`)}</p>}</div>
        <div className="tl-spins">
          <span>{startText}</span>
          {spin('startHour', `${startText} ${timeLogText('hours')}`, hourOf(range.s))}
          <b>:</b>
          {spin('startMinute', `${startText} ${timeLogText('minutes')}`, pad2(range.s % 60))}
          <span>{endText}</span>
          {spin('endHour', `${endText} ${timeLogText('hours')}`, hourOf(range.e))}
          <b>:</b>
          {spin('endMinute', `${endText} ${timeLogText('minutes')}`, pad2(range.e % 60))}
        </div>
        <div className="tl-quick">
          <KitButton small onClick={() => change(startAt(state, currentMinute()))}>
            {timeLogText('timeNow')}
          </KitButton>
          {([30, 60, 120] as const).map((minutes) => (
            <KitButton key={minutes} small onClick={() => change(lastFor(state, minutes))}>
              {timeLogText(`quick.${minutes}`)}
            </KitButton>
          ))}
        </div>
        <p className="tl-hint">{timeLogText('timeTyped')}</p>
        {canRepaint && (
          <KitButton
            small
            icon="highlighter"
            onClick={() => {
              planner.repaintTask(day, task.id)
              form.close()
            }}
          >
            {timeLogText('repaint')}
          </KitButton>
        )}
        <footer>
          <strong style={{ color: accent }}>{takesRange(state) && timeRangeOfDayText(range)}</strong>
          <KitButton kind="primary" onClick={() => done()}>
            {timeLogText('done')}
          </KitButton>
        </footer>
      </div>
    </PopoverOrSheet>
  )
}

interface TimeSpinButtonProps {
  readonly label: string
  readonly text: string
  readonly step: (step: 1 | -1) => void
}

/**
 * Keeps no value of its own: a step goes up to the owner, and the new text comes back down. Only
 * the outer element takes focus and is announced; its two arrows are left out of the tab order and
 * hidden from screen readers, which would otherwise meet three controls for one number.
 */
export function TimeSpinButton({ label, text, step }: TimeSpinButtonProps) {
  return (
    <div
      role="spinbutton"
      className="tl-spin"
      tabIndex={0}
      aria-label={label}
      aria-valuenow={Number(text)}
      aria-valuetext={text}
      onKeyDown={(event) => {
        // Other keys pass on to the picker, so Enter and Tab finish from here as well. The arrows
        // are held back from scrolling.
        if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
        event.preventDefault()
        step(event.key === 'ArrowUp' ? 1 : -1)
      }}
    >
      <button type="button" className="qm-ui" tabIndex={-1} aria-hidden onClick={() => step(1)}>
        <KitIcon name="chevronUp" size={11} />
      </button>
      <span>{text}</span>
      <button type="button" className="qm-ui" tabIndex={-1} aria-hidden onClick={() => step(-1)}>
        <KitIcon name="chevronDown" size={11} />
      </button>
    </div>
  )
}
