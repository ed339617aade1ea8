// Where a clicked sticker goes while an opened sheet lies over the middle of the page.
import { type Point, rectXYWH } from '../../../core/base/rect.ts'
import { rectsOverlap } from '../../../core/window/rects.ts'
import { frameOf, liveLayers } from '../layer/live-layers.ts'

const STEP = 12
const AIR = 6

/** The sheet with all that belongs to it. */
const openedSheet = () => {
  const sheet = document.querySelector('[data-sticker-sheet]')
  return (sheet?.closest('[role="group"], [role="dialog"]') ?? sheet)?.getBoundingClientRect() ?? null
}

export const isSheetOpen = (): boolean => openedSheet() !== null

/**
 * The point of the window nearest to the middle of the paper in front where a sticker of that side is seen whole and covers nothing stuck there.
 * `takes` says whether one can be stuck there. Null where the sheet leaves no room.
 */
export function pointBesideSheet(side: number, takes: (point: Point) => boolean): Point | null {
  const sheet = openedSheet()
  const papers = [...liveLayers.keys(), ...document.querySelectorAll<HTMLElement>('[data-cover-paper]')]
  const box = papers.find((layer) => frameOf(layer) !== null)?.getBoundingClientRect()
  if (!sheet || !box) return null
  // A page that is near reaches out of the window.
  const [left, top] = [Math.max(0, box.left), Math.max(0, box.top)]
  const [right, bottom] = [Math.min(innerWidth, box.right), Math.min(innerHeight, box.bottom)]
  const bar = document.querySelector('[data-pad-bar]')?.getBoundingClientRect()
  const others = Array.from(document.querySelectorAll('[data-paper-pad], [data-cover-deco]'), (other) =>
    other.getBoundingClientRect(),
  )
  const taken = [sheet, ...(bar ? [bar] : []), ...others]
  const points: Point[] = []
  for (let x = left + side / 2 + AIR; x <= right - side / 2 - AIR; x += STEP)
    for (let y = top + side / 2 + AIR; y <= bottom - side / 2 - AIR; y += STEP) points.push({ x, y })
  const middle = { x: (left + right) / 2, y: (top + bottom) / 2 }
  const distance = ({ x, y }: Point) => Math.hypot(x - middle.x, y - middle.y)
  const isFree = ({ x, y }: Point) => {
    const own = rectXYWH(x - side / 2, y - side / 2, side, side)
    return y - side / 2 > 0 && !taken.some((other) => rectsOverlap(own, other))
  }
  return (
    points
      .filter(isFree)
      .sort((one, other) => distance(one) - distance(other))
      .find(takes) ?? null
  )
}
