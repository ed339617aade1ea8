// A whole page is too small to write on: a tap leads to a half of the day, or to a day of the week. The zones lie within the
// page and under its pads, stickers and tabs, which so keep their own taps.
import { type MouseEvent, useState } from 'react'
import { type Rect, rectXYWH } from '../../../core/base/rect.ts'
import { bookHasDay } from '../../../core/calendar/period.ts'
import { weekDays } from '../../../core/calendar/weeks.ts'
import { DailyPageGeometry as P } from '../../../core/daily/layout.ts'
import { monthHabitsOf } from '../../../core/month-plan/habits.ts'
import { isSkipped } from '../../../core/page-plan/hidden-days.ts'
import { weeklyLookOfSlot } from '../../../core/page-plan/looks.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { translate } from '../../../core/texts/translate.ts'
import { WRITE_VIEW_CENTRE_X } from '../../../core/touch/camera-pose.ts'
import { isLying } from '../../../core/touch/phone-bars.ts'
import { weekDiaryCell, WEEKLY_GEOMETRY as G } from '../../../core/weekly/layout.ts'
import { weekText } from '../../../core/weekly/texts.ts'
import { DAILY_HABIT_ROW } from '../../../paper/daily/habit-row.tsx'
import { rectStyle } from '../../../paper/frame/page-drawing.tsx'
import { useWriteZoom } from '../../../store/device/desk.ts'
import { useWeekStart } from '../../../store/device/week-start.ts'
import { useNav } from '../../../store/nav/nav-store.ts'
import { openDay } from '../../../store/nav/open.ts'
import { plannerStore, usePlannerStore } from '../../../store/planner-store.ts'
import { useShared } from '../../../store/shared/view-state.ts'
import { MenuSheet, type MenuItem } from '../../../ui/overlays/menus.tsx'
import { unlessEscaped } from '../../../ui/overlays/until-escape.ts'
import { useDevice } from '../../../ui/state/device.ts'
import { endEdit } from '../../../ui/state/editing.ts'
import { showSnack, usePhoneUi } from '../../../ui/state/phone-ui.ts'
import { activePaperCamera } from '../camera/paper-camera.ts'
import { useShownFace, useShowsHours } from '../camera/shown-paper.ts'

/**
 * Which zones there are depends on the view: the whole page has them for its halves or its days,
 * while the view of the hours keeps one over the tasks that leads across. With something in front
 * there are none.
 */
export function TapZones() {
  const kind = useShared((shared) => shared.kind)
  const front = useNav((nav) => nav.front)
  // A day that lies smaller than its fit is too small to write on as well, so a free view counts
  // as the whole page there: with a fit of 0.4, below 0.3996.
  const view = usePhoneUi(({ view: shown, rest }) =>
    shown === 'free' && kind === 'daily' && rest && rest.u < 0.999 * rest.fitU ? 'page' : shown,
  )
  if (front) return null
  if (kind === 'weekly') return view === 'page' && <WeekZones />
  if (view === 'page') return <DayZones />
  const tasks = rectXYWH(40, P.gridTop, P.boxMinX - 50, P.gridBottom - P.gridTop)
  return (
    view === 'time' && (
      <div
        className="ph-tap"
        aria-hidden
        style={rectStyle(tasks)}
        onClick={(event) => activePaperCamera()?.tapTasks(rippleAt(event))}
      />
    )
  )
}

/** The date and the D-days are large enough to be pressed on the whole page. */
function pressHead({ clientX, clientY }: MouseEvent): boolean {
  // The zone lies on top and gets the tap, so the button is looked for among everything under the
  // point and clicked by hand. The answer tells the caller that the tap is used up.
  const beneath = document.elementsFromPoint(clientX, clientY)
  const button = beneath.find((element) => element.matches('[data-page-date], [data-insert-date], .daily-dday[role]'))
  if (button instanceof HTMLElement) button.click()
  return button !== undefined
}

function DayZones() {
  const day = useNav((nav) => nav.day)
  const face = useShownFace()
  const writeZoom = useWriteZoom()
  // An insert or a ledger has no habit row of the day to leave room for.
  const habits = usePlannerStore(
    ({ data }) => face !== 'insert' && face !== 'ledger' && monthHabitsOf(data, day).length > 0,
  )
  const zone = (view: 'write' | 'time', label: string, rect: Rect) => (
    <button
      type="button"
      className="qm-ui ph-tap"
      data-tap={view}
      // A second one would write or paint there while the page still glides.
      data-once=""
      aria-label={label}
      style={rectStyle(rect)}
      onClick={(event) => {
        // A detail of 0 means a key or a screen reader, which has no point to aim at, so it goes
        // to the view as a whole. A real tap tries the head first and otherwise hands its point to
        // the camera.
        if (event.detail === 0) activePaperCamera()?.go(view)
        else if (!pressHead(event)) activePaperCamera()?.tapPage(rippleAt(event))
      }}
      onContextMenu={(event) => {
        // Keeps the browser's own menu away; a long press counts only for the head and does not
        // zoom.
        event.preventDefault()
        pressHead(event)
      }}
    />
  )
  const timetable = useShowsHours()
  // With hours the two zones meet at this line. Without them the tasks' zone reaches across to
  // 1277, and the other is left out.
  const middle = timetable ? WRITE_VIEW_CENTRE_X : 1277
  // With habits the first zone ends where their row begins, so that the row can be pressed on the
  // whole page.
  return (
    <>
      {writeZoom &&
        zone(
          'write',
          translate('할 일 쪽 확대 — 쓰기와 표시'),
          rectXYWH(0, 0, middle, habits ? DAILY_HABIT_ROW.press(0).y : 2000),
        )}
      {timetable &&
        zone('time', translate('타임테이블 쪽 확대 — 시간 칠하기'), rectXYWH(middle, 0, 1277 - middle, 2000))}
    </>
  )
}

/**
 * In pixels of the screen, whatever the zoom.
 */
const RIPPLE_PX = 44

/** Shows where a tap landed, and answers that point. It lies on the stage, since the zones go as the camera moves. */
function rippleAt({ clientX: x, clientY: y, currentTarget }: MouseEvent) {
  const [camera, stage] = [activePaperCamera(), currentTarget.closest('.ph-stage')]
  if (camera && stage) {
    // The ripple is scaled along with the stage, so its size is divided by the scale: at 0.4 it is
    // 44 / 0.4 = 110 units. The floor of 0.05 keeps it to 880 at most.
    const [at, size] = [camera.designAt({ x, y }), RIPPLE_PX / Math.max(0.05, camera.stage.pose.u)]
    // Added past React, which knows nothing of it; the timer below takes it out again.
    const ripple = stage.appendChild(document.createElement('i'))
    ripple.className = 'ph-ripple'
    ripple.style.cssText = `left: ${at.x}px; top: ${at.y}px; width: ${size}px; height: ${size}px`
    setTimeout(() => ripple.remove(), 470)
  }
  // The point goes back in screen pixels, and does so even when no ripple could be drawn.
  return { x, y }
}

const COLUMNS_TOP = G.colTop - 6

function columnZone(column: number): Rect {
  // Inner edges lie in the middle of the gap between two columns, and the outer ones at the page's
  // own edges. Neighbours share an edge, so no strip between them is left without a day: a column
  // at 200 with a gap of 10 begins its zone at 195.
  const edge = (at: number) => (at === 0 ? 0 : at === 7 ? G.page.width : G.colX(at) - G.gap / 2)
  return rectXYWH(edge(column), COLUMNS_TOP, edge(column + 1) - edge(column), G.page.height - COLUMNS_TOP)
}

function WeekZones() {
  const { week, slot } = useNav((nav) => nav)
  const days = weekDays(week, useWeekStart())
  const diary = usePlannerStore(({ data }) => weeklyLookOfSlot(data.ext, slot) === 'diary')
  const lying = useDevice((device) => isLying(device.stable))
  const [menu, setMenu] = useState<{ x: number; y: number; items: MenuItem[] } | null>(null)
  // An upright diary gets no zones at all, so taps reach the page itself.
  if (diary && !lying) return null

  // No menu for a sample book, nor for a day outside the book. The items are loaded on the first
  // call, so the sheet may open a moment after the press.
  const openMenu = async (day: DayKey, x: number, y: number) => {
    const book = plannerStore.getState().activeBook()
    if (!book || book.isSample || !bookHasDay(book, day)) return
    const rows = await unlessEscaped(import('../../../paper/tools/date-menu-items.ts'))
    // The rows may be missing after the wait, which counts as an empty list, and an empty list
    // opens no sheet.
    const items = (rows?.pageDateMenuItems({ day, where: 'weekHead' }) ?? []).filter(({ kind }) => kind !== 'separator')
    if (items.length > 0) setMenu({ x, y, items })
  }
  // On a lying phone a plain box without a handler covers the head, or all of a diary, and keeps
  // taps from what is beneath. It comes before the days' buttons, so they lie above it.
  return (
    <>
      {lying && (
        <div className="ph-tap" style={rectStyle(rectXYWH(0, 0, G.page.width, diary ? G.page.height : COLUMNS_TOP))} />
      )}
      {days.map((day, at) => (
        <button
          key={day}
          type="button"
          className="qm-ui ph-tap"
          data-tap={day}
          data-once=""
          aria-label={translate('{dayLabel} 일간 열기', { dayLabel: dayLabel(day) })}
          style={rectStyle(diary ? weekDiaryCell(at) : columnZone(at))}
          onClick={() => openDayOfWeek(day)}
          onContextMenu={(event) => {
            event.preventDefault()
            void openMenu(day, event.clientX, event.clientY)
          }}
        />
      ))}
      {menu && <MenuSheet {...menu} dim onClose={() => setMenu(null)} />}
    </>
  )
}

export function openDayOfWeek(day: DayKey): void {
  const { data, activeBook } = plannerStore.getState()
  // A skipped day within the book is not opened; a hint says why nothing happens.
  if (isSkipped(data, day) && bookHasDay(activeBook(), day))
    return showSnack({ text: weekText('skippedTouchHint'), icon: 'calendar' })
  // The edit ends first, while the page it belongs to is still the open one.
  endEdit()
  openDay(day)
}
