// Writes on two pages of a full planner with inserted pages and weekends off, and turns them; see `spread.bench.ts`.
import { componentsDrawnBy } from '../../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../../tests/bench/full-planner.ts'
import { directorOf } from '../../../book/open/use-turns.ts'
import { produce } from '../../../core/base/produce.ts'
import { newPagePlanRule, setHiddenWeekdays, setPagePlanRule } from '../../../core/page-plan/rules.ts'
import { renderPagePicture } from '../../../paper/picture/page-picture.ts'
import { waitPaperFonts } from '../../../paper/text/font-waits.ts'
import '../../../paper/text/fonts.css'
import { flip } from '../../../store/nav/flip.ts'
import { navStore } from '../../../store/nav/nav-store.ts'
import { startNavSync } from '../../../store/nav/sync.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { OpenPage } from '../open-page.tsx'

const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
/**
 * Sorts a copy, so the samples keep their order. Of an even number it takes the upper of the two
 * middle values: of 80 samples, the one at index 40.
 */
const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[values.length >> 1]!
const director = () => directorOf(document.querySelector('.tb-openbook'))

/**
 * A book that is not there yet counts as busy, since undefined is not false either. So this can be
 * called right after the state has changed, before React has drawn the book. The pictures must be
 * warm as well, or their making would run into the measurement.
 */
async function rested(): Promise<void> {
  for (
    const end = performance.now() + 30_000;
    director()?.busy() !== false || !director()!.curl!.isWarm;
    await pause(20)
  )
    if (performance.now() > end) throw new Error('the book did not come to rest')
}

async function show(spread: boolean): Promise<void> {
  sharedStore.setState({ spread })
  await (spread ? rested() : pause(2000))
}

/**
 * The planner and the day are in place before the first render, and the fonts are there before the
 * two pages are waited for. The answer types one key into the first task of the day. The text
 * grows from one letter to thirteen and starts again, so each key changes it. With flushSync React
 * has drawn the change before the call returns.
 */
async function open(years: number) {
  const { entry, data, day } = fullPlanner(years)
  const planned = produce(data, (draft) => {
    setHiddenWeekdays(draft, [6, 7])
    setPagePlanRule(draft, entry.id, newPagePlanRule({ k: 'wplan', every: 'week', at: 'before' }, 0, ''))
  })
  plannerStore.useMemoryBook(entry, planned)
  startNavSync()
  navStore.getState().set({ day })
  createRoot(document.body.appendChild(document.createElement('div'))).render(<OpenPage />)
  await waitPaperFonts()
  await show(true)
  const { id } = plannerStore.getState().day(day).tasks[0]!
  let text = ''
  return () => flushSync(() => plannerStore.setTaskText(day, id, (text = text.length > 12 ? 'a' : `${text}a`)))
}

/**
 * Two pages and one page take turns by round, so that a slow drift of the machine falls on both.
 * Each side gets 80 samples of five keys, and the five cancel out in the ratio.
 */
export async function typing(years: number): Promise<number> {
  const type = await open(years)
  // As after a few minutes of writing: the first keys are also compiled.
  for (let key = 0; key < 200; key++) type()
  const times: [two: number[], one: number[]] = [[], []]
  for (let round = 0; round < 4; round++) {
    await show(round % 2 === 0)
    for (let key = 0; key < 40; key++) {
      // Starting at a new frame keeps what the last sample left to paint out of this one.
      await new Promise(requestAnimationFrame)
      const start = performance.now()
      // The clock of a page tells tenths of a millisecond, and one key takes less than ten.
      for (let again = 0; again < 5; again++) {
        type()
        // Asking for a box makes the browser lay out the page now, so the layout counts towards
        // the key that caused it.
        document.body.getBoundingClientRect()
      }
      times[round % 2]!.push(performance.now() - start)
    }
  }
  return median(times[0]) / median(times[1])
}

export async function drawnByTyping(years: number): Promise<number> {
  const type = await open(years)
  // The first key goes uncounted, because it may still draw what the change of pages left over.
  const drawn = async () => (type(), (await componentsDrawnBy(type)).length)
  const onTwo = await drawn()
  await show(false)
  return onTwo - (await drawn())
}

/**
 * Goes ten turns back and then ten forward over the same days. The count starts anew with each
 * direction, so what is left at the end belongs to the way forward.
 */
async function tenTurns(years: number) {
  await open(years)
  const curl = director()!.curl!
  let before = 0
  // A day that is seen for the first time takes its old memos as links, which is an edit: only the way back counts.
  for (const step of [-1, 1]) {
    before = curl.snapshots.captures
    for (let turn = 0; turn < 10; turn++) {
      flip(step)
      await rested()
    }
  }
  return { curl, pictures: curl.snapshots.captures - before }
}

export const picturesForTurn = async (years: number): Promise<number> => (await tenTurns(years)).pictures / 10

/**
 * The bytes of all textures divided by those of one page picture: the answer is in pages, whatever
 * the size of the window.
 */
export async function textures(years: number): Promise<number> {
  const { curl } = await tenTurns(years)
  return curl.renderer.textureBytes / curl.snapshots.get(director()!.pagesOf(1)!.front)!.bytes
}

/**
 * The set holds each context once, since a canvas gives back the one it already has. Contexts of
 * canvases that are gone are counted too unless they are lost, which shows whether a change of
 * view lets go of its own.
 */
export async function contexts(years: number): Promise<number> {
  await open(years)
  const seen = new Set<WebGL2RenderingContext | null>()
  for (let change = 1; change <= 20; change++) {
    sharedStore.setState({ spread: change % 2 === 0 })
    await pause(200)
    seen.add(
      document.querySelector<HTMLCanvasElement>('.tb-curl canvas, [data-curl-overlay] canvas')!.getContext('webgl2'),
    )
  }
  return [...seen].filter((gl) => !gl!.isContextLost()).length
}

/** Until the texture is read back: the real drawing happens only when a picture is sent to the GPU. */
export async function picture(years: number): Promise<number> {
  await open(years)
  const { renderer } = director()!.curl!
  const size = { width: 1277, height: 2000, pixelWidth: 1277, pixelHeight: 2000 }
  const canvas = document.createElement('canvas')
  const timeOf = async (page: HTMLElement) => {
    await pause(20)
    const start = performance.now()
    await renderPagePicture(page, size, { canvas })
    const texture = renderer.upload(canvas, size.width, size.height)!
    await renderer.probeRects(texture, [{ x: 0, y: 0, width: 1, height: 1 }])
    renderer.release(texture)
    return performance.now() - start
  }
  // The nearest element with a page kind is the whole page, of which the day is a part.
  const full = document.querySelector<HTMLElement>('.live [data-daily-day]')!.closest<HTMLElement>('[data-page-kind]')!
  const ratios: number[] = []
  for (let round = 0; round < 9; round++)
    ratios.push((await timeOf(full)) / (await timeOf(document.createElement('div'))))
  return median(ratios)
}
