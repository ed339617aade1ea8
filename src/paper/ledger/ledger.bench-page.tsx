// Draws the ledger of a full planner and measures it; see `ledger.bench.ts`.
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { balanceOn } from '../../core/ledger/budgets.ts'
import { collectLedgerPages, countedLedger } from '../../core/ledger/ledger.ts'
import { emptyPlannerData } from '../../core/records/planner.ts'
import type { DayKey, ExtRecord, PageKind } from '../../core/records/types.ts'
import { insertEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { beginEdit } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { waitPaperFonts } from '../text/font-waits.ts'
import '../text/fonts.css'
import { ledgerToolsMirror } from './tools/mirror.ts'
import { countTo } from './writing.tsx'

/**
 * Twenty payments that take turns in their cycle, every fourth number being split. The yearly `on`
 * of 315 is month 3, day 15.
 */
function paymentsFrom(from: DayKey): Record<string, ExtRecord> {
  const cycles = [
    { every: 'w', on: 3 },
    { every: 'm', on: 25 },
    { every: 'y', on: 315 },
  ]
  const payment = (at: number) => ({
    k: 'sub',
    name: `결제 ${at}`,
    amt: 3_000_000,
    from,
    mode: at % 4 ? 'once' : 'split',
    ...cycles[at % 3],
  })
  return Object.fromEntries(countTo(20).map((at) => [`sub${at}`, payment(at)]))
}

/** Shows a page of the middle day, and answers what writes an amount on that day or on the first. */
async function show(years: number, kind: PageKind, slot: number) {
  const { entry, data, day: middle } = fullPlanner(years)
  const days = Object.keys(data.days).sort()
  // The 28th exists in every month, so the page measured lies late in the middle month whatever
  // day the planner gives.
  const day = `${middle.slice(0, 7)}-28`
  // The payments begin on the first day of the planner, so a longer planner also has more of their
  // dates behind it.
  const lgr = { ...paymentsFrom(days[0]!), cfg: { mb: 900_000_000 } }
  const ext: Record<string, Record<string, ExtRecord>> = { looks: { pages: { w: 'ledger', m: 'ledger' } }, lgr }
  const rows = countTo(8).flatMap((row) => [
    [`li${row}`, '점심'],
    [`lc${row}`, '식비'],
    [`la${row}`, `${row + 1}천`],
  ])
  // Puts a filled ledger sheet behind every day, with the day itself as its id, and files it under
  // the record of its month.
  for (const each of days)
    (ext[`ins-${each.slice(0, 7)}`] ??= {})[each] = {
      k: 'ledger',
      at: `d:${each}`,
      pos: 'after',
      t: '1',
      ...Object.fromEntries(rows),
    }
  // The month sheet follows the daily one after the 28th, as its `t` is higher;
  // `monthSheetAfterEdit` finds it at slot 2.
  ext[`ins-${day.slice(0, 7)}`]!.month = { k: 'ledgerm', at: `d:${day}`, pos: 'after', t: '2' }
  plannerStore.useMemoryBook(entry, { ...data, ext })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<PageFace kind={kind} day={day} week={day} front={null} slot={slot} />))
  // Parts and fonts that load later are waited for, so their arrival does not fall into the
  // measured time.
  await partsLoaded()
  await waitPaperFonts()
  // Without this check a page that failed to show its ledger would be measured as a fast one.
  if (!document.querySelector('[data-ledger-band], [data-ledger-week], [data-ledger-month]'))
    throw new Error('no ledger is shown')
  // Writes the step as the amount `la3` of that day's sheet. `flushSync` makes React finish
  // drawing before the call returns, so the time taken includes it.
  const writeOn = (page: DayKey) => (step: number) =>
    flushSync(() =>
      plannerStore.inserts.writeField(entry.id, { page, k: 'ledger', at: `d:${page}`, pos: 'after' }, 'la3', `${step}`),
    )
  return { days, day, type: writeOn(day), editFirst: writeOn(days[0]!) }
}

/**
 * Opens the daily sheet with its `la3` in edit and the typing scope set to that field, so the
 * writes that follow count as typing there.
 */
async function typing(years: number) {
  const shown = await show(years, 'daily', 1)
  const key = insertEditKey(shown.day, 'la3')
  flushSync(() => beginEdit(key))
  plannerStore.setTypingScope(key)
  return shown
}

/**
 * Times 41 samples, each after a new frame, and answers the median for a single action. Short
 * actions are repeated within a sample to give a time that can be measured.
 */
async function medianMs(action: (step: number) => void, repeats = 3): Promise<number> {
  const times: number[] = []
  for (const step of countTo(41)) {
    await new Promise(requestAnimationFrame)
    const start = performance.now()
    for (const again of countTo(repeats)) {
      // No two calls get the same number, as each step moves on by `repeats`; a value written
      // twice might cost nothing.
      action(step * repeats + again)
      // Asking for a box forces the layout, which the browser would otherwise put off until after
      // the clock is read.
      document.body.getBoundingClientRect()
    }
    times.push((performance.now() - start) / repeats)
  }
  // Of 41 sorted times the one at index 20 has twenty on either side.
  return times.toSorted((a, b) => a - b)[20]!
}

/**
 * The exports from here on are called by name from `ledger.bench.ts`, so a new name has to be
 * changed there too.
 */
export const keyInAmount = async (years: number) => medianMs((await typing(years)).type)
export const weekAfterEdit = async (years: number) => medianMs((await show(years, 'weekly', 0)).editFirst)
export const calendarAfterEdit = async (years: number) => medianMs((await show(years, 'monthly', 0)).editFirst)
export const monthSheetAfterEdit = async (years: number) => medianMs((await show(years, 'daily', 2)).editFirst)

/** A sheet that was read again has new rows. */
export async function sheetsParsed(years: number): Promise<number> {
  const { days, type } = await typing(years)
  // The daily sheet comes first on its day. Its rows are compared by identity below, which tells a
  // sheet read again from one that was kept, even if both hold the same.
  const rowsNow = () => days.map((day) => collectLedgerPages(plannerStore.getState().data).sheetsOn(day)[0]!.rows)
  const before = rowsNow()
  type(1)
  return rowsNow().filter((rows, at) => rows !== before[at]).length
}

export async function othersTouched(years: number): Promise<number> {
  const { type } = await typing(years)
  // The first amount also stores the currency, which every row shows.
  type(0)
  let messages = 0
  // Listening starts after the first amount, so the messages counted belong to the second one.
  const stops = [ledgerToolsMirror(), sharedStore.subscribe(() => messages++)]
  // The pattern also accepts a number behind the component's name, with or without a dollar sign.
  const drawn = (await componentsDrawnBy(() => type(1))).filter((name) =>
    /^(DailyLedgerRow|InsertRuling)(\$?\d+)?$/.test(name),
  )
  stops.forEach((stop) => stop())
  // If no name matched, the subtraction below would give −1 and the goal of 0 would be met for the
  // wrong reason.
  if (!drawn.length) throw new Error('the written row is not counted')
  // One drawn component is the written row itself; whatever goes beyond it was touched without
  // need.
  return drawn.length - 1 + messages
}

/**
 * Compares the balance with payments from the year 1 to that with payments from ten years before
 * the asked day. The ledger is built outside the clock, and the answer is a ratio, 1 meaning equal
 * cost.
 */
export async function ancientBalance(): Promise<number> {
  const timeFrom = (from: DayKey) => {
    const ledger = countedLedger({ ...emptyPlannerData(), ext: { lgr: paymentsFrom(from) } }, null)
    return medianMs(() => balanceOn(ledger, '2026-03-11'), 100)
  }
  const recent = await timeFrom('2016-03-11')
  return (await timeFrom('0001-01-01')) / recent
}
