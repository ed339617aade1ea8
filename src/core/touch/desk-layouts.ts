// Where paper and bars lie at rest in each touch form, for the desk to be painted round them. It is the layout of a day whatever
// page shows, so that neither turning nor zooming paints the desk anew.
import { insetRect, type Rect, rectBottom, rectXYWH } from '../base/rect.ts'
import type { DeskLayout } from '../desk/layout.ts'
import { RINGS_OUTSIDE } from '../page/rings.ts'
import { PAGE_DESIGN_SIZE } from '../page/sizes.ts'
import { barAtBottom, barAtTop } from './bar-placement.ts'
import { type CameraPose, pageFitCam } from './camera-pose.ts'
import {
  isLying,
  pencilCaseBand,
  phonePageArea,
  type PhoneScreen,
  phoneSideRail,
  phoneTopBarRect,
  phoneWeekStripRect,
} from './phone-bars.ts'
import { RAIL_HANDLE, type RailSide } from './rail-layout.ts'
import type { TabletPlan, TabletScreen } from './tablet-layout.ts'

/** Props lie close to the bars, and leave the desk next to the page bare. */
const PROP_ROOM = { above: 29, below: 56 }

export function phoneDeskLayout(screen: PhoneScreen): DeskLayout {
  const { width, height, insets, place } = screen
  // A phone on its side is painted for the weekly page without bars if that page fits the width.
  // Otherwise control falls through to the daily page, with the pencil case at the side.
  if (isLying(screen)) {
    const area = phonePageArea(screen, { pencilCase: false, weekStrip: false, topBar: false })
    const pose = pageFitCam('weekly', area, width / 2)
    const week = pageAt('weekly', pose)
    // The negative inset widens the paper by what the rings stick out, scaled by the zoom like the
    // page itself.
    const paper = [insetRect(week, -RINGS_OUTSIDE * pose.u, 0, 0, 0)]
    if (week.width <= area.width) return { width, height, insets, paper, bars: [], book: week, pageH: week.height }
  }
  const pencilCase = isLying(screen) ? 'side' : true
  const book = pageAt(
    'daily',
    pageFitCam('daily', phonePageArea(screen, { pencilCase, weekStrip: false, topBar: true })),
  )
  const day = { width, height, insets, paper: [book], book, pageH: book.height }
  const head = phoneTopBarRect(screen)
  if (pencilCase === 'side') return { ...day, bars: [head, phoneSideRail(screen)] }

  // The order matters: `pens.slice(0, 1)` below takes the week strip alone and leaves the pencil
  // case out of the lower limit.
  const pens = [phoneWeekStripRect(screen), pencilCaseBand(screen)]
  const above = [...(barAtBottom(place) ? [] : [head]), ...(barAtTop(place) ? pens : [])]
  const below = [...(barAtBottom(place) ? [head] : []), ...(barAtTop(place) ? [] : pens.slice(0, 1))]
  const top = Math.max(insets.top, ...above.map(rectBottom)) + PROP_ROOM.above
  // `Math.min` of nothing is Infinity, hence the test for an empty list. A lowest bar at y 700
  // gives 700 - 56 = 644.
  const bottom = (below.length ? Math.min(...below.map(({ y }) => y)) : height - insets.bottom) - PROP_ROOM.below
  // These two bands of desk, over and under the book, are handed on among the bars. If the bars
  // above end at 100, `top` is 129, and a book at y 120 makes a band of height -9, which the
  // filter drops.
  const bare = [rectXYWH(0, top, width, book.y - top), rectXYWH(0, rectBottom(book), width, bottom - rectBottom(book))]
  return { ...day, bars: [head, ...pens, ...bare.filter((band) => band.height > 0)] }
}

/**
 * A pose's x and y are the place on the screen of the page's top left corner, so only the size is
 * scaled.
 */
function pageAt(kind: 'daily' | 'weekly', { x, y, u }: CameraPose): Rect {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  return { x, y, width: width * u, height: height * u }
}

interface DailyPlan extends TabletPlan {
  readonly screen: TabletScreen
  readonly side: RailSide
  readonly collapsed: boolean
}

export function tabletDeskLayout(plan: DailyPlan): DeskLayout {
  const { book, pages, u, bar } = plan.layout
  const page = pages[0].rect
  // An open book has its bounds grown by 8 pixels on each side. A single page is grown by its
  // rings alone, in proportion to its zoom.
  const paper = book ? insetRect(book.bounds, -8, -8, -8, -8) : insetRect(page, 0, -RINGS_OUTSIDE * u, 0, 0)
  return {
    ...plan.screen,
    paper: [paper],
    bars: [bar ?? railColumn(plan)],
    book: book?.bounds ?? page,
    pageH: page.height,
  }
}

function railColumn({ screen: { width, height, insets }, side, collapsed, rail }: DailyPlan): Rect {
  // A collapsed rail leaves just its handle, 4 pixels from the edge instead of 10. The height
  // keeps 10 pixels free at both ends: 800 with insets of 20 gives 740, and never less than 1.
  const [wide, fromEdge] = collapsed ? [RAIL_HANDLE.hit, 4] : [rail.width, 10]
  const x = side === 'left' ? insets.left + fromEdge : width - insets.right - fromEdge - wide
  return rectXYWH(x, insets.top + 10, wide, Math.max(1, height - insets.top - insets.bottom - 20))
}
