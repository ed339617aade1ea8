// All events and due tasks of a day whose cell cannot hold them.

import { CutWords } from '../../../ui/controls/cut-words.tsx'
import { type PointerEvent, useEffect, useMemo, useRef, useState } from 'react'
import { insetRect } from '../../../core/base/rect.ts'
import { monthTaskDues } from '../../../core/inserts/month-tasks.ts'
import { MONTH_EVENT_COLOURS, monthEventsAround } from '../../../core/monthly/events.ts'
import { type DayItem, eventsOnDay, type MonthEventLanes } from '../../../core/monthly/lanes.ts'
import { EVENT_LANES, eventLaneGeometry, monthCellRect, type MonthGrid } from '../../../core/monthly/layout.ts'
import { eventText } from '../../../core/monthly/texts.ts'
import { hexWithAlpha, PAPER_INK } from '../../../core/page/colours.ts'
import type { DayKey } from '../../../core/records/types.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { openDay } from '../../../store/nav/open.ts'
import { usePlanner, usePlannerStore } from '../../../store/planner-store.ts'
import { mouseRests } from '../../../ui/input/titles.ts'
import { PopoverOrSheet } from '../../../ui/overlays/popovers.tsx'
import { isTouchForm } from '../../../ui/state/device.ts'
import { rectStyle } from '../../frame/page-drawing.tsx'
import { editMonthEvent, newMonthEvent } from './open.ts'
import './events.css'

/** Long enough for the pointer to cross from "+n" to the list. */
const LINGER_MS = 260

interface OpenList {
  readonly day: DayKey
  /**
   * Where the button was when the list opened. It is a snapshot and does not follow later
   * scrolling.
   */
  readonly anchor: DOMRect
  /** Opened by a press: it stays when the pointer leaves. */
  readonly pinned: boolean
}

/**
 * One list at a time, opened by hovering or by a press. Leaving the button or the list starts a
 * timer that closes it, and entering either again stops the timer. A press makes a new, pinned
 * state, which the timer leaves alone.
 */
export function MoreDaysList({ grid, more }: { grid: MonthGrid; more: MonthEventLanes['more'] }) {
  const [list, setList] = useState<OpenList | null>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const stay = () => clearTimeout(timer.current)
  const leave = () => {
    stay()
    // The state is read when the timer fires and not when it was set. A list that was pinned
    // within those 260 ms therefore stays open.
    timer.current = setTimeout(() => setList((open) => (open?.pinned ? open : null)), LINGER_MS)
  }
  // Without this the timer could still fire after the month has gone.
  useEffect(() => () => clearTimeout(timer.current), [])

  const touch = isTouchForm()
  const { top, pitch, height, size } = eventLaneGeometry(grid.ch)
  // With a mouse the button begins under the last lane, in the middle of the gap, so the events
  // above can be pressed. In low cells it moves up to keep 1.4 text sizes of height: with a cell
  // of 150 and a size of 15 it begins at 129 at the latest. In the touch form it covers the whole
  // cell.
  const below = touch ? 0 : Math.min(top + EVENT_LANES * pitch - (pitch - height) / 2, grid.ch - 1.4 * size)
  const hover = (event: PointerEvent, day: DayKey) => {
    // A pinned list is not exchanged by hovering over another day. Touch pointers are left to the
    // press, which pins.
    if (touch || event.pointerType === 'touch' || list?.pinned || mouseRests()) return
    // This comes before the check of the day: coming back to the same "+n" has to stop the
    // closing, though nothing new is opened.
    stay()
    // Pointer moves arrive in quick succession. For the same day they end here, so the button is
    // not measured and the list not rendered each time.
    if (list?.day === day) return
    setList({ day, anchor: event.currentTarget.getBoundingClientRect(), pinned: false })
  }
  return (
    <>
      {grid.cells.map(({ key: day }, index) => {
        // No button where nothing is left over, be the count missing or zero.
        if (!more[day]) return null
        const label = eventText('openList', { date: dayLabel(day), n: more[day] })
        return (
          <button
            key={day}
            type="button"
            className="mp-press tinted"
            style={rectStyle(insetRect(monthCellRect(grid, index), below, 0, 0, 0))}
            aria-haspopup="dialog"
            aria-label={label}
            title={touch ? label : undefined}
            onClick={(event) => setList({ day, anchor: event.currentTarget.getBoundingClientRect(), pinned: true })}
            onPointerMove={(event) => hover(event, day)}
            onPointerLeave={leave}
            onContextMenu={(event) => event.preventDefault()}
          />
        )
      })}
      {list && (
        <PopoverOrSheet
          anchor={list.anchor}
          width={300}
          label={dayLabel(list.day)}
          passing={!list.pinned}
          onClose={() => setList(null)}
        >
          <div className="me-list" onPointerEnter={stay} onPointerLeave={leave}>
            <MonthDayList day={list.day} done={() => setList(null)} />
          </div>
        </PopoverOrSheet>
      )}
    </>
  )
}

function MonthDayList({ day, done }: { day: DayKey; done: () => void }) {
  const planner = usePlanner()
  const ext = usePlannerStore((state) => state.data.ext)
  // The day is both the first and the last of the range, so a longer event that merely crosses it
  // can be among the items. The list is worked out again when the stored data or the day changes,
  // so it follows edits while it is open.
  const items = useMemo(
    () => eventsOnDay(monthEventsAround({ ext }, day, day), monthTaskDues({ ext }, day, day), day),
    [ext, day],
  )
  // Makes the handler of a row. The list closes first and the action follows, so the editor or the
  // day does not open beneath a list that is still there.
  const choosing = (action: () => void) => () => {
    done()
    action()
  }
  return (
    <>
      <header>
        <b>{dayLabel(day)}</b>
        {eventText('count', { n: items.length })}
      </header>
      <div className="me-rows">
        {items.map((item, index) => (
          <button
            key={index}
            type="button"
            className={`qm-ui me-row ${item.kind} ${item.kind === 'due' && item.done ? 'done' : ''}`}
            onClick={choosing(() => (item.kind === 'due' ? openDay(day) : editMonthEvent(planner, item.id)))}
          >
            <i style={dotStyle(item)} />
            <small>{item.kind === 'due' ? eventText('due') : (item.tm ?? eventText('allDay'))}</small>
            <span>
              <CutWords text={item.text} />
            </span>
          </button>
        ))}
      </div>
      <button type="button" className="qm-ui me-row add" onClick={choosing(() => newMonthEvent(planner, day))}>
        ＋ {eventText('add')}
      </button>
    </>
  )
}

function dotStyle(item: DayItem) {
  // A due task has a red dot that loses its fill once the task is done, while its red `color`
  // stays.
  if (item.kind === 'due') return { background: item.done ? 'none' : PAPER_INK.red, color: PAPER_INK.red }
  // Events store the number of a colour and not the colour, so the order of that table must not
  // change.
  const { fill, ink } = MONTH_EVENT_COLOURS[item.c]!
  return { background: fill, color: hexWithAlpha(ink, 0.55) }
}
