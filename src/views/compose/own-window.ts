// The wizard's own window holds no planner: it gets a copy from the planner window.
import { createContext } from 'react'
import type { ComposeRequest } from '../../bridge/records.ts'
import { wizardText } from '../../core/page-plan/wizard-texts.ts'
import { newPlannerData, parseBookText } from '../../core/records/planner.ts'
import { translate } from '../../core/texts/translate.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { catchUpGate } from '../../store/shared/catch-up-gate.ts'
import { requestCommand } from '../../ui/commands.ts'
import { WIZARD_STEPS } from '../../ui/state/composer.ts'

/**
 * Reads the request from the window's query, asks for a copy of the planner by command and puts it
 * into the planner store. The store is filled only after the answer holds a list of books and the
 * planner's text has been parsed; a failure before that comes back as words to show. The catch-up
 * gate follows last, set as the seed reports it.
 */
const SEED_WITHIN_MS = 30_000

export const InComposeWindow = createContext(false)

/**
 * What does not fit falls back instead of failing: a mode other than 'edit' means 'create', an
 * empty `bookId` is left out, and a step must be a single digit below the number of steps, so
 * `step=x` and `step=12` are dropped.
 */
export function parseComposeQuery(query: string): ComposeRequest {
  const values = new URLSearchParams(query)
  const [bookId, step] = [values.get('bookId'), values.get('step') ?? '']
  return {
    mode: values.get('mode') === 'edit' ? 'edit' : 'create',
    ...(bookId && { bookId }),
    ...(/^\d$/.test(step) && Number(step) < WIZARD_STEPS.length && { step: Number(step) }),
  }
}

/** Answers what went wrong, or null. */
export async function seedComposeStore({ mode, bookId }: ComposeRequest): Promise<string | null> {
  const { ok, data: seed, message } = await requestCommand('compose.seed', { mode, bookId }, SEED_WITHIN_MS)
  if (!ok || !Array.isArray(seed?.library?.books))
    return message ?? translate('플래너 창이 답하지 않아요. 잠시 뒤 다시 해 보세요.')
  try {
    // A seed without `data` gets a new planner; text that cannot be parsed throws and ends in the
    // words below.
    plannerStore.showCopy(seed.library, seed.data === undefined ? newPlannerData() : parseBookText(seed.data))
  } catch (error) {
    console.error('[compose] the planner could not be read', error)
    return wizardText('notRead')
  }
  if (seed.caughtUp) catchUpGate.open()
  else catchUpGate.close()
  return null
}
