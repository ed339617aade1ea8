// The clocks of the 3D views, which tests replace, and the timer that gives a GPU's resources back when nobody holds them.

export interface TimerClock {
  set(callback: () => void, ms: number): number
  clear(id: number): void
}

export interface FrameClock {
  request(callback: (time: number) => void): number
  cancel(id: number): void
}

export const TIMER_CLOCK: TimerClock = {
  set: (callback, ms) => Number(setTimeout(callback, ms)),
  clear: (id) => clearTimeout(id),
}

export const FRAME_CLOCK: FrameClock =
  typeof requestAnimationFrame === 'function'
    ? { request: (callback) => requestAnimationFrame(callback), cancel: (id) => cancelAnimationFrame(id) }
    : {
        request: (callback) => TIMER_CLOCK.set(() => callback(performance.now()), 16),
        cancel: (id) => TIMER_CLOCK.clear(id),
      }

export class ReleaseTimer {
  private id: number | null = null
  private readonly release: () => void
  private readonly ms: number
  private readonly clock: TimerClock

  constructor(release: () => void, ms = 10_000, clock = TIMER_CLOCK) {
    this.release = release
    this.ms = ms
    this.clock = clock
  }

  get armed(): boolean {
    return this.id !== null
  }

  hold(): void {
    if (this.id !== null) this.clock.clear(this.id)
    this.id = null
  }

  letGo(): void {
    this.hold()
    this.id = this.clock.set(() => {
      this.id = null
      this.release()
    }, this.ms)
  }
}

/** Draws at once, or once for the next frame however often it is asked. At rest it asks for no frame. */
export class FrameScheduler {
  draws = 0
  private id: number | null = null
  private readonly draw: () => void
  private readonly clock: FrameClock

  constructor(draw: () => void, clock = FRAME_CLOCK) {
    this.draw = draw
    this.clock = clock
  }

  get pending(): boolean {
    return this.id !== null
  }

  invalidate(): void {
    this.id ??= this.clock.request(() => this.flush())
  }

  flush(): void {
    this.stop()
    this.draws++
    this.draw()
  }

  stop(): void {
    if (this.id !== null) this.clock.cancel(this.id)
    this.id = null
  }
}
