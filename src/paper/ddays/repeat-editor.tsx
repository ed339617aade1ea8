// How a D-day repeats: the kind, its days, and what that comes to.
import { type MouseEvent, useState } from 'react'
import type { Point } from '../../core/base/rect.ts'
import { startsOnSunday } from '../../core/calendar/weeks.ts'
import {
  type DDayRepeatDraft,
  REPEAT_KINDS,
  type RepeatKind,
  repeatRuleFromDraft,
  setDraftKind,
  setDraftStart,
  setDraftWeekdays,
} from '../../core/ddays/repeat-draft.ts'
import { ddayText } from '../../core/ddays/texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { isBiweeklyMix, repeatLine } from '../../core/repeats/rule-texts.ts'
import { dayChoiceText } from '../../core/repeats/texts.ts'
import { useWeekStart } from '../../store/device/week-start.ts'
import { KitDateChip } from '../../ui/adaptive.tsx'
import { FlatSegmented } from '../../ui/controls/switches.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { PopupMenu } from '../../ui/overlays/menus.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { useToday } from '../../ui/state/today.ts'
import { MonthDayGrid, WeekdayChips, YearDayChooser } from '../repeats/chips.tsx'
import { ExplainedCheck, Help } from '../repeats/controls.tsx'
import { RepeatingMark } from './parts.tsx'

/**
 * The editor is controlled: whoever renders it keeps the draft, and each change comes back as a
 * whole new draft, never as a part of one.
 */
interface DDayRepeatEditorProps {
  readonly draft: DDayRepeatDraft
  readonly onChange: (draft: DDayRepeatDraft) => void
  /** A kind without days begins with this one. */
  readonly anchor: DayKey
  /** A new rule starts here. */
  readonly base: DayKey
  /** The next time is counted from here. */
  readonly from: DayKey
}

/**
 * Says what the rule still lacks, by kind. 'none' has no entry because the preview that reads this
 * table is only rendered for the other kinds. A new kind needs a line here, or the lookup no
 * longer type-checks.
 */
const missing = {
  weekly: 'missingWeekday',
  biweekly: 'missingWeekday',
  monthly: 'missingMonthDay',
  yearly: 'missingYearDay',
} as const

/**
 * Each control builds the next draft out of the current one and hands it to onChange. A change of
 * kind, weekdays or start goes through its setter from repeat-draft, while month days, year days
 * and the automatic check simply replace their own field. Nothing is kept here, so the parent must
 * pass the new draft back before a change shows.
 */
export function DDayRepeatEditor({ draft, onChange, anchor, base, from }: DDayRepeatEditorProps) {
  const { kind } = draft
  const sundayFirst = startsOnSunday(useWeekStart())
  // Worked out anew on each render, so the preview cannot lag behind the controls. It is the same
  // conversion that the library editor runs when it saves.
  const rule = repeatRuleFromDraft(draft, base)
  const today = useToday()
  // Stays null while the draft makes no rule. The preview then falls back to the text from the
  // table above, drops its mark and takes the "missing" class.
  const line = rule && repeatLine(rule, from, today)
  // Both components take the same props, so only this line knows about the two forms. They are
  // declared at module level, which keeps their identity between renders; a component made in here
  // would lose the open menu each time.
  const Kinds = isTouchForm() ? KindMenu : KindSegments
  // Picking the kind that is already chosen is dropped, so setDraftKind does not run again over
  // days that were picked. The note about mixed weeks gets 2 as the interval for 'biweekly' and 1
  // for all other kinds.
  return (
    <div className="rp-stack">
      <Kinds kind={kind} onChange={(next) => next !== kind && onChange(setDraftKind(draft, next, anchor, base))} />
      {(kind === 'weekly' || kind === 'biweekly') && (
        <WeekdayChips chosen={draft.weekdays} onChange={(days) => onChange(setDraftWeekdays(draft, days, base))} />
      )}
      {isBiweeklyMix(kind === 'biweekly' ? 2 : 1, draft.weekdays, sundayFirst) && (
        <p className="rp-note">{dayChoiceText('weeksFromMonday', { n: 2 })}</p>
      )}
      {kind === 'biweekly' && (
        <>
          <div className="rp-row" title={ddayText('startHelp')}>
            <span>{ddayText('start')}</span>
            <KitDateChip
              value={draft.start}
              ariaLabel={ddayText('startLabel')}
              onChange={(start) => onChange(setDraftStart(draft, start))}
            />
          </div>
          <Help>{ddayText('startHelp')}</Help>
        </>
      )}
      {kind === 'monthly' && (
        <MonthDayGrid chosen={draft.monthDays} onChange={(monthDays) => onChange({ ...draft, monthDays })} />
      )}
      {kind === 'yearly' && (
        <YearDayChooser
          chosen={draft.yearDays}
          first={anchor}
          onChange={(yearDays) => onChange({ ...draft, yearDays })}
        />
      )}
      {kind !== 'none' && (
        <>
          <p
            className={`rp-preview ${line ? '' : 'missing'}`}
            role="status"
            aria-label={line ? ddayText('previewLabel', { line }) : undefined}
            data-repeat-preview=""
          >
            {line && <RepeatingMark />}
            {line ?? ddayText(missing[kind])}
          </p>
          <ExplainedCheck
            on={draft.auto}
            label={ddayText('auto')}
            help={ddayText('autoHint')}
            onChange={(auto) => onChange({ ...draft, auto })}
          />
        </>
      )}
    </div>
  )
}

interface KindProps {
  readonly kind: RepeatKind
  readonly onChange: (kind: RepeatKind) => void
}

/**
 * The form for a pointer, with all kinds side by side. The kinds themselves serve as segment ids,
 * so a pressed segment passes straight to onChange.
 */
function KindSegments({ kind, onChange }: KindProps) {
  // Only 'biweekly' swaps its usual text for a shorter one here; the menu below shows the usual
  // text for each kind.
  const options = REPEAT_KINDS.map((id) => ({ id, title: ddayText(id === 'biweekly' ? 'biweeklyShort' : id) }))
  return (
    <div className="rp-row dd-kinds" title={ddayText('repeatHelp')}>
      <span>{ddayText('repeat')}</span>
      <FlatSegmented label={ddayText('repeat')} options={options} value={kind} onChange={onChange} />
    </div>
  )
}

/**
 * The touch form: a button that names the current kind and opens the list of kinds beneath itself.
 */
function KindMenu({ kind, onChange }: KindProps) {
  // One state does two jobs: null means closed, and a point means open at that place.
  const [at, openAt] = useState<Point | null>(null)
  const open = ({ currentTarget }: MouseEvent) => {
    // currentTarget is the button even when the press lands on the icon inside it. The menu starts
    // at the button's left edge, 4 pixels below it: a bottom of 200 gives y 204.
    const { left, bottom } = currentTarget.getBoundingClientRect()
    hapticFeedback.tap()
    openAt({ x: left, y: bottom + 4 })
  }
  const items = REPEAT_KINDS.map((id) => ({ label: ddayText(id), checked: id === kind, onSelect: () => onChange(id) }))
  return (
    <div className="rp-row">
      <span className={kind === 'none' ? '' : 'rp-lit'}>
        <KitIcon name="refresh" size={17} />
        {ddayText('repeat')}
      </span>
      <button
        type="button"
        className="qm-ui rp-select"
        aria-label={`${ddayText('repeat')}: ${ddayText(kind)}`}
        data-repeat-kind=""
        onClick={open}
      >
        {ddayText(kind)}
        <KitIcon name="chevronUpDown" size={13} />
      </button>
      {at && <PopupMenu {...at} items={items} onClose={() => openAt(null)} />}
    </div>
  )
}
