// What the sticker book says.
import { textTable } from '../texts/text-table.ts'

/**
 * One table from key to a pair of texts, Korean first and English second, which `textTable` makes
 * usable. A placeholder in braces has to carry the same name in both languages, though its place
 * may differ: `sheet.used` has the total first in Korean and last in English. `{n|s}` stands only
 * in English texts, where the ending follows the count.
 */
export const stickerText = textTable({
  title: ['나의 스티커 집', 'My Sticker Book'],
  'tab.stickers': ['스티커', 'Stickers'],
  'tab.pads': ['메모지', 'Memo pads'],
  'search.placeholder': ['스티커 · 메모지 찾기', 'Find stickers and memo pads'],
  'search.none': ['찾는 것이 없어요', 'Nothing found'],
  recent: ['최근', 'Recent'],
  'recent.empty': ['붙인 스티커가 여기 모여요', 'Stickers you use gather here'],
  'sheet.count': ['{n}장', '{n} sticker{n|s}'],
  'sheet.used': ['이 플래너에서 {total}장 중 {used}장 써 봤어요', 'Used {used} of {total} in this planner'],
  'sheet.open': ['시트 열기', 'Open sheet'],
  'sheet.hint': [
    '한 장을 눌러 떼어 종이로 끌어요. 톡 하면 가운데에 붙어요.',
    'Press a sticker to peel it and drag it onto the page. Tap to place it in the middle.',
  ],
  'sheet.hint.mouse': [
    '한 장을 끌어 종이에 붙여요. 누르면 가운데에 붙어요.',
    'Drag a sticker onto the page. Click to place it in the middle.',
  ],
  'sticker.used': ['{n}번 붙였어요', 'Used {n} time{n|s}'],
  'size.small': ['작게', 'Small'],
  'size.normal': ['보통', 'Normal'],
  'size.large': ['크게', 'Large'],
  'finish.glossy': ['유광', 'Glossy'],
  'finish.matte': ['무광', 'Matte'],
  'finish.holo': ['홀로그램', 'Holographic'],
  close: ['닫기', 'Close'],
  'sheet.foot': ['한 장 떼어 · 플래너에 꾹', 'peel one · stick it on your page'],
})
