// A scene as the tilted view sees it: plates on the ground in perspective, lamps upright, the panorama behind.
import type { Rect, Size } from '../base/rect.ts'
import { type Plate, panoUv, type SceneTimePictures, shadowFadeCm } from './scene-pictures.ts'
import { blankPixels, type Pixels, type Steps } from './steps.ts'
import { deskLightDirection, deskPointCm, type TiltPose, type Vector3 } from './tilt-camera.ts'

/**
 * `view` is measured in the view's own pixels. The picture may be finer or coarser, which `scale`
 * alone decides.
 */
export interface SceneCamera {
  readonly view: Size
  readonly pose: TiltPose
  /** The paper that the pose was made for. */
  readonly paper: Rect
  readonly pageH: number
}

/**
 * Layers are laid over each other in order, so the first needs an `alpha` of 1.
 */
export interface SceneLayer {
  readonly pictures: SceneTimePictures
  readonly alpha: number
}

/** Pixels of the picture for each pixel of the view. */
export const plateRenderScale = ({ width, height }: Size, pixelRatio: number, budget = 6_000_000): number =>
  Math.max(0.5, Math.min(pixelRatio, 3, Math.sqrt(budget / Math.max(1, width * height))))

/**
 * These are the files that `rayPainter` looks up, and each has to be among its sources. `detail`
 * is not used in the tilted view.
 */
export const tiltedFiles = ({ pano, far, wide, near, standing }: SceneTimePictures): string[] =>
  [pano, far, wide, near, ...standing].map(({ file }) => file)

/**
 * Pauses after each row. The picture is handed over only as the generator's result, so a caller
 * that drops the work never gets a half-painted one.
 */
export function* scenePlateSteps(
  layers: readonly SceneLayer[],
  sources: ReadonlyMap<string, Pixels>,
  { view, pose, paper, pageH }: SceneCamera,
  scale: number,
): Steps<Pixels> {
  const picture = blankPixels(Math.max(8, Math.round(view.width * scale)), Math.max(8, Math.round(view.height * scale)))
  const { width, height, data } = picture
  const eye = deskPointCm(pose, view, paper, pageH)
  const painters = layers.map(({ pictures, alpha }) => ({ paint: rayPainter(pictures, sources, eye), alpha }))
  const [colour, mixed] = [new Float64Array(3), new Float64Array(3)]
  for (let row = 0; row < height; row++) {
    for (let column = 0; column < width; column++) {
      // Rays go through the middles of the pixels. Dividing by the rounded width and height, not
      // by `scale`, makes the picture span the view exactly.
      const ray = deskLightDirection(
        pose,
        view,
        ((column + 0.5) / width) * view.width,
        ((row + 0.5) / height) * view.height,
      )
      for (const { paint, alpha } of painters) {
        paint(ray, colour)
        // `mixed` still holds the pixel before, and an alpha of 1 in the first layer is what
        // replaces it. With 100 by day, 20 in the evening and an alpha of 0.25, the result is 80.
        for (let c = 0; c < 3; c++) mixed[c]! += (colour[c]! - mixed[c]!) * alpha
      }
      // Alpha isn't written, since `blankPixels` has already made every pixel opaque.
      for (let c = 0; c < 3; c++) data[4 * (row * width + column) + c] = mixed[c]!
    }
    yield
  }
  return picture
}

function rayPainter(pictures: SceneTimePictures, sources: ReadonlyMap<string, Pixels>, [eyeX, eyeY, eyeZ]: Vector3) {
  const { pano, far, wide, near } = pictures
  const panorama = sources.get(pano.file)!
  // The plates overlap, and the first in this list covers those after it. Only the far one gets
  // the extra fade at its distant edge.
  const floors = [near, wide, far].map((plate) => ({
    plate,
    fade: plate === far ? shadowFadeCm(far) : 0,
    source: sources.get(plate.file)!,
  }))
  const standing = pictures.standing.map((lamp) => ({ ...lamp, source: sources.get(lamp.file)! }))

  // From the front to the back, so that what is covered is never looked up.
  return (ray: Vector3, colour: Float64Array): void => {
    colour[0] = colour[1] = colour[2] = 0
    // The share of the pixel that nothing has covered yet. Each sample takes away what it added,
    // and the panorama gets the rest.
    let open = 1
    // The ground is the plane z = 0. From an eye at 33, a ray with z = -0.5 meets it after 66; a
    // level or rising ray never does.
    const toGround = ray[2] < -1e-6 ? -eyeZ / ray[2] : Infinity
    for (const { at, w, h, source } of standing) {
      // The picture stands in the plane of its foot's y. `v` runs from 0 at the top to 1 at the
      // foot: with h = 22, a hit at a height of 5.5 gives 0.75.
      const distance = (at[1] - eyeY) / ray[1]
      const u = (eyeX + distance * ray[0] - at[0]) / w + 0.5
      const v = 1 - (eyeZ + distance * ray[2]) / h
      if (distance > 0 && distance < toGround && u >= 0 && u <= 1 && v >= 0 && v <= 1)
        open -= addSample(colour, source, u, v, open)
    }
    if (toGround < Infinity) {
      const x = eyeX + toGround * ray[0]
      const y = eyeY + toGround * ray[1]
      for (const { plate, fade, source } of floors) {
        const share = open * plateWeight(plate, x, y, fade)
        if (share < UNSEEN) continue
        const { rect } = plate
        open -= addSample(
          colour,
          source,
          (x - rect[0]) / (rect[2] - rect[0]),
          (y - rect[1]) / (rect[3] - rect[1]),
          share,
        )
      }
    }
    if (open < UNSEEN) return
    const { u, v } = panoUv(pano, ray)
    addSample(colour, panorama, u, v, open)
  }
}

const UNSEEN = 1e-4

/**
 * The edges multiply, so corners are softer than sides: 5 from the left and 4 from the top with a
 * feather of 10 give 0.5 * 0.4 = 0.2. `fade` acts only on the top edge, the one away from the
 * viewer.
 */
export function plateWeight({ rect, feather }: Plate, x: number, y: number, fade: number): number {
  const left = x - rect[0]
  const top = y - rect[1]
  const right = rect[2] - x
  const bottom = rect[3] - y
  if (left < 0 || top < 0 || right < 0 || bottom < 0) return 0
  return rise(left, feather) * rise(right, feather) * rise(top, feather) * rise(bottom, feather) * rise(top, fade)
}

/**
 * An `over` of 0 means a hard edge: distances here are never negative, so it answers 1 before it
 * could divide by zero.
 */
const rise = (distance: number, over: number) => (distance >= over ? 1 : distance / over)

/** Adds `share` of the picture's colour at (u, v), less where it is transparent. Answers how much that was. */
function addSample(colour: Float64Array, { width, height, data }: Pixels, u: number, v: number, share: number): number {
  // Half a pixel is taken off because colours belong to pixel middles. The upper limit leaves room
  // for the right-hand neighbour: at u = 1 and a width of 100, x is 98.999, which blends pixels 98
  // and 99.
  const x = Math.max(0, Math.min(u * width - 0.5, width - 1.001))
  const y = Math.max(0, Math.min(v * height - 0.5, height - 1.001))
  const across = x - (x | 0)
  const down = y - (y | 0)
  const first = 4 * ((y | 0) * width + (x | 0))
  let added = 0
  // Bit 0 of `corner` picks the right column and bit 1 the lower row. The four weights add up to
  // `share` where the picture is opaque.
  for (let corner = 0; corner < 4; corner++) {
    const at = first + (corner & 1 ? 4 : 0) + (corner & 2 ? 4 * width : 0)
    // Weighed by its own alpha, a transparent pixel gives no dark fringe.
    const weight = ((corner & 1 ? across : 1 - across) * (corner & 2 ? down : 1 - down) * share * data[at + 3]!) / 255
    colour[0]! += weight * data[at]!
    colour[1]! += weight * data[at + 1]!
    colour[2]! += weight * data[at + 2]!
    added += weight
  }
  return added
}
