// Printing and PDF on the phone: all sheets are drawn into the app's own page, which the system's print dialog then takes.
import type { PrintProgress, PrintService } from '../../bridge/members/print.ts'
import type { PrintRequest } from '../../core/print/plan.ts'
import { wholeText } from '../../bridge/records.ts'
import { settingsSheet } from '../../bridge/single-window.ts'
import type { PrintRuns } from '../../services/print/runs.ts'
import { announcer, pageClock } from './calls.ts'

export function phonePrint(): PrintService {
  const progress = announcer<[PrintProgress]>()
  const collects = announcer<Parameters<Parameters<PrintService['onCollect']>[0]>>()
  // Open questions for planner data, by id. The planner answers through snapshot, which settles
  // the promise made in collect.
  const waiters = new Map<string, (answer: unknown) => void>()
  let asked = 0
  let runs: PrintRuns | undefined

  const collect = (request: PrintRequest) =>
    new Promise((answer) => {
      const id = `print-${++asked}`
      // Entered before the question is told, since a listener may answer at once.
      waiters.set(id, answer)
      collects.tell(id, request)
    })

  return {
    openForm: () => settingsSheet()?.openSettings('pdf'),
    async run(request) {
      // The drawing code is loaded only when someone prints.
      const [{ PrintRuns }, { printFromWindow }] = await Promise.all([
        import('../../services/print/runs.ts'),
        import('./print-run.tsx'),
      ])
      // One object serves all runs, so cancel reaches the one under way. Before the first run
      // there is nothing to cancel.
      runs ??= new PrintRuns(pageClock, progress.tell)
      // Cleared however the run ends; a late snapshot then finds no waiter and is ignored.
      return runs.run(request, (run) => printFromWindow(run, () => collect(run.request)).finally(() => waiters.clear()))
    },
    cancel: () => void runs?.cancel(),
    onProgress: progress.on,
    onCollect: collects.on,
    snapshot: (id, snapshot, data) => waiters.get(id)?.({ ...snapshot, data: wholeText(data) }),
    onRender: () => () => {},
    viewReady() {},
    rendered() {},
  }
}
