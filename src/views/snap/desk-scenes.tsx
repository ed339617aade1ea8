// The desks: a sheet for each with day, dusk and evening on phone, tablet and tilt; their props; a week on a scene; the pane.
import { useEffect, useState } from 'react'
import { isDeskPending } from '../../book/desk/backdrop.ts'
import { paintDesk } from '../../book/desk/paint-desk.ts'
import { deskGlassCanvas, sceneSpriteFor } from '../../book/desk/tilt-pictures.ts'
import { rectXYWH, type Size } from '../../core/base/rect.ts'
import { deskBookRect, type DeskLayout } from '../../core/desk/layout.ts'
import { litVariablesOf } from '../../core/desk/light/shadow-css.ts'
import { tokenTime } from '../../core/desk/sun-clock.ts'
import { DESK_THEME_IDS, type DeskThemeId } from '../../core/desk/theme-ids.ts'
import { deskThemeById } from '../../core/desk/themes.ts'
import { tiltCamera } from '../../core/desk/tilt-camera.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { phoneDeskLayout } from '../../core/touch/desk-layouts.ts'
import { PhoneForm } from '../../devices/phone/phone-form.tsx'
import { TabletForm } from '../../devices/tablet/tablet-form.tsx'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageThumb } from '../../paper/page-thumb.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { SettingsSheetHost } from '../touch/settings/settings-sheet.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

const insets = { top: 0, right: 0, bottom: 0, left: 0 }
const phone = phoneDeskLayout({ width: 390, height: 700, insets, place: 'default' })
/**
 * The paper is centred on the desk: 305 pixels to its left and right, 45 above and 44 below.
 */
const tablet: DeskLayout = { width: 1000, height: 700, insets, paper: [rectXYWH(305, 45, 390, 611)], bars: [] }

/**
 * One picture on a sheet: a theme at a time of day `w`, on a layout. A flat desk leaves `tilted`
 * out altogether.
 */
interface Shot {
  readonly theme: DeskThemeId
  readonly w: number
  readonly layout: DeskLayout
  readonly tilted?: true
}

/**
 * The sheets by scene name. `scenes` takes the sizes from here and `DeskSheet` finds its shots by
 * the same name, so a sheet is added in this one place.
 */
const sheets: Readonly<Record<string, Size & { readonly shots: readonly Shot[] }>> = {
  ...Object.fromEntries(
    DESK_THEME_IDS.map((theme) => {
      // Phone, tablet and tilted tablet at one time of day, in the order in which they stand in a
      // row.
      const rowAt = (w: number) =>
        [{ layout: phone }, { layout: tablet }, { layout: tablet, tilted: true } as const].map((shot) => ({
          ...shot,
          theme,
          w,
        }))
      // The size has to match the shots exactly, because they are placed by wrapping: 390 + 1000 +
      // 1000 makes 2390 for a row, and three rows of 700 make 2100. A narrower sheet would push
      // the tilted tablet onto the next line.
      return [`desk_${theme}`, { width: 2390, height: 2100, shots: [0, 0.5, 1].flatMap(rowAt) }]
    }),
  ),
  desk_props: {
    width: 2000,
    height: 1400,
    shots: (['school', 'cafe', 'library', 'linen'] as const).map((theme) => ({ theme, w: 0, layout: tablet })),
  },
}

/**
 * Shared by the light and the dark scene, which differ by the ending of the name alone.
 */
const pane = { name: 'desk_pane', width: 390, height: 2250 }

export const scenes = [
  // Tracing three rooms takes a while: a sheet is drawn only when asked for.
  ...drawnBy(
    DeskSheet,
    Object.entries(sheets).map(([name, { width, height }]): SnapScene => ({
      name,
      width,
      height,
      ...(name !== 'desk_props' && { optIn: true }),
    })),
  ),
  ...drawnBy(DeskInUse, [
    { name: 'desk_week', width: 1180, height: 820 },
    { name: 'desk_phone', width: 390, height: 844 },
    ...inBothLanguages([pane]),
    { ...pane, name: 'desk_pane_dark' },
  ]),
]

/**
 * Puts the sample planner into the app's own store, since the device forms and the sheets read
 * from there. The mirror is published last, when both the book and the position are set.
 */
function openSample(): void {
  const { entry, data } = samplePlanner(currentLanguage())
  plannerStore.useMemoryBook(entry, data)
  navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay) })
  publishMirror()
}

function DeskInUse({ scene: { name } }: { scene: SnapScene }) {
  const [week, inPane] = [name === 'desk_week', name.startsWith('desk_pane')]
  // An initialiser runs during the first render, before the children are rendered, so they find
  // the device, the page kind and the planner in place from the start. In an effect they would
  // first be drawn with whatever the stores held before.
  useState(() => {
    // The name decides everything: `desk_week` is a dark tablet at the camp, and the rest are
    // phones at the school, dark only when the name ends in `_dark`.
    showAsDevice({
      device: week ? 'tablet' : 'phone',
      desk: week ? 'camp' : 'school',
      dark: week || name.endsWith('_dark'),
    })
    sharedStore.setState({ kind: week ? 'weekly' : 'daily' })
    openSample()
  })
  // The pane scenes open the settings at the desk, and the other two take no steps. The second
  // function tells when things have settled, which here is when no desk is still being prepared.
  useSceneSteps(
    () => (inPane ? [() => overlayStore.getState().openSettings('desk'), () => {}] : []),
    () => !isDeskPending(),
  )
  return (
    <FixedToday value={sampleDay}>
      <PaperViewContext value={plainPaper}>
        {inPane ? <SettingsSheetHost /> : week ? <TabletForm /> : <PhoneForm />}
      </PaperViewContext>
    </FixedToday>
  )
}

function DeskSheet({ scene }: { scene: SnapScene }) {
  const { shots } = sheets[scene.name]!
  const [painted, setPainted] = useState<readonly Painted[]>([])
  // State serves only to run this once, before the thumbnails below ask the store for the day.
  useState(openSample)
  // Paints one shot after another. The number of pictures so far is the index of the next shot,
  // and storing a picture changes the state and so starts this effect again. It ends when `shots`
  // has nothing at that index. A shot without a picture adds an empty object, so the count goes on
  // and the pictures stay in step with the shots.
  useEffect(() => {
    const next = shots[painted.length]
    if (next) void paint(next).then((done) => setPainted([...painted, done]))
  }, [shots, painted])
  useSnapReady(painted.length === shots.length)
  return (
    <FixedToday value={sampleDay}>
      <div style={{ display: 'flex', flexWrap: 'wrap' }}>
        {painted.map((pictures, at) => (
          <ShotView key={at} {...shots[at]!} {...pictures} />
        ))}
      </div>
    </FixedToday>
  )
}

/**
 * The finished pictures of one shot. Both may be absent, in which case the background colour and
 * the page are what is seen.
 */
interface Painted {
  readonly canvas?: HTMLCanvasElement | null | undefined
  readonly veil?: HTMLCanvasElement | null | undefined
}

/**
 * A flat desk is painted at the screen's pixel ratio, and a theme without a tile, or one for which
 * nothing comes back, gives an empty object. A tilted desk takes the other path and gives one
 * canvas that stands for the whole view.
 */
async function paint({ theme: id, w, layout, tilted }: Shot): Promise<Painted> {
  const theme = deskThemeById(id)
  if (!tilted) return (theme.tile && (await paintDesk(theme, w, layout, devicePixelRatio))) || {}
  const { book } = deskBookRect(layout)
  // The paper keeps the book's corner but has half its width and height, and `pageH` is halved
  // with it, so the camera and the pictures work from the same stage.
  const stage = {
    view: layout,
    paper: { ...book, width: book.width / 2, height: book.height / 2 },
    pageH: book.height / 2,
  }
  // The camera comes before the wish, because the wish needs the horizon and edge values that the
  // pose supplies.
  const pose = tiltCamera({ ...stage, p: 1 })
  const wish = { ...stage, pose, theme: id, w, hzY: pose.hzY, edgeY: pose.edgeY, dpr: 1 }
  const wash = deskGlassCanvas(wish)
  // The sprite is made from the wash. If there is none, the wash alone is shown.
  return { canvas: (await sceneSpriteFor(wash, wish)) ?? wash.canvas }
}

function ShotView({ theme, w, layout, tilted, canvas, veil }: Shot & Painted) {
  const { width, height } = layout
  const { book, pageH } = deskBookRect(layout)
  const boxShadow = litVariablesOf(theme, w, { book, pageH })['--qm-lit-page']
  // React cannot render a canvas that already exists, so a div takes it in through its ref. The
  // ref is a new function on each render and is therefore called again; replacing the children
  // keeps the canvas from being added twice, and the `?.` covers the call with null.
  const layer = (picture: Painted['canvas']) =>
    picture && <div ref={(host) => host?.replaceChildren(picture)} className="qm-desk-scene" />
  // The order in the markup is the order of the layers: canvas, page, veil. A tilted shot gets no
  // page on top, as a flat thumbnail would not fit a desk seen at an angle.
  return (
    <div style={{ position: 'relative', width, height, background: deskThemeById(theme)[tokenTime(w)].tokens.desk }}>
      {layer(canvas)}
      {!tilted && (
        <div style={{ position: 'absolute', left: book.x, top: book.y, boxShadow }}>
          <PageThumb eager store={plannerStore} day={sampleDay} width={book.width} />
        </div>
      )}
      {layer(veil)}
    </div>
  )
}
