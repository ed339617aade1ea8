// What hangs on the classroom's walls, and its floor.
import { smoothstep } from '../../base/numbers.ts'
import { mulberry32 } from '../../base/random.ts'
import { hexToLinear, mixColour, scaleColour } from '../light/colour.ts'
import { fractalNoise, latticeHash, valueNoise, wrap } from '../light/noise.ts'
import { between, paint, toEdge, tone, woodGrain } from './materials.ts'
import { times } from './room.ts'
import type { Material } from './shapes.ts'

/** Wiped, but not well. */
export function chalkboardMaterial(width: number, height: number, seed: number): Material {
  // All smears and strokes are drawn once, when the material is made, and not for each hit. The
  // seed gives the same board for day and evening. Since the draws are taken in order, moving a
  // property or adding one changes every mark after it.
  const random = mulberry32(seed)
  const smears = times(9, () => ({
    x: random() * width,
    y: 10 + random() * (height - 20),
    length: 60 + 140 * random(),
    tilt: (random() - 0.5) * 0.25,
    bow: (random() - 0.5) * 18,
    broad: 6 + 7 * random(),
    strength: 0.05 + 0.07 * random(),
  }))
  // Five rows of short marks, like rubbed-out writing. On a board 120 cm high their middles run
  // from 98 down to 38, give or take 1.5.
  const strokes = times(140, () => {
    const row = Math.floor(5 * random())
    return {
      x: 40 + random() * (width - 120),
      y: height - 22 - 15 * row + (random() - 0.5) * 3,
      half: 1.5 + 4 * random(),
      angle: random() * Math.PI,
      strength: 0.04 + 0.05 * random(),
    }
  })
  return ({ u, v }) => {
    // Dust gathers at the lower edge and fades to about a third every 9 cm. The next line adds
    // more along both sides and the top, where the smoothsteps run backwards from 1 at the edge to
    // 0.
    let chalk = 0.1 * Math.exp(-v / 9) * (0.6 + 0.4 * fractalNoise(u / 7, v / 3, 2, seed + 3))
    chalk += 0.05 * (smoothstep(30, 0, Math.min(u, width - u)) + smoothstep(14, 0, height - v))
    const streaks = 0.6 + 0.4 * valueNoise(u / 9, v / 0.8, seed + 7)
    for (const { x, y, length, tilt, bow, broad, strength } of smears) {
      // `t` goes from 0 to 1 along the smear. The bow is 0 at both ends and full at `t` 0.5, which
      // bends the smear into an arc.
      const t = (u - x) / length
      const off = Math.abs(v - y - tilt * (u - x) - bow * (1 - (2 * t - 1) ** 2)) / broad
      // At 1.6 widths from its middle a smear has fallen to about 0.006 of its strength, so the
      // cut cannot be seen and saves the noise-free rest of the sum.
      if (off <= 1.6)
        chalk += strength * Math.exp(-2 * off * off) * smoothstep(-0.15, 0.1, t) * smoothstep(1.15, 0.9, t) * streaks
    }
    for (const { x, y, half, angle, strength } of strokes) {
      // This plain comparison comes before the sine and cosine in `turned`, because each hit goes
      // through all 140 strokes. It also ends any stroke 5 cm from its middle.
      if (Math.abs(u - x) > 5 || Math.abs(v - y) > 5) continue
      const [along, across] = turned(u - x, v - y, angle)
      if (Math.abs(along) < half && Math.abs(across) < 0.35) chalk += strength
    }
    const slate = between('#2E3B33', '#3A4940', fractalNoise(u / 90, v / 45, 3, seed))
    const board = scaleColour(slate, 1 + 0.025 * (2 * valueNoise(u / 0.35, v / 0.35, seed + 1) - 1))
    // However much chalk adds up, at least half of the slate shows through.
    return { albedo: mixColour(board, hexToLinear('#C9D0CA'), Math.min(0.5, chalk)), gloss: 0.1 }
  }
}

/**
 * Measures a point against a line at `angle` through the origin: how far along it, and how far to
 * its side. The point (0, 1) at a quarter turn gives 1 along and 0 across.
 */
const turned = (x: number, y: number, angle: number): [along: number, across: number] => [
  x * Math.cos(angle) + y * Math.sin(angle),
  y * Math.cos(angle) - x * Math.sin(angle),
]

/** It is always 2:47. */
export function wallClockMaterial(wall: Material, middleU: number, middleV: number, radius: number): Material {
  return (hit) => {
    const [right, up] = [hit.u - middleU, hit.v - middleV]
    const distance = Math.sqrt(right * right + up * up)
    if (distance > radius) return wall(hit)
    if (distance > radius - 2.2) return paint('#3B3B3E', 0.2)
    // `up` is passed first, so zero turns point upwards and a quarter turn points to the right, as
    // on a clock. The hands reach 2 cm back past the middle.
    const onHand = (turns: number, length: number, half: number) => {
      const [along, across] = turned(up, right, 2 * Math.PI * turns)
      return along > -2 && along < length * radius && Math.abs(across) < half
    }
    // The angle is scaled so that an hour is 1: straight right is 3. The marks fill a ring from 3
    // to 5 cm inside the rim.
    const onTick =
      toEdge((Math.atan2(right, up) * 6) / Math.PI, 1) < 0.06 && distance > radius - 5 && distance < radius - 3
    return paint(
      onTick || onHand((2 + 47 / 60) / 12, 0.5, 0.8) || onHand(47 / 60, 0.78, 0.55) ? '#1E1E22' : '#F4F2EC',
      0.15,
    )
  }
}

/**
 * Left, bottom, width and height in centimetres from the board's lower left corner, then the
 * paper's colour. They are laid out for a board of 100 by 90.
 */
const NOTES = [
  [8, 14, 24, 32, '#F7F5EE'],
  [38, 30, 21, 28, '#FBF3C9'],
  [64, 10, 26, 36, '#F7F5EE'],
  [14, 60, 30, 22, '#DDEAF2'],
  [52, 66, 28, 20, '#F7F5EE'],
] as const

export const noticeBoard: Material = ({ u, v }) => {
  for (const [left, bottom, width, height, colour] of NOTES) {
    const [x, y] = [u - left, v - bottom]
    if (x < 0 || y < 0 || x > width || y > height) continue
    const ruled = y % 3.2 < 1.1 && x > 2 && x < width - 2 && y < height - 4
    return { albedo: tone(colour, ruled ? 0.82 : 1) }
  }
  return { albedo: tone('#B48A5A', 0.85 + 0.3 * valueNoise(u / 0.6, v / 0.6, 31)) }
}

const floorGrain = woodGrain('#B48E62', '#8C6A45', 2.2, 9)

export const stripFloor: Material = ({ u, v }) => {
  const strip = Math.floor(u / 15)
  // Each strip is shifted by its own amount, so the joints between its 90 cm boards do not line up
  // with those next to it.
  const along = v + latticeHash(strip, 3) * 120
  const joint = toEdge(u, 15) < 0.25 || wrap(along, 90) < 0.3 ? 0.8 : 1
  // The strip and the board's number together choose a shade, so it stays even across one board
  // and changes at the joint.
  const own = 0.92 + 0.16 * latticeHash(strip, Math.floor(along / 90))
  // The grain runs lengthwise, hence the swapped coordinates. The 37 per strip makes it break off
  // at the seam and not run on into the neighbour.
  return { albedo: scaleColour(floorGrain(along, u + 37 * strip), joint * own), gloss: 0.14 }
}
