// The head bar of a day that is zoomed: the way back, the day with its painted time, undo, and the choice of the half.
import { useMemo, useRef } from 'react'
import { hoursMinutesHM } from '../../../core/base/text.ts'
import { addDaysToKey } from '../../../core/calendar/day-key.ts'
import { bookHasDay } from '../../../core/calendar/period.ts'
import { paletteColour } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { dayLabelSlash, dayWithWeekday } from '../../../core/texts/dates.ts'
import { translate } from '../../../core/texts/translate.ts'
import { flip } from '../../../store/nav/flip.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { usePlannerStore } from '../../../store/planner-store.ts'
import { measureText } from '../../../paper/text/role-text.ts'
import { TouchIconButton } from '../../../ui/controls/buttons.tsx'
import { RollingText } from '../../../ui/controls/rolling-text.tsx'
import { openSheet } from '../../../ui/state/phone-ui.ts'
import { useToday } from '../../../ui/state/today.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'
import { holdsChildren, overflows, useFitLevel } from './fit-level.ts'
import { UndoButton, usePaintedMinutes, ViewChoice } from './parts.tsx'

/**
 * From roomy to tight. Each entry serves twice: as class names on the row, and as the flags that
 * `has` reads. The empty one shows the full date with neither arrows nor icons; from "short" on
 * the date is abbreviated, and from "bare" on the word TOTAL goes.
 */
const LEVELS = [
  'arrows icons',
  'arrows',
  'icons',
  '',
  'short',
  'short bare',
  'short bare tight',
  'short bare tight plain',
  'short bare tight plain micro',
]

/** In minutes, with a figure at each place. */
const LONGEST_TIME = 23 * 60 + 50

/** Each month with each day of the week. */
const SAMPLE_DAYS = Array.from({ length: 12 }, (_, month) =>
  Array.from({ length: 7 }, (_, day) => `2027-${String(month + 1).padStart(2, '0')}-${20 + day}`),
).flat()

/**
 * Measures the label of all 84 sample days in the type of the head and keeps the widest. Their day
 * numbers run from 20 to 26, so each has two figures. At equal width the earlier one stays.
 */
const longestDay = (label: (day: DayKey) => string): string =>
  SAMPLE_DAYS.map((day) => label(day)).reduce((longest, text) =>
    measureText(text, 'ui', 14, 700) > measureText(longest, 'ui', 14, 700) ? text : longest,
  )

/**
 * The date button holds an unseen copy with the widest date and time, which reserves the room. The
 * fit is therefore judged by the longest text and not by today's, and the level does not change
 * from day to day.
 */
export function PhoneZoomedHead({ width }: { width: number }) {
  const row = useRef<HTMLDivElement>(null)
  const day = useNav((nav) => nav.day)
  const minutes = usePaintedMinutes(day)
  // The day's own theme goes first; a day without one takes the planner's default.
  const accent = usePlannerStore(
    (planner) => paletteColour(planner.day(day).theme ?? planner.data.prefs.defaultTheme).accent,
  )
  const today = useToday()
  const time = hoursMinutesHM(minutes)
  // The level to begin with, from the width alone: 500 gives 0 with arrows and icons, 400 gives 2
  // with icons only, 360 gives 3 with neither.
  const first = width >= 490 ? 0 : width >= 386 ? 2 : 3
  // A level fits if both tests pass: one looks at the row and its children, the other at the day's
  // group, whose text could overflow inside a row that itself holds.
  const level = useFitLevel(
    first,
    LEVELS.length - 1,
    `${width}`,
    () => holdsChildren(row.current!) && !overflows(row.current!.querySelector('.ph-zday')),
  )
  // This looks for a piece of text, not a whole word. It works because no flag's name is contained
  // in another's, which a new flag must respect.
  const has = (flag: string) => LEVELS[level]!.includes(flag)
  // Both are fixed functions, so the memo below measures again only when the date changes between
  // long and short, not at each drawing.
  const label = has('short') ? dayLabelSlash : dayWithWeekday
  const total = (painted: string) => (has('bare') ? painted : `TOTAL ${painted}`)
  const longest = useMemo(() => longestDay(label), [label])
  // The spoken label keeps the full date at every level. 95 painted minutes become 1 hour and 35
  // minutes.
  const spoken = { day: dayWithWeekday(day), h: Math.floor(minutes / 60), m: minutes % 60 }
  return (
    <div ref={row} className={`ph-head-row zoomed ${LEVELS[level]}`} data-level={level} data-tour="chrome.zoomHeader">
      <TouchIconButton
        name="collapse"
        size={16}
        className="ph-whole"
        label={translate('페이지 전체 보기')}
        onClick={() => activePaperCamera()?.go('page')}
      />
      <div className="ph-zday">
        {has('arrows') && <FlipButton day={day} step={-1} />}
        <button
          type="button"
          className="qm-ui ph-zdate ph-press"
          aria-label={translate('{day}, 칠한 시간 {h}시간 {m}분 — 날짜 고르기', spoken)}
          onClick={() => openSheet('date')}
        >
          <span className="ph-zdate-day">
            {label(day)}
            {day === today && <i style={{ background: accent }} />}
          </span>
          <span className="ph-zdate-total" aria-live="polite" style={minutes > 0 ? { color: accent } : undefined}>
            <RollingText text={total(time)} value={minutes} />
          </span>
          {/* No day and no painted hour moves what stands beside it: a second press on undo undoes once more. */}
          <span className="ph-zdate-room" aria-hidden>
            <span className="ph-zdate-day">
              {longest}
              <i />
            </span>
            <span className="ph-zdate-total">{total(hoursMinutesHM(LONGEST_TIME))}</span>
          </span>
        </button>
        {has('arrows') && <FlipButton day={day} step={1} />}
      </div>
      {/* Not at the row's end, where the whole page has "today": whoever presses that once more would lose a task each time. */}
      <UndoButton way="undo" />
      <UndoButton way="redo" />
      <ViewChoice label={translate('확대할 단')} views={['write', 'time']} icons={has('icons')} />
    </div>
  )
}

/**
 * Disabled where the neighbouring day lies outside the active book, so the arrows stop at its
 * first and last day.
 */
function FlipButton({ day, step }: { day: DayKey; step: 1 | -1 }) {
  const inBook = usePlannerStore((planner) => bookHasDay(planner.activeBook(), addDaysToKey(day, step)))
  return (
    <TouchIconButton
      name={step > 0 ? 'chevronRight' : 'chevronLeft'}
      size={14}
      weight="semibold"
      label={translate(step > 0 ? '내일' : '어제')}
      disabled={!inBook}
      onClick={() => flip(step)}
    />
  )
}
