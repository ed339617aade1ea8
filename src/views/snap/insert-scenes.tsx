// Every kind of inserted page, empty and written; a kept page, one of a later version, and the proverb of a partner's planner.
import { useMemo } from 'react'
import { insertKindChoice, type InsertKind, kindOfChoice } from '../../core/inserts/kinds.ts'
import { requestInsertPage } from '../../core/inserts/pages.ts'
import { INSERT_ROWS } from '../../core/inserts/table.ts'
import { pagesAroundDay } from '../../core/page-plan/sequence.ts'
import type { ExtBag } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PaperViewContext, type PaperView, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { todayKey } from '../../store/nav/moves.ts'
import { PlannerStoreContext } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'
import { addSampleInsert, plannerOfMonth, sampleProverb } from './sample-months.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

/** Diaries and ledgers have scenes of their own. */
const choices = INSERT_ROWS.filter(({ k }) => !/^(diary|ledger)/.test(k)).map(({ k, look }) =>
  insertKindChoice(k, look),
)
/**
 * The variant keeps its slash, since kindOfChoice reads it later, while the name gets an
 * underscore: 'note/grid' as blank becomes 'insert_note_grid_empty'.
 */
const scene = (variant: string, data: 'sample' | 'blank' = 'sample'): SnapScene => ({
  name: `insert_${variant.replace('/', '_')}${data === 'blank' ? '_empty' : ''}`,
  width: 639,
  height: 1000,
  variant,
  data,
})

export const scenes = drawnBy(
  InsertScene,
  inBothLanguages([
    ...choices.flatMap((choice) => [scene(choice), scene(choice, 'blank')]),
    scene('kept'),
    scene('unknown'),
    { ...scene('proverb'), name: 'daily_proverb' },
  ]),
)

const view: PaperView = { ...plainPaper, strands: 'always' }

/**
 * Records laid into the planner from the start, by variant. The unknown page has a kind this
 * program does not list, and it hangs on 2026-03-11, the day that sampleOf opens; the two dates
 * must stay the same.
 */
const stored: Readonly<Record<string, ExtBag>> = {
  unknown: { 'ins-2026-03': { later: { k: 'mindmap', at: 'd:2026-03-11', pos: 'after', t: '' } } },
  proverb: { partner: { link: { c: 'A'.repeat(22) } } },
}

function sampleOf({ variant = '', data }: SnapScene) {
  // Due dates are counted from today.
  const day = variant === 'mtask' ? todayKey() : '2026-03-11'
  const written = data === 'sample'
  // The month is cut from the day, so the due-date sheet gets the present month and the others
  // 2026-03. A blank scene has no written days; a sample has 13.
  const planner = plannerOfMonth({ month: day.slice(0, 7), written: written ? 13 : 0, ext: stored[variant] ?? {} })
  if (variant === 'proverb') planner.setComment(day, sampleProverb())
  else if (variant === 'kept') {
    // A kept page comes about by use: the day is turned into a note, written on and turned back
    // into a daily page. The state is read after the first swap, because the entry to write on
    // must be that of the note. The text has to go in before the second swap.
    planner.swapPage(day, 'note')
    const { data: before, activeBook, dataOf } = planner.getState()
    const entry = pagesAroundDay(before, activeBook()!, day, 1).main!
    planner.inserts.writeField(dataOf!, requestInsertPage(before, entry), 'text', sampleProverb())
    planner.swapPage(day, 'daily')
  } else if (variant !== 'unknown') {
    // The unknown variant skips this, as its page is already in the stored records.
    const { k, look } = kindOfChoice(variant)
    addSampleInsert(planner, day, k as InsertKind, written, look)
  }
  // The proverb is the comment of the day's own page, in slot 0. The other variants show the page
  // that follows it, in slot 1.
  return { planner, day, slot: variant === 'proverb' ? 0 : 1 }
}

function InsertScene({ scene: shown }: { scene: SnapScene }) {
  const { planner, day, slot } = useMemo(() => sampleOf(shown), [shown])
  useSnapReady(true)
  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={view}>
        <PageFace kind="daily" day={day} week={day} front={null} slot={slot} />
      </PaperViewContext>
    </PlannerStoreContext>
  )
}
