// What every host does for a request to print: one run at a time, planned, drawn in batches, and answered in words.
import { record, text } from '../../bridge/checks.ts'
import type { PlannerSnapshot, PrintProgress, PrintRenderRequest, PrintRunResult } from '../../bridge/members/print.ts'
import { messageOf } from '../../core/base/errors.ts'
import { isRecord } from '../../core/base/json.ts'
import { formatDayKey } from '../../core/calendar/local-dates.ts'
import {
  batchSizeOf,
  fitPlanToPlanner,
  groupIntoSheets,
  inRunsOf,
  MAX_PRINT_PAGES,
  normalizePrintRequest,
  planPrint,
  type PrintPlan,
  type PrintRequest,
} from '../../core/print/plan.ts'
import { printText } from '../../core/print/texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { parseBookText } from '../../core/records/planner.ts'
import type { DayKey } from '../../core/records/types.ts'
import type { Clock } from '../clock.ts'
import { errorCode } from '../data/failures.ts'
import { PrintJob, PrintRefused, type StepLimit } from './job.ts'

export interface PrintRun {
  readonly job: PrintJob
  readonly request: PrintRequest
  readonly plan: PrintPlan
  readonly today: DayKey
}

/** A run with the planner that it prints, and the plan that fits that planner. */
export interface FilledRun extends PrintRun {
  readonly snapshot: NonNullable<PrintRenderRequest['snapshot']>
}

/** For the planner window to hand over what is printed. */
export const collectLimit = (): StepLimit => ({
  ms: 10_000,
  text: translate('플래너 창이 답하지 않아요. 잠시 뒤 다시 해 보세요.'),
})

export const batchLimit = (): StepLimit => ({ ms: 90_000, text: printText('renderLate') })

export class PrintRuns {
  readonly #clock: Clock
  readonly #tell: (progress: PrintProgress) => void
  #job: PrintJob | null = null
  #ended: Promise<unknown> = Promise.resolve()

  constructor(clock: Clock, tell: (progress: PrintProgress) => void) {
    this.#clock = clock
    this.#tell = tell
  }

  /** Ends when the run has cleaned up after itself. */
  async cancel(): Promise<void> {
    this.#job?.cancel()
    await this.#ended
  }

  /** Never fails. `work` answers the file that it wrote, if any. */
  async run(asked: unknown, work: (run: PrintRun) => Promise<string | void>): Promise<PrintRunResult> {
    if (this.#job) return { ok: false, message: printText('busy') }
    const request = normalizePrintRequest(asked)
    if (!request) return { ok: false, message: printText('unknownRequest') }
    const today = formatDayKey(this.#clock.now())
    const plan = planPrint(request, today)
    if ('error' in plan) return { ok: false, message: plan.error }

    const job = (this.#job = new PrintJob(request.output, this.#clock, this.#tell))
    const result = work({ job, request, plan, today })
      .then(
        (path): PrintRunResult => (path ? { ok: true, path } : { ok: true }),
        (error: unknown): PrintRunResult => {
          if (job.canceled) return { ok: false, canceled: true }
          if (error instanceof PrintRefused) return { ok: false, message: error.message }
          console.error(`[print] ${job.output} failed: ${error instanceof Error ? error.stack : String(error)}`)
          return { ok: false, message: printText(`because.${job.output}`, { error: printErrorText(error) }) }
        },
      )
      .finally(() => {
        this.#job = null
        job.finish()
      })
    this.#ended = result
    return result
  }
}

const isPlannerSnapshot = record({ data: text, book: record({ id: text, name: text, start: text }) })

/** Takes what the planner window has answered; throws what it could not give. */
export function fillRun(run: PrintRun, answer: unknown): FilledRun & { readonly snapshot: PlannerSnapshot } {
  if (isRecord(answer) && text(answer.error)) throw new Error(answer.error)
  if (!isPlannerSnapshot(answer)) throw new Error(printText('unreadSnapshot'))
  const snapshot = answer as unknown as PlannerSnapshot
  const { data, book, further = {} } = snapshot
  const furtherSheets = (page: string) => Math.min(Number(further[page]) || 0, MAX_PRINT_PAGES)
  const plan = fitPlanToPlanner(run.plan, parseBookText(data), book, run.request.inserts, furtherSheets)
  return { ...run, plan, snapshot }
}

/**
 * Has the sheets drawn, and tells after each batch how many it had. For a PDF each batch takes the place of the one before; a
 * print dialog needs them all at once.
 */
export async function* drawnBatches(
  { job, plan, snapshot, today }: FilledRun,
  draw: (batch: Omit<PrintRenderRequest, 'token'>) => Promise<void>,
  output = job.output,
): AsyncGenerator<number> {
  const { layout, cutGuides } = plan
  let done = 0
  job.progress('render', done, plan.sheets)
  for (const sheets of inRunsOf(groupIntoSheets(plan), batchSizeOf(layout, output))) {
    const append = done > 0 && output === 'print'
    await job.step(batchLimit(), () =>
      draw({ layout, cutGuides, sheets, append, today, ...(done === 0 && { snapshot }) }),
    )
    yield sheets.length
    job.progress('render', (done += sheets.length), plan.sheets)
  }
}

function printErrorText(error: unknown): string {
  const code = errorCode(error)
  if (['EBUSY', 'EPERM', 'EACCES', 'EROFS'].includes(code)) return printText('fileInUse')
  return ['ENOSPC', 'EDQUOT'].includes(code) ? printText('diskFull') : messageOf(error)
}
