// The picture of what stands behind the tilted desk: made ahead of need, replaced by finer ones, and let go a while after a tilt.
import { rectXYWH } from '../../core/base/rect.ts'
import { farFadeTop, sceneMetaOf } from '../../core/desk/scene-pictures.ts'
import { setDeskBottomReserve, tiltCamera, type TiltPose, type TiltStage } from '../../core/desk/tilt-camera.ts'
import { matrix3dOf } from '../../core/desk/tilt-transform.ts'
import { ZOOM } from '../../core/touch/zoom.ts'
import { readDeskTheme } from '../../store/device/desk.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { FRAME_CLOCK, ReleaseTimer } from '../book3d/clocks.ts'
import { shelf3d } from '../book3d/shelf3d.ts'
import { releaseCanvas } from './canvas.ts'
import { deskLightNow } from './light-now.ts'
import type { DeskTiltAdapter } from './tilt-adapter.ts'
import { blurredSceneUrl, deskGlassCanvas, sceneKeyOf, sceneSpriteFor, type SceneWish } from './tilt-pictures.ts'
import { type DeskTiltUi, deskTiltUi } from './tilt-ui.ts'

/** Room below the tilted paper for the book's thickness. */
export const TILT_BOTTOM_EXTRA = 28

/** The picture is painted for the full tilt. On the way there it follows the desk's far edge. */
export function sceneTransform(stage: TiltStage & { p: number }, { sceneDy }: TiltPose): string {
  if (stage.p >= 1) return ''
  const matrix = stage.p > 0 && matrix3dOf({ ...stage, farCm: farFadeTop(readDeskTheme().theme) ?? undefined })
  return matrix || `translateY(${sceneDy.toFixed(2)}px)`
}

export class TiltScene {
  readonly release = new ReleaseTimer(() => this.show(null))
  /** The picture that is being made. Any other is stale. */
  private job: object | null = null

  prepare(adapter: DeskTiltAdapter): void {
    const [place, view, insets] = [adapter.paperNow(), adapter.view(), adapter.insets()]
    if (!place || !(place.pageH > 0 && view.width > 0 && view.height > 0)) return
    shelf3d.warmCovers(plannerStore.getState().library.books).catch(() => {})
    setDeskBottomReserve(insets.bottom + TILT_BOTTOM_EXTRA)
    const scale = ZOOM.min / Math.max(0.01, adapter.zNow())
    const paper = rectXYWH(0, 0, place.paper.width * scale, place.paper.height * scale)
    const stage = { view, paper, pageH: place.pageH * scale }
    const pose = tiltCamera({ ...stage, p: 1 })
    const { id, theme, w, time } = deskLightNow()
    const dark = theme[time].tokens.tone === 'dark' || w >= 0.5
    deskTiltUi.setState({ view, insets, dark, form: adapter.form, paperTop: Math.min(pose.quad[0].y, pose.quad[1].y) })
    const { hzY, edgeY } = pose
    const wish = { ...stage, pose, hzY, edgeY, theme: id, w: Math.round(w * 40) / 40, dpr: devicePixelRatio || 1 }
    const key = sceneKeyOf(wish)
    if (deskTiltUi.getState().scene?.key !== key) void this.paint(key, wish)
  }

  private async paint(key: string, wish: SceneWish): Promise<void> {
    const job = (this.job = {})
    const stale = () => this.job !== job
    const take = (canvas: HTMLCanvasElement, final: boolean) => {
      if (stale()) return releaseCanvas(canvas)
      this.show({ key, canvas, final })
      // A landscape's finished picture has the ground in it.
      document.documentElement.toggleAttribute('data-fw-one', final && sceneMetaOf(wish.theme) !== null)
      void blurredSceneUrl({ canvas, ...wish.view }).then((url) => {
        if (deskTiltUi.getState().scene?.canvas === canvas) showBlur(url)
        else if (url) URL.revokeObjectURL(url)
      })
    }
    showBlur(null)
    take(deskGlassCanvas({ ...wish, key }).canvas, false)
    const finished = await sceneSpriteFor({ key }, { ...wish, preview: (coarse) => take(coarse, false) }, stale)
    if (finished) take(finished, true)
  }

  private show(scene: DeskTiltUi['scene']): void {
    const before = deskTiltUi.getState().scene?.canvas
    deskTiltUi.setState({ scene })
    // It still shows until the layer has taken the new one.
    if (before) FRAME_CLOCK.request(() => releaseCanvas(before))
    if (scene) return
    this.job = null
    showBlur(null)
    document.documentElement.removeAttribute('data-fw-one')
  }
}

function showBlur(blurUrl: string | null): void {
  const before = deskTiltUi.getState().blurUrl
  deskTiltUi.setState({ blurUrl })
  if (before) URL.revokeObjectURL(before)
}
