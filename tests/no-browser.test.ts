// The paper is no web page: what a browser would do with a key or a wheel does not happen.
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { pageHost } from '../src/host/bridge/address.ts'
import { makeFirstPlanner, newDataFolder, startProgram } from './program.ts'

const heldBack = [
  ...['=', '-', '0', 's', 'p', 'f', 'g', 't', 'n', 'w', 'h', 'j', 'u', 'o', 'd', 'r', 'Tab'].map(
    (key) => `Control+${key}`,
  ),
  ...['I', 'C', 'A', 'N', 'Delete'].map((key) => `Control+Shift+${key}`),
  ...'F3 F5 F7 F11 F12 Alt+ArrowLeft Alt+Home Shift+Escape'.split(' '),
]
/** The undo keys are the program's own, also in fields. */
const editing = [
  ...['a', 'c', 'x', 'v', 'Shift+V', 'Backspace', 'Delete', 'Home', 'Shift+ArrowLeft'].map((key) => `Control+${key}`),
  'a',
  'Shift+Insert',
  'Shift+End',
]

declare const heard: { browser: boolean; page: boolean }[]

test('keys and the wheel reach the page and not the browser, and a stored zoom is gone', async () => {
  const folder = newDataFolder()
  onTestFinished(folder.remove)
  const profile = join(folder.path, 'session', 'browser', 'Default')
  mkdirSync(profile, { recursive: true })
  const zoomed = { partition: { per_host_zoom_levels: { x: { [pageHost]: { zoom_level: 2.2239 } } } } }
  writeFileSync(join(profile, 'Preferences'), JSON.stringify(zoomed))
  const program = await startProgram(folder.path)
  const window = await program.window('main')
  expect(await window.evaluate(() => devicePixelRatio)).toBe(1)
  await makeFirstPlanner(window)

  // A field that stops its events, as those on the paper do.
  await window.evaluate(() => {
    const field = document.body.appendChild(document.createElement('textarea'))
    field.style.cssText = 'position: fixed; inset: 0; width: 200px; height: 200px; z-index: 99999'
    field.focus()
    Object.assign(globalThis, { heard: [] })
    const hear = (event: Event) => {
      event.stopPropagation()
      heard.push({ browser: !Reflect.get(Event.prototype, 'defaultPrevented', event), page: !event.defaultPrevented })
    }
    for (const type of ['keydown', 'wheel']) field.addEventListener(type, hear)
  })
  const last = () => window.evaluate(() => heard.splice(0).at(-1))
  const found = []
  for (const keys of [...heldBack, ...editing]) {
    await window.keyboard.press(keys)
    found.push([keys, await last()])
  }
  expect(found).toEqual(
    [...heldBack, ...editing].map((keys) => [keys, { browser: editing.includes(keys), page: true }]),
  )

  await window.mouse.move(50, 50)
  await window.keyboard.down('Control')
  await last()
  await window.mouse.wheel(0, -120)
  await expect.poll(last).toEqual({ browser: false, page: true })
  await window.keyboard.up('Control')

  // Last, because the page takes it: the tour that it starts keeps every key after it.
  await window.keyboard.press('F1')
  expect(await last()).toEqual({ browser: false, page: false })
  expect(await program.end()).toBe(0)
})
