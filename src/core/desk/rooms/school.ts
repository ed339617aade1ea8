// A classroom: rows of desks, a chalkboard ahead, and blinds along the left.
import { smoothstep } from '../../base/numbers.ts'
import { mixColour, scaleColour } from '../light/colour.ts'
import { fractalNoise, latticeHash, valueNoise } from '../light/noise.ts'
import { GOBOS } from '../light/rigs.ts'
import { along } from '../light/vector.ts'
import { flatMaterial, mottled, paint, plasterMaterial, toEdge, tone, woodMaterial } from './materials.ts'
import { airOf, dimming, type RoomBuilder, roomShell, times } from './room.ts'
import { chalkboardMaterial, noticeBoard, stripFloor, wallClockMaterial } from './school-surfaces.ts'
import {
  around,
  FACE,
  makeBox,
  makeGroup,
  type Material,
  type RoomScene,
  type SceneShape,
  shadowless,
  type Solid,
  withFace,
} from './shapes.ts'
import { blindsCovering, outdoorView, windowWallMaterial } from './windows.ts'

/**
 * The window wall, its covering, the fall of daylight and the mirrored window all take their
 * measures from here, so they move together when the gobo changes.
 */
const blinds = GOBOS.school

export const schoolRoom: RoomBuilder = (evening) => {
  const outside = outdoorView(evening, { trees: '#7F9B70', ground: '#A7A091', buildings: true, seed: 6 })
  const [dado, upper] = [plasterMaterial('#B9C2B0', 0.03, 0.03, 4), plasterMaterial('#E9E4D8', 0.035, 0.05, 3)]
  // Tested from the floor up, so each limit only has to name its upper end: a hit at 101 has
  // passed 10 and 100 and lands on the rail.
  const walls: Material = (hit) =>
    hit.v < 10 ? paint('#5F5A52') : hit.v < 100 ? dado(hit) : hit.v < 103 ? paint('#8E9686') : upper(hit)
  const covering = blindsCovering(1.6 * blinds.pitch, blinds.open, blinds.drop, '#E8E2D2', evening)
  // On the wall ahead `u` begins at the window plane, so taking that off puts the clock at x 80,
  // over the middle of the chalkboard. With its middle at 232 and a radius of 16 it starts at 216,
  // right where the board's frame ends.
  const surfaces = {
    walls,
    left: windowWallMaterial(blinds, {
      wall: walls,
      frame: '#D9DAD6',
      bar: blinds.mullion,
      cols: blinds.bays,
      outside,
      covering,
    }),
    ahead: wallClockMaterial(walls, 80 - blinds.plane, 232, 16),
    ceiling: mottled(
      '#EEEDE8',
      (u, v) => (Math.min(toEdge(u, 60), toEdge(v, 60)) < 0.8 ? 0.82 : 1) * (0.97 + 0.06 * valueNoise(u / 3, v / 3, 2)),
    ),
    floor: stripFloor,
  }
  // Six desks to a row, from x -95 to 405 in steps of 100.
  const rows = times(4, (row) => times(6, (column) => pupilDesk(row, -95 + 100 * column)))
  // Takes the first solid of each desk, so `pupilDesk` must keep its top in front. These tops
  // become the shelters that darken the floor and whatever else lies under them.
  const tops = rows.flat().map(([top]) => top!)
  const fitting = withFace(FACE.bottom, flatMaterial('#F4F4F0'), flatMaterial('#E8E8E4'))
  // Nine lamps in three rows, flush with the ceiling at 270. Being shadowless, they do not block
  // the direct light.
  const fittings = [40, 260, 480].flatMap((x) =>
    [-420, -250, -80].map((y) => shadowless(makeBox(around(x, 60), around(y, 9), [264, 270], fitting))),
  )
  // Groups are nested as row, desk and piece. A ray that misses a row's box skips its six desks at
  // once, and one that misses a desk skips all its legs.
  return {
    ...roomShell([blinds.plane, 600], [-550, 420], 270, surfaces, tops),
    objs: [makeGroup(frontOfClass()), ...rows.map((row) => makeGroup(row.map(makeGroup))), makeGroup(fittings)],
    outside,
    reflect: mirroredWindow(evening),
    // Full at the window, about 0.68 at 260 cm from it, and never under 0.5 however deep the room
    // gets.
    daylight: ([x]) => dimming(0.5, x - blinds.plane, 260),
    ...airOf(evening, ['#E4E2DA', 0.1, 0.32], ['#2B3350', 0.12, 0.02], '#D8C6A6'),
  }
}

function frontOfClass(): SceneShape[] {
  const wood = woodMaterial('#A77C52', '#7A5434', 1.2, 21)
  // `at` counts from the board's left end at x -100, so 40 gives a piece from -60 to -52. It lies
  // at 84, which is the top of the ledge.
  const chalk = (at: number, colour: string) =>
    shadowless(makeBox([at - 100, at - 92], [-548, -546.8], [84, 85.2], flatMaterial(colour)))
  // The size given to the chalkboard's material, 360 by 120, has to equal its box, or the dust
  // along the edges would land in the wrong place. The frame stands out 2 cm further than the
  // slate, and the ledge fits directly under the lower rail.
  return [
    makeBox([-100, 260], [-550, -547.5], [90, 210], withFace(FACE.front, chalkboardMaterial(360, 120, 13), wood)),
    ...[210, 84].map((height) => makeBox([-106, 266], [-550, -545.5], [height, height + 6], wood)),
    ...[-106, 260].map((x) => makeBox([x, x + 6], [-550, -545.5], [90, 210], wood)),
    makeBox(
      [-100, 260],
      [-550, -542],
      [81, 84],
      mottled('#B8B9B6', (u, v) => 0.9 + 0.2 * fractalNoise(u / 4, v, 2, 5), 0.1),
    ),
    chalk(40, '#F2F0EA'),
    chalk(52, '#F2F0EA'),
    chalk(180, '#F1D769'),
    chalk(195, '#E88D8D'),
    makeBox(
      [20, 33],
      [-548.5, -543.5],
      [84, 86.5],
      withFace(FACE.bottom, flatMaterial('#8A8F96'), flatMaterial('#3D3A45')),
    ),
    makeBox([300, 400], [-550, -548.5], [110, 200], withFace(FACE.front, noticeBoard, flatMaterial('#6E5A43'))),
    makeBox([440, 480], [-550, -532], [225, 255], flatMaterial('#E6E3DB')),
    makeBox([20, 120], [-478, -430], [0, 108], woodMaterial('#9D7650', '#6F4E31', 1.4, 33)),
  ]
}

/**
 * Made once when the module loads, and shared by all desks at both times.
 */
const deskWood = woodMaterial('#D5B98E', '#B59468', 1.8, 41)
const chairWood = woodMaterial('#C98F5A', '#A26B3C', 1.4, 51)
const metal = mottled('#6E7378', (u, v) => 0.95 + 0.1 * valueNoise(u, v, 7), 0.12)

/** With its chair; the top comes first. */
function pupilDesk(row: number, x: number): Solid[] {
  // The edge nearest the viewer. Rows are 92 cm apart, so the second begins at -307 and the desk
  // reaches 45 cm back from there.
  const front = -215 - 92 * row
  // Chairs are pushed in by different amounts. The shift is hashed from the desk's place and not
  // drawn at random, so the day and evening rooms agree and can be blended.
  const seat = front - 10 + 16 * latticeHash(7 * row + x, 2)
  const leg = (left: number, y: number, thick: number, height: number) =>
    makeBox([left, left + thick], [y, y + thick], [0, height], metal)
  // The desk's legs end at 58, where the metal tray begins, and the tray ends at 69.8 under the
  // top. The chair's legs nearer the viewer go up to 80, because they also carry the backrest.
  return [
    makeBox(around(x, 32), [front - 45, front], [69.8, 72], deskWood),
    makeBox(around(x, 30), [front - 43, front - 4], [58, 69.8], metal),
    ...[x - 30, x + 27.5].flatMap((left) => [leg(left, front - 43, 2.5, 58), leg(left, front - 4.5, 2.5, 58)]),
    makeBox(around(x, 20), [seat, seat + 38], [42, 44.5], chairWood),
    makeBox(around(x, 20), [seat + 36, seat + 38.2], [58, 80], chairWood),
    ...[x - 19, x + 17].flatMap((left) => [leg(left, seat + 1, 2, 42), leg(left, seat + 35, 2, 80)]),
  ]
}

function mirroredWindow(evening: boolean): NonNullable<RoomScene['reflect']> {
  const view = outdoorView(evening)
  // Rises from 0 to 1 around `from` and falls again around `to`, with exactly half at each edge.
  // `soft` is how far the fade reaches to either side.
  const within = (from: number, to: number, soft: number, at: number) =>
    smoothstep(...around(from, soft), at) * (1 - smoothstep(...around(to, soft), at))
  return (point, direction) => {
    // A ray going right, or nearly along the window wall, never gets there in any useful distance.
    // Turning it away here also keeps the division below from nearing zero.
    if (direction[0] >= -0.05) return tone('#E9E4D8', evening ? 0.25 : 0.5)
    // Both the difference and the direction are negative, so the distance is positive: 100 cm from
    // the wall at -0.5 makes 200. Only the wall's plane is met, so furniture in between is not
    // mirrored.
    const [, y, z] = along(point, direction, (blinds.plane - point[0]) / direction[0])
    // The two fades are multiplied, so the mirrored window is soft on all four sides and its
    // corners are rounded off.
    const share = within(...blinds.span, 30, y) * within(blinds.sill, blinds.head, 25, z)
    return mixColour(tone('#E9E4D8', evening ? 0.09 : 0.3), scaleColour(view(direction), 0.55), share)
  }
}
