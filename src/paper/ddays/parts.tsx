// Small pieces that the sheet of a day and the list in the settings share.
import { ddayShortDateText, ddayText } from '../../core/ddays/texts.ts'
import type { DayKey, RepeatRule } from '../../core/records/types.ts'
import { repeatLine } from '../../core/repeats/rule-texts.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { KitDateChip } from '../../ui/adaptive.tsx'
import { RollingText } from '../../ui/controls/rolling-text.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { useToday } from '../../ui/state/today.ts'
import './ddays.css'

/** Stands for a count or a date that cannot be read. */
export const UNKNOWN = '—'

export function CountChip({ label }: { label: string }) {
  return (
    <span className="dd-count">
      <RollingText text={label || UNKNOWN} value={Number(label.slice(2)) || 0} />
    </span>
  )
}

export const RepeatingMark = () => <KitIcon name="refresh" size={11} title={ddayText('repeatingMark')} />

export function DDayRuleSummary({ rule, from, wraps }: { rule: RepeatRule; from: DayKey; wraps?: boolean }) {
  const line = repeatLine(rule, from, useToday())
  return (
    <span className="dd-rule" title={line} data-repeat-badge="">
      <RepeatingMark />
      <span className={wraps ? 'rp-cut-two' : 'rp-cut'}>
        <CutWords text={line} />
      </span>
    </span>
  )
}

interface DDayDateProps {
  readonly date: DayKey | null
  /** The day that the D-day counts from: a date that is typed without its year is still to come. */
  readonly from: DayKey
  readonly label: string
  readonly onChange: (date: DayKey) => void
  readonly onEnter?: () => void
}

export const DDayDate = ({ date, label, ...field }: DDayDateProps) => (
  <KitDateChip {...field} value={date ?? ''} words={ddayShortDateText(date) || UNKNOWN} ariaLabel={label} />
)
