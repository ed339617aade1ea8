// A page of the planner window, and beside it the same page as a picture with its fonts inside.
import { useEffect, useMemo, useRef, useState } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { PageFrameContext } from '../../paper/frame/page-context.ts'
import { renderPagePicture } from '../../paper/picture/page-picture.ts'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import { SamplePage } from './page-scene.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

/**
 * The width holds two halves of 639: the live page on the left and its picture on the right.
 */
export const scenes = drawnBy(PictureScene, [
  { name: 'page_picture', width: 1278, height: 1000, kind: 'daily', data: 'sample' },
])

function PictureScene({ scene }: { scene: SnapScene }) {
  const { height } = scene
  const width = scene.width / 2
  // Memoised so that the context value stays the same object when `drawn` changes; a new one would
  // render its readers again.
  const room = useMemo(() => ({ x: 0, y: 0, width, height }), [width, height])
  const picture = useRef<HTMLCanvasElement>(null)
  const [drawn, setDrawn] = useState(false)
  useEffect(() => {
    void (async () => {
      // The fonts come first, since text drawn before they arrive would be measured and painted in
      // a fallback.
      await waitPaperFonts()
      const page = document.querySelector<HTMLElement>('[data-page-kind]')!
      // The canvas is drawn in device pixels but shown in CSS pixels: at a ratio of 2, a width of
      // 639 gives 1278.
      const [pixelWidth, pixelHeight] = [width * devicePixelRatio, height * devicePixelRatio]
      const size = { width, height, pixelWidth, pixelHeight }
      const result = await renderPagePicture(page, size, { canvas: picture.current! })
      // After a failure `drawn` stays false, so the scene never reports itself ready.
      if (result.ok) setDrawn(true)
      else console.error(result.error)
    })()
  }, [width, height])
  useSnapReady(drawn)
  return (
    <>
      <PageFrameContext value={room}>
        <SamplePage scene={scene} />
      </PageFrameContext>
      <canvas ref={picture} style={{ position: 'fixed', left: width, top: 0, width, height }} />
    </>
  )
}
