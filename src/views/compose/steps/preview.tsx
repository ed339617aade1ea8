// The last step: leafing through the first two weeks.
import { useState } from 'react'
import { clamp } from '../../../core/base/numbers.ts'
import { wizardText } from '../../../core/page-plan/wizard-texts.ts'
import { thumbHeight } from '../../../paper/page-thumb.tsx'
import { KitIcon } from '../../../ui/icons/icon.tsx'
import { type StepRoom, usePageOrder, useSession } from '../wizard/context.ts'
import { PagesWithoutEnd } from './parts.tsx'
import { COVER_KIND, DraftPage, PageOrderRow } from './order-row.tsx'

/**
 * Puts the cover before the pages that are not hidden and shows one of them on a phone, otherwise
 * a spread of two. A single wanted place drives it all: the arrows and the row below set it, and
 * the open pages, the caption and the marks are derived from it on each render.
 */
export function PreviewStep({ phone, width, height }: StepRoom) {
  const { refDay } = useSession()
  const pages = [{ day: refDay, slot: 0, kind: COVER_KIND }, ...usePageOrder(14).filter((page) => !page.hidden)]
  const [wanted, setWanted] = useState(0)
  // The list can get shorter while wanted stays, so it is held in range here. The cover is always
  // in the list, so there is a page to show.
  const index = clamp(wanted, 0, pages.length - 1)
  // The cover lies alone on the right.
  const left = 2 * Math.floor((index + 1) / 2) - 1
  // Place 0 gives [-1, 0], places 1 and 2 both give [1, 2]. A place without a page is drawn as an
  // empty half of the same width.
  const open = phone ? [index] : [left, left + 1]
  // The smallest of three limits. The height of a page one wide is its ratio, so dividing by it
  // gives the widest page that fits the height.
  const pageWidth = Math.min(
    phone ? width * 0.72 : (width - 140) / 2,
    300,
    Math.max(160, height) / thumbHeight('daily', 1),
  )
  // Steps by as many pages as lie open: back from [1, 2] asks for -1, which is clamped to the
  // cover. An arrow that cannot turn stays focusable, so the click checks for itself.
  const turn = (way: 1 | -1, possible: boolean) => (
    <button
      type="button"
      className="qm-ui wz-round"
      aria-label={wizardText(way > 0 ? 'pageAfter' : 'pageBefore')}
      aria-disabled={!possible}
      onClick={() => possible && setWanted(open[0]! + way * open.length)}
    >
      <KitIcon name={way > 0 ? 'chevronRight' : 'chevronLeft'} size={15} />
    </button>
  )
  return (
    <>
      <div className="wz-leaf">
        {turn(-1, open[0]! > 0)}
        <div className="wz-spread">
          {open.map((at, half) => {
            const page = pages[at]
            if (page)
              return (
                <DraftPage
                  key={at}
                  eager
                  page={page}
                  width={pageWidth}
                  side={!phone && half === 0 ? 'verso' : 'recto'}
                />
              )
            return <i key={at} className={at > 0 ? 'blank' : ''} style={{ width: pageWidth }} />
          })}
        </div>
        {turn(1, open.at(-1)! < pages.length - 1)}
      </div>
      <p className="wz-note wz-caption" role="status">
        {wizardText('flip', { a: index + 1, n: pages.length })}
      </p>
      <PagesWithoutEnd />
      <PageOrderRow
        pages={pages}
        width={phone ? 34 : 40}
        marked={open.filter((at) => at in pages)}
        onPick={setWanted}
      />
    </>
  )
}
