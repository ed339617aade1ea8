// The diaries of the demo planners are written to the page, which only the real handwriting can tell.
import { expect, test } from 'vitest'
import { diaryMeasure, layoutDiaryText } from '../core/diary/flow.ts'
import { DIARY_METRICS, diaryPageLayout } from '../core/diary/layout.ts'
import { rowsAroundPhotos, storedDiary } from '../core/diary/stored.ts'
import { listInsertPages } from '../core/inserts/pages.ts'
import { photosOnInsertPage } from '../core/inserts/photos.ts'
import { DEFAULT_HAND_FONT } from '../core/lettering/hand-fonts.ts'
import { PAD_SIDE } from '../core/pads/geometry.ts'
import { itemsAt } from '../core/pads/on-page.ts'
import type { PlannerData } from '../core/records/types.ts'
import { buildDemoPlanner } from '../core/samples/demos/build.ts'
import { photos } from '../core/samples/demos/testing.ts'
import { loadHandFontOnce } from './text/hand-font-loader.ts'

/** The ears of some pads stand above their place. */
const EARS = 50

/**
 * Returns one readable message per fault and an empty list for a good page, so a failing test
 * prints the very lines that are wrong.
 */
function faultsOf(data: PlannerData, pageId: string): string[] {
  const measure = diaryMeasure(DEFAULT_HAND_FONT)
  const { text, twoPages } = storedDiary(data, pageId)
  // Photos already shape the rows here. Pads do not, which is why they are checked by hand below.
  const rows = rowsAroundPhotos(twoPages, photosOnInsertPage(data, pageId, 'all'))
  const { lines, overflow } = layoutDiaryText(text, rows, measure)
  const written = lines.filter((line) => line.text)
  const pads = itemsAt(data, `i:${pageId}`).pads.map(({ view }) => view)
  const hidden = written.filter((line) => {
    // The line that the words stand on. Rows count from 0, so row 0 stands one pitch below the top
    // of the body and row 2 three.
    const rule = diaryPageLayout(1, twoPages).body.top + DIARY_METRICS.pitch * (line.row + 1)
    const end = line.x + measure.width(line.text)
    // The words reach from their line up by the font size. For a pad at y 300 the check begins at
    // 250 because of the ears, and it ends at 300 plus the side of the pad's size. A pad without a
    // stored x or y counts as standing at 0.
    const isUnder = ({ x = 0, y = 0, sz }: (typeof pads)[number]) =>
      end > x && rule > y - EARS && rule - DIARY_METRICS.fs < y + PAD_SIDE[sz]
    // The measures above are those of the first page, so lines on the second are not compared.
    return line.part === 1 && pads.some(isUnder)
  })
  // Five written lines are the least that justify a second page: four are reported, five pass. An
  // entry on one page is never too short.
  const isShort = twoPages && written.filter(({ part }) => part === 2).length < 5
  return [
    ...hidden.map((line) => `hidden: ${line.text}`),
    ...(overflow === null ? [] : [`runs over: ${text.slice(overflow)}`]),
    ...(isShort ? [`too short: ${text.slice(0, 20)}`] : []),
  ]
}

test.each(['ko', 'en'] as const)(
  'in %s no entry runs over or under a pad, and a long one fills a second page',
  async (lang) => {
    // The font has to be there before anything is measured, since line breaks and overflow depend
    // on its real widths. The poll repeats until loading reports true.
    await expect.poll(() => loadHandFontOnce(DEFAULT_HAND_FONT)).toBe(true)
    const faults = (['diary', 'notes', 'deco'] as const).flatMap((kind) => {
      // A fixed day keeps the demos from changing with the date of the run. Months count from 0,
      // so this is 1 June.
      const { data } = buildDemoPlanner(kind, new Date(2026, 5, 1), { lang, photos })
      // Inserts of other kinds give an empty list, which flatMap drops.
      return listInsertPages(data).flatMap(({ id, item }) => (item.k === 'diary' ? faultsOf(data, id) : []))
    })
    expect(faults).toEqual([])
  },
)
