// What is said where one arranges the markers of timetables.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry holds the Korean wording first and the English one second, so a new entry must keep
 * that order. The {name} in deleteTitle stands in both wordings and is filled in by the caller; a
 * wording without it would lose the marker's name. The 12 in full is plain text and does not
 * follow the limit that the marker list enforces, so the two must be changed together. That limit
 * counts the program's own four as well, which leaves room for eight more.
 */
export const markerPaneText = textTable({
  listTitle: ['표시 목록', 'Markers'],
  total: ['합산', 'Total'],
  totalHelp: [
    '일간 TOTAL TIME 밑에 이 표시의 시간을 보여요',
    'Shows this marker’s time under TOTAL TIME on the daily page',
  ],
  hide: ['숨기기', 'Hide'],
  show: ['보이기', 'Show'],
  hidden: ['숨김', 'Hidden'],
  moveUp: ['위로', 'Move Up'],
  moveDown: ['아래로', 'Move Down'],
  icon: ['아이콘', 'Icon'],
  delete: ['지우기', 'Delete'],
  cancel: ['취소', 'Cancel'],
  defaultName: ['기본 이름으로', 'Use Default Name'],
  deleteTitle: ['‘{name}’ 표시를 지울까요?', 'Delete the “{name}” marker?'],
  deleteMessage: ['이미 놓은 표시는 그대로 남아요.', 'Markers you already placed stay on the page.'],
  name: ['이름', 'Name'],
  newTitle: ['새 표시', 'New Marker'],
  quickAdd: ['바로 만들기', 'Quick Add'],
  add: ['더하기', 'Add'],
  full: [
    '표시는 12개까지예요. 쓰지 않는 표시를 지우면 더 만들 수 있어요.',
    'You can have up to 12 markers. Delete one you don’t use to make another.',
  ],
  footnote: [
    '표시는 밥 칸을 한 번 더 눌러 골라요. 합산을 켠 표시는 일간 TOTAL TIME 밑 한 줄에 시간이 보여요. 숨기거나 지워도 이미 놓은 표시는 그대로 남아요.',
    'Pick a marker by tapping the Meal tool once more. Markers with Total on show their time in the line under TOTAL TIME on the daily page. Hiding or deleting a marker keeps the ones you already placed.',
  ],
  more: ['더 보기', 'More'],
})

/** Markers that many people want, made with one press. */
export const MARKER_PRESETS = [
  { name: { ko: '휴식', en: 'Rest' }, icon: 'cup' },
  { name: { ko: '샤워', en: 'Shower' }, icon: 'shower' },
  { name: { ko: '준비', en: 'Get ready' }, icon: 'shirt' },
] as const
