// Messages between the windows.
import { finite, maybe, record, textUpTo } from '../checks.ts'
import type { BusMessage } from '../records.ts'
import { all, call, event, interactive, mayBeAbsent, send, type Listen, type RulesOf } from '../rule.ts'

export interface BusService {
  /** To every other window. */
  post(message: BusMessage): void
  /** To the settings window alone. */
  postPrivate?(message: BusMessage): void
  on: Listen<[message: BusMessage]>
  /** Ends when all that was done in the other windows until now has been heard here. */
  catchUp?(): Promise<void>
}

/** With it the host asks a window whether it has said all, and has the same back as the answer. */
export const CATCH_UP = 'input.catchUp'

const busMessage = record({ type: textUpTo(200), rid: maybe(textUpTo(200)), at: maybe(finite) })

export const busRules: RulesOf<BusService> = {
  post: send(interactive, [busMessage]),
  postPrivate: mayBeAbsent(send(['main'], [busMessage])),
  on: event(...all),
  catchUp: mayBeAbsent(call(['main'], [], undefined)),
}
