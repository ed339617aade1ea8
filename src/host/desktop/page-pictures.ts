// Pictures from outside are decoded in a page, whose sandbox holds what a hostile one might do.

/** `run` gives what a script in some page answers, or null. */
export async function shrinkThroughPage(
  run: (script: string) => Promise<unknown>,
  bytes: Uint8Array,
  width: number,
): Promise<Uint8Array | null> {
  const data = Buffer.from(bytes).toString('base64')
  const small = await run(`(${shrinkInPage})(${JSON.stringify(data)}, ${Number(width)})`)
  return typeof small === 'string' ? Buffer.from(small, 'base64') : null
}

/** Stands on its own, without imports: its source runs in the page. */
async function shrinkInPage(data: string, width: number): Promise<string | null> {
  const bytes = Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0))
  const whole = await createImageBitmap(new Blob([bytes]))
  const scale = Math.min(1, width / whole.width)
  const canvas = new OffscreenCanvas(Math.round(whole.width * scale), Math.round(whole.height * scale))
  const context = canvas.getContext('2d')!
  // JPEG has no see-through ground.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(whole, 0, 0, canvas.width, canvas.height)
  const small = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.82 })).arrayBuffer())
  let text = ''
  for (let at = 0; at < small.length; at += 0x8000) text += String.fromCharCode(...small.subarray(at, at + 0x8000))
  return btoa(text)
}
