// Writes, turns and zooms on the tablet's desks; see `desk.bench.ts`.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { isDeskPending } from '../../book/desk/backdrop.ts'
import { paintDesk } from '../../book/desk/paint-desk.ts'
import { deskWork } from '../../book/desk/scene-store.ts'
import { deskGlassCanvas, forgetSceneSprites, sceneSpriteFor } from '../../book/desk/tilt-pictures.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { rectXYWH } from '../../core/base/rect.ts'
import type { DeskLayout } from '../../core/desk/layout.ts'
import type { DeskThemeId } from '../../core/desk/theme-ids.ts'
import { deskThemeById } from '../../core/desk/themes.ts'
import { tiltCamera } from '../../core/desk/tilt-camera.ts'
import { editTaskRow } from '../../paper/tasks/row-editing.ts'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import '../../paper/text/fonts.css'
import { setDeskTheme } from '../../store/device/desk.ts'
import { commitTurn } from '../../store/nav/flip.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { installDesignTokens } from '../../ui/look/tokens.ts'
import { deviceStore } from '../../ui/state/device.ts'
import { useTabletPlan } from './plan.ts'
import { TabletStage } from './stage.tsx'
import { zoomController } from './zoom.ts'
import './tablet.css'

const STEPS = 40
/**
 * Resolves with the time stamp that the browser hands to frame callbacks, which `timeOf`
 * subtracts.
 */
const nextFrame = () => new Promise<number>(requestAnimationFrame)
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))

const Stage = () => <TabletStage plan={useTabletPlan('daily')} bare={false} />

/**
 * Size, book and day are set before the first render, so the stage never draws another state.
 * `flushSync` finishes that render before the fonts are waited for.
 */
async function open(years: number): Promise<void> {
  const { entry, data, day } = fullPlanner(years)
  const size = { width: innerWidth, height: innerHeight }
  setSingleWindow(true)
  installDesignTokens()
  deviceStore.setState({ layout: { device: 'tablet' }, viewport: size, stable: size, allowSpread: false })
  plannerStore.useMemoryBook(entry, data)
  navStore.getState().set({ day })
  flushSync(() => createRoot(document.body.appendChild(document.createElement('div'))).render(<Stage />))
  await waitPaperFonts()
  await pause(3000)
  // Opens a row for editing, which gives `typing` its field; without a field that takes text,
  // `typing` throws.
  flushSync(() => editTaskRow(plannerStore, day, 0))
}

async function choose(theme: DeskThemeId): Promise<void> {
  setDeskTheme({ theme, eveningLight: false })
  // The wait comes before the first question, so a painting that starts a little after the theme
  // is set is not missed.
  do await pause(600)
  while (isDeskPending())
  // The desk beyond the view is painted after it.
  await pause(6000)
}

/** From a step to the frame after it, in the mean. */
async function timeOf(step: (at: number) => void): Promise<number> {
  const start = await nextFrame()
  let end = start
  for (let at = 0; at < STEPS; at++) {
    step(at)
    end = await nextFrame()
  }
  // The 40 steps span 40 frame intervals, so this is the mean interval. A step that takes less
  // than a frame still counts as a whole one: on a 60 Hz screen the result does not fall below
  // about 16.7 ms.
  return (end - start) / STEPS
}

const typing = () =>
  timeOf((at) => {
    // Even steps insert a letter and odd ones delete it, so the text is as long after the 40 steps
    // as before. `execCommand` answers false when nothing can be edited, and a run without a field
    // must not pass for a fast one.
    if (!document.execCommand(at % 2 ? 'delete' : 'insertText', false, '가')) throw new Error('no field takes the keys')
  })

async function pinching(): Promise<number> {
  const centre = { x: innerWidth / 2, y: innerHeight / 2 }
  zoomController.pinchBegin(centre)
  // The ratio starts at 1, nears 2.5 halfway and is back at 1 in the last step, as `at` then
  // equals STEPS - 1. At step 13 it is 1 + 1.5 × sin 60°, about 2.3. So the pinch ends at the size
  // it began with.
  const ms = await timeOf((at) => zoomController.pinchMove(1 + 1.5 * Math.sin((Math.PI * at) / (STEPS - 1)), centre, 0))
  zoomController.pinchEnd()
  return ms
}

async function litByPlain(years: number, measure: () => Promise<number>): Promise<number> {
  await open(years)
  const best = { default: Infinity, school: Infinity }
  // The two themes take turns, and each keeps the better of its two runs, so a slow start or a
  // single disturbance does not weigh on one side alone.
  for (const theme of ['default', 'school', 'default', 'school'] as const) {
    await choose(theme)
    best[theme] = Math.min(best[theme], await measure())
  }
  // Above 1 the lit desk is the slower one: 20 ms against 16 ms gives 1.25.
  return best.school / best.default
}

export const keystroke = (years: number) => litByPlain(years, typing)
export const pinch = (years: number) => litByPlain(years, pinching)

export async function paintings(years: number): Promise<number> {
  await open(years)
  await choose('school')
  // Read after the theme has settled, so the paintings that the choice itself needs are not
  // counted.
  const before = deskWork.backdrops
  await typing()
  const viewport = { width: innerWidth, height: innerHeight - 300 }
  // Acts out a soft keyboard 300 pixels high: the viewport shrinks while the stable size stays.
  flushSync(() => deviceStore.setState({ viewport, keyboard: { visible: true, height: 300 } }))
  await pinching()
  flushSync(() => commitTurn(1))
  // Leaves time for paintings that start late, after the turn, to enter the count.
  await pause(1000)
  return deskWork.backdrops - before
}

const insets = { top: 24, right: 0, bottom: 20, left: 0 }
const upright: DeskLayout = { width: 820, height: 1180, insets, paper: [rectXYWH(50, 40, 700, 1096)], bars: [] }

async function tilt(theme: DeskThemeId, w: number): Promise<void> {
  const stage = { view: upright, paper: rectXYWH(0, 0, 350, 548), pageH: 548 }
  const pose = tiltCamera({ ...stage, p: 1 })
  const wish = { ...stage, ...pose, pose, theme, w, dpr: 1, preview() {} }
  // Throws when no picture comes, since a scene that was not made would otherwise look like one
  // that cost nothing.
  if (!(await sceneSpriteFor(deskGlassCanvas(wish), wish))) throw new Error(`${theme} has no picture`)
}

export async function longTasks(): Promise<number> {
  let count = 0
  // The task that calls this one has also run the scripts of this page, which belongs to no desk.
  await pause(0)
  // Observing starts only after the pause above. Browsers report tasks of 50 ms or more under this
  // entry type, and the callback adds them up.
  new PerformanceObserver((tasks) => (count += tasks.getEntries().length)).observe({ type: 'longtask' })
  for (const theme of ['white', 'linen', 'camp'] as const) {
    await paintDesk(deskThemeById(theme), 0.5, upright, 1)
    // Nobody asks for the next one in the very task that ends the one before.
    await pause(0)
    await tilt(theme, 0.5)
    await pause(0)
  }
  // Entries reach the observer in a later task, so the count is read after a while and not at
  // once.
  await pause(200)
  return count
}

export async function repeated(): Promise<number> {
  const school = deskThemeById('school')
  await paintDesk(school, 0.25, upright, 1)
  await tilt('school', 0)
  await pause(1500)
  // The first painting and tilt have filled the stores by now. What follows changes only the dusk,
  // then the paper, then repeats the tilt with and without its sprites, so the difference counts
  // work done over again.
  const before = deskWork.irradiances + deskWork.tiltPictures
  await paintDesk(school, 0.5, upright, 1)
  await paintDesk(school, 0.5, { ...upright, paper: [rectXYWH(100, 100, 600, 940)] }, 1)
  await tilt('school', 0)
  // As after a reload.
  forgetSceneSprites()
  await tilt('school', 0)
  return deskWork.irradiances + deskWork.tiltPictures - before
}
