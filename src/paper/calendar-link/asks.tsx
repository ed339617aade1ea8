// The questions of the calendar link: about the event of a deleted task, and about the reminder of one that is sent.
import { calendarText } from '../../core/calendar-link/texts.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { LAYERS } from '../../ui/look/layers.ts'
import { type AlertAction, AlertDialog } from '../../ui/overlays/sheet.tsx'
import { answerDeleteAsk, linkTaskToCalendar } from './actions.ts'
import { deviceCalendarStore, useDeviceCalendar } from './state.ts'
import './calendar-link.css'

interface CalendarAlertProps {
  readonly title: string
  readonly detail: string
  /** The first changes least, and is also what Escape answers. */
  readonly answers: readonly AlertAction[]
}

/**
 * `answers` must not be empty, because its first entry also serves as the cancel handler.
 */
export function CalendarAlert({ title, detail, answers }: CalendarAlertProps) {
  const message = <span className="cl-detail">{detail}</span>
  return (
    <AlertDialog
      title={title}
      message={message}
      actions={answers}
      onCancel={answers[0]!.onClick}
      zIndex={LAYERS.question}
    />
  )
}

/**
 * Shows one question at a time, for the open planner only, and puts deleted tasks before a task to
 * be sent. An answered deletion leaves `askDelete`, so the next render finds the following one;
 * the key by link gives each its own dialog.
 */
export function CalendarAskHost() {
  const book = usePlannerStore((planner) => planner.dataOf)
  const deleted = useDeviceCalendar(({ askDelete }) => askDelete.find((question) => question.book === book))
  const sent = useDeviceCalendar(({ askSend }) => (askSend?.book === book ? askSend : null))
  // The task may have been deleted or moved to another day while the question waited. It is then
  // no longer found on `sent.day`, and nothing is asked.
  const stands = usePlannerStore(
    (planner) => sent !== null && planner.day(sent.day).tasks.some(({ id }) => id === sent.id),
  )
  if (deleted) {
    // Returns a handler, so the two buttons differ only in the flag that `answerDeleteAsk`
    // receives as `deleteEvent`.
    const answer = (yes: boolean) => () => void answerDeleteAsk(deleted.link, yes)
    return (
      <CalendarAlert
        key={deleted.link}
        title={calendarText('delTitle')}
        detail={calendarText('delDetail', { t: deleted.title })}
        answers={[
          { label: calendarText('delNo'), kind: 'cancel', onClick: answer(false) },
          { label: calendarText('delYes'), kind: 'danger', onClick: answer(true) },
        ]}
      />
    )
  }
  if (!sent || !stands) return null
  // Keeping the reminder only closes the question: the task is not linked.
  const close = () => deviceCalendarStore.setState({ askSend: null })
  // The reminder goes before the link is made, so the run that the link schedules meets a task
  // without one.
  const send = () => {
    plannerStore.setReminder(sent.day, sent.id, null)
    linkTaskToCalendar(sent.day, sent.id)
    close()
  }
  return (
    <CalendarAlert
      title={calendarText('askTitle')}
      detail={calendarText('askDetail')}
      answers={[
        { label: calendarText('askKeep'), kind: 'cancel', onClick: close },
        { label: calendarText('askRemove'), kind: 'primary', onClick: send },
      ]}
    />
  )
}
