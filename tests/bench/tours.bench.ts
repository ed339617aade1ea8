// The welcome and the tours: what they cost whoever does not see them, and what a step costs whoever does.
import { readFileSync, watch, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Page } from 'playwright'
import { startProgram } from '../program.ts'
import { givePlanner } from '../touch-planner.ts'
import { serveProgram } from '../touch.ts'
import type { Bench } from './bench.ts'
import type { FullPlanner } from './full-planner.ts'
import { folderWith } from './planner-folder.ts'

/**
 * A layer that is inert does not match, so a bubble on its way out is not taken for the current
 * one.
 */
const BUBBLE = '.tour-shown:not([inert]) [data-tour-step]'

async function inProgram(planner: FullPlanner, work: (page: Page, folder: string) => Promise<number>): Promise<number> {
  const folder = await folderWith(planner)
  const library = join(folder.path, 'library.json')
  // This has to be written before the program starts and reads the file. The other fields of the
  // library are kept as they were.
  writeFileSync(library, JSON.stringify({ ...JSON.parse(readFileSync(library, 'utf8')), sampleSeeded: false }))
  const program = await startProgram(folder.path)
  try {
    const page = await program.window('main')
    await page.waitForSelector('[data-page]')
    // What a planner writes into itself when it is opened is not the tour's.
    await page.waitForTimeout(4000)
    return await work(page, folder.path)
  } finally {
    // The program ends before its folder is removed, also when the work has thrown.
    await program.end()
    await folder.remove()
  }
}

/** Words that stand only in the steps, the stages and the drawings. */
const MARKS = ['daily.dday-rule', 'turn.talkBack', 'tour-rim-glow', 'ob-picture', 'qm-fr-layer']

async function kilobytesLoaded(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  const ids: string[] = []
  // The listener is set before the debugger is enabled, because enabling it reports the scripts
  // that were parsed earlier. Set afterwards, it could miss them.
  session.on('Debugger.scriptParsed', ({ scriptId, url }) => url.endsWith('.js') && ids.push(scriptId))
  await session.send('Debugger.enable')
  // With no script at all the sum would be 0 KB, and the goal would be met without anything having
  // been measured.
  if (!ids.length) throw new Error('No script of the window was found')
  const sources = await Promise.all(ids.map((scriptId) => session.send('Debugger.getScriptSource', { scriptId })))
  // One mark is enough for the whole script to count: a bundle of 200 KB with a single drawing in
  // it gives 200, not the size of the drawing.
  const ofTours = sources.filter(({ scriptSource }) => MARKS.some((mark) => scriptSource.includes(mark)))
  return ofTours.reduce((sum, { scriptSource }) => sum + Buffer.byteLength(scriptSource) / 1024, 0)
}

/** Over the steps of the daily page. */
async function stepOnward(page: Page): Promise<{ ms: number; changes: number }> {
  await page.keyboard.press('Shift+F1')
  await page.waitForSelector(BUBBLE)
  // The function runs in the page, where the constants of this module do not exist, so the
  // selector is handed over.
  return page.evaluate(async (bubble) => {
    let changes = 0
    const everything = { subtree: true, childList: true, attributes: true, characterData: true }
    // Watching begins once the first bubble stands, so what opening the tour changes is left out.
    // The rests between the steps are included.
    new MutationObserver((all) => (changes += all.length)).observe(document.querySelector('[data-page]')!, everything)
    const shown = () => document.querySelector(bubble)?.getAttribute('data-tour-step')
    const times: number[] = []
    // Fifteen clicks need fifteen more bubbles after the first. Where one is lacking, the wait
    // below would not end.
    for (let step = 0; step < 15; step++) {
      await new Promise((rested) => setTimeout(rested, 600))
      const [before, start] = [shown(), performance.now()]
      document.querySelector<HTMLElement>(`${bubble} .paper-primary`)!.click()
      // Between two bubbles none may be shown, and that does not count as arrived. Only a step
      // with another name ends the wait, so neighbouring steps must have different names.
      do await new Promise((next) => setTimeout(next))
      while (!shown() || shown() === before)
      times.push(performance.now() - start)
    }
    // Index 7 of fifteen sorted times is the median.
    return { ms: times.toSorted((a, b) => a - b)[7]!, changes }
  }, BUBBLE)
}

async function writesDuringTour(page: Page, folder: string, id: string): Promise<number> {
  let writes = 0
  // These are events of the file system, and one save may cause several. The figure is exact only
  // in being zero or not, which is all its goal asks.
  const watcher = watch(join(folder, 'books'), (_, name) => (writes += name === `${id}.json` ? 1 : 0))
  await page.keyboard.press('F1')
  // Enter is pressed after each look at the step, also after the last one: at 'end' it is pressed
  // once more, which closes the tour, and then the loop stops.
  for (let last = false; !last; await page.keyboard.press('Enter'))
    last = (await page.locator(BUBBLE).getAttribute('data-tour-step')) === 'end'
  await page.waitForSelector('.tour-layer', { state: 'detached' })
  // A save may come some time after the change that caused it, so the watcher stays a little
  // longer than the tour.
  await page.waitForTimeout(2000)
  watcher.close()
  return writes
}

async function changesOfRestingStep(): Promise<number> {
  const program = await serveProgram()
  try {
    const { page } = await program.open('phone')
    await givePlanner(page)
    // The address must already have a query, since the tour is added to it with an ampersand.
    await page.goto(`${page.url()}&tour=daily.turn`)
    await page.waitForSelector(BUBBLE)
    // The bubble may still be moving in when it is first found. Only what changes after that
    // belongs to a resting step.
    await page.waitForTimeout(1500)
    return await page.evaluate(async () => {
      let changes = 0
      const everything = { subtree: true, childList: true, attributes: true, characterData: true }
      new MutationObserver((all) => (changes += all.length)).observe(document.querySelector('.mt-layer')!, everything)
      await new Promise((over) => setTimeout(over, 1000))
      return changes
    })
  } finally {
    await program.end()
  }
}

async function framesAfterLesson(planner: FullPlanner): Promise<number> {
  const folder = await folderWith(planner)
  const program = await startProgram(folder.path, {}, { newOwner: true })
  try {
    const welcome = await program.window('onboarding')
    // Counted from zero, these are the third and the sixth tab. Going on to the second of them
    // makes the lesson of the first leave.
    for (const tab of [2, 5]) await welcome.getByRole('tab').nth(tab).click()
    await welcome.waitForSelector('.ob-out', { state: 'detached' })
    return await welcome.evaluate(async () => {
      let asked = 0
      const ask = requestAnimationFrame
      // The real function is kept and still called, so a loop left behind goes on and is counted
      // at each turn: at 60 frames a second, about 60.
      globalThis.requestAnimationFrame = (work) => (asked++, ask(work))
      await new Promise((over) => setTimeout(over, 1000))
      return asked
    })
  } finally {
    await program.end()
    await folder.remove()
  }
}

const none = { goal: { most: 0 }, runs: 1 } as const
/**
 * Only the entries spread from this one also carry anyPlanner; the one about the planner's own
 * file does not.
 */
const once = { ...none, anyPlanner: true } as const

export default [
  {
    name: 'tours and welcome loaded at an ordinary start',
    unit: 'KB',
    ...once,
    measure: (planner) => inProgram(planner, kilobytesLoaded),
  },
  {
    name: 'tour: until the next bubble on the same page',
    runs: 1,
    goal: { growth: 1.1 },
    measure: (planner) => inProgram(planner, async (page) => (await stepOnward(page)).ms),
  },
  {
    name: 'tour: changes of the page under its bubbles',
    unit: 'count',
    ...once,
    // The steps are walked again in a program of their own, and here their times are dropped.
    measure: (planner) => inProgram(planner, async (page) => (await stepOnward(page)).changes),
  },
  {
    name: 'tour: writes of the own planner’s file',
    unit: 'count',
    ...none,
    measure: (planner) => inProgram(planner, (page, folder) => writesDuringTour(page, folder, planner.entry.id)),
  },
  { name: 'tour: changes in a second of a resting touch step', unit: 'count', ...once, measure: changesOfRestingStep },
  { name: 'welcome: frames asked by a lesson that has left', unit: 'count', ...once, measure: framesAfterLesson },
] satisfies Bench[]
