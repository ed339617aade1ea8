// The welcome's other ways out: closing it early, a disk that takes nothing, and planners that come from a sync group.
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { parseLibraryText } from '../src/core/records/library.ts'
import type { PairFlow } from '../src/core/sync/view.ts'
import { newDataFolder, startProgram } from './program.ts'
import { startSyncServer } from './sync-server/listen.ts'
import { isInStep, startSyncing, type SyncingProgram } from './syncing-program.ts'

/**
 * Drives a new owner's welcome window in the running program, then reads the library file to see
 * which planners came of it. newOwner starts the program on a fresh data folder in Korean, which
 * is why the buttons below have Korean names. It hands back the welcome together with ownNames,
 * which reads the file anew at each call and skips the samples. One test closes the welcome early;
 * the other joins the sync group of a second running program, through restore or pairByCode.
 */
async function newOwner(env: Record<string, string> = {}) {
  const folder = newDataFolder()
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko', ...env }, { newOwner: true })
  onTestFinished(async () => {
    await program.end()
    await folder.remove()
  })
  const library = join(folder.path, 'library.json')
  const ownNames = () =>
    parseLibraryText(readFileSync(library, 'utf8')).books.flatMap(({ name, isSample }) => (isSample ? [] : name))
  return { program, library, ownNames, welcome: await program.window('onboarding') }
}

test('closed early it leaves one planner, and stays for as long as that cannot be saved', async () => {
  const { program, library, ownNames, welcome } = await newOwner()
  await welcome.waitForSelector('.ob-card')
  rmSync(library)
  // A folder with something in it now stands where the library file belongs, so the file cannot be
  // written there until the folder is removed.
  mkdirSync(join(library, 'in the way'), { recursive: true })
  await welcome.click('.ob-close')
  await welcome.waitForSelector('.sh-notice.error')
  rmSync(library, { recursive: true })
  // A click may fail because the window closes under it, and the catch turns that into undefined.
  // A click that succeeds gives undefined as well, so the poll goes round again until isClosed
  // itself answers true.
  await expect
    .poll(() => welcome.isClosed() || welcome.click('.ob-close', { timeout: 2000 }).catch(() => {}))
    .toBe(true)
  await program.window('main')
  expect(ownNames()).toEqual(['내 플래너'])
})

async function restore(welcome: Page, member: SyncingProgram): Promise<void> {
  const { value: code } = await member.ask('sync.recovery.reveal')
  await welcome.getByRole('button', { name: '복구 코드로 되살리기' }).click()
  await welcome.fill('#sync-recovery-code', code!)
  await welcome.keyboard.press('Enter')
  await welcome
    .locator('.ob-sync')
    .getByRole('button', { name: /되살리기/ })
    .click()
}

async function pairByCode(welcome: Page, member: SyncingProgram): Promise<void> {
  await member.ask('sync.flow.close')
  await member.ask('sync.pair.start', { mode: 'code' })
  const { code } = (await member.viewWith(({ flow }) => flow?.stage === 'waiting')).flow as PairFlow
  await welcome.waitForSelector('.ob-sync input:focus')
  await welcome.keyboard.type(code!)
  await welcome.keyboard.press('Enter')
  const digits = await welcome.locator('.sy-digits').textContent()
  // The member can approve only a request that has reached it, and names the digits that the
  // newcomer's window shows.
  await member.viewWith(({ flow }) => flow?.stage === 'request')
  await member.ask('sync.pair.approve', { digits })
  await welcome.getByRole('button', { name: '합치고 시작하기' }).click()
}

// The first item of each pair fills the %s of the title and the second does the joining; the steps
// before and after are the same for both ways.
test.for([
  ['restores', restore],
  ['pairs by a code', pairByCode],
] as const)('whoever %s from it gets the group’s planner and no second one', async ([, comeIn]) => {
  const server = await startSyncServer()
  const elsewhere = newDataFolder()
  onTestFinished(async () => void (await Promise.all([server.close(), elsewhere.remove()])))
  const [member, { program, ownNames, welcome }] = await Promise.all([
    startSyncing(elsewhere.path, server.url, 'en'),
    newOwner({ QUILLMOOR_SYNC_URL: server.url }),
  ])
  onTestFinished(async () => void (await member.program.end()))
  await member.ask('sync.create', { deviceName: 'Desk' })
  await member.viewWith(isInStep)

  await welcome.click('.ob-join')
  await comeIn(welcome, member)
  await welcome.waitForSelector('.ob-card[data-step="turn"]')
  await welcome.getByRole('tab').last().click()
  await welcome.locator('.ob-ready').getByText('My Planner', { exact: true }).first().waitFor()
  await welcome.getByRole('button', { name: '시작하기' }).click({ noWaitAfter: true })
  await (await program.window('main')).waitForSelector('[data-tour-step="daily.intro"]')
  // This name comes from the member, which was started in 'en'. A planner made here would add a
  // second name to the list, such as the 내 플래너 of the first test.
  expect(ownNames()).toEqual(['My Planner'])
})
