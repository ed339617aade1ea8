// A person chooses a desk on a phone, and its light follows the sun and the appearance.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

let program: Awaited<ReturnType<typeof serveProgram>>
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

async function openPhone() {
  const device = await program.open('phone', { lang: 'en', insets: { top: 47, bottom: 34 } })
  const { page, session } = device
  onTestFinished(async () => {
    // Errors are looked at after the device is closed, so those from any moment of the test count.
    await device.close()
    expect(device.errors).toEqual([])
  })
  // Without a place the sun sets at 18:00.
  await session.send('Emulation.setTimezoneOverride', { timezoneId: 'UTC' })
  await givePlanner(page)
  // Puts the state into one string, such as "library day painted", so that a poll compares the
  // desk, its light and its canvas at the same moment.
  const desk = () =>
    page.evaluate(() => {
      const { desk: id, deskTime } = document.documentElement.dataset
      return [id, deskTime, document.querySelector('.qm-desk-scene canvas') ? 'painted' : 'plain'].join(' ')
    })
  const openPane = async () => {
    await device.tap('[data-tour="chrome.settings"]')
    await page.locator('[data-settings-row="desk"]').click()
  }
  return { ...device, desk, openPane }
}

test('a desk is chosen, colours the bars, and stays; dark shows its evening', async () => {
  const { page, desk, openPane } = await openPhone()
  const pictures: string[] = []
  await openPane()
  const evening = page.getByRole('switch', { name: 'Evening Light' })
  expect([await page.locator('.qm-desk-cell').count(), await evening.isDisabled()]).toEqual([13, true])
  // Four desks are chosen in quick succession, and the last one has to win.
  for (const id of ['school', 'cafe', 'linen', 'library']) await page.locator(`[data-desk-id="${id}"]`).click()
  // The other test gets its evening without touching this switch, so the click turns it off.
  // Otherwise the next line would depend on the hour at which the test runs.
  await evening.click()
  await expect.poll(desk).toBe('library day painted')
  const accentOf = (selector: string) =>
    page.locator(selector).evaluate((bar) => getComputedStyle(bar).getPropertyValue('--qm-accent'))
  // The bar takes its accent from the desk, while the grid of desks in the settings keeps another.
  expect(await accentOf('.ph-head')).toBe('#7E3441')
  expect(await accentOf('.qm-desk-grid')).not.toBe('#7E3441')

  await page.getByRole('radio', { name: 'Dark', exact: true }).click()
  await expect.poll(desk).toBe('library evening painted')
  expect(await page.locator('[data-desk-id="school"] img').getAttribute('src')).toContain('evening')

  // Listens before the reload, so that no request of the new page is missed: only pictures of the
  // chosen desk may be fetched.
  page.on('request', (request) => request.url().endsWith('.webp') && pictures.push(request.url()))
  await page.reload()
  await expect.poll(desk).toBe('library evening painted')
  expect(pictures.filter((address) => !address.includes('library'))).toEqual([])
})

test('the evening comes by itself', async () => {
  const { page, desk } = await openPhone()
  await page.evaluate(() => localStorage.setItem('quillmoor:deskTheme', 'school'))
  // The desk and the clock are both set before the reload, so the page starts with them. From
  // 17:00, one hour and twenty minutes lead to 18:20, past the sunset at 18:00.
  await page.clock.install({ time: new Date().setUTCHours(17, 0, 0) })
  await page.reload()
  await expect.poll(desk).toBe('school day painted')
  await page.clock.fastForward('01:20:00')
  await expect.poll(desk).toBe('school evening painted')
})
