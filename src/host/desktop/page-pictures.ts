// Pictures from outside are decoded in a page, whose sandbox holds what a hostile one might do.
import { PIXEL_LIMITS } from '../../core/images/limits.ts'
import { previewSize } from '../../core/links/links.ts'

/** `run` gives what a script in some page answers, or null. */
export async function shrinkThroughPage(
  run: (script: string) => Promise<unknown>,
  bytes: Uint8Array,
  width: number,
): Promise<Uint8Array | null> {
  const data = Buffer.from(bytes).toString('base64')
  const given = [JSON.stringify(data), Number(width), PIXEL_LIMITS.retry, previewSize]
  const small = await run(`(${shrinkInPage})(${given.join()})`)
  return typeof small === 'string' ? Buffer.from(small, 'base64') : null
}

/** Stands on its own, without imports: its source runs in the page. */
async function shrinkInPage(
  data: string,
  width: number,
  mostPixels: number,
  sizeOf: typeof previewSize,
): Promise<string | null> {
  const file = new Blob([Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0))])
  // It knows its size without having been decoded: a small file can ask for all the memory of the page, which holds the planner.
  const image = new Image()
  image.src = URL.createObjectURL(file)
  const isLoaded = new Promise((done) => Object.assign(image, { onload: () => done(true), onerror: () => done(false) }))
  const pixels = (await isLoaded) ? image.naturalWidth * image.naturalHeight : Infinity
  URL.revokeObjectURL(image.src)
  if (pixels > mostPixels) return null
  // A page with several links would decode all their pictures at once.
  const small = await navigator.locks.request('a picture from outside', async () => {
    const whole = await createImageBitmap(file)
    const { w, h } = sizeOf(whole, width)
    const canvas = new OffscreenCanvas(w, h)
    const context = canvas.getContext('2d')!
    // JPEG has no see-through ground.
    context.fillStyle = '#fff'
    context.fillRect(0, 0, w, h)
    context.drawImage(whole, 0, 0, w, h)
    whole.close()
    return new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.82 })).arrayBuffer())
  })
  let text = ''
  for (let at = 0; at < small.length; at += 0x8000) text += String.fromCharCode(...small.subarray(at, at + 0x8000))
  return btoa(text)
}
