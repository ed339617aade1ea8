// The row that each member of the bridge has: how it travels, who may use it and with what.
import { type Check, textUpTo } from './checks.ts'
import type { ViewName } from './records.ts'

/** Ends a subscription. */
export type Unsubscribe = () => void
export type Listen<T extends unknown[]> = (listener: (...args: T) => void) => Unsubscribe

/**
 * How a member travels: a `value` is known when the view starts (`initial` as well, read through a function); a `call` is
 * answered; a `send` is not; an `event` is pushed by the host, whose handler of that name runs whenever a view begins to
 * listen, so that it can send what waited; `view` members are answered by the view itself.
 */
export type Way = 'value' | 'initial' | 'call' | 'send' | 'event' | 'view'

export interface BridgeRule {
  readonly way: Way
  readonly callers: readonly ViewName[]
  /** A check for each argument; further arguments are dropped. */
  readonly args: readonly Check[]
  /** What a refused call answers. */
  readonly neutral: unknown
  /** A refused call fails instead, so that nobody takes it for done. */
  readonly fails?: true
  /** Refused while the app is locked. */
  readonly closedWhileLocked?: true
  /** The snapshot view may use it as well while the program only draws snapshots. */
  readonly snapshots?: true
  /** Absent for a view that is not offered it. Any other member is there all the same, and gives the neutral answer. */
  readonly mayBeAbsent?: true
}

type PlainRule = BridgeRule & { readonly mayBeAbsent?: never }
export type AbsentRule = BridgeRule & { readonly mayBeAbsent: true }

/** A row for every member of a service; a member that callers have to test for says so in its row. */
export type RulesOf<Service> = {
  readonly [Member in keyof Service]-?: undefined extends Service[Member] ? AbsentRule : PlainRule
}

export const interactive: readonly ViewName[] = [
  'main',
  'palette',
  'settings',
  'compose',
  'pdf',
  'onboarding',
  'deskside',
  'deskboard',
]
export const all: readonly ViewName[] = [...interactive, 'rings', 'traymenu', 'print', 'snap']

type Extra = Pick<BridgeRule, 'fails' | 'closedWhileLocked' | 'snapshots'>

export const value = (): PlainRule => ({ way: 'value', callers: all, args: [], neutral: undefined })
export const event = (...callers: ViewName[]): PlainRule => ({ way: 'event', callers, args: [], neutral: undefined })
export const send = (callers: readonly ViewName[], args: readonly Check[] = [], extra: Extra = {}): PlainRule => ({
  way: 'send',
  callers,
  args,
  neutral: undefined,
  ...extra,
})
export const call = (
  callers: readonly ViewName[],
  args: readonly Check[],
  neutral: unknown,
  extra: Extra = {},
): PlainRule => ({
  way: 'call',
  callers,
  args,
  neutral,
  ...extra,
})
/** A write: refusing it is a failure. */
export const write = (callers: readonly ViewName[], ...args: readonly Check[]): PlainRule =>
  call(callers, args, undefined, { fails: true })

export const snapshots = { snapshots: true } as const
export const closedWhileLocked = { closedWhileLocked: true } as const

export const plannerText = textUpTo(128 * 1024 * 1024)

export const mayBeAbsent = (rule: BridgeRule): AbsentRule => ({ ...rule, mayBeAbsent: true })

/** The rows of a service that some hosts lack altogether. */
export function whereOffered<Member extends string>(rules: Readonly<Record<Member, BridgeRule>>) {
  const rows = Object.entries<BridgeRule>(rules).map(([name, rule]) => [name, mayBeAbsent(rule)])
  return Object.fromEntries(rows) as Record<Member, AbsentRule>
}
