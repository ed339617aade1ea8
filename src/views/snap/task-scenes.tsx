// What opens over the page to work with its tasks.
import { useEffect, useState } from 'react'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { currentLanguage } from '../../core/texts/translate.ts'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { ReminderPickerLayer } from '../../paper/reminders/picker.tsx'
import { reminderStore } from '../../paper/reminders/state.ts'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { TaskDetailLayer } from '../../paper/tasks/detail-sheet.tsx'
import { openTaskDetails } from '../../paper/tasks/details.ts'
import { MoveTaskHost } from '../../paper/tasks/move/dialog.tsx'
import { askMove } from '../../paper/tasks/move/requests.ts'
import { MultiSelectBar } from '../../paper/tasks/select/bar.tsx'
import { startMultiSelect, toggleTaskSelection } from '../../paper/tasks/select/selection.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'

/**
 * Draws the daily page with the task layers mounted above it, and lets the variant pick the one
 * action that opens something. The sample book is opened when the module is evaluated, so the page
 * has its tasks at the first render. After mounting, an effect runs the action, and half a second
 * later the scene counts as ready.
 */
export const scenes = drawnBy(
  TaskScene,
  inBothLanguages(
    ['menu', 'picked', 'move', 'details', 'reminder'].map((variant) => ({
      name: `tasks_${variant}`,
      width: 639,
      height: 1000,
      variant,
    })),
  ),
)

/**
 * Looks the id up by position on every call, so it works only once the sample book is open; the
 * actions below therefore ask for it when they run.
 */
const task = (at: number) => plannerStore.getState().day(sampleDay).tasks[at]!.id

const open: Readonly<Record<string, () => void>> = {
  menu() {
    // The event needs the real line of the fourth task, so the page must already be in the
    // document; the effect that calls this sees to that.
    const line = document.querySelectorAll('[data-task-line]')[3]!
    line.dispatchEvent(new MouseEvent('contextmenu', { bubbles: true, cancelable: true, clientX: 260, clientY: 120 }))
  },
  picked() {
    // The selection starts with the fourth task, and the toggle then takes in the sixth.
    startMultiSelect(plannerStore, sampleDay, task(3))
    toggleTaskSelection(task(5))
  },
  move: () => askMove({ planner: plannerStore, day: sampleDay, ids: [task(9)], kind: 'move' }),
  details() {
    // Written before the sheet opens, so that it has a text to show.
    plannerStore.setDetail(sampleDay, task(3), '1. 2. 3.')
    openTaskDetails(plannerStore, sampleDay, task(3))
  },
  reminder() {
    // A date far ahead keeps the reminder from lying in the past.
    plannerStore.setReminder(sampleDay, task(9), '2099-03-12T09:00')
    reminderStore.setState({ available: true, ask: { day: sampleDay, id: task(9) } })
    // The choice exists only after the picker has rendered, hence the delay. The click at 200 ms
    // leaves about 300 ms until the scene reports ready. If the choice is not there, nothing is
    // clicked.
    setTimeout(() => document.querySelector<HTMLElement>('[data-reminder-choice="custom"]')?.click(), 200)
  },
}

const { entry, data } = samplePlanner(currentLanguage())
plannerStore.useMemoryBook(entry, data)

function TaskScene({ scene }: { scene: SnapScene }) {
  const [unfolded, setUnfolded] = useState(false)
  useEffect(() => {
    // A variant without an action opens nothing, and the bare page is still reported ready.
    open[scene.variant ?? '']?.()
    const timer = setTimeout(() => setUnfolded(true), 500)
    return () => clearTimeout(timer)
  }, [scene])
  useSnapReady(unfolded)
  return (
    <PaperViewContext value={{ ...plainPaper, strands: 'always' }}>
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />
      <MultiSelectBar />
      <MoveTaskHost />
      <TaskDetailLayer />
      <ReminderPickerLayer />
    </PaperViewContext>
  )
}
