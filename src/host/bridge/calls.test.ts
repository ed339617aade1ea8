/*
 * Runs the host bridge against a recorded desktop, so that no real window or service is needed.
 * Each test opens windows through `start`, acts as their page by calling or listening, and looks
 * at the answers, the log lines and the recorded pushes. Together they cover what a view is
 * offered at its start, the checks before a handler runs, and the way events reach views.
 */
import { expect, test } from 'vitest'
import { createRecordedDesktop } from '../desktop/recorded.ts'
import { createHostBridge } from './calls.ts'

/**
 * Has the form of a planner id, so `storage.readBook` lets it through, while `../library` fails
 * the argument check.
 */
const id = '00000000-0000-4000-8000-000000000001'

/**
 * Every call builds its own desktop, bridge and log. `lock` works after the bridge is made because
 * the bridge asks `locked()` at each call.
 */
async function start(view: string) {
  const desktop = createRecordedDesktop()
  const log: string[] = []
  let locked = false
  const bridge = createHostBridge({ windows: desktop.windows.all, locked: () => locked, log: (line) => log.push(line) })
  bridge.offer({ version: '1.2.3', 'snap.active': ({ view }) => view === 'snap' })
  bridge.serve({
    'storage.readBook': () => ({ status: 'ok', text: 'a planner' }),
    'storage.writeBook': () => {},
    'shell.popupMenu': () => 'chosen',
    'bus.on': ({ window }) => bridge.push(window, 'bus.on', { type: 'waited' }),
  })
  desktop.serveViews(bridge)
  const window = await desktop.windows.open({ view: { view } })
  return { desktop, bridge, window, log, lock: () => (locked = true) }
}

// The members come in the contract's order, not in that of `offer` and `serve`. The storage
// handlers are missing because settings may not call them, and `snap.active` is worked out for the
// asking view: settings is not snap, so false.
test('a view is offered what it may use and somebody serves', async () => {
  const { window } = await start('settings')
  expect(window.startValues()).toEqual({
    view: 'settings',
    members: ['version', 'bus.on', 'snap.active', 'shell.popupMenu'],
    values: { version: '1.2.3', 'snap.active': false },
  })
})

// A refusal gives the rule's neutral answer, or throws where the rule says so or the member is
// unknown. The planner's refusals are not in `settings.log`, as it has a bridge of its own.
test('calls are checked before any service sees them', async () => {
  const planner = await start('main')
  const settings = await start('settings')
  const unreadable = { status: 'unreadable', error: 'refused', quarantined: null }

  expect(await planner.window.call('storage.readBook', id)).toEqual({ status: 'ok', text: 'a planner' })
  expect(await planner.window.call('storage.readBook', '../library')).toEqual(unreadable)
  expect(await settings.window.call('storage.readBook', id)).toEqual(unreadable)
  // Nobody may take a refused write for done.
  await expect(settings.window.call('storage.writeBook', id, '{}')).rejects.toThrow('refused')
  await expect(planner.window.call('storage.eraseAll')).rejects.toThrow('refused')
  expect(settings.log).toEqual([
    '[bridge] storage.readBook refused to settings: not for this view',
    '[bridge] storage.writeBook refused to settings: not for this view',
  ])

  expect(await planner.window.call('shell.popupMenu', [{ id: 'a' }])).toBe('chosen')
  planner.lock()
  expect(await planner.window.call('shell.popupMenu', [{ id: 'a' }])).toBe(null)
})

// Rings stays empty because its view is not among the callers of `addLinks.on`. The waiting event
// is pushed by the `bus.on` handler, which runs only when the page listens, hence second.
test('events reach the views that may hear them, and what waited comes when a view begins to listen', async () => {
  const { desktop, bridge, window } = await start('main')
  const rings = await desktop.windows.open({ view: { view: 'rings' } })
  bridge.broadcast('addLinks.on', ['quillmoor://plan'])
  window.listen('bus.on')
  expect([window.pushed, rings.pushed]).toEqual([
    [
      ['addLinks.on', ['quillmoor://plan']],
      ['bus.on', [{ type: 'waited' }]],
    ],
    [],
  ])
})
