// The pads that are an animal: its crown and ears stand behind the paper, its face lies above the first line of writing.
import type { Drawing } from '../pack.ts'
import { face } from './face.ts'
import { type Art, behindPaper, drawing, flat, line, placed, solid, tones } from './paints.ts'
import { ellipse, heart, leaf, mirrored, rounded, scallops } from './shapes.ts'

/**
 * Builds the three animal pads as functions that return their layers from back to front. In each,
 * the crown and ears go through behindPaper(), then the paws and face follow, and last come small
 * ornaments low on the right of the sheet. Head parts are drawn around x 0 and shifted together by
 * middle(), while the ornaments use the sheet's own coordinates. The names 'glue' and 'ink' are
 * not hex digits like the other colours here, so whatever paints the layers has to resolve them.
 */
const fur = (d: string): Art => ({ d, fill: 'glue', stroke: 'ink', w: 8 })
/**
 * Takes the same 'ink' as the stroke of fur(), and by default the same width of 8, so loose
 * strokes match the outline of the head. Finer details pass 6 or 7.
 */
const pen = (d: string, w = 8) => line(d, w, 'ink')
/**
 * Moves only x, so heights stay those of the sheet. Art is written around x 0 because mirrored()
 * reflects about 0 by default: the cat's half width of 262 ends up between 238 and 762.
 */
const middle = (...art: Art[]) => placed({ x: 500 }, art)
const INNER_EAR = 'F7B9C0'

/**
 * At scale 4 the eyes, 17 from the middle in face.ts, land 68 to either side, which middle() turns
 * into 432 and 568. The animals pass 'none' and draw their own mouths.
 */
const features = (mouth: 'cat' | 'none') => face({ y: 44, scale: 4 }, 'open', mouth, 'ink')

/** Over the paper's edge, where the line of the head ends. */
const paws = (x: number): Art => [
  fur(mirrored(ellipse(x, 12, 44, 34))),
  pen(mirrored(`M${x - 14} 26V42M${x + 14} 26V42`), 6),
]

/**
 * The two toes at x 11 and 29 become four through mirrored(), so the print has to be drawn upright
 * around its origin and only then turned and moved.
 */
const pawPrint = (x: number, y: number, turn: number, colour: string) =>
  placed(
    { x, y, turn },
    flat(
      'M0 -8C14 -8 27 12 24 21C21 30 8 25 0 25C-8 25 -21 30 -24 21C-27 12 -14 -8 0 -8Z' +
        mirrored(ellipse(11, -25, 8.5, 11, 8) + ellipse(29, -7, 8, 10, 28)),
      colour,
    ),
  )

/**
 * The side of the head comes down at x 262, and paws(280) spans 236 to 324, so the paws hide where
 * the outline meets the paper. Widening the head means moving the paws too.
 */
const cat: Drawing = () =>
  drawing(
    behindPaper(
      middle(
        fur(
          'M-262 20C-262 -30 -250 -76 -232 -100Q-224 -111 -210 -106C-178 -94 -146 -72 -122 -46Q0 -70 122 -46C146 -72 178 -94 210 -106Q224 -111 232 -100C250 -76 262 -30 262 20Z',
        ),
        flat(mirrored(rounded('218 -84, 238 -6, 150 -30', 14)), INNER_EAR),
        line('M0 -44V-10M-44 -42L-40 -16M44 -42L40 -16', 16, 'EFBE62'),
      ),
    ),
    middle(
      paws(280),
      features('none'),
      flat(rounded('-17 50, 17 50, 0 72', 9), 'E98A94'),
      pen(mirrored('M0 68C2 96 30 98 40 80')),
      pen(mirrored('M158 66L216 64M156 90L210 104'), 7),
    ),
    pawPrint(836, 944, 62, 'F3D27E'),
    pawPrint(932, 908, 48, 'F3D27E'),
  )

/**
 * The ears come before the head, which covers their lower halves. The tuft starts at y -60, the
 * top of the crown, and has to follow if the crown moves. The nose and mouth lie inside the pale
 * muzzle and would vanish if it came after them.
 */
const bear: Drawing = () =>
  drawing(
    behindPaper(
      middle(
        fur(mirrored(ellipse(186, -28, 66))),
        flat(mirrored(ellipse(188, -30, 35)), 'F5CDBE'),
        fur('M-250 20C-200 -40 -110 -60 0 -60C110 -60 200 -40 250 20Z'),
        pen('M-14 -60Q-10 -78 4 -84M10 -60Q18 -72 30 -73', 7),
      ),
    ),
    middle(
      paws(246),
      flat(ellipse(0, 78, 52, 43), 'F1E2CE'),
      features('none'),
      flat(ellipse(0, 60, 19, 13), 'ink'),
      pen(mirrored('M0 68V80C4 100 22 100 28 90'), 7),
    ),
    placed(
      { x: 900, y: 932, turn: 6, scale: 0.96 },
      solid('M-32 -36C-60 -10 -54 42 -26 46H26C54 42 60 -10 32 -36Z', tones.butter[0], 7),
      solid(rounded('-42 -56, 42 -56, 42 -32, -42 -32', 12), tones.peach[0], 7),
      flat(heart(0, 8, 20), 'FFFFFF'),
    ),
    line('M690 950Q730 975 760 945', 5, 'D9CDB9'),
    placed(
      { x: 794, y: 926, turn: -14 },
      solid(ellipse(-6, -24, 10, 14, -20) + ellipse(10, -23, 8, 12, 20), 'E4F1FB', 5),
      solid(ellipse(0, 0, 25, 18), tones.butter[0], 6),
      line('M-11 -14V14M1 -16V16', 6),
      flat(ellipse(14, -2, 3), 'ink'),
    ),
  )

/**
 * The ears are two different shapes, so neither is mirrored. Each inner ear follows its own ear,
 * and the folded tip comes after both to lie over the right one. The head is next, as it hides the
 * feet of the ears, which reach down to y 0. The mouth comes after the tooth so that its line runs
 * across it.
 */
const rabbit: Drawing = () =>
  drawing(
    behindPaper(
      middle(
        fur('M-150 0C-196 -70 -196 -178 -140 -181C-84 -184 -56 -90 -58 0Z'),
        flat('M-120 -30C-154 -80 -160 -150 -137 -152C-110 -152 -90 -90 -92 -30Z', 'F2A5B8'),
        fur('M58 0C52 -70 70 -150 124 -160C170 -166 180 -80 150 0Z'),
        flat('M90 -30C88 -70 100 -122 122 -128C142 -128 140 -70 122 -30Z', 'F2A5B8'),
        fur('M106 -153C150 -182 232 -150 244 -100C246 -78 196 -76 166 -102C150 -116 140 -136 106 -153Z'),
        fur('M-240 20C-200 -34 -110 -56 0 -56C110 -56 200 -34 240 20Z'),
        solid(scallops(-166, -42, 36, 5, 0.42, 10), 'FFFFFF', 6),
        flat(ellipse(-166, -42, 10), tones.butter[1]),
      ),
    ),
    middle(
      paws(236),
      features('none'),
      solid('M0 72L17 90V104Q17 110 11 110H-11Q-17 110 -17 104V90Z', 'FFFFFF', 5),
      flat(ellipse(0, 58, 14, 10), 'E98A94'),
      pen(mirrored('M0 68C2 92 26 96 36 80')),
    ),
    placed(
      { x: 880, y: 936, turn: 68 },
      solid(leaf(0, -40, 52, -30) + leaf(0, -40, 52, 30), tones.leaf[0], 6),
      solid(leaf(0, -40, 60), tones.leaf[0], 6),
      solid('M0 -46C40 -46 30 20 7 72Q0 84 -7 72C-30 20 -40 -46 0 -46Z', 'FBAE72', 7),
      line('M-25 -10H-8M22 12H8M-16 34H-4', 5),
    ),
  )

/**
 * Holds the functions themselves, so the art is put together when one is called and not on import.
 */
export const animalPadDrawings = { cat, bear, rabbit }
