// The keys of the program, as the settings list them. They are handled elsewhere; a new key gets a row here.
import { lockText } from '../../../../core/lock/texts.ts'
import { shortcutKeyCaps } from '../../../../core/pads/shortcut/keys.ts'
import { quickMemoText } from '../../../../core/pads/shortcut/texts.ts'
import { padText } from '../../../../core/pads/texts.ts'
import { translate, translateInContext } from '../../../../core/texts/translate.ts'
import { noteTexts } from '../../../../core/timetable/note-texts.ts'
import type { DeviceKind } from '../../../../ui/state/device.ts'
import type { ShortcutRowProps } from './shortcut-row.tsx'

/**
 * Builds the list of shortcuts from a description of the surroundings. One function per section
 * returns its rows, choosing wording by device and setting a flag where a key depends on what is
 * present. shortcutSections puts the sections in order, drops the rows flagged as not working, and
 * then drops sections left without rows. Nothing here listens for a key, so a changed key must be
 * changed in its row by hand.
 */
interface Shortcut extends Omit<ShortcutRowProps, 'children'> {
  /** False where the key does not work. */
  readonly works?: boolean
  /** The pens of the open planner are listed below it. */
  readonly pens?: true
}

/**
 * The pane uses the section title as its React key, and the row title as the key within the
 * section, so titles must differ at each of these levels.
 */
interface ShortcutSection {
  readonly title: string
  readonly rows: readonly Shortcut[]
}

/**
 * The caller passes all of this in; the table reads neither bridge nor store for itself.
 */
interface Surroundings {
  readonly device: DeviceKind
  /** The app lock is offered. */
  readonly lock: boolean
  /** Pads can lie beside the planner's window. */
  readonly deskPads: boolean
  /** The keys of the memo board; absent where none work outside the program. */
  readonly boardKeys?: string | null | undefined
}

/** Only the keys that work here, and no section without one. */
export function shortcutSections(here: Surroundings): ShortcutSection[] {
  // The order of this array is the order on the screen.
  const sections = [turning(here), views(here), tools(here), pickedNote(here)]
  // These three sections exist on the desktop alone, which is why writing and composing need no
  // surroundings passed to them.
  if (here.device === 'desktop') sections.push(pads(here), writing(), composing())
  // The program section goes last and always has rows, so there is always a last section to carry
  // the pane's closing note. Rows are filtered before sections, otherwise an emptied section would
  // keep its title. The test is against false, so a row that says nothing about working stays.
  return [...sections, program(here)]
    .map(({ title, rows }) => ({ title, rows: rows.filter((row) => row.works !== false) }))
    .filter(({ rows }) => rows.length > 0)
}

/** The touch forms leave single letters to the fields of the page. */
const letterOr = (
  { device }: Surroundings,
  letter: string,
  withCtrl: string,
  more = '',
): Pick<Shortcut, 'keys' | 'also'> =>
  device === 'desktop' ? { keys: letter, also: `${more}Ctrl+${withCtrl}` } : { keys: `Ctrl ${withCtrl}` }

/**
 * For the T key, letterOr gives the desktop the cap T with "Ctrl+T" as the further key; a tablet
 * or phone gets the caps Ctrl and T and no further key. Caps are parted by blanks, while further
 * keys are plain text with plus signs.
 */
const turning = (here: Surroundings): ShortcutSection => ({
  title: translateInContext('keys', '넘기기'),
  rows: [
    {
      keys: '← →',
      title: translate('이전 장 · 다음 장'),
      detail: translate(
        '터치패드를 두 손가락으로 가로로 쓸거나, 터치 화면에서 종이를 손가락으로 밀어도 넘어가요 (주간은 위아래로)',
      ),
      also: 'Ctrl+[  Ctrl+]',
    },
    {
      keys: '↑ ↓',
      title: translate('주간 · 월간: 이전 장 · 다음 장'),
      detail: translate('위로 묶인 장이라 위아래로도 넘겨요 — 두 손가락으로 위아래로 쓸거나 마우스 휠로도'),
      also: 'PgUp  PgDn',
    },
    { ...letterOr(here, 'T', 'T'), title: translate('오늘로 가기') },
  ],
})

/**
 * The fourth argument of letterOr is put before the Ctrl form: on the desktop the month row shows
 * M, with "H  Ctrl+0" beside it. The two blanks part the two alternatives. Elsewhere that argument
 * is dropped and the caps are Ctrl and 0. The last three rows depend on the surroundings: F6 needs
 * desk pads, folding the palette is left out on the phone, and zooming by key is listed for the
 * tablet only.
 */
const views = (here: Surroundings): ShortcutSection => ({
  title: translateInContext('keys', '보기'),
  rows: [
    { ...letterOr(here, 'M', '0', 'H  '), title: translate('월간 보기') },
    { ...letterOr(here, 'W', '1'), title: translate('주간') },
    { ...letterOr(here, 'D', '2'), title: translate('일간') },
    { ...letterOr(here, 'G', 'F'), title: translate('모든 장 보기 · 글 찾기') },
    {
      keys: 'F6',
      title: translate('종이 · 메모지 · 팔레트 사이 오가기'),
      also: 'Shift+F6',
      works: here.deskPads,
    },
    {
      keys: 'Ctrl \\',
      title: translate('팔레트 접기 · 펼치기'),
      detail: translate('접혀 있어도 지금 고른 도구로 칠할 수 있어요'),
      works: here.device !== 'phone',
    },
    {
      keys: 'Ctrl + −',
      title: translate('크게 보기 · 작게 보기'),
      detail: translate('두 손가락으로 벌리거나 오므려도 돼요. 1배보다 작게 하면 종이 둘레에 배경이 보여요'),
      works: here.device === 'tablet',
    },
  ],
})

/**
 * The pens flag makes the pane list the pens below the row, so its range of 1 to 7 must agree with
 * the number of pens the pane shows. The eraser's detail is looked up by device, and the phone's
 * undefined leaves it out. In the row for moving a task, the hard blank survives the split at
 * plain blanks, so the keys become three caps: Ctrl, Alt and one with both arrows.
 */
const tools = ({ device }: Surroundings): ShortcutSection => ({
  title: translate('도구'),
  rows: [
    { keys: '1 – 7', title: translate('형광펜 고르기'), pens: true },
    {
      keys: 'E',
      title: translate('지우개'),
      detail: {
        desktop: translate('팔레트가 접혀 있으면 잠깐 펼쳐 무엇을 골랐는지 보여 줘요'),
        tablet: translate('도구가 접혀 있으면 손잡이에 고른 도구 이름이 잠깐 떠요'),
        phone: undefined,
      }[device],
    },
    {
      keys: 'Ctrl Z',
      title: translate('되돌리기'),
      detail: translate(
        '할 일 메뉴 (체크 표시 · 진행률 · 취소선 …) · 할 일 옮기기 · 칠하기 · 메모 옮기기 · 지우기 · 오려두기 · 붙이기 · DATE · D-day 떼기 · 반복 · 같이 쓰는 할 일을 하나씩 되돌려요. 글을 쓰는 칸에서는 그 글을 되돌려요',
      ),
    },
    { keys: 'Ctrl Y', title: translate('다시 하기'), also: 'Ctrl+Shift+Z' },
    {
      keys: 'Esc',
      title: translate('글쓰기 마치기'),
      detail: translate('일간의 COMMENT 는 Enter 가 줄 바꿈이라 Esc 나 Ctrl+Enter 로 마쳐요'),
    },
    {
      keys: 'Ctrl Alt ↑\u00a0↓',
      title: translate('쓰는 할 일 위 · 아래로 옮기기'),
      detail: translate(
        device === 'desktop'
          ? '일간 할 일을 쓰는 동안 — 묶음 안이면 묶음 안에서. Ctrl+Alt+화살표에 화면이 돌아가는 PC 는 Alt+Shift+↑ ↓ 로 해요. 할 일을 길게 눌러 끌어도 돼요'
          : '일간 할 일을 쓰는 동안 — 묶음 안이면 묶음 안에서. Ctrl+Alt+화살표가 안 되는 키보드는 Alt+Shift+↑ ↓ 로 해요. 할 일을 길게 눌러 끌어도 돼요',
      ),
      also: 'Alt+Shift+↑ ↓',
    },
  ],
})

/**
 * The keys for copy and cut split into five pieces: the caps Ctrl and C, a bare dot, then the caps
 * Ctrl and X. No row here carries a works flag, so the section appears on each device; only the
 * wording changes, from clicking to holding.
 */
const pickedNote = ({ device }: Surroundings): ShortcutSection => ({
  title: translate('고른 메모'),
  rows: [
    {
      keys: '← → ↑ ↓',
      title: translate('고른 메모 옮기기'),
      detail: translate(
        device === 'desktop'
          ? '← → 는 10분, ↑ ↓ 는 한 시간. 타임테이블 메모의 글씨를 클릭하면 골라져요'
          : '← → 는 10분, ↑ ↓ 는 한 시간. 타임테이블 메모를 길게 누르면 골라져요',
      ),
    },
    { keys: 'Enter', title: translate('고른 메모 고쳐 쓰기') },
    { keys: 'Delete', title: translate('고른 메모 지우기'), detail: translate('Ctrl+Z 로 다시 살려요') },
    {
      keys: 'Ctrl C · Ctrl X',
      title: noteTexts('shortcutCopyCut'),
      detail: translate(
        device === 'desktop'
          ? '오려 둔 메모는 다른 날에도 붙일 수 있어요'
          : '메모를 길게 누른 메뉴에서도 해요. 오려 둔 메모는 다른 날에도 붙일 수 있어요',
      ),
    },
    {
      keys: 'Ctrl V',
      title: noteTexts('shortcutPaste'),
      detail: translate(
        device === 'desktop'
          ? '마우스가 타임테이블 밖이면 일간은 복사한 메모와 같은 시각에 붙여요'
          : '빈 칸을 길게 눌러 여기에 붙이기로도 해요',
      ),
    },
    { keys: 'Esc', title: translate('메모 고르기 끝내기') },
  ],
})

/**
 * Keeps or drops a whole group of rows by one condition. Spreading the empty array adds nothing,
 * and rows inside the group can still carry a works flag of their own.
 */
const only = (works: boolean, rows: readonly Shortcut[]) => (works ? rows : [])

/**
 * The board key has three states. Undefined drops its row; null keeps the row, since only
 * undefined fails the test; a set shortcut shows its caps. When there are no caps to join, the
 * result is an empty string and the text for "none" takes their place. The rows after the group do
 * not depend on desk pads, so the section stays even without them.
 */
const pads = ({ deskPads, boardKeys }: Surroundings): ShortcutSection => ({
  title: translate('메모지 · 스티커 · 책갈피'),
  rows: [
    ...only(deskPads, [
      {
        keys: 'Ctrl N',
        title: translate('새 메모지'),
        detail: translate('보고 있는 날의 메모지를 플래너 왼쪽 오늘 기록에 붙여요'),
      },
      {
        keys: shortcutKeyCaps(boardKeys ?? null).join(' ') || quickMemoText('none'),
        title: padText('settings.shortcut'),
        detail: quickMemoText('quickPadDetail'),
        works: boardKeys !== undefined,
      },
    ]),
    {
      keys: '← → ↑ ↓',
      title: translate('고른 메모지 · 스티커 밀기'),
      detail: translate('1mm 씩, Shift 와 함께 5mm. 고른 틀이 없으면 지금처럼 장을 넘겨요'),
    },
    {
      keys: 'Enter',
      title: translate('고른 메모지에 다시 쓰기'),
      detail: translate('글자 키를 누르면 그 글자로 쓰기 시작해요'),
    },
    {
      keys: 'Ctrl Enter',
      title: translate('쓰던 메모지를 할 일로 바꾸기'),
      detail: translate('줄마다 그 날 할 일이 돼요'),
    },
    {
      keys: 'Delete',
      title: translate('고른 메모지 · 스티커 지우기'),
      detail: translate('Ctrl+Z 로 되돌려요'),
      also: 'Backspace',
    },
    { keys: 'Ctrl D', title: translate('스티커 복제') },
    {
      keys: 'Tab',
      title: translate('다음 메모지 · 스티커 고르기'),
      detail: translate('고른 틀이 있을 때만, 같은 곳 (종이 · 플래너 왼쪽) 안에서'),
    },
    { keys: 'Ctrl B', title: translate('이 장에 책갈피 꽂기 · 빼기') },
    { keys: 'B', title: translate('책갈피 목록') },
    { keys: 'Ctrl Alt 1 – 9', title: translate('책갈피로 가기'), detail: translate('책갈피 목록의 앞 아홉 개') },
  ],
})

/**
 * The alignment keys split at each blank into five caps: Ctrl, Shift, the opening bracket, one
 * backslash and the closing bracket. The backslash is doubled only because it stands in a string
 * literal.
 */
const writing = (): ShortcutSection => ({
  title: translate('종이 위에 쓰기'),
  rows: [
    {
      keys: 'Alt ← →',
      title: translate('메모지 · 스티커 서랍 막대 넘기기'),
      detail: translate(
        '서랍 막대가 열려 있을 때 보이는 만큼씩 넘겨요. 막대 위에서 휠을 굴려도 돼요. 그냥 ← → 는 장을 넘겨요',
      ),
    },
    {
      keys: 'P',
      title: translate('필기 펜 켜기 · 끄기'),
      detail: translate('켜면 속지 · 메모지에 마우스로 손글씨를 써요 (E 는 필기 지우개). 펜은 켜지 않아도 늘 써져요'),
    },
    {
      keys: 'Ctrl Shift [ \\ ]',
      title: translate('왼쪽 · 가운데 · 오른쪽 맞춤'),
      detail: translate('속지 · 메모지 · 글 상자를 쓰는 중에'),
    },
  ],
})

/**
 * Ctrl Z is listed here as well as among the tools, because it undoes something else while a
 * planner is being composed.
 */
const composing = (): ShortcutSection => ({
  title: translate('플래너 구성하기'),
  rows: [
    {
      keys: 'Ctrl Z',
      title: translate('구성 바꿈 되돌리기'),
      detail: translate('칸 아래 되돌리기 줄과 같아요. 글 칸에 쓰는 중이면 그 칸의 글을 되돌려요'),
    },
  ],
})

/**
 * The first three rows have no condition, which keeps this section from ever being filtered out.
 * The lock row needs both the desktop and a lock that is offered; that the lock must also be
 * switched on is left to its detail text.
 */
const program = ({ device, lock }: Surroundings): ShortcutSection => ({
  title: translate('앱'),
  rows: [
    { keys: 'Ctrl ,', title: translate('설정 열기') },
    {
      keys: 'Ctrl P',
      title: translate('PDF로 내보내기 · 인쇄'),
      detail: translate('일간·주간·월간을 A4 로 — PDF 파일로 저장하거나 바로 인쇄해요'),
    },
    {
      keys: 'Ctrl Shift S',
      title: translate('지금 맞추기'),
      detail: translate('동기화를 켰을 때 다른 기기와 바로 맞춰요'),
    },
    {
      keys: 'Ctrl L',
      title: lockText('lockNow'),
      detail: translate('설정 › 화면 잠금을 켰을 때만 돼요'),
      works: device === 'desktop' && lock,
    },
    {
      keys: 'F1',
      title: translate('플래너 둘러보기'),
      detail: translate('일간 · 주간 · 월간 · 표지와 첫 장을 차례로 짚어 줘요 (Shift+F1: 일간만)'),
      works: device === 'desktop',
    },
  ],
})
