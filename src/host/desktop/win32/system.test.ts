/*
 * Tests how the Windows layer behaves when its native module cannot be loaded, and how outlines
 * for one window queue up. The first test hands in a loader that throws and looks at the answers
 * and the warnings. The second plays the system with counters and holds back each `done`, so that
 * new outlines arrive while a call still runs.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { createHandClock } from '../../../services/clock.ts'
import { createRegions } from './regions.ts'
import { openWindowsSystem } from './system.ts'

test('without the native module the lock stays shut, and each loss is said once', async () => {
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.spyOn(console, 'error').mockImplementation(() => {})
  onTestFinished(() => void vi.restoreAllMocks())
  const system = openWindowsSystem({}, createHandClock(0), () => {
    throw new Error('not there')
  })
  expect([system.glue, system.primaryButtonDown(), system.primaryButtonDown()]).toEqual([null, null, null])
  expect([await system.hello.state(), await system.hello.ask(null, '')]).toEqual(['moduleBroken', 'failed'])
  await expect(system.signatureOf('x.exe')).rejects.toThrow('not there')
  expect(warned.mock.calls.map(([line]) => line.split(' (')[0])).toEqual([
    '[window] native glue not available',
    '[carry] mouse button state not available',
  ])
})

test.each([
  ['the first and the last of five outlines are handed over', true, false, [1, 5], [2, 3, 4]],
  ['those that the system refuses are removed too', false, false, [1, 5], [2, 3, 4, 1, 5]],
  ['a window that was made whole meanwhile ends whole', true, true, [1, 0], [2, 3, 4, 5]],
])('%s', (_, taken, dropped, handed, removed) => {
  const did = { handed: [] as unknown[], removed: [] as unknown[] }
  const running: ((taken: boolean) => void)[] = []
  let count = 0
  const regions = createRegions({
    create: () => ++count,
    remove: (region) => did.removed.push(region),
    handOver: (_window, region, done) => running.push(done) && did.handed.push(region),
  })
  // With no call running for the window, this must hand over nothing.
  regions.dropRegion(7)
  expect(regions.setRegion(7, [])).toBe(false)
  for (let width = 1; width <= 5; width++) regions.setRegion(7, [{ x: 0, y: 0, width, height: 1 }])
  if (dropped) regions.dropRegion(7)
  // The list grows while it is walked: finishing the first call hands over the waiting outline,
  // whose `done` is added and then reached by the same loop.
  for (const done of running) done(taken)
  expect(did).toEqual({ handed, removed })
})
