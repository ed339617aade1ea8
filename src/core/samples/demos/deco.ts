// The demo deco diary: four weeks of pads, stickers, photos and highlighter, lying over each other.
import { setCoverDesignIn } from '../../cover/design.ts'
import type { SampleText } from '../sample-text.ts'
import { addDemoDayTasks, addDemoDDay, copyDemoDDay } from './days.ts'
import {
  DECO_COVER,
  DECO_ENTRIES,
  DECO_MONTHS,
  DECO_TASKS,
  DECO_WORDS as words,
  LOVED_THINGS,
  STICKER_SHEET,
} from './deco-words.ts'
import { type Demo, demoTime } from './demo.ts'
import { writeDemoDiaryEntry } from './diary-entry.ts'
import { addDemoHintPad, addDemoLayers, type DemoLayer, ON_COVER, onInsert, setDemoCoverPhoto } from './layers.ts'
import { addDemoMonths } from './months.ts'
import { addDemoBookmark, addDemoInsertAfterDay, addDemoStartNote, applyDemoPreset } from './pages.ts'

/**
 * Counted from 0, so this is the tenth day. It must be a key of DECO_ENTRIES, and that entry must
 * name `dday` in its `mods`, as entry 9 does with 'dday,cm'. With 10, for example, no entry would
 * match, no copy of the D-day would be made, and the cake page would get no id to show.
 */
const BIRTHDAY = 9

/**
 * Builds the diary by changing `demo.data` in place and returns nothing. The order of the calls
 * matters in two ways: later steps use the ids of pages made earlier, and `newId` hands out its
 * ids in sequence, so moving a call that draws one changes which id the following things get.
 */
export function buildDemoDeco(demo: Demo): void {
  const { data, day, last } = demo
  // Stands before the entries, each of which takes the first 'diary' page that promisedPages names
  // for its day and has no fallback when there is none.
  applyDemoPreset(demo, 'diaryOnly', true)
  // Must exist before the loop, since the copy on the birthday page takes its title from this
  // D-day and keeps its id as `source`. No repeat rule is passed, so it is a single date.
  const birthday = addDemoDDay(demo, words.birthday, day(BIRTHDAY))
  // The map is walked for its effect as well as for the page ids it collects. A Map keeps the
  // order in which its entries were written, so `pages` runs from day 0 to day 27.
  const pages = [...DECO_ENTRIES].map(([index, entry]) => {
    // Only day 9 gets a copy in its own list of D-days; every other entry passes undefined.
    const copy = index === BIRTHDAY ? copyDemoDDay(demo, birthday, day(index)) : undefined
    return writeDemoDiaryEntry(demo, day(index), entry, demoTime(day(index), 21, 30), copy)
  })
  // Page 0 belongs to day 0 because DECO_ENTRIES lists that day first; the `!` relies on the list
  // not being empty.
  const firstPage = onInsert(pages[0]!)
  // Day 6 has no diary entry, so this page falls between the entries of days 5 and 7. Its target
  // is dropped, as no bookmark or hint needs it.
  addCollage(demo, 6, words.stickerSheet, STICKER_SHEET)
  const loved = addCollage(demo, 20, words.lovedThings, LOVED_THINGS)
  addDemoMonths(demo, DECO_MONTHS, demoTime(last, 22))

  // Half an hour after the months and an hour after the time of a diary entry, so the bookmarks
  // and the cover layers carry the latest time used here.
  const lateAtNight = demoTime(last, 22, 30)
  addDemoBookmark(demo, firstPage.at, words.firstMark, lateAtNight)
  addDemoBookmark(demo, loved.at, words.lovedMark, lateAtNight)
  setDemoCoverPhoto(demo, 'demo-cake')
  // This setter takes the bare planner data, not the demo, so the subtitle has to be put into the
  // right language here.
  setCoverDesignIn(data, { card: 'tape', pos: 'bottom', sub: demo.say(words.subtitle) })
  addDemoLayers(demo, ON_COVER, DECO_COVER, lateAtNight)

  addDemoHintPad(demo, onInsert(addDemoStartNote(demo, words.start)), 'blossom', 800, 1240, words.decorateHint)
  // The two hints on the first page share the height 1150 and stand side by side at 90 and 510,
  // away from that entry's own pads at 760 and 900.
  addDemoHintPad(demo, firstPage, 'mint', 90, 1150, words.orderHint)
  addDemoHintPad(demo, firstPage, 'sky', 510, 1150, words.coverHint)
  // Tasks join the day records that already exist: demoDay makes a new one only where there is
  // none, so the D-day copy written on day 9 stays. Days without an entry, such as 23, get their
  // tasks too.
  addDemoDayTasks(demo, DECO_TASKS)
}

/**
 * Adds a titled blank note page after the given day and lays the layers on it, all dated 22:00 of
 * that day. The target it returns serves for laying more on the page, and its `at` is what a
 * bookmark needs.
 */
function addCollage(demo: Demo, afterDay: number, title: SampleText, layers: readonly DemoLayer[]) {
  const time = demoTime(demo.day(afterDay), 22)
  const page = onInsert(addDemoInsertAfterDay(demo, demo.day(afterDay), 'note/blank', { title }, time))
  addDemoLayers(demo, page, layers, time)
  return page
}
