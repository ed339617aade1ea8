// What the roots of both touch forms share: the planner window's shell and lock around the form's own paper and bars.
import { type ComponentType, type ReactNode, useLayoutEffect, useMemo } from 'react'
import { useDeskTiltUi } from '../../book/desk/tilt-ui.ts'
import { StageCornerContext } from '../../paper/cover/editor/stage/corner.ts'
import { PaperViewContext, type PaperView } from '../../paper/frame/page-context.ts'
import { Boundary } from '../../ui/boundary.tsx'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { MainView } from '../main/main-view.tsx'
import { touchOverlays } from './overlays.ts'
import { startTouchChrome } from './touch-chrome.ts'
import './touch-root.css'

interface TouchMainViewProps {
  /** The form's paper and bars; they are drawn once the library is read, and take no input behind the lock. */
  readonly children: ReactNode
  /** Rows for the shell beside those that both forms have. */
  readonly overlays?: Readonly<Record<string, ComponentType>>
}

/** The rings are drawn whole over the paper. */
const livePaper: PaperView = { mode: 'live', side: 'recto', scale: 1, strands: 'off', nowLine: true }

/** The desk's backdrop is made as a pinch begins, which leaves the shelf time to load. */
const DeskShelf = onFirstNeed(
  async () => (await import('../../devices/touch/desk/desk-shelf.tsx')).DeskShelf,
  () => useDeskTiltUi(({ form }) => form !== null),
)

const CoverPreview3d = onFirstNeed<{ bookId: string }>(
  async () => (await import('../../book/book3d/cover-preview.tsx')).CoverPreview3d,
)

const coverPreview = (bookId: string) => <CoverPreview3d bookId={bookId} />

export function TouchMainView({ children, overlays }: TouchMainViewProps) {
  useLayoutEffect(startTouchChrome, [])
  const allOverlays = useMemo(() => ({ ...touchOverlays, ...overlays }), [overlays])
  return (
    <StageCornerContext value={coverPreview}>
      <MainView overlays={allOverlays}>
        <PaperViewContext value={livePaper}>
          <div className="touch-form">
            {children}
            <Boundary name="shelf">
              <DeskShelf />
            </Boundary>
          </div>
        </PaperViewContext>
      </MainView>
    </StageCornerContext>
  )
}
