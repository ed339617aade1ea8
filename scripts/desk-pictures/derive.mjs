// What the program's own renderers make of a theme's pictures: its previews, and a sheet to look at.
import { newSurface } from '../../src/book/desk/canvas.ts'
import { renderScenePlate, sceneBackdropCanvas } from '../../src/book/desk/scene-painter.ts'
import { DESK_TIMES, deskThemeById } from '../../src/core/desk/themes.ts'
import { tiltCamera } from '../../src/core/desk/tilt-camera.ts'
import { PAPER_INK } from '../../src/core/page/colours.ts'
import { base64Of, resized, savePicture } from './shader.mjs'

const centred = (width, height, paperWidth, paperHeight) => ({
  view: { width, height },
  paper: { x: (width - paperWidth) / 2, y: (height - paperHeight) / 2, width: paperWidth, height: paperHeight },
})

const PHONE = centred(390, 844, 350, 548)
const TABLET = centred(1180, 820, 980, 759)
const PREVIEW = centred(720, 480, 420, 325)

export async function derive(id, { look }) {
  const theme = deskThemeById(id)
  for (const [w, time] of DESK_TIMES.entries())
    await savePicture(theme[time].preview, resized(await tilted(id, w, PREVIEW), 360), 0.88)
  if (look) await globalThis.saveSheet(`${id}.jpg`, base64Of(await sheetOf(id), 'image/jpeg', 0.9))
}

async function sheetOf(id) {
  const sheet = newSurface(3180, 1698)
  for (const w of [0, 1]) {
    let x = 0
    for (const [paint, stage] of [
      [flat, PHONE],
      [tilted, PHONE],
      [flat, zoomedOut(TABLET)],
      [tilted, TABLET],
    ]) {
      sheet.drawImage(await paint(id, w, stage), x, w * 854)
      x += stage.view.width + 10
    }
  }
  return sheet.canvas
}

const zoomedOut = ({ view, paper }) => centred(view.width, view.height, paper.width / 2, paper.height / 2)

async function flat(id, w, { view, paper }) {
  const canvas = await sceneBackdropCanvas(id, w, view, 1, {
    cx: view.width / 2,
    cy: view.height / 2,
    k: paper.height / 21,
  })
  const surface = canvas.getContext('2d')
  surface.fillStyle = PAPER_INK.paper
  surface.fillRect(paper.x, paper.y, paper.width, paper.height)
  return canvas
}

/** The tilt begins at the smallest zoom. */
async function tilted(id, w, stage) {
  const { view, paper } = zoomedOut(stage)
  const pose = tiltCamera({ view, paper, p: 1 })
  const canvas = await renderScenePlate(id, w, { view, pose, paper, pageH: paper.height }, 1)
  const surface = canvas.getContext('2d')
  surface.fillStyle = PAPER_INK.paper
  for (const { x, y } of pose.quad) surface.lineTo(x, y)
  surface.fill()
  return canvas
}
