// A free cover as pixels, for small books and the book on the desk. It is plainer than the face: no grain, holes, head line or halos.
import { lookupPackItem } from '../../../core/art/lookup.ts'
import { padArtwork } from '../../../core/art/pad-art.ts'
import { stickerArtOps } from '../../../core/art/sticker-art.ts'
import { insetRect, type Rect, rectXYWH } from '../../../core/base/rect.ts'
import { backgroundMarksUrl, gradientLine, groundOf } from '../../../core/cover/backgrounds.ts'
import { type LayerBox, radians } from '../../../core/cover/boxes.ts'
import { type CoverDecoration, coverDecorations } from '../../../core/cover/design.ts'
import { coverFrameGeometry } from '../../../core/cover/frames.ts'
import { type CoverImage, layerImageOf } from '../../../core/cover/images.ts'
import { COVER_FRAME, cropWindow, type LayerCrop } from '../../../core/cover/layer-crop.ts'
import type { Gradient, PhotoLayer, TextLayer } from '../../../core/cover/layer-records.ts'
import {
  backgroundImageOf,
  type CoverBook,
  coverLayers,
  type CoverModel,
  readCoverModel,
} from '../../../core/cover/model.ts'
import { coverCropBox, coverPhotoFrame } from '../../../core/cover/photo.ts'
import { COVER_SIZE, coverColours } from '../../../core/cover/tables.ts'
import { ALIGN_SHARE, titleCardLayout, verticalName, type VerticalGrid } from '../../../core/cover/title-layout.ts'
import { coverFaceLayout } from '../../../core/front/layout.ts'
import { FONT_STACKS, type HandFontId } from '../../../core/lettering/fonts.ts'
import { hexWithAlpha, PAPER_INK, paletteColour } from '../../../core/page/colours.ts'
import { cachedImage, paintArtOps } from '../../pads/art/painter.ts'
import { loadHandFontOnce } from '../../text/hand-font-loader.ts'
import { handOfPlanner } from '../../text/use-hand-font.ts'
import { CALM_STOPS, PHOTO_TAPE, photoTape, type Tape, tapeLook, textTape, titleTape, titleTapeLook } from '../tape.ts'
import { imageSource } from './image-source.ts'
import { type DrawnFont, fitCoverTitle, fontStyle, handFontsOf, padTextCardLayout } from './lettering.ts'
import { BARE_WINDOW, captionInk, captionSize } from './photo-layer.tsx'
import { markBars } from './text-layer.tsx'
import { TEXT_ALIGN } from './title-layer.tsx'

/**
 * Paints a free cover onto a canvas, in the units of COVER_SIZE under one scale. paintCover loads
 * the fonts, lays the paper and the background, then paints the layers from the lowest up, each
 * between its own save and restore. The painters share one surface and wait for pictures between
 * strokes, so they must run one after another. Sizes and line breaks come from the same layout
 * functions that the face uses, which keeps both alike. The surface may be offscreen, but Image
 * and document.fonts tie the work to the page's main thread.
 */
type Surface = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

interface Painting {
  readonly surface: Surface
  readonly book: CoverBook
  readonly model: CoverModel
  readonly hand: HandFontId
  /**
   * Surface pixels for each unit. The surface is already scaled by it; it is carried along for
   * setShadow, which has to apply it by hand.
   */
  readonly scale: number
}

/**
 * Handed to each font load in paintCover. The loads start together, so their waits overlap instead
 * of adding up.
 */
const FONT_WAIT_MS = 1500
const WHOLE = rectXYWH(0, 0, COVER_SIZE.width, COVER_SIZE.height)

/** Always upright; `scale` is the surface's pixels for each unit. False when a font or a sticker's art was not there: do not keep it. */
export async function paintCover(surface: Surface, book: CoverBook, scale: number): Promise<boolean> {
  const model = readCoverModel(book)
  const painting = { surface, book, model, scale, hand: handOfPlanner(book.ext) }
  const fonts = await Promise.all(handFontsOf(model, painting.hand).map((font) => loadHandFontOnce(font, FONT_WAIT_MS)))
  // One font that did not come makes the result false, yet painting goes on with whatever the
  // canvas falls back to.
  let complete = fonts.every(Boolean)
  surface.save()
  surface.scale(scale, scale)
  // Paper goes down first because a classic background covers only its own frame or band, and a
  // picture that fails to decode may leave nothing.
  fillRect(surface, WHOLE, PAPER_INK.paper)
  await paintBackground(painting)
  for (const layer of coverLayers(model, coverDecorations(book))) {
    // Layers move the origin, clip, and set shadows and alpha without undoing all of it. This pair
    // keeps that from reaching the next layer.
    surface.save()
    if (layer.kind === 'photo') await paintPhoto(painting, layer)
    else if (layer.kind === 'text') await paintText(painting, layer)
    else if (layer.kind === 'title') await paintTitle(painting)
    else complete = (await paintItem(painting, layer)) && complete
    surface.restore()
  }
  surface.restore()
  return complete
}

/** Null for what cannot be decoded. */
export async function decodedPicture(source: string | CoverImage | null): Promise<HTMLImageElement | null> {
  // Null in gives null out, so callers may pass a missing picture straight on.
  if (!source) return null
  const picture = new Image()
  picture.src = typeof source === 'string' ? source : await imageSource(source)
  return picture.decode().then(
    () => picture,
    () => null,
  )
}

function fillRect(
  surface: Surface,
  { x, y, width, height }: Rect,
  style: string | CanvasGradient | CanvasPattern,
  radius = 0,
): void {
  // The fill style stays set afterwards, so callers choose their text colour after their last
  // filled shape.
  surface.fillStyle = style
  surface.beginPath()
  surface.roundRect(x, y, width, height, radius)
  surface.fill()
}

function strokeRect(
  surface: Surface,
  { x, y, width, height }: Rect,
  colour: string,
  radius: number,
  thick: number,
): void {
  // The line is centred on the rectangle's edge: half its thickness falls outside.
  Object.assign(surface, { strokeStyle: colour, lineWidth: thick })
  surface.beginPath()
  surface.roundRect(x, y, width, height, radius)
  surface.stroke()
}

/** From here on places count from the box's top left corner. */
function enterBox(surface: Surface, { x, y, w, h, r }: LayerBox): void {
  // The order matters: go to the centre, turn, then step back by half the size. A box at 300, 200
  // of 100 by 40 without a turn has its corner at 250, 180.
  surface.translate(x, y)
  surface.rotate(radians(r))
  surface.translate(-w / 2, -h / 2)
}

/** A canvas does not scale its shadows. */
function setShadow({ surface, scale }: Painting, shadowColor = 'transparent', blur = 0, down = 0): void {
  // Called without a colour it switches the shadow off. At scale 0.5 a blur of 12 units becomes 6
  // pixels.
  Object.assign(surface, { shadowColor, shadowBlur: blur * scale, shadowOffsetY: down * scale })
}

/**
 * Takes the size before the font's own scale, which fontStyle applies. It also resets the baseline
 * to the middle, so a caller that wants another one sets it afterwards.
 */
function setFont(surface: Surface, font: DrawnFont, size: number, textAlign: CanvasTextAlign = 'center'): void {
  const { fontWeight, fontSize, fontFamily } = fontStyle(font, size)
  Object.assign(surface, { font: `${fontWeight} ${fontSize}px ${fontFamily}`, textAlign, textBaseline: 'middle' })
}

async function paintCropped(
  surface: Surface,
  image: CoverImage | null,
  frame: Omit<LayerBox, 'r'>,
  crop: LayerCrop,
  ground: string,
) {
  const picture = await decodedPicture(image)
  // A picture that is absent or cannot be decoded leaves a plain area in its place, so the frame
  // never shows a hole.
  if (!image || !picture) return fillRect(surface, rectXYWH(frame.x, frame.y, frame.w, frame.h), ground)
  const { x, y, s } = cropWindow(image, frame, crop)
  // The whole picture is drawn, shifted so that the crop meets the frame: x = 100, s = 0.5 and a
  // frame at 20 start it at -30. Nothing is clipped here; paintPhoto sets its clip beforehand.
  surface.drawImage(picture, frame.x - x * s, frame.y - y * s, image.w * s, image.h * s)
}

async function paintBackground({ surface, book, model: { background, concept } }: Painting): Promise<void> {
  const { accent, tint } = paletteColour(concept)
  const image = backgroundImageOf(book)
  if (background.kind === 'image')
    return paintCropped(surface, image, { x: 0, y: 0, ...COVER_FRAME }, background.crop, tint)
  if (background.kind === 'grad') return fillRect(surface, WHOLE, gradientOf(surface, background))
  if (background.kind !== 'classic') {
    // The plain ground is painted before the marks are fetched, so it stands even when they cannot
    // be decoded.
    fillRect(surface, WHOLE, `#${groundOf(background)}`)
    const marks = await decodedPicture(backgroundMarksUrl(background, COVER_SIZE))
    return void (marks && surface.drawImage(marks, 0, 0))
  }
  const { look } = background
  const frame = coverPhotoFrame('daily')
  // A pattern look is reduced to a flat tint in the photo's frame; its drawing is left to the
  // face.
  if (look.kind === 'pattern') return fillRect(surface, frame, tint)
  // A picture look without a picture falls back to the coloured band.
  if (look.kind === 'color' || !image) return fillRect(surface, coverFaceLayout('daily').band, accent)
  const picture = await decodedPicture(image)
  // Here the crop is a rectangle of the source picture with the frame's proportions, so drawImage
  // cuts and scales in one step and needs no clip.
  const { x, y, width, height } = coverCropBox(image.w, image.h, look.crop, frame.width / frame.height)
  if (picture) surface.drawImage(picture, x, y, width, height, frame.x, frame.y, frame.width, frame.height)
}

function gradientOf(surface: Surface, { a, b, ang, sh }: Gradient): CanvasGradient {
  // The radial form starts at the centre and reaches exactly to the corners: on a page of 300 by
  // 400 the radius is 250, from half sides of 150 and 200.
  const [x, y] = [COVER_SIZE.width / 2, COVER_SIZE.height / 2]
  const gradient =
    sh === 'rad'
      ? surface.createRadialGradient(x, y, 0, x, y, Math.hypot(x, y))
      : surface.createLinearGradient(...gradientLine(ang, COVER_SIZE))
  gradient.addColorStop(0, `#${a}`)
  gradient.addColorStop(1, `#${b}`)
  return gradient
}

async function paintPhoto(painting: Painting, { img, box, crop, fr, fc, cap }: PhotoLayer): Promise<void> {
  // An empty slot is an editing aid and has no place in the finished picture.
  if (!img) return
  const { surface, book, model, hand } = painting
  const { photo, radius, mask, caption, tapes } = coverFrameGeometry(fr, box.w, box.h)
  enterBox(surface, box)
  setShadow(painting, 'rgba(40, 34, 28, 0.22)', 12, 5)
  // Only a frame wider than its photo is filled, and only that fill casts the shadow. A photo
  // without such a margin is painted without one.
  if (photo.w < box.w) fillRect(surface, rectXYWH(0, 0, box.w, box.h), `#${fc}`)
  // Switched off before the picture, which would otherwise cast a second shadow onto its own
  // frame.
  setShadow(painting)
  // The clip must end before the caption and the tapes, which lie outside the opening. Only a
  // restore can lift a clip.
  surface.save()
  surface.beginPath()
  surface.roundRect(
    photo.x,
    photo.y,
    photo.w,
    photo.h,
    mask === 'ellipse' ? { x: photo.w / 2, y: photo.h / 2 } : radius,
  )
  surface.clip()
  await paintCropped(surface, layerImageOf(book, img), photo, crop, BARE_WINDOW)
  surface.restore()
  if (caption && cap) {
    const font = model.title.font ?? hand
    // The caption is measured at its full size and shrunk in proportion: 400 wide in a room of 300
    // turns size 40 into 30.
    setFont(surface, font, captionSize(cap, caption.size, photo.w, font))
    // The baseline is set after setFont, which has just put it in the middle, because the frame
    // geometry gives the caption's true baseline.
    Object.assign(surface, { fillStyle: captionInk(fc), textBaseline: 'alphabetic' })
    surface.fillText(cap, caption.x, caption.baseline)
  }
  // The tapes' boxes count from the photo's corner, so they turn along with the photo. Each has
  // its own save because enterBox adds to the current transform.
  for (const tape of tapes ?? []) {
    surface.save()
    enterBox(surface, tape)
    await paintTape(surface, rectXYWH(0, 0, tape.w, tape.h), photoTape(tape.w), [PHOTO_TAPE])
    surface.restore()
  }
}

async function paintTape(surface: Surface, rect: Rect, tape: Tape, under?: readonly string[]): Promise<void> {
  const { url, colours } = tapeLook(tape)
  // Colours passed as under replace the tape's own; paintPhoto does this with PHOTO_TAPE.
  for (const colour of under ?? colours) fillRect(surface, rect, colour)
  const tile = await decodedPicture(url)
  const print = tile && surface.createPattern(tile, 'repeat')
  // A pattern is anchored to the origin, not to the shape it fills. The shift starts the print at
  // the tape's corner, wherever the tape lies.
  print?.setTransform(new DOMMatrix().translate(rect.x, rect.y))
  if (print) fillRect(surface, rect, print)
  // A tape with its own under colours ends here and gets no calming gradient.
  if (under) return
  const upright = rect.height > rect.width
  // The gradient follows the longer side: a tape of 40 by 200 runs from top to bottom, one of 200
  // by 40 from left to right. A square counts as lying.
  const end = [rect.x + (upright ? 0 : rect.width), rect.y + (upright ? rect.height : 0)] as const
  const calm = surface.createLinearGradient(rect.x, rect.y, ...end)
  for (const [offset, colour] of CALM_STOPS) calm.addColorStop(offset, colour)
  fillRect(surface, rect, calm)
}

function paintGrid(surface: Surface, { glyphs, cell }: VerticalGrid, left: number, top: number, font: DrawnFont): void {
  // Glyph places are centres, which suits setFont's default of centred text on a middle baseline.
  setFont(surface, font, cell)
  for (const { g, x, y } of glyphs) surface.fillText(g, left + x, top + y)
}

async function paintText({ surface, model, hand }: Painting, layer: TextLayer): Promise<void> {
  const { fs, card, col } = layer
  const layout = padTextCardLayout(layer, hand)
  const { box, cardRect, font, padX, padY, pitch, lines, vertical } = layout
  const { accent, tint } = paletteColour(model.concept)
  enterBox(surface, box)
  if (card === 'label') {
    fillRect(surface, cardRect, PAPER_INK.paper, 0.18 * fs)
    // The outline grows with the type but never gets thinner than 1.2 units: size 60 gives 1.5,
    // size 40 would give 1 and is raised.
    strokeRect(surface, cardRect, hexWithAlpha(accent, 0.45), 0.18 * fs, Math.max(1.2, 0.025 * fs))
  }
  if (card === 'tape') await paintTape(surface, cardRect, textTape(accent, fs))
  if (card === 'mark') for (const bar of markBars(layout)) fillRect(surface, bar, hexWithAlpha(tint, 0.85))
  // Set after the card, whose shapes have overwritten the fill style.
  surface.fillStyle = `#${col}`
  // Left for every alignment, because the layout has already worked the alignment into each line's
  // x.
  setFont(surface, font, fs, 'left')
  // The layout gives the top of each line, while the baseline is in the middle, hence half a pitch
  // more. On a label at size 50 the pitch is 64 and the padding 13, so the first line sits at 45
  // and the second at 109.
  for (const { text, x, y } of lines) surface.fillText(text, x, y + pitch / 2)
  // A vertical text has an empty list of lines, so just one of the two ways paints.
  if (vertical) paintGrid(surface, vertical, padX, padY, font)
}

async function paintTitle(painting: Painting): Promise<void> {
  const { surface, model, hand } = painting
  const { title, name } = model
  const { centre, card, nameBox, subAt, subSize } = titleCardLayout(title)
  // The measures of the card are given for a title of size 100: at size 50, g is 0.5 and the ring
  // lies 5.6 units inside the edge.
  const [g, font] = [title.size / 100, title.font ?? hand]
  surface.translate(centre.x, centre.y)
  surface.rotate(radians(title.r))
  // Stepping back to the old origin turns the title about its centre while its places still count
  // from the page's corner, unlike after enterBox.
  surface.translate(-centre.x, -centre.y)
  if (title.card === 'label') {
    const ring = insetRect(card, 11.2 * g, 11.2 * g, 11.2 * g, 11.2 * g)
    fillRect(surface, card, PAPER_INK.paper, 16 * g)
    strokeRect(surface, ring, hexWithAlpha(paletteColour(model.concept).accent, 0.55), 10.8 * g, 1.6 * g)
  } else if (title.card === 'tape')
    await paintTape(surface, titleTape(card, g, title.vt), titleTapeLook(paletteColour(model.concept).accent, g))
  else setShadow(painting, hexWithAlpha(PAPER_INK.paper, 0.9), 14 * g)
  surface.fillStyle = `#${title.col}`
  if (title.vt) {
    const { grid, x, y } = verticalName(name, title)
    // A vertical name ends the painting here, so the line under the name belongs to horizontal
    // titles only.
    return paintGrid(surface, grid, x, y, font)
  }
  const { size, lines, height } = fitCoverTitle(name, title, hand)
  const [x, pitch] = [nameBox.x + nameBox.width * ALIGN_SHARE[title.al], fontStyle(font, size).fontSize]
  setFont(surface, font, size, TEXT_ALIGN[title.al])
  // The lines are centred in the room: a single line sits at its middle, two lines half a pitch
  // above and below it.
  lines.forEach((line, at) => surface.fillText(line, x, nameBox.y + height / 2 + (at - (lines.length - 1) / 2) * pitch))
  if (!title.sub) return
  // The glow was meant for the name; the smaller line is painted without it.
  setShadow(painting)
  setFont(surface, font, subSize, TEXT_ALIGN[title.al])
  Object.assign(surface, { textBaseline: 'alphabetic', globalAlpha: 0.78 })
  // The last argument makes the canvas squeeze a long line into the width of the name instead of
  // running past it.
  surface.fillText(title.sub, x, subAt, nameBox.width)
}

/** Answers whether its art was there. */
async function paintItem(
  painting: Painting,
  { kind, x, y, r, s, k, look, sz, fold }: CoverDecoration,
): Promise<boolean> {
  const { surface } = painting
  surface.translate(x, y)
  if (kind === 'pad') {
    const { ops } = padArtwork({ look, sz, k: 1, fold })
    // The pictures are decoded before the ops are painted, because paintArtOps runs through in one
    // go and does not wait.
    const pictures = await Promise.all(ops.flatMap((op) => (op.op === 'image' ? [decodedPicture(op.url)] : [])))
    const drawn = ops.every((op) => op.op !== 'image' || cachedImage(op.url))
    paintArtOps(surface, ops)
    // An unknown look counts as incomplete even when all that was drawn for it is there.
    return drawn && pictures.every(Boolean) && lookupPackItem(look, 'pad') !== null
  }
  const { known, ops, image, label, w, h } = stickerArtOps({
    k,
    s,
    scale: 1,
    accent: coverColours(painting.model.concept).accent,
  })
  surface.rotate(radians(r))
  paintArtOps(surface, ops)
  const picture = await decodedPicture(image ?? null)
  if (picture) surface.drawImage(picture, -w / 2, -h / 2, w, h)
  if (label) {
    const font = `${label.weight} ${label.size}px ${FONT_STACKS.ui}`
    // Loads the face for just the letters of this label. A failure is swallowed: the label then
    // appears in a fallback font and does not affect the answer.
    await document.fonts.load(font, label.s).catch(() => [])
    Object.assign(surface, { font, fillStyle: `#${label.color}`, textAlign: 'center', textBaseline: 'middle' })
    surface.fillText(label.s, label.x, label.y)
  }
  // A sticker without a picture needs only to be known; one with a picture also needs it decoded.
  return known && (!image || picture !== null)
}
