// Draws closed books on glass ledges over the flat shelf. A unit is a pixel, y runs upwards, and z = 0 is the screen.
import { BoxGeometry, Group, type Mesh, MeshBasicMaterial, PlaneGeometry } from 'three'
import { type Rect, rectBottom, rectMidX, rectMidY, rectXYWH, type Size } from '../../../core/base/rect.ts'
import { boundsSize } from '../../../core/book3d/bodies.ts'
import { BOOK3D_SPEC } from '../../../core/book3d/measures.ts'
import { pickPose, standingPose } from '../../../core/book3d/poses.ts'
import type { CoverFaceKind } from '../../../core/cover/places.ts'
import type { Picture } from '../canvases.ts'
import type { ShelfPlaces } from '../shelf-places.ts'
import { buildClosedBook, type ClosedBookBuild } from './closed-book.ts'
import { CoverCloth } from './cover-cloth.ts'
import { contactBlobCanvas, plainPageTexture } from './drawn-pictures.ts'
import { bookPart, releaseShapes } from './pieces.ts'
import { FixedCamera, megabytes, NO_FRAME, showPicture, Stage, type StageOptions } from './stage.ts'

/**
 * Keeps one slot for each book id, with its closed book, cover cloth and shadow, and places them
 * from the flat shelf's rectangles. `setCover` creates or rebuilds a slot, `layout` hands out the
 * rectangles and aims the camera, and `setPick` moves one book out of the row. Placing reads this
 * shared state afresh, so a book without a rectangle is hidden but keeps its cover. Nothing is
 * drawn until `render`. Slots are released by `forget`, everything shared with the stage.
 */
interface Slot {
  readonly kind: CoverFaceKind
  readonly book: ClosedBookBuild
  readonly cloth: CoverCloth
  readonly shadow: Mesh
  /** Of the flat cover; null while that is out of sight. */
  rect: Rect | null
}

const { book: measures, pageCm } = BOOK3D_SPEC
const LEDGE_DEPTH_CM = measures.stackCm + 2.4
/**
 * The cover is taller than the page by an overhang at both ends: with a page of 17 and an overhang
 * of 0.25, 350 pixels would make 20 per centimetre.
 */
const pixelsPerCm = (coverHeight: number) => coverHeight / (pageCm + 2 * measures.coverOverhangCm)

export class ShelfRenderer {
  readonly stage: Stage
  readonly camera = new FixedCamera()
  last = { ...NO_FRAME, books: 0, textureMB: 0 }
  private readonly slots = new Map<string, Slot>()
  private readonly ledges = new Group()
  private clip: Rect | null = null
  private picking: { readonly id: string; readonly t: number; readonly to: Rect } | null = null
  private readonly looks: Record<'page' | 'glass' | 'glassEdge' | 'blob', MeshBasicMaterial>
  /** Scaled into place, so that scrolling makes no geometry. */
  private readonly units: { readonly box: BoxGeometry; readonly plane: PlaneGeometry }

  constructor(options: StageOptions = {}) {
    const stage = (this.stage = new Stage(options))
    // Without depth writing, what lies behind the glass is not cut away.
    const veil = (color: number, opacity: number) =>
      stage.own(new MeshBasicMaterial({ color, opacity, transparent: true, depthWrite: false }))
    // The picture is white, but the black colour multiplies it away, so only its alpha counts: at
    // most 0.55 * 0.5 = 0.275.
    const blob = Object.assign(veil(0x000000, 0.5), { map: stage.own(stage.texture(contactBlobCanvas())) })
    const page = stage.own(new MeshBasicMaterial())
    this.looks = { page, glass: veil(0xffffff, 0.34), glassEdge: veil(0xffffff, 0.7), blob }
    this.units = { box: stage.own(new BoxGeometry()), plane: stage.own(new PlaneGeometry()) }
    // Needs `looks`, so it cannot come earlier.
    this.setPage(null)
    stage.scene.add(this.ledges)
  }

  setPage(picture: Picture | null): void {
    // The page picture is exchanged at run time and not handed to the stage, so the old one is
    // released here and the last one in `dispose`.
    this.looks.page.map?.dispose()
    showPicture(this.looks.page, 'map', this.stage.texture(picture ?? plainPageTexture('daily', 24)))
  }

  setCover(id: string, picture: Picture | null, edge: string, kind: CoverFaceKind): void {
    this.slot(id, kind).cloth.dress(picture, edge)
  }

  keepOnly(ids: readonly string[]): void {
    for (const id of this.slots.keys()) if (!ids.includes(id)) this.forget(id)
  }

  layout({ view, clip, books, ledges }: ShelfPlaces): void {
    this.stage.resize(view)
    this.clip = clip
    // Cleared first, so that books missing from the new places disappear.
    for (const slot of this.slots.values()) slot.rect = null
    // Without a kind a known slot stays as it is, and a new one starts as a daily.
    for (const { id, rect } of books) this.slot(id).rect = rect
    // The first book sets the scale for all ledges; an empty shelf falls back to 88 pixels.
    this.placeLedges(ledges, pixelsPerCm(books[0]?.rect.height ?? 88))
    this.placeBooks()
    this.aimCamera(view, clip)
  }

  /** `t` runs from 0 to 1; null puts the book back. */
  setPick(id: string | null, t = 0, to?: Rect): void {
    const { width, height } = this.stage.view
    // In a view of 1000 by 800 the default place is 600 by 320, starting at 200, 440.
    const lying = to ?? rectXYWH(0.2 * width, 0.55 * height, 0.6 * width, 0.4 * height)
    this.picking = id === null ? null : { id, t, to: lying }
    this.placeBooks()
  }

  render(): void {
    const { stage, clip } = this
    if (stage.disposed) return
    // The whole canvas first: the shelf may have shrunk since the last frame.
    stage.gl.clear()
    // While a book is picked the clip is off, as its way leads out of the shelf.
    if (clip && !this.picking) {
      // WebGL counts from below: in a view 800 high, a clip that ends at 600 starts at 200.
      stage.gl.setScissor(clip.x, stage.view.height - rectBottom(clip), clip.width, clip.height)
      stage.gl.setScissorTest(true)
    }
    const frame = stage.draw(this.camera)
    // Otherwise the next clear would reach only the clip.
    stage.gl.setScissorTest(false)
    const slots = [...this.slots.values()]
    const bytes = slots.reduce((sum, { cloth }) => sum + cloth.bytes, 0)
    // Hidden books are left out of the count, but their textures are still part of the memory.
    this.last = { ...frame, books: slots.filter(({ rect }) => rect).length, textureMB: megabytes(bytes) }
  }

  renderTimed(): number {
    return this.stage.timed(() => this.render())
  }

  dispose(): void {
    if (this.stage.disposed) return
    // The cloths belong to their slots, so they are released before the stage goes.
    this.keepOnly([])
    this.looks.page.map?.dispose()
    this.stage.dispose()
  }

  private slot(id: string, wanted?: CoverFaceKind): Slot {
    const known = this.slots.get(id)
    if (known && (wanted ?? known.kind) === known.kind) return known
    // A change of kind needs another shape. The new slot has no rectangle and stays hidden until
    // the next `layout`.
    this.forget(id)
    const { stage, looks } = this
    const kind = wanted ?? 'daily'
    const cloth = new CoverCloth(stage)
    const shared = { edge: stage.edge, page: looks.page, rings: stage.rings }
    const boards = { cover: [cloth.faces, cloth.sides], back: [cloth.back, cloth.sides] } as const
    const book = buildClosedBook({ ...shared, ...boards }, true, kind)
    const shadow = Object.assign(bookPart('shadow', this.units.plane, looks.blob), { renderOrder: -1 })
    // The plane is laid flat, so its own height becomes depth on the ledge.
    shadow.rotation.x = -Math.PI / 2
    book.group.visible = shadow.visible = false
    stage.scene.add(book.group, shadow)
    const slot = { kind, book, cloth, shadow, rect: null }
    this.slots.set(id, slot)
    return slot
  }

  private forget(id: string): void {
    const slot = this.slots.get(id)
    if (!slot) return
    releaseShapes(slot.book.group)
    // Only taken out of the scene: its plane and material are shared with the other slots.
    slot.shadow.removeFromParent()
    slot.cloth.dispose()
    this.slots.delete(id)
  }

  private placeLedges(ledges: ShelfPlaces['ledges'], k: number): void {
    const [depth, thickness, front] = [LEDGE_DEPTH_CM * k, Math.max(3, 0.35 * k), 0.6 * k]
    // Dropping the meshes is enough, since their geometry and materials are shared and stay.
    this.ledges.clear()
    for (const { y, x0, x1 } of ledges) {
      const slab = Object.assign(bookPart('ledge', this.units.box, this.looks.glass), { renderOrder: 1 })
      slab.scale.set(x1 - x0, thickness, depth)
      // The shelf's y runs down and the scene's up, hence the minus. The slab's top lies at the
      // ledge's line and its front face at `front`.
      slab.position.set((x0 + x1) / 2, -y - thickness / 2, front - depth / 2)
      const strip = Object.assign(bookPart('ledgeFront', this.units.plane, this.looks.glassEdge), { renderOrder: 2 })
      strip.scale.set(x1 - x0, Math.max(1, 0.4 * thickness), 1)
      // A little in front of the slab, so that the two faces do not fight for the same depth.
      strip.position.set((x0 + x1) / 2, -y - 0.2 * thickness, front + 0.1)
      this.ledges.add(slab, strip)
    }
  }

  private placeBooks(): void {
    for (const [id, { kind, book, shadow, rect }] of this.slots) {
      const pick = this.picking?.id === id ? this.picking : null
      book.group.visible = rect !== null
      shadow.visible = rect !== null && !pick
      if (!rect) continue
      const size = boundsSize(book.footprint)
      // A daily book fills the flat cover; a weekly one keeps its shape and stands on the ledge.
      const fitted = Math.min(rect.width / size.width, rect.height / size.height)
      // A daily's width and height are scaled separately, while a weekly takes the smaller scale
      // for both.
      const [across, up] = kind === 'weekly' ? [fitted, fitted] : [rect.width / size.width, pixelsPerCm(rect.height)]
      const y = kind === 'weekly' ? rectBottom(rect) - (size.height * up) / 2 : rectMidY(rect)
      const pose = pick ? pickPose(pick.t, rect, pick.to, this.stage.view) : standingPose({ x: rectMidX(rect), y })
      const [x0, y0, x1, y1] = book.footprint
      const { scale, position, rotation } = book.group
      scale.set(across, up, up).multiplyScalar(pose.scale)
      // The footprint need not be centred on the group's origin, so its scaled middle is
      // subtracted.
      position.set(pose.centre.x - ((x0 + x1) / 2) * scale.x, -pose.centre.y - ((y0 + y1) / 2) * scale.y, pose.lift)
      // Moved back by its own thickness, so that the front cover, not the back, lies at the pose's
      // lift.
      position.z -= book.thickness * scale.z
      // In this order the tilt applies to the book first, and the turn then goes about the upright
      // axis.
      rotation.set(pose.tilt, pose.turn, 0, 'YXZ')
      book.open(pose.open)
      shadow.scale.set(1.1 * rect.width, (book.thickness + 1.2) * up, 1)
      // Half a pixel above the ledge, centred under the book's thickness.
      shadow.position.set(rectMidX(rect), 0.5 - rectBottom(rect), (-book.thickness * up) / 2)
    }
  }

  /** The eye is above most books, so their tops show a little, while the screen's plane keeps every pixel. */
  private aimCamera({ width, height }: Size, clip: Rect): void {
    const distance = 1.1 * Math.max(width, height)
    // The eye stands over the clip's middle, a fifth of the way down.
    const [x, y] = [rectMidX(clip), -(clip.y + 0.2 * clip.height)]
    const near = 0.2
    // The view's edges as seen from the eye, which need not be central. With a width of 1000 and x
    // = 400, left and right are -80 and 120 on the near plane; five times further away, at z = 0,
    // they are -400 and 600, so one unit is one pixel.
    const [left, right, top, bottom] = [-x * near, (width - x) * near, -y * near, (-height - y) * near]
    this.camera.matrixWorld.makeTranslation(x, y, distance)
    this.camera.projectionMatrix.makePerspective(left, right, top, bottom, near * distance, 4 * distance)
    this.camera.aim()
  }
}
