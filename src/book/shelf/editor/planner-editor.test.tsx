import { createRoot } from 'react-dom/client'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { samplePlanner } from '../../../paper/sample-planner.ts'
import { setCommandRunner } from '../../../ui/commands.ts'
import { PlannerEditor } from './planner-editor.tsx'

test('a name that was typed is kept before the cover editor opens from here', async () => {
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
  await page.getByText('표지 편집기로 꾸미기…').click()
  await expect.poll(() => steps).toEqual([{ name: '새 이름' }, 'closes', 'opens'])
  root.unmount()
  setCommandRunner(null)
})
