// What the menus, questions and settings of tasks say.
import type { Prefs } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'

/** The task menu, the settings of carrying over, and D-days that attach by themselves. */
export const taskMenuText = textTable({
  strike: ['취소선 긋기', 'Strike Through'],
  unstrike: ['취소선 지우기', 'Remove Strikethrough'],
  struckLabel: ['취소선', 'struck through'],
  movedAlways: ['→ 미룸은 늘 다음 날로 넘어가요.', '→ (Moved) always carries over to the next day.'],
  carryPartial: ['△ 일부만 한 할 일도 다음 날로 넘기기', 'Also carry over △ (partly done)'],
  carryMissed: ['× 못 한 할 일도 다음 날로 넘기기', 'Also carry over × (missed)'],
  carryNote: [
    '넘어간 할 일은 다음 날에 표시 없이 새로 적히고, 원래 할 일의 표시는 그대로예요. 켜기 전에 표시한 할 일과 취소선을 그은 할 일은 넘어가지 않아요. 지난 날에 표시하면 그다음 날로 넘어가요.',
    'A carried task is written fresh on the next day without a mark; the original keeps its mark. Tasks marked before you turn this on and struck-through tasks don’t carry over. Marking a past day carries the task to the day after it.',
  ],
  markHelp: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (carries over to the next day)',
  ],
  markHelpPartial: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (→ · △ 는 다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (→ and △ carry over to the next day)',
  ],
  markHelpMissed: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (→ · × 는 다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (→ and × carry over to the next day)',
  ],
  markHelpBoth: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (→ · △ · × 는 다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (→, △ and × carry over to the next day)',
  ],
  ddayAutoOnceHint: [
    '켜 두면 오늘부터 그 날까지, 펼치는 날마다 저절로 붙어요. 뗀 날에는 다시 붙지 않아요.',
    'When on, it attaches by itself to the days you open, from today until that day. A day you took it off stays without it.',
  ],
  ddayAutoTag: ['날마다', 'Daily'],
  ddaySaveHelp: [
    '목록에 기다리는 날을 더해요 (오늘부터 그 날까지 펼치는 날마다 저절로 붙어요)',
    'Adds a day to look forward to (it attaches by itself to the days you open until then)',
  ],
  ddayFootnote: [
    "반복 D-day(↻)는 지나면 다음 회차까지 다시 세요. '날마다 저절로 붙이기' 를 켜 두면 오늘과 앞으로 펼치는 날에 저절로 붙어요 — 한 번 D-day 는 그 날까지.",
    'A repeating D-day (↻) counts again to its next one once it has gone by. With “Attach by itself every day” on, a D-day attaches by itself to today and the days you open from now on — a one-time D-day until its day.',
  ],
  ddayEditorNote: [
    "여기서 떼거나 고친 것은 이 날에만 남아요 (날마다 붙는 D-day 의 이름은 목록과 오늘 이후 장도 같이 바뀌어요). '날마다 저절로 붙이기' 를 켠 D-day 는 오늘부터 그 날까지 펼치는 날마다 저절로 붙어요. 목록은 설정 → D-day 에서 고쳐요.",
    'What you take off or change here stays on this day only (renaming a D-day that attaches every day also renames it in the list and on the pages from today on). A D-day with “Attach by itself every day” on attaches by itself to the days you open, from today until its day. Edit the list in Settings → D-day.',
  ],
  ddayPaneFooter: [
    "일간 페이지의 D-DAY 칸을 눌러 그날에 골라 붙여요. 하루에 {n}개까지 붙일 수 있어요. 손으로 붙이거나 뗀 것은 그날에만 남아요. '날마다' 를 켠 D-day 는 이름 · 날짜를 고치거나 지우면 오늘 이후 장도 따라가요.",
    'Tap the D-DAY box on a daily page to pick one for that day. Up to {n} a day. What you attach or take off by hand stays on that day only. For a D-day set to “Daily”, changing its name or date, or deleting it, also updates the pages from today on.',
  ],
  ddayPaneFooterPalette: [
    "일간 페이지의 D-DAY 칸이나 팔레트의 D-day 버튼을 눌러 그날에 골라 붙여요. 하루에 {n}개까지 붙일 수 있어요. 손으로 붙이거나 뗀 것은 그날에만 남아요. '날마다' 를 켠 D-day 는 이름 · 날짜를 고치거나 지우면 오늘 이후 장도 따라가요.",
    'Click the D-DAY box on a daily page or the D-day button on the palette to pick one for that day. Up to {n} a day. What you attach or take off by hand stays on that day only. For a D-day set to “Daily”, changing its name or date, or deleting it, also updates the pages from today on.',
  ],
})

/** Carrying a task to a day of choice. The rows of `block` say why a day cannot be chosen. */
export const carryText = textTable({
  menu: ['다른 날로 넘기기…', 'Carry to Another Day…'],
  title: ['다른 날로 넘기기', 'Carry to Another Day'],
  hint: ['→ 표시를 하고, 고른 날에 같은 할 일을 적어요.', 'Marks it → and writes the same task on the day you pick.'],
  here: ['이 날로 넘기기', 'Carry Here'],
  done: ['할 일을 {date}로 넘겼어요.', 'Carried the task to {date}.'],
  'block.hidden': ['2주 안의 보이는 날만 고를 수 있어요', 'Pick a shown day within two weeks'],
  'block.struck': ['취소선 할 일은 넘기지 않아요', 'Struck tasks are not carried'],
  'block.touched': ['넘긴 할 일을 이미 고쳤어요', 'The carried task was already changed'],
  'block.same': ['이미 이 날로 넘겼어요', 'Already carried to this day'],
})

/** A task that stands in several planners. */
export const sharedTaskText = textTable({
  menu: ['다른 플래너에도…', 'Add to other planners…'],
  title: ['다른 플래너에도 적기', 'Add to other planners'],
  note: [
    '글과 체크 표시(○△×→)는 모든 플래너에서 같이 바뀌어요. 형광펜과 줄은 플래너마다 따로예요.',
    'Text and marks (○△×→) stay the same in every planner. Highlighters and rows stay per planner.',
  ],
  done: ['완료', 'Done'],
  period: ['기간 밖', 'Outside its dates'],
  hidden: ['생략한 날', 'Skipped day'],
  unreadable: ['열 수 없는 플래너', 'Can’t open this planner'],
  unlinked: ['같은 할 일이 연결 없이 있어요', 'Already has this task, unlinked'],
  sharing: ['같이 쓰는 중', 'Shared'],
  leaving: ['완료를 누르면 이 플래너에서만 빼요', 'Done removes it from this planner only'],
  none: [
    '다른 플래너가 없어요. 설정 › 플래너에서 새 플래너를 만들 수 있어요.',
    'There are no other planners. You can make one in Settings › Planners.',
  ],
  untitled: ['이름 없는 플래너', 'Untitled planner'],
  askTitle: ['다른 플래너에도 있는 할 일이에요', 'This task is in other planners too'],
  onlyHere: ['이 플래너에서만 빼기', 'Remove from this planner only'],
  everywhere: ['모든 플래너에서 지우기', 'Delete from all planners'],
  cancel: ['취소', 'Cancel'],
  dotsPrefix: ['다른 플래너에도 있어요', 'Also in'],
  thisTask: ['이 할 일은', 'This task'],
  thatTask: ['‘{task}’{josa}', '‘{task}’'],
  others: ['다른 플래너', 'other planners'],
  otherNamed: ['다른 플래너({names})', 'other planners ({names})'],
  removeNote: [
    '{task} {planners}에도 적혀 있어요. 이 플래너에서만 빼면 다른 플래너에는 그대로 남아요.',
    '{task} is also written in {planners}. Removing it from this planner leaves it in the others.',
  ],
})

/** The help below the mark menu, by what the planner carries over. */
export function markHelpText(prefs: Pick<Prefs, 'carryPartial' | 'carryMissed'>): string {
  if (prefs.carryPartial) return taskMenuText(prefs.carryMissed ? 'markHelpBoth' : 'markHelpPartial')
  return taskMenuText(prefs.carryMissed ? 'markHelpMissed' : 'markHelp')
}
