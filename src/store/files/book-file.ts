// The file of a planner, made in slices so that the person can go on typing meanwhile. The data never changes in place, so the file
// is that of the moment when the save began.
import type { TextInPieces } from '../../bridge/records.ts'
import { bookTextPieces, writeRecordTexts } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'

const SLICE_MS = 8

export async function bookFile(data: PlannerData): Promise<TextInPieces> {
  let end = performance.now() + SLICE_MS
  for (const _ of writeRecordTexts(data)) {
    if (performance.now() < end) continue
    await nextTurn()
    end = performance.now() + SLICE_MS
  }
  return { pieces: bookTextPieces(data) }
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
