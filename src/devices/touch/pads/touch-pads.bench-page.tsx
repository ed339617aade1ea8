// Types, drags and pinches on a desk full of pads, and measures it; see `touch-pads.bench.ts`.
import { componentsDrawnBy } from '../../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../../tests/bench/full-planner.ts'
import { deskTiltUi } from '../../../book/desk/tilt-ui.ts'
import { deskTilt } from '../../../book/desk/tilt.ts'
import { mobileCurlSession } from '../../../book/turn/raster-curl.ts'
import { setSingleWindow } from '../../../bridge/single-window.ts'
import { rectCentre } from '../../../core/base/rect.ts'
import { deskLoc } from '../../../core/pads/desk/squares.ts'
import type { PadLoc } from '../../../core/pads/records.ts'
import { MEMO_TIMING } from '../../../core/pads/spacing.ts'
import type { DayKey, ExtRecord } from '../../../core/records/types.ts'
import { closeAllPadsSheet, openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { editTaskRow } from '../../../paper/tasks/row-editing.ts'
import { waitPaperFonts } from '../../../paper/text/font-waits.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { partsLoaded } from '../../../ui/first-need.tsx'
import { installDesignTokens } from '../../../ui/look/tokens.ts'
import { deviceStore } from '../../../ui/state/device.ts'
import { activePaperCamera } from '../../phone/camera/paper-camera.ts'
import { PhoneForm } from '../../phone/phone-form.tsx'
import { TabletForm } from '../../tablet/tablet-form.tsx'
import { zoomController } from '../../tablet/zoom.ts'
import { TouchShelf } from '../shelf/touch-shelf.tsx'
import { AllPadsHost } from './all-pads.tsx'
import { deskPadHintShown } from './surface.tsx'
import '../../../paper/text/fonts.css'

/**
 * Runs inside the browser page and measures what a desk full of pads costs during typing,
 * dragging, pinching, listing and tilting. Each exported measure first goes through open, which
 * fills a planner, mounts the phone or tablet form and waits until loading and background pictures
 * have settled, so that this work stays out of the figures. Times come from timeOf, drawn
 * components from drawnBy, and changes of planner data from editsBy. The gesture measures add up
 * redraws or edits that should not happen, which is why several throw when the gesture had no
 * effect.
 */
const nextFrame = () => new Promise(requestAnimationFrame)
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
/**
 * Sorts a copy. An even count takes the upper of the two middle values: 120 times give index 60,
 * the 61st smallest.
 */
const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1]!
const deskPads = () => document.querySelectorAll('[data-touch-desk-pad]')

/** A copy: the list goes on growing with what is drawn afterwards. */
const drawnBy = async (action: () => void) => [...(await componentsDrawnBy(action))]

async function open(years: number, device: 'phone' | 'tablet') {
  const { entry, data, day } = fullPlanner(years)
  const ext: Record<string, Record<string, ExtRecord>> = {}
  // Groups pads by the month of their day: 2026-03-05 goes under pad-2026-03, made on first use.
  const stick = (made: DayKey, id: string, loc: PadLoc) =>
    ((ext[`pad-${made.slice(0, 7)}`] ??= {})[id] = { loc, sz: 's', look: 'base/sky', text: '도서관 책 반납', t: made })
  for (const each of Object.keys(data.days)) stick(each, each, deskLoc(`d:${each}`, 'l', 30, 520))
  // Sides alternate, even numbers on the right. Pad "pin 4", which the drag picks up by that name,
  // gets "r" and 180.
  for (let n = 0; n < 20; n++) stick(day, `pin ${n}`, deskLoc('pin', n % 2 ? 'l' : 'r', 40, 45 * n))
  const size = device === 'phone' ? { width: 390, height: 844 } : { width: innerWidth, height: innerHeight }
  setSingleWindow(true)
  installDesignTokens()
  // Set before the forms mount, or the first hint would put up its toast during the measurement.
  deskPadHintShown.set(true)
  deviceStore.setState({ layout: { device }, viewport: size, stable: size, allowSpread: false })
  plannerStore.useMemoryBook(entry, { ...data, ext })
  navStore.getState().set({ day })
  flushSync(() =>
    createRoot(document.body.appendChild(document.createElement('div'))).render(
      <>
        {device === 'phone' ? <PhoneForm /> : <TabletForm />}
        <AllPadsHost />
        <TouchShelf tilt={deskTilt} />
      </>,
    ),
  )
  await Promise.all([partsLoaded(), waitPaperFonts()])
  const camera = activePaperCamera()
  if (camera) camera.drive(camera.aims.centredCam(0.5 * camera.aims.fitU), 'free')
  else zoomController.zoomTo(0.6, undefined, false)
  // Goes on only when at least twenty pads are in the document, so a measure cannot run on an
  // empty desk.
  while (deskPads().length < 20) await pause(100)
  // Until the pictures for the next turns have been taken.
  const captures = () => mobileCurlSession()?.snapshots.captures ?? 0
  // Starting at -1 forces a first pass. It ends when the count is the same before and after a
  // pause of 2.5 s, so even with no captures it waits once.
  for (let before = -1; before !== captures(); await pause(2500)) before = captures()
  return day
}

/**
 * Starts just after a frame, and flushSync puts React's drawing inside the timed span.
 */
async function timeOf(work: () => void): Promise<number> {
  await nextFrame()
  const start = performance.now()
  flushSync(work)
  // Reading a rectangle forces the layout now, so its cost is counted too.
  document.body.getBoundingClientRect()
  return performance.now() - start
}

async function typeInTask(years: number, device: 'phone' | 'tablet') {
  const day = await open(years, device)
  flushSync(() => editTaskRow(plannerStore, day, 0))
  await pause(1000)
  const times: number[] = []
  // Even keys insert a letter and odd ones delete it, so the task has its old text again after
  // every pair, and the 120 keys do not measure an ever longer line.
  const press = (key: number) => document.execCommand(key % 2 ? 'delete' : 'insertText', false, 'a')
  for (let key = 0; key < 120; key++) times.push(await timeOf(() => press(key)))
  const drawn = await drawnBy(() => [0, 1, 2, 3].forEach((key) => flushSync(() => press(key))))
  // Without this, keys that went nowhere would pass as a perfect result of no pads drawn.
  if (drawn.length === 0) throw new Error('The keys did not reach the task')
  return { ms: median(times), pads: drawn.filter((name) => name.startsWith('DeskPad')).length }
}

export const phoneKey = async (years: number) => (await typeInTask(years, 'phone')).ms
export const tabletKey = async (years: number) => (await typeInTask(years, 'tablet')).ms
export const padsDrawnByKeys = async (years: number) => (await typeInTask(years, 'tablet')).pads

async function editsBy(work: () => Promise<void>): Promise<number> {
  let edits = 0
  // Counts store changes that replace the data object; changes to other state leave it the same
  // and add nothing.
  const stop = plannerStore.subscribe((now, before) => void (now.data !== before.data && edits++))
  await work()
  stop()
  return edits
}

const STEPS = 60

async function drag(years: number) {
  await open(years, 'tablet')
  const pad = document.querySelector('[data-touch-desk-pad="pin 4"]')!
  const { x, y } = rectCentre(pad.getBoundingClientRect())
  const finger = { pointerId: 7, pointerType: 'touch', isPrimary: true, bubbles: true, clientX: x }
  const send = (type: string, dy: number) =>
    flushSync(() => pad.dispatchEvent(new PointerEvent(type, { ...finger, clientY: y + dy })))
  let drawn: string[] = []
  const edits = await editsBy(async () => {
    send('pointerdown', 0)
    // Held 50 ms longer than the peel needs, so the following move carries the pad.
    await pause(MEMO_TIMING.holdPeel + 50)
    send('pointermove', 20)
    // The pick-up and its first drawing settle here, outside the counted steps.
    await pause(2500)
    drawn = await drawnBy(() => {
      // Moves from 21 to 80 px below the start, each drawn by itself. The release then comes at
      // the same 80 px.
      for (let step = 1; step <= STEPS; step++) send('pointermove', 20 + step)
    })
    send('pointerup', 20 + STEPS)
  })
  if (edits === 0 || drawn.length === 0) throw new Error('The pad was not moved')
  return { edits, drawn }
}

export const dragEdits = async (years: number) => (await drag(years)).edits

/** The carried pad is drawn once for each step, with its own parts and the guides. */
export async function othersDrawn(years: number): Promise<number> {
  const { drawn } = await drag(years)
  // Parts that belong to the carried pad or the guides; trailing digits in a component name are
  // allowed for.
  const own =
    /^(DeskPad|PadItem|PinBadge|PeelCorner|Pad(Marker|Pen)Ink|(Ink|Groups)Canvas|DropGuides|TabletGuides|Guide)\d*$/
  // Sixty draws of the carried pad are expected and taken off. With 60 DeskPad draws and no
  // foreign names the result is 0; one more pad drawn once makes it 1.
  return (
    drawn.filter((name) => !own.test(name)).length + drawn.filter((name) => name.startsWith('DeskPad')).length - STEPS
  )
}

export async function pinch(years: number): Promise<number> {
  await open(years, 'tablet')
  const centre = { x: innerWidth / 2, y: innerHeight / 2 }
  let drawn: string[] = []
  const edits = await editsBy(async () => {
    zoomController.pinchBegin(centre)
    drawn = await drawnBy(() => {
      // The scale grows from 1.005 to 1.3 about a fixed centre, one drawing for each step.
      for (let step = 1; step <= STEPS; step++) flushSync(() => zoomController.pinchMove(1 + step / 200, centre, 0))
    })
    zoomController.pinchEnd()
    // Still inside editsBy, so an edit that follows the end of the pinch with a delay counts as
    // well.
    await pause(500)
  })
  // The pill that tells the zoom follows it.
  return edits + drawn.filter((name) => !/ZoomPill|^Icon|^Shapes/.test(name)).length
}

export async function listing(years: number): Promise<number> {
  await open(years, 'phone')
  const times: number[] = []
  for (let round = 0; round < 15; round++) {
    times.push(await timeOf(openAllPadsSheet))
    // Closed outside the timed span, so that every round times an opening from the closed state.
    flushSync(closeAllPadsSheet)
  }
  return median(times)
}

export async function shelfDrawn(years: number): Promise<number> {
  await open(years, 'tablet')
  // A slight tilt brings up the shelf. The loop below waits for its heat element and blur picture,
  // so that the count covers the frames of the tilt and not the first mounting.
  flushSync(() => deskTilt.pinchTilt(0.01))
  while (!document.querySelector('.fw-glass .dh-heat') || !deskTiltUi.getState().blurUrl) await pause(100)
  await pause(2500)
  const drawn = await drawnBy(() => {
    for (let step = 1; step <= STEPS; step++) flushSync(() => deskTilt.pinchTilt(step / STEPS))
  })
  return drawn.length
}
