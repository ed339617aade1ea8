// The windows beside the planner, as the host opens, keeps and closes them.
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BusMessage } from '../../bridge/contract.ts'
import { createRecordedDesktop, type RecordedWindow } from '../desktop/recorded.ts'
import { closePlanner, createTestParts, drawViews, heard, settled } from '../start/test-host.ts'
import { serveComposeWindow } from './compose.ts'
import { onboardingZoom, serveOnboarding } from './onboarding.ts'
import { belowTitleBar, centred, screenOf } from './place.ts'
import { serveSettingsWindow } from './settings.ts'

const book = '0B1C2D3E-0000-4000-8000-00000000000A'
type Parts = Awaited<ReturnType<typeof createTestParts>>
let host: Parts
let main: RecordedWindow
// Each test starts from its own host with an open planner. The second wait comes before the lookup
// because the non-null assertion checks nothing at run time: a missing window would only show
// later, inside a test.
beforeEach(async () => {
  host = await createTestParts()
  await host.planner.open()
  await settled()
  main = host.find('main')!
})
afterEach(() => host.end())
/**
 * Only asks for the close and lets its consequences run. The window may still stand afterwards, so
 * the tests read destroyed() themselves.
 */
const pressClose = async (window: RecordedWindow) => {
  window.close()
  await settled()
}

test('one settings window shows the pane that was asked for', async () => {
  serveSettingsWindow(host, host.bus)
  main.send('shell.openSettings', 'sync')
  // Sent without waiting for the first request, so it must not open a second window. The query
  // keeps 'sync', and 'pens' reaches the page over the bus instead, as 'books' does later.
  main.send('shell.openSettings', 'pens')
  await settled()
  const settings = host.find('settings')!
  expect([settings.options.view.query, settings.state().visible]).toEqual([{ lang: 'ko', pane: 'sync' }, true])
  main.send('shell.openSettings', 'books')
  const shown = heard(settings, 'bus.on').map((message) => (message as BusMessage).payload)
  expect(shown).toEqual(['pens', 'books'])
  main.send('shell.closeSettings')
  expect(heard(main, 'bus.on')).toEqual([{ type: 'settings.closed', payload: undefined, from: 'host' }])
})

test('a recovery code that nobody has written down holds the settings window open', async () => {
  serveSettingsWindow(host, host.bus)
  main.send('shell.openSettings')
  await settled()
  const settings = host.find('settings')!
  settings.send('shell.guardSettingsClose', true)
  await pressClose(settings)
  // Button 0 is both the main and the cancel choice, so neither of these gives the window up.
  // Closing takes the other button, which is the answer 1 below.
  expect([settings.destroyed(), host.desktop.asked('ask')]).toMatchObject([
    false,
    [[{ kind: 'warning', main: 0, cancel: 0 }]],
  ])
  host.desktop.answer('ask', 1)
  await pressClose(settings)
  expect(settings.destroyed()).toBe(true)
})

test('the compose window asks its page before it closes, and keeps what was begun', async () => {
  serveComposeWindow(host)
  // Editing without a bookId opens nothing.
  main.send('compose.open', { mode: 'edit' })
  await settled()
  expect(host.find('compose')).toBe(undefined)
  main.send('compose.open', { mode: 'edit', bookId: book, step: 2 })
  await settled()
  const compose = host.find('compose')!
  // The query carries text only, so step 2 arrives as '2'.
  expect(compose.options.view.query).toEqual({ lang: 'ko', mode: 'edit', bookId: book, step: '2' })

  // No guard is set yet, so the open window is reused and loads the new address. Once the guard is
  // on, the edit request that follows must add no load, which is why the list below holds the
  // create address alone.
  main.send('compose.open', { mode: 'create' })
  await settled()
  compose.send('compose.guard', true)
  main.send('compose.open', { mode: 'edit', bookId: book })
  await settled()
  expect(host.desktop.asked('load')).toEqual([[{ view: 'compose', query: { lang: 'ko', mode: 'create' } }]])

  // The user stays: the next press asks again.
  await pressClose(compose)
  compose.send('compose.guard', true)
  host.clock.pass(4000)
  await pressClose(compose)
  expect(heard(compose, 'compose.onCloseRequest')).toHaveLength(2)
  // A page that does not answer holds nothing open for long.
  host.clock.pass(4000)
  await settled()
  // The time that passes does not close the window by itself. It only ends the wait for an answer,
  // so that the next press goes through.
  expect(compose.destroyed()).toBe(false)
  await pressClose(compose)
  expect(compose.destroyed()).toBe(true)
})

test('the first run ends with the planner, whether its page answers or not', async () => {
  const onboarding = serveOnboarding(host, host.planner)
  closePlanner(main)
  await settled()
  await onboarding.open(true)
  const first = host.find('onboarding')!
  expect([first.options.view.query, await first.call('tutorial.flags')]).toEqual([
    { lang: 'ko', owner: '1', inGroup: '0' },
    { onboardingDone: false, tourDone: false, returnBook: null, onboardingOpen: true },
  ])
  // Nobody answers this press. Unlike the compose window, this one then goes when the clock has
  // passed, without a second press, and the planner opens in its place.
  await pressClose(first)
  expect(first.destroyed()).toBe(false)
  host.clock.pass(4000)
  // Polled, because the planner opens asynchronously after the clock has moved. expect.anything()
  // does not match undefined, so the planner's window has to exist by then.
  await vi.waitFor(() => expect([first.destroyed(), host.find('main')]).toEqual([true, expect.anything()]))
  await settled()
  await drawViews(host.desktop)
  expect(host.find('main')!.state().visible).toBe(true)
  // The run counts as done although its page never reported an end.
  expect(host.settings.get('onboardingDone')).toBe(true)
})

test('joining a sync group puts a hidden planner behind the first run', async () => {
  const onboarding = serveOnboarding(host, host.planner)
  closePlanner(main)
  await onboarding.open(true)
  const first = host.find('onboarding')!
  expect(await first.call('tutorial.handOver')).toBe(true)
  await settled()
  // The value must be false and not undefined: the planner's window exists already but stays
  // hidden until finishOnboarding, while the first run loads anew at the join step.
  expect([host.find('main')?.state().visible, host.desktop.asked('load')]).toEqual([
    false,
    [[{ view: 'onboarding', query: { lang: 'ko', owner: '0', inGroup: '0', step: 'join', first: '1' } }]],
  ])
  expect(await first.call('tutorial.finishOnboarding', { open: true })).toBe(true)
  expect([first.destroyed(), host.find('main')?.state().visible]).toEqual([true, true])
})

test.each([
  [1366, 728, 1],
  [1024, 600, 0.954],
  [300, 300, 0.5],
])('on %i × %i the first run is drawn at %f', async (width, height, zoom) => {
  // toBe compares exactly, so 0.954 has to come out as that very number and not as a longer
  // fraction near it.
  expect(onboardingZoom({ width, height })).toBe(zoom)
})

test('a new window lies on the screen of the planner, whole where it fits', async () => {
  // Each work area is 40 shorter than its screen, so a height cut to 760 shows that the work area
  // is the limit, not the bounds.
  const screen = (id: string, x: number) => ({
    id,
    bounds: { x, y: 0, width: 1000, height: 800 },
    workArea: { x, y: 0, width: 1000, height: 760 },
    scale: 1,
  })
  const desktop = createRecordedDesktop({ screens: [screen('a', 0), screen('b', 1000)] })
  const window = await desktop.windows.open({
    view: { view: 'main' },
    bounds: { x: 1700, y: 0, width: 400, height: 200 },
  })
  const { id, workArea } = screenOf(desktop, window)
  // The planner's middle is at x 1900, so a width of 600 would start at 1600 and end at 2200.
  // Screen b ends at 2000, which moves the start back to 1400. The height of 900 is cut to 760.
  expect([id, centred({ width: 600, height: 900 }, window.bounds(), workArea)]).toEqual([
    'b',
    { x: 1400, y: 0, width: 600, height: 760 },
  ])
  // A title bar can be reached.
  expect(centred({ width: 600, height: 560 }, window.bounds(), belowTitleBar(workArea))).toMatchObject({ y: 40 })
})
