// Pinches and pans a full day on the tablet's desk; see `tablet.bench.ts`.
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { mobileCurlSession } from '../../book/turn/raster-curl.ts'
import { setSingleWindow } from '../../bridge/single-window.ts'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import '../../paper/text/fonts.css'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { installDesignTokens } from '../../ui/look/tokens.ts'
import { deviceStore } from '../../ui/state/device.ts'
import { useTabletPlan } from './plan.ts'
import { TabletStage } from './stage.tsx'
import { zoomController } from './zoom.ts'
import './tablet.css'

/**
 * The steps of one movement. A whole gesture has 182: the pinch begins, 90 moves, one step that
 * ends the pinch and begins the pan, and 90 more moves.
 */
const STEPS = 90
const nextFrame = () => new Promise<number>(requestAnimationFrame)
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
const captures = () => mobileCurlSession()!.snapshots.captures

/**
 * The stage without rail, bar or toasts, so the numbers speak of the paper and its desk alone.
 */
const Stage = () => <TabletStage plan={useTabletPlan('daily')} bare={false} />

/**
 * Device, planner and day are set before the first render, so the stage starts with the full day.
 * At the end it compares the count of pictures with that of 2.5 seconds earlier and goes on once
 * they agree. Starting from -1 forces at least one such wait.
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
  // Until the pictures for the next turns have been taken.
  for (let before = -1; before !== captures(); await pause(2500)) before = captures()
}

/** Each step is one frame's work. */
function gesture(): (() => void)[] {
  const centre = { x: innerWidth / 2, y: innerHeight / 2 }
  // The share runs from 1/90 to exactly 1, so the pinch ends at a scale of 2.5 and the pan at 200
  // by 120.
  const steps = (move: (share: number) => void) =>
    Array.from({ length: STEPS }, (_, at) => () => move((at + 1) / STEPS))
  return [
    () => zoomController.pinchBegin(centre),
    ...steps((share) => zoomController.pinchMove(1 + share * 1.5, centre, 0)),
    () => {
      zoomController.pinchEnd()
      zoomController.panBegin()
    },
    ...steps((share) => zoomController.panMove(share * 200, share * 120)),
  ]
}

/**
 * Counts the components React draws during the gesture. Each step is flushed by itself; otherwise
 * React could gather several steps into one render and the count would come out too low.
 */
export async function drawn(years: number): Promise<number> {
  await open(years)
  return (await componentsDrawnBy(() => gesture().forEach((step) => flushSync(step)))).length
}

/**
 * The mean time from frame to frame, with one step run in each. A step that takes longer than a
 * frame delays the next timestamp and so raises the mean. The list must not be empty, as the sum
 * is divided by its length.
 */
async function meanFrame(steps: readonly (() => void)[]): Promise<number> {
  const start = await nextFrame()
  let end = start
  for (const step of steps) {
    step()
    end = await nextFrame()
  }
  return (end - start) / steps.length
}

/**
 * `open` has waited for the pictures taken after loading, so the difference belongs to the
 * gesture.
 */
export async function pictures(years: number): Promise<number> {
  await open(years)
  const before = captures()
  await meanFrame(gesture())
  return captures() - before
}

export async function frames(years: number): Promise<number> {
  await open(years)
  // The beginning of the pinch and its 90 moves; the end of the pinch and the pan are left out.
  const pinch = gesture().slice(0, STEPS + 1)
  // As many empty steps on the same page give the measure of an idle frame. The result is a ratio,
  // so it does not hang on the refresh rate of the screen: 20 ms against 16 ms gives 1.25.
  const idle = await meanFrame(pinch.map(() => () => {}))
  return (await meanFrame(pinch)) / idle
}
