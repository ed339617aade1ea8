// A pupil who follows an academy's plan on two computers.
import { spawnSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { formatDayKey } from '../src/core/calendar/local-dates.ts'
import { samplePlan } from '../src/core/partner/sample-plan.ts'
import { startAcademy } from './academy.ts'
import { makeFirstPlanner, newDataFolder } from './program.ts'
import { startSyncServer } from './sync-server/listen.ts'
import { isInStep, pair, startSyncing, type SyncingProgram } from './syncing-program.ts'

/** By key: a hand as quick as a test's would press one place twice, and the second press reaches nothing new. */
const press = (window: Page, name: string) => window.getByRole('button', { name, exact: true }).first().press('Enter')

test('a link that one device made ends for all of them when another ends it', async () => {
  const [server, academy] = [await startSyncServer(), await startAcademy(samplePlan(formatDayKey(new Date())))]
  const folders = [newDataFolder(), newDataFolder()] as const
  const started: SyncingProgram[] = []
  // The programs end before the servers close and the folders go. `allSettled` lets this go on
  // when one program fails to end, and `started` holds those that came up, so a failure halfway is
  // cleaned up too.
  onTestFinished(async () => {
    await Promise.allSettled(started.map(({ program }) => program.end()))
    academy.peer.close()
    await Promise.all([server.close(), ...folders.map((folder) => folder.remove())])
  })
  for (const { path } of folders) {
    writeFileSync(join(path, 'app-settings.json'), JSON.stringify({ plannerTourDone: true }))
    const device = await startSyncing(path, server.url)
    started.push(device)
    await makeFirstPlanner(device.page)
    await device.page.evaluate((address) => localStorage.setItem('quillmoor:partnerApi', address), academy.peer.address)
  }
  const [desk, laptop] = started as [SyncingProgram, SyncingProgram]
  await desk.ask('sync.create', { deviceName: '책상' })
  await desk.ask('sync.recovery.reveal')

  const env = { ...process.env, QUILLMOOR_DATA_DIR: folders[0].path, QUILLMOOR_HEADLESS: '1' }
  // A second run on the desk's own data folder carries the offer; the buttons that answer it are
  // then pressed in the desk's window that was already open.
  spawnSync(process.execPath, ['dist/host/host.mjs', academy.offer], { env })
  for (const name of ['시작하기', '연결하기', '플래너 만들기']) await press(desk.page, name)
  await desk.page.locator('[data-partner-flow]').waitFor({ state: 'detached' })
  await desk.viewWith(isInStep)

  await pair(desk, laptop, 'code')
  const drop = ((await laptop.ask('sync.emptyBooks')).data as { id: string }[]).map(({ id }) => id)
  await laptop.ask('sync.join.accept', { drop })
  await Promise.all([desk.viewWith(isInStep), laptop.viewWith(isInStep)])

  const settings = await Promise.all(
    started.map(async ({ program }) => {
      const window = await program.window('settings')
      await press(window, '플래너')
      return window
    }),
  )
  // Only the desk went through the academy's offer, so this text on the laptop shows that the link
  // came over by sync.
  await settings[1]!.getByText('공부 기록을 받아요').waitFor()
  await press(settings[1]!, '연결 끊기')
  // The dialog's button has the same name as the one that opened it, so the search is kept inside
  // the dialog.
  await settings[1]!.getByRole('alertdialog').getByRole('button', { name: '연결 끊기' }).click()
  for (const window of settings) await window.getByText('연결이 끊겼어요').waitFor()
  // The academy deletes a link only for the `pid` stored with it and answers 403 otherwise. An
  // empty map therefore means that the id sent at the end was the one the plan was linked with.
  expect([...academy.links.keys()]).toEqual([])
})
