// Feeds the tracker: with the calls of every window, with presses and keys, and with the time that the window shows.
import { jsonOrNull } from '../../core/base/json.ts'
import { attachUsageSink, USAGE_KEYS } from '../../core/usage/usage.ts'
import { RELAYED_CALLS } from '../../store/shared/usage-relay.ts'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { refreshUsageGate, usageConsentStore } from './consent.ts'
import { TICK_MS, usageTracker } from './tracker.ts'

/**
 * Counts made since the last save are lost if the window dies without a pagehide, so this bounds
 * the loss to about 30 seconds.
 */
const SAVE_MS = 30_000
const FIRST_TICK_MS = 8000

/** Answers what ends it. */
export function startTracking(): () => void {
  const tracker = usageTracker()
  // One abort takes off all the listeners below.
  const ending = new AbortController()
  // Capturing sees a press even if a handler further in stops it. Passive promises the browser
  // that scrolling need not wait for these listeners.
  const listening = { signal: ending.signal, capture: true, passive: true }
  function opened() {
    tracker.count('app.open')
    tracker.active()
  }
  attachUsageSink(tracker)
  opened()

  addEventListener(
    'pointerdown',
    ({ pointerType, target }) => tracker.input(POINTERS[pointerType] ?? 'mouse', () => surfaceOf(target)),
    listening,
  )
  // Keys count only in fields that take text, so a shortcut pressed elsewhere is not typing.
  addEventListener(
    'keydown',
    ({ target }) => isEditableTarget(target) && tracker.input('keyboard', () => surfaceOf(target)),
    listening,
  )
  // The browser sends this event to the other windows and not to the one that wrote, so a call is
  // not taken up by its own sender.
  addEventListener(
    'storage',
    ({ key, newValue }) => key === USAGE_KEYS.relay && takeRelayed(jsonOrNull(newValue)),
    listening,
  )
  addEventListener('pagehide', () => tracker.inactive(), listening)
  async function onVisibility() {
    if (document.hidden) return tracker.inactive()
    // Refreshed before opened, because the counts there are dropped or kept by what the gate says.
    await refreshUsageGate()
    opened()
    await tracker.tick()
  }
  document.addEventListener('visibilitychange', () => void onVisibility(), listening)
  const stopFollowing = usageConsentStore.subscribe((now, before) => {
    // Only the change from no consent to consent goes on. The session has to begin here, since the
    // call at the start was dropped.
    if (!now.state.collect || before.state.collect) return
    tracker.active()
    void tracker.tick()
  })
  const timers = [
    setInterval(() => tracker.save(), SAVE_MS),
    setInterval(tracker.tick, TICK_MS),
    setTimeout(tracker.tick, FIRST_TICK_MS),
  ]
  return () => {
    ending.abort()
    stopFollowing()
    // Timeouts and intervals share their numbers in browsers, so clearInterval ends the single
    // timeout as well.
    timers.forEach(clearInterval)
    attachUsageSink(null)
    // Closes the running session and saves it.
    tracker.inactive()
  }
}

const POINTERS: Partial<Record<string, string>> = { pen: 'pen', touch: 'finger' }

function takeRelayed(call: unknown): void {
  // The stored value may have any shape. Anything but an array leaves both parts undefined, and
  // then no call is made.
  const [given, values] = Array.isArray(call) ? call : []
  const name = RELAYED_CALLS.find((each) => each === given)
  const isPlain = (value: unknown) => typeof value === 'string' || typeof value === 'number'
  // Only listed names and plain values get through. The tracker is passed as this, which its
  // methods need to reach their private fields.
  if (name && Array.isArray(values) && values.every(isPlain))
    Reflect.apply(usageTracker()[name], usageTracker(), values)
}

/** What a press lies in, and for some fields by their key. The first row that fits counts. */
const SURFACES: readonly (readonly [attribute: string, key: RegExp | null, surface: string])[] = [
  ['data-diary-body', null, 'diary'],
  ['data-insert-field', /\|task\d*$/, 'tasks'],
  ['data-insert-field', /\|quote/i, 'quote'],
  ['data-insert-field', /cornell|\|cue/i, 'cornell'],
  ['data-insert-field', /^tlm\|/, 'memo'],
  ['data-insert-field', null, 'note'],
  ['data-pad-handle', null, 'pad'],
  ['data-memo-box', null, 'pad'],
  ['class~="ce-cover"', null, 'cover'],
  ['data-timetable', null, 'timetable'],
  ['data-daily-field', /^(?:m|mt|c)\|/, 'memo'],
  ['data-daily-field', /^tn\|/, 'timetable'],
  ['data-daily-field', /^dd\|/, 'dday'],
  ['data-daily-field', null, 'tasks'],
  ['data-task-line', null, 'tasks'],
]

function surfaceOf(target: EventTarget | null): string | null {
  // A row without a key fits by its attribute alone. With a key, the nearest marked element is
  // tested: a data-insert-field ending in "|task2" is 'tasks', and one that no pattern fits falls
  // through to 'note'.
  const fits = ([attribute, key]: (typeof SURFACES)[number]) => {
    const marked = target instanceof Element && target.closest(`[${attribute}]`)
    return marked && (key?.test(marked.getAttribute(attribute) ?? '') ?? true)
  }
  // The order of rows beats nearness: a task line inside a diary body counts as 'diary'.
  return SURFACES.find(fits)?.[2] ?? null
}
