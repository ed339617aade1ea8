// The key for every program and the tray icon under X11, with a real tray, mouse and keyboard.
import { spawn, spawnSync } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { openXConnection } from '../src/host/desktop/chromium/x11-connection.ts'
import type { DesktopWindow } from '../src/host/desktop/contract.ts'
import { createXShortcuts } from '../src/host/desktop/chromium/x11-shortcuts.ts'
import { canHaveDisplay, onOwnDisplay, stopOwnDisplay } from './bench/display.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'
import { connectInput, onScreen } from './real-input.ts'

/**
 * Runs real X clients against a real display to check that shortcut grabs are exclusive between
 * programs and that a planner closed to the tray can be reached by key, icon and menu. Each test
 * opens its own connections and queues their cleanup with onTestFinished, while the display itself
 * is stopped once, after both. The second test also needs the trayer program. spawnSync sets
 * `error` when a program cannot be started, whatever exit code it would have given, so the test is
 * skipped where trayer is not installed.
 */
const hasTray = !spawnSync('trayer', ['--version'], { stdio: 'ignore' }).error
afterAll(stopOwnDisplay)

test.runIf(canHaveDisplay())(
  'keys are taken from every program, by one at a time, once for each press, and what is typed on can wait',
  () =>
    onOwnDisplay(async () => {
      const input = await connectInput()
      onTestFinished(input.end)
      const watcher = (await openXConnection())!
      onTestFinished(() => watcher.client.terminate())
      const heard: string[] = []
      let until: Promise<DesktopWindow> | null = null
      // Two separate connections stand for two programs. Both write to the same list, with the
      // name in front, so the list shows who got a key and in which order. Keys are held back only
      // once `until` is set, further down.
      const [first, second] = await Promise.all(
        ['first', 'second'].map(async (name) => {
          const connection = (await openXConnection())!
          onTestFinished(() => connection.client.terminate())
          return createXShortcuts(connection, ({ keys, holdKeys }) => {
            heard.push(`${name} ${keys}`)
            if (until) holdKeys!(until)
          })
        }),
      )
      // The second one asks for the same keys with the modifiers in another order and must be
      // refused, so the spelling does not matter.
      expect(await first!.register('Super+Alt+N')).toBe(true)
      expect(await second!.register('Alt+Super+N')).toBe(false)
      expect(await second!.register('Ctrl+F6')).toBe(true)

      // Alt+N without Super must not be heard. CapsLock then stays on during the real press,
      // because X reports a lock as one more modifier and the shortcut has to match all the same.
      await input.press('Alt', 'n')
      await input.press('CapsLock')
      for (const key of ['Super', 'Alt', 'n']) await input.key(key, true)
      // Long enough for the display to repeat the key.
      await new Promise((done) => setTimeout(done, 1000))
      for (const key of ['n', 'Alt', 'Super']) await input.key(key, false)
      await input.press('CapsLock')
      // Waiting for the first entry before pressing Ctrl+F6 fixes the order of the list, which two
      // independent connections fill. The exact comparison then also proves that the long press
      // was heard once.
      await expect.poll(() => heard).not.toEqual([])
      await input.press('Ctrl', 'F6')
      await expect.poll(() => heard).toEqual(['first Super+Alt+N', 'second Ctrl+F6'])

      const bare = { id: watcher.client.AllocID() }
      watcher.client.CreateWindow(bare.id, watcher.root, 0, 0, 9, 9, 0, 0, 0, 0, {})
      // A window has to be mapped before X lets it take the focus, which it is given below.
      watcher.client.MapWindow(bare.id)
      let windowIsThere: (window: DesktopWindow) => void = () => {}
      // The executor runs at once, so `windowIsThere` is the real resolver before the next key is
      // pressed. From here on each shortcut that is heard holds the keys until then.
      until = new Promise((done) => (windowIsThere = done))
      await input.press('Super', 'Alt', 'n')
      await input.press('Ctrl', 'F6')
      await new Promise((done) => setTimeout(done, 300))
      // `splice(2)` takes out what came after the two old entries, so each check sees just the new
      // ones. Ctrl+F6 was pressed as well but must still be waiting.
      expect(heard.splice(2)).toEqual(['first Super+Alt+N'])
      // Its page may believe that it has the keyboard before the display gives it.
      windowIsThere({ bare, destroyed: () => false } as unknown as DesktopWindow)
      await new Promise((done) => setTimeout(done, 300))
      expect(heard.splice(2)).toEqual([])
      // Only the real focus lets the held Ctrl+F6 go on, and it still reaches the second program.
      watcher.client.SetInputFocus(bare.id, 0)
      await expect.poll(() => heard.splice(2)).toEqual(['second Ctrl+F6'])

      first!.unregister('Super+Alt+N')
      // The release and the new claim travel over different connections, so the claim is repeated
      // until the display has seen the release.
      await expect.poll(() => second!.register('Super+Alt+N')).toBe(true)
    }),
)

test.runIf(canHaveDisplay() && hasTray)(
  'a planner closed to the tray takes a memo by its key, comes back by its icon and ends by its menu',
  () =>
    onOwnDisplay(async () => {
      const input = await connectInput()
      onTestFinished(input.end)
      const watcher = (await openXConnection())!
      onTestFinished(() => watcher.client.terminate())
      // The program that runs a tray owns this selection; an owner of 0 means that there is no
      // tray.
      const selection = await watcher.atom('_NET_SYSTEM_TRAY_S0')
      const owner = () => watcher.answer<number>((done) => watcher.client.GetSelectionOwner(selection, done))
      // Comes back once some tray owns the selection. An old tray must have given it up before
      // this is called again, or the wait would end at once on the old owner.
      async function startTray() {
        const place = ['--edge', 'bottom', '--align', 'left', '--widthtype', 'pixel', '--width', '80', '--height', '24']
        const tray = spawn('trayer', place, { stdio: 'ignore' })
        onTestFinished(() => void tray.kill())
        await expect.poll(owner).not.toBe(0)
        return tray
      }
      // The middle of the 24 by 24 square in the bottom left corner that `iconShows` reads: 1056 +
      // 11 = 1067.
      const icon = { x: 12, y: 1067 }
      /** By the green line of the drawing. */
      const iconShows = async () => {
        const { data } = await watcher.answer<{ data: Buffer }>((done) =>
          watcher.client.GetImage(2, watcher.root, 0, 1056, 24, 24, 0xffffffff, done),
        )
        return data.includes(Buffer.from('cbdc9e', 'hex'))
      }

      const firstTray = await startTray()
      const folder = newDataFolder()
      onTestFinished(folder.remove)
      await writeFile(join(folder.path, 'app-settings.json'), JSON.stringify({ quickMemoKeepAlive: true }))
      const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'en', QUILLMOOR_HEADLESS: '0' })
      onTestFinished(async () => void (await program.end()))
      const main = await program.window('main')
      await makeFirstPlanner(main)
      await expect.poll(iconShows).toBe(true)

      // Moves the real pointer to the point and answers the top-level window under it, or 0 where
      // there is only the desktop.
      const windowAt = async (point: { x: number; y: number }) => {
        await input.move(point)
        return new Promise((done) => input.client.QueryPointer(input.root, (_, { child }) => done(child)))
      }
      // Measured while the window is open, because the same point later tells whether it is gone
      // or has come back.
      const paper = await onScreen(main.locator('[data-page] [data-page-kind]').first())
      await expect.poll(() => windowAt(paper)).not.toBe(0)
      await main.getByRole('button', { name: 'Close', exact: true }).click()
      await expect.poll(() => windowAt(paper)).toBe(0)

      await input.press('Super', 'Alt', 'n')
      const board = await program.window('deskboard')
      await board.locator('textarea').last().fill('jam')
      await board.keyboard.press('Escape')

      firstTray.kill()
      await expect.poll(owner).toBe(0)
      // The icon has to appear in a new tray too, without a restart of the planner.
      await startTray()
      await expect.poll(iconShows).toBe(true)
      await input.click(icon)
      await expect.poll(() => windowAt(paper)).not.toBe(0)
      await (await program.window('deskside')).getByText('jam').waitFor()

      await input.click(icon, 3)
      const quit = (await program.window('traymenu')).getByRole('menuitem', { name: 'Quit' })
      // The menu is a window of its own. Its row is measured only after it has arrived near the
      // bottom edge, and clicked only when the display has a window under it.
      await expect.poll(async () => (await onScreen(quit)).y).toBeGreaterThan(1000)
      const row = await onScreen(quit)
      await expect.poll(() => windowAt(row)).not.toBe(0)
      await input.click(row)
      expect(await program.ended).toBe(0)
    }),
)
