/*
 * Builds the demo planners on fixed dates in June and August 2026 and checks what comes out,
 * mostly through the text that bookToText writes. The first block runs for each kind of demo:
 * stable ids, the right span of days, no page left out of the sequence, an unchanged round trip,
 * and words that suit the language and fit their fields. The later tests pin down single demos
 * with exact dates, counts and slots, so a change to the words or the calendar of those demos can
 * call for new numbers here. Many checks filter for offenders and expect an empty list, which
 * makes a failure print the offenders themselves.
 */
import { describe, expect, test } from 'vitest'
import { addDaysToKey } from '../../calendar/day-key.ts'
import { dayOfStamp, formatDayKey } from '../../calendar/local-dates.ts'
import { coverPhotoOf } from '../../cover/photo.ts'
import { cutInsertValue, INSERT_FIELDS } from '../../inserts/kinds.ts'
import { listInsertPages } from '../../inserts/pages.ts'
import { allInsertPhotos } from '../../inserts/photos.ts'
import { dayFaceOf } from '../../page-plan/faces.ts'
import { pagePositions } from '../../page-plan/sequence.ts'
import { extNames } from '../../records/ext-bag.ts'
import { bookToText, parseBookText } from '../../records/planner.ts'
import type { PlannerData } from '../../records/types.ts'
import type { Language } from '../../texts/translate.ts'
import { say, type SampleText } from '../sample-text.ts'
import { buildDemoPlanner } from './build.ts'
import { DEMO_FACTS, DEMO_KINDS, type DemoPlannerKind } from './catalogue.ts'
import { DECO_WORDS } from './deco-words.ts'
import { DIARY_WORDS } from './diary-words.ts'
import { NOTES_WORDS } from './notes-words.ts'
import { demoPhotoRecords } from './photos.ts'
import { STUDY_WORDS } from './study-words.ts'
import { jpeg, photos } from './testing.ts'
import { WORK_WORDS } from './worklog-words.ts'

/** From a Monday that begins a month to the Sunday after, and a weekend that begins one. */
const buildDays = [...[1, 2, 3, 4, 5, 6, 7].map((date) => new Date(2026, 5, date, 15)), new Date(2026, 7, 1, 15)]
/**
 * The default date of `build`: 1 June 2026 at 15:00, as months count from 0. The exact dates and
 * slots further down are worked out from it, unless a test passes another day.
 */
const monday = buildDays[0]!
const languages: readonly Language[] = ['ko', 'en']

/**
 * Keyed by the kind of demo, because the language test looks up `words[kind]`. A new kind in the
 * catalogue needs its words here before that lookup can type-check.
 */
const words = { diary: DIARY_WORDS, worklog: WORK_WORDS, notes: NOTES_WORDS, study: STUDY_WORDS, deco: DECO_WORDS }

/**
 * Every call builds a fresh planner, so tests can compare two builds. The clock is passed in and
 * never read from the machine, which keeps the results the same on whatever day the tests run.
 */
const build = (kind: DemoPlannerKind, lang: Language = 'ko', date = monday) =>
  buildDemoPlanner(kind, date, { lang, photos })
/**
 * Picks ids out of the written text, so it finds them wherever they stand, in references as well
 * as in the records themselves. The pattern is 8 hex digits, a hyphen and 27 more digits or
 * hyphens, the 36 characters of a UUID, in capitals only. The set drops repeats, such as a D-day's
 * id that turns up again as the `source` of its copy.
 */
const ids = (data: PlannerData) => new Set(bookToText(data).match(/[0-9A-F]{8}-[0-9A-F-]{27}/g))

describe.each(DEMO_KINDS)('the %s demo', (kind) => {
  test('has the same ids all day long in both languages, and others on the next day', () => {
    const first = ids(build(kind).data)
    // Changes the language and the hour together, 15:00 against 23:59, so neither may have a part
    // in the ids.
    expect(ids(build(kind, 'en', new Date(2026, 5, 1, 23, 59)).data)).toEqual(first)
    // One day later not a single id may return; the filter leaves just the shared ones, so a
    // failure names them.
    expect([...ids(build(kind, 'ko', buildDays[1]).data)].filter((id) => first.has(id))).toEqual([])
  })

  test('ends on any day it is built, shows every page it wrote, and reads back from its file unchanged', () => {
    for (const date of buildDays) {
      const { book, data } = build(kind, 'ko', date)
      const [from, to] = [dayOfStamp(book.start)!, dayOfStamp(book.end)!]
      // Two checks in one comparison: the span counts both its ends, hence the minus one, and the
      // last day is the day of the build. A span of 28 days built on 1 June would have to start on
      // 5 May, since 5 May plus 27 days is 1 June.
      expect([addDaysToKey(from, DEMO_FACTS[kind].span - 1), to]).toEqual([to, formatDayKey(date)])
      // 1 is Monday and 7 is Sunday. The start of the week is tried both ways because it is an
      // input to the page sequence, and no page may drop out under either.
      for (const weekStart of [1, 7] as const) {
        const { front, positions } = pagePositions(data, book, { from, to, weekStart })
        // Pages in `front` come apart from `positions`, so both are gathered before asking which
        // inserts are missing.
        const shown = new Set([...front, ...positions].map(({ page }) => page))
        expect(listInsertPages(data).filter(({ id }) => !shown.has(id))).toEqual([])
      }
      // `toEqual` takes a property that is undefined and one that is absent for the same, which
      // suits a text form that cannot hold undefined.
      expect(parseBookText(bookToText(data))).toEqual(data)
    }
  })

  test('is all English in English, fits its fields, and links to no real place', () => {
    for (const language of languages) {
      const { data } = build(kind, language)
      // The categories are emptied in a copy, so that whatever they hold does not count in the
      // search for Korean letters; `data` itself stays whole for the checks below.
      const text = bookToText({ ...data, prefs: { ...data.prefs, categories: [] } })
      // The range covers the composed Hangul syllables. The check works in both directions: a
      // Korean build must contain at least one, and an English build none, so a pair with Korean
      // left in its second place fails here.
      expect(/[가-힣]/.test(text)).toBe(language === 'ko')
      expect((text.match(/https?:\/\/[^/"]+/g) ?? []).filter((host) => !host.endsWith('.example'))).toEqual([])
      // Subtitles and the names of bookmarks are cut as they are stored.
      const said = Object.values<SampleText>(words[kind]).map((pair) => JSON.stringify(say(pair, language)))
      // Each wording was put through JSON.stringify so that it looks as it does in the file: a
      // line break is the two characters \n, and the quotes at both ends make it match a whole
      // string. Words that were shortened on the way in are therefore reported, not accepted as a
      // part of something longer.
      expect(said.filter((one) => !text.includes(one))).toEqual([])
      // Cutting a value that already fits must give it back unchanged. Fields that are absent or
      // hold something other than a string are skipped.
      for (const { item } of listInsertPages(data))
        for (const field of INSERT_FIELDS)
          if (typeof item[field] === 'string') expect(cutInsertValue(field, item[field], item.k)).toBe(item[field])
    }
  })
})

test.each(languages)('in %s a task that was moved on stands once on the next day', (language) => {
  // The counts are the moved tasks in each demo. They keep the test from passing on an empty list,
  // and have to follow when a task in those demos is marked as moved or stops being so.
  for (const [kind, count] of [
    ['worklog', 5],
    ['study', 2],
  ] as const) {
    // The records come in the order in which the days were first written, as their keys are not
    // whole numbers. The next day is thus the next one with a record, not the next date: a task
    // moved on from a Friday can be found on the Monday.
    const days = Object.values(build(kind, language).data.days)
    // Each task with mark 4 yields one list: a true or false for every task with the same text on
    // the next day. [true] means exactly one stands there and it points back to the right id. A
    // lost task gives [], and one written both as carried and as the day's own gives two values.
    const carried = days.flatMap(({ tasks }, index) =>
      tasks
        .filter(({ mark }) => mark === 4)
        .map(({ id, text }) =>
          days[index + 1]!.tasks.filter((task) => task.text === text).map((task) => task.carriedFrom === id),
        ),
    )
    expect(carried).toEqual(Array.from({ length: count }, () => [true]))
  }
})

test('a work log built on a Sunday is released on the Friday before, with nothing marked yet', () => {
  // The seventh build day is Sunday 7 June 2026, two days after the Friday that the expected
  // values name.
  const { days, prefs } = build('worklog', 'ko', buildDays[6]).data
  // The three values are the number of days with a record, the last of them, and the date of the
  // first D-day. The second shows that the weekend gets no record, the third that the release
  // lands on the last working day.
  expect([Object.keys(days).length, Object.keys(days).at(-1), dayOfStamp(prefs.ddays[0]!.date)]).toEqual([
    30,
    '2026-06-05',
    '2026-06-05',
  ])
  // 0 is the mark of an open task, so the four tasks of the release day are still to be done.
  expect(days['2026-06-05']!.tasks.map(({ mark }) => mark)).toEqual([0, 0, 0, 0])
  // Compares the last D-day copied onto two neighbouring days. On 25 May the monthly date is still
  // that same day; on 26 May it has passed, so the copy already aims at 25 June.
  const payDays = ['2026-05-25', '2026-05-26'].map((day) => dayOfStamp(days[day]!.ddays.at(-1)!.date))
  expect(payDays).toEqual(['2026-05-25', '2026-06-25'])
})

test('the study planner’s time-log day is painted as it is logged', () => {
  const { data } = build('study')
  // Slots are ten minutes long and start at 6:00, so 74 up to but not including 100 runs from
  // 18:20 to 22:40. A negative pen means unpainted and becomes a dot. The run of nine 1s covers
  // slots 78 to 86, which is 19:00 until 20:30: (19 - 6) * 6 is 78 and (20.5 - 6) * 6 is 87, the
  // first slot left out. Including an unpainted slot at each end shows that the painting neither
  // starts early nor runs over.
  const painted = data.days['2026-05-31']!.slots.slice(74, 100).map((pen) => (pen < 0 ? '.' : pen))
  expect([dayFaceOf(data, '2026-05-31'), painted.join('')]).toEqual(['tlog', '.666111111111.22222333366.'])
})

test('a photo is stored once however often it shows, and one that is no JPEG leaves only its places empty', () => {
  const { data } = build('diary')
  // DIARY_ENTRIES places 11 photos but names just six different pictures: cake, walk, sky, ticket,
  // cafe and sea. Each is stored once under a `dimg-` name, and 1080 is the width of the cover
  // photo. Adding a photo to an entry raises the first number, and a new picture the second as
  // well.
  expect([allInsertPhotos(data).length, extNames(data, /^dimg-/).length, coverPhotoOf(data)?.photo.w]).toEqual([
    11, 6, 1080,
  ])

  // Two ways of being no usable picture: three bytes that are not a JPEG at all, and a real one
  // broken off after seven bytes. Both must be left out of the records without an error, so
  // `broken` is expected to be an empty object.
  const broken = demoPhotoRecords({ 'demo-sea': Uint8Array.of(1, 2, 3), 'demo-sky': jpeg(1080, 810, 0).slice(0, 7) })
  const bare = buildDemoPlanner('diary', monday, { photos: broken }).data
  expect([broken, allInsertPhotos(bare), coverPhotoOf(bare)]).toEqual([{}, [], null])
  // The pages are counted against the build with photos: missing pictures may cost the photos and
  // the cover, but not a page.
  expect(listInsertPages(bare)).toHaveLength(listInsertPages(data).length)
})
