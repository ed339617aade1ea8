// Designed covers for scenes, tests and measuring.
import { produce } from '../../core/base/produce.ts'
import { applyCoverEdit, type CoverOperation, type NewImage } from '../../core/cover/edit.ts'
import type { CoverBook } from '../../core/cover/model.ts'
import { coverDecoLoc } from '../../core/cover/places.ts'
import { addDeco } from '../../core/pads/records.ts'
import type { PlannerDraft } from '../../core/records/types.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { SAMPLE_PHOTOS, samplePicture } from '../../ui/images/sample-photos.ts'

/**
 * A fixed time, so that the same operations don't give records that differ from run to run.
 */
const now = '2026-03-01T09:00:00Z'
const images = new Map<number, NewImage>()

export function sampleImage(n: number): NewImage {
  // Numbers past the last photo begin again: with `n` equal to the count of photos, `at` is 0 and
  // the first picture comes back. The id is built from `at` as well, so both calls return the same
  // object.
  const at = n % SAMPLE_PHOTOS.length
  if (!images.has(at)) images.set(at, { ...samplePicture(SAMPLE_PHOTOS[at]!), id: String(at).repeat(27) })
  return images.get(at)!
}

/** Its layers are called L0, L1 and so on. */
export function designedCover(operations: readonly CoverOperation[], cover = 4): CoverBook {
  // The count belongs to one call, so each cover starts again at L0, and layers of two covers can
  // share an id.
  let made = 0
  const options = { newId: () => `L${made++}`, now }
  const plain: CoverBook = { name: currentLanguage() === 'ko' ? '내 플래너' : 'My Planner', cover, ext: {} }
  return operations.reduce((book, operation) => applyCoverEdit(book, operation, options).book, plain)
}

/**
 * A sticker's id comes from its place in the list, so a second call on the same book would use S0
 * again. `x` and `y` become the location, while `z` is stored beside it. The cast keeps the
 * compiler from checking that `addDeco` gets by with the fields of a cover book.
 */
export function withStickers(book: CoverBook, places: readonly { x: number; y: number; z: number }[]): CoverBook {
  return produce(book, (draft) =>
    places.forEach(({ z, ...at }, n) =>
      addDeco(draft as unknown as PlannerDraft, 'deco-2026-03', `S${n}`, {
        loc: coverDecoLoc(at),
        k: 'base/star',
        t: now,
        z,
      }),
    ),
  )
}

/** Four photos on kraft paper, with a vertical title and a text beside them, and a sticker that looks out from behind. */
export function sampleCover(): CoverBook {
  const text = currentLanguage() === 'ko' ? '올해의 다짐\n하루 한 장' : 'This year:\none page a day'
  // Each step works on the result of the one before, so the four photos are already there when the
  // template is applied.
  const book = designedCover([
    ...[0, 1, 2, 3].map((n) => ({ addPhoto: { image: sampleImage(n) } })),
    { template: 'strip' },
    { setBg: { kind: 'tex', tx: 'kraft', c: null } },
    { title: { col: 'FCFBF7', card: 'none' } },
    { addText: { text, font: 'cute', fs: 88, card: 'tape', at: { x: 960, y: 1690 } } },
  ])
  return withStickers(book, [{ x: 690, y: 604, z: -1001 }])
}
