/*
 * Opens a stored cover with one pad and one sticker in a real browser and works on it with
 * pointer, keyboard and menu. The results are read from the stored records, the number of undo
 * steps and the page itself. Points are written in units of the face and turned into window pixels
 * by `onCover`, so the numbers hold at whatever scale the cover is shown. A test opens its cover
 * first, since `onCover` measures the one in the page.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { coverDecorations } from '../../../core/cover/design.ts'
import { coverDecoLoc, coverPadLoc } from '../../../core/cover/places.ts'
import { listInkGroups } from '../../../core/ink/groups.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { openPadDrawer } from '../drawer/drawer-store.ts'
import { TOP_BAND_PX } from '../../../core/pads/spacing.ts'
import { frameOf } from '../layer/live-layers.ts'
import {
  allPads,
  allStickers,
  found,
  noticeTexts,
  openPaper,
  pressAt,
  stored,
  undoAll,
  withPaper,
} from '../testing.tsx'
import { recentStickers, setBookQuery, stickerSize } from '../../../store/stickers/book.ts'
import { CoverStillItems } from './cover-item.tsx'

withPaper()

/**
 * `later` stands for a field that this code does not know. The moves below expect it to survive in
 * the stored place.
 */
const pad = { loc: { ...coverPadLoc({ x: 400, y: 800 }), later: 1 }, sz: 's', look: 'base/cat', text: 'a' }
const sticker = { loc: { ...coverDecoLoc({ x: 300, y: 300 }), later: 1 }, k: 'base/star' }
const openCover = (kind: 'daily' | 'weekly' = 'daily') =>
  openPaper({ pads: { pad }, stickers: { sticker } }, { front: 'cover', kind })

/**
 * Measures the cover anew at each call. Without a cover in the page it throws.
 */
function onCover(x: number, y: number) {
  const { left, top, u } = frameOf(document.querySelector<HTMLElement>('[data-cover-paper]'))!
  return { x: left + x * u, y: top + y * u }
}

/**
 * The right click raises `contextmenu`, which opens the menu without a hold. Rows are found by the
 * words that the user sees.
 */
async function choose(selector: string, row: string): Promise<void> {
  await userEvent.click(await found(selector), { button: 'right' })
  await page.getByRole('menuitem', { name: row }).click()
}

test('a pad dragged over the edge shows where it will land, and lands there in one step', async () => {
  await openCover()
  const pointer = pressAt(onCover(600, 1000)).move(onCover(900, 1000)).move(onCover(1270, 1100))
  // The pointer went 670 to the right, so the pad is held at 400 + 670 = 1070. That is too far
  // over the edge, and the outline shows it pulled back to 877.
  expect((await found('[data-paper-landing]')).style.left).toBe('877px')
  pointer.up()
  // Down by 100 from 800 needs no correction, so 900 is stored as it is.
  expect(stored('pad')?.loc).toEqual({ ...pad.loc, x: 877, y: 900 })
  // The steps of the drag live in the press alone; one write at the end makes one undo step.
  expect(undoAll()).toBe(1)
})

test('a pad that is let go at the top edge lies below what moves the window there, so its head can be pressed', async () => {
  for (const kind of ['daily', 'weekly'] as const) {
    await openCover(kind)
    // On the daily face this carries the pad's top to 800 + 20 - 900 = -80, above the cover.
    pressAt(onCover(600, 900)).move(onCover(600, 300)).move(onCover(600, 20)).up()
    // Polled, because the measured box includes the motion with which the pad settles.
    await expect
      .poll(() => document.querySelector('[data-cover-pad]')!.getBoundingClientRect().top)
      .toBeGreaterThanOrEqual(TOP_BAND_PX)
  }
})

test('on a wide cover an item stays where it was let go, and is stored for the upright one', async () => {
  await openCover('weekly')
  // Starts near the sticker's middle on the wide face, which is not the 300, 300 stored for the
  // upright one.
  pressAt(onCover(470, 192)).move(onCover(1000, 639)).up()
  // A precision of -1 lets a value be off by less than 5 units.
  expect(stored('sticker')?.loc).toMatchObject({ x: expect.closeTo(638, -1), y: expect.closeTo(1000, -1), later: 1 })
  const { offsetLeft, offsetTop } = await found('[data-cover-deco]')
  // The offsets are those of the box, half a side of 180 before the middle. They leave transforms
  // out, so a running motion does not disturb them.
  expect([offsetLeft + 90, offsetTop + 90]).toEqual([expect.closeTo(1000, -1), expect.closeTo(639, -1)])
})

test('a stylus writes on a pad and leaves it where it is, and a still cover shows the stroke', async () => {
  await openCover()
  // Waits for the ink layer, so that the stroke does not begin before it is in the page.
  await found('[data-cover-pad] .ink-layer')
  pressAt(onCover(500, 900), undefined, 'pen').move(onCover(700, 1100)).up()
  // Stores the drafts at once, so that the stroke can be counted in the data.
  plannerStore.writeDrafts()
  expect(listInkGroups(plannerStore.getState().data, 'p:pad')).toHaveLength(1)
  expect(stored('pad')?.loc).toEqual(pad.loc)
  await found('[data-cover-pad] [data-ink-layer="pen"]')

  // A root of its own, outside the opened paper: the still cover has to draw from its props.
  const still = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => still.unmount())
  still.render(<CoverStillItems items={coverDecorations(plannerStore.getState().data)} kind="daily" accent="000000" />)
  const canvas = (await found('[data-cover-still] [data-ink-layer="pen"]')) as HTMLCanvasElement
  // The pad starts at 400, 800 and has a side of 600, so its middle is about 700, 1100, just where
  // the stroke ended. The fourth value of a pixel is its alpha.
  const [, , , alpha] = canvas.getContext('2d')!.getImageData(canvas.width / 2, canvas.height / 2, 1, 1).data
  expect(alpha).toBeGreaterThan(0)
})

test('a click, and a drag that is called off, write nothing', async () => {
  await openCover()
  // Pressed and let go without a move: even if it had been peeled, nothing would be written.
  pressAt(onCover(600, 1000)).up()
  const pointer = pressAt(onCover(600, 1000)).move(onCover(200, 200))
  // Escape ends a press that has moved. The `up` after it finds no listeners left.
  await userEvent.keyboard('{Escape}')
  pointer.up()
  expect(undoAll()).toBe(0)
})

test('words on a cover pad are stored as they are typed, and outlive the pad', async () => {
  await openCover()
  await choose('[data-cover-pad]', '글 쓰기')
  await found('[data-cover-pad] textarea:focus')
  await userEvent.keyboard('bc')
  // Writing from the menu begins on a new line after the words that are there.
  expect(stored('pad')?.text).toBe('a\nbc')
  // 3 pixels from the top is on the glue strip. The click must keep the editor open and lead to a
  // further line.
  await userEvent.click(document.querySelector('[data-cover-pad]')!, { position: { x: 20, y: 3 } })
  await userEvent.keyboard('d')
  expect(stored('pad')?.text).toBe('a\nbc\nd')
  // Removes the record while its editor is still open. One pad with the typed words has to be
  // there afterwards, in the same place.
  plannerStore.pads.remove(plannerStore.getState().dataOf!, 'pad-2026-03', 'pad')
  await expect.poll(allPads).toMatchObject([{ item: { text: 'a\nbc\nd', loc: pad.loc } }])
})

test('the menu brings to the front and deletes', async () => {
  await openCover()
  await choose('[data-cover-deco]', '맨 앞으로')
  await choose('[data-cover-pad]', '지우기')
  // Neither item has a level at first, so the front is 0 + 1.
  expect([stored('sticker')?.z, allPads()]).toEqual([1, []])
})

test('the drawer sticks a pad where it is let go on the cover, and says when no sticker fits any more', async () => {
  // One sticker short of the 30 that fit, with levels 0 to 28.
  const stickers = Object.fromEntries(Array.from({ length: 29 }, (_, z) => [`s${z}`, { ...sticker, z }]))
  await openPaper({ stickers }, { front: 'cover' })
  openPadDrawer('pad')
  pressAt(onCover(600, 1900), await found('[data-drawer-item="pad:base/toast"]'))
    .move(onCover(600, 700))
    .up()
  // Level 29 is one above the highest sticker. The pad's corner is half a side of 600 before the
  // pointer: 600 - 300 and 700 - 300.
  await expect.poll(allPads).toMatchObject([{ item: { z: 29, loc: { at: 'cover', x: 300, y: 400 } } }])
  setBookQuery('heart')
  stickerSize.set('large')
  // The chosen size is shared state and would reach the tests after this one.
  onTestFinished(() => stickerSize.set('normal'))
  openPadDrawer('deco')
  const heart = await found('[data-drawer-item="deco:base/heart"]')
  // A press without a move sticks the item too. The first heart is the thirtieth sticker and the
  // second is refused with a notice.
  for (const _ of [1, 2]) pressAt(onCover(600, 1900), heart).up()
  expect([allStickers().length, noticeTexts()]).toEqual([30, ['표지에 더 붙일 수 없어요.']])
  // The large size is stored as 150 percent, and on one heart, as the refused one left no record.
  expect(allStickers().filter(({ item }) => item.s === 150)).toHaveLength(1)
  expect(recentStickers.get()[0]).toBe('base/heart')
})
