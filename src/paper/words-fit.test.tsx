// Every field of every page holds the longest text that it takes. Each language is drawn in three handwritings, with EVERY_HAND=1 in all.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { afterEach, expect, test } from 'vitest'
import { everyKindPlanner } from '../../tests/every-kind.ts'
import { strayWords } from '../../tests/stray-words.ts'
import { type GalleryEntry, galleryEntries, isEntryWritten } from '../core/gallery/entries.ts'
import { INSERT_FIELDS, insertFieldLimit } from '../core/inserts/kinds.ts'
import { HAND_FONTS, type HandFontId } from '../core/lettering/hand-fonts.ts'
import { PAGE_DESIGN_SIZE } from '../core/page/sizes.ts'
import { MONTH_PLAN_LIMITS } from '../core/month-plan/plan.ts'
import { MONTH_EVENT_LIMITS } from '../core/monthly/events.ts'
import { MAX_PEN_NAME } from '../core/pens/new-pen.ts'
import { PHOTO_LIMITS } from '../core/photos/record.ts'
import type { DayNote, PlannerData, Task } from '../core/records/types.ts'
import { type Language, setLanguage } from '../core/texts/translate.ts'
import { MAX_MARKERS, type MarkerItems } from '../core/timetable/marker-catalog.ts'
import { createPlannerStore, type PlannerStore } from '../store/planner-store.ts'
import { setMarkerItems } from '../store/shared/markers.ts'
import { partsLoaded } from '../ui/first-need.tsx'
import { PageThumb } from './page-thumb.tsx'
import './text/fonts.css'

const said: Readonly<Record<Language, string>> = {
  ko: '팀 회의 자료 준비하고 김 과장님께 메일 보내기 전에 한번더읽어보고고칠곳찾기 ',
  en: 'Marketing & planning with the Extraordinarilylongwordedcommittee of quarterly reviews ',
}
const long = (language: Language, characters: number) =>
  said[language].repeat(Math.ceil(characters / said[language].length)).slice(0, characters)

/** What people lay over the paper themselves: inside of each thing words are held against each other alone. */
const laidByHand = '[data-paper-pads] *'

const monday = '2026-03-09'
type Ext = Record<string, Record<string, Record<string, unknown>>>

/** What is written in the planner of all kinds, as long as it may be; fields that it leaves empty are written too. */
function fullPlanner(language: Language, hand: HandFontId, looks: object) {
  const { entry, data } = everyKindPlanner(monday)
  const words = (characters: number) => long(language, characters)
  const limits: Record<string, number> = {
    text: 400,
    name: MAX_PEN_NAME,
    title: 60,
    cap: PHOTO_LIMITS.cap,
    cat: 12,
  }
  const lengthen = (value: unknown, key = ''): unknown => {
    if (typeof value === 'string') return /[가-힣]/.test(value) ? words(limits[key] ?? 400) : value
    if (Array.isArray(value)) return value.map((one) => lengthen(one, key))
    if (!value || typeof value !== 'object') return value
    return Object.fromEntries(Object.entries(value).map(([own, one]) => [own, lengthen(one, own)]))
  }
  const filled = lengthen(data) as PlannerData
  const ext = { ...filled.ext, paper: { font: { hf: hand } }, looks: { pages: looks } } as Ext
  // A cover is composed by hand, with the words in sight.
  ext.cover = data.ext.cover as Ext[string]
  for (const [namespace, records] of Object.entries(ext)) {
    if (namespace.startsWith('ins-'))
      for (const record of Object.values(records)) {
        const fields = INSERT_FIELDS.filter(
          (field) => !/^(l[akp]\d+|wx|mood)$/.test(field) && (field !== 'text' || record.look !== 'grid'),
        )
        for (const field of fields) record[field] = words(insertFieldLimit(field, String(record.k)))
      }
    if (namespace.startsWith('mev-'))
      for (const record of Object.values(records)) record.text = words(MONTH_EVENT_LIMITS.text)
    if (namespace.startsWith('month-')) {
      for (const habit of ['h1', 'h2', 'h3'])
        records[habit] = { ...records[habit], name: words(MONTH_PLAN_LIMITS.habitChars) }
      for (const list of ['goals', 'todo'])
        for (const line of [1, 2, 3, 4]) (records[list] ??= {})[`t${line}`] = words(40)
      records.memo = { ...records.memo, text: words(MONTH_PLAN_LIMITS.memoChars) }
    }
  }
  const day = filled.days[monday]!
  const tasks = Array.from({ length: 15 }, (_, row): Task => {
    return { id: `T${row}`, text: words(400), mark: 0, row, cat: day.tasks[0]!.cat!, ...day.tasks[row] }
  })
  const notes = Array.from({ length: 24 }, (_, row): DayNote[] => {
    const marker = {
      id: `M${row}`,
      kind: 'meal',
      start: row * 6 + 4,
      end: row * 6 + 5,
      text: '',
      mk: markerKey(row),
    } as const
    const note = {
      id: `N${row}`,
      kind: 'text',
      start: row * 6 + (row % 4),
      end: row * 6 + (row % 4),
      text: words(500),
    } as const
    return row < MAX_MARKERS ? [marker] : [note]
  }).flat()
  const memos = Array.from({ length: 6 }, () => words(400))
  const ddays = [day.ddays[0]!, { ...day.ddays[0]!, id: 'D2', wd: true }]
  const full = { ...day, tasks, notes, memos, memoTags: memos, ddays }
  const tags = { ...filled.days['2026-03-12'], memos, memoTags: memos }
  const days = { ...filled.days, [monday]: full, '2026-03-12': tags } as PlannerData['days']
  const whole = { ...filled, days, ext: ext as PlannerData['ext'] }
  return { data: whole, entry: { ...entry, name: words(60) } }
}

const markerKey = (at: number) => `c-0000000${(at % 12).toString(16)}`
function ownMarkers(language: Language): MarkerItems {
  const keys = Array.from({ length: MAX_MARKERS - 4 }, (_, at) => markerKey(at))
  return Object.fromEntries(keys.map((key, o) => [key, { n: long(language, 10), i: 'star', o, s: 1, tt: 1, total: 1 }]))
}

const hands = Object.keys(HAND_FONTS) as HandFontId[]
/** The looks that weeks and months have in turn. */
const looks = [{}, { w: 'diary', m: 'events' }, { w: 'ledger', m: 'ledger' }] as const

afterEach(() => {
  setLanguage('ko')
  setMarkerItems(null)
})

async function faultsOn(store: PlannerStore, page: GalleryEntry, name: string): Promise<string[]> {
  const kind = page.type === 'weekly' || page.type === 'monthly' ? page.type : 'daily'
  const front = page.type === 'cover' || page.type === 'motto' ? page.type : null
  const { width } = PAGE_DESIGN_SIZE[kind]
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  flushSync(() =>
    root.render(<PageThumb {...{ store, kind, front, width }} day={page.day ?? monday} slot={page.k} eager />),
  )
  await partsLoaded()
  // A face that stands in for missing letters is fetched once they are laid out, and changes their widths.
  place.getBoundingClientRect()
  await document.fonts.ready
  await new Promise(requestAnimationFrame)
  const faults = strayWords(place.firstElementChild!, { apart: laidByHand })
  root.unmount()
  place.remove()
  return faults.map((fault) => `${name}: ${fault}`)
}

test.each(['ko', 'en'] as const)('in %s no words go astray on any page', async (language) => {
  const faults: string[] = []
  setLanguage(language)
  setMarkerItems(ownMarkers(language))
  for (const [at, hand] of hands.entries()) {
    if (!import.meta.env.EVERY_HAND && at % 2 === ['ko', 'en'].indexOf(language)) continue
    const look = looks[at % looks.length]!
    const { data, entry } = fullPlanner(language, hand, look)
    const store = createPlannerStore()
    store.useMemoryBook(entry, data)
    const pages = galleryEntries(data, entry, monday, 1).filter((page) => isEntryWritten(data, page))
    for (const page of pages)
      faults.push(...(await faultsOn(store, page, `${language} ${hand} ${page.id} ${page.kind ?? ''}`)))
  }
  expect(faults).toEqual([])
})
