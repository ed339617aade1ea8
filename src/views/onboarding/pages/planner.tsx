// The second page of the welcome: the form for a planner, or the planner that is there already.
import type { CSSProperties, ReactNode } from 'react'
import { isDayKey } from '../../../core/calendar/day-key.ts'
import { formatDateWithWeekday } from '../../../core/calendar/date-texts.ts'
import { formatDayKey, parseDayKey } from '../../../core/calendar/local-dates.ts'
import { periodChoiceTitle, periodEndFor } from '../../../core/calendar/period-choices.ts'
import { periodOf } from '../../../core/calendar/period.ts'
import {
  draftEnd,
  draftValid,
  type FirstRunDraft,
  firstRunDraftName,
  plannerLengthText,
  withStart,
} from '../../../core/first-run/draft.ts'
import { firstRunCurrentBook, hasSample, noUserBooks } from '../../../core/first-run/steps.ts'
import { welcomeText as text } from '../../../core/first-run/texts.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import type { BookEntry, DayKey } from '../../../core/records/types.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { translate } from '../../../core/texts/translate.ts'
import { FlatCoverColorPicker } from '../../../paper/cover/cover-colours.tsx'
import { FlatDateChip } from '../../../ui/controls/dates.tsx'
import { FlatSwitch } from '../../../ui/controls/switches.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { handTextStyle } from '../kit/lettering.tsx'
import { BookCover, MiniCover } from '../kit/things.tsx'
import { PeriodStrip } from '../pictures/period-strip.tsx'
import { HandHeadline, type PageProps, SyncJoinLink } from './parts.tsx'

/** What stands on the cover of a planner, made or not. */
export const coverOfBook = (book: BookEntry) => ({
  name: book.name,
  cover: book.cover,
  period: plannerPeriodLabel(book),
})

/**
 * The draft keeps an `end` even while its switch is off, so `end` is spread in only when `hasEnd`
 * is true. Without that test the cover would show a last day that the form says is not set.
 */
export const coverOfDraft = (draft: FirstRunDraft) => ({
  name: firstRunDraftName(draft),
  cover: draft.cover,
  period: plannerPeriodLabel({ start: draft.start, ...(draft.hasEnd && { end: draft.end }) }),
})

/**
 * One value, `book`, decides the cover, the hint below it and the right-hand side together, so the
 * three cannot disagree. The link for joining needs both a `join` action and a shelf without
 * planners of the user's own.
 */
export function OnboardingPlannerPage(page: PageProps) {
  const { state, shelf, actions } = page
  // The mode 'create' goes before the shelf: the form shows even when a planner is there already.
  // In other modes a shelf without a current planner leads to the form as well.
  const book = state.plannerMode === 'create' ? null : firstRunCurrentBook(shelf)
  return (
    <div className="ob-planner">
      <div>
        {book ? <BookCover book={book} tilt={-2} /> : <MiniCover {...coverOfDraft(state.draft)} tilt={-2} />}
        <p className="ob-hint" style={handTextStyle(16)}>
          {text(book ? 'form.switch' : 'form.later')}
        </p>
        {actions.join && noUserBooks(shelf) && <SyncJoinLink stacked onClick={actions.join} />}
      </div>
      {book ? <ExistingPlannerSummary book={book} {...page} /> : <NewPlannerForm {...page} />}
    </div>
  )
}

/**
 * A controlled form: it keeps nothing itself, and each edit sends a whole new draft to `setDraft`,
 * which has to come back as a prop before the fields show it. The start goes through `withStart`
 * instead of `change`, so what a new start means for the rest of the draft is settled in one
 * place. `draftValid` runs on each render, so the error comes and goes with the dates.
 */
function NewPlannerForm({ state: { draft }, shelf, actions: { setDraft }, now }: PageProps) {
  // The patch is laid over the draft of this render. Two calls in one event would both start from
  // that same draft and the second would drop the first one's field, so fields that change
  // together belong in one patch, as `cover` and `coloured` do.
  const change = (patch: Partial<FirstRunDraft>) => setDraft({ ...draft, ...patch })
  // A day key like `draft.start`, so the two can be compared directly: the chip for today is left
  // out once the start is today already.
  const today = formatDayKey(new Date(now))
  return (
    <div className="ob-form" style={{ '--kit-accent': paletteColour(draft.cover).accent } as CSSProperties}>
      <HandHeadline
        words={text(noUserBooks(shelf) ? 'form.first' : 'form.another')}
        step="planner"
        size={32}
        room={430}
      />
      <p className="ob-lead">{text('form.lead')}</p>
      <FormRow label={translate('이름')}>
        <input
          className="ob-name"
          value={draft.name}
          placeholder={draft.placeholder}
          data-limit={60}
          spellCheck={false}
          aria-label={translate('플래너 이름')}
          title={text('form.nameHelp')}
          style={handTextStyle(23)}
          onChange={(event) => change({ name: event.target.value })}
        />
        <KitIcon name="pencil" size={13} />
      </FormRow>
      <FormRow label={translate('시작일')} required>
        <DateField title={text('form.start')} value={draft.start} onChange={(day) => setDraft(withStart(draft, day))} />
        {draft.start !== today && <Chip title={translate('오늘')} onClick={() => setDraft(withStart(draft, today))} />}
      </FormRow>
      <FormRow label={translate('종료일')}>
        <span className="ob-switch" title={text('form.endHelp')}>
          <FlatSwitch on={draft.hasEnd} label={translate('종료일 정하기')} onChange={(hasEnd) => change({ hasEnd })} />
        </span>
        {draft.hasEnd ? (
          <>
            <DateField
              title={text('form.end')}
              value={draft.end}
              min={draft.start}
              onChange={(end) => change({ end })}
            />
            {(['month3', 'month6', 'year1'] as const).map((id) => (
              <Chip
                key={id}
                title={periodChoiceTitle(id)}
                onClick={() => change({ end: periodEndFor(draft.start, id) })}
              />
            ))}
          </>
        ) : (
          <span className="ob-hint" style={handTextStyle(18)}>
            {translate('정하지 않음 — 계속 넘어가요')}
          </span>
        )}
      </FormRow>
      <FormRow label={translate('표지')}>
        <FlatCoverColorPicker value={draft.cover} onChange={(cover) => change({ cover, coloured: true })} />
      </FormRow>
      {!draftValid(draft) && (
        <p className="ob-error" role="alert">
          <KitIcon name="warningFill" size={13} />
          {translate('종료일은 시작일과 같거나 그 뒤여야 해요')}
        </p>
      )}
      <PeriodStrip start={draft.start} end={draftEnd(draft)} cover={draft.cover} />
    </div>
  )
}

/**
 * Shows the planner without letting it be edited; the one action here is to compose another. The
 * row about the shelf appears from two books on, and its number counts all of `shelf.books`, not
 * just the ones `userBooksOf` would give. An open period reaches the strip as null, because
 * `period.end` is then undefined.
 */
function ExistingPlannerSummary({ book, state, shelf, actions }: PageProps & { book: BookEntry }) {
  // True only for the planner whose id the welcome noted in `createdId`; it changes the headline
  // as well as the lead.
  const made = state.createdId === book.id
  // The order matters: a planner that was just made and is also the open one gets 'own.madeLead'.
  // With `createdId` empty, the same planner reads 'own.openLead' while its id equals `activeId`,
  // and 'own.shelvedLead' otherwise.
  const lead = made ? 'own.madeLead' : book.id === shelf.activeId ? 'own.openLead' : 'own.shelvedLead'
  const period = periodOf(book)
  return (
    <div className="ob-form">
      <HandHeadline words={text(made ? 'own.made' : 'own.has')} step="planner" size={32} room={430} />
      <p className="ob-lead">{text(lead, { name: book.name })}</p>
      <FormRow label={translate('이름')}>
        <span className="ob-cut" style={handTextStyle(23)}>
          {book.name}
        </span>
      </FormRow>
      <FormRow label={text('own.period')}>
        <span style={handTextStyle(18)}>{plannerPeriodLabel(book)}</span>
        <small>{plannerLengthText(period)}</small>
      </FormRow>
      {shelf.books.length > 1 && (
        <FormRow label={text('own.shelf')}>
          <span style={handTextStyle(18)}>{text('own.count', { n: shelf.books.length })}</span>
          <small>{text(hasSample(shelf) ? 'own.manageWithSample' : 'own.manage')}</small>
        </FormRow>
      )}
      <PeriodStrip start={period.start} end={period.end ?? null} cover={book.cover} />
      <button type="button" className="qm-ui paper-quiet ob-outline" onClick={actions.composeAnother}>
        <KitIcon name="plus" size={12} />
        {text('own.another')}
      </button>
    </div>
  )
}

/**
 * `required` only prints the small word beside the label and checks nothing. The label is plain
 * bold text that is not tied to a control, which is why the fields inside carry names of their own
 * for screen readers.
 */
const FormRow = ({ label, required, children }: { label: string; required?: boolean; children: ReactNode }) => (
  <div className="ob-row">
    <b>
      {label}
      {required && <sup>{translate('필수')}</sup>}
    </b>
    {children}
  </div>
)

/**
 * `title` becomes the spoken name of the chip, while the tooltip is a fixed help text. A picked
 * day goes on only if it is a real day key and not before `min`; otherwise nothing is called and
 * the old value stays. That test compares keys as strings, so it relies on their sorting in the
 * order of the dates.
 */
function DateField({
  title,
  value,
  min,
  onChange,
}: {
  title: string
  value: DayKey
  /**
   * Passed on to the chip as well, but only when given, so that the property is absent rather than
   * undefined. The form sets it for the end, to the draft's start.
   */
  min?: DayKey
  onChange: (day: DayKey) => void
}) {
  // When the key can't be parsed, the chip shows the raw key in place of a date with its weekday.
  const date = parseDayKey(value)
  return (
    <span className="ob-date" title={text('form.dateHelp')}>
      <FlatDateChip
        ariaLabel={title}
        value={value}
        words={date ? formatDateWithWeekday(date, false) : value}
        {...(min && { min })}
        style={handTextStyle(18)}
        onChange={(day) => isDayKey(day) && day >= (min ?? '') && onChange(day)}
      />
    </span>
  )
}

const Chip = ({ title, onClick }: { title: string; onClick: () => void }) => (
  <button type="button" className="qm-ui paper-quiet ob-chip" onClick={onClick}>
    {title}
  </button>
)
