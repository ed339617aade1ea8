// The pads and stickers of one page with their boxes, from the bottom of the stack to its top.
import { padTextArea } from '../art/pad-art.ts'
import { photosOnInsertPage } from '../inserts/photos.ts'
import { dayFaceOf } from '../page-plan/faces.ts'
import type { DayKey, PlannerData } from '../records/types.ts'
import { type Point } from '../base/rect.ts'
import { pointInMonth, pointInWeek, pointOnInsert } from './day-boxes.ts'
import { PAD_SIDE, padSideFor, placePadDrop, stickerSide } from './geometry.ts'
import { isMemoBox, type MemoBoxFace, snapMemoBoxTo } from './memo-box.ts'
import { type ItemOnPaper, itemsOfView } from './on-page.ts'
import { dayOfPlace, type PaperPage } from './paper-page.ts'
import { byStackOrder, type DecoView, PAD_LIMITS, type PadView } from './records.ts'

/** Anything that lies on a page above or below something else. */
export interface StackEntry {
  readonly id: string
  readonly z: number
  readonly t: string
}

interface ItemOfPage extends StackEntry {
  readonly ns: string
  readonly day: DayKey | null
  readonly col?: number
}

export interface PadPageItem extends ItemOfPage {
  readonly kind: 'pad'
  readonly read: PadView
  /** The top left corner. */
  readonly x: number
  readonly y: number
  readonly w: number
  readonly h: number
  /** How much smaller than its size says it is drawn. */
  readonly k: number
  /** Of a memo box. */
  readonly box?: MemoBoxFace
}

export interface DecoPageItem extends ItemOfPage {
  readonly kind: 'deco'
  readonly read: DecoView
  readonly cx: number
  readonly cy: number
  readonly side: number
}

export type PageItem = PadPageItem | DecoPageItem

/** An item that has not changed is the same object as the last time, so that it need not be drawn again. */
export function pageItems(data: PlannerData, page: PaperPage): PageItem[] {
  const { pads, decos } = itemsOfView(data, page)
  const items = [...pads.map((pad) => padItem(data, page, pad)), ...decos.map((deco) => decoItem(page, deco))]
  return items
    .filter((item) => item !== null)
    .map(sameAsBefore)
    .sort(byStackOrder)
}

export const memoBoxFaceOf = (data: PlannerData, day: DayKey): MemoBoxFace =>
  dayFaceOf(data, day) === 'tasks' ? 'tasks' : 'daily'

function basicsOf({ ns, id, view, col }: ItemOnPaper<PadView | DecoView>): ItemOfPage {
  return { ns, id, day: dayOfPlace(view.at), z: view.z, t: view.t, ...(col !== undefined && { col }) }
}

/** Where the item lies on the page, if it does; `half` leads from there to its middle. */
function storedPoint(page: PaperPage, { at, x = 0, y = 0, spot }: PadView | DecoView, half: number): Point | null {
  if (page.kind === 'month') return pointInMonth(page, { x, y, spot }, half)
  if (page.kind === 'insert')
    return pointOnInsert(page.days, { x, y, spot }, { x: half, y: half }, at !== `i:${page.id}`)
  const day = page.kind === 'weekly' && dayOfPlace(at)
  return day ? pointInWeek(page, day, { x, y, spot }) : { x, y }
}

function padItem(data: PlannerData, page: PaperPage, pad: ItemOnPaper<PadView>): PadPageItem | null {
  const read = pad.view
  if (isMemoBox(read.look)) {
    if (page.kind !== 'daily') return null
    const box = memoBoxFaceOf(data, page.day)
    const { x, y, width, height } = snapMemoBoxTo(box, read.x ?? 0, read.y ?? 0)
    return { kind: 'pad', ...basicsOf(pad), read, x, y, w: width, h: height, k: 1, box }
  }
  const side = padSideFor(read.sz, page.kind, read.pr)
  const stored = storedPoint(page, read, side / 2)
  if (!stored) return null
  const placed = placePadDrop({ kind: 'pad', page: page.kind, ...stored, side, mode: 'read' })
  if (placed.back) return null
  const k = side / PAD_SIDE[read.sz]
  const h = read.fold ? padTextArea(read.look, read.sz, k).folded : side
  return { kind: 'pad', ...basicsOf(pad), read, x: placed.x, y: placed.y, w: side, h, k }
}

function decoItem(page: PaperPage, deco: ItemOnPaper<DecoView>): DecoPageItem | null {
  const read = deco.view
  const side = stickerSide(read.s, page.kind, read.pr)
  const stored = storedPoint(page, read, 0)
  if (!stored) return null
  const placed = placePadDrop({ kind: 'sticker', page: page.kind, ...stored, size: side, mode: 'read' })
  const { x, y } = placed.back ? stored : placed
  return { kind: 'deco', ...basicsOf(deco), read, cx: x, cy: y, side }
}

const lastItems = new WeakMap<PadView | DecoView, PageItem>()

function sameAsBefore(item: PageItem): PageItem {
  const last = lastItems.get(item.read)
  if (last && Object.entries(item).every(([name, value]) => last[name as keyof PageItem] === value)) return last
  lastItems.set(item.read, item)
  return item
}

/** A pad's top left corner, a sticker's centre. */
export const itemPoint = (item: PageItem) =>
  item.kind === 'pad' ? { x: item.x, y: item.y } : { x: item.cx, y: item.cy }

export const stickerRoomLeft = (items: readonly PageItem[]): boolean =>
  items.filter((item) => item.kind === 'deco').length < PAD_LIMITS.stickersPerPage

/** The neighbour in the stack, round and round. */
export function nextItem(items: readonly PageItem[], id: string, backwards = false): PageItem | null {
  const at = items.findIndex((item) => item.id === id)
  if (at < 0) return items.at(backwards ? -1 : 0) ?? null
  return items.at((at + (backwards ? -1 : 1)) % items.length)!
}

/** All that an item can lie above or below: on inserted pages the photos as well. */
export function stackOf(data: PlannerData, page: PaperPage, items: readonly PageItem[]): readonly StackEntry[] {
  if (page.kind !== 'insert') return items
  const photos = photosOnInsertPage(data, page.id, page.part).map(({ id, read: { z, t } }) => ({ id, z, t }))
  return [...items, ...photos].sort(byStackOrder)
}

export const topZ = (stack: readonly StackEntry[]): number => Math.max(0, ...stack.map(({ z }) => z))

/** For a new item; none is needed on an empty page. */
export const zAbove = (stack: readonly StackEntry[]): number | undefined => (stack.length ? topZ(stack) + 1 : undefined)

/** Null when the item is there already, or not in the stack. */
export function frontZ(stack: readonly StackEntry[], id: string): number | null {
  const others = stack.filter((entry) => entry.id !== id)
  if (others.length === stack.length || stack.at(-1)!.id === id) return null
  return Math.max(...others.map(({ z }) => z)) + 1
}

export function backZ(stack: readonly StackEntry[], id: string): number | null {
  const others = stack.filter((entry) => entry.id !== id)
  if (others.length === stack.length || stack[0]!.id === id) return null
  return Math.min(...others.map(({ z }) => z)) - 1
}
