// What a person does with the calendar link of the open planner.
import { getBridge } from '../../bridge/current.ts'
import { dropLinkIn, linkTaskIn, turnOffCalendarIn } from '../../core/calendar-link/edits.ts'
import type { DayKey } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { calendarChoice, type CalendarSettings } from './device.ts'
import { scheduleCalendarSync } from './service.ts'
import { deviceCalendarStore } from './state.ts'

/**
 * Fields absent from `change` keep their stored value, so a caller can set `confirmed` alone
 * without losing `read` and `write`.
 */
export function saveCalendarSettings(book: string, change: Partial<CalendarSettings>): void {
  const choice = calendarChoice(book)
  choice.set({ ...choice.get(), ...change })
  scheduleCalendarSync(0)
}

/**
 * The union goes through a Set, so a source accepted twice is stored once: ['a'] and a preview of
 * ['a', 'b'] give ['a', 'b'].
 */
export function confirmCalendarPreview(book: string): void {
  const { preview } = deviceCalendarStore.getState()
  // Covers a missing preview too, since undefined equals no book id.
  if (preview?.book !== book) return
  saveCalendarSettings(book, {
    confirmed: [...new Set([...calendarChoice(book).get().confirmed, ...preview.calendars])],
  })
  deviceCalendarStore.setState({ preview: null })
}

/** `imports` says what becomes of the imported tasks that nobody touched. */
export function turnOffDeviceCalendar(imports: 'keep' | 'remove'): void {
  // The choice in `calendarChoice` is not touched here, so the accepted sources are still there
  // afterwards.
  plannerStore.applyLinked((data) => turnOffCalendarIn(data, imports))
  deviceCalendarStore.setState({ preview: null })
}

export function linkTaskToCalendar(day: DayKey, id: string): void {
  plannerStore.applyLinked((data) => linkTaskIn(data, day, id))
  scheduleCalendarSync(0)
}

export const dropCalendarLink = (id: string): void => void plannerStore.applyLinked((data) => dropLinkIn(data, id))

export async function answerDeleteAsk(link: string, deleteEvent: boolean): Promise<void> {
  const { askDelete } = deviceCalendarStore.getState()
  // The question must belong to the open planner, because `dropCalendarLink` edits whichever
  // planner is open.
  const question = askDelete.find((other) => other.link === link && other.book === plannerStore.getState().dataOf)
  if (!question) return
  // Taken away before the first wait, so a second click finds no question and returns.
  deviceCalendarStore.setState({ askDelete: askDelete.filter((other) => other !== question) })
  // Both answers end the link; they differ only in what happens to the event.
  dropCalendarLink(link)
  if (!deleteEvent) return
  try {
    const { calendar, eid } = question
    const answer = await getBridge().calendar?.apply(calendar, [{ op: 'remove', link, eid, why: 'taskDeleted' }])
    if (answer?.failed.length) console.warn('[calendar] the device kept the event of a deleted task')
  } catch (error) {
    console.warn('[calendar] the event of a deleted task could not be removed', error)
  }
}
