// Draws the real pages, as still paper, into the elements that the queue hands to the cells.

import { memo, useEffect, useState } from 'react'
import { createPortal, flushSync } from 'react-dom'
import { PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import { PageFrameContext, PaperViewContext, type PaperView, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { Boundary } from '../../ui/boundary.tsx'
import { type GalleryThumbQueue, type Thumb, THUMB_WIDTH } from './thumb-queue.ts'

/**
 * Each thumb in the queue's latest list becomes a small page, drawn through a portal into the
 * element that the thumb carries. The React tree, with its context for still paper, stays here
 * while the pictures sit wherever those elements are. A new list from the queue replaces the
 * state, and the thumb's id as key keeps a page mounted as long as its thumb stays in the list.
 */
const still: PaperView = { ...plainPaper, mode: 'still' }

export const ThumbHost = memo(function ThumbHost({ queue }: { queue: GalleryThumbQueue }) {
  const [thumbs, setThumbs] = useState<readonly Thumb[]>([])
  // flushSync commits the portals before the callback returns, so the pages are already in their
  // elements when the queue goes on. What bind returns is the cleanup of the effect, run on
  // unmount or before another queue is bound.
  useEffect(() => queue.bind((list) => flushSync(() => setThumbs(list))), [queue])
  return (
    <PaperViewContext value={still}>
      {thumbs.map((thumb) => (
        <SmallPage key={thumb.id} thumb={thumb} />
      ))}
    </PaperViewContext>
  )
})

const SmallPage = memo(function SmallPage({ thumb: { id, position, element } }: { thumb: Thumb }) {
  const { width, height } = PAGE_DESIGN_SIZE[position.kind]
  // One factor for both directions keeps the proportions: if a page were 800 wide and a thumb 200,
  // u would be 0.25 and a height of 1000 would become 250.
  const u = THUMB_WIDTH / width
  return createPortal(
    <Boundary name={`small page ${id}`}>
      <PageFrameContext value={{ x: 0, y: 0, width: THUMB_WIDTH, height: height * u, u }}>
        <PageFace {...position} interactive={false} />
      </PageFrameContext>
    </Boundary>,
    element,
  )
})
