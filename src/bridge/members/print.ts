// Printing and PDF: a form asks for a run, the planner window hands over its planner, and a hidden window draws the sheets.
import type { PrintLayout } from '../../core/print/layouts.ts'
import type { PrintItem, PrintRequest } from '../../core/print/plan.ts'
import type { BookEntry, DayKey } from '../../core/records/types.ts'
import type { SharedOthers } from '../../core/tasks/shared.ts'
import type { MarkerItems } from '../../core/timetable/marker-catalog.ts'
import { type Check, finite, flag, maybe, uuid } from '../checks.ts'
import type { TextInPieces } from '../records.ts'
import { call, closedWhileLocked, event, type Listen, type RulesOf, send } from '../rule.ts'

export type PrintRunResult =
  /** An `unopened` file waits for whoever writes. */
  | { readonly ok: true; readonly path?: string; readonly unopened?: true }
  | { readonly ok: false; readonly canceled?: true; readonly message?: string }

export interface PrintProgress {
  readonly running: boolean
  readonly output: PrintRequest['output']
  readonly phase: 'collect' | 'render' | 'save' | 'print'
  /** Sheets. */
  readonly done: number
  readonly total: number
}

/** The open planner at one moment; `data` is the text of its file. */
export interface PlannerSnapshot {
  readonly book: BookEntry
  readonly data: string
  readonly linked?: SharedOthers
  /** The device's own timetable markers. */
  readonly markers?: MarkerItems | null
  /** The further sheets that the words of inserted pages need, by the id of the page. */
  readonly further?: Readonly<Record<string, number>>
}
export type PrintSnapshot = Omit<PlannerSnapshot, 'data'> | { readonly error: string }

export interface PrintRenderRequest {
  readonly token: number
  /** Comes with the first batch only. */
  readonly snapshot?: PlannerSnapshot | { readonly sample: true }
  readonly layout: PrintLayout
  readonly cutGuides: boolean
  readonly sheets: readonly (readonly PrintItem[])[]
  /** The sheets that are shown stay. */
  readonly append: boolean
  readonly today: DayKey
}

export interface PrintService {
  /** `false` for whoever turns away before it is there. */
  openForm(isWanted?: boolean | null): void
  run(request: PrintRequest): Promise<PrintRunResult>
  cancel(): void
  onProgress: Listen<[progress: PrintProgress]>
  onCollect: Listen<[id: string, asked: PrintRequest]>
  /** The text stands apart so that, as in a save, only the pieces travel that the host does not have yet. Empty with an error. */
  snapshot(id: string, snapshot: PrintSnapshot, data: string | TextInPieces): void
  onRender: Listen<[request: PrintRenderRequest]>
  viewReady(): void
  rendered(token: number, error?: string): void
}

const forms = ['main', 'settings', 'pdf'] as const
/** Whatever can travel: the service looks at it, and answers what is wrong with it. */
const anything: Check = (value): value is unknown => typeof value !== 'function'

export const printRules: RulesOf<PrintService> = {
  openForm: send(['main'], [maybe(flag)], closedWhileLocked),
  run: call(forms, [anything], { ok: false, canceled: true }, closedWhileLocked),
  cancel: send(forms),
  onProgress: event(...forms),
  onCollect: event('main'),
  snapshot: send(['main'], [uuid, anything, anything]),
  onRender: event('print'),
  viewReady: send(['print']),
  rendered: send(['print'], [finite, anything]),
}
