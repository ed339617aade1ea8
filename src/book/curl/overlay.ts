// The drawing over the page: when it shows, what moves it frame by frame, and when it goes.

import { CURL_TUNING, type CurlHost } from './types.ts'
import { clamp } from '../../core/base/numbers.ts'

interface Drawn {
  /** Moves the page by so many seconds and draws it; false once it rests. */
  step(seconds: number): boolean
  /** The last frame of a turn has stayed up for long enough. */
  done(): void
}

type Surface = Pick<CurlHost<never>, 'setVisible' | 'requestFrame' | 'cancelFrame' | 'now' | 'timer'>

/** A window that stood still must not make the page jump. */
const LONGEST_STEP_S = 1 / 20

export class CurlOverlay {
  private readonly host: Surface
  private readonly drawn: Drawn
  private shown = false
  private frameId: number | null = null
  private lastFrame: number | null = null
  private cancelEnd: (() => void) | null = null
  private awaitingPage = false

  constructor(host: Surface, drawn: Drawn) {
    this.host = host
    this.drawn = drawn
  }

  get isShown(): boolean {
    return this.shown
  }

  show(): void {
    this.stay()
    this.lastFrame = null
    if (!this.shown) {
      this.shown = true
      this.host.setVisible(true)
    }
    this.run()
  }

  hide(): void {
    this.pause()
    if (!this.shown) return
    this.shown = false
    this.host.setVisible(false)
  }

  /** Steps follow until the page rests. */
  run(): void {
    if (this.frameId === null && this.shown) this.frameId = this.host.requestFrame((ms) => this.frame(ms / 1000))
  }

  /** What is drawn stays as it is until it is shown or hidden anew. */
  pause(): void {
    this.stay()
    if (this.frameId !== null) this.host.cancelFrame(this.frameId)
    this.frameId = null
  }

  /** Ends soon, or once the new page is in its place under the drawing. */
  endLater(awaitPage: boolean): void {
    this.stay()
    this.awaitingPage = awaitPage
    this.cancelEnd = this.host.timer(awaitPage ? CURL_TUNING.hideFallback * 1000 : 0, () => this.drawn.done())
  }

  pageShown(): void {
    if (!this.awaitingPage) return
    this.stay()
    let frames: number = CURL_TUNING.hideAfterFrames
    const earliest = this.host.now() + CURL_TUNING.hideAfterMin
    let id = 0
    const count = () => {
      frames--
      if (frames > 0 || this.host.now() < earliest) id = this.host.requestFrame(count)
      else this.drawn.done()
    }
    id = this.host.requestFrame(count)
    this.cancelEnd = () => this.host.cancelFrame(id)
  }

  private stay(): void {
    this.cancelEnd?.()
    this.cancelEnd = null
    this.awaitingPage = false
  }

  private frame(now: number): void {
    this.frameId = null
    const seconds = this.lastFrame === null ? 0 : clamp(now - this.lastFrame, 0, LONGEST_STEP_S)
    const moves = this.drawn.step(seconds)
    this.lastFrame = now
    if (moves) this.run()
  }
}
