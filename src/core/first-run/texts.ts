// The words of the welcome, in its window on the desktop and on the sheet of the touch forms.
import { textTable } from '../texts/text-table.ts'

/**
 * Korean comes first in each pair, English second. Names in braces are filled from the values that
 * the caller passes, so they must match in both languages and in the code: plannerLengthText hands
 * `n` and `days` to "length.years" and "length.months", but only `days` to "length.days". A
 * planner from 2026-01-01 to 2026-12-31 gives n = 1 and days = 365, which reads "1년 · 365일". Where
 * a count changes the English wording, an entry carries plural forms; the Korean needs none. The
 * line breaks inside some texts are part of the wording and belong in both languages. Keys ending
 * in "Touch" hold the wording for touch devices.
 */
export const welcomeText = textTable(
  {
    hello: ['반가워요!', 'Hello there!'],
    tagline: ['종이 플래너처럼 쓰는 플래너', 'A planner that works like paper'],
    taglineOn: ['종이 플래너처럼 쓰는 {system} 플래너', 'A {system} planner that works like paper'],
    taglineTouch: [
      '종이 플래너처럼 쓰는 휴대폰 · 태블릿 플래너',
      'A phone · tablet planner that works like a paper planner',
    ],
    lead: ['창 하나가 종이 한 장이에요.', 'One window is one sheet of paper.'],
    leadTouch: ['손으로 쓰던 종이 플래너 그대로예요.', 'Just like the one you kept by hand.'],
    'promise.paint': [
      '10분 칸 타임테이블에 형광펜으로 하루를 칠하고',
      'Paint your day on a 10‑minute timetable with highlighters,',
    ],
    'promise.marks': ['할 일은 펜으로 ○ △ × → 체크하고', 'mark tasks with a pen: ○ △ × →,'],
    'promise.turn': [
      '시작일부터 한 장씩, 책처럼 넘겨 써요',
      'and turn page by page from your start date, like a book.',
    ],

    pages: ['안내 쪽', 'Pages of the welcome'],
    page: ['{n}쪽, {title}', 'Page {n}, {title}'],
    plannerFirst: ['플래너를 먼저 만들어 주세요', 'Make a planner first'],
    skip: ['건너뛰기', 'Skip'],
    skipHelp: ['사용법을 건너뛰고 마지막 장으로', 'Skip the lessons and go to the last page'],
    closeHelp: ['닫기 (Alt+F4) — 플래너를 펼쳐요', 'Close (Alt+F4) — opens your planner'],

    'join.help': [
      '이미 Quillmoor 를 쓰는 기기의 플래너를 동기화로 가져와요',
      'Bring your planners over from a device that already has Quillmoor',
    ],
    'join.inline': [
      '다른 기기에서 이미 쓰고 있어요 — 동기화로 가져오기',
      'I use it on another device — sync my planners',
    ],
    'join.ask': ['다른 기기에서 이미 쓰고 있어요?', 'Already using it elsewhere?'],
    'join.go': ['동기화로 가져오기', 'Sync my planners'],
    'join.touch': ['다른 기기의 플래너를 동기화로 가져오기', 'Sync planners from another device'],
    'join.cardHelp': [
      '설정 → 동기화에서 다른 기기에 합류하면 그 기기의 플래너를 받아 와요',
      'Join another device in Settings → Sync to receive its planners',
    ],
    'join.connecting': ['플래너 창과 연결하는 중이에요…', 'Connecting to the planner window…'],
    'join.unavailable': ['이 버전에서는 동기화를 쓸 수 없어요. {reason}', 'This version can’t sync. {reason}'],
    'join.receiving': ['그룹의 플래너를 받아 오는 중이에요…', 'Fetching the group’s planners…'],
    'join.lost': ['기기를 모두 잃어버렸나요?', 'Lost all your devices?'],
    'join.restore': ['복구 코드로 되살리기', 'Restore with Recovery Code'],

    'form.first': ['첫 플래너를 만들어요', 'Make your first planner'],
    'form.another': ['플래너를 한 권 더 만들어요', 'Make another planner'],
    'form.lead': [
      '플래너는 한 권의 책이에요. 시작일이 첫 장이 되고, 종료일을 정하면 그날이 마지막 장이 돼요.',
      'A planner is a book. The start date is its first page; an end date, if you set one, is its last.',
    ],
    'form.leadTouch': [
      '플래너 한 권은 시작일부터 한 장씩 넘겨 쓰는 책이에요.',
      'A planner is a book you fill page by page from its start date.',
    ],
    'form.nameHelp': ['눌러서 이름 쓰기', 'Click to write a name'],
    'form.start': ['시작일 · 첫 장', 'Start date · first page'],
    'form.end': ['종료일 · 마지막 장', 'End date · last page'],
    'form.endHelp': ['끄면 종료일 없이 계속 넘어가요', 'Turn it off and the pages never end'],
    'form.dateHelp': ['눌러서 날짜 고르기', 'Click to pick a date'],
    'form.firstPage': ['첫 장이 되는 날', 'Your first page'],
    'form.endless': ['종료일 없이 계속 넘어가요', 'No end date: the pages go on'],
    'form.later': [
      '표지 색과 이름은 나중에\n설정에서 바꿀 수 있어요',
      'You can change the cover\nand name later in Settings',
    ],
    'form.switch': [
      '팔레트 맨 위에서\n다른 플래너로 바꿔 펼 수 있어요',
      'Switch to another planner\nat the top of the palette',
    ],

    'strip.before': ['시작일 이전으로는 안 넘어가요', 'no pages before this'],
    'strip.noEnd': ['종료일 없음', 'No end date'],
    'strip.goesOn': ['계속 넘어가요', 'it goes on and on'],
    'strip.stops': ['종료일에서 멈춰요', 'Stops at the end date'],
    'strip.open': [
      '시작일 {start} – 계속. 시작일 이전으로는 넘어가지 않고, 종료일이 없어 계속 넘어가요.',
      'From {start} on. There are no pages before the start date, and no end.',
    ],
    'strip.closed': [
      '기간 {start} – {end}. 시작일 이전과 종료일 이후로는 넘어가지 않아요.',
      'From {start} to {end}. There are no pages before the start date or after the end date.',
    ],

    'own.made': ['플래너를 만들었어요', 'Your planner is made'],
    'own.has': ['이미 플래너가 있어요', 'You already have a planner'],
    'own.madeLead': [
      '‘{name}’을(를) 펼쳐 두었어요. 이대로 써 나가면 돼요.',
      '“{name}” is open. Just keep writing in it.',
    ],
    'own.openLead': [
      '지금 펼쳐 둔 ‘{name}’ 플래너로 이어 쓰면 돼요. 한 권 더 만들어도 좋아요.',
      'Carry on in “{name}”, which is open now, or make another one.',
    ],
    'own.shelvedLead': [
      '‘{name}’ 플래너로 이어 쓰면 돼요. 팔레트 맨 위에서 펼칠 수 있어요.',
      'Carry on in “{name}”. You can open it at the top of the palette.',
    ],
    'own.leadTouch': [
      '이미 플래너가 있어요. 그대로 이어서 쓰거나 한 권 더 만들 수 있어요.',
      'You already have a planner. Carry on in it, or make another one.',
    ],
    'own.period': ['기간', 'Period'],
    'own.shelf': ['책장', 'Shelf'],
    'own.count': ['플래너 {n}권', { one: '{n} planner', other: '{n} planners' }],
    'own.manage': ['설정에서 관리해요', 'Manage them in Settings'],
    'own.manageWithSample': ['예시 플래너 포함 · 설정에서 관리해요', 'With the sample · manage them in Settings'],
    'own.another': ['새 플래너 한 권 더 만들기', 'Make another planner'],
    'own.anotherTouch': ['한 권 더 만들기', 'Make another one'],
    'own.from': ['{date}부터', 'From {date}'],
    'length.years': ['{n}년 · {days}일', '{n} year{n|s} · {days} days'],
    'length.months': ['{n}개월 · {days}일', '{n} month{n|s} · {days} days'],
    'length.days': ['{days}일', '{days} day{days|s}'],

    'ready.more': ['외 {n}권', 'and {n} more'],
    'ready.endless': ['종료일 없이 계속', 'no end date'],
    'ready.keepWaiting': ['계속 기다리기', 'Keep waiting'],
    'ready.sample': ['책장에 ‘예시 플래너’도 한 권 꽂아 뒀어요', 'There’s a “Sample Planner” on your shelf, too'],
    'ready.again': [
      '이 안내는 설정(Ctrl+,)에서\n언제든 다시 볼 수 있어요',
      'You can replay this guide anytime\nin Settings (Ctrl+,)',
    ],
    'ready.againTouch': [
      '이 안내는 설정 → 도움말에서 언제든 다시 볼 수 있어요.',
      'You can see this again anytime from Settings → Help.',
    ],
    'ready.tourNext': ['이어서 화면을 짧게 둘러볼 거예요.', 'A quick look around comes next.'],

    'flow.title': ['처음 안내', 'Welcome Guide'],
    'flow.begin': ['시작하기', 'Get Started'],
    'flow.next': ['다음', 'Next'],
    'flow.back': ['이전', 'Back'],
    'flow.open': ['펼치기', 'Open It'],
    'flow.failed': [
      '플래너를 만들지 못했어요. 한 번 더 눌러 주세요. ({reason})',
      'The planner couldn’t be made. Please try again. ({reason})',
    ],

    'tip.phone.tap': [
      '쓰고 싶은 곳을 누르면 그 자리로 다가가요.',
      'Tap where you want to write and the camera moves in.',
    ],
    'tip.phone.swipe': [
      '종이를 옆으로 쓸면 날이, 주간은 위아래로 쓸면 주가 넘어가요.',
      'Swipe sideways to turn a day, up or down to turn a week.',
    ],
    'tip.phone.paint': [
      '아래 필통에서 펜을 고르면 타임테이블을 칠해요.',
      'Pick a pen from the pencil case to paint the timetable.',
    ],
    'tip.tablet.pen': [
      '펜이나 손가락으로 쓰고 칠해요. 펜을 쓰면 손가락으로는 종이를 넘기고 다뤄요.',
      'Write and paint with a pen or a finger. Once you use a pen, fingers turn and move the paper.',
    ],
    'tip.tablet.corner': [
      '종이 아래 모서리를 잡고 끌면 책장처럼 넘어가요.',
      'Drag a bottom corner to turn the page, as in a book.',
    ],
    'tip.tablet.spread': ['가로로 두면 두 쪽이 나란히 펼쳐져요.', 'Turn the tablet sideways to see two pages.'],
    'tip.sync': [
      '설정 → 동기화에서 기기를 더 잇거나 복구 코드를 새로 만들 수 있어요.',
      'Add more devices or make a new recovery code in Settings → Sync.',
    ],
  },
  { particles: true },
)

/**
 * Has one value more than the `ready` field of FirstRunState. "waitedOut" is not stored there: it
 * is the "waiting" state seen after the time limit, which firstRunWaitedOut works out from the
 * clock. It therefore has to be chosen anew as time passes, and it gives way to "joined" when
 * firstRunStopWaiting finds a planner.
 */
export type ReadyVariant = 'created' | 'joined' | 'restored' | 'waiting' | 'waitedOut'

/**
 * Each variant needs both a ".title" and a ".body" under its own name, so a new ReadyVariant calls
 * for two entries here. The "waitedOut" body offers to make a new planner, in line with the
 * "newPlanner" action that firstRunNextAction gives after the same limit; while "waiting" is
 * shown, that button has no action.
 */
export const readyText = textTable({
  'created.title': ['준비 끝!', 'All set!'],
  'created.body': [
    '이제 첫 장을 펼쳐 볼까요? 오늘 할 일부터 한 줄 적어 보세요.',
    'Shall we open the first page? Start with one thing to do today.',
  ],
  'joined.title': ['플래너를 가져왔어요!', 'Your planners are here!'],
  'joined.body': [
    '다른 기기에서 쓰던 플래너가 이 기기에도 펼쳐져요. 한쪽에서 적으면 다른 쪽에도 곧 나타나요.',
    'The planners from your other device open here too. What you write on one soon shows up on the other.',
  ],
  'restored.title': ['플래너를 되찾았어요!', 'Your planners are back!'],
  'restored.body': [
    '복구 코드로 동기화 그룹에 다시 들어왔어요. 그동안 적은 기록이 그대로 펼쳐져요.',
    'Your recovery code brought you back into your sync group. Everything you wrote is still there.',
  ],
  'waiting.title': ['플래너를 받는 중이에요…', 'Fetching your planners…'],
  'waiting.body': [
    '그룹에 들어왔어요. 플래너가 도착하면 바로 펼칠 수 있어요.',
    'You’re in the group. You can open a planner as soon as it arrives.',
  ],
  'waitedOut.title': ['아직 플래너가 오지 않았어요', 'No planner has arrived yet'],
  'waitedOut.body': [
    '인터넷 연결을 확인해 주세요. 기다리는 동안 새 플래너를 만들어 시작할 수도 있어요.',
    'Please check your internet connection. You can also start with a new planner while you wait.',
  ],
})
