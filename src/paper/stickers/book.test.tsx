/*
 * Checks the sticker book at two depths: the search and the cleaning of the recent row as plain
 * functions, and the drawer with its open sheet in a real browser page. The browser tests click
 * and type as a user would, then read the outcome from the page, the stores and local storage.
 * Those stores outlive a single test, so they are put back around each one.
 */
import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { cleanRecentStickers } from '../../core/stickers/book.ts'
import { searchStickerBook } from '../../core/stickers/search.ts'
import { openSheet, openStickerBookAt, recentStickers, setBookQuery, stickerSize } from '../../store/stickers/book.ts'
import { openPadDrawer, padDrawerStore } from '../pads/drawer/drawer-store.ts'
import { allStickers, found, openPaper, stickerAt, withPaper } from '../pads/testing.tsx'
import { serveStickerBook } from './service.ts'

withPaper()
// The returned function is run by the test runner after the test, so the same reset happens on
// both sides and a failed test leaves nothing for the next.
beforeEach(() => {
  const reset = () => {
    openSheet(null)
    setBookQuery('')
    recentStickers.set([])
    stickerSize.set('normal')
  }
  reset()
  return reset
})

// The second row writes the same word in decomposed Hangul and must find the same stickers. The
// third shows that outer spaces, letter case and a repeated word do not matter. Names are joined
// in the order found, so the order is checked too, and no hits become an empty string.
test.each([
  ['날씨', 'sunny cloudy rain snow'],
  ['날씨'.normalize('NFD'), 'sunny cloudy rain snow'],
  [' SO so', 'plain'],
  ['animal', 'hedgehog cat bear rabbit'],
  ['기출문제', ''],
  ['-', ''],
])('"%s" finds "%s"', (query, names) =>
  expect(
    searchStickerBook(query)
      .map(({ ref }) => ref.replace('base/', ''))
      .join(' '),
  ).toBe(names),
)

// The first three entries are dropped as unsound. `a/0` then comes twice but counts once, so the
// eight places go to `a/0` up to `a/7`. A stored value that is no list gives an empty row.
test('a stored recent row keeps eight sound references, each once', () => {
  const sound = Array.from({ length: 12 }, (_, n) => `a/${n}`)
  expect([cleanRecentStickers(['A/b', 7, '__proto__', 'a/0', ...sound]), cleanRecentStickers({})]).toEqual([
    sound.slice(0, 8),
    [],
  ])
})

// One rain sticker already lies on the page, so two more clicks bring its badge to 3, while sunny
// has 1. The entry with the key `constructor` must not upset the counting. Rain was taken last, so
// it heads the recent row and appears there once.
test('a sticker from a sheet has the chosen size, wears its count and heads the recent row', async () => {
  await openPaper({ stickers: { s: { ...stickerAt(100, 100), k: 'base/rain' }, odd: { k: 'constructor' } } })
  openPadDrawer('deco')
  await userEvent.click(await found('[data-sheet-cover="base-weather"]'))
  await userEvent.click(await found('.sb-popover [role="radio"]:last-child'))
  for (const name of ['rain', 'sunny', 'rain'])
    await userEvent.click(await found(`.sb-popover [data-drawer-item="deco:base/${name}"]`))
  expect(allStickers().filter(({ item }) => item.s === 150)).toHaveLength(3)
  const sheet = document.querySelector('.sb-popover')!.getBoundingClientRect()
  // Two boxes overlap only if they do so on both axes; with strict comparisons, touching edges do
  // not count.
  const hidden = [...document.querySelectorAll('[data-paper-pad]')].filter((sticker) => {
    const { left, right, top, bottom } = sticker.getBoundingClientRect()
    return left < sheet.right && right > sheet.left && top < sheet.bottom && bottom > sheet.top
  })
  expect(hidden).toEqual([])
  expect([...document.querySelectorAll('.sb-badge')].map(({ textContent }) => textContent)).toEqual(['1', '3'])
  expect(localStorage.getItem('quillmoor.stickerBook.recent')).toBe('["base/rain","base/sunny"]')
})

test('Escape empties the search, then closes the sheet, then the drawer', async () => {
  await openPaper()
  // The service has to listen while the book is asked for, since its listener opens the drawer. It
  // can stop straight after.
  const stop = serveStickerBook()
  openStickerBookAt('base-marks')
  stop()
  await userEvent.fill(await found('.sb-search input'), '없는 것')
  const shown = () => ['.sb-hits', '.sb-popover'].filter((part) => document.querySelector(part)).length
  // The words find nothing, but the list of hits is still rendered, so two parts show at first.
  // The first Escape removes the hits and the second the sheet, with the drawer still open.
  for (const left of [2, 1]) {
    expect(shown()).toBe(left)
    await userEvent.keyboard('{Escape}')
  }
  expect([shown(), padDrawerStore.getState().open]).toEqual([0, 'deco'])
  await userEvent.keyboard('{Escape}')
  expect(padDrawerStore.getState().open).toBeNull()
})
