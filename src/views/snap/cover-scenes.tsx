// Freely designed covers, and the editor that makes them.
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { DeskHome } from '../../book/shelf/desk-home.tsx'
import { PlannerEditor } from '../../book/shelf/editor/planner-editor.tsx'
import { setSingleWindow } from '../../bridge/single-window.ts'
import type { CoverOperation } from '../../core/cover/edit.ts'
import { photoFrames, type CoverTextureId, coverTextures } from '../../core/cover/materials.ts'
import type { CoverBook } from '../../core/cover/model.ts'
import {
  COVER_SIZE,
  COVER_TABS,
  coverGradients,
  coverLayoutIds,
  coverPatterns,
  textCards,
} from '../../core/cover/tables.ts'
import { coverText } from '../../core/cover/texts.ts'
import { MIN_WINDOW_SIZE } from '../../core/page/sizes.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { showCoverTab } from '../../paper/cover/editor/actions.ts'
import { CoverEditorHost, EmbeddedCoverEditor } from '../../paper/cover/editor/host.tsx'
import { paintCover } from '../../paper/cover/face/painter.ts'
import { CoverMiniature } from '../../paper/cover/face/still-cover.tsx'
import { CoverCropDialog } from '../../paper/cover/photo-picker/crop-dialog.tsx'
import { designedCover, sampleCover, sampleImage } from '../../paper/cover/sample-covers.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { beginCoverWriting, chooseCoverItem, startPhotoCrop } from '../../store/cover-editor/pending.ts'
import { startCoverEditing } from '../../store/cover-editor/run.ts'
import { storedLayers } from '../../store/cover-editor/steps.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { deviceStore } from '../../ui/state/device.ts'
import { runCommand } from '../commands/run.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press } from './steps.ts'
import { fillShelf } from './shelf-scenes.tsx'

const [wide, tall] = [
  { width: 1280, height: 860 },
  { width: 640, height: 1000 },
]
/**
 * The const assertion keeps the literal type true; without it the flag would widen to boolean.
 */
const optIn = (list: readonly SnapScene[]) => list.map((scene) => ({ ...scene, optIn: true as const }))

/**
 * In the first group the variant says what the editor is doing, and the two cover_free scenes have
 * none because they show the finished cover on a page. Only names ending in _touch get the look of
 * a single window.
 */
export const scenes = [
  ...drawnBy(
    EditorScene,
    optIn([
      ...inBothLanguages([
        { name: 'cover_editor', ...wide, variant: 'selected' },
        { name: 'cover_editor_tall', ...tall, variant: 'selected' },
        { name: 'cover_editor_small', ...MIN_WINDOW_SIZE.daily, variant: 'bg' },
        ...COVER_TABS.map((tab) => ({ name: `cover_editor_${tab}`, ...tall, variant: tab })),
      ]),
      { name: 'cover_editor_crop', ...wide, variant: 'crop' },
      { name: 'cover_editor_writing', ...wide, variant: 'writing' },
      { name: 'cover_editor_embedded', width: 760, height: 520, variant: 'embedded' },
      { name: 'cover_editor_phone_touch', width: 390, height: 800, variant: 'selected' },
      { name: 'cover_editor_sheet_touch', width: 390, height: 800, variant: 'sheet' },
      { name: 'cover_free_daily', ...COVER_SIZE },
      { name: 'cover_free_weekly', width: 2000, height: 1277, kind: 'weekly' },
    ]),
  ),
  ...drawnBy(
    SheetScene,
    optIn([
      { name: 'cover_backgrounds', width: 1880, height: 990, variant: 'backgrounds' },
      { name: 'cover_painted', width: 1880, height: 1450, variant: 'painted' },
      { name: 'cover_crop_dialog', width: 860, height: 760, variant: 'crop' },
    ]),
  ),
  ...drawnBy(
    ShelfScene,
    optIn([
      { name: 'cover_shelf', ...tall },
      ...inBothLanguages([{ name: 'cover_photo_row', width: 760, height: 820, variant: 'edit' }]),
    ]),
  ),
]

/**
 * Time for whatever is still moving or being painted after the content first appears. The delayed
 * tab press in EditorScene has to fit within it.
 */
const SETTLE_MS = 600

/** Answers whether `prepare` has run; the picture is taken a moment later. */
function usePrepared(prepare: () => unknown): boolean {
  // Stage 0 means still preparing, 1 means the content may be drawn, and 2 means it has settled
  // and the picture may be taken.
  const [stage, setStage] = useState(0)
  // Callers pass a new function on every render. Holding on to the first one keeps the effect from
  // running again, and preparing everything anew, each time the stage changes.
  const [once] = useState(() => prepare)
  useEffect(() => {
    // Wrapping the result lets prepare be plain or async. If its promise is rejected, the stage
    // stays at 0 and the scene never becomes ready.
    void Promise.resolve(once()).then(() => {
      setStage(1)
      setTimeout(() => setStage(2), SETTLE_MS)
    })
  }, [once])
  useSnapReady(stage === 2)
  return stage > 0
}

function EditorScene({ scene: { name, variant, kind = 'daily', width, height } }: { scene: SnapScene }) {
  // Nothing is drawn until this has run, so the editor first renders with the planner open and its
  // item chosen. The device size is set to that of the scene.
  const prepared = usePrepared(() => {
    setSingleWindow(name.endsWith('_touch'))
    deviceStore.setState({ stable: { width, height } })
    const { entry } = samplePlanner(currentLanguage())
    plannerStore.useMemoryBook(entry, { ...emptyPlannerData(), ext: sampleCover().ext })
    // Without a variant the page shows the cover as it is, and no editing is started.
    if (!variant) return
    startCoverEditing(entry.id, { embedded: variant === 'embedded' })
    // Reads the layers at the moment of the call, so it must be used after editing has started.
    // The sample cover has to contain both a photo and a text, as a missing one is not handled.
    const last = (wanted: string) => storedLayers().findLast((layer) => layer.kind === wanted)!
    // A variant named like a tab opens that tab. Any other variant selects a layer instead: the
    // last text for writing, the last photo for the rest.
    const tab = COVER_TABS.find((one) => one === variant)
    if (tab) showCoverTab(tab)
    else chooseCoverItem(last(variant === 'writing' ? 'text' : 'photo'))
    // The sheet's tabs do not exist yet at this point, because the editor is drawn only after this
    // function ends. The press waits 200 ms, well inside the 600 ms before the picture.
    if (variant === 'sheet') setTimeout(press('[role="tab"]', 1), 200)
    if (variant === 'crop') startPhotoCrop(last('photo').id)
    if (variant === 'writing') beginCoverWriting(last('text'))
  })
  if (!prepared) return null
  if (variant === 'embedded') return <EmbeddedCoverEditor width={width} height={height} />
  return variant ? <CoverEditorHost /> : <PageFace kind={kind} day={sampleDay} week={sampleDay} front="cover" />
}

/**
 * Textures come first, then patterns, then gradients. Layouts picks from this list by position, so
 * a new entry in any of the tables changes the backgrounds of those covers.
 */
const backgrounds = (): CoverOperation[] => [
  ...Object.keys(coverTextures).map((tx) => ({ setBg: { kind: 'tex', tx: tx as CoverTextureId, c: null } as const })),
  ...coverPatterns.map((pt) => ({ setBg: { kind: 'pattern', pt, c: 'F8CADB', ink: 'DE5C8A' } as const })),
  ...coverGradients.map(({ a, b, ang }) => ({ setBg: { kind: 'grad', a, b, ang, sh: 'lin' } as const })),
]

/** Every frame and every card. */
function framesAndCards(): CoverBook {
  // Three photos to a row, 390 apart, with rows 360 apart. Photo 4, for instance, stands in the
  // second row and second column, at x = 640 and y = 650.
  const place = (at: number) => ({ x: 250 + (at % 3) * 390, y: 290 + Math.floor(at / 3) * 360 })
  // The photos are addressed as L0, L1 and so on, which counts on layers being numbered in the
  // order they are added. They must therefore come before the texts, and each must be added before
  // its box and frame are set.
  return designedCover([
    { setBg: { kind: 'tex', tx: 'linen', c: null } },
    ...photoFrames.flatMap((fr, at): CoverOperation[] => [
      { addPhoto: { image: sampleImage(at) } },
      { setBox: { id: `L${at}`, box: { ...place(at), w: 310, h: 310 } } },
      { frame: { id: `L${at}`, fr, cap: 'Jeju, May' } },
    ]),
    ...textCards.map((card, at) => ({
      addText: {
        text: `${card} ${coverText('fontSample')}`,
        card,
        font: at % 2 ? 'serif' : 'clean',
        at: { x: 820, y: 900 + at * 140 },
      } as const,
    })),
    { addText: { text: coverText('vertical'), vt: true, card: 'mark', at: { x: 170, y: 1560 } } },
    { titleMove: { x: 740, y: 1600 } },
    { title: { card: 'tape', sub: 'one day, one page', r: -3, tag: 'no', no: 7 } },
  ])
}

/**
 * The table gives the number of photos for each layout by position, so a new layout needs its own
 * entry; without one, slice takes all five. The last of the seven gets four photos, images 6 to 9.
 * Backgrounds are spread out in steps of seven: layout 0 takes number 12, layout 3 takes 33 % 27 =
 * 6, and layout 6 takes 54 % 27 = 0.
 */
const layouts = (): CoverBook[] =>
  coverLayoutIds.map((template, at) =>
    designedCover(
      [
        ...[0, 1, 2, 3, 4]
          .slice(0, [1, 2, 2, 3, 4, 5, 4][at])
          .map((n) => ({ addPhoto: { image: sampleImage(n + at) } })),
        { template },
        backgrounds()[(at * 7 + 12) % 27]!,
      ],
      at,
    ),
  )

function SheetScene({ scene: { variant } }: { scene: SnapScene }) {
  // There is nothing to prepare, so the answer is ignored and the sheet is drawn at once. The call
  // is there for the settling time before the picture.
  usePrepared(() => {})
  // The initialiser designs the covers once, so their identity is stable and Painted does not
  // paint again on every render.
  const [books] = useState(() =>
    variant === 'backgrounds'
      ? backgrounds().map((bg) => designedCover([bg]))
      : [framesAndCards(), sampleCover(), layouts()[5]!, layouts()[6]!],
  )
  if (variant === 'crop')
    return (
      <CoverCropDialog
        photo={sampleImage(3)}
        start={{ x: 260, y: 90, s: 560 }}
        isNew
        busy={false}
        error=""
        onCancel={() => {}}
        onUse={() => {}}
      />
    )
  // The widths fill the 1880 pixels of the scene: four covers of 452 with gaps and padding take
  // 1854, and nine of 198 take 1878.
  const width = variant === 'painted' ? 452 : 198
  const sheet: ReactNode[] = books.map((book, at) => (
    <CoverMiniature key={at} {...{ book, width }} years="2026" period="2026. 3. 1. – 2026. 12. 31." grain />
  ))
  // The same four covers follow once more, drawn by the canvas painter. As four fill a row, each
  // painted cover stands right below its miniature and the two can be compared.
  if (variant === 'painted') sheet.push(...books.map((book, at) => <Painted key={`p${at}`} {...{ book, width }} />))
  return <div style={{ display: 'flex', flexWrap: 'wrap', gap: 10, padding: 8, background: '#888' }}>{sheet}</div>
}

function Painted({ book, width }: { book: CoverBook; width: number }) {
  const canvas = useRef<HTMLCanvasElement>(null)
  const scale = width / COVER_SIZE.width
  // The void drops whatever paintCover returns, since an effect may return nothing but a cleanup
  // function. Painting is not waited for here; the settling time of SheetScene has to cover it.
  useEffect(() => void paintCover(canvas.current!.getContext('2d')!, book, scale), [book, scale])
  return <canvas ref={canvas} width={width} height={COVER_SIZE.height * scale} />
}

function ShelfScene({ scene: { variant } }: { scene: SnapScene }) {
  // The shelf is filled before the cover faces are requested, because the ids come from the
  // library. Both are awaited, so the desk or the editor is first drawn with the faces already
  // made.
  const prepared = usePrepared(async () => {
    const photo = designedCover([{ setBg: { kind: 'image', image: sampleImage(3) } }])
    // One cover, then the seven layouts, then the photo cover make nine, matching the count passed
    // first. The edit variant puts the photo cover at the front as well.
    await fillShelf(
      9,
      [variant ? photo : sampleCover(), ...layouts(), photo].map(({ ext }) => ext),
    )
    setCommandRunner(runCommand)
    await runCommand('cover.faces', { ids: plannerStore.getState().library.books.map(({ id }) => id), w: 180 })
  })
  if (!prepared) return null
  if (!variant) return <DeskHome kind="daily" onNewPlanner={() => {}} />
  // Saving only answers that it went well and closing does nothing, so the editor can be shown
  // without changing the shelf.
  return (
    <PlannerEditor
      book={plannerStore.getState().activeBook()!}
      onSave={async () => ({ ok: true })}
      onClose={() => {}}
    />
  )
}
