/*
 * Both tests run against a started test host: one checks how a failed opening ends, the other that
 * closing a companion is passed on to the planner. Each must end the host itself.
 */
import { expect, test } from 'vitest'
import { heard, startTestHost } from '../start/test-host.ts'
import { openCompanion } from './companion.ts'

test('a window beside the planner that cannot open is a failure, unless the planner has closed meanwhile', async () => {
  const { desktop, end, planner } = await startTestHost({ settings: { onboardingDone: true } })
  // Replaced only after the start, so the host's own windows have opened and just the calls below
  // fail.
  desktop.windows.open = async () => Promise.reject(new Error('no window could open another'))
  const open = () => openCompanion({ host: { desktop }, window: planner } as never, 'rings', {})
  await expect(open()).rejects.toThrow('no window')
  const opening = open()
  // The rejection is handled in a later microtask, so the planner is already destroyed when it is
  // looked at.
  planner.destroy()
  expect(await opening).toBe(null)
  await end()
})

test('whoever closes a window beside the planner closes the planner, which saves first', async () => {
  const { desktop, end, planner } = await startTestHost()
  const beside = desktop.windows.all().filter(({ options }) => options.parent === planner)
  expect(beside.map((window) => window.view())).toEqual(expect.arrayContaining(['palette', 'rings']))
  // Drops what the start has pushed.
  planner.pushed.length = 0
  for (const window of beside) window.close()
  expect(heard(planner, 'bus.on')).toEqual([{ type: 'window.closing', payload: undefined, from: 'host' }])
  expect(beside.some((window) => window.destroyed())).toBe(false)
  await end()
  expect(beside.every((window) => window.destroyed())).toBe(true)
})
