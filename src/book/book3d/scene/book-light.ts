// The desk's light on the open book: baked pictures where the model has them for this desk, else its own, relit.
import { MeshBasicMaterial, type Texture } from 'three'
import { BOOK_MODEL_FACTS } from '../../../core/book3d/baked-sets.ts'
import { shadowBoundsOf } from '../../../core/book3d/bodies.ts'
import { bakedDefaultLightSet, keyLightColour, type LightSet } from '../../../core/book3d/light-sets.ts'
import { BOOK3D_SPEC, parseHex } from '../../../core/book3d/measures.ts'
import type { BakedLight } from '../baked-light.ts'
import type { CoverCloth } from './cover-cloth.ts'
import { capGutterShadow, defaultDeskShadow, lightSetDeskShadow } from './drawn-pictures.ts'
import type { BookModel, ModelPictures } from './model-loader.ts'
import type { BookBuild } from './procedural-book.ts'
import { Relight } from './relight.ts'
import { bytesOf, showPicture, type Stage } from './stage.ts'

/**
 * Used when no light set is chosen, and also the measure for the model's own shadow: under this
 * set that shadow keeps its place and an opacity of 1.
 */
const PLAIN = bakedDefaultLightSet()
const MOST_SHADOW = 1.6

export class BookLight {
  /** The procedural book's shadow: black, and as strong as its colour is dark. */
  readonly shadow: MeshBasicMaterial
  readonly relight = new Relight()
  lightSet: LightSet | null = null
  /**
   * The set asked for last. It may belong to another layout, so drawing goes by `bakedInEffect`
   * instead.
   */
  private baked: BakedLight | null = null
  /**
   * The textures made from a baked set, with the id that tells whether they still match.
   */
  private uploaded: { readonly id: string; readonly pictures: ModelPictures } | null = null
  private book: BookBuild | null = null
  private model: BookModel | null = null
  private readonly stage: Stage
  private readonly cloth: CoverCloth

  constructor(stage: Stage, cloth: CoverCloth) {
    this.stage = stage
    this.cloth = cloth
    const colour = parseHex(BOOK3D_SPEC.shadow.contact.color)
    // One minus the mean of the three channels, as 765 is 3 × 255. A colour of 0x333333 gives 1 −
    // 153 / 765 = 0.8.
    const opacity = 1 - ((colour >> 16) + ((colour >> 8) & 255) + (colour & 255)) / 765
    this.shadow = new MeshBasicMaterial({ color: 0x000000, transparent: true, depthWrite: false, opacity })
    for (const material of [stage.edge, cloth.faces, cloth.sides, cloth.baked]) this.relight.patch(material)
  }

  /** A baked set fits only the model of its own layout. */
  get bakedInEffect(): BakedLight | null {
    // A set for another layout is kept but has no effect; it comes into use once a model of its
    // layout is shown.
    return this.model && this.baked?.layout === this.model.book.layout ? this.baked : null
  }

  get bytes(): number {
    const baked = Object.values(this.uploaded?.pictures ?? {})
    const own = this.model ? Object.values(this.model.pictures) : [this.shadow.map]
    return [...own, ...baked].reduce((sum, texture) => sum + bytesOf(texture), 0)
  }

  /**
   * Both fields are set first, since `drawShadow` and `apply` read them. A model brings its own
   * edge material, which needs the relight patch too, and its own shadow picture, so only the
   * procedural book has one drawn.
   */
  useBook(book: BookBuild, model: BookModel | null): void {
    this.book = book
    this.model = model
    if (model) this.relight.patch(model.edge)
    else this.drawShadow()
    this.apply()
  }

  setLightSet(set: LightSet | null): void {
    // Sets are compared by id alone: changed values under the same id are not picked up.
    if (set?.id === this.lightSet?.id) return
    this.lightSet = set
    if (!this.model) this.drawShadow()
    this.apply()
  }

  setBaked(set: BakedLight | null): void {
    if (set?.id === this.baked?.id) return
    this.baked = set
    this.apply()
  }

  /**
   * Frees what this class made. The model's own pictures are not touched here, as the model is
   * disposed of by whoever holds it.
   */
  dispose(): void {
    this.upload(null)
    this.shadow.map?.dispose()
    this.shadow.dispose()
  }

  private drawShadow(): void {
    if (!this.book) return
    const { footprint, layout } = this.book
    const picture = this.lightSet ? lightSetDeskShadow(footprint, this.lightSet.shadow) : defaultDeskShadow(footprint)
    this.shadow.map?.dispose()
    showPicture(this.shadow, 'map', this.stage.texture(capGutterShadow(picture, shadowBoundsOf(footprint), layout)))
  }

  private apply(): void {
    const { model, bakedInEffect: baked } = this
    const light = this.lightSet ?? PLAIN
    // Baked pictures already contain the desk's light, so relighting is switched off for them;
    // otherwise the light would count twice.
    this.relight.set(baked ? null : light)
    this.stage.keyLight.position.set(...light.key)
    this.stage.keyLight.color.setRGB(...keyLightColour(light))
    // Called with null as well, which frees the textures of a set that is no longer in effect.
    const pictures = this.upload(baked) ?? model?.pictures
    showPicture(this.cloth.baked, 'lightMap', pictures?.cover ?? null)
    if (!model || !pictures) return
    // Uploads now, so that the first frame with these pictures does not have to.
    for (const picture of Object.values(pictures)) this.stage.gl.initTexture(picture)
    const { shadow } = model
    model.edge.map = pictures.edge
    shadow.material.map = pictures.shadow
    if (baked) {
      // Scale and shift carry the model's shadow rectangle onto the baked one. With own x from −10
      // to 10 and wanted x from −12 to 14, the scale is 26 / 20 = 1.3 and the shift −12 + 13 = 1,
      // so the ends land on −12 and 14.
      const [own, wanted] = [BOOK_MODEL_FACTS[baked.layout]!.shadowRectCm, baked.shadowRect]
      shadow.scale.set((wanted[2] - wanted[0]) / (own[2] - own[0]), (wanted[3] - wanted[1]) / (own[3] - own[1]), 1)
      shadow.position.set(wanted[0] - own[0] * shadow.scale.x, wanted[1] - own[1] * shadow.scale.y, 0)
      shadow.material.opacity = 1
    } else {
      // The model's picture is only moved by the difference from the plain light and strengthened
      // by the ratio. Plain 0.5 and wanted 0.4 give 0.8; wanted 0.9 would give 1.8 and is held at
      // 1.6.
      const [{ offset, opacity }, plain] = [light.shadow, PLAIN.shadow]
      shadow.scale.set(1, 1, 1)
      shadow.position.set(offset[0] - plain.offset[0], offset[1] - plain.offset[1], 0)
      shadow.material.opacity = Math.min(MOST_SHADOW, opacity / plain.opacity)
    }
  }

  private upload(set: BakedLight | null): ModelPictures | null {
    // The same id keeps its textures. Otherwise the old ones are disposed of before new ones are
    // made, and a null set leaves none.
    if (set?.id !== this.uploaded?.id) {
      for (const texture of Object.values<Texture>(this.uploaded?.pictures ?? {})) texture.dispose()
      // Pictures for a glTF model are not flipped, because its texture coordinates start at the
      // top.
      const texture = (picture: HTMLCanvasElement) => this.stage.texture(picture, { flipY: false, anisotropy: 8 })
      this.uploaded = set && {
        id: set.id,
        pictures: { cover: texture(set.cover), edge: texture(set.edge), shadow: texture(set.shadow) },
      }
    }
    return this.uploaded?.pictures ?? null
  }
}
