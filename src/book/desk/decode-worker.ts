// Decodes one picture. Asked in the view, the browser would copy all its pixels there, which for a plate takes several frames.

export interface DecodeWish {
  readonly file: Blob
  /** The longest side of the answer, in pixels. */
  readonly most: number
}

addEventListener('message', async ({ data }: MessageEvent<DecodeWish>) => {
  const picture = await decode(data).catch(() => null)
  postMessage(picture, { transfer: picture ? [picture] : [] })
})

async function decode({ file, most }: DecodeWish): Promise<ImageBitmap> {
  const picture = await createImageBitmap(file, { colorSpaceConversion: 'none' })
  const shrink = most / Math.max(picture.width, picture.height)
  if (shrink >= 1) return picture
  const [resizeWidth, resizeHeight] = [picture.width, picture.height].map((side) =>
    Math.max(2, Math.round(side * shrink)),
  )
  const small = await createImageBitmap(picture, { resizeWidth, resizeHeight, resizeQuality: 'medium' })
  picture.close()
  return small
}
