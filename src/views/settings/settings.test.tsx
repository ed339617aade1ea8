/*
 * Drives the settings window and the update toast in a real browser page. The planner store, the
 * mirror and the command runner live in that one page, so a click can go through a command into
 * the store and be checked there. The stores, the bridge and the pane registry are shared by the
 * whole module: `afterEach` puts most of them back, and a test that changes something else undoes
 * it in its own `finally`. Where a test needs other answers, it swaps the bridge or the command
 * runner before the press that asks for them.
 */
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { Bridge, LockStatus, UpdateStatus } from '../../bridge/contract.ts'
import { getBridge, useBridge as installBridge } from '../../bridge/current.ts'
import { periodOf } from '../../core/calendar/period.ts'
import { samplePlanner } from '../../paper/sample-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { setMarkerItems } from '../../store/shared/markers.ts'
import { emptyMirror, mirrorStore } from '../../store/shared/mirror.ts'
import { publishMirror } from '../../store/shared/publish-mirror.ts'
import { changeSharedSettings } from '../../store/shared/settings.ts'
import { bookEntry } from '../../store/testing.ts'
import { setCommandRunner } from '../../ui/commands.ts'
import { runCommand } from '../commands/run.ts'
import { UpdateReadyToast } from '../shell/update-toast.tsx'
import { lastSettingsPane, readSettingsPane } from './pane-choice.ts'
import { type SettingsPaneEntry, SettingsPaneRegistry } from './registry.ts'
import { SettingsWindow } from './settings-window.tsx'

let root: Root
let stopMirror: () => void
/**
 * Taken before a test installs its own bridge or changes the lock, so that `afterEach` has
 * something to return to.
 */
const bridge = getBridge()
const unlocked = lockStateStore.getState()

const show = (what: ReactNode) => flushSync(() => root.render(what))
const button = (name: string) => page.getByRole('button', { name, exact: true })
/**
 * Polls the text of the whole body, so a dialog drawn outside the root is found as well.
 */
const sees = (text: string) => expect.poll(() => document.body.textContent).toContain(text)
/**
 * Reads the store at each call. A book kept in a variable would not show a later rename.
 */
const openBook = () => plannerStore.getState().activeBook()!

// The planner is in the store before the mirror is published, and both are there before anything
// is drawn.
beforeEach(() => {
  const { data } = samplePlanner('ko')
  plannerStore.useMemoryBook(bookEntry(1), data)
  setCommandRunner(runCommand)
  stopMirror = publishMirror()
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
// Unmounting comes first, so that the components clean up while their bridge and stores are still
// in place. The `true` replaces the whole state; a merge would leave behind keys that a test had
// added.
afterEach(() => {
  root.unmount()
  stopMirror()
  setCommandRunner(null)
  installBridge(bridge)
  lockStateStore.setState(unlocked, true)
  mirrorStore.setState(emptyMirror, true)
  vi.restoreAllMocks()
})

test('the settings open on the pane asked for, else on the last one; a pane that is not listed counts as none', () => {
  // Sets the remembered pane, then gives what the query leads to. `x` is no pane, so `about` is
  // taken. `lock` is not listed here and `__proto__` is no pane either, though a bare object
  // lookup would find it, so the result is `books`.
  const first = (query: string, last: string) => (lastSettingsPane.set(last), readSettingsPane(query))
  expect([first('?pane=data', 'about'), first('?pane=x', 'about'), first('?pane=lock', '__proto__')]).toEqual([
    'data',
    'about',
    'books',
  ])
})

/**
 * Two different failures: the first load rejects, while the second succeeds and gives a component
 * that throws when it is drawn.
 */
const broken: [how: string, load: SettingsPaneEntry['load']][] = [
  ['cannot be loaded', () => Promise.reject(new Error('gone'))],
  ['throws', async () => () => JSON.parse('{') as null],
]
for (const [index, [how, load]] of broken.entries())
  test(`a pane that ${how} says so, and the others go on`, async () => {
    // React reports the caught error on the console, which would clutter the run.
    vi.spyOn(console, 'error').mockImplementation(() => {})
    const rows = SettingsPaneRegistry as SettingsPaneEntry[]
    // The cast lifts `readonly`, for the registry is the very array the window reads. The entry
    // must be gone again even after a failure, hence the `pop` in `finally`.
    rows.push({ ...rows[0]!, id: `broken${index}`, load })
    try {
      show(<SettingsWindow pane={`broken${index}`} />)
      await sees('이 설정을 보여 주지 못했어요')
      await button('할 일 넘기기').click()
      await page.getByRole('switch').first().click()
      expect(plannerStore.getState().data.prefs.carryPartial).toBe(true)
    } finally {
      rows.pop()
    }
  })

test('a question about one planner is gone when another is opened', async () => {
  plannerStore.setTheme('2026-03-02', 3)
  show(<SettingsWindow pane="concept" />)
  await button('모두 기본 컬러로…').click()
  await sees('되돌릴까요?')
  await runCommand('book.create', { name: '둘째', start: '2026-01-01', cover: 1 })
  // Waits until the pane speaks of the new planner; only then does the missing question mean
  // anything.
  await sees('‘둘째’에만')
  expect(document.querySelector('[role="alertdialog"]')).toBeNull()
})

test('without an open planner its panes say so, and markers can still be made', async () => {
  await plannerStore.deleteBook(openBook().id)
  show(<SettingsWindow pane="pens" />)
  await sees('펼친 플래너가 없어요.')
  await button('타임테이블 표시').click()
  try {
    // The spaces around the name are dropped: the field holds `산책` further down. `nth` counts from
    // zero, so `nth(4)` is the fifth text box, that of the new marker.
    await page.getByPlaceholder('이름').fill(' 산책 ')
    await userEvent.keyboard('{Enter}')
    await sees('5 / 12')
    // The name of one's own marker cannot be taken away.
    const name = page.getByRole('textbox').nth(4)
    await name.fill(' ')
    await userEvent.keyboard('{Enter}')
    await expect.element(name).toHaveValue('산책')
    // Whoever goes on right after a name means it, too.
    await page.getByPlaceholder('이름').last().fill('독서')
    // No Enter was pressed. Leaving the pane blurs the field first, and that alone makes the sixth
    // marker.
    await button('형광펜').click()
    await button('타임테이블 표시').click()
    await sees('6 / 12')
  } finally {
    // `afterEach` knows nothing of shared settings and markers, so they are reset here, even when
    // a step above fails.
    await changeSharedSettings(() => ({}))
    setMarkerItems(null)
  }
})

// The period runs from 2020-03-03 to 2020-04-02. With the start at 2021-03-03 the end must be
// 2021-04-02, whatever years the field passes through during typing. The comment of 2020-03-05
// then lies outside, which makes the one day that is told.
test('a year that is typed into the start moves the end by that year only, and the written days outside are told', async () => {
  const { id } = openBook()
  plannerStore.setComment('2020-03-05', '비')
  await runCommand('book.update', { id, name: '봄', start: '2020-03-03', end: '2020-04-02', cover: 0 })
  show(<SettingsWindow pane="books" />)
  await expect.element(page.getByTitle('플래너는 적어도 한 권은', { exact: false })).toBeDisabled()
  await button('이름, 기간, 표지 색 편집').click()
  const start = () => document.querySelector<HTMLElement>('.kit-date-chip input')
  await expect.poll(start).not.toBeNull()
  start()!.focus()
  await userEvent.keyboard('2021-03-03')
  await sees('새 기간 밖에 있어요')
  await page.getByLabelText('플래너 이름').fill(' 여름 ')
  await userEvent.keyboard('{Enter}')
  await sees('적은 날 1일이 보이지 않게 돼요')
  // Enter has only raised the question; nothing is stored until it is answered.
  expect(openBook().name).toBe('봄')
  await button('기간 바꾸기').click()
  await expect.poll(() => openBook().name).toBe('여름')
  expect(periodOf(openBook())).toMatchObject({ start: '2021-03-03', end: '2021-04-02' })
})

test('a planner that was renamed elsewhere while its editor stood open keeps that name when its colour is changed', async () => {
  const { id } = openBook()
  show(<SettingsWindow pane="books" />)
  await button('이름, 기간, 표지 색 편집').click()
  await page.getByRole('radio', { name: '표지 색' }).nth(4).click()
  // Stands for a rename from elsewhere. An editor that sent its whole form on saving would write
  // the old name back.
  await runCommand('book.update', { id, name: '가을' })
  await button('저장').click()
  await expect.poll(() => openBook()).toMatchObject({ name: '가을', cover: 4 })
})

test('what the planner window refuses in the list of planners is told, and the editor keeps what was typed', async () => {
  await runCommand('book.create', { name: '둘째', start: '2026-01-01', cover: 1 })
  // Refuses every command, but gives a message for `book.update` alone. Opening and deleting must
  // therefore fall back on texts of their own.
  setCommandRunner(async (name) => ({ ok: false, ...(name === 'book.update' && { message: '답이 없어요' }) }))
  show(<SettingsWindow pane="books" />)
  await button('펼치기').click()
  await expect.element(page.getByText('플래너를 펼치지 못했어요.')).toBeInViewport()
  await button('이 플래너 지우기').first().click()
  await button('영구히 지우기').click()
  await sees('플래너를 지우지 못했어요.')

  await button('이름, 기간, 표지 색 편집').last().click()
  await page.getByLabelText('플래너 이름').fill('고친 이름')
  await button('저장').click()
  await sees('답이 없어요')
  // The same form is saved again with the real runner, so the typed name must have outlived the
  // refusal.
  setCommandRunner(runCommand)
  await button('저장').click()
  await expect.poll(() => document.querySelector('.pe-form')).toBeNull()
  expect(openBook().name).toBe('고친 이름')
})

test("the open planner's editor leads to the wizard's cover step", async () => {
  const run = vi.fn(async () => ({ ok: true }))
  setCommandRunner(run)
  show(<SettingsWindow pane="books" />)
  await button('이름, 기간, 표지 색 편집').click()
  await button('꾸미기…').click()
  expect(run).toHaveBeenLastCalledWith('ui.compose', { mode: 'edit', step: 5 })
  expect(document.querySelector('.pe-form')).toBeNull()
})

test('a planner that is added is named with the particle that fits it', async () => {
  setCommandRunner(async () => ({ ok: true }))
  show(<SettingsWindow pane="books" />)
  await button('예시 플래너 넣기…').click()
  await button('넣기').first().click()
  // `플래너` ends in a vowel and so takes `를`; after a final consonant it would be `을`.
  await sees('예시 플래너를 책장에 넣었어요.')
})

test('a backup that fails and a file that cannot be opened are told; a cancelled dialog is not', async () => {
  // Answers of the file dialog, handed out in order: first an error, then a cancel.
  const files = [{ ok: false, error: '파일이 너무 커요.' } as const, { ok: false, canceled: true } as const]
  installBridge({
    ...bridge,
    kind: 'desktop',
    shell: {
      ...bridge.shell,
      listBackups: async () => [{ day: '2026-03-02', path: '/backups/2026-03-02', books: [] }],
      openTextFile: async () => files.shift()!,
    },
  })
  setCommandRunner(async () => ({ ok: false, message: '백업하지 못했어요: 디스크가 가득 찼어요.' }))
  show(<SettingsWindow pane="data" />)
  await button('지금 백업').click()
  await sees('백업하지 못했어요: 디스크가 가득 찼어요.')
  await button('백업 가져오기…').click()
  await sees('열지 못했어요: 파일이 너무 커요.')
  await button('백업 가져오기…').click()
  // The button is enabled again once the second answer is dealt with. The empty `files` then
  // proves that both were used, and no result line may be left from the first.
  await expect.element(button('백업 가져오기…')).toBeEnabled()
  expect([files, document.querySelector('.da-result')]).toEqual([[], null])
})

test('the lock asks before it is turned on, and not at all without a sign-in', async () => {
  const become = (change: Partial<LockStatus>) => flushSync(() => lockStateStore.setState(change))
  // Turns the lock state on as it answers, as the switch is checked against that state.
  const enable = vi.fn(async () => (become({ enabled: true }), 'on'))
  installBridge({ ...bridge, lock: { enable } as unknown as Bridge['lock'] })
  become({ availability: 'noDeviceLock' })
  show(<SettingsWindow pane="lock" />)
  await page.getByRole('switch').click()
  await sees('Windows 설정 열기')
  expect(document.querySelector('[role="alertdialog"]')).toBeNull()
  become({ availability: 'available' })
  await page.getByRole('switch').click()
  expect(enable).not.toHaveBeenCalled()
  await button('켜기').click()
  await expect.element(page.getByRole('switch')).toBeChecked()

  const isListed = () => button('화면 잠금').query() !== null
  // A broken lock stays listed while it is on, so that it can still be reached; once it is off,
  // the row goes.
  become({ availability: 'moduleBroken' })
  expect(isListed()).toBe(true)
  become({ enabled: false })
  expect(isListed()).toBe(false)
})

test('an update that was put off is offered again only in a newer version, and can be tried again after a failed save', async () => {
  let tell: (status: UpdateStatus) => void
  const install = vi.fn(async () => {})
  // The toast hands over its listener when it is mounted, so `offered` can be called only after
  // `show`.
  const onStatus = (listener: typeof tell) => ((tell = listener), () => {})
  installBridge({ ...bridge, updates: { ...bridge.updates, install, onStatus } })
  const offered = (version: string) => (
    flushSync(() => tell({ state: 'ready', version })),
    button('나중에').query() !== null
  )
  show(<UpdateReadyToast />)
  expect(offered('1.4.8')).toBe(true)
  await button('나중에').click()
  // 1.4.8 was put off and stays hidden; 1.4.9 is offered.
  expect([offered('1.4.8'), offered('1.4.9')]).toEqual([false, true])

  // Only the first save fails, and it must keep `install` from being called. The second press uses
  // the real `saveNow`.
  vi.spyOn(plannerStore, 'saveNow').mockResolvedValueOnce(false)
  await button('재시작해서 업데이트').click()
  expect(install).not.toHaveBeenCalled()
  await button('재시작해서 업데이트').click()
  await expect.poll(() => install).toHaveBeenCalledOnce()
  await expect.element(button('재시작해서 업데이트')).toBeDisabled()
})
