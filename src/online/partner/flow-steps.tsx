// The three screens of the flow: what the plan is, what is shared, and when to begin.
import { type ReactNode, useState } from 'react'
import { daysFrom } from '../../core/calendar/day-key.ts'
import { partnerStartSummary, type StartRange } from '../../core/partner/pack.ts'
import { partnerItemTypes } from '../../core/partner/plan.ts'
import { PARTNER_START_TEXTS as START, PARTNER_TEXTS as TEXTS, partnerConsentTexts } from '../../core/partner/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { dayFieldText } from '../../core/calendar/typed-day.ts'
import { MonthCalendarPicker } from '../../ui/controls/month-calendar.tsx'
import type { PartnerFlow } from './flow-store.ts'
import { flowClose, flowConnect, flowPickStart, flowStart, flowStartMake } from './flow.ts'

interface StepProps {
  readonly flow: PartnerFlow
}

/**
 * A closed plan can still be read: `go` becomes null, which removes the start button, and a status
 * line takes its place in the text.
 */
export function IntroStep({ flow: { info, closed, busy, said } }: StepProps) {
  const { name } = info.partner
  return (
    <Screen busy={busy} said={said} go={closed ? null : TEXTS.start} onGo={flowStart} leave={TEXTS.close}>
      <span className="pf-tag">{TEXTS.introOf(name)}</span>
      <h1>{info.title}</h1>
      <p className="pf-exam">{TEXTS.exam(info.examDate)}</p>
      <p className="pf-soft">{TEXTS.period(info.startDate, info.examDate)}</p>
      <p>{TEXTS.about(name)}</p>
      <List
        head={TEXTS.inside}
        lines={TEXTS.insideList(name, partnerItemTypes(info.plan), daysFrom(info.startDate, info.examDate))}
      />
      {closed && <Status>{TEXTS.closed}</Status>}
    </Screen>
  )
}

/**
 * Agreeing calls `flowConnect`. The other button has words of its own for this step, but closes
 * the flow as on the other screens.
 */
export function ConsentStep({ flow: { info, busy, said } }: StepProps) {
  const texts = partnerConsentTexts(info.partner.name)
  return (
    <Screen busy={busy} said={said} go={texts.ok} onGo={flowConnect} leave={texts.later}>
      <h1>{texts.title}</h1>
      <p>{texts.body}</p>
      <List head={texts.sendHead} lines={texts.send} />
      <List head={texts.getHead} lines={texts.get} />
      <p className="pf-soft small">{texts.foot}</p>
    </Screen>
  )
}

/**
 * Shows nothing until the flow has its plan. The chosen day lives in the flow, not here, so the
 * summary and the calendar follow the same value.
 */
export function StartStep({ flow: { plan, range, start, busy, said } }: StepProps) {
  if (!plan) return null
  // The later of the chosen day and the plan's own first day; day keys compare as text in the
  // order of the calendar. With a plan from 2026-03-01, a start of 2026-03-05 stands, while
  // 2026-02-27 or null gives 2026-03-01.
  const first = start && start > plan.startDate ? start : plan.startDate
  const { days, packed } = partnerStartSummary(plan, first)
  // Three cases follow from the range. With `min` before `max` the user may choose; with both
  // equal only `range.def` is offered; without a range the text says that it is late.
  const choice = range && range.min < range.max
  return (
    <Screen busy={busy} said={said} go={busy ? TEXTS.making : TEXTS.make} onGo={flowStartMake} leave={TEXTS.close}>
      <h1>{choice ? START.title : START.fixedTitle}</h1>
      <p className="pf-soft">{(choice ? START.sub : START.fixedSub)(plan.examDate)}</p>
      {choice ? (
        <StartChoice range={range} chosen={start ?? range.def} />
      ) : (
        <Status>{range ? START.only(range.def) : START.late}</Status>
      )}
      <div className="pf-summary" aria-live="polite">
        <strong>{START.summary(first, plan.examDate, days)}</strong>
        {packed && <span>{START.packed}</span>}
      </div>
    </Screen>
  )
}

/**
 * Offers the usual day or a calendar. `chosen` comes from the flow, and only the wish to see the
 * calendar is kept here.
 */
function StartChoice({ range, chosen }: { range: StartRange; chosen: DayKey }) {
  const [asked, setAsked] = useState(false)
  // Pressing the second option opens the calendar before another day is chosen, which is what
  // `asked` remembers. A day other than the usual one keeps it open even without that, for
  // instance after the screen is mounted anew.
  const picking = asked || chosen !== range.def
  // Both steps are needed: with `asked` cleared alone, another chosen day would keep the calendar
  // open, and with the day alone reset, `asked` would.
  function takeUsual() {
    setAsked(false)
    flowPickStart(range.def)
  }
  return (
    <div className="pf-choices">
      <button type="button" className="pf-option" aria-pressed={!picking} onClick={takeUsual}>
        {range.def === todayKey() ? START.today : START.planned}
        <span>{START.short(range.def)}</span>
      </button>
      <button type="button" className="pf-option" aria-pressed={picking} onClick={() => setAsked(true)}>
        {START.pick}
        {picking && <span>{START.short(chosen)}</span>}
      </button>
      {picking && (
        <>
          <div className="pf-option pf-month">
            <MonthCalendarPicker
              value={chosen}
              accent="var(--pf-brown)"
              dayOf={(day) => ({ off: (day < range.min || day > range.max) && dayFieldText('outside') })}
              onChange={flowPickStart}
            />
          </div>
          <p className="pf-soft small">{START.range(range.max)}</p>
        </>
      )}
    </div>
  )
}

/**
 * `busy` and `said` come straight from the flow, so each step shows its waiting and its message in
 * the same way. A null `go` leaves out the first button.
 */
interface ScreenProps extends Pick<PartnerFlow, 'busy' | 'said'> {
  /** The words on the two buttons. */
  readonly go: string | null
  readonly leave: string
  readonly onGo: () => Promise<void>
  readonly children: ReactNode
}

/**
 * The frame of all three steps. Both buttons are disabled while the flow is busy, so a request can
 * neither be sent twice nor be left by a button. The message stands outside the body and is
 * announced as an alert.
 */
const Screen = ({ busy, said, go, leave, onGo, children }: ScreenProps) => (
  <>
    <div className="pf-body">{children}</div>
    {said && (
      <p className="pf-said" role="alert">
        {said}
      </p>
    )}
    <div className="pf-actions">
      {go !== null && (
        <button type="button" className="pf-button primary" disabled={busy} onClick={() => void onGo()}>
          {go}
        </button>
      )}
      <button type="button" className="pf-button" disabled={busy} onClick={flowClose}>
        {leave}
      </button>
    </div>
  </>
)

/**
 * Each line is its own key, so the lines of one list must differ from each other.
 */
const List = ({ head, lines }: { head: string; lines: readonly string[] }) => (
  <section className="pf-list">
    <h2>{head}</h2>
    <ul>
      {lines.map((line) => (
        <li key={line}>{line}</li>
      ))}
    </ul>
  </section>
)

/**
 * Takes plain text only. `role="status"` has it announced politely, unlike the alert that `Screen`
 * uses for `said`.
 */
const Status = ({ children }: { children: string }) => (
  <p className="pf-status" role="status">
    {children}
  </p>
)
