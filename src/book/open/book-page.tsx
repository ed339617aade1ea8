// One page of the open book in a layer of its own, which a flat turn can swing about the hinge.

import { memo, type ReactNode, useMemo } from 'react'
import type { Rect } from '../../core/base/rect.ts'
import type { PageSide } from '../../core/page/rings.ts'
import { FILLER_LEAF } from '../../core/page-plan/book-layout.ts'
import { isPageLeaf } from '../../core/page-plan/leaves.ts'
import type { BookEntry } from '../../core/records/types.ts'
import { PageFrameContext, PaperViewContext, usePaperView } from '../../paper/frame/page-context.ts'
import { rectStyle } from '../../paper/frame/page-drawing.tsx'
import { PageFace } from '../../paper/page-face.tsx'
import { LeafBinding } from './binding.tsx'
import type { BookBinding } from './book-stage.ts'
import { EndPage } from './end-page.tsx'
import { positionOfLeaf } from './leaf-position.ts'
import type { LaidOutPage } from './page-set.ts'

/**
 * Draws one laid-out page as a layer: a page leaf gets the paper's face, another leaf an end page,
 * and a shade of the same size follows the sheet. SheetPlace wraps either one, telling it through
 * contexts which side and room it has, and adds the book's binding where there is one. Only a page
 * in the live role can be used, fade in or glow.
 */
interface BookPageLayerProps {
  readonly page: LaidOutPage
  readonly planner: BookEntry | undefined
  readonly rect: Rect
  readonly u: number
  readonly binding: BookBinding | null
  readonly lifted: boolean
  readonly fadeIn: boolean
  /** Another number lets it glow anew; 0 not at all. */
  readonly glow: number
}

/**
 * The layer renders again when it is lifted or glows, and the face can skip that while its props
 * are equal. The position is spread into separate props, so a fresh position object alone does not
 * count as a change.
 */
const Face = memo(PageFace)

export function BookPageLayer({ page, planner, rect, u, binding, lifted, fadeIn, glow }: BookPageLayerProps) {
  const { kind, P, leaf, side, role } = page
  // Other roles stay in the document but are inert, which keeps focus and clicks off them. The
  // glow has its number as key, so going from 1 to 2 makes React replace the element.
  const live = role === 'live'
  return (
    <div
      className={`tb-page ${role}${fadeIn && live ? ' memo-fade' : ''}`}
      data-book-p={P}
      data-qm-slot={side}
      data-lifted={lifted ? '' : undefined}
      inert={!live}
    >
      <SheetPlace side={side} rect={rect} binding={binding}>
        {isPageLeaf(leaf) ? (
          <Face {...positionOfLeaf(leaf, kind, planner)} interactive={live} tabs />
        ) : (
          <EndPage kind={kind} leaf={leaf} atEnd={P !== FILLER_LEAF} />
        )}
      </SheetPlace>
      <div className="tb-leaf-shade" style={rectStyle(rect)} />
      {glow > 0 && live && (
        <div
          key={glow}
          className="tb-today-glow"
          style={rectStyle({ ...rect, height: (kind === 'daily' ? 330 : 230) * u })}
        />
      )}
    </div>
  )
}

interface SheetPlaceProps {
  readonly side: PageSide
  readonly rect: Rect
  readonly binding: BookBinding | null
  readonly children: ReactNode
}

/** Puts a sheet on one side of the book, which has its own coil in place of the sheet's rings. */
export function SheetPlace({ side, rect, binding, children }: SheetPlaceProps) {
  const around = usePaperView()
  const unpunched = binding !== null
  // A context compares its value by identity: without the memo, each render here would also render
  // the readers of the view below.
  const view = useMemo(() => ({ ...around, side, strands: 'off' as const, unpunched }), [around, side, unpunched])
  // This holds only while the caller passes the same rect object; an equal copy makes a new room
  // and renders its readers again.
  const room = useMemo(() => ({ ...rect, exact: true }), [rect])
  return (
    <PaperViewContext value={view}>
      <PageFrameContext value={room}>{children}</PageFrameContext>
      {binding && <LeafBinding side={side} rect={rect} binding={binding} />}
    </PaperViewContext>
  )
}
