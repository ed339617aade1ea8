import { expect, test } from 'vitest'
import { startTestHost } from '../start/test-host.ts'
import { openCompanion } from './companion.ts'

test('a window beside the planner that cannot open is a failure, unless the planner has closed meanwhile', async () => {
  const { desktop, end, planner } = await startTestHost({ settings: { onboardingDone: true } })
  desktop.windows.open = async () => Promise.reject(new Error('no window could open another'))
  const open = () => openCompanion({ host: { desktop }, window: planner } as never, 'rings', {})
  await expect(open()).rejects.toThrow('no window')
  const opening = open()
  planner.destroy()
  expect(await opening).toBe(null)
  await end()
})
