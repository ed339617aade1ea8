// Under an upright week: the strip that chooses a day's column, and the choice between the week, writing and painting.
import { clamp01 } from '../../../core/base/numbers.ts'
import { insetRect } from '../../../core/base/rect.ts'
import { weekdayShortNamesMondayFirst } from '../../../core/calendar/date-texts.ts'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { weekDays } from '../../../core/calendar/weeks.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { dayWithWeekday } from '../../../core/texts/dates.ts'
import { translate, translateInContext } from '../../../core/texts/translate.ts'
import { type PhoneScreen, phoneWeekBarLayout, phoneWeekStripRect } from '../../../core/touch/phone-bars.ts'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { useWeekTaskDrag } from '../../../paper/weekly/drag.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { flip } from '../../../store/nav/flip.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { TouchIconButton } from '../../../ui/controls/buttons.tsx'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { useToday } from '../../../ui/state/today.ts'
import { useTurnAvailability } from '../../touch/toolbar-actions.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'
import { openDayOfWeek } from '../paper/tap-zones.tsx'
import { UndoButton, usePaintedMinutes, ViewChoice } from './parts.tsx'
import './week-bars.css'

/**
 * True in the two zoomed views, writing and painting; false on the whole week. The strip's presses
 * mean different things in the two cases.
 */
const useInHalf = () => usePhoneUi(({ view }) => view === 'write' || view === 'time')

/**
 * The strip takes its days from the week and the chosen week start, so position 0 is whichever day
 * the week begins with. That position is also the camera's column, which ties the buttons to what
 * the paper shows.
 */
export function PhoneWeekStrip({ screen }: { screen: PhoneScreen }) {
  const days = weekDays(
    useNav((nav) => nav.week),
    useWeekStart(),
  )
  // Places the thumb under the current day: it moves by its own width plus a gap of 2 pixels for
  // each column, so column 3 is three widths and 6 pixels along.
  const col = usePhoneUi((ui) => ui.weekCol)
  const { canPrev, canNext } = useTurnAvailability()
  const rect = insetRect(phoneWeekStripRect(screen), 1, 10, 1, 10)
  return (
    <nav
      className="ph-strip touch-glass"
      aria-label={translate('요일')}
      data-tour="week.strip"
      style={{ ...rectStyle(rect), position: 'fixed' }}
    >
      <TouchIconButton
        name="chevronLeft"
        size={14}
        className="ph-sr"
        label={translate('지난주')}
        disabled={!canPrev}
        onClick={() => flip(-1)}
      />
      <div className="ph-strip-days">
        <i className="ph-strip-thumb" style={{ translate: `calc(${col} * (100% + 2px))` }} />
        {days.map((day, at) => (
          <StripDay key={at} day={day} at={at} current={at === col} />
        ))}
      </div>
      <TouchIconButton
        name="chevronRight"
        size={14}
        className="ph-sr"
        label={translate('다음 주')}
        disabled={!canNext}
        onClick={() => flip(1)}
      />
    </nav>
  )
}

/** Ten hours fill a day's bar. */
const FULL_MINUTES = 600

/**
 * One day of the strip, which is also a landing place for a dragged task. Its number is cut from
 * the key, so a key ending in "05" shows 5.
 */
function StripDay({ day, at, current }: { day: DayKey; at: number; current: boolean }) {
  const inHalf = useInHalf()
  const today = useToday() === day
  // Sets the width of the small bar: 300 minutes fill half of it, and anything from 600 on fills
  // it without running over.
  const minutes = usePaintedMinutes(day)
  // Marks the button only when the drag points at this day as a whole and not at one of its lines.
  // A drop that would move the task gives "on", another kind "blocked"; otherwise the attribute is
  // left out.
  const drop = useWeekTaskDrag(({ active }) =>
    active?.target?.day === day && active.target.line === null
      ? active.drop.kind === 'move'
        ? 'on'
        : 'blocked'
      : undefined,
  )
  // Runs from 1 for Monday to 7 for Sunday, whatever day the week starts with. The names are
  // listed from Monday, hence the index less one: Wednesday is 3 and reads entry 2.
  const weekday = isoWeekdayOfKey(day)
  // Parts that do not apply are false and are filtered out before joining. On the whole week the
  // current day also says that a second press opens it.
  const spoken = [
    dayWithWeekday(day),
    today && translateInContext('in a sentence', '오늘'),
    current && translate(inHalf ? '보는 중' : '보는 중 · 한 번 더 누르면 열어요'),
  ]
  // Zoomed in, a press keeps the view and moves to the day's column. On the whole week the first
  // press makes the day current and the next opens it.
  const press = () => {
    const camera = activePaperCamera()
    hapticFeedback.tick()
    // In a zoomed view a press on the current day does not open it, but goes to its column again.
    if (current && !inHalf) openDayOfWeek(day)
    else camera?.go(inHalf ? camera.view : 'page', { col: at, haptic: false })
  }
  return (
    <button
      type="button"
      className="qm-ui ph-strip-day"
      data-strip-day={day}
      data-drop={drop}
      aria-current={current}
      aria-label={spoken.filter(Boolean).join(', ')}
      onClick={press}
    >
      <span className="ph-strip-wd" data-weekday={weekday}>
        {weekdayShortNamesMondayFirst()[weekday - 1]}
      </span>
      <span className="ph-strip-num">{Number(day.slice(8))}</span>
      <span className="ph-strip-bar">
        <i style={{ width: `${clamp01(minutes / FULL_MINUTES) * 100}%` }} />
      </span>
      {today && <i className="ph-strip-dot" />}
    </button>
  )
}

/**
 * The bar's place depends on whether the hours are shown, so it is laid out anew when the view
 * changes to or from painting.
 */
export function PhoneWeekModeBar({ screen }: { screen: PhoneScreen }) {
  const { mode } = phoneWeekBarLayout(
    screen,
    usePhoneUi((ui) => ui.view === 'time'),
  )
  const label = translate('주간 보기')
  return (
    <div
      className="ph-weekmode touch-glass"
      role="toolbar"
      aria-label={label}
      style={{ ...rectStyle(mode), position: 'fixed' }}
    >
      {/* On the whole week, too: else it would come under the finger that leads back to that. */}
      <UndoButton way="undo" />
      <ViewChoice label={label} views={['page', 'write', 'time']} icons />
    </div>
  )
}
