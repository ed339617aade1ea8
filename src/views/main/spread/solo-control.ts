// Which sides of the window hold a page. A closed book is one page wide: the host is told that half, and a turn that opens the
// book waits until the window has room for both again.
import { createStore, type StoreApi } from 'zustand/vanilla'
import type { OpenBookHost } from '../../../book/open/book-stage.ts'
import type { SpreadSide } from '../../../bridge/records.ts'
import type { Point } from '../../../core/base/rect.ts'
import { SPREAD_RING_CENTERS, SPREAD_RING_HOLE } from '../../../core/page/coil.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'

export interface SpreadSides {
  readonly left: boolean
  readonly right: boolean
  /** A cover is on its way to close the book. */
  readonly closing: boolean
  /** The latest outlines of the leaf that turns. */
  readonly outlines: readonly (readonly Point[])[]
}

export interface SoloControl extends OpenBookHost {
  readonly sides: StoreApi<SpreadSides>
  /** The host ends or refuses a half while it folds, fits or is minimised. */
  askAgain(): void
  stop(): void
}

const HELD_OUTLINES = 3
const SILENT_HOST_MS = 1000
const LONGEST_TURN_MS = 6000
const CLOSED_MS = 80

export function spreadSoloControl(setSolo?: (side: SpreadSide | null) => Promise<boolean>): SoloControl {
  const sides = createStore<SpreadSides>(() => ({ left: true, right: true, closing: false, outlines: [] }))
  let resting = { left: true, right: true }
  let gate: 'open' | 'waiting' | 'running' = 'open'
  /** While a turn changes which sides hold a page: whether it ends as soon as both do. */
  let turn: { opens: boolean; empties: SpreadSide | null } | null = null
  let held: (readonly Point[])[] = []
  let asked: SpreadSide | null = null
  let stopped = false
  const timers: Partial<Record<'turn' | 'closed', ReturnType<typeof setTimeout>>> = {}

  const shownSolo = () => sharedStore.getState().spreadSolo?.side ?? null
  const ask = (side: SpreadSide | null) =>
    setSolo?.((asked = side)).catch((error: unknown) => console.warn('[spread] the host did not answer', error))

  function apply(again = false): void {
    if (stopped || turn || gate !== 'open') return
    const { left, right } = resting
    if (left !== sides.getState().left || right !== sides.getState().right) sides.setState(resting)
    const wanted = left === right ? null : left ? 'verso' : 'recto'
    if (wanted !== asked || (again && wanted !== shownSolo())) void ask(wanted)
  }

  function settled(): void {
    clearTimeout(timers.turn)
    held = []
    turn = null
    apply()
    const { closing, outlines } = sides.getState()
    if (outlines.length > 0) sides.setState({ outlines: [] })
    if (!closing) return
    clearTimeout(timers.closed)
    timers.closed = setTimeout(() => sides.setState({ closing: false }), CLOSED_MS)
  }

  return {
    centers: SPREAD_RING_CENTERS,
    hole: SPREAD_RING_HOLE,
    sides,
    settled,
    askAgain: () => apply(true),
    stop() {
      stopped = true
      for (const timer of Object.values(timers)) clearTimeout(timer)
    },
    rest(left, right) {
      stopped = false
      resting = { left, right }
      if (!turn) return apply()
      // The next turn may open the book again before it has come to rest.
      if (!left || !right) turn.opens = true
      else if (turn.opens) settled()
    },
    gate(retry) {
      if (gate !== 'open' || !setSolo || (shownSolo() === null && asked === null)) return gate === 'waiting'
      gate = 'waiting'
      void Promise.race([ask(null), new Promise((late) => setTimeout(late, SILENT_HOST_MS))]).then(() => {
        turn = { opens: true, empties: null }
        clearTimeout(timers.turn)
        timers.turn = setTimeout(settled, LONGEST_TURN_MS)
        gate = 'running'
        try {
          if (!stopped) retry()
        } finally {
          gate = 'open'
        }
      })
      return true
    },
    emptying(side) {
      clearTimeout(timers.turn)
      held = []
      turn = { opens: false, empties: side }
    },
    leaf(outline) {
      held = outline ? [...held, outline].slice(-HELD_OUTLINES) : []
      if (!outline && !turn) sides.setState({ outlines: [] })
      if (held.length < HELD_OUTLINES) return
      // Only now do the outlines stand in for the page that is lifted.
      const side = turn?.empties
      if (side) {
        turn!.empties = null
        clearTimeout(timers.closed)
      }
      sides.setState({
        outlines: held,
        ...(side && { closing: true, left: side !== 'verso', right: side !== 'recto' }),
      })
    },
  }
}
