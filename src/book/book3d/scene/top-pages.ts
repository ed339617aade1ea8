// The top pages of the open book: a picture of the page, or a hole through which the live one shows.
import { MeshBasicMaterial } from 'three'
import { bookSides } from '../../../core/book3d/bodies.ts'
import { BOOK3D_SPEC, parseHex } from '../../../core/book3d/measures.ts'
import { paintedCanvas, type Picture } from '../canvases.ts'
import type { BookModel } from './model-loader.ts'
import { bytesOf, showPicture, type Stage } from './stage.ts'

const PAPER = parseHex(BOOK3D_SPEC.paper.color)

const pageMaterial = () =>
  new MeshBasicMaterial({ color: PAPER, polygonOffset: true, polygonOffsetFactor: -1, polygonOffsetUnits: -4 })

export class TopPages {
  readonly recto = pageMaterial()
  readonly verso = pageMaterial()
  picture: Picture | null = null
  private readonly stage: Stage

  constructor(stage: Stage) {
    this.stage = stage
  }

  get bytes(): number {
    return bytesOf(this.recto.map)
  }

  /** They still write depth and are drawn first, so nothing of the book shows behind them. */
  setHole(hole: boolean): void {
    this.recto.colorWrite = this.verso.colorWrite = !hole
  }

  /** `picture` is of the whole layout. The procedural pages carry their share of it in their own coordinates. */
  show(picture: Picture | null, model: BookModel | null): void {
    this.picture = picture
    const lit = picture && model ? litPageCanvas(picture, model) : picture
    const texture = lit && this.stage.texture(lit, { flipY: !model, anisotropy: 8 })
    for (const material of [this.recto, this.verso]) {
      material.map?.dispose()
      showPicture(material, 'map', texture && (material === this.recto ? texture : texture.clone()))
      material.color.setHex(picture ? 0xffffff : PAPER)
    }
    for (const { slot, picture: share } of model ? bookSides(model.book.layout) : []) {
      this[slot].map?.repeat.set(share[2] - share[0], share[3] - share[1])
      this[slot].map?.offset.set(share[0], 1 - share[3])
    }
  }

  dispose(): void {
    for (const thing of [this.recto.map, this.verso.map, this.recto, this.verso]) thing?.dispose()
  }
}

const litPageCanvas = (picture: Picture, { book, topLight, versoLight }: BookModel): HTMLCanvasElement =>
  paintedCanvas(picture.width, picture.height, (surface, { width, height }) => {
    surface.drawImage(picture, 0, 0)
    surface.globalCompositeOperation = 'multiply'
    for (const { slot, picture: share } of bookSides(book.layout)) {
      const [left, near, right, far] = share
      const light = slot === 'verso' ? (versoLight ?? topLight) : topLight
      surface.drawImage(light, left * width, (1 - far) * height, (right - left) * width, (far - near) * height)
    }
  })
