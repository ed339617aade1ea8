// The browser's decoders and encoders of pictures. Nothing here needs a window.
import { type ImageHeader, orientedSize } from '../../core/images/header.ts'
import { PIXEL_LIMITS } from '../../core/images/limits.ts'
import { decodePngStream } from '../../core/images/png-stream.ts'

interface PixelSize {
  readonly w: number
  readonly h: number
}

/** A decoded picture, upright. Its size may differ from the one asked for. */
export interface Drawable {
  readonly width: number
  readonly height: number
  readonly source: CanvasImageSource
  close(): void
}

export interface Surface {
  encode(mime: string, quality: number | null): Promise<Uint8Array>
  pixels(): Uint8ClampedArray
}

/** The picture would need more memory than it may have. */
export class ImageImportError extends Error {}

export const ImageCodec = {
  /** With a `target` the picture is shrunk while it is decoded. */
  async decode(file: Blob, target: PixelSize | null, header: ImageHeader | null): Promise<Drawable> {
    const huge = header !== null && header.width * header.height > PIXEL_LIMITS.whole
    if (target && huge && header.type === 'png' && !header.interlaced) return decodeHugePng(file, target)
    if (target && header?.type === 'jpeg') {
      const shrunk = await decodeJpegAtSize(file, target, header)
      if (shrunk) return shrunk
      if (huge) throw new ImageImportError('no decoder that shrinks')
    }
    const resized = target && { resizeWidth: target.w, resizeHeight: target.h, resizeQuality: 'high' as const }
    return drawableOf(await createImageBitmap(file, { imageOrientation: 'from-image', ...resized }))
  },

  /** Without a `backdrop` what is see-through stays so. */
  draw(picture: Drawable, { w, h }: PixelSize, backdrop: string | null): Surface {
    const canvas = new OffscreenCanvas(w, h)
    // Every surface is read back, which is slow from a graphics card.
    const context = canvas.getContext('2d', { willReadFrequently: true })
    if (!context) throw new Error('no 2d canvas')
    if (backdrop) {
      context.fillStyle = backdrop
      context.fillRect(0, 0, w, h)
    }
    context.imageSmoothingQuality = 'high'
    context.drawImage(picture.source, 0, 0, w, h)
    return {
      encode: async (type, quality) =>
        new Uint8Array(await (await canvas.convertToBlob({ type, quality: quality ?? undefined })).arrayBuffer()),
      pixels: () => context.getImageData(0, 0, w, h).data,
    }
  },
}

export type ImageCodec = typeof ImageCodec

function drawableOf(bitmap: ImageBitmap): Drawable {
  return { width: bitmap.width, height: bitmap.height, source: bitmap, close: () => bitmap.close() }
}

/** The decoder shrinks in eighths. Null where there is none, or where it does not stand the picture upright. */
async function decodeJpegAtSize(file: Blob, { w, h }: PixelSize, header: ImageHeader): Promise<Drawable | null> {
  if (typeof ImageDecoder === 'undefined') return null
  let decoder: ImageDecoder | undefined
  try {
    decoder = new ImageDecoder({
      type: 'image/jpeg',
      data: await file.arrayBuffer(),
      desiredWidth: w,
      desiredHeight: h,
    })
    const { image } = await decoder.decode()
    const [width, height, shown] = [image.displayWidth, image.displayHeight, orientedSize(header)]
    if (width > 0 && height > 0 && (width - height) * (shown.w - shown.h) >= 0)
      return { width, height, source: image, close: () => image.close() }
    image.close()
    return null
  } catch {
    return null
  } finally {
    decoder?.close()
  }
}

async function decodeHugePng(file: Blob, target: PixelSize): Promise<Drawable> {
  const read = async (from: number, to: number) => new Uint8Array(await file.slice(from, to).arrayBuffer())
  try {
    const { data, width, height } = await decodePngStream(read, file.size, target, inflate)
    return drawableOf(await createImageBitmap(new ImageData(data, width, height)))
  } catch (cause) {
    throw new ImageImportError('a huge PNG was not read', { cause })
  }
}

export async function* inflate(packed: AsyncIterable<Uint8Array>): AsyncGenerator<Uint8Array> {
  const pieces = packed[Symbol.asyncIterator]()
  const source = new ReadableStream({
    async pull(stream) {
      const { done, value } = await pieces.next()
      if (done) stream.close()
      else stream.enqueue(value)
    },
  })
  const unpacked = source.pipeThrough(new DecompressionStream('deflate')).getReader()
  try {
    for (let piece = await unpacked.read(); !piece.done; piece = await unpacked.read()) yield piece.value
  } finally {
    // Rejects with the failure that is already on its way to the caller.
    await unpacked.cancel().catch(() => {})
  }
}
