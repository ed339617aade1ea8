// The calendars of the device. Reading and writing fail aloud: an empty answer would mean that events were deleted.
import type { CalendarService } from '../../bridge/members/calendar.ts'
import { announcer, answerOf, send } from './calls.ts'
import { QuillmoorCalendar } from './plugins.ts'

export function phoneCalendar(): CalendarService {
  const changes = announcer()
  // Listens from the start, though the shell sends "changed" only after `watch`, which the first
  // subscriber asks for.
  send(QuillmoorCalendar.addListener('changed', () => changes.tell()))
  return {
    // A failed call has no `access`, so a shell without this component reads as "unsupported"
    // rather than as an error.
    status: async () => (await answerOf(QuillmoorCalendar.status())).access ?? 'unsupported',
    request: async () => (await answerOf(QuillmoorCalendar.request())).access ?? 'unsupported',
    openSettings: () => send(QuillmoorCalendar.openSettings()),
    calendars: async () => (await QuillmoorCalendar.calendars()).calendars,
    events: async (calendar, from, to) => (await QuillmoorCalendar.events({ calendar, from, to })).events,
    apply: (calendar, ops) => QuillmoorCalendar.apply({ calendar, ops }),
    onChanged(listener) {
      // Asked for with each subscriber; unsubscribing takes away the listener only and does not
      // stop the shell's watch.
      send(QuillmoorCalendar.watch())
      return changes.on(listener)
    },
  }
}
