// A person tips the paper of phone and tablet onto the desk and brings it back, with the 3D book and without.
import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { type devices, paperRests, serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

let program: Awaited<ReturnType<typeof serveProgram>>
beforeAll(async () => void (program = await serveProgram()))
afterAll(() => program.end())

async function open(name: keyof typeof devices, flag: 'on' | 'auto') {
  const device = await program.open(name, { lang: 'en', insets: { top: 24, bottom: 20 } })
  const { page } = device
  onTestFinished(async () => {
    await device.close()
    expect(device.errors).toEqual([])
  })
  // Has to be set up before the planner is opened, because the script runs ahead of the page's own
  // and the setting must be there when the program starts.
  await page.addInitScript((value) => localStorage.setItem('quillmoor:book3d', value), flag)
  const fetched: string[] = []
  page.on('request', (request) => fetched.push(request.url()))
  await givePlanner(page)
  await page.locator('[data-daily-day]').first().waitFor({ state: 'attached' })
  // Asked anew at each call, since turning the device swaps width and height.
  const middle = () => page.evaluate(() => ({ x: innerWidth / 2, y: innerHeight / 2 }))
  // Waits for the element to exist, not to be visible, as the marks are attributes on the root or
  // on containers.
  const marked = (mark: string) => page.waitForSelector(mark, { state: 'attached' })
  return {
    ...device,
    fetched,
    middle,
    marked,
    // Two fingers close from 300 to 80, far below the smallest paper, and the wait ends when the
    // page itself says that the desk is ahead.
    async toDesk() {
      await device.pinch(await middle(), 300, 80, 1500)
      await marked('html[data-forward-ahead]')
    },
    onPaper: () => marked('html:not([data-forward])'),
  }
}

/** What paints something on the screen, outside the desk, the book's canvas and the live pages. */
const leftOver = (page: Page) =>
  page.evaluate(() => {
    const wanted = '.fw-back, .fw3d-canvas, .fw-light-host, .fw-glass, [data-page-kind]'
    const under = '.ph-desk, .tb-desk, .qm-desk-scene, .qm-desk-status-band'
    const paints = (element: Element) => {
      const { backgroundColor, backgroundImage, boxShadow } = getComputedStyle(element)
      // An element without background, picture or shadow paints nothing of its own; images,
      // canvases and buttons count regardless of that.
      const plain = backgroundColor === 'rgba(0, 0, 0, 0)' && backgroundImage === 'none' && boxShadow === 'none'
      return !plain || element.matches('svg, img, canvas, button')
    }
    // Goes through the whole form and drops what belongs to the desk, the canvas or a page, then
    // what is hidden, then what paints nothing or has no width. The rings are kept wherever they
    // lie as long as they are visible. An empty list means that no flat remains show beside the
    // book.
    return [...document.querySelectorAll('.touch-form *')]
      .filter((element) => element.matches('[data-qm-rings]') || !element.closest(`${wanted}, ${under}, .fw-touch`))
      .filter((element) => element.checkVisibility({ opacityProperty: true, visibilityProperty: true }))
      .filter(
        (element) =>
          element.matches('[data-qm-rings]') || (paints(element) && element.getBoundingClientRect().width > 0),
      )
      .map((element) => element.outerHTML.slice(0, 80))
  })

/**
 * Pages that are inert or mounted for the curl are left out, so the result is 1 for a single page
 * and 2 for an open book.
 */
const shownPages = (page: Page) =>
  page.$$eval(
    '[data-page-kind]',
    (all) =>
      all.filter(
        (each) =>
          each.checkVisibility({ visibilityProperty: true, opacityProperty: true }) &&
          !each.closest('[inert], [data-curl-mounts]'),
      ).length,
  )

test('on a phone the page becomes a book, comes back by a tap or two fingers, and outlives its GPU', async () => {
  const { page, toDesk, marked, onPaper, tap, pinch, middle } = await open('phone', 'on')
  await toDesk()
  await marked('.ph-tilt[data-fw3d][data-fw3d-layout="daily"]')
  expect([await leftOver(page), await shownPages(page)]).toEqual([[], 1])
  await tap('.fw-desk-book')
  await onPaper()
  await page.locator('[data-tour="chrome.book"]').waitFor()
  expect(await page.locator('[data-fw3d], .touch-form [style*="pointer-events: none"].ph-head').count()).toBe(0)

  await toDesk()
  await marked('[data-fw3d]')
  // Asking for the context again yields the one the book draws with, and the extension makes the
  // browser drop it as if the GPU were lost.
  await page.$eval('.fw3d-canvas', (canvas: HTMLCanvasElement) =>
    canvas.getContext('webgl2')!.getExtension('WEBGL_lose_context')!.loseContext(),
  )
  // The desk must stay ahead while the mark of the 3D book goes. The flat shadow and rings, which
  // had to be gone while the book was drawn, are expected again next.
  await marked('html[data-forward-ahead] .ph-tilt:not([data-fw3d])')
  expect((await leftOver(page)).join()).toMatch(/ph-paper-shadow.*data-qm-rings/)
  await pinch(await middle(), 100, 135, 1500)
  await onPaper()
})

test('on a tablet the open book tilts, is placed anew when the device turns, and Escape brings it back', async () => {
  const { page, toDesk, marked, onPaper, turn, down, move, up, cancel, middle } = await open('wideTablet', 'on')
  await toDesk()
  await marked('[data-fw3d][data-fw3d-layout="dailySpread"]')
  // On a busy machine the flat decorations fade for longer than the book takes to come.
  await expect.poll(async () => [await leftOver(page), await shownPages(page)]).toEqual([[], 2])
  await turn()
  await marked('html[data-forward-ahead] [data-fw3d][data-fw3d-layout="daily"]')
  await expect.poll(() => leftOver(page)).toEqual([])
  await page.keyboard.press('Escape')
  await onPaper()
  await expect.poll(() => page.locator('[data-zoom-pill]').count()).toBe(0)

  const { x, y } = await middle()
  // The gap counts from the middle to each side, so 300 puts the fingers 600 px apart and 130
  // brings them to 260.
  const apart = (gap: number) => [-1, 1].map((side) => ({ x: x + side * gap, y }))
  await down(...apart(300))
  await move(apart(130), 1500)
  // Here the tilt has merely begun, with the fingers still down. The cancel must lead back to
  // paper, and the trial click checks that the button can be pressed again without pressing it.
  await marked('html[data-forward]')
  await cancel()
  await onPaper()
  await page.locator('[data-tour="chrome.book"]').click({ trial: true })

  // Turned under the two fingers, the book is no larger than it always is there.
  await down(...apart(150))
  // From 300 px to 80 the fingers ask for about 0.27, and then the device turns under them. The
  // paper must still end at 0.5.
  await move(apart(40), 1500)
  await turn()
  await marked('html[data-forward-ahead]')
  await up()
  await expect.poll(() => page.locator('.tb-zoom').evaluate(({ style }) => style.transform)).toContain('scale(0.5)')
})

test('a device without a GPU tilts flat and loads nothing of the 3D book; its third small paper brings the hint', async () => {
  const { page, marked, onPaper, fetched } = await open('tablet', 'auto')
  const step = async (key: string, percent: number) => {
    await page.keyboard.press(`Control+${key}`)
    await page
      .locator('[data-zoom-pill]')
      .filter({ hasText: `${percent}%` })
      .waitFor()
    // Only where the paper comes to rest does it count as having arrived.
    await paperRests(page)
  }
  for (const percent of [80, 60]) await step('Minus', percent)
  // Two arrivals at 50 percent pass without the hint, with a step up to 60 between them so that
  // each counts as a new one.
  for (let arrival = 1; arrival < 3; arrival++) {
    await step('Minus', 50)
    expect(await page.locator('.fw-hint').count()).toBe(0)
    await step('Equal', 60)
  }
  // The wait for the hint begins together with the key, so it is caught even if it shows before
  // the paper has come to rest.
  await Promise.all([page.getByText('Pinch in further').waitFor(), step('Minus', 50)])
  // At the smallest size one more step down tips the paper onto the desk, and a step up brings it
  // back.
  await page.keyboard.press('Control+Minus')
  await marked('html[data-forward-ahead] .fw-shelf:not([data-shelf3d])')
  await page.keyboard.press('Control+Equal')
  await onPaper()
  // Holds for all requests since before the planner was opened, so neither the code nor the models
  // of the book may be loaded even ahead of need.
  expect(fetched.filter((address) => /desk-book|(shelf|preview|book)-renderer|\.glb/.test(address))).toEqual([])
})
