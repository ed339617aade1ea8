// The address under which a picture of a cover is drawn.
import { useLayoutEffect, useState } from 'react'
import { remembered } from '../../../core/base/produce.ts'
import type { CoverImage } from '../../../core/cover/images.ts'
import { imageDataUrl, type StoredImage } from '../../../core/images/stored.ts'
import { holdPicturesFor } from '../../../ui/first-need.tsx'

const storedSource = remembered((image: StoredImage) => imageDataUrl(image))
let builtIn: string | undefined

/** The program's own picture comes as data too: the picture of a turning page cannot fetch a file. */
export async function imageSource(image: CoverImage): Promise<string> {
  if ('b64' in image) return storedSource(image)
  return (builtIn ??= (await import('../../../../assets/partner-cover.jpg?inline')).default)
}

export function useImageSource(image: CoverImage | null): string | undefined {
  const [, setLoaded] = useState<string>()
  const source = image === null ? undefined : 'b64' in image ? storedSource(image) : builtIn
  useLayoutEffect(() => {
    if (image && !source)
      holdPicturesFor(imageSource(image).then(setLoaded, (error: unknown) => console.error('[cover]', error)))
  }, [image, source])
  return source
}
