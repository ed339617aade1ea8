// The file of a planner, made in slices so that the person can go on typing meanwhile. The data never changes in place, so the file
// is that of the moment when the save began.
import { bookTextPieces, writeRecordTexts } from '../core/records/planner.ts'
import type { PlannerData } from '../core/records/types.ts'

const SLICE_MS = 8
/** Shorter pieces are not worth a file of their own. */
const SMALL = 4096

/** The pieces of the last file. The browser keeps their bytes, so that a save only makes those of what changed. */
let lastPieces: ReadonlyMap<string, Blob> = new Map()

export async function bookFile(data: PlannerData): Promise<Blob> {
  const pause = pauser()
  for (const _ of writeRecordTexts(data)) await pause()
  const pieces = new Map<string, Blob>()
  const parts: (string | Blob)[] = []
  for (const piece of bookTextPieces(data)) {
    if (piece.length < SMALL) {
      parts.push(piece)
      continue
    }
    const bytes = lastPieces.get(piece) ?? new Blob([piece])
    pieces.set(piece, bytes)
    parts.push(bytes)
    await pause()
  }
  lastPieces = pieces
  return new Blob(parts)
}

/** Lets everything else run once a slice is over. */
function pauser(): () => Promise<void> | undefined {
  let end = performance.now() + SLICE_MS
  return () => {
    if (performance.now() < end) return undefined
    return nextTurn().then(() => {
      end = performance.now() + SLICE_MS
    })
  }
}

/** Whatever waits runs first. Unlike a timer, this is not slowed down while the window is hidden. */
function nextTurn(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      port1.close()
      resolve()
    }
    port2.postMessage(null)
  })
}
