// PDFs of full planners: their size, their cost in time and memory, and that a start knows nothing of them.
import { readFileSync, statSync } from 'node:fs'
import { addDaysToKey } from '../../src/core/calendar/day-key.ts'
import { choosePeriod, openPrintForm, savePdf, startForPrinting } from '../printing.ts'
import { type Bench, figuresOf, timed } from './bench.ts'
import type { FullPlanner } from './full-planner.ts'
import { folderWith } from './planner-folder.ts'

const MEGABYTE = 1024 * 1024

/** Only Linux tells. */
const peakMemory = (pid: number) => Number(/VmHWM:\s*(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))![1])

async function walk(planner: FullPlanner) {
  // The end lies far beyond the longest period printed below, which runs to 2027-12-31, whatever
  // end the planner had.
  const folder = await folderWith({ ...planner, entry: { ...planner.entry, end: '2035-12-31T00:00:00Z' } })
  const program = await startForPrinting(folder.path)
  try {
    const main = await program.window('main')
    await main.waitForSelector('[data-page-kind]')
    // Has to come before the print form is opened, while the window has loaded only what a start
    // needs. Each script is fetched again as text, and one that holds any of the marker words
    // counts with its whole length.
    const strayKb = await main.evaluate(async () => {
      const files = performance.getEntriesByType('resource').filter(({ name }) => name.endsWith('.js'))
      const texts = await Promise.all(files.map(async ({ name }) => (await fetch(name)).text()))
      return (
        texts.filter((text) => /data-print-sheet|pf-form|share-preview|__qmSeed|PDFDocument/.test(text)).join('')
          .length / 1024
      )
    })
    const form = await openPrintForm(program)
    // Both ends belong to the period: 7 days run from 2025-01-01 to 2025-01-07.
    const save = async (days: number) => {
      await choosePeriod(form, '2025-01-01', addDaysToKey('2025-01-01', days - 1))
      return savePdf(form, folder.path, `${days}.pdf`)
    }
    const weekMs = await timed(() => save(7))
    const yearMb = statSync(await save(365)).size / MEGABYTE
    // The peak never falls by itself while the process lives, so one year must be saved and read
    // before three. Peaks of 400 MB and then 480 MB give 1.2, and a ratio below 1 cannot occur.
    const forOneYear = peakMemory(program.pid)
    await save(3 * 365)
    return { strayKb, weekMs, yearMb, memory: peakMemory(program.pid) / forOneYear }
  } finally {
    // The program ends first, as it works in the folder that is removed next.
    await program.end()
    await folder.remove()
  }
}

const figure = figuresOf(walk)

export default [
  { name: 'PDF: a written year on half sheets', unit: 'MB', goal: { most: 15 }, ...figure('yearMb') },
  { name: 'PDF: peak memory of the host, three years ÷ one', unit: '×', goal: { most: 1.25 }, ...figure('memory') },
  { name: 'PDF: one week', goal: { growth: 2 }, ...figure('weekMs') },
  {
    name: 'PDF: sheets, form, sharing and diagnostics in a start',
    unit: 'KB',
    goal: { most: 0 },
    ...figure('strayKb'),
  },
] satisfies Bench[]
