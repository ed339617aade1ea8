// A plum-coloured room with a window on the town: the setting sun by day, moon and stars in the evening.
import { clamp01 } from '../../base/numbers.ts'
import { hexToLinear, mixColour, type Rgb } from '../light/colour.ts'
import { fractalNoise, latticeHash, valueNoise } from '../light/noise.ts'
import { GOBOS } from '../light/rigs.ts'
import { directionFromAzEl, dot } from '../light/vector.ts'
import type { Vector3 } from '../tilt-camera.ts'
import { between, flatMaterial, floorboardMaterial, tone, woodMaterial } from './materials.ts'
import { airOf, framedPicture, type RoomBuilder, roomShell, times } from './room.ts'
import { heightOf, makeBox, makeCyl, makeDisc, makeGroup, type Material } from './shapes.ts'
import { anglesOf, type Outside, type Sky, skyGradient, windowWallMaterial } from './windows.ts'

/**
 * Describes a room whose window looks out over a town. townView decides for each direction whether
 * it meets sky or land and hands the sky on to sunset or starrySky, while the shell, the furniture
 * and the cloth on the walls are the same by day and in the evening. The sun's direction is shared
 * by its disc and by the glow of the sky around it, so the two can't drift apart.
 */
const window = GOBOS.night
const FRAME = '#2B2030'

export const nightRoom: RoomBuilder = (evening) => {
  const outside = townView(evening)
  const surfaces = {
    walls: plumCloth,
    ahead: windowWallMaterial(window, { ...window, wall: plumCloth, frame: FRAME, bar: window.frame, outside }),
    ceiling: flatMaterial('#3A2E3C'),
    floor: floorboardMaterial('#5C4536', '#3E2D22', 20, 0.18, 108),
  }
  // The rig gives the sill in its own coordinates; heightOf turns it into a height above the
  // floor, as the boxes need.
  const sill = heightOf(window.sill)
  const leaf = (k: number) => {
    // Scatters the leaves up to 7 and 5 away from the middle of the pot at (-30, -200), and just
    // above its rim at 94. The pot's place is repeated here, so move both.
    const at = [-30 + 14 * (latticeHash(k, 1) - 0.5), -200 + 10 * (latticeHash(k, 2) - 0.5)] as const
    return makeDisc(at, 96 + 10 * latticeHash(k, 3), 5, 2.2, 3 * latticeHash(k, 4), flatMaterial('#4F6B45'))
  }
  return {
    ...roomShell([-160, 210], [window.plane, 300], 252, surfaces),
    objs: [
      makeBox([-120, -10], [-220, -178], [0, 82], woodMaterial('#4A3426', '#2E2018', 1.4, 109, 0.2)),
      makeBox([-118, -12], [-178, -177.5], [52, 53], flatMaterial('#2A1D15')),
      makeGroup([makeCyl([-30, -200], 6, [82, 94], flatMaterial('#C9B9A0', 0.1)), ...times(7, leaf)]),
      framedPicture([-100, -50], [-220, -217.6], [118, 176], '#1E1A1E', '#EDE6DA', (x, y) =>
        between(
          '#C9875E',
          '#6E4B66',
          clamp01(0.5 + (0.5 * Math.sin(x / 7 + 2 * fractalNoise(x / 20, y / 20, 2, 5)) * y) / 40),
        ),
      ),
      makeBox([window.span[0] - 4, window.span[1] + 4], [-220, -208], [sill - 4, sill], flatMaterial(FRAME)),
    ],
    outside,
    ...airOf(evening, ['#7A5262', 0.08, 1.7], ['#0E0F1C', 0.08, 0.1], '#B98A78'),
  }
}

/**
 * Noise stretched far more along v than along u makes upright threads. The relief follows them, so
 * it tilts the surface sideways and not up or down.
 */
const plumCloth: Material = ({ u, v }) => ({
  albedo: tone(
    '#5A4560',
    0.94 + 0.08 * valueNoise(u / 1.5, v / 40, 101) + 0.04 * (fractalNoise(u / 50, v / 50, 2, 102) - 0.5),
  ),
  bump: [0.04 * (valueNoise(u / 0.8, v / 30, 103) - 0.5), 0],
})

function townView(evening: boolean): Outside {
  return (direction) => {
    const [azimuth, elevation] = anglesOf(direction)
    // The outline depends on azimuth alone, so each direction has one height of land and nothing
    // floats above it.
    const hills = 0.02 + 0.03 * fractalNoise(2.5 * azimuth, 0.2, 4, 104)
    // Broad noise decides where there are houses at all, and finer noise gives their roofs
    // different heights. Elsewhere a low strip of 0.012 remains, which the hills hide.
    const houses = 0.012 + (valueNoise(14 * azimuth, 0.4, 105) > 0.55 ? 0.03 * valueNoise(40 * azimuth, 0.1, 106) : 0)
    if (elevation >= Math.max(hills, houses))
      return evening ? starrySky(direction, azimuth, elevation) : sunset(direction)
    if (!evening) return tone('#3A2433', 0.6)
    // Windows lie on a grid of angles and light up in the few cells with a high hash. Testing
    // against the roofs, less a small margin, keeps them off the hills and the roof edge.
    const lit = elevation < houses - 0.006 && latticeHash(Math.floor(40 * azimuth), Math.floor(70 * elevation)) > 0.965
    return lit ? tone('#FFC27A', 0.8) : hexToLinear('#06070D')
  }
}

/**
 * To the right of straight ahead by 25 degrees, and 6 above the horizon.
 */
const SUN = directionFromAzEl(25, 6)
const SUNSET: Sky = {
  zenith: '#5B5A9A',
  horizon: '#FF9A5E',
  k: 1.9,
  haze: '#FFC07A',
  hazeK: 0.7,
  sun: { towards: SUN, glow: '#FFE2A6' },
}
const NIGHT: Sky = { zenith: '#0B1430', horizon: '#2A3866', k: 0.7, haze: '#4A4F7A', hazeK: 0.5 }

/**
 * The dot product is the cosine of the angle to the sun if the direction has length 1, which this
 * relies on. 0.99985 makes a disc of about one degree in radius.
 */
const sunset = (direction: Vector3): Rgb =>
  dot(direction, SUN) > 0.99985 ? tone('#FFF1C9', 6) : skyGradient(direction, SUNSET)

function starrySky(direction: Vector3, azimuth: number, elevation: number): Rgb {
  const toMoon = Math.hypot(azimuth - 0.62, elevation - 0.3)
  // Returns before stars and halo are mixed in, so neither can alter the disc.
  if (toMoon < 0.012) return tone('#F4EEDA', 3)
  // Cells 1/300 wide hold a star where the hash is very high. Below an elevation of 0.05 there are
  // none, which keeps them out of the band just over the roofs.
  const star = elevation > 0.05 && latticeHash(Math.floor(300 * azimuth), Math.floor(300 * elevation)) > 0.996
  const sky = mixColour(skyGradient(direction, NIGHT), [1, 1, 1], star ? 0.8 : 0)
  // The halo adds at most a quarter of its colour and fades by a factor e every 0.05: at 0.1 from
  // the moon about 0.034 is left.
  return mixColour(sky, tone('#C9CEE6', 0.8), 0.25 * Math.exp(-toMoon / 0.05))
}
