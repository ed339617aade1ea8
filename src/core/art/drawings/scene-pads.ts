// The pads with a small scene on them. What lies on the paper stays above y 130 or below y 860, clear of the writing.
import type { Drawing, PadShape } from '../pack.ts'
import { face } from './face.ts'
import {
  type Art,
  behindPaper,
  body,
  drawing,
  flat,
  line,
  OUTLINE,
  placed,
  shine,
  solid,
  type Tone,
  tones,
} from './paints.ts'
import {
  arc,
  blob,
  box,
  curve,
  dots,
  drop,
  ellipse,
  heart,
  leaf,
  mirrored,
  type Place,
  polar,
  rounded,
  scallops,
} from './shapes.ts'

/**
 * Builds the layers of five pad scenes in page units, roughly 1000 by 1000. Pieces wrapped in
 * `behindPaper` get the back layer, so figures can rise above the top edge at y 0 while the sheet
 * hides their lower ends; the rest lies on the paper. Within each group the order of the list
 * decides what covers what. Small helpers draw around the origin or at a given point, and `placed`
 * then moves whole groups into position.
 */
const { butter, coral, rose, sky } = tones
const PEN = 7

/**
 * `inner` runs about 40 inside `d`: the right edge is at 996 outside and 956 inside. `toast`
 * strokes `inner` 36 wide, covering 938 to 974 there, so the two outlines have to change together.
 */
export const TOAST_SHAPE: PadShape = {
  d: 'M500 18C590 18 620 4 720 4C880 4 996 70 996 190C996 258 966 300 944 322Q932 334 933 356L956 890Q960 990 860 994Q500 999 140 994Q40 990 44 890L67 356Q68 334 56 322C34 300 4 258 4 190C4 70 120 4 280 4C380 4 410 18 500 18Z',
  inner:
    'M500 58C590 58 620 44 720 44C860 44 956 98 956 190C956 244 932 276 912 296Q891 318 893 356L916 890Q918 951 858 954Q500 959 142 954Q82 951 84 890L107 356Q109 318 88 296C68 276 44 244 44 190C44 98 140 44 280 44C380 44 410 58 500 58Z',
  rim: 'DDA867',
  line: 'B98148',
  w: 6,
}

/**
 * The two boxes of the butter overlap: the lighter one ends at y 24 and the darker one at 50,
 * which leaves a strip of 26 as its front side. The melted patch comes first, so that it lies
 * beneath both.
 */
const toast: Drawing = () =>
  drawing(
    behindPaper(
      line([430, 500, 570].map((x) => `M${x} -4C${x - 20} -20 ${x + 20} -30 ${x} -46`).join(''), 11, 'E3C49A'),
    ),
    line(TOAST_SHAPE.inner!, 36, 'F7DFAE', 0.7),
    flat(
      ellipse(170, 126, 11, 7, -30) +
        ellipse(204, 108, 6, 5) +
        ellipse(824, 122, 10, 6, 30) +
        ellipse(160, 880, 11, 7, 20) +
        ellipse(196, 904, 6, 5) +
        ellipse(148, 836, 6, 4),
      'EBCB92',
    ),
    face({ x: 500, y: 826, scale: 3.4 }, 'open', 'smile'),
    flat(blob('668 850, 700 802, 780 786, 856 806, 878 866, 836 904, 790 906, 748 924, 712 900, 676 888'), 'FFE59A'),
    placed(
      { x: 772, y: 834, turn: -10 },
      solid(box(-62, -40, 124, 90, 20), butter[1], PEN),
      solid(box(-62, -56, 124, 80, 20), 'FFEDA6', PEN),
      shine('M-40 -18V-26Q-40 -36 -28 -36H-10', 8),
    ),
  )

/**
 * A fan of `count` tips on an ellipse. The angles run from 174 to 366 degrees, over the top and a
 * little past level at both ends, so the closing line falls below y 0 behind the paper.
 */
function spines(rx: number, ry: number, count: number): string {
  // Odd corners are tips at full radius and even ones are valleys at 0.8. The extra corner makes
  // the fan end in a valley as it began: 15 tips need 31 corners, 6.4 degrees apart.
  const corners = Array.from({ length: 2 * count + 1 }, (_, at) => {
    const [x, y] = polar(at % 2 === 1 ? 1 : 0.8, 174 + (192 * at) / (2 * count))
    return [x * rx, y * ry] as const
  })
  // The parity must match the one above, so that tips get the soft radius and valleys stay tight.
  return rounded(corners, (at) => (at % 2 === 1 ? 11 : 2))
}

const HEDGEHOG_FUR: Tone = ['FFF0D9', 'F6DFBE']

/**
 * The body goes behind the sheet and the paws in front, so it seems to hold on to the top edge.
 * Both groups are placed at x 660 and have to move together. Mirroring happens before placing,
 * about the group's own middle: paws at 104 and -104 land at 764 and 556.
 */
const hedgehog: Drawing = () =>
  drawing(
    behindPaper(
      placed(
        { x: 660 },
        solid(spines(240, 208, 15), 'AE8668', PEN),
        flat(spines(190, 176, 11), 'CBA888'),
        solid(mirrored(ellipse(108, -96, 25)), HEDGEHOG_FUR[0], PEN),
        flat(mirrored(ellipse(110, -98, 12)), rose[1]),
        solid(
          'M-140 20C-146 -60 -104 -124 -48 -124Q-16 -124 0 -100Q16 -124 48 -124C104 -124 146 -60 140 20Z',
          HEDGEHOG_FUR[0],
          PEN,
        ),
        face({ y: -58, scale: 3 }, 'open', 'none'),
        line('M-13 -22Q0 -11 13 -22', 6.5),
        flat(ellipse(0, -42, 13, 11), OUTLINE),
        flat(ellipse(-4, -46, 4, 3), 'FFFFFF'),
      ),
      placed(
        { x: 350, y: -38, turn: -8 },
        line('M0 -30Q0 -48 -8 -56', PEN),
        solid(leaf(0, -40, 40, 58), tones.leaf[0], 6),
        body(
          'M0 -30C24 -48 50 -28 46 4C42 34 20 48 0 42C-20 48 -42 34 -46 4C-50 -28 -24 -48 0 -30Z',
          coral,
          [-40, -30],
          shine('M-31 -4Q-31 -18 -21 -22', 7),
          PEN,
        ),
      ),
    ),
    placed(
      { x: 660 },
      solid(mirrored(ellipse(104, 12, 33, 27)), HEDGEHOG_FUR[0], PEN),
      line(mirrored('M94 24V36M114 24V36'), 5),
    ),
    flat(leaf(868, 962, 62, -52), 'BBD9A5'),
    flat(leaf(890, 966, 76, 28), 'F3CF9A'),
    shine('M868 962L836 937M890 966L914 921', 4),
  )

/**
 * The leafy cap is drawn after the stalk to cover its lower end. Scale thins the pens as well: at
 * 0.8 the outline of 6 becomes 4.8.
 */
const strawberry = (place: Place): Art =>
  placed(
    place,
    body(
      'M0 -34C24 -44 46 -32 44 -6C42 20 18 48 0 48C-18 48 -42 20 -44 -6C-46 -32 -24 -44 0 -34Z',
      ['F67F80', 'E6656C'],
      [-36, -30],
      [],
      6,
    ),
    line('M-24 -9v4M0 -5v4M23 -10v4M-13 12v4M12 12v4M0 29v4', 5, 'FFF1C4'),
    line('M0 -38Q0 -48 6 -52', 6),
    solid(
      'M0 -42Q-18 -50 -32 -36Q-24 -31 -16 -32Q-18 -22 -14 -17Q-4 -20 0 -28Q4 -20 14 -17Q18 -22 16 -32Q24 -31 32 -36Q18 -50 0 -42Z',
      tones.leaf[0],
      5,
    ),
  )

/**
 * Only the shape follows `radius`; the outline stays 5 for small and large blossoms alike. A
 * radius of 32 gives a centre of about 9.
 */
const blossom = (x: number, y: number, radius: number, turn: number): Art => [
  solid(scallops(x, y, radius, 5, 0.42, turn), 'FFFFFF', 5),
  flat(ellipse(x, y, radius * 0.28), butter[1]),
]

const greens = (...leaves: string[]): Art => solid(leaves.join(''), tones.leaf[0], 5)

/**
 * Leaves start on or near points of the curved stems, so moving a stem means moving them too.
 * Fruit and blossoms come later and cover the joins.
 */
const picnic: Drawing = () =>
  drawing(
    line(curve('230 76, 290 52, 340 72, 384 56'), 5, '8BB574'),
    greens(leaf(230, 76, 54, 118), leaf(296, 52, 38, 48)),
    strawberry({ x: 84, y: 72, turn: -16 }),
    strawberry({ x: 172, y: 80, turn: 18, scale: 0.8 }),
    blossom(236, 50, 32, 0),
    blossom(392, 56, 21, 20),
    line(curve('780 946, 720 966, 670 944, 622 960'), 5, '8BB574'),
    greens(leaf(770, 944, 56, -58), leaf(700, 958, 34, -120)),
    strawberry({ x: 912, y: 926, turn: 16, scale: 1.08 }),
    strawberry({ x: 820, y: 934, turn: -20, scale: 0.86 }),
    blossom(756, 954, 31, 14),
    blossom(614, 956, 21, 0),
  )

const SNAIL: Tone = ['FFEFC9', 'F7DCA6']

/**
 * The heart comes last and sits on the point of the flap at (0, 6), hiding where the two folds
 * meet.
 */
const envelope = (): Art => [
  solid(box(-58, -40, 116, 80, 10), 'FFFFFF', PEN),
  line('M-54 -35L0 6L54 -35', 5.5),
  solid(heart(0, 6, 17), coral[0], 4.5),
]

/**
 * Six slanted stripes, 164 apart. The two calls start at 14 and 96, half that distance, so their
 * colours alternate with gaps of 34. The last stripe ends at 984, still on the page.
 */
const airMail = (from: number, colour: string): Art =>
  flat(Array.from({ length: 6 }, (_, at) => `M${from + at * 164} 1000l20 -28h48l-20 28Z`).join(''), colour)

/**
 * The hand follows the envelope so that it overlaps its left edge, and the shell follows the body
 * for the same reason. The postmark is drawn last because its ring reaches x 870, over the edge of
 * the stamp.
 */
const snailMail: Drawing = () =>
  drawing(
    behindPaper(
      flat(heart(250, -30, 17, -14) + heart(326, -48, 22, 10) + heart(186, -20, 11, 8), 'F5AFAF'),
      line('M704 -112Q696 -146 684 -160M752 -112Q760 -146 774 -158', PEN),
      solid(dots('682 -166, 777 -164', 13), SNAIL[0], 6),
      body(
        'M392 12C410 -26 470 -36 540 -36H654C650 -90 680 -124 728 -124C780 -124 806 -88 802 -44Q800 -10 786 12Z',
        SNAIL,
        [640, -120],
        [],
        PEN,
      ),
      body(
        ellipse(566, -100, 88, 82),
        rose,
        [500, -170],
        [
          line(
            'M486 -68C470 -130 520 -158 566 -156C610 -154 630 -120 624 -92C618 -60 584 -48 560 -56C532 -66 530 -98 548 -112C566 -124 590 -112 586 -92',
            7,
            'DB8399',
          ),
        ],
        PEN,
      ),
      face({ x: 728, y: -70, scale: 1.8 }, 'open', 'smile'),
      placed({ x: 862, y: -66, turn: 12 }, envelope()),
      solid(ellipse(800, -30, 17, 14), SNAIL[0], 6),
    ),
    airMail(14, 'F2A9A4'),
    airMail(96, 'A9C6EA'),
    placed(
      { x: 906, y: 914, turn: 6 },
      flat(box(-42, -42, 84, 84, 2), 'FFFFFF'),
      line(box(-42, -42, 84, 84, 2), 4, 'EBC3B8'),
      flat(box(-30, -30, 60, 60, 4), sky[0]),
      flat(heart(0, 0, 19), coral[0]),
    ),
    line(
      ellipse(838, 924, 32) + [908, 924, 940].map((y) => `M700 ${y}q16 -12 32 0q16 12 32 0q16 -12 32 0`).join(''),
      4,
      'D9A79C',
    ),
  )

const PALE_PEN = '93A981'
/**
 * Unlike `solid`, this sets no `outer` and uses the paler pen.
 */
const pale = (d: string, fill: string): Art => ({ d, fill, stroke: PALE_PEN, w: 5 })

/**
 * Both leaves grow from the tip of the stem: a height of 58 puts it at y 926. The right leaf is a
 * tenth longer than the left.
 */
const seedling = (x: number, height: number, size: number): Art => [
  line(`M${x} 984Q${x + 5} ${984 - height / 2} ${x} ${984 - height}`, 6, PALE_PEN),
  pale(leaf(x, 984 - height, size, -62) + leaf(x, 984 - height, size * 1.1, 54), 'C5E3A8'),
]

/**
 * The soil is painted after the seedlings to bury their feet at y 984. The handle is stroked
 * twice, 17 and then 7 wide, which leaves an edge of 5 like that of `pale`. The falling drops are
 * outside the turned group, so they do not follow the can when it moves.
 */
const sprout: Drawing = () =>
  drawing(
    seedling(96, 26, 26),
    seedling(230, 44, 36),
    seedling(380, 30, 28),
    seedling(520, 58, 46),
    seedling(660, 36, 34),
    flat(
      'M0 1000V982Q60 968 130 980Q230 966 310 980Q380 970 450 980Q520 964 600 980Q680 968 760 982Q880 972 1000 982V1000Z',
      'E3D3B4',
    ),
    placed(
      { x: 880, y: 924, turn: -14 },
      line(arc(48, -2, 28, -100, 100), 17, PALE_PEN),
      line(arc(48, -2, 28, -100, 100), 7, 'D5E9F5'),
      pale('M-44 26L-104 -26L-96 -36L-42 -4Z', 'D5E9F5'),
      pale(ellipse(-104, -34, 9, 19, 38), 'FBEFC0'),
      pale(rounded('-42 -42, 42 -42, 50 42, -50 42', 16), 'D5E9F5'),
      face({ y: 0, scale: 1.2 }, 'happy', 'smile', '6F8560'),
    ),
    flat(drop(738, 920, 6, 40) + drop(712, 902, 5.5, 60) + drop(722, 950, 5.5, 20), 'A5CDEB'),
  )

export const scenePadDrawings = { toast, hedgehog, picnic, snailmail: snailMail, sprout }
