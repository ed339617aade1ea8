// What is said about a cover outside of its editor, most of it about the one photo of a standard cover.
import { textTable } from '../texts/text-table.ts'

/**
 * Pairs each message with its Korean wording first and its English second; the order carries the
 * language, so a swapped pair would still compile but show the wrong one. Several messages
 * describe behaviour kept elsewhere and must change with it. `tooBig` is spelled like the reason
 * compressCoverPhoto gives when even its last quality, 0.5, leaves more than 600,000 bytes. `note`
 * says the photo is made smaller: fitLongSide turns 2400 by 1600 into 1200 by 800. `cropHint`
 * names the wheel, two fingers and a slider below, so it depends on the crop view's controls and
 * layout.
 */
export const coverPhotoText = textTable({
  decorate: ['표지 꾸미기…', 'Decorate Cover…'],
  cannotDecorate: ['지금은 표지를 꾸밀 수 없어요.', 'The cover can’t be decorated right now.'],
  notNow: ['지금은 플래너를 고칠 수 없어요.', 'The planner can’t be changed right now.'],
  editorTitle: ['표지 편집기', 'Cover Editor'],
  openEditor: ['표지 편집기로 꾸미기…', 'Decorate in Cover Editor…'],
  row: ['표지 사진', 'Cover Photo'],
  rowDetail: [
    '사진 파일을 끌어 놓거나 골라요. 표지 색도 사진에 맞춰요',
    'Drop or choose a photo. The cover color is matched to it',
  ],
  editorDetail: [
    '사진 콜라주 · 사진 바탕 · 색 · 제목 자리 · 글 상자',
    'Photo collage · photo background · color · title position · text boxes',
  ],
  choose: ['사진 고르기…', 'Choose Photo…'],
  other: ['다른 사진…', 'Other Photo…'],
  crop: ['자르기…', 'Crop…'],
  toColour: ['색 표지로', 'Use a Color Cover'],
  preparing: ['사진을 준비하고 있어요…', 'Preparing the photo…'],
  tooBig: ['사진이 너무 커요. 다른 사진을 골라 주세요.', 'This photo is too large. Choose another.'],
  format: ['이 사진 형식은 열 수 없어요. JPG 나 PNG 로 골라 주세요.', 'Can’t open this photo. Choose a JPG or PNG.'],
  failed: ['표지를 바꾸지 못했어요.', 'Couldn’t change the cover.'],
  quota: ['사진은 동기화 용량을 조금 써요.', 'Photos use some sync storage.'],
  cropTitle: ['표지에 보일 곳', 'What shows on the cover'],
  cropHint: [
    '표지에 보일 곳을 끌어 맞춰요. 휠이나 두 손가락, 아래 막대로 틀 크기를 바꿔요.',
    'Drag to choose what shows on the cover. Use the wheel, two fingers or the slider below to resize the frame.',
  ],
  frameSize: ['틀 크기', 'Frame Size'],
  note: [
    '사진은 이 기기에서 줄이고 사진 속 정보 (위치 · 기기) 를 지운 뒤 플래너에 넣어요. 예전 앱에서는 비슷한 색 표지로 보여요.',
    'The photo is made smaller on this device and its details (location · device) are removed before it goes into the planner. Older apps show a cover in a similar color.',
  ],
  use: ['쓰기', 'Use'],
})
