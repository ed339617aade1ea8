// Pages in the order in which they are turned, as a row of small pictures.
import { useEffect, useRef } from 'react'
import { isoWeekdayOfKey } from '../../../core/calendar/day-key.ts'
import { kindNames } from '../../../core/page-plan/kind-names.ts'
import type { PageOrderEntry } from '../../../core/page-plan/page-order.ts'
import { kindLabel } from '../../../core/page-plan/rule-texts.ts'
import { weekdayShort, wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { dayLabel } from '../../../core/texts/dates.ts'
import { PageThumb, type PageThumbProps } from '../../../paper/page-thumb.tsx'
import { useSession } from '../wizard/context.ts'

/**
 * Draws a list of pages as a row of labelled pictures, and single pages of the draft for this row
 * and for the leafing step. An entry only says which page is meant; the picture comes from the
 * session's draft store. The cover is an entry too, told by this kind alone, since it can share
 * its day and slot with the first day's page.
 */
export const COVER_KIND = 'cover'

interface OrderRowProps {
  readonly pages: readonly PageOrderEntry[]
  readonly width: number
  /** The places of the pages that lie open. */
  readonly marked?: readonly number[]
  /**
   * Gets the place in pages as passed in. Without it the labels are plain text and not buttons.
   */
  readonly onPick?: (index: number) => void
}

export function PageOrderRow({ pages, width, marked = [], onPick }: OrderRowProps) {
  const row = useRef<HTMLOListElement>(null)
  const last = marked.at(-1)
  // Runs when the last marked place changes, not whenever a new array comes in, so a redraw does
  // not undo the reader's own scrolling.
  useEffect(() => {
    // With nothing marked the lookup at -1 finds no child, and the row stays where it is.
    const [list, page] = [row.current!, row.current!.children[last ?? -1]]
    // Brings the page's left edge to the middle: at 400 in a list 300 wide it scrolls to 250.
    if (page instanceof HTMLElement) list.scrollTo({ left: page.offsetLeft - list.clientWidth / 2 })
  }, [last])
  return (
    <ol ref={row} className="wz-order" tabIndex={0}>
      {pages.map((page, at) => {
        const label = orderLabel(page)
        const looks = [page.slot === 0 && 'main', page.hidden && 'hidden', marked.includes(at) && 'on']
        return (
          <li
            key={`${page.kind === COVER_KIND} ${page.day} ${page.slot}`}
            className={looks.filter(Boolean).join(' ')}
            style={{ width: width + 12 }}
          >
            <DraftPage page={page} width={width} />
            {onPick ? (
              <button
                type="button"
                className="qm-ui wz-over"
                aria-label={`${dayLabel(page.day)} ${label}`}
                onClick={() => onPick(at)}
              >
                {label}
              </button>
            ) : (
              <span>{label}</span>
            )}
          </li>
        )
      })}
    </ol>
  )
}

export function DraftPage({
  page: { day, slot, kind },
  ...look
}: { page: PageOrderEntry } & Pick<PageThumbProps, 'width' | 'side' | 'eager'>) {
  return (
    <PageThumb
      store={useSession().draft}
      day={day}
      slot={slot}
      front={kind === COVER_KIND ? 'cover' : null}
      {...look}
    />
  )
}

/**
 * The order of the checks matters. A hidden page reads as off whatever it is, and the cover has to
 * come before slot 0, or it would be named after a weekday. A kind without a known name is shown
 * as it is.
 */
function orderLabel({ day, slot, kind, look, hidden }: PageOrderEntry): string {
  if (hidden) return wizardText('offTag')
  if (kind === COVER_KIND) return wizardText('step.cover')
  if (slot === 0) return weekdayShort(isoWeekdayOfKey(day))
  if (kind === 'ledger') return wizardText('card.ledger')
  return kindNames.has(kind) ? kindLabel(kind, look) : kind
}
