/*
 * Drives the pens pane in a real browser against a sample planner held in memory, and checks what
 * becomes of a pen's past when its name changes. Typing in the pane sends commands to a runner in
 * the same page, which changes plannerStore; each change is copied into mirrorStore, from which
 * the pane draws again. The tests share one root and swap its content to play a pane that closes
 * or a planner window that asks. Most of them first wait for the cat.used command to answer.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { readSharedPenSets } from '../../../../core/pens/shared-pen-sets.ts'
import { libraryToText } from '../../../../core/records/library.ts'
import { bookToText, parseBookText } from '../../../../core/records/planner.ts'
import { PenPopoverHost } from '../../../../paper/pens/pen-quick-editor.tsx'
import { askAnew } from '../../../../paper/pens/pen-question.ts'
import { samplePlanner } from '../../../../paper/sample-planner.ts'
import { plannerStore } from '../../../../store/planner-store.ts'
import { bookEntry, bookId, Folder } from '../../../../store/testing.ts'
import { readWhatCame } from '../../../../ui/input/testing.ts'
import { mirrorStore } from '../../../../store/shared/mirror.ts'
import { buildMirror } from '../../../../store/shared/send-mirror.ts'
import { sharedSettingsStore } from '../../../../store/shared/settings.ts'
import { setCommandRunner } from '../../../../ui/commands.ts'
import { runCommand } from '../../../commands/run.ts'
import { PensPane } from './pens-pane.tsx'
import { PenQuestionDot } from './question-dot.tsx'

let root: Root
let stop: () => void
const pens = () => plannerStore.getState().data.prefs.categories

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  setCommandRunner(runCommand)
  // Stands in for the channel between the windows. The mirror is replaced whole and drawn within
  // flushSync, so the pane has caught up by the time a change of the store returns. It is filled
  // once by hand before the first render, as subscribe reports later changes alone.
  const mirror = () => flushSync(() => mirrorStore.setState(buildMirror(plannerStore.getState()), true))
  mirror()
  stop = plannerStore.subscribe(mirror)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<PensPane />))
})
afterEach(() => {
  stop()
  root.unmount()
  // The runner goes last, since the pane may still send commands while it is unmounted.
  setCommandRunner(null)
})

const nameField = (row: number) => page.getByLabelText(`형광펜 ${row} 이름`)

test('a pen that painted something keeps its past when it is renamed from now on', async () => {
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await userEvent.fill(nameField(1), '논문')
  await userEvent.keyboard('{Enter}')
  // Enter has committed the name, but the pen counts as used, so the store keeps the old name
  // until an answer is clicked.
  expect(pens()[0]!.name).toBe('집중 업무')
  await userEvent.click(page.getByText('앞으로만 바꾸기', { exact: true }))
  await expect.poll(() => pens()[0]!.name).toBe('논문')
  // Changing from now on puts a pen with another id in the first row, so what was painted with id
  // 0 keeps its old name and colour.
  expect(pens()[0]!.id).not.toBe(0)
  expect(plannerStore.getState().undoLabel).toBe('형광펜')
})

test('each pen that is renamed gets an answer of its own', async () => {
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await userEvent.fill(nameField(1), '논문')
  await userEvent.fill(nameField(2), '회의')
  await userEvent.keyboard('{Enter}')
  const answers = page.getByText('지난 기록까지 바꾸기', { exact: true })
  await userEvent.click(answers.first())
  // The locator is looked up again at each click. Once the first question is answered there is one
  // left, so no position is needed.
  await userEvent.click(answers)
  await expect
    .poll(() =>
      pens()
        .slice(0, 2)
        .map(({ name }) => name),
    )
    .toEqual(['논문', '회의'])
})

test('the planner window asks what a pane was left without, one pen after the other, and keeps the names in any case', async () => {
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  // Waits for the last question before the pane is swapped for the popover host, so each name is
  // known to be waiting when the pane goes.
  const rename = async (names: readonly string[]) => {
    for (const [at, name] of names.entries()) {
      await userEvent.fill(nameField(at + 1), name)
      await userEvent.keyboard('{Enter}')
    }
    await expect.element(page.getByText('앞으로만 바꾸기', { exact: true }).last()).toBeVisible()
    flushSync(() => root.render(<PenPopoverHost />))
  }
  await rename(['논문', '수업'])
  const question = page.getByRole('dialog')
  await expect.element(question.getByLabelText('형광펜 이름')).toHaveValue('논문')
  // The person may be writing by now.
  expect(question.element().contains(document.activeElement)).toBe(false)
  await readWhatCame()
  await question.getByText('지난 기록까지 바꾸기').click()
  await expect.element(question.getByLabelText('형광펜 이름')).toHaveValue('수업')
  await readWhatCame()
  await question.getByText('앞으로만 바꾸기', { exact: true }).click()
  // In the sample a pen's id equals its position. True therefore means the pen was changed along
  // with its past, and false that it was replaced by one with a new id.
  const shown = () => pens().map(({ id, name }, at) => [name, id === at])
  expect(shown().slice(0, 2)).toEqual([
    ['논문', true],
    ['수업', false],
  ])

  flushSync(() => root.render(<PensPane />))
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await rename(['강의'])
  // Leaving without an answer still keeps the new name, and the false below shows that it was
  // taken from now on, with the past untouched.
  plannerStore.leave()
  expect(shown()[0]).toEqual(['강의', false])
})

test('a name is asked about that was still being typed as its pane went', async () => {
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await userEvent.fill(nameField(1), '논문')
  // No Enter was pressed, so the name has to be handed over by the unmounting itself.
  flushSync(() => root.render(<PenPopoverHost />))
  await expect.element(page.getByRole('dialog').getByLabelText('형광펜 이름')).toHaveValue('논문')
})

test('the newest name is the one that is asked about, in the settings and beside the paper at once', async () => {
  // A second root, so that the settings and the popover beside the paper are on the page together
  // and share one waiting change.
  const paper = createRoot(document.body.appendChild(document.createElement('div')))
  const question = page.getByRole('dialog').getByLabelText('형광펜 이름')
  const leave = () => flushSync(() => root.render(<PenQuestionDot />))
  const rename = async (before: string, name: string) => {
    flushSync(() => root.render(<PensPane />))
    // A freshly mounted pane must show the waiting name and not the stored one, which proves that
    // the change outlived the pane before it.
    await expect.element(nameField(1)).toHaveValue(before)
    await userEvent.fill(nameField(1), name)
    await userEvent.keyboard('{Enter}')
  }
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await userEvent.fill(nameField(1), '논문')
  await userEvent.keyboard('{Enter}')
  flushSync(() => paper.render(<PenPopoverHost />))
  leave()
  await expect.element(page.getByRole('img', { name: '이미 칠한 칸은 어떻게 할까요?' })).toBeVisible()
  await expect.element(question).toHaveValue('논문')
  await rename('논문', '학위')
  await expect.element(question).toHaveValue('학위')
  leave()
  await rename('학위', '졸업')
  const answer = document.querySelector<HTMLElement>('.pp-pending button')!
  answer.click()
  // The answer was given in the settings, yet the dialog in the other root must close too.
  await expect.element(question).not.toBeInTheDocument()
  expect(pens()[0]!.name).toBe('졸업')
  leave()
  await expect.element(page.getByRole('img')).not.toBeInTheDocument()
  paper.unmount()
})

test('a name that had no answer when the program ended all at once is asked about at the next start', async () => {
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await userEvent.fill(nameField(1), '논문')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('앞으로만 바꾸기', { exact: true })).toBeVisible()
  const next = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => next.render(<PenPopoverHost />))
  // This stop hides the one of the module, which afterEach still calls for the mirror.
  const stop = askAnew()
  await expect.element(page.getByRole('dialog').getByLabelText('형광펜 이름')).toHaveValue('논문')
  await readWhatCame()
  await page.getByRole('dialog').getByText('지난 기록까지 바꾸기').click()
  // Changing the past as well keeps the id at 0.
  expect(pens()[0]).toMatchObject({ id: 0, name: '논문' })
  stop()
  next.unmount()
})

test('a name that waits for its answer stays in its planner when another is opened', async () => {
  const [folder, books] = [new Folder(), [bookEntry(1), bookEntry(2)]]
  for (const { id } of books) folder.files.set(id, bookToText(samplePlanner('ko').data))
  folder.files.set('library', libraryToText({ books, activeID: bookId(1), sampleSeeded: true }))
  await plannerStore.load(folder)
  // The key forces a new mount. The pane reads the id of the active book once, on mounting, so
  // without it the edits would still name the book in memory from beforeEach.
  flushSync(() => root.render(<PensPane key="1" />))
  await expect.poll(() => runCommand('cat.used')).toMatchObject({ ok: true })
  await userEvent.fill(nameField(1), '논문')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText('앞으로만 바꾸기', { exact: true })).toBeVisible()
  await plannerStore.activate(bookId(2))
  root.render(null)
  // Reads the text written to the folder, because the first book is no longer the one in the
  // store.
  const nameIn = (book: number) => parseBookText(folder.files.get(bookId(book))!).prefs.categories[0]!.name
  await expect.poll(() => nameIn(1)).toBe('논문')
  // Both books began with the same pens, so a name sent to the wrong one would show here.
  expect([nameIn(2), pens()[0]!.name]).toEqual(['집중 업무', '집중 업무'])
})

test('a new pen is there at once with the letters typed by then, and a blank name becomes its number', async () => {
  await userEvent.click(page.getByText('형광펜 추가'))
  // Typed without clicking into a field, so letters that come before the new row is ready must
  // reach it as well.
  await userEvent.keyboard('Reading')
  // The sample has seven pens, which puts the new one at index 7. The optional access covers the
  // polls before it is there.
  await expect.poll(() => pens()[7]?.name).toBe('Reading')
  await userEvent.fill(nameField(8), ' ')
  await userEvent.keyboard('{Tab}')
  // A single space is blank after trimming, and index 7 gives number 8.
  await expect.poll(() => pens()[7]!.name).toBe('형광펜 8')
})

test('a pen that is added to a set has the name that is typed at once', async () => {
  await userEvent.click(page.getByText('지금 펜을 세트로 저장'))
  await userEvent.keyboard('Winter{Enter}')
  await userEvent.click(page.getByText('고치기', { exact: true }))
  await userEvent.click(page.getByText('펜 더하기', { exact: true }))
  await userEvent.keyboard('Sea chest key{Enter}')
  // The set was saved from the pens of the planner, so cutting off that many leaves those added
  // since.
  const added = () => readSharedPenSets(sharedSettingsStore.getState().settings)[0]!.pens.slice(pens().length)
  await expect.poll(() => added().map(({ name }) => name)).toEqual(['Sea chest key'])
})
