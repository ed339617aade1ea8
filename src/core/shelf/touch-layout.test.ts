/*
 * Runs the touch layout on six screens, from a short phone to a tablet on its side, and compares
 * the panes, the rows and the way of scrolling with numbers worked out by hand. Each case gives
 * the view, the top and bottom insets, the number of books and where the paper begins. The
 * expected object may name just some of the fields, as the rest is not compared.
 */
import { expect, test } from 'vitest'
import { shelfLayoutTouch } from './touch-layout.ts'

/**
 * Heights and tops are compared loosely, because on a tablet the distance from the top is 4% of
 * the view: 47.2 for 1180, which need not come out exact in floating point.
 */
const rect = (x: number, y: number, width: number, height: number) => ({
  x,
  y: expect.closeTo(y),
  width,
  height: expect.closeTo(height),
})

const cases: [
  name: string,
  view: [number, number],
  bars: [number, number],
  books: number,
  paperTop: number,
  layout: object,
][] = [
  [
    'a phone',
    [390, 844],
    [47, 34],
    5,
    675,
    {
      shelf: rect(12, 57, 366, 200),
      card: rect(12, 328, 366, 470),
      perRow: 4,
      scroll: 'x',
      cardShown: false,
      cardScroll: false,
    },
  ],
  ['a short phone', [360, 640], [24, 0], 2, 512, { card: rect(12, 246, 336, 382), scroll: 'none', cardScroll: true }],
  [
    'a tablet',
    [820, 1180],
    [24, 20],
    5,
    900,
    {
      panel: rect(60, 71.2, 700, 606),
      shelf: rect(84, 143.2, 652, 158),
      card: rect(84, 313.2, 652, 340),
      perRow: 6,
      scroll: 'none',
    },
  ],
  [
    'a full tablet above high paper',
    [820, 1180],
    [24, 20],
    30,
    700,
    { panel: rect(60, 71.2, 700, 616.8), rows: 2, scroll: 'y', cardScroll: true },
  ],
  [
    'a tablet on its side',
    [1180, 820],
    [24, 20],
    5,
    672,
    { shelf: rect(154, 120, 477, 360), card: rect(643, 120, 383, 360), perRow: 4, rows: 2, scroll: 'none' },
  ],
  [
    'a phone on its side',
    [844, 390],
    [0, 21],
    5,
    328,
    { shelf: rect(12, 10, 377, 306), card: rect(401, 10, 431, 306), rows: 1, scroll: 'y' },
  ],
]
for (const [name, [width, height], [top, bottom], books, paperTop, layout] of cases)
  test(`the shelf of ${name}`, () =>
    expect(
      shelfLayoutTouch({ view: { width, height }, insets: { top, bottom, left: 0, right: 0 }, books, paperTop }),
    ).toMatchObject(layout))
