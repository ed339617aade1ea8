/*
 * Checks when a collapsed palette shows itself and how an open one is fitted into its room. The
 * first tests drive `createPeek` with a clock of their own and compare the whole list of reported
 * changes, so a report too many fails as well. The others call the pure functions of size.ts with
 * plain numbers and need neither a page nor a layout.
 */
import { expect, test } from 'vitest'
import { createPeek } from '../../ui/input/peek.ts'
import { fitPalette, type PaletteFit, paletteScrollTo, paletteWindowSize } from './size.ts'

/**
 * Each test gets its own clock and timers, and a palette that is not pinned.
 */
function setUp() {
  let time = 0
  let waiting: { at: number; run: () => void }[] = []
  const shown: boolean[] = []
  const peek = createPeek(
    {
      now: () => time,
      after(ms, run) {
        const entry = { at: time + ms, run }
        waiting.push(entry)
        // Cancelling drops exactly this entry, by identity, even if another is due at the same
        // time.
        return () => void (waiting = waiting.filter((each) => each !== entry))
      },
    },
    (peeking) => shown.push(peeking),
  )
  const pass = (ms: number) => {
    // Time moves in steps of 10 ms. Due timers leave the list before they run, so one that sets a
    // new timer doesn't lose it; the new one is looked at from the next step on.
    for (const end = time + ms; time < end;) {
      time += 10
      const due = waiting.filter(({ at }) => at <= time)
      waiting = waiting.filter((each) => !due.includes(each))
      for (const { run } of due) run()
    }
  }
  peek.setPinned(false)
  return { peek, pass, shown }
}

// Still closed after 110 ms and open by 130, so the delay lies between. Over the card it stays
// open for any length tried here, and it closes within 800 ms of leaving.
test('a collapsed palette opens under the pointer and closes after it has left', () => {
  const { peek, pass, shown } = setUp()
  peek.hoverHandle(true, 0)
  pass(110)
  expect(shown).toEqual([])
  pass(20)
  expect(shown).toEqual([true])
  peek.overCard(true)
  pass(5000)
  expect(shown).toEqual([true])
  peek.overCard(false)
  pass(800)
  expect(shown).toEqual([true, false])
})

// The same hover as above, but with a mouse button held down.
test('it stays closed for a drag that comes by', () => {
  const { peek, pass, shown } = setUp()
  peek.hoverHandle(true, 1)
  pass(1000)
  expect(shown).toEqual([])
})

test('a flash lasts while a menu is open', () => {
  const { peek, pass, shown } = setUp()
  peek.flash()
  peek.hold('menu', true)
  pass(4000)
  expect(shown).toEqual([true])
  peek.hold('menu', false)
  pass(800)
  expect(shown).toEqual([true, false])
})

/**
 * Without the pens, 700 - 240 = 460 of the height is fixed.
 */
const body = { width: 78, height: 700, pens: 240 }
/**
 * The expected numbers leave 28 of the height free. For 508 that gives 480, and 480 / 0.8 = 600
 * for the column, of which 600 - 460 = 140 go to the pens.
 */
const fits: [name: string, height: number, fit: PaletteFit][] = [
  ['is drawn whole where it fits', 728, { zoom: 1 }],
  ['becomes a little smaller first', 658, { zoom: 0.9 }],
  ['lets its pens scroll next', 508, { zoom: 0.8, column: { height: 600, pens: 140 } }],
  ['keeps some pens in sight while it shrinks', 415, { zoom: 387 / 552, column: { height: 552, pens: 92 } }],
  ['scrolls as a whole in the end', 328, { zoom: 0.6, column: { height: 500, pens: 92 } }],
]
for (const [name, height, fit] of fits)
  test(`a column ${name}`, () =>
    expect(fitPalette(body, 'right', { width: 1000, height })).toEqual({ ...fit, spare: 0 }))

// With 40 more of tools the fixed part is 500, so the pens get 600 - 500 = 100 instead of 140.
// Zoom and column height stay equal, which is what keeps the upper controls in place.
test('a page with further tools moves nothing above the pens, and takes its room from them', () => {
  const room = { width: 1000, height: 508 }
  const without = fitPalette({ ...body, reserve: 40 }, 'right', room)
  expect(without).toEqual({ zoom: 0.8, column: { height: 600, pens: 140 }, spare: 0 })
  expect(fitPalette({ ...body, height: 740 }, 'right', room)).toEqual({
    zoom: 0.8,
    column: { height: 600, pens: 100 },
    spare: 0,
  })
})

// The scroll results match a margin of 4: an item at 20 is reached from 50 by going back to 16,
// one ending at 120 in a view of 100 by going on to 24, and one already in sight leaves 5 alone.
test('a row shrinks with the width; its window has even sides', () => {
  const row = { width: 1100, height: 78, pens: 0 }
  expect(fitPalette(row, 'top', { width: 1000, height: 700 })).toEqual({ zoom: 972 / 1100, spare: 0 })
  expect(paletteWindowSize({ width: 78, height: 548.2 })).toEqual({ width: 90, height: 562 })
  expect([paletteScrollTo(50, 100, 20, 30), paletteScrollTo(0, 100, 90, 30), paletteScrollTo(5, 100, 20, 30)]).toEqual([
    16, 24, 5,
  ])
})
