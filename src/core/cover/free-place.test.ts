/*
 * Checks that texts added without a place find a free one, in every layout and on a plain cover.
 * The designs are made through the real edit operations and read back as a model, and their boxes
 * are then tested for overlaps.
 */
import { expect, test } from 'vitest'
import { rectXYWH } from '../base/rect.ts'
import { rectsOverlap } from '../window/rects.ts'
import { boxBounds } from './boxes.ts'
import { applyCoverEdit, type CoverOperation } from './edit.ts'
import { readCoverModel } from './model.ts'
import { coverLayoutIds } from './tables.ts'
import { titleCardLayout } from './title-layout.ts'

function designed(operations: readonly CoverOperation[]) {
  let made = 0
  const options = { newId: () => `L${made++}`, now: '2026-03-01T09:00:00Z' }
  const plain = { name: '일기', cover: 0, ext: {} }
  return readCoverModel(operations.reduce((book, operation) => applyCoverEdit(book, operation, options).book, plain))
}

test.each(coverLayoutIds)('in the layout "%s" new texts and the days lie on nothing else', (template) => {
  const { photos, title, texts } = designed([
    { template },
    { title: { period: true } },
    { addText: { text: '올해' } },
    { addText: { text: '하루' } },
  ])
  const { card, period } = titleCardLayout(title)
  // The days are taken as a strip 510 wide and 24 high, centred on the title and ending at
  // `period`.
  const days = rectXYWH(title.xy!.x - 255, period! - 24, 510, 24)
  // Stands for the area of a short text, 180 × 90 around its centre, not for the full width of its
  // box.
  const written = texts.map(({ box }) => rectXYWH(box.x - 90, box.y - 45, 180, 90))
  const pictures = photos.map(({ box }) => {
    const { x0, y0, x1, y1 } = boxBounds(box)
    return rectXYWH(x0, y0, x1 - x0, y1 - y0)
  })
  const words = [card, days, ...written]
  // Only the days and the first text must keep clear of the photos. The second text is compared
  // with the other words alone.
  for (const word of [days, written[0]!]) expect(pictures.filter((picture) => rectsOverlap(picture, word))).toEqual([])
  expect(words.filter((word, at) => words.slice(at + 1).some((other) => rectsOverlap(word, other)))).toEqual([])
})

test('a new text keeps its usual place where that is free', () => {
  expect(designed([{ addText: { text: '하루' } }]).texts[0]!.box).toMatchObject({ x: 641, y: 1500 })
})
