// The moment in which the first page of a start is whole on the screen.
import { contentStands, frameIsSeen } from '../../ui/content-stands.ts'

let tellMounted = () => {}

export const pageStands: Promise<void> = new Promise<void>((done) => (tellMounted = done)).then(async () => {
  await contentStands()
  performance.mark('the page stands')
})

/** A page without a word of its own is never told of. */
const PAINTED_WITHIN_MS = 500

/** Frames may go on while the browser still prepares its first drawing. What it tells of here is on the screen. */
function pageIsPainted(): Promise<void> {
  return new Promise((done) => {
    const observer = new PerformanceObserver((list) => {
      const painted = list.getEntries() as LargestContentfulPaint[]
      if (painted.some(({ element }) => element?.closest('main'))) finish()
    })
    function finish() {
      observer.disconnect()
      done()
    }
    observer.observe({ type: 'largest-contentful-paint', buffered: true })
    setTimeout(finish, PAINTED_WITHIN_MS)
  })
}

/** Also where the display takes long to show what was drawn. */
export const pageIsSeen: Promise<void> = pageStands.then(async () => {
  await Promise.all([frameIsSeen(), pageIsPainted()])
})

export const pageIsMounted = (): void => tellMounted()
