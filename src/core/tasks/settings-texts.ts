// What is said where one chooses which tasks carry over, and which D-days attach by themselves.
import { textTable } from '../texts/text-table.ts'

/**
 * Holds each wording as a pair, Korean first and English second, so the order inside a pair
 * carries the language and both halves have to change together. The two pane footers differ only
 * in their first sentence, where one also names the palette button; what follows about attaching
 * by hand has to stay alike. They keep the daily limit as {n} in both languages, so a new wording
 * needs that placeholder too. They also quote the tag “Daily” from ddayAutoTag, and renaming it
 * there leaves the quotes behind. The rule “from today until its day” is told in several hints, so
 * a change to it touches them all.
 */
export const taskSettingText = textTable({
  movedAlways: ['→ 미룸은 늘 다음 날로 넘어가요.', '→ (Moved) always carries over to the next day.'],
  carryPartial: ['△ 일부만 한 할 일도 다음 날로 넘기기', 'Also carry over △ (partly done)'],
  carryMissed: ['× 못 한 할 일도 다음 날로 넘기기', 'Also carry over × (missed)'],
  carryNote: [
    '넘어간 할 일은 다음 날에 표시 없이 새로 적히고, 원래 할 일의 표시는 그대로예요. 켜기 전에 표시한 할 일과 취소선을 그은 할 일은 넘어가지 않아요. 지난 날에 표시하면 그다음 날로 넘어가요.',
    'A carried task is written fresh on the next day without a mark; the original keeps its mark. Tasks marked before you turn this on and struck-through tasks don’t carry over. Marking a past day carries the task to the day after it.',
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
