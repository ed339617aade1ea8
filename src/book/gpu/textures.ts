// Page pictures on the GPU: sent there with all their smaller copies, and read back to see whether they came out.

import type { Rect } from '../../core/base/rect.ts'

export interface CurlTexture {
  readonly tex: WebGLTexture
  readonly width: number
  readonly height: number
  /** The part of the texture that holds the picture. */
  readonly scale: readonly [x: number, y: number]
  /** An estimate of its memory, smaller copies included. */
  readonly bytes: number
}

export const textureBytes = (width: number, height: number): number => Math.round(width * height * 4 * 1.34)

/** The error code of the GPU when it refuses, for example a picture larger than it can hold. */
export function uploadTexture(
  gl: WebGL2RenderingContext,
  source: TexImageSource,
  width: number,
  height: number,
  smooth: (target: number) => void,
): CurlTexture | number {
  // What others did wrong before must not be blamed on this picture.
  for (let tries = 0; tries < 8 && gl.getError() !== gl.NO_ERROR; tries++);
  const tex = gl.createTexture()
  gl.bindTexture(gl.TEXTURE_2D, tex)
  gl.texStorage2D(gl.TEXTURE_2D, Math.floor(Math.log2(Math.max(width, height))) + 1, gl.RGBA8, width, height)
  gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false)
  gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, true)
  gl.pixelStorei(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL, gl.NONE)
  gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, width, height, gl.RGBA, gl.UNSIGNED_BYTE, source)
  gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false)
  gl.generateMipmap(gl.TEXTURE_2D)
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR_MIPMAP_LINEAR)
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MAG_FILTER, gl.LINEAR)
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE)
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE)
  smooth(gl.TEXTURE_2D)
  const error = gl.getError()
  if (error === gl.NO_ERROR) return { tex, width, height, scale: [1, 1], bytes: textureBytes(width, height) }
  gl.deleteTexture(tex)
  return error
}

/**
 * The RGBA bytes of rectangles of a texture, one after another; null when it cannot be read. The GPU hands them over when it
 * gets there: waiting for it would hold up the window.
 */
export async function readTexture(
  gl: WebGL2RenderingContext,
  { tex }: CurlTexture,
  rects: readonly Rect[],
): Promise<Uint8Array | null> {
  const filled = rects.filter(({ width, height }) => width > 0 && height > 0)
  const pixels = new Uint8Array(filled.reduce((sum, { width, height }) => sum + width * height * 4, 0))
  const frame = gl.createFramebuffer()
  const buffer = gl.createBuffer()
  try {
    gl.bindFramebuffer(gl.FRAMEBUFFER, frame)
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, tex, 0)
    if (gl.checkFramebufferStatus(gl.FRAMEBUFFER) !== gl.FRAMEBUFFER_COMPLETE) return null
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, buffer)
    gl.bufferData(gl.PIXEL_PACK_BUFFER, pixels.length, gl.STREAM_READ)
    let at = 0
    for (const { x, y, width, height } of filled) {
      gl.readPixels(x, y, width, height, gl.RGBA, gl.UNSIGNED_BYTE, at)
      at += width * height * 4
    }
    unbind(gl)
    if (!(await drawn(gl))) return null
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, buffer)
    gl.getBufferSubData(gl.PIXEL_PACK_BUFFER, 0, pixels)
    return pixels
  } finally {
    unbind(gl)
    gl.deleteFramebuffer(frame)
    gl.deleteBuffer(buffer)
  }
}

function unbind(gl: WebGL2RenderingContext): void {
  gl.bindFramebuffer(gl.FRAMEBUFFER, null)
  gl.bindBuffer(gl.PIXEL_PACK_BUFFER, null)
}

/** No turn waits for it: a GPU that has much else to do may come late. */
const LONGEST_WAIT_MS = 10_000
const LOOK_AGAIN_MS = 4
const FEWEST_LOOKS = 10

/** Waits until the GPU has done what it was told so far. */
async function drawn(gl: WebGL2RenderingContext): Promise<boolean> {
  const fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0)
  if (!fence) return false
  gl.flush()
  try {
    const end = performance.now() + LONGEST_WAIT_MS
    // Where the window itself stood still meanwhile, the time says nothing about the GPU.
    for (let looks = 0; looks < FEWEST_LOOKS || performance.now() < end; looks++) {
      await new Promise((done) => setTimeout(done, LOOK_AGAIN_MS))
      if (gl.isContextLost()) return false
      if (gl.getSyncParameter(fence, gl.SYNC_STATUS) === gl.SIGNALED) return true
    }
    return false
  } finally {
    gl.deleteSync(fence)
  }
}
