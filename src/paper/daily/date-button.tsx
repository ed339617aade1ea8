// The date of the open day as a button for the menu of its page; a right click gives the same rows as a flat menu.

import { type MouseEvent, useState } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { headerTagText } from '../../core/daily/texts.ts'
import { dayLabelWithWeekday, pageDateText } from '../../core/page-work/date-texts.ts'
import type { DayKey } from '../../core/records/types.ts'
import { usePlanner } from '../../store/planner-store.ts'
import { PopupMenu } from '../../ui/overlays/late.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { unlessEscaped } from '../../ui/overlays/until-escape.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { type PageMenuRequest, useOverlay } from '../../ui/state/overlay-requests.ts'
import { finishWriting, openDateMenu, rectOf } from '../tools/open-date-menu.ts'
import './daily.css'

interface DateButtonProps {
  readonly day: DayKey
  /** Where the date is written, in page units. */
  readonly place: Rect
  /** Another page stands in the day's place. */
  readonly kept: boolean
}

/**
 * A click and a right click take different ways. The click files a request with the shared overlay
 * state, which also tells this button whether its menu is open. The right click builds its rows
 * here and keeps them in local state.
 */
export function PageDateButton({ day, place, kept }: DateButtonProps) {
  const where = kept ? 'kept' : 'page'
  // Day and place must both match, so a request for the kept page does not mark the button of the
  // ordinary page as expanded.
  const open = useOverlay(({ page }) => page?.day === day && page.where === where)
  const [menu, setMenu] = useState<{ day: DayKey; x: number; y: number; items: MenuItem[] } | null>(null)
  const planner = usePlanner()

  // Must be called while the event is being handled, because React clears currentTarget
  // afterwards. Spreading false adds nothing, so keptChoice exists on a kept page alone.
  const targetOf = ({ currentTarget }: MouseEvent): PageMenuRequest => ({
    day,
    where,
    anchor: rectOf(currentTarget),
    ...(kept && { keptChoice: 'daily' }),
  })
  const openMenu = async (target: PageMenuRequest, x: number, y: number) => {
    const rows = await unlessEscaped(import('../tools/date-menu-items.ts'))
    // No rows means that the wait was broken off, and then no menu opens. The day is stored with
    // the rows, so a menu that arrives after the page was turned is not drawn.
    if (rows) setMenu({ day, x, y, items: rows.pageDateMenuItems(target, planner) })
  }
  return (
    <>
      <button
        type="button"
        className="dp-press"
        data-page-date={day}
        tabIndex={isTouchForm() ? 0 : -1}
        aria-haspopup="dialog"
        aria-expanded={open}
        aria-label={pageDateText('name', { date: dayLabelWithWeekday(day, 'dayInYear') })}
        title={dateHelp(kept)}
        style={{ left: place.x - 6, top: place.y - 4, width: place.width + 12, height: place.height + 8 }}
        onClick={(event) => openDateMenu(targetOf(event))}
        onContextMenu={(event) => {
          // Keeps the browser's own context menu from opening over this one.
          event.preventDefault()
          // Writing is finished before the rows are built, so that they start from a planner that
          // holds the text just typed.
          finishWriting()
          void openMenu(targetOf(event), event.clientX, event.clientY)
        }}
      />
      {menu?.day === day && <PopupMenu {...menu} dim={isTouchForm()} onClose={() => setMenu(null)} />}
    </>
  )
}

/** The tooltip of a page's date. */
export function dateHelp(kept: boolean): string | undefined {
  // Touch forms get no tooltip, as there is no pointer to rest on the date.
  if (isTouchForm()) return undefined
  return kept ? `${pageDateText('dateHelp')} · ${headerTagText('keptHelp')}` : pageDateText('dateHelp')
}
