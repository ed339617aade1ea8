/*
 * Checks where something held by the pointer would land, for each kind of open book, and that new
 * pads find free places on the memo page. `deskOf` turns an entry of `books` into a layout. The
 * table test moves each of `things` to a point with `heldAt`, asks `previewLanding` for the
 * outcome and reduces it to a short string. The last test feeds the places from `freePlaces` back
 * into the layout, one pad at a time.
 */
import { expect, test } from 'vitest'
import { type Point, rectXYWH } from '../../base/rect.ts'
import type { PageView } from '../on-page.ts'
import { type Held, heldAt, heldFromPlanner, previewLanding } from './carry.ts'
import { freePlaces } from './placements.ts'
import type { PadSnapshot, SpreadPage } from './records.ts'
import { layoutDesk } from './screen-layout.ts'
import { drawnPad } from './side-model.ts'
import { deskLoc } from './squares.ts'

const today = '2026-03-05'
const tomorrow = '2026-03-06'
const at = `d:${today}`
const daily: PageView = { kind: 'daily', day: today }
/**
 * Two pages 570 wide with 20 between them make the 1160 that `deskOf` gives as the paper's width
 * for an open spread.
 */
const [verso, recto] = [rectXYWH(0, 0, 570, 900), rectXYWH(590, 0, 570, 900)]
/**
 * Where the paper begins on screen. It is not zero, so a mix-up of page and screen coordinates
 * would change the results.
 */
const corner = { x: 500, y: 50 }

/**
 * `takes` says what the side accepts, null for nothing of its own, and `page` is the key it stands
 * for, left undefined where it has none.
 */
const left = (takes: SpreadPage['takes'], page?: string) => ({ side: 'verso', rect: verso, takes, at: page }) as const
const right = (day: string) => ({ side: 'recto', rect: recto, takes: 'paper', at: `d:${day}` }) as const
/**
 * `satisfies` checks the entries but keeps their names as literal types, so a misspelt book in
 * `landings` fails to compile.
 */
const books = {
  'one day': { page: daily },
  'the cover': { page: { kind: 'cover' } },
  'a page of texts': { page: { kind: 'other' } },
  'two days': { page: { kind: 'dailyBook', days: [today, tomorrow] }, pages: [left('paper', at), right(tomorrow)] },
  'the memo page': { page: daily, memo: { page: daily, verso, recto }, pages: [left(null), right(today)] },
  'the open cover': { page: daily, pages: [left('cover'), right(today)] },
  'an inserted page': { page: daily, pages: [left('paper', 'i:A'), right(today)] },
  'an empty side': { page: daily, pages: [left(null), right(today)] },
} satisfies Record<string, Partial<PadSnapshot>>

/**
 * A book counts as open when its entry has `pages`, which sets both the width of the paper and
 * `pinOnly`. The entry is spread last, so its `page` replaces the daily one.
 */
function deskOf(book: keyof typeof books, pads: Parameters<typeof layoutDesk>[1] = []) {
  const shown: Partial<PadSnapshot> = books[book]
  const isOpen = shown.pages !== undefined
  const snapshot = { bookId: 'B', ready: true, hidden: false, today, page: daily, pads: [], ...shown }
  return layoutDesk(snapshot, pads, {
    paper: rectXYWH(corner.x, corner.y, isOpen ? 1160 : 570, 900),
    visible: rectXYWH(0, 0, 1900, 1000),
    scale: 1,
    corner,
    attachments: [],
    palettes: [],
    pinOnly: isOpen,
    collapsed: false,
  })
}

const look = { sz: 'm', look: 'base/sky', grab: { fx: 0.5, fy: 0.1 } } as const
const sticker = { source: 'sticker', k: 'base/star', side: 40, accent: '' } as const
const beside = drawnPad({ id: 'a', item: { loc: deskLoc('pin', 'l', 30, 0), sz: 'm' } })
/**
 * The order is that of the columns in `landings`. The two stickers differ only in the `id`, which
 * the new one lacks.
 */
const things: Held[] = [
  heldFromPlanner({ source: 'drawer', id: 'new', ...look }),
  heldFromPlanner({ source: 'paper', id: 'a', at, ...look }),
  { source: 'side', pad: beside, grab: { x: 120, y: 120 }, old: null, paperItem: false },
  heldFromPlanner(sticker),
  heldFromPlanner({ ...sticker, id: 'a' }),
]

/**
 * Counted from the paper's corner: 285 is the middle of a page 570 wide, and 875 is the same point
 * on the right page, 590 + 285.
 */
const places = {
  'the left page': { x: 285, y: 300 },
  'its foot': { x: 285, y: 790 },
  'the right page': { x: 875, y: 300 },
}
/**
 * Both lie off the paper, open or not, yet in view: -200 and 1250 become 300 and 1750 on a screen
 * 1900 wide.
 */
const desk = { 'the left': { x: -200, y: 100 }, 'the right': { x: 1250, y: 300 } }
const [none, only] = ['noPaperPads', 'stickerOnlyPaper']
const [onDay, onNext] = [`on ${at}`, `on d:${tomorrow}`]

// A new pad, one from the paper, one from beside it; a new sticker, one from the paper.
const landings: [book: keyof typeof books, place: keyof typeof places | keyof typeof desk, ends: string[]][] = [
  ['one day', 'the left page', [onDay, onDay, onDay, 'on', 'on']],
  ['one day', 'its foot', [onDay, onDay, onDay, 'on', 'on']],
  ['one day', 'the left', ['pin', 'pin', 'pin', only, only]],
  ['one day', 'the right', ['outside', 'outside', 'outside', only, only]],
  ['the cover', 'the left page', ['on cover', none, none, 'on', 'on']],
  ['a page of texts', 'the left page', [none, none, none, 'stickerNoPage', 'stickerNoPage']],
  ['two days', 'the left page', [onDay, onDay, onDay, 'on', 'on']],
  ['two days', 'the right page', [onNext, onNext, onNext, 'on', 'on']],
  ['two days', 'the left', ['pin', 'pin', 'pin', only, only]],
  ['the memo page', 'the left page', [at, at, at, only, only]],
  ['the memo page', 'its foot', [at, at, at, only, only]],
  ['the memo page', 'the right page', [onDay, onDay, onDay, 'on', 'on']],
  ['the open cover', 'the left page', ['on cover', onDay, none, 'on', 'on']],
  ['an inserted page', 'the left page', ['on i:A', onDay, 'on i:A', 'on', 'on']],
  ['an empty side', 'the left page', [none, onDay, none, 'stickerNoPage', 'on']],
]
test.each(landings)('with %s open, on %s', (book, place, ends) => {
  const layout = deskOf(book)
  const point: Point = { ...places, ...desk }[place]
  const found = things.map((thing) => {
    // The pointer is in screen coordinates, so the corner is added: the middle of the left page,
    // 285 and 300, becomes 785 and 350.
    const landing = previewLanding(heldAt(thing, { x: corner.x + point.x, y: corner.y + point.y }), layout)
    // A refusal gives its reason. A landing on paper gives "on" and its key, or a bare "on" when
    // it names none; otherwise the key of the place beside the book is left, which is why the memo
    // page expects the day without "on".
    if (landing.act === 'back') return landing.why
    return landing.act === 'paper' ? ['on', landing.at ?? []].flat().join(' ') : landing.loc?.at
  })
  expect(found).toEqual(ends)
})

test('new pads find the free places of the memo page while it is open, also those that nobody carries there', () => {
  const pads: Parameters<typeof layoutDesk>[1][number][] = []
  for (let n = 0; n < 6; n++) {
    // Each place is sought with the earlier pads already laid out, so the loop has to add a pad
    // before it asks for the next.
    const { loc } = freePlaces(deskOf('the memo page', pads), [{ id: `${n}`, sz: 'm', at }])[0]!
    pads.push({ id: `${n}`, item: { loc, sz: 'm', t: `${n}` } })
  }
  const drawn = deskOf('the memo page', pads).pads
  // Compares each pair once. All pads have the same size, so two overlap only when their corners
  // are less than 236 apart both ways; exactly 236 counts as free.
  const overlaps = drawn.flatMap((a, n) =>
    drawn.slice(n + 1).filter((b) => Math.abs(a.x - b.x) < 236 && Math.abs(a.y - b.y) < 236),
  )
  // The number of pads is checked too, since a pad that was not drawn could not overlap and would
  // go unnoticed.
  expect([drawn.length, overlaps]).toEqual([6, []])
})
