// What the links box of a day says.
import { textTable } from '../texts/text-table.ts'

export const linkText = textTable({
  link: ['링크', 'Link'],
  card: ['링크 {title}', 'Link: {title}'],
  add: ['+ 링크', '+ Link'],
  addLabel: ['링크 더하기', 'Add a link'],
  placeholder: ['붙여넣기 또는 입력', 'Paste or type'],
  enterLink: ['Enter — 링크 카드로', 'Enter — make a link card'],
  enterText: ['Enter 저장 · Shift+Enter 줄바꿈', 'Enter to save · Shift+Enter for a new line'],
  enterTextTouch: ['Enter 저장', 'Enter to save'],
  copyLink: ['링크 복사', 'Copy Link'],
})
