// The events of the monthly pages.
import { toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { type MonthEventEdit, writeMonthEvent } from '../../core/monthly/events.ts'
import { stepLabels } from '../history/step-label.ts'
import type { ActionContext } from './context.ts'
import { guardedStep } from './guard.ts'

const eventLabel = stepLabels({ event: ['일정', 'Event'] })

export function monthEventActions(context: ActionContext) {
  const step = guardedStep(context, eventLabel)
  return {
    /** Saves or deletes an event, a new one without an id. Answers its id; null when nothing was written. */
    event(book: string, edit: Omit<MonthEventEdit, 'id'> & { readonly id?: string }): string | null {
      const id = edit.id ?? context.newId()
      const now = toIsoSeconds(new Date(context.kernel.env.now()))
      return step(book, 'event', false, (data) => writeMonthEvent(data, { ...edit, id }, now)) ? id : null
    },
  }
}
