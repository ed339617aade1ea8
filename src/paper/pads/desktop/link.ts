// The planner window's end of the pads on the desktop.
import { getBridge } from '../../../bridge/current.ts'
import { DESK_REQUEST } from '../../../bridge/desk-requests.ts'
import type { DeskPadsService } from '../../../bridge/members/deskpads.ts'
import { isRecord } from '../../../core/base/json.ts'
import { deskLoc } from '../../../core/pads/desk/squares.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { busListen } from '../../../store/shared/bus.ts'
import { padCarry, paperCarryStore } from '../carry/session.ts'
import { setDeskLink } from '../desk-link.ts'
import { type DeskPadPrefs, deskPadPrefs } from '../desk-prefs.ts'
import { refuseWords } from '../sticking.ts'
import { runDeskRequest } from './handlers.ts'
import { newDeskPad } from './new-pads.ts'
import { type Publisher, startPublishing } from './publish.ts'
import { writtenHere } from './written-here.tsx'

/** Returns a function that stops it. */
export function startDeskPadsLink(host = getBridge().deskpads!): () => void {
  let publisher: Publisher | null = null
  let stopped = false
  const prefs = mirrorPrefs(host)
  // Pads that are put out of sight must not show for a moment at the start.
  let turn: Promise<unknown> = prefs.read.then(() => void (publisher = stopped ? null : startPublishing(host)))

  setDeskLink({
    carry: (request) => host.carry(request),
    placeFor: async (pad) => {
      const [place] = await host.place(pad)
      if (!place) return null
      const loc = deskLoc(pad.at, place.side, place.dx, place.dy, place.onMemo)
      return place.noRoom ? { loc, unseen: 'noRoom' } : { loc }
    },
    newPad(pad) {
      // One after the other: the host finds free room only beside a page and pads that it knows.
      const make = async () => {
        publisher?.now()
        if (!(await newDeskPad(pad))) refuseWords(pad.ahead)
        publisher?.now()
      }
      turn = turn.then(make).catch((error: unknown) => console.warn('[pads] no new pad', error))
    },
    setHidden: (hidden) => void host.settingsSet({ hidden }),
    unfold: () => host.collapse(false),
    place: (pads) => host.place(pads),
  })

  /** Requests with a letter of a pad that is still being written. */
  const unsaved: string[] = []
  const beingSaved: string[] = []
  const stops = [
    prefs.stop,
    writtenHere.subscribe(({ now }) => {
      // The column goes on to show what the planner holds.
      if (!now) publisher?.now()
      host.written(now)
    }),
    host.onPaperCarry((carry) => paperCarryStore.setState({ carry })),
    host.onCarryEnded((at) => padCarry.ended(at)),
    tellComing(host),
    busListen(({ type, payload, from }) => {
      if (from !== 'host' || !type.startsWith(DESK_REQUEST) || !isRecord(payload)) return
      const done = runDeskRequest(type.slice(DESK_REQUEST.length), payload)
      publisher?.now()
      const { rid } = payload
      if (typeof rid !== 'string') return
      if (payload.done === false && done && !plannerStore.isSaved()) unsaved.push(rid)
      else void plannerStore.saveNow().then((saved) => host.answer(rid, done && saved))
    }),
    plannerStore.subscribeSaving(() => void beingSaved.push(...unsaved.splice(0))),
    plannerStore.subscribeSaved(() => beingSaved.splice(0).forEach((rid) => host.answer(rid, true))),
  ]
  return () => {
    stopped = true
    publisher?.stop()
    setDeskLink(null)
    for (const stop of stops) stop()
  }
}

/** The press that brings a window in front mostly comes within this time. A later one still counts: the keyboard only goes to and fro. */
const PRESS_MS = 60

function tellComing(host: DeskPadsService): () => void {
  const listening = new AbortController()
  const { signal } = listening
  addEventListener('pointerdown', () => host.cameBack(true), { capture: true, signal })
  addEventListener('focus', () => void setTimeout(() => host.cameBack(false), PRESS_MS), { signal })
  return () => listening.abort()
}

/** The host stores them. What this window chooses goes there, and what the settings choose comes here. */
function mirrorPrefs(host: DeskPadsService) {
  let stored = deskPadPrefs.getState()
  const take = (settings: DeskPadPrefs | null) => {
    if (!settings) return
    const { lastLook, lastSize, side, hidden } = settings
    deskPadPrefs.setState((stored = { lastLook, lastSize, side, hidden }))
  }
  const stops = [
    host.onSettings(take),
    deskPadPrefs.subscribe(({ lastLook, lastSize }) => {
      if (lastLook === stored.lastLook && lastSize === stored.lastSize) return
      stored = { ...stored, lastLook, lastSize }
      void host.settingsSet({ lastLook, lastSize })
    }),
  ]
  return {
    read: host.settingsGet().then(take, (error: unknown) => console.warn('[pads] settings not read', error)),
    stop: () => stops.forEach((stop) => stop()),
  }
}
