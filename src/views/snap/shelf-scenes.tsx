// The shelf of somebody who has kept planners for a while, and the card that makes the first one.
import { useEffect, useState } from 'react'
import { DeskHome } from '../../book/shelf/desk-home.tsx'
import { addDays, startOfDay, toIsoSeconds } from '../../core/calendar/local-dates.ts'
import { COVER_PATTERNS } from '../../core/cover/design.ts'
import { libraryToText } from '../../core/records/library.ts'
import { bookToText, emptyPlannerData } from '../../core/records/planner.ts'
import type { BookEntry, ExtBag } from '../../core/records/types.ts'
import { buildSamplePlanner } from '../../core/samples/sample-planner.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { translate } from '../../core/texts/translate.ts'
import { PaperViewContext, plainPaper, type PaperView } from '../../paper/frame/page-context.ts'
import { PageFrame } from '../../paper/frame/page-frame.tsx'
import { plannerStore } from '../../store/planner-store.ts'
import type { StorageAdapter } from '../../store/types.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { runCommand } from '../commands/run.ts'
import { FirstRunCard } from '../first-run/first-run-card.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/**
 * The English shelf is written out by hand because it has a size and a kind of its own: 1100 by
 * 702 and weekly, where `shelf` is 639 by 1000 and daily.
 */
export const scenes = [
  ...drawnBy(ShelfScene, [
    { name: 'shelf', width: 639, height: 1000, kind: 'daily' },
    { name: 'shelf_en', width: 1100, height: 702, kind: 'weekly', variant: '8', lang: 'en' },
    { name: 'shelf_low', width: 860, height: 549, kind: 'weekly', variant: '8' },
    { name: 'shelf_laptop', width: 1060, height: 677, kind: 'weekly', variant: '11' },
    { name: 'shelf_small', width: 358, height: 560, kind: 'daily', variant: '11' },
  ]),
  ...drawnBy(FirstRunScene, [
    { name: 'first_run', width: 639, height: 1000 },
    { name: 'first_run_en', width: 639, height: 1000, lang: 'en' },
    { name: 'first_run_small', width: 358, height: 560 },
    { name: 'new_planner', width: 639, height: 1000, variant: 'more' },
  ]),
]

const view: PaperView = { ...plainPaper, strands: 'always' }
/**
 * Number 0 is the sample and one's own planners count from 1, so `idOf(12)` ends in 000000000012.
 * The written planners and the covers below are matched by these numbers.
 */
const idOf = (n: number) => `5E1F0000-0000-4000-8000-${String(n).padStart(12, '0')}`

/** So many planners of one's own, the first one written and open, and the sample behind them. */
export async function fillShelf(count: number, designs: readonly ExtBag[] = []): Promise<void> {
  const today = startOfDay(new Date())
  const sample = buildSamplePlanner(today, idOf(0), today)
  // Each planner starts 60 days before the one in front of it: 60 days ago, then 120, then 180.
  // The cover number moves on by 4 and wraps at 9, giving 4, 8, 3, 7; since 4 and 9 share no
  // factor, nine planners in a row all differ.
  const own = Array.from({ length: count }, (_, n): BookEntry => {
    const start = toIsoSeconds(addDays(today, -60 * (n + 1)))
    const name = n ? translate('새 플래너 {n}', { n: n + 1 }) : translate('내 플래너')
    return { id: idOf(n + 1), name, start, created: start, cover: (n * 4 + 4) % 9 }
  })
  const books = [...own, sample.book]
  const written = new Set([idOf(0), idOf(1)])
  // Patterns go to the even numbers, 2, 4, 6 and so on, so every second planner of one's own has
  // none from here.
  const covers = new Map(
    COVER_PATTERNS.map((pt, n) => [idOf(2 * n + 2), { cover: { look: { look: { kind: 'pattern', pt } } } }]),
  )
  const dataOf = (id: string) => {
    const data = written.has(id) ? sample.data : { ...emptyPlannerData(), ext: covers.get(id) ?? {} }
    // The sample is not in `own`, so `findIndex` gives -1, `designs[-1]` is undefined and
    // spreading it adds nothing. A design comes last and therefore replaces a pattern under the
    // same key.
    return { ...data, ext: { ...data.ext, ...designs[own.findIndex((book) => book.id === id)] } }
  }
  const storage: StorageAdapter = {
    // With a count of 0 there is no `own[0]`, and the library then names no active planner.
    readLibrary: async () => ({
      status: 'ok',
      text: libraryToText({ books, sampleSeeded: true, ...(own[0] && { activeID: own[0].id }) }),
    }),
    readBook: async (id) => ({
      status: 'ok',
      text: bookToText(dataOf(id)),
    }),
    // Writes succeed and go nowhere, so what is changed in a scene lasts only as long as the store
    // holds it.
    writeLibrary: async () => {},
    writeBook: async () => {},
    keepEdits: async () => {},
    deleteBook: async () => {},
  }
  setCommandRunner(runCommand)
  await plannerStore.load(storage)
}

function useShelf(count: number): boolean {
  const [filled, setFilled] = useState(false)
  useEffect(() => void fillShelf(count).then(() => setFilled(true)), [count])
  useSnapReady(filled)
  return filled
}

function ShelfScene({ scene }: { scene: SnapScene }) {
  // A variant of `8` means eight planners of one's own, nine with the sample; without a variant
  // there are two in all.
  const filled = useShelf(Number(scene.variant ?? 1))
  return (
    <PaperViewContext value={view}>
      {filled && <DeskHome kind={scene.kind ?? 'daily'} onNewPlanner={() => {}} />}
    </PaperViewContext>
  )
}

function FirstRunScene({ scene }: { scene: SnapScene }) {
  const first = scene.variant !== 'more'
  // The first run finds only the sample on the shelf; `more` has one planner of one's own as well.
  const filled = useShelf(first ? 0 : 1)
  return (
    <PaperViewContext value={view}>
      <PageFrame kind="daily" />
      {filled && <FirstRunCard firstRun={first} onClose={() => {}} />}
    </PaperViewContext>
  )
}
