// What the roots of both touch forms share: the planner window's shell and lock around the form's own paper and bars.
import { type ComponentType, type ReactNode, useLayoutEffect, useMemo } from 'react'
import { usePlannerPicker } from '../../book/shelf/planner-picker.ts'
import { StageCornerContext } from '../../paper/cover/editor/stage/corner.ts'
import { PaperViewContext, type PaperView } from '../../paper/frame/page-context.ts'
import { onFirstNeed } from '../../ui/first-need.tsx'
import { MainView } from '../main/main-view.tsx'
import { touchOverlays } from './overlays.ts'
import { startTouchChrome } from './touch-chrome.ts'
import { TouchHome } from './touch-home.tsx'
import './touch-root.css'

interface TouchMainViewProps {
  /** The form's paper and bars; they are drawn once the library is read, and take no input behind the lock. */
  readonly children: ReactNode
  /** Rows for the shell beside those that both forms have. */
  readonly overlays?: Readonly<Record<string, ComponentType>>
}

/** The rings are drawn whole over the paper. */
const livePaper: PaperView = { mode: 'live', side: 'recto', scale: 1, strands: 'off', nowLine: true }

const CoverPreview3d = onFirstNeed<{ bookId: string }>(
  async () => (await import('../../book/book3d/cover-preview.tsx')).CoverPreview3d,
)

const coverPreview = (bookId: string) => <CoverPreview3d bookId={bookId} />

export function TouchMainView({ children, overlays }: TouchMainViewProps) {
  useLayoutEffect(startTouchChrome, [])
  const atHome = usePlannerPicker((picker) => picker.open)
  const allOverlays = useMemo(() => ({ ...touchOverlays, ...overlays }), [overlays])
  return (
    <StageCornerContext value={coverPreview}>
      <MainView overlays={allOverlays}>
        <PaperViewContext value={livePaper}>
          <div className="touch-form" inert={atHome}>
            {children}
          </div>
          {atHome && <TouchHome />}
        </PaperViewContext>
      </MainView>
    </StageCornerContext>
  )
}
