// Imports, writes beside and drags photos, and measures it; see `photos.bench.ts`.
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { timed } from '../../../tests/bench/bench.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { ExtRecord } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { importImage } from '../../ui/images/import.ts'
import { paintSamplePhoto, samplePicture } from '../../ui/images/sample-photos.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { diaryEditStore } from '../diary/edit-store.ts'
import { onScreen, pointAt } from '../ink/testing.ts'
import { PageFace } from '../page-face.tsx'
import '../text/fonts.css'
import { waitPaperFonts } from '../text/font-waits.ts'

const nextFrame = () => new Promise(requestAnimationFrame)
/**
 * Takes the upper of the two middle values when the number is even; of 7 ratios it is the fourth.
 * `toSorted` leaves the measured list in its order.
 */
const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1]!

/**
 * 6000 × 4000 are the 24 megapixels named in the bench.
 */
const cameraFile = () =>
  new Promise<Blob>((made) => paintSamplePhoto('flowers', 6000, 4000).toBlob((file) => made(file!), 'image/jpeg', 0.95))

/**
 * A refused picture would come back quickly and look like a good result, so it ends the
 * measurement instead.
 */
async function takeIn(file: Blob): Promise<void> {
  if (!(await importImage(file, { kind: 'diary', used: 0 })).ok) throw new Error('The picture was refused')
}

/**
 * Measures the import against one plain decoding, shrinking and encoding of the same file. A ratio
 * of 1 means equally long, which makes the figure less dependent on the speed of the machine.
 */
export async function importing(): Promise<number> {
  const file = await cameraFile()
  async function plainly() {
    const [whole, canvas] = [await createImageBitmap(file), new OffscreenCanvas(1080, 720)]
    Object.assign(canvas.getContext('2d')!, { imageSmoothingQuality: 'high' }).drawImage(whole, 0, 0, 1080, 720)
    await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.82 })
    whole.close()
  }
  const ratios: number[] = []
  // Both sides are timed in the same round, so a slow spell is likely to hit both of them.
  for (let round = 0; round < 7; round++) ratios.push((await timed(() => takeIn(file))) / (await timed(plainly)))
  return median(ratios)
}

export async function longestStop(): Promise<number> {
  const file = await cameraFile()
  let [longest, last] = [0, performance.now()]
  // A timer without a delay ticks as often as the window lets it, so a long gap between two ticks
  // is time in which the main thread was busy. The right side is evaluated first, so the gap is
  // taken from the old `last`.
  const beat = setInterval(() => ([longest, last] = [Math.max(longest, performance.now() - last), performance.now()]))
  await takeIn(file)
  clearInterval(beat)
  return longest
}

/**
 * One root for all measurements: a later `open` draws over the page of the one before.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')))

/** With photos, four lie on the page and the others on pages of the years. */
async function open(years: number, withPhotos: boolean): Promise<void> {
  const { entry, data, day } = fullPlanner(years)
  const page = { k: 'diary', at: `d:${day}`, pos: 'after', text: '오늘은 날씨가 좋았다. '.repeat(14) }
  const ext: Record<string, Record<string, ExtRecord>> = { [`ins-${day.slice(0, 7)}`]: { P: page } }
  const { id: _, ...picture } = samplePicture('flowers')
  const days = Object.keys(data.days)
  // Four base64 characters carry three bytes, hence 0.75. A picture of 400,000 characters weighs
  // 300,000 bytes, and 33 of them stay within 10 MB.
  const count = withPhotos ? Math.floor(10_000_000 / (picture.b64.length * 0.75)) : 0
  for (let n = 0; n < count; n++) {
    // Each photo gets a picture id of its own, 27 characters long, so the same image is stored
    // `count` times and the planner really carries the weight.
    const img = n.toString(16).padStart(27, '0')
    // Photos 0 to 3 lie on page P, in turn left and right, at y 540, 840, 1140 and 1440. Photo 0,
    // at 220, 540, is the one that `heardInDrag` takes hold of.
    const loc = { at: n < 4 ? 'i:P' : `i:${n}`, pg: 'i', x: n % 2 ? 1050 : 220, y: 540 + (n % 4) * 300 }
    ext[`dimg-${img}`] = { i: { ...picture } }
    ;(ext[`dpic-${days[Math.floor((n * days.length) / count)]!.slice(0, 7)}`] ??= {})[n] = {
      loc,
      w: 320,
      h: 260,
      img,
      fr: 'print',
    }
  }
  // An edit left from an earlier round is ended before the planner beneath it is exchanged.
  endEdit()
  plannerStore.useMemoryBook(entry, { ...data, ext })
  // Draws at once; the wait after it keeps the loading of parts and fonts out of what is timed.
  flushSync(() => root.render(<PageFace kind="daily" day={day} week={day} front={null} slot={1} />))
  await Promise.all([partsLoaded(), waitPaperFonts()])
}

async function beginWriting(): Promise<void> {
  // The whole series of a mouse press, since the diary may listen to any of these events before it
  // opens for writing.
  const press = { ...onScreen([640, 560]), bubbles: true, cancelable: true }
  for (const type of ['pointerdown', 'mousedown', 'pointerup', 'click'])
    document
      .querySelector('[data-diary-body]')!
      .dispatchEvent(new PointerEvent(type, { ...press, pointerType: 'mouse' }))
  await nextFrame()
}

/**
 * Even keys write a letter and odd ones delete it, so the text never grows by more than one letter
 * and each key meets nearly the same layout.
 */
const pressKey = (key: number) => flushSync(() => document.execCommand(key % 2 ? 'delete' : 'insertText', false, 'a'))

export async function typing(years: number): Promise<number> {
  const times: [bare: number[], beside: number[]] = [[], []]
  // Even rounds are bare and odd ones have photos. Taking turns spreads warming up over both
  // lists, which get 3 × 61 times each.
  for (let round = 0; round < 6; round++) {
    await open(years, round % 2 === 1)
    await beginWriting()
    for (let key = 0; key < 61; key++) {
      await nextFrame()
      // Asking for a box forces the layout, so its cost falls inside the time of the key.
      times[round % 2]!.push(await timed(() => [pressKey(key), document.body.getBoundingClientRect()]))
    }
    if (!plannerStore.getState().canUndo) throw new Error('The keys did not reach the diary')
  }
  return median(times[1]) / median(times[0])
}

export async function drawnByKey(years: number): Promise<number> {
  await open(years, true)
  await beginWriting()
  const drawn = await componentsDrawnBy(() => pressKey(0))
  if (!drawn.includes('DiaryBody')) throw new Error('The key did not reach the diary')
  // Zero means that the key left the photos alone. The check above keeps a key that went nowhere
  // from passing as such a zero.
  return drawn.filter((name) => /Photo|Picture/.test(name)).length
}

/** How often `listen` hears something while a photo is dragged for a second. */
async function heardInDrag(
  years: number,
  listen: (heard: () => void) => unknown,
  untilDropped: boolean,
): Promise<number> {
  await open(years, true)
  const mouse = { pointerType: 'mouse' }
  let heard = 0
  listen(() => heard++)
  pointAt('down', [220, 540], mouse)
  // The place follows the clock, not the number of frames: 0.4 px per millisecond lead from 220 to
  // 620 in one second, where the button is then released.
  for (const start = performance.now(); performance.now() - start < 1000; await nextFrame())
    pointAt('move', [220 + (performance.now() - start) * 0.4, 540], mouse)
  // Noted before the release, so a caller can leave out what the drop itself sets off.
  const held = heard
  pointAt('up', [620, 540], mouse)
  if (!plannerStore.getState().canUndo) throw new Error('The photo did not move')
  return untilDropped ? heard : held
}

/**
 * Edits are counted through the drop, as a drag is stored when it ends. Layouts are counted only
 * while the photo is in the hand.
 */
export const dragEdits = (years: number) => heardInDrag(years, plannerStore.subscribeLocalEdits, true)
export const dragLayouts = (years: number) => heardInDrag(years, diaryEditStore.subscribe, false)
