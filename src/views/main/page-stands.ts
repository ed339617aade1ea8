// The moment in which the first page of a start is whole on the screen.
import { contentStands, frameIsSeen } from '../../ui/content-stands.ts'

let tellMounted = () => {}

export const pageStands: Promise<void> = new Promise<void>((done) => (tellMounted = done)).then(async () => {
  await contentStands()
  performance.mark('the page stands')
})

/** Also where the display takes long to show what was drawn. */
export const pageIsSeen: Promise<void> = pageStands.then(frameIsSeen)

export const pageIsMounted = (): void => tellMounted()
