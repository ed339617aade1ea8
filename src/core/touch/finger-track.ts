// Where a finger came down, where it is, and how fast it last moved.

export interface PointerSample {
  readonly id: number
  readonly x: number
  readonly y: number
  /** The time of the event, not of its handling: a busy view must not change a fling. */
  readonly t: number
}

export type TrackAxis = 'x' | 'y'

const SPEED_WINDOW_MS = 90

export class FingerTrack {
  readonly first: PointerSample
  readonly #recent: PointerSample[]

  constructor(first: PointerSample) {
    this.first = first
    this.#recent = [first]
  }

  get id(): number {
    return this.first.id
  }

  get last(): PointerSample {
    return this.#recent.at(-1)!
  }

  add(sample: PointerSample): void {
    const recent = this.#recent
    recent.push(sample)
    while (recent.length > 2 && sample.t - recent[0]!.t > SPEED_WINDOW_MS) recent.shift()
  }

  moved(axis: TrackAxis): number {
    return this.last[axis] - this.first[axis]
  }

  get distance(): number {
    return Math.hypot(this.moved('x'), this.moved('y'))
  }

  /** In pixels for each millisecond. */
  velocity(axis: TrackAxis): number {
    const [oldest, newest] = [this.#recent[0]!, this.last]
    return newest.t > oldest.t ? (newest[axis] - oldest[axis]) / (newest.t - oldest.t) : 0
  }
}
