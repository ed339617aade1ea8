// The paper of phone and tablet on its way onto the desk: as a 3D book, and flat as on a weak device.
import { useEffect, useState } from 'react'
import { bookHost } from '../../book/book3d/host.ts'
import { shelf3d } from '../../book/book3d/shelf3d.ts'
import { deskTiltUi } from '../../book/desk/tilt-ui.ts'
import { deskTilt } from '../../book/desk/tilt.ts'
import type { PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PhoneForm } from '../../devices/phone/phone-form.tsx'
import { TabletForm } from '../../devices/tablet/tablet-form.tsx'
import { DeskShelf } from '../../devices/touch/desk/desk-shelf.tsx'
import { sampleCover } from '../../paper/cover/sample-covers.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { BOOK3D_KEY } from '../../store/device/book3d-flag.ts'
import { setDeskTheme } from '../../store/device/desk.ts'
import { storeText } from '../../store/device/device-choice.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { weekOf } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { drawnBy } from './scenes.ts'
import { fillShelf } from './shelf-scenes.tsx'
import { useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * Draws the phone and tablet forms at a set point of the tilt from paper to desk, where p runs up
 * to 1 for fully tilted. The device, the 3D switch, the theme and either a planner or a filled
 * shelf are put in place first, and the form mounts after that. Two steps then bring the paper to
 * its smallest and tilt it to p. The picture has to wait until book, backdrop and tilt agree with
 * the entry.
 */
interface Shown {
  readonly width: number
  readonly height: number
  readonly p: number
  readonly kind?: PageKind
  readonly front?: 'cover'
  readonly flat?: true
  readonly dark?: true
  readonly theme?: string
  /** So many planners stand on the shelf. */
  readonly books?: number
}

const phone = { width: 390, height: 844 }
const upright = { width: 820, height: 1180 }
const lying = { width: 1180, height: 820 }

/**
 * Makes four entries per form, such as phone_15 with p 0.15. The last one divides to exactly 1,
 * which the comparisons with 1 further down rely on.
 */
const onTheWay = (name: string, size: typeof phone) =>
  Object.fromEntries([3, 15, 50, 100].map((percent) => [`${name}_${percent}`, { ...size, p: percent / 100 }]))

/**
 * The later entries name their p themselves. For the lying phone the two sides are swapped, giving
 * 844 by 390.
 */
const shown: Readonly<Record<string, Shown>> = {
  ...onTheWay('phone', phone),
  ...onTheWay('tablet', lying),
  phone_week: { ...phone, p: 1, kind: 'weekly' },
  phone_evening: { ...phone, p: 1, dark: true, theme: 'cafe' },
  tablet_day: { ...upright, p: 1, theme: 'school' },
  tablet_weeks: { ...upright, p: 1, kind: 'weekly' },
  tablet_cover: { ...lying, p: 1, front: 'cover' },
  shelf_3d: { ...lying, p: 1, books: 3 },
  shelf_3d_phone: { ...phone, p: 1, books: 4 },
  shelf_3d_lying: { width: phone.height, height: phone.width, p: 1, books: 3 },
  shelf_3d_weeks: { ...upright, p: 1, books: 2, kind: 'weekly', dark: true },
  flat: { ...lying, p: 1, flat: true },
}

/**
 * Keys that begin with "shelf" are used as names unchanged, while the others get a prefix: "flat"
 * becomes tilt_flat.
 */
export const scenes = drawnBy(
  Tilted,
  Object.entries(shown).map(([variant, { width, height }]) => ({
    name: variant.startsWith('shelf') ? variant : `tilt_${variant}`,
    variant,
    width,
    height,
  })),
)

/**
 * Compares the shorter side, so a phone lying at 844 by 390 still counts as one. A phone entry of
 * another width would be drawn as a tablet.
 */
const isPhone = ({ width, height }: Shown) => Math.min(width, height) === phone.width

async function openSample(state: Shown): Promise<void> {
  const { kind = 'daily', front = null, flat, dark = false, theme = 'default' } = state
  showAsDevice({ device: isPhone(state) ? 'phone' : 'tablet', insets: { top: 24, bottom: 20 }, dark })
  // Stored before the form mounts, and written both ways, so that a value left by an earlier scene
  // does not carry over.
  storeText(BOOK3D_KEY, flat ? 'off' : 'on')
  // Must follow showAsDevice, which sets the desk to its own default theme; the other way round
  // the entry's theme would be lost.
  setDeskTheme({ theme, eveningLight: false })
  const { entry, data } = samplePlanner(currentLanguage())
  // With books the shelf takes the place of the single sample planner, and the position is not set
  // below either. The third item of the list carries the sample cover.
  if (state.books) await fillShelf(state.books, [{}, {}, sampleCover().ext])
  else plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind })
  if (!state.books) navStore.getState().set({ day: sampleDay, week: weekOf(sampleDay), front })
  publishMirror()
}

/**
 * The pinch is let go only at full tilt, where the paper comes to rest. At 0.5, say, it stays
 * held, as a picture on the way needs.
 */
function tiltTo(p: number): void {
  deskTilt.pinchTilt(p)
  if (p === 1) deskTilt.pinchRelease(0)
}

/** On a busy machine room and desk take longer than a scene may: their plain colours will do then. */
function hasBackdrop(theme: string | undefined): boolean {
  // Without a theme no canvas is asked for, and the scene of the tilt alone decides.
  const hasDesk = !theme || document.querySelector('.fw-world canvas') !== null
  // The clock counts from the start of the page, not of this scene: past 40 seconds the backdrop
  // is accepted in whatever state it is.
  return (hasDesk && deskTiltUi.getState().scene?.final === true) || performance.now() > 40_000
}

function isDrawn({ p, flat, books, theme }: Shown): boolean {
  const { book } = bookHost
  // A warm book from another source would give a wrong picture, so this stops the scene with an
  // error instead of waiting.
  if (book?.warm && book.renderer.source !== 'model') throw new Error('the book is not its model')
  if (books && !shelf3d.shown) return false
  // A flat entry needs no warm book. The tilt must be at rest for p 1 and not at rest for any
  // other p, matching how tiltTo lets go.
  return (flat || book?.warm === true) && hasBackdrop(theme) && deskTilt.resting === (p === 1)
}

function Tilted({ scene }: { scene: SnapScene }) {
  const state = shown[scene.variant!]!
  const [opened, setOpened] = useState(false)
  // The entry comes from the fixed table, so it stays the same object between renders and the
  // effect runs again only for another variant. The void keeps the promise from being taken for a
  // cleanup.
  useEffect(() => void openSample(state).then(() => setOpened(true)), [state])
  return opened && <Form state={state} />
}

function Form({ state }: { state: Shown }) {
  // The adapter is read inside the step and not while rendering, since it must be there by then or
  // the step throws. Ending the move to "min" at once gives the tilt its starting point without an
  // animation.
  useSceneSteps(
    () => [() => deskTilt.adapter!.move('min')!.end(), () => tiltTo(state.p)],
    () => isDrawn(state),
  )
  return (
    <FixedToday value={sampleDay}>
      <PaperViewContext value={plainPaper}>{isPhone(state) ? <PhoneForm /> : <TabletForm />}</PaperViewContext>
      {state.books && <DeskShelf />}
    </FixedToday>
  )
}
