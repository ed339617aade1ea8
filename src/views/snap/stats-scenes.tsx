// The statistics of a planner that was kept for three months, of an empty one, and on the cards of a phone.
import { useEffect, useState } from 'react'
import { StatsDialog } from '../../book/shelf/stats/dialog.tsx'
import { mulberry32 } from '../../core/base/random.ts'
import { setDateStyleIn } from '../../core/calendar/date-style.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { weekKeyOf } from '../../core/calendar/weeks.ts'
import { pickNewPenColour } from '../../core/pens/new-pen.ts'
import { emptyDay } from '../../core/records/day.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import type { Mark, PlannerData, PlannerDraft } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { TouchStatsSheet } from '../../devices/touch/shelf/stats-sheet.tsx'
import { PaperViewContext, plainPaper, type PaperView } from '../../paper/frame/page-context.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { weekStart } from '../../store/device/week-start.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { showAsDevice } from './touch-device.ts'

const page = { width: 1400, height: 894 }

export const scenes = drawnBy(
  StatsScene,
  inBothLanguages([
    { name: 'stats', ...page },
    { name: 'stats_blank', ...page, data: 'blank' },
    { name: 'stats_many_pens', ...page, variant: 'many' },
    { name: 'stats_sunday', ...page, weekStart: 'sunday' },
    { name: 'stats_small', width: 860, height: 549 },
    { name: 'stats_phone', width: 390, height: 1560, variant: 'phone' },
    { name: 'tablet_stats', width: 1180, height: 820, variant: 'tablet' },
  ]),
)

const DAYS = 88
/** When a day's blocks of work begin, and how many cells they may have. */
const blocks = [
  [8, 8],
  [19, 18],
  [45, 20],
  [68, 10],
  [86, 16],
] as const

function newPlanner(): PlannerDraft {
  const data = emptyPlannerData()
  // A copy of the list, because `keptPlanner` pushes pens into it and the sample's own list must
  // not grow.
  data.prefs.categories = [...samplePlanner(currentLanguage()).data.prefs.categories]
  return data
}

function keptPlanner(many: boolean): PlannerData {
  const { data: sample } = samplePlanner(currentLanguage())
  const { ddays, tasks, comment } = sample.days[sampleDay]!
  const data = newPlanner()
  const pens = data.prefs.categories
  // Pens are added until there are twelve. Starting from five, the new ids would run from 105 to
  // 111. The remainder goes round the tasks for names, and each colour is picked with all the
  // earlier ones in view.
  while (many && pens.length < 12)
    pens.push({
      id: 100 + pens.length,
      name: tasks[pens.length % tasks.length]!.text,
      hex: pickNewPenColour(pens.map(({ hex }) => hex)),
      counts: true,
    })
  // The fixed seed gives the same numbers each time. Every draw uses one up, so a call of `below`
  // that is added or moved changes all that is drawn after it.
  const random = mulberry32(7)
  const below = (limit: number) => Math.floor(random() * limit)
  for (let back = 0; back < DAYS; back++) {
    // The last thirteen days, 0 to 12 back, are always there, and of the older ones about one in
    // seven is left out. Today must exist, since its `ddays` are set below.
    if (back > 12 && below(7) === 0) continue
    const day = (data.days[addDaysToKey(todayKey(), -back)] = emptyDay())
    day.dayOff = back === 6
    if (day.dayOff) continue
    for (const [at, [from, most]] of blocks.entries()) {
      const start = from + below(5)
      // Two times in three a block takes the pen of its own place, so there must be at least five
      // pens. A first block starting at 8 to 12 with 0 to 7 cells ends by 19, where the next may
      // begin. With `many`, 1.6 × 8 allows up to 12 cells, so blocks can overlap and the later one
      // wins.
      day.slots.fill(pens[below(3) ? at : below(pens.length)]!.id, start, start + below(many ? 1.6 * most : most))
    }
    // Two tasks in three get mark 1 at once, the others a mark from 0 to 4.
    day.tasks = tasks.map((task) => ({ ...task, mark: (below(3) ? 1 : below(5)) as Mark }))
    if (below(6) === 0) day.theme = below(9)
  }
  // The dates lie 9, 53 and 97 days ahead, and so on in steps of 44.
  data.days[todayKey()]!.ddays = ddays.map(({ id, title }, at) => ({
    id,
    title,
    date: addDaysToKey(todayKey(), 9 + 44 * at),
  }))
  data.weeks[weekKeyOf(todayKey(), weekStart())] = {
    goal: many ? comment + comment : tasks[0]!.text,
    review: '',
    stars: 0,
  }
  if (many) {
    setDateStyleIn(data, 'long')
    data.prefs.defaultTheme = 5
  }
  return data
}

const view: PaperView = { ...plainPaper, strands: 'always' }

const isTouch = (variant?: string) => variant === 'phone' || variant === 'tablet'

function StatsScene({ scene: { data, variant } }: { scene: SnapScene }) {
  const [book] = useState(() => samplePlanner(currentLanguage()).entry)
  const [stage, setStage] = useState<'empty' | 'drawn' | 'still'>('empty')
  useEffect(() => {
    if (isTouch(variant)) showAsDevice({ device: variant })
    // The frame is mounted only after this, so it finds the planner in the store at its first
    // render.
    plannerStore.useMemoryBook(book, data === 'blank' ? newPlanner() : keptPlanner(variant === 'many'))
    queueMicrotask(() => setStage('drawn'))
  }, [book, data, variant])
  // Acts once the frame is in the document, so that the animations it opens with are among those
  // waited for.
  useEffect(() => {
    if (stage === 'drawn')
      void Promise.all(document.getAnimations().map(({ finished }) => finished)).then(() => setStage('still'))
  }, [stage])
  useSnapReady(stage === 'still')
  const Frame = isTouch(variant) ? TouchStatsSheet : StatsDialog
  return (
    <PaperViewContext value={view}>
      {stage !== 'empty' && <Frame book={book} name={book.name} onClose={() => {}} onPress={() => {}} />}
    </PaperViewContext>
  )
}
