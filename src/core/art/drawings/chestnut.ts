// The partner's mascot, a chestnut with a leaf, in ten poses. It stands behind a ribbon that carries its words.
import type { Drawing } from '../pack.ts'
import { dieCut } from './die-cut.ts'
import { type Eyes, face, type Mouth } from './face.ts'
import { type Art, body, flat, line, loose, placed, shine, soft, solid, type Tone, tones, tube } from './paints.ts'
import { pencil, sweat, twinkle } from './props.ts'
import { arc, box, dots, ellipse, heart, leaf, mirrored, moved, type Place, scallops, star, wheel } from './shapes.ts'

/**
 * Composes every pose from the same parts: chestnut() for the figure, arm() and hand() for the
 * limbs, and props around them. pose() then lays the ribbon over the art and hands both to
 * dieCut(), which adds the border. Order in a list is depth, with later pieces covering earlier
 * ones, so moving a line can put an arm in front of the body or a hand behind what it holds.
 */
const { butter, coral, cream, denim, lilac, mint, peach, rose, sky } = tones
const SHELL: Tone = ['DFA577', 'CB8C5E']

/** The height of the middle of the ribbon. */
export const RIBBON_Y = 161

/**
 * The leaf comes first so that the shell covers its foot. Whatever is worn comes after the face
 * and inside the same placement, so it moves, turns and scales with the figure and is written in
 * the figure's coordinates. The shell ends at y 48: placed at y 98 it reaches 146, below the
 * ribbon's upper edge at about 141, which hides the foot.
 */
function chestnut(place: Place, eyes: Eyes, mouth: Mouth, ...worn: Art[]): Art {
  return placed(
    place,
    solid(leaf(0, -48, 32, 52), tones.leaf[0], 4.5),
    line('M2 -50L14 -59', 2.6),
    body(
      'M0 -54C12 -40 56 -36 56 8C56 38 32 48 0 48C-32 48 -56 38 -56 8C-56 -36 -12 -40 0 -54Z',
      SHELL,
      [-36, -26],
      [
        flat(
          'M-54 22Q-42 30 -28 26Q-14 33 0 27Q14 33 28 26Q42 30 54 22C48 41 28 48 0 48C-28 48 -48 41 -54 22Z',
          'F8E4BE',
        ),
        flat(dots('-30 36, -14 40, 2 37, 17 40, 32 35', 1.4), SHELL[1]),
        shine('M-42 -10Q-37 -23 -24 -28', 5.5, 0.6),
      ],
    ),
    face({ y: 0 }, eyes, mouth),
    worn,
  )
}

/**
 * Shares its colour and outline width with hand(), so that the two read as one limb.
 */
const arm = (d: string) => tube(d, SHELL[0], 9, 4.5)
/**
 * Listed after the thing it holds, it seems to grip it. In the pose "correct" the stick passes x
 * 145.5 at y 112, and the hand sits at 144, 112.
 */
const hand = (x: number, y: number, radius = 8) => solid(ellipse(x, y, radius), SHELL[0], 4.5)

/**
 * The shaded tails start at x 60 and come first, so the band, 71 to either side, covers their
 * inner ends. The tails reach 84, which makes the ribbon 168 wide: around a middle of 100 it runs
 * from 16 to 184.
 */
function ribbon([light, shade]: Tone, middle: number): Art {
  return placed(
    { x: middle, y: RIBBON_Y },
    solid(mirrored('M60 -9H84L78 6L84 21H60Z'), shade, 4.5),
    solid(
      'M-66 -18Q0 -22 66 -18Q71 -18 71 -13V12Q71 17 66 17Q0 20 -66 17Q-71 17 -71 12V-13Q-71 -18 -66 -18Z',
      light,
      4.5,
    ),
  )
}

/**
 * The width only centres the ribbon and does not move the art. A width of 195 puts the ribbon's
 * middle at 97.5.
 */
function pose(tone: Tone, art: Art, width = 200) {
  return dieCut(art, ribbon(tone, width / 2))
}

/**
 * The pages reach 31 to either side and the cover 36, and the pages also end higher, so a coral
 * rim stays visible around them.
 */
const openBook = (): Art => [
  solid('M0 -8Q-16 -18 -36 -14V18Q-16 15 0 23Q16 15 36 18V-14Q16 -18 0 -8Z', coral[0], 4.5),
  solid('M0 -10Q-14 -24 -31 -20V11Q-14 9 0 18Q14 9 31 11V-20Q14 -24 0 -10Z', cream[0], 3.5),
  line('M0 -10V18', 3),
  line(mirrored('M8 -6Q15 -11 23 -11M8 3Q15 -2 23 -2'), 2.6, 'C9B79F'),
]

/**
 * The nine strokes stand 40 degrees apart around the origin, so they are turned there first and
 * then moved onto the ball.
 */
const pompon = (x: number, y: number, tone: Tone): Art => [
  solid(scallops(x, y, 22, 9, 0.22), tone[0], 4.5),
  line(moved(wheel('M0 -7V-14', 9), { x, y, turn: 10 }), 3.2, tone[1]),
]

/**
 * With satisfies, each entry is checked as a Drawing while the exact pose names remain in the
 * type.
 */
export const chestnutDrawings = {
  together: () =>
    pose(
      butter,
      [
        chestnut({ x: 74, y: 88, turn: 5 }, 'open', 'smile'),
        chestnut({ x: 147, y: 113, turn: -8, scale: 0.68 }, 'happy', 'open'),
        placed({ x: 78, y: 129, turn: 3, scale: 0.86 }, openBook()),
        hand(46, 124, 7.5),
        solid(heart(144, 40, 13, 14), rose[1], 4),
      ],
      199,
    ),
  // The rosette is stacked from its tails up to the star, and the hand comes after it to lie over
  // the tails.
  welldone: () =>
    pose(rose, [
      arm('M40 112Q26 106 23 90'),
      chestnut({ x: 86, y: 98, turn: -6 }, 'happy', 'open'),
      placed(
        { x: 154, y: 68, turn: 10 },
        solid(mirrored('M2 14L18 12L24 48L14 43L7 51Z'), denim[0], 4),
        solid(scallops(0, 0, 30, 11, 0.16), coral[0], 4.5),
        solid(ellipse(0, 0, 18), cream[0], 3.2),
        flat(star(0, 0.5, 15), butter[1]),
      ),
      hand(139, 104),
      twinkle(34, 48, 11),
    ]),
  // The 40 percent white of the lenses would leave the eyes pale, so face() runs again on top of
  // them, this time without a mouth. The lenses are centred at 18 with a radius of 14, so their
  // inner edges are at 4, just where the bridge between them begins and ends.
  studyhard: () =>
    pose(
      sky,
      [
        chestnut(
          { x: 84, y: 98, turn: 4 },
          'open',
          'straight',
          flat(mirrored(ellipse(18, 0, 14)), 'FFFFFF', 0.4),
          face({}, 'open', 'none'),
          line(`${mirrored(`${ellipse(18, 0, 14)}M32 -2L52 -7`)}M-4 -2Q0 -5 4 -2`, 3.4),
        ),
        placed({ x: 143, y: 140, turn: 14 }, pencil(112, butter)),
        hand(146, 106, 9),
        sweat(33, 58, 7, -30),
      ],
      195,
    ),
  // Both waving arcs share the centre of the raised hand, 161, 68, and must move with it. On the
  // other side the blossom covers the top of the stem and the hand its lower end.
  hello: () =>
    pose(mint, [
      arm('M136 108Q158 98 160 74'),
      hand(161, 68, 11),
      loose(line(arc(161, 68, 22, -60, -5) + arc(161, 68, 22, -150, -105), 4, butter[1])),
      chestnut({ x: 92, y: 98, turn: -9 }, 'open', 'laugh'),
      line('M40 124L30 92', 4, '6FA85A'),
      solid(scallops(28, 84, 14, 5, 0.42), rose[0], 3.6),
      flat(ellipse(28, 84, 4), butter[1]),
      hand(41, 122),
    ]),
  // The hook and the dot of the question mark share one placement, so they tilt and shrink
  // together.
  question: () =>
    pose(
      lilac,
      [
        arm('M36 112Q14 98 30 81'),
        chestnut({ x: 86, y: 100, turn: -11 }, 'worried', 'round'),
        hand(34, 78),
        placed(
          { x: 155, y: 54, turn: 6, scale: 0.94 },
          tube('M-16 -16C-15 -38 18 -38 18 -18C18 -4 0 -4 0 8', denim[0], 11, 4.5),
          solid(ellipse(0, 32, 8), denim[0], 4.5),
        ),
      ],
      195,
    ),
  // The stick starts at y 80 and the disc reaches down to 83, so the disc hides its upper end.
  correct: () =>
    pose(mint, [
      chestnut({ x: 80, y: 99, turn: -4 }, 'wink', 'open'),
      tube('M150 80L143 130', butter[0], 5, 4),
      solid(ellipse(154, 52, 31), 'FFFFFF'),
      line(ellipse(154, 52, 16), 8.5, '4DB795'),
      hand(144, 112),
      twinkle(32, 50, 10),
    ]),
  // The sheet's right edge is near x 66, and the hand at 68 comes later so that it grips that
  // edge.
  review: () =>
    pose(peach, [
      chestnut({ x: 112, y: 99, turn: 6 }, 'open', 'smile'),
      placed(
        { x: 44, y: 114, turn: -10 },
        solid(box(-22, -28, 44, 56, 5), cream[0], 4.5),
        line('M-12 -4H12M-12 7H12', 3, 'C9B79F'),
        line('M-12 -16L-7 -11L2 -20', 3.4, coral[1]),
      ),
      hand(68, 124),
      loose([line(arc(46, 46, 17, 10, 305), 7.5, '4DB795'), soft('M66 25L66 42L49 40Z', '4DB795')]),
    ]),
  // The flames come first, behind everything. The arms are mirrored about x 100, as the hands at
  // 26 and 174 are, so both sides must change together. The figure comes last and covers the inner
  // ends of the arms at 54 and 146.
  fighting: () =>
    pose(butter, [
      solid(
        'M46 120C30 90 40 62 50 44Q58 52 63 57C64 36 78 22 96 15Q96 30 108 36Q116 32 120 23C132 32 138 44 138 56Q146 52 151 44C162 64 170 92 154 120Z',
        'FFB27D',
        4.5,
      ),
      flat(
        'M60 100C54 80 60 72 66 76C72 60 76 48 86 40Q92 56 108 52C122 50 128 62 130 76C142 68 146 84 140 100Z',
        butter[0],
      ),
      arm(mirrored('M146 122Q170 120 173 100', 100)),
      hand(26, 95, 11),
      hand(174, 95, 11),
      chestnut({ x: 100, y: 104 }, 'keen', 'laugh'),
    ]),
  // The cap is worn, so its own turn of -20 adds to the figure's -3.
  pass: () =>
    pose(rose, [
      arm('M52 116Q34 110 28 92M142 116Q160 112 165 96'),
      chestnut(
        { x: 97, y: 102, turn: -3 },
        'squeezed',
        'laugh',
        placed(
          { x: -20, y: -38, turn: -20 },
          solid('M-21 -12V4Q0 13 21 4V-12Z', denim[1], 4.5),
          solid('M0 -28L38 -15L0 -2L-38 -15Z', denim[0], 4.5),
          line('M0 -15L-28 -8V5', 3, butter[0]),
          solid(ellipse(-28, 9, 4, 6), butter[0], 3),
        ),
      ),
      placed(
        { x: 164, y: 86, turn: 14 },
        solid('M-7 26L-11 -30H11L7 26Q0 30 -7 26Z', cream[0], 4.5),
        solid(ellipse(0, -30, 11, 5.5), cream[1], 4),
        solid(mirrored('M0 -8L13 -15Q17 -8 13 -1Z'), coral[0], 3.2),
        solid(ellipse(0, -8, 3.5), coral[0], 3),
      ),
      hand(159, 103),
      twinkle(148, 32, 10),
      soft(ellipse(24, 62, 3), mint[1]),
      loose(line('M28 36L33 29', 5, coral[0])),
    ]),
  // Each pompon is centred about 12 above the end of its arm, well within its radius of 22, so it
  // hides that end.
  cheer: () =>
    pose(sky, [
      arm('M54 114Q40 108 36 92M144 104Q160 94 162 70'),
      chestnut({ x: 100, y: 99, turn: 6 }, 'happy', 'laugh'),
      pompon(36, 80, rose),
      pompon(163, 58, butter),
      soft(heart(62, 36, 8, -16), coral[0]),
    ]),
} satisfies Record<string, Drawing>
