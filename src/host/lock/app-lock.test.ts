/*
 * Runs the whole host on a test desktop and drives the app lock as a page would, through bridge
 * calls from the planner. The tests set what the system's sign-in and the idle time answer, pass
 * the clock by hand, and read the result from the status the planner hears and from which windows
 * are visible. The host under test is shared through one variable, so start() has to run before
 * status() or unlock() is used, and it is ended after each test.
 */
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import type { LockStatus } from '../../bridge/contract.ts'
import { settled, startTestHost, type TestHost, type TestHostOptions } from '../start/test-host.ts'
import { isAppLocked } from './gate.ts'

let host: TestHost
async function start(options?: TestHostOptions): Promise<TestHost> {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  host = await startTestHost(options)
  return host
}
afterEach(async () => {
  await host.end()
  vi.restoreAllMocks()
})
/**
 * The newest status that reached the planner, whether broadcast or pushed to it alone. It is
 * undefined until one has arrived, which the cast hides.
 */
const status = () => host.heard(host.planner, 'lock.onChange').at(-1) as LockStatus
const locked = { settings: { screenLock: true, screenLockMinutes: 5 } }
/**
 * The call is sent without waiting for a result, so the sign-in and the broadcasts after it need
 * settled() before the status is read.
 */
async function unlock(): Promise<LockStatus> {
  host.planner.send('lock.unlock')
  await settled()
  return status()
}

test('a planner that starts locked shows only once its cover is drawn', async () => {
  const { planner } = await start(locked)
  const initial = (planner.startValues().values as Record<string, LockStatus>)['lock.initial']!
  // The start engages the lock once, which takes the generation from 0 to 1.
  expect([initial.locked, initial.generation, planner.state().visible]).toEqual([true, 1, false])
  // A cover drawn for generation 0 is out of date, so the window goes on waiting; only the current
  // number shows it.
  planner.send('lock.covered', 0)
  expect(planner.state().visible).toBe(false)
  planner.send('lock.covered', 1)
  expect(planner.state().visible).toBe(true)
  expect(await unlock()).toMatchObject({ locked: false, notice: null })
})

test('a view hears of a lock that engaged while its code still loaded', async () => {
  const { planner } = await start(locked)
  await unlock()
  planner.send('lock.lockNow')
  // What was sent before a page listens is lost.
  planner.pushed.length = 0
  // With the earlier pushes cleared, the status can only come from the answer to this listening.
  // The start made generation 1 and lockNow made 2.
  planner.listen('lock.onChange')
  await settled()
  expect(status()).toMatchObject({ locked: true, generation: 2 })
})

test('a locked start that owes the welcome opens it only after the unlock', async () => {
  const { clock, desktop, planner } = await start({ ...locked, newOwner: true })
  const welcomes = () => desktop.windows.all().filter((window) => window.view() === 'onboarding').length
  // A locked start opens the planner under its cover first and defers the welcome through the
  // gate.
  expect([planner.view(), welcomes()]).toEqual(['main', 0])
  await unlock()
  // The release schedules the deferred work with a delay of 0, which runs only when the test clock
  // is moved.
  clock.pass(0)
  await expect.poll(welcomes).toBe(1)
})

test('after the chosen time without input the other windows go and come back', async () => {
  const { clock, desktop, open, planner } = await start(locked)
  await unlock()
  const settings = await open('settings')
  settings.show()
  // Five minutes are 300 seconds: 299 is still below the limit and 300 engages. Each pass of 15
  // seconds brings one look at the idle time.
  desktop.answer('power.idleSeconds', 299)
  clock.pass(15_000)
  expect(isAppLocked()).toBe(false)
  desktop.answer('power.idleSeconds', 300)
  clock.pass(15_000)
  // The settings window is hidden, while the planner stays visible because its own page shows the
  // cover.
  expect([isAppLocked(), settings.state().visible, planner.state().visible]).toEqual([true, false, true])
  expect(desktop.asked('hideFromCapture').at(-1)).toEqual([true])
  // While locked, the menu is answered with null instead of opening over the cover.
  expect(await planner.call('shell.popupMenu', [{ id: 'a', label: 'a' }])).toBe(null)
  await unlock()
  expect([settings.state().visible, desktop.asked('hideFromCapture').at(-1)]).toEqual([true, [false]])
})

/**
 * The second column is what the sign-in module reports, the third what it would answer if asked.
 * The answer counts only when the state is 'available'; the 'moduleBroken' row has 'verified' to
 * show that even this does not open the lock.
 */
const answers: [name: string, state: string, answer: string, after: Partial<LockStatus>][] = [
  ['opens for the owner', 'available', 'verified', { locked: false, notice: null }],
  ['stays closed when the sign-in is cancelled', 'available', 'cancelled', { locked: true, coverNote: null }],
  ['stays closed when the sign-in fails', 'available', 'failed', { locked: true, coverNote: null }],
  ['says when the sign-in is busy', 'available', 'busy', { locked: true, coverNote: 'helloBusy' }],
  ['opens when the system cannot ask now', 'unavailableNow', 'failed', { locked: false, notice: 'unavailableNow' }],
  ['stays closed with a changed sign-in module', 'moduleBroken', 'verified', { locked: true, coverNote: 'reinstall' }],
  [
    'goes off when the system has no sign-in any more',
    'notSetUp',
    'failed',
    { locked: false, enabled: false, notice: 'turnedOff' },
  ],
]
test.each(answers)('the lock %s', async (_, state, answer, after) => {
  const { desktop } = await start(locked)
  desktop.answer('signIn.state', state)
  desktop.answer('signIn.ask', answer)
  expect(await unlock()).toMatchObject({ ...after, authenticating: false })
})

test('whoever cancels three times is told about a forgotten PIN', async () => {
  const { desktop } = await start(locked)
  desktop.answer('signIn.ask', 'cancelled')
  // The awaits run one after another, so the count goes 1, 2, 3 and only the third reaches the
  // limit for the hint.
  expect([await unlock(), await unlock(), await unlock()].map(({ coverNote }) => coverNote)).toEqual([
    null,
    null,
    'helloForgot',
  ])
})

test('the lock is switched on and off by the owner only', async () => {
  const { desktop, planner, root } = await start()
  desktop.answer('signIn.ask', 'cancelled')
  expect(await planner.call('lock.enable')).toBe('canceled')
  desktop.answer('signIn.ask', 'verified')
  expect(await planner.call('lock.enable')).toBe('on')
  await planner.call('lock.setMinutes', 30)
  expect(JSON.parse(await readFile(join(root, 'app-settings.json'), 'utf8'))).toMatchObject({
    screenLock: true,
    screenLockMinutes: 30,
  })
  // The sign-in would still answer 'verified' here. Switching off is refused because the app is
  // locked, before anybody is asked.
  planner.send('lock.lockNow')
  expect(await planner.call('lock.disable')).toBe('canceled')
  await unlock()
  expect(await planner.call('lock.disable')).toBe('off')
})

test('the lock is not said to be on when the choice cannot be kept', async () => {
  const { planner } = await start({ settings: ['damaged'] })
  expect(await planner.call('lock.enable')).toBe('error')
})

test('a system without a sign-in has no lock, and the stored choice stays', async () => {
  const { planner, root } = await start({ ...locked, cannot: ['signIn'] })
  // Without a sign-in the host serves no lock at all, so the page finds no such member and the
  // planner shows at once. The stored choice is only left alone, not cleared.
  expect(planner.startValues().members).not.toContain('lock.initial')
  expect([isAppLocked(), planner.state().visible]).toEqual([false, true])
  expect(await readFile(join(root, 'app-settings.json'), 'utf8')).toContain('"screenLock":true')
})
