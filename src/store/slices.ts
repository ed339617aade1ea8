// Long work in slices, so that the person can go on typing meanwhile.
import { SLICE_MS } from '../core/base/waits.ts'

export interface Slicer {
  isUp(): boolean
  /** Lets whatever waits run first. Unlike a timer, this is not slowed down while the window is hidden. */
  next(): Promise<void>
}

export function slicer(): Slicer {
  let end = performance.now() + SLICE_MS
  return {
    isUp: () => performance.now() >= end,
    next: () =>
      new Promise((resolve) => {
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = () => {
          port1.close()
          end = performance.now() + SLICE_MS
          resolve()
        }
        port2.postMessage(null)
      }),
  }
}
