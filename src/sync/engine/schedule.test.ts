/*
 * Drives the scheduler on fake time with a cycle that only notes its wishes and stays open until
 * the test ends it. So the tests can ask for more in mid-cycle, fail one, or let the clock jump,
 * and then compare the noted wishes.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { EngineCore, type Wishes } from './core.ts'
import { kick, retryLater } from './schedule.ts'
import type { EngineOptions } from './types.ts'

function coreOf() {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const ran: Wishes[] = []
  // Moves only what the core reads as now; the fake timers stay behind, as after a sleep.
  const clock = { aheadMs: 0 }
  let end = () => {}
  const runCycle: EngineCore['runCycle'] = (wishes) =>
    core.run(() => {
      ran.push(typeof wishes === 'function' ? wishes() : wishes)
      return new Promise<void>((over) => (end = over))
    })
  const parts = { table: {} as EngineCore['table'], now: () => Date.now() + clock.aheadMs, log() {}, runCycle }
  const core = new EngineCore({ platform: 'Web' } as EngineOptions, parts)
  core.running = true
  const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
  const ask = (wishes: Wishes) => (kick(core, wishes), pass(10))
  // Wrapped, because each cycle puts its own resolver into `end`.
  return { core, ran, clock, pass, ask, end: () => end() }
}

test('what is asked for while a cycle runs is one cycle after it, and waits as long when that one has failed', async () => {
  const { core, ran, pass, ask, end } = coreOf()
  for (const wishes of [{ pull: true }, { scan: new Set(['A']) }, { scan: new Set(['B']) }, { push: true }])
    await ask(wishes)
  end()
  await pass(10)
  expect(ran).toEqual([{ pull: true }, { scan: new Set(['A', 'B']), push: true }])

  await ask({ headPull: true })
  // The headPull cycle is already queued, so it sees the later retryAt, takes nothing and is noted
  // as {}; its wish stays for the retry after 2000 ms.
  retryLater(core)
  end()
  await pass(10)
  end()
  await pass(1900)
  expect(ran.slice(2)).toEqual([{}])
  await pass(100)
  expect(ran.slice(3)).toEqual([{ headPull: true, pull: true, push: true }])
})

for (const [name, sleptMs] of [
  ['long ago', 3_600_000],
  ['just now', 301_000],
] as const)
  test(`after a sleep nothing waits for a retry that was due ${name}`, async () => {
    const { core, ran, clock, ask } = coreOf()
    retryLater(core, 300_000)
    await ask({ headPull: true })
    expect(ran).toEqual([])
    // With 301,000 the retry is 1,010 ms overdue, so the wait comes out as 0.
    clock.aheadMs = sleptMs
    await ask({ headPull: true })
    expect(ran).toEqual([{ headPull: true, pull: true, push: true }])
  })
