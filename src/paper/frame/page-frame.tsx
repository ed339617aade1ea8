// One page in its place: fitted into the room that the view gives, on its sheet, under the strands of the binding.

import { useContext, useMemo, useSyncExternalStore, type CSSProperties, type ReactNode } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import { type HandFontId, handFontOf } from '../../core/lettering/hand-fonts.ts'
import { fitPageRect, PAGE_DESIGN_SIZE } from '../../core/page/sizes.ts'
import type { PageKind } from '../../core/records/types.ts'
import { releasePressedButton } from '../../ui/input/press.ts'
import { PageFrameContext, PaperViewContext, usePaperView, type PageRoom } from './page-context.ts'
import { PaperSheet } from './paper-sheet.tsx'
import { PaperStrands, usePixelRatio } from './rings.tsx'

export interface PageFrameProps {
  readonly kind: PageKind
  readonly children?: ReactNode
  /** Without paper only the face is drawn. */
  readonly paper?: boolean
  /** A fixed scale in place of the largest that fits. */
  readonly scale?: number
  readonly style?: CSSProperties
  /** The key of the position that the page shows. */
  readonly pos?: string
  /** For what takes its handwriting from a style sheet, and for the fonts of the page's picture. */
  readonly hand?: HandFontId
}

export function PageFrame({ kind, children, paper = true, scale, style, pos, hand }: PageFrameProps) {
  const view = usePaperView()
  const { room, ...place } = usePagePlace(kind, scale)
  const u = place.scale
  const shownScale = scale ?? (room.screenU && Number.isFinite(room.screenU) && room.screenU > 0 ? room.screenU : u)
  const inside = useMemo(() => ({ ...view, scale: shownScale }), [view, shownScale])

  const page = PAGE_DESIGN_SIZE[kind]

  return (
    <PaperViewContext value={inside}>
      <div className="qm-page-layer" style={{ position: 'fixed', inset: 0, overflow: 'hidden', ...style }}>
        <div
          data-page-kind={kind}
          data-page-pos={pos}
          data-hand={hand}
          onClickCapture={releasePressedButton}
          onContextMenuCapture={releasePressedButton}
          style={{
            position: 'absolute',
            left: place.x,
            top: place.y,
            width: page.width,
            height: page.height,
            transform: `scale(${place.width / page.width}, ${place.height / page.height})`,
            transformOrigin: '0 0',
            ...(hand && { '--font-hand': handFontOf(hand).stack }),
          }}
        >
          {paper && <PaperSheet kind={kind} printing={view.mode === 'print'} />}
          {children}
        </div>
        {paper && <PaperStrands kind={kind} u={u} left={place.x} top={place.y} />}
      </div>
    </PaperViewContext>
  )
}

/** Where a page of the kind lies in the room that the view gives, in screen pixels. */
export function usePagePlace(
  kind: PageKind,
  scale?: number,
): ReturnType<typeof fitPageRect> & { readonly room: PageRoom } {
  const given = useContext(PageFrameContext)
  // A page with a room of its own is not drawn anew at each step of a window that changes its size.
  const window = useWindowRoom(given === null)
  const ratio = usePixelRatio()
  const room: PageRoom = given ?? window
  return useMemo(() => {
    const { x, y, width, height, exact } = room
    if (exact) return { x, y, width, height, scale: width / PAGE_DESIGN_SIZE[kind].width, room }
    return { ...fitPageRect(kind, room, ratio, scale ?? room.u), room }
  }, [kind, room, ratio, scale])
}

/** The inner size of the window as a room for pages. */
export function useWindowRoom(needed = true): Rect {
  const size = useSyncExternalStore(watchWindowSize, () => (needed ? `${window.innerWidth}x${window.innerHeight}` : ''))
  return useMemo(() => {
    const [width = 0, height = 0] = size.split('x').map(Number)
    return { x: 0, y: 0, width, height }
  }, [size])
}

function watchWindowSize(changed: () => void): () => void {
  window.addEventListener('resize', changed)
  return () => window.removeEventListener('resize', changed)
}
