// The head bar of a day that is zoomed: the way back, the day with its painted time, the choice of the half, and undo.
import { useRef } from 'react'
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
import { TouchIconButton } from '../../../ui/controls/buttons.tsx'
import { RollingText } from '../../../ui/controls/rolling-text.tsx'
import { openSheet } from '../../../ui/state/phone-ui.ts'
import { useToday } from '../../../ui/state/today.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'
import { useShowsHours } from '../camera/shown-paper.ts'
import { holdsChildren, overflows, useFitLevel } from './fit-level.ts'
import { UndoButton, usePaintedMinutes, ViewChoice } from './parts.tsx'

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

export function PhoneZoomedHead({ width }: { width: number }) {
  const row = useRef<HTMLDivElement>(null)
  const day = useNav((nav) => nav.day)
  const minutes = usePaintedMinutes(day)
  const accent = usePlannerStore(
    (planner) => paletteColour(planner.day(day).theme ?? planner.data.prefs.defaultTheme).accent,
  )
  const today = useToday()
  const time = hoursMinutesHM(minutes)
  const first = width >= 490 ? 0 : width >= 386 ? 2 : 3
  const level = useFitLevel(
    first,
    LEVELS.length - 1,
    `${width} ${day} ${time.length} ${useShowsHours()}`,
    () => holdsChildren(row.current!) && !overflows(row.current!.querySelector('.ph-zday')),
  )
  const has = (flag: string) => LEVELS[level]!.includes(flag)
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
            {has('short') ? dayLabelSlash(day) : spoken.day}
            {day === today && <i style={{ background: accent }} />}
          </span>
          <span className="ph-zdate-total" aria-live="polite" style={minutes > 0 ? { color: accent } : undefined}>
            <RollingText text={has('bare') ? time : `TOTAL ${time}`} value={minutes} />
          </span>
        </button>
        {has('arrows') && <FlipButton day={day} step={1} />}
      </div>
      <ViewChoice label={translate('확대할 단')} views={['write', 'time']} icons={has('icons')} />
      {/* At the row's end, which no day and no page moves: a second press on the same spot undoes once more. */}
      <UndoButton way="undo" />
      <UndoButton way="redo" />
    </div>
  )
}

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
