// The book as a tablet has it: with flat leaves, weeks, and the memo view.
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, expect, test, vi } from 'vitest'
import { rectXYWH } from '../../core/base/rect.ts'
import { spreadHalves } from '../../core/page/spread.ts'
import { memoViewStore } from '../../paper/pads/desk/memo-view.ts'
import { deskSpreadHost, deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { sampleDay } from '../../paper/sample-planner.ts'
import { flip } from '../../store/nav/flip.ts'
import { openDay } from '../../store/nav/open.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { spreadGeometry } from './book-geometry.ts'
import { OpenBook } from './open-book.tsx'
import { SlotFlip } from './slot-flip.tsx'
import { atRest, bookElement, closely, director, openSample, showSampleDay } from './testing.ts'

/**
 * Each test has to set this, as the teardown unmounts it without asking.
 */
let root: Root
/**
 * Does nothing until openBook replaces it, so a test that opens no book can run alone.
 */
let stopSync = () => {}
afterEach(() => {
  root.unmount()
  stopSync()
  memoViewStore.setState({ on: false })
})

/**
 * Opens the sample, starts the sync and shows the day before it renders, then waits for rest.
 * Curled runs go on until the curl is warm; flat ones take it away from the director.
 */
async function openBook(curl = false): Promise<void> {
  openSample()
  stopSync = startNavSync()
  showSampleDay()
  const halves = spreadHalves({ width: 400, height: 310 })
  root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<OpenBook kind="daily" geo={spreadGeometry(halves, { x: 0, y: 0 })} u={halves.u} />)
  await atRest()
  if (curl) await vi.waitUntil(() => director().curl!.isWarm, closely)
  else director().takeCurl(null)
}

/**
 * A positive number pulls to the left, which turns forward; a negative velocity in letGo throws
 * the same way.
 */
const pull = (by: number) => deskSpreadHost()!.drag({ axis: 'x', x0: 400, y0: 100, x: 400 - by, y: 100 })
const letGo = (v: number) => deskSpreadHost()!.release({ axis: 'x', distance: 0, v })

/**
 * Stays at one place for about 210 ms, so the pull has lost its speed when it is let go.
 */
async function holdStill(by: number): Promise<void> {
  for (let move = 0; move < 3; move++) {
    pull(by)
    await new Promise((later) => setTimeout(later, 70))
  }
}

/**
 * All start at 10 and 11 March, and one turn forward shows 12 and 13. Awaiting an array doesn't
 * wait for what is in it, so the inputs of a row follow at once; the row with holdStill returns a
 * promise and is waited for.
 */
const turns: [name: string, act: () => unknown, shown: string][] = [
  ['a second key adds a turn', () => [flip(1), flip(1)], '3월 14일 – 3월 15일'],
  ['the other key sends the leaf back', () => [flip(1), flip(-1)], '3월 10일 – 3월 11일'],
  ['a short pull falls back', () => holdStill(160).then(() => letGo(0)), '3월 10일 – 3월 11일'],
  ['a throw lands it', () => [pull(40), letGo(-0.6)], '3월 12일 – 3월 13일'],
  ['a jump waits for the hand', () => [pull(300), openDay('2026-05-01'), letGo(0)], '5월 1일 – 5월 2일'],
  [
    'a pull whose end got lost falls back',
    () => [
      dispatchEvent(new PointerEvent('pointerdown', { isPrimary: true })),
      pull(300),
      dispatchEvent(new Event('blur')),
    ],
    '3월 10일 – 3월 11일',
  ],
]
// The last row, where the window loses focus in mid-pull, runs with flat leaves alone: slice(0,
// -1) drops it for the curled ones.
for (const curl of [false, true])
  test.each(turns.slice(0, curl ? -1 : undefined))(`${curl ? 'curled' : 'flat'}: %s`, async (_, act, shown) => {
    await openBook(curl)
    await act()
    expect(await atRest()).toBe(shown)
    // Once at rest, no page may keep a lifted mark or a transform, and no coil a clip.
    expect(
      bookElement()!.querySelector('[data-lifted], .tb-page[style*="transform"], .tb-coil[style*="clip"]'),
    ).toBeNull()
  })

test.each([false, true])('the memo view steps through a day and its further pages, curled: %s', async (curl) => {
  await openBook(curl)
  // The day's own page faces the memo page. Of three more, two share a spread and the third is
  // left beside a blank.
  for (let page = 0; page < 3; page++)
    plannerStore.inserts.addOne(plannerStore.getState().dataOf!, sampleDay, 'note', {})
  memoViewStore.setState({ on: true })
  const seen = []
  for (let step = 0; step < 4; step++) {
    await atRest()
    const { memo, types, inserts, dated } = deskSpreadView.getState().view!
    // Noted before the pull, so four rounds see the starting place and three steps.
    seen.push(memo ? `memo ${dated[1]}` : types.map((type, side) => (inserts[side] ? 'insert' : type)).join())
    pull(70)
    // The velocity is 0, so it is the distance and not a throw that makes the step.
    deskSpreadHost()!.release({ axis: 'x', distance: -70, v: 0 })
  }
  expect(seen).toEqual([`memo ${sampleDay}`, 'insert,insert', 'insert,blank', 'memo 2026-03-12'])
})

test('a slot springs to a new place, but not by a hair', async () => {
  root = createRoot(document.body.appendChild(document.createElement('div')))
  const animatesTo = async (x: number) => {
    root.render(
      <SlotFlip slot="main" kind="daily" rect={rectXYWH(x, 0, 100, 150)}>
        {x}
      </SlotFlip>,
    )
    // Rendering is not synchronous; the text shows when the new place has arrived.
    await vi.waitUntil(() => document.querySelector('.tb-slot')?.textContent === String(x))
    return document.querySelector('.tb-slot')!.getAnimations().length
  }
  // The calls run one after another on the same slot: first placed, then moved by 0.3 pixels, then
  // by almost 80. The last alone starts an animation.
  expect([await animatesTo(0), await animatesTo(0.3), await animatesTo(80)]).toEqual([0, 0, 1])
})
