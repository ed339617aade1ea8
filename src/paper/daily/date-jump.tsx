// The date of the open day as a button: it opens a calendar that leads to any other day of the planner. A right click opens
// the menu of the page.

import { type MouseEvent, useState } from 'react'
import { bookHasDay } from '../../core/calendar/period.ts'
import type { Rect } from '../../core/base/rect.ts'
import type { DayKey } from '../../core/records/types.ts'
import { dayWithWeekday } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { goToPage } from '../../store/nav/open.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { MonthCalendarPicker } from '../../ui/controls/month-calendar.tsx'
import { type MenuItem, PopupMenu } from '../../ui/overlays/menus.tsx'
import { PopoverOrSheet } from '../../ui/overlays/popovers.tsx'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import './daily.css'
import './date-jump.css'

interface DateJumpButtonProps {
  readonly day: DayKey
  readonly accent: string
  /** Where the date is written, in page units. */
  readonly place: Rect
  /** Another page stands in the day's place. */
  readonly kept: boolean
}

/**
 * Holds two separate states, one for the calendar and one for the menu of the right click. Both
 * remember the day they were opened for and are compared with the day now shown, so neither needs
 * an effect to reset it.
 */
export function DateJumpButton({ day, accent, place, kept }: DateJumpButtonProps) {
  // Turning the page closes the calendar of the day before.
  const [open, setOpen] = useState<{ day: DayKey; anchor: DOMRect } | null>(null)
  // Worked out while drawing, so the first render of the 12th already leaves out a calendar that
  // was opened on the 11th.
  const shown = open?.day === day ? open : null
  const [menu, setMenu] = useState<{ day: DayKey; x: number; y: number; items: MenuItem[] } | null>(null)
  const planner = usePlanner()
  // The pointer's coordinates are taken from the event before the wait for the import. If the page
  // is turned during that wait, the stored day no longer matches and the menu is not drawn.
  const openMenu = async ({ clientX: x, clientY: y }: MouseEvent) => {
    const { pageDateMenuItems } = await import('../tools/date-menu-items.ts')
    // keptChoice is part of the target on a kept page alone. The const assertions keep the literal
    // types that the target needs.
    const target = kept ? ({ day, where: 'kept', keptChoice: 'daily' } as const) : ({ day, where: 'page' } as const)
    setMenu({ day, x, y, items: pageDateMenuItems(target, planner) })
  }
  return (
    <>
      <button
        type="button"
        className="dp-press"
        tabIndex={isTouchForm() ? 0 : -1}
        aria-haspopup="dialog"
        aria-expanded={shown !== null}
        aria-label={translate('{date} — 날짜로 가기', { date: dayWithWeekday(day) })}
        title={isTouchForm() ? undefined : translate('날짜로 가기')}
        style={{ left: place.x - 6, top: place.y - 4, width: place.width + 12, height: place.height + 8 }}
        onClick={(event) => {
          // The edit ends before the calendar opens, so the two do not compete for the keyboard.
          endEdit()
          // The place of the button is measured at the press and kept with the day. It is a
          // snapshot and does not follow later scrolling or zooming.
          setOpen({ day, anchor: event.currentTarget.getBoundingClientRect() })
        }}
        onContextMenu={(event) => {
          // Suppresses the browser's own context menu, which would otherwise cover the planner's.
          event.preventDefault()
          endEdit()
          void openMenu(event)
        }}
      />
      {menu?.day === day && <PopupMenu {...menu} dim={isTouchForm()} onClose={() => setMenu(null)} />}
      {shown && <DateJump day={day} accent={accent} anchor={shown.anchor} onClose={() => setOpen(null)} />}
    </>
  )
}

/**
 * The calendar itself, mounted only while it is open. Days that the book does not contain are
 * marked as off through bookHasDay.
 */
function DateJump(props: { day: DayKey; accent: string; anchor: DOMRect; onClose: () => void }) {
  const { day, accent, anchor, onClose } = props
  // Reads the open book at the time of drawing and does not subscribe to it, which suits a panel
  // that closes with the choice of a day.
  const book = usePlanner().getState().activeBook()
  const title = translate('날짜로 가기')
  return (
    <PopoverOrSheet anchor={anchor} width={268} label={title} onClose={onClose}>
      <div className="dj-panel">
        <h2>{title}</h2>
        <MonthCalendarPicker
          value={day}
          accent={accent}
          dayOf={(other) => ({ off: !bookHasDay(book, other) })}
          onChange={(picked) => {
            // Closes before it leads on, so that the calendar is gone whichever day was picked,
            // including the one already open.
            onClose()
            goToPage('daily', picked)
          }}
        />
      </div>
    </PopoverOrSheet>
  )
}
