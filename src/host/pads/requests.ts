// The host never edits a pad: it asks the planner window, which alone holds the planner.
import { DESK_REQUEST, type DeskRequest, type DeskRequestName } from '../../bridge/desk-requests.ts'
import type { Bus } from '../services/bus.ts'
import type { Host } from '../services/host.ts'

const WAIT_MS = 2000
const MOST_AWAITED = 1000

export interface Requests {
  post<Name extends DeskRequestName>(name: Name, payload: DeskRequest<Name>): void
  /** `answered` hears whether it is done and saved, however late that comes; from a window that has crashed, nothing. */
  ask<Name extends DeskRequestName>(name: Name, payload: DeskRequest<Name>, answered: (ok: boolean) => void): void
  /** False as well when the planner takes too long. */
  saveNow(): Promise<boolean>
}

export function createRequests({ bridge, clock, windows }: Host, bus: Bus): Requests {
  const waiting = new Map<string, (ok: boolean) => void>()
  let count = 0
  bridge.serve({
    'deskpads.answer'(_, rid, ok) {
      const answered = waiting.get(rid)
      waiting.delete(rid)
      answered?.(ok)
    },
  })

  const ask: Requests['ask'] = (name, payload, answered) => {
    const planner = windows.of('main')
    if (!planner) return answered(false)
    const rid = `ds${++count}`
    waiting.set(rid, answered)
    if (waiting.size > MOST_AWAITED) waiting.delete(waiting.keys().next().value!)
    bus.tell(planner, DESK_REQUEST + name, { ...payload, rid })
  }
  return {
    post: (name, payload) => bus.tell(windows.of('main'), DESK_REQUEST + name, payload),
    ask,
    saveNow: () =>
      new Promise((done) => {
        clock.after(WAIT_MS, () => done(false))
        ask('saveNow', {}, done)
      }),
  }
}
