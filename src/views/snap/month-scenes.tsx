// The monthly page in its looks and states.
import { useEffect, useMemo } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PaperViewContext, type PaperView, plainPaper } from '../../paper/frame/page-context.ts'
import { MonthEventEditorLayer } from '../../paper/monthly/events/editor.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { setBridgeHolidays } from '../../store/device/options.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { type PlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { addSampleInsert, plannerOfMonth, writeEvents, writeMonthPlan } from './sample-months.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'

const inWindow = (variant: string): SnapScene => ({ name: `monthly_${variant}`, width: 1400, height: 894, variant })

/**
 * The written month is drawn at two sizes from the same variant; the other scenes share one window
 * size and differ by variant alone.
 */
export const scenes = drawnBy(
  MonthScene,
  inBothLanguages([
    { name: 'monthly', width: 2000, height: 1277, variant: 'written' },
    { name: 'monthly_small', width: 860, height: 549, variant: 'written' },
    ...['blank', 'veils', 'events', 'editor', 'list', 'bridge'].map(inWindow),
  ]),
)

const view: PaperView = { ...plainPaper, strands: 'always' }

/** The written month is the present one, so that it shows today's ring. */
function sampleOf(variant: string): { planner: PlannerStore; month: string } {
  // The planner is opened on April, but the plan is written for March, so the blank page has a
  // month before it with a plan.
  if (variant === 'blank') {
    const planner = plannerOfMonth({ month: '2026-04', written: 0 })
    writeMonthPlan(planner, '2026-03', 0)
    return { planner, month: '2026-04' }
  }
  // The written variant follows the real date and so changes from day to day; the others stand on
  // fixed months.
  const month = variant === 'written' ? todayKey().slice(0, 7) : variant === 'bridge' ? '2026-05' : '2026-03'
  const events = ['events', 'editor', 'list'].includes(variant)
  // For the written month the days are filled up to today: a key ending in '07' gives 7. Otherwise
  // 18 days are written for the veils and 11 for the rest.
  const written = variant === 'written' ? Number(todayKey().slice(8)) : variant === 'veils' ? 18 : 11
  const plan = events ? ({ m: 'events' } as const) : variant === 'veils' ? { off: [3, 6, 7] } : {}
  const planner = plannerOfMonth({ month, written, plan })
  writeMonthPlan(planner, month, written)
  if (variant === 'veils') planner.skipDay('2026-03-24')
  // The list and the editor need events to open on, so they share this data with the plain events
  // scene. The task sheet is added to the first day of the same month.
  if (events) {
    writeEvents(planner, month)
    addSampleInsert(planner, `${month}-01`, 'mtask', true)
  }
  return { planner, month }
}

function MonthScene({ scene: { variant = '' } }: { scene: SnapScene }) {
  const { planner, month } = useMemo(() => sampleOf(variant), [variant])
  // The option is set in each variant, to false as well, so the drawing does not depend on what
  // was set before. It comes ahead of the press that opens the list or the editor.
  useSceneSteps(() => [
    () => setBridgeHolidays(variant === 'bridge'),
    ...(variant === 'list' ? [press('[data-month] [aria-haspopup]')] : []),
    ...(variant === 'editor' ? [press('[data-month] > button', 1)] : []),
  ])
  // The option belongs to the device and not to this planner, so it is switched off again when the
  // scene is taken down.
  useEffect(() => () => setBridgeHolidays(false), [])
  return (
    <PlannerStoreContext value={planner}>
      <PaperViewContext value={view}>
        <PageFace kind="monthly" day={`${month}-01`} week={`${month}-01`} front={null} />
        <MonthEventEditorLayer />
      </PaperViewContext>
    </PlannerStoreContext>
  )
}
