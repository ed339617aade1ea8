// Writes on, drags and opens pages with pads and stickers, and measures it; see `pads.bench.ts`.
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { basePadList, baseStickerList } from '../../core/art/base-pack.ts'
import { packRefOf } from '../../core/art/lookup.ts'
import { parsedPathCount } from '../../core/art/ops.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { DayKey, ExtRecord } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { PageFace } from '../page-face.tsx'
import '../text/fonts.css'
import { waitPaperFonts } from '../text/font-waits.ts'
import { beginPadWriting } from './writing.ts'

/**
 * Runs inside the browser page and gives one number for each exported measurement. Each of them
 * starts with `open`, which fills a planner held in memory, draws the crowded day and waits for
 * parts and fonts, so that loading is not timed. Timings go through `timeOf`, and the two drag
 * measurements share `drag`, which sends pointer events to a pad for a second. Drawing is forced
 * with `flushSync`, so the work is done by the time a call returns.
 */
const nextFrame = () => new Promise(requestAnimationFrame)
/**
 * With an even count this takes the upper of the two middle values: for four times, index 2.
 */
const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1]!

/** The middle day has ten pads and thirty stickers, the two after it nothing. */
async function open(years: number) {
  const { entry, data, day: crowded } = fullPlanner(years)
  // Two bare days are needed so that `opening` can time a bare page that is reached from another
  // bare page.
  const bare = [1, 2].map((days) => addDaysToKey(crowded, days)) as [DayKey, DayKey]
  const ext: Record<string, Record<string, ExtRecord>> = {}
  for (const day of Object.keys(data.days)) {
    // Days other than these three get one pad and three stickers, so the planner's size grows with
    // `years`.
    const [pads, stickers] = day === crowded ? [10, 30] : bare.includes(day) ? [0, 0] : [1, 3]
    const stick = (kind: string, n: number, loc: object, item: object) => {
      const record = { loc: { at: `d:${day}`, pg: 'd', ...loc }, pr: 75, t: `${day}T09:00:00Z`, ...item }
      ;(ext[`${kind}-${day.slice(0, 7)}`] ??= {})[`${kind} ${day} ${n}`] = record
    }
    for (let n = 0; n < pads; n++) {
      // Four pads to a row: number 5 lies at x 330, y 430.
      const loc = { on: 'page', x: 20 + (n % 4) * 310, y: 100 + (n >> 2) * 330 }
      stick('pad', n, loc, { sz: 's', look: packRefOf(basePadList.at(-1 - n)!), text: '도서관 책 반납\n우유 사기' })
    }
    for (let n = 0; n < stickers; n++) {
      const k = packRefOf(baseStickerList[n % baseStickerList.length]!)
      // Six stickers to a row, below the pads: the last, number 29, lies at x 1120, y 1750.
      stick('deco', n, { x: 120 + (n % 6) * 200, y: 1150 + Math.floor(n / 6) * 150 }, { k, s: 100 })
    }
  }
  plannerStore.useMemoryBook(entry, { ...data, ext })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const show = (day: DayKey) =>
    flushSync(() => root.render(<PageFace kind="daily" day={day} week={day} front={null} />))
  show(crowded)
  await Promise.all([partsLoaded(), waitPaperFonts()])
  return { book: entry.id, crowded, bare, show }
}

/** Until it is laid out. */
async function timeOf(work: () => void): Promise<number> {
  // Starts on a fresh frame, so that work left from the step before is less likely to be counted.
  await nextFrame()
  const start = performance.now()
  work()
  // Reading the box makes the browser finish style and layout within the measured time; painting
  // is not included.
  document.body.getBoundingClientRect()
  return performance.now() - start
}

export async function typing(years: number): Promise<number> {
  const { book, crowded, show } = await open(years)
  // The day before the crowded one has a single pad, whose id ends in 0 as `open` numbered it.
  const day = addDaysToKey(crowded, -1)
  show(day)
  flushSync(() => beginPadWriting({ kind: 'pad', bookId: book, ns: `pad-${day.slice(0, 7)}`, id: `pad ${day} 0` }))
  const times: number[] = []
  // Even turns type a letter and odd ones delete it, so the text stays the same length over the
  // 120 keys.
  for (let key = 0; key < 120; key++)
    times.push(await timeOf(() => flushSync(() => document.execCommand(key % 2 ? 'delete' : 'insertText', false, 'a'))))
  // Without this, keys that went nowhere would pass as very fast ones.
  if (!plannerStore.getState().canUndo) throw new Error('The keys did not reach the pad')
  return median(times)
}

export async function opening(years: number): Promise<number> {
  const { crowded, bare, show } = await open(years)
  const [full, empty]: [number[], number[]] = [[], []]
  for (let round = 0; round < 30; round++) {
    // Not timed. It puts every round on the same footing: both timed openings then start from a
    // bare day.
    show(bare[0])
    empty.push(await timeOf(() => show(bare[1])))
    full.push(await timeOf(() => show(crowded)))
  }
  // A ratio, not a time: 20 ms against 10 ms gives 2.
  return median(full) / median(empty)
}

export async function pathsReadAgain(years: number): Promise<number> {
  const { crowded, bare, show } = await open(years)
  // `open` has already drawn the crowded day once, so the count shows only what is parsed after
  // that.
  const before = parsedPathCount()
  for (const day of [bare[0], crowded]) show(day)
  return parsedPathCount() - before
}

/** Drags a pad for a second; `each` runs every step. */
async function drag(years: number, each: (step: () => void) => unknown): Promise<void> {
  await open(years)
  const pad = document.querySelector('[data-paper-pad][role="group"]')!
  const send = (type: string, x: number) => {
    const event = { bubbles: true, pointerType: 'mouse', buttons: 1, clientX: x, clientY: 100 }
    flushSync(() => void pad.dispatchEvent(new PointerEvent(type, event)))
  }
  send('pointerdown', 0)
  const start = performance.now()
  // The pointer moves 100 px in the second: x is 60 after 500 ms, and the release comes at 110.
  for (let passed = 0; passed < 1000; passed = performance.now() - start) {
    await each(() => send('pointermove', 10 + passed / 10))
    await nextFrame()
  }
  send('pointerup', 110)
}

export async function dragEdits(years: number): Promise<number> {
  let edits = 0
  plannerStore.subscribeLocalEdits(() => edits++)
  await drag(years, (step) => step())
  // The goal is an upper limit, so a drag that never took hold would otherwise pass with 0.
  if (edits === 0) throw new Error('The pad did not move')
  return edits
}

export async function othersDrawn(years: number): Promise<number> {
  let most = 0
  let steps = 0
  await drag(years, async (step) => {
    // Takes the dragged pad off the count: three items drawn in a later step mean two others. The
    // highest step is kept, not the sum.
    const items = (await componentsDrawnBy(step)).filter((name) => /^Paper(?:Pad|Sticker)Item/.test(name))
    // The first step draws the dragged pad twice: it is peeled off as well.
    most = Math.max(most, items.length - (steps++ === 0 ? 2 : 1))
  })
  return most
}
