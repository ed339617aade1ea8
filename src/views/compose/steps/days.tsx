// The step that gives each weekday its page, or the day off.
import { useState } from 'react'
import type { Rect } from '../../../core/base/rect.ts'
import { isoWeekdayOrder } from '../../../core/calendar/weeks.ts'
import { BASE_FACES } from '../../../core/page-plan/composition.ts'
import { pageKindName } from '../../../core/page-plan/kind-names.ts'
import { nextDayOfWeekday } from '../../../core/page-plan/page-order.ts'
import { isWorkingDay, QUICK_MODES, withDayOff, withFace, withQuickMode } from '../../../core/page-plan/plan-days.ts'
import { weekdayListText, wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { facePreview } from '../../../core/samples/previews/blank-pages.ts'
import { PageThumb } from '../../../paper/page-thumb.tsx'
import { Radios } from '../../../ui/controls/radios.tsx'
import { KitSwitch } from '../../../ui/adaptive.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { PopoverOrSheet } from '../../../ui/overlays/popovers.tsx'
import { type StepRoom, useFirstWeekday, useSession, useWizard } from '../wizard/context.ts'
import { WeekdayName } from './parts.tsx'
import { previewOf } from './previews.ts'

/**
 * Draws the seven weekdays in the order of the reader's week, each with a picture of its page and
 * a button that opens a popover to change it. The step itself keeps just the open weekday and
 * where its button stood; plan and quick mode come from the wizard state, which step and popover
 * each read for themselves. Changes are made as new plans by the helpers and handed to the
 * session. The notes below tell what the session reports about days turned off.
 */
export function DaysStep({ phone, width }: StepRoom) {
  const session = useSession()
  const { plan, quickMode } = useWizard((state) => state)
  // Both serve the notes below the days: a list of weekdays, which may be empty, and a text that
  // is shown as it stands.
  const { weekdays: turnedOff, repeats } = session.turnedOff
  // Null while no popover is open. The rectangle is measured at the press of the button, so it
  // does not follow a later change of the layout.
  const [open, setOpen] = useState<{ weekday: number; anchor: Rect } | null>(null)
  // Seven columns this narrow would not hold the pages' names.
  const inRows = phone || width < 540
  // In columns the 60 goes off before the room is shared by seven, and 6 more off each share. A
  // width of 700 gives (700 - 60) / 7 - 6, about 85; from 886 on it stays at 112.
  const thumb = inRows ? 36 : Math.min(118, (width - 60) / 7) - 6
  return (
    <>
      <Radios
        className="wz-pills"
        label={wizardText('step.days')}
        options={QUICK_MODES}
        value={quickMode}
        draw={(mode) => wizardText(`quick.${mode}`)}
        onPick={(mode) => {
          // The plan is worked out from the mode just picked, since quickMode in this closure is
          // still that of the last render.
          session.set({ quickMode: mode })
          session.tryPlan(withQuickMode(plan, mode))
        }}
      />
      <div className={inRows ? 'wz-day-rows' : 'wz-days'}>
        {isoWeekdayOrder(useFirstWeekday()).map((weekday) => {
          // Weekdays count from 1 and base from 0, so weekday 3 reads base[2]. A day off goes
          // before whatever base holds for that day.
          const off = plan.off.includes(weekday)
          const name = off ? wizardText('offTag') : pageKindName(plan.base[weekday - 1]!)
          return (
            <div key={weekday} className={`wz-day ${off ? 'off' : ''}`}>
              <WeekdayName weekday={weekday} />
              <div className="wz-day-page">
                <PageThumb store={session.draft} day={nextDayOfWeekday(session.refDay, weekday)} width={thumb} />
                {off && !inRows && <span>{name}</span>}
              </div>
              <button
                type="button"
                className="qm-ui wz-over"
                aria-haspopup="dialog"
                aria-label={`${weekdayListText([weekday])} — ${name}`}
                onClick={({ currentTarget }) => setOpen({ weekday, anchor: currentTarget.getBoundingClientRect() })}
              >
                <span>{name}</span>
                <KitIcon name={inRows ? 'chevronRight' : 'chevronDown'} size={inRows ? 13 : 10} />
              </button>
            </div>
          )
        })}
      </div>
      {turnedOff.length > 0 && (
        <p className="wz-note" role="status">
          {wizardText('offEarlier', { days: weekdayListText(turnedOff) })}
        </p>
      )}
      {repeats && (
        <p className="wz-note" role="status">
          {repeats}
        </p>
      )}
      <p className="wz-note">{wizardText('insertsLater')}</p>
      {open && (
        <DayPagePopover {...open} thumb={inRows ? Math.min(64, (width - 40) / 5) : 84} onClose={() => setOpen(null)} />
      )}
    </>
  )
}

interface DayPopoverProps {
  readonly weekday: number
  readonly anchor: Rect
  /**
   * Width of one face in pixels; the popover's own width is worked out from it.
   */
  readonly thumb: number
  readonly onClose: () => void
}

/**
 * Changes one weekday, or several at once where the quick mode says so. Picking a face closes the
 * popover once tryPlan has accepted the plan; the switch for the day off leaves it open.
 */
function DayPagePopover({ weekday, anchor, thumb, onClose }: DayPopoverProps) {
  const session = useSession()
  const { plan, quickMode } = useWizard((state) => state)
  const off = plan.off.includes(weekday)
  // Names the group that a picked face will apply to, and is also the ending of the text key for
  // the title. Under 'weekdays' a day that is not a working day gets null, so the title names that
  // day alone.
  const forSeveral = quickMode === 'same' || (quickMode === 'weekdays' && isWorkingDay(weekday)) ? quickMode : null
  const day = weekdayListText([weekday])
  const title = wizardText('dayPick', { day: forSeveral ? wizardText(`dayPick.${forSeveral}`) : day })
  // A page may be for several days, the day off is this one's.
  const dayOff = wizardText('dayOff', { day })
  function setOff(on: boolean) {
    // Without a plan in return nothing changes, neither the mode nor the days. Otherwise the mode
    // goes to 'perDay', because the day off belongs to this weekday alone.
    const next = withDayOff(plan, weekday, on)
    if (!next) return
    session.set({ quickMode: 'perDay' })
    session.setPlan(next)
  }
  // At a thumb of 84 each face takes 94 pixels, plus 22 once for the whole.
  return (
    <PopoverOrSheet anchor={anchor} width={BASE_FACES.length * (thumb + 10) + 22} label={title} onClose={onClose}>
      <div className="wz-pop">
        <h2>{title}</h2>
        <div className="wz-faces">
          {BASE_FACES.map((face) => {
            const { store, pages } = previewOf(`face|${face}`, (clock) => facePreview(face, clock))
            // While the day is off no face counts as pressed, even if base still names one.
            const on = !off && plan.base[weekday - 1] === face
            return (
              <div key={face} className={on ? 'on' : ''} style={{ width: thumb }}>
                <PageThumb eager store={store} {...pages[0]!} width={thumb} />
                <button
                  type="button"
                  className="qm-ui wz-over"
                  aria-pressed={on}
                  onClick={() => session.tryPlan(withFace(plan, quickMode, weekday, face)) && onClose()}
                >
                  {pageKindName(face)}
                </button>
              </div>
            )
          })}
        </div>
        <div className="wz-off-row">
          <div>
            <b>{dayOff}</b>
            <small>{wizardText('dayOffHint')}</small>
          </div>
          <KitSwitch on={off} label={dayOff} onChange={setOff} />
        </div>
      </div>
    </PopoverOrSheet>
  )
}
