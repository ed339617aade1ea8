// When a task shall ring.
import { type ReactNode, useEffect, useId, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { isDayKey } from '../../core/calendar/day-key.ts'
import { parseClockText } from '../../core/calendar/typed-time.ts'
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
import { KitButton } from '../../ui/controls/buttons.tsx'
import { ClockField } from '../../ui/controls/clock-field.tsx'
import { DateChip, FlatDateChip, showPickerOnClick } from '../../ui/controls/dates.tsx'
import { DeskModal } from '../../ui/overlays/dialogs.tsx'
import { useClosedWithPage } from '../../ui/overlays/floating.tsx'
import { say } from '../../ui/overlays/say.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { AlarmClockIcon } from './bell.tsx'
import { ReminderKeepAliveAsk, shouldAskReminderKeepAlive } from './keep-alive.tsx'
import { refreshReminderPermission, requestReminderPermission } from './service.ts'
import { type ReminderAsk, reminderNow, reminderStore, useReminderNow, useReminders } from './state.ts'
import './picker.css'

export function ReminderPickerLayer() {
  const ask = useReminders((reminders) => reminders.ask)
  const close = () => reminderStore.setState({ ask: null })
  return ask && <ReminderPicker key={`${ask.day} ${ask.id}`} {...ask} onClose={close} />
}

/** Stored reminders call every computer "windows", whichever system it runs. */
const onComputer = () => getBridge().reminders?.device === 'windows'
const onWindows = () => getBridge().platform === 'win32'

function ReminderPicker({ day, id, onClose }: ReminderAsk & { onClose: () => void }) {
  const task = usePlannerStore((state) => state.day(day).tasks.find((other) => other.id === id))
  const device = useReminders((reminders) => reminders.device)
  const { permission, exactAlarms } = useReminders((reminders) => reminders.permission)
  const now = useReminderNow()
  const [wasSet, setWasSet] = useState(false)
  const [asksKeepAlive, setAsksKeepAlive] = useState(false)
  const [noteDone, setNoteDone] = useState(false)
  const heading = useId()
  useEffect(() => void refreshReminderPermission(), [])
  useClosedWithPage(onClose)
  if (!task) return null

  const current = comingReminder(task, now)
  const state = reminderState(task, now, device)
  const step = reminderPermissionStep(permission, exactAlarms)
  const write = async (value: ReminderTime, kind: string) => {
    usageCount(`reminder.set/${kind}`)
    usageFirstUse('reminder')
    plannerStore.setReminder(day, id, reminderKey({ ...value, dev: device }))
    say(reminderPickerText('current', { when: reminderWhen(value, now.day) }))
    const [after, asks] = await Promise.all([refreshReminderPermission(), shouldAskReminderKeepAlive()])
    const next = reminderPermissionStep(after.permission, after.exactAlarms)
    setAsksKeepAlive(asks)
    if (!asks && (next === 'none' || next === 'unsupported')) onClose()
    else setWasSet(true)
  }
  /** Counted from the moment of the press: the computer may have slept since the times were drawn. */
  const choose = (kind: ReminderChoiceKind) => {
    const value = quickReminderChoices(reminderNow(), day).find((choice) => choice.kind === kind)?.value
    if (value) void write(value, whenKind(value, day))
  }
  const remove = () => {
    usageCount('reminder.clear')
    plannerStore.setReminder(day, id, null)
    onClose()
  }
  const hasNote = !noteDone && step !== 'none' && step !== 'unsupported'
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

  return (
    <DeskModal labelledBy={heading} width={360} onClose={onClose}>
      <div className={`rm-picker ${isTouchForm() ? 'touch' : ''}`} data-reminder-picker="">
        <h2 id={heading}>
          <AlarmClockIcon size={17} filled color="currentColor" />
          {reminderPickerText('title')}
        </h2>
        <p className="rm-task">
          <span>{taskText('quoted', { text: task.text.trim() })}</span> · {taskDayLabel(day)}
        </p>
        {present}
        {hasNote && (
          <PermissionNote step={step} {...(wasSet && { onDone: asksKeepAlive ? () => setNoteDone(true) : onClose })} />
        )}
        {asksKeepAlive && <ReminderKeepAliveAsk onDone={hasNote ? () => setAsksKeepAlive(false) : onClose} />}
        {wasSet ? (
          <Actions>
            <KitButton onClick={onClose}>{reminderPickerText('later')}</KitButton>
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
              <CustomTime start={defaultReminderTime(now, day, current)} onSet={write} />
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
              <KitButton onClick={onClose}>{translate('취소')}</KitButton>
            </Actions>
          </>
        )}
      </div>
    </DeskModal>
  )
}

const Actions = ({ children }: { children: ReactNode }) => <footer>{children}</footer>

interface CustomTimeProps {
  readonly start: ReminderTime
  readonly onSet: (value: ReminderTime, kind: string) => void
}

function CustomTime({ start, onSet }: CustomTimeProps) {
  const [open, setOpen] = useState(false)
  const [date, setDate] = useState<string>(start.day)
  const [time, setTime] = useState(reminderTimeText(start).slice(11))
  const value = parseReminder(`${date}T${parseClockText(time)}`)
  const isComing = () => value !== null && reminderTimeText(value) > reminderTimeText(reminderNow())
  const set = () => void (value && isComing() && onSet(value, 'custom'))
  const label = reminderPickerText('custom')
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
            </>
          ) : (
            <>
              <FlatDateChip
                ariaLabel={label}
                value={date}
                words={isDayKey(date) ? taskDayLabel(date) : date}
                onChange={setDate}
                onEnter={set}
              />
              <ClockField
                label={label}
                value={time}
                onChange={setTime}
                onEnter={set}
                wordsOf={timeWords}
                refusal={!isComing() && reminderPickerText('passed')}
              />
            </>
          )}
          <KitButton kind="primary" disabled={!isComing()} onClick={set}>
            {reminderPickerText('set')}
          </KitButton>
        </div>
      )}
    </>
  )
}

const timeWords = (time: string) => clockText(Number(time.slice(0, 2)), Number(time.slice(3, 5)))

function TimeChip({ label, time, onChange }: { label: string; time: string; onChange: (time: string) => void }) {
  const text = timeWords(time)
  return (
    <span className="qm-date-chip">
      <span aria-hidden>{text}</span>
      <input
        type="time"
        value={time}
        aria-label={`${label}: ${text}`}
        onClick={showPickerOnClick}
        onChange={({ target }) => target.value && onChange(target.value)}
      />
    </span>
  )
}

/** What the choice was, for the statistics. */
function whenKind(value: ReminderTime, day: DayKey): string {
  const now = new Date()
  const today = reminderAtOf(now)
  if (value.day === today.day) return reminderDate(value).getTime() - now.getTime() <= 3_660_000 ? 'hour' : 'tonight'
  if (value.day === reminderAtOf(new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1)).day) return 'tomorrow'
  return isDayKey(day) && value.day === day ? 'dayof' : 'other'
}

/** What has to happen before the reminder can ring. */
function PermissionNote({ step, onDone }: { step: PermissionStep; onDone?: () => void }) {
  const [busy, setBusy] = useState(false)
  if (step === 'none' || step === 'unsupported') return null
  const settings = (which: 'notifications' | 'exactAlarm') => () => {
    getBridge().reminders?.openSettings(which)
    onDone?.()
  }
  const allow = async () => {
    setBusy(true)
    const { permission, exactAlarms } = await requestReminderPermission()
    setBusy(false)
    if (reminderPermissionStep(permission, exactAlarms) === 'none') onDone?.()
  }
  const words = {
    explainThenAsk: ['explain', onWindows() ? 'explainWindows' : onComputer() ? 'explainComputer' : 'explainDetail'],
    openSettings: ['denied', 'deniedDetail'],
    exactAlarm: ['title', 'exactAlarm'],
  } as const
  const [title, detail] = words[step]
  return (
    <div className="rm-permission" role="note" data-reminder-permission={step}>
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
