// When a task shall ring.
import { type ReactNode, useEffect, useId, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { clockFieldText, isUnreadClock, parseClockText } from '../../core/calendar/typed-time.ts'
import {
  defaultReminderTime,
  parseReminder,
  type PermissionStep,
  quickReminderChoices,
  reminderAtOf,
  type ReminderChoiceKind,
  reminderDate,
  reminderKey,
  reminderPermissionStep,
  reminderState,
  type ReminderTime,
  reminderTimeText,
} from '../../core/reminders/reminders.ts'
import type { DayKey } from '../../core/records/types.ts'
import { reminderPickerText } from '../../core/reminders/picker-texts.ts'
import { clockText, comingReminder, reminderDeviceName, reminderWhen } from '../../core/reminders/texts.ts'
import { taskText } from '../../core/tasks/menu-texts.ts'
import { taskDayLabel } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { usageCount, usageFirstUse } from '../../core/usage/usage.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { KitButton } from '../../ui/controls/buttons.tsx'
import { ClockField } from '../../ui/controls/clock-field.tsx'
import { DateChip, FlatDateChip, PickedField } from '../../ui/controls/dates.tsx'
import { DeskModal } from '../../ui/overlays/dialogs.tsx'
import { say } from '../../ui/overlays/say.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { keptForm, useForm } from '../../ui/state/form.ts'
import { AlarmClockIcon } from './bell.tsx'
import { ReminderKeepAliveAsk, shouldAskReminderKeepAlive } from './keep-alive.tsx'
import { refreshReminderPermission, requestReminderPermission } from './service.ts'
import { closeReminderPicker, type ReminderAsk, reminderNow, useReminderNow, useReminders } from './state.ts'
import './picker.css'

/**
 * The key is made of day and task, so asking for another task mounts a new picker instead of
 * carrying over times typed for the last one.
 */
export function ReminderPickerLayer() {
  const ask = useReminders((reminders) => reminders.ask)
  return ask && <ReminderPicker key={`${ask.day} ${ask.id}`} {...ask} onClose={closeReminderPicker} />
}

/** Stored reminders call every computer "windows", whichever system it runs. */
const onComputer = () => getBridge().reminders?.device === 'windows'
/**
 * The device name cannot tell Windows from other computers, so the platform is asked where the
 * words or buttons are meant for Windows alone.
 */
const onWindows = () => getBridge().platform === 'win32'

/**
 * Sets, changes or removes the reminder of one task. A quick choice and an own time both end in
 * write(), which stores first and only then finds out what is still needed for ringing. The dialog
 * closes if that is nothing; otherwise it stays with the remaining questions in place of the
 * choices.
 */
function ReminderPicker({ day, id, onClose }: ReminderAsk & { onClose: () => void }) {
  // Looked up in the store by id, so edits made meanwhile show here, and a task that disappears
  // leaves undefined.
  const task = usePlannerStore((state) => state.day(day).tasks.find((other) => other.id === id))
  const device = useReminders((reminders) => reminders.device)
  const { permission, exactAlarms } = useReminders((reminders) => reminders.permission)
  const now = useReminderNow()
  // True once a reminder is stored but something is still open, such as a permission. The time
  // choices then give way to a single button for later.
  const [wasSet, setWasSet] = useState(false)
  const [asksKeepAlive, setAsksKeepAlive] = useState(false)
  const [noteDone, setNoteDone] = useState(false)
  const heading = useId()
  const [kept] = useState(() => keptForm(`reminder ${day} ${id}`))
  // Holds only the fields that were changed, so an empty object means that nothing was entered and
  // the proposal still stands.
  const [entered, setEntered] = useState<Partial<OwnTime>>(() => kept.begin({}))
  const isEntered = Object.keys(entered).length > 0
  // A ref, because the form asks for it right after write() begins, before a new render could
  // deliver a state.
  const isAnswered = useRef(false)
  const current = task ? comingReminder(task, now) : null
  // Worked out once on opening, so the fields do not move while the minutes pass.
  const [proposed] = useState(() => reminderTimeText(defaultReminderTime(now, day, current)))
  // A proposal of "2026-03-09T18:30" is split into "2026-03-09" and "18:30"; whatever was entered
  // then replaces its own half.
  const own: OwnTime = { date: proposed.slice(0, 10), time: proposed.slice(11), ...entered }
  const step = reminderPermissionStep(permission, exactAlarms)
  // Whether a permission note still waits for an answer. Without support there is nothing that
  // could be granted, so no note is counted.
  const hasNote = !noteDone && step !== 'none' && step !== 'unsupported'
  // The device is stored with the time, which is how other devices can tell that the reminder
  // rings elsewhere.
  const store = (value: ReminderTime) => plannerStore.setReminder(day, id, reminderKey({ ...value, dev: device }))
  // Tells the caller whether the entry was a time still to come. The storing itself happens at
  // once; only the questions after it are waited for inside write().
  const setOwn = () => {
    const value = comingTime(own)
    if (value) void write(value, 'custom')
    return value !== null
  }
  const form = useForm({
    kept,
    entered: () => entered,
    opened: {},
    // An answered form no longer counts as touched, so closing it afterwards does not treat the
    // stored entry as unsaved.
    isTouched: () => !isAnswered.current && isEntered,
    // It stays open for what has to happen before the reminder can ring.
    take: () => setOwn() && !hasNote,
    // Saves without the message and questions of write(). An entry that cannot be stored is held
    // together with the reason: either the clock text is unreadable or the moment has passed.
    keep() {
      const value = comingTime(own)
      if (value) store(value)
      else kept.holdUnread(entered, isUnreadClock(own.time) ? clockFieldText('unread') : reminderPickerText('passed'))
    },
    close: onClose,
  })
  useEffect(() => void refreshReminderPermission(), [])
  // Has to stand below all the hooks, which must run in the same number on each render, even when
  // the task is gone.
  if (!task) return null

  const state = reminderState(task, now, device)
  // The order matters: the answer is marked and the time stored before the first await, so the
  // reminder is kept even if the dialog goes away while the permission is being read.
  async function write(value: ReminderTime, kind: string): Promise<void> {
    isAnswered.current = true
    usageCount(`reminder.set/${kind}`)
    usageFirstUse('reminder')
    store(value)
    say(reminderPickerText('current', { when: reminderWhen(value, now.day) }))
    const [after, asks] = await Promise.all([refreshReminderPermission(), shouldAskReminderKeepAlive()])
    // Uses the answer just fetched, since the step from the render may be older than a change made
    // in the system settings.
    const next = reminderPermissionStep(after.permission, after.exactAlarms)
    setAsksKeepAlive(asks)
    // Closes only if neither question is left. "unsupported" closes too, as no press could change
    // it.
    if (!asks && (next === 'none' || next === 'unsupported')) form.close()
    else setWasSet(true)
  }
  /** Counted from the moment of the press: the computer may have slept since the times were drawn. */
  const choose = (kind: ReminderChoiceKind) => {
    // The list is made anew for the present moment, so a choice drawn earlier may no longer be in
    // it; the press then does nothing.
    const value = quickReminderChoices(reminderNow(), day).find((choice) => choice.kind === kind)?.value
    // The statistics get a kind worked out from the time itself, not the name of the button.
    if (value) void write(value, whenKind(value, day))
  }
  const remove = () => {
    usageCount('reminder.clear')
    plannerStore.setReminder(day, id, null)
    form.close()
  }
  // Null for a task without a reminder and for one whose time is over; the two are told apart
  // below by whether task.rm can still be read.
  const when = current && reminderWhen(current, now.day)
  const present = when ? (
    <p className="rm-current" data-reminder-current="">
      {state.kind === 'elsewhere' ? (
        <>
          {reminderPickerText('elsewhere', { device: reminderDeviceName(state.dev), when })}
          <small>{reminderPickerText('elsewhereNote')}</small>
        </>
      ) : (
        reminderPickerText('current', { when })
      )}
    </p>
  ) : (
    parseReminder(task.rm) && <p className="rm-current past">{reminderPickerText('past')}</p>
  )

  // Before a time is set, the permission note is mounted without onDone and cannot close the
  // dialog. Afterwards it and the keep-alive question may both be open. Whichever is answered
  // first only hides itself, and the other then gets form.close. With both open, finishing the
  // note sets noteDone, hasNote turns false, and the answer to the keep-alive question closes the
  // dialog.
  return (
    <DeskModal labelledBy={heading} width={360} onClose={form.giveUp} onLeave={form.leave}>
      <div className={`rm-picker ${isTouchForm() ? 'touch' : ''}`} data-reminder-picker="">
        <h2 id={heading}>
          <AlarmClockIcon size={17} filled color="currentColor" />
          {reminderPickerText('title')}
        </h2>
        <p className="rm-task">
          <span>
            <CutWords text={taskText('quoted', { text: task.text.trim() })} />
          </span>{' '}
          · {taskDayLabel(day)}
        </p>
        {present}
        {(hasNote || !wasSet) && (
          <PermissionNote
            step={step}
            {...(wasSet && { onDone: asksKeepAlive ? () => setNoteDone(true) : form.close })}
          />
        )}
        {asksKeepAlive && <ReminderKeepAliveAsk onDone={hasNote ? () => setAsksKeepAlive(false) : form.close} />}
        {wasSet ? (
          <Actions>
            <KitButton onClick={form.close}>{reminderPickerText('later')}</KitButton>
          </Actions>
        ) : (
          <>
            <div className="rm-choices">
              {quickReminderChoices(now, day).map(({ kind, value }) => (
                <button
                  key={kind}
                  type="button"
                  className="qm-ui"
                  data-reminder-choice={kind}
                  onClick={() => choose(kind)}
                >
                  {reminderPickerText(kind)}
                  <span>{reminderWhen(value, now.day)}</span>
                </button>
              ))}
              <CustomTime
                value={own}
                isEntered={isEntered}
                onChange={(change) => setEntered({ ...entered, ...change })}
                onSet={setOwn}
              />
            </div>
            {onComputer() && (
              <p className="rm-note" data-reminder-windows-note="">
                {reminderPickerText('onPc')}
              </p>
            )}
            <Actions>
              {task.rm && (
                <span className="rm-remove" data-reminder-remove="">
                  <KitButton kind="plain" onClick={remove}>
                    {reminderPickerText('remove')}
                  </KitButton>
                </span>
              )}
              <KitButton onClick={form.giveUp}>{translate('취소')}</KitButton>
            </Actions>
          </>
        )}
      </div>
    </DeskModal>
  )
}

const Actions = ({ children }: { children: ReactNode }) => <footer>{children}</footer>

/** As it was chosen or typed. */
interface OwnTime {
  readonly date: string
  /**
   * The raw text of the field, which need not be a readable time until parseClockText has taken
   * it.
   */
  readonly time: string
}

/**
 * Null stands for both an entry that cannot be read and one that is not later than now; callers
 * that need the difference ask isUnreadClock.
 */
function comingTime({ date, time }: OwnTime): ReminderTime | null {
  const value = parseReminder(`${date}T${parseClockText(time)}`)
  // The texts run from year to minute with fixed widths, so comparing them as strings compares the
  // times. The present minute is refused: at 14:05 an entry of 14:05 gives null and 14:06 is
  // taken.
  return value && reminderTimeText(value) > reminderTimeText(reminderNow()) ? value : null
}

interface CustomTimeProps {
  readonly value: OwnTime
  readonly isEntered: boolean
  /**
   * Receives only the changed field; the picker merges it into what was entered before.
   */
  readonly onChange: (change: Partial<OwnTime>) => void
  readonly onSet: () => void
}

function CustomTime({ value, isEntered, onChange, onSet }: CustomTimeProps) {
  // Starts unfolded when an entry already exists on mounting, so that it is not hidden behind the
  // button.
  const [open, setOpen] = useState(isEntered)
  const { date, time } = value
  const isComing = comingTime(value) !== null
  const setDate = (next: string) => onChange({ date: next })
  const setTime = (next: string) => onChange({ time: next })
  const label = reminderPickerText('custom')
  // A passed time is refused in both forms: with touch by an alert of its own, otherwise through
  // the refusal of ClockField. Only the fields without touch can also set the time with Enter, so
  // onSet has to check the time again and cannot rely on the disabled button.
  return (
    <>
      <button
        type="button"
        className="qm-ui"
        data-reminder-choice="custom"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        {label}
        <span>{open ? '▴' : '▾'}</span>
      </button>
      {open && (
        <div className="rm-custom">
          {isTouchForm() ? (
            <>
              <DateChip
                ariaLabel={label}
                value={date}
                words={isDayKey(date) ? taskDayLabel(date) : date}
                onChange={setDate}
              />
              <TimeChip label={label} time={time} onChange={setTime} />
              {!isComing && (
                <p role="alert" className="kit-unread">
                  {reminderPickerText('passed')}
                </p>
              )}
            </>
          ) : (
            <>
              <FlatDateChip
                ariaLabel={label}
                value={date}
                words={isDayKey(date) ? taskDayLabel(date) : date}
                onChange={setDate}
                onEnter={onSet}
              />
              <ClockField
                label={label}
                value={time}
                onChange={setTime}
                onEnter={onSet}
                wordsOf={timeWords}
                refusal={!isComing && reminderPickerText('passed')}
              />
            </>
          )}
          <KitButton kind="primary" disabled={!isComing} onClick={onSet}>
            {reminderPickerText('set')}
          </KitButton>
        </div>
      )}
    </>
  )
}

/**
 * Expects two digits on each side of the colon: "18:30" gives 18 and 30.
 */
const timeWords = (time: string) => clockText(Number(time.slice(0, 2)), Number(time.slice(3, 5)))

/**
 * The visible words are hidden from screen readers because the field on top already says them
 * together with the label.
 */
function TimeChip({ label, time, onChange }: { label: string; time: string; onChange: (time: string) => void }) {
  const text = timeWords(time)
  return (
    <span className="qm-date-chip">
      <span aria-hidden>{text}</span>
      <PickedField type="time" value={time} says={`${label}: ${text}`} onChange={onChange} />
    </span>
  )
}

/** What the choice was, for the statistics. */
function whenKind(value: ReminderTime, day: DayKey): string {
  // One moment serves all the comparisons, so midnight cannot fall between them.
  const now = new Date()
  const today = reminderAtOf(now)
  // 3,660,000 milliseconds are 61 minutes, one more than the hour. At 14:00 sharp a reminder for
  // 15:01 still counts as "hour", while one for 18:00 is "tonight", as is anything later on the
  // same day.
  if (value.day === today.day) return reminderDate(value).getTime() - now.getTime() <= 3_660_000 ? 'hour' : 'tonight'
  // Counting up the date instead of adding 24 hours stays right when clocks change, and Date
  // carries 31 March over to 1 April. This comes before "dayof", so a task of tomorrow reports
  // "tomorrow".
  if (value.day === reminderAtOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1)).day) return 'tomorrow'
  return isDayKey(day) && value.day === day ? 'dayof' : 'other'
}

/** What has to happen before the reminder can ring. It stays once that has happened: the buttons below need not move. */
function PermissionNote({ step: next, onDone }: { step: PermissionStep; onDone?: () => void }) {
  const [busy, setBusy] = useState(false)
  // Remembers the last step that needed something. When the permission arrives, next becomes
  // "none" but this keeps its value, and the note stays in place with the word that it is allowed.
  const [step, setStep] = useState(next)
  const isAllowed = next === 'none'
  // Setting state while rendering makes React render again at once with the new step. It ends
  // there, because step then equals next.
  if (step !== next && !isAllowed) setStep(next)
  // A note that opens with nothing to do has no step to remember and shows nothing.
  if (step === 'none' || step === 'unsupported') return null
  // Counts as done as soon as the settings are opened, without waiting for what is changed there.
  // Before a time is set there is no onDone, and the note stays.
  const settings = (which: 'notifications' | 'exactAlarm') => () => {
    getBridge().reminders?.openSettings(which)
    onDone?.()
  }
  const allow = async () => {
    setBusy(true)
    const { permission, exactAlarms } = await requestReminderPermission()
    setBusy(false)
    // Done only if nothing is left to grant. After a refusal, or if exact alarms are still
    // missing, the note remains.
    if (reminderPermissionStep(permission, exactAlarms) === 'none') onDone?.()
  }
  // Names the title and detail texts for each step that can still be here; the return above has
  // already ruled out "none" and "unsupported".
  const words = {
    explainThenAsk: ['explain', onWindows() ? 'explainWindows' : onComputer() ? 'explainComputer' : 'explainDetail'],
    openSettings: ['denied', 'deniedDetail'],
    exactAlarm: ['title', 'exactAlarm'],
  } as const
  const [title, detail] = words[step]
  // Uses the remembered step for texts and buttons but the current one for the look, so a granted
  // permission changes the style and not the layout of the buttons.
  return (
    <div className={isAllowed ? 'rm-permission allowed' : 'rm-permission'} role="note" data-reminder-permission={step}>
      {isAllowed && <b>{reminderPickerText('allowed')}</b>}
      <strong>{reminderPickerText(title)}</strong>
      <p>{reminderPickerText(detail)}</p>
      <footer>
        {step === 'explainThenAsk' ? (
          <>
            {onWindows() && (
              <KitButton kind="plain" onClick={() => getBridge().reminders?.openSettings('notifications')}>
                {reminderPickerText('openSettings')}
              </KitButton>
            )}
            <KitButton autoFocus kind="primary" disabled={busy} onClick={() => void allow()}>
              {reminderPickerText('allow')}
            </KitButton>
          </>
        ) : (
          <KitButton kind="primary" onClick={settings(step === 'exactAlarm' ? 'exactAlarm' : 'notifications')}>
            {reminderPickerText('openSettings')}
          </KitButton>
        )}
      </footer>
    </div>
  )
}
