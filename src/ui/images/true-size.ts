// How large a picture is, whatever its first bytes say.

/** An image that is loaded and never drawn knows its size without having been decoded. Null for what is no picture. */
export async function truePixels(file: Blob): Promise<number | null> {
  const image = new Image()
  // Without a type it is never taken for a drawing, which would be laid out here and now.
  const address = URL.createObjectURL(file.slice())
  return new Promise<number | null>((answer) => {
    image.onload = () => answer(image.naturalWidth * image.naturalHeight)
    image.onerror = () => answer(null)
    image.src = address
  }).finally(() => URL.revokeObjectURL(address))
}
