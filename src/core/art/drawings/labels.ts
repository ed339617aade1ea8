// The eight labels, 200 by 92: one luggage tag, each in its colour and with a small sign behind its word.
import type { Drawing } from '../pack.ts'
import { CUT_EDGE } from './die-cut.ts'
import { type Art, drawing, flat, line, OUTLINE, placed, soft, solid } from './paints.ts'
import { arc, box, ellipse, heart, rounded, shrunk, star } from './shapes.ts'

/**
 * Turns a colour and a sign into a drawing of a tag; the sign is a function and runs only when the
 * drawing is called. Strokes of 17 and then 14 along one outline make the border, leaving a rim of
 * 1.5 outside the white. The coloured tag, its hole and the sign go on top.
 */
const tag =
  (colour: string, sign: () => Art): Drawing =>
  () => {
    // One radius per corner, in the order of the points, so a new point needs a new radius at the
    // same place in the list.
    const outline = rounded('7 46, 36 11, 189 11, 189 81, 36 81', (corner) => [13, 10, 17, 17, 10][corner]!)
    return drawing(
      line(outline, 17, CUT_EDGE),
      line(outline, 14, 'white'),
      flat(outline, colour),
      flat(outline, OUTLINE, 0.16),
      flat(shrunk(outline, 0.96, [40, -50]), colour),
      line(outline, 4),
      solid(ellipse(36, 46, 6.5), 'white', 3.5),
      placed({ x: 162, y: 46 }, sign()),
    )
  }

const white = (d: string, w = 3.6) => line(d, w, 'white')

/**
 * Signs are drawn around the origin, which tag() moves to 162, 46. That leaves 27 to the tag's
 * right edge.
 */
export const labelDrawings = {
  important: tag('E86A6A', () => flat(star(0, 0.5, 17, 10), 'white')),
  exam: tag('6F86D6', () => placed({ turn: 38 }, white('M-5 6V-13Q0 -17 5 -13V6L0 15ZM-5 6H5M-5 -8H5', 3))),
  done: tag('3FA98C', () => white('M-10 1L-3 9L11 -9', 5.5)),
  due: tag('E39A2F', () => [white(ellipse(0, 0, 12)), white('M0 -6V0.5L4.5 3', 3.2)]),
  meet: tag('DE6F9A', () => flat(heart(0, 0, 13.5, 10), 'white')),
  rest: tag('5BB3D0', () => [
    soft('M-11 -2H6V4Q6 12 -2.5 12Q-11 12 -11 4Z', 'white'),
    white(`${arc(8, 3.5, 4.5, -90, 90)}M-6 -8Q-9 -11 -6 -14M1 -8Q-2 -11 1 -14`, 2.8),
  ]),
  homework: tag('9479CF', () => placed({ turn: 8 }, white(`${box(-10, -13, 20, 26, 3)}M-4 -5H4M-4 2H4`, 3.2))),
  review: tag('7FA843', () => [white(arc(0, 1, 10.5, 20, 310), 4), soft('M12 -12L12 -2.5L2.5 -3.5Z', 'white', 2.5)]),
} satisfies Record<string, Drawing>
