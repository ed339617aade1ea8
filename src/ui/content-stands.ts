// The moment in which what a window shows first is whole on the screen.
import { partsLoaded } from './first-need.tsx'

/** A window that nobody sees may draw no frames. */
const FRAME_WITHIN_MS = 1000

export async function contentStands(): Promise<void> {
  await partsLoaded()
  await document.fonts.ready
  await new Promise((drawn) => {
    requestAnimationFrame(() => setTimeout(drawn))
    setTimeout(drawn, FRAME_WITHIN_MS)
  })
}

/** Ends when the frame that was drawn last is on the screen: the browser begins no third one before. */
export async function frameIsSeen(): Promise<void> {
  for (let begun = 0; begun < 2; begun++)
    await new Promise((next) => {
      requestAnimationFrame(next)
      setTimeout(next, FRAME_WITHIN_MS)
    })
}
