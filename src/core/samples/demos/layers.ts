// What lies on the pages and covers of the demo planners: pads, stickers, photos, text boxes and ink.
import { snapTextBox } from '../../boxes/placing.ts'
import { monthKeyAt } from '../../calendar/day-key.ts'
import { toIsoSeconds } from '../../calendar/local-dates.ts'
import { setCoverPhotoIn } from '../../cover/photo.ts'
import { DIARY_METRICS, diaryPageLayout } from '../../diary/layout.ts'
import { encodeStrokes, type InkStroke } from '../../ink/codec.ts'
import { DIARY_PAINT, InkLimits } from '../../ink/limits.ts'
import { insertPageForm } from '../../inserts/forms.ts'
import { writeInkGroup } from '../../inserts/ink-groups.ts'
import { findInsertPage } from '../../inserts/pages.ts'
import { addPhotoIn } from '../../inserts/photos.ts'
import { createTextBox } from '../../inserts/text-boxes.ts'
import { addDeco, addPad, decoNamespaceAt, type PadLoc, padNamespaceAt } from '../../pads/records.ts'
import { defaultPhotoCrop, tiltCrop } from '../../photos/crop.ts'
import { frameGeometry, photoFrameFit } from '../../photos/frames.ts'
import { type CropAspect, type FrameTone, type PhotoFrame, storedTone } from '../../photos/record.ts'
import { extPatch } from '../../records/ext-bag.ts'
import type { DayKey } from '../../records/types.ts'
import type { SampleText } from '../sample-text.ts'
import type { Demo } from './demo.ts'
import { startNoteTime } from './pages.ts'
import type { DemoPhotoName } from './photos.ts'

// Pads and stickers

type Sheet = Pick<PadLoc, 'at' | 'pg'>

/**
 * The prefix in `at` keeps page ids and day keys apart, and `pg` repeats the kind on its own.
 */
export const onInsert = (pageId: string): Sheet => ({ at: `i:${pageId}`, pg: 'i' })
export const onDay = (day: DayKey): Sheet => ({ at: `d:${day}`, pg: 'd' })
export const ON_COVER: Sheet = { at: 'cover', pg: 'c' }

/** A pad's place is its top left corner, a sticker's its centre. */
export const pad = (look: string, x: number, y: number, text: SampleText, sz: 'xs' | 's' = 'xs') =>
  ({ is: 'pad', look: `base/${look}`, x, y, text, sz }) as const

/**
 * The defaults for turn and size are the same values that addDemoLayers leaves out of the record,
 * so the two places have to change together.
 */
export const sticker = (name: string, x: number, y: number, r = 0, s = 100) =>
  ({ is: 'sticker', k: `base/${name}`, x, y, r, s }) as const

/**
 * The literal `is` in both shapes lets addDemoLayers tell them apart with a plain comparison.
 */
export type DemoLayer = ReturnType<typeof pad | typeof sticker>

/** Each lies on those before it. */
export function addDemoLayers(demo: Demo, sheet: Sheet, layers: readonly DemoLayer[], time: Date, lowest = 1): void {
  for (const [index, layer] of layers.entries()) {
    const loc = { ...sheet, x: layer.x, y: layer.y }
    // Order in the list becomes height: three layers with the default `lowest` get z 1, 2 and 3. A
    // second call for the same sheet starts at 1 again unless it passes a higher `lowest`.
    const stacked = { z: lowest + index, t: toIsoSeconds(time) }
    if (layer.is === 'pad') {
      const words = { look: layer.look, sz: layer.sz, text: demo.say(layer.text) }
      // The namespace follows from the time given, so `time` decides where the record is kept as
      // well as its stamp.
      addPad(demo.data, padNamespaceAt(time), demo.newId(), { loc: { ...loc, on: 'page' }, ...words, ...stacked })
    } else {
      const { k, r, s } = layer
      // Only values that differ from the defaults are stored. A sticker made with a turn of 12 and
      // no size gets `r: 12` and no `s`.
      const turned = { ...(r !== 0 && { r }), ...(s !== 100 && { s }) }
      addDeco(demo.data, decoNamespaceAt(time), demo.newId(), { loc, k, ...turned, ...stacked })
    }
  }
}

/**
 * Ordinary layers count up from 1, so a hint stays on top as long as a sheet has fewer than 90 of
 * them. Two hints on one sheet share this height and should not overlap.
 */
const ABOVE_ALL = 90

export function addDemoHintPad(demo: Demo, sheet: Sheet, look: string, x: number, y: number, text: SampleText): void {
  addDemoLayers(demo, sheet, [pad(look, x, y, text, 's')], startNoteTime(demo), ABOVE_ALL)
}

// Photos

export interface DemoPhotoSpec {
  /**
   * Names an entry of `demo.photos`, which may be absent; addDemoPhoto then adds nothing.
   */
  readonly name: DemoPhotoName
  readonly fr: PhotoFrame
  readonly ft?: FrameTone
  /** The centre of the frame. */
  readonly x: number
  readonly y: number
  /** The longer side of the picture inside the frame. */
  readonly long: number
  readonly ar?: CropAspect
  /** Straightens the picture, in tenths of a degree. */
  readonly level?: number
  readonly r?: number
  readonly cap?: SampleText
}

/**
 * The crop comes first, because the frame's width and height both depend on its proportions.
 * Height `z` is written last, on the record that addPhotoIn has made.
 */
export function addDemoPhoto(demo: Demo, pageId: string, spec: DemoPhotoSpec, time: Date, z: number): void {
  const { name, fr, ft, x, y, long, ar, level = 0, r, cap } = spec
  const photo = demo.photos[name]
  if (!photo) return
  // The crop is first cut to the wanted aspect and then adjusted for the tilt. A `level` of 15
  // means 1.5 degrees, and 0 stands in when the spec gives none.
  const cr = tiltCrop(defaultPhotoCrop(photo.w, photo.h, ar), level, photo.w, photo.h)
  // `long` measures the picture, while `w` is the width of the whole frame, so the fit has to
  // allow for the frame's border. The height below uses the same ratio, or picture and frame would
  // disagree.
  const w = photoFrameFit(fr, cr.w / cr.h, long)
  const h = frameGeometry(fr, w, cr.w / cr.h).hInt
  const placement = { pageId, x, y, w, h, r, cr, fr, ft: storedTone(fr, ft), cap: cap && demo.say(cap) }
  // The id is cut from the photo's hash, so using a photo on several pages gives the same picture
  // id each time. The record itself gets a new id.
  const added = addPhotoIn(demo.data, demo.newId(), { ...photo, id: photo.hex.slice(0, 27) }, placement, time)
  // The placement has no height of its own, so it is patched in afterwards, and only if the photo
  // was really added.
  if (added.ok) extPatch(demo.data, added.ns, added.id, { z })
}

export function setDemoCoverPhoto({ data, photos }: Demo, name: DemoPhotoName): void {
  if (!photos[name]) return
  // The hash is taken out of the picture and serves only for the id, here with 32 characters
  // instead of the 27 used on pages.
  const { hex, ...picture } = photos[name]
  setCoverPhotoIn(data, { ...picture, id: hex.slice(0, 32) })
}

// Text boxes

export type DemoBox = readonly [x: number, y: number, text: SampleText]

/** On a squared note, where they snap to the squares. */
export function addDemoTextBoxes(
  demo: Demo,
  pageId: string,
  boxes: readonly DemoBox[],
  widest: number,
  time: Date,
): void {
  for (const [z, [x, y, text]] of boxes.entries()) {
    // The squares are those of a grid note whatever page `pageId` names, so the page should be
    // one.
    const place = snapTextBox(insertPageForm('note', 'grid'), x, y)
    // `widest` can only narrow a box, never widen it beyond what snapping gave. Boxes stack in
    // list order from 0.
    const box = { ...place, w: Math.min(place.w, widest), pageId, text: demo.say(text), z, t: toIsoSeconds(time) }
    createTextBox(demo.data, `wbox-${monthKeyAt(time)}`, demo.newId(), box)
  }
}

// Ink

type Path = readonly (readonly [x: number, y: number])[]

export type DemoHighlight = readonly [
  kind: 'circle' | 'under' | 'line',
  row: number,
  x0: number,
  x1: number,
  pen: number,
]

/** `top` is where the page's rows begin. */
export function addDemoHighlight(
  demo: Demo,
  pageId: string,
  [kind, row, x0, x1, pen]: DemoHighlight,
  time: Date,
  z = 0,
  top = diaryPageLayout(1, false).body.top,
): void {
  // The base line runs seven tenths of the way down the row: row 2 lies 2.7 pitches below `top`.
  const path = highlightPath(kind, x0, x1, top + DIARY_METRICS.pitch * (row + 0.7))
  // The group's corner lies at least 40 left of and above the outermost points, rounded down to
  // whole numbers. A line from x 200 at y 500.3 gets the corner 160, 460, and its points become
  // relative to that, so none is negative.
  const [x, y] = [0, 1].map((axis) => Math.floor(Math.min(...path.map((point) => point[axis]!)) - 40)) as [
    number,
    number,
  ]
  // `pen` is an index into the user's categories, so the colour follows the preferences; an index
  // past their end would throw here.
  const stroke: InkStroke = {
    tool: 'marker',
    color: demo.data.prefs.categories[pen]!.hex,
    w: kind === 'line' ? DIARY_PAINT.widths.mid : DIARY_PAINT.widths.thin,
    points: inQuarters(path.map(([across, down]) => [across - x, down - y])),
  }
  // Only a diary shows paint; on other pages the same stroke is plain marker ink.
  const pa = findInsertPage(demo.data, pageId)?.item.k === 'diary'
  const group = { id: demo.newId(), strokes: encodeStrokes([stroke]), x, y, z, pa }
  writeInkGroup(demo.data, { kind: 'page', pageId }, group, toIsoSeconds(time))
}

// oxfmt-ignore
function highlightPath(kind: DemoHighlight[0], x0: number, x1: number, y: number): Path {
  const middle = (x0 + x1) / 2
  if (kind === 'line') return [[x0, y], [x1, y]]
  // The y axis points down, so the middle of the underline sits slightly higher than its ends,
  // like a stroke drawn by hand.
  if (kind === 'under') return [[x0, y + 26], [middle, y + 22], [x1, y + 27]]
  // Twenty-four steps of 15 degrees need 25 points, the last falling on the first to close the
  // ring. With x0 100 and x1 300 it is centred on 200 with a radius of 100 across, and reaches
  // from y - 40 to y + 28.
  return Array.from({ length: 25 }, (_, index) => {
    const angle = (index / 24) * 2 * Math.PI + 0.3
    return [middle + (x1 - middle) * Math.cos(angle), y - 6 + 34 * Math.sin(angle)]
  })
}

/** A house, its door, a bird and the ground. */
// oxfmt-ignore
const DOODLE: readonly Path[] = [
  [[0, 120], [0, 40], [70, 0], [140, 40], [140, 120], [0, 120]],
  [[55, 120], [55, 75], [85, 75], [85, 120]],
  [[200, 30], [215, 10], [230, 30], [245, 10], [260, 30]],
  [[175, 120], [320, 120]],
]

/**
 * The drawing's own coordinates start at 0, so `x` and `y` are its top left corner and it takes up
 * 320 by 120 from there.
 */
export function addDemoDoodle(demo: Demo, pageId: string, x: number, y: number, time: Date): void {
  const pen = { tool: 'pen', color: InkLimits.colors.black, w: InkLimits.widths.mid } as const
  // Corners are added before rounding, while the points are still in page units.
  const strokes = encodeStrokes(DOODLE.map((path) => ({ ...pen, points: inQuarters(withSharpCorners(path)) })))
  writeInkGroup(demo.data, { kind: 'page', pageId }, { id: demo.newId(), strokes, x, y, z: 0 }, toIsoSeconds(time))
}

/** Ink is drawn as a curve between its points. With a point close to either end of each side, a house keeps its corners. */
const withSharpCorners = (path: Path): Path =>
  path.flatMap(([x, y], index) => {
    // The last point has no next one and falls back to itself; it is then emitted once, with
    // nothing added.
    const [nextX, nextY] = path[index + 1] ?? [x, y]
    // The wall from y 120 up to y 40 gives 120, 113.6 and 46.4, and the next side begins with 40.
    // A path of six points becomes sixteen.
    return (index + 1 < path.length ? [0, 0.08, 0.92] : [0]).map(
      (t) => [x + (nextX - x) * t, y + (nextY - y) * t] as const,
    )
  })

/**
 * Turns page units into the whole-number units of stored ink; encodeStrokes is given points only
 * after this step.
 */
const inQuarters = (path: Path): Path =>
  path.map(([x, y]) => [Math.round(x * InkLimits.quarter), Math.round(y * InkLimits.quarter)])
