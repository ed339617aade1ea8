// What the settings and the questions of the calendar link say. The rows of a task's menu are in `taskText`.
import { textTable } from '../texts/text-table.ts'

/**
 * Holds the wording of the calendar link, each entry with its Korean text first and its English
 * text second. Words in braces are filled from values under the same name: `{n}` takes a number
 * and `{t}` the text of a deleted task, so a renamed placeholder needs its callers changed too.
 * English also bends with the number, either by whole forms, as `one` and `other` in `preview`, or
 * by an ending, as `{n|s}` in `offDetail`, while Korean needs one form. What `offDetail` promises,
 * that marked or written-on tasks stay, has to agree with `isTaskTouched` and
 * `untouchedImportIds`.
 */
export const calendarText = textTable({
  on: ['이 플래너에서 캘린더 쓰기', 'Use calendar in this planner'],
  syncNote: [
    '일정은 할 일이 되어 플래너와 함께 동기화돼요. 서버는 암호문만 봐요. 체크 · 형광펜 · 진행률 · 세부 기록은 Quillmoor 에만 남아요.',
    'Events become tasks and sync with your planner; the server only sees encrypted data. Check marks, highlighters, progress and details stay in Quillmoor.',
  ],
  read: ['가져올 캘린더', 'Calendars to bring in'],
  write: ['보낸 할 일을 쓸 캘린더', 'Calendar for tasks you send'],
  denied: ['캘린더 권한이 꺼져 있어요', 'Calendar access is off'],
  deniedDetail: [
    '설정에서 켜면 일정을 할 일로 가져올 수 있어요.',
    'Turn it on in Settings to bring events in as tasks.',
  ],
  openSettings: ['설정 열기', 'Open Settings'],
  none: ['없음', 'None'],
  noSync: [
    '이 컴퓨터는 캘린더를 직접 읽지 못해요. 동기화를 켠 뒤 휴대폰이나 태블릿에서 캘린더를 켜면 일정이 할 일로 들어와요.',
    'This computer can’t read calendars itself. Turn on sync, then turn on the calendar on a phone or tablet: events arrive here as tasks.',
  ],
  waiting: [
    '이 컴퓨터는 캘린더를 직접 읽지 못해요. 휴대폰이나 태블릿에서 캘린더를 켜면 일정이 할 일로 들어와요.',
    'This computer can’t read calendars itself. Turn on the calendar on a phone or tablet: events arrive here as tasks.',
  ],
  elsewhere: [
    '여기서 고친 일정 할 일은 캘린더를 읽는 다른 기기에서 반영돼요.',
    'Event tasks you edit here are applied by another device that reads the calendar.',
  ],
  askTitle: ['미리 알림을 지울까요?', 'Remove the reminder?'],
  askDetail: [
    '한 할 일에 알림은 하나만 둬요. 캘린더에 보내면 이 할 일의 미리 알림은 지워져요.',
    'A task has one alert. Sending it to the calendar removes its reminder.',
  ],
  askRemove: ['미리 알림 지우고 보내기', 'Remove and Send'],
  askKeep: ['보내지 않기', 'Don’t Send'],
  import: ['가져오기', 'Bring In'],
  preview: [
    '일정 {n}개를 할 일로 가져와요',
    { one: 'Bring in {n} event as a task', other: 'Bring in {n} events as tasks' },
  ],
  offTitle: ['캘린더를 끌까요?', 'Turn off the calendar?'],
  offDetail: [
    '가져온 할 일 중 손대지 않은 {n}개를 어떻게 할까요? 체크나 기록을 남긴 할 일은 그대로 남아요.',
    'What should happen to the {n} imported task{n|s} you haven’t touched? Tasks you marked or wrote on stay.',
  ],
  offKeep: ['할 일로 남기기', 'Keep as Tasks'],
  offRemove: ['지우기', 'Remove'],
  cancel: ['취소', 'Cancel'],
  delTitle: ['캘린더 일정도 지울까요?', 'Delete the calendar event too?'],
  delDetail: [
    '‘{t}’ 할 일을 지웠어요. Quillmoor 가 만든 일정이 아니에요.',
    'You deleted “{t}”. Quillmoor didn’t create this event.',
  ],
  delYes: ['일정도 지우기', 'Delete Event'],
  delNo: ['일정은 남기기', 'Keep Event'],
  more: ['+{n}개', '+{n} more'],
  close: ['닫기', 'Close'],
  wizardNext: [
    '만든 뒤 설정에서 캘린더를 고르면, 일정 몇 개가 들어올지 먼저 보여 드려요.',
    'After this, choose calendars in Settings: you see how many events would come before anything is brought in.',
  ],
})
