// What the settings and menus say about long tasks and about tasks of one highlighter.
import { textTable } from '../texts/text-table.ts'
import type { LongTaskMode } from './rows.ts'

/**
 * The keys wrap and shrink double as the mode values, and each mode also needs a Title entry,
 * because the lookups below build their keys from the mode. The Touch variants replace pointing
 * and right-clicking with tapping and holding.
 */
const longTask = textTable({
  menu: ['긴 할 일', 'Long Task'],
  wrap: ['다음 줄로 넘기기', 'Continue on Next Line'],
  shrink: ['한 줄로 줄이기', 'Shrink to One Line'],
  followDefault: ['기본 따르기 ({name})', 'Use Default ({name})'],
  wrapTitle: ['다음 줄로 넘기기 (지금처럼)', 'Continue on the next line (as now)'],
  shrinkTitle: ['한 줄에 맞춰 글씨 줄이기', 'Shrink the writing to fit one line'],
  wrapDetail: [
    '글이 길면 아래 빈 줄로 이어 써요. 아래 줄에 할 일이 있으면 그 칸에 맞춰 글씨가 작아져요.',
    'A long text runs on over the empty lines below. If the next line has a task, the writing shrinks to fit.',
  ],
  shrinkDetail: [
    '글이 길어도 그 할 일의 한 줄에 다 들어가게 글씨가 작아져요. 아주 길면 끝에 … 이 붙고, 마우스를 올리면 다 보여요.',
    'The writing shrinks until the whole task fits on its line. A very long one ends in …; point at it to see all of it.',
  ],
  shrinkDetailTouch: [
    '글이 길어도 그 할 일의 한 줄에 다 들어가게 글씨가 작아져요. 아주 길면 끝에 … 이 붙고, 누르면 다 보여요.',
    'The writing shrinks until the whole task fits on its line. A very long one ends in …; tap it to see all of it.',
  ],
  footnote: [
    '이 PC 에서 보는 모양이에요. 할 일 하나만 다르게 하려면 그 할 일을 오른쪽 클릭 → ‘긴 할 일’ 에서 골라요 — 그건 할 일과 함께 저장돼요.',
    'This is how tasks look on this PC. To change a single task, right-click it and choose “Long Task”; that choice is saved with the task.',
  ],
  footnoteTouch: [
    '이 기기에서 보는 모양이에요. 할 일 하나만 다르게 하려면 그 할 일을 길게 눌러 ‘긴 할 일’ 에서 골라요 — 그건 할 일과 함께 저장돼요.',
    'This is how tasks look on this device. To change a single task, press and hold it and choose “Long Task”; that choice is saved with the task.',
  ],
})

/**
 * The way to the table above for the rest of the program: callers pass a mode and whether the
 * device is used by touch, and the key is chosen here.
 */
export const LongTaskTexts = {
  menu: () => longTask('menu'),
  modeName: (mode: LongTaskMode) => longTask(mode),
  // Looks up twice: the mode's own name fills the braces, so wrap gives "Use Default (Continue on
  // Next Line)".
  followDefault: (mode: LongTaskMode) => longTask('followDefault', { name: longTask(mode) }),
  // The key is put together from the mode, so shrink reads shrinkTitle; renaming an entry breaks
  // this.
  settingTitle: (mode: LongTaskMode) => longTask(`${mode}Title`),
  // Touch matters only for shrink, whose text tells how to see a cut-off task in full. The wrap
  // text names no gesture and serves both.
  settingDetail: (mode: LongTaskMode, touch: boolean) =>
    longTask(mode === 'wrap' ? 'wrapDetail' : touch ? 'shrinkDetailTouch' : 'shrinkDetail'),
  footnote: (touch: boolean) => longTask(touch ? 'footnoteTouch' : 'footnote'),
}

/** The setting that keeps tasks of one highlighter together. */
export const groupPensText = textTable({
  title: ['같은 형광펜끼리 묶기', 'Group tasks by highlighter'],
  note: [
    '켜 두면 할 일에 형광펜을 고를 때 같은 형광펜 할 일 바로 아래로 옮겨 모아요. 넘어온 할 일과 반복 할 일도 그 아래에 들어가요. 끄면 적은 줄 그대로 두고, 넘어온 할 일은 마지막으로 쓴 줄 다음 빈 줄에 들어가요. 이미 적은 할 일의 순서는 바뀌지 않아요.',
    'When on, picking a highlighter for a task moves it right under the other tasks with that highlighter. Carried-over and repeating tasks go there too. When off, tasks stay on the line you wrote them, and carried-over tasks go on the next empty line after your last task. Tasks you’ve already written don’t move.',
  ],
})
