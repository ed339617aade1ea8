/*
 * Checks which panes the touch list offers, and where leaving a pane leads with and without a
 * running tour. The first test only compares the registry with the rows and draws nothing. The
 * other two share a helper that sets the stores, mounts the sheet's host and waits until the pane
 * stands there. Device, tour phase and settings request live outside the tests, so the helper also
 * registers their undoing.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { page } from 'vitest/browser'
import { type GuidePhase, tourPresence } from '../../../store/tours/presence.ts'
import { fakeBackButton } from '../../../ui/input/testing.ts'
import { pretendDevice } from '../../../ui/state/device.ts'
import { overlayStore } from '../../../ui/state/overlay-requests.ts'
import { SettingsPaneRegistry } from '../../settings/registry.ts'
import { touchRowGroups } from './panes.ts'
import { SettingsSheetHost } from './settings-sheet.tsx'

/** Panes without a row in the touch forms. */
const leftOut = {
  language: 'its choices stand in the list itself',
  palette: 'the tool bars have a pane of their own',
  pads: 'no window of another program lies beside them',
}

test('every pane of the settings has a row in the touch forms, or is left out on purpose', () => {
  const rows = touchRowGroups.flatMap(({ rows }) => rows)
  const missing = SettingsPaneRegistry.filter(({ id }) => !rows.includes(id))
  // The order counts here: the keys of `leftOut` must follow the order of the registry. A pane
  // that gains a row has to leave `leftOut`, or this fails too.
  expect(missing.map(({ id }) => id)).toEqual(Object.keys(leftOut))
})

async function openAtBars(guidePhase: GuidePhase) {
  const back = fakeBackButton()
  pretendDevice('phone')
  // Set before the sheet is drawn, because the sheet looks at the tour only at the moment it takes
  // up a request.
  tourPresence.setState({ guidePhase })
  overlayStore.getState().openSettings('bars')
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  root.render(<SettingsSheetHost />)
  onTestFinished(() => {
    root.unmount()
    overlayStore.getState().closeSettings()
    tourPresence.setState({ guidePhase: 'idle' })
    pretendDevice(null)
  })
  // Drawing is not finished when `render` returns. Without this wait a test could press back
  // before there is a sheet to answer.
  await expect.element(page.getByRole('radio', { name: /^모두 아래/ })).toBeInTheDocument()
  return back
}

test('leaving the pane at which the settings were opened closes them', async () => {
  const back = await openAtBars('idle')
  // True says that the press was taken. The request is polled for, as it may be cleared a little
  // later.
  expect(back()).toBe(true)
  await expect.poll(() => overlayStore.getState().settings).toBe(null)
})

test('a pane that the tour opened leads to the list, which tells the way back and starts no second tour', async () => {
  await openAtBars('running')
  await page.getByRole('button', { name: '설정으로 돌아가기' }).click()
  await expect.element(page.getByText('둘러보기 중이에요.')).toBeInTheDocument()
  for (const name of ['처음 안내 다시 보기', '가이드 투어 다시 보기', '튜토리얼'])
    await expect.element(page.getByRole('button', { name })).toBeDisabled()
})
