// The one face that all characters wear, with its eyes 34 apart around the origin.
import { type Art, flat, line, OUTLINE, placed } from './paints.ts'
import { ellipse, mirrored, type Place } from './shapes.ts'

/**
 * Draws a face from two tables, one of eyes and one of mouths, whose entries turn an ink colour
 * into art. face() looks up one of each, puts them over the cheeks and places the whole. The types
 * Eyes and Mouth come from the tables' keys, so a new entry widens them by itself.
 */
const CHEEK = 'F29C9C'
const TONGUE = 'F58C82'

/**
 * Not mirrored, because the glint sits 1.2 to the left in both eyes, at -18.2 and 15.8.
 */
const openEye = (x: number, ink: string): Art => [
  flat(ellipse(x, 0, 4.5, 5.5), ink),
  flat(ellipse(x - 1.2, -2, 1.7), 'FFFFFF'),
]
const bothOpen = (ink: string): Art => [openEye(-17, ink), openEye(17, ink)]

const eyes = {
  open: bothOpen,
  happy: (ink) => line(mirrored('M11.5 2Q17 -7 22.5 2'), 3.6, ink),
  asleep: (ink) => line(mirrored('M11 -1Q17 6.5 23 -1'), 3.6, ink),
  squeezed: (ink) => line(mirrored('M22 -5L12.5 0L22 4.5'), 3.6, ink),
  wink: (ink) => [openEye(-17, ink), line('M22 -5L12.5 0L22 4.5', 3.6, ink)],
  keen: (ink) => [bothOpen(ink), line(mirrored('M12 -10Q16 -13.5 22 -13.5'), 3.2, ink)],
  // The brows slope the other way from those of keen: their inner ends are the higher ones.
  worried: (ink) => [bothOpen(ink), line(mirrored('M12 -13Q16 -9.5 22 -9.5'), 2.8, ink)],
  drooping: (ink) => line(mirrored('M11 -1.5Q16 3.5 23.5 3'), 3.6, ink),
} satisfies Record<string, (ink: string) => Art>

/**
 * The outline comes last so that the tongue cannot cover it.
 */
const gaping = (d: string, tongue: string, ink: string): Art => [flat(d, ink), flat(tongue, TONGUE), line(d, 2.6, ink)]

const mouths = {
  smile: (ink) => line('M-6 7Q0 14 6 7', 3.2, ink),
  open: (ink) => gaping('M-6 6Q0 7.5 6 6C7 20 -7 20 -6 6Z', ellipse(0, 13.6, 3.8, 2.8), ink),
  laugh: (ink) => gaping('M-9 6Q0 7.5 9 6C10 25 -10 25 -9 6Z', ellipse(0, 16, 6, 4.2), ink),
  round: (ink) => gaping(ellipse(0, 11, 3.4, 4.2), ellipse(0, 12.6, 2.6, 2.4), ink),
  cat: (ink) => line(mirrored('M0 6.5C0.5 12 6 12.5 8 8'), 3, ink),
  straight: (ink) => line('M-6 10H6', 3.2, ink),
  wobbly: (ink) => line('M-8 12Q-5.4 7.5 -2.7 11Q0 14.5 2.7 11Q5.4 7.5 8 12', 2.8, ink),
  none: () => [],
} satisfies Record<string, (ink: string) => Art>

export type Eyes = keyof typeof eyes
export type Mouth = keyof typeof mouths

/**
 * The ink reaches the eyes and mouth only; cheeks, tongue and glints keep their own colours.
 */
export function face(place: Place, look: Eyes, mouth: Mouth, ink = OUTLINE): Art {
  const cheeks = mirrored(ellipse(27, 10, 7.5, 5))
  // On green or blue the pink alone would turn grey.
  return placed(place, flat(cheeks, 'FFD5D5', 0.6), flat(cheeks, CHEEK, 0.6), eyes[look](ink), mouths[mouth](ink))
}
