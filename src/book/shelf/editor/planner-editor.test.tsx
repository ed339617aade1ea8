/*
 * Drives the real editor in a browser page: types a new name, leaves in one of two ways and reads
 * a single log of what followed. Saving, closing and opening all write to that log, so their order
 * is tested too.
 */
import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { samplePlanner } from '../../../paper/sample-planner.ts'
import { setCommandRunner } from '../../../ui/commands.ts'
import { PlannerEditor } from './planner-editor.tsx'

const toCoverEditor = () => page.getByText('표지 편집기로 꾸미기…').click()
/**
 * A click lands in the middle by default, where the form may lie, so this one aims near the
 * corner.
 */
const pressBeside = () =>
  page.elementLocator(document.querySelector('.kit-backdrop')!).click({ position: { x: 3, y: 3 } })

test.each([
  ['before the cover editor opens from here', toCoverEditor, ['opens']],
  ['by a press beside the form', pressBeside, []],
])('a name that was typed is kept %s', async (_, leave, then) => {
  const steps: unknown[] = []
  setCommandRunner(async (name) => {
    if (name === 'cover.openEditor') steps.push('opens')
    return { ok: true }
  })
  const onSave = vi.fn(async (values: object) => {
    steps.push(values)
    return { ok: true }
  })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<PlannerEditor book={samplePlanner('ko').entry} onSave={onSave} onClose={() => steps.push('closes')} />)
  await page.getByLabelText('플래너 이름').fill('새 이름')
  await leave()
  // Saving is asynchronous, hence the poll.
  await expect.poll(() => steps).toEqual([{ name: '새 이름' }, 'closes', ...then])
  root.unmount()
  setCommandRunner(null)
})
