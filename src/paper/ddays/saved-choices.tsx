// The saved D-days that can be attached to a day, counted from that day.
import { memo, useDeferredValue, useState } from 'react'
import { useShallow } from 'zustand/react/shallow'
import { dayOfStamp } from '../../core/calendar/local-dates.ts'
import { ddayName, ddayRepeatRule, MAX_DDAYS } from '../../core/ddays/ddays.ts'
import { ddayCounts, ddayDaysLeft, ddaysToOffer } from '../../core/ddays/sheet.ts'
import { ddayDateText, ddayShortDateText, ddayText } from '../../core/ddays/texts.ts'
import type { DayKey, DDay } from '../../core/records/types.ts'
import { repeatLine } from '../../core/repeats/rule-texts.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { CutWords } from '../../ui/controls/cut-words.tsx'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { useToday } from '../../ui/state/today.ts'
import { DDayRuleSummary, UNKNOWN } from './parts.tsx'

/** More than are in view: the sheet opens with these, and has the others a moment later. */
const FIRST_CHOICES = 12

/**
 * "full" says that the day has no room left. The choices then stay listed but are disabled, and
 * their title tells why.
 */
interface ChoiceProps {
  readonly day: DayKey
  readonly full: boolean
}

/** A key in the name of a D-day above the choices leaves them as they are. */
export const SavedDDayChoices = memo(function SavedDDayChoices({ day, full }: ChoiceProps) {
  // Reduced to a boolean, so this selector causes a render only when the first D-day is saved or
  // the last one goes, not with each edit of the list.
  const hasSaved = usePlannerStore((planner) => planner.data.prefs.ddays.length > 0)
  // The list is derived from two parts of the store. useShallow compares it item by item and
  // returns the former array when nothing in it changed, so unrelated edits do not render the
  // choices again.
  const offered = usePlannerStore(
    useShallow((planner) => ddaysToOffer(planner.data.prefs.ddays, planner.day(day).ddays)),
  )
  const [showsPast, showPast] = useState(false)
  // The first render gets 12, and React then renders again in the background with Infinity, which
  // makes the slice below take the whole list. With 30 choices, 12 are there at once and 18
  // follow.
  const shown = useDeferredValue(Infinity, FIRST_CHOICES)
  const upcoming = offered.filter((item) => ddayCounts(item, day))
  // Past is whatever upcoming left over, so each offered D-day lands in exactly one of the two
  // lists and keeps its order.
  const past = offered.filter((item) => !upcoming.includes(item))
  // The "long" class goes by the full length, not by the part that is shown so far, so the box
  // does not change its class when the rest arrives.
  const list = (items: readonly DDay[]) => (
    <div className={`dd-choices ${items.length > 4 ? 'long' : ''}`}>
      {items.slice(0, shown).map((item) => (
        <SavedDDayChoice key={item.id} item={item} day={day} full={full} />
      ))}
    </div>
  )
  // Only read when nothing is upcoming, and the order matters. Nothing saved comes first; then
  // past ones mean that there are choices, just folded away; what remains is that D-days are saved
  // but none of them is offered.
  const whyNone = !hasSaved ? 'noneSaved' : past.length ? 'noneUpcoming' : 'allAttached'
  return (
    <>
      {upcoming.length ? list(upcoming) : <p className="rp-note">{ddayText(whyNone)}</p>}
      {past.length > 0 && (
        <button type="button" className="qm-ui dd-past" aria-expanded={showsPast} onClick={() => showPast(!showsPast)}>
          <KitIcon name="chevronRight" size={11} />
          {ddayText('past', { n: past.length })}
        </button>
      )}
      {past.length > 0 && showsPast && list(past)}
    </>
  )
})

/**
 * Memoised by item, day and full, so a choice whose D-day is unchanged skips the render when
 * others join or leave the list.
 */
const SavedDDayChoice = memo(function SavedDDayChoice({ item, day, full }: ChoiceProps & { item: DDay }) {
  const rule = ddayRepeatRule(item)
  const date = dayOfStamp(item.date)
  const [name, count] = [ddayName(item), ddayDaysLeft(item, day) || UNKNOWN]
  const today = useToday()
  // Goes into the spoken label. A rule wins over the date, and a date that cannot be read gives
  // the dash. The visible line follows the same order but uses the short date.
  const when = rule ? repeatLine(rule, day, today) : date ? ddayDateText(date, day) : UNKNOWN
  // The success haptic depends on what applyDDay returns, so a press that attached nothing stays
  // silent.
  return (
    <button
      type="button"
      className="qm-ui dd-choice"
      disabled={full}
      title={full ? ddayText('fullHelp', { n: MAX_DDAYS }) : ddayText('pickHelp')}
      aria-label={ddayText('pickLabel', { name, when, count })}
      onClick={() => plannerStore.applyDDay(item.id, day) && hapticFeedback.success()}
    >
      <KitIcon name="plusCircleFill" size={20} />
      <span className="dd-choice-words">
        <span className="rp-cut">
          <CutWords text={name} />
        </span>
        <small>{rule ? <DDayRuleSummary rule={rule} from={day} wraps /> : ddayShortDateText(date)}</small>
      </span>
      <b>{count}</b>
    </button>
  )
})
