// A planner's cover, standard or freely designed. It only reads what it is given.
import type { ReactNode } from 'react'
import { coverDesignOf } from '../../../core/cover/design.ts'
import { type CoverBook, readCoverModel } from '../../../core/cover/model.ts'
import { coverPhotoOf } from '../../../core/cover/photo.ts'
import type { CoverFaceKind } from '../../../core/cover/places.ts'
import { useCoverEditor } from '../../../store/cover-editor/state.ts'
import { onFirstNeed } from '../../../ui/first-need.tsx'
import { StandardCoverFace } from '../../front/standard-cover.tsx'
import { useFontsVersion } from '../../text/canvas-measurers.ts'

export interface CoverFaceProps {
  readonly kind: CoverFaceKind
  readonly book: CoverBook
  readonly years?: string | undefined
  /** Shown unless the design leaves it out. */
  readonly period?: string | undefined
  readonly printing?: boolean
  /** Whether the material shows; it does unless the cover is printed. */
  readonly grain?: boolean
  /** Marks the planner's own cover, on which things can be stuck. */
  readonly paper?: boolean
  /** On the editor's stage it follows what is being dragged and written. */
  readonly editing?: boolean
  /** Draws the photo slots that have no picture yet. */
  readonly showEmpty?: boolean
  /** Its pads and stickers, for the face that `itemFaceOf` names. */
  readonly children?: ReactNode
}

export const FreeCoverFace = onFirstNeed<CoverFaceProps>(async () => (await import('./free-face.tsx')).FreeFace)

export function CoverFace(props: CoverFaceProps) {
  const { kind, book, years, period, printing = false, grain = !printing, paper, editing, children } = props
  // The name is fitted anew when its font has come.
  useFontsVersion()
  const titleInHand = useCoverEditor(({ view, writing }) => editing && (view.layer ?? writing?.layer)?.kind === 'title')
  if (titleInHand || readCoverModel(book).mode === 'free') return <FreeCoverFace {...props} />
  const { art, title } = coverDesignOf(book)
  return (
    <StandardCoverFace
      {...{ kind, years, period, art, title, printing, grain, paper }}
      name={book.name}
      concept={book.cover}
      photo={coverPhotoOf(book)}
    >
      {children}
    </StandardCoverFace>
  )
}

/** A free design stays upright on a landscape cover, and so do the things stuck on it. */
export const itemFaceOf = (book: CoverBook, kind: CoverFaceKind): CoverFaceKind =>
  readCoverModel(book).mode === 'free' ? 'daily' : kind
