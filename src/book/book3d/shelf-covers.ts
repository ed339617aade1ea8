// The cover pictures of the 3D shelf, made one by one in idle moments and kept until something that shows on them changes.
import type { CoverFaceKind } from '../../core/cover/places.ts'
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { setLocalFace } from '../../paper/cover/pictures/cache.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { blobOf, releaseCanvas } from '../desk/canvas.ts'
import { nextIdle } from '../desk/idle.ts'
import { paintedCanvas } from './canvases.ts'
import { coverPictureKey } from './cover-key.ts'
import { captureCoverPicture, PLAIN_COVER_EDGE, weeklyCoverPicture } from './cover-pictures.tsx'

/**
 * Only upright covers are asked for at this size; lying ones take none. It is not the exact width:
 * for 320 the test gets a canvas of 325 by 501.
 */
export const SHELF_COVER_PX = 320

export interface ShelfCover {
  readonly key: string
  readonly kind: CoverFaceKind
  readonly canvas: HTMLCanvasElement | null
  readonly edge: string
}

export interface ShelfCoverOwner {
  kindOf(id: string): CoverFaceKind
  /** Before the picture that it replaces is emptied. */
  onCover(id: string, cover: ShelfCover): void
}

/**
 * An entry's cheap state is held against `checked` first; only if it differs is the planner read,
 * and only a new full key leads to a new picture. The canvases in `covers` belong to this class,
 * which empties them when they are replaced or at the end.
 */
export class ShelfCovers {
  readonly covers = new Map<string, ShelfCover>()
  /** What each cover was last checked against. A planner's file is read again only once it was written. */
  private readonly checked = new Map<string, string>()
  private books: readonly BookEntry[] = []
  private pass: Promise<void> | null = null
  private again = false
  private readonly stopWatching: () => void
  private readonly owner: ShelfCoverOwner

  constructor(owner: ShelfCoverOwner) {
    this.owner = owner
    const stops = [
      plannerStore.subscribeBookWritten((id) => this.changed(id)),
      plannerStore.subscribe(({ data, dataOf }, before) => {
        // `ext` is compared by identity. The pass that follows walks the whole list, so the
        // planner that was open before is remade too if its kind has gone from weekly to daily.
        if (dataOf && (data.ext !== before.data.ext || dataOf !== before.dataOf)) this.changed(dataOf)
      }),
    ]
    this.stopWatching = () => stops.forEach((stop) => stop())
  }

  /** One pass at a time; one that is asked for meanwhile follows it. */
  draw(books: readonly BookEntry[]): Promise<void> {
    this.books = books
    this.again = true
    return (this.pass ??= this.drawAll().finally(() => (this.pass = null)))
  }

  /** What is made stays. */
  pause(): void {
    // With an empty list `wants` is false for each entry: a running pass skips what is left and
    // releases the picture in hand, and `changed` starts nothing.
    this.books = []
  }

  dispose(): void {
    this.pause()
    this.stopWatching()
    for (const { canvas } of this.covers.values()) if (canvas) releaseCanvas(canvas)
    this.covers.clear()
  }

  private changed(id: string): void {
    this.checked.delete(id.toUpperCase())
    if (this.books.length > 0) void this.draw(this.books)
  }

  private async drawAll(): Promise<void> {
    while (this.again) {
      this.again = false
      for (const entry of this.books) if (this.wants(entry)) await this.drawOne(entry)
    }
  }

  private wants({ id }: BookEntry): boolean {
    return this.books.some((entry) => entry.id === id)
  }

  private async drawOne(entry: BookEntry): Promise<void> {
    const kind = this.owner.kindOf(entry.id)
    const [name, state] = [entry.id.toUpperCase(), `${coverPictureKey(entry, { ext: {} })}:${kind}`]
    if (this.checked.get(name) === state) return
    // Set before the reading starts. A `changed` that arrives meanwhile deletes it again, so the
    // next round reads the file once more.
    this.checked.set(name, state)
    const data = await plannerStore.peekBook(entry.id).catch(() => null)
    const cover = await this.coverOf(entry, data, kind)
    if (!this.wants(entry)) {
      // Otherwise the book would count as checked when it comes back, though this cover was thrown
      // away.
      this.checked.delete(name)
      if (cover?.canvas) releaseCanvas(cover.canvas)
    } else if (cover) this.put(entry.id, cover)
  }

  /** Null where the cover that is there still holds. */
  private async coverOf(entry: BookEntry, data: PlannerData | null, kind: CoverFaceKind): Promise<ShelfCover | null> {
    const known = this.covers.get(entry.id)
    if (!data) return known ? null : { key: 'none', kind: 'daily', canvas: null, edge: PLAIN_COVER_EDGE }
    const key = `${coverPictureKey(entry, data)}:${kind}`
    if (known?.key === key) return null
    await nextIdle(300)
    const picture = await (kind === 'weekly'
      ? weeklyCoverPicture(entry, data)
      : captureCoverPicture(entry, data, SHELF_COVER_PX))
    // A picture that came out as null is kept under its key as well, so it is not tried again
    // until the key changes.
    return { key, kind, canvas: picture?.canvas ?? null, edge: picture?.edge ?? PLAIN_COVER_EDGE }
  }

  private put(id: string, cover: ShelfCover): void {
    const before = this.covers.get(id)?.canvas
    this.covers.set(id, cover)
    this.owner.onCover(id, cover)
    if (before) releaseCanvas(before)
    if (cover.kind === 'daily' && cover.canvas) void this.shareFace(id, cover, cover.canvas)
  }

  /** The small flat books get the same face, without the strip. */
  private async shareFace(id: string, cover: ShelfCover, picture: HTMLCanvasElement): Promise<void> {
    // Leaves out the strip at the right: of 325 columns 319.9 remain, rounded to 320, and the face
    // is drawn at half that, 160 wide.
    const width = Math.round((picture.width * 63) / 64)
    const face = paintedCanvas(width / 2, picture.height / 2, (surface, half) =>
      surface.drawImage(picture, 0, 0, width, picture.height, 0, 0, half.width, half.height),
    )
    const blob = await blobOf(face, 'image/webp', 0.9)
    releaseCanvas(face)
    // The cover may have been replaced or cleared during the encoding. Comparing the object itself
    // keeps a late face from covering a newer one, and no URL is made for it.
    if (blob && this.covers.get(id) === cover) setLocalFace(id, URL.createObjectURL(blob))
  }
}
