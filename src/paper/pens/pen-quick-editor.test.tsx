/*
 * Drives the pen editor in a browser page and checks what becomes of a name or a pen when the
 * editor is left, closed, passed over or moved. Each test puts a sample planner into the store,
 * mounts the popover host and opens a pen through the overlay store, as the palette would. Results
 * are read from the field, from the planner store and, for unanswered questions, from what is kept
 * on the disk. An answer for the whole past keeps the id of a pen, while one from now on puts a
 * new pen in its place, so ids tell the two apart.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { plannerStore } from '../../store/planner-store.ts'
import { endEditForForm } from '../../ui/state/editing.ts'
import { readWhatCame } from '../../ui/input/testing.ts'
import { closeFloating, leaveFloating } from '../../ui/overlays/floating.tsx'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { samplePlanner } from '../sample-planner.ts'
import { keptPenChanges } from './kept-changes.ts'
import { PenPopoverHost } from './pen-quick-editor.tsx'

/**
 * All three end in the same leave step of the editor, which asks about a new name the first time
 * and closes the second time.
 */
const ways = [
  ['a press beside it', () => userEvent.click(document.body, { position: { x: 5, y: 5 } })],
  ['a tool that is taken', async () => leaveFloating()],
  ['its close button', () => page.getByRole('button', { name: '닫기' }).click()],
] as const
const told = () => plannerStore.getState().notices.map(({ message }) => message)

test.each(ways)('%s asks about the past of a renamed pen, then keeps its name', async (_, leave) => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  // The press beside the editor lands on the body at 5, 5, so the body has to be tall enough to
  // hold that point.
  document.body.style.minHeight = '100vh'
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const [pen] = plannerStore.getState().data.prefs.categories
  const open = () => overlayStore.getState().openPen(pen!.id)
  open()
  const field = page.getByLabelText('형광펜 이름')
  await field.fill('새 이름')
  // Whatever ends the program, it is asked about later.
  await expect.poll(() => keptPenChanges(entry.id)).toEqual({ [pen!.id]: { name: '새 이름' } })
  // The name becomes a question here, so the editor stays open and its answers can be pressed.
  await leave()
  await page.getByRole('button', { name: '지난 기록까지 바꾸기' }).click()
  expect(plannerStore.getState().data.prefs.categories[0]!.name).toBe('새 이름')
  await expect.element(field).not.toBeInTheDocument()
  expect(keptPenChanges(entry.id)).toEqual({})

  open()
  await field.fill('다른 이름')
  // The first leaving turns the typed name into a question. The second finds nothing more to ask
  // and closes, which answers from now on.
  await leave()
  await leave()
  await expect.element(field).not.toBeInTheDocument()
  const [renamed] = plannerStore.getState().data.prefs.categories
  expect(renamed!.name).toBe('다른 이름')
  // The old pen keeps the past, so the renamed one in its place has an id of its own.
  expect(renamed!.id).not.toBe(pen!.id)
  expect(told()).toEqual([expect.stringContaining('‘다른 이름’ 형광펜을 앞으로만 바꿨어요')])
})

test('Escape gives up a name that is being typed, and keeps one that is asked about, of which it tells', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const first = () => plannerStore.getState().data.prefs.categories[0]!
  const before = first()
  const field = page.getByLabelText('형광펜 이름')
  // Escape alone drops the text: old name, no notice. After Enter the name is already a question,
  // so closing applies it and tells of it once.
  for (const [keys, name, notices] of [
    ['{Escape}', before.name, 0],
    ['{Enter}{Escape}', '새 이름', 1],
  ] as const) {
    overlayStore.getState().openPen(before.id)
    await field.fill('새 이름')
    await userEvent.keyboard(keys)
    await expect.element(field).not.toBeInTheDocument()
    expect([first().name, told().length]).toEqual([name, notices])
  }
  // The change from now on is a single step, so one undo brings back the old pen with its id.
  plannerStore.undo()
  expect(first()).toEqual(before)
})

test('somebody in a hurry goes on with the next pen, beside which each new name has its own answer', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const pens = () => plannerStore.getState().data.prefs.categories.slice(0, 3)
  const before = pens()
  // Pairs each name with whether the pen is still the same one: false only after an answer from
  // now on.
  const isKept = () => pens().map(({ id, name }, at) => [name, id === before[at]!.id])
  const open = (at: number) => overlayStore.getState().openPen(pens()[at]!.id)
  const field = page.getByLabelText('형광펜 이름')
  open(0)
  await field.fill('인터벌')
  open(1)
  await expect.element(field).toHaveValue(before[1]!.name)
  await expect.element(page.getByRole('group')).toHaveTextContent('인터벌')
  // The name is selected as the field takes the focus, so this replaces it. The answer pressed
  // next is for the first pen and leaves the 2 in the field.
  await userEvent.keyboard('2')
  await page.getByRole('button', { name: '지난 기록까지 바꾸기' }).click()
  await expect.element(field).toHaveFocus()

  await userEvent.keyboard('{Enter}')
  // Passes over the second pen, whose question about the name 2 goes on waiting.
  open(2)
  await expect.element(field).toHaveValue(before[2]!.name)
  // A second Enter leads to the answers, and only a third one gives one.
  await field.fill('롱런')
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.element(page.getByRole('button', { name: '앞으로만 바꾸기' })).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  // The one that was passed over comes by itself, and takes no letter.
  const frames = vi.spyOn(window, 'requestAnimationFrame').mockReturnValue(0)
  await expect.element(field).toHaveValue('2')
  await expect.element(field).not.toHaveFocus()
  // The first was changed with its past, the second still waits and so has its old name, the third
  // was replaced.
  expect(isKept()).toEqual([
    ['인터벌', true],
    [before[1]!.name, true],
    ['롱런', false],
  ])
  // A press before anybody can have read it puts it off.
  await userEvent.click(document.body, { position: { x: 5, y: 5 } })
  await expect.element(field).not.toBeInTheDocument()
  frames.mockRestore()
  // Putting off keeps the question, so the editor returns with the same name.
  await expect.element(field).toHaveValue('2')
  await readWhatCame()
  await page.getByRole('button', { name: '지난 기록까지 바꾸기' }).click()
  await expect.element(field).not.toBeInTheDocument()
  expect(isKept()[1]).toEqual(['2', true])
})

test('a new name takes the place of the old one, also when it is typed before the editor is drawn', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  const [pen] = data.prefs.categories
  endEditForForm()
  overlayStore.getState().openPen(pen!.id)
  await userEvent.keyboard('ab')
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const field = page.getByLabelText('형광펜 이름')
  // Had the keys been added to the old name, more than these two letters would stand here.
  await expect.element(field).toHaveValue('ab')
  overlayStore.getState().close()
  await expect.element(field).not.toBeInTheDocument()
  overlayStore.getState().openPen(data.prefs.categories[1]!.id)
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('cd')
  await expect.element(field).toHaveValue('cd')
})

test('the editor of a pen that is deleted in the settings stays away as that is taken back', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const { id } = data.prefs.categories[0]!
  overlayStore.getState().openPen(id)
  await expect.element(page.getByLabelText('형광펜 이름')).toBeInTheDocument()
  plannerStore.removeCategory(id)
  // The host closes the request in an effect, after it has drawn without the pen. The undo has to
  // wait for that, or the pen would be back before its request is gone.
  await expect.poll(() => overlayStore.getState().pen).toBeNull()
  plannerStore.undo()
  expect(plannerStore.getState().data.prefs.categories[0]!.id).toBe(id)
  expect(overlayStore.getState().pen).toBeNull()
})

test('an editor with a question follows the palette as a page of another size comes', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  createRoot(document.body.appendChild(document.createElement('div'))).render(<PenPopoverHost />)
  const palette = document.body.appendChild(document.createElement('div'))
  palette.className = 'pal-place'
  onTestFinished(() => palette.remove())
  const standAt = (left: number) => {
    palette.style.cssText = `position: fixed; top: 0; left: ${left}px; width: 10px; height: 10px`
    dispatchEvent(new Event('resize'))
  }
  standAt(300)
  overlayStore.getState().openPen(data.prefs.categories[0]!.id)
  await page.getByLabelText('형광펜 이름').fill('새 이름')
  const editor = () => document.querySelector('.pn-editor')!.getBoundingClientRect().right
  const before = editor()
  // The typed name becomes a question at this point, which keeps the editor open.
  closeFloating('page')
  standAt(350)
  // The palette went from 300 to 350, and the right edge of the editor has to move by the same 50.
  await expect.poll(editor).toBe(before + 50)
})
