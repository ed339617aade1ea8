// Every written page of each demo planner on a contact sheet, and the six photos.
import { Suspense, use, useMemo } from 'react'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import { dayOfStamp } from '../../core/calendar/local-dates.ts'
import { imageDataUrl } from '../../core/images/stored.ts'
import { pagesAroundDay } from '../../core/page-plan/sequence.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { buildDemoPlanner } from '../../core/samples/demos/build.ts'
import { DEMO_FACTS, DEMO_KINDS, type DemoPlannerKind } from '../../core/samples/demos/catalogue.ts'
import type { DemoPhotos } from '../../core/samples/demos/photos.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PageFrameContext, PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace, type PageFaceProps } from '../../paper/page-face.tsx'
import { loadDemoPhotos } from '../../store/library/demo-photos.ts'
import { createPlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

/** An upright page takes one cell and a wide one two. */
const [CELL, COLUMNS] = [{ width: 400, height: 630 }, 10]
/**
 * Rows of ten cells on the sheet of each kind, which set its height: three rows make 1890 pixels
 * and hold 30 cells. `inCells` does not look at this number, so a demo that gains pages needs a
 * larger one here, or its last row falls below the edge.
 */
const ROWS: Readonly<Record<DemoPlannerKind, number>> = { diary: 3, worklog: 6, notes: 6, study: 5, deco: 3 }

/** A Monday that begins a month, and a Sunday. */
const BUILD_DAYS = { monday: new Date(2026, 5, 1), sunday: new Date(2026, 10, 22) }

/**
 * The variant carries both choices in one string, such as `diary monday`, and `ContactSheet`
 * splits it at the space. Kinds and day names must therefore hold no space themselves.
 */
const sheet = (kind: DemoPlannerKind, day: keyof typeof BUILD_DAYS): SnapScene => ({
  name: `demo_${kind}_${day}`,
  width: COLUMNS * CELL.width,
  height: ROWS[kind] * CELL.height,
  variant: `${kind} ${day}`,
  optIn: true,
})

/**
 * The photo scene has no variant, and that absence is what makes `DemoScene` draw the photos
 * instead of a contact sheet.
 */
export const scenes = drawnBy(DemoScene, [
  ...inBothLanguages(DEMO_KINDS.flatMap((kind) => [sheet(kind, 'monday'), sheet(kind, 'sunday')])),
  { name: 'demo_photos', width: 1500, height: 1000 },
])

function DemoScene({ scene: { variant } }: { scene: SnapScene }) {
  // The promise is made here, above the Suspense boundary, and kept by the memo. `use` needs the
  // same promise on every retry; made inside a component that suspends, it would be a new one each
  // time and the wait would start over.
  const photos = useMemo(() => loadDemoPhotos(), [])
  return (
    <Suspense>{variant ? <ContactSheet variant={variant} loading={photos} /> : <Photos loading={photos} />}</Suspense>
  )
}

function Photos({ loading }: { loading: Promise<DemoPhotos> }) {
  const photos = use(loading)
  // Reached only once `use` has returned, because a suspended render stops at that line. The scene
  // thus counts as ready no sooner than its photos are loaded. At 500 pixels each, three photos
  // fill a row of the 1500 pixel window.
  useSnapReady(true)
  return Object.entries(photos).map(([name, photo]) => (
    <img
      key={name}
      alt={name}
      src={imageDataUrl(photo)}
      width={500}
      height={500}
      style={{ float: 'left', objectFit: 'contain' }}
    />
  ))
}

/**
 * Kept outside the component so that the context value stays the same object from one render to
 * the next.
 */
const view = { ...plainPaper, strands: 'always' } as const

function ContactSheet({ variant, loading }: { variant: string; loading: Promise<DemoPhotos> }) {
  const photos = use(loading)
  // Builds the planner once for a variant and its photos. The store and the list of pages come
  // from the same book and data, so what is listed is also what the page faces find in the store.
  // Today is set to the day of the book's end, which keeps the picture independent of the real
  // date.
  const { planner, pages, today } = useMemo(() => {
    const [kind, day] = variant.split(' ') as [DemoPlannerKind, keyof typeof BUILD_DAYS]
    const { book, data } = buildDemoPlanner(kind, BUILD_DAYS[day], { photos })
    const store = createPlannerStore()
    store.useMemoryBook(book, data)
    return {
      planner: store,
      pages: inCells(writtenPages(book, data, DEMO_FACTS[kind].span)),
      today: dayOfStamp(book.end),
    }
  }, [variant, photos])
  useSnapReady(true)
  return (
    <PlannerStoreContext value={planner}>
      <FixedToday value={today}>
        <PaperViewContext value={view}>
          {pages.map(({ page, frame }, index) => (
            <PageFrameContext key={index} value={frame}>
              <PageFace {...page} interactive={false} />
            </PageFrameContext>
          ))}
        </PaperViewContext>
      </FixedToday>
    </PlannerStoreContext>
  )
}

/** The last two months and one full week come first, so that no wide page falls on the end of a row. */
function writtenPages(book: BookEntry, data: PlannerData, span: number): PageFaceProps[] {
  // The days of the span as keys, counted from the book's first day. The book must have a start
  // that can be read as a day.
  const days = Array.from({ length: span }, (_, index) => addDaysToKey(dayOfStamp(book.start)!, index))
  const page = (kind: PageFaceProps['kind'], day: string, slot = 0) => ({
    kind,
    day,
    week: mondayOfKey(day),
    front: null,
    slot,
  })
  // The map is keyed by the month, the first seven characters of the day key. A later day
  // overwrites the value but keeps the month's place, so each month ends up with its last day
  // within the span, in order. Days from 2026-06-01 to 2026-07-05 give 2026-06-30 and 2026-07-05.
  const lastMonths = [...new Map(days.map((day) => [day.slice(0, 7), day])).values()].slice(-2)
  const dated = days.flatMap((day) => {
    const { before, main, after } = pagesAroundDay(data, book, day, 1)
    // An entry brings its own answer in `page`; where there is none, the day counts as written if
    // the data has a record for it. Slots are counted from the main page: with two pages before
    // it, the list gets the slots -2, -1, 0 and so on.
    return [...before, main, ...after].flatMap((entry, index) =>
      (entry ? entry.page : day in data.days) ? [page('daily', day, index - before.length)] : [],
    )
  })
  // Two months and the week take cells 0 to 5 and the cover takes cell 6, so every page after them
  // is one cell wide. The week is that of the fifteenth day, which means that a span must have at
  // least 15 days.
  return [
    ...lastMonths.map((day) => page('monthly', day)),
    page('weekly', days[14]!),
    { ...page('daily', days[0]!), front: 'cover' },
    ...dated,
  ]
}

/**
 * Lays the pages out from left to right with a running count of cells. The cover at cell 6 gets x
 * 2400 and y 0; cell 12 gets x 800 and y 630. There is no wrapping of a wide page: one that began
 * in the tenth column would stick out of the sheet, so the order of the pages has to prevent it.
 */
function inCells(pages: readonly PageFaceProps[]) {
  let cell = 0
  return pages.map((page) => {
    const cells = page.kind === 'daily' ? 1 : 2
    const [x, y] = [(cell % COLUMNS) * CELL.width, Math.floor(cell / COLUMNS) * CELL.height]
    cell += cells
    return { page, frame: { x, y, width: cells * CELL.width, height: CELL.height } }
  })
}
