// Writes in a diary with keys and with a pen; see `ink.bench.ts`.

import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { createElement } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { diaryMeasure, layoutDiaryText } from '../../core/diary/flow.ts'
import { diaryItemRows } from '../../core/diary/rows.ts'
import { encodeStrokes, type InkPoint, type InkStroke } from '../../core/ink/codec.ts'
import { listInkGroups } from '../../core/ink/groups.ts'
import { InkLimits } from '../../core/ink/limits.ts'
import { inkNamespaceOf } from '../../core/inserts/attachments.ts'
import { currentHandFontId } from '../../core/lettering/current-font.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { endEdit } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { waitPaperFonts } from '../text/font-waits.ts'
import '../text/fonts.css'
import { loops, withPressure } from './sample-ink.ts'
import { onScreen, pointAt, trace } from './testing.ts'
import { finishInkPainting } from './unfinished.ts'

/**
 * Sorts the given array in place. Of an even count it takes the upper of the two middle values: of
 * 30 it is the one at index 15.
 */
const median = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1]!
const nextFrame = () => new Promise(requestAnimationFrame)
const sentence = '아침에 창문을 여니 공기가 한결 부드러웠다. 도서관 가는 길에 목련을 보았다. '

/**
 * Strokes of different seeds differ even where their loops are alike: seeds 0 and 63 give the same
 * arguments to `loops`, but the second stroke lies 63 further along x.
 */
function squiggle(seed: number): InkStroke {
  const line = withPressure(loops(20 + (seed % 7), 20, 1, 10 + (seed % 9)))
  return {
    tool: 'pen',
    color: '34333A',
    w: 16,
    points: line.map(([x, y, pressure]) => [Math.round(4 * x) + seed, Math.round(4 * y), pressure]),
  }
}

/**
 * `fields` overrides parts of the open day's diary record alone. The other days keep the plain
 * text.
 */
interface OpenPage {
  readonly fields?: ExtRecord
  readonly slot?: number
  readonly fullOfInk?: boolean
  readonly photos?: readonly ExtRecord[]
}

/**
 * One root serves all measurements, so `open` has to clear it before it changes the book.
 */
const root = createRoot(document.body.appendChild(document.createElement('div')))

/** Answers the key of the open diary. */
async function open(years: number, { fields, slot = 1, fullOfInk, photos = [] }: OpenPage = {}): Promise<string> {
  const { entry, data, day } = fullPlanner(years)
  // Records by namespace, then by id; `put` makes a namespace when its first record comes.
  const ext: Record<string, Record<string, ExtRecord>> = {}
  const put = (ns: string, id: string, record: ExtRecord) => void ((ext[ns] ??= {})[id] = record)
  const st = encodeStrokes([squiggle(0)])
  // Every day of the planner gets a diary, a text box and a group of ink, so the cost of a larger
  // book shows in the measurements that take `years`.
  for (const each of Object.keys(data.days)) {
    const [month, at] = [each.slice(0, 7), `i:${each}`]
    put(`ins-${month}`, each, {
      k: 'diary',
      at: `d:${each}`,
      pos: 'after',
      text: sentence,
      ...(each === day && fields),
    })
    put(`wbox-${month}`, each, { loc: { at, pg: 'i', x: 100, y: 1354 }, w: 1100, ln: 1, text: '글 상자' })
    put(inkNamespaceOf(at), 'FIRST', { loc: { at, pg: 'i', x: 1100, y: 1850 }, st })
  }
  const at = `i:${day}`
  // Stops short of the page's limit, which leaves room for the strokes that a measurement adds.
  // Groups stand eight to a row, 100 apart: group 9 lies at x 160 and y 500.
  for (let [group, used] = [0, 0]; fullOfInk && used < InkLimits.pageChars - 24_000; group++) {
    const strokes = encodeStrokes(Array.from({ length: 8 }, (_, index) => squiggle(8 * group + index)))
    put(inkNamespaceOf(at), `G${group}`, {
      loc: { at, pg: 'i', x: 60 + (group % 8) * 100, y: 400 + (group >> 3) * 100 },
      st: strokes,
    })
    used += strokes.length
  }
  photos.forEach(({ loc, ...photo }, index) =>
    put('dpic-2026-01', `PHOTO${index}`, { ...photo, loc: { ...(loc as object), at }, img: '0'.repeat(27) }),
  )
  // The former page is taken down before the book is replaced, so it neither keeps an edit open
  // nor draws the new book's data.
  endEdit()
  flushSync(() => root.render(null))
  plannerStore.useMemoryBook(entry, { ...data, ext })
  flushSync(() => root.render(createElement(PageFace, { kind: 'daily', day, week: day, front: null, slot })))
  // Late parts, fonts and ink still to be painted are waited for here, or they would be counted in
  // the first measurement.
  await partsLoaded()
  await waitPaperFonts()
  finishInkPainting()
  return at
}

/** Milliseconds of the work, and of the style, layout and painting of its frame. */
async function untilDrawn(work: () => void): Promise<number> {
  await nextFrame()
  const start = performance.now()
  flushSync(work)
  // Lets the microtasks that the work has queued run within the measured time.
  await Promise.resolve()
  const worked = performance.now() - start
  const drawn = new MessageChannel()
  const done = new Promise((resolve) => (drawn.port1.onmessage = resolve))
  await nextFrame()
  const waited = performance.now()
  // A message posted from a frame's callback arrives after that frame's style, layout and
  // painting. The idle wait before the frame isn't counted: 3 ms of work, 10 ms of waiting and 4
  // ms of drawing give 7.
  drawn.port2.postMessage(null)
  await done
  return worked + performance.now() - waited
}

async function usual(work: (round: number) => void): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < 40; round++) times.push(await untilDrawn(() => work(round)))
  // The first ten of the 40 rounds only warm up; the median is that of the other 30.
  return median(times.slice(10))
}

/**
 * Small quick loops on a slow wander. It stays within x 220 to 1060 and y 480 to 1520, however
 * many steps are asked for.
 */
const scribble = (step: number): InkPoint => [
  640 + 400 * Math.sin(step / 130) + 20 * Math.sin(step / 5),
  1000 + 500 * Math.sin(step / 410) + 20 * Math.cos(step / 5),
  160,
]

/**
 * Doesn't end the stroke: `longLift` lifts the pen afterwards, and `lateMove` cancels between its
 * rounds.
 */
async function moveAfter(points: number): Promise<number> {
  trace(
    Array.from({ length: points }, (_, step) => scribble(step)),
    {},
    null,
  )
  // Several to a frame, as a stylus gives them; one alone is below what the clock can tell.
  return usual((round) => {
    // Goes on where the traced points stopped, without a jump: after 10 points, the last step of
    // round 2 is number 21.
    for (let step = 0; step < 4; step++) pointAt('move', scribble(points + 4 * round + step))
  })
}

/**
 * A ratio, not a time: near 1, a move costs as much after 5000 points on a full page as after 10
 * on a nearly empty one.
 */
export async function lateMove(): Promise<number> {
  let early = 0
  // The first stroke only warms up.
  for (const points of [2000, 10]) {
    await open(1)
    early = await moveAfter(points)
    pointAt('cancel', scribble(0))
  }
  await open(1, { fullOfInk: true })
  return (await moveAfter(5000)) / early
}

export async function longLift(): Promise<number> {
  await open(1)
  await moveAfter(5000)
  return untilDrawn(() => pointAt('up', scribble(0)))
}

export async function drawnByMove(): Promise<number> {
  await open(1, { fullOfInk: true })
  await moveAfter(100)
  return (await componentsDrawnBy(() => flushSync(() => pointAt('move', scribble(300))))).length
}

/**
 * Counts needless work. The result is 0 when the new stroke is painted once, dragging a group
 * paints no stroke again, and each former stroke is still the same object.
 */
export async function oldStrokes(): Promise<number> {
  const at = await open(1, { fullOfInk: true })
  const strokes = () => listInkGroups(plannerStore.getState().data, at).flatMap((group) => group.strokes ?? [])
  const known = new Set(strokes())
  // A layer places each stroke that it paints, once.
  let painted = 0
  const place = Reflect.get(CanvasRenderingContext2D.prototype, 'transform')
  CanvasRenderingContext2D.prototype.transform = function (...matrix) {
    painted++
    Reflect.apply(place, this, matrix)
  }
  await untilDrawn(() => trace(loops(1000, 600, 2)))
  await untilDrawn(() => plannerStore.writeDrafts())
  const mouse = { pointerType: 'mouse', pointerId: 1 }
  const byPen = painted - 1
  await untilDrawn(() =>
    trace(
      [
        [1000, 624],
        [1000, 660],
      ],
      mouse,
      null,
    ),
  )
  // Without a drag nothing would be painted in the rounds below, and the count would look good for
  // the wrong reason.
  if (!document.querySelector('[data-ink-live]')) throw new Error('no group is being dragged')
  painted = 0
  await usual((round) => pointAt('move', [1000 - 10 * round, 700], mouse))
  return byPen + painted + strokes().filter((stroke) => !known.has(stroke)).length - 1
}

export async function fullPage(): Promise<number> {
  await open(1)
  const { dataOf } = plannerStore.getState()
  await open(1, { fullOfInk: true, slot: 0 })
  const { day } = fullPlanner(1)
  // The page shown before has no key, so this key makes React mount a new one instead of updating
  // it. The time is that of a first drawing with all its ink.
  return untilDrawn(() =>
    root.render(
      createElement(PageFace, { key: dataOf, kind: 'daily', day, week: day, front: null, slot: 1, interactive: false }),
    ),
  )
}

/**
 * The mouse press puts the caret into the field before the typing starts. Each round types one
 * character, every fourth a space; a key that no field takes throws, as its time would mean
 * nothing.
 */
function keyIn(selector: string, point: InkPoint): Promise<number> {
  flushSync(
    () =>
      void document
        .querySelector(selector)!
        .dispatchEvent(new MouseEvent('mousedown', { bubbles: true, cancelable: true, ...onScreen(point) })),
  )
  dispatchEvent(new MouseEvent('mouseup'))
  return usual((round) => {
    if (!document.execCommand('insertText', false, '가나다 '[round % 4])) throw new Error('no field takes the key')
  })
}

export async function diaryKey(years: number): Promise<number> {
  await open(years)
  return keyIn('[data-diary-body]', [1200, 480])
}

export async function boxKey(years: number): Promise<number> {
  await open(years)
  return keyIn('[data-text-box] [data-ruled-field]', [1100, 1390])
}

export async function writtenStroke(years: number): Promise<number> {
  const strokes = () =>
    usual((round) => {
      trace(loops(200, 500 + 20 * round, 1))
      plannerStore.writeDrafts()
    })
  // This whole first run is thrown away, and the book is opened afresh so that its strokes don't
  // weigh on the second.
  await open(years)
  // The browser still tidies up after making the planner.
  await strokes()
  await open(years)
  return strokes()
}

export async function longDiaryKey(): Promise<number> {
  // Only warms up; the next run is the one compared with.
  await diaryKey(1)
  const short = await diaryKey(1)
  const rects = [700, 1300].map((y) => ({ x: 900, y, w: 300, h: 240, r: 5 }))
  const photos = ['i', 'i2'].flatMap((pg) => rects.map(({ x, y, ...size }) => ({ loc: { pg, x, y }, ...size })))
  const all = sentence.repeat(60)
  const { overflow } = layoutDiaryText(
    all,
    diaryItemRows({ pp: 2, photos1: rects, photos2: rects }),
    diaryMeasure(currentHandFontId()),
  )
  // Fills both pages around their photos up to 48 characters before the overflow. The 40 keys
  // typed by `usual` still fit, with 8 to spare.
  await open(1, { fields: { pp: 2, text: all.slice(0, overflow! - 48) }, photos, slot: 2 })
  return (await keyIn('[data-diary-body]', [1200, 1540])) / short
}
