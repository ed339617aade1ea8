// The hidden window that draws the sheets of a run, and what is made of them: a PDF, or paper.
import type { PrintRenderRequest } from '../../bridge/members/print.ts'
import { isLandscapeLayout, PX_PER_PT, A4_SHEET } from '../../core/print/layouts.ts'
import { printText } from '../../core/print/texts.ts'
import type { Size } from '../../core/base/rect.ts'
import { batchLimit, drawnBatches, type FilledRun, type PrintRun } from '../../services/print/runs.ts'
import { atomicWriteNow } from '../data/write.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Host } from '../services/host.ts'
import { centred, screenOf } from '../windows/place.ts'
import { logViewEvents, viewAddress } from '../windows/view-loader.ts'
import { joinedPdf, type PdfPart } from './join.ts'

/**
 * Draws the sheets of a run in a hidden window and turns them into a PDF or a print. The opener
 * resolves once the view reports 'print.viewReady'; after that each `draw` pushes a batch and
 * waits for the 'print.rendered' with its token. `makePdf` takes the window's PDF after each batch
 * and streams the joined pieces into the file, while `printSheets` draws all batches and then
 * shows the window for the dialog. The job destroys the window when the run ends.
 */
const READY_MS = 20_000
/** Room for a print dialog that lies inside its window. */
const DIALOG_WINDOW = { width: 1100, height: 800 }

export interface SheetWindow {
  readonly window: DesktopWindow
  /**
   * Await one call before making the next: a second would replace the waiter of the first, which
   * would then never settle.
   */
  readonly draw: (batch: Omit<PrintRenderRequest, 'token'>) => Promise<void>
}

/** Answers the function that opens one; it is destroyed with the end of its run. */
export function serveSheetWindows({ bridge, desktop }: Host): (run: PrintRun) => Promise<SheetWindow> {
  /** A window is asked one thing at a time; token 0 stands for its start. */
  const waiters = new WeakMap<DesktopWindow, { readonly token: number; readonly wake: (error?: string) => void }>()
  const answer = (window: DesktopWindow, token: number) =>
    new Promise<void>((done, fail) =>
      waiters.set(window, { token, wake: (error) => (error === undefined ? done() : fail(new Error(error))) }),
    )
  // A report with an old token is dropped, so a late answer to one batch cannot finish another.
  // Only a string counts as an error and rejects.
  const wake = (window: DesktopWindow, token: number, error?: unknown) => {
    const waiter = waiters.get(window)
    if (waiter?.token === token) waiter.wake(typeof error === 'string' ? error : undefined)
  }
  bridge.serve({
    'print.viewReady': ({ window }) => wake(window, 0),
    'print.rendered': ({ window }, token, error) => wake(window, token, error),
  })

  return ({ job, plan }) =>
    job.step({ ms: READY_MS, text: printText('viewLate') }, async () => {
      // The sheet's points are turned into pixels and rounded up, so no fraction of a pixel is
      // lost at the edge.
      const window = await desktop.windows.open({
        view: viewAddress('print', { weekStart: plan.weekStart }),
        title: 'Quillmoor',
        bounds: { width: Math.ceil(plan.sheet.width * PX_PER_PT), height: Math.ceil(plan.sheet.height * PX_PER_PT) },
        look: { frame: false, background: '#FFFFFF' },
        limits: { resizable: false, minimizable: false, maximizable: false },
      })
      // Registered right after opening, so a failure or a timeout in the steps below still
      // destroys the window.
      job.atEnd(() => window.destroy())
      window.setLayer({ offTaskbar: true })
      window.hide()
      logViewEvents(window, 'print view')
      // These events end the job itself, whichever step is running, as no answer would come from a
      // dead view.
      window.on('gone', ({ reason }) => job.fail(new Error(printText('viewGone', { reason }))))
      window.on('loadFailed', () => job.fail(new Error(printText('viewLate'))))
      window.on('closed', () => job.cancel())
      await answer(window, 0)
      let token = 0
      const draw: SheetWindow['draw'] = (batch) => {
        // The waiter is set before the push so that the report finds it. Tokens start at 1 because
        // 0 belongs to the start of the view.
        const drawn = answer(window, ++token)
        bridge.push(window, 'print.onRender', { ...batch, token })
        return drawn
      }
      return { window, draw }
    })
}

export async function makePdf(
  run: FilledRun,
  { window, draw }: SheetWindow,
  path: string,
  facts: { title: string; made: Date },
) {
  const { job, plan } = run
  // Pulled lazily: the next batch is drawn only after the bytes of this one are taken, so a page
  // is not drawn over too early.
  async function* parts(): AsyncGenerator<PdfPart> {
    for await (const pages of drawnBatches(run, draw))
      yield { pages, bytes: await job.step(batchLimit(), () => window.pdf(inMillimetres(plan.sheet))) }
    job.throwIfEnded()
    job.progress('save', plan.sheets, plan.sheets)
  }
  async function* pieces() {
    yield* joinedPdf(parts(), { ...facts, sheet: plan.sheet })
    // A run that ended during the join throws here, so the writer sees a failure and not a regular
    // end of the data.
    job.throwIfEnded()
  }
  await atomicWriteNow(path, pieces(), { flush: true })
}

/** The dialog comes up over the window that asked. */
export async function printSheets(
  { desktop }: Host,
  run: FilledRun,
  { window, draw }: SheetWindow,
  asker: DesktopWindow,
  mayOpen: () => Promise<void>,
) {
  const { job, plan } = run
  // The batches themselves are not used; running through them is what gets the sheets drawn.
  for await (const _ of drawnBatches(run, draw)) job.throwIfEnded()
  // This may wait for a person or throw, so it comes before the window is placed and shown.
  await mayOpen()
  job.progress('print', plan.sheets, plan.sheets)
  const around = asker.bounds()
  // With a system dialog the window is only an anchor of 2 by 2. For an asker at x 100, y 90,
  // sized 1000 by 600, it lies at x 599, y 290. Otherwise the dialog needs room inside the window.
  window.setBounds(
    desktop.can.systemPrintDialog
      ? {
          x: Math.round(around.x + around.width / 2 - 1),
          y: Math.round(around.y + around.height / 3),
          width: 2,
          height: 2,
        }
      : centred(DIALOG_WINDOW, around, screenOf(desktop, asker).workArea),
  )
  window.setLayer({ offTaskbar: desktop.can.systemPrintDialog })
  window.show()
  // The paper is stated as `A4_SHEET` for each layout; a turned sheet is expressed by the flag
  // alone.
  const paper = { ...inMillimetres(A4_SHEET), landscape: isLandscapeLayout(plan.layout) }
  const outcome = await job.step(null, () => window.printDialog(paper))
  if (outcome === 'failed') throw new Error(printText('unknownError'))
  if (outcome === 'cancelled') job.cancel()
  job.throwIfEnded()
}

/**
 * A point is 1/72 inch and an inch 25.4 mm, so a width of 595 becomes about 209.9 mm.
 */
const inMillimetres = ({ width, height }: Size) => ({ widthMm: (width / 72) * 25.4, heightMm: (height / 72) * 25.4 })
