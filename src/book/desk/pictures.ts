// The decoded pictures of the desk in use.
import { deskAssetUrl } from './assets.ts'
import type { DecodeWish } from './decode-worker.ts'

const pictures = new Map<string, Promise<ImageBitmap>>()

/** A picture that failed is asked for again the next time. */
export function loadDeskPicture(name: string): Promise<ImageBitmap> {
  const known = pictures.get(name)
  if (known) return known
  const loading: Promise<ImageBitmap> = fetchPicture(deskAssetUrl(name)).catch((cause: unknown) => {
    if (pictures.get(name) === loading) pictures.delete(name)
    throw new Error(`desk picture ${name} did not load`, { cause })
  })
  pictures.set(name, loading)
  return loading
}

export async function loadScenePictures(names: readonly string[]): Promise<ReadonlyMap<string, ImageBitmap>> {
  return new Map(await Promise.all(names.map(async (name) => [name, await loadDeskPicture(name)] as const)))
}

/** The others are only forgotten, not closed: a painting that is under way may still hold them. */
export function keepScenePictures(names: readonly string[]): void {
  for (const name of pictures.keys()) if (!names.includes(name)) pictures.delete(name)
}

export async function fetchAsset(address: string): Promise<Response> {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`baked ${address}: ${response.status}`)
  return response
}

/** Decodes beside the view's thread, and makes the picture smaller there if a side is longer than `most` pixels. */
export async function fetchPicture(address: string, most = Infinity): Promise<ImageBitmap> {
  const file = await (await fetchAsset(address)).blob()
  const worker = new Worker(new URL('./decode-worker.ts', import.meta.url), { type: 'module' })
  const picture = await new Promise<ImageBitmap | null>((answer) => {
    worker.onmessage = ({ data }) => answer(data)
    worker.onerror = worker.onmessageerror = () => answer(null)
    worker.postMessage({ file, most } satisfies DecodeWish)
  })
  worker.terminate()
  if (!picture) throw new Error(`baked ${address} could not be decoded`)
  return picture
}
