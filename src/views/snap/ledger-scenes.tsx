// The household ledger: its sheets, its week and month, its dialogs and its tools.
import { useEffect, useMemo } from 'react'
import type { InsertKind } from '../../core/inserts/kinds.ts'
import { ledgerCategoriesOf } from '../../core/ledger/categories.ts'
import { ledgerConfigOf } from '../../core/ledger/records.ts'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { DayKey, PageKind } from '../../core/records/types.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PaperViewContext, type PaperView, plainPaper } from '../../paper/frame/page-context.ts'
import { closeLedgerDialog } from '../../paper/ledger/dialog-store.ts'
import { LedgerDialogHost } from '../../paper/ledger/dialogs/host.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { type PlannerStore, PlannerStoreContext } from '../../store/planner-store.ts'
import { mirrorStore } from '../../store/shared/mirror.ts'
import { buildMirror } from '../../store/shared/send-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { ledgerToolsStore, type LedgerToolsSummary } from '../../ui/state/ledger-tools.ts'
import { FixedToday } from '../../ui/state/today.ts'
import { PaletteStage } from '../palette/stage.tsx'
import { type Household, LEDGER_MONTH, LEDGER_TODAY, sampleLedger } from './sample-ledger.ts'
import { plannerOfMonth } from './sample-months.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'

/**
 * One row of the table below. What is left out is filled in by LedgerScene: slot 0, the day
 * LEDGER_TODAY and no steps. A missing household differs from null: missing gives the sample
 * ledger with its own defaults, null gives no ledger records.
 */
interface Shown {
  readonly kind: PageKind
  readonly slot?: number
  readonly day?: DayKey
  /** Null for a ledger in which nothing is written. */
  readonly household?: Household | null
  /** A sheet that is added to the day. */
  readonly add?: InsertKind
  readonly steps?: readonly (() => void)[]
  readonly sunday?: true
}

/**
 * Sends a made-up mouse event to the ledger row marked 2. It bubbles, so handlers further up
 * receive it as well. The row must already be drawn when the step runs, or the query finds null
 * and the step throws.
 */
const pointer = (type: string, dy: number) => () => {
  const row = document.querySelector('[data-ledger-row="2"] [data-ruled-field]')!
  row.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse', clientY: dy }))
}

/**
 * Three common starting points. A row spreads one of them and adds what differs, so a change here
 * reaches each scene built on it.
 */
const day = { kind: 'daily', slot: 1 } as const
const monthSheet = { kind: 'daily', slot: 2, add: 'ledgerm' } as const
const summary = { kind: 'monthly', slot: 1 } as const
/**
 * The key is both the variant by which LedgerScene finds its row and the end of the scene's name.
 * day_empty adds its own sheet, because a null household brings no records that could hold one.
 * day_lifted presses at 0, lets one empty step pass and then moves to 95, so that press and move
 * do not fall into the same step.
 */
const shown: Readonly<Record<string, Shown>> = {
  day_empty: { ...day, household: null, add: 'ledger' },
  day: { ...day, household: { budget: 1_500_000 } },
  day_crowded: { ...day, household: { fixed: 64 } },
  day_lifted: { ...day, steps: [pointer('pointerdown', 0), () => {}, pointer('pointermove', 95)] },
  week_sheet: { kind: 'daily', slot: 2, add: 'ledgerw' },
  month_sheet: monthSheet,
  week: { kind: 'weekly', day: '2026-08-17' },
  week_sunday: { kind: 'weekly', day: '2026-08-24', household: { categories: 25, fixed: 25 }, sunday: true },
  week_empty: { kind: 'weekly', day: '2026-08-31', household: null },
  calendar: { kind: 'monthly' },
  calendar_over: { kind: 'monthly', household: { budget: 500_000 }, steps: [press('[data-ledger-budget-edit]')] },
  summary_3: { ...summary, household: { categories: 3, fixed: 0 } },
  summary_9: { ...summary, household: { categories: 9 } },
  summary_25: { ...summary, household: { categories: 25, fixed: 25 } },
  summary_empty: { ...summary, household: null },
  fixed: { ...summary, household: { fixed: 25 }, steps: [press('[data-ledger-fixed-more-button]')] },
  settings: { ...monthSheet, household: { fixed: 3 }, steps: [press('[data-ledger-manage]')] },
  categories: { ...day, steps: [() => ledgerToolsStore.setState({ manage: true }), press('.ld-swatch', 1)] },
  form: { ...day, steps: [press('[data-ledger-auto-tap="new"]'), press('.ld-foot button', 1)] },
}

/**
 * The scene has the proportions of its page, at half the design size for a daily page and 0.7 for
 * weekly and monthly ones, rounded to whole pixels. The key weekStart appears just for rows with
 * sunday; spreading undefined adds nothing.
 */
const pageScenes = Object.entries(shown).map(([variant, { kind, sunday }]): SnapScene => {
  const scale = kind === 'daily' ? 0.5 : 0.7
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  const size = { width: Math.round(width * scale), height: Math.round(height * scale) }
  return { name: `ledger_${variant}`, variant, ...size, ...(sunday && { weekStart: 'sunday' }) }
})

export const scenes = [
  ...drawnBy(LedgerScene, inBothLanguages(pageScenes)),
  ...drawnBy(
    ToolsScene,
    inBothLanguages([
      { name: 'ledger_palette', width: 140, height: 1000, variant: 'right' },
      { name: 'ledger_palette_row', width: 1200, height: 110, variant: 'top' },
    ]),
  ),
]

const view: PaperView = { ...plainPaper, strands: 'always' }

/**
 * Makes a planner whose weekly and monthly pages are ledgers. With {} as argument, as ToolsScene
 * calls it, household is undefined and the full sample is used. The extra sheet can be added only
 * after the planner exists, since it is written to the data the store has open.
 */
function plannerOf({ household, add }: Pick<Shown, 'household' | 'add'>): PlannerStore {
  const ext = household === null ? {} : sampleLedger(household)
  const planner = plannerOfMonth({ month: LEDGER_MONTH, written: 0, plan: { w: 'ledger', m: 'ledger' }, ext })
  if (add) planner.inserts.addOne(planner.getState().dataOf!, LEDGER_TODAY, add)
  return planner
}

function LedgerScene({ scene: { variant = '' } }: { scene: SnapScene }) {
  const { kind, slot = 0, day: date = LEDGER_TODAY, steps = [] } = shown[variant]!
  const planner = useMemo(() => plannerOf(shown[variant]!), [variant])
  // The empty step in front gives the page a turn before the first press or pointer event, which
  // look for their elements in the document.
  useSceneSteps(() => [() => {}, ...steps])
  // This hands closeLedgerDialog over as the clean-up, so it runs when the scene goes and not when
  // it starts. The open dialog is kept in a store outside the component and would otherwise
  // outlive the scene.
  useEffect(() => closeLedgerDialog, [])
  return (
    <PlannerStoreContext value={planner}>
      <FixedToday value={LEDGER_TODAY}>
        <PaperViewContext value={view}>
          <PageFace kind={kind} day={date} week={date} front={null} slot={slot} />
          <LedgerDialogHost />
        </PaperViewContext>
      </FixedToday>
    </PlannerStoreContext>
  )
}

/**
 * Draws the palette without a planner page beside it. The palette gets its state through the
 * mirror and the shared store, so the effect builds a sample planner, turns it into a mirror and
 * fills both by hand.
 */
function ToolsScene({ scene: { variant } }: { scene: SnapScene }) {
  useEffect(() => {
    const state = plannerOf({}).getState()
    const mirror = buildMirror(state)
    // The categories come from the same sample planner as the mirror, so the two agree. The second
    // one is taken as the tool in hand, which needs a ledger with at least two.
    const cats = ledgerCategoriesOf(ledgerConfigOf(state.data), currentLanguage())
    const ledgerTools: LedgerToolsSummary = {
      shown: true,
      day: true,
      tool: { kind: 'cat', name: cats[1]!.name },
      pen: 'red',
      cats,
    }
    const paperTools = { shown: true, diary: false, on: false, tool: 'pen', pen: 'black', marker: 'yellow', paint: 0 }
    // The mirror is spread first, so ready and the open page override what buildMirror gave. The
    // shared store below names the same kind, 'daily'.
    mirrorStore.setState({ ...mirror, ready: true, nav: { ...mirror.nav, kind: 'daily', front: null } }, true)
    sharedStore.setState({ kind: 'daily', ext: { ledgerTools, paperTools } })
    // Empties ext again, so that the ledger and paper tools do not stay behind for whatever is
    // shown next.
    return () => sharedStore.setState({ ext: {} })
  }, [])
  useSceneSteps(() => [])
  return (
    <div style={{ position: 'fixed', inset: 0, background: '#d9d9d9' }}>
      <PaletteStage
        side={variant === 'top' ? 'top' : 'right'}
        room={{ width: 4000, height: 4000 }}
        open
        onSize={() => {}}
      />
    </div>
  )
}
