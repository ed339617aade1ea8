// What the tilt shows behind the desk: a wash of colour at once, then the room or the landscape, and a blurred copy for its glass.
import { messageOf } from '../../core/base/errors.ts'
import { clamp, clamp01 } from '../../core/base/numbers.ts'
import type { Size } from '../../core/base/rect.ts'
import { type BackdropView, deskBackdropOps } from '../../core/desk/backdrop-ops.ts'
import { DESK_VIEW } from '../../core/desk/desk-view.ts'
import { sceneMetaOf } from '../../core/desk/scene-pictures.ts'
import { plateRenderScale, type SceneCamera } from '../../core/desk/scene-plate.ts'
import { drawBackdropOp } from './backdrop-ops.ts'
import { blobOf, canvasOfPixels, copyOf, newSurface, OPAQUE, releaseCanvas } from './canvas.ts'
import { runIdleJob, type Stale } from './idle.ts'
import { renderScenePlate } from './scene-painter.ts'
import { deskWork } from './scene-store.ts'

export interface TiltView extends BackdropView {
  readonly dpr: number
}

export interface DeskScene extends Size {
  readonly key: string
  readonly canvas: HTMLCanvasElement
}

export interface SceneWish extends TiltView, SceneCamera {
  /** Takes a coarse picture of a landscape while the fine one is made. */
  readonly preview?: (canvas: HTMLCanvasElement) => void
}

export function sceneKeyOf({ theme, w, view, hzY, edgeY, dpr }: TiltView): string {
  const { round } = Math
  return [
    theme,
    round(w * 40),
    `${round(view.width)}x${round(view.height)}`,
    round(hzY),
    round(edgeY),
    round(Math.min(dpr, 2) * 100),
  ].join('/')
}

export function deskGlassCanvas(shown: TiltView & { readonly key?: string }): DeskScene {
  const { width, height } = shown.view
  const ratio = clamp(shown.dpr, 1, 2)
  const surface = newSurface(width * ratio, height * ratio, OPAQUE)
  surface.scale(ratio, ratio)
  // The window and shelves of a sketch would jump when the room comes: it gets only its walls.
  const isRoom = !sceneMetaOf(shown.theme)
  for (const op of deskBackdropOps(shown))
    if (!isRoom || (op.op === 'linear' && op.rect.width >= width - 0.5)) drawBackdropOp(surface, op)
  return { key: shown.key ?? sceneKeyOf(shown), canvas: surface.canvas, width, height }
}

/** Only copies are handed out, so that none is emptied while it shows. The oldest come first. */
const SCENE_SPRITES = new Map<string, HTMLCanvasElement>()
const MOST_SPRITES = { landscape: 3, room: 6 }

/** The caller owns the answer. Null when cancelled, and when it cannot be made: the tilt then keeps what it has. */
export async function sceneSpriteFor(
  { key }: Pick<DeskScene, 'key'>,
  wish: SceneWish,
  cancelled: Stale = () => false,
): Promise<HTMLCanvasElement | null> {
  const known = SCENE_SPRITES.get(key)
  if (known) return copyOf(known)
  const kind = sceneMetaOf(wish.theme) ? 'landscape' : 'room'
  try {
    const shown = { ...wish, w: clamp01(wish.w) }
    const picture = await (kind === 'room' ? roomPicture(key, shown, cancelled) : landscapePicture(shown, cancelled))
    if (!picture) return null
    SCENE_SPRITES.set(key, picture)
    const copy = cancelled() ? null : copyOf(picture)
    forgetSceneSprites(MOST_SPRITES[kind])
    return copy
  } catch (error) {
    console.warn(`[desk] ${messageOf(error)}`)
    return null
  }
}

export function forgetSceneSprites(keep = 0): void {
  for (const [key, picture] of SCENE_SPRITES) {
    if (SCENE_SPRITES.size <= keep) return
    SCENE_SPRITES.delete(key)
    releaseCanvas(picture)
  }
}

async function landscapePicture(wish: SceneWish, cancelled: Stale): Promise<HTMLCanvasElement | null> {
  const { theme, w, view, dpr, preview } = wish
  const coarse = preview && (await renderScenePlate(theme, w, wish, 0.25, cancelled, true))
  if (cancelled()) return null
  if (coarse) preview(coarse)
  deskWork.tiltPictures++
  return renderScenePlate(theme, w, wish, plateRenderScale(view, dpr), cancelled)
}

async function roomPicture(key: string, shown: BackdropView, cancelled: Stale): Promise<HTMLCanvasElement | null> {
  const { readScenePlate, storeScenePlate } = await import('./plate-cache.ts')
  const blob = await readScenePlate(key)
  const stored = blob && (await createImageBitmap(blob).catch(() => null))
  if (stored) return copyOf(stored)
  const { traceRoom } = await import('../../core/desk/rooms/painters.ts')
  if (cancelled()) return null
  deskWork.tiltPictures++
  const pixels = await runIdleJob(traceRoom(shown), cancelled)
  const picture = pixels && (await runIdleJob(canvasOfPixels(pixels), cancelled))
  if (picture) void blobOf(picture, 'image/webp', 0.9).then((packed) => packed && storeScenePlate(key, packed))
  return picture
}

/** The caller revokes the address when it no longer shows it. */
export async function blurredSceneUrl({ canvas, width, height }: Omit<DeskScene, 'key'>): Promise<string | null> {
  if (canvas.width === 0) return null
  const { blur, preBlurScale } = DESK_VIEW.glass
  const surface = newSurface(width * preBlurScale, height * preBlurScale)
  const small = surface.canvas
  // Drawn larger, so that the blur takes no emptiness in from beyond the edges.
  const margin = 2 * blur * preBlurScale
  surface.filter = `blur(${blur * preBlurScale}px)`
  surface.drawImage(canvas, -margin, -margin, small.width + 2 * margin, small.height + 2 * margin)
  const blob = await blobOf(small, 'image/png')
  releaseCanvas(small)
  return blob && URL.createObjectURL(blob)
}
