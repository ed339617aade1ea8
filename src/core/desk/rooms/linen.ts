// A quiet room: a shelf with lavender over a bench, and a curtained window on the left.
import { fractalNoise, latticeHash, valueNoise } from '../light/noise.ts'
import { GOBOS } from '../light/rigs.ts'
import { flatMaterial, floorboardMaterial, mottled, plasterMaterial, woodMaterial } from './materials.ts'
import { airOf, dimming, type RoomBuilder, roomShell, times } from './room.ts'
import { around, makeBox, makeCyl, makeGroup, shadowless, type Solid } from './shapes.ts'
import { curtainCovering, outdoorView, windowWallMaterial } from './windows.ts'

/**
 * Describes a small room with a curtained window, a shelf and a bench. The curtain's measurements
 * set the left wall, the covering over the panes and the distance that daylight has to travel, so
 * they all follow GOBOS.linen. The evening flag changes the curtain's colour, the view and the
 * air; the furniture is the same at any hour. The flowers are made one by one in sprig, from
 * hashes of their number, so they come out alike each time the room is built.
 */
const curtain = GOBOS.linen
const SPRIGS = 14

export const linenRoom: RoomBuilder = (evening) => {
  const outside = outdoorView(evening, { trees: '#9AAE8C', seed: 92 })
  const walls = plasterMaterial('#E3D8C6', 0.09, 0.06, 91, 0.8)
  const covering = curtainCovering(curtain, curtain.folds, evening ? '#B9A9C4' : '#F4ECDD', evening)
  const surfaces = {
    walls,
    left: windowWallMaterial(curtain, { wall: walls, frame: '#E9E2D4', bar: 5, cols: 1, outside, covering }),
    ceiling: flatMaterial('#EFEAE1'),
    floor: floorboardMaterial('#C9A984', '#A88760', 22, 0.06, 93),
  }
  const wood = woodMaterial('#B8946A', '#94704A', 1.6, 94)
  const stoneware = mottled('#CDBFA8', (u, v) => 0.88 + 0.18 * fractalNoise(u / 2, v / 2, 3, 5), 0.12)
  // Things rest on each other by shared heights: the shelf's upper side is 136 and the bench's 46,
  // and whatever stands on them starts there. Raising either means raising its load too.
  return {
    ...roomShell([curtain.plane, 210], [-265, 300], 262, surfaces),
    objs: [
      makeGroup([
        makeBox([-45, 75], [-265, -243], [132, 136], wood),
        ...[-30, 60].map((x) => makeBox(around(x, 0.8), [-265, -247], [117, 132], flatMaterial('#2E2B28'))),
        makeCyl([-15, -254], 6.5, [136, 155], stoneware),
        makeGroup(times(SPRIGS, sprig).flat().map(shadowless)),
        makeCyl([22, -254], 7, [136, 140], stoneware),
        makeCyl([38, -254], 5.5, [136, 139.5], flatMaterial('#B9A88E', 0.1)),
        makeBox([50, 70], [-262, -246], [136, 142], flatMaterial('#E8DFCF')),
      ]),
      makeGroup([
        makeBox([-70, 100], [-265, -231], [42, 46], wood),
        ...[-64, 90].map((x) => makeBox([x, x + 4], [-263, -233], [0, 42], wood)),
        makeBox(
          [10, 44],
          [-261, -237],
          [46, 58],
          mottled('#B7A282', (u, v) => 0.9 + 0.15 * valueNoise(u / 2, v / 2, 3)),
        ),
      ]),
    ],
    outside,
    // Distance from the window wall on the left, the opposite direction to a room whose window is
    // on the right.
    daylight: ([x]) => dimming(0.55, x - curtain.plane, 220),
    ...airOf(evening, ['#EDE6DA', 0.08, 2.5], ['#2E2938', 0.12, 0.05], '#E4DBCB'),
  }
}

function sprig(k: number): Solid[] {
  const angle = (2 * Math.PI * k) / SPRIGS
  // -15 and -254 are the middle of the jar on the shelf. The stems stand on an oval reaching at
  // most 5 by 3.5 from it, within the jar's radius of 6.5; if the jar moves, these numbers must as
  // well.
  const at = [
    -15 + Math.cos(angle) * (2 + 3 * latticeHash(k, 1)),
    -254 + Math.sin(angle) * (1.5 + 2 * latticeHash(k, 2)),
  ] as const
  // Stems begin at 155, the jar's rim, and the flower takes the last 7. A hash of 0.5 gives a top
  // of 184, a stem from 155 to 177 and a flower from there up.
  const top = 178 + 12 * latticeHash(k, 3)
  return [
    makeCyl(at, 0.3, [155, top - 7], flatMaterial('#7E8A62')),
    makeCyl(
      at,
      0.9,
      [top - 7, top],
      mottled('#7D6A9E', (u, v) => 0.8 + 0.4 * valueNoise(v, u, k)),
    ),
  ]
}
