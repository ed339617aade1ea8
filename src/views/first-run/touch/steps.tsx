// The faces of the touch forms' first run. They show what they are given and decide nothing.
import { type ReactNode, useState } from 'react'
import { addDays, dayStartIso, formatDayKey, mondayOf } from '../../../core/calendar/local-dates.ts'
import { periodChoiceTitle, periodEndFor } from '../../../core/calendar/period-choices.ts'
import { periodOf } from '../../../core/calendar/period.ts'
import { demoToday, draftValid, type FirstRunDraft, firstRunDraftName } from '../../../core/first-run/draft.ts'
import {
  FIRST_RUN_STEP_INFO,
  firstRunCurrentBook,
  type FirstRunShelf,
  hasSample,
  userBooksOf,
} from '../../../core/first-run/steps.ts'
import { readyText, type ReadyVariant, welcomeText as text } from '../../../core/first-run/texts.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { makeSampleWeeks } from '../../../core/samples/sample-weeks.ts'
import { plannerPeriodLabel } from '../../../core/texts/planner-period.ts'
import { translate } from '../../../core/texts/translate.ts'
import { BookMiniature } from '../../../paper/cover/book-miniature.tsx'
import { GroupedCoverColorPicker } from '../../../paper/cover/cover-colours.tsx'
import { PlannerMiniature } from '../../../paper/cover/planner-miniature.tsx'
import { PageThumb } from '../../../paper/page-thumb.tsx'
import { memoryPlannerStore } from '../../../store/composition/memory-store.ts'
import { tourQaParams } from '../../../store/tours/qa.ts'
import { DateChip, dateChipWords } from '../../../ui/controls/dates.tsx'
import { Switch } from '../../../ui/controls/switches.tsx'
import { Icon, type IconName } from '../../../ui/icons/icon.tsx'
import { isEnterKey } from '../../../ui/input/composition.ts'
import { deviceStore, useDeviceKind } from '../../../ui/state/device.ts'
import { Binding } from '../../onboarding/kit/bound-sheet.tsx'
import { Greeting } from '../../onboarding/kit/greeting.tsx'
import { handTextStyle, Marked, SectionLabel } from '../../onboarding/kit/lettering.tsx'

/**
 * Builds a planner that lives in memory, so the welcome page has something to show without
 * touching the person's shelf. It starts six weeks before this week's Monday: on Wednesday
 * 2026-03-18 that Monday is 03-16, and 42 days earlier is 2026-02-02.
 */
function previewPlanner() {
  const now = new Date()
  const start = dayStartIso(addDays(mondayOf(now), -42))
  const book = { id: 'first-run-preview', name: 'Quillmoor', start, created: start, cover: 0 }
  return { store: memoryPlannerStore(book, makeSampleWeeks(now)), day: formatDayKey(demoToday(now)) }
}

export function WelcomeStep({ wide }: { wide: boolean }) {
  // The function is passed, not called, so React runs it once per mount; with a call, each render
  // would build another store.
  const [preview] = useState(previewPlanner)
  // 330 and 236 are heights, and the width follows from the proportions of the daily page. A page
  // twice as high as wide would come out at 165 and 118.
  const width = ((wide ? 330 : 236) * PAGE_DESIGN_SIZE.daily.width) / PAGE_DESIGN_SIZE.daily.height
  return (
    <div className="qm-fr-welcome">
      <Greeting tagline={text('taglineTouch')} lead={text('leadTouch')} compact={!wide} />
      <div className="qm-fr-page" aria-hidden>
        <PageThumb {...preview} width={width} eager />
        <Binding kind="daily" width={width} holes={false} />
      </div>
    </div>
  )
}

/**
 * Above 14 characters the headline gets the class for long ones. '플래너 만들기' has 7 with its space
 * and stays without it.
 */
const Headline = ({ words, step }: { words: string; step: 'planner' | 'ready' }) => (
  <h2 className={`qm-fr-headline ${words.length > 14 ? 'long' : ''}`}>
    <Marked text={words} tint={FIRST_RUN_STEP_INFO[step].tint} />
  </h2>
)

/**
 * The caption is hidden from screen readers because the name input, the date chips and the switch
 * carry translated labels of their own.
 */
const Field = ({ label, children }: { label: string; children: ReactNode }) => (
  <div className="qm-fr-field">
    <div aria-hidden>
      <SectionLabel text={label} size={9.5} />
    </div>
    {children}
  </div>
)

interface FormProps {
  readonly draft: FirstRunDraft
  /**
   * Takes a whole draft and no updater function, so what it is given replaces everything.
   */
  readonly setDraft: (draft: FirstRunDraft) => void
  readonly wide: boolean
  readonly onSubmit: () => void
  /**
   * Shown below the last field; the flow uses the place for its link to sync.
   */
  readonly children: ReactNode
}

/**
 * Holds no state: the draft belongs to the flow, which also decides what a submit leads to. An
 * invalid draft still shows all its fields, with the error under the end date.
 */
export function PlannerFormStep({ draft, setDraft, wide, onSubmit, children }: FormProps) {
  const { name, start, hasEnd, end, cover } = draft
  // Builds on the draft of this render. Two calls within one event would both start from the same
  // draft and the later one would win, so fields that belong together go in one patch, as cover
  // and coloured do below.
  const change = (patch: Partial<FirstRunDraft>) => setDraft({ ...draft, ...patch })
  const valid = draftValid(draft)
  // The set drops a repeated year: 2026-03-01 to 2026-12-31 is captioned '2026', and to 2027-02-28
  // '2026 – 2027'. An end that is not valid is left out, so the cover does not show years that run
  // backwards.
  const years = new Set([start, ...(hasEnd && valid ? [end] : [])].map((day) => day.slice(0, 4)))
  return (
    <div className="qm-fr-form">
      <div>
        <BookMiniature
          cover={cover}
          width={wide ? 150 : 104}
          title={firstRunDraftName(draft)}
          caption={[...years].join(' – ')}
        />
        <p style={handTextStyle(16)}>{text('form.later')}</p>
      </div>
      <div>
        <Headline words={translate('플래너 만들기')} step="planner" />
        <p className="qm-fr-text">{text('form.leadTouch')}</p>
        <Field label="NAME">
          <input
            className="qm-fr-input"
            value={name}
            placeholder={draft.placeholder}
            data-limit={30}
            enterKeyHint="done"
            aria-label={translate('플래너 이름')}
            style={handTextStyle(26)}
            onChange={(event) => change({ name: event.target.value })}
            onKeyDown={(event) => {
              if (!isEnterKey(event)) return
              // On a soft keyboard the key only puts it away.
              const soft = deviceStore.getState().keyboard.visible
              // `soft` has to be read before this, because leaving the field can put the keyboard
              // away.
              event.currentTarget.blur()
              // Goes through the same path as the primary button, which checks the draft again, so
              // Enter cannot send an invalid one.
              if (!soft) onSubmit()
            }}
          />
        </Field>
        <Field label="COVER">
          <GroupedCoverColorPicker value={cover} onChange={(id) => change({ cover: id, coloured: true })} />
        </Field>
        <Field label="START">
          <div className="qm-fr-line">
            <DateChip ariaLabel={translate('시작일')} value={start} onChange={(day) => change({ start: day })} />
            <small>{text('form.firstPage')}</small>
          </div>
        </Field>
        <Field label="END">
          <div className="qm-fr-line">
            {text(hasEnd ? 'strip.stops' : 'form.endless')}
            <Switch on={hasEnd} label={translate('종료일 정하기')} onChange={(on) => change({ hasEnd: on })} />
          </div>
          {hasEnd && (
            <div className="qm-fr-ends">
              <DateChip
                ariaLabel={translate('종료일')}
                value={end}
                min={start}
                onChange={(day) => change({ end: day })}
              />
              <span>
                {(['month3', 'month6', 'year1'] as const).map((id) => (
                  <button
                    key={id}
                    type="button"
                    className="qm-ui qm-fr-chip"
                    aria-pressed={valid && end === periodEndFor(start, id)}
                    onClick={() => change({ end: periodEndFor(start, id) })}
                  >
                    <span>{periodChoiceTitle(id)}</span>
                  </button>
                ))}
              </span>
            </div>
          )}
          {!valid && (
            <p className="qm-fr-error" role="alert">
              {translate('종료일은 시작일과 같거나 그 뒤여야 해요')}
            </p>
          )}
        </Field>
        {children}
      </div>
    </div>
  )
}

/**
 * A planner without an end is described by its first day, one with an end by its whole period.
 * `more` counts the planners beside this one, and at 0 the addition is left out.
 */
function PlannerCard({ book, more = 0 }: { book: BookEntry; more?: number }) {
  const { start, end } = periodOf(book)
  return (
    <div className="qm-fr-book" data-testid="first-run-book">
      <PlannerMiniature book={book} width={52} ribbon />
      <div>
        <small>MY PLANNER</small>
        <p style={handTextStyle(26)}>{book.name}</p>
        {end ? plannerPeriodLabel(book) : text('own.from', { date: dateChipWords(start) })}
        {more > 0 && ` · ${text('ready.more', { n: more })}`}
      </div>
    </div>
  )
}

/**
 * The non-null assertion leans on the flow, which shows this face only when the shelf holds a
 * planner that is no sample. Shown with an empty shelf, it would have no book to hand on.
 */
export const ExistingPlannerStep = ({ shelf, onCompose }: { shelf: FirstRunShelf; onCompose: () => void }) => (
  <>
    <Headline words={translate('내 플래너')} step="planner" />
    <p className="qm-fr-text">{text('own.leadTouch')}</p>
    <PlannerCard book={firstRunCurrentBook(shelf)!} />
    <button type="button" className="qm-ui paper-quiet qm-fr-quiet qm-fr-link" onClick={onCompose}>
      <Icon name="plus" font={12} weight="semibold" />
      {text('own.anotherTouch')}
    </button>
  </>
)

/**
 * Pairs of icon and text id. `as const` keeps the ids literal for the call of `text`, and
 * `satisfies` checks the icon names without widening them.
 */
const tips = {
  phone: [
    ['zoomIn', 'tip.phone.tap'],
    ['hand', 'tip.phone.swipe'],
    ['highlighter', 'tip.phone.paint'],
  ],
  tablet: [
    ['stylus', 'tip.tablet.pen'],
    ['hand', 'tip.tablet.corner'],
    ['rotate', 'tip.tablet.spread'],
  ],
  sync: [['sync', 'tip.sync']],
} as const satisfies Record<string, readonly (readonly [IconName, string])[]>

/** For a last page that was asked for by name, without a planner having been made. */
function qaPlanner(): BookEntry | null {
  const start = dayStartIso(new Date())
  return tourQaParams().firstRunStep && { id: 'qa', name: translate('내 플래너'), start, created: start, cover: 0 }
}

interface ReadyProps {
  readonly shelf: FirstRunShelf
  /**
   * The flow passes 'waitedOut' in place of 'waiting' once the wait is over, and that alone brings
   * up the keep-waiting button.
   */
  readonly variant: ReadyVariant
  readonly tourNext: boolean
  readonly onKeepWaiting: () => void
}

/**
 * The variant picks the words by key: 'joined' reads 'joined.title' and 'joined.body'. It also
 * decides whether a planner, the count of others and the sync tip are shown.
 */
export function ReadyStep({ shelf, variant, tourNext, onKeepWaiting }: ReadyProps) {
  // Any kind of device other than a phone gets the tablet tips.
  const device = useDeviceKind() === 'phone' ? 'phone' : 'tablet'
  // The prefix covers both 'waiting' and 'waitedOut', where no planner has come yet. In the other
  // cases the shelf goes first, and the QA entry steps in only if it has none.
  const book = variant.startsWith('wait') ? null : (firstRunCurrentBook(shelf) ?? qaPlanner())
  // Only planners that came through the group are counted: with three of one's own after a join
  // the card adds 2, while after 'created' it adds nothing, however many there are.
  const synced = variant === 'joined' || variant === 'restored'
  return (
    <div className="qm-fr-ready" data-testid="first-run-ready" data-variant={variant}>
      <Headline words={readyText(`${variant}.title`)} step="ready" />
      <p className="qm-fr-text" role="status">
        {readyText(`${variant}.body`)}
      </p>
      {variant === 'waitedOut' && (
        <button type="button" className="qm-ui paper-quiet qm-fr-quiet qm-fr-link" onClick={onKeepWaiting}>
          {text('ready.keepWaiting')}
        </button>
      )}
      {book && <PlannerCard book={book} more={synced ? userBooksOf(shelf).length - 1 : 0} />}
      <ul>
        {[...tips[device], ...(synced ? tips.sync : [])].map(([icon, id]) => (
          <li key={id} className="qm-fr-text">
            <Icon name={icon} font={15} weight="semibold" />
            {text(id)}
          </li>
        ))}
      </ul>
      {hasSample(shelf) && (
        <p className="qm-fr-sample" style={handTextStyle(20)}>
          {text('ready.sample')}
        </p>
      )}
      <small>{text(tourNext ? 'ready.tourNext' : 'ready.againTouch')}</small>
    </div>
  )
}
