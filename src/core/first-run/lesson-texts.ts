// The words of the welcome's four lessons, and what is written in their drawings.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry holds the Korean wording first and the English second; swapping the two would show
 * the wrong language. The part of a key before the first dot groups it by lesson, and a key ending
 * in ".how" holds the explanation to the key without it. "highlight.total.how" and
 * "views.settings.how" have no such partner here. Some pairs differ on purpose in content:
 * "language" names English study in Korean and Spanish in English, so each reader sees a foreign
 * language, and a literal translation would undo that. The undotted keys are short sample entries
 * such as tasks and meetings.
 */
export const lessonText = textTable({
  'turn.title': ['종이처럼 넘겨요', 'Turn it like paper'],
  'turn.corner': ['모서리를 잡고 넘기기', 'Grab a corner'],
  'turn.corner.how': [
    '종이 아래 모서리를 잡고 끌어요. 일간은 옆으로, 주간은 아래에서 위로 넘어가요.',
    'Drag a bottom corner of the page. Days turn sideways, weeks turn upward.',
  ],
  'turn.swipe': ['두 손가락으로 쓸기', 'Swipe with two fingers'],
  'turn.swipe.how': [
    '터치패드에서 두 손가락으로 옆으로 쓸면 한 장씩 넘어가요. 주간은 위아래로 쓸어도 돼요.',
    'Swipe sideways on the touchpad to turn one page. Weeks also turn up and down.',
  ],
  'turn.keys': ['← → 키', 'The ← → keys'],
  'turn.keys.how': ['한 장씩 앞뒤로 넘겨요. 주간은 ↑ ↓ 로도 넘겨요.', 'One page back or forward. Weeks also take ↑ ↓.'],
  'turn.note': ['시작일 이전, 종료일 이후로는 넘어가지 않아요', 'It stops at your start and end dates'],
  'turn.caption': ['잡고 넘기기', 'grab and turn'],

  'highlight.title': ['형광펜으로 하루를 칠해요', 'Highlight your day'],
  'highlight.cells': ['10분 칸 칠하기', 'Paint ten-minute cells'],
  'highlight.cells.how': [
    '팔레트에서 형광펜을 고르고, 타임테이블 칸을 끌어서 칠해요.',
    'Pick a highlighter on the palette and drag across the timetable.',
  ],
  'highlight.total.how': [
    '칠한 칸이 모여 하루 합계가 저절로 계산돼요.',
    'The painted cells add up to the day’s total.',
  ],
  'highlight.tools': ['글씨 · 밥 도구', 'Notes and meals'],
  'highlight.tools.how': [
    '칸 위에 짧게 적어 두거나, 밥 먹은 시간을 화살표로 남겨요.',
    'Jot a few words on the cells, or mark a meal with an arrow.',
  ],
  'highlight.note': ['숫자 키 1–7 로 형광펜을, E 로 지우개를 골라요', 'Keys 1–7 pick a pen, E the eraser'],

  'tasks.title': ['쓰고, 체크하고, 칠해요', 'Write, check, highlight'],
  'tasks.write': ['빈 줄을 눌러 쓰기', 'Click an empty line to write'],
  'tasks.write.how': [
    '할 일을 적고 Enter 를 누르면 아래 줄에 이어서 써요.',
    'Write a task; Enter takes you to the next line.',
  ],
  'tasks.box': ['체크 박스', 'The check box'],
  'tasks.box.how': ['누를 때마다 표시가 바뀌어요.', 'Each click changes the mark.'],
  'tasks.done': ['끝낸 일엔 형광펜', 'Done gets highlighted'],
  'tasks.done.how': [
    '○ 로 끝내면 그 일의 형광펜이 그어져요. 분류는 쓴 뒤 왼쪽 칸에서 골라요.',
    'Mark it ○ and its highlighter runs over it. Pick the pen in the left cell after writing.',
  ],
  'tasks.note': ['오른쪽 클릭으로 형광펜 색을 바꾸거나 내일로 미뤄요', 'Right-click to recolor or put it off'],
  'tasks.placeholder': ['눌러서 쓰기…', 'Click to write…'],
  'mark.1': ['완료', 'Done'],
  'mark.2': ['일부', 'Partly'],
  'mark.3': ['못함', 'Missed'],
  'mark.4': ['미룸', 'Moved'],

  'views.title': ['한 주, 하루, 한눈에', 'A week, a day, a glance'],
  'views.week': ['한 주를 한 장에', 'A week on one page'],
  'views.day': ['하루를 10분 단위로', 'A day, ten minutes at a time'],
  'views.month': ['한 달을 달력 한 장에', 'A month on one calendar'],
  'views.today': ['오늘로', 'Today'],
  'views.today.how': ['어디서든 오늘 장으로', 'Back to today from anywhere'],
  'views.settings.how': ['플래너 여러 권 · 형광펜 · 컬러', 'Planners · highlighters · colors'],
  'views.note': ['팔레트의 버튼으로도 똑같이 할 수 있어요', 'The palette’s buttons do the same'],
  'views.caption': ['여러 권도 한 앱에', 'many planners'],

  'pen.work': ['업무', 'Work'],
  'pen.focus': ['집중 업무', 'Focus Work'],
  'pen.meeting': ['미팅', 'Meeting'],
  'pen.study': ['학습', 'Study'],
  'pen.personal': ['개인', 'Personal'],
  'pen.mail': ['소통', 'Comms'],
  draft: ['기획서 초안', 'Draft proposal'],
  sorting: ['자료 정리', 'Sort files'],
  research: ['자료 조사', 'Research'],
  teamMeeting: ['팀 미팅', 'Team meeting'],
  weeklyMeeting: ['주간 회의', 'Weekly call'],
  minutes: ['회의록 공유', 'Send notes'],
  language: ['영어 스터디', 'Spanish'],
  exercise: ['운동 30분', 'Run 30 min'],
  checks: ['QA 정리', 'QA notes'],
  replies: ['메일 답장', 'Replies'],
  memo: ['내일 발표 준비', 'Prep the talk'],
  walk: ['산책', 'Walk'],
  gym: ['운동', 'Workout'],
})

/**
 * Read off the second parameter of lessonText.in, so code that passes a word along is checked
 * against the table's own signature and there is no separate list of keys to keep in step.
 */
export type LessonWord = Parameters<typeof lessonText.in>[1]
