// Opens the page tools on a full planner and measures them; see `gallery.bench.ts`.

import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { setCommentIn } from '../../core/edits/day.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import { PageToolHosts } from '../../paper/tools/hosts.tsx'
import { openDateMenu } from '../../paper/tools/open-date-menu.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { slicer } from '../../store/slices.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { closeGalleryList, openGalleryList } from '../../ui/state/gallery.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { GalleryContents } from './contents.ts'
import { PageGalleryHost } from './gallery.tsx'
import { GalleryGrid } from './grid.tsx'
import { GalleryThumbQueue } from './thumb-queue.ts'
import '../../paper/text/fonts.css'
import '../../ui/look/base.css'

/**
 * Resolves when the browser is about to paint the next frame, so what was scheduled before it has
 * had its chance to run.
 */
const frame = () => new Promise(requestAnimationFrame)
/**
 * Each call adds a div of its own to the body and nothing is unmounted, so whatever `open` has
 * drawn stays in the document beside a later root.
 */
const newRoot = () => createRoot(document.body.appendChild(document.createElement('div')))

/**
 * Fills the stores first and mounts afterwards, so the first render already finds the whole
 * planner. The gallery host is mounted with the gallery not yet asked for, which leaves the
 * opening itself to the measurements.
 */
async function open(years: number) {
  const { entry, data, day } = fullPlanner(years)
  const ext: Record<string, Record<string, ExtRecord>> = { bmk: {} }
  for (const [one, { memos }] of Object.entries(data.days))
    (ext[`ins-${one.slice(0, 7)}`] ??= {})[one] = {
      k: 'note',
      at: `d:${one}`,
      pos: 'after',
      t: '1',
      text: memos.join(),
    }
  // Thirty records on thirty days in a row, the first on `day` itself; `tabsDrawn` depends on
  // there being tabs to look at.
  for (let o = 0; o < 30; o++) ext.bmk![o] = { at: `d:${addDaysToKey(day, o)}`, o }
  plannerStore.useMemoryBook(entry, { ...data, ext })
  navStore.setState({ day })
  sharedStore.setState({ kind: 'daily' })
  flushSync(() =>
    newRoot().render(
      <>
        <PageFace kind="daily" day={day} week={day} front={null} />
        <PageGalleryHost />
        <PageToolHosts />
      </>,
    ),
  )
  // Late parts and fonts are waited for here, so that their loading is not counted in any of the
  // times taken afterwards.
  await partsLoaded()
  await waitPaperFonts()
  let edits = 0
  // The counter gives each edit a new text, '1', '2' and so on. The same text twice could leave
  // the data as it was, and the next opening would then have nothing new to work out.
  const edit = () => plannerStore.stepEdit(undoLabel('comment'), (draft) => setCommentIn(draft, day, String(++edits)))
  // The first two letters of a task that is surely in the planner, so a search for them, or for
  // the first alone, has something to find.
  return { entry, day, edit, word: data.days[day]!.tasks[0]!.text.slice(0, 2) }
}

/** From the action until the window is laid out; `prepare` runs before each. */
async function medianMs(prepare: () => void, action: () => void): Promise<number> {
  const times: number[] = []
  // An odd number of runs has one true middle: of 11 sorted times it is the one at index 5.
  for (let step = 0; step < 11; step++) {
    // The preparation and the frame after it lie before the clock starts, so closing and editing
    // do not count.
    flushSync(prepare)
    await frame()
    const start = performance.now()
    flushSync(action)
    // Reading a rectangle makes the browser finish styles and layout at once; without it that work
    // would fall after the clock has stopped.
    document.body.getBoundingClientRect()
    times.push(performance.now() - start)
  }
  return medianOf(times)
}

/**
 * Sorts a copy and leaves the caller's list alone. An even count gives the upper of the two middle
 * times, and an empty list has no median.
 */
const medianOf = (times: readonly number[]) => times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)]!

/** From the key until so many of its hits are drawn. */
async function typingMs(query: string, hits: number): Promise<number> {
  const start = performance.now()
  // The old query is selected so that the inserted text replaces it, and `insertText` raises the
  // input event that real typing would.
  document.querySelector<HTMLInputElement>('.pg-search [type=search]')!.select()
  flushSync(() => document.execCommand('insertText', false, query))
  // A row counts when its first mark reads exactly as the query. Rows left from the key before are
  // thus passed over: a mark of one letter does not count for a query of two.
  const drawn = () =>
    [...document.querySelectorAll('.pg-row')].filter((row) => row.querySelector('mark')?.textContent === query)
  const turns = slicer()
  // Waiting between two looks lets the search and the drawing go on. There is no time limit, so
  // the planner has to hold at least `hits` matching rows.
  while (drawn().length < hits) await turns.next()
  document.body.getBoundingClientRect()
  return performance.now() - start
}

/**
 * Closing and editing are the preparation, so each run opens a closed gallery on data that has
 * changed since the last one.
 */
const openingMs = (edit: () => void) =>
  medianMs(
    () => [closeGalleryList(), edit()],
    () => openGalleryList(),
  )

export const opening = async (years: number): Promise<number> => openingMs((await open(years)).edit)

/**
 * Thirteen keys are timed and the first two dropped, which leaves 11 for the median.
 */
export async function searchKey(years: number): Promise<number> {
  const { word } = await open(years)
  flushSync(() => openGalleryList())
  const times: number[] = []
  for (let step = 0; step < 13; step++) {
    // Even steps search for one letter and odd steps for two, so the query differs from the one
    // before at each step.
    times.push(await typingMs(word.slice(0, 1 + (step % 2)), 300))
    await frame()
  }
  // The first keys draw the rows anew.
  return medianOf(times.slice(2))
}

/** Until the window is full of hits, of which none has been read yet. */
export async function firstKey(years: number, afterMs = 0): Promise<number> {
  const { edit, word } = await open(years)
  // The last timed run leaves the gallery open, and `typingMs` needs its search field to be there.
  const opened = await openingMs(edit)
  if (afterMs) await new Promise((over) => setTimeout(over, afterMs))
  return (await typingMs(word, 20)) / opened
}

/**
 * The same ratio, with a second of rest between the opening and the key in which work done in
 * pauses can get ahead.
 */
export const laterKey = (years: number) => firstKey(years, 1000)

/** The grid alone in a room of one size, with a queue whose pages stay empty. */
async function gridOf(years: number, columns: number) {
  const { entry, day } = await open(years)
  const contents = new GalleryContents(plannerStore.getState().data, entry, {
    kind: 'daily',
    day,
    week: day,
    front: null,
  })
  const queue = new GalleryThumbQueue()
  const drawn: string[] = []
  // Only the id of the last small page in the list is noted and nothing is painted, so the ids
  // count the requests for drawing without their cost.
  queue.bind((thumbs) => drawn.push(thumbs.at(-1)!.id))
  // Together with `zoom` below, 4 columns come to 640 / 4 = 160 for each and 16 columns to 1400 /
  // 16 = 87.5.
  const room = { width: columns === 4 ? 640 : 1400, height: 800 }
  const nothing = () => {}
  const given = { contents, queue, room, shown: contents.entries, zoom: room.width / columns, selected: 0, ref: null }
  flushSync(() =>
    newRoot().render(
      <div style={{ display: 'grid', gridTemplateRows: room.height, width: room.width }}>
        <GalleryGrid {...given} onZoom={nothing} onSelect={nothing} onOpen={nothing} />
      </div>,
    ),
  )
  const area = document.querySelector('.pg-area')!
  // The three frames give the grid time to answer the scroll before anyone counts.
  const scrollTo = async (top: number) => {
    area.scrollTop = top
    for (let wait = 0; wait < 3; wait++) await frame()
  }
  return { area, drawn, scrollTo }
}

async function mostCells(years: number, columns: number): Promise<number> {
  const { area, scrollTo } = await gridOf(years, columns)
  let most = 0
  for (let step = 0; step < 40; step++) {
    // Forty places from the top down, the last at 39 × 1170 = 45630 for 4 columns and 39 × 150 =
    // 5850 for 16.
    await scrollTo(step * (columns === 4 ? 1170 : 150))
    most = Math.max(most, area.querySelectorAll('.pg-cell').length)
  }
  return most
}

export const cellsAtFour = (years: number) => mostCells(years, 4)
export const cellsAtSixteen = (years: number) => mostCells(years, 16)

/**
 * Watches `drawn` grow from frame to frame until 60 pages have been asked for, and gives the
 * largest growth seen within one wait. What was drawn before the loop begins is not counted.
 */
export async function drawnInAFrame(years: number): Promise<number> {
  const { drawn } = await gridOf(years, 16)
  let most = 0
  while (drawn.length < 60) {
    const before = drawn.length
    await frame()
    most = Math.max(most, drawn.length - before)
  }
  return most
}

/**
 * Scrolls down and back over the same places. The list less its distinct ids is the number of
 * repeats: a, b, a would give 3 - 2 = 1.
 */
export async function drawnAgain(years: number): Promise<number> {
  const { area, drawn, scrollTo } = await gridOf(years, 4)
  for (const top of [0, 1200, 2400, 1200, 0]) {
    await scrollTo(top)
    // The next scroll waits until no holder is without a child, so each place has been served
    // before it is left.
    while (area.querySelector('.pg-holder:empty')) await frame()
  }
  return drawn.length - new Set(drawn).size
}

export async function tabsDrawn(years: number): Promise<number> {
  const { edit } = await open(years)
  // Without tabs the count would be zero and would meet a goal of zero while measuring nothing.
  if (!document.querySelector('.bm-tab')) throw new Error('no tabs to count')
  // Matches names that end in Tab or Tabs, with or without digits after it; a name such as Table
  // does not match.
  return (await componentsDrawnBy(edit)).filter((name) => /Tabs?\d*$/.test(name)).length
}

/**
 * Each run closes the menu and edits the day untimed, then times the opening on the changed day.
 */
export async function dateMenu(years: number): Promise<number> {
  const { day, edit } = await open(years)
  return medianMs(
    () => [overlayStore.getState().closePage(), edit()],
    () => openDateMenu({ day, where: 'page' }),
  )
}
