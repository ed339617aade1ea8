// Damaged records of every kind go through all pages, the list of pages, the search and the statistics.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { damagedText, withRareKinds } from '../../tests/damage.ts'
import { everyKindPlanner } from '../../tests/every-kind.ts'
import { mulberry32 } from '../core/base/random.ts'
import { mondayOfKey } from '../core/calendar/day-key.ts'
import { runAtOnce } from '../core/desk/steps.ts'
import { galleryEntries, type GalleryEntry, isEntryWritten } from '../core/gallery/entries.ts'
import { searchWrittenText, writtenPages } from '../core/gallery/search.ts'
import { bookToText, parseBookText } from '../core/records/planner.ts'
import { computeBookStats } from '../core/stats/compute.ts'
import type { PagePosition } from '../store/nav/position.ts'
import { plannerStore } from '../store/planner-store.ts'
import { partsLoaded } from '../ui/first-need.tsx'
import { PageFace } from './page-face.tsx'
import { bookRenderKey } from './picture/content-key.ts'
import './text/fonts.css'

/**
 * Builds a planner with records of every kind, damages its text by a seeded random sequence and
 * runs the result through the program. Search, statistics and render keys just have to finish
 * without throwing. Pages are rendered one after another into a real document, and their markup is
 * searched for traces of failed calculations. Faults are gathered over the whole run and compared
 * once at the end, so one bad page does not hide the others.
 */
const today = '2026-03-09'
const { entry, data } = everyKindPlanner(today)

/**
 * Entries without a day, such as a cover may be, take today's. The week is derived from whichever
 * day results.
 */
function positionOf({ type, day = today, k }: GalleryEntry): PagePosition {
  const front = type === 'cover' || type === 'motto' ? type : null
  return { kind: type === 'weekly' || type === 'monthly' ? type : 'daily', day, week: mondayOfKey(day), front, slot: k }
}

test.each([0, 1, 2, 3])(
  'with seed %i no page fails or measures nonsense, and the records stay in the file',
  async (seed) => {
    // The seed fixes the sequence, so a failing case can be repeated with the same damage.
    const { text, harms } = damagedText(withRareKinds(data, today, seed), mulberry32(seed), 0.6)
    const damaged = parseBookText(text)
    const faults: string[] = []
    // Logged errors do not fail a test by themselves, so they are collected as faults, shortened
    // to stay readable.
    const logged = vi.spyOn(console, 'error').mockImplementation((...words) => {
      faults.push(
        words
          .map((word) => (word instanceof Error ? word.stack?.slice(0, 500) : word))
          .join(' ')
          .slice(0, 700),
      )
    })
    // Runs even when an assertion fails, so the replaced console does not leak into the next seed.
    onTestFinished(() => logged.mockRestore())
    // `PageFace` receives only a position, so the damaged book has to be in the store before the
    // first render.
    plannerStore.useMemoryBook(entry, damaged)

    const pages = galleryEntries(damaged, entry, today, 1)
    runAtOnce(searchWrittenText(writtenPages(damaged, pages, 1, today, entry), '메모'))
    computeBookStats(damaged, today)
    const place = document.body.appendChild(document.createElement('div'))
    const root = createRoot(place)
    // Daily pages without writing are passed over; other types are drawn either way.
    for (const page of pages.filter((each) => each.type !== 'daily' || isEntryWritten(damaged, each))) {
      const position = positionOf(page)
      bookRenderKey(entry, damaged, position)
      // Rendering must be finished before the markup is read. Parts that load later are awaited
      // next.
      flushSync(() => root.render(<PageFace {...position} />))
      await partsLoaded()
      // Embedded base64 data is removed first, as its letters could spell "NaN" by chance. The
      // match keeps some text around it to show where the value stands.
      const nonsense = /.{0,120}(NaN|Infinity|undefined|\[object \w+\]|native code).{0,20}/.exec(
        place.innerHTML.replace(/base64,[^"&]+/g, ''),
      )
      if (nonsense) faults.push(`${page.id}: ${nonsense[0]}`)
    }
    // The same fault on many pages counts once, and the list of harms is printed if the comparison
    // fails.
    expect([...new Set(faults)], harms.join('\n')).toEqual([])
    // Each record under `ext` in the damaged text must still be in the stored book. Added fields
    // are allowed, lost or altered ones are not.
    expect(JSON.parse(bookToText(plannerStore.getState().data)).ext).toMatchObject(JSON.parse(text).ext)
  },
)
