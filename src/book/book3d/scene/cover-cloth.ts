// The materials of a book's boards, dressed in a planner's cover.
import { MeshBasicMaterial, type Texture } from 'three'
import { BOOK3D_SPEC, COVER_EDGE_FACTOR, parseHex } from '../../../core/book3d/measures.ts'
import type { Picture } from '../canvases.ts'
import { bytesOf, showPicture, type Stage } from './stage.ts'

/** The library divides a light picture by π. */
const FULL_LIGHT = { lightMapIntensity: Math.PI } as const

export class CoverCloth {
  readonly faces = new MeshBasicMaterial({ ...FULL_LIGHT, vertexColors: true })
  readonly sides = new MeshBasicMaterial({ vertexColors: true })
  /** The back of a closed book never shows the picture. */
  readonly back = new MeshBasicMaterial({ vertexColors: true })
  /** A model's boards, whose light is a picture. */
  readonly baked = new MeshBasicMaterial(FULL_LIGHT)
  texture: Texture | null = null
  bytes = 0
  private readonly stage: Stage

  constructor(stage: Stage) {
    this.stage = stage
    this.dress(null)
  }

  /** Without a picture the whole cover has the edge's colour. */
  dress(picture: Picture | null, edge?: string | null): void {
    const colour = parseHex(edge ?? BOOK3D_SPEC.cover.default.color)
    this.sides.color.setHex(colour).multiplyScalar(COVER_EDGE_FACTOR)
    this.back.color.setHex(colour)
    if (picture && this.texture?.image === picture) this.texture.needsUpdate = true
    else {
      this.texture?.dispose()
      this.texture = picture && this.stage.texture(picture, { channel: 1, anisotropy: 4 })
      this.bytes = bytesOf(this.texture)
    }
    for (const material of [this.faces, this.baked]) {
      showPicture(material, 'map', this.texture)
      material.color.setHex(picture ? 0xffffff : colour)
    }
  }

  dispose(): void {
    for (const thing of [this.texture, this.faces, this.sides, this.back, this.baked]) thing?.dispose()
  }
}
