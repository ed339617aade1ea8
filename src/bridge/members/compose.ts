// The window in which a planner is arranged.
import { flag, maybe, oneOf, record, uuid, wholeBetween } from '../checks.ts'
import type { ComposeRequest } from '../records.ts'
import { closedWhileLocked, event, send, type Listen, type RulesOf } from '../rule.ts'

export interface ComposeService {
  open(request: ComposeRequest): void
  /** While on, closing the window asks the page first. */
  guard(on: boolean): void
  close(): void
  onCloseRequest: Listen<[]>
}

export const composeRules: RulesOf<ComposeService> = {
  open: send(
    ['main'],
    [record({ mode: oneOf('create', 'edit'), step: maybe(wholeBetween(0, 7)), bookId: maybe(uuid) })],
    closedWhileLocked,
  ),
  guard: send(['compose'], [flag]),
  close: send(['compose']),
  onCloseRequest: event('compose'),
}
