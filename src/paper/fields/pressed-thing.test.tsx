// A press does what lay under the hand, also where that moves with the press: what was written before is left then, and an empty line goes.
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { DayKey, Task } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { installFieldTidying } from '../daily/tidy.ts'
import { find, showPage, withPlannerPage } from '../inserts/testing.tsx'
import type { PageFaceProps } from '../page-face.tsx'
import { sampleEmptyDay as day } from '../sample-planner.ts'

withPlannerPage()
followPresses()
installFieldTidying()

const tasksOf = (day: DayKey) => plannerStore.getState().day(day).tasks
/**
 * The `!` quiets the type alone: a name that no task has still gives undefined, and the last of
 * the presses relies on that when it compares with undefined.
 */
const taskNamed = (name: string) => tasksOf(day).find(({ text }) => text === name)!
const line = ({ id }: Task) => find(`[data-task-line$="${id}"]`)
const mark = ({ id }: Task) => find(`[data-task-mark="${id}"]`)

/**
 * Row 0 gets `lot 1`, so after 15 lines `lot 15` stands in row 14. The names in `places` count the
 * same way.
 */
function fillDay(lines: number): void {
  for (let row = 0; row < lines; row++) plannerStore.setTaskText(day, plannerStore.addTask(day, row), `lot ${row + 1}`)
}

const places: readonly [name: string, page: Partial<PageFaceProps>, lines: number, leave: string, pressed: string][] = [
  ['a full day with an empty line below it', { day }, 15, 'lot 15', 'lot 15'],
  ['a week’s day with a line that was rubbed out', { kind: 'weekly', day, week: day }, 6, 'lot 2', 'lot 4'],
]

const presses: readonly [name: string, press: (task: Task) => Promise<void>, done: (name: string) => unknown][] = [
  [
    'opens its menu',
    (task) => userEvent.click(line(task), { button: 'right', force: true }),
    (name) => document.querySelector('[role="menu"]')?.ariaLabel === name,
  ],
  ['marks it', (task) => userEvent.click(mark(task), { force: true }), (name) => taskNamed(name).mark === 1],
  ['marks it twice', (task) => userEvent.dblClick(mark(task), { force: true }), (name) => taskNamed(name).mark === 2],
  [
    'writes in it, also with a double press',
    async (task) => {
      await userEvent.dblClick(line(task), { force: true })
      await userEvent.keyboard('{End}!')
    },
    (name) => taskNamed(`${name}!`) !== undefined,
  ],
]

test.each(places.flatMap((place) => presses.map((press) => [place[0], press[0], place, press] as const)))(
  'in %s a press on a task %s',
  async (_name, _does, [, page, lines, left, pressed], [, press, isDone]) => {
    fillDay(lines)
    await showPage(page, `[data-task-line$="${taskNamed(left).id}"]`)
    await userEvent.click(line(taskNamed(left)))
    // Where the left and the pressed line are the same, Enter behind `lot 15` opens the empty
    // line. Otherwise `lot 2` is emptied while `lot 4` stands below it. In both cases the empty
    // line is still being written in when the press comes.
    await userEvent.keyboard(left === pressed ? '{End}{Enter}' : '{Control>}a{/Control}{Backspace}')
    // Taken before the press, because writing turns `lot 4` into `lot 4!` and the old name would
    // then find nothing. The id stays, so `top` still finds the mark.
    const task = taskNamed(pressed)
    const top = () => mark(task).getBoundingClientRect().y
    const before = top()
    await press(task)
    await expect.poll(() => isDone(pressed)).toBe(true)
    // Without this the test would also pass where the empty line stayed and nothing moved under
    // the hand.
    expect(top()).not.toBe(before)
  },
)
