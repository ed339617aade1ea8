/*
 * Drives the D-day pane in a browser page against a planner book kept in memory. The pane gets
 * planner data from the mirror store, so the test rebuilds the mirror after each planner change,
 * and it holds every command back for half a second. Clicks and keys go in through the page, while
 * the outcome is read from the planner store: titles, a date and notices.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { samplePlanner } from '../../../../paper/sample-planner.ts'
import { plannerStore } from '../../../../store/planner-store.ts'
import { mirrorStore } from '../../../../store/shared/mirror.ts'
import { buildMirror } from '../../../../store/shared/send-mirror.ts'
import { setCommandRunner } from '../../../../ui/commands.ts'
import { pause } from '../../../../ui/state/waiting.ts'
import { runCommand } from '../../../commands/run.ts'
import { DdayPane } from './dday-pane.tsx'

test('new D-days have the names that were typed while the planner window was busy, and say where days have no room for them', async () => {
  const { entry, data } = samplePlanner('ko')
  // The saved D-days start empty, so the indexes 0 and 2 below count only those added here.
  plannerStore.useMemoryBook(
    { ...entry, end: '2099-12-31T00:00:00Z' },
    { ...data, prefs: { ...data.prefs, ddays: [] } },
  )
  const mirror = () => flushSync(() => mirrorStore.setState(buildMirror(plannerStore.getState()), true))
  mirror()
  const stop = plannerStore.subscribe(mirror)
  // Typing begins before the planner has answered with an id for the new D-day.
  setCommandRunner(async (...command) => {
    await pause(500)
    return runCommand(...command)
  })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<DdayPane />))
  for (const name of ['Slip rent due', 'Summer regatta']) {
    await userEvent.click(page.getByText('D-day 저장'))
    await userEvent.keyboard(`${name}{Enter}`)
  }
  await expect
    .poll(() => plannerStore.getState().data.prefs.ddays.map(({ title }) => title))
    .toEqual(['Slip rent due', 'Summer regatta'])
  // Its date is next.
  await userEvent.click(page.getByRole('textbox', { name: 'D-day 이름' }).first())
  await userEvent.keyboard('{Tab}2031-03-15{Enter}')
  // Any day from 10 to 19 March 2031 passes.
  await expect.poll(() => plannerStore.getState().data.prefs.ddays[0]!.date).toMatch(/^2031-03-1/)
  // Both stand on each day until then.
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  await userEvent.click(page.getByText('D-day 저장'))
  await userEvent.keyboard('Exam')
  await expect.poll(() => plannerStore.getState().data.prefs.ddays[2]?.title).toBe('Exam')
  // No notice may come while the name still has the focus: Enter ends the naming, and only then
  // are the days tried.
  expect(told()).toEqual([])
  await userEvent.keyboard('{Enter}')
  await expect.poll(told).toEqual([expect.stringMatching(/^‘Exam’ — .*붙지 않아요.*Slip rent due, Summer regatta/)])
  root.unmount()
  stop()
  setCommandRunner(null)
})
