// What the rows of tasks say, and the messages about them. What opens over a task has `action-texts.ts`.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry gives the Korean wording first and the English second, so a new one needs both in
 * that order. Names in braces are filled in on use and must be spelled alike in both languages:
 * undoByKey, for one, takes a finished message as {said} and adds the key hint after it. English
 * entries that count carry a one and an other form where Korean has a single sentence, so 1 reads
 * "Deleted 1 task." and 3 reads "Deleted 3 tasks." repeatHelp and repeatHelpTouch differ only in
 * the gesture, right-click or press and hold, so they change together.
 */
export const taskText = textTable({
  penHint: ['분류 ▾', 'Category ▾'],
  penHelp: ['형광펜: {name} — 눌러서 바꾸기', 'Highlighter: {name} — click to change'],
  penPick: ['눌러서 형광펜(분류) 고르기', 'Click to pick a highlighter (category)'],
  marks: ['체크 표시', 'Check Mark'],
  markName: ['{name} 표시: {mark}. 누르면 {next}', '{name} mark: {mark}. Tap for {next}'],
  struckLabel: ['취소선', 'struck through'],
  emptyTask: ['빈 할 일', 'Empty task'],
  line: ['할 일, {date}', 'Task, {date}'],

  noLaterDay: ['이 플래너에는 미룰 다음 날이 없어요.', 'This planner has no later day to move it to.'],
  remove: ['삭제', 'Delete'],
  deleteAll: ['모두 지우기', 'Delete All'],
  repeatHelp: [
    '반복 할 일 — 오른쪽 클릭으로 반복을 고치거나 멈춰요',
    'Repeating task — right-click to edit or stop repeating',
  ],
  repeatHelpTouch: [
    '반복 할 일 — 길게 눌러 반복을 고치거나 멈춰요',
    'Repeating task — press and hold to edit or stop repeating',
  ],
  repeating: ['반복 할 일', 'Repeating task'],
  repeatMake: ['반복…', 'Repeat…'],
  repeatEdit: ['반복 고치기…', 'Edit Repeat…'],
  repeatStop: ['반복 멈추기…', 'Stop Repeating…'],

  calendarSend: ['캘린더에 보내기', 'Send to Calendar'],
  calendarUnlink: ['캘린더 연결 끊기', 'Unlink from Calendar'],
  calendarGone: ['캘린더에서 지워짐', 'Deleted from calendar'],

  deleted: ['할 일 {n}개를 지웠어요.', { one: 'Deleted {n} task.', other: 'Deleted {n} tasks.' }],
  keptAlone: [
    '{n}개는 하나씩 지워야 해서 남겨 두었어요.',
    {
      one: '{n} task has to be deleted on its own, so it was kept.',
      other: '{n} tasks have to be deleted one at a time, so they were kept.',
    },
  ],

  quoted: ['‘{text}’', '“{text}”'],
  movedMany: [
    '할 일 {n}개를 {date}로 옮겼어요.',
    { one: 'Moved {n} task to {date}.', other: 'Moved {n} tasks to {date}.' },
  ],
  unlinked: ['같이 쓰던 연결은 이 플래너에서 풀었어요.', 'The shared link was removed in this planner.'],
  timeUnseen: ['적은 시간은 타임로그 플래너에서만 보여요.', 'Times show only on the Time Log Planner.'],
  reminderStays: ['다른 날에 맞춘 미리 알림은 그대로 울려요.', 'A reminder set for another day still rings then.'],
  left: [
    '{n}개는 옮기지 못해 그대로 있어요.',
    { one: '{n} task couldn’t be moved and stayed.', other: '{n} tasks couldn’t be moved and stayed.' },
  ],
  undoByKey: ['{said} Ctrl+Z 로 되돌릴 수 있어요.', '{said} Press Ctrl+Z to undo.'],
})

/** How far a task got. */
export const progressText = textTable({
  menu: ['진행률', 'Progress'],
  off: ['진행률 끄기', 'Turn Off Progress'],
  help: ['진행률 {p}% — 눌러서 바꿔요', '{p}% done — click to change'],
  a11y: ['진행률 {p}퍼센트', '{p} percent done'],
  a11yHint: ['눌러서 진행률 바꾸기', 'Tap to change progress'],
})

/** The long notes behind a task. */
export const detailText = textTable({
  title: ['세부 기록', 'Details'],
  placeholder: ['이 할 일에 대해 길게 적어 두세요', 'Write more about this task'],
  done: ['완료', 'Done'],
  hint: ['이 기록은 공유 그림과 PDF에 나오지 않아요', 'Details never appear in shared images or PDFs'],
  limit: ['더 적을 수 없어요 (1만 자까지)', 'You’ve reached the limit (10,000 characters)'],
  mark: ['세부 기록 있음', 'Has details'],
})
