// What stands around every step of the wizard: the bars above, the choices so far at the side, and the buttons below.
import { useEffect } from 'react'
import { createPortal } from 'react-dom'
import { formatYmd } from '../../../core/calendar/date-texts.ts'
import { civilOfKey } from '../../../core/calendar/day-key.ts'
import type { WeekStartNumber } from '../../../core/calendar/weeks.ts'
import { pageKindName } from '../../../core/page-plan/kind-names.ts'
import { insertKindAt } from '../../../core/page-plan/page-plan.ts'
import { daysSummary, insertCardName, wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { LAYERS } from '../../../ui/look/layers.ts'
import { overlayPlace } from '../../../ui/overlays/floating.tsx'
import { WIZARD_STEPS, type WizardStep } from '../../../ui/state/composer.ts'
import { useFirstWeekday, useSession, useWizard } from './context.ts'
import { fieldsValid } from './finish.ts'
import type { WizardSession } from './session.ts'
import './wizard.css'

const TOAST_MS = 3500

type BarStep = Exclude<WizardStep, 'calendar'>
/**
 * The calendar step gets no bar and no line at the side, so the numbers stay the same whether or
 * not it is offered.
 */
const BAR_STEPS = WIZARD_STEPS.filter((step) => step !== 'calendar')

export const CloseButton = ({ onClick }: { onClick: () => void }) => (
  <button type="button" className="qm-ui wz-close" aria-label={wizardText('close')} onClick={onClick}>
    <KitIcon name="xmark" size={13} />
  </button>
)

export function TopBand({ phone, onClose }: { phone: boolean; onClose: () => void }) {
  const session = useSession()
  const shown = useWizard(({ step }) => step)
  const { steps } = session
  return (
    <header className="wz-top">
      <CloseButton onClick={onClose} />
      <div className="wz-bars">
        {BAR_STEPS.map((step, at) => {
          // Done means lying before the shown step, visited or not. On the calendar step the bars
          // up to the cover are done and none is current, because no bar equals the shown step.
          const look = `wz-bar ${steps.indexOf(step) < steps.indexOf(shown) ? 'done' : ''}`
          const current = step === shown ? 'step' : undefined
          // On a phone the bars only show progress; moving is left to the footer.
          if (phone) return <span key={step} className={look} aria-current={current} />
          return (
            <button
              key={step}
              type="button"
              className={`qm-ui ${look}`}
              aria-current={current}
              disabled={!session.canShow(step)}
              onClick={() => session.set({ step })}
            >
              {at + 1} <span>{wizardText(`step.${step}`)}</span>
            </button>
          )
        })}
      </div>
      {phone && (
        <span className="wz-count">
          {steps.indexOf(shown) + 1} / {steps.length}
        </span>
      )}
    </header>
  )
}

export function StepHead() {
  const { steps, isEditing } = useSession()
  const step = useWizard((state) => state.step)
  // Only these three steps have a separate line for editing, and only the preview has a separate
  // title. Another step added here needs its own text under the key ending in Edit.
  const hasOwnEditText = step === 'preview' || step === 'week' || step === 'month'
  return (
    <div className="wz-head">
      <span>STEP {steps.indexOf(step) + 1}</span>
      <h1>{wizardText(isEditing && step === 'preview' ? 'title.previewEdit' : `title.${step}`)}</h1>
      <p>{wizardText(isEditing && hasOwnEditText ? `sub.${step}Edit` : `sub.${step}`)}</p>
    </div>
  )
}

function summaryOf(step: BarStep, { now, first, isEditing }: WizardSession, weekStart: WeekStartNumber): string {
  const { template, plan, fields, coverExt, penSet } = now
  // Drops empty and false parts, so optional ones can be passed as they are. Two parts give 'a ·
  // b', none gives '—'.
  const joined = (parts: readonly (string | false | undefined)[]) => parts.filter(Boolean).join(' · ') || '—'
  switch (step) {
    case 'start':
      // Editing shows the name that the planner began with, not the one being typed; that one
      // appears on the line of the cover.
      if (isEditing) return first.fields.name
      return wizardText(template && template !== 'blank' ? `tpl.${template}` : 'sideBlank')
    case 'days':
      return daysSummary(plan, weekStart)
    case 'week':
      return wizardText(`w.${plan.w}`)
    case 'month':
      return wizardText(`m.${plan.m}`)
    case 'inserts':
      return joined(
        plan.inserts.map(({ card, place }) =>
          card === 'ledger' ? pageKindName(insertKindAt(card, place)) : insertCardName(card),
        ),
      )
    case 'cover': {
      // A start that cannot be read as a date gives nothing here and is left out of the line.
      const start = civilOfKey(fields.start)
      // Counts as decorated once the cover part of the ext holds at least one entry; a chosen
      // colour alone is not looked at.
      const decorated = Object.keys(coverExt.cover ?? {}).length > 0
      return joined([
        fields.name.trim() || '—',
        start ? formatYmd(...start) : '',
        decorated && wizardText('sideDecorated'),
        penSet?.name,
      ])
    }
    case 'preview':
      return wizardText(isEditing ? 'sidePreviewEdit' : 'sidePreview')
  }
}

export function SidePanel() {
  const session = useSession()
  // Takes the whole state on purpose: the summaries read session.now, and the session stays the
  // same object, so without this subscription they would not follow a change of name or plan.
  const { step: shown } = useWizard((state) => state)
  const weekStart = useFirstWeekday()
  return (
    <aside className="wz-side">
      <h2>{wizardText(session.isEditing ? 'pickedEdit' : 'picked')}</h2>
      {BAR_STEPS.map((step, at) => (
        <button
          key={step}
          type="button"
          className="qm-ui wz-pick"
          aria-current={step === shown ? 'step' : undefined}
          disabled={!session.canShow(step)}
          onClick={() => session.set({ step })}
        >
          <i>{at + 1}</i>
          <small>{wizardText(`step.${step}`)}</small>
          <span>{summaryOf(step, session, weekStart)}</span>
        </button>
      ))}
      <p>{wizardText(session.isEditing ? 'changedFromToday' : 'pickedHint')}</p>
    </aside>
  )
}

/**
 * The buttons only report a direction, 1 or -1; the caller decides what going on means, also on
 * the last step. The back button is missing where neighbour finds nothing, as on the days step
 * while editing, since the start cannot be shown then.
 */
export function Footer({ phone, onGo }: { phone: boolean; onGo: (way: 1 | -1) => void }) {
  const session = useSession()
  const { step, toast, busy, fields } = useWizard((state) => state)
  const weekStart = useFirstWeekday()
  // Each call of say makes a new toast record, so the same words run this effect again and get
  // their full time. The cleanup stops the earlier timer, which would otherwise take the newer
  // toast away too soon.
  useEffect(() => {
    if (!toast) return
    const timer = setTimeout(() => session.set({ toast: null }), TOAST_MS)
    return () => clearTimeout(timer)
  }, [session, toast])
  // Missing fields block the button only on the preview. Earlier steps can be passed without a
  // name, and finishWizard checks the fields once more.
  const isLast = step === 'preview'
  return (
    <footer className="wz-foot">
      {session.neighbour(-1) && (
        <button type="button" className="qm-ui wz-button" onClick={() => onGo(-1)}>
          <KitIcon name="chevronLeft" size={13} />
          {wizardText('back')}
        </button>
      )}
      <p role="status" className={toast ? 'warning' : ''}>
        {!phone && (toast?.text ?? (step !== 'calendar' && summaryOf(step, session, weekStart)))}
      </p>
      <button
        type="button"
        className="qm-ui wz-button primary"
        disabled={busy || (isLast && !fieldsValid(fields))}
        onClick={() => onGo(1)}
      >
        {wizardText(!isLast ? 'next' : session.isEditing ? 'save' : 'create')}
        {!isLast && <KitIcon name="chevronRight" size={13} />}
      </button>
      {/* Over the sheet whose pick was refused. */}
      {phone &&
        toast &&
        createPortal(
          <p className="wz-toast" role="status" style={{ zIndex: LAYERS.question }}>
            {toast.text}
          </p>,
          overlayPlace(),
        )}
    </footer>
  )
}
