// A planner drawn small with its own cover.

import type { BookEntry } from '../../core/records/types.ts'
import { BookMiniature } from './book-miniature.tsx'
import { useCoverPictures } from './pictures/cache.ts'

interface PlannerMiniatureProps {
  readonly book: BookEntry
  readonly width: number
  readonly ribbon?: boolean
}

export function PlannerMiniature({ book, width, ribbon = false }: PlannerMiniatureProps) {
  // `look` is spread into props of its own and the other pictures go on under their own names.
  // Both spreads stand last, so a prop they hold wins over one set before them.
  const { look, ...pictures } = useCoverPictures(book)
  return <BookMiniature cover={book.cover} width={width} title={book.name} ribbon={ribbon} {...look} {...pictures} />
}
