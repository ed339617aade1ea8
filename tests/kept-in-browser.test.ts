// A browser that keeps its planners on the disk packs a long one apart, and reads it later than a short one.
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'
import { findBrowser } from '../scripts/browser.mjs'
import { storedFiles } from './browser-planner.ts'
import { serveProgram } from './touch.ts'
import { givePlanner } from './touch-planner.ts'

// Keeps a planner with a big photo in a browser profile on the disk, then reloads the page and
// reads the active planner's name from the stored library. The first round sees the planner as it
// was given, the next two each see it after a reload.
test('a planner with photos opens again in a browser', async () => {
  const program = await serveProgram()
  const profile = mkdtempSync(join(tmpdir(), 'quillmoor-browser-'))
  const context = await chromium.launchPersistentContext(profile, { executablePath: findBrowser() ?? undefined })
  // The browser is closed before its profile folder is removed, because it still has files open
  // there.
  onTestFinished(async () => {
    await context.close()
    await program.end()
    rmSync(profile, { recursive: true, force: true })
  })
  const page = context.pages()[0]!
  await page.goto(program.address)
  // Random bytes hardly shrink when packed, so the planner stays long: 60,000 bytes give 80,000
  // characters of base64.
  const photo = Buffer.from(crypto.getRandomValues(new Uint8Array(60_000))).toString('base64')
  await givePlanner(page, undefined, { ext: () => ({ photos: { a: { photo } } }) })
  const openPlanner = async () => {
    await page.waitForSelector('[data-page-pos]')
    const library = (await storedFiles(page)).find((text) => text.includes('activeID'))!
    const { books, activeID } = JSON.parse(library)
    return books.find(({ id }: { id: string }) => id === activeID).name
  }
  for (let time = 0; time < 3; time++) {
    expect(await openPlanner()).toBe('My days')
    await page.reload()
  }
})
