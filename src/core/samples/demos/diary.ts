// The demo diary: six weeks of diary pages with photos in every frame, modules, highlights and three days of two pages.
import { setCoverDesignIn } from '../../cover/design.ts'
import { addDemoDayTasks, addDemoDDay, copyDemoDDay } from './days.ts'
import { type Demo, demoTime } from './demo.ts'
import { writeDemoDiaryEntry } from './diary-entry.ts'
import { DIARY_ENTRIES, DIARY_MONTHS, DIARY_TASKS, DIARY_WORDS as words } from './diary-words.ts'
import { DATE_HINT } from './hints.ts'
import { addDemoHintPad, addDemoLayers, ON_COVER, onInsert, setDemoCoverPhoto, sticker } from './layers.ts'
import { addDemoMonths } from './months.ts'
import { addDemoBookmark, addDemoStartNote, applyDemoPreset } from './pages.ts'

/**
 * These count days on the same scale as the keys of DIARY_ENTRIES. The first and third need an
 * entry there, because pageOf looks up their pages.
 */
const [PERSIMMON_DAY, TRIP_DECIDED, TRIP_DAY, BIRTHDAY] = [10, 28, 39, 67]

export function buildDemoDiary(demo: Demo): void {
  const { data, day, last } = demo
  applyDemoPreset(demo, 'diaryOnly', true)
  const trip = addDemoDDay(demo, words.trip, day(TRIP_DAY))
  // The slice leaves the month and day of a year-first key, "MM-DD", which is the part a yearly
  // repeat can share between years.
  const yearly = { freq: 'yearly', on: [day(BIRTHDAY).slice(5)], start: day(BIRTHDAY) } as const
  const birthday = addDemoDDay(demo, words.birthday, day(BIRTHDAY), yearly)

  const pages = new Map<number, string>()
  for (const [index, entry] of DIARY_ENTRIES) {
    // The last day is tested first, so it counts down to the birthday even if it falls within the
    // trip's range. Days 28 to 39, both included, carry the trip, and other days carry nothing.
    const awaited = day(index) === last ? birthday : index >= TRIP_DECIDED && index <= TRIP_DAY ? trip : null
    const copy = awaited ? copyDemoDDay(demo, awaited, day(index)) : undefined
    // Should an index come up twice, the later page replaces the earlier one here, and bookmarks
    // and hints go to the later one.
    pages.set(index, writeDemoDiaryEntry(demo, day(index), entry, demoTime(day(index), 21, 10), copy))
  }
  // Works only after the loop above has filled the map. An index without an entry would slip past
  // the assertion and give the sheet "i:undefined".
  const pageOf = (index: number) => onInsert(pages.get(index)!)
  addDemoBookmark(demo, pageOf(PERSIMMON_DAY).at, words.grandmotherMark, demoTime(last, 21, 30))
  addDemoBookmark(demo, pageOf(TRIP_DAY).at, words.seaMark, demoTime(last, 21, 30))

  setDemoCoverPhoto(demo, 'demo-sea')
  setCoverDesignIn(data, { card: 'tape', pos: 'bottom', sub: demo.say(words.subtitle) })
  addDemoLayers(demo, ON_COVER, [sticker('sunny', 1080, 300, 12)], demoTime(last, 21, 40))
  addDemoMonths(demo, DIARY_MONTHS, demoTime(last, 21, 50))

  addDemoHintPad(demo, onInsert(addDemoStartNote(demo, words.start)), 'butter', 800, 1240, words.turnHint)
  addDemoHintPad(demo, pageOf(0), 'mint', 100, 1180, words.modulesHint)
  addDemoHintPad(demo, pageOf(0), 'sky', 740, 1180, DATE_HINT)
  addDemoHintPad(demo, pageOf(2), 'blossom', 100, 1000, words.photoHint)
  addDemoDayTasks(demo, DIARY_TASKS)
}
