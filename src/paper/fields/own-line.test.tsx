/*
 * Plays somebody else writing in the same planner by answering which lines are theirs, then
 * presses those places and types. The words must go into a new line of the comment and into a new
 * task, with the other's texts left whole.
 */
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { answerOthersLine } from '../../ui/state/edit-marks.ts'
import { find, openPlanner, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay } from '../sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { keepOwnLines } from './own-line.ts'

withPlannerPage()

test('who presses what somebody else is writing gets a line or a task of their own', async () => {
  openPlanner()
  onTestFinished(keepOwnLines())
  onTestFinished(() => answerOthersLine(null))
  await showPage({}, '[data-free-row]')
  plannerStore.setComment(sampleDay, '비가 온다\n김치')
  const task = plannerStore.addTask(sampleDay, 0)
  plannerStore.setTaskText(sampleDay, task, '세탁소')
  // The answer depends on the line's text alone: the comment's second line counts as long, the
  // task as short, and other lines as nobody's.
  answerOthersLine((_, line) => (line === '김치' ? 'long' : line === '세탁소' ? 'short' : null))

  await userEvent.click(find('[data-writing-place^="c|"]'))
  await userEvent.keyboard('slept well{Escape}')
  await userEvent.click(find(`[data-task-line$="${task}"]`))
  await userEvent.keyboard('milk{Escape}')
  const { comment, tasks } = plannerData().days[sampleDay]!
  expect([comment, tasks.slice(-2).map(({ text }) => text)]).toEqual([
    '비가 온다\n김치\nslept well',
    ['세탁소', 'milk'],
  ])
})
