// What the tests of pads and stickers share: the open planner's page with its keys, and a mouse that can be held down.
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect } from 'vitest'
import type { Point } from '../../core/base/rect.ts'
import { listDecos, listPads } from '../../core/pads/records.ts'
import type { ExtBag, ExtRecord } from '../../core/records/types.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { endEdit } from '../../ui/state/editing.ts'
import { PageFace, type PageFaceProps } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'
import { setDeskLink } from './desk-link.ts'
import { setDeskPadsHidden } from './desk-prefs.ts'
import { closePadDrawer } from './drawer/drawer-store.ts'
import { DrawerHost } from './drawer/drawer.tsx'
import { frameOf } from './layer/live-layers.ts'
import { clearPadSelection } from './selection.ts'
import { ToTasksQuestionHost } from './to-tasks-question.tsx'

/**
 * `showPaper` gives this week to the nav store whatever day is asked for, so the days of a test
 * should lie within it.
 */
export const monday = '2026-03-09'
let root: Root

/** Call once at the top of a test file. */
export function withPaper(): void {
  beforeEach(() => void (root = createRoot(document.body.appendChild(document.createElement('div')))))
  afterEach(() => {
    // The stores belong to modules and outlast the root, so they are put back after each test. The
    // edit ends first, while its field is still mounted.
    endEdit()
    clearPadSelection()
    closePadDrawer()
    setDeskLink(null)
    setDeskPadsHidden(false)
    root.unmount()
  })
}

export const onDay = (x: number, y: number) => ({ at: `d:${sampleDay}`, pg: 'd', x, y })
/**
 * `more` replaces whole fields: a `loc` in it has to be complete, as it is not merged with the one
 * made from `x` and `y`.
 */
export const padAt = (x: number, y: number, more: ExtRecord = {}): ExtRecord => ({
  loc: { ...onDay(x, y), on: 'page' },
  sz: 'm',
  look: 'base/butter',
  text: '',
  pr: 100,
  ...more,
})
export const stickerAt = (x: number, y: number): ExtRecord => ({ loc: onDay(x, y), k: 'base/star', s: 100, pr: 100 })

/**
 * The keys of `pads` and `stickers` are the ids by which `stored` and `itemElement` find them
 * again.
 */
interface Stuck {
  readonly pads?: Record<string, ExtRecord>
  readonly stickers?: Record<string, ExtRecord>
  readonly ext?: ExtBag
}

export async function openPaper({ pads = {}, stickers = {}, ext }: Stuck = {}, page: Partial<PageFaceProps> = {}) {
  const { entry, data } = samplePlanner('ko')
  // Notices left by an earlier test would otherwise turn up in `noticeTexts`.
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  // The sample's own `ext` is dropped. An `ext` from the test comes last and replaces a month's
  // whole bag if it uses the same key.
  plannerStore.useMemoryBook(entry, { ...data, ext: { 'pad-2026-03': pads, 'deco-2026-03': stickers, ...ext } })
  await showPaper(page)
}

export async function showPaper(page: Partial<PageFaceProps> = {}): Promise<void> {
  const { kind = 'daily', day = sampleDay, slot = 0, front = null } = page
  // Both stores are set before rendering, so that the first drawing already sees the right page.
  sharedStore.setState({ kind })
  navStore.getState().set({ day, week: monday, front, slot })
  // The page is in the document as soon as this returns; only parts that load at first need are
  // still awaited below.
  flushSync(() =>
    root.render(
      <>
        <PageFace kind={kind} day={day} week={monday} front={null} {...page} />
        <DrawerHost />
        <ToTasksQuestionHost />
      </>,
    ),
  )
  await partsLoaded()
}

export const stored = (id: string) => [...allPads(), ...allStickers()].find((entry) => entry.id === id)?.item
export const allPads = () => listPads(plannerStore.getState().data)
export const allStickers = () => listDecos(plannerStore.getState().data)
export const noticeTexts = () => plannerStore.getState().notices.map(({ message }) => message)
/**
 * The type hides it, but the result is null when the item is not drawn.
 */
export const itemElement = (id: string) => document.querySelector<HTMLElement>(`[data-paper-pad="${id}"]`)!

export async function found(selector: string): Promise<HTMLElement> {
  await expect.poll(() => document.querySelector(selector)).not.toBeNull()
  return document.querySelector<HTMLElement>(selector)!
}

/** The point of the window at which a point of the page lies. */
export function onScreen(x: number, y: number): Point {
  // With the layer's left edge at 100 and `u` at 0.5, x 40 on the page lies at 120 in the window.
  const { left, top, u } = frameOf(document.querySelector<HTMLElement>('[data-paper-pads]'))!
  return { x: left + x * u, y: top + y * u }
}

/** Presses what lies at the point, or the element; the button stays down until `up`. */
export function pressAt(start: Point, element = document.elementFromPoint(start.x, start.y)!, pointerType = 'mouse') {
  // The last point is kept, so `up` lets go where the last `move` ended.
  let at = start
  const send = (type: string, more: PointerEventInit = {}) => {
    const event = { bubbles: true, cancelable: true, pointerId: 1, pointerType, clientX: at.x, clientY: at.y }
    // Each event goes to the element that was pressed, even when the point has left it. The flush
    // lets a test look at the result in its next line.
    flushSync(() => void element.dispatchEvent(new PointerEvent(type, { ...event, buttons: 1, ...more })))
  }
  const pointer = {
    move(to: Point, more?: PointerEventInit) {
      at = to
      send('pointermove', more)
      return pointer
    },
    up: () => send('pointerup', { buttons: 0 }),
  }
  send('pointerdown')
  return pointer
}

/** How many steps undo can take back; they are taken back by it. */
export function undoAll(): number {
  // This changes the planner: afterwards everything that could be undone is gone.
  let steps = 0
  while (plannerStore.undo()) steps++
  return steps
}
