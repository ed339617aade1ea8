// What happens to the words of a pad when something else takes it or its planner away, and what a toast takes back.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { setSingleWindow } from '../../../bridge/single-window.ts'
import { randomUuid } from '../../../core/base/ids.ts'
import { listedPads } from '../../../core/pads/desk/lists.ts'
import { emptyPlannerData } from '../../../core/records/planner.ts'
import { closeAllPadsSheet, openAllPadsSheet } from '../../../paper/pads/desk/all-pads-store.ts'
import { taskToPad } from '../../../paper/pads/desktop/from-task.ts'
import { sampleDay, samplePlanner } from '../../../paper/sample-planner.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { addToolbarToastListener, type Toast } from '../../../ui/overlays/toast.ts'
import { AllPadsHost } from './all-pads.tsx'
import { QuickPadHost } from './quick-pad.tsx'
import { closeQuickPad, QUICK_PAD_EVENT, servePadSheets } from './sheet-state.ts'

/**
 * Mounts both pad sheets over a sample planner held in memory and checks what the planner and the
 * screen hold after typing, deleting, changing planners and undoing. Each test starts with
 * showSheets, which loads the planner, draws the hosts and then connects the window event, so a
 * quick pad can be asked for only after it has run. Input goes through real editing commands on
 * the focused field, and results are read back from the shared planner store. As both sheet stores
 * and the planner store outlive a test, the sheets are closed and the root is unmounted when it
 * finishes.
 */
function showSheets() {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, { ...data, ext: {} })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() =>
    root.render(
      <>
        <QuickPadHost />
        <AllPadsHost />
      </>,
    ),
  )
  onTestFinished(servePadSheets())
  onTestFinished(() => {
    closeQuickPad()
    closeAllPadsSheet()
    root.unmount()
  })
  return entry
}

const field = () => document.querySelector<HTMLTextAreaElement>('.tp-field')
const pads = () => listedPads(plannerStore.getState().data)
const texts = () => pads().map(({ text }) => text)

/**
 * execCommand edits whatever has the focus, so the field is focused first. flushSync has the
 * resulting state drawn before the next line looks at it.
 */
function type(text: string): void {
  field()!.focus()
  flushSync(() => document.execCommand('insertText', false, text))
}

/**
 * Letters go in one at a time, so the first makes the pad and the rest must land in that same pad.
 */
function writeQuickly(text: string): void {
  flushSync(() => dispatchEvent(new Event(QUICK_PAD_EVENT)))
  for (const letter of text) type(letter)
}

test('words whose pad is deleted elsewhere become one new pad', () => {
  const { id: book } = showSheets()
  writeQuickly('우유')
  field()!.blur()
  const [first] = pads()
  // The sheet stays open while its pad goes. The next key must then bring back the earlier words
  // along with the new letter, in one pad, and close the sheet.
  flushSync(() => plannerStore.pads.remove(book, first!.ns, first!.id))
  type('!')
  expect([texts(), field()]).toEqual([['우유!'], null])
})

test('another planner closes the sheet and gets nothing of what was written', () => {
  const entry = showSheets()
  writeQuickly('우유')
  expect(texts()).toEqual(['우유'])
  // A new id makes this a different planner, which the subscription of servePadSheets answers by
  // closing the sheets.
  flushSync(() => plannerStore.useMemoryBook({ ...entry, id: randomUuid() }, emptyPlannerData()))
  expect([texts(), field()]).toEqual([[], null])
})

test('of a long list only the rows near the view are drawn', async () => {
  const entry = showSheets()
  const pad = { text: '메모', loc: { at: 'pin', on: 'desk' } }
  const ext = { 'pad-2026-03': Object.fromEntries(Array.from({ length: 800 }, (_, at) => [`${at}`, pad])) }
  plannerStore.useMemoryBook(entry, { ...emptyPlannerData(), ext })
  flushSync(openAllPadsSheet)
  // Far past the end; the browser holds it at the last possible position.
  document.querySelector('.tp-sheet .qm-sheet-body')!.scrollTop = 1e6
  const bottom = () => [...document.querySelectorAll('.tp-run')].at(-1)!.querySelectorAll('.qm-row').length
  // Polled, because the rows at the bottom are drawn some time after the scroll.
  await expect.poll(bottom).toBe(16)
  expect(document.querySelectorAll('.tp-run .qm-row').length).toBeLessThan(100)
})

test('the toast of a task that became a pad takes back that step, and no later one', async () => {
  const { id: book } = showSheets()
  const toasts: Toast[] = []
  setSingleWindow(true)
  onTestFinished(() => setSingleWindow(false))
  onTestFinished(addToolbarToastListener((toast) => toasts.push(toast)))
  const [task] = plannerStore.getState().day(sampleDay).tasks
  await taskToPad(sampleDay, task!.id)
  toasts[0]!.action!.run()
  expect(texts()).toEqual([])

  // The same task id works again only because the first toast put the task back.
  await taskToPad(sampleDay, task!.id)
  const [made] = pads()
  // An edit made after the second toast appeared. Running that toast's action must now leave the
  // pad and its new look alone.
  plannerStore.pads.change(book, made!.ns, made!.id, { look: 'base/sky' })
  toasts[1]!.action!.run()
  expect(pads()).toMatchObject([{ look: 'base/sky' }])
})
