/*
 * Checks how a name is split into cells along a tab, and how its tab then grows, shrinks its
 * letters and cuts.
 */
import { expect, test } from 'vitest'
import { fitTabLabel, tabLabelCells } from './labels.ts'

test.each([
  ['3/7 회의', 'tcy:3 sep:/ tcy:7 gap: up:회 up:의'],
  ['Week 3/3', 'turn:Week gap: tcy:3 sep:/ tcy:3'],
  ['Go to Q1', 'turn:Go to Q1'],
  ['A반  2026', 'tcy:A up:반 gap: turn:2026'],
  ['👩‍👩‍👧🇰🇷 é', 'up:👩‍👩‍👧 up:🇰🇷 gap: tcy:é'],
])('%s is set on its tab', (name, cells) => {
  expect(
    tabLabelCells(name)
      .map(({ k, t }) => `${k}:${t}`)
      .join(' '),
  ).toBe(cells)
})

test('a name lengthens its tab, then gets smaller, and is cut last', () => {
  const fitted = (name: string) => {
    const { em, h, cut, cells } = fitTabLabel(name, 'weekly')
    return [em, h, cut && cells.map(({ t }) => t).join('')]
  }
  // Ten upright characters need 10 * 24 + 30 = 270, over the weekly 260, so they drop to 21.
  expect(['봄', '가나다라마바', '가나다라마바사아자차', 'W'.repeat(16)].map(fitted)).toEqual([
    [24, 112, false],
    [24, 174, false],
    [21, 240, false],
    [18, 260, `${'W'.repeat(13)}⋮`],
  ])
})
