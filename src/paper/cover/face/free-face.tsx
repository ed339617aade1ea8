// A freely designed cover: its background over the whole page, and on it the upright design.
import { useLayoutEffect, useMemo, useState } from 'react'
import { rectXYWH } from '../../../core/base/rect.ts'
import { fitPortrait } from '../../../core/cover/boxes.ts'
import { coverDecorations } from '../../../core/cover/design.ts'
import { layerImageOf } from '../../../core/cover/images.ts'
import { coverLayers, type CoverModel, readCoverModel } from '../../../core/cover/model.ts'
import { COVER_SIZE } from '../../../core/cover/tables.ts'
import { daysCrossPhoto } from '../../../core/cover/free-place.ts'
import { periodRoom } from '../../../core/cover/title-layout.ts'
import { groundUnder } from '../../../core/cover/under-words.ts'
import type { HandFontId } from '../../../core/lettering/fonts.ts'
import { PAPER_INK } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { holdPicturesFor } from '../../../ui/first-need.tsx'
import { PageDrawing } from '../../frame/page-drawing.tsx'
import { PaperHoles } from '../../frame/paper-sheet.tsx'
import { CoverZOrderContext } from '../../pads/cover/z-order.ts'
import { useFontsVersion } from '../../text/canvas-measurers.ts'
import { isHandFontLoaded, loadHandFontOnce } from '../../text/hand-font-loader.ts'
import { useHandFontId } from '../../text/use-hand-font.ts'
import { CoverHead, printedPlaces } from '../cover-head.tsx'
import { BackgroundPlane } from './background.tsx'
import type { CoverFaceProps } from './cover-face.tsx'
import { usePrintInks } from './print-inks.ts'
import type { FaceLook } from './layer-parts.tsx'
import { handFontsOf } from './lettering.ts'
import { CoverPhotoLayer } from './photo-layer.tsx'
import { CoverTextLayer } from './text-layer.tsx'
import { CoverTitleLayer } from './title-layer.tsx'

/**
 * Draws one face of a freely designed cover as stacked planes: background, upright portrait with
 * its layers, head line and, outside print, the holes. The book is read into a model once per
 * render, and the model feeds the layers, the stacking order and the grounds from which the inks
 * are chosen. Layers are placed in the portrait's own units, which one scale and offset carry onto
 * the page. Everything else that the layers share travels in one memoised look, and useCoverFonts
 * puts a number in it that changes as fonts come. The portrait isolates its stacking, so a layer's
 * level counts only against its neighbours there.
 */
export function FreeFace(props: CoverFaceProps) {
  // Grain follows printing unless the caller sets it: with neither given it is on, with printing
  // alone it is off.
  const { kind, book, years, period, printing = false, grain = !printing, paper, children } = props
  // Empty slots show while editing by default. A caller that passes false hides them there too,
  // since CoverPhotoLayer then draws nothing for a slot without a photo.
  const { editing = false, showEmpty = editing } = props
  const model = readCoverModel(book)
  const { name, background, title, lay } = model
  const concept = book.cover
  const hand = useHandFontId()
  const fonts = useCoverFonts(model, hand)
  // A new look draws every layer again, and so does a font that has come.
  const look = useMemo<FaceLook>(
    () => ({ concept, hand, printing, grain, editing, showEmpty, fonts }),
    [concept, hand, printing, grain, editing, showEmpty, fonts],
  )
  // The order is kept as a string because strings compare by value. The mapped array is new at
  // each render and would defeat the memo below.
  const order = JSON.stringify(coverLayers(model, coverDecorations(book)).map(({ id }) => id))
  // Levels start at 1 in the order of coverLayers, so ids a, b give a = 1 and b = 2. The map stays
  // the same object while the order does, which spares the readers of CoverZOrderContext a
  // needless render.
  const levels = useMemo(() => new Map((JSON.parse(order) as string[]).map((id, at) => [id, at + 1])), [order])
  const size = PAGE_DESIGN_SIZE[kind]
  const { s, dx, dy } = fitPortrait(size)
  // Null without dates or with the title switched off; then no ground is looked up for them.
  const days = period && !title.off ? periodRoom(title) : null
  const places = printedPlaces(kind)
  // The inks come back in the order in which the grounds go in. Head and mark are passed as page
  // places, but the dates' room is in portrait units and needs the portrait's own shift: with s =
  // 0.5, dx = 100 and x = 60 it starts at 130.
  const [headInk, markInk, daysInk] = usePrintInks([
    groundUnder(book, size, places.head),
    groundUnder(book, size, places.mark),
    days && groundUnder(book, size, rectXYWH(dx + s * days.x, dy + s * days.y, s * days.width, s * days.height)),
  ])
  // Only a classic background on a daily face hands its kind to the title layer; every other
  // pairing gives null.
  const onBand = background.kind === 'classic' && kind === 'daily' ? background.look.kind : null
  return (
    <div
      data-cover-face={kind}
      data-cover-mode="free"
      style={{
        position: 'absolute',
        left: 0,
        top: 0,
        ...size,
        overflow: 'clip',
        isolation: 'isolate',
        pointerEvents: 'none',
      }}
    >
      <BackgroundPlane {...{ kind, book, background, look }} />
      <div
        data-cover-portrait=""
        {...(paper && !printing && { 'data-cover-paper': '', 'data-cover-face': 'daily' })}
        style={{
          position: 'absolute',
          left: dx,
          top: dy,
          ...COVER_SIZE,
          scale: s,
          transformOrigin: '0 0',
          isolation: 'isolate',
        }}
      >
        {model.photos.map((photo) => (
          <CoverPhotoLayer
            key={photo.id}
            stored={photo}
            image={layerImageOf(book, photo.img)}
            font={title.font}
            level={levels.get(photo.id)}
            look={look}
          />
        ))}
        {model.texts.map((text) => (
          <CoverTextLayer key={text.id} stored={text} level={levels.get(text.id)} look={look} />
        ))}
        {!title.off && (
          <CoverTitleLayer
            stored={title}
            level={levels.get(title.id)}
            art={onBand}
            {...{ name, years, look }}
            period={daysCrossPhoto(title, model.photos) ? undefined : period}
            dark={daysInk!.fill === PAPER_INK.paper}
            onPicture={daysInk!.onPicture}
          />
        )}
        <CoverZOrderContext value={levels}>{children}</CoverZOrderContext>
      </div>
      <PageDrawing>
        <CoverHead kind={kind} years={years} head={lay.head} mark={lay.mark} ink={headInk} markInk={markInk} />
      </PageDrawing>
      {!printing && <PaperHoles kind={kind} halo />}
    </div>
  )
}

/** Changes when a font has come. Pictures of the page wait for the handwritings that the cover names. */
function useCoverFonts(model: CoverModel, hand: HandFontId): number {
  const [arrived, setArrived] = useState(0)
  // Joined to a string so that the effect compares names, not a fresh array. It is empty once all
  // the fonts are loaded.
  const lacking = handFontsOf(model, hand)
    .filter((font) => !isHandFontLoaded(font))
    .join()
  // A layout effect runs before the browser paints, so the hold is in place before this render can
  // be seen.
  useLayoutEffect(() => {
    if (!lacking) return
    const loads = (lacking.split(',') as HandFontId[]).map((font) => loadHandFontOnce(font))
    // One count for the whole batch means one more render, not one for each font. If a font is
    // still lacking afterwards, the string is unchanged and the effect does not run again.
    holdPicturesFor(Promise.all(loads).then(() => setArrived((count) => count + 1)))
  }, [lacking])
  // A step in either count changes the sum, and with it the look that the memoised layers compare.
  return arrived + useFontsVersion()
}
