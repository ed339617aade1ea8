// Pads and stickers for scenes: a day and a week as someone might have decorated them. The same in every run.
import { coverDecoLoc, coverPadLoc } from '../../core/cover/places.ts'
import type { PadSize } from '../../core/pads/geometry.ts'
import { MEMOBOX, memoBoxOrigin } from '../../core/pads/memo-box.ts'
import { type PaperPage, weeklyPaperPage } from '../../core/pads/paper-page.ts'
import { PAPER_PERCENT as pr, placeOnPage } from '../../core/pads/placing.ts'
import type { DayKey, ExtBag, ExtRecord } from '../../core/records/types.ts'

/**
 * Builds fixed pads and stickers as bags of records, in Korean or English. The tables hold look,
 * size, position and words; `sampleItems` turns them into records by asking `placeOnPage` for each
 * place, while `sampleItemsElsewhere` writes out items for the cover and the desk. Ids come from a
 * running number, so the order of the tables and of the calls decides which item has which id.
 * Adding or moving an entry shifts the ids after it.
 */
type Words = readonly [korean: string, english: string]
type SamplePad = readonly [look: string, sz: PadSize, x: number, y: number, words: Words, more?: ExtRecord]
type SampleSticker = readonly [name: string, x: number, y: number, s: number, r: number]

/**
 * Positions are in the page's units: a pad's corner, but a sticker's centre.
 */
const onDay: { pads: SamplePad[]; stickers: SampleSticker[] } = {
  pads: [
    [
      'cat',
      'm',
      770,
      1180,
      [
        '도서관 책 반납하기\n우유랑 식빵 사 오기\n엄마한테 전화!',
        'Return library books\nBuy milk and bread\nCall Mum!',
      ],
    ],
    ['sky', 's', 420, 1290, ['금요일까지 발표 자료 마무리하기', 'Finish the slides by Friday'], { al: 'c' }],
    [
      'blossom',
      's',
      900,
      1720,
      ['접어 둔 메모지는 첫 줄만 보여요\n둘', 'A folded pad shows its first line\nTwo'],
      { fold: true },
    ],
  ],
  stickers: [
    ['star', 740, 170, 90, 14],
    ['qly', 210, 1470, 170, -6],
    ['important', 640, 790, 110, -8],
    ['sunny', 1130, 530, 100, 0],
  ],
}

const onWeek: typeof onDay = {
  pads: [
    ['butter', 'l', 300, 620, ['치과 예약 3시\n보험 서류 챙기기', 'Dentist at 3\nBring the insurance form']],
    ['hedgehog', 'l', 1140, 700, ['주말에는 푹 쉬기', 'Rest well at the weekend']],
    ['lined', 'm', 1660, 560, ['장보기\n빨래', 'Groceries\nLaundry']],
  ],
  stickers: [
    ['exam', 1000, 560, 150, -6],
    ['heart', 1600, 460, 110, 12],
    ['rozero', 850, 900, 200, 4],
  ],
}

/**
 * The number is added to 7000 and padded to twelve digits: 0 ends in 000000007000, 100 in
 * 000000007100.
 */
export const sampleItemId = (n: number) => `5A3B1E00-0000-4000-8000-${String(7000 + n).padStart(12, '0')}`

/** `monday` begins the week of `day`. The first sticker of the day has the id numbered 0. */
export function sampleItems(day: DayKey, monday: DayKey, language: 'ko' | 'en'): ExtBag {
  const pads: Record<string, ExtRecord> = {}
  const decos: Record<string, ExtRecord> = {}
  const t = `${day}T09:00:00Z`
  const said = (words: Words) => words[language === 'ko' ? 0 : 1]
  // One counter serves both kinds and both pages. Stickers go first on each page: the day has
  // stickers 0 to 3 and pads 4 to 6, the week stickers 7 to 9 and pads 10 to 12.
  let n = 0
  const stick = (page: PaperPage, items: typeof onDay) => {
    for (const [name, x, y, s, r] of items.stickers) {
      // The place is taken for granted: a position in the tables that the page refuses would throw
      // here.
      const { loc } = placeOnPage(page, { kind: 'deco', s, pr }, x, y)!
      decos[sampleItemId(n++)] = { loc, k: `base/${name}`, s, r, pr, t, z: 1 }
    }
    for (const [look, sz, x, y, words, more] of items.pads) {
      const { loc } = placeOnPage(page, { kind: 'pad', sz, pr }, x, y)!
      // `more` is spread last, so an entry can add fields such as `fold` or override the ones
      // before it.
      pads[sampleItemId(n++)] = { loc, look: `base/${look}`, sz, text: said(words), pr, t, ...more }
    }
  }
  // The day must come before the week, or the day's first sticker would lose the id numbered 0.
  stick({ kind: 'daily', day }, onDay)
  stick(weeklyPaperPage(monday), onWeek)
  // The memo box takes the next number, 13. Its place is its own origin on the daily page, so it
  // does not go through `placeOnPage`.
  pads[sampleItemId(n)] = {
    loc: { at: `d:${day}`, on: 'page', pg: 'd', ...memoBoxOrigin('daily') },
    look: MEMOBOX.look,
    sz: MEMOBOX.sz,
    text: said([
      '오늘은 날씨가 좋아서 걸어서 집에 왔다.\n내일은 조금 더 일찍 일어나기',
      'Walked home in the sun.\nGet up a little earlier tomorrow',
    ]),
    t,
  }
  // Both bags are named after the month of `day`, also for the week's items, even if `monday`
  // falls in the month before.
  return { [`pad-${day.slice(0, 7)}`]: pads, [`deco-${day.slice(0, 7)}`]: decos }
}

/** A decorated cover, a pad beside the planner, and a pad and a sticker whose places cannot be read. */
export function sampleItemsElsewhere(language: 'ko' | 'en'): ExtBag {
  const said = (words: Words) => words[language === 'ko' ? 0 : 1]
  // Numbering starts at 100 for pads and 200 for stickers, which keeps these ids apart from the 0
  // to 13 of `sampleItems`, so both bags can be used together.
  const numbered = (first: number, items: ExtRecord[]) =>
    Object.fromEntries(items.map((item, n) => [sampleItemId(first + n), item]))
  const sticker = (name: string, x: number, y: number, s: number, r: number) => ({
    loc: coverDecoLoc({ x, y }),
    k: `base/${name}`,
    s,
    r,
    z: 1,
  })
  // The last pad has a null `loc` and the last sticker has none at all, which gives two different
  // forms of a place that cannot be read. The month in the keys is fixed, as no day is passed in.
  return {
    'pad-2026-01': numbered(100, [
      {
        loc: coverPadLoc({ x: 760, y: 1300 }),
        look: 'base/snailmail',
        sz: 's',
        text: said(['주우면 꼭 돌려주세요!\n3학년 2반', 'If found, please return!\nClass 3-2']),
      },
      {
        loc: coverPadLoc({ x: 170, y: 300 }),
        look: 'base/toast',
        sz: 'xs',
        text: said(['아침 챙겨 먹기', 'Eat breakfast']),
      },
      {
        loc: { at: 'pin', on: 'desk' },
        look: 'base/mint',
        text: said(['와이파이는 공유기 뒤에', 'Wi-Fi: behind the router']),
      },
      { loc: null, look: 'base/lavender', text: '' },
    ]),
    'deco-2026-01': numbered(200, [
      sticker('zavovar', 330, 1450, 170, -8),
      sticker('star', 1060, 420, 100, 14),
      sticker('done', 620, 1760, 100, 5),
      { k: 'base/heart' },
    ]),
  }
}
