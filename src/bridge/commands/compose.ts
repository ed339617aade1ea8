// Commands of the planner wizard. It may run in a window that holds no planner, so all that it reads and writes goes this way.
import { isRecord } from '../../core/base/json.ts'
import type { BookFields } from '../../core/page-plan/draft.ts'
import { isPagePlan } from '../../core/page-plan/page-plan.ts'
import type { CompositionEdit } from '../../core/page-plan/rule-edits.ts'
import { isExtBag } from '../../core/records/ext-bag.ts'
import type { Library } from '../../core/records/types.ts'
import { type Check, day, flag, nullOr, oneOf, optional, record, text, wholeBetween } from '../checks.ts'
import { answers, command, free, ifFits } from './command.ts'

export interface ComposeSeed {
  readonly library: Library
  /** The open planner as its file would hold it; only when that is being arranged. */
  readonly data?: string
  readonly caughtUp: boolean
}

const mode = oneOf('create', 'edit')
const fields = { name: text, start: day, end: nullOr(day), cover: wholeBetween(0, 8) }
const anyList = Array.isArray as Check<readonly unknown[]>

export const composeCommands = {
  'ui.compose': command({ mode, step: ifFits(wholeBetween(0, 7)) }, free),
  'compose.seed': command({ mode, bookId: optional(text) }, { ...free, ...answers<ComposeSeed>() }),
  'compose.create': command(
    {
      ...fields,
      plan: isPagePlan,
      penSet: ifFits(isRecord as Check<object>),
      coverExt: optional(isExtBag),
      usageSet: ifFits(text),
      calendarOn: ifFits(flag),
    },
    free,
  ),
  'compose.save': command({
    bookId: text,
    from: isPagePlan,
    plan: isPagePlan,
    today: day,
    book: optional(record(fields) as Check as Check<BookFields>),
    coverDiff: optional(anyList),
    calendarOn: ifFits(flag),
  }),
  /** Answers the edits that take these back. */
  'composition.apply': command({ ops: anyList, bookId: optional(text) }, answers<readonly CompositionEdit[]>()),
  'composition.open': command({ id: text }),
}
