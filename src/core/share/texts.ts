/*
 * Holds the Korean and English wording for sharing a page as an image, from the menu entry to the
 * messages on failure.
 */
import { textTable } from '../texts/text-table.ts'

/**
 * The keys after `use.` and `line.` end in the ratios exactly as `SHARE_RATIOS` spells them, so a
 * new ratio needs an entry under both. `note` takes `{pixels}` and `{line}`, and `preview` takes
 * `{page}`.
 */
export const shareText = textTable({
  title: ['이미지로 공유', 'Share as an image'],
  entry: ['이미지로 공유…', 'Share as an image…'],
  send: ['공유하기', 'Share'],
  system: ['Quillmoor 페이지 공유', 'Share a Quillmoor Page'],
  ratio: ['이미지 비율', 'Image format'],
  'use.9:16': ['스토리', 'Story'],
  'use.3:4': ['인스타그램 피드', 'Instagram feed'],
  'line.9:16': ['스토리에 꽉 차는 9:16', '9:16 fills a story'],
  'line.3:4': ['인스타그램 피드에 딱 맞는 3:4', '3:4 fits an Instagram feed'],
  note: ['{pixels} 이미지 · {line}', '{pixels} image · {line}'],
  hiddenNote: [
    '가린 칸은 이미지에서만 빠지고 기록은 그대로예요',
    'Hidden areas leave only the image; your writing stays',
  ],
  'hide.comment': ['COMMENT 가리기', 'Hide COMMENT'],
  'hide.memo': ['MEMO 가리기', 'Hide MEMO'],
  'hide.links': ['LINKS 가리기', 'Hide LINKS'],
  'hide.habit': ['해빗 가리기', 'Hide HABIT'],
  preview: ['공유할 이미지 미리보기 — {page}', 'Preview of the image — {page}'],
  making: ['이미지를 만들고 있어요', 'Making the image'],
  notMade: ['이미지를 만들지 못했어요', 'Couldn’t make the image'],
  notShared: ['공유하지 못했어요. 잠시 뒤 다시 해 보세요.', 'Couldn’t share. Please try again in a moment.'],
})
