// Outlines of windows. Handing one over takes the system a while: one call runs for a window, and only the newest outline waits.
import { type Rect, rectBottom, rectRight } from '../../../core/base/rect.ts'
import type { Handle } from './library.ts'

export interface Regions {
  /** The rectangles count from the corner of the window's border. Answers whether an outline could be built of them. */
  setRegion(window: Handle, parts: readonly Rect[]): boolean
  /** Keeps a call that still runs from cutting a window that has been made whole meanwhile. */
  dropRegion(window: Handle): void
}

export interface RegionCalls {
  /** 0 when it fails. */
  create(data: Buffer): Handle
  remove(region: Handle): void
  /** A region that was taken belongs to the system. */
  handOver(window: Handle, region: Handle, done: (taken: boolean) => void): void
}

const wholeWindow = 0

export function createRegions({ create, remove, handOver }: RegionCalls): Regions {
  /** The windows for which a call runs, with what comes after it. */
  const busy = new Map<Handle, Handle | null>()

  function give(window: Handle, region: Handle): void {
    if (busy.has(window)) {
      const replaced = busy.get(window)
      if (replaced) remove(replaced)
      return void busy.set(window, region)
    }
    busy.set(window, null)
    handOver(window, region, (taken) => {
      if (!taken && region) remove(region)
      const next = busy.get(window) ?? null
      busy.delete(window)
      if (next !== null) give(window, next)
    })
  }

  return {
    setRegion(window, parts) {
      const region = parts.length > 0 && create(regionData(parts))
      if (region) give(window, region)
      return Boolean(region)
    },
    dropRegion: (window) => void (busy.has(window) && give(window, wholeWindow)),
  }
}

/** RGNDATA: its own size, "rectangles", their count and size, the box around them, and then each. */
function regionData(parts: readonly Rect[]): Buffer {
  const edges = parts.map((part) => [part.x, part.y, rectRight(part), rectBottom(part)])
  const box = edges.reduce((all, each) => all.map((edge, side) => (side < 2 ? Math.min : Math.max)(edge, each[side]!)))
  return Buffer.from(Int32Array.from([32, 1, parts.length, 16 * parts.length, ...box, ...edges.flat()]).buffer)
}
