/*
 * Tests the gate by itself, with a small lock in place of the app lock. The gate is state of its
 * module, shared by each test here, so lockable() installs a fresh one and the open gate is put
 * back afterwards. The tests lock and unlock by hand and call the announcements and the deferred
 * work themselves, since the gate does neither when its lock changes.
 */
import { afterEach, expect, test, vi } from 'vitest'
import {
  announceLockEngaged,
  askUnlocked,
  installLockGate,
  isAppLocked,
  lockTicketValid,
  onLockEngaged,
  runDeferredWork,
  runWhenUnlocked,
  takeLockTicket,
} from './gate.ts'

// Null also drops work that is still deferred, so none of it runs in the next test.
afterEach(() => installLockGate(null))

/**
 * As in the app lock, locking raises the generation and unlocking leaves it, so a lock that came
 * and went can still be noticed.
 */
function lockable() {
  const state = { locked: false, generation: 0 }
  installLockGate({ locked: () => state.locked, generation: () => state.generation })
  return {
    lock: () => void ((state.locked = true), state.generation++),
    unlock: () => void (state.locked = false),
  }
}

test('an answer counts only when the lock never engaged while its question was open', async () => {
  const { lock, unlock } = lockable()
  const before = takeLockTicket()
  expect(lockTicketValid(before)).toBe(true)
  lock()
  const meanwhile = takeLockTicket()
  unlock()
  // The first ticket holds 0 while the generation is now 1, the second was taken while locked and
  // holds null, and the third holds 1.
  expect([before, meanwhile, takeLockTicket()].map(lockTicketValid)).toEqual([false, false, true])

  // The app is open again when the answer comes, but the generation went from 1 to 2, so the
  // answer is dropped.
  const answer = askUnlocked(async () => (lock(), unlock(), 'chosen'), 'canceled')
  expect(await answer).toBe('canceled')
  expect(await askUnlocked(async () => 'chosen', 'canceled')).toBe('chosen')
})

test('work waits for the release, in order, and what is deferred meanwhile for the next one', () => {
  const { lock, unlock } = lockable()
  const done: number[] = []
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  lock()
  runWhenUnlocked(() => done.push(1))
  runWhenUnlocked(() => {
    throw new Error('no window')
  })
  runWhenUnlocked(() => {
    // Locking in the middle of the run sends the nested work to a new list. The work already
    // running goes on, so 2 is noted now and 3 only after the next release.
    lock()
    runWhenUnlocked(() => done.push(3))
    done.push(2)
  })
  unlock()
  runDeferredWork()
  expect(done).toEqual([1, 2])
  expect(log).toHaveBeenCalledWith('[lock] deferred: no window')
  unlock()
  runDeferredWork()
  runWhenUnlocked(() => done.push(4))
  expect(done).toEqual([1, 2, 3, 4])
  log.mockRestore()
})

test('a broken gate counts as locked, and a failing listener stops no other', () => {
  installLockGate({
    locked: () => {
      throw new Error('gone')
    },
    generation: () => 0,
  })
  expect(isAppLocked()).toBe(true)
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const heard = vi.fn()
  const stop = [
    onLockEngaged(() => {
      throw new Error('broken')
    }),
    onLockEngaged(heard),
  ]
  announceLockEngaged()
  // Both listeners are taken off, so the second announcement must leave the count at 1.
  for (const each of stop) each()
  announceLockEngaged()
  expect(heard).toHaveBeenCalledTimes(1)
  log.mockRestore()
})
