// Waits until pages that were just laid out show all that they have. It needs no frame: a hidden window gets none.
import { arePartsLoading, partsLoaded } from '../../ui/first-need.tsx'
import { waitPaperFonts } from '../text/font-waits.ts'

const nextTick = () => new Promise((done) => setTimeout(done))

export async function pagesDrawn(holder: HTMLElement): Promise<void> {
  // A part that arrives may ask for a font, and a font that arrives has its words measured and drawn anew.
  do {
    await partsLoaded()
    await waitPaperFonts()
    await nextTick()
    await imagesReady(holder)
    await nextTick()
    // Fonts are asked for by the layout.
    holder.getBoundingClientRect()
  } while (arePartsLoading() || document.fonts.status === 'loading')
}

/** Pictures in drawings and styles too. One that is broken holds nothing up. */
export async function imagesReady(holder: HTMLElement): Promise<void> {
  const addresses = new Set([
    ...Array.from(holder.querySelectorAll('image'), (image) => image.href.baseVal),
    ...Array.from(holder.querySelectorAll<HTMLElement>('[style*="url("]')).flatMap(({ style }) =>
      Array.from(`${style.backgroundImage} ${style.maskImage}`.matchAll(/url\("(.*?)"\)/g), ([, address]) => address!),
    ),
  ])
  const images = [
    ...holder.querySelectorAll('img'),
    ...Array.from(addresses, (src) => Object.assign(new Image(), { src })),
  ]
  // Not `decode`, which answers with a frame.
  const loaded = (image: HTMLImageElement) =>
    new Promise((done) => {
      for (const end of ['load', 'error']) image.addEventListener(end, done, { once: true })
    })
  await Promise.all(images.filter((image) => !image.complete).map(loaded))
}
