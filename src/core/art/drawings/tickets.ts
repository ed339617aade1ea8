// The partner's seven tickets, 220 by 100: a colour and a sign on the stub for each kind of exercise.
import type { Drawing } from '../pack.ts'
import { dieCut } from './die-cut.ts'
import { type Art, flat, line, loose, OUTLINE, placed, soft, solid, type Tone, tones } from './paints.ts'
import { box, dots, ellipse, star } from './shapes.ts'

/** The middle of the words, beside the stub. */
export const TICKET_WORDS = { x: 135, y: 48 }

/**
 * The curves bite into both long edges between x 55 and 69, to a depth of almost 7. The shaded
 * stub in `ticket` meets them at x 62, y 21 and 79, so it has to follow any change here.
 */
const TICKET =
  'M24 14H55C55 23 69 23 69 14H196Q207 14 207 25V75Q207 86 196 86H69C69 77 55 77 55 86H24Q13 86 13 75V25Q13 14 24 14Z'

/** A star under the words stands for ten questions. */
const ticket =
  ([light, shade]: Tone, sign: () => Art, stars: number): Drawing =>
  () =>
    dieCut(
      loose(flat(box(13, 14, 194, 72, 11), 'white')),
      flat(TICKET, light),
      flat('M24 14H55Q56 20 62 21V79Q56 80 55 86H24Q13 86 13 75V25Q13 14 24 14Z', shade),
      flat(dots('62 30, 62 40, 62 50, 62 60, 62 70', 1.8), OUTLINE),
      line(TICKET, 4),
      placed({ x: 37, y: 50 }, sign()),
      Array.from({ length: stars }, (_, at) => flat(star(TICKET_WORDS.x + 15 * (at - (stars - 1) / 2), 71, 7), shade)),
    )

/**
 * Signs are drawn around the origin, since `ticket` places them at (37, 50). They have to fit the
 * stub, which is 42 wide between x 13 and 55.
 */
const paper = (): Art =>
  placed({ turn: -6 }, solid(box(-12, -16, 24, 32, 4), 'FFFFFF', 3.2), line('M-5 -7H5M-5 0H5M-5 7H1', 2.6))
const yesOrNo = (): Art => [line(ellipse(-3, -12, 8.5), 5, 'FFFFFF'), line('M-4 6L11 21M11 6L-4 21', 5, 'FFFFFF')]
const gap = (): Art => [solid(box(-14, -13, 28, 26, 5), 'FFFFFF', 3.2), line('M-7 2V6H7V2', 2.8)]
const screen = (): Art => [
  solid(box(-15, -13, 30, 24, 5), 'FFFFFF', 3.2),
  soft('M-3 -6L5 -1L-3 4Z', tones.coral[1], 2.5),
  line('M-7 18H7', 3.2),
]

/**
 * The first colour fills the ticket; the second fills the stub and the stars.
 */
const blue: Tone = ['DDEDFB', '8FBDEB']
const orange: Tone = ['FFEBD0', 'F5A862']
const green: Tone = ['DDF3E6', '7CCBA8']
const pink: Tone = ['FFE1E7', 'F49DB1']

/**
 * The last number is the count of stars, spaced 15 apart and centred on the words: two stand at x
 * 127.5 and 142.5, three at 120, 135 and 150.
 */
export const ticketDrawings = {
  gichul10: ticket(blue, paper, 1),
  gichul20: ticket(blue, paper, 2),
  ox10: ticket(orange, yesOrNo, 1),
  ox20: ticket(orange, yesOrNo, 2),
  blank10: ticket(green, gap, 1),
  blank20: ticket(green, gap, 2),
  lecturedone: ticket(pink, screen, 3),
} satisfies Record<string, Drawing>
