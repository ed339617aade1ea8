// Fetches the photos of the demo planners from the folder beside the page.
import { DEMO_PHOTO_NAMES, demoPhotoRecords, type DemoPhotos } from '../../core/samples/demos/photos.ts'

/** Never fails: a photo that cannot be had is left out. */
export async function loadDemoPhotos(base: string = location.href): Promise<DemoPhotos> {
  const files = await Promise.all(DEMO_PHOTO_NAMES.map(async (name) => [name, await bytesOf(name, base)]))
  return demoPhotoRecords(Object.fromEntries(files))
}

async function bytesOf(name: string, base: string): Promise<Uint8Array | undefined> {
  try {
    const answer = await fetch(new URL(`demo-photos/${name}.jpg`, base))
    return answer.ok ? new Uint8Array(await answer.arrayBuffer()) : undefined
  } catch (error) {
    console.warn(`[demo] ${name} not loaded:`, error)
    return undefined
  }
}
