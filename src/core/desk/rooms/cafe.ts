// A café: a counter with its machine ahead, two tables, a brick wall on the left and the street on the right.
import { smoothstep } from '../../base/numbers.ts'
import { mixColour, scaleColour } from '../light/colour.ts'
import { fractalNoise, latticeHash, valueNoise, wrap } from '../light/noise.ts'
import { CAFE_PENDANT, GOBOS } from '../light/rigs.ts'
import { between, flatMaterial, mottled, paint, plasterMaterial, tone, woodMaterial } from './materials.ts'
import { airOf, dimming, type RoomBuilder, roomShell } from './room.ts'
import {
  around,
  FACE,
  heightOf,
  makeBox,
  makeCyl,
  makeGroup,
  type Material,
  type SceneShape,
  shadowless,
  withFace,
} from './shapes.ts'
import { anglesOf, outdoorView, type Outside, windowWallMaterial } from './windows.ts'

/**
 * Describes the café as a shell of walls, a list of solid objects and functions for daylight and
 * the view outside. Materials are functions from a hit on a surface to its colour, gloss and bump,
 * worked out from hashes and noise so that no images are needed. cafeRoom puts it all together for
 * day or evening; the flag changes the view, the air and the glow of the lamps, while the
 * furniture stays the same. Heights are measured from the floor, and things are stacked by giving
 * one the top of another as its lower end.
 */
const window = GOBOS.cafe
const CEILING = 300

/**
 * The wall material goes both into the shell and into the window wall, so that the plaster round
 * the panes matches the other walls.
 */
export const cafeRoom: RoomBuilder = (evening) => {
  const street = outdoorView(evening, { trees: '#A49A86', ground: '#A9A39A', buildings: true, seed: 71 })
  const outside = evening ? withStreetLights(street) : street
  const walls = plasterMaterial('#D8C2A4', 0.05, 0.05, 72)
  const right = windowWallMaterial(window, {
    wall: walls,
    frame: '#4A3020',
    bar: window.frame,
    cols: window.cols,
    rows: window.rows,
    outside,
  })
  // Stands on a table: 72 is the height of the top in `table`, and the two must change together.
  const cup = (x: number, y: number) => makeCyl([x, y], 4, [72, 80], flatMaterial('#F3EFE7', 0.2))
  return {
    ...roomShell([-200, window.plane], [-480, 300], CEILING, {
      walls,
      right,
      left: bricks,
      ceiling: flatMaterial('#3B332D'),
      floor: terrazzo,
    }),
    objs: [
      counter(),
      ...pendants(evening),
      table(-115, -200),
      table(55, -270),
      chair(-115, -150, 1),
      chair(-140, -250, -1),
      chair(20, -235, 1),
      chair(78, -318, -1),
      cup(-105, -205),
      cup(60, -262),
    ],
    outside,
    // Measured from the window wall on the right, so the distance grows towards the left of the
    // room.
    daylight: ([x]) => dimming(0.5, window.plane - x, 220),
    ...airOf(evening, ['#E9DCC9', 0.09, 0.3], ['#2A2024', 0.1, 0.12], '#C9A884'),
  }
}

function withStreetLights(street: Outside): Outside {
  return (direction) => {
    const [azimuth, elevation] = anglesOf(direction)
    let glow = 0
    for (let k = 0; k < 9; k++) {
      // The hashes depend on k alone, so a lamp stays at the same place whichever direction is
      // asked for. Only the squared distance is needed, since the fall-off below uses it as it is:
      // at 0.03 from the centre, whose square is 0.0009, a glow is down to 1/e.
      const off = (azimuth - (latticeHash(k, 3) - 0.5) * 2.4) ** 2 + (elevation + 0.05 - 0.12 * latticeHash(k, 4)) ** 2
      glow += Math.exp(-off / 0.0009) * (0.6 + 0.8 * latticeHash(k, 5))
    }
    // Glows that overlap can add up to more than 1, which would carry the mix past the lamp
    // colour.
    return mixColour(street(direction), tone('#FFC27E', 1.6), Math.min(1, glow))
  }
}

const bricks: Material = ({ u, v }) => {
  const course = Math.floor(v / 7.2)
  // Every other course shifts by about half a brick, so the upright joints don't line up. At u =
  // 15, v = 10 the course is 1 and `along` is 26: 3.5 into the second brick, and clear of the
  // mortar.
  const along = u + 11 * (course & 1)
  if (wrap(v, 7.2) < 1 || wrap(along, 22.5) < 1) return paint('#D9D3C8')
  // The hash is the same over a whole brick, so the tone jumps from one brick to the next; the
  // noise varies it within the brick.
  const burnt = 0.25 + 0.35 * latticeHash(Math.floor(along / 22.5), course) * fractalNoise(u / 30, v / 30, 2, 7)
  return {
    albedo: scaleColour(between('#E4DCCD', '#C9A68C', burnt), 0.92 + 0.1 * valueNoise(u / 1.5, v / 1.5, 3)),
    bump: [0.05 * (valueNoise(u, v, 1) - 0.5), 0.05 * (valueNoise(v, u, 2) - 0.5)],
  }
}

const terrazzo: Material = ({ u, v }) => {
  const chip = valueNoise(u / 1.1, v / 1.1, 11)
  // One noise field gives both kinds of chip: its peaks are the dark ones, its hollows the light
  // ones. Everything between is the ground.
  if (chip > 0.8 || chip < 0.12) return paint(chip > 0.8 ? '#8E7B69' : '#F1ECE2', 0.22)
  return { albedo: tone('#CFC7BA', 0.95 + 0.08 * fractalNoise(u / 40, v / 40, 2, 4)), gloss: 0.22 }
}

const BOTTLES = ['#3E6B4E', '#7C3B2C', '#B88A3A', '#2F4660']

const shelves: Material = ({ u, v }) => {
  // Shelves repeat every 32 and slots every 9. The lowest 2.5 of a row is the board, so `up` is
  // negative there and otherwise measures from its upper side.
  const [row, slot, up] = [Math.floor(v / 32), Math.floor(u / 9), wrap(v, 32) - 2.5]
  if (up < 0) return paint('#6B4A33')
  // One hash for each slot picks the ware: wide and low, middling, or a tall bottle. The tallest
  // is 24, which fits the 29.5 between boards.
  const kind = latticeHash(slot, row + 3)
  const [width, height, surface] =
    kind < 0.35
      ? [7, 9, paint('#F3EFE7', 0.15)]
      : kind < 0.7
        ? [6, 14, paint('#C9B79A', 0.15)]
        : [6, 24, paint(BOTTLES[Math.floor(latticeHash(slot, row) * 4)]!, 0.4)]
  // Centres the ware in its slot. A width of 7 leaves 1 free on either side, and where nothing
  // stands the back of the shelf shows.
  return Math.abs(wrap(u, 9) - 4.5) < width / 2 && up < height ? surface : paint('#E3D6C2')
}

const menu: Material = ({ u, v }) => {
  // Strokes 1 high repeat every 7 and are cut into pieces by an 18 wide hash cell, some of them
  // left blank like gaps between words. The limits on u keep a margin of 6 on a board 70 wide.
  const written =
    Math.abs(wrap(v + 2, 7) - 3.5) < 0.5 && u > 6 && u < 64 && latticeHash(Math.floor(v / 7), Math.floor(u / 18)) > 0.25
  return written ? paint('#C9C5BA') : { albedo: tone('#24282A', 0.9 + 0.2 * fractalNoise(u / 10, v / 10, 2, 3)) }
}

function counter(): SceneShape {
  // The slat number also seeds the grain, so the pattern breaks off at each groove instead of
  // running across the whole front.
  const slats = mottled('#9C7450', (u, v) => {
    const slat = Math.floor(u / 6)
    return (
      (wrap(u, 6) < 0.5 ? 0.7 : 1) *
      (0.88 + 0.2 * latticeHash(slat, 2)) *
      (0.9 + 0.15 * fractalNoise(u / 2, v / 30, 2, slat))
    )
  })
  const stone = mottled('#3A3634', (u, v) => 0.9 + 0.2 * fractalNoise(u / 12, v / 12, 3, 5), 0.35)
  const chrome = mottled('#9EA3A8', (u, v) => 0.75 + 0.5 * smoothstep(0.3, 0.7, valueNoise(u / 20, v / 5, 4)), 0.7)
  // The stone slab overhangs the body by 3 on each side. The chrome box stands on it at 104 and
  // carries the cups at 148, so a change of height has to be passed on upwards.
  return makeGroup([
    makeBox([-160, 95], [-430, -392], [0, 100], slats),
    makeBox([-163, 98], [-433, -389], [100, 104], stone),
    makeBox([-45, 25], [-428, -398], [104, 148], chrome),
    ...[-30, -6, 12].map((x) => makeBox(around(x, 4), [-402, -394], [124, 132], flatMaterial('#1E1E20', 0.4))),
    ...[-38, -26, -14, -2, 10].map((x) => makeCyl([x, -416], 3.6, [148, 155], flatMaterial('#F4F1EA', 0.2))),
    makeBox([38, 54], [-424, -406], [104, 144], flatMaterial('#2C2A2A', 0.3)),
    makeBox([-160, 95], [-480, -458], [118, 214], withFace(FACE.front, shelves, flatMaterial('#6B4A33'))),
    makeBox([-140, -70], [-480, -478], [226, 272], withFace(FACE.front, menu, flatMaterial('#4A3020'))),
  ])
}

function pendants(evening: boolean): SceneShape[] {
  // The bottom face alone glows; the other faces are plain dark metal. In the evening `byDay` is
  // ignored and both kinds of lamp emit at 2.4.
  const shade = (inner: string, byDay: number) => {
    const lit = { ...paint(inner, 0.3), emit: tone('#FFD39A', evening ? 2.4 : byDay) }
    return withFace(FACE.bottom, () => lit, flatMaterial('#2D2B28', 0.3))
  }
  const metal = shade('#2D2B28', 0.04)
  const cord = (x: number, y: number, from: number) =>
    makeBox(around(x, 0.3), around(y, 0.3), [from, CEILING], flatMaterial('#1E1E1E'))
  // The lamp hangs where the rig has its light, so moving CAFE_PENDANT moves both. The shade ends
  // 0.5 above the bulb's height, which leaves the light point below its opening.
  const [x, y, z] = CAFE_PENDANT.pos
  const bulb = heightOf(z)
  const overTable = [
    cord(x, y, bulb + 16),
    makeCyl([x, y], 5, [bulb + 12, bulb + 16], metal),
    makeCyl([x, y], 10, [bulb + 7, bulb + 12], metal),
    makeCyl([x, y], 14, [bulb + 0.5, bulb + 7], shade('#E9E3D6', 0)),
  ]
  const overCounter = [-110, -35, 40].flatMap((at) => [
    cord(at, -410.7, 205),
    makeCyl([at, -411], 12, [190, 205], metal),
  ])
  return [overCounter, overTable].map((parts) => makeGroup(parts.map(shadowless)))
}

const steel = flatMaterial('#2A2826', 0.3)
const tableWood = woodMaterial('#8A5E3E', '#5E3D27', 1.6, 75, 0.15)
const chairWood = woodMaterial('#7E5634', '#5C3B22', 1.2, 76)

const table = (x: number, y: number) =>
  makeGroup([
    makeCyl([x, y], 34, [69, 72], tableWood),
    makeCyl([x, y], 3, [2, 69], steel),
    makeCyl([x, y], 22, [0, 2], steel),
  ])

function chair(x: number, y: number, facing: 1 | -1): SceneShape {
  // A `facing` of 1 puts the back on the viewer's side, -1 on the far side. For the chair at y =
  // -150 the back is at -132, turned away from the table at -200.
  const back = y + 18 * facing
  return makeGroup([
    makeCyl([x, y], 19, [44, 47], chairWood),
    makeBox(around(x, 17), around(back, 1.5), [66, 82], chairWood),
    ...around(x, 13).flatMap((legX) => around(y, 13).map((legY) => makeCyl([legX, legY], 1.2, [0, 44], steel))),
    ...around(x, 15).map((postX) => makeCyl([postX, back], 1.2, [47, 70], steel)),
  ])
}
