// A curl that the display cannot follow is drawn at a lower resolution.

export interface FrameCount {
  readonly frames: number
  readonly slow: number
}

const ENOUGH_FRAMES = 12
const SLOW_SHARE = 0.6
const STEP = 0.25
const LOWEST = 0.5

const isSlow = ({ frames, slow }: FrameCount) => frames >= ENOUGH_FRAMES && slow >= frames * SLOW_SHARE

/** The resolution after a turn. On a plain display a lower one would be seen, so it stays. */
export function qualityAfter(quality: number, count: FrameCount, pixelRatio: number): number {
  if (!isSlow(count)) return quality
  const lower = Math.max(LOWEST, quality - STEP)
  return pixelRatio * lower < 1 ? quality : lower
}

export interface TouchQuality {
  readonly quality: number
  /** Slow turns in a row at the lowest resolution. */
  readonly slowTurns: number
  /** The device cannot follow at all: its pages turn flat. */
  readonly leafOnly: boolean
}

export function adaptCurlQuality(now: TouchQuality, count: FrameCount): TouchQuality {
  if (now.leafOnly || count.frames < ENOUGH_FRAMES) return now
  if (!isSlow(count)) return { ...now, slowTurns: 0 }
  if (now.quality > LOWEST) return { ...now, quality: Math.max(LOWEST, now.quality - STEP), slowTurns: 0 }
  return { ...now, slowTurns: now.slowTurns + 1, leafOnly: now.slowTurns >= 1 }
}

const LONGEST_FRAME_MS = 100
const SLOW_FRAME_MS = 22

/** Counts the frames of one turn. */
export class FrameMeter {
  private last = 0
  private frames = 0
  private slow = 0

  /** Only frames of a page that moves by itself count: others wait for the hand. */
  drawn(now: number, gliding: boolean): void {
    const ms = now - this.last
    this.last = now
    if (!gliding || ms <= 0 || ms > LONGEST_FRAME_MS) return
    this.frames++
    if (ms > SLOW_FRAME_MS) this.slow++
  }

  take(): FrameCount {
    const { frames, slow } = this
    this.last = this.frames = this.slow = 0
    return { frames, slow }
  }
}
