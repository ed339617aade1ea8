// The moment in which the first page of a start is whole on the screen.
import { partsLoaded } from '../../ui/first-need.tsx'

let standing: Promise<void> | null = null

/** Ask once the page is in the document. */
export function whenPageStands(): Promise<void> {
  standing ??= (async () => {
    await partsLoaded()
    await document.fonts.ready
    await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
    performance.mark('the page stands')
  })()
  return standing
}
