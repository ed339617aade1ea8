// Tilts a full planner on a tablet with 3D forced, and counts what the GPU is asked; see `tilt.bench.ts`.
import { componentsDrawnBy } from '../../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../../tests/bench/full-planner.ts'
import { bakedLightSetFor } from '../../../book/book3d/baked-light.ts'
import { bookHost } from '../../../book/book3d/host.ts'
import { PreviewRun } from '../../../book/book3d/preview-run.ts'
import { Book3DRenderer } from '../../../book/book3d/scene/book-renderer.ts'
import { shelf3d } from '../../../book/book3d/shelf3d.ts'
import { flatShelf, force3d, nextFrames } from '../../../book/book3d/testing.ts'
import { deskTilt } from '../../../book/desk/tilt.ts'
import { deskTiltUi } from '../../../book/desk/tilt-ui.ts'
import { setSingleWindow } from '../../../bridge/single-window.ts'
import type { BookLayout } from '../../../core/book3d/layouts.ts'
import { BOOK3D_SPEC } from '../../../core/book3d/measures.ts'
import { PREVIEW_SIZE } from '../../../core/book3d/poses.ts'
import { waitPaperFonts } from '../../../paper/text/font-waits.ts'
import '../../../paper/text/fonts.css'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { bookEntry } from '../../../store/testing.ts'
import { installDesignTokens } from '../../../ui/look/tokens.ts'
import { pretendDevice, watchViewport } from '../../../ui/state/device.ts'
import { useTabletPlan } from '../../tablet/plan.ts'
import { TabletStage } from '../../tablet/stage.tsx'
import '../../tablet/tablet.css'

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

/**
 * Looks first and then every 30 ms, for up to three minutes, so a condition that already holds
 * costs no pause. The condition must answer at once: a promise would count as true.
 */
async function until(holds: () => unknown): Promise<void> {
  for (const end = performance.now() + 180_000; !holds(); await pause(30))
    if (performance.now() > end) throw new Error(`never came true: ${holds}`)
}

/** From now on; `each` is told who was called. */
function counting<Owner extends object>(owner: Owner, names: readonly (keyof Owner)[], each?: (self: Owner) => void) {
  // Replaces the methods on the owner and never puts them back, so counting the same name again
  // wraps the earlier wrapper. `this` is passed on because WebGL calls need their own context, and
  // `each` hears of it before the call is made.
  let calls = 0
  for (const name of names) {
    const call = owner[name] as (...values: unknown[]) => unknown
    owner[name] = function (this: Owner, ...values: unknown[]) {
      calls++
      each?.(this)
      return call.apply(this, values)
    } as Owner[keyof Owner]
  }
  return () => calls
}

/**
 * Patching the prototype reaches every WebGL2 context of the page that does not override these
 * methods, whether it was made before or after.
 */
const gpu = WebGL2RenderingContext.prototype
const UPLOADS = ['texImage2D', 'texSubImage2D', 'texStorage2D'] as const

/**
 * Draws one frame for each layout with the same renderer and returns the highest value of the
 * chosen figure. The light set and `ready` are awaited before the render, so the figures are not
 * read from a scene that is still loading.
 */
async function dearest(figure: keyof Book3DRenderer['last']): Promise<number> {
  force3d()
  const renderer = new Book3DRenderer({ livePage: true })
  renderer.setCover(Object.assign(document.createElement('canvas'), { width: 650, height: 1002 }), null)
  let most = 0
  for (const layout of Object.keys(BOOK3D_SPEC.layouts) as BookLayout[]) {
    renderer.setGolden({ ...BOOK3D_SPEC.goldenViews[2], layout, size: [120, 160] })
    renderer.setBakedLight(await bakedLightSetFor(layout, 'night', 'day'))
    await renderer.ready
    renderer.render()
    most = Math.max(most, renderer.last[figure])
  }
  return most
}

export const drawCalls = () => dearest('drawCalls')
export const triangles = () => dearest('tris')
export const textures = () => dearest('textureMB')

const Stage = () => <TabletStage plan={useTabletPlan('daily')} bare={false} />

/**
 * Planner, day and device are set before the stage is mounted, and `flushSync` has it mounted
 * before the waits begin. The zoom then goes straight to its minimum. Both `!` rely on an adapter
 * with a frame to move; without one this throws.
 */
async function open(years: number) {
  const { entry, data, day } = fullPlanner(years)
  force3d()
  setSingleWindow(true)
  installDesignTokens()
  pretendDevice('tablet')
  watchViewport()
  plannerStore.useMemoryBook(entry, data)
  navStore.getState().set({ day })
  flushSync(() => createRoot(document.body.appendChild(document.createElement('div'))).render(<Stage />))
  await waitPaperFonts()
  deskTilt.adapter!.move('min')!.end()
  await until(() => bookHost.book?.warm)
  return { entry, data }
}

/**
 * Runs the pinch from 0.03 to 1 without giving the browser a turn, so nothing can be put off to a
 * later task. The error keeps a tilt that showed no book from passing as one that cost nothing.
 */
function tiltAtOnce(): void {
  for (const p of [0.03, 0.1, 0.5, 1]) deskTilt.pinchTilt(p)
  if (!bookHost.shown) throw new Error('the book does not show')
}

/**
 * Adds linked programs, texture uploads and drawn components into one number, so zero means that
 * the tilt itself caused none of them. Counting starts after `open`, which leaves the warming of
 * the book out.
 */
export async function tiltWork(years: number): Promise<number> {
  await open(years)
  const calls = counting(gpu, ['linkProgram', ...UPLOADS])
  let work = 0
  const drawn = await componentsDrawnBy(() => {
    // In the pauses before the tilt the turning page may still upload its first pictures.
    const before = calls()
    // React's updates are flushed inside the measured stretch; otherwise they could be drawn after
    // `calls()` had been read.
    flushSync(tiltAtOnce)
    work = calls() - before
  })
  return work + drawn.length
}

async function openShelf(years: number) {
  const { entry, data } = await open(years)
  // The stub goes in before the counter, which then counts calls to the stub and does not depend
  // on a stored book.
  plannerStore.peekBook = async () => data
  const reads = counting(plannerStore, ['peekBook'])
  // Twenty books: the open one and nineteen more, whose covers run through 0 to 8 twice and then
  // begin again at 0.
  const books = [entry, ...Array.from({ length: 19 }, (_, at) => bookEntry(at + 1, { cover: at % 9 }))]
  const shelf = flatShelf(books)
  shelf3d.attach(shelf, books)
  await until(() => shelf3d.shown && shelf3d.coversMade >= books.length && !shelf3d.scheduler.pending)
  return { shelf, books, reads }
}

function showPreview(): { run: PreviewRun; stop: () => void } {
  const run = new PreviewRun()
  return { run, stop: run.show(document.body, PREVIEW_SIZE.phone, () => {}) }
}

/**
 * Counts cleared frames and requested animation frames over two seconds of rest, with the desk and
 * a preview both showing. The waits and the extra second come first, so that the last work of
 * settling is not taken for work at rest.
 */
export async function restWork(years: number): Promise<number> {
  await openShelf(years)
  deskTilt.enter()
  const { run } = showPreview()
  await until(() => deskTilt.resting && run.renderer && !run.frames.pending)
  // The room behind the desk is painted in the pauses, and takes one frame when it comes.
  await until(() => deskTiltUi.getState().scene?.final)
  await pause(1000)
  const [frames, requests] = [counting(gpu, ['clear']), counting(window, ['requestAnimationFrame'])]
  await pause(2000)
  return frames() + requests()
}

export async function selecting(years: number): Promise<number> {
  const { shelf, books, reads } = await openShelf(years)
  const before = reads() + shelf3d.coversMade
  for (const { id } of books) {
    deskTilt.select(id)
    // A new array with the same books each time: equal content alone must not lead to new reads or
    // covers, and those are what the result counts.
    shelf3d.attach(shelf, [...books])
    await nextFrames(1)
  }
  await pause(1000)
  return reads() + shelf3d.coversMade - before
}

export async function shelfCalls(years: number): Promise<number> {
  await openShelf(years)
  const { drawCalls: calls, books } = shelf3d.renderer!.last
  const ledge = 2
  // The ledge's two calls are shared by all books and are taken off first: 62 calls for 20 books
  // would give 3 each.
  return (calls - ledge) / books
}

export async function leftBehind(years: number): Promise<number> {
  const contexts = new Set<WebGL2RenderingContext>()
  // Set up before the shelf is opened, because a context is noticed only when it creates a program
  // after this point.
  counting(gpu, ['createProgram'], (context) => contexts.add(context))
  const { shelf, books } = await openShelf(years)
  // Textures and geometries held by the book's renderer and the shelf's renderer, added together.
  const held = () =>
    [bookHost.book!.renderer, shelf3d.renderer!].reduce(
      (sum, { stage }) => sum + stage.gl.info.memory.textures + stage.gl.info.memory.geometries,
      0,
    )
  let first = 0
  // Twenty-one rounds, of which round 0 sets the baseline, so what is loaded once is not taken for
  // a leak. The theme changes each round, and the wait for a `bakedId` ending in 1.00 for dark or
  // 0.00 for light makes sure that the new light has really arrived.
  for (let round = 0; round <= 20; round++) {
    tiltAtOnce()
    shelf3d.attach(shelf, books)
    document.documentElement.dataset.theme = round % 2 ? 'dark' : 'light'
    const preview = showPreview()
    await until(() => preview.run.renderer && bookHost.book!.renderer.bakedId?.endsWith(round % 2 ? '1.00' : '0.00'))
    preview.stop()
    shelf3d.detach(shelf)
    deskTilt.stop()
    first ||= held()
  }
  const gained = held() - first
  // The page only pretends to be hidden: the property is set on the document itself, and the event
  // has to be sent by hand because no real change takes place.
  Object.defineProperty(document, 'hidden', { value: true })
  document.dispatchEvent(new Event('visibilitychange'))
  await pause(10_500)
  // The turning page has a context of its own, which stays.
  const of3d = [...contexts].filter(({ canvas }) => (canvas as HTMLElement).className.startsWith('fw3d'))
  // A drop in held memory counts as zero, so it cannot make up for a context that is still alive.
  return Math.max(0, gained) + of3d.filter((context) => !context.isContextLost()).length
}
