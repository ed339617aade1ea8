// Where something comes to lie that nobody puts down. A page that is near is seen only in part.
import type { Point } from '../../core/base/rect.ts'
import { type PaperPage, samePaperPage } from '../../core/pads/paper-page.ts'
import { pageCentre } from '../../core/pads/placing.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { paperPageAt } from './hit-test.ts'
import { liveLayers } from './layer/live-layers.ts'
import { padPaperNow } from './page-in-front.ts'

/** The paper in the middle of the window, while `page` reaches out of it. */
function nearPaper(page: PaperPage) {
  const box = [...liveLayers].find(([, shown]) => samePaperPage(shown, page))?.[0].getBoundingClientRect()
  const isWhole = !box || (box.left > -1 && box.top > -1 && box.right < innerWidth + 1 && box.bottom < innerHeight + 1)
  return isWhole ? null : paperPageAt(innerWidth / 2, innerHeight / 2)
}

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
