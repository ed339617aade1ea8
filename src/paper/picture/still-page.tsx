// A page drawn anew where nobody sees it, without what invites to write.
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { PagePosition } from '../../store/nav/position.ts'
import { FailureListener } from '../../ui/boundary.tsx'
import { PaperViewContext, plainPaper } from '../frame/page-context.ts'
import { PageFace } from '../page-face.tsx'
import { pagesDrawn } from './drawn.ts'

const stillPaper = { ...plainPaper, mode: 'still' } as const

/** The page of the window's planner lasts as long as `work`. `scale` is in pixels of the window for each unit. */
export function withStillPage<Result>(
  position: PagePosition,
  scale: number,
  work: (page: HTMLElement) => Promise<Result>,
): Promise<Result> {
  return withStillDrawing(<PageFace {...position} scale={scale} interactive={false} />, (holder) =>
    work(holder.querySelector<HTMLElement>('[data-page-kind]')!),
  )
}

/** The same for anything of paper; `work` gets the element that holds it. */
export async function withStillDrawing<Result>(
  drawing: ReactNode,
  work: (holder: HTMLElement) => Promise<Result>,
): Promise<Result> {
  const holder = document.body.appendChild(document.createElement('div'))
  holder.inert = true
  holder.ariaHidden = 'true'
  holder.style.cssText = 'position: fixed; left: 0; top: 0; width: 0; height: 0; contain: strict'
  const root = createRoot(holder)
  const failures: unknown[] = []
  try {
    flushSync(() =>
      root.render(
        <FailureListener value={(error) => failures.push(error)}>
          <PaperViewContext value={stillPaper}>{drawing}</PaperViewContext>
        </FailureListener>,
      ),
    )
    await pagesDrawn(holder)
    if (failures.length > 0) throw failures[0]
    return await work(holder)
  } finally {
    root.unmount()
    holder.remove()
  }
}
