// Draws the open book under the tilted paper, on a canvas of its own and only when it is asked to.
import { Group, PerspectiveCamera, Plane, Vector3 } from 'three'
import { smoothstep } from '../../../core/base/numbers.ts'
import { type Rect, rectCentre, type Size } from '../../../core/base/rect.ts'
import { BOOK3D_TUNING } from '../../../core/book3d/decide.ts'
import { type BookLayout, layoutScale } from '../../../core/book3d/layouts.ts'
import type { LightSet } from '../../../core/book3d/light-sets.ts'
import { BOOK3D_SPEC } from '../../../core/book3d/measures.ts'
import type { TiltPose } from '../../../core/desk/tilt-camera.ts'
import { modelEntryFor } from '../assets.ts'
import type { BakedLight } from '../baked-light.ts'
import type { Picture } from '../canvases.ts'
import { BookLight } from './book-light.ts'
import { aimDeskCamera, aimGoldenCamera, type GoldenView } from './cameras.ts'
import { CoverCloth } from './cover-cloth.ts'
import { type CoverRig, coverRig } from './cover-rig.ts'
import { coverGrainTexture, plainPageTexture } from './drawn-pictures.ts'
import { type BookModel, loadBookModel } from './model-loader.ts'
import { meshesIn, releaseShapes } from './pieces.ts'
import { type BookBuild, buildProceduralBook } from './procedural-book.ts'
import { bytesOf, FixedCamera, megabytes, NO_FRAME, Stage, type StageOptions } from './stage.ts'
import { TopPages } from './top-pages.ts'

/**
 * `noModel` keeps the procedural book for good, as no load is started.
 */
export interface BookRendererOptions extends StageOptions {
  readonly noModel?: boolean
  /** The top page is a hole for the view's own page. */
  readonly livePage?: boolean
  /** A model has replaced the procedural book. */
  readonly onChange?: () => void
}

/** From here on the book has its whole thickness. */
const WHOLE_AT_P = 0.15
/**
 * A fixed share for the environment's textures, added to the count of each frame.
 */
const ENVIRONMENT_BYTES = 3 * 1_048_576

/**
 * `setLayout` must come first: without a book `setPose` only resizes and `render` does nothing. A
 * layout puts up the procedural book at once and may start a load whose model later takes its
 * place. Page, cover and light live in helpers that outlast both books, so they can be set in any
 * order around a layout. The stage owns those helpers, while the book itself is released by
 * `dropBook`.
 */
export class Book3DRenderer {
  readonly stage: Stage
  /** From flat paper (0) to the whole book (1). */
  morph = 1
  /** The newest load of a model. It never fails. */
  ready: Promise<void> = Promise.resolve()
  last = { ...NO_FRAME, textureMB: 0 }
  private book: BookBuild | null = null
  private model: BookModel | null = null
  private rig: CoverRig | null = null
  private readonly holder = new Group()
  /**
   * Clips the rings at the desk. What lies at z ≥ −`constant` is kept, so the constant has to
   * follow the desk's depth with each pose.
   */
  private readonly desk = new Plane(new Vector3(0, 0, 1), 0)
  private readonly deskCamera = new FixedCamera()
  private readonly goldenCamera = new PerspectiveCamera()
  private camera: FixedCamera | PerspectiveCamera = this.deskCamera
  private readonly options: BookRendererOptions
  private readonly cloth: CoverCloth
  private readonly pages: TopPages
  private readonly light: BookLight

  constructor(options: BookRendererOptions = {}) {
    this.options = options
    const stage = (this.stage = new Stage(options))
    this.cloth = stage.own(new CoverCloth(stage))
    this.pages = stage.own(new TopPages(stage))
    // The cloth must exist by now, as the light patches its materials.
    this.light = stage.own(new BookLight(stage, this.cloth))
    const grain = stage.own(stage.texture(coverGrainTexture(), { repeat: true }))
    // A stretch of `tileCm` in texture coordinates holds one tile: 4 would give a repeat of 0.25.
    grain.repeat.setScalar(1 / BOOK3D_SPEC.cover.materials[BOOK3D_SPEC.cover.default.material].tileCm)
    this.cloth.faces.lightMap = grain
    // Without this switch three ignores the clipping planes of single materials.
    stage.gl.localClippingEnabled = true
    stage.rings.clippingPlanes = [this.desk]
    // The sky of the rings' mirror image is along y; above a desk it is along z.
    stage.rings.envMapRotation.x = Math.PI / 2
    stage.scene.add(this.holder)
  }

  get hasBook(): boolean {
    return this.book !== null
  }

  get source(): 'procedural' | 'model' | null {
    return this.book && (this.model ? 'model' : 'procedural')
  }

  get bakedId(): string | null {
    return this.light.bakedInEffect?.id ?? null
  }

  /** A spread with a `share` of its own stays procedural: the models are halved. */
  setLayout(layout: BookLayout, share?: number): BookBuild {
    // Asking again for the layout on show is cheap and starts no second load. A `share` always
    // builds anew.
    if (this.book?.layout === layout && share === undefined) return this.book
    const { stage, cloth, pages, light, options } = this
    const materials = { top: pages.recto, edge: stage.edge, rings: stage.rings, shadow: light.shadow }
    const book = buildProceduralBook(layout, { ...materials, cover: [cloth.faces, cloth.sides] }, share)
    // Only a page that is never live needs a picture at the start, and one set earlier is kept. It
    // must be there before `useBook`, which shows it.
    if (!options.livePage) pages.picture ??= plainPageTexture(layout)
    this.useBook(book, null)
    // Started after `useBook`, because the load is checked against the book on show.
    if (!options.noModel && share === undefined) this.ready = this.loadModelFor(book)
    return book
  }

  setPage(picture: Picture | null): void {
    this.pages.show(picture, this.model)
  }

  setCover(picture: Picture | null, edge: string | null): void {
    this.cloth.dress(picture, edge)
  }

  setLightSet(set: LightSet | null): void {
    this.light.setLightSet(set)
  }

  setBakedLight(set: BakedLight | null): void {
    this.light.setBaked(set)
  }

  resize(view: Size, pixelRatio?: number): void {
    this.stage.resize(view, pixelRatio)
  }

  /** The top page comes to lie exactly on `paper`, and the book hangs below it. */
  setPose(pose: TiltPose, view: Size, paper: Rect, p = 1, back = false): void {
    this.resize(view)
    if (!this.book) return
    // The book grows from flat to whole between the hand-off and 0.15, and stays whole above that.
    this.setMorph(smoothstep(BOOK3D_TUNING.handOffP, WHOLE_AT_P, p))
    // Until the book is whole its top page is a hole, even when the page is not live.
    this.pages.setHole(this.options.livePage === true || this.morph < 1)
    const scale = layoutScale(this.book.layout, paper.height)
    // The floor keeps the depth off zero, as a scale of 0 would leave a matrix that cannot be
    // inverted.
    const depth = scale * Math.max(0.001, this.morph)
    const { x, y } = rectCentre(paper)
    // The book is sunk by its own height so that its top page lies at z = 0, the plane of the flat
    // paper. With a top of 1.5, a scale of 10 and a morph of 0.5, the depth is 5, the desk lies at
    // −7.5 and the page at −7.5 + 1.5 × 5 = 0.
    this.desk.constant = this.book.top * depth
    this.holder.rotation.z = back ? Math.PI : 0
    this.holder.scale.set(scale, scale, depth)
    // y is negated because the view counts downwards and the world upwards.
    this.holder.position.set(x, -y, -this.desk.constant)
    aimDeskCamera(this.deskCamera, pose, view)
    this.camera = this.deskCamera
  }

  /**
   * Here the desk lies at z = 0 and the book is neither scaled nor turned, which undoes whatever
   * an earlier `setPose` left. For a picture of the model, await `ready` after this and then
   * render.
   */
  setGolden(view: GoldenView): void {
    const { top } = this.setLayout(view.layout)
    this.resize({ width: view.size[0], height: view.size[1] })
    this.setMorph(1)
    this.pages.setHole(false)
    this.desk.constant = this.holder.rotation.z = 0
    this.holder.scale.setScalar(1)
    this.holder.position.setScalar(0)
    aimGoldenCamera(this.goldenCamera, view, top)
    this.camera = this.goldenCamera
  }

  async warm(): Promise<boolean> {
    return this.hasBook && this.stage.warm(this.camera)
  }

  render(): void {
    if (!this.book) return
    const { stage, cloth, pages, light } = this
    const fixed = ENVIRONMENT_BYTES + bytesOf(stage.edge.map) + bytesOf(cloth.faces.lightMap)
    this.last = { ...stage.draw(this.camera), textureMB: megabytes(fixed + cloth.bytes + pages.bytes + light.bytes) }
  }

  renderTimed(): number {
    return this.stage.timed(() => this.render())
  }

  /**
   * May be called twice. The book goes first, since the stage does not own it. A load still under
   * way then finds no book of its own and disposes of its model.
   */
  dispose(): void {
    if (this.stage.disposed) return
    this.dropBook()
    this.stage.dispose()
  }

  /**
   * The value is kept as well as applied, so that a book put up later starts with the same
   * thickness.
   */
  private setMorph(morph: number): void {
    this.morph = morph
    this.rig?.apply(morph)
  }

  /** Only the load that belongs to the book on show is taken. */
  private async loadModelFor(standIn: BookBuild): Promise<void> {
    const entry = modelEntryFor(standIn.layout)
    if (!entry) return
    try {
      const { cloth, pages, stage } = this
      const lent = { cover: cloth.baked, top: pages.recto, topVerso: pages.verso, rings: stage.rings }
      const model = await loadBookModel(standIn.layout, entry, lent)
      // Compared by identity, not by layout: after `daily`, `weekly`, `daily` the first load would
      // fit by name but belongs to a build that is gone.
      if (this.book !== standIn) return model.dispose()
      this.useBook(model.book, model)
      // Told only after the swap, so a listener that renders at once draws the model.
      this.options.onChange?.()
    } catch (error) {
      console.warn('[book3d] the model did not load — the procedural book stays:', error)
    }
  }

  private useBook(book: BookBuild, model: BookModel | null): void {
    this.dropBook()
    this.book = book
    this.model = model
    this.holder.add(book.group)
    // Three draws lower orders first, so the top page comes before parts that keep the default 0.
    const { pages } = this
    for (const mesh of meshesIn(book.group))
      if (mesh.material === pages.recto || mesh.material === pages.verso) mesh.renderOrder = -2
    this.light.useBook(book, model)
    this.rig = coverRig(book.group, book.layout)
    // The new book takes the present morph at once; a model that arrives during the tilt would
    // otherwise jump in thickness.
    this.rig.apply(this.morph)
    if (pages.picture) this.setPage(pages.picture)
  }

  /**
   * A model disposes of itself. Of the procedural book only the shapes are released, because its
   * materials are shared and will dress the next one.
   */
  private dropBook(): void {
    if (this.model) this.model.dispose()
    else if (this.book) releaseShapes(this.book.group)
    this.book = this.model = this.rig = null
  }
}
