// Reads a layout's model file into one flat level of meshes in the desk's frame.
import {
  BufferGeometry,
  Float32BufferAttribute,
  Group,
  type Material,
  type Mesh,
  MeshBasicMaterial,
  type Texture,
  TextureLoader,
} from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { BOOK_MODEL_FACTS } from '../../../core/book3d/baked-sets.ts'
import { bookSides, grownBounds, sideAt } from '../../../core/book3d/bodies.ts'
import { type BookLayout, bookThickness, layoutSizeCm } from '../../../core/book3d/layouts.ts'
import { BOOK3D_SPEC } from '../../../core/book3d/measures.ts'
import { loadImage, type ModelEntry } from '../assets.ts'
import type { Picture } from '../canvases.ts'
import { capGutterShadow } from './drawn-pictures.ts'
import { bookPart, coverPictureUv, meshesIn, releaseShapes, statsOf } from './pieces.ts'
import type { BookBuild } from './procedural-book.ts'

/** Lent to the model, and never changed by a load: a late one must not spoil the book that shows. */
export interface LentMaterials {
  readonly cover: Material
  readonly top: Material
  readonly topVerso: Material
  readonly rings: Material
}

export type ModelPictures = Readonly<Record<'cover' | 'edge' | 'shadow', Texture>>

export interface BookModel {
  readonly book: BookBuild
  readonly pictures: ModelPictures
  readonly edge: MeshBasicMaterial
  readonly shadow: Mesh<BufferGeometry, MeshBasicMaterial>
  readonly topLight: HTMLImageElement
  readonly versoLight: HTMLImageElement | null
  dispose(): void
}

export async function loadBookModel(layout: BookLayout, entry: ModelEntry, lent: LentMaterials): Promise<BookModel> {
  // All are fetched at once, and one failure rejects the whole load.
  const [{ scene }, topLight, versoLight] = await Promise.all([
    modelReader().loadAsync(entry.glb),
    loadImage(entry.topLight, 'the top light'),
    entry.versoLight ? loadImage(entry.versoLight, 'the top light') : null,
  ])
  // glTF has y upwards; the quarter turn makes the model's height the desk's z.
  scene.rotation.x = Math.PI / 2
  // The world matrices are read below without a render in between, so they must be brought up to
  // date here.
  scene.updateMatrixWorld(true)
  const parts = meshesIn(scene) as Mesh<BufferGeometry, MeshBasicMaterial>[]
  const pictureOf = (name: string, ...others: string[]) => {
    // The first mesh whose material bears one of the names supplies the picture.
    const picture = parts.find(({ material }) => [name, ...others].includes(material.name))?.material.map
    if (!picture) throw new Error(`the model's ${name} has no picture`)
    return Object.assign(picture, { anisotropy: 8 })
  }
  const pictures = {
    cover: pictureOf('Cover'),
    edge: pictureOf('PageBlock', 'PageEdge'),
    shadow: pictureOf('DeskShadow'),
  }
  const { shadowRectCm } = BOOK_MODEL_FACTS[layout]!
  // Done before the texture is first drawn, so the graphics card gets the capped shadow straight
  // away.
  pictures.shadow.image = capGutterShadow(pictures.shadow.image as Picture, shadowRectCm, layout)

  const edge = new MeshBasicMaterial({ map: pictures.edge })
  const shade = new MeshBasicMaterial({ map: pictures.shadow, transparent: true, depthWrite: false })
  // Keyed by the material names in the file. A name that is neither here nor begins with `Ring`
  // keeps the file's own material.
  const materials: Record<string, Material> = {
    Cover: lent.cover,
    PageBlock: edge,
    PageEdge: edge,
    TopPage_LIVE: lent.top,
    TopPageVerso_LIVE: lent.topVerso,
    DeskShadow: shade,
  }
  const sides = bookSides(layout)
  const group = Object.assign(new Group(), { name: `book3d-model:${layout}` })
  for (const { name, material, geometry, matrixWorld } of parts) {
    // Baking the matrix into the points leaves each new mesh without a transform of its own. The
    // values must be unpacked first, since small integers could not hold the moved points.
    const shape = unquantised(geometry).applyMatrix4(matrixWorld)
    // Only after the move into the desk's frame, because the boards are measured there.
    if (material.name === 'Cover') coverPictureUv(shape, (x, y) => sideAt(sides, x, y).board)
    group.add(
      bookPart(name, shape, material.name.startsWith('Ring') ? lent.rings : (materials[material.name] ?? material)),
    )
  }
  // Found by its material, which no other name in the table shares.
  const shadow = meshesIn(group).find(({ material }) => material === shade) as BookModel['shadow']
  shadow.renderOrder = -1

  const size = layoutSizeCm(layout)
  // The book lies centred on the origin: 10 by 20 cm with an overhang of 0.3 reaches from -5.3,
  // -10.3 to 5.3, 10.3.
  const footprint = grownBounds(
    [-size[0] / 2, -size[1] / 2, size[0] / 2, size[1] / 2],
    BOOK3D_SPEC.book.coverOverhangCm,
  )
  const book = { group, layout, top: bookThickness(layout).top, size, footprint, stats: statsOf(group) }
  const dispose = () => {
    releaseShapes(group)
    // The file's own materials and pictures go too, even those replaced by lent ones. The lent
    // materials are left to their owner. A material may have no picture, hence the optional call.
    for (const thing of [edge, shade, ...parts.flatMap(({ material }) => [material, material.map])]) thing?.dispose()
  }
  return { book, pictures, edge, shadow, topLight, versoLight, dispose }
}

/** By itself the reader would fetch the pictures inside a model as requests, which a view's content policy may refuse. */
const modelReader = () =>
  new GLTFLoader().register((parser) => {
    // Plugins are set up before the parser reads any picture, so the exchange reaches them all.
    parser.textureLoader = new TextureLoader(parser.options.manager).setCrossOrigin(parser.options.crossOrigin)
    // The loader files plugins by name; this one needs no hooks, as its work is already done.
    return { name: 'quillmoor_img_textures' }
  })

function unquantised(geometry: BufferGeometry): BufferGeometry {
  // The index is shared with the source, not copied.
  const plain = new BufferGeometry().setIndex(geometry.index)
  for (const [name, packed] of Object.entries(geometry.attributes)) {
    const { count, itemSize } = packed
    const values = new Float32Array(count * itemSize)
    // `getComponent` undoes normalised integers and reads through interleaved buffers. With three
    // values a vertex, place 7 is vertex 2, component 1.
    for (let at = 0; at < values.length; at++)
      values[at] = packed.getComponent(Math.floor(at / itemSize), at % itemSize)
    plain.setAttribute(name, new Float32BufferAttribute(values, itemSize))
  }
  return plain
}
