// Where the phone's bars stand and what they leave to the page. Bars and camera both read it here, so that they always agree.
import { clamp } from '../base/numbers.ts'
import { type Rect, rectBottom, type Size } from '../base/rect.ts'
import type { PageKind } from '../records/types.ts'
import { barAtBottom, barAtTop, type PhoneBarPlacement } from './bar-placement.ts'

export interface PhoneScreen extends Size {
  readonly insets: { readonly top: number; readonly right: number; readonly bottom: number; readonly left: number }
  readonly place: PhoneBarPlacement
}

export interface PaperGeometry {
  readonly kind: PageKind
  /** The cover or the first page is shown. */
  readonly front: boolean
  readonly screen: PhoneScreen
  readonly keyboardUp: boolean
}

export const PHONE_BARS = { head: 44, band: 58, tag: 22, rail: 100, pill: 40, keyboard: 50, gap: 6, side: 10 } as const
const { head, band, tag, rail, pill, gap, side } = PHONE_BARS
/** Between the pen case and its tag. */
const TAG_GAP = 7

export const isLying = ({ width, height }: Size): boolean => width > height

const belowTopInset = (top: number) => top + (top > 30 ? 2 : 6)
export const belowTopBar = (topInset: number): number => belowTopInset(topInset) + head

/** A low inset is only the line of the home gesture, into which a bar may reach. */
function aboveBottomInset({ height, insets: { bottom } }: PhoneScreen): number {
  return height - bottom + (bottom > 32 ? -6 : bottom > 0 ? 4 : -8)
}

function bar({ width, insets }: PhoneScreen, y: number, height: number, margin: number = side): Rect {
  return { x: insets.left + margin, y, width: Math.max(0, width - insets.left - insets.right - 2 * margin), height }
}

export function phoneTopBarRect(screen: PhoneScreen): Rect {
  if (!barAtBottom(screen.place)) return bar(screen, belowTopInset(screen.insets.top), head)
  const overBand = screen.place === 'bottom' && !isLying(screen)
  return bar(screen, (overBand ? pencilCaseBand(screen).y - gap : aboveBottomInset(screen)) - head, head)
}

/** The band in which the pen case of a day stands too. */
export function phoneWeekStripRect(screen: PhoneScreen): Rect {
  const { place, insets } = screen
  if (!barAtTop(place)) return bar(screen, aboveBottomInset(screen) - band, band)
  return bar(screen, place === 'top' ? belowTopBar(insets.top) + gap : belowTopInset(insets.top), band)
}

const tagAt = (pens: Rect, up: boolean): Rect => ({
  ...pens,
  y: up ? rectBottom(pens) + TAG_GAP : pens.y - TAG_GAP - tag,
  height: tag,
})

/** The room of the pen's tag, on the page's side of the case. */
export const pencilCaseBand = (screen: PhoneScreen): Rect => tagAt(phoneWeekStripRect(screen), barAtTop(screen.place))

/** Where a short notice lies over nothing that is pressed or read: over that tag, wherever an upright phone shows it. */
export function phoneNoticeFloor(geometry: PaperGeometry, withPens: boolean): number | null {
  const { screen } = geometry
  const { pencilCase, weekStrip } = shownBars(geometry)
  const inWeek = weekStrip && withPens
  if (pencilCase !== true && !inWeek) return null
  const pens = inWeek ? phoneWeekBarLayout(screen, true).pencilCase : phoneWeekStripRect(screen)
  return rectBottom(tagAt(pens, barAtTop(screen.place))) + gap
}

/** The pen case of a lying phone. */
export function phoneSideRail(screen: PhoneScreen): Rect {
  const { width, height, insets, place } = screen
  const [top, bottom] = barAtBottom(place)
    ? [insets.top + 8, phoneTopBarRect(screen).y - gap]
    : [belowTopBar(insets.top) + gap, height - Math.max(insets.bottom, 8)]
  return { x: width - insets.right - side - rail, y: top, width: rail, height: Math.max(0, bottom - top) }
}

export interface ShownBars {
  readonly pencilCase: boolean | 'side'
  readonly weekStrip: boolean
  readonly topBar: boolean
}

/** The head bar gives way to a lying week, and to a keyboard that would leave no page or cover it. */
export function shownBars({ kind, front, screen, keyboardUp }: PaperGeometry): ShownBars {
  const [lying, week] = [isLying(screen), kind === 'weekly' && !front]
  return {
    pencilCase: kind === 'daily' && (lying ? 'side' : true),
    weekStrip: week && !lying,
    topBar: !(week && lying) && !(keyboardUp && (lying || barAtBottom(screen.place))),
  }
}

/** The top of the highest bar at the screen's bottom; null without one. */
export function phoneBarEdges(screen: PhoneScreen, { pencilCase, weekStrip, topBar }: ShownBars): number | null {
  const tops: number[] = []
  if (!barAtTop(screen.place) && pencilCase === true) tops.push(pencilCaseBand(screen).y)
  if (!barAtTop(screen.place) && weekStrip) tops.push(phoneWeekStripRect(screen).y)
  if (barAtBottom(screen.place) && topBar) tops.push(phoneTopBarRect(screen).y)
  return tops.length > 0 ? Math.min(...tops) : null
}

export function phonePageArea(screen: PhoneScreen, { pencilCase, weekStrip, topBar }: ShownBars): Rect {
  const { width, height, insets, place } = screen
  let [top, bottom] = [insets.top, height - insets.bottom]
  const keepClear = (rect: Rect, above: boolean, by: number) => {
    if (above) top = Math.max(top, rectBottom(rect) + by)
    else bottom = Math.min(bottom, rect.y - by)
  }
  if (topBar) keepClear(phoneTopBarRect(screen), !barAtBottom(place), gap)
  if (pencilCase === true) keepClear(pencilCaseBand(screen), barAtTop(place), 3)
  else if (weekStrip) keepClear(phoneWeekStripRect(screen), barAtTop(place), gap)
  const right = pencilCase === 'side' ? phoneSideRail(screen).x - gap : width - insets.right
  return { x: insets.left, y: top, width: Math.max(1, right - insets.left), height: Math.max(1, bottom - top) }
}

/** The bars beyond the strip of an upright week: its mode bar, and while time is painted the pen case before it. */
export function phoneWeekBarLayout(screen: PhoneScreen, withPens: boolean) {
  const strip = phoneWeekStripRect(screen)
  const up = barAtTop(screen.place)
  const start = up
    ? rectBottom(strip)
    : Math.min(strip.y, barAtBottom(screen.place) ? phoneTopBarRect(screen).y : Infinity)
  const beyond = (distance: number, height: number) => (up ? start + distance : start - distance - height)
  const distance = gap + (withPens ? band + TAG_GAP + tag + gap : 0)
  const width = Math.min(strip.width, 260)
  return {
    up,
    pencilCase: bar(screen, beyond(gap, band), band),
    mode: { x: strip.x + (strip.width - width) / 2, y: beyond(distance, pill), width, height: pill },
    /** Where the page's area ends. */
    limit: beyond(distance + pill + gap, 0),
  }
}

/** How wide a pen's place is, and whether text, marker and decorating have buttons of their own beside the eraser. */
export function penCaseSlotLayout(width: number, pens: number) {
  const [usable, count] = [width - 21, Math.max(1, pens)]
  const separate = usable / (count + 3) >= 36
  const slots = count + (separate ? 4 : 2)
  const slot = clamp(usable / slots - 0.5, 32, 46)
  return { slot, separate, scrolls: slots * slot > usable + 0.5 }
}

/** Without a soft keyboard it ends where the band at the bottom would. */
export function keyboardBarRect(screen: PhoneScreen, keyboardTop: number | null): Rect {
  const bottom = keyboardTop === null ? aboveBottomInset(screen) : keyboardTop - gap
  return bar(screen, bottom - PHONE_BARS.keyboard, PHONE_BARS.keyboard, 8)
}

/** What is left of an area above the keyboard and its bar. */
export function clipAboveKeyboard(area: Rect, keyboardTop: number, withBar: boolean): Rect {
  const bottom = Math.min(rectBottom(area), keyboardTop - (withBar ? PHONE_BARS.keyboard + gap : 0))
  return { ...area, height: Math.max(40, bottom - area.y) }
}

/** How far the desk's colour reaches over the paper behind the bars. `solid` is the share of the top one that hides it all. */
export function edgeScrimSizes(screen: PhoneScreen, headShown: boolean) {
  const { height, insets, place } = screen
  const [above, below]: [Rect[], Rect[]] = [[], []]
  if (headShown) (barAtBottom(place) ? below : above).push(phoneTopBarRect(screen))
  if (!isLying(screen)) (barAtTop(place) ? above : below).push(phoneWeekStripRect(screen))
  const solid = Math.max(insets.top, (above[0]?.y ?? 0) - 2)
  const top = Math.max(insets.top + 10, ...above.map(rectBottom)) + 2
  const middles = below.map((rect) => rect.y + rect.height / 2)
  const bottom = middles.length > 0 ? height - Math.min(...middles) : Math.max(insets.bottom, 8) + 10
  return { top, solid: Math.min(0.98, solid / top), bottom }
}
