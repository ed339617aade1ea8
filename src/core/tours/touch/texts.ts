// The words of the touch tour. Those that begin with a blank are only ever appended.
import { textTable } from '../../texts/text-table.ts'

/**
 * Each entry holds the Korean text first and the English second; the order is the only thing that
 * tells them apart. The keys form `TextId` in the steps, so renaming one shows up there as a type
 * error. Variants for phone, rail and bar repeat whole sentences, as `sync.body` and `sync.bar`
 * do, so a change of fact must be made in each. The blank at the end of `end.partSample` is needed
 * because another text follows it. In `count` the two languages place `{n}` and `{count}` in
 * opposite order, so they must be filled by name.
 */
export const guideText = textTable({
  'intro.title': ['짧게 둘러볼까요?', 'Take a quick tour?'],
  'intro.body': [
    '1분이면 돼요. 예시 플래너를 잠깐 펼쳐서 화면을 하나씩 짚어 드릴게요. 다 보면 내 플래너로 돌아와요.',
    'It takes a minute. We’ll open the sample planner for a moment and point things out one by one, then bring you back to your planner.',
  ],
  'intro.bodyNoSample': [
    '1분이면 돼요. 화면을 하나씩 짚어 드릴게요.',
    'It takes a minute. We’ll point things out one by one.',
  ],
  'book.title': ['펼친 플래너', 'Your open planner'],
  'book.body': [
    '지금 펼친 플래너예요. 누르면 다른 플래너로 바꾸거나 새로 만들어요.',
    'This is the planner you have open. Tap to switch planners or make a new one.',
  ],
  'book.sample': [' 지금은 예시 플래너를 펼쳐 뒀어요.', ' The sample planner is open right now.'],
  'book.rail': [
    '레일 맨 위의 책이 펼친 플래너예요. 누르면 플래너를 바꾸고, 펜슬과 손 · 설정도 여기 있어요.',
    'The book at the top of the rail is your open planner. Tap it to switch planners, choose how pen and fingers work, or open Settings.',
  ],
  'book.railAndroid': [
    '레일 맨 위의 책이 펼친 플래너예요. 누르면 플래너를 바꾸고, 손과 펜 · 설정도 여기 있어요.',
    'The book at the top of the rail is your open planner. Tap it to switch planners, choose how pen and fingers work, or open Settings.',
  ],
  'book.bar': ['더 보기 메뉴 맨 위에 펼친 플래너가 있어요.', 'Your open planner is at the top of the More menu.'],
  'book.barRoomy': [
    '막대 왼쪽 끝의 책이 펼친 플래너예요. 누르면 플래너를 바꾸고, 손과 펜 · 설정도 여기 있어요.',
    'The book at the left end of the bar is your open planner. Tap it to switch planners, choose how pen and fingers work, or open Settings.',
  ],
  'kind.title': ['주간 · 일간 · 월간', 'Weekly · Daily · Monthly'],
  'kind.body': [
    '한 주를 한 장에, 하루를 한 장에, 그리고 한 달을 한 장에. 여기서 오가고, ‘오늘’을 누르면 언제든 오늘로 와요.',
    'A week on a page, a day on a page, and a month on a page. Switch here, and tap “Today” to jump back to today.',
  ],
  'turn.title': ['옆으로 넘기기', 'Turn the page'],
  'turn.body': [
    '종이 가운데를 왼쪽으로 쓸면 다음 날, 오른쪽으로 쓸면 전날이에요. 한 장 넘겨 보세요.',
    'Swipe the middle of the page left for the next day, right for the day before. Try turning one.',
  ],
  'turn.edge': [
    '종이 바깥 가장자리나 아래 모서리를 잡고 옆으로 넘겨요. 한 장 넘겨 보세요.',
    'Grab the outer edge or a bottom corner and turn sideways. Try turning one.',
  ],
  'turn.finger': [
    '손가락으로 종이를 옆으로 쓸면 넘어가요. 한 장 넘겨 보세요.',
    'Swipe the page sideways with a finger to turn it. Try turning one.',
  ],
  'turn.talkBack': [' TalkBack 에서는 ‘넘겨 보기’ 단추로 넘겨요.', ' With TalkBack, use the “Turn it for me” button.'],
  'tools.title': ['필통', 'Pencil case'],
  'tools.body': [
    '형광펜과 지우개 · 글씨 · 밥시간이 들어 있어요. 위에 뜬 이름표가 지금 든 도구와 그 색이에요. 형광펜을 하나 골라 보세요.',
    'Highlighters, the eraser, text and mealtimes are in here. The tag above shows the tool in your hand and its color. Pick a highlighter.',
  ],
  'tools.railTitle': ['레일의 도구', 'Tools'],
  'tools.barTitle': ['도구', 'Tools'],
  'tools.rail': [
    '오늘의 컬러, 형광펜, 지우개 · 글씨 · 밥이 여기 있어요. 형광펜을 하나 골라 보세요.',
    'Today’s color, highlighters, the eraser, text and meals are here. Pick a highlighter.',
  ],
  'tools.bar': [
    '오늘의 컬러, 형광펜, 지우개 · 글씨 · 밥이 여기 있어요. 도구 메뉴에서 형광펜을 골라 보세요.',
    'Today’s color, highlighters, the eraser, text and meals are here. Pick a highlighter from the Tools menu.',
  ],
  'paint.title': ['타임테이블 칠하기', 'Paint your time'],
  'paint.body': [
    '한 줄이 한 시간, 한 칸이 10분이에요. 칸을 손가락으로 끌어 칠해 보세요. 같은 색으로 다시 칠하면 지워져요.',
    'Each row is an hour, each cell ten minutes. Drag across the cells to paint. Paint over with the same color to erase.',
  ],
  'paint.view': [
    '한 줄이 한 시간, 한 칸이 10분이에요. 칸을 끌어 칠하고, 같은 색으로 다시 칠하면 지워져요.',
    'Each row is an hour, each cell ten minutes. Drag across the cells to paint; paint over with the same color to erase.',
  ],
  'paint.tablet': [
    '한 줄이 한 시간, 한 칸이 10분이에요. 펜이나 손가락으로 칸을 끌어 칠해 보세요. 같은 색으로 다시 칠하면 지워져요.',
    'Each row is an hour, each cell ten minutes. Drag across the cells with the pen or a finger to paint. Paint over with the same color to erase.',
  ],
  'paint.tabletPen': [
    '한 줄이 한 시간, 한 칸이 10분이에요. 펜으로 칸을 끌어 칠해 보세요. 손가락은 넘기고 누르는 데 써요.',
    'Each row is an hour, each cell ten minutes. Drag across the cells with the pen to paint. Fingers are for turning and tapping.',
  ],
  'write.title': ['할 일 적기', 'Write a task'],
  'write.body': [
    '빈 줄을 눌러 한 줄 적어 보세요. 오른쪽 칸은 ○ △ × → 표시예요. 위의 쓰기 · 시간으로 오가고, ⤡ 를 누르면 한 장 전체로 돌아가요.',
    'Tap an empty line and write one. The box on the right takes ○ △ × →. Switch with Write · Time above; ⤡ shows the whole page.',
  ],
  'write.view': [
    '줄을 누르면 바로 적어요. 오른쪽 칸은 ○ △ × → 표시예요. 위의 쓰기 · 시간으로 오가고, ⤡ 를 누르면 한 장 전체로 돌아가요.',
    'Tap a line to write. The box on the right takes ○ △ × →. Switch with Write · Time above; ⤡ shows the whole page.',
  ],
  'write.tablet': [
    '빈 줄을 눌러 한 줄 적어 보세요. 오른쪽 칸은 ○ △ × → 표시예요.',
    'Tap an empty line and write one. The box on the right takes ○ △ × →.',
  ],
  'write.tabletView': [
    '줄을 누르면 바로 적어요. 오른쪽 칸은 ○ △ × → 표시예요.',
    'Tap a line to write. The box on the right takes ○ △ × →.',
  ],
  'dday.title': ['D-DAY', 'D-DAY'],
  'dday.body': [
    'D-DAY 칸을 누르면 이 날에 붙일 D-day 를 골라요. 하루에 두 개까지, 자주 쓰는 건 설정에 저장해 둬요.',
    'Tap the D-DAY box to pin a countdown to this day, up to two a day. Save the ones you use often in Settings.',
  ],
  'share.title': ['이미지로 공유', 'Share as an image'],
  'share.body': [
    '오늘 장을 이미지로 만들어요. 스토리에 꽉 차는 9:16, 인스타그램 피드에 딱 맞는 3:4 중에 골라요.',
    'Turn the day’s page into an image: 9:16 fills a story, 3:4 fits an Instagram post.',
  ],
  'weekly.title': ['주간은 위아래로', 'Weekly turns up and down'],
  'weekly.body': [
    '주간은 위쪽이 묶여 있어요. 위로 쓸어 올리면 다음 주, 내리면 지난주예요. 옆으로 밀면 요일마다 멈춰요. 한 주 넘겨 보세요.',
    'The weekly page is bound at the top. Swipe up for next week, down for last week; slide sideways to move between days. Try turning a week.',
  ],
  'weekly.book': [
    '주간은 위쪽이 묶여 있어요. 아래 가장자리를 잡고 위로 넘기면 다음 주예요. 한 주 넘겨 보세요.',
    'The weekly page is bound at the top. Lift the bottom edge up for next week. Try turning one.',
  ],
  'home.title': ['한 달 한 장, 월간', 'One Month per Page: Monthly'],
  'home.body': [
    '월간은 한 달을 펼친 다이어리처럼 한 장에 봐요. 칸마다 그 날의 할 일 · D-day · 칠한 시간이 보이고, 칸을 누르면 그 날 일간으로 가요.',
    'Monthly shows a whole month on one page, like an open diary. Each day shows its tasks, D-days and painted time — tap a day to open it in Daily.',
  ],
  'home.phone': [' 위의 ‘월간’ 을 누르면 열려요.', ' Tap “Monthly” at the top to open it.'],
  'home.rail': [' 레일의 ‘월간’ 을 누르면 열려요.', ' Tap “Monthly” on the rail to open it.'],
  'home.bar': [' 막대의 쪽 메뉴에서 ‘월간’ 을 골라 열어요.', ' Choose “Monthly” from the bar’s page menu.'],
  'front.title': ['표지와 첫 장', 'Cover and first page'],
  'front.phone': [
    '일간 맨 앞에는 표지와 첫 장이 있어요. 첫 장에는 적어 두고 싶은 말을 써요. 첫날에서 오른쪽으로 쓸면 나와요.',
    'Your daily pages open with a cover and a first page. Write the words you want to keep on the first page. Swipe right on the first day to get there.',
  ],
  'front.tablet': [
    '일간 맨 앞에는 표지와 첫 장이 있어요. 첫 장에는 적어 두고 싶은 말을 써요. 첫날에서 전날 쪽으로 넘기면 나와요.',
    'Your daily pages open with a cover and a first page. Write the words you want to keep on the first page. Turn back from the first day to get there.',
  ],
  'front.rest': [
    ' 플래너 이름 · 기간 · 표지 색은 설정 → 플래너에서 바꿔요.',
    ' Change the planner’s name, dates and cover color in Settings → Planners.',
  ],
  'sync.title': ['내 기기끼리 동기화', 'Sync your devices'],
  'sync.body': [
    '설정 → 동기화에서 계정 없이 내 기기끼리 플래너를 맞춰요. 적는 동안 한 글자씩 다른 기기에도 나타나고, 종단간 암호화라 서버도 읽을 수 없어요.',
    'In Settings → Sync, keep your planner in step across your devices — no account needed. Every letter shows up on your other devices as you write, end-to-end encrypted so not even the server can read it.',
  ],
  'sync.bar': [
    '더 보기 → 설정 → 동기화에서 계정 없이 내 기기끼리 플래너를 맞춰요. 적는 동안 한 글자씩 다른 기기에도 나타나고, 종단간 암호화라 서버도 읽을 수 없어요.',
    'In More → Settings → Sync, keep your planner in step across your devices — no account needed. Every letter shows up on your other devices as you write, end-to-end encrypted so not even the server can read it.',
  ],
  'devices.title': ['새 기기 · 복구 코드', 'New devices · recovery code'],
  'devices.body': [
    '새 기기는 QR 코드나 8자리 코드로 이어요. 동기화를 처음 켤 때 받는 25자 복구 코드는 기기를 모두 잃었을 때 플래너를 되살리는 열쇠예요. 꼭 적어 두세요.',
    'Add a new device with a QR code or an 8-character code. The 25-character recovery code you get when you first turn on sync is how you get your planners back if you lose every device. Write it down.',
  ],
  'desk.title': ['배경 꾸미기', 'Pick your background'],
  'desk.body': [
    '설정 → 배경에서 바닷가 · 학교 책상 같은 여러 가지 배경을 골라요. 해가 지면 배경 조명이 저절로 켜지고, ‘저녁엔 조명 켜기’로 끌 수 있어요.',
    'In Settings → Background, choose from many backgrounds like Beach and School Desk. The lamp comes on by itself at sunset; switch off “Evening Light” if you’d rather it didn’t.',
  ],
  'desk.bar': [
    '더 보기 → 설정 → 배경에서 바닷가 · 학교 책상 같은 여러 가지 배경을 골라요. 해가 지면 배경 조명이 저절로 켜지고, ‘저녁엔 조명 켜기’로 끌 수 있어요.',
    'In More → Settings → Background, choose from many backgrounds like Beach and School Desk. The lamp comes on by itself at sunset; switch off “Evening Light” if you’d rather it didn’t.',
  ],
  'pens.title': ['형광펜은 내 마음대로', 'Make the highlighters yours'],
  'pens.phone': [
    '필통의 펜을 길게 눌러 형광펜 설정을 열어요.',
    'Touch and hold a pen in the pencil case to open highlighter settings.',
  ],
  'pens.rest': [
    ' 이름과 색을 바꾸고, 펜을 더하거나 빼고, 휴식처럼 TOTAL TIME 에 넣지 않을 펜도 정할 수 있어요.',
    ' Rename and recolor them, add or remove pens, and choose ones like Rest to leave out of TOTAL TIME.',
  ],
  'pens.rail': [
    '레일의 펜을 길게 눌러 형광펜 설정을 열어요.',
    'Touch and hold a pen on the rail to open highlighter settings.',
  ],
  'pens.bar': [
    '도구 메뉴의 펜을 길게 눌러 형광펜 설정을 열어요.',
    'Touch and hold a pen in the Tools menu to open highlighter settings.',
  ],
  'end.title': ['다 둘러봤어요!', 'That’s the tour!'],
  'end.body': [
    '예시 플래너는 책장에 그대로 있어요. 이 둘러보기는 설정 → 도움말에서 언제든 다시 볼 수 있어요.',
    'The sample planner stays on your shelf. You can replay this tour anytime from Settings → Help.',
  ],
  'end.bodyNoSample': [
    '이 둘러보기는 설정 → 도움말에서 언제든 다시 볼 수 있어요.',
    'You can replay this tour anytime from Settings → Help.',
  ],
  'end.partTitle': ['다 봤어요!', 'That’s it!'],
  'end.partSample': ['예시 플래너는 책장에 그대로 있어요. ', 'The sample planner stays on your shelf. '],
  'end.partBody': [
    '다른 부분도 설정 → 도움말 → 튜토리얼에서 골라 볼 수 있어요.',
    'You can pick another part anytime from Settings → Help → Tutorials.',
  ],
  'news.title': ['새로 생긴 기능', 'What’s new'],
  'news.body': [
    '동기화, 배경 꾸미기, 형광펜 바꾸기를 짧게 짚어 드릴게요. 30초면 돼요.',
    'A quick look at sync, backgrounds and making the highlighters yours. It takes 30 seconds.',
  ],
  'news.bodyNoSync': [
    '배경 꾸미기와 형광펜 바꾸기를 짧게 짚어 드릴게요. 30초면 돼요.',
    'A quick look at backgrounds and making the highlighters yours. It takes 30 seconds.',
  ],
  'news.end': [
    '전체 둘러보기는 설정 → 도움말에서 언제든 다시 볼 수 있어요.',
    'You can replay the full tour anytime from Settings → Help.',
  ],
  next: ['다음', 'Next'],
  back: ['이전', 'Back'],
  skip: ['건너뛰기', 'Skip'],
  start: ['둘러보기', 'Start tour'],
  later: ['나중에 볼게요', 'Maybe later'],
  finish: ['플래너로 돌아가기', 'Back to my planner'],
  nice: ['좋아요!', 'Nice!'],
  wrote: ['잘 적었어요!', 'Got it!'],
  tryForMe: ['넘겨 보기', 'Turn it for me'],
  open: ['열어 보기', 'Open'],
  openHint: [
    '설정의 이 항목을 열어요. 닫으면 둘러보기로 돌아와요.',
    'Opens this part of Settings. Close it to come back to the tour.',
  ],
  skipped: ['둘러보기는 설정 → 도움말에서 다시 볼 수 있어요', 'You can replay the tour from Settings → Help'],
  resumeTitle: ['둘러보기를 이어서 볼까요?', 'Continue the tour?'],
  resumeStop: ['그만 볼래요', 'No thanks'],
  resumeContinue: ['이어서 보기', 'Continue'],
  count: ['{count}단계 중 {n}단계, {title}', 'Step {n} of {count}, {title}'],
})
