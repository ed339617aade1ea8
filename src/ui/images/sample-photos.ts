// Four painted stand-ins for photographs, for scenes, tests and the built-in planners. The same in every run.
import { mulberry32 } from '../../core/base/random.ts'
import { hex, sha256 } from '../../core/base/digest.ts'
import { bytesOfBase64 } from '../../core/base/base64.ts'
import type { StoredImage } from '../../core/images/stored.ts'

/**
 * The type below is taken from this list, so a name added here also needs a painter in `motifs`,
 * or the code no longer compiles.
 */
export const SAMPLE_PHOTOS = ['sky', 'flowers', 'cafe', 'sea'] as const
export type SamplePhoto = (typeof SAMPLE_PHOTOS)[number]

/** Every motif is painted on a square of this side, and cut to the shape that is asked for. */
const SIDE = 1000

/**
 * The motif is scaled by the longer side and centred, so it covers the canvas and loses equally
 * much at both ends of the shorter side. For 1080 by 810 the scale is 1.08 and the shift downwards
 * (810 - 1080) / 2 = -135, which cuts 125 units of the square at the top and at the bottom.
 */
export function paintSamplePhoto(name: SamplePhoto, width: number, height: number): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  const scale = Math.max(width, height) / SIDE
  context.setTransform(scale, 0, 0, scale, (width - SIDE * scale) / 2, (height - SIDE * scale) / 2)
  const brush = brushOn(context)
  motifs[name](brush)
  // Comes last, to lie over the whole motif: clear up to 380 units from the centre, then darker
  // towards 760, which is beyond the corners at about 707.
  brush.fill(brush.glow(500, 500, 760, '#0000', '#0000', '#1a10083d'))
  return canvas
}

/** As the diary stores it. */
export function samplePicture(name: SamplePhoto, w = 1080, h = 810): StoredImage & { readonly id: string } {
  const b64 = paintSamplePhoto(name, w, h).toDataURL('image/jpeg', 0.82).split(',')[1]!
  // The id follows from the encoded bytes, cut to 27 digits as `shrinkImage` does for all kinds
  // but `bg`. An encoder that writes other bytes gives the same painting another id.
  return { id: hex(sha256(bytesOfBase64(b64)!)).slice(0, 27), mime: 'image/jpeg', w, h, b64 }
}

type Paint = string | CanvasGradient

function brushOn(context: CanvasRenderingContext2D) {
  // A fixed seed, begun anew for each painting, so no motif depends on what was painted before.
  // The order of the calls counts: one more `between` in a motif changes all random values after
  // it.
  const next = mulberry32(7)
  const stops = (gradient: CanvasGradient, colours: string[]) => {
    // Spreads the colours evenly: four of them stand at 0, 1/3, 2/3 and 1. It needs two at least,
    // since one alone would give 0 / 0, which `addColorStop` rejects by throwing.
    colours.forEach((colour, at) => gradient.addColorStop(at / (colours.length - 1), colour))
    return gradient
  }
  const fill = (paint: Paint, outline = `M0 0H${SIDE}V${SIDE}H0Z`) => {
    context.fillStyle = paint
    context.fill(new Path2D(outline))
  }
  const glow = (x: number, y: number, r: number, ...colours: string[]) =>
    stops(context.createRadialGradient(x, y, 0, x, y, r), colours)
  const oval = (paint: Paint, x: number, y: number, rx: number, ry = rx, turn = 0) => {
    context.fillStyle = paint
    context.beginPath()
    context.ellipse(x, y, rx, ry, turn, 0, 2 * Math.PI)
    context.fill()
  }
  return {
    fill,
    glow,
    oval,
    between: (least: number, most: number) => least + next() * (most - least),
    down: (from: number, to: number, ...colours: string[]) =>
      stops(context.createLinearGradient(0, from, 0, to), colours),
    /** A spot without an edge; `colour` has six hex digits, `opacity` two. */
    haze: (colour: string, opacity: string, x: number, y: number, r: number) =>
      oval(glow(x, y, r, colour + opacity, colour + opacity, `${colour}00`), x, y, r),
    line(paint: Paint, width: number, outline: string) {
      Object.assign(context, { strokeStyle: paint, lineWidth: width, lineCap: 'round' })
      context.stroke(new Path2D(outline))
    },
  }
}

type Brush = ReturnType<typeof brushOn>

/**
 * Shade is laid down first and the light puffs over it, lifted by 3.5 % of the width, so that the
 * shade still shows at the underside.
 */
function cloud({ between, haze }: Brush, x: number, y: number, width: number, light: string, shade: string): void {
  for (const [colour, lift] of [
    [shade, 0],
    [light, 0.035],
  ] as const)
    for (let puff = 0; puff < 90; puff++) {
      const across = between(-1, 1)
      // Puffs rise highest in the middle and not at all at the ends, which makes a dome on a flat
      // base. Halfway out, at `across` 0.5, a cloud 500 wide rises by at most 0.22 * 0.75 * 500 =
      // 82.5, before the lift.
      const rise = between(0, 0.22) * (1 - across ** 2) + lift
      haze(
        colour,
        '55',
        x + (across * width) / 2,
        y - rise * width,
        between(0.04, 0.1) * width * (1.2 - across ** 2 / 2),
      )
    }
}

function ridge({ between, fill }: Brush, paint: Paint, y: number, height: number): void {
  // Drawn once for each ridge, to shift its two waves; only the last term of `heightAt` is random
  // at every point and roughens the line. With a height of 30 the waves reach at most 1.4 * 30 =
  // 42 above or below `y`.
  const [slow, quick] = [between(0, 6), between(0, 6)]
  const heightAt = (x: number) =>
    y - height * (Math.sin(x / 190 + slow) + 0.4 * Math.sin(x / 67 + quick)) + between(-1.5, 1.5)
  fill(
    paint,
    `M0 ${SIDE}${Array.from({ length: 201 }, (_, step) => `L${step * 5} ${heightAt(step * 5)}`).join('')}V${SIDE}Z`,
  )
}

function blossom(
  { between, glow, oval, line }: Brush,
  x: number,
  y: number,
  r: number,
  heart: string,
  tip: string,
): void {
  // The stem is painted first, so that petals and heart cover its upper end. It runs past the
  // lower edge of the square.
  line('#4d7a3a', r / 14, `M${x} ${y}Q${x + between(-50, 50)} ${y + 250} ${x + between(-70, 70)} ${SIDE + 50}`)
  const first = between(0, 1)
  for (let petal = 0; petal < 8; petal++) {
    const turn = first + (petal * Math.PI) / 4
    const [cx, cy] = [x + 0.56 * r * Math.cos(turn), y + 0.5 * r * Math.sin(turn)]
    // A shadow, slightly longer and wider than its petal. It falls on the petal painted before and
    // keeps the two apart.
    oval('#5a20401f', cx + 2, cy + 3, 0.47 * r, 0.23 * r, turn)
    // The gradient is centred on the blossom and not on the petal, so the eight petals shade as
    // one: for `r` 105 the heart colour holds up to 35 and the tip colour from 70 on.
    oval(glow(x, y, r, heart, heart, tip, tip), cx, cy, 0.46 * r, 0.22 * r, turn)
  }
  oval(glow(x - r / 20, y - r / 20, r / 4, '#ffe27a', '#c98a1b'), x, y, r / 5.5)
}

/**
 * Each motif is painted from back to front, since whatever comes later covers what is there.
 * Moving a line changes what hides what.
 */
const motifs: Record<SamplePhoto, (brush: Brush) => void> = {
  sky(brush) {
    const { fill, down, glow } = brush
    fill(down(0, 720, '#2f6fc4', '#74aee6', '#e4f0f6'))
    fill(glow(820, 200, 480, '#fffbe8d0', '#fffbe830', '#fffbe800'))
    for (const [x, y, width] of [
      [310, 400, 500],
      [760, 540, 340],
      [130, 590, 220],
      [700, 260, 170],
    ] as const)
      cloud(brush, x, y, width, '#ffffff', '#b4c8e2')
    ridge(brush, down(620, 760, '#8fb0c9', '#c5d9dc'), 680, 30)
    ridge(brush, down(680, 820, '#5d8f86', '#9fc3a3'), 735, 24)
    ridge(brush, down(740, 1000, '#8dba5c', '#3d7037'), 800, 20)
  },
  flowers(brush) {
    const { fill, down, haze, between } = brush
    fill(down(0, 1000, '#e9f0cf', '#9dbf78', '#35602f'))
    for (let spot = 0; spot < 130; spot++)
      haze(['#fffbe0', '#f6a9c8', '#6d9a4e'][spot % 3]!, '60', between(0, 1000), between(0, 850), between(22, 70))
    // The small ones come before the four large ones, which have fixed places and must stay in
    // front.
    for (let small = 0; small < 16; small++)
      blossom(brush, between(30, 970), between(420, 900), between(26, 44), '#eba5c2', '#f9dfe8')
    blossom(brush, 740, 400, 105, '#f3d7e2', '#ffffff')
    blossom(brush, 200, 640, 100, '#c23f82', '#f08fbb')
    blossom(brush, 450, 440, 160, '#d9548f', '#fbc3da')
    blossom(brush, 700, 700, 120, '#e87fae', '#fde0ec')
  },
  cafe({ fill, down, glow, oval, line, between, haze }) {
    fill(down(0, 1000, '#b98552', '#8a5a33'))
    for (let grain = 0; grain < 260; grain++) {
      // Starts above the square because each line ends 30 lower than it begins; otherwise the
      // upper right corner would stay bare.
      const y = between(-40, 1040)
      line(grain % 2 ? '#4a2a1218' : '#ffe0b014', between(1, 6), `M0 ${y}Q500 ${y + between(-14, 14)} 1000 ${y + 30}`)
    }
    // The shadow of the sheet: the same outline, 10 further left and 15 lower, painted before it.
    fill('#2a14083a', 'M700 95l400 80v560l-500-100z')
    fill(down(80, 720, '#fdf8ec', '#e6dcc6'), 'M710 80l400 80v560l-500-100z')
    // Each rule starts 48 lower and 9 further left than the last. That follows the leaning edge of
    // the sheet, 100 to the left on 540 down, and keeps the margin at about 30.
    for (let rule = 1; rule < 11; rule++) line('#8fa6c066', 2, `M${740 - rule * 9} ${90 + rule * 48}l400 80`)
    // Three equal colours and a clear one: full up to two thirds of the radius, then fading to
    // nothing at the rim.
    oval(glow(470, 550, 320, '#2a140899', '#2a140899', '#2a140899', '#2a140800'), 470, 550, 320)
    oval(glow(400, 460, 340, '#fff', '#f7f4ee', '#d9d3c8'), 440, 510, 270)
    oval(glow(465, 540, 225, '#40301c66', '#40301c66', '#40301c66', '#40301c00'), 465, 540, 225)
    line('#fbf9f4', 44, 'M590 590l75 42')
    oval(glow(400, 460, 250, '#fff', '#fff', '#e4ded2'), 440, 505, 188)
    oval(glow(440, 505, 162, '#d9a566', '#c98b48', '#a9662c', '#5e3214'), 440, 505, 162)
    // One heart in three sizes around the same point, the largest first, or it would hide the
    // others.
    for (const [size, colour] of [
      [1, '#fbf0dc'],
      [0.74, '#dcb27c'],
      [0.62, '#fffaf0'],
    ] as const) {
      const at = (x: number, y: number) => `${440 + x * size} ${500 + y * size}`
      fill(
        colour,
        `M${at(0, 100)}C${at(-170, -10)} ${at(-60, -130)} ${at(0, -48)}C${at(60, -130)} ${at(170, -10)} ${at(0, 100)}Z`,
      )
    }
    haze('#fff3d6', '30', 120, 100, 620)
  },
  sea(brush) {
    const { fill, down, glow, oval, between, line } = brush
    fill(down(0, 520, '#4f5fa8', '#b98cb8', '#f7ab8e', '#ffdca0'))
    fill(glow(610, 470, 400, '#fff3c8e0', '#ffd29a50', '#ffd29a00'))
    oval('#fffbe9', 610, 470, 36)
    cloud(brush, 230, 330, 380, '#f9c3b0', '#a583ad')
    cloud(brush, 850, 260, 240, '#ffd3b4', '#b58cb0')
    fill('#6d6494', 'M0 522V462Q70 425 130 470T300 522Z')
    fill(down(520, 860, '#d9a59c', '#5f7fa8', '#2f6f8c'), 'M0 520H1000V1000H0Z')
    for (let wave = 0; wave < 900; wave++) {
      // The power crowds the waves towards the horizon, where they are also shorter and thinner. A
      // draw of 0.5 becomes about 0.33 and lands at 523 + 320 * 0.33, near 629.
      const near = between(0, 1) ** 1.6
      const lit = wave % 3 === 0
      // Every third wave belongs to the sun's reflection below 610, which widens from 50 to 220 on
      // either side as it comes nearer.
      const x = lit ? 610 + between(-1, 1) * between(0, 50 + 170 * near) : between(0, 1000)
      oval(lit ? '#ffeab8a0' : '#22486e30', x, 523 + 320 * near, between(6, 14 + 44 * near), 0.7 + 2.2 * near)
    }
    const shore = 'M0 760Q200 735 380 790T720 820T1000 850'
    // Painted after the waves, which reach down to 843 and would otherwise run over the sand.
    fill(down(760, 1000, '#b99a8c', '#ecd0aa'), `${shore}V1000H0Z`)
    // The strokes are translucent and add up, so the foam is densest along the middle of the line.
    for (const width of [30, 18, 8]) line('#fff7ee55', width, shore)
  },
}
