// Picks, types and opens the templates in the wizard, and measures it; see `compose.bench.ts`.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { planInsertFromCard } from '../../core/page-plan/placements.ts'
import { TEMPLATE_IDS } from '../../core/page-plan/templates.ts'
import type { ExtBag, ExtRecord } from '../../core/records/types.ts'
import '../../paper/text/fonts.css'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { installDesignTokens } from '../../ui/look/tokens.ts'
import { WIZARD_STEPS, type WizardStep } from '../../ui/state/composer.ts'
import { WizardSession } from './wizard/session.ts'
import { PlannerWizard } from './wizard/wizard.tsx'

// Runs the wizard on planners held in memory and answers numbers: milliseconds for a pick, a ratio
// for typing, counts for the templates. `open` replaces what is mounted by a fresh session over a
// full planner, and `timeOf` repeats a step on it with render and layout inside the timed span.
// The root, the planner store and the document are shared, so the measures must run one after the
// other.
installDesignTokens()
const root = createRoot(document.body.appendChild(document.createElement('div')))
const frame = () => new Promise(requestAnimationFrame)

function open(years: number, step: WizardStep, more: (day: string) => ExtBag = () => ({})): WizardSession {
  const { entry, data, day } = fullPlanner(years)
  // Unmounted before the book is swapped, so the old wizard does not render on the new data and
  // the next one mounts from nothing.
  flushSync(() => root.render(null))
  plannerStore.useMemoryBook(entry, { ...data, ext: { ...data.ext, ...more(day) } })
  const request = { mode: step === 'start' ? 'create' : 'edit', step: WIZARD_STEPS.indexOf(step) } as const
  const session = new WizardSession(request, plannerStore.getState(), addDaysToKey(day, -7))
  flushSync(() => root.render(<PlannerWizard session={session} />))
  return session
}

/** The median, each step until it is laid out. */
async function timeOf(step: (n: number) => void, inARow: number): Promise<number> {
  // Parts and fonts that arrive late would otherwise be counted in the first rounds.
  await frame()
  await partsLoaded()
  await document.fonts.ready
  const times: number[] = []
  for (let round = 0; round < 30; round++) {
    await frame()
    const start = performance.now()
    for (let n = 0; n < inARow; n++) {
      // The number runs on over the rounds: with five in a row, round 2 passes 10 to 14, so none
      // comes twice.
      flushSync(() => step(inARow * round + n))
      // Reading a rectangle forces the layout at once, which puts its cost inside the measured
      // time.
      document.body.getBoundingClientRect()
    }
    times.push((performance.now() - start) / inARow)
  }
  // Of the thirty sorted times this takes index 15, the upper of the two in the middle.
  return times.toSorted((a, b) => a - b)[times.length >> 1]!
}

export function picking(years: number): Promise<number> {
  const session = open(years, 'inserts')
  document.querySelector('.wz-order')!.scrollIntoView()
  // Taken once, so each pick is added to the same plan and the inserts do not pile up over the
  // rounds.
  const { plan } = session.now
  return timeOf((n) => {
    // The weekday goes from 1 to 7 and round again: n = 6 gives 7, n = 7 gives 1. Two picks in a
    // row thus differ.
    const pick = planInsertFromCard('cornell', { wd: [1 + (n % 7)] })
    if (!session.tryPlan({ ...plan, inserts: [...plan.inserts, pick] })) throw new Error('The pick was refused')
  }, 1)
}

function manyPads(last: string): ExtBag {
  const ext: Record<string, Record<string, ExtRecord>> = {}
  for (let n = 0; n < 2000; n++) {
    // The days repeat after 360, so pads 0 and 360 share `last`, and a day holds five or six of
    // the 2,000.
    const day = addDaysToKey(last, -(n % 360))
    const loc = { at: `d:${day}`, on: 'page', pg: 'd', x: 200, y: 300 }
    ;(ext[`pad-${day.slice(0, 7)}`] ??= {})[`P${n}`] = {
      loc,
      look: 'base/sky',
      sz: 's',
      text: `pad ${n}`,
      z: n,
      t: `${day}T09:00:00Z`,
    }
  }
  return ext
}

export async function naming(years: number): Promise<number> {
  // Taken in turns, and only the best counts: a key gets twice as fast while the first planners are opened.
  const best = { bare: Infinity, padded: Infinity }
  for (let round = 0; round < 6; round++)
    for (const planner of ['bare', 'padded'] as const) {
      const session = open(years, 'cover', planner === 'padded' ? manyPads : undefined)
      const type = (n: number) => {
        session.setFields({ name: `planner ${n}` })
        if (!session.changed) throw new Error('The name was not taken')
      }
      best[planner] = Math.min(best[planner], await timeOf(type, 5))
    }
  // A ratio instead of a time: 1 means that the pads cost a key nothing, 1.2 that it takes a fifth
  // longer.
  return best.padded / best.bare
}

const templatesShown = () => document.querySelectorAll('.wz-fan > :nth-child(2)').length

/** The previews are kept for the life of the page, so the first opening is watched once for both rows. */
let opening: Promise<{ most: number; waste: number }> | null = null

async function watchOpening(years: number) {
  const session = open(years, 'start')
  let [most, shown] = [0, templatesShown()]
  const early = shown
  while (shown < TEMPLATE_IDS.length) {
    await frame()
    // The largest growth from one frame to the next: counts of 0, 1, 2 and 4 give 2.
    most = Math.max(most, templatesShown() - shown)
    shown = templatesShown()
  }
  flushSync(() => session.set({ step: 'days' }))
  flushSync(() => session.set({ step: 'start' }))
  const photos = performance.getEntriesByType('resource').filter(({ name }) => name.includes('demo-photos/'))
  // Three kinds of waste in one sum. With 12 templates, 1 there early, 10 there on return and 2
  // photos fetched, it is 1 + 2 + 2 = 5.
  return { most, waste: early + TEMPLATE_IDS.length - templatesShown() + photos.length }
}

export const templatesInAFrame = async (years: number) => (await (opening ??= watchOpening(years))).most
export const templateWaste = async (years: number) => (await (opening ??= watchOpening(years))).waste
