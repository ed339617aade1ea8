// The colour that a ray finds in a room under one rig of lights.
import { addColour, BLACK, multiplyColours, type Rgb, scaleColour } from '../light/colour.ts'
import { goboVisibility } from '../light/gobos.ts'
import { lightAt, type LightRig } from '../light/model.ts'
import { along, directionFromAzEl, dot, lengthOf, unit } from '../light/vector.ts'
import type { Vector3 } from '../tilt-camera.ts'
import type { RayHit, RoomScene, SurfaceMaterial } from './shapes.ts'
import { faceAxes, isShadowed, traceScene } from './trace.ts'

/**
 * Stands in for the distance where a ray leaves the room, and for the range of a shadow ray
 * towards a light without a position.
 */
const FAR_AWAY_CM = 100_000

export function shadeRay(scene: RoomScene, light: LightRig, eye: Vector3, ray: Vector3): { c: Rgb; dist: number } {
  const hit = traceScene(scene, eye, ray)
  // One material serves all faces, or the face picks its own. A face with null is treated like a
  // miss and shows the outside.
  const material = hit && (typeof hit.mat === 'function' ? hit.mat : hit.mat[hit.face])
  if (!hit || !material) return { c: scene.outside(ray), dist: FAR_AWAY_CM }
  const { albedo, bump, gloss = 0, emit = BLACK } = material(hit)
  if (!albedo) return { c: emit, dist: hit.t }
  const normal = bumped(hit, bump)
  let c = addColour(multiplyColours(albedo, surfaceIrradiance(scene, light, hit.p, normal)), emit)
  if (gloss > 0 && scene.reflect) {
    // The ray runs against the normal, so the cosine is negative. Seen head-on it is -1 and 0.04
    // of the mirrored light is added, at a grazing angle it nears 0 and the share nears 1, both
    // scaled by the gloss.
    const cosine = dot(ray, normal)
    c = addColour(c, scene.reflect(hit.p, along(ray, normal, -2 * cosine)), gloss * (0.04 + 0.96 * (1 + cosine) ** 5))
  }
  return { c, dist: hit.t }
}

function bumped({ n, face }: RayHit, bump: SurfaceMaterial['bump']): Vector3 {
  if (!bump) return n
  // Copied first, so that the hit keeps its true normal. The bump tilts it along the two axes of
  // the face, and the length has to be restored before it is used for cosines.
  const normal: [number, number, number] = [n[0], n[1], n[2]]
  const [first, second] = faceAxes(face)
  normal[first] += bump[0]
  normal[second] += bump[1]
  return unit(normal)
}

/**
 * Adds up sky, light from below, bounced key, direct key and fills, and applies the exposure once
 * at the end. Only the direct key is tested for shadows.
 */
function surfaceIrradiance(scene: RoomScene, light: LightRig, point: Vector3, normal: Vector3): Rgb {
  const { ambient, bounce, key } = light.rig
  const open = scene.ao(point, normal)
  const daylight = scene.daylight?.(point) ?? 1
  const toSky = 0.6 + 0.25 * normal[2] + 0.15 * dot(normal, directionFromAzEl(ambient.az, ambient.el))
  // A directional key counts by how steeply it comes down, and not at all from below the horizon;
  // a lamp counts as a flat 0.45. Occlusion takes at most 0.3 of this part, since bounced light
  // reaches into corners.
  const bounced =
    key.E * (light.directional ? Math.max(0, light.L[2]) : 0.45) * scene.gi * (0.7 + 0.3 * open) * daylight
  let sum = scaleColour(light.cAmb, ambient.E * Math.max(0.15, toSky) * open * daylight)
  // Strongest on surfaces that face down, with a factor of 1, and down to 0.1 on those that face
  // up.
  sum = addColour(sum, light.cBounce, bounce.k * (0.55 - 0.45 * normal[2]) * open)
  sum = addColour(sum, multiplyColours(light.cKey, scene.giColor), bounced)
  sum = addColour(sum, light.cKey, directLight(scene, light, point, normal))
  for (const fill of light.fills) {
    const { L, En } = lightAt(fill.light, point)
    sum = addColour(sum, fill.c, En * Math.max(0, dot(normal, L)))
  }
  return scaleColour(sum, light.expo)
}

function directLight(scene: RoomScene, { rig }: LightRig, point: Vector3, normal: Vector3): number {
  const { L, En } = lightAt(rig.key, point)
  const facing = dot(normal, L)
  if (facing <= 0) return 0
  // Lifted half a centimetre off the surface, or rounding could let the surface shadow itself.
  const start = along(point, normal, 0.5)
  const { v } = goboVisibility(rig, point)
  // For a lamp the search stops 1 cm short of it, so things behind the lamp throw no shadow. The
  // gobo is asked first, because a ray it blocks needs no search through the objects.
  const range = 'pos' in rig.key ? lengthOf(along(rig.key.pos, point, -1)) - 1 : FAR_AWAY_CM
  return v > 0.001 && !isShadowed(scene.objs, start, L, range) ? En * facing * v : 0
}
