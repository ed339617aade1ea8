// A long form is filled in with fingers.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { type devices, serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

let program: Awaited<ReturnType<typeof serveProgram>>
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

const forms: [name: keyof typeof devices, keyboard: number][] = [
  ['smallPhone', 250],
  ['phone', 336],
  ['tablet', 420],
]
for (const [name, height] of forms)
  test(`on the device ${name} the buttons of a long form stay in sight, and a finger brings back what it has scrolled away`, async () => {
    const { page, tap, drag, keyboard, errors, close } = await program.open(name, { insets: { top: 24, bottom: 20 } })
    onTestFinished(async () => {
      await close()
      expect(errors).toEqual([])
    })
    const base = { k: 'ledger', place: { every: 'day', at: 'base' }, on: true }
    await givePlanner(page, undefined, { ext: () => ({ layout: { base } }) })
    await page.locator('[data-page] [data-ledger-auto-tap]').first().dispatchEvent('click')
    const saveShows = () =>
      page.locator('.ld-foot > button:last-child').evaluate((own) => {
        const { x, top, bottom, width } = own.getBoundingClientRect()
        return [top + 2, bottom - 2].every((y) => own.contains(document.elementFromPoint(x + width / 2, y)))
      })
    await tap('[data-ledger-sub-chip="on"]')
    await expect.poll(saveShows).toBe(true)

    const scrolled = () => page.locator('.ld-scroll').evaluate((list) => list.scrollTop)
    const { x, y, height: room } = (await page.locator('.ld-scroll').boundingBox())!
    const [above, below] = [
      { x: x + 8, y: y + 20 },
      { x: x + 8, y: y + room - 20 },
    ]
    await drag(below, above)
    await expect.poll(scrolled).toBeGreaterThan(50)
    await drag(above, below)
    await expect.poll(scrolled).toBe(0)

    await tap('[data-ledger-sub-name]')
    await keyboard(height)
    await expect.poll(saveShows).toBe(true)
  })
