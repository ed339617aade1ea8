// What the three renderers share: a see-through context, the metal of the rings with its light, and giving it all back.
import {
  Camera,
  DirectionalLight,
  EquirectangularReflectionMapping,
  type Material,
  MeshBasicMaterial,
  MeshStandardMaterial,
  PMREMGenerator,
  RepeatWrapping,
  Scene,
  SRGBColorSpace,
  Texture,
  WebGLRenderer,
} from 'three'
import type { Size } from '../../../core/base/rect.ts'
import { BOOK3D_SPEC, parseHex } from '../../../core/book3d/measures.ts'
import { readFlag } from '../../../store/device/book3d-flag.ts'
import { watchContextLoss } from '../../../store/device/book3d.ts'
import type { Picture } from '../canvases.ts'
import { pageEdgeTexture, ringEnvironmentCanvas, type SkyColours } from './drawn-pictures.ts'

export interface StageOptions {
  readonly canvas?: HTMLCanvasElement
  readonly pixelRatio?: number
  readonly antialias?: boolean
  /** For whoever reads the canvas after its frame. */
  readonly preserveDrawingBuffer?: boolean
  readonly onContextLost?: () => void
}

export interface TextureOptions {
  /** Off for what lies on a model, whose v runs downwards. */
  readonly flipY?: boolean
  readonly repeat?: boolean
  readonly channel?: number
  readonly anisotropy?: number
}

export interface FrameFacts {
  readonly drawCalls: number
  readonly tris: number
  readonly lastFrameMs: number
}

export const NO_FRAME: FrameFacts = { drawCalls: 0, tris: 0, lastFrameMs: 0 }

const SKY: SkyColours = [
  [0, '#FFFFFF'],
  [0.45, '#F2F2F2'],
  [0.55, '#D6CFC8'],
  [1, '#A49C94'],
]
const WARM_POLL_MS = 16

export class Stage {
  readonly canvas: HTMLCanvasElement
  readonly gl: WebGLRenderer
  readonly scene = new Scene()
  readonly keyLight = new DirectionalLight(0xffffff, 1)
  readonly rings: MeshStandardMaterial
  readonly edge: MeshBasicMaterial
  view: Size = { width: 0, height: 0 }
  disposed = false
  private readonly owned: { dispose(): void }[] = []

  /** Throws where there is no context, or only a slow one that nobody has asked for. */
  constructor(options: StageOptions, sky = SKY) {
    const { canvas = document.createElement('canvas'), antialias = true, preserveDrawingBuffer = false } = options
    this.canvas = canvas
    this.gl = new WebGLRenderer({
      canvas,
      antialias,
      preserveDrawingBuffer,
      alpha: true,
      premultipliedAlpha: true,
      failIfMajorPerformanceCaveat: readFlag() !== 'on',
    })
    this.gl.setClearColor(0x000000, 0)
    this.gl.setPixelRatio(options.pixelRatio ?? 1)
    watchContextLoss(
      canvas,
      () => this.disposed,
      () => options.onContextLost?.(),
    )
    const { color, ...metal } = BOOK3D_SPEC.rings.materials[BOOK3D_SPEC.rings.default]
    this.rings = this.own(new MeshStandardMaterial({ ...metal, color: parseHex(color), envMap: this.environment(sky) }))
    // A mirror of a plain sky is as grey as lead.
    this.rings.envMapIntensity = 1.3
    const lines = this.own(this.texture(pageEdgeTexture(), { repeat: true }))
    this.edge = this.own(new MeshBasicMaterial({ map: lines, vertexColors: true }))
    this.keyLight.position.set(...BOOK3D_SPEC.light.key.dirToLightDesk)
    this.scene.add(this.keyLight, this.keyLight.target)
  }

  /** It is released with the stage. */
  own<T extends { dispose(): void }>(thing: T): T {
    this.owned.push(thing)
    return thing
  }

  /** Uploaded at once: the first frame of a tilt has no time for it, and the picture may be emptied afterwards. */
  texture(
    picture: Picture,
    { flipY = true, repeat = false, channel = 0, anisotropy = 1 }: TextureOptions = {},
  ): Texture {
    const texture = Object.assign(new Texture(picture), { flipY, channel, colorSpace: SRGBColorSpace })
    texture.anisotropy = Math.min(anisotropy, this.gl.capabilities.getMaxAnisotropy())
    if (repeat) texture.wrapS = texture.wrapT = RepeatWrapping
    texture.needsUpdate = true
    this.gl.initTexture(texture)
    return texture
  }

  /** The canvas keeps the size that its styles give it. */
  resize({ width, height }: Size, pixelRatio = this.gl.getPixelRatio()): void {
    if (width === this.view.width && height === this.view.height && pixelRatio === this.gl.getPixelRatio()) return
    this.view = { width, height }
    this.gl.setDrawingBufferSize(width, height, pixelRatio)
  }

  draw(camera: Camera): FrameFacts {
    const start = performance.now()
    this.gl.render(this.scene, camera)
    const { calls, triangles } = this.gl.info.render
    return { drawCalls: calls, tris: triangles, lastFrameMs: performance.now() - start }
  }

  /** Milliseconds until the GPU has finished: reading a pixel waits for it. */
  timed(render: () => void): number {
    const start = performance.now()
    render()
    const context = this.gl.getContext()
    context.readPixels(0, 0, 1, 1, context.RGBA, context.UNSIGNED_BYTE, new Uint8Array(4))
    return performance.now() - start
  }

  /** True once every shader of the scene is linked. */
  async warm(camera: Camera): Promise<boolean> {
    const linked = (material: Material) => {
      const { currentProgram } = this.gl.properties.get(material) as {
        currentProgram?: { program?: WebGLProgram; isReady(): boolean }
      }
      return !currentProgram?.program || currentProgram.isReady()
    }
    try {
      const materials = [...this.gl.compile(this.scene, camera)]
      while (!this.disposed && !this.gl.getContext().isContextLost()) {
        if (materials.every(linked)) return true
        await new Promise((done) => setTimeout(done, WARM_POLL_MS))
      }
    } catch {
      // The first frame compiles what is left.
    }
    return false
  }

  dispose(): void {
    this.disposed = true
    for (const thing of this.owned.splice(0)) thing.dispose()
    this.gl.dispose()
    // A view may own only a few contexts, and the collector takes its time.
    if (!this.gl.getContext().isContextLost()) this.gl.forceContextLoss()
    this.canvas.width = this.canvas.height = 1
  }

  private environment(sky: SkyColours): Texture | null {
    const picture = new Texture(ringEnvironmentCanvas(sky))
    Object.assign(picture, { mapping: EquirectangularReflectionMapping, colorSpace: SRGBColorSpace, needsUpdate: true })
    const filter = new PMREMGenerator(this.gl)
    try {
      return this.own(filter.fromEquirectangular(picture)).texture
    } catch {
      // The rings do without a mirror image.
      return null
    } finally {
      picture.dispose()
      filter.dispose()
    }
  }
}

/** A camera whose matrices nothing but `aim` touches. */
export class FixedCamera extends Camera {
  override matrixAutoUpdate = false
  override matrixWorldAutoUpdate = false

  /** After `matrixWorld` and `projectionMatrix` were set. */
  aim(): void {
    this.matrixWorldInverse.copy(this.matrixWorld).invert()
    this.projectionMatrixInverse.copy(this.projectionMatrix).invert()
  }
}

export const textureBytes = ({ width, height }: Size, mipmaps = true): number =>
  width * height * 4 * (mipmaps ? 4 / 3 : 1)
export const bytesOf = (texture: Texture | null): number => (texture ? textureBytes(texture.image as Size) : 0)
export const megabytes = (bytes: number): number => Math.round((10 * bytes) / 1_048_576) / 10

/** A material needs another shader only when it gains or loses a picture. */
export function showPicture(material: MeshBasicMaterial, slot: 'map' | 'lightMap', texture: Texture | null): void {
  if (!material[slot] !== !texture) material.needsUpdate = true
  material[slot] = texture
}
