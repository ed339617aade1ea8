// Draws the one closed book of the cover editor's preview.
import { MeshBasicMaterial, PerspectiveCamera } from 'three'
import { degToRad } from '../../../core/base/numbers.ts'
import type { Size } from '../../../core/base/rect.ts'
import { boundsSize } from '../../../core/book3d/bodies.ts'
import type { PreviewPose } from '../../../core/book3d/poses.ts'
import type { Picture } from '../canvases.ts'
import { buildClosedBook, type ClosedBookBuild } from './closed-book.ts'
import { CoverCloth } from './cover-cloth.ts'
import { plainPageTexture, type SkyColours } from './drawn-pictures.ts'
import { releaseShapes } from './pieces.ts'
import { NO_FRAME, Stage, type StageOptions } from './stage.ts'

/**
 * Sets up one closed book on a stage, dresses its cover and looks at it from a given yaw and
 * pitch. The constructor lends the cloth's and the stage's materials to the book. Later calls
 * change only the cloth, the size or the camera, and nothing shows until `render` draws.
 */
const SKY: SkyColours = [
  [0, '#FFFFFF'],
  [0.5, '#ECE8E2'],
  [1, '#A49C94'],
]

export class CoverPreviewRenderer {
  readonly stage: Stage
  readonly camera = new PerspectiveCamera(28, 1, 1, 400)
  last = NO_FRAME
  private readonly cloth: CoverCloth
  private readonly book: ClosedBookBuild

  constructor(options: StageOptions = {}) {
    const stage = (this.stage = new Stage(options, SKY))
    const { faces, sides, back } = (this.cloth = stage.own(new CoverCloth(stage)))
    const page = stage.own(new MeshBasicMaterial({ map: stage.own(stage.texture(plainPageTexture('daily', 16))) }))
    const { edge, rings } = stage
    this.book = buildClosedBook({ cover: [faces, sides], back: [back, sides], edge, page, rings })
    // Half the thickness lies on either side of z = 0, the plane that the camera looks at.
    this.book.group.position.z = -this.book.thickness / 2
    stage.scene.add(this.book.group)
  }

  setCover(picture: Picture | null, edge: string): void {
    this.cloth.dress(picture, edge)
  }

  resize(size: Size): void {
    this.stage.resize(size)
    // A preview without height must not divide by zero.
    this.camera.aspect = size.width / Math.max(1, size.height)
    this.camera.updateProjectionMatrix()
  }

  /**
   * Reads the camera's aspect, so after a change of size this has to follow `resize`.
   */
  setView({ yaw, pitch }: PreviewPose): void {
    const { camera } = this
    const [x0, y0, x1, y1] = this.book.footprint
    const { width, height } = boundsSize(this.book.footprint)
    // The distance at which the book just fills the view's height: 20 cm at 28 degrees need about
    // 40.
    const fitted = Math.max(height, 1.1 * width) / 2 / Math.tan(degToRad(camera.fov / 2))
    // Views narrower than 0.8 move the camera back: an aspect of 0.4 doubles the 40 to 80, and the
    // 6 comes on top.
    const distance = fitted / Math.min(1, 1.25 * camera.aspect) + 6
    const [round, up] = [degToRad(yaw), degToRad(pitch)]
    // A direction of length 1: yaw and pitch of zero look straight at the front.
    camera.position.set(-Math.sin(round) * Math.cos(up), Math.sin(up), Math.cos(round) * Math.cos(up))
    camera.position.multiplyScalar(distance)
    // The rings stand out on the left.
    camera.lookAt((x0 + x1) / 2 - 0.4, (y0 + y1) / 2, 0)
  }

  render(): void {
    if (!this.stage.disposed) this.last = this.stage.draw(this.camera)
  }

  dispose(): void {
    // A second call does nothing.
    if (this.stage.disposed) return
    releaseShapes(this.book.group)
    this.stage.dispose()
  }
}
