// The words of the desktop's tours. A step's title stands under its id, its text under the id and "+".
import { textTable } from '../../texts/text-table.ts'

/**
 * Holds each text as a pair, Korean first and English second, which steps.ts reads by id. A step's
 * id needs both its plain entry and the one with "+", or it no longer counts as a StepId there.
 * Longer endings such as "+sample", "+brief" and "+none" are variants that a builder picks by
 * hand. Names in braces are filled in by the caller and must be the same in both languages. Where
 * a count changes the English wording, one and other replace the single string. Spaces at the edge
 * of 'daily.memo+old', 'end+' and 'end+sample' matter, because those texts are joined to others.
 */
export const tourText = textTable({
  label: ['플래너 둘러보기 {number} / {count}: {title}', 'Planner tour {number} / {count}: {title}'],
  next: ['다음', 'Next'],
  nextHelp: ['다음 (→ 또는 Enter)', 'Next (→ or Enter)'],
  back: ['이전', 'Back'],
  backHelp: ['이전 (←)', 'Back (←)'],
  quit: ['끝내기', 'End tour'],
  endToWrite: ['둘러보기를 끝내면(Esc) 쓸 수 있어요.', 'End the tour (Esc) to write.'],
  quitHelp: ['둘러보기 끝내기 (Esc)', 'End the Tour (Esc)'],
  finish: ['마치기', 'Done'],
  finishFull: ['플래너로 돌아가기', 'Back to my planner'],
  finishHelp: ['둘러보기 마치기 (→ 또는 Enter)', 'Finish the tour (→ or Enter)'],
  keys: ['→ · Enter 다음    ← 이전    Esc 끝내기', '→ · Enter next    ← back    Esc end'],
  changeHelp: ['설정 → 메모지 · 스티커에서 단축키 바꾸기', 'Change the shortcut in Settings → Memo Pads & Stickers'],
  keepAskInfo: [
    '둘러보는 동안 메모지 {n}장을 붙였어요. 지우면 연습한 메모지가 플래너 왼쪽과 종이에 남지 않아요. Ctrl+Z 로 되돌릴 수 있어요.',
    {
      one: '{n} memo pad was stuck during the tour. Delete it and the practice pad won’t stay left of the planner or on the paper. Ctrl+Z undoes it.',
      other:
        '{n} memo pads were stuck during the tour. Delete them and the practice pads won’t stay left of the planner or on the paper. Ctrl+Z undoes it.',
    },
  ],

  'daily.intro': ['하루 한 장, 일간', 'One day, one page: Daily'],
  'daily.intro+': [
    '하루를 종이 한 장에 적는 페이지예요. 위에서부터 차례로 둘러볼게요. 맨 위 DATE 에는 그날 날짜가 적혀 있어요.',
    'A whole day fits on one sheet. Let’s go through it from the top, where DATE tells you which day it is.',
  ],
  'daily.intro+sample': [
    '하루를 종이 한 장에 적는 페이지예요. 예시 플래너를 잠깐 펼쳐 위에서부터 차례로 보여 드리고, 다 보면 보던 플래너로 돌아가요.',
    'A whole day fits on one sheet. We’ve opened the sample planner to show you around from the top; afterwards you’re back in your own.',
  ],
  'daily.dday': ['D-DAY 붙이기', 'Add a D-DAY'],
  'daily.dday+': [
    'D-DAY 칸을 누르면 이 날에 붙일 D-day 를 골라요. 저장해 둔 D-day 에서 고르거나 새로 만들 수 있고, 하루에 두 개까지 붙어요.',
    'Click the D-DAY box to pin a countdown to this day. Pick a saved one or make a new one, up to two a day.',
  ],
  'daily.dday-rule': ['D-day 는 날마다 따로', 'Each day has its own'],
  'daily.dday-rule+': [
    'D-day 는 붙인 날에만 있고 다음 날로 저절로 넘어가지 않아요. 전날 것을 그대로 쓰려면 ‘어제와 같게’ 를 눌러요. 자주 쓰는 D-day 는 설정 → D-day 에 저장해 두고, 팔레트의 D-day 로도 붙여요.',
    'A D-day stays on the day you pin it to. “Same as Yesterday” takes over the day before’s. Save your favorites in Settings → D-day; the palette’s D-day button pins them too.',
  ],
  'daily.comment': ['COMMENT', 'COMMENT'],
  'daily.comment+': [
    '오늘을 한 줄로 남기는 칸이에요. 칸을 누르면 바로 쓸 수 있고, 길어지면 글자가 알아서 작아져요.',
    'Your day in one line. Click and write; the letters shrink to fit as it grows.',
  ],
  'daily.dayoff': ['DAY OFF', 'DAY OFF'],
  'daily.dayoff+': [
    'COMMENT 옆 ▾ 에서 DAY OFF 를 고르면 칸에 DAY OFF 가 크게 찍혀요. 쉬는 날은 연속 기록을 끊지 않고, 적어 둔 COMMENT 도 그대로 남아요.',
    'Choose DAY OFF from the ▾ beside COMMENT to stamp the box. A day off doesn’t break your streak, and your comment is kept.',
  ],
  'daily.task-write': ['TASKS — 먼저 쓰기', 'TASKS — write first'],
  'daily.task-write+': [
    '할 일은 아무 줄이나 눌러 바로 적어요. 가운데 줄에 적어도 그 줄에 그대로 남아요. Enter 는 아랫줄로, ↑ ↓ 는 윗줄·아랫줄로 옮겨요.',
    'Click any line and write; a task stays on the line you chose. Enter goes to the next line, ↑ ↓ move up and down.',
  ],
  'daily.task-category': ['분류는 나중에', 'Sort it later'],
  'daily.task-category+': [
    '다 쓴 뒤 할 일의 왼쪽 칸을 누르면 형광펜(분류)을 골라요. 펜 색을 정하고 쓰는 게 아니라, 쓰고 나서 색을 정해요. 이미 쓰는 형광펜을 고르면 그 묶음 아래로 모여요.',
    'Once it’s written, click the cell to its left to give it a highlighter. Words first, color after. Tasks of one highlighter gather together.',
  ],
  'daily.marks': ['○ △ × → 표시', 'The marks ○ △ × →'],
  'daily.marks+': [
    '오른쪽 점선 칸을 누를 때마다 ○ 완료, △ 일부, × 못함, → 미룸, 빈 칸 순서로 바뀌어요. ○ 를 치면 그 할 일에 분류 색 형광펜이 그어져요.',
    'Each click on the dotted box gives the next mark: ○ done, △ partly, × missed, → moved, then empty again. A ○ runs the task’s highlighter over it.',
  ],
  'daily.carry': ['→ 는 다음 날로', '→ moves to tomorrow'],
  'daily.carry+': [
    '→ 미룸을 치면 그 할 일이 다음 날로 저절로 넘어가요. 다음 날에는 같은 형광펜 묶음 바로 아래로 들어가요. 다른 표시로 바꾸면, 아직 손대지 않은 넘긴 할 일은 다시 거둬 와요.',
    'Mark a task → and it appears on the next day, under the others of its highlighter. Change the mark and it’s taken back, as long as you haven’t touched it there.',
  ],
  'daily.memo': ['LINKS', 'LINKS'],
  'daily.memo+': [
    '할 일 아래 둥근 칸은 링크 칸이에요. 칸을 눌러 주소를 적거나 붙여 넣으면 사이트 그림과 제목이 카드로 보이고, 카드를 누르면 열려요.',
    'The round boxes under your tasks hold links. Type or paste an address and it becomes a card with the site’s picture and title; click the card to open it.',
  ],
  'daily.memo+old': [' 예전 메모는 저절로 이 칸으로 옮겨져요.', ' Older memos move in here by themselves.'],
  'daily.timetable': ['TIMETABLE 칠하기', 'Paint the TIMETABLE'],
  'daily.timetable+': [
    '팔레트에서 형광펜을 고르고 칸을 끌어 칠해요. 한 줄이 한 시간({fromPhrase} — TIMETABLE ▾ 에서 바꿔요), 한 칸이 10분이에요. 같은 색으로 다시 칠하면 지워지고, 지우개(E)로도 지워요.',
    'Pick a highlighter on the palette and drag across the cells. A row is an hour ({fromPhrase}; change that under TIMETABLE ▾), a cell ten minutes. Paint over in the same color to erase, or use the eraser (E).',
  ],
  'daily.total': ['TOTAL TIME', 'TOTAL TIME'],
  'daily.total+': [
    '타임테이블에 칠한 시간을 더한 값이에요. 어떤 형광펜을 더할지는 설정 → 형광펜의 ‘TOTAL TIME 에 포함’ 으로 정해요. 빼 둔 형광펜(처음에는 개인 · 휴식·이동)은 칠해도 더하지 않아요.',
    'The time you painted, added up. Choose which pens count with “Count in TOTAL TIME” in Settings → Highlighters. Those left out (at first, personal time and rest) add nothing.',
  ],
  'daily.pens': ['펜 이름과 색', 'Pen names and colors'],
  'daily.pens+': [
    '팔레트의 형광펜은 타임테이블을 칠할 때 써요. 숫자 키로도 골라요. 펜을 두 번 누르면 이름 · 색 · TOTAL TIME 포함을 바꿀 수 있고, 이미 칠한 칸까지 바꿀지, 앞으로만 바꿀지 고를 수 있어요.',
    'These pens paint the timetable; the number keys pick them too. Double-click one to change its name, its color and whether it counts, for what you’ve painted already or only from now on.',
  ],
  'daily.text-meal': ['글씨 · 밥', 'Notes and meals'],
  'daily.text-meal+': [
    '글씨를 고르고 타임테이블 칸을 누르면 그 자리에 짧게 적을 수 있어요. 밥은 시작 칸부터 끝 칸까지 끌면 밥 아이콘과 끝나는 시각까지 화살표가 그려져요. 한 칸만 끌면 10분, 누르기만 하면 1시간이에요.',
    'With the text tool, click a cell to jot a few words there. With the meal tool, drag from start to end for an icon and an arrow. One cell is ten minutes; a plain click is an hour.',
  ],
  'daily.color': ['오늘의 컬러', 'Today’s color'],
  'daily.color+': [
    '이 날의 강조색을 골라요. TOTAL TIME, 날짜의 요일, D-day 숫자, ○△× 표시가 이 색으로 바뀌어요. 색을 오른쪽 클릭하면 기본 컬러로 정해요.',
    'Pick this day’s accent. TOTAL TIME, the weekday, D-day numbers and the ○△× marks take it on. Right-click a color to make it the default.',
  ],
  'daily.turn': ['넘기기', 'Turning pages'],
  'daily.turn+': [
    '← → 나 Ctrl+[ Ctrl+], 팔레트의 ‹ › 로 넘겨요. 종이 아래 모서리를 누르거나 잡고 끌어도, 터치패드를 두 손가락으로 옆으로 쓸어도 넘어가요. T 나 팔레트의 ‘오늘’ 을 누르면 오늘로 가요.',
    'Turn with ← →, Ctrl+[ and Ctrl+], or the palette’s ‹ ›. You can also click or drag a bottom corner, or swipe the touchpad with two fingers. T or “Today” takes you to today.',
  ],

  'pads.peel': ['메모지 떼어 붙이기', 'Peel off a memo pad'],
  'pads.peel+': [
    '팔레트의 [꾸미기] 를 누르면 서랍이 열려요 — [메모지] 탭에서 골라요. 맨 위 장을 끌어 플래너 왼쪽에 붙여요 — 들고 있는 동안 위는 항상 보기, 아래는 오늘 기록 칸이 보여요. 누르기만 해도 오늘 기록에 붙고, Ctrl+N 으로도 만들어요.',
    '“Decorate” on the palette opens a drawer with a tab of memo pads. Drag the top sheet to the left of your planner: up top it’s always shown, below it belongs to the day. A plain click sticks it to the day, and so does Ctrl+N.',
  ],
  'pads.peel+brief': [
    '팔레트의 [꾸미기] › [메모지] 에서 메모지를 한 장 떼어 플래너 왼쪽에 붙여요 (위 항상 보기 · 아래 오늘 기록). Ctrl+N 으로도 만들어요. 자세한 것은 설정 → 튜토리얼의 ‘메모지 · 스티커’ 에서 봐요.',
    'Take a memo pad from “Decorate” on the palette and stick it to the left of your planner, or press Ctrl+N. There’s more under “Memo Pads & Stickers” in Settings → Tutorials.',
  ],
  'pads.pin': ['항상 보기 · 오늘 기록', 'Always, or for the day'],
  'pads.pin+': [
    '플래너 왼쪽 위에 붙인 메모지는 어느 장에서나 보이고 (항상 보기), 아래에 붙인 메모지는 그 날 장에만 보여요 (오늘 기록 — 윗변에 날짜). 끌어서 칸을 옮기면 종류도 바뀌어요. 장을 넘기면 아래 칸은 그 장의 날 것으로 바뀌고 위 칸은 그대로 남아요. 플래너 창을 옮기면 왼쪽 메모지도 같이 와요.',
    'Memo pads at the upper left show beside every page. Those below show only on their day, and wear its date. Drag one across to change that. When you turn the page the lower ones change and the upper ones stay; move the window and they all come along.',
  ],
  'pads.paper': ['종이에 붙이기 · 스티커', 'On the page · stickers'],
  'pads.paper+': [
    '메모지를 끌어 종이 위에 놓으면 그 날 장에 붙어요. 오른쪽 클릭 › ‘종이에 붙이기’ · ‘왼쪽으로 떼기’ 로도 옮겨요. 스티커는 종이 위에만 붙어요 — 서랍의 [스티커] 에서 끌어다 놓아요.',
    'Drop a memo pad on the paper and it sticks to that day’s page; its right-click menu moves it on and off too. Stickers go only on the paper: drag them from the drawer’s “Stickers” tab.',
  ],
  'pads.task': ['할 일로 바꾸기', 'Turn it into tasks'],
  'pads.task+': [
    '메모지를 오른쪽 클릭하고 ‘할 일로 바꾸기’ 를 고르면 줄마다 그 날 할 일이 돼요. 거꾸로, 할 일 메뉴의 ‘메모지로 바꾸기’ 로 할 일을 메모지로 만들어요. 둘 다 Ctrl+Z 로 되돌려요.',
    'Right-click a memo pad to turn each of its lines into a task of the day. A task’s menu does the opposite and makes it a pad. Ctrl+Z takes back either.',
  ],
  'pads.hotkey': ['빠른 메모지 단축키', 'The quick memo pad key'],
  'pads.hotkey+': [
    '단축키: {key}. 다른 앱을 쓰다가 이 키를 누르면 메모지 판이 뜨고, 한 번 더 누르면 닫혀요. 플래너에서는 왼쪽에 새 메모지가 붙어요. 지금 눌러서 메모지 판을 열어 보세요. 글은 한/영 키로 바꿔 써요. 키는 [바꾸기] 로 바꿔요.',
    'Press {key} in another app and the Memo Board comes up; press it again to close it. In the planner the key sticks a new memo pad on the left. Try it now to see the board. “Change” lets you pick another key.',
  ],
  'pads.hotkey+none': [
    '다른 앱을 쓰다가 단축키 하나로 메모지 판을 열 수 있어요. 지금은 단축키가 없어요. [바꾸기] 를 눌러 설정 → 메모지 · 스티커에서 정해요.',
    'One key can open the Memo Board over another app. None is set yet: “Change” takes you to Settings → Memo Pads & Stickers.',
  ],
  'pads.hotkey+brief': [
    '단축키: {key}. 다른 앱을 쓰다가 이 키를 누르면 메모지 판이 뜨고, 한 번 더 누르면 닫혀요. 플래너에서는 왼쪽에 새 메모지가 붙어요. 키는 설정 → 메모지 · 스티커에서 바꿔요.',
    'Press {key} in another app and the Memo Board comes up; press it again to close it. In the planner the key sticks a new memo pad on the left. Change the key in Settings → Memo Pads & Stickers.',
  ],
  'pads.hotkey+briefNone': [
    '단축키 하나로 다른 앱 위에 메모지 판을 열 수 있어요. 설정 → 메모지 · 스티커에서 키를 정해요.',
    'One key can open the Memo Board over another app. Choose it in Settings → Memo Pads & Stickers.',
  ],

  'weekly.intro': ['한 주 한 장, 주간', 'One week, one page'],
  'weekly.intro+': [
    '주간은 한 주를 한 장에 봐요. W 나 Ctrl+1, 팔레트의 ‘주간’ 으로 바꾸고, 일간으로는 D 나 Ctrl+2 로 돌아가요.',
    'Weekly shows the whole week on one sheet. Get here with W, Ctrl+1 or “Weekly” on the palette, and back to Daily with D or Ctrl+2.',
  ],
  'weekly.goal': ['MY GOAL', 'MY GOAL'],
  'weekly.goal+': [
    '맨 위 칸에 이번 주 목표를 적어 보세요. 책장 플래너 카드의 ‘통계 보기’ OVERVIEW 에도 이번 주 목표로 보여요.',
    'Write this week’s goal at the top. It also shows in the OVERVIEW under “Statistics” on the planner’s card on the shelf.',
  ],
  'weekly.review': ['REVIEW OF THE WEEK', 'REVIEW OF THE WEEK'],
  'weekly.review+': [
    '오른쪽 위의 별로 이번 주를 매겨요. 한 주를 마무리하는 날 별을 눌러 돌아보고, 같은 별을 한 번 더 누르면 지워져요.',
    'When the week is over, look back and give it stars. Click the same star again to clear them.',
  ],
  'weekly.days': ['아래는 일간과 같아요', 'The same as Daily'],
  'weekly.days+': [
    '요일 칸의 할 일, ○△×→ 표시, 타임테이블은 일간과 같은 기록이라 어느 쪽에서 적어도 함께 바뀌어요. 날짜를 누르면 그날 일간으로 가요.',
    'Each column holds the very tasks, marks and timetable of its daily page: write on either and both change. Click a date to open that day.',
  ],

  'home.intro': ['한 달을 한 장에, 월간', 'One month, one page'],
  'home.intro+': [
    '월간은 한 달을 달력 한 장에 모아 봐요. M 이나 Ctrl+0, 팔레트의 ‘월간’ 으로 열고 ← → 로 달을 넘겨요. 통계는 책장의 플래너 카드 ‘통계 보기’ 에 있어요.',
    'Monthly gathers the month on one calendar. Open it with M, Ctrl+0 or “Monthly” on the palette, and turn months with ← →. Your statistics are on the shelf, under “Statistics” on the planner’s card.',
  ],
  'home.calendar': ['날마다 한 칸', 'A box for every day'],
  'home.calendar+': [
    '칸마다 그 날의 할 일 · D-day · 칠한 시간이 보여요. 칸을 누르면 그 날 일간으로 가고, 오른쪽 클릭으로 할 일을 더하거나 D-day 를 붙여요.',
    'Each box shows the day’s tasks, D-days and painted time. Click it to open that day; right-click to add a task or pin a D-day.',
  ],
  'home.plan': ['이달의 계획', 'This month’s plan'],
  'home.plan+': [
    '오른쪽에는 이달의 목표 · D-day · 습관 · 할 일 · 메모를 적어요. 습관은 날마다 동그라미를 눌러 채워요.',
    'The right side is for the month’s goals, D-days, habits, tasks and notes. Click a habit’s circle each day to fill it in.',
  ],

  'front.motto': ['첫 장에 하고 싶은 말', 'Words for the first page'],
  'front.motto+': [
    '일간 맨 앞, 표지 다음 장이에요. 여기에 적고 싶은 말을 적을 수 있어요. 가운데를 눌러 바로 써 보세요.',
    'This is the page right after the cover, for words you want to keep. Click the middle and try it.',
  ],
  'front.motto+sample': [
    '일간 맨 앞, 표지 다음 장이에요. 여기에 적고 싶은 말을 적을 수 있어요. 내 플래너에서는 첫날에서 ← 로 한 장 넘기면 나오는 이 장의 가운데를 눌러 바로 써요.',
    'This is the page right after the cover, for words you want to keep. In your own planner, press ← on the first day and click the middle to write.',
  ],
  'front.cover': ['표지', 'The cover'],
  'front.cover+': [
    '맨 앞 장은 표지예요. 설정 → PDF로 뽑기에서 표지부터 뽑아 인쇄하면 실제 책처럼 가질 수 있어요. 이름과 표지 색은 설정 → 플래너에서 바꿔요.',
    'The very first page is the cover. Make a PDF in Settings → Print & PDF and print it, cover and all, for a real book. Change the name and color in Settings → Planners.',
  ],
  end: ['다 둘러봤어요', 'That’s the tour'],
  'end+': ['이제 보던 페이지로 돌아갈게요. ', 'Now back to the page you were on. '],
  'end+sample': [
    '이제 보던 플래너로 돌아갈게요. 예시 플래너는 책장에 그대로 있어서 언제든 펼쳐 볼 수 있어요. ',
    'Now back to your planner. The Sample Planner stays on your shelf, so you can open it anytime. ',
  ],
  'end+again': [
    '둘러보기는 도움말(F1)이나 설정 → 튜토리얼에서 언제든 다시 볼 수 있어요.',
    'You can replay the tour anytime from Help (F1) or Settings → Tutorials.',
  ],
})
