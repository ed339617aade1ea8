// The little alarm clock of a task that will ring.
import { PAPER_INK } from '../../core/page/colours.ts'
import type { Task } from '../../core/records/types.ts'
import { parseReminder, reminderState } from '../../core/reminders/reminders.ts'
import { reminderDeviceName, reminderText, reminderWhen } from '../../core/reminders/texts.ts'
import { useReminderNow, useReminders } from './state.ts'

interface AlarmClockProps {
  readonly size: number
  readonly filled: boolean
  readonly color: string
  readonly opacity?: number
}

/**
 * Draws the same clock in two ways: as an outline with the hands as strokes, or as a filled face
 * with the hands cut out by the even-odd rule, so that the paper shows through them.
 */
export function AlarmClockIcon({ size, filled, color, opacity = 1 }: AlarmClockProps) {
  // A circle of radius 6.2 around (10, 11), made of two half arcs because a single arc cannot end
  // where it starts. Both variants put their hands behind it in the same path.
  const face = 'M10 4.8a6.2 6.2 0 1 0 0 12.4a6.2 6.2 0 1 0 0-12.4z'
  return (
    <svg viewBox="0 0 20 20" width={size} height={size} style={{ display: 'block', overflow: 'visible', opacity }}>
      <g fill="none" stroke={color} strokeWidth={1.7} strokeLinecap="round" strokeLinejoin="round">
        <path d="M2.6 5.6L5.6 2.8M17.4 5.6L14.4 2.8M5.6 16.2L4.4 17.8M14.4 16.2L15.6 17.8" />
        {filled ? (
          // The hands are left out of the face: pages are copied, so there is no mask that would need an id.
          <path
            fill={color}
            fillRule="evenodd"
            d={`${face}M9.15 7.6a.85.85 0 0 1 1.7 0v2.95l1.94 1.27a.85.85 0 0 1-.93 1.42L9.53 11.7a.85.85 0 0 1-.38-.7z`}
            strokeWidth={0.9}
          />
        ) : (
          <path d={`${face}M10 7.6V11L12.3 12.5`} />
        )}
      </g>
    </svg>
  )
}

/**
 * Puts the bell at a place on the page without catching the pointer, so what lies beneath can
 * still be pressed. The filled clock is kept for reminders that ring on this device; other states
 * get the outline.
 */
export function ReminderBell({ task, x, y, size }: { task: Task; x: number; y: number; size: number }) {
  const available = useReminders((reminders) => reminders.available)
  const device = useReminders((reminders) => reminders.device)
  const now = useReminderNow()
  const state = reminderState(task, now, device)
  const value = parseReminder(task.rm)
  // Three reasons for no bell: reminders are not available, the task has no readable time, or its
  // state is "none". The hooks above have to run before this return.
  if (!available || !value || state.kind === 'none') return null
  const bell = reminderText('bell', { when: reminderWhen(value, now.day) })
  // The opacity and shape alone would not tell where it rings, so the label adds the device name.
  const label = state.kind === 'elsewhere' ? `${bell} · ${reminderDeviceName(state.dev)}` : bell
  return (
    <div
      role="img"
      aria-label={label}
      data-reminder-bell={state.kind}
      style={{ position: 'absolute', left: x, top: y, pointerEvents: 'none' }}
    >
      <AlarmClockIcon size={size} filled={state.kind === 'here'} color={PAPER_INK.text} opacity={0.5} />
    </div>
  )
}
