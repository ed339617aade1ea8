// The layers that move with the tilt besides the paper: the bars fade, the backdrop follows the desk, the glass rises.
import type { TiltPose } from '../../core/desk/tilt-camera.ts'

/** Without the notices: much is done on the shelf, too, and what is told there may offer to take it back. */
export const DESK_CHROME_SELECTORS = [
  '.tb-rail',
  '.tb-handle',
  '.tb-bar-row',
  '.tb-ink-row',
  '.tb-paint-bubble',
  '.tb-status-scrim',
  '.tb-dmenu',
  '.ph-head',
  '.ph-case-wrap',
  '.ph-strip',
  '.ph-scrim-edge',
  '.ph-weekmode',
  '.ph-week-hint',
  '.ph-toast-place > .ink-bar',
  '.ph-kbar',
  '.ph-paint-cursor',
  '[data-zoom-pill]',
  '.tp-off',
  '.fw-hint',
].join(', ')

/** At rest the bars are out of the way of fingers, keys and screen readers, also those that were mounted meanwhile. */
export const RESTING_CHROME_CSS = `
[data-forward-ahead] :is(${DESK_CHROME_SELECTORS}),
[data-forward-ahead] :is(${DESK_CHROME_SELECTORS}) * { visibility: hidden !important }`

export class TiltChrome {
  scene: HTMLElement | null = null
  glass: HTMLElement | null = null
  /** With the opacity and the input that each had of its own. */
  private bars = new Map<HTMLElement, { opacity: string; pointerEvents: string }>()

  show({ chrome, panel }: TiltPose, sceneTransform: string, sceneShows: boolean): void {
    // For each frame: the zoom's pill comes while the paper is on its way.
    for (const bar of document.querySelectorAll<HTMLElement>(DESK_CHROME_SELECTORS))
      if (!this.bars.has(bar))
        this.bars.set(bar, { opacity: bar.style.opacity, pointerEvents: bar.style.pointerEvents })
    const faded = { opacity: chrome.toFixed(3), pointerEvents: 'none' }
    for (const [{ style }, own] of this.bars) Object.assign(style, chrome < 1 ? faded : own)
    if (this.scene) Object.assign(this.scene.style, { transform: sceneTransform, visibility: visibleIf(sceneShows) })
    if (!this.glass) return
    const transform = panel.a < 1 ? `translateY(${panel.dy.toFixed(2)}px) scale(${panel.scale.toFixed(4)})` : ''
    Object.assign(this.glass.style, { opacity: panel.a.toFixed(3), transform, visibility: visibleIf(panel.a > 0) })
  }

  restore(): void {
    for (const [{ style }, own] of this.bars) Object.assign(style, own)
    this.bars.clear()
    if (this.scene) Object.assign(this.scene.style, { transform: '', visibility: 'hidden' })
  }
}

const visibleIf = (shown: boolean) => (shown ? 'visible' : 'hidden')
