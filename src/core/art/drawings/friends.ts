// The five stationery friends, 200 by 200.
import type { Drawing } from '../pack.ts'
import { dieCut } from './die-cut.ts'
import { face } from './face.ts'
import { body, flat, line, loose, OUTLINE, placed, shine, soft, solid, tones, tube } from './paints.ts'
import { pencil, sweat, twinkle } from './props.ts'
import { arc, box, dots, drop, ellipse, mirrored, rounded, star } from './shapes.ts'

/**
 * Composes each friend from back to front: far limbs, then a tilted group with the body and its
 * face, then what it holds and small marks around it. dieCut() puts the white border behind the
 * result. The body and face share one placement and tilt together, but the limbs are written in
 * the sticker's own coordinates, so moving a body means adjusting its arms by hand.
 */
const { butter, coral, cream, denim, lilac, mint, peach, rose, sky } = tones

/**
 * The nib starts at y 36 and the body reaches down to 42, so the nib has to come first for the
 * body to cover its top. The hand at 144, 83 comes after the star and hides both the end of the
 * arm at 143, 80 and the point where it meets the star.
 */
const quill: Drawing = () =>
  dieCut(
    loose(line('M94 182C108 184 128 180 134 169C138 160 127 156 124 165C121 178 146 182 162 166', 4, denim[0])),
    tube('M112 116Q136 108 143 80', sky[0], 9),
    tube('M44 124Q32 126 25 138', sky[0], 9),
    placed(
      { x: 75, y: 111, turn: -11 },
      solid('M-12 36L-15 51Q-5 60 0 72Q5 60 15 51L12 36Z', butter[0]),
      line('M0 55V68', 3),
      flat(ellipse(0, 53, 3), OUTLINE),
      body(
        'M0 42C-27 42 -45 24 -45 0C-45 -12 -44 -24 -41 -26Q-38 -27 -31 -19C-38 -30 -39 -50 -34 -53Q-31 -54 -22 -44C-27 -56 -22 -68 -12 -76C1 -86 18 -91 32 -89Q37 -88 35 -83C31 -72 37 -58 24 -44Q35 -50 38 -49C43 -46 41 -30 33 -20Q41 -25 43 -23C45 -20 45 -10 45 0C44 24 27 42 0 42Z',
        sky,
        [-24, -30],
        [
          line('M0 -33Q-10 -35 -15 -44M1 -35Q11 -35 17 -42M4 -52Q-4 -55 -7 -64M7 -57Q15 -57 21 -63', 3.4, '8FBDEB'),
          line('M0 -18Q-1 -52 17 -75', 3.8),
          shine('M-35 2Q-37 -4 -35 -10', 4),
        ],
      ),
      face({ x: 0, y: 4 }, 'open', 'open'),
    ),
    body(star(151, 55, 40, 12), butter, [138, 40], shine('M148 45L152 37', 4.5)),
    solid(ellipse(144, 83, 9), sky[0], 4.5),
    twinkle(173, 110, 10),
    twinkle(154, 136, 6.5, rose[1]),
  )

/**
 * The mint sleeve starts at y 20 while the pink block runs on to 30, an overlap of 10 that leaves
 * no gap between them. The two ribbon tails come before the block and the knot after the headband,
 * so the band seems to be tied at the side. The fist covers the end of the raised arm at 165, 72.
 */
const eraser: Drawing = () =>
  dieCut(
    solid(ellipse(77, 176, 14, 9, -6) + ellipse(121, 174, 14, 9, 8), rose[0]),
    tube('M136 114Q163 106 165 72', rose[0], 10),
    tube('M56 112Q38 116 33 132', rose[0], 10),
    placed(
      { x: 97, y: 106, turn: -5 },
      solid('M-44 -44C-54 -64 -66 -70 -77 -68C-76 -54 -62 -44 -44 -44Z', coral[0], 4.5),
      solid('M-44 -44C-60 -46 -74 -38 -79 -26C-66 -22 -52 -28 -44 -44Z', coral[0], 4.5),
      body(
        'M-45 30V-52Q-45 -78 -20 -78H10C32 -78 45 -64 45 -44V30Z',
        rose,
        [-45, -20],
        shine('M-33 -62Q-30 -68 -20 -68', 5),
      ),
      solid('M-46 -53Q0 -59 45 -53Q49 -44 46 -35Q0 -41 -46 -35Q-50 -44 -46 -53Z', coral[0], 4.5),
      flat(star(0, -46.5, 8.5), 'FFFFFF'),
      solid(ellipse(-47, -44, 7, 8), coral[0], 4.5),
      body(box(-49, 20, 98, 44, 8), mint, [-49, 20], flat(box(-49, 35, 98, 13, 0), cream[0])),
      face({ x: 0, y: -13 }, 'wink', 'laugh'),
    ),
    placed(
      { x: 166, y: 62, turn: 8 },
      solid(box(-15, -15, 30, 29, 12), rose[0]),
      line('M-4 -14V-7M5 -14V-7M-14 0H-5Q0 1 -2 6', 2.8),
    ),
    loose(line('M151 36L147 28M166 33V22M180 38L184 31', 4.5, butter[1])),
    soft(ellipse(163, 166, 5, 2.6, -30) + ellipse(167, 149, 3.4, 2, 30), rose[1]),
  )

/**
 * Drawn around the middle of its dial, so the caller can tilt it in place. The bells come first
 * and the case, 25 in radius, covers their feet.
 */
const alarmClock = () => [
  solid(mirrored('M7 -27C10 -39 30 -32 27 -15Z'), butter[0], 4.5),
  line('M0 -25V-33M-5 -33H5', 4),
  solid(ellipse(0, 0, 25), coral[0]),
  flat(ellipse(0, 0, 17), cream[0]),
  line('M0 -11V0L-7 -6', 3.4),
]

/**
 * The neck spans y -60 to -36. The cap reaches down to -53 and the glass begins at -44, so both
 * cover an end of the neck and no gap shows. The ink repeats the lower outline of the glass number
 * for number, and the two must change together. The hand at 154, 97 comes after the clock, whose
 * case ends near y 93, so it overlaps the rim and seems to hold it.
 */
const inkBottle: Drawing = () =>
  dieCut(
    loose(line('M17 100H33M15 117H27M19 134H29', 4.5, sky[1])),
    tube('M72 146Q62 170 42 163', denim[0], 9),
    solid(ellipse(37, 168, 8.5, 13, 12), coral[0], 4.5),
    tube('M104 150Q126 156 128 174', denim[0], 9),
    solid(ellipse(135, 176, 14, 8.5, -20), coral[0], 4.5),
    tube('M128 120Q150 118 155 96', denim[0], 9),
    placed(
      { x: 88, y: 108, turn: 9 },
      solid(box(-19, -60, 38, 24, 4), sky[0]),
      body(box(-25, -78, 50, 25, 8), butter, [-25, -78], line('M-12 -70V-61M0 -70V-61M12 -70V-61', 3, 'DDA23E')),
      body(
        'M-20 -44H20C40 -42 49 -28 50 -8L51 24Q51 46 28 46H-28Q-51 46 -51 24L-50 -8C-49 -28 -40 -42 -20 -44Z',
        sky,
        [-40, -30],
        [
          flat('M-47 -22C-30 -36 -14 -30 2 -25C18 -20 34 -20 47 -24L51 24Q51 46 28 46H-28Q-51 46 -51 24Z', denim[0]),
          shine('M-37 -24Q-33 -33 -24 -35', 4.5),
        ],
      ),
      solid(box(-38, -14, 78, 49, 14), cream[0], 3.5),
      face({ x: 1, y: 7, scale: 0.98 }, 'worried', 'wobbly'),
    ),
    placed({ x: 158, y: 68, turn: 12 }, alarmClock()),
    solid(ellipse(154, 97, 8.5), denim[0], 4.5),
    sweat(33, 66, 6.5, 115),
    sweat(47, 42, 5, 145),
  )

/**
 * The pencils come first, so the case hides their lower parts. The ticks of the zip follow the
 * bend of the top edge about 7 below it: the edge is at y -44 in the middle and the tick there
 * would start at -37, while the one at x -54 starts at -37 + 3.24 = -33.76. The paws are mirrored
 * about x -4, the middle of the face, so 27 is answered by -35; shifting the face means changing
 * that number in both mirrored() calls.
 */
const pencilCase: Drawing = () =>
  dieCut(
    placed({ x: 42, y: 34, turn: 160 }, pencil(80, butter)),
    placed({ x: 82, y: 42, turn: 184 }, pencil(70, mint)),
    placed(
      { x: 98, y: 130, turn: -3 },
      body(
        'M-62 -40Q0 -48 62 -40C76 -38 82 -6 80 16C78 40 60 46 0 46C-60 46 -78 40 -80 16C-82 -6 -76 -38 -62 -40Z',
        lilac,
        [-50, -40],
        [
          flat('M-62 -40Q0 -48 62 -40Q71 -37 75 -22Q0 -31 -75 -22Q-71 -37 -62 -40Z', cream[0]),
          line('M-75 -22Q0 -31 75 -22', 3.5),
          line(
            [-54, -42, -30, -18, -6, 6, 18, 30, 42].map((x) => `M${x} ${-37 + x ** 2 / 900}v4`).join(''),
            3,
            'C9B79F',
          ),
          shine('M-67 2Q-67 -8 -63 -14', 5),
          solid('M-80 16Q-52 26 -26 21Q0 17 26 21Q52 26 80 16C78 40 60 46 0 46C-60 46 -78 40 -80 16Z', butter[0], 4),
          flat(dots('-60 32, -40 37, -12 33, 12 35, 40 37, 60 32', 3.2), 'FFFFFF'),
        ],
      ),
      line('M55 -32L57 -18', 4),
      solid(star(58, -8, 15, -10), rose[0], 3.5),
      face({ x: -4, y: -8 }, 'asleep', 'round'),
      solid(mirrored(ellipse(27, 20, 11, 7.5, -14), -4), lilac[0], 4),
      line(mirrored('M24 23V27M30 22V26', -4), 2.4),
    ),
    loose([line('M119 58L132 56L121 72L134 70', 4.5, denim[0]), line('M149 27L171 30L146 52L168 55', 6, denim[0])]),
  )

/**
 * The origin is at the foot of the cake, so the caller's y is where the cake meets its plate. The
 * candle runs down to -30, 2 below the top of the cake, and comes first so that its foot is
 * hidden. The icing repeats the cake's corner radius: it starts at -32 + 9 = -23.
 */
const cake = () => [
  solid(box(-3.5, -50, 7, 20, 2), sky[0], 3.5),
  solid(drop(0, -60, 5.5), butter[0], 3.5),
  body(
    box(-25, -32, 50, 32, 9),
    ['FFE9BD', 'F7D79B'],
    [-25, -32],
    [
      flat(
        'M-25 -23Q-25 -32 -16 -32H16Q25 -32 25 -23V-18Q19 -10 12.5 -18Q6 -9 0 -18Q-6 -9 -12.5 -18Q-19 -10 -25 -18Z',
        rose[1],
      ),
      flat(dots('-13 -24, 0 -24, 13 -24', 2), 'FFFFFF'),
    ],
    4.5,
  ),
  solid(box(-31, -1, 62, 8, 4), 'FFFFFF', 4),
]

/**
 * The corner radii go by index: 24 for the two at the top, 4 for corner 3, which is the notch at
 * 0, 50, and 10 for the two points at the bottom. Adding or reordering corners shifts these
 * numbers onto the wrong ones. The white chevron runs nearly parallel to the notch and should move
 * with it. The hat comes after the face and stands on the top edge, its foot at y -46 against -50.
 */
const bookmark: Drawing = () =>
  dieCut(
    tube('M108 134Q134 156 148 142', mint[0], 9),
    tube('M46 132Q30 134 24 146', mint[0], 9),
    loose(line('M62 70C48 48 24 52 24 80', 4, coral[1])),
    solid('M19 88L15 110Q24 114 33 110L29 88Z', coral[0], 3.5),
    solid(ellipse(24, 84, 6.5), butter[0], 3.5),
    placed(
      { x: 77, y: 114, turn: -5 },
      body(
        rounded('-40 -50, 40 -50, 40 76, 0 50, -40 76', (corner) => (corner < 2 ? 24 : corner === 3 ? 4 : 10)),
        mint,
        [-40, -20],
        [shine('M-30 -24V-30Q-30 -39 -21 -40', 4.5), line('M-29 55L0 37L29 55', 3.5, 'FFFFFF', 0.9)],
      ),
      face({ x: 0, y: -4 }, 'happy', 'laugh'),
      placed(
        { x: 4, y: -46, turn: 12 },
        body(
          'M0 -42L22 0Q0 9 -22 0Z',
          peach,
          [-14, -10],
          [flat('M-7 -29L10 -23L14 -15L-11 -21ZM-16 -11L20 -3L12 3L-20 -3Z', coral[0])],
          4.5,
        ),
        solid(ellipse(0, -44, 7), butter[0], 4),
      ),
    ),
    placed({ x: 153, y: 128, turn: 4 }, cake()),
    soft(box(122, 36, 6, 6, 1), sky[1]),
    loose([line(arc(48, 34, 7, 60, 200), 4.5, lilac[1]), line('M176 62L180 54', 4.5, coral[0])]),
    twinkle(150, 32, 9),
  )

/**
 * A drawing is reached by its key, which is not the name of its constant: rezer leads to
 * inkBottle.
 */
export const friendDrawings = { qly: quill, rozero: eraser, rezer: inkBottle, zodiruv: pencilCase, zavovar: bookmark }
