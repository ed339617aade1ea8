// A whole cover that is only looked at, at any size, with what is stuck on it.
import { type ReactNode, useMemo } from 'react'
import { coverDecorations } from '../../../core/cover/design.ts'
import type { CoverFaceKind } from '../../../core/cover/places.ts'
import { PAPER_INK, paletteColour } from '../../../core/page/colours.ts'
import { PAGE_DESIGN_SIZE } from '../../../core/page/sizes.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { PaperViewContext, plainPaper } from '../../frame/page-context.ts'
import { PaperHoles } from '../../frame/paper-sheet.tsx'
import type { CoverStillItemsProps } from '../../pads/cover/cover-item.tsx'
import { CoverFace, type CoverFaceProps, itemFaceOf } from './cover-face.tsx'

/**
 * The module with the items is named here only in a dynamic import and in a type import, so a
 * cover without decorations gives this file no reason to load it. The last argument is that test:
 * an empty list is no need.
 */
const StillItems = onFirstNeed<CoverStillItemsProps>(
  async () => (await import('../../pads/cover/cover-item.tsx')).CoverStillItems,
  ({ items }) => items.length > 0,
)

/**
 * The kind becomes optional, the children are filled in below, and a caller cannot pass a paper or
 * an editing state.
 */
type CoverMiniatureProps = Omit<CoverFaceProps, 'kind' | 'children' | 'paper' | 'editing'> & {
  readonly kind?: CoverFaceKind
  /** Pixels. */
  readonly width: number
}

export function CoverMiniature({ kind = 'daily', width, grain = false, ...face }: CoverMiniatureProps) {
  // The book is read from the rest and not taken out of it, because the spread below must still
  // hand it to the face.
  const { book } = face
  return (
    <ScaledCover kind={kind} scale={width / PAGE_DESIGN_SIZE[kind].width}>
      <CoverFace kind={kind} grain={grain} {...face}>
        <StillItems
          items={coverDecorations(book)}
          kind={itemFaceOf(book, kind)}
          accent={paletteColour(book.cover).accent}
        />
      </CoverFace>
    </ScaledCover>
  )
}

/** A sheet whose content is in the units of a cover. The grain learns the scale, and so keeps its size. */
export function ScaledCover({ kind, scale, children }: { kind: CoverFaceKind; scale: number; children: ReactNode }) {
  const { width, height } = PAGE_DESIGN_SIZE[kind]
  // A fresh object at each render would make every reader of the context render again. Here only
  // another scale makes a new one.
  const view = useMemo(() => ({ ...plainPaper, mode: 'still' as const, scale }), [scale])
  // A CSS scale changes the picture but not the room it takes in the layout. So the outer box has
  // the scaled size and cuts off the overflow, while the inner one keeps the design size and
  // shrinks from its top left corner. At scale 0.25, a design width of 600 takes 150 pixels.
  const sheet = { width: width * scale, height: height * scale, background: PAPER_INK.paper }
  return (
    <div aria-hidden style={{ ...sheet, position: 'relative', flex: 'none', overflow: 'hidden', textAlign: 'start' }}>
      <div style={{ position: 'absolute', width, height, scale, transformOrigin: '0 0' }}>
        <PaperViewContext value={view}>
          <PaperHoles kind={kind} />
          {children}
        </PaperViewContext>
      </div>
    </div>
  )
}
