// Every field of every page holds the longest text that it takes. Each language is drawn in three handwritings, with EVERY_HAND=1 in all.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { addDaysToKey } from '../core/calendar/day-key.ts'
import { everyKindPlanner } from '../../tests/every-kind.ts'
import { strayWords } from '../../tests/stray-words.ts'
import { type GalleryEntry, galleryEntries, isEntryWritten } from '../core/gallery/entries.ts'
import { INSERT_FIELDS, insertFieldLimit } from '../core/inserts/kinds.ts'
import { HAND_FONTS, type HandFontId } from '../core/lettering/hand-fonts.ts'
import { PAGE_DESIGN_SIZE } from '../core/page/sizes.ts'
import { MONTH_PLAN_LIMITS } from '../core/month-plan/plan.ts'
import { MONTH_EVENT_LIMITS } from '../core/monthly/events.ts'
import type { DayNote, PlannerData, Task } from '../core/records/types.ts'
import { setLanguage } from '../core/texts/translate.ts'
import { MAX_MARKER_NAME, MAX_MARKERS, type MarkerItems } from '../core/timetable/marker-catalog.ts'
import { DIARY_LENGTHS, weekDiaryNamespace } from '../core/weekly/diary.ts'
import { createPlannerStore, type PlannerStore } from '../store/planner-store.ts'
import { setMarkerItems } from '../store/shared/markers.ts'
import { partsLoaded } from '../ui/first-need.tsx'
import { lengthened, lengthenedEntry, longWords } from './long-words.ts'
import { PageThumb } from './page-thumb.tsx'
import './text/fonts.css'

/** What people lay over the paper themselves: inside of each thing words are held against each other alone. */
const laidByHand = '[data-paper-pads] *'

/**
 * The week under test starts here, and this day is the one filled to the brim.
 */
const monday = '2026-03-09'
/**
 * Namespace, then record, then field. It is looser than the planner's own type, so that fields can
 * be set by name.
 */
type Ext = Record<string, Record<string, Record<string, unknown>>>

/** What is written in the planner of all kinds, as long as it may be; fields that it leaves empty are written too. */
function fullPlanner(hand: HandFontId, looks: object) {
  const { entry, data } = everyKindPlanner(monday)
  // Lengthens what the sample has already; the rest of the function adds what it leaves empty.
  const filled = lengthened<PlannerData>(data)
  // The handwriting and the looks are set in the data, so the pages pick them up as they would in
  // a real book.
  const ext = { ...filled.ext, paper: { font: { hf: hand } }, looks: { pages: looks } } as Ext
  // A cover is composed by hand, with the words in sight.
  ext.cover = data.ext.cover as Ext[string]
  for (const [namespace, records] of Object.entries(ext)) {
    if (namespace.startsWith('ins-'))
      for (const record of Object.values(records)) {
        // Fields matched by the pattern are passed over, and so is the text of an insert with the
        // look "grid".
        const fields = INSERT_FIELDS.filter(
          (field) => !/^(l[akp]\d+|wx|mood)$/.test(field) && (field !== 'text' || record.look !== 'grid'),
        )
        // The limit depends on the kind of insert as well as on the field.
        for (const field of fields) record[field] = longWords(insertFieldLimit(field, String(record.k)))
      }
    if (namespace.startsWith('mev-'))
      for (const record of Object.values(records)) record.text = longWords(MONTH_EVENT_LIMITS.text)
    if (namespace.startsWith('month-')) {
      // What a habit has besides its name is kept.
      for (const habit of ['h1', 'h2', 'h3'])
        records[habit] = { ...records[habit], name: longWords(MONTH_PLAN_LIMITS.habitChars) }
      // Each list gets its lines t1 to t4, and is created first if the month has none.
      for (const list of ['goals', 'todo'])
        for (const line of [1, 2, 3, 4]) (records[list] ??= {})[`t${line}`] = longWords(40)
      records.memo = { ...records.memo, text: longWords(MONTH_PLAN_LIMITS.memoChars) }
    }
  }
  // One entry for each of the seven days, under its own key, beside the single line of the week.
  const diary = Array.from({ length: 7 }, (_, day) => [
    addDaysToKey(monday, day),
    { text: longWords(DIARY_LENGTHS.text) },
  ])
  ext[weekDiaryNamespace(monday)] = {
    ...Object.fromEntries(diary),
    [`w:${monday}`]: { line: longWords(DIARY_LENGTHS.line), star: 3 },
  }
  const day = filled.days[monday]!
  // Fifteen rows of tasks. The sample's own task is spread last, so its values win over the
  // defaults, and rows without one take the highlighter of the first task.
  const tasks = Array.from({ length: 15 }, (_, row): Task => {
    return { id: `T${row}`, text: longWords(400), mark: 0, row, cat: day.tasks[0]!.cat!, ...day.tasks[row] }
  })
  // One entry for each of 24 rows of six slots: a marker in the first rows, up to `MAX_MARKERS`,
  // and a long note in the others.
  const notes = Array.from({ length: 24 }, (_, row): DayNote[] => {
    // On the last two slots of its row: row 5 gives 34 and 35.
    const marker = {
      id: `M${row}`,
      kind: 'meal',
      start: row * 6 + 4,
      end: row * 6 + 5,
      text: '',
      mk: markerKey(row),
    } as const
    // Begins at one of the first four slots in turn, so that notes are tried at different
    // distances from the edge: row 9 gives 54 + 1 = 55.
    const note = {
      id: `N${row}`,
      kind: 'text',
      start: row * 6 + (row % 4),
      end: row * 6 + (row % 4),
      text: longWords(500),
    } as const
    return row < MAX_MARKERS ? [marker] : [note]
  }).flat()
  const memos = Array.from({ length: 6 }, () => longWords(400))
  // Two of them, so that they have to share their place; the second is a copy with its own id and
  // `wd` set.
  const ddays = [day.ddays[0]!, { ...day.ddays[0]!, id: 'D2', wd: true }]
  const full = { ...day, tasks, notes, memos, memoTags: memos, ddays }
  // A second day with long memos and tags but its own tasks and notes.
  const tags = { ...filled.days['2026-03-12'], memos, memoTags: memos }
  // The filled days come after the spread and so replace those of the sample.
  const days = { ...filled.days, [monday]: full, '2026-03-12': tags } as PlannerData['days']
  const whole = { ...filled, days, ext: ext as PlannerData['ext'] }
  return { data: whole, entry: lengthenedEntry(entry) }
}

/**
 * Twelve keys in turn, ending in a single hexadecimal digit: 11 ends in b, and 13 gives the same
 * key as 1.
 */
const markerKey = (at: number) => `c-0000000${(at % 12).toString(16)}`
/**
 * Own markers with names as long as allowed, under the keys that the notes above refer to.
 */
function ownMarkers(): MarkerItems {
  const keys = Array.from({ length: MAX_MARKERS - 4 }, (_, at) => markerKey(at))
  return Object.fromEntries(keys.map((key, o) => [key, { n: longWords(MAX_MARKER_NAME), i: 'star', o }]))
}

/**
 * The order matters: the position of a hand decides its language and its look in the test below.
 */
const hands = Object.keys(HAND_FONTS) as HandFontId[]
/** The looks that weeks and months have in turn. */
const looks = [{}, { w: 'diary', m: 'events' }, { w: 'ledger', m: 'ledger' }] as const

// Language and markers are set for the whole module and would otherwise carry over into the next
// test.
afterEach(() => {
  setLanguage('ko')
  setMarkerItems(null)
})

/**
 * Draws one page alone, waits until its parts and fonts have settled, and returns what
 * `strayWords` finds, with the page's name in front.
 */
async function faultsOn(store: PlannerStore, page: GalleryEntry, name: string): Promise<string[]> {
  // The covers and the motto are drawn with the kind "daily" and told apart by `front`.
  const kind = page.type === 'weekly' || page.type === 'monthly' ? page.type : 'daily'
  const front = page.type === 'cover' || page.type === 'motto' ? page.type : null
  // The page's own design width, so that nothing is shrunk and words are measured at full size.
  const { width } = PAGE_DESIGN_SIZE[kind]
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  flushSync(() =>
    root.render(<PageThumb {...{ store, kind, front, width }} day={page.day ?? monday} slot={page.k} eager />),
  )
  // Spreads that load on first need would otherwise be measured while still empty.
  await partsLoaded()
  // A face that stands in for missing letters is fetched once they are laid out, and changes their widths.
  place.getBoundingClientRect()
  // Waits for the faces that the layout above has asked for. The frame after it lets the page
  // redraw with the new widths before anything is measured.
  await document.fonts.ready
  await new Promise(requestAnimationFrame)
  const faults = strayWords({ root: place.firstElementChild!, apart: laidByHand })
  // Taken away before the next page is drawn, so that pages do not pile up in the document.
  root.unmount()
  place.remove()
  return faults.map((fault) => `${name}: ${fault}`)
}

test.each(['ko', 'en'] as const)('in %s no words go astray on any page', async (language) => {
  // Gathered over all pages and compared once at the end, so a single run names each fault.
  const faults: string[] = []
  setLanguage(language)
  setMarkerItems(ownMarkers())
  for (const [at, hand] of hands.entries()) {
    // Korean skips the even positions and English the odd ones, so between them each hand is drawn
    // once.
    if (!import.meta.env.EVERY_HAND && at % 2 === ['ko', 'en'].indexOf(language)) continue
    // Positions 1, 3 and 5 get the looks 1, 0 and 2, and positions 0, 2 and 4 get 0, 2 and 1.
    // Three hands are thus enough for a language to meet all three looks.
    const look = looks[at % looks.length]!
    const { data, entry } = fullPlanner(hand, look)
    // A store of its own for each hand, so nothing of the last book remains.
    const store = createPlannerStore()
    store.useMemoryBook(entry, data)
    // Pages without any writing are left out, as there are no words on them to go astray.
    const pages = galleryEntries(data, entry, monday, 1).filter((page) => isEntryWritten(data, page))
    for (const page of pages)
      faults.push(...(await faultsOn(store, page, `${language} ${hand} ${page.id} ${page.kind ?? ''}`)))
  }
  expect(faults).toEqual([])
})
