/*
 * Checks the planner wizard in two ways: through the rendered sheet, with clicks and keys, and by
 * driving a WizardSession directly. Setup loads a new Folder into the shared plannerStore, makes
 * one book and mounts WizardHolder, so openComposerSheet is enough to show the wizard. Rendered
 * tests travel from the sheet store through the steps to a command; session tests change
 * session.now and skip the DOM. Outcomes are often read back from plannerStore. These stores
 * outlive a single test, so setup and teardown must reset what the next test relies on.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { isoWeekdayOfKey } from '../../core/calendar/day-key.ts'
import { templateCoverDesign } from '../../core/cover/template-covers.ts'
import { planInsertFromCard } from '../../core/page-plan/placements.ts'
import { listPagePlanRules } from '../../core/page-plan/rules.ts'
import { extSet } from '../../core/records/ext-bag.ts'
import { coverEditor } from '../../store/cover-editor/state.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { setFeatureFlags } from '../../store/shared/features.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { Folder } from '../../store/testing.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import {
  closeComposerSheet,
  composerSheetStore,
  openComposerSheet,
  type WizardOpenRequest,
} from '../../ui/state/composer.ts'
import { galleryListOpen, openGalleryList } from '../../ui/state/gallery.ts'
import { runCommand } from '../commands/run.ts'
import { parseComposeQuery } from './own-window.ts'
import { finishWizard } from './wizard/finish.ts'
import { WizardSession } from './wizard/session.ts'
import { WizardHolder } from './wizard/wizard.tsx'

let root: Root
let stopMirror: () => void

beforeEach(async () => {
  await page.viewport(1240, 820)
  await plannerStore.load(new Folder())
  // The book begins with one rule of kind wplan before every week, so rules() starts as 'wplan
  // true' and becomes empty when that rule is removed.
  const layout = { A: { k: 'wplan', place: { every: 'week', at: 'before' } } }
  await plannerStore.createBook({ name: '다이어리', start: new Date(), ext: { layout } })
  setCommandRunner(runCommand)
  stopMirror = publishMirror()
  root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<WizardHolder />))
})
afterEach(() => {
  // The sheet is closed while the wizard is still mounted: keepChoices forgets its held form on
  // that change of the store, and unmounting first could leave the form for the next test.
  closeComposerSheet()
  root.unmount()
  stopMirror()
})

/**
 * The session takes the planner as it is at this call. What a test writes afterwards reaches its
 * base only through rebase.
 */
const start = (request: WizardOpenRequest) => new WizardSession(request, plannerStore.getState(), todayKey())
/**
 * A confirm dialog can repeat a label of the footer, as 저장하기 does, so the last match in the
 * document is the one wanted.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).last().click()
const isOpen = () => composerSheetStore.getState().open !== null
const rules = () => listPagePlanRules(plannerStore.getState().data).map(({ k, on }) => `${k} ${on}`)

test('a weekday that is turned off names the tasks that repeat on it', () => {
  const today = todayKey()
  const weekday = isoWeekdayOfKey(today)
  const id = plannerStore.addTask(today, 0)!
  plannerStore.setTaskText(today, id, '분리수거')
  plannerStore.createRepeat(today, id, { freq: 'weekly', on: [weekday], start: today }, [], today)
  const session = start({ mode: 'edit' })
  const named = (off: number) => {
    // Starts from the first plan each time, so the second call has only its own weekday off and
    // not both.
    session.setPlan({ ...session.first.plan, off: [off] })
    return session.turnedOff.repeats
  }
  // The second weekday is the next one, wrapping from 7 to 1: for 3 it is 4, for 7 it is 7 % 7 + 1
  // = 1. The task does not repeat there, so nothing is named.
  expect([named(weekday), named((weekday % 7) + 1)]).toEqual(['쉬는 날에는 반복 할 일을 적지 않아요: 분리수거', null])
})

test('another look is saved only after it was said what it does not show, and nothing of that is lost', async () => {
  const diary = { '2026-03-02': { text: '첫눈' } }
  plannerStore.applyLinked((data) => {
    extSet(data, 'looks', 'pages', { w: 'todo', w2: 'diary', m: 'events' })
    extSet(data, 'wdia-2026-03', '2026-03-02', diary['2026-03-02'])
    extSet(data, 'mev-2026-03', 'E', { s: '2026-03-19', text: '작가와의 만남' })
  })
  // A requested step counts from 0 and the bars count from 1, so 2 opens the week step, whose bar
  // is number 3.
  flushSync(() => openComposerSheet({ mode: 'edit', step: 2 }))
  await page.getByRole('button', { name: /^할 일 주간/ }).click()
  await expect.element(page.getByText(/주간 일기가 보이지 않아요/)).toBeVisible()
  await press('4 월간')
  await page.getByRole('button', { name: /^할 일 월간/ }).click()
  // On the month step the weekly look is taken from the base, so this message speaks of months
  // alone although the diary is hidden by now too.
  await expect.element(page.getByText(/고른 모양에서는 월간 일정이/)).toBeVisible()
  await press('7 보기')
  await press('저장하기')
  await expect.element(page.getByRole('alertdialog')).toHaveTextContent('주간 일기, 월간 일정이 보이지 않아요')
  await press('저장하기')
  await expect.poll(isOpen).toBe(false)
  const { ext } = plannerStore.getState().data
  expect([ext.looks!.pages, ext['wdia-2026-03']]).toMatchObject([{ w: 'todo', m: 'todo' }, diary])
})

test('a template replaces the name, the colour and the cover only while the person has not set them', () => {
  const session = start({ mode: 'create' })
  session.pickTemplate('work')
  // The second template still replaces the name that the first one gave. 다이어리 is taken by the book
  // of the setup, hence the 2.
  session.pickTemplate('diary')
  expect(session.now).toMatchObject({
    fields: { name: '다이어리 2', cover: 7 },
    coverExt: templateCoverDesign('diary', 'ko').ext,
  })
  session.pickTemplate('blank')
  // Blank puts back the first name, colour and plan and an empty cover design, so the run counts
  // as unchanged.
  expect(session.changed).toBe(false)

  // Setting the name clears the offered one, and cover 8 no longer equals the offered colour; from
  // here a template replaces neither.
  session.setFields({ name: '봄', cover: 8 })
  session.cover.store.applyLinked((data) => extSet(data, 'cover', 'title', { size: 90 }))
  session.pickTemplate('work')
  expect([session.now.fields.name, session.now.fields.cover, session.now.coverExt]).toEqual([
    '봄',
    8,
    { cover: { title: { size: 90 } } },
  ])
})

test('a colour that was picked before the wizard stays, and no template hides it', () => {
  const fields = { name: '봄', start: todayKey(), end: null, cover: 8 }
  // With coloured set there is no offered colour, so the template changes neither colour nor cover
  // design. named is missing, so the name does give way.
  const session = start({ mode: 'create', draft: { ...fields, coloured: true } })
  session.pickTemplate('work')
  expect([session.now.fields, session.now.coverExt]).toEqual([{ ...fields, name: '업무일지' }, {}])
})

test('a pick beyond a limit is refused and said', () => {
  const session = start({ mode: 'create' })
  // Each call builds on the plan that the one before it left, so the plan grows to four inserts
  // and the fifth is refused without being added.
  const taken = (['diary', 'ledger', 'cornell', 'quote', 'grid'] as const).map((card) =>
    session.tryPlan({
      ...session.now.plan,
      inserts: [...session.now.plan.inserts, planInsertFromCard(card, { place: 'dayAfter' })],
    }),
  )
  expect([taken, session.now.toast?.text]).toEqual([[true, true, true, true, false], '하루에 속지는 4장까지예요'])
})

test('a planner that cannot be made keeps every choice, and two presses make one', async () => {
  const session = start({ mode: 'create' })
  session.pickTemplate('work')
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  vi.spyOn(plannerStore, 'createBook').mockRejectedValueOnce(new Error('the disk is full'))
  expect([await finishWizard(session), session.now.toast?.text]).toEqual([
    false,
    '플래너를 만들지 못했어요. 한 번 더 눌러 주세요.',
  ])
  // Both calls start before either is awaited. The first sets busy before its own await, so the
  // second sees it and returns false.
  expect(await Promise.all([finishWizard(session), finishWizard(session)])).toEqual([true, false])
  const { library, data } = plannerStore.getState()
  expect([library.books.map(({ name }) => name), rules(), data.days]).toEqual([
    ['다이어리', '업무일지'],
    ['tasks true', 'wplan true', 'mplan true'],
    {},
  ])
})

test('pads that came while the wizard was open outlast its save, also after a look at all rules', async () => {
  const session = start({ mode: 'edit' })
  // Written after the session took its base, so a save that put back the whole earlier data would
  // lose it.
  plannerStore.applyLinked((data) => extSet(data, 'pad-2026-03', 'P', { text: '우유' }))
  session.rebase(plannerStore.getState().data)
  session.setFields({ name: '봄' })
  await finishWizard(session)
  expect(plannerStore.getState().data.ext['pad-2026-03']).toEqual({ P: { text: '우유' } })
})

test('closing asks only after a change, also from the cover editor, and Escape ends the question first', async () => {
  flushSync(() => openComposerSheet({ mode: 'edit' }))
  await userEvent.keyboard('{Escape}')
  expect(isOpen()).toBe(false)

  flushSync(() => openComposerSheet({ mode: 'edit', step: 2 }))
  await page.getByRole('button', { name: /^일기 주간/ }).click()
  await press('6 표지')
  await expect.poll(() => document.activeElement?.matches('.ce-root')).toBe(true)
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('alertdialog')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  expect([document.querySelector('[role="alertdialog"]'), isOpen()]).toEqual([null, true])
  await press('닫기')
  await press('저장하지 않기')
  expect([isOpen(), plannerStore.getState().data.ext.looks]).toEqual([false, undefined])
})

test('what was chosen when the power went is there again, until the wizard is closed', async () => {
  const held = () => sharedStore.getState().forms
  const open = (mode: 'create' | 'edit') => flushSync(() => openComposerSheet({ mode }))
  open('create')
  await press('6 표지')
  await page.getByRole('textbox', { name: '이름' }).first().fill('봄')
  // Choices are held on an interval, not at each letter, hence the poll.
  await expect.poll(() => JSON.stringify(held())).toContain('봄')
  // Taken before closing, because closing forgets the held form.
  const forms = held()!
  closeComposerSheet()
  expect(held()).toEqual({})

  // Putting the forms back imitates a sudden end, where nothing had the chance to forget them.
  sharedStore.setState({ forms })
  // Forms are kept by book id, so arranging the existing book neither picks up nor clears what
  // belongs to the new one.
  open('edit')
  expect(document.querySelector<HTMLElement>('.wz-panel')!.dataset.step).toBe('days')
  closeComposerSheet()
  open('create')
  await expect.element(page.getByRole('textbox', { name: '이름' }).first()).toHaveValue('봄')
  await press('닫기')
  await press('저장하지 않기')
  expect([isOpen(), held()]).toEqual([false, {}])
})

test('choices go on over a planner that has changed since', () => {
  const before = start({ mode: 'edit' })
  before.setPlan({ ...before.now.plan, off: [7] })
  before.cover.store.applyLinked((data) => extSet(data, 'cover', 'title', { size: 90 }))
  const held = JSON.parse(JSON.stringify(before.choices)) as typeof before.choices
  plannerStore.applyLinked((data) => extSet(data, 'looks', 'pages', { w: 'todo', m: 'events' }))
  const after = start({ mode: 'edit' })
  after.resume(held)
  // off comes from the choices and m from the changed planner, since only the difference from the
  // old plan is carried over.
  expect(after.now).toMatchObject({ plan: { off: [7], m: 'events' }, coverExt: { cover: { title: { size: 90 } } } })
})

test('whoever pressed the step of the cover goes on from there with Enter, and makes the planner', async () => {
  flushSync(() => openComposerSheet({ mode: 'create' }))
  await press('6 표지')
  await expect.poll(() => document.activeElement?.matches('.ce-root')).toBe(true)
  await page.getByRole('textbox', { name: '이름' }).first().fill('봄')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('heading', { name: '이렇게 만들어져요' })).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.poll(isOpen).toBe(false)
  expect(plannerStore.getState().library.books.at(-1)!.name).toBe('봄')
})

test('the gallery of pages never covers the wizard', async () => {
  openGalleryList()
  expect(galleryListOpen()).toBe(true)
  await runCommand('ui.compose', { mode: 'edit' })
  expect([galleryListOpen(), isOpen()]).toEqual([false, true])
  await runCommand('ui.gallery')
  expect(galleryListOpen()).toBe(false)
})

test('after a sticker was put on the cover, Ctrl+Z takes that back and leaves the name as it was typed', async () => {
  flushSync(() => openComposerSheet({ mode: 'create' }))
  await press('6 표지')
  const name = page.getByRole('textbox', { name: '이름' }).first()
  await name.fill('')
  await userEvent.type(name, 'Mine')
  await page.getByRole('tab', { name: '스티커' }).click()
  await page
    .getByRole('button', { name: /^스티커 .* 붙이기/ })
    .first()
    .click()
  const steps = () => coverEditor().undo.length
  // Only the sticker counts as a step here: the four typed letters added none.
  await expect.poll(steps).toBe(1)
  await userEvent.keyboard('{Control>}z{/Control}')
  await expect.poll(steps).toBe(0)
  await expect.element(name).toHaveValue('Mine')
})

test('what is done in the list of all rules can be taken back there, and outlasts a save of earlier choices', async () => {
  flushSync(() => openComposerSheet({ mode: 'edit', step: 4 }))
  await press('명언 페이지 — 넣기')
  await press('이렇게 넣기')
  await press('고급 — 모든 규칙')
  // The list writes to the planner at once, so rules() changes without a save.
  await press('빼기')
  await expect.poll(rules).toEqual([])
  await userEvent.keyboard('{Control>}z{/Control}')
  await page.getByRole('switch', { name: '주간 계획' }).click()
  await press('속지 더하기')
  await press('속지 더하기')
  await expect.poll(rules).toEqual(['wplan false', 'diary true'])
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('button', { name: '고급 — 모든 규칙 (1개 더)' })).toBeVisible()
  await press('7 보기')
  await press('저장하기')
  await expect.poll(isOpen).toBe(false)
  // The quote chosen before the list was opened is added to the changed rules instead of replacing
  // them.
  expect(rules()).toEqual(['wplan false', 'diary true', 'quote true'])
})

test('a planner without an end is offered pages that it will have, and says so of those at its back', async () => {
  flushSync(() => openComposerSheet({ mode: 'create', step: 4 }))
  const isMissing = page.getByText('책 끝의 속지는 종료일을 정하면 나와요.')
  await press('줄 페이지 — 넣기')
  // Without an end, pages at the back would not appear, so another place is preselected.
  await expect.element(page.getByRole('radio', { name: '매일 그 날 뒤' })).toBeChecked()
  await expect.element(isMissing).toBeVisible()
  await page.getByRole('radio', { name: '책 끝에 몇 장' }).click()
  await press('이렇게 넣기')
  await press('6 표지')
  await expect.element(isMissing).toBeVisible()
  await page.getByRole('checkbox', { name: '종료일 없음' }).click()
  await expect.element(isMissing).not.toBeInTheDocument()
})

test('where there is a calendar, its step comes before the preview and its switch goes with the save', async () => {
  setFeatureFlags(true)
  // Otherwise the calendar step would stay for the tests that follow.
  onTestFinished(() => setFeatureFlags(false))
  // Replaces the real runner until the next setup: the command is recorded and nothing is saved.
  const runner = vi.fn(async () => ({ ok: true }))
  setCommandRunner(runner)
  flushSync(() => openComposerSheet({ mode: 'edit', step: 5 }))
  await press('다음')
  await page.getByRole('switch').click()
  await press('다음')
  await press('저장하기')
  expect(runner).toHaveBeenLastCalledWith('compose.save', expect.objectContaining({ calendarOn: true }))
})

test('the window’s address names a step only when there is one', () => {
  expect(
    ['?mode=edit&bookId=A&step=5', '?mode=edit&bookId=&step=8', '?mode=other&step='].map(parseComposeQuery),
  ).toEqual([{ mode: 'edit', bookId: 'A', step: 5 }, { mode: 'edit' }, { mode: 'create' }])
})
