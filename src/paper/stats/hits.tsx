// What can be pressed on the page of statistics, and where it leads.
import type { CSSProperties } from 'react'
import { getBridge } from '../../bridge/current.ts'
import type { Rect } from '../../core/base/rect.ts'
import { splitMinutes } from '../../core/base/text.ts'
import { paletteColour } from '../../core/page/colours.ts'
import type { PlannerData } from '../../core/records/types.ts'
import type { PlannerStats, StatsDay } from '../../core/stats/compute.ts'
import { STATS_PAGE_LAYOUT, STATS_SECTION_IDS, STATS_SECTIONS, type StatsSectionId } from '../../core/stats/layout.ts'
import { weekSpanText } from '../../core/stats/texts.ts'
import { MAX_DDAYS } from '../../core/ddays/ddays.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { openDay, openWeek } from '../../store/nav/open.ts'
import { hapticFeedback } from '../../ui/input/haptics.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { openDDays } from '../ddays/open.ts'
import { usePageScale } from '../frame/page-context.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import './hits.css'

/** What a press does. All of it concerns the open planner; whoever shows another opens that first. */
export interface StatsPress {
  /**
   * Called by whoever receives the press through `onPress`; `StatsHits` itself does not run it.
   */
  readonly run: () => void
  /** It goes to a page, where the statistics would be in the way. */
  readonly leaves: boolean
}

/**
 * `rect` is in page units, while the box handed to `press` is in screen pixels.
 */
interface Hit {
  readonly rect: Rect
  readonly label: string
  readonly look?: 'goal' | 'week' | 'day'
  /** Without it the area only tells what it is. `box` is where it lies on the screen. */
  readonly press?: (box: Rect) => StatsPress
}

const { goalBox, ddayBox, weekColumn, dayCell } = STATS_PAGE_LAYOUT
/**
 * Wraps an action for areas that open a page. The outer call happens on the click and only
 * describes the press; the page opens when `run` is called.
 */
const toPage = (run: () => void) => (): StatsPress => ({ run, leaves: true })

function timeText(minutes: number): string {
  const [h, m] = splitMinutes(minutes)
  return translate('{h}시간 {m}분', { h, m })
}

/** A finger needs this many pixels. */
const TOUCH_HEIGHT = 48

/** The touch forms say less, since only a screen reader hears it, and offer larger areas. */
const hitsOf: Readonly<Partial<Record<StatsSectionId, (stats: PlannerStats, scale: number) => Hit[]>>> = {
  overview({ today }, scale) {
    // `scale` turns page units into pixels, so 48 pixels are 48 / `scale` units. At a scale of 0.5
    // that is 96, and a box 60 high grows to 96; at 2 it is 24 and the box keeps its height.
    const height = isTouchForm() ? Math.max(goalBox.height, TOUCH_HEIGHT / scale) : goalBox.height
    // Half of the growth goes above the box, 18 units in that example, so the area stays centred
    // on the goal.
    const rect = { ...goalBox, y: goalBox.y - (height - goalBox.height) / 2, height }
    const label = translate(isTouchForm() ? '이번 주 목표 · 주간 페이지 열기' : '이번 주 주간 페이지 열기')
    return [{ rect, label, look: 'goal', press: toPage(() => openWeek(today)) }]
  },
  dday({ today }) {
    // On touch forms the whole section can be pressed and the editor opens without a place;
    // elsewhere just the box can be, and its place on the screen goes along.
    if (isTouchForm())
      return [
        {
          rect: STATS_SECTIONS.dday.rect,
          label: translate('오늘의 D-day 편집'),
          press: () => ({ run: () => openDDays(today), leaves: false }),
        },
      ]
    const label = translate('오늘의 D-day — 저장한 D-day 를 고르거나 새로 만들어 붙여요 (최대 {MAX_DDAYS}개)', {
      MAX_DDAYS,
    })
    // This `rect` is the button's box on the screen at the moment of the press, not the page
    // rectangle beside it.
    return [{ rect: ddayBox, label, press: (rect) => ({ run: () => openDDays(today, null, { rect }), leaves: false }) }]
  },
  // Gives an area on touch forms alone; the empty list elsewhere adds no button.
  highlighters() {
    const press = () => ({ run: () => getBridge().shell.openSettings('pens'), leaves: false })
    const label = translate('이번 달 형광펜별 시간 · 설정에서 형광펜 고치기')
    return isTouchForm() ? [{ rect: STATS_SECTIONS.highlighters.rect, label, press }] : []
  },
  // The index of a week picks its column, so the areas follow the order of `stats.weeks`.
  weeks: ({ weeks }) =>
    weeks.map(({ start, minutes }, at) => ({
      rect: weekColumn(at),
      look: 'week',
      label: isTouchForm()
        ? translate('{day} 주 · {time} — 그 주 열기', { day: dayLabel(start), time: timeText(minutes) })
        : translate('{span} · {time} — 눌러서 주간 페이지 열기', {
            span: weekSpanText(start),
            time: timeText(minutes),
          }),
      press: toPage(() => openWeek(start)),
    })),
  // Future days are dropped on touch forms inside `flatMap`, where `at` still counts them.
  // Filtering the list beforehand would shift the remaining days to wrong cells if a future day
  // stood before them.
  calendar: ({ calendar }) =>
    calendar.flatMap((day, at) => (isTouchForm() && day.isFuture ? [] : dayHit(day, dayCell(at)))),
}

/**
 * A skipped day returns early, with a label but no `press` and no look, so it tells what it is and
 * opens nothing. For other days the time and the day-off mark are part of the label outside touch
 * forms.
 */
function dayHit({ key, minutes, dayOff, skipped }: StatsDay, rect: Rect): Hit {
  const day = dayLabel(key)
  if (skipped) return { rect, label: translate('{day} · 생략한 날', { day }) }
  const time = (dayOff ? 'DAY OFF · ' : '') + timeText(minutes)
  const label = isTouchForm()
    ? translate('{day} 열기', { day })
    : translate('{day} · {time} — 눌러서 일간 페이지 열기', { day, time })
  return { rect, label, look: 'day', press: toPage(() => openDay(key)) }
}

interface HitsProps {
  readonly data: PlannerData
  readonly stats: PlannerStats
  readonly only?: StatsSectionId
  readonly onPress: (press: StatsPress) => void
}

/**
 * Lays an invisible-to-the-drawing layer of buttons over the page, since the dashboard's SVG
 * ignores the pointer. A press is passed up as a description, and the parent decides when to run
 * it.
 */
export function StatsHits({ data, stats, only, onPress }: HitsProps) {
  const scale = usePageScale()
  const accent = { '--sx-accent': paletteColour(data.prefs.defaultTheme).accent } as CSSProperties
  // Sections missing from `hitsOf` yield no areas. `only` has to match the dashboard's, or buttons
  // would lie where nothing is drawn.
  const hits = (only ? [only] : STATS_SECTION_IDS).flatMap((id) => hitsOf[id]?.(stats, scale) ?? [])
  // The empty default keeps the word "undefined" out of the class name. The corner of the
  // rectangle serves as key, so no two areas may share one.
  return hits.map(({ rect, label, look = '', press }) => (
    <button
      key={`${rect.x} ${rect.y}`}
      type="button"
      className={`qm-ui sx-hit ${look}`}
      style={{ ...rectStyle(rect), ...accent }}
      title={label}
      aria-disabled={press === undefined}
      onClick={({ currentTarget }) => {
        // `aria-disabled` announces the state but does not stop clicks, so areas without a press
        // are turned away here, before the haptic tap.
        if (!press) return
        hapticFeedback.tap()
        // Measured on the click, so the box is right after scrolling or zooming.
        onPress(press(currentTarget.getBoundingClientRect()))
      }}
    />
  ))
}
