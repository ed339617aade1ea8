// What the settings call their panes, and say beneath the name. They are apart from what the panes themselves say: the list shows all
// names at once, and a pane comes when it is first opened.
import { textTable } from '../texts/text-table.ts'

/**
 * Each entry holds the Korean wording first and the English second, and none has a placeholder, so
 * the texts can be shown as they are. A key is the pane's name with `.title` or `.subtitle`, and
 * an ending marks a variant: `repeat.subtitleTouch` says press and hold where the plain one says
 * right-click, and `pads.subtitleWithoutKey` is the same text less its last sentence, on the
 * shortcut. The lock has no plain subtitle, only `.android` and `.win`, because both when it locks
 * and what opens it differ. A change to one variant or language usually has to be made in its
 * counterparts too.
 */
export const paneText = textTable({
  'dday.subtitle': [
    "여기 저장한 D-day 를 날마다 골라 붙여요. '날마다 저절로 붙이기' 를 켜면 펼치는 날마다 저절로 붙어요.",
    'Pick a saved D-day for any day, or turn on “Attach by itself every day” to have it attach to the days you open.',
  ],
  'repeat.title': ['반복 할 일', 'Repeating Tasks'],
  'repeat.subtitle': [
    '할 일을 오른쪽 클릭해 ‘반복…’ 으로 만들어요. 오늘과 열어 본 날에 저절로 적히고, 지운 날은 다시 생기지 않아요.',
    'Right-click a task and choose “Repeat…”. It’s written in on today and on days you open, and days you delete don’t come back.',
  ],
  'repeat.subtitleTouch': [
    '할 일을 길게 눌러 ‘반복…’ 으로 만들어요. 오늘과 열어 본 날에 저절로 적히고, 지운 날은 다시 생기지 않아요.',
    'Press and hold a task and choose “Repeat…”. It’s written in on today and on days you open, and days you delete don’t come back.',
  ],
  'carry.title': ['할 일 넘기기', 'Carry Over'],
  'carry.subtitle': [
    '표시한 할 일을 다음 날로 넘길지 플래너마다 골라요.',
    'Choose, for each planner, which marked tasks carry over to the next day.',
  ],
  'markers.title': ['타임테이블 표시', 'Timetable Markers'],
  'markers.subtitle': [
    '밥처럼 타임테이블에 놓는 표시예요. 휴식 · 샤워 · 준비 같은 나만의 표시를 만들고 이름 · 차례 · 합산을 골라요. 모든 플래너와 기기에 같이 적용돼요.',
    'Markers you place on the timetable, like Meal. Make your own, like Rest, Shower or Get ready, and choose their names, order and totals. Applies to all your planners on every device.',
  ],
  'calendar.title': ['캘린더 보기', 'Calendar'],
  'calendar.subtitle': [
    '고른 캘린더의 일정이 그 날의 할 일로 들어와요. 로그인은 필요 없어요.',
    'Events in the calendars you choose come in as tasks on their day. No sign-in needed.',
  ],
  'pdf.title': ['PDF로 뽑기', 'Print & PDF'],
  'pdf.subtitle': [
    '일간·주간·월간을 A4 로 뽑아요. 일간은 반쪽씩 두 장을 한 장에 놓으면 자른 뒤 실물 크기예요.',
    'Prints days, weeks or months on A4. Two days on one sheet, cut apart, have the size of a paper planner.',
  ],
  'pads.title': ['메모지 · 스티커', 'Memo Pads & Stickers'],
  'pads.subtitle': [
    '메모지는 플래너 왼쪽이나 종이 위에, 스티커는 종이 위에 붙여요. 왼쪽 위에 붙이면 어느 장에서나 보이고, 아래에 붙이면 그 날에만 보여요. 다른 앱을 쓰다가도 단축키로 메모지 판을 열어요.',
    'Memo pads go left of the planner or on the paper, stickers on the paper. At the top left a pad shows on every page, at the bottom only on its day. A shortcut opens the Memo Board over any other app.',
  ],
  'pads.subtitleWithoutKey': [
    '메모지는 플래너 왼쪽이나 종이 위에, 스티커는 종이 위에 붙여요. 왼쪽 위에 붙이면 어느 장에서나 보이고, 아래에 붙이면 그 날에만 보여요.',
    'Memo pads go left of the planner or on the paper, stickers on the paper. At the top left a pad shows on every page, at the bottom only on its day.',
  ],
  'tutorials.title': ['튜토리얼', 'Tutorials'],
  'tutorials.subtitle': [
    '처음 안내와 플래너 둘러보기를 언제든, 보고 싶은 것만 골라 다시 볼 수 있어요.',
    'See the welcome and the planner tour again anytime, or just the part you want.',
  ],
  'lock.title': ['화면 잠금', 'Screen Lock'],
  'lock.subtitle.android': [
    'Quillmoor 를 열 때와, 홈 화면이나 다른 앱에 갔다가 돌아올 때 잠가요. 지문 · 얼굴 · 기기 잠금(PIN · 패턴 · 비밀번호)으로 열어요.',
    'Locks when you open Quillmoor or come back from the home screen or another app. Opens with your fingerprint, face or screen lock (PIN · pattern · password).',
  ],
  'lock.subtitle.win': [
    'Quillmoor 를 켤 때와, 정한 시간 동안 쓰지 않을 때 잠가요. Windows Hello(얼굴 · 지문 · PIN)로 열어요.',
    'Locks when Quillmoor starts and after it has been idle for a while. Opens with Windows Hello (face · fingerprint · PIN).',
  ],
  'privacy.title': ['익명 사용 통계', 'Anonymous Usage Statistics'],
  'privacy.subtitle': [
    '앱을 더 낫게 만들기 위한 아주 작은 통계예요. 언제든 끌 수 있어요.',
    'Very small statistics that help make the app better. You can turn them off anytime.',
  ],
  'news.title': ['소식', 'News'],
  'news.subtitle': [
    '새 소식과 업데이트에서 달라진 점을 모아 둬요.',
    'News from Quillmoor and what’s new in each update, kept in one place.',
  ],
})
