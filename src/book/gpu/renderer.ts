// Draws the curl on a canvas over the page. All of the bending is done by the GPU, pixel by pixel.

import type { Rect, Size, Point } from '../../core/base/rect.ts'
import { turnSign } from '../../core/page/corners.ts'
import { gpuNameOf } from '../../store/device/gpu-name.ts'
import type { CurlFold, CurlFrame } from '../curl/page-fold.ts'
import { liftedRect, type SpreadLeaf } from '../curl/spread-leaf.ts'
import type { LeafPictures } from '../curl/types.ts'
import { LEAF_SHADER, LEAF_UNIFORMS } from './leaf-shader.ts'
import { PAGE_SHADER, PAGE_UNIFORMS } from './page-shader.ts'
import { VERTEX_SHADER } from './shader-common.ts'
import { readTexture, uploadTexture, type CurlTexture } from './textures.ts'

interface Program<Uniform extends string> {
  readonly program: WebGLProgram
  readonly shaders: readonly WebGLShader[]
  readonly uniforms: readonly Uniform[]
  state: 'linking' | 'linked' | 'failed'
  at: Record<Uniform, WebGLUniformLocation | null> | null
}

/** When the canvas shows only a part of the page: where that part begins, and device pixels for each pixel of the page. */
export interface ShownPart {
  readonly origin: Point
  readonly scale: number
}

const MOST_ANISOTROPY = 8

export class PageCurlRenderer {
  readonly gl: WebGL2RenderingContext
  /** The name of the GPU, or of the program that stands in for one. */
  readonly rendererName: string
  onLost: () => void = () => {}
  onRestored: () => void = () => {}
  /** The error code of the last picture that the GPU refused. */
  lastUploadError = 0
  private readonly textures = new Set<CurlTexture>()
  private readonly parallel: { COMPLETION_STATUS_KHR: number } | null
  private readonly smooth: (target: number) => void
  private readonly listeners = new AbortController()
  private page: Program<(typeof PAGE_UNIFORMS)[number]>
  private leaf: Program<(typeof LEAF_UNIFORMS)[number]> | null = null
  private lost = false

  /** Null where there is no GPU to draw with. A slow stand-in for one only counts when it is allowed. */
  static create(canvas: HTMLCanvasElement, options: { alpha?: boolean; allowSoftware?: boolean } = {}) {
    try {
      const gl = canvas.getContext('webgl2', {
        alpha: options.alpha ?? false,
        antialias: false,
        depth: false,
        stencil: false,
        premultipliedAlpha: true,
        preserveDrawingBuffer: false,
        failIfMajorPerformanceCaveat: !options.allowSoftware,
      })
      return gl && new PageCurlRenderer(canvas, gl)
    } catch {
      return null
    }
  }

  private constructor(canvas: HTMLCanvasElement, gl: WebGL2RenderingContext) {
    this.gl = gl
    this.rendererName = gpuNameOf(gl)
    this.parallel = gl.getExtension('KHR_parallel_shader_compile')
    this.smooth = smoothing(gl, this.rendererName)
    this.page = this.startProgram(PAGE_SHADER, PAGE_UNIFORMS)
    const { signal } = this.listeners
    canvas.addEventListener('webglcontextlost', (event) => this.lose(event), { signal })
    canvas.addEventListener('webglcontextrestored', () => this.restore(), { signal })
  }

  get isLost(): boolean {
    return this.lost
  }

  /** Whether pages can be drawn now. Never waits for the GPU to prepare itself. */
  get ready(): boolean {
    return this.isLinked(this.page, false)
  }

  waitReady(): boolean {
    return this.isLinked(this.page, true)
  }

  /** The same for leaves of the open book. Their program is made when it is first asked for. */
  get spreadReady(): boolean {
    return !this.lost && this.isLinked(this.warmSpread(), false)
  }

  waitSpreadReady(): boolean {
    return !this.lost && this.isLinked(this.warmSpread(), true)
  }

  warmSpread() {
    return (this.leaf ??= this.startProgram(LEAF_SHADER, LEAF_UNIFORMS))
  }

  private isLinked<Uniform extends string>(made: Program<Uniform>, wait: boolean): boolean {
    const { parallel, gl } = this
    if (this.lost) return false
    const isDone = () => !parallel || gl.getProgramParameter(made.program, parallel.COMPLETION_STATUS_KHR)
    if (made.state === 'linking' && (wait || isDone())) this.finishProgram(made)
    return made.state === 'linked'
  }

  get textureBytes(): number {
    return [...this.textures].reduce((sum, { bytes }) => sum + bytes, 0)
  }

  upload(source: TexImageSource, width: number, height: number): CurlTexture | null {
    if (this.lost || width < 1 || height < 1) return null
    const texture = uploadTexture(this.gl, source, width, height, this.smooth)
    if (typeof texture === 'number') {
      this.lastUploadError = texture
      return null
    }
    this.textures.add(texture)
    return texture
  }

  async probeRects(texture: CurlTexture, rects: readonly Rect[]): Promise<Uint8Array | null> {
    return this.lost ? null : readTexture(this.gl, texture, rects)
  }

  release(texture: CurlTexture | null): void {
    if (!texture || !this.textures.delete(texture) || this.lost) return
    this.gl.deleteTexture(texture.tex)
  }

  /** Draws one frame; false when nothing can be drawn. `drawable` is the canvas in device pixels. */
  draw(
    frame: CurlFrame,
    fold: CurlFold,
    top: CurlTexture,
    under: CurlTexture,
    drawable: Size,
    part?: ShownPart,
  ): boolean {
    if (!this.ready) return false
    const { gl } = this
    const { program, at } = this.page
    const { view } = frame
    gl.viewport(0, 0, drawable.width, drawable.height)
    gl.disable(gl.BLEND)
    gl.useProgram(program)
    gl.uniform2f(at!.uViewSize, view.width, view.height)
    if (part) gl.uniform2f(at!.uPixelScale, part.scale, part.scale)
    else gl.uniform2f(at!.uPixelScale, drawable.width / view.width, drawable.height / view.height)
    gl.uniform2f(at!.uOrigin, part?.origin.x ?? 0, part?.origin.y ?? 0)
    gl.uniform1f(at!.uDrawableH, part ? drawable.height : 0)
    gl.uniform2f(at!.uPageSize, frame.W, frame.H)
    gl.uniform2f(at!.uAxisPoint, fold.axisPoint.x, fold.axisPoint.y)
    gl.uniform2f(at!.uNormal, fold.normal.x, fold.normal.y)
    gl.uniform1f(at!.uRadius, fold.radius)
    gl.uniform1f(at!.uEffect, fold.effect)
    gl.uniform1i(at!.uTransposed, frame.edge === 'top' ? 1 : 0)
    gl.uniform2f(at!.uTopScale, ...top.scale)
    gl.uniform2f(at!.uUnderScale, ...under.scale)
    this.drawWith([at!.uTop, top], [at!.uUnder, under])
    return true
  }

  /** One frame of a leaf of the open book; the canvas must have been made with `alpha`. */
  drawSpread({ hold, fold: shape }: SpreadLeaf, pictures: LeafPictures<CurlTexture>, drawable: Size): boolean {
    if (!this.spreadReady) return false
    const { gl } = this
    const at = this.leaf!.at!
    const { geometry, direction, holdTop } = hold
    const { frame, fold } = shape
    const { front, back, revealed, rim } = pictures
    const view = geometry.overlaySize
    const opposite = liftedRect({ geometry, direction: direction === 'forward' ? 'backward' : 'forward' })
    const rect = ({ x, y, width, height }: Rect) => [x, y, width, height]
    gl.viewport(0, 0, drawable.width, drawable.height)
    gl.disable(gl.BLEND)
    gl.useProgram(this.leaf!.program)
    gl.uniform4fv(at.uLiftRect, rect(liftedRect(hold)))
    gl.uniform4fv(at.uOppRect, rect(opposite))
    gl.uniform4fv(at.uRim, rim && frame.isBoard ? [...rim, 1] : [0, 0, 0, 0])
    gl.uniform2f(at.uViewSize, view.width, view.height)
    gl.uniform2f(at.uPixelScale, drawable.width / view.width, drawable.height / view.height)
    gl.uniform2f(at.uPageSize, frame.W, frame.H)
    gl.uniform2f(at.uAxisPoint, fold.axisPoint.x, fold.axisPoint.y)
    gl.uniform2f(at.uNormal, fold.normal.x, fold.normal.y)
    gl.uniform1f(at.uRadius, fold.radius)
    gl.uniform1f(at.uEffect, fold.effect)
    gl.uniform1f(at.uHinge, geometry.hinge)
    gl.uniform1f(at.uHalfGutter, geometry.halfGutter)
    gl.uniform1f(at.uSigma, turnSign(direction))
    gl.uniform1f(at.uTheta, shape.theta)
    gl.uniform1f(at.uCosTheta, shape.cosTheta)
    gl.uniform1f(at.uSinTheta, shape.sinTheta)
    gl.uniform1i(at.uHoldTop, Number(holdTop))
    gl.uniform1i(at.uHorizontal, Number(geometry.axis === 'horizontal'))
    gl.uniform1i(at.uHasRevealed, Number(revealed !== null))
    gl.uniform1i(at.uLifted, Number(shape.lifted))
    // A sampler needs a picture even where it is never read.
    this.drawWith([at.uFront, front], [at.uBack, back], [at.uRevealed, revealed ?? front])
    return true
  }

  private drawWith(...pictures: (readonly [WebGLUniformLocation | null, CurlTexture])[]): void {
    const { gl } = this
    for (const [unit, [sampler, { tex }]] of pictures.entries()) {
      gl.activeTexture(gl.TEXTURE0 + unit)
      gl.bindTexture(gl.TEXTURE_2D, tex)
      gl.uniform1i(sampler, unit)
    }
    gl.activeTexture(gl.TEXTURE0)
    gl.drawArrays(gl.TRIANGLES, 0, 3)
  }

  /** The drawing as RGBA bytes, the top row first. Only in the same task as `draw`. */
  readPixels(width: number, height: number): Uint8Array {
    const pixels = new Uint8Array(width * height * 4)
    this.gl.readPixels(0, 0, width, height, this.gl.RGBA, this.gl.UNSIGNED_BYTE, pixels)
    const stride = width * 4
    for (let row = 0; row < Math.floor(height / 2); row++) {
      const [top, bottom] = [row * stride, (height - 1 - row) * stride]
      const kept = pixels.slice(top, top + stride)
      pixels.copyWithin(top, bottom, bottom + stride)
      pixels.set(kept, bottom)
    }
    return pixels
  }

  /** Gives the GPU back: a browser only lends out a few. */
  dispose(): void {
    this.listeners.abort()
    for (const texture of this.textures) this.release(texture)
    if (!this.lost) {
      this.gl.deleteProgram(this.page.program)
      if (this.leaf) this.gl.deleteProgram(this.leaf.program)
      this.gl.getExtension('WEBGL_lose_context')?.loseContext()
    }
    this.lost = true
  }

  private lose(event: Event): void {
    // Only then it can be restored.
    event.preventDefault()
    this.lost = true
    this.textures.clear()
    this.onLost()
  }

  private restore(): void {
    this.lost = false
    this.page = this.startProgram(PAGE_SHADER, PAGE_UNIFORMS)
    if (this.leaf) this.leaf = this.startProgram(LEAF_SHADER, LEAF_UNIFORMS)
    this.onRestored()
  }

  private startProgram<Uniform extends string>(fragment: string, uniforms: readonly Uniform[]): Program<Uniform> {
    const { gl } = this
    const program = gl.createProgram()
    const shaders = [gl.VERTEX_SHADER, gl.FRAGMENT_SHADER].flatMap((type) => {
      const shader = gl.createShader(type)
      if (!shader) return []
      gl.shaderSource(shader, type === gl.VERTEX_SHADER ? VERTEX_SHADER : fragment)
      gl.compileShader(shader)
      gl.attachShader(program, shader)
      return shader
    })
    gl.linkProgram(program)
    return { program, shaders, uniforms, state: shaders.length === 2 ? 'linking' : 'failed', at: null }
  }

  private finishProgram<Uniform extends string>(made: Program<Uniform>): void {
    const { gl } = this
    const { program, shaders, uniforms } = made
    if (gl.getProgramParameter(program, gl.LINK_STATUS)) {
      made.at = Object.fromEntries(
        uniforms.map((name) => [name, gl.getUniformLocation(program, name)]),
      ) as Program<Uniform>['at']
      made.state = 'linked'
    } else {
      const [vertex, fragment] = shaders.map((shader) => gl.getShaderInfoLog(shader))
      console.warn('[curl] page curl shader unavailable:', gl.getProgramInfoLog(program), fragment, vertex)
      made.state = 'failed'
    }
    for (const shader of shaders) gl.deleteShader(shader)
  }
}

/** Keeps the paper sharp where the roll turns away. Without a real GPU that would double the time of a frame. */
function smoothing(gl: WebGL2RenderingContext, renderer: string): (target: number) => void {
  const extension = gl.getExtension('EXT_texture_filter_anisotropic')
  if (!extension || /swiftshader|llvmpipe/i.test(renderer)) return () => {}
  const most = Math.min(MOST_ANISOTROPY, Number(gl.getParameter(extension.MAX_TEXTURE_MAX_ANISOTROPY_EXT)) || 1)
  return (target) => gl.texParameterf(target, extension.TEXTURE_MAX_ANISOTROPY_EXT, most)
}
