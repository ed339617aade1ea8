// One written diary page of a demo planner, with all that lies on it.
import type { DayKey } from '../../records/types.ts'
import type { SampleText } from '../sample-text.ts'
import type { Demo } from './demo.ts'
import {
  addDemoDoodle,
  addDemoHighlight,
  addDemoLayers,
  addDemoPhoto,
  type DemoHighlight,
  type DemoLayer,
  type DemoPhotoSpec,
  onInsert,
} from './layers.ts'
import { promisedPages, writeDemoPlanPage } from './pages.ts'

export interface DemoEntry {
  readonly title: SampleText
  readonly text: SampleText
  readonly line?: SampleText
  readonly wx?: 'sun' | 'cloud' | 'rain' | 'wind'
  readonly mood?: 'excited' | 'happy' | 'calm' | 'tired'
  /** The modules that show; weather and mood when absent. */
  readonly mods?: string
  readonly cm?: SampleText
  readonly pp?: 2
  readonly photos?: readonly DemoPhotoSpec[]
  /** They have fixed places: whoever changes the words under them keeps their length, in both languages. */
  readonly highlights?: readonly DemoHighlight[]
  readonly layers?: readonly DemoLayer[]
  readonly doodle?: readonly [x: number, y: number]
}

/** By the number of their day, from 0. */
export type DemoEntries = ReadonlyMap<number, DemoEntry>

/** `dday` is the id of the day's D-day copy. Answers the id of the page. */
export function writeDemoDiaryEntry(demo: Demo, day: DayKey, entry: DemoEntry, time: Date, dday?: string): string {
  const { photos = [], highlights = [], layers = [], doodle, ...fields } = entry
  const dd = entry.mods?.includes('dday') ? dday : undefined
  const page = writeDemoPlanPage(demo, promisedPages(demo, [day], 'diary')[0]!, { ...fields, dd }, time)
  for (const [index, photo] of photos.entries()) addDemoPhoto(demo, page, photo, time, index + 1)
  for (const highlight of highlights) addDemoHighlight(demo, page, highlight, time)
  addDemoLayers(demo, onInsert(page), layers, time, photos.length + 1)
  if (doodle) addDemoDoodle(demo, page, ...doodle, time)
  return page
}
