// Six cards about memo pads and stickers. They are reached in other ways on a tablet than on a phone.
import { textTable } from '../../texts/text-table.ts'

/**
 * Builds the cards on memo pads and stickers, each with an id, a title and a body, from one table
 * of Korean and English texts. The keys follow a pattern that the lookup relies on: the bare name
 * is a title, a final `+` marks the body, and `Tablet` before that marks wording for tablets. A
 * tablet text is optional, and where there is none the common one serves both kinds of device.
 * Both therefore get the same cards in the same order, and only the words differ.
 */
const text = textTable({
  add: ['종이에 메모지 붙이기', 'Stick a memo pad on the page'],
  'add+': [
    '필통 끝의 [꾸미기] 를 누르고 [메모지] 에서 한 장 골라요. 보고 있는 종이 가운데에 붙고 바로 써요. 다 쓰면 키보드의 [완료] 를 눌러요.',
    'Tap “Decorate” at the end of the pencil case and pick a memo pad. It lands in the middle of the page, ready to write on. Tap “Done” above the keyboard when you’ve finished.',
  ],
  addTablet: ['메모지 붙이기 · 메모 쪽', 'Memo pads and the memo page'],
  'addTablet+': [
    '[꾸미기] 를 누르면 아래에서 메뉴가 열려요. [메모지] 에서 한 장 누르면 책 왼쪽 쪽이 빈 흰 메모 쪽이 되고 거기 붙어 바로 써요. 메뉴에서 끌어 종이 · 책 밖 · 표지에 놓아도 돼요.',
    '“Decorate” opens a menu from below. Tap a memo pad and the left page becomes a blank memo page with the pad on it, ready to write on. Or drag one onto a page, the cover or the desk.',
  ],
  move: ['옮기기 · 메뉴', 'Moving, and the menu'],
  'move+': [
    '메모지를 길게 누르면 메뉴가 떠요. 누른 채로 움직이면 메모지가 손가락을 따라와요. 고르지 않은 메모지 위에서 쓸면 지금처럼 장이 넘어가요.',
    'Touch and hold a memo pad for its menu. Keep holding and move, and it follows your finger. A swipe over a pad that isn’t selected turns the page as usual.',
  ],
  stickers: ['스티커는 종이 위에만', 'Stickers go on the paper'],
  'stickers+': [
    '[꾸미기] 의 [스티커] 에서 고르면 종이 가운데에 붙어요. 오른쪽 아래 손잡이로 크기를, 위의 동그라미로 돌려요.',
    'Pick one under “Stickers” in “Decorate” and it lands in the middle of the page. The handle at its lower right resizes it; the circle on top turns it.',
  ],
  'stickersTablet+': [
    '[꾸미기] 메뉴의 [스티커] 에서 고르면 종이 가운데에 붙어요. 종이로 끌어 놓아도 돼요. 오른쪽 아래 손잡이로 크기를, 위의 동그라미로 돌려요.',
    'Pick one under “Stickers” in “Decorate”, or drag it onto the page. The handle at its lower right resizes it; the circle on top turns it.',
  ],
  task: ['할 일로 바꾸기', 'Turn it into tasks'],
  'task+': [
    '메모지를 길게 눌러 ‘할 일로 바꾸기’ 를 고르면 줄마다 그 날 할 일이 돼요. 쓰는 중에는 키보드 막대의 [할 일로] 를 눌러요. 할 일 메뉴의 ‘메모지로 바꾸기’ 로 거꾸로도 돼요.',
    'Touch and hold a memo pad to turn each of its lines into a task of the day. While you write, the bar above the keyboard does the same. A task’s menu does the opposite.',
  ],
  'taskTablet+': [
    '메모지를 길게 눌러 ‘할 일로 바꾸기’ 를 고르면 줄마다 그 날 할 일이 돼요. 할 일 메뉴의 ‘메모지로 바꾸기’ 로 거꾸로도 돼요.',
    'Touch and hold a memo pad to turn each of its lines into a task of the day. A task’s menu does the opposite.',
  ],
  all: ['모든 메모지', 'All memo pads'],
  'all+': [
    '컴퓨터에서 플래너 왼쪽에 붙인 메모지는 왼쪽 메모지예요. 메뉴의 ‘모든 메모지’ 에서 모두 읽고 고쳐요. 항상 보기 · 오늘 기록도 여기서 바꿔요.',
    'Memo pads that you stuck beside the planner on a computer are here too. Read and edit them under “All Memo Pads” in the menu, and choose whether each shows always or on its day.',
  ],
  desk: ['오므려서 종이 왼쪽 보기', 'Pinch to see beside the page'],
  'desk+': [
    '두 손가락으로 오므리면 종이가 작아지고 종이 왼쪽에 왼쪽 메모지가 보여요. 위는 항상 보기, 아래는 오늘 기록이에요. 컴퓨터에서 붙인 메모지도 같은 칸에 있어요. 거기서 붙이고 옮기고 고쳐요.',
    'Pinch in and the page shrinks to show the memo pads at its left: those always shown above, the day’s below, and the ones from your computer among them. Add, move and edit them right there.',
  ],
  deskTablet: ['메모 쪽 · 책 밖 항상 보기', 'The memo page and the desk'],
  'deskTablet+': [
    '책 가장자리의 메모 탭을 누르면 왼쪽 쪽이 그 날 메모 쪽이 돼요. 오늘 기록 메모지가 여기 있어요. 항상 보기 메모지는 책 밖 아무 곳에나 붙어요 — 두 손가락으로 오므리면 책 둘레가 넓게 보여요. 컴퓨터에서 플래너 왼쪽에 붙인 메모지도 여기 보여요.',
    'Tap the memo tab at the book’s edge and the left page shows the day’s memo pads. Pads that always show stick anywhere around the book; pinch in to see more of the desk. Those from your computer are here too.',
  ],
})

/**
 * The texts are looked up anew on each call, and the cards carry the finished strings. To add a
 * card, put its name in the list below and give it at least a plain title and a `+` body in the
 * table; the tablet variants can be left out.
 */
export function padTutorialCards(tablet: boolean): { id: string; title: string; body: string }[] {
  // Title and body are chosen separately, so a card may have its own tablet body under a shared
  // title. On a tablet `stickers` finds no `stickersTablet` and keeps the common title, but does
  // find `stickersTablet+` for its body. `add` and `desk` have both variants, `move` and `all`
  // have neither.
  const word = (id: string, end: string) => {
    // The end comes after `Tablet`, not before it: `desk` with `+` gives `deskTablet+`. A key
    // spelled `desk+Tablet` would never be found, and the tablet would show the common text.
    const own = `${id}Tablet${end}`
    // The key is put together at run time, so the cast to one known key only satisfies the type of
    // `text`. The compiler thus cannot notice a misspelled name or a missing common text; `has`
    // guards the tablet key alone.
    return text((tablet && text.has(own) ? own : id + end) as 'add')
  }
  // The order of this list is the order of the cards. The ids get the prefix `pads.` and are the
  // same on a phone and a tablet, while the table's keys go without it.
  return ['add', 'move', 'stickers', 'task', 'all', 'desk'].map((id) => ({
    id: `pads.${id}`,
    title: word(id, ''),
    body: word(id, '+'),
  }))
}
