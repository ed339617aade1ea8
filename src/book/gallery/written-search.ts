// Runs a search of the gallery so that no key waits for a planner of many years: what is in view comes at once, the rest in slices.
// Hits are only added beneath those that are there, so nothing moves under the eye or the pointer.

import type { Steps } from '../../core/desk/steps.ts'
import { entryFits, type GalleryEntry, type GalleryFilter } from '../../core/gallery/entries.ts'
import { HIT_LIMIT, type SearchHit, type SearchResult, searchWrittenText } from '../../core/gallery/search.ts'
import { slicer } from '../../store/slices.ts'
import type { GalleryContents } from './contents.ts'

export interface ShownSearch {
  readonly hits: readonly SearchHit[]
  /** Until all pages are counted it is that of the search before, if that can be. */
  readonly total: number | null
}

/** More than a window shows. */
const FIRST_ROWS = 30
/** A key may take this long to find them, rather than show a part of them and the others a moment later. */
const FIRST_MS = 24
/** Half a syllable is seldom found, such as "수ㅎ" on the way to "수학": hits don't come and go with it, also where keys come slowly. */
const HALF_SYLLABLE_MS = 1000
/** Between two syllables an input method empties the field for a moment. */
const EMPTIED_MS = 50

export class WrittenSearch {
  readonly #contents: GalleryContents
  readonly #show: (search: ShownSearch | null) => void
  #steps: Steps<SearchResult> | null = null
  #hits: readonly SearchHit[] = []
  #total: number | null = null
  /** How many hits are shown in one go: rows cost much only when they are drawn for the first time. */
  #rows = FIRST_ROWS

  constructor(contents: GalleryContents, show: (search: ShownSearch | null) => void) {
    this.#contents = contents
    this.#show = show
  }

  /** While a syllable is being composed, a search that finds nothing may be about to find something. */
  find(query: string, filter: GalleryFilter, composing = false): void {
    this.stop()
    void this.#run(query, filter, composing)
  }

  stop(): void {
    this.#steps = null
    this.#hits = []
  }

  /** Also for a key that is faster than the search. */
  hitAt(index: number): SearchHit | undefined {
    while (!this.#hits[index] && this.#steps?.next().done === false);
    return this.#hits[index]
  }

  async #run(query: string, filter: GalleryFilter, composing: boolean): Promise<void> {
    const isEmpty = !query.trim()
    const found = { hits: [] as SearchHit[], total: 0 }
    const { hits } = found
    const keep = (entry: GalleryEntry) => entryFits(entry, filter)
    const steps = searchWrittenText(this.#contents.writtenPages(), query, keep, found)
    this.#steps = steps
    this.#hits = hits
    const slice = slicer()
    const firstEnd = performance.now() + FIRST_MS
    for (let shown = 0, wanted = this.#rows; !steps.next().done;) {
      const isEnough = hits.length >= wanted
      if (!isEnough && !(slice.isUp() && performance.now() >= firstEnd)) continue
      // Once all are shown, the others are only counted.
      if (isEnough) wanted = wanted < HIT_LIMIT ? (this.#rows = Math.min(2 * wanted, HIT_LIMIT)) : Infinity
      if (hits.length > shown) this.#show({ hits: [...hits], total: this.#totalFor(hits) })
      shown = hits.length
      await slice.next()
      if (steps !== this.#steps) return
    }
    if (composing && !hits.length)
      await new Promise((over) => setTimeout(over, isEmpty ? EMPTIED_MS : HALF_SYLLABLE_MS))
    if (steps !== this.#steps) return
    this.#total = isEmpty ? null : found.total
    this.#show(isEmpty ? null : found)
  }

  /** That of the search before is close until all are counted, unless more are in sight already. */
  #totalFor({ length }: readonly SearchHit[]): number | null {
    return this.#total !== null && this.#total >= length ? this.#total : null
  }
}
