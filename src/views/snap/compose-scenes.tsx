// The planner wizard: every step in its window, in the smallest one and on a phone, and what opens over it.
import { useState } from 'react'
import { templateCoverDesign } from '../../core/cover/template-covers.ts'
import { newPagePlanRule, type NewRule } from '../../core/page-plan/rules.ts'
import { TEMPLATE_IDS, type TemplateId } from '../../core/page-plan/templates.ts'
import { wizardText } from '../../core/page-plan/wizard-texts.ts'
import { buildDemoPlanner } from '../../core/samples/demos/build.ts'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { CoverMiniature } from '../../paper/cover/face/still-cover.tsx'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { WIZARD_STEPS, type WizardStep } from '../../ui/state/composer.ts'
import { runCommand } from '../commands/run.ts'
import { InComposeWindow } from '../compose/own-window.ts'
import { WizardSession } from '../compose/wizard/session.ts'
import { PlannerWizard } from '../compose/wizard/wizard.tsx'
import { SettingsWindow } from '../settings/settings-window.tsx'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { press, useSceneSteps } from './steps.ts'
import { showAsDevice } from './touch-device.ts'

/**
 * The keys are appended to the scene names, and WizardScene looks for the word phone in the name.
 * The _phone ending therefore also switches the device, while _small changes nothing but the size.
 */
const rooms = {
  '': { width: 1240, height: 820 },
  _small: { width: 900, height: 640 },
  _phone: { width: 390, height: 800 },
}

interface Shown {
  readonly step: WizardStep
  /** Without one, a written planner is being arranged. */
  readonly template?: TemplateId
  readonly presses?: readonly (() => void)[]
}

/**
 * A template decides between the two modes: with one the wizard creates a planner, without one, as
 * in edit and rules, it arranges the full demo planner. The presses happen in the order given, so
 * a later one may rely on what an earlier one opened, as the switch in rules does.
 */
const shown: Readonly<Record<string, Shown>> = {
  start: { step: 'start', template: 'work' },
  days: { step: 'days', template: 'work' },
  day_pick: { step: 'days', template: 'notes', presses: [press('.wz-day button', 2)] },
  week: { step: 'week', template: 'ledger' },
  month: { step: 'month', template: 'ledger' },
  inserts: { step: 'inserts', template: 'notes' },
  place: { step: 'inserts', template: 'work', presses: [press('[data-card="cornell"] button')] },
  cover: { step: 'cover', template: 'diary', presses: [press('.wz-fields > .wz-pill')] },
  preview: { step: 'preview', template: 'work', presses: [press('.wz-leaf > button', 1)] },
  discard: { step: 'days', template: 'diary', presses: [press('.wz-close')] },
  edit: { step: 'inserts' },
  rules: { step: 'inserts', presses: [press('.wz-link'), press('.wz-rule [role="switch"]', 5)] },
}

/**
 * Twelve variants in three rooms make 36 scenes before the languages are applied. The two single
 * scenes reuse existing variants, since WizardScene can only draw a variant that has an entry in
 * the table above.
 */
export const scenes = [
  ...drawnBy(
    WizardScene,
    inBothLanguages([
      ...Object.keys(shown).flatMap((variant) =>
        Object.entries(rooms).map(([ending, room]): SnapScene => ({
          name: `compose_${variant}${ending}`,
          ...room,
          variant,
          optIn: true,
        })),
      ),
      { name: 'compose_over_page', width: 1400, height: 900, variant: 'start' },
      { name: 'compose_tablet', width: 820, height: 1180, variant: 'inserts', optIn: true },
    ]),
  ),
  ...drawnBy(CoversScene, inBothLanguages([{ name: 'compose_covers', width: 1880, height: 490, optIn: true }])),
  ...drawnBy(PaneScene, inBothLanguages([{ name: 'compose_pane', width: 760, height: 560, optIn: true }])),
]

/** With the demo's own four they are as many as a planner may have. */
const furtherRules: readonly NewRule[] = [
  { k: 'cornell', every: 'day', at: 'after' },
  { k: 'note', look: 'grid', every: 'book', at: 'after', n: 10 },
  { k: 'quote', every: 'year', at: 'before' },
  { k: 'wsum', every: 'week', at: 'after' },
  { k: 'mtask', every: 'month', at: 'after' },
  { k: 'mplan', every: 'day', at: 'before' },
  { k: 'ledgerw', every: 'week', at: 'after' },
  { k: 'atlas', every: 'month', at: 'before' },
]

/**
 * Opens the notes demo in memory with its end date taken off and the further rules added. Both the
 * arranging wizard and the settings pane start from it.
 */
function openFullPlanner(): void {
  const {
    book: { end: _end, ...book },
    data,
  } = buildDemoPlanner('notes', new Date())
  // The rules get the keys RULE-0 to RULE-7 and the numbers 10 to 17. Only those repeated every
  // day, cornell and mplan, also get weekdays; for the others the spread of false adds nothing.
  const rules = furtherRules.map((rule, at) => [
    `RULE-${at}`,
    {
      ...newPagePlanRule({ ...rule, from: todayKey() }, 10 + at, book.created),
      ...(rule.every === 'day' && { wd: [1, 4] }),
    },
  ])
  // Each level is spread again so that the demo's other ext entries and its own layout rules
  // survive. Assigning just the new rules would drop them.
  plannerStore.useMemoryBook(book, {
    ...data,
    ext: { ...data.ext, layout: { ...data.ext.layout, ...Object.fromEntries(rules) } },
  })
  setCommandRunner(runCommand)
  publishMirror()
}

function WizardScene({ scene: { name, variant = '' } }: { scene: SnapScene }) {
  const { step, template, presses = [] } = shown[variant]!
  // The device is read from the scene name: compose_days_phone gives phone, compose_tablet gives
  // tablet, and a name with neither word gives undefined and keeps the desktop look.
  const device = (['phone', 'tablet'] as const).find((kind) => name.includes(kind))
  // The initialiser runs during the first render, before the wizard is drawn. Its order matters:
  // the planner must be open before the session is made, because the session is handed the store's
  // state at that moment.
  const [session] = useState(() => {
    // Device scenes whose name ends in _en are shown dark, so one phone or tablet picture of a
    // variant covers the dark look and the others the light one.
    if (device) showAsDevice({ device, dark: name.endsWith('_en') })
    if (!template) openFullPlanner()
    const request = { mode: template ? 'create' : 'edit', step: WIZARD_STEPS.indexOf(step) } as const
    const made = new WizardSession(request, plannerStore.getState(), todayKey())
    if (template) made.pickTemplate(template)
    return made
  })
  // The empty steps at both ends put a step before the first press, when the wizard has just
  // appeared, and another after the last, when its effect has to show.
  useSceneSteps(() => [() => {}, ...presses, () => {}])
  // On a phone or tablet, and in the scene over the page, the wizard is told that it has no window
  // of its own.
  return (
    <InComposeWindow value={!device && !name.includes('over_page')}>
      <PlannerWizard session={session} />
    </InComposeWindow>
  )
}

function CoversScene() {
  useSceneSteps(() => [() => {}])
  const [books] = useState(() =>
    TEMPLATE_IDS.map((id) => ({ name: wizardText(`tpl.${id}`), ...templateCoverDesign(id, currentLanguage()) })),
  )
  // The scene is 1880 wide, which holds six covers exactly: 6 × 300 plus five gaps of 12 plus 10
  // of padding on each side.
  return (
    <div style={{ display: 'flex', gap: 12, padding: 10, background: '#888' }}>
      {books.map((book) => (
        <CoverMiniature key={book.name} book={book} width={300} years="2026" period="2026. 3. 1.  —" grain />
      ))}
    </div>
  )
}

/**
 * The planner is opened in a state initialiser, so this happens once and before the settings
 * window renders. The state itself is never read.
 */
function PaneScene() {
  useState(openFullPlanner)
  useSceneSteps(() => [() => {}])
  return <SettingsWindow pane="composition" />
}
