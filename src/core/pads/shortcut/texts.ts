// What the settings and the tray say about pads on the desktop.
import { textTable } from '../../texts/text-table.ts'

/**
 * Each row holds the Korean text first and the English second. Some rows quote the label of
 * another and must change with it: `openBoardDetail` quotes `newPad`, and `keepAliveDetail` quotes
 * `quit`. `quickPadDetail` describes the two sides of `quickMemoPressAction`: over another app the
 * key opens and closes the board, while at the planner it starts a new pad. `collapseDetail` and
 * `hideDetail` must stay distinct, since collapsing leaves a tab to click, whereas hiding also
 * covers the paper and ends with the next new pad.
 */
export const quickMemoText = textTable({
  waiting: ['키를 눌러 주세요 · Esc 그만', 'Press the keys · Esc to stop'],
  none: ['없음', 'None'],
  collapseDetail: [
    '왼쪽 메모지를 플래너 쪽으로 접어 손잡이만 남겨요. 지우지 않아요. 손잡이를 누르면 다시 펴져요.',
    'Tucks the left memo pads toward the planner and leaves only a tab. Nothing is deleted. Click the tab to bring them back.',
  ],
  hideDetail: [
    '플래너 왼쪽과 종이 위의 메모지 · 스티커를 이 컴퓨터에서만 잠시 숨겨요. 새 메모지를 붙이면 다시 보여요.',
    'Hides the memo pads and stickers beside the planner and on the paper, on this computer only. They come back with the next new pad.',
  ],
  openBoard: ['메모지 판 열기', 'Open the Memo Board'],
  openBoardDetail: [
    '단축키 없이 메모지 판을 열어요. 창을 닫아도 켜 두면 알림 영역 메뉴의 ‘새 메모지’ 로도 열어요.',
    'Opens the Memo Board without the shortcut. While Quillmoor is kept on, “New Memo Pad” in the notification area opens it too.',
  ],
  open: ['열기', 'Open'],
  keepAliveDetail: [
    '켜 두면 플래너 창을 닫아도 알림 영역에 남아 단축키가 돼요. 끝낼 때는 알림 영역 메뉴의 ‘끝내기’.',
    'Quillmoor stays in the notification area when its window is closed, so the shortcut still works. To end it, choose “Quit” there.',
  ],
  quickPadDetail: [
    '다른 앱을 쓰다가 메모지 판을 열고 닫아요. 플래너에서는 왼쪽에 새 메모지를 붙여요. ‘메모지 · 스티커’ 칸에서 바꿔요',
    'Opens and closes the Memo Board over another app. In the planner it sticks a new memo pad on the left. Change it under “Memo Pads & Stickers”',
  ],
  board: ['메모지 판', 'Memo Board'],
  boardWindow: ['Quillmoor 메모지 판', 'Quillmoor Memo Board'],
  columnWindow: ['Quillmoor 메모지', 'Quillmoor Memo Pads'],
  newPad: ['새 메모지', 'New Memo Pad'],
  openPlanner: ['플래너 열기', 'Open the Planner'],
  quit: ['끝내기', 'Quit'],
  reminderAsk: [
    '창을 닫아도 알림이 오게 켜 둘까요?',
    'Keep Quillmoor on so reminders still come after you close the window?',
  ],
  reminderYes: ['켜 두기', 'Keep on'],
  reminderNo: ['괜찮아요', 'No thanks'],
})
