// What the program's own renderers make of a theme's pictures: previews, light maps, and a sheet to look at.
import { canvasOfPixels, drawInto, newSurface } from '../../src/book/desk/canvas.ts'
import { drawFieldRegion, makeLitField } from '../../src/book/desk/lit-field.ts'
import { paintDesk } from '../../src/book/desk/paint-desk.ts'
import { loadDeskPicture } from '../../src/book/desk/pictures.ts'
import { renderScenePlate } from '../../src/book/desk/scene-painter.ts'
import { tileMeanColour } from '../../src/book/desk/tiles.ts'
import { deskShadows } from '../../src/core/desk/light/shadow-css.ts'
import { rgbWithAlpha } from '../../src/core/desk/light/colour.ts'
import { traceRoom } from '../../src/core/desk/rooms/painters.ts'
import { sceneMetaOf } from '../../src/core/desk/scene-pictures.ts'
import { runAtOnce } from '../../src/core/desk/steps.ts'
import { DESK_TIMES, deskThemeById } from '../../src/core/desk/themes.ts'
import { tiltCamera } from '../../src/core/desk/tilt-camera.ts'
import { PAPER_INK } from '../../src/core/page/colours.ts'
import { base64Of, resized, savePicture } from './shader.mjs'

/**
 * The page sits in the middle of a view whose corner is the origin. For the phone, 362 by 567 in
 * 402 by 874 puts the page at x 20 and y 153.5.
 */
const centred = (width, height, paperWidth, paperHeight) => ({
  view: { x: 0, y: 0, width, height },
  paper: { x: (width - paperWidth) / 2, y: (height - paperHeight) / 2, width: paperWidth, height: paperHeight },
})

/**
 * The keys are looked up with the shape names of a theme's `maps`, so a shape that is to get a map
 * of its own needs a stage here; without one, `lightMap` fails as it takes the stage apart.
 */
const STAGES = {
  phone: centred(402, 874, 362, 567),
  tablet: centred(834, 1194, 712, 1115),
  landscape: centred(1194, 834, 1000, 775),
  wide: centred(874, 402, 208, 326),
}
/**
 * Both views are 3 to 2, so that a desk and a scene have previews of the same proportions.
 * `tilted` halves its page once more, to 210 by 162.5.
 */
const PREVIEW = { flat: centred(780, 520, 230, 360), tilted: centred(720, 480, 420, 325) }

export async function derive(id, { look }) {
  const theme = deskThemeById(id)
  // The index of a time doubles as its light weight: 0 paints the day, 1 the evening. The order of
  // `DESK_TIMES` therefore matters to every painter below.
  for (const [w, time] of DESK_TIMES.entries()) {
    // A scene is known by its view, a desk by its top.
    const preview = await (sceneMetaOf(id) ? tilted(theme, w, PREVIEW.tilted) : flat(theme, w, PREVIEW.flat))
    await savePicture(theme[time].preview, resized(preview, 360), 0.88)
    // A theme without maps is passed over. A map is drawn only if its name carries this theme's
    // id, so one that is named for another theme is not overwritten; the closing underscore keeps
    // an id from matching a longer one that begins the same way.
    for (const [shape, map] of Object.entries(theme[time].maps ?? {}))
      if (map.desk.startsWith(`desk_${id}_`))
        await savePicture(map.desk, await lightMap(theme, w, STAGES[shape], map.px))
  }
  if (look) await globalThis.saveSheet(`${id}.jpg`, base64Of(await sheetOf(theme), 'image/jpeg', 0.9))
}

/** It stands in where no light is laid over the paper, so it holds the whole light: the desk's map times the paper's. */
async function lightMap(theme, w, { view, paper }, [width, height]) {
  const tileMean = tileMeanColour(await loadDeskPicture(theme.tile))
  // In full day no light is computed for a scene: take the first moment of dusk.
  const weight = sceneMetaOf(theme.id) ? Math.max(w, 1e-6) : w
  const field = await makeLitField({ theme: theme.id, w: weight, book: paper, pageH: paper.height, tileMean })
  // The surface has the pixels of the map but is drawn on in units of the view: a map 201 wide for
  // the phone's 402 would be scaled by 0.5.
  const surface = newSurface(width, height)
  surface.scale(width / view.width, height / view.height)
  drawFieldRegion(surface, field, field.D, view)
  // From here on a drawing multiplies what is there: light of 0.5 on the desk and 0.8 on the paper
  // leave 0.4.
  surface.globalCompositeOperation = 'multiply'
  drawFieldRegion(surface, field, field.P, view)
  return surface.canvas
}

async function sheetOf(theme) {
  const { phone, landscape } = STAGES
  // `tilted` zooms out by itself, so it gets the plain stage, and only the flat landscape is
  // zoomed out here. Doing it for both would quarter the tilted page.
  const views = [
    [flat, phone],
    [tilted, phone],
    [flat, zoomedOut(landscape)],
    [tilted, landscape],
  ]
  // Two rows of 874, the tallest view, with a gap of 10 make 1758. The four widths and the three
  // gaps between them take 3222 of the 3230.
  const sheet = newSurface(3230, 1758)
  for (const w of [0, 1]) {
    let x = 0
    for (const [paint, stage] of views) {
      drawInto(sheet, await paint(theme, w, stage), { ...stage.view, x, y: w * 884 })
      x += stage.view.width + 10
    }
  }
  return sheet.canvas
}

/**
 * The view stays and the page is halved and centred anew: 1000 by 775 on the landscape becomes 500
 * by 387.5 at x 347 and y 223.25.
 */
const zoomedOut = ({ view, paper }) => centred(view.width, view.height, paper.width / 2, paper.height / 2)

async function flat(theme, w, { view, paper }) {
  const layout = { ...view, insets: { top: 0, right: 0, bottom: 0, left: 0 }, paper: [paper], bars: [] }
  // A theme without a tile has no desk to paint; its plain desk colour, filled in below, is then
  // the whole ground.
  const desk = theme.tile ? await paintDesk(theme, w, layout, 1) : null
  const surface = newSurface(view.width, view.height)
  surface.fillStyle = theme[DESK_TIMES[w]].tokens.desk
  surface.fillRect(0, 0, view.width, view.height)
  if (desk) drawInto(surface, desk.canvas, view)
  paintPage(surface, paper, theme.id, DESK_TIMES[w])
  // The veil comes after the page because it has to lie over the paper as well as the desk.
  if (desk) drawInto(surface, desk.veil, view)
  return surface.canvas
}

/** A page as it looks from afar: a head, ruled lines, a painted timetable and rings. In centimetres. */
function paintPage(surface, paper, id, time) {
  // Pixels per centimetre, from a page 21 cm high: 360 pixels give about 17.1.
  const k = paper.height / 21
  const size = { width: paper.width / k, height: 21 }
  const box = (colour, ...rect) => Object.assign(surface, { fillStyle: colour }).fillRect(...rect)
  surface.save()
  surface.setTransform(k, 0, 0, k, paper.x, paper.y)
  // A canvas casts one shadow per drawing, so the page is filled once for each. Every fill covers
  // the page before it, and the shadows add up around the edge.
  for (const { dx, dy, sigma, c, a } of deskShadows(id, time, 1.4, size)) {
    // Offsets and blur ignore the canvas transform, hence the factor `k`. The blur is twice sigma
    // because a canvas takes half of it as its standard deviation.
    const shadow = {
      shadowOffsetX: dx * k,
      shadowOffsetY: dy * k,
      shadowBlur: 2 * sigma * k,
      shadowColor: rgbWithAlpha(c, a),
    }
    Object.assign(surface, shadow)
    box(PAPER_INK.paper, 0, 0, size.width, size.height)
  }
  // Without this, each line and ring below would cast the last of the page's shadows.
  surface.shadowColor = 'transparent'
  const table = size.width - 4.4
  box(PAPER_INK.soft, 1.2, 1.5, 3.6, 0.45)
  // Each entry is the first row, the number of rows and the colour. Rows are 1.15 high like the
  // ruled lines, which are drawn afterwards and so run across the blocks.
  for (const [row, hours, colour] of [
    [2, 3, '#F6C9D3'],
    [6, 2, '#FBE7A6'],
    [9, 3, '#C5E3D4'],
  ])
    box(colour, table, 3.4 + row * 1.15, 3.5, hours * 1.15)
  for (let row = 0; row < 15; row++) box(PAPER_INK.rule, 1.2, 3.4 + row * 1.15, size.width - 2.1, 0.06)
  for (const [row, length] of [5.2, 3.8, 6, 4.4].entries()) box(PAPER_INK.soft, 1.6, 3.95 + row * 1.15, length, 0.16)
  for (let ring = 0; ring < 19; ring++) box('#77787F', -0.35, 1.2 + ring, 0.65, 0.16)
  surface.restore()
}

/** The tilt begins at the smallest zoom. */
async function tilted({ id, day, evening }, w, stage) {
  const { view, paper } = zoomedOut(stage)
  const pose = tiltCamera({ view, paper, p: 1 })
  const surface = newSurface(view.width, view.height)
  const scene = await renderScenePlate(id, w, { view, pose, paper, pageH: paper.height }, 1)
  drawInto(surface, scene ?? canvasOfPixels(runAtOnce(traceRoom({ theme: id, w, view, ...pose }))), view)
  // Only the traced room needs its desk filled in, from the edge downwards. The rectangle is
  // taller than what is left, and the canvas cuts it off.
  surface.fillStyle = (w ? evening : day).tokens.desk
  if (!scene) surface.fillRect(0, pose.edgeY, view.width, view.height)
  surface.fillStyle = PAPER_INK.paper
  // On an empty path the first `lineTo` merely sets the starting point, and `fill` closes the
  // outline.
  for (const { x, y } of pose.quad) surface.lineTo(x, y)
  surface.fill()
  return surface.canvas
}
