// One run of printing from the app's own page. On paper its styles show the sheets and hide everything else.
import { createRoot } from 'react-dom/client'
import { pdfDocumentTitle, userPdfFileName } from '../../core/print/names.ts'
import { MAX_ANDROID_PRINT_PAGES, type PrintItem } from '../../core/print/plan.ts'
import { printText } from '../../core/print/texts.ts'
import { parseBookText } from '../../core/records/planner.ts'
import { translate } from '../../core/texts/translate.ts'
import { WindowPrintDocument } from '../../print/sheets/document.tsx'
import { WINDOW_PRINT_ID } from '../../print/sheets/sheets.tsx'
import { type PrintJob, PrintRefused } from '../../services/print/job.ts'
import { collectLimit, drawnBatches, fillRun, type PrintRun } from '../../services/print/runs.ts'
import { createPlannerStore } from '../../store/planner-store.ts'
import { QuillmoorPrint } from './plugins.ts'

export async function printFromWindow(asked: PrintRun, collect: () => Promise<unknown>): Promise<void> {
  const { job, request } = asked
  job.progress('collect', 0, asked.plan.sheets)
  // The plan is complete only with the collected snapshot, so everything below uses run and no
  // longer asked.
  const run = fillRun(asked, await job.step(collectLimit(), collect))
  const { plan, snapshot } = run
  // Only items with a day count towards the limit. It is checked before anything is added to the
  // page.
  if (plan.items.filter((item) => 'day' in item).length > MAX_ANDROID_PRINT_PAGES)
    throw new PrintRefused(printText('touch.tooMany', { n: MAX_ANDROID_PRINT_PAGES }))

  // The sheets read from a store filled with the snapshot, so edits made in the planner during the
  // run don't reach the paper.
  const store = createPlannerStore()
  store.useMemoryBook(snapshot.book, parseBookText(snapshot.data))
  const root = openSurface(job)
  // Grows with each batch, because the dialog takes the whole page at once. Batches of 4, 4 and 2
  // are drawn as 4, 8 and 10 sheets, and the token rises with them.
  let sheets: readonly (readonly PrintItem[])[] = []
  const draw: Parameters<typeof drawnBatches>[1] = ({ layout, cutGuides, today, sheets: more }) =>
    new Promise((drawn, failed) => {
      sheets = [...sheets, ...more]
      root.render(
        <WindowPrintDocument
          {...{ store, layout, cutGuides, today, sheets }}
          token={sheets.length}
          onRendered={(_, error) => (error === undefined ? drawn() : failed(new Error(error)))}
        />,
      )
    })
  // The value isn't needed: the loop drives the drawing and gives a cancel its chance after each
  // batch.
  for await (const _ of drawnBatches(run, draw, 'print')) job.throwIfEnded()

  job.progress('print', plan.sheets, plan.sheets)
  const { title } = document
  // Registered before the title changes, so it comes back even when printing throws.
  job.atEnd(() => (document.title = title))
  document.title = pdfDocumentTitle(plan.layout, snapshot.book.name)
  // No step that a cancel could end: with the sheets taken away, the open dialog would print the app itself.
  const { state } = await QuillmoorPrint.print({
    jobName: userPdfFileName(request.fileName ?? '').replace(/\.pdf$/i, ''),
    landscape: plan.layout !== 'dailyA4',
  })
  // An answer without a state counts as failed too.
  if (!state || state === 'failed') throw new Error(translate('인쇄 창이 마치지 못했어요.'))
  if (state !== 'cancelled') return
  // Leaving the system's dialog is turned into a cancel of the job. throwIfEnded then throws, so
  // the caller learns of it the same way as of a cancel in the app.
  job.cancel()
  job.throwIfEnded()
}

function openSurface(job: PrintJob) {
  // Inert and hidden from screen readers, so neither focus nor speech lands in the copy.
  const holder = Object.assign(document.createElement('div'), { id: WINDOW_PRINT_ID, ariaHidden: 'true', inert: true })
  const root = createRoot(document.body.appendChild(holder))
  // React lets go of the tree before its holder leaves the page.
  job.atEnd(() => {
    root.unmount()
    holder.remove()
  })
  return root
}
