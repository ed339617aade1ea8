// The dialog in which an event is made, changed or deleted.

import { type ReactNode, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { sameJson } from '../../../core/base/same.ts'
import { addDaysToKey, daysFrom, isDayKey } from '../../../core/calendar/day-key.ts'
import { type PeriodSource, periodOf } from '../../../core/calendar/period.ts'
import { isUnreadClock } from '../../../core/calendar/typed-time.ts'
import {
  EVENT_REPEAT_KINDS,
  eventRepeatKind,
  MONTH_EVENT_COLOURS,
  MONTH_EVENT_LIMITS,
} from '../../../core/monthly/events.ts'
import { eventText, monthText } from '../../../core/monthly/texts.ts'
import { repeatText } from '../../../core/repeats/texts.ts'
import { KitButton } from '../../../ui/controls/buttons.tsx'
import { ClockField } from '../../../ui/controls/clock-field.tsx'
import { FlatDateChip } from '../../../ui/controls/dates.tsx'
import { FormField } from '../../../ui/controls/fields.tsx'
import { FlatCheck, FlatSegmented } from '../../../ui/controls/switches.tsx'
import { KitSheet } from '../../../ui/overlays/dialogs.tsx'
import { endNote, showNote } from '../../../ui/overlays/note.ts'
import { deleteWithUndo } from '../../../ui/overlays/toast.ts'
import { useForm } from '../../../ui/state/form.ts'
import { type MonthEventDraft, monthEventDraftStore, setMonthEventDraft, useMonthEventDraft } from './draft.ts'
import { enteredIn, saveMonthEventDraft } from './open.ts'
import '../../../ui/controls/fields.css'
import './events.css'

export function MonthEventEditorLayer() {
  const draft = useMonthEventDraft()
  // The key gives each stored event an editor of its own: going from one to another starts afresh,
  // without the refusal or the form state of the one before. A new event has no id and so no key.
  return draft && <MonthEventEditor key={draft.stored?.id} draft={draft} />
}

/**
 * Undefined without an open book, and the field of the start then has no lower limit.
 */
const firstDayOf = (book: PeriodSource | undefined) => book && periodOf(book).start

function MonthEventEditor({ draft }: { draft: MonthEventDraft }) {
  const { planner, book, stored, opened, kept, text, s, e, c, time, repeat, shift } = draft
  // The draft belongs to one book. While the planner holds the data of another, the dialog is
  // hidden but the draft is not thrown away.
  const isOpen = useStore(planner, (state) => state.dataOf === book)
  const firstDay = useStore(planner, (state) => firstDayOf(state.activeBook()))
  const [refused, setRefused] = useState(false)
  const title = useRef<HTMLElement>(null)
  // A time was typed that cannot be read as a clock. It stops saving in `take` and in `end`,
  // unless the title is empty there.
  const isUnread = isUnreadClock(time)
  // Words that were rubbed out delete no event by themselves.
  const left = text.trim() ? draft : { ...draft, text: opened.text }
  // Puts what was entered aside without touching the planner. It takes `left`, so a title that was
  // rubbed out is held as it was when the dialog opened.
  const hold = () => kept.hold(enteredIn(left))
  const form = useForm({
    kept,
    entered: () => enteredIn(left),
    opened,
    // A day or a colour that still lacks its title waits for it there. Else the field of the time says what is wrong.
    take: () => (left.text.trim() ? !isUnread && save(left) : (hold(), true)),
    // Saving is tried when there is a title. Without one, or when the planner refuses, the entries
    // are held instead, so neither case loses them.
    keep: () => void ((left.text.trim() && saveMonthEventDraft(left)) || hold()),
    close: () => setMonthEventDraft(null),
  })
  // This has to stay below the hooks, which must run in each render, also while the dialog is
  // hidden.
  if (!isOpen) return null

  // Each change replaces the whole draft with a copy, and the dialog renders from that. A new
  // start takes the end along by the same number of days: moved from the 3rd to the 5th, an end on
  // the 7th becomes the 9th, while a null end stays null.
  const change = (fields: Partial<MonthEventDraft>) => setMonthEventDraft({ ...draft, ...fields })
  // A declaration and not a constant, because `take` above refers to it and the early return lies
  // between them.
  function save(saved: MonthEventDraft): boolean {
    // An empty title means deletion. It goes through the same save, wrapped so that it can be
    // undone, and the delete button relies on this by passing an empty text.
    const isSaved = saved.text.trim() ? saveMonthEventDraft(saved) : deleteWithUndo(() => saveMonthEventDraft(saved))
    // Set after each attempt, so a success also takes away the message of an earlier refusal.
    setRefused(!isSaved)
    return isSaved
  }
  function end(): void {
    // Nothing is made of an event without a title, and the days and the time that were entered would be gone.
    if (!stored && !text.trim() && !sameJson({ ...enteredIn(draft), text: opened.text }, opened)) {
      // The dialog stays open with the cursor in the title. The comparison puts the opened title
      // in place of the typed one, so it looks at the other fields: a new event with just another
      // colour ends here, and an untouched one goes on and closes.
      title.current!.focus()
      return showNote(eventText('untitled'), title.current)
    }
    // An unread time holds back saving, but not an event whose title is empty, since its time no
    // longer matters. The dialog closes after a successful save and otherwise stays with the
    // entries in it.
    if ((!isUnread || !text.trim()) && save(draft)) form.close()
  }
  const heading = eventText(stored ? 'edit' : 'add')
  // A stored rule that matches none of the kinds. A new event has no rule yet and is not custom.
  const custom = stored !== null && eventRepeatKind(stored.rp, stored.s) === null
  // The choice "keep" is offered first and for such a rule alone. It makes the row longer, which
  // is why the sheet is then 440 wide instead of 380.
  const repeats = [...(custom ? (['keep'] as const) : []), ...EVENT_REPEAT_KINDS]
  return (
    <KitSheet label={heading} width={custom ? 440 : 380} onClose={form.giveUp} onLeave={form.leave}>
      <div className="me-editor">
        <h2>{heading}</h2>
        <Field name={eventText('title')}>
          <FormField
            autoFocus
            field={title}
            label={eventText('title')}
            value={text}
            maxLength={MONTH_EVENT_LIMITS.text}
            onChange={(typed) => {
              // The note about the missing title goes with the first letter typed, as it would be
              // wrong from then on.
              endNote(title.current)
              change({ text: typed })
            }}
            onEnter={end}
          />
        </Field>
        <div className="me-pair">
          <Field name={eventText('start')}>
            <FlatDateChip
              value={s}
              from={firstDay}
              ariaLabel={eventText('start')}
              onChange={(day) => isDayKey(day) && change({ s: day, e: e && addDaysToKey(e, daysFrom(s, day)) })}
              onEnter={end}
            />
          </Field>
          <Field name={eventText('end')}>
            <FlatDateChip
              value={e ?? ''}
              min={s}
              max={addDaysToKey(s, MONTH_EVENT_LIMITS.daysAfterStart)}
              ariaLabel={eventText('end')}
              placeholder={eventText('oneDay')}
              onChange={(day) => change({ e: day })}
              onClear={() => change({ e: null })}
              onEnter={end}
            />
          </Field>
        </div>
        <div className="me-pair">
          <Field name={eventText('time')}>
            <ClockField
              label={eventText('time')}
              value={time}
              placeholder={eventText('allDay')}
              onChange={changeTime}
              onEnter={end}
            />
          </Field>
        </div>
        <Field name={eventText('repeat')}>
          <FlatSegmented
            label={eventText('repeat')}
            options={repeats.map((id) => ({ id, title: eventText(id) }))}
            value={repeat}
            onChange={(chosen) => change({ repeat: chosen })}
          />
          {/* It has its room from the start: whoever chooses a repeat is about to press "Save". */}
          <div style={{ visibility: repeat === 'monthly' || repeat === 'yearly' ? 'visible' : 'hidden' }}>
            <FlatCheck on={shift} label={repeatText('shiftWorkday')} onChange={(on) => change({ shift: on })} />
          </div>
        </Field>
        <Field name={eventText('color')}>
          <div className="me-colours">
            {MONTH_EVENT_COLOURS.map(({ fill, ink }, index) => (
              <button
                key={fill}
                type="button"
                className="qm-ui"
                aria-label={`${eventText('color')} ${index + 1}`}
                aria-pressed={index === c}
                style={{ background: fill, color: ink }}
                onClick={() => change({ c: index })}
              />
            ))}
          </div>
        </Field>
        <footer>
          {stored && (
            <KitButton
              kind="plain"
              style={{ color: 'var(--kit-danger)' }}
              onClick={() => save({ ...draft, text: '' }) && form.close()}
            >
              {eventText('delete')}
            </KitButton>
          )}
          <span />
          <KitButton onClick={() => form.leave() && form.close()}>{eventText('close')}</KitButton>
          <KitButton kind="primary" onClick={end}>
            {eventText('save')}
          </KitButton>
        </footer>
        {refused && <p role="alert">{monthText('notSaved')}</p>}
      </div>
    </KitSheet>
  )
}

/** The field is also left when the dialog closes: that must not open it again. */
function changeTime(time: string): void {
  // The draft is read from the store at this moment and not from a render. After closing it is
  // null and nothing is set, and while the dialog is open, fields that changed in the meantime are
  // not overwritten by older ones.
  const { draft } = monthEventDraftStore.getState()
  if (draft) setMonthEventDraft({ ...draft, time })
}

function Field({ name, children }: { name: string; children: ReactNode }) {
  // The visible name is hidden from screen readers because the controls inside carry the same
  // words as their own labels, and it would be read twice.
  return (
    <div className="me-field">
      <span aria-hidden>{name}</span>
      {children}
    </div>
  )
}
