// Makes the maps of light for paper and desk, and draws parts of them.
import { clamp } from '../../core/base/numbers.ts'
import type { Rect, Size } from '../../core/base/rect.ts'
import { type DeskBook, deskPlaceOf, rectKey } from '../../core/desk/layout.ts'
import type { Rgb } from '../../core/desk/light/colour.ts'
import { DESK_SCENE_CONSTANTS } from '../../core/desk/light/constants.ts'
import { deskMap } from '../../core/desk/light/desk-map.ts'
import { LIGHT_GRID } from '../../core/desk/light/irradiance.ts'
import { castOffset } from '../../core/desk/light/model.ts'
import { paperMap } from '../../core/desk/light/paper-map.ts'
import { themeRigFor } from '../../core/desk/light/rigs.ts'
import { evenOut, tonedLight } from '../../core/desk/light/toned-light.ts'
import { type DeskPlace, sceneMetaOf, sceneRectToView } from '../../core/desk/scene-pictures.ts'
import { blankPixels, type Pixels, type Steps } from '../../core/desk/steps.ts'
import { canvasOfPixels, drawInto, newSurface, OPAQUE, releaseCanvas } from './canvas.ts'
import { runIdleJob, type Stale } from './idle.ts'
import { irradianceOf } from './irradiance.ts'
import { type DeskLitField, deskSceneStore } from './scene-store.ts'

/**
 * Turns the light of a theme into canvases for paper and desk, and draws parts of them in the
 * view's pixels. `makeLitField` looks for a finished field by its key, and otherwise blends the
 * day's and the evening's irradiance into maps during idle time, copies them to canvases and puts
 * the new field at the front of `fields`. That list owns the canvases, and `keepLitFields`
 * releases those it drops, apart from the ones on show. The drawing functions only read a field.
 */
interface LightWish extends DeskBook {
  readonly theme: string
  readonly w: number
  /** Without it no map for the desk is made. */
  readonly tileMean: Rgb | null
}

const MOST_FIELDS = 4
/** The newest first. */
let fields: DeskLitField[] = []

/** Null when stale. */
export async function makeLitField(wish: LightWish, stale: Stale = () => false): Promise<DeskLitField | null> {
  const { theme, w, book, pageH, tileMean } = wish
  // All that shapes the maps has to be part of the key, or a wrong field would be reused. The
  // page's height counts to one decimal, so 700.01 and 700.04 share a field.
  const key = [theme, w, rectKey(book), pageH.toFixed(1), tileMean?.join() ?? '-'].join('/')
  const known = fields.find((field) => field.key === key)
  // A hit does not move to the front, so fields drop out in the order they were made, not in the
  // order of use.
  if (known) return known
  const place = deskPlaceOf(wish)
  // `k` is the number of view pixels to a centimetre, so this is the book's size in centimetres.
  const maps = await mapsOf(wish, { width: book.width / place.k, height: book.height / place.k }, stale)
  const canvases = maps && (await runIdleJob(canvasesOf(maps), stale))
  if (!canvases) return null
  const field = { ...place, key, theme, w, book, shift: shiftOf(wish, place), ...canvases }
  fields.unshift(field)
  keepLitFields(MOST_FIELDS)
  return field
}

export function keepLitFields(count: number): void {
  // The field on show keeps its canvases, because the view still draws from them, though it leaves
  // the list like the others beyond `count`.
  const shown = deskSceneStore.getState().light
  for (const { P, D } of fields.slice(count).filter((field) => field !== shown))
    for (const map of [P, D]) if (map) releaseCanvas(map)
  fields = fields.slice(0, count)
}

function* canvasesOf({ paper, desk }: { paper: Pixels; desk: Pixels | null }) {
  return { P: yield* canvasOfPixels(paper), D: desk && (yield* canvasOfPixels(desk)) }
}

async function mapsOf({ theme, w, tileMean }: LightWish, paperCm: Size, stale: Stale) {
  // By day the paper of a scene takes no light.
  if (w === 0 && sceneMetaOf(theme)) return { paper: blankPixels(LIGHT_GRID.width, LIGHT_GRID.height), desk: null }
  // At either end both calls ask for the same time, so the other light is not worked out at all.
  // They run one after the other so that the second finds the grid the first has kept; side by
  // side, both would make it.
  const day = await irradianceOf(theme, w < 1 ? 'day' : 'evening', stale)
  const evening = day && !stale() && (await irradianceOf(theme, w > 0 ? 'evening' : 'day', stale))
  if (!evening) return null
  function* steps(from: Float32Array, to: Float32Array): Steps<{ paper: Pixels; desk: Pixels | null }> {
    const light = yield* tonedLight(LIGHT_GRID, from, to, w)
    if (theme === 'beach') yield* evenOut(light, w)
    const paper = yield* paperMap(light, theme, w, paperCm)
    // The desk's map is made from the finished paper map too, so it has to come second.
    return { paper, desk: tileMean && (yield* deskMap(light, paper, theme, tileMean)) }
  }
  return runIdleJob(steps(day, evening), stale)
}

function shiftOf({ theme, w, book }: LightWish, { k }: DeskPlace): DeskLitField['shift'] {
  if (sceneMetaOf(theme)) return [0, 0]
  const { heights, shadow } = DESK_SCENE_CONSTANTS
  // A book wider than it is high is measured by `bookEdge`, and any other by `book`.
  const height = book.width > book.height ? heights.bookEdge : heights.book
  const [day, evening] = [
    castOffset(themeRigFor(theme, 'day'), height),
    castOffset(themeRigFor(theme, 'evening'), height),
  ]
  // Blends the two offsets in centimetres, limits the result on each axis and only then turns it
  // into pixels. With 1 by day, 3 in the evening, `w` 0.25 and `k` 10, this gives 1.5 cm and so 15
  // px, if the limit is not reached.
  const along = (axis: 0 | 1) =>
    k * clamp(day[axis] + (evening[axis] - day[axis]) * w, -shadow.maxLen * height, shadow.maxLen * height)
  return [along(0), along(1)]
}

/** Draws what a map has of this part of the view, in the view's pixels. */
export function drawFieldRegion(
  surface: CanvasRenderingContext2D,
  place: DeskPlace,
  map: HTMLCanvasElement,
  region: Rect,
): void {
  const { x0, y0, step, width, height } = LIGHT_GRID
  surface.save()
  // Finer smoothing would cost ten times as much, for a picture that is all soft edges.
  surface.imageSmoothingQuality = 'low'
  clipTo(surface, region)
  drawInto(surface, map, sceneRectToView({ rect: [x0, y0, x0 + width * step, y0 + height * step] }, place))
  surface.restore()
}

/** The paper's light over a part of the view, with a pixel for each cell. It is white where the map ends. */
export function paperLightCanvas(field: DeskLitField, region: Rect): HTMLCanvasElement {
  // One light cell in view pixels. A region 1000 px wide with cells of 30 px gets a canvas of 34
  // pixels, since 33.3 is rounded up.
  const cell = field.k * LIGHT_GRID.step
  const surface = newSurface(Math.ceil(region.width / cell), Math.ceil(region.height / cell), OPAQUE)
  const { canvas } = surface
  surface.fillStyle = '#fff'
  surface.fillRect(0, 0, canvas.width, canvas.height)
  // Scales by the canvas's real size, not by `cell`, so that the region fills the rounded canvas
  // to its edges.
  surface.scale(canvas.width / region.width, canvas.height / region.height)
  surface.translate(-region.x, -region.y)
  // The map is drawn twice: first in place over the whole region, then moved by `shift` and
  // clipped to the book. The second has to come last, as it replaces the desk's light where the
  // paper lies.
  drawFieldRegion(surface, field, field.P, region)
  drawFieldRegion(
    surface,
    { cx: field.cx + field.shift[0], cy: field.cy + field.shift[1], k: field.k },
    field.P,
    field.book,
  )
  return canvas
}

/**
 * The clip stays on the surface, so the caller has to save before and restore after.
 */
function clipTo(surface: CanvasRenderingContext2D, { x, y, width, height }: Rect): void {
  surface.beginPath()
  surface.rect(x, y, width, height)
  surface.clip()
}
