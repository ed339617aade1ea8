// A stored picture as the source of an image. It is looked at once, however often it is drawn.
import { useLayoutEffect, useReducer } from 'react'
import { remembered } from '../../core/base/produce.ts'
import { imageDataUrl, type StoredImage } from '../../core/images/stored.ts'
import { holdPicturesFor } from '../../ui/first-need.tsx'

interface ShownPicture {
  readonly src: string
  /** Unknown until it has been tried. */
  decodes?: boolean
  tried?: Promise<void>
}

export const shownPicture = remembered((picture: StoredImage): ShownPicture => ({ src: imageDataUrl(picture) }))

/** Null for a picture that is missing or does not decode. */
export function usePictureSource(picture: StoredImage | null): string | null {
  const shown = picture && shownPicture(picture)
  const [, redraw] = useReducer((count: number) => count + 1, 0)
  useLayoutEffect(() => {
    if (!shown || shown.decodes !== undefined) return
    shown.tried ??= tryLoading(shown)
    holdPicturesFor(shown.tried.then(() => shown.decodes || redraw()))
  }, [shown])
  return shown && shown.decodes !== false ? shown.src : null
}

async function tryLoading(shown: ShownPicture): Promise<void> {
  shown.decodes = await new Promise<boolean>((answer) => {
    Object.assign(new Image(), { onload: () => answer(true), onerror: () => answer(false), src: shown.src })
  })
}
