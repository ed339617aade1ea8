// The message bus: carries messages from one window to the others and says who sent them.
import type { BusMessage, ViewName } from '../../bridge/contract.ts'
import { DESK_REQUEST } from '../../bridge/desk-requests.ts'
import { MIRROR_MSG, MIRROR_REQUEST } from '../../bridge/mirror-messages.ts'
import type { DesktopWindow } from '../desktop/contract.ts'
import type { Host } from './host.ts'

/** Only the host says these; from a view they would give orders in its name. */
const hostOnly = new Set([
  'window.morph',
  'window.closing',
  'palette.placed',
  'input.uncovered',
  'tour.hotkey',
  'tour.openTutorials',
  'settings.closed',
  'settings.pane',
])
/** What may come from a few views only; the longest name that fits counts. */
const senders: readonly [start: string, views: readonly ViewName[]][] = [
  ['sync.recovery.reveal', ['settings']],
  ['sync.', ['main', 'settings', 'onboarding']],
  ['usage.', ['main', 'settings']],
  ['tour.start', ['main', 'settings']],
  ['shell.result', ['main']],
  // Its QR text leads a new device into a group. Any window may ask for it, with a question mark.
  ['shell.sync', ['main']],
]
/** The desk's own windows may only stick something on the open page, and say where they were pressed. */
const fromDesk = new Set(['input.pressed', 'input.lifted', 'input.answered', 'paperPad.stick', 'paperDeco.stick'])

function maySend(view: ViewName, type: string): boolean {
  if (hostOnly.has(type) || type.startsWith(DESK_REQUEST)) return false
  if (view === 'deskside' || view === 'deskboard') return fromDesk.has(type)
  if (type === 'shell.sync?') return true
  return senders.find(([start]) => type.startsWith(start))?.[1].includes(view) ?? true
}

const mostAwaited = 1000

export interface Bus {
  /** The host speaks to one window. */
  tell(window: DesktopWindow | null, type: string, payload?: unknown): void
  /** How long ago somebody has pressed anything there. */
  pressedAgoMs(window: DesktopWindow): number
}

export function serveBus({ bridge, windows, clock }: Host): Bus {
  const nowMs = () => clock.now().getTime()
  const pressed = new WeakMap<DesktopWindow, number>()
  /** Who waits for the answer to a command, by the request's id. */
  const askers = new Map<string, DesktopWindow>()
  /** All that the planner window has said of what others show: it may be busy with its page when they ask. */
  const mirrors = new WeakMap<DesktopWindow, BusMessage>()
  bridge.onWindow((window) => void window.on('gone', () => mirrors.delete(window)))

  const deliver = ({ type, payload, rid, at }: BusMessage, from: BusMessage['from'], to: DesktopWindow | null) => {
    const known = { ...(rid === undefined ? {} : { rid }), ...(at === undefined ? {} : { at }) }
    if (to && !to.destroyed()) bridge.push(to, 'bus.on', { type, payload, ...known, from })
  }

  bridge.serve({
    'bus.post'({ view, window }, message) {
      if (!maySend(view, message.type)) return console.warn(`[bus] dropped ${message.type.slice(0, 60)} from ${view}`)
      if (message.type === 'input.pressed') pressed.set(window, nowMs())
      if (message.type === 'shell.result') {
        // An answer is for the window that asked, and may hold what no other should see.
        const rid = String((message.payload as { rid?: unknown } | undefined)?.rid)
        deliver(message, view, askers.get(rid) ?? null)
        askers.delete(rid)
        return
      }
      if (message.rid !== undefined) {
        askers.set(message.rid, window)
        if (askers.size > mostAwaited) askers.delete(askers.keys().next().value!)
      }
      if (message.type === MIRROR_MSG) {
        const payload = { ...(mirrors.get(window)?.payload as object), ...(message.payload as object) }
        mirrors.set(window, { ...message, payload })
      }
      const planner = message.type === MIRROR_REQUEST && windows.of('main')
      const known = planner && mirrors.get(planner)
      if (known) return deliver(known, 'main', window)
      // These carry pairing and recovery codes.
      if (message.type.startsWith('sync.')) return deliver(message, view, view === 'main' ? null : windows.of('main'))
      for (const other of windows.all()) if (other !== window) deliver(message, view, other)
    },
    'bus.postPrivate': ({ view }, message) => deliver(message, view, windows.of('settings')),
    'bus.on': () => {},
  })
  return {
    tell: (window, type, payload) => deliver({ type, payload }, 'host', window),
    pressedAgoMs: (window) => nowMs() - (pressed.get(window) ?? -Infinity),
  }
}
