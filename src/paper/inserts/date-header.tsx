// The date of an inserted page as a button, and the tag of a page that is kept from before its day changed its type.

import { rectXYWH } from '../../core/base/rect.ts'
import { dayOfInsertAnchor } from '../../core/inserts/shown.ts'
import { INSERT_PAGE_METRICS as M } from '../../core/page/regions.ts'
import { dayLabelWithWeekday, pageDateText } from '../../core/page-work/date-texts.ts'
import { datePageText } from '../../core/page-work/texts.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { dateHelp } from '../daily/date-button.tsx'
import { KeptTagAt } from '../daily/header-tags.tsx'
import { usePaperView } from '../frame/page-context.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'
import { insertDateMenuTarget } from '../tools/date-menu-items.ts'
import { openDateMenu, rectOf } from '../tools/open-date-menu.ts'
import { INSERT_DATE, useInsertDate } from './ruling.tsx'
import type { InsertProps } from './shown-insert.ts'
import '../daily/daily.css'

/**
 * Lays a button without text of its own over the place of an inserted page's date, and opens the
 * date menu from it. The box comes from the kind of page or is measured from the date's text, with
 * this margin around it. The kept tag is drawn independently of the button.
 */
const MARGIN = 12

export function InsertDateHeader({ page }: InsertProps) {
  const { entry, kind, accent, live } = page
  const date = useInsertDate(page)
  // Stands below the other hooks, so that they run in the same order in every view mode.
  if (usePaperView().mode !== 'live') return null
  // With a day, the spoken name is made from that day. Without one, the date and the menu's title
  // are joined, and an empty date is dropped so that no stray comma is left.
  const day = dayOfInsertAnchor(entry.at)
  // The page of a week or a month has no day that could be moved or skipped.
  const spoken = day
    ? pageDateText('name', { date: dayLabelWithWeekday(day, 'dayInYear') })
    : [date, datePageText('menuTitle')].filter(Boolean).join(', ')
  const { baseline, size, weight } = INSERT_DATE
  const width = measureText(date, 'print', size, weight)
  // A date 100 wide at size 20 gives a box 124 by 44. It reaches 12 past the right edge `M.right`
  // and 12 below the baseline. Size and weight must be those the date is drawn with, or the box
  // won't fit it.
  const box =
    kind.dateBox ?? rectXYWH(M.right - width - MARGIN, baseline - size - MARGIN, width + 2 * MARGIN, size + 2 * MARGIN)
  // The tag needs only `entry.kept`, the button only `live`: a kept page that isn't live still
  // shows its tag.
  return (
    <>
      {entry.kept && <KeptTagAt right={M.right} top={M.headRuleY + 8} accent={accent} />}
      {live && (
        <button
          type="button"
          className="dp-press"
          data-insert-date=""
          tabIndex={isTouchForm() ? 0 : -1}
          aria-haspopup="dialog"
          aria-label={spoken}
          title={dateHelp(entry.kept === true)}
          style={rectStyle(box)}
          onClick={({ currentTarget }) =>
            openDateMenu({ ...insertDateMenuTarget(page), anchor: rectOf(currentTarget) })
          }
        />
      )}
    </>
  )
}
