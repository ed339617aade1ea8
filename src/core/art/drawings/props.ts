// Small things that more than one drawing holds, each around the origin.
import { type Art, flat, line, OUTLINE, soft, solid, type Tone, tones } from './paints.ts'
import { box, drop, sparkle } from './shapes.ts'

/**
 * Builds small finished pieces from a shape and a pen, sized by their arguments: the softening
 * stroke of a twinkle grows with its reach, while the outlines of the drop and the pencil keep
 * their width.
 */
export function twinkle(x: number, y: number, reach: number, colour: string = tones.butter[1]): Art {
  return soft(sparkle(x, y, reach), colour, reach / 4)
}

export function sweat(x: number, y: number, radius: number, turn = 0): Art {
  return solid(drop(x, y, radius, turn), tones.sky[0], 3.5)
}

/** Upright, with its point at the origin. */
export function pencil(length: number, [light, shade]: Tone): Art {
  // With a length of 60 the top is at -60 and the coloured barrel runs from -45 to -22, where the
  // taper starts. The rose underneath shows above -45. The length must exceed 37, or the barrel
  // has no height.
  const whole = `M0 0L-10 -22V${8 - length}Q-10 ${-length} -2 ${-length}H2Q10 ${-length} 10 ${8 - length}V-22Z`
  return [
    flat(whole, tones.rose[1]),
    flat(box(-10, 15 - length, 20, length - 37, 0), light),
    flat(box(3, 15 - length, 7, length - 37, 0), shade),
    flat('M0 0L-10 -22H10Z', 'FCE9CC'),
    flat('M0 0L-4.5 -10H4.5Z', OUTLINE),
    line(`M-10 -22H10M-10 ${15 - length}H10`, 3),
    { d: whole, stroke: OUTLINE, w: 4.5, outer: true },
  ]
}
