// Messages between the windows.
import { finite, maybe, record, textUpTo } from '../checks.ts'
import type { BusMessage } from '../records.ts'
import { all, event, interactive, mayBeAbsent, send, type Listen, type RulesOf } from '../rule.ts'

export interface BusService {
  /** To every other window. */
  post(message: BusMessage): void
  /** To the settings window alone. */
  postPrivate?(message: BusMessage): void
  on: Listen<[message: BusMessage]>
}

/**
 * A message must carry a `type`, a text held to a limit of 200; `rid` and `at` may be left out.
 */
const busMessage = record({ type: textUpTo(200), rid: maybe(textUpTo(200)), at: maybe(finite) })

/**
 * `postPrivate` takes the main window as its only caller, and a host may lack it.
 */
export const busRules: RulesOf<BusService> = {
  post: send(interactive, [busMessage]),
  postPrivate: mayBeAbsent(send(['main'], [busMessage])),
  on: event(...all),
}
