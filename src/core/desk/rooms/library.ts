// A reading room: long tables with green lamps between two bookcases, under a tall arched window.
import { smoothstep } from '../../base/numbers.ts'
import { mixColour, scaleColour } from '../light/colour.ts'
import { fractalNoise, latticeHash, valueNoise } from '../light/noise.ts'
import { GOBOS, LIBRARY_LAMP } from '../light/rigs.ts'
import { flatMaterial, mottled, paint, plasterMaterial, toEdge, tone, woodGrain, woodMaterial } from './materials.ts'
import { airOf, dimming, type RoomBuilder, roomShell } from './room.ts'
import {
  around,
  FACE,
  makeBox,
  makeCyl,
  makeCylX,
  makeGroup,
  type Material,
  type SceneShape,
  shadowless,
  withFace,
} from './shapes.ts'
import { outdoorView, windowWallMaterial } from './windows.ts'

/**
 * Describes a reading room as a shell, furniture and light functions, with window, lamps and
 * evening air chosen by the evening flag. The lamps over the tables and the single one at
 * LIBRARY_LAMP all come from lampRow, which is handed a function that makes the shade's material
 * for a given size. Books are not solids: each case is one box whose front face is painted by
 * bookSpineMaterial, which works out from the position which book is hit.
 */
const window = GOBOS.library
const tableWood = woodMaterial('#6A4A30', '#47301D', 1.3, 85, 0.15)
const brass = mottled('#B8914A', (u, v) => 0.8 + 0.4 * smoothstep(0.2, 0.8, valueNoise(u / 3, v / 3, 2)), 0.55)

export const libraryRoom: RoomBuilder = (evening) => {
  const outside = outdoorView(evening, { trees: '#8DA07E', ground: '#A39C8E', seed: 83 })
  const [plaster, panels] = [plasterMaterial('#CFC6B0', 0.05, 0.04, 81), woodGrain('#7A5538', '#553722', 1.5, 82)]
  const walls: Material = (hit) => {
    const { u, v } = hit
    if (v > 240) return plaster(hit)
    // Passing v first makes the grain run upright. Within 6 of each multiple of 60 and 7 of each
    // multiple of 80 lies the framework; the fields between are darkened to 0.86 to look set back.
    return { albedo: scaleColour(panels(v, u), toEdge(u, 60) < 6 || toEdge(v, 80) < 7 ? 1 : 0.86), gloss: 0.12 }
  }
  const surfaces = {
    walls,
    ahead: windowWallMaterial(window, { ...window, wall: walls, frame: '#5E4330', bar: window.frame, outside }),
    ceiling: flatMaterial('#BDB4A0'),
    floor: mottled('#6A2E2A', (u, v) => 0.85 + 0.25 * fractalNoise(u / 3, v / 3, 3, 84)),
  }
  const shade = (size: number): Material => (evening ? litShade(size) : flatMaterial('#1F5A3A', 0.5))
  const top = withFace(FACE.top, woodMaterial('#5E7A62', '#4A6350', 3, 86), tableWood)
  const readingTable = (y: number) =>
    makeGroup([
      makeBox([-110, 110], around(y, 60), [69, 72], top),
      ...[-98, 98].map((x) => makeBox(around(x, 2), around(y, 55), [0, 69], tableWood)),
      lampRow(y + 1.5, [-72, 72], 1, shade),
    ])
  return {
    ...roomShell([-340, 220], [window.plane, 300], 950, surfaces),
    objs: [
      lampRow(LIBRARY_LAMP.pos[1] + 2, [LIBRARY_LAMP.pos[0]], 0.55, shade),
      ...[-190, -330, -470].map(readingTable),
      makeBox([-205, -170], [-560, -90], [0, 290], withFace(FACE.right, bookSpineMaterial(31, 87), tableWood)),
      makeBox([170, 205], [-560, -90], [0, 290], withFace(FACE.left, bookSpineMaterial(31, 88), tableWood)),
    ],
    outside,
    daylight: ([, y]) => dimming(0.55, y - window.plane, 500),
    ...airOf(evening, ['#E1E3DA', 0.1, 0.3], ['#1B2230', 0.14, 0.05], '#B9A27E'),
  }
}

/**
 * Half the length of a shade of size 1. lampRow builds with it and litShade finds the middle of
 * the glass with it, so both must use the same value.
 */
const SHADE_HALF = 14

/** Green glass round a bulb: bright in its middle, and warmer towards the ends. */
const litShade =
  (size: number): Material =>
  ({ n, u }) => {
    // Dividing by `size` first makes the glow fit any shade. It is 1 in the middle and exp(-4),
    // about 0.02, at the ends.
    const glow = Math.exp(-(((u / size - SHADE_HALF) / 7) ** 2))
    // The edges are given in falling order, so this grows from 0 to 1 as the surface turns
    // downwards.
    const down = smoothstep(0.5, -0.3, n[2])
    // What faces further down than this counts as the opening under the glass, where the warm
    // light itself is seen.
    if (n[2] >= -0.3) return { ...paint('#1F5A3A', 0.5), emit: tone('#4FA368', 0.06 + 0.1 * glow + 0.22 * glow * down) }
    return { emit: mixColour(tone('#D98A3C', 0.5), tone('#FFE3B0', 1.05), glow) }
  }

/** Lamps on the board that divides a table. */
function lampRow(y: number, places: readonly number[], size: number, shade: (size: number) => Material): SceneShape {
  // `y` is the near side of a board 3 thick. The tables pass their middle plus 1.5, which centres
  // the board on the table.
  return makeGroup([
    makeBox([-110, 110], [y - 3, y], [70, 102], tableWood),
    ...places.flatMap((x) => [
      makeCyl([x, y - 1.5], 6.5 * size, [102, 104], brass),
      makeCyl([x, y - 1.5], 0.8, [104, 104 + 10 * size], brass),
      shadowless(makeCylX(around(x, SHADE_HALF * size), y + 1.5, 102 + 10 * size, 6 * size, shade(size))),
    ]),
  ])
}

const SPINES = ['#7E3441', '#3F5A4A', '#8C6A3E', '#2F4660', '#A0884F', '#5C3B4E', '#6E2F2B', '#2E4A3E', '#B09A6A']
const BOARD = 2.2

function bookSpineMaterial(pitch: number, seed: number): Material {
  return ({ u, v }) => {
    const row = Math.floor(v / pitch)
    const up = v - row * pitch
    if (up < BOARD) return paint('#5A3D28')
    // `own` and `thickness` read `book` at the moment they are called, so their results change as
    // the loop below moves on. Each row begins at another number and so with other books.
    let [start, book] = [latticeHash(row, seed) * 6, 97 * row]
    const own = (trait: number) => latticeHash(book, seed + trait)
    const thickness = () => 2 + 3.5 * own(1)
    // Walks from the left until the book under u is reached. The step must add the old book's
    // thickness before the number goes up. With start 3 and thicknesses 4 and 5, u = 8 moves start
    // to 7 and stops there, as 8 lies before 12.
    for (; u >= start + thickness(); book++) start += thickness()
    // A few books are missing, and the dark back shows through the gap.
    if (own(5) < 0.06) return paint('#2A1D15')
    // Height within the book as a share of its own height. At a pitch of 31 books are between
    // about 17 and 27 tall, and past 1 the hit is above the book.
    const share = (up - BOARD) / ((0.62 + 0.33 * own(2)) * (pitch - 3))
    if (share > 1) return { albedo: tone('#2A1D15', 0.8 + (0.4 * up) / pitch) }
    // Bands sit at fixed shares of the height, so they follow tall and short books alike. Where
    // the hash denies a book its gilding, the band shows as added gloss alone.
    const banded = Math.abs(share - 0.12) < 0.025 || Math.abs(share - 0.82) < 0.03
    const round = 0.78 + 0.22 * Math.sin((Math.PI * (u - start)) / thickness())
    if (banded && own(4) > 0.4) return { albedo: tone('#C9A55C', round), gloss: 0.3 }
    return {
      albedo: tone(SPINES[Math.floor(own(3) * SPINES.length)]!, round * (0.9 + 0.2 * valueNoise(u, up / 3, book))),
      gloss: banded ? 0.3 : 0.05,
    }
  }
}
