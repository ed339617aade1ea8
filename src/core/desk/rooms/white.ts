// A white room: a low cabinet ahead, and an olive tree before the window on the right.
import { hexToLinear } from '../light/colour.ts'
import { leafEllipses } from '../light/leaves.ts'
import { fractalNoise, latticeHash, valueNoise } from '../light/noise.ts'
import { GOBOS } from '../light/rigs.ts'
import { flatMaterial, floorboardMaterial, mottled, paint, plasterMaterial } from './materials.ts'
import { airOf, dimming, framedPicture, type RoomBuilder, roomShell, times } from './room.ts'
import {
  FACE,
  heightOf,
  makeBox,
  makeCyl,
  makeDisc,
  makeGroup,
  type Material,
  type SceneShape,
  shadowless,
  withFace,
} from './shapes.ts'
import { outdoorView, windowWallMaterial } from './windows.ts'

/**
 * The drawn window and tree use the same measures as the light's gobos, so a change there moves
 * both. Within this module `window` hides the browser's global of that name.
 */
const { white: window, olive } = GOBOS
const INK = '#2B2A2E'

export const whiteRoom: RoomBuilder = (evening) => {
  const outside = outdoorView(evening, { trees: '#86A877', ground: '#B9B4A2', seed: 62 })
  const plaster = plasterMaterial('#F2F0EB', 0.02, 0.05, 61)
  // On a wall `v` is the height above the floor, so the lowest 9 centimetres are a plain painted
  // strip.
  const walls: Material = (hit) => (hit.v < 9 ? paint('#ECE9E2') : plaster(hit))
  const surfaces = {
    walls,
    right: windowWallMaterial(window, {
      wall: walls,
      frame: '#F7F6F2',
      bar: window.frame,
      cols: window.cols,
      rows: window.rows,
      outside,
    }),
    ceiling: flatMaterial('#F6F5F1'),
    floor: floorboardMaterial('#D8BE98', '#B99A70', 18, 0.08, 63),
  }
  const sill = heightOf(window.sill)
  // Six stems stand 60 degrees apart on a ring of 2.5 around the vase's middle. They begin at 100,
  // where the vase ends, and the hash gives each its own height.
  const stem = (k: number) => {
    const angle = (k * Math.PI) / 3
    return shadowless(
      makeCyl(
        [-38 + 2.5 * Math.cos(angle), -281 + 2.5 * Math.sin(angle)],
        0.35,
        [100, 128 + 14 * latticeHash(k, 9)],
        flatMaterial('#9C8B6A'),
      ),
    )
  }
  return {
    ...roomShell([-180, window.plane], [-300, 320], 262, surfaces),
    objs: [
      framedPicture([-40, 6], [-300, -297.6], [118, 172], INK, '#FBFAF6', lineDrawing),
      makeBox([126, 140], [window.span[0] - 5, window.span[1] + 5], [sill - 4, sill], flatMaterial('#F8F7F3', 0.1)),
      makeGroup([
        makeBox(
          [-75, 65],
          [-300, -262],
          [0, 74],
          mottled('#F1EFEA', (u, v) => 0.97 + 0.04 * valueNoise(u / 8, v / 8, 1), 0.12),
        ),
        makeCyl(
          [-38, -281],
          7.5,
          [74, 100],
          mottled('#D9CFC1', (u, v) => 0.92 + 0.12 * fractalNoise(u / 3, v / 3, 2, 4), 0.15),
        ),
        ...times(6, stem),
        makeBox([20, 52], [-294, -270], [74, 78], flatMaterial('#B9A88C')),
        makeBox([22, 50], [-292, -272], [78, 81], flatMaterial('#6F7C86')),
      ]),
      oliveTree(),
    ],
    outside,
    // Only x counts: the distance handed on is 0 at the window's plane and grows towards the left
    // wall.
    daylight: ([x]) => dimming(0.55, window.plane - x, 240),
    ...airOf(evening, ['#EEF0F0', 0.08, 1.8], ['#2F3550', 0.1, 0.06], '#EBE9E4'),
  }
}

/**
 * Each shape is a rough distance to its outline, and a point within 0.35 of the nearest one is
 * inked. The vase is an ellipse around (23, 12): at (32.3, 12) its distance is 0.3, which is ink,
 * and at (32.4, 12) it is 0.4, which gives null. The stalk starts at 20, below the vase's upper
 * edge at 23, so that no gap shows between them.
 */
function lineDrawing(x: number, y: number) {
  const vase = Math.abs(Math.hypot((x - 23) / 9, (y - 12) / 11) - 1) * 9
  const stalk = y >= 20 && y <= 33 ? Math.abs(x - 23 - 3 * Math.sin(y / 6)) : Infinity
  const leaf = Math.abs(Math.hypot((x - 29) / 5, (y - 30) / 2.2) - 1) * 2.5
  return Math.min(vase, stalk, leaf) < 0.35 ? hexToLinear(INK) : null
}

/**
 * A ray that misses a group's bounds skips all its leaves at once. 50 leaves would make groups of
 * 24, 24 and 2.
 */
const LEAVES_IN_A_GROUP = 24

/** The very leaves whose shadows lie on the desk. */
function oliveTree(): SceneShape {
  const green = withFace(FACE.bottom, flatMaterial('#9AA585'), flatMaterial('#7D8B5B'))
  // The order of `leafEllipses` has to be kept, because the twigs are cut from this list by
  // position; shuffled leaves would give wide, overlapping bounds that rule out little.
  const leaves = leafEllipses(olive).map(({ x, y, z, l, b, a }) => makeDisc([x, y], heightOf(z), l, b, a, green))
  // Leaves that follow each other grow on one twig.
  const twigs = times(Math.ceil(leaves.length / LEAVES_IN_A_GROUP), (twig) =>
    makeGroup(leaves.slice(twig * LEAVES_IN_A_GROUP, (twig + 1) * LEAVES_IN_A_GROUP)),
  )
  // The rim overlaps the pot from 40 to 44 and closes it at 46, where the trunk begins. The outer
  // group lets a ray that passes the tree by skip every twig.
  return makeGroup([
    makeCyl(
      olive.at,
      17,
      [0, 44],
      mottled('#B5694A', (u, v) => 0.9 + 0.15 * fractalNoise(u / 4, v / 4, 2, 2)),
    ),
    makeCyl(olive.at, 18.5, [40, 46], flatMaterial('#A85E41')),
    makeCyl(olive.at, 1.6, [46, heightOf(olive.crown[0] + 8)], flatMaterial('#6B5A45')),
    ...twigs,
  ])
}
