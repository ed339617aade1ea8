// The steps that choose how weeks and months look.
import type { ReactNode } from 'react'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { MONTHLY_LOOKS, WEEKLY_LOOKS } from '../../../core/page-plan/looks.ts'
import { usesLedger } from '../../../core/page-plan/plan-days.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { type Look, lookPreview } from '../../../core/samples/previews/looks.ts'
import { PageThumb, thumbHeight } from '../../../paper/page-thumb.tsx'
import { type StepRoom, useSession, useWizard } from '../wizard/context.ts'
import { Radios } from '../../../ui/controls/radios.tsx'
import { columnWidth, OptionCard } from './parts.tsx'
import { useLaterPreview } from './previews.ts'

/**
 * Two steps, one for weeks and one for months, offer looks as cards; a pick replaces one field of
 * the plan and carries the others along. The ledger look is offered only to a plan that uses the
 * ledger. A card is on when the plan has its look, while its hint tells whether the planner
 * already uses that look, so the two marks can be on different cards. Both steps share the grid
 * and the measures below, and their pictures are filled in as the previews get built.
 */
export function WeekLookStep(room: StepRoom) {
  const session = useSession()
  const plan = useWizard((state) => state.plan)
  const used = useUsedPlan()
  return (
    <Looks room={room} title={wizardText('weekly')}>
      {WEEKLY_LOOKS.filter((w) => w !== 'ledger' || usesLedger(plan)).map((w) => (
        <OptionCard
          key={w}
          name={wizardText(`w.${w}`)}
          hint={hintOf(wizardText(`wHint.${w}`), w === used?.w)}
          on={w === plan.w}
          onPick={() => session.setPlan({ ...plan, w })}
        >
          {w === 'none' ? (
            <p aria-hidden className="wz-no-page" style={{ height: thumbHeight('weekly', thumbWidth(room)) }}>
              {wizardText('noWeekly')}
            </p>
          ) : (
            <LookPages look={{ w }} width={thumbWidth(room)} />
          )}
        </OptionCard>
      ))}
    </Looks>
  )
}

/**
 * Below the cards the ledger look has choices of its own: mv, and mc while mv is 'two'. Picking
 * another look does not clear them here, since the whole plan is spread into the new one.
 */
export function MonthLookStep(room: StepRoom) {
  const session = useSession()
  const plan = useWizard((state) => state.plan)
  const used = useUsedPlan()
  // Values for a plan that has none yet. They are shown as selected but get into the plan only
  // when picked.
  const { mv = 'two', mc = 'sched' } = plan
  return (
    <>
      <Looks room={room} title={wizardText('monthly')}>
        {MONTHLY_LOOKS.filter((m) => m !== 'ledger' || usesLedger(plan)).map((m) => (
          <OptionCard
            key={m}
            name={wizardText(`m.${m}`)}
            hint={hintOf(wizardText(`mHint.${m}`), m === used?.m)}
            on={m === plan.m}
            onPick={() => session.setPlan({ ...plan, m })}
          >
            <LookPages look={{ m }} width={thumbWidth(room)} />
          </OptionCard>
        ))}
      </Looks>
      {plan.m === 'ledger' && (
        <div className="wz-below">
          <Radios
            className="wz-pills"
            label={wizardText('m.ledger')}
            options={['two', 'sum'] as const}
            value={mv}
            draw={(id) => wizardText(`mv.${id}`)}
            onPick={(id) => session.setPlan({ ...plan, mv: id })}
          />
          {mv === 'two' && (
            <Radios
              className="wz-pills"
              label={wizardText('mv.two')}
              options={['sched', 'amt'] as const}
              value={mc}
              draw={(id) => ledgerText(id === 'amt' ? 'mcAmt' : 'mcSched')}
              onPick={(id) => session.setPlan({ ...plan, mc: id })}
            />
          )}
        </div>
      )}
    </>
  )
}

const hintOf = (hint: string, isUsed: boolean): string => (isUsed ? wizardText('nowUsed', { hint }) : hint)

/** The plan that the planner has now; a new one has none. */
const useUsedPlan = () => useWizard(({ base }) => base?.from)

const CARD_PADDING = 26
/**
 * Off the phone three columns with their gaps share the width, up to 300 each: 700 gives (700 -
 * 28) / 3 = 224, and from 928 on it is 300. The picture is 26 narrower, so 198 in a card of 224.
 */
const cardWidth = ({ phone, width }: StepRoom) => (phone ? width : Math.min(300, columnWidth(width, 3)))
const thumbWidth = (room: StepRoom) => cardWidth(room) - CARD_PADDING

/**
 * Columns have a fixed width from the same cardWidth that the pictures are measured by, so the
 * room passed here must be the one the steps use for thumbWidth.
 */
function Looks({ room, title, children }: { room: StepRoom; title: string; children: ReactNode }) {
  const { unseen } = useSession()
  return (
    <>
      <h2 className="wz-heading">{title}</h2>
      <div className="wz-grid" style={{ gridTemplateColumns: `repeat(${room.phone ? 1 : 3}, ${cardWidth(room)}px)` }}>
        {children}
      </div>
      {unseen && (
        <p className="wz-note" role="status">
          {unseen}
        </p>
      )}
    </>
  )
}

/** Of a week with two pages the second looks out from behind the first. */
function LookPages({ look, width }: { look: Look; width: number }) {
  // A look has w or m, and the other reads 'undefined' in the key, so a week and a month look of
  // the same name do not share a preview. Until it is built the box is empty but already has its
  // full height, which keeps the cards from jumping. Two pages are drawn at 0.8 of the width each,
  // a single one at the full width.
  const preview = useLaterPreview(`look|${look.w}|${look.m}`, (clock) => lookPreview(look, clock))
  return (
    <div className="wz-look" style={{ width, height: thumbHeight('weekly', width) }}>
      {preview?.pages.map((page, at, { length }) => (
        <PageThumb key={at} store={preview.store} {...page} width={length > 1 ? width * 0.8 : width} />
      ))}
    </div>
  )
}
