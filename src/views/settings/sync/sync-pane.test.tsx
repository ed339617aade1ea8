/*
 * Drives the sync pane in a browser, largely once in the desktop and once in the touch form,
 * against scripted commands. A test gives `scriptSync` a starting view and answers by command
 * name, renders a pane and then works it by clicks and keys, while `publish` plays the part of
 * news arriving in the view. What the pane sent is read back with `payloads` from the list that
 * `scriptSync` returned. Bridge, command runner and window mode are shared by the tests, so
 * `afterEach` puts them back.
 */
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { getBridge, useBridge as installBridge } from '../../../bridge/current.ts'
import type { CameraPermission, QrService } from '../../../bridge/members/qr.ts'
import { setSingleWindow } from '../../../bridge/single-window.ts'
import type { SyncView } from '../../../core/sync/view.ts'
import { syncViewStore } from '../../../store/shared/sync-view.ts'
import { sharedStore } from '../../../store/shared/view-state.ts'
import { type CommandResult, setCommandRunner } from '../../../ui/commands.ts'
import { fakeBackButton } from '../../../ui/input/testing.ts'
import { installDesignTokens } from '../../../ui/look/tokens.ts'
import { startSettingsServices } from '../services.ts'
import { SyncPane } from './desktop/sync-pane.tsx'
import { IN_GROUP, SAMPLE_CODE, SAMPLE_LINK, sampleDevices, sampleVersions, scriptSync } from './testing.ts'
import { MaterialSyncPane } from './touch/sync-pane.tsx'

let root: Root
/**
 * The bridge as it was on loading. `beforeEach` builds on this one and `afterEach` restores it, so
 * a camera or keyboard installed by one test does not reach the next.
 */
const bridge = getBridge()
const protectScreen = vi.fn<(on: boolean) => void>()

/**
 * Rendered synchronously, so the next line already finds the new DOM. `show(null)` takes the pane
 * away, as a change to another pane does, and keeps the root for a second `showPane`.
 */
const show = (what: ReactNode) => flushSync(() => root.render(what))
/**
 * The name has to match in full, so `끄기` does not find `끄기…`. Where several buttons share a name
 * the last in the document is taken, which is the one in a dialog drawn after the pane.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).last()
const words = () => document.body.textContent
const sees = (text: string) => expect.poll(words).toContain(text)
/**
 * Flushes the render too, so a plain `expect` right after it needs no polling.
 */
const publish = (view: Partial<SyncView>) => flushSync(() => syncViewStore.setState(view))
/**
 * The payloads of one command in the order they were sent; an empty list means it was not sent.
 */
const payloads = (given: [string, unknown][], name: string) =>
  given.filter(([each]) => each === name).map(([, payload]) => payload)

/**
 * A promise the test settles by hand, to hold a command at "running" for as long as it likes. The
 * executor runs at once, so `resolve` is set before the object is returned.
 */
function later<T = CommandResult>() {
  let resolve!: (value: T) => void
  return { promise: new Promise<T>((done) => (resolve = done)), resolve }
}

/**
 * The window mode is set before the render, so the first one already sees it.
 */
function showPane(form: 'desktop' | 'touch'): void {
  setSingleWindow(form === 'touch')
  show(form === 'touch' ? <MaterialSyncPane /> : <SyncPane />)
}

beforeEach(() => {
  installDesignTokens()
  protectScreen.mockClear()
  installBridge({ ...bridge, shell: { ...bridge.shell, protectScreen } })
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
// Unmounting comes first, while the test's own command runner and bridge are still there for the
// effects that clean up.
afterEach(() => {
  root.unmount()
  setCommandRunner(null)
  setSingleWindow(false)
  installBridge(bridge)
})

for (const form of ['desktop', 'touch'] as const) {
  test(`${form}: a restore shows its preview, cannot be left while it runs, and keeps the code when it fails`, async () => {
    // Indexed by `withoutBackup`: `false` becomes 0, the first try, and `true` becomes 1, the try
    // without a backup.
    const answers = [later(), later()]
    const given = scriptSync({}, { 'sync.restore': ({ withoutBackup }) => answers[Number(withoutBackup)]!.promise })
    showPane(form)
    await button('복구 코드로 되살리기').click()
    // Typed straight away, which also shows that the field has the focus, and in lower case,
    // though the command must carry the code as `SAMPLE_CODE` has it. Enter leads to the preview;
    // nothing has been sent by then.
    await userEvent.keyboard(`${SAMPLE_CODE.toLowerCase()}{Enter}`)
    await sees('플래너 1권(2026 플래너)')
    expect(payloads(given, 'sync.restore')).toEqual([])
    await button('합치고 되살리기').click()
    await sees('되살리는 중')
    // Neither Escape nor an enabled back or cancel button may offer a way out while the command
    // runs.
    await userEvent.keyboard('{Escape}')
    expect(page.getByRole('button', { name: /뒤로|취소/, disabled: false }).elements()).toEqual([])
    answers[0]!.resolve({ ok: false, code: 'backup-failed' })
    await button('백업 없이 되살리기').click()
    // The device enters the group and falls out again before its command answers. The `running`
    // hold keeps the form through the first change, and `usePaneState` hides the failed flow from
    // it in the second, so the typed code is still in its field afterwards.
    publish({ inGroup: true })
    publish({ inGroup: false, flow: { kind: 'restore', stage: 'failed', error: '안 됐어요' } })
    answers[1]!.resolve({ ok: false, message: '안 됐어요' })
    await sees('안 됐어요')
    await expect.element(page.getByLabelText('복구 코드 (25자)')).toHaveValue(SAMPLE_CODE)
    expect(payloads(given, 'sync.restore')).toEqual(
      [false, true].map((withoutBackup) => ({
        code: SAMPLE_CODE,
        deviceName: '서재 PC',
        drop: ['empty'],
        withoutBackup,
      })),
    )
  })

  test(`${form}: who looks at another pane while a restore runs finds it running, and then that it failed`, async () => {
    // Left unsettled, so the pane that is shown second can learn of the end from the view alone.
    const given = scriptSync({}, { 'sync.restore': () => later().promise })
    showPane(form)
    await button('복구 코드로 되살리기').click()
    await userEvent.keyboard(`${SAMPLE_CODE}{Enter}`)
    await button('합치고 되살리기').click()
    publish({ merging: true })
    // The chosen form is state of the pane and is lost here. The new pane has to tell from
    // `merging` that a restore runs, and since no form is chosen it shows the failed flow itself,
    // with a button that closes it.
    show(null)
    showPane(form)
    await sees('되살리는 중')
    publish({ merging: false, flow: { kind: 'restore', stage: 'failed', error: '안 됐어요' } })
    await sees('안 됐어요')
    await button('확인').click()
    expect(payloads(given, 'sync.flow.close')).toHaveLength(1)
  })

  test(`${form}: a failed removal is still told after the list has come again`, async () => {
    const given = scriptSync(IN_GROUP, { 'sync.device.remove': () => ({ ok: false }) })
    showPane(form)
    await button('빼기').click()
    await page.getByRole('alertdialog').getByRole('button', { name: '빼기' }).click()
    // The second request is the reload after the failed removal. The message is looked for after
    // the button is enabled again, when a reload that wipes the error would have done so.
    await expect.poll(() => payloads(given, 'sync.devices')).toHaveLength(2)
    await expect.element(button('빼기')).toBeEnabled()
    expect(words()).toContain('기기를 빼지 못했어요.')
  })

  test(`${form}: a refused name stays in its field, and the last device is told so before it leaves`, async () => {
    const given = scriptSync(IN_GROUP, {
      'sync.devices': () => ({ ok: true, data: { maxDevices: 10, devices: sampleDevices(1) } }),
      'sync.device.rename': ({ name }) => ({ ok: name === '새 이름 2' }),
    })
    showPane(form)
    await button('이름 바꾸기').click()
    await page.getByRole('textbox').fill(' 새  이름')
    await button('저장').click()
    await sees('이름을 바꾸지 못했어요.')
    await page.getByRole('textbox').click()
    await userEvent.keyboard('{End} 2{Enter}')
    await expect.element(page.getByRole('textbox')).not.toBeInTheDocument()
    // The list has one device, so `askToLeave` counts 1 and asks `leave.last`. The button with the
    // ellipsis opens the question, the one without it confirms.
    await button(/끄기…/).click()
    await sees('그룹의 마지막 기기예요')
    await button('끄기').click()
    expect(payloads(given, 'sync.leave')).toHaveLength(1)
  })

  test(`${form}: a name that is typed counts when the pane gives way to the code for another device`, async () => {
    const given = scriptSync(IN_GROUP, {
      'sync.devices': () => ({ ok: true, data: { maxDevices: 10, devices: sampleDevices(1) } }),
      'sync.pair.start': () => later().promise,
    })
    showPane(form)
    await button('이름 바꾸기').click()
    await page.getByRole('textbox').fill('부엌')
    // A sheet covers that button.
    if (form === 'desktop') await button(/기기 추가/).click()
    // The name was not saved by button or Enter; leaving the pane has to send it.
    show(null)
    await expect.poll(() => payloads(given, 'sync.device.rename')).toEqual([{ name: '부엌' }])
  })

  test(`${form}: a name that was typed when the power went is there again as the device is renamed`, async () => {
    const devices = () => ({ ok: true, data: { maxDevices: 10, devices: sampleDevices(1) } })
    scriptSync(IN_GROUP, { 'sync.devices': devices, 'sync.device.rename': () => ({ ok: false }) })
    showPane(form)
    await button('이름 바꾸기').click()
    await page.getByRole('textbox').fill('부엌')
    // Copied before the pane goes, since unmounting may settle what was typed. Putting the copy
    // back afterwards leaves the store as a sudden end would have left it.
    const { forms } = sharedStore.getState()
    show(null)
    sharedStore.setState({ forms })
    showPane(form)
    await button('이름 바꾸기').click()
    await expect.element(page.getByRole('textbox')).toHaveValue('부엌')
    // Cancelling is what lets the draft go: the field opened next must not hold it.
    await button('취소').click()
    await button('이름 바꾸기').click()
    await expect.element(page.getByRole('textbox')).not.toHaveValue('부엌')
  })

  test(`${form}: the history follows the newest request alone, opens once for each, and ends with the group`, async () => {
    const slow = later()
    // `lastHistoryRequestId` belongs to the module and outlives a test, so the forms use ids of
    // their own: 1 to 3 for desktop, 11 to 13 for touch. A request whose id equals the last one
    // opened would not open.
    const id = form === 'touch' ? 10 : 0
    const requestOf = (n: number) => ({ id: id + n, bookId: 'b', kind: 'day', date: `2026-03-0${n}` }) as const
    scriptSync(
      { ...IN_GROUP, historyRequest: requestOf(1) },
      { 'sync.history': ({ date }) => (date === '2026-03-01' ? slow.promise : { ok: true, data: [] }) },
    )
    showPane(form)
    await sees('2026-03-01의 이전 버전을 찾는')
    // Another day is chosen while the answer for the first is still out. That answer then comes
    // late and must not replace the newer, empty result; the frame in between gives a wrong render
    // time to appear.
    await page.getByLabelText(/^날짜:/).fill('2026-03-09')
    await sees('2026-03-09에는')
    slow.resolve({ ok: true, data: sampleVersions(3) })
    await new Promise(requestAnimationFrame)
    expect(words()).not.toContain('할 일 3개')
    publish({ historyRequest: requestOf(2) })
    await sees('2026-03-02에는')
    // The same request is still in the view when the pane returns, but its id was already used, so
    // the device list shows and no dialog opens.
    show(null)
    showPane(form)
    await sees('하루의 휴대폰')
    expect(page.getByRole('dialog').elements()).toEqual([])
    publish({ historyRequest: requestOf(3) })
    await sees('2026-03-03에는')
    // Out of the group `isSyncing` no longer holds, and the history is dropped during that very
    // render, so the check can follow without waiting.
    publish({ state: 'removed' })
    expect(page.getByRole('dialog').elements()).toEqual([])
    await sees('동기화에서 빠졌어요')
  })

  test(`${form}: the last of 1,000 versions can be reached and restored, past one that makes no sense`, async () => {
    // A version with a date that is none, a task that is null, a text that is a number and slots
    // that are no list. It must take up a row, 1,001 in all, without breaking the others or
    // showing `NaN`.
    const odd = { seq: 1001, at: Number.NaN, current: false, value: { tasks: [null, { text: 7 }], slots: 'none' } }
    const historyRequest = { id: form === 'touch' ? 21 : 20, bookId: 'b', kind: 'day', date: '2026-03-01' } as const
    const given = scriptSync(
      { ...IN_GROUP, historyRequest },
      { 'sync.history': () => ({ ok: true, data: [odd, ...sampleVersions(1000)] }) },
    )
    showPane(form)
    await expect.poll(() => document.querySelectorAll('.sy-version').length).toBe(1001)
    expect(words()).not.toMatch(/NaN|Invalid/)
    await userEvent.click(document.querySelector('.sy-versions > :last-child > .sy-version + button')!)
    await page.getByRole('alertdialog').getByText('되돌리기', { exact: true }).click()
    await sees('버전으로 되돌렸어요')
    expect(payloads(given, 'sync.history.restore')).toMatchObject([{ seq: 1 }])
    // A restore has to be preceded directly by a sync, so the command before it in the list is
    // checked, not merely that a sync took place.
    const names = given.map(([name]) => name)
    expect(names[names.indexOf('sync.history.restore') - 1]).toBe('sync.now')
  })

  test(`${form}: the recovery code is confirmed once, by both groups, and nothing of it outlasts its stage`, async () => {
    const given = scriptSync(
      { ...IN_GROUP, flow: { kind: 'recovery', stage: 'show', reason: 'create' } },
      { 'sync.recovery.done': () => later().promise },
    )
    showPane(form)
    await button('적어 뒀어요').click()
    const fields = page.getByRole('textbox').all()
    // The label of a field starts with the number of the group it asks for, counted from 1.
    // `parseInt` reads that number and stops at the words, so a label starting with 3 picks index
    // 2 of the code's parts.
    const groups = fields.map((field) => SAMPLE_CODE.split('-')[Number.parseInt(field.element().ariaLabel!) - 1]!)
    const heightOfButton = () => button('확인했어요').element().getBoundingClientRect().top
    // The top of the button is measured with no message, with the error and with the success. One
    // distinct value means that it does not jump under a finger as the text changes.
    const heights = [heightOfButton()]
    await fields[0]!.fill(groups[0]!)
    await button('확인했어요').click()
    heights.push(heightOfButton())
    expect(fields.map((field) => field.element().ariaInvalid)).toEqual([null, 'true'])
    await fields[1]!.fill(groups[1]!)
    await sees('맞아요')
    heights.push(heightOfButton())
    expect(new Set(heights).size, `it lies at ${heights}`).toBe(1)
    // The command is left unanswered, so the second Enter falls while the first is running and
    // must not send it again.
    await userEvent.keyboard('{Enter}{Enter}')
    expect(payloads(given, 'sync.recovery.done')).toHaveLength(1)
    await button('코드 다시 보기').click()
    publish({ flow: null, state: 'removed' })
    expect(document.body.innerHTML).not.toContain(groups[0])
    // The test goes from the code to the question and back, yet the screen is protected once and
    // released once: the protection has to span these stages and not be renewed by each.
    expect(protectScreen.mock.calls).toEqual([[true], [false]])
  })
}

test('the key for syncing at once is left alone outside a group', () => {
  const given = scriptSync({})
  const stop = startSettingsServices()
  // `dispatchEvent` gives false when a listener called `preventDefault`, which takes a cancelable
  // event. So true means the key was left to others, and false that the service took it.
  const isLeftAlone = () =>
    dispatchEvent(
      new KeyboardEvent('keydown', { code: 'KeyS', key: 'S', ctrlKey: true, shiftKey: true, cancelable: true }),
    )
  const outside = isLeftAlone()
  publish(IN_GROUP)
  const inside = isLeftAlone()
  stop()
  expect([outside, inside, payloads(given, 'sync.now').length]).toEqual([true, false, 1])
})

test('the code field keeps its caret, tells what it has no room for, takes back what was typed, and finds a link at the end of a long message', async () => {
  const given = scriptSync({}, { 'sync.join.start': () => ({ ok: false, message: '틀렸어요' }) })
  showPane('desktop')
  await button(/다른 기기에 합류하기/).click()
  const field = page.getByLabelText('8자리 코드')
  // `abod` reads as `AB0D`, and Enter on the unfinished code sends nothing. With `efg` it is
  // `AB0D-EFG`; `zy` goes in after `AB` and pushes `G` past the eighth place, which leaves
  // `ABZY-0DEF` and the notice.
  await userEvent.keyboard('abod{Enter}efg{Home}{ArrowRight}{ArrowRight}zy')
  await expect.element(field).toHaveValue('ABZY-0DEF')
  await sees('글이 길어서')
  // The two letters typed in the middle come back as one step, and the first seven as another,
  // although the field rewrote the text as it was typed.
  for (const before of ['AB0D-EFG', '']) {
    await userEvent.keyboard('{Control>}z{/Control}')
    await expect.element(field).toHaveValue(before)
  }
  // 320 characters stand before the link, so it would be lost if the text were cut to a code's
  // length before the search.
  await field.fill(`${'긴 글 '.repeat(80)}${SAMPLE_LINK} 이에요`)
  await button('연결 요청').click()
  await sees('틀렸어요')
  expect(words()).toContain('붙여 넣었어요')
  expect(payloads(given, 'sync.join.start')).toEqual([{ code: SAMPLE_LINK, deviceName: '서재 PC' }])
})

test.each(['touch', 'desktop'] as const)(
  'the %s field leaves a syllable alone until it is done, and reads its keys',
  async (form) => {
    scriptSync({})
    showPane(form)
    await button(/다른 기기에 합류하기/).click()
    const field = page.getByLabelText('8자리 코드')
    await field.fill('12')
    // A syllable still being composed, which stays as it is in the field. Once `insertText`
    // commits it, it is read by the keys it was typed with: `ㅁ` lies on A and `ㅠ` on B, so `12뮤`
    // becomes `12AB`.
    await cdp().send('Input.imeSetComposition', { text: '뮤', selectionStart: 1, selectionEnd: 1 })
    await expect.element(field).toHaveValue('12뮤')
    await cdp().send('Input.insertText', { text: '뮤' })
    await expect.element(field).toHaveValue('12AB')
    if (form === 'touch') await sees('한글 자판으로 친 글자는')
    await field.fill('ABCD-234')
    // Seven symbols are there, and the letter still in composition counts as the eighth, so the
    // button need not wait for the keyboard to finish.
    await cdp().send('Input.imeSetComposition', { text: 'ㅂ', selectionStart: 1, selectionEnd: 1 })
    await expect.element(button('연결 요청')).toBeEnabled()
  },
)

test('the sheet asks before it lets a shown recovery code go', async () => {
  const given = scriptSync({ ...IN_GROUP, flow: { kind: 'recovery', stage: 'show', reason: 'rotate' } })
  showPane('touch')
  await sees('적어 뒀어요')
  // Escape brings up the question, and going back must leave the flow open. Leaving by the button
  // asks as well, and then closes it once.
  await userEvent.keyboard('{Escape}')
  await button('돌아가기').click()
  expect(payloads(given, 'sync.flow.close')).toEqual([])
  await button('나중에').click()
  await button('닫기').click()
  expect(payloads(given, 'sync.flow.close')).toHaveLength(1)
})

/**
 * Opens the touch form's scanner with a faked camera. The permission starts at `prompt`, so the
 * pane has to ask and gets `answer`; `start` decides how the camera behaves. It builds on the
 * current bridge, so that a keyboard installed by the test beforehand stays.
 */
async function openCamera(answer: CameraPermission, start: QrService['start']) {
  const qr = {
    available: async () => true,
    permission: async () => 'prompt' as const,
    requestPermission: async () => answer,
    openAppSettings: async () => {},
    start,
  }
  installBridge({ ...getBridge(), qr })
  const given = scriptSync({})
  showPane('touch')
  await button(/다른 기기에 합류하기/).click()
  await button('카메라 켜기').click()
  return given
}

test('the scanner refuses a foreign code, hands on the first link alone, and stops the camera', async () => {
  const stop = vi.fn<() => void>()
  // Carries the scanner's own callback out to the test, which then plays the camera and reports
  // texts through it.
  const started = later<(text: string) => void>()
  const given = await openCamera('granted', async (onText) => (started.resolve(onText), { stop }))
  const scanned = await started.promise
  scanned('https://example.org')
  await sees('연결 QR 코드가 아니에요')
  // The link is cut out of the text around it. The second, different one comes after the first was
  // handed on and must start no further join.
  scanned(`see ${SAMPLE_LINK} now`)
  scanned(SAMPLE_LINK.replace('made', 'next'))
  await expect.poll(() => stop.mock.calls).toHaveLength(1)
  expect(payloads(given, 'sync.join.start')).toEqual([{ code: SAMPLE_LINK, deviceName: '서재 PC' }])
})

test('a camera that starts after its sheet was closed is stopped', async () => {
  const stop = vi.fn<() => void>()
  const starting = later<{ stop: () => void }>()
  await openCamera('granted', () => starting.promise)
  // Leaves the scanner while `start` is still pending. The handle to stop the camera arrives after
  // that, and must be used even though nothing shows it any more.
  await button('8자리 코드로 입력할게요').click()
  starting.resolve({ stop })
  await expect.poll(() => stop.mock.calls).toHaveLength(1)
})

test('the back button leaves the scanner for the form, with the camera off and the keyboard away', async () => {
  const back = fakeBackButton()
  const [stop, hide] = [vi.fn<() => void>(), vi.fn<() => void>()]
  installBridge({ ...getBridge(), keyboard: { onChange: () => () => {}, show() {}, hide } })
  await openCamera('granted', async () => ({ stop }))
  await expect.poll(() => document.querySelector('.sy-scanner.live')).not.toBeNull()
  flushSync(back)
  // Read right after the flushed press: no scanner, one stop and one call to hide the keyboard.
  // The field must not take the focus, for that would bring the keyboard up again.
  expect([document.querySelector('.sy-scanner'), stop.mock.calls.length, hide.mock.calls.length]).toEqual([null, 1, 1])
  await expect.element(page.getByLabelText('8자리 코드', { exact: true })).not.toHaveFocus()
})

/**
 * What the system answers and what is told for it. With `granted` the way goes on to `start`,
 * which rejects, so the third text is about the camera and not the permission. In contrast to the
 * back button, choosing the typed code here does focus its field.
 */
const refusals: [CameraPermission, string][] = [
  ['prompt', '카메라를 허용하지 않았어요'],
  ['denied', '카메라 권한이 꺼져 있어요'],
  ['granted', '카메라를 열지 못했어요'],
]
for (const [answer, told] of refusals)
  test(`without a camera (${answer}) the way leads to the typed code`, async () => {
    await openCamera(answer, () => Promise.reject(new Error('busy')))
    await sees(told)
    await button('8자리 코드 입력').click()
    await expect.element(page.getByLabelText('8자리 코드', { exact: true })).toHaveFocus()
  })
