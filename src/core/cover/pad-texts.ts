// What is said about the pads and stickers on a cover.
import { textTable } from '../texts/text-table.ts'

export const coverPadText = textTable({
  pad: ['표지 메모지', 'Cover memo pad'],
  deco: ['표지 스티커', 'Cover sticker'],
  field: ['표지 메모지 글', 'Cover memo pad text'],
  write: ['글 쓰기', 'Write'],
  front: ['맨 앞으로', 'Bring to Front'],
  remove: ['지우기', 'Delete'],
  full: ['표지에 더 붙일 수 없어요.', 'No more fits on the cover.'],
})
