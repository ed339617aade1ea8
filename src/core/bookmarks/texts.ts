// What bookmarks are called and what is said about them.
import { textTable } from '../texts/text-table.ts'

/**
 * Korean stands first in each pair, English second, and words in braces are places to fill. Some
 * keys are used from outside under the same spelling: `bookmarkHidden`, `bookmarkMissing` and
 * `unknownPage` are also the hints of a bookmark's target, and the `name.` keys are put together
 * from kinds of places. Rename them on both sides.
 */
export const bookmarkText = textTable({
  'name.week': ['{date} 주간', 'Week {date}'],
  'name.home': ['홈', 'Home'],
  'name.cover': ['표지', 'Cover'],
  'name.motto': ['첫 장', 'First Page'],
  'name.insert': ['속지', 'Insert'],
  'name.month': ['{m}월', '{m|mon}'],
  more: ['+{n}', '+{n}'],
  bookmarkUp: ['위로', 'Move Up'],
  bookmarkDown: ['아래로', 'Move Down'],
  bookmarkFull: ['책갈피는 한 플래너에 30개까지예요.', 'A planner can have up to 30 bookmarks.'],
  bookmarkMissing: ['그 장을 찾을 수 없어요', "Can't find that page"],
  bookmarkHidden: ['그 날은 숨어 있어요', 'That day is hidden'],
  unknownPage: ['새 판의 장이에요. 앱을 올리면 보여요.', 'This page is from a newer version. Update to see it.'],
  bookmarkNone: [
    '책갈피가 없어요. Ctrl+B 로 지금 장에 꽂아요.',
    'No bookmarks yet. Press Ctrl+B to bookmark this page.',
  ],
  bookmarkNoneTouch: [
    "책갈피가 없어요. '이 장에 책갈피 꽂기' 로 꽂아요.",
    "No bookmarks yet. Use 'Bookmark This Page'.",
  ],
  'color.0': ['버터', 'Butter'],
  'color.1': ['벚꽃', 'Blossom'],
  'color.2': ['하늘', 'Sky'],
  'color.3': ['민트', 'Mint'],
  'color.4': ['라벤더', 'Lavender'],
  'color.5': ['종이', 'Paper'],
  a11yTab: ['책갈피 {name}', 'Bookmark {name}'],
})
