// From an event to its draft, and back.

import { enteredOver, sameJson } from '../../../core/base/same.ts'
import { clockFieldText, isUnreadClock, parseClockText } from '../../../core/calendar/typed-time.ts'
import { eventRepeatKind, eventRepeatRule, findMonthEvent, type MonthEvent } from '../../../core/monthly/events.ts'
import { eventText } from '../../../core/monthly/texts.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { WORKDAY_SHIFT } from '../../../core/repeats/rules.ts'
import { type PlannerStore, plannerStore } from '../../../store/planner-store.ts'
import { endEditForForm } from '../../../ui/state/editing.ts'
import { keptForm } from '../../../ui/state/form.ts'
import { tellStep } from '../../tools/tell-step.ts'
import { type MonthEventDraft, type MonthEventFields, setMonthEventDraft } from './draft.ts'

const keptEvent = (book: string, of: string) => keptForm(`event ${book} ${of}`)

function openDraft(planner: PlannerStore, stored: MonthEvent | null, opened: MonthEventFields): void {
  const book = planner.getState().dataOf
  endEditForForm()
  if (book === null) return
  const kept = keptEvent(book, stored?.id ?? opened.s)
  setMonthEventDraft({ ...kept.begin(opened, 'text'), planner, book, stored, opened, kept })
}

export function newMonthEvent(planner: PlannerStore, day: DayKey): void {
  openDraft(planner, null, { text: '', s: day, e: null, c: 0, time: '', repeat: 'none', shift: false })
}

/** A repeating event opens with its first day, from whichever time it takes place. */
export function editMonthEvent(planner: PlannerStore, id: string): void {
  const stored = findMonthEvent(planner.getState().data, id)
  if (stored) openDraft(planner, stored, fieldsOf(stored))
}

function fieldsOf({ text, s, e, c, tm = '', rp }: MonthEvent) {
  const repeat = eventRepeatKind(rp, s) ?? ('keep' as const)
  return { text, s, e: e > s ? e : null, c, time: tm, repeat, shift: rp?.shift === WORKDAY_SHIFT }
}

export const enteredIn = ({ text, s, e, c, time, repeat, shift }: MonthEventDraft): MonthEventFields => ({
  text,
  s,
  e,
  c,
  time,
  repeat,
  shift,
})

/**
 * A blank title deletes the event. A time that cannot be read changes none, and waits there for the next opening. False when the planner took
 * nothing.
 */
export function saveMonthEventDraft(draft: MonthEventDraft): boolean {
  const { planner, book, stored, opened } = draft
  const entered = enteredIn(draft)
  const now = stored && findMonthEvent(planner.getState().data, stored.id)
  const known = now ?? stored
  const fields = now ? enteredOver(opened, entered, fieldsOf(now)) : entered
  const { text, s, e, c, repeat, shift } = fields
  if (!text.trim() && !now) return true
  const tm = parseClockText(fields.time)
  const isUnread = isUnreadClock(fields.time)
  // A rule or a time that this version cannot read stays, unless another one is chosen.
  const keepsRule = repeat === 'keep' || (repeat === 'none' && !known?.rp)
  const id = planner.monthEvents.event(book, {
    ...(stored && { id: stored.id }),
    text,
    s,
    e,
    c,
    ...(!keepsRule && { rp: eventRepeatRule(repeat, s, shift) }),
    ...((tm ?? known?.tm) && !isUnread && { tm }),
  })
  if (id === null) return false
  if (isUnread && text.trim()) keptEvent(book, id).holdUnread({ time: fields.time }, clockFieldText('unread'))
  if (now?.rp && planner === plannerStore) tellOfSeries(now, findMonthEvent(planner.getState().data, id))
  return true
}

/** One bar was pressed, and those of all other weeks or years went with it. */
function tellOfSeries(before: MonthEvent, after: MonthEvent | null): void {
  if (!after) tellStep(eventText('seriesDeleted', { name: before.text }))
  else if (after.rp && after.s !== before.s) tellStep(eventText('seriesMoved', { name: before.text }))
  else if (!sameJson(fieldsOf(before), fieldsOf(after))) tellStep(eventText('seriesChanged', { name: after.text }))
}
