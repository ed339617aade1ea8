/*
 * Checks in a real browser page when the desk is painted anew, what the root element and the scene
 * store then say, and which results are kept for later. Each test starts with one watcher and an
 * upright layout, asks for a theme or layout, and waits until no request is pending before it
 * reads the outcome. Fetch, the view transition and the clock are replaced only where a test needs
 * to steer them. The desk's state lives in modules, so every watch has to be ended before the next
 * test begins.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { rectXYWH } from '../../core/base/rect.ts'
import type { DeskLayout } from '../../core/desk/layout.ts'
import { runAtOnce } from '../../core/desk/steps.ts'
import { tiltCamera } from '../../core/desk/tilt-camera.ts'
import { setDeskTheme } from '../../store/device/desk.ts'
import { isDeskPending, renderDeskBackdrop, setDeskLayout, watchDeskBackdrop } from './backdrop.ts'
import { blobOf, newSurface } from './canvas.ts'
import { readScenePlate, storeScenePlate } from './plate-cache.ts'
import { sceneBackdropCanvas } from './scene-painter.ts'
import { deskSceneStore, deskWork } from './scene-store.ts'
import { deskGlassCanvas, forgetSceneSprites, sceneSpriteFor } from './tilt-pictures.ts'
import { veilOver } from './veil.ts'

const root = document.documentElement
const insets = { top: 0, right: 0, bottom: 0, left: 0 }
const upright: DeskLayout = { width: 200, height: 400, insets, paper: [rectXYWH(20, 70, 160, 250)], bars: [] }
const lying: DeskLayout = { ...upright, width: 400, height: 300 }

/**
 * A failed painting also ends the wait, so a test still has to look at what is shown.
 */
const settled = () => expect.poll(isDeskPending).toBe(false)
const shownTheme = () => deskSceneStore.getState().light?.theme

let stop = () => {}
beforeEach(() => {
  root.dataset.theme = 'light'
  setDeskTheme({ theme: 'default', eveningLight: false })
  stop = watchDeskBackdrop()
  // Ending the last watch forgets the layout, so each test has to hand it over again.
  setDeskLayout(upright)
})
afterEach(() => {
  stop()
  vi.restoreAllMocks()
})

/** Every picture of a scene is one colour: black by day, white in the evening. */
function servePlainScenes(meta: () => Response) {
  const bounds = { x0: -100, y0: -60, x1: 100, y1: 60 }
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address) => {
    if (String(address).includes('meta')) return meta()
    const surface = newSurface(4, 4)
    surface.fillStyle = String(address).includes('evening') ? '#fff' : '#000'
    surface.fillRect(0, 0, 4, 4)
    return new Response(await blobOf(surface.canvas, 'image/png'))
  })
  // A new Response for each call, because a body can be read only once.
  return () => Response.json({ tmax: { day: 1, evening: 1 }, near: bounds, far: bounds })
}

test('going back to the desk that shows drops the one chosen in between, and so does turning the device back', async () => {
  setDeskTheme({ theme: 'night' })
  await settled()
  const shown = deskSceneStore.getState()
  expect([shownTheme(), root.dataset.desk, root.dataset.deskIcons]).toEqual(['night', 'night', 'light'])

  setDeskTheme({ theme: 'library' })
  setDeskTheme({ theme: 'night' })
  setDeskLayout(lying)
  setDeskLayout(upright)
  // The key is that of the shown desk again, so the request is dropped at once, without waiting
  // for a painting.
  expect(isDeskPending()).toBe(false)

  // By the time a later painting is ready, the dropped ones would have shown.
  const seen: unknown[] = []
  const stopSeeing = deskSceneStore.subscribe(({ light, width }) => seen.push([light?.theme, width]))
  // The very same object: nothing has replaced the state in the meantime.
  expect(deskSceneStore.getState()).toBe(shown)
  setDeskTheme({ theme: 'cafe' })
  await settled()
  stopSeeing()
  // One entry means that neither the library nor the lying layout ever reached the store.
  expect(seen).toEqual([['cafe', 200]])
})

test('the light is computed once for a desk, whatever the layout', async () => {
  setDeskTheme({ theme: 'night' })
  await settled()
  // Read after the first painting, so that a difference below can only come from the second.
  const { irradiances } = deskWork
  setDeskLayout({ ...lying, paper: [rectXYWH(100, 20, 170, 260)] })
  await settled()
  expect([deskSceneStore.getState().width, deskWork.irradiances]).toEqual([400, irradiances])
})

test('a fade that begins after the desk has gone shows nothing', async () => {
  let change = () => {}
  // Keeps the callback instead of running it, so that the test decides when the fade begins. The
  // two promises are those that the painting code reads.
  const fade = vi.spyOn(document, 'startViewTransition').mockImplementation((update) => {
    change = update as () => void
    return { ready: Promise.resolve(), updateCallbackDone: Promise.resolve() } as unknown as ViewTransition
  })
  setDeskTheme({ theme: 'night' })
  // The fade is asked for only after the painting is ready; stopping sooner would test a stale
  // painting instead of a late commit.
  await expect.poll(() => fade.mock.calls.length).toBe(1)
  stop()
  change()
  expect([shownTheme(), root.dataset.desk, root.style.getPropertyValue('--qm-lit-page')]).toEqual([
    undefined,
    undefined,
    '',
  ])
  // The watch has ended above, and the cleanup will call `stop` once more. Without a new watch the
  // count of watchers would fall to -1, and the next test's watch would not start anything.
  stop = watchDeskBackdrop()
})

test('a scene whose light is damaged is said and leaves the last desk; the next request tries again', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  let meta = () => new Response('{"tmax":')
  // Passed as a wrapper, so that exchanging `meta` below also changes what the installed fetch
  // answers.
  const whole = servePlainScenes(() => meta())
  root.dataset.theme = 'dark'
  setDeskTheme({ theme: 'pool' })
  await settled()
  // The root already names the new theme, while the store has no light: a failure sets the marks
  // but shows no painting.
  expect([warn.mock.calls.length, shownTheme(), root.dataset.desk]).toEqual([1, undefined, 'pool'])
  meta = whole
  // The failed key was never noted as shown and nothing is pending, so the same request paints
  // again.
  renderDeskBackdrop()
  await settled()
  expect([shownTheme(), root.dataset.deskTime, root.dataset.deskPicture]).toEqual(['pool', 'evening', ''])
})

test('under its veil the desk and white paper are as if multiplied by the light', () => {
  const plain = (colour: string) => {
    const surface = newSurface(4, 4)
    Object.assign(surface, { fillStyle: colour }).fillRect(0, 0, 4, 4)
    return surface
  }
  const [desk, paper] = [plain('rgb(80, 50, 30)'), plain('#fff')]
  const veil = runAtOnce(veilOver(desk.canvas, plain('rgb(240, 230, 215)').canvas, desk.canvas))
  const off = [desk, paper].flatMap((surface, at) => {
    surface.drawImage(veil, 0, 0)
    // Each byte times the light over 255: 80 * 240 / 255 is about 75, 50 * 230 / 255 about 45 and
    // 30 * 215 / 255 about 25. White paper takes the colour of the light itself.
    const wanted = at ? [240, 230, 215] : [75, 45, 25]
    return wanted.map((byte, channel) => Math.abs(surface.getImageData(1, 1, 1, 1).data[channel]! - byte))
  })
  expect(Math.max(...off)).toBeLessThanOrEqual(2)
})

test('a layout without a page paints nothing', () => {
  setDeskLayout({ ...upright, paper: [rectXYWH(0, 0, 0, 0)] })
  setDeskTheme({ theme: 'night' })
  // The marks are still set, as the theme's plain look needs no painting.
  expect([isDeskPending(), root.dataset.desk, root.style.cssText.includes('NaN')]).toEqual([false, 'night', false])
})

test('at dusk the evening is as strong under the paper as beside it', async () => {
  servePlainScenes(() => Response.error())
  const canvas = await sceneBackdropCanvas('picnic', 0.5, { width: 200, height: 100 }, 1, { cx: 100, cy: 50, k: 1 })
  const { data } = canvas.getContext('2d')!.getImageData(0, 50, 200, 1)
  // Black and white mixed evenly give a byte near 128. Divided by 10 and rounded, 125 to 134 all
  // count as 13, which leaves room for rounding.
  expect([5, 70, 100].map((x) => Math.round(data[4 * x]! / 10))).toEqual([13, 13, 13])
})

test('a room is traced once, also over a restart; a damaged picture of it only costs another', async () => {
  const stage = { view: { width: 60, height: 120 }, paper: rectXYWH(15, 35, 30, 50), pageH: 50 }
  const pose = tiltCamera({ ...stage, p: 1 })
  const wish = { ...stage, ...pose, pose, theme: 'cafe', w: 0, dpr: 1 }
  // A random key, so that no plate stored by an earlier run can answer for this room.
  const scene = deskGlassCanvas({ ...wish, key: crypto.randomUUID() })
  const tracesOfTilt = async () => {
    // The counter runs on through all tests, so only its growth counts.
    const before = deskWork.tiltPictures
    expect((await sceneSpriteFor(scene, wish))?.width).toBe(43)
    return deskWork.tiltPictures - before
  }
  expect([await tracesOfTilt(), await tracesOfTilt()]).toEqual([1, 0])
  // The plate is stored behind the answer. Forgetting the sprites before it can be read would
  // cause a second trace.
  await expect.poll(() => readScenePlate(scene.key)).not.toBeNull()
  // Stands in for a restart: what is in memory goes, the stored plate stays and has to be enough.
  forgetSceneSprites()
  expect(await tracesOfTilt()).toBe(0)
  forgetSceneSprites()
  await storeScenePlate(scene.key, new Blob(['no picture']))
  expect(await tracesOfTilt()).toBe(1)
})

test('the ninth room pushes out the oldest', async () => {
  const now = vi.spyOn(Date, 'now')
  for (let room = 0; room < 9; room++) {
    // These times lie far ahead of the real clock, so plates stored by other tests are older and
    // go first. The names run down from 8 while the times rise, which makes `room 8` the oldest
    // and `room 7` the next.
    now.mockReturnValue(4e12 + room)
    await storeScenePlate(`room ${8 - room}`, new Blob([]))
  }
  expect([await readScenePlate('room 8'), await readScenePlate('room 7')]).toEqual([null, expect.any(Blob)])
})
