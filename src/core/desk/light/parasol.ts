// The shade of a beach parasol, and the coloured light that its cloth lets through.
import { clamp01, degToRad } from '../../base/numbers.ts'
import type { Point } from '../../base/rect.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { hexToLinear, type Rgb, scaleColour } from './colour.ts'
import { penumbraAt, softStep } from './edges.ts'
import type { ParasolGobo } from './rigs.ts'
import { along } from './vector.ts'

/** `v` is the share of the key light that passes, `fab` what comes through cloth besides. */
export interface GoboShade {
  readonly v: number
  readonly fab: Rgb
}

/** The ends of the ribs, and the tip. */
export function parasolGeometry({ canopy, radius, ribs, rise, tilt, tiltAz, phase }: ParasolGobo) {
  const [sin, cos] = [Math.sin(degToRad(tilt)), Math.cos(degToRad(tilt))]
  // Azimuth 0 points to -y and 90 to +x, as y grows to the south.
  const [east, south] = [Math.sin(degToRad(tiltAz)), -Math.cos(degToRad(tiltAz))]
  const verts = Array.from({ length: ribs }, (_, rib) => {
    const angle = degToRad(phase) + (2 * Math.PI * rib) / ribs
    // This direction and the level one in the next step are perpendicular unit vectors in the
    // plane of the rim, so the rib ends lie on a tilted circle. The tip's direction is
    // perpendicular to both.
    const downhill = along(canopy, [cos * east, cos * south, -sin], radius * Math.cos(angle))
    return along(downhill, [-south, east, 0], radius * Math.sin(angle))
  })
  return { verts, apex: along(canopy, [sin * east, sin * south, cos], rise) }
}

export function parasolShade(gobo: ParasolGobo, toLight: Vector3, spread: number): (point: Vector3) => GoboShade {
  // Slides a point along the key light down to z = 0. All points on one ray land on the same spot,
  // so the shading becomes a flat problem. `toLight[2]` must not be 0. With light from (0.6, 0,
  // 0.8), a point 10 high moves by -7.5 in x.
  const onDesk = ([x, y, z]: Vector3): Point => ({
    x: x - (z * toLight[0]) / toLight[2],
    y: y - (z * toLight[1]) / toLight[2],
  })
  const geometry = parasolGeometry(gobo)
  const ends = geometry.verts.map(onDesk)
  const [apex, middle] = [onDesk(geometry.apex), onDesk(gobo.canopy)]
  const gores = ends.map((from, rib) => {
    const to = ends[(rib + 1) % ends.length]!
    return {
      from,
      to,
      length: Math.hypot(to.x - from.x, to.y - from.y) || 1,
      cloth: hexToLinear(gobo.fabric[rib % 2]!),
    }
  })
  // The sign of the projected rim's area. It makes the side tests below hold whichever way round
  // the rib ends run.
  const sense = gores.reduce((area, { from, to }) => area + from.x * to.y - to.x * from.y, 0) >= 0 ? 1 : -1

  return (point) => {
    const spot = onDesk(point)
    let outside = -Infinity
    let toRib = Infinity
    let cloth = gores[0]!.cloth
    for (const gore of gores) {
      // The greatest signed distance from the edges is negative inside the rim and positive
      // outside, which holds because the rim is convex.
      outside = Math.max(outside, (-sense * cross(gore.from, gore.to, spot)) / gore.length)
      toRib = Math.min(toRib, toSegment(spot, apex, gore.from).distance)
      if (sense * cross(apex, gore.from, spot) >= 0 && sense * cross(apex, gore.to, spot) <= 0) cloth = gore.cloth
    }
    const penumbra = penumbraAt((gobo.canopy[2] - point[2]) / toLight[2], spread)
    const lit = softStep(outside, penumbra)
    const ribs = 1 - gobo.ribShade * (1 - softStep(toRib - gobo.seam / 2, penumbra))
    // The pole is followed only from the point's own height upwards, since what is lower cannot
    // shade it.
    const low = Math.max(0, point[2])
    const { distance, t } = toSegment(spot, onDesk([gobo.foot[0], gobo.foot[1], low]), middle)
    // The pole takes at most 92% of the light. `t` grows from its lower end to the canopy, so its
    // shadow blurs more the higher the part that casts it.
    const pole =
      1 - 0.92 * (1 - softStep(distance - gobo.pole / 2, penumbraAt((t * (gobo.canopy[2] - low)) / toLight[2], spread)))
    return { v: lit * pole, fab: scaleColour(cloth, (1 - lit) * gobo.transmit * pole * ribs) }
  }
}

const cross = (from: Point, to: Point, point: Point) =>
  (to.x - from.x) * (point.y - from.y) - (to.y - from.y) * (point.x - from.x)

function toSegment(point: Point, from: Point, to: Point): { distance: number; t: number } {
  const dx = to.x - from.x
  const dy = to.y - from.y
  const squared = dx * dx + dy * dy
  // Clamping keeps the nearest point on the segment. One of almost no length counts as its start,
  // which avoids a division by 0.
  const t = squared > 1e-9 ? clamp01(((point.x - from.x) * dx + (point.y - from.y) * dy) / squared) : 0
  return { distance: Math.sqrt((point.x - from.x - t * dx) ** 2 + (point.y - from.y - t * dy) ** 2), t }
}
