// The gate that every service of the host asks before it opens something: while the app is locked, no menu, question, file
// choice or window may come over the cover, and an answer given to one that was open before counts as cancelled.
import { messageOf } from '../../core/base/errors.ts'

export interface LockGate {
  locked(): boolean
  /** Rises each time the lock engages. */
  generation(): number
}

/** Taken before a question opens; its answer counts only while the ticket is valid. */
export interface LockTicket {
  readonly generation: number | null
}

const openGate: LockGate = { locked: () => false, generation: () => 0 }
const engaged = new Set<() => void>()
const released = new Set<() => void>()
let gate = openGate
let deferred: (() => void)[] = []

/** The app lock installs its own gate; null puts the open one back and drops the work that waited. */
export function installLockGate(next: LockGate | null): void {
  gate = next ?? openGate
  if (!next) deferred = []
}

export function isAppLocked(): boolean {
  try {
    return gate.locked()
  } catch {
    return true
  }
}

export function takeLockTicket(): LockTicket {
  return { generation: isAppLocked() ? null : gate.generation() }
}

export function lockTicketValid(ticket: LockTicket): boolean {
  return !isAppLocked() && ticket.generation !== null && ticket.generation === gate.generation()
}

/** Asks, and gives `canceled` instead of the answer when the lock engaged meanwhile. */
export async function askUnlocked<T>(ask: () => Promise<T>, canceled: T): Promise<T> {
  const ticket = takeLockTicket()
  if (ticket.generation === null) return canceled
  const answer = await ask()
  return lockTicketValid(ticket) ? answer : canceled
}

export function runWhenUnlocked(work: () => void): void {
  if (isAppLocked()) deferred.push(work)
  else work()
}

export function onLockEngaged(listener: () => void): () => void {
  engaged.add(listener)
  return () => void engaged.delete(listener)
}

export function onLockReleased(listener: () => void): () => void {
  released.add(listener)
  return () => void released.delete(listener)
}

// For the app lock alone.

export const announceLockEngaged = () => runAll(engaged, 'engaged')
export const announceLockReleased = () => runAll(released, 'released')

/** What is deferred while this runs waits for the next release. */
export function runDeferredWork(): void {
  const work = deferred
  deferred = []
  runAll(work, 'deferred')
}

function runAll(works: Iterable<() => void>, when: string): void {
  for (const work of Array.from(works))
    try {
      work()
    } catch (error) {
      console.error(`[lock] ${when}: ${messageOf(error)}`)
    }
}
