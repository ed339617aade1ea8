// The words of the pages calendar, of its questions and of the recent work.

import { textTable } from '../texts/text-table.ts'

/**
 * Holds the words for the pages calendar, the questions before a move or a skip, and the list of
 * recent work, each as a Korean and an English text. A text whose English changes with the number
 * has `one` and `other` forms. Names in braces are filled in by the caller, so a renamed
 * placeholder must change in both languages and in the call: `moveConfirmLines` passes `key` to
 * `confirmUndo`, for one, while `confirmUndoTouch` takes nothing. `moveHint` is also a key of
 * `datePageText`, with other words, so the table a caller picks matters.
 */
export const redateText = textTable({
  title: ['페이지', 'Pages'],
  subtitle: ['이 장 · {day}', 'This page · {day}'],
  pickHint: [
    '날을 누르면 이 장을 그 날로 옮기거나, 그 날을 생략하거나, 생략한 날을 다시 장으로 되살릴 수 있어요.',
    'Pick a day to move this page there, to skip that day, or to bring a skipped day back.',
  ],
  moveHint: [
    '진한 날로 이 장을 옮길 수 있어요. 날을 누르면 [여기로 옮기기] 가 나와요.',
    'This page can move to the days in bold. Pick one, then choose Move Here.',
  ],
  legendWritten: ['적은 날', 'Written'],
  legendPage: ['이 장', 'This Page'],
  legendSkipped: ['생략', 'Skipped'],
  today: ['오늘', 'Today'],
  stateEmpty: ['빈 날', 'Empty day'],
  stateWritten: ['적은 것이 있어요', 'Has writing'],
  stateCarried: ['이 장에서 넘어온 할 일만 있어요', 'Only tasks carried over from this page'],
  stateSkipped: ['생략한 날', 'Skipped day'],
  cellThisPage: ['이 장의 날', 'This page'],
  cellWritten: ['적은 것이 있는 날', 'A day with writing'],
  cellUnavailable: ['고를 수 없음', 'Not available'],
  actionMove: ['여기로 옮기기', 'Move Here'],
  actionOpen: ['이 날 보기', 'Go to This Day'],
  explainMove: [
    '고른 날로 이 장을 옮겨요. 사이의 날은 일간에서 빠지고, 주간에서는 흐리게 보여요.',
    'Moves this page to that day. The days in between leave the daily pages and show faded on the weekly page.',
  ],
  explainMoveNear: ['고른 날로 이 장을 옮겨요.', 'Moves this page to that day.'],
  explainRestore: ['되살리면 이 날이 다시 일간에 장으로 생겨요.', 'Restoring gives this day its daily page again.'],
  explainRestoreOrMove: [
    '되살리면 이 날이 다시 장으로 생겨요. 이 장을 여기로 옮길 수도 있어요.',
    'Restoring gives this day its page again. You can also move this page here.',
  ],
  explainSkipPage: [
    '생략하면 이 장이 일간에서 빠지고, 주간에서는 흐리게 보여요.',
    'Skipping takes this page out of the daily pages; it shows faded on the weekly page.',
  ],
  explainSkipDay: [
    '생략하면 이 날이 일간에서 빠지고, 주간에서는 흐리게 보여요.',
    'Skipping takes this day out of the daily pages; it shows faded on the weekly page.',
  ],
  explainNoMove: [
    '사이에 적은 날이 있어 이 장을 여기로 옮길 수는 없어요.',
    'This page can’t move here: a day in between has writing.',
  ],
  explainDDays: [
    '두 날의 D-day 가 한 날에 다 들어가지 않아 옮길 수 없어요. 하나를 떼면 옮길 수 있어요.',
    'This page can’t move here: the D-days of both days don’t fit on one. Remove one first.',
  ],
  explainWeekend: [
    '{help} — [{write}] 를 누르면 이 주말만 장이 돼요.',
    '{help} — press “{write}” to make just this weekend a page.',
  ],
  explainDayOff: [
    '{help} — [{write}] 를 누르면 이 날만 장이 돼요.',
    '{help} — press “{write}” to make just this day a page.',
  ],
  cannotMove: ['이 날로는 이 장을 옮길 수 없어요.', 'This page can’t move to that day.'],
  emptyBack: [
    '빈 장은 지난 날로 옮기지 않아요 — 적은 것이 있는 장만 지난 날로 갈 수 있어요.',
    'Only a page with writing can move to an earlier day.',
  ],
  backExplain: [
    '고른 날로 이 장을 옮겨요. 이 장의 날 ({page}) 만 일간에서 빠지고, 사이의 날은 그대로예요.',
    'Moves this page to that day. Only {page} leaves the daily pages; the days in between stay.',
  ],
  backExplainNear: [
    '고른 날로 이 장을 옮겨요. 이 장의 날 ({page}) 은 일간에서 빠져요.',
    'Moves this page to that day. {page} leaves the daily pages.',
  ],
  backWritten: [
    '적은 것이 있는 날로는 옮길 수 없어요. 그 날의 장은 [이 날 보기] 로 열어요.',
    'That day already has writing, so this page can’t move there.',
  ],
  shared: [
    '같이 쓰는 할 일 {n}개는 이 플래너에서만 옮겨지고, 다른 플래너와의 연결이 풀려요.',
    {
      one: '{n} shared task moves only in this planner and is no longer linked to other planners.',
      other: '{n} shared tasks move only in this planner and are no longer linked to other planners.',
    },
  ],

  confirmTitle: ['{from} 장을 {to}로 옮길까요?', 'Move the {from} page to {to}?'],
  confirmWhole: [
    '이 장이 통째로 옮겨지고, 원래 날 ({from}) 은 생략돼요. 복사가 아니에요.',
    'The whole page moves, and {from} is skipped. It is not a copy.',
  ],
  confirmOneBetween: ['사이의 날 ({day}) 도 생략돼요.', '{day} in between is skipped too.'],
  confirmBetween: ['사이의 날 {n}일도 생략돼요.', 'The {n} days in between are skipped too.'],
  confirmPast: ['사이의 날은 그대로예요.', 'The days in between stay as they are.'],
  carried: [
    '넘긴 할 일 {n}개는 {day}로 가요.',
    { one: '{n} carried-over task goes on to {day}.', other: '{n} carried-over tasks go on to {day}.' },
  ],
  confirmUndo: [
    "{key} 로 되돌릴 수 있고, 앱을 닫은 뒤에도 '페이지' 의 최근에 한 일에서 되돌릴 수 있어요.",
    'Undo with {key}, or later under Recent in Pages, even after you quit.',
  ],
  confirmUndoTouch: [
    "옮긴 뒤 '되돌리기' 로, 앱을 닫은 뒤에도 '페이지' 의 최근에 한 일에서 되돌릴 수 있어요.",
    'Tap Undo afterwards, or later under Recent in Pages, even after you close the app.',
  ],
  dontAsk: ['다시 보지 않기', 'Don’t ask again'],
  confirmMove: ['옮기기', 'Move'],

  lossTitle: ['{day}에 적은 것이 지워져요', 'What you wrote on {day} will be deleted'],
  lossKeeps: [
    '반복 할 일과 → 로 미룬 할 일은 그대로예요. {key} 로 되돌릴 수 있어요.',
    'Repeating tasks and tasks moved with → stay. Press {key} to undo.',
  ],
  lossKeepsTouch: [
    '반복 할 일과 → 로 미룬 할 일은 그대로예요. 생략한 뒤 ‘되돌리기’로 되돌릴 수 있어요.',
    'Repeating tasks and tasks moved with → stay. After skipping, you can bring it back with “Undo”.',
  ],
  skipAnyway: ['지우고 생략하기', 'Delete and Skip'],
  'sum.tasks': ['할 일 {n}개 ({names})', { one: '{n} task ({names})', other: '{n} tasks ({names})' }],
  'sum.more': ['{names} 외 {n}개', '{names} and {n} more'],
  'sum.notes': ['타임테이블 메모 {n}개', { one: '{n} timetable note', other: '{n} timetable notes' }],
  'sum.painted': ['칠한 칸', 'Painted cells'],
  'sum.color': ['컬러', 'Color'],
  'sum.ddays': ['D-day {n}개', { one: '{n} D-day', other: '{n} D-days' }],
  'sum.pads': ['메모지 {n}장', { one: '{n} memo pad', other: '{n} memo pads' }],
  'sum.decos': ['스티커 {n}개', { one: '{n} sticker', other: '{n} stickers' }],
  'sum.inserts': ['속지 {n}장 ({names})', { one: '{n} insert page ({names})', other: '{n} insert pages ({names})' }],
  'sum.entries': ['{page} {n}건', { one: '{page}: {n} entry', other: '{page}: {n} entries' }],
  'sum.ink': ['필기 {n}개', '{n} handwritten note{n|s}'],

  moved: ['{from} 장을 {to}로 옮겼어요.', 'Moved the {from} page to {to}.'],
  skipped: ['{day}을 생략했어요.', 'Skipped {day}.'],
  restored: ['{day}을 되살렸어요.', 'Restored {day}.'],
  deleted: ['속지를 지웠어요.', 'Deleted the page.'],
  withUndo: ['{said} {key} 로 되돌릴 수 있어요.', '{said} Press {key} to undo.'],
  'undone.redate': ['{day} 장으로 되돌렸어요.', 'Moved the page back to {day}.'],
  'undone.skip': ['{day}을 되살렸어요.', 'Restored {day}.'],
  'undone.restore': ['{day}을 다시 생략했어요.', 'Skipped {day} again.'],
  'undone.swap': ['{day} 장의 속지를 되돌렸어요.', 'Changed the {day} page’s insert back.'],
  'undone.delete': ['지운 속지를 되살렸어요.', 'Brought the deleted page back.'],
  kept: ['그 뒤에 적은 것은 그대로 두었어요.', 'What you wrote since then was kept.'],
  keptOn: ['옮긴 뒤에 적은 것은 {day}에 그대로 두었어요.', 'What you wrote after the move was kept on {day}.'],
  keptBackOn: [
    '되돌린 뒤에 적은 것은 {day}에 그대로 두었어요.',
    'What you wrote after moving it back was kept on {day}.',
  ],
  already: ['이미 되돌려져 있어요.', 'Already undone.'],
  occupied: ['적은 것이 있는 날로는 옮길 수 없어요.', 'That day already has writing, so this page can’t move there.'],
  inTheWay: [
    '그 자리에 새로 적은 것이 있어서 되돌리지 않았어요. 그것을 지우면 되돌릴 수 있어요.',
    'Something new is written in its place, so nothing was undone. Clear it, then try again.',
  ],
  changedMeanwhile: [
    '그 사이에 이 날이 바뀌어서 그대로 두었어요.',
    'The day changed in the meantime, so nothing was done.',
  ],

  undoRecent: [
    "앱을 연 뒤로는 되돌릴 것이 없어요. 그 전에 옮기거나 지운 장은 날짜를 누르면 '최근에 한 일' 에 있어요.",
    'Nothing to undo since you opened the app. Pages that you moved or deleted before are under Recent: click the date.',
  ],
  recentTitle: ['최근에 한 일', 'Recent'],
  recentMove: ['{from} 장 → {to}', '{from} page → {to}'],
  recentSkip: ['{day} 생략', 'Skipped {day}'],
  recentRestore: ['{day} 되살림', 'Restored {day}'],
  recentDelete: ['{day} {page} 지움', 'Deleted {page}, {day}'],
  recentUndone: ['되돌림', 'undone'],
  todayAt: ['오늘 {time}', 'Today {time}'],
  yesterdayAt: ['어제 {time}', 'Yesterday {time}'],
  undo: ['되돌리기', 'Undo'],
  redo: ['다시 하기', 'Redo'],
  olderFirst: ['위의 것부터 되돌려요', 'Undo the newer ones first'],
  seeAll: ['모두 보기 ({n})', 'Show all ({n})'],
})
