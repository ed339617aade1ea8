// How much of the sun reaches a point through windows, blinds, curtains, leaves and parasols.
import { degToRad } from '../../base/numbers.ts'
import { remembered } from '../../base/produce.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { addColour, BLACK } from './colour.ts'
import { penumbraAt, softStep } from './edges.ts'
import { leavesShade } from './leaves.ts'
import { latticeHash, wrap } from './noise.ts'
import { type GoboShade, parasolShade } from './parasol.ts'
import type { BlindsGobo, CurtainGobo, Gobo, RigSpec, WindowGobo } from './rigs.ts'
import { directionFromAzEl } from './vector.ts'

/**
 * The shares multiply, since light must pass each gobo in turn, while the coloured light that a
 * shade adds is summed. A rig without gobos gives v 1 and black. `irradianceAt` takes the two as
 * `keyScale` and `extra`.
 */
export function goboVisibility(rig: RigSpec, point: Vector3): GoboShade {
  let v = 1
  let fab = BLACK
  for (const shade of shadesOf(rig)) {
    const passes = shade(point)
    if (typeof passes === 'number') v *= passes
    else {
      v *= passes.v
      fab = addColour(fab, passes.fab)
    }
  }
  return { v, fab }
}

/**
 * A key light with a position gets no shades, so v stays 1 for it. For a distant one, direction
 * and spread are the same at every point and are worked out here, outside the loop over points.
 */
const shadesOf = remembered(({ key, gobos = [] }: RigSpec) => {
  if ('pos' in key) return []
  return gobos.map((gobo) => shadeOf(gobo, directionFromAzEl(key.az, key.el), Math.tan(degToRad(key.angle / 2))))
})

function shadeOf(gobo: Gobo, toLight: Vector3, spread: number): (point: Vector3) => number | GoboShade {
  if (gobo.kind === 'leaves') return leavesShade(gobo, toLight, spread)
  if (gobo.kind === 'parasol') return parasolShade(gobo, toLight, spread)
  const [across, along] = gobo.wall === 'ahead' ? ([1, 0] as const) : ([0, 1] as const)
  // The sun can enter by this wall alone.
  if (toLight[across] * (gobo.wall === 'right' ? 1 : -1) <= 1e-9) return () => 0
  // `across` is the axis that pierces the wall and `along` the level one in it. The test above
  // also keeps the division below away from zero.
  return (point) => {
    const distance = (gobo.plane - point[across]) / toLight[across]
    // The point lies in the wall's plane or beyond it, so no ray comes to it through the opening.
    if (distance <= 0) return 0
    const a = point[along] + distance * toLight[along]
    const h = point[2] + distance * toLight[2]
    const penumbra = penumbraAt(distance, spread)
    if (gobo.kind === 'blinds') return throughBlinds(gobo, a, h, penumbra)
    return gobo.kind === 'window' ? throughWindow(gobo, a, h, penumbra) : throughCurtain(gobo, a, h, penumbra)
  }
}

// Below, `a` runs along the wall and `h` up it.

function throughWindow(
  { span, sill, head, cols, rows, frame, arched }: WindowGobo,
  a: number,
  h: number,
  pen: number,
): number {
  const panes = paneProfile(a, span[0], span[1], cols, frame, pen) * paneProfile(h, sill, head, rows, frame, pen)
  // The arch is a half circle on the upper end of the window: 100 wide with its head at 200, it
  // has radius 50 and its centre at 150. Below that height the panes alone count.
  const radius = (span[1] - span[0]) / 2
  if (!arched || h <= head - radius) return panes
  return panes * softStep(radius - frame / 2 - Math.hypot(a - span[0] - radius, h - head + radius), pen)
}

function throughCurtain(
  { span, sill, head, folds, transmit, depth }: CurtainGobo,
  a: number,
  h: number,
  pen: number,
): number {
  const fold = (span[1] - span[0]) / folds
  // A wide penumbra blurs the folds away: at a tenth of a fold the contrast is 0.95, at a whole
  // fold below 0.01. The cloth then passes its mean, 1 - depth / 2.
  const contrast = Math.exp(-2 * ((Math.PI * pen * 0.5) / fold) ** 2)
  const cloth = 1 - depth / 2 + (depth / 2) * contrast * Math.sin((2 * Math.PI * (a - span[0])) / fold)
  return paneProfile(a, span[0], span[1], 1, 6, pen) * paneProfile(h, sill, head, 1, 6, pen) * transmit * cloth
}

function throughBlinds(blinds: BlindsGobo, a: number, h: number, pen: number): number {
  const { span, drop, pitch, ladder, spill } = blinds
  const panes =
    paneProfile(a, span[0], span[1], blinds.bays, blinds.mullion, pen) *
    paneProfile(h, blinds.sill, blinds.head, 1, 4, pen)
  if (h < drop) return panes
  const between = wrap(a - span[0], ladder) / ladder
  // The sag is nil at the ladders and full midway between them.
  const sagged = h + blinds.sag * (1 - (2 * between - 1) ** 2)
  const opening = pitch * blinds.open * (1 + 0.32 * (latticeHash(Math.floor(sagged / pitch), blinds.seed) - 0.5))
  const up = wrap(sagged, pitch)
  // The distance to the nearest edge of a gap, negative on a slat. With pitch 5 and opening 2,
  // `up` 1 gives 1 and `up` 4 gives -1, because the next gap starts at 5.
  const gap = softStep(up <= opening ? Math.min(up, opening - up) : -Math.min(up - opening, pitch - up), pen)
  const tape = 1 - 0.7 * (1 - softStep(Math.min(between, 1 - between) * ladder - 0.2, pen))
  const covered = softStep(h - drop - 0.8, pen)
  return panes * (1 - covered + covered * (spill + (1 - spill) * gap) * tape)
}

/** Across an opening that bars divide into panes; a bar stands at each end too. */
function paneProfile(at: number, from: number, to: number, panes: number, bar: number, pen: number): number {
  if (at < from || at > to) return softStep(Math.min(at - from, to - at) - bar / 2, pen)
  // With two panes from 0 to 100 and a bar of 6, `at` 40 is 0.8 panes along, so 10 from the middle
  // bar's centre and 7 clear of its edge.
  const pane = (to - from) / panes
  const place = (at - from) / pane
  return softStep(Math.abs(place - Math.round(place)) * pane - bar / 2, pen)
}
