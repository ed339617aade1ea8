// Where something comes to lie that nobody puts down. A page that is near is seen only in part.
import type { Point } from '../../core/base/rect.ts'
import { type PaperPage, samePaperPage } from '../../core/pads/paper-page.ts'
import { pageCentre } from '../../core/pads/placing.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { paperPageAt } from './hit-test.ts'
import { frameOf, type LayerFrame, liveLayers } from './layer/live-layers.ts'
import { padPaperNow } from './page-in-front.ts'

/** Where a page lies in the window, and whether all of it does. Null while it is not shown. */
export function paperFrame(
  page: PaperPage,
): (LayerFrame & { readonly layer: HTMLElement; readonly isWhole: boolean }) | null {
  const layer = [...liveLayers].find(([, shown]) => samePaperPage(shown, page))?.[0]
  const frame = layer && frameOf(layer)
  if (!frame) return null
  const { left, top, right, bottom } = layer.getBoundingClientRect()
  return { ...frame, layer, isWhole: left > -1 && top > -1 && right < innerWidth + 1 && bottom < innerHeight + 1 }
}

/** The paper in the middle of the window, while `page` reaches out of it. */
const nearPaper = (page: PaperPage) =>
  paperFrame(page)?.isWhole === false ? paperPageAt(innerWidth / 2, innerHeight / 2) : null

/** The page in front, or the one beside it that one looks at. */
export function paperInSight(): PaperPage | null {
  const page = padPaperNow()
  return page && (nearPaper(page)?.page ?? page)
}

/** The middle of what is seen of a page. */
export function middleInSight(page: PaperPage, middle = pageCentre(page, todayKey())): Point {
  const near = nearPaper(page)
  return near && samePaperPage(near.page, page) ? { x: near.x, y: near.y } : middle
}
