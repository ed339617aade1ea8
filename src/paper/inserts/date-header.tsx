// The date of an inserted page as a button, and the tag of a page that is kept from before its day changed its type.

import { headerTagText } from '../../core/daily/texts.ts'
import { insertText } from '../../core/inserts/texts.ts'
import { rectXYWH } from '../../core/base/rect.ts'
import { INSERT_PAGE_METRICS as M } from '../../core/page/regions.ts'
import { isTouchForm } from '../../ui/state/device.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { KeptTagAt } from '../daily/header-tags.tsx'
import { usePaperView } from '../frame/page-context.ts'
import { rectStyle } from '../frame/page-drawing.tsx'
import { measureText } from '../text/role-text.ts'
import { insertDateMenuTarget, pageDateMenuItems } from '../tools/date-menu-items.ts'
import { INSERT_DATE, useInsertDate } from './ruling.tsx'
import type { InsertProps } from './shown-insert.ts'
import '../daily/daily.css'

const MARGIN = 12

export function InsertDateHeader({ page }: InsertProps) {
  const { entry, kind, accent, live } = page
  const date = useInsertDate(page)
  if (usePaperView().mode !== 'live') return null
  const { baseline, size, weight } = INSERT_DATE
  const width = measureText(date, 'print', size, weight)
  const box =
    kind.dateBox ?? rectXYWH(M.right - width - MARGIN, baseline - size - MARGIN, width + 2 * MARGIN, size + 2 * MARGIN)
  const name = insertText('thisPage')
  return (
    <>
      {entry.kept && <KeptTagAt right={M.right} top={M.headRuleY + 8} accent={accent} />}
      {live && (
        <button
          type="button"
          className="dp-press"
          data-insert-date=""
          tabIndex={isTouchForm() ? 0 : -1}
          aria-haspopup="menu"
          aria-label={date ? `${date}, ${name}` : name}
          title={isTouchForm() ? undefined : entry.kept ? `${name} · ${headerTagText('keptHelp')}` : name}
          style={rectStyle(box)}
          onClick={(event) => {
            endEdit()
            page.openMenu(event, pageDateMenuItems(insertDateMenuTarget(page), page.planner))
          }}
        />
      )}
    </>
  )
}
