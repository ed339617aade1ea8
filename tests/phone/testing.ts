// The phone build over the stand-in, for tests and measurements.
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { type Browser, chromium, type Page } from 'playwright'
import { findBrowser } from '../../scripts/browser.mjs'
import { produce } from '../../src/core/base/produce.ts'
import { addDays, startOfDay, toIsoSeconds } from '../../src/core/calendar/local-dates.ts'
import { addTaskAfterLastIn } from '../../src/core/edits/tasks.ts'
import { libraryToText } from '../../src/core/records/library.ts'
import { bookToText, emptyPlannerData, parseBookText } from '../../src/core/records/planner.ts'
import type { BookEntry, DayKey, PlannerDraft } from '../../src/core/records/types.ts'
import { GUIDE_TOUR_VERSION, writeGuideTourFlags } from '../../src/core/tours/touch/flags.ts'
import { bookPath, dataFiles } from '../../src/services/data/names.ts'
import { devices, handsOn } from '../touch.ts'
import { APP_ORIGIN, createStandIn, type StandInOptions } from './stand-in.ts'

export const BOOK = '0F8FAD5B-D9CB-469F-A165-70867728950E'
export const TASK = '7C9E6679-7425-40DE-944B-E07FC1F90AE7'

/** Where it is about noon now: no test runs into another day. */
const hoursEast = 12 - new Date().getUTCHours()
const timezoneId = `Etc/GMT${hoursEast > 0 ? '-' : '+'}${Math.abs(hoursEast)}`
export const today: DayKey = new Date(Date.now() + hoursEast * 3_600_000).toISOString().slice(0, 10)

/** Others may warn of a slow machine. */
const OWN_WARNING = /^\[(backup|links|phone|qr|reminders|settings|share|shell|storage|widgets)\]/

export const launchBrowser = () => chromium.launch({ executablePath: findBrowser() ?? undefined })

export type Phone = Awaited<ReturnType<typeof openPhone>>

/** A phone on which the app is not running yet, and has no files. */
export async function openPhone(
  browser: Browser,
  options: StandInOptions & { locale?: string; pixelRatio?: number } = {},
) {
  const { locale = 'en-US', pixelRatio = 1 } = options
  const place = mkdtempSync(join(tmpdir(), 'quillmoor-phone-'))
  const { screen } = devices.phone
  const view = { isMobile: true, hasTouch: true, screen, viewport: screen, deviceScaleFactor: pixelRatio }
  const context = await browser.newContext({ ...view, locale, timezoneId })
  context.setDefaultTimeout(120_000)
  const standIn = await createStandIn(context, join(place, 'app'), options)
  /** What the page has thrown, or logged as an error or a warning of its own. */
  const complaints: string[] = []
  context.on('weberror', (error) => complaints.push(String(error.error())))
  context.on('console', (said) => {
    if (said.type() === 'error' || (said.type() === 'warning' && OWN_WARNING.test(said.text())))
      complaints.push(said.text())
  })

  const read = (path: string) => readFileSync(join(standIn.folder, path), 'utf8')
  function write(path: string, text: string): void {
    mkdirSync(dirname(join(standIn.folder, path)), { recursive: true })
    writeFileSync(join(standIn.folder, path), text)
  }

  return Object.assign(standIn, {
    context,
    complaints,
    read,
    write,
    planner: (id = BOOK) => parseBookText(read(bookPath(id))),
    names: (folder: string) => (existsSync(folder) ? readdirSync(folder).sort() : []),
    /** Of an owner who has seen the welcome and the tour. The first planner is the open one. */
    give(...planners: { entry: BookEntry; text: string }[]) {
      const books = planners.map(({ entry }) => entry)
      write(dataFiles.library, libraryToText({ books, activeID: books[0]!.id, sampleSeeded: true }))
      for (const { entry, text } of planners) write(bookPath(entry.id), text)
      const seen = { onboardingDone: true, status: 'done', version: GUIDE_TOUR_VERSION, weeklyHint: true } as const
      write(dataFiles.settings, JSON.stringify({ ...writeGuideTourFlags(seen), 'news.lastSeenAppVersion': '999.0.0' }))
    },
    async open(link?: string) {
      const page = await context.newPage()
      await standIn.start(page, link)
      return handsOn(page, await context.newCDPSession(page), devices.phone, pixelRatio)
    },
    /** The built bridge in a page without the app, as the global `bridge`. */
    async openBridge(link?: string): Promise<Page> {
      const page = await context.newPage()
      await page.route(`${APP_ORIGIN}/`, (route) => route.fulfill({ contentType: 'text/html', body: barePage }))
      await standIn.start(page, link)
      await makeBridge(page)
      return page
    },
    makeBridge,
    async end() {
      await standIn.kill()
      await context.close()
      rmSync(place, { recursive: true, force: true })
    },
  })
}

/** The bridge's code brings the start of the views along, which stops at its failure page when the address tells it to. */
const barePage = `<!doctype html><div id="root"></div><script>history.replaceState(null, '', '/?failed'); console.error = () => {}</script>`

async function makeBridge(page: Page): Promise<void> {
  const folder = 'dist/phone/assets'
  const file = readdirSync(folder)
    .filter((name) => /^bridge-.*\.js$/.test(name))
    .find((name) => readFileSync(join(folder, name), 'utf8').includes('as createPhoneBridge'))
  // As a text: the test runner would take the import for one of its own.
  await page.evaluate(`import('/assets/${file}').then(async (own) => void (bridge = await own.createPhoneBridge()))`)
}

/** In use for a month, with one task today. */
export function usedPlanner(id = BOOK, edit?: (data: PlannerDraft) => void): { entry: BookEntry; text: string } {
  const start = toIsoSeconds(addDays(startOfDay(new Date()), -30))
  const data = produce(emptyPlannerData(), (draft) => {
    addTaskAfterLastIn(draft as PlannerDraft, today, { id: TASK, text: 'Water the ferns' })
    edit?.(draft as PlannerDraft)
  })
  return { entry: { id, name: 'My days', start, created: start, cover: 4 }, text: bookToText(data) }
}
