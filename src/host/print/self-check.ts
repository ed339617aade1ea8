// `--pdf-test`: writes a PDF of the demo planner in every layout, reads it back and says what it found.
import { mkdir, readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { addDaysToKey, mondayOfKey } from '../../core/calendar/day-key.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import { PRINT_LAYOUTS, type PrintLayout } from '../../core/print/layouts.ts'
import { pdfDocumentTitle } from '../../core/print/names.ts'
import { printText } from '../../core/print/texts.ts'
import type { Host } from '../services/host.ts'
import type { HostPrint } from './serve.ts'
import { makePdf } from './sheet-window.ts'
import { loaded } from '../windows/place.ts'
import { viewAddress } from '../windows/view-loader.ts'

/** How many files went wrong. */
export async function runPdfTest(
  folder: string,
  { clock, desktop, env }: Host,
  { runs, openSheets }: HostPrint,
): Promise<number> {
  // With `recursive` an existing folder is no error, and missing parents are made too.
  await mkdir(folder, { recursive: true })
  // All ranges are counted in days from this Monday, so 0 to 6 is its whole week.
  const monday = mondayOfKey(formatDayKey(clock.now()))
  const cases = PRINT_LAYOUTS.map((layout): [name: string, layout: PrintLayout, from: number, to: number] => [
    layout,
    layout,
    0,
    6,
  ])
  // From -42 to 322, both ends included, is 42 + 1 + 322 = 365 days, beginning six weeks before
  // the Monday. It has its own name so that it does not overwrite the file of the plain
  // `dailyHalf` case.
  if (env.QUILLMOOR_PDF_TEST_YEAR === '1') cases.push(['year', 'dailyHalf', -42, 322])

  // The program ends with its last window.
  const keeper = await desktop.windows.open({ view: viewAddress('print'), bounds: { width: 1, height: 1 } })
  await loaded(keeper)
  let failed = 0
  for (const [name, layout, from, to] of cases) {
    const path = join(folder, `${name}.pdf`)
    // Serves twice: as the date written into the PDF and as the start of the time measured below.
    const made = clock.now()
    const result = await runs.run(
      { layout, from: addDaysToKey(monday, from), to: addDaysToKey(monday, to) },
      async (run) => {
        const title = pdfDocumentTitle(layout, printText('demoPlanner'))
        await makePdf({ ...run, snapshot: { sample: true } }, await openSheets(run), path, { title, made })
        // The file is read again from the disk, so the figures describe what was really written,
        // not what the run believes.
        const { pages, size, kilobytes } = await readBack(path)
        console.log(
          `[pdf-test] ${name}.pdf ${pages}/${run.plan.sheets} ${size} ${kilobytes} KB ${+clock.now() - +made} ms`,
        )
        // Thrown only after the line above is printed, so the log shows the wrong count beside the
        // planned one.
        if (pages !== run.plan.sheets) throw new Error(printText('sheetsLost'))
      },
    )
    if (result.ok) continue
    // A failed layout is counted and the loop goes on, so one pass tells about all of them.
    failed++
    console.error(`[pdf-test] ${name} failed: ${result.message ?? 'canceled'}`)
  }
  // Closed only after the last case, because between two cases it may be the only window open.
  keeper.destroy()
  console.log(failed > 0 ? `[pdf-test] ${failed} failed` : `[pdf-test] done → ${folder}`)
  return failed
}

/**
 * The size comes from the first page alone, in points with two decimals; the page count covers the
 * whole file. A file without pages fails here.
 */
async function readBack(path: string) {
  const [{ PDFDocument }, bytes] = await Promise.all([import('@cantoo/pdf-lib'), readFile(path)])
  const pdf = await PDFDocument.load(bytes)
  const { width, height } = pdf.getPage(0).getSize()
  return {
    pages: pdf.getPageCount(),
    size: `${width.toFixed(2)}×${height.toFixed(2)}`,
    kilobytes: Math.round(bytes.length / 1024),
  }
}
