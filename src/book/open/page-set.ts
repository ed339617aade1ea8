// The pages that an open book has in its document: those that lie open, those of a turn, and those laid out ahead of one.

import { type BookPage, FILLER_LEAF, leafKey } from '../../core/page-plan/book-layout.ts'

export type PageRole = 'live' | 'turn' | 'warm'

export interface LaidOutPage extends BookPage {
  /** By what it shows: a page that is being written on stays the same when its leaf gets another number. */
  readonly key: string
  readonly role: PageRole
}

/** In the order of the book, which never changes between two pages: moving one in the document would take its focus away. */
export function pageSet(pages: Readonly<Record<PageRole, readonly BookPage[]>>): LaidOutPage[] {
  const set = new Map<string, LaidOutPage>()
  for (const role of ['live', 'turn', 'warm'] as const)
    for (const page of pages[role]) {
      const name = page.memo ? JSON.stringify(page.memo) : page.P === FILLER_LEAF ? 'filler' : leafKey(page.leaf)
      // In the memo view a leaf may be wanted on both sides.
      const key = (set.get(name)?.side ?? page.side) === page.side ? name : `${name} ${page.side}`
      if (!set.has(key)) set.set(key, { ...page, key, role })
    }
  return [...set.values()].toSorted((a, b) => a.P - b.P)
}
