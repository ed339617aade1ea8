// Two people write in the same texts, each in a program of their own.
import type { Page } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { makeFirstPlanner, newDataFolder } from './program.ts'
import { startSyncServer } from './sync-server/listen.ts'
import { isInStep, pair, startSyncing } from './syncing-program.ts'

test('a comment keeps what two people write in it at once, and what each writes without a server', async () => {
  const server = await startSyncServer()
  const folders = [newDataFolder(), newDataFolder()]
  // Filled one by one, so that when a later start fails, the programs that already run are still
  // ended.
  const started: Awaited<ReturnType<typeof startSyncing>>[] = []
  onTestFinished(async () => {
    // A program that fails to end does not keep the server and the folders from being cleared, and
    // the folders go after the programs that write in them.
    await Promise.allSettled(started.map(({ program }) => program.end()))
    await Promise.all([server.close(), ...folders.map((folder) => folder.remove())])
  })
  for (const { path } of folders) started.push(await startSyncing(path, server.url, 'en'))
  const [one, other] = started as [(typeof started)[0], (typeof started)[0]]
  for (const { page } of started) await makeFirstPlanner(page)
  await one.ask('sync.create', { deviceName: 'one' })
  await pair(one, other, 'code')
  const empty = (await other.ask('sync.emptyBooks')).data as { id: string }[]
  // The second program made a planner of its own before joining; its empty books are given up, so
  // both work in the shared one.
  await other.ask('sync.join.accept', { drop: empty.map(({ id }) => id) })
  await Promise.all(started.map(({ viewWith }) => viewWith(isInStep)))

  const comment = (page: Page) => page.locator('[data-page] [data-writing-place^="c|"]').first()
  const write = async (page: Page, words: string) => {
    await comment(page).click()
    await page.keyboard.press('Control+End')
    // The delay stretches the typing, so that the two people's letters really arrive among each
    // other.
    await page.keyboard.type(words, { delay: 60 })
    await page.keyboard.press('Escape')
  }
  /** Where one begins beside the other's first letters, both stand in one line. */
  const wordsIn = async (page: Page) => {
    await comment(page).click()
    const text = await page.locator('[data-page] textarea').first().inputValue()
    await page.keyboard.press('Escape')
    // Whose words come first is left open, so they are compared sorted, capitals before small
    // letters. A word torn apart by the other's letters would still show.
    return text.split(/\s+/).toSorted().join(' ')
  }
  const both = () => Promise.all(started.map(({ page }) => wordsIn(page)))

  await Promise.all([write(one.page, 'rice and tea'), write(other.page, 'Wedding at noon')])
  await expect.poll(both).toEqual(Array(2).fill('Wedding and at noon rice tea'))

  // New requests are blocked before the standing connections are cut; the other way round, a
  // program could reconnect in between and the writing would not be offline.
  await Promise.all(started.map(({ page }) => page.route(`${server.url}/**`, (route) => route.abort())))
  for (const { connection } of [...server.service.groups.values()][0]!.members) connection?.close(4000)
  await write(one.page, '\nring Ann')
  await write(other.page, '\nbuy stamps')
  await Promise.all(started.map(({ page }) => page.unroute(`${server.url}/**`)))
  // Nothing is pressed after the way is open again: both programs have to reconnect and exchange
  // what they wrote on their own.
  await expect.poll(both).toEqual(Array(2).fill('Ann Wedding and at buy noon rice ring stamps tea'))
})
