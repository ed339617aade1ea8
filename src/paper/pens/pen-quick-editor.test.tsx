import { createRoot } from 'react-dom/client'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { plannerStore } from '../../store/planner-store.ts'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { samplePlanner } from '../sample-planner.ts'
import { PenPopoverHost } from './pen-quick-editor.tsx'

const ways = [
  ['a press beside it', () => userEvent.click(document.body, { position: { x: 5, y: 5 } })],
  ['its close button', () => page.getByRole('button', { name: '닫기' }).click()],
] as const

test.each(ways)('%s asks about the past of a renamed pen, then keeps its name', async (_, leave) => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  document.body.style.minHeight = '100vh'
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const [pen] = plannerStore.getState().data.prefs.categories
  const open = () => overlayStore.getState().openPen(pen!.id)
  open()
  const field = page.getByLabelText('형광펜 이름')
  await field.fill('새 이름')
  await leave()
  await page.getByRole('button', { name: '지난 기록까지 바꾸기' }).click()
  expect(plannerStore.getState().data.prefs.categories[0]!.name).toBe('새 이름')
  await expect.element(field).not.toBeInTheDocument()

  open()
  await field.fill('다른 이름')
  // Another pen waits for the answer, too.
  overlayStore.getState().openPen(plannerStore.getState().data.prefs.categories[1]!.id)
  await page.getByRole('button', { name: '지난 기록까지 바꾸기' }).hover()
  await expect.element(field).toHaveValue('다른 이름')
  await leave()
  await expect.element(field).not.toBeInTheDocument()
  const [renamed] = plannerStore.getState().data.prefs.categories
  expect(renamed!.name).toBe('다른 이름')
  expect(renamed!.id).not.toBe(pen!.id)
})

test('a name for the next pen never lands on the one whose question stands open', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const names = () => plannerStore.getState().data.prefs.categories.map(({ name }) => name)
  const open = (at: number) => overlayStore.getState().openPen(plannerStore.getState().data.prefs.categories[at]!.id)
  const [, second, third] = names()
  open(0)
  const field = page.getByLabelText('형광펜 이름')
  await field.fill('인터벌')
  open(1)
  await expect.element(page.getByRole('button', { name: '앞으로만 바꾸기' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(field).toHaveValue(second)

  await field.fill('롱런')
  await userEvent.keyboard('{Enter}')
  await new Promise((read) => setTimeout(read, 1100))
  open(2)
  await expect.element(field).toHaveValue(third)
  expect(names().slice(0, 3)).toEqual(['인터벌', '롱런', third])
})

test('what is typed before the editor is drawn goes on with the name', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  const [pen] = data.prefs.categories
  overlayStore.getState().openPen(pen!.id)
  await userEvent.keyboard(' 2')
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  await expect.element(page.getByLabelText('형광펜 이름')).toHaveValue(`${pen!.name} 2`)
})
