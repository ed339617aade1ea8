// What inserted pages are called, in menus and when they are read aloud.

import { kindNames } from '../page-plan/kind-names.ts'
import { textTable } from '../texts/text-table.ts'
import { type InsertKind, isInsertKind } from './kinds.ts'

export const insertKindName = (kind: InsertKind): string => kindNames(kind)

/**
 * Each entry holds the Korean text first, then the English. Callers fill the braces by name, so a
 * renamed placeholder has to change in both languages and at its callers: `insertA11yName` passes
 * `name` and `date` to `onWeek`, and `name` with the month as a number to `onMonth`, 3 for
 * "2025-03". A bar inside the braces asks for a form of the value, as in `{n|s}` after "task".
 * `pageDeleteAsk` and `pageDeleteAskTouch` say the same for keyboard and for touch, so they change
 * together.
 */
export const insertText = textTable({
  monthFull: [
    '이 달 속지가 너무 많아요. 몇 장 지운 뒤 다시 써 주세요.',
    'Too many inserts this month. Delete some and try again.',
  ],
  unknownKind: ['새 버전의 속지예요. 업데이트하면 보여요.', 'This insert is from a newer version. Update to see it.'],
  pageDelete: ['이 장 지우기', 'Delete This Page'],
  pageDeleteAsk: [
    "이 속지에 쓴 것이 지워져요. Ctrl+Z 로 되돌릴 수 있고, 앱을 닫은 뒤에도 '페이지' 의 최근에 한 일에서 되돌릴 수 있어요.",
    'What you wrote here will be deleted. Undo with Ctrl+Z, or later under Recent in Pages, even after you quit.',
  ],
  pageDeleteAskTouch: [
    "이 속지에 쓴 것이 지워져요. '되돌리기' 로, 앱을 닫은 뒤에도 '페이지' 의 최근에 한 일에서 되돌릴 수 있어요.",
    'What you wrote here will be deleted. Tap Undo afterwards, or later under Recent in Pages, even after you close the app.',
  ],
  title: ['제목', 'Title'],
  memo: ['메모', 'Memo'],
  quoteHelp: [
    'Shift+Enter 줄 바꿈 · Esc 나 바깥을 누르면 끝',
    'Shift+Enter for a new line · Esc or click outside to finish',
  ],
  quoteHint: ['좋아하는 말을 적어 보세요', 'Write a line you love'],
  quoteBy: ['출처', 'Source'],
  cornellCueHint: ['키워드 · 질문', 'Cues · questions'],
  cornellSumHint: ['이 장을 몇 줄로 요약해요', 'Sum up this page in a few lines'],
  toToday: ['오늘 할 일로 보내기', 'Send to Today'],
  toThatDay: ['그 날 할 일로 보내기', 'Send to That Day'],
  sentToToday: ['오늘 할 일에 적었어요.', 'Added to today’s tasks.'],
  sentToDay: ['{day} 할 일에 적었어요.', 'Added to the tasks of {day}.'],
  deleteTask: ['할 일 지우기', 'Delete Task'],
  taskRow: ['할 일 {n}', 'Task {n}'],
  hiddenTasks: [
    '빈 줄이 없어서 할 일 {n}개가 보이지 않아요 — 빈 줄이 생기면 나타나요',
    'No room on this page for {n} task{n|s}, shown once a line is free',
  ],
  dayPlan: ['{day} 계획', '{day} plan'],
  monthGoal: ['이번 달 목표', 'This month’s goal'],
  weekReview: ['한 주 돌아보기', 'Week in review'],
  noteOfBook: ['노트 {n}쪽', 'Notes, page {n}'],
  onWeek: ['{name}, {date}부터', '{name}, from {date}'],
  onMonth: ['{name}, {m}월', '{name}, {m|month}'],
})

/**
 * Takes any string, because a stored page may have a kind that this version does not know. Such a
 * page gets the sentence about a newer version where its name would stand, also inside the longer
 * name that `insertA11yName` builds.
 */
export const kindNameOrUnknown = (kind: string): string =>
  isInsertKind(kind) ? insertKindName(kind) : insertText('unknownKind')

/** As a mark is read aloud. */
export const insertMarkName = textTable({
  '0': ['표시 없음', 'No mark'],
  '1': ['완료', 'Done'],
  '2': ['일부', 'Partly'],
  '3': ['못함', 'Missed'],
  '4': ['미룸', 'Moved'],
})
