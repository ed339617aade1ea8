// The planner window's side of carrying a pad or sticker out of it. The host follows the cursor over all windows and says where
// the item is, and at the end what became of it.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { isRecord } from '../../../core/base/json.ts'
import type { PaperCarry } from '../../../core/pads/desk/records.ts'
import type { Point } from '../../../core/base/rect.ts'
import { type CarryAnswer, type CarryRequest, type CarryStart, deskLink } from '../desk-link.ts'

/** Gets the point in this window where the button was let go, or null when the carry was called off. */
type OnEnded = (point: Point | null) => void

let running: { onEnded: OnEnded | null } | null = null

async function ask(request: CarryRequest): Promise<CarryAnswer | null> {
  try {
    return (await deskLink()?.carry(request)) ?? null
  } catch (error) {
    console.error('[pads] carry failed', error)
    return null
  }
}

export const padCarry = {
  can: (): boolean => deskLink() !== null,

  /** Both answer whether the pointer is outside this window. */
  async start(item: CarryStart, onEnded: OnEnded): Promise<boolean> {
    if (!padCarry.can()) return false
    const own = (running = { onEnded })
    const answer = await ask({ t: 'start', ...item })
    if (!answer && running === own) running = null
    return answer?.outside === true
  },
  move: async (): Promise<boolean> => running !== null && (await ask({ t: 'move' }))?.outside === true,

  async end(cancel = false): Promise<CarryAnswer | null> {
    if (!running) return null
    running = null
    return ask({ t: 'end', ...(cancel && { cancel }) })
  },

  /** The host has seen the end: the button was let go over another window. */
  ended(report: unknown): void {
    const own = running
    if (!own) return
    const { onEnded } = own
    own.onEnded = null
    const isPoint = isRecord(report) && !report.cancel && Number.isFinite(report.x) && Number.isFinite(report.y)
    onEnded?.(isPoint ? { x: report.x as number, y: report.y as number } : null)
    if (running === own) void padCarry.end(true)
  },
}

export const paperCarryStore = createStore<{ readonly carry: PaperCarry | null }>(() => ({ carry: null }))

export const usePaperCarry = () => useStore(paperCarryStore, ({ carry }) => carry)

/** Where the dropped pad was last shown: it settles from there. */
export function takeShownCarry(id: string): Point | null {
  const { carry } = paperCarryStore.getState()
  if (carry?.id !== id) return null
  paperCarryStore.setState({ carry: null })
  return { x: carry.x, y: carry.y }
}
