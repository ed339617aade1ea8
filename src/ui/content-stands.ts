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

/**
 * Ends when what the page shows by now is on the screen. A slow computer begins further frames long before that; only of words and
 * pictures does the browser tell when they are seen, so a letter is written behind the page.
 */
export function nowOnScreen(): Promise<void> {
  const letter = document.createElement('div')
  letter.style.cssText = 'position: fixed; top: 0; left: 0; z-index: -1; font-size: 4px; color: #fcfbf7'
  letter.ariaHidden = 'true'
  letter.textContent = '.'
  letter.setAttribute('elementtiming', 'seen')
  return new Promise((seen) => {
    const observer = new PerformanceObserver((list) => {
      if (!list.getEntries().some((entry) => (entry as { element?: Element }).element === letter)) return
      observer.disconnect()
      letter.remove()
      seen()
    })
    observer.observe({ type: 'element' })
    document.body.append(letter)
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
