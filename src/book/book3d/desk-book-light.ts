// Keeps the 3D book in the light of the desk, and fades from one light to the next.
import type { BookLayout } from '../../core/book3d/layouts.ts'
import { type LightSet, lightSetAtEvening, mixLightSets } from '../../core/book3d/light-sets.ts'
import { nowMs, prefersReducedMotion } from '../../ui/input/motion.ts'
import { deskLightNow } from '../desk/light-now.ts'
import { type BakedLight, bakedLightId, blendBakedLight, crossFadeLightSets, hasBakedLights } from './baked-light.ts'
import { FrameScheduler } from './clocks.ts'
import type { Book3DRenderer } from './scene/book-renderer.ts'

const FADE_MS = 250

interface Light {
  readonly set: LightSet
  readonly baked: BakedLight | null
}

export interface BookViewer {
  isShown(): boolean
  /** What the renderer holds has changed. */
  changed(): void
}

export class DeskBookLight {
  /** Settles once the wanted light is there, or on its way in. */
  ready: Promise<void> = Promise.resolve()
  private now: Light | null = null
  /**
   * The key of the light last asked for. Every key contains a slash, so the empty string matches
   * none and the next `follow` asks afresh.
   */
  private wanted = ''
  private fade: FrameScheduler | null = null
  private readonly renderer: Book3DRenderer
  private readonly viewer: BookViewer

  constructor(renderer: Book3DRenderer, viewer: BookViewer) {
    this.renderer = renderer
    this.viewer = viewer
  }

  follow(layout: BookLayout): void {
    const { id, w } = deskLightNow()
    const set = lightSetAtEvening(id, w)
    const key = `${set.id}/${hasBakedLights(layout, id) ? bakedLightId(layout, id, w) : ''}`
    if (key === this.wanted) return
    this.wanted = key
    // A failed load becomes null, so the light set is still shown, without baked light. A load
    // that comes in after another key was wanted, or after `stop`, is dropped by the comparison
    // with `key`.
    this.ready = blendBakedLight(layout, id, w)
      .catch((error: unknown) => {
        console.warn('[book3d] the baked light set did not load — the ratio stays:', error)
        return null
      })
      .then((baked) => void (this.wanted === key && this.fadeTo({ set, baked })))
  }

  stop(): void {
    this.wanted = ''
    this.fade?.stop()
  }

  private fadeTo(to: Light): void {
    this.fade?.stop()
    // In the middle of a fade this is the mixture last shown, so a new fade sets out from what is
    // on screen and does not jump.
    const from = this.now
    if (!from || !this.viewer.isShown() || prefersReducedMotion()) return this.show(to)
    const began = nowMs()
    // Baked lights are mixed only within one layout. Otherwise the fade runs on the light sets
    // alone, and the baked light comes with the last step.
    const pair = from.baked && to.baked?.layout === from.baked.layout ? ([from.baked, to.baked] as const) : null
    this.fade = new FrameScheduler(() => {
      // After 100 ms the share is 0.4; from 250 ms on, `to` itself is shown and no further frame
      // is asked for.
      const share = (nowMs() - began) / FADE_MS
      if (share >= 1) return this.show(to)
      this.show({ set: mixLightSets(from.set, to.set, share), baked: pair ? crossFadeLightSets(...pair, share) : null })
      this.fade?.invalidate()
    })
    this.fade.invalidate()
  }

  private show(light: Light): void {
    this.now = light
    this.renderer.setLightSet(light.set)
    this.renderer.setBakedLight(light.baked)
    this.viewer.changed()
  }
}
