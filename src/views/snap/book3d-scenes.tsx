// The open 3D book from its fixed viewpoints, as a model and built from its measures, and under the light of every desk.
import { useEffect, useMemo, useRef, useState } from 'react'
import { bakedLightSetFor } from '../../book/book3d/baked-light.ts'
import { paintedCanvas } from '../../book/book3d/canvases.ts'
import { captureCoverPicture } from '../../book/book3d/cover-pictures.tsx'
import { capturePagePictures } from '../../book/book3d/page-pictures.ts'
import { Book3DRenderer } from '../../book/book3d/scene/book-renderer.ts'
import type { GoldenView } from '../../book/book3d/scene/cameras.ts'
import { BAKED_LIGHT_VALUES } from '../../core/book3d/baked-values.ts'
import { bookSides } from '../../core/book3d/bodies.ts'
import { layoutParts, layoutSizeCm } from '../../core/book3d/layouts.ts'
import { lightSetFor } from '../../core/book3d/light-sets.ts'
import { BOOK3D_SPEC } from '../../core/book3d/measures.ts'
import type { DeskTime } from '../../core/desk/themes.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PageFrameContext } from '../../paper/frame/page-context.ts'
import { pagesDrawn } from '../../paper/picture/drawn.ts'
import { samplePlanner } from '../../paper/sample-planner.ts'
import { BOOK3D_KEY } from '../../store/device/book3d-flag.ts'
import { storeText } from '../../store/device/device-choice.ts'
import { SamplePage } from './page-scene.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

const DESK = '#E7E3DB'
const PX_PER_CM = 40
const askew = { elevation: 38, azimuth: 22, fovY: 30 }

/**
 * The golden views come in as the very objects of the spec, not copies, and drawBook relies on
 * that when it compares with ===. Only the first hyphen of an id becomes an underscore, because
 * replace with a string pattern stops after one match. The keys become scene variants, so they
 * must stay distinct.
 */
const views: Readonly<Record<string, GoldenView>> = {
  ...Object.fromEntries(BOOK3D_SPEC.goldenViews.map((view) => [view.id.replace('-', '_'), view])),
  weekly: { ...askew, layout: 'weekly', distanceCm: 46, size: [1600, 1200] },
  weekly_spread: { ...askew, layout: 'weeklySpread', distanceCm: 62, size: [1600, 1200] },
  lights: { ...askew, layout: 'daily', distanceCm: 54, size: [480, 360] },
}

/**
 * The picture of the lights is a grid of four by four tiles, 4 × 480 = 1920 wide and 4 × 360 =
 * 1440 high. That is room for sixteen light sets; a seventeenth would be drawn below the canvas
 * edge.
 */
const all = Object.entries(views).map(([variant, { size, layout }]): SnapScene => {
  const across = variant === 'lights' ? 4 : 1
  return {
    name: `book3d_${variant}`,
    variant,
    kind: layoutParts(layout).kind,
    width: across * size[0],
    height: across * size[1],
  }
})

/**
 * The slice picks the golden views because they are spread into the views first and Object.entries
 * keeps that order. A view put before them would shift which scenes get a procedural twin. The
 * twin keeps its variant, and only the ending of its name tells drawBook to leave the model out.
 */
export const scenes = drawnBy(BookScene, [
  ...all,
  ...all.slice(0, BOOK3D_SPEC.goldenViews.length).map((scene) => ({ ...scene, name: `${scene.name}_procedural` })),
])

function BookScene({ scene }: { scene: SnapScene }) {
  const view = views[scene.variant!]!
  // The page is laid out at 40 pixels to the centimetre, so a page 10 cm wide gets 400 pixels. The
  // memo keeps the context value the same object when the drawn state changes.
  const room = useMemo(() => {
    const [width, height] = layoutParts(view.layout).page.pageCm
    return { x: 0, y: 0, width: width * PX_PER_CM, height: height * PX_PER_CM }
  }, [view])
  const sheet = useRef<HTMLCanvasElement>(null)
  const [drawn, setDrawn] = useState(false)
  // The sample page is mounted in the same commit as the canvas, so drawBook finds it in the
  // document. If drawing fails, the error goes to the console and the drawn state stays false.
  useEffect(() => {
    drawBook(sheet.current!, view, scene).then(() => setDrawn(true), console.error)
  }, [view, scene])
  useSnapReady(drawn)
  // The page has to be really in the document, because its picture is taken from there. The fixed
  // canvas comes after it and lies over it.
  return (
    <>
      <PageFrameContext value={room}>
        <SamplePage scene={{ name: '', width: room.width, height: room.height, kind: scene.kind ?? 'daily' }} />
      </PageFrameContext>
      <canvas
        ref={sheet}
        width={scene.width}
        height={scene.height}
        style={{ position: 'fixed', inset: 0, background: DESK }}
      />
    </>
  )
}

async function drawBook(sheet: HTMLCanvasElement, view: GoldenView, { name, variant }: SnapScene): Promise<void> {
  storeText(BOOK3D_KEY, 'on')
  const source = name.endsWith('_procedural') ? 'procedural' : 'model'
  const renderer = new Book3DRenderer({ noModel: source === 'procedural' })
  renderer.setGolden(view)
  renderer.setPage(await writtenPaper(view))
  const { entry, data } = samplePlanner('ko')
  const cover = await captureCoverPicture(entry, data)
  // Only the weekly and weekly_spread views are given the sample cover. The golden views are
  // recognised by identity, so copying a view while building the table would give it a cover too.
  if (variant !== 'lights' && !BOOK3D_SPEC.goldenViews.some((golden) => golden === view))
    renderer.setCover(cover?.canvas ?? null, cover?.edge ?? null)
  // The source is compared only after the renderer is ready and warmed. Without the check, a model
  // that failed to load could pass for a picture of the model while showing the procedural book.
  await renderer.ready
  if (!(await renderer.warm()) || renderer.source !== source)
    throw new Error(`${name} shows the ${renderer.source} book`)

  const surface = sheet.getContext('2d')!
  const [width, height] = view.size
  // Outside the lights scene the list holds a single null, which gives one pass at the top left
  // with no light set. Otherwise tile 5, for example, lands at x = 1 × 480 and y = 1 × 360.
  for (const [at, set] of (variant === 'lights' ? Object.keys(BAKED_LIGHT_VALUES) : [null]).entries()) {
    const [x, y] = [(at % 4) * width, Math.floor(at / 4) * height]
    if (set) {
      // The key is cut at its hyphen into theme and time, and only the first two pieces are used,
      // so a theme name must not contain a hyphen itself.
      const [theme, time] = set.split('-') as [string, DeskTime]
      renderer.setLightSet(lightSetFor(theme, time))
      renderer.setBakedLight(await bakedLightSetFor(view.layout, theme, time))
      surface.font = '16px sans-serif'
      surface.fillText(set, x + 12, y + 26)
    }
    // All passes share the one stage canvas, so each picture is copied to the sheet before the
    // next pass renders over it.
    renderer.render()
    surface.drawImage(renderer.stage.canvas, x, y)
  }
  renderer.dispose()
}

/** A spread shows the one page on both sides. */
async function writtenPaper({ layout }: GoldenView): Promise<HTMLCanvasElement> {
  await pagesDrawn(document.body)
  const element = document.querySelector<HTMLElement>('[data-page-kind]')!
  const page = (await capturePagePictures(element.getBoundingClientRect(), [element], 1))!
  const [width, height] = layoutSizeCm(layout).map((length) => 2 * PX_PER_CM * length) as [number, number]
  return paintedCanvas(width, height, (surface) => {
    // The picture bounds are fractions of the whole layout, and near and far count up from the
    // bottom edge while canvas rows count down from the top. With far at 0.75 the page therefore
    // starts at a quarter of the height, and its own height is far minus near.
    for (const [left, near, right, far] of bookSides(layout).map(({ picture }) => picture))
      surface.drawImage(page, left * width, (1 - far) * height, (right - left) * width, (far - near) * height)
  })
}
