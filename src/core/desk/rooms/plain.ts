// The room behind the plain desk: a wall with a shelf and two pictures.
import { clamp01, smoothstep } from '../../base/numbers.ts'
import { BLACK, hexToLinear, scaleColour } from '../light/colour.ts'
import { fractalNoise } from '../light/noise.ts'
import { between, flatMaterial, floorboardMaterial, paint, plasterMaterial, woodMaterial } from './materials.ts'
import { airOf, dimming, framedPicture, type RoomBuilder, roomShell } from './room.ts'
import { makeBox, type Material } from './shapes.ts'

export const plainRoom: RoomBuilder = (evening) => {
  const plaster = plasterMaterial(evening ? '#C9C4BC' : '#E4E0D9', 0.05, 0.07, 111)
  // In the evening the desk is nearly black, and the walls sink into the same dark towards it.
  const walls: Material = evening
    ? (hit) => {
        const surface = plaster(hit)
        return { ...surface, albedo: scaleColour(surface.albedo!, 0.1 + 0.9 * smoothstep(60, 220, hit.v)) }
      }
    : plaster
  const ahead: Material = (hit) => {
    if (hit.v < 8) return paint('#D2CCC2')
    return Math.abs(hit.p[0] - 150) < 4 && Math.abs(hit.v - 30) < 4 ? paint('#F3F1EC', 0.2) : walls(hit)
  }
  const floor = floorboardMaterial('#CDB596', '#AE9573', 18, 0.06, 112)
  return {
    ...roomShell([-220, 220], [-200, 300], 262, { walls, ahead, ceiling: flatMaterial('#F0EEEA'), floor }),
    objs: [
      makeBox([-220, 220], [-200, -198.4], [8, 9.5], flatMaterial('#DAD4CA')),
      makeBox([-62, 72], [-200, -191], [110, 113], woodMaterial('#C8AE8C', '#A88C68', 1.4, 113)),
      framedPicture([-40, 2], [-198, -195], [113, 163], '#3A3530', '#F6F3EC', (x, y) =>
        between('#9FB4C4', '#E9E2D2', clamp01(y / 40 + 0.15 * fractalNoise(x / 9, y / 9, 2, 3))),
      ),
      framedPicture([10, 42], [-197.5, -194.5], [113, 151], '#B79C78', '#FBF9F4', (x, y) =>
        Math.abs(Math.sin(x / 3.1 + 1.4 * Math.sin(y / 9))) < 0.06 ? hexToLinear('#5B5650') : null,
      ),
    ],
    outside: () => BLACK,
    daylight: ([x]) => (evening ? 0.6 : dimming(0.6, x + 220, 260)),
    // The wall ahead faces away from the window. Without this much bounced light it is mid-grey behind the pale desk.
    ...airOf(evening, ['#E9E6E0', 0.06, 2.6], ['#1C1B20', 0.06, 0.08], '#E2DDD5'),
  }
}
