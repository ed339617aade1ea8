// The eight plump marks, 180 by 180. Six take the day's colour, so their shade is a veil and not a colour of its own.
import type { Drawing } from '../pack.ts'
import { dieCut } from './die-cut.ts'
import { type Art, flat, line, OUTLINE, OUTLINE_WIDTH, placed, shine, tube } from './paints.ts'
import { arc, ellipse, heart, moved, type Point, shrunk, star } from './shapes.ts'

const SHADE = 0.16

/** `light` is the point that it is lit from, or the lit part itself where a smaller copy of the shape would reach over its outline. */
function plump(d: string, colour: string, light: Point | string, ...marks: Art[]): Art {
  return [
    flat(d, colour),
    flat(d, OUTLINE, SHADE),
    flat(typeof light === 'string' ? light : shrunk(d, 0.9, light), colour),
    marks,
    { d, stroke: OUTLINE, w: OUTLINE_WIDTH, outer: true },
  ]
}

function plumpStroke(d: string, colour: string, w: number): Art {
  return [tube(d, colour, w), line(d, w, OUTLINE, SHADE), line(moved(d, { x: -1.6, y: -2.2 }), w - 5.4, colour)]
}

/** The heart as far as light reaches that comes from its upper left. */
const HEART_LIT =
  'M0 -52C-10 -72 -28 -84 -50 -84C-80 -84 -100 -60 -100 -28C-100 18 -56 55 -20 78C24 54 84 12 86 -30C87 -56 72 -74 48 -75C28 -76 10 -68 0 -52Z'

const circled =
  (digit: string): Drawing =>
  () =>
    dieCut(
      plump(ellipse(90, 90, 72), 'accent', [45, 35], shine(arc(90, 90, 58, 200, 232), 7, 0.6)),
      placed(
        { x: 90, y: 90, turn: -4 },
        line(moved(digit, { x: 1.5, y: 3 }), 16, OUTLINE, SHADE),
        line(digit, 16, 'white'),
      ),
    )

export const markDrawings = {
  star: () => dieCut(plump(star(90, 96, 89, -7), 'accent', [66, 62], shine('M73 64L80 46M60 76h0.1', 7.5, 0.7))),
  heart: () =>
    dieCut(
      plump(
        heart(90, 91, 74, -6),
        'accent',
        moved(HEART_LIT, { x: 90, y: 91, turn: -6, scale: 0.74 }),
        shine('M30 72Q31 52 48 47', 8, 0.7),
        shine('M33 87v0.1', 7, 0.7),
      ),
    ),
  check: () =>
    dieCut(plumpStroke('M36 94Q56 110 71 134Q100 82 144 46', 'accent', 32), shine('M108 72Q122 56 138 43', 6, 0.7)),
  exclaim: () =>
    dieCut(
      placed(
        { x: 90, y: 90, turn: 7 },
        plump(
          'M0 -75C17 -75 28 -65 26 -47L17 10Q15 24 0 24Q-15 24 -17 10L-26 -47C-28 -65 -17 -75 0 -75Z',
          'EE6F4F',
          [-24, -60],
          shine('M-13 -42L-14 -52Q-14 -61 -6 -63', 6, 0.7),
        ),
        plump(ellipse(0, 55, 20), 'EE6F4F', [-20, 35], shine(arc(0, 55, 10, 200, 240), 5, 0.7)),
      ),
    ),
  question: () =>
    dieCut(
      placed(
        { x: 90, y: 90, turn: 5 },
        plumpStroke('M-32 -30C-31 -66 33 -68 33 -32C33 -10 0 -10 0 10', '3A86D4', 26),
        shine('M-33 -42Q-27 -57 -11 -60', 5.5, 0.7),
        plump(ellipse(0, 57, 18), '3A86D4', [-18, 38], shine(arc(0, 57, 9, 200, 240), 4.5, 0.7)),
      ),
    ),
  one: circled('M-16 -20Q-4 -25 4 -35V35'),
  two: circled('M-21 -18C-19 -41 22 -41 21 -15C20 2 -8 14 -21 33H23'),
  three: circled('M-19 -24C-10 -41 20 -37 19 -18C18 -7 8 -3 -3 -3C12 -3 22 4 22 15C22 38 -12 41 -21 23'),
} satisfies Record<string, Drawing>
