// Four kinds of weather and four moods, 180 by 180.
import type { Drawing } from '../pack.ts'
import { dieCut } from './die-cut.ts'
import { type Eyes, face, type Mouth } from './face.ts'
import { type Art, body, line, placed, shine, solid, type Tone, tube } from './paints.ts'
import { sweat, twinkle } from './props.ts'
import { arc, blob, drop, ellipse, heart, moved, wheel } from './shapes.ts'

/**
 * Each drawing is a function that lists its layers from back to front and passes them to `dieCut`.
 * Later layers cover earlier ones, so rays, flake arms and the far cloud come before the figure
 * they tuck behind. The cloud path is built around the origin, which lets `placed` size, flip and
 * turn one outline for two drawings.
 */
const CLOUD =
  'M-44 42C-62 42 -74 30 -74 14C-74 0 -64 -10 -52 -12C-54 -34 -36 -48 -16 -48C0 -48 12 -40 17 -29C34 -38 54 -26 53 -8C66 -5 74 4 74 17C74 32 62 42 46 42Z'

const cloud = (tone: Tone, eyes: Eyes, mouth: Mouth): Art => [
  body(CLOUD, tone, [-30, -30], shine('M-40 -18Q-38 -33 -22 -36', 6, 0.7)),
  face({ x: 0, y: 6, scale: 1.15 }, eyes, mouth),
]

/**
 * `turn` tilts the face alone; the outline and its gleam stay upright, so anything added to the
 * face has to repeat the turn.
 */
const head = (turn: number, eyes: Eyes, mouth: Mouth): Art => [
  body(
    blob('90 24, 140 43, 161 94, 141 141, 90 157, 39 141, 19 94, 40 43'),
    ['F7D774', 'EFC257'],
    [45, 40],
    shine('M38 70Q44 52 60 44', 7, 0.7),
  ),
  face({ x: 90, y: 92, turn, scale: 1.62 }, eyes, mouth, 'ink'),
]

export const moodDrawings = {
  // The lower corners of a ray lie about 49 from the centre, so the disc of radius 51 hides where
  // the ten rays end.
  sunny: () =>
    dieCut(
      placed(
        { x: 90, y: 90, turn: 8 },
        solid(wheel('M-15 -47C-14 -60 -8 -74 0 -74C8 -74 14 -60 15 -47Z', 10), 'F2B33D', 4.5),
      ),
      body(ellipse(90, 90, 51), ['FAD768', 'F6C445'], [55, 55], shine(arc(90, 90, 39, 208, 242), 6, 0.7)),
      face({ x: 90, y: 92, turn: -4, scale: 1.15 }, 'open', 'open'),
    ),
  // `placed` scales pen widths too: 8.5 × 0.56 gives 4.76, close to the usual outline of 5.
  cloudy: () =>
    dieCut(
      placed({ x: 122, y: 58, scale: 0.56, flip: true }, solid(CLOUD, 'E6ECF2', 8.5)),
      placed({ x: 89, y: 104, turn: -3 }, cloud(['CBD6E0', 'B9C6D3'], 'open', 'straight')),
    ),
  rain: () =>
    dieCut(
      placed({ x: 90, y: 66, turn: 2 }, cloud(['BCCCDD', 'A9BCD0'], 'worried', 'round')),
      solid(drop(47, 141, 10, 12) + drop(88, 153, 11, 12) + drop(130, 143, 10, 12), '6FA8DC', 4.5),
      shine('M43 140v2M84 152v2M126 142v2', 3),
    ),
  snow: () =>
    dieCut(
      tube(moved(wheel('M0 -30V-71M-14 -56L0 -45L14 -56', 6), { x: 90, y: 90, turn: 6 }), '7FB3E6', 8.5, 3.5),
      body(ellipse(90, 90, 35), ['FFFFFF', 'DDEDFA'], [62, 62]),
      face({ x: 90, y: 88, turn: 6, scale: 0.82 }, 'happy', 'smile'),
    ),
  // The mouth is drawn by hand, so the face gets 'none' and the line repeats its centre and its
  // turn of -5. It has no scale, so its width stays 5.6.
  smile: () =>
    dieCut(head(-5, 'happy', 'none'), placed({ x: 90, y: 92, turn: -5 }, line('M-17 15Q0 35 17 15', 5.6, 'ink'))),
  plain: () => dieCut(head(0, 'open', 'straight')),
  tired: () =>
    dieCut(head(7, 'drooping', 'wobbly'), line('M88 42V60M101 43V66M114 47V64', 4, '9C9ACB'), sweat(144, 60, 12, -12)),
  excited: () =>
    dieCut(head(-8, 'squeezed', 'laugh'), solid(heart(146, 38, 19, 18), 'F58C82', 4.5), twinkle(25, 33, 11, 'F2B33D')),
} satisfies Record<string, Drawing>
