// Where on the screen the anchors of a touch step lie, and the way that the ghost finger goes among them.
import { type Point, type Rect, rectBottom, rectCentre, rectRight, rectXYWH } from '../../../core/base/rect.ts'
import { DailyPageGeometry as P } from '../../../core/daily/layout.ts'
import { mottoFaceLayout } from '../../../core/front/layout.ts'
import { cornerTurnZones } from '../../../core/page/corners.ts'
import { edgeDepths, edgeZoneWidth, END_DEPTH, LEAST_CORNER } from '../../../core/touch/tablet-zones.ts'
import { DAILY_TOUR_SPOTS } from '../../../core/tours/days.ts'
import { grownRect, onScreen, overlapOf, padHoles, type PageBox } from '../../../core/tours/shapes.ts'
import type { GuideAnchor, GuideTourStep, PaperAnchor } from '../../../core/tours/touch/steps.ts'
import { activePaperCamera } from '../../../devices/phone/camera/paper-camera.ts'
import { canFlip } from '../../../store/nav/flip.ts'
import { currentPos } from '../../../store/nav/nav-store.ts'
import { getTimetableClock } from '../../../ui/state/timetable-clock.ts'
import { markedRect, pagesOnScreen, windowRect } from '../anchors.ts'

/**
 * An anchor that is not on the screen falls out here, so there may be fewer holes than anchors,
 * and a hole's index does not tell which anchor it came from.
 */
export const guideHoles = ({ anchors }: GuideTourStep): Rect[] =>
  padHoles(
    anchors.flatMap((anchor) => anchorRect(anchor) ?? []),
    7,
    windowRect(),
  )

function anchorRect(anchor: GuideAnchor): Rect | null | undefined {
  if (!anchor.startsWith('paper.'))
    // A bar without room for the book has it in its menu.
    return markedRect(anchor) ?? (anchor === 'chrome.book' ? markedRect('chrome.settings') : null)
  // The paper is found by the geometry of its pages, the rest by marked elements. With a camera at
  // work only the part of the rectangle within its visible area counts; without one the rectangle
  // stays whole.
  const rect = paperAnchors[anchor as PaperAnchor]()
  const camera = activePaperCamera()
  return rect && camera ? overlapOf(rect, camera.aims.areaFor(camera.view), 1) : rect
}

/** A page of another look has no mark of its day, and gets no holes. */
const dayPage = (): PageBox | undefined => pagesOnScreen('daily', currentPos().day)[0]

/**
 * Takes a rectangle in the page's own measures and answers where it lies on the screen, or
 * undefined when no page of the current day is shown.
 */
function onDay(rect: Rect): Rect | undefined {
  const page = dayPage()
  return page && onScreen(page, rect)
}

/**
 * The zones are measured from the corner of the page's box, so its offset is added: a zone at 300
 * in a box at 100 lies at 400. The second zone is the one that turns forward, the first turns
 * back.
 */
function corner(kind: 'daily' | 'weekly', { box }: PageBox, forward: boolean): Rect {
  const { x, y, width, height } = cornerTurnZones(kind, box, LEAST_CORNER)[forward ? 1 : 0]!
  return rectXYWH(box.x + x, box.y + y, width, height)
}

const M = mottoFaceLayout('daily')

/**
 * Functions and not rectangles, since the pages and the position can differ at each asking.
 */
const paperAnchors: Record<PaperAnchor, () => Rect | undefined> = {
  'paper.timetable': () => onDay(DAILY_TOUR_SPOTS.timetable),
  'paper.tasks': () => onDay(DAILY_TOUR_SPOTS.tasks),
  'paper.dday': () => onDay(DAILY_TOUR_SPOTS.dday),
  'paper.motto'() {
    const [page] = pagesOnScreen('daily', 'motto')
    return (
      page && onScreen(page, rectXYWH(M.topRule.lower, M.top, M.bottomRule.upper - M.topRule.lower, M.bottom - M.top))
    )
  },
  'paper.page'() {
    if (currentPos().kind === 'weekly') return pagesOnScreen('weekly').at(-1)?.box
    const page = dayPage() ?? pagesOnScreen('daily')[0]
    // A negative growth draws the hole in from the page's border: at a `u` of 0.5 it is 15 pixels.
    return page && grownRect(page.box, -30 * page.u)
  },
  'paper.outerEdge'() {
    // Sorted from the right, so `page` is the rightmost. Two pages give a strip along its right
    // edge, a single one gives its forward corner, and none gives undefined.
    const [page, other] = pagesOnScreen('daily').toSorted((a, b) => b.box.x - a.box.x)
    if (!page || !other) return page && corner('daily', page, true)
    const width = edgeZoneWidth(edgeDepths.daily[1], page.u)
    return { ...page.box, x: rectRight(page.box) - width, width }
  },
  'paper.bottomEdge'() {
    // The strip lies where the next flip can start: at the foot of the lower page when there is a
    // week ahead, else along the top of the upper page, whose own `y` is then kept.
    const forward = canFlip(1)
    const [page, other] = pagesOnScreen('weekly').toSorted((a, b) => (forward ? b.box.y - a.box.y : a.box.y - b.box.y))
    if (!page || !other) return page && corner('weekly', page, forward)
    const height = edgeZoneWidth(END_DEPTH, page.u)
    return { ...page.box, height, ...(forward && { y: rectBottom(page.box) - height }) }
  },
}

const GHOST_MARGIN = 24

/**
 * Answers where the finger starts and ends, or null when there is nothing to show. The outer edge
 * is asked about before the plain turn, as a turn step with that anchor would otherwise get the
 * sweep across its hole.
 */
export function ghostPathFor(
  { tries, anchors }: GuideTourStep,
  hole: Rect | undefined,
  paintRow: number,
): readonly [Point, Point] | null {
  if (!hole) return null
  const at = (across: number, down: number) => ({ x: hole.x + across * hole.width, y: hole.y + down * hole.height })
  // The end is held at least the margin from the left and the top: from 500 a move of -640 would
  // end at -140 and ends at 24. The start is left as given.
  const moved = (from: Point, dx: number, dy: number) =>
    [from, { x: Math.max(from.x + dx, GHOST_MARGIN), y: Math.max(from.y + dy, GHOST_MARGIN) }] as const
  // Painting takes only the presence of a hole, not its shape: the finger goes from the centre of
  // the row's first cell five cells to the right.
  if (tries === 'paint') {
    const top = P.hourY(getTimetableClock().displayRow(paintRow))
    const cell = onDay(rectXYWH(P.slotsLeft, top, P.cell, P.hourPitch))
    return cell ? moved(rectCentre(cell), 5 * cell.width, 0) : null
  }
  // Far enough for the page to land also without a flick, and clear of the screen's edge, where the system's gestures begin.
  const isCorner = hole.width > hole.height
  if (anchors.includes('paper.outerEdge'))
    return moved(isCorner ? at(0.3, 0.5) : at(0.5, 0.82), -Math.min(640, 0.82 * innerWidth), -24)
  if (tries === 'turn') return [at(0.88, 0.5), at(0.08, 0.5)]
  if (tries !== 'weekFlip') return null
  // The finger goes up to turn forward and down to turn back.
  const way = canFlip(1) ? -1 : 1
  if (anchors.includes('paper.bottomEdge')) {
    const pageHeight = pagesOnScreen('weekly')[0]?.box.height ?? Infinity
    const isEdge = hole.width > 4 * hole.height
    // The shortest of the three lengths wins: a window 800 high allows 672, but a page of 400 cuts
    // it to 600. With no weekly page the height is infinite and drops out.
    return moved(at(isEdge ? 0.72 : 0.3, 0.5), -24, way * Math.min(720, 0.84 * innerHeight, 1.5 * pageHeight))
  }
  // Forward this runs from 0.85 of the hole's height up to 0.15, and back the other way.
  return [at(0.5, 0.5 - 0.35 * way), at(0.5, 0.5 + 0.35 * way)]
}
