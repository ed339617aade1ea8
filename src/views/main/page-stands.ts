// The moment in which the first page of a start is whole on the screen.
import { partsLoaded } from '../../ui/first-need.tsx'

/** A window that nobody sees may draw no frames. */
const FRAME_WITHIN_MS = 1000

let tellMounted = () => {}

export const pageStands: Promise<void> = new Promise<void>((done) => (tellMounted = done)).then(async () => {
  await partsLoaded()
  await document.fonts.ready
  await new Promise((drawn) => {
    requestAnimationFrame(() => setTimeout(drawn))
    setTimeout(drawn, FRAME_WITHIN_MS)
  })
  performance.mark('the page stands')
})

export const pageIsMounted = (): void => tellMounted()
