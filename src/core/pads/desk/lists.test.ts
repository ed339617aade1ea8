/*
 * Checks how the pads stored for a planner are sorted into lists, and which of them the memo board
 * shows. One set of stored pads and stickers feeds both tests. The first joins each entry into a
 * short string, so that order, label and flags are compared at once; the second builds the board
 * twice and changes only the state of the book.
 */
import { expect, test } from 'vitest'
import { allPadsList, boardModelOf, deskZoneLabel, offersPutBack } from './lists.ts'

const today = '2026-05-02'
/**
 * With the same `t` on two pads their order falls to the id.
 */
const desk = (at: string, t = '1') => ({ loc: { at, on: 'desk' }, t, z: 9 })
const paper = (at: string, pg: string) => ({
  loc: { at, on: 'page', pg, x: 1, y: 1 },
  t: '1',
  z: 2,
  text: '\n  milk \neggs',
})
const data = {
  ext: {
    'pad-2026-05': {
      lost: { loc: 'nowhere', t: '1' },
      pin: desk('pin', '2'),
      may1: desk('d:2026-05-01'),
      may2: desk('d:2026-05-02'),
      may8: desk('d:2026-05-08'),
      may9: desk('d:2026-05-09'),
      cover: paper('cover', 'c'),
      month: paper('i:m:2026-05', 'i'),
      page: paper('d:2026-05-02', 'd'),
    },
    'deco-2026-05': { gone: { k: 'base/star' }, here: { loc: { at: 'd:2026-05-02', x: 1, y: 1 }, z: 1 } },
  },
}

test('all pads are listed by where they lie, those of the shown days first', () => {
  const days = [today, '2026-05-01']
  const { pinned, day, paper, lostStickers } = allPadsList(data, days)
  const rows = [...pinned, ...day, ...paper].map((entry) =>
    [entry.id, deskZoneLabel(entry), entry.lost && 'lost', offersPutBack(entry, days) && 'back', entry.first]
      .filter(Boolean)
      .join(', '),
  )
  // Both shown days lead in the order of `days`, then 5/9 comes before 5/8 as the newer. The cover
  // and the month have no day, so they end the paper list.
  expect(rows).toEqual([
    'pin, 항상 보기, back',
    'lost, 항상 보기, lost, back',
    'may2, 5/2 왼쪽, back',
    'may1, 5/1 왼쪽, back',
    'may9, 5/9 왼쪽',
    'may8, 5/8 왼쪽',
    'page, 5/2 종이, milk',
    'cover, 표지, milk',
    'month, 5월 월간, milk',
  ])
  expect(lostStickers).toEqual(['gone'])
})

test('the board shows the desk pads of a planner that could be read', () => {
  const board = (book: 'ready' | 'unreadable') => boardModelOf(data, { book, bookId: 'B', planner: 'P', today })
  expect(board('ready')).toMatchObject({
    todayHead: '오늘 기록 5/2 토',
    pinned: [{ id: 'pin' }, { id: 'lost' }],
    day: [{ id: 'may2' }],
  })
  expect(board('unreadable')).toMatchObject({ pinned: [], day: [] })
})
