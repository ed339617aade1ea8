// Builds a demo planner: several written weeks that end on the day it is built.
import { setDateStyleIn } from '../../calendar/date-style.ts'
import { addDaysToKey } from '../../calendar/day-key.ts'
import { formatDayKey, stampOfDay } from '../../calendar/local-dates.ts'
import { newPlannerData } from '../../records/planner.ts'
import type { BookEntry, PlannerData } from '../../records/types.ts'
import { currentLanguage, type Language } from '../../texts/translate.ts'
import { say } from '../sample-text.ts'
import { SeededIdGenerator } from '../seeded-ids.ts'
import { DEMO_FACTS, type DemoPlannerKind, demoText } from './catalogue.ts'
import { buildDemoDeco } from './deco.ts'
import type { Demo } from './demo.ts'
import { buildDemoDiary } from './diary.ts'
import { buildDemoNotes } from './notes.ts'
import type { DemoPhotos } from './photos.ts'
import { buildDemoStudy } from './study.ts'
import { buildDemoWorklog } from './worklog.ts'

const builders = {
  diary: buildDemoDiary,
  worklog: buildDemoWorklog,
  notes: buildDemoNotes,
  study: buildDemoStudy,
  deco: buildDemoDeco,
} satisfies Record<DemoPlannerKind, (demo: Demo) => void>

export interface DemoOptions {
  readonly lang?: Language
  /** Where one is missing, its place stays empty. */
  readonly photos?: DemoPhotos
}

/** One kind built on one local day with the same photos is the same planner, ids and all, on every device. */
export function buildDemoPlanner(
  kind: DemoPlannerKind,
  date: Date,
  { lang: language = currentLanguage(), photos = {} }: DemoOptions = {},
): { readonly book: BookEntry; readonly data: PlannerData } {
  const { cover, span, dateStyle } = DEMO_FACTS[kind]
  const last = formatDayKey(date)
  const first = addDaysToKey(last, 1 - span)
  const day = (index: number) => addDaysToKey(first, index)
  const ids = new SeededIdGenerator(`demo-${kind}-${last}`)
  const book: BookEntry = {
    id: ids.next(),
    name: demoText.in(language, `demo.${kind}`),
    start: stampOfDay(first),
    end: stampOfDay(last),
    cover,
    created: stampOfDay(last),
    isSample: true,
    sampleKind: kind,
  }
  const data = newPlannerData()
  builders[kind]({
    data,
    book,
    language,
    photos,
    days: Array.from({ length: span }, (_, index) => day(index)),
    first,
    last,
    day,
    newId: () => ids.next(),
    say: (text) => say(text, language),
  })
  setDateStyleIn(data, dateStyle)
  // A new object, so that nothing is remembered of it from a time when it was half written.
  return { book, data: { ...data } }
}
