// Decodes one picture. Asked in the view, the browser would copy all its pixels there, which for a plate takes several frames.

addEventListener('message', async ({ data: file }: MessageEvent<Blob>) => {
  const picture = await createImageBitmap(file, { colorSpaceConversion: 'none' }).catch(() => null)
  postMessage(picture, { transfer: picture ? [picture] : [] })
})
