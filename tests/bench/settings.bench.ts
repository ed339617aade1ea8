// The settings window beside a full planner: what opening it costs, and that it does not slow down writing.
import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright'
import { bookToText } from '../../src/core/records/planner.ts'
import { type RunningProgram, startProgram } from '../program.ts'
import { type Bench, figuresOf } from './bench.ts'
import { type FullPlanner, withSameDaysNow } from './full-planner.ts'
import { folderWith } from './planner-folder.ts'

/**
 * Sorts a copy and takes the middle figure; of an even number it takes the upper of the two middle
 * ones.
 */
const median = (figures: readonly number[]) => figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)]!

/**
 * The rounds run strictly one after another and are numbered from 0, which lets a caller alternate
 * between two actions.
 */
async function repeated(times: number, measure: (round: number) => Promise<number>): Promise<number> {
  const figures: number[] = []
  for (let round = 0; round < times; round++) figures.push(await measure(round))
  return median(figures)
}

/** Both windows read the same clock. */
const clock = (window: Page) => window.evaluate(() => performance.timeOrigin + performance.now())

async function openSettings(program: RunningProgram, planner: Page): Promise<{ settings: Page; took: number }> {
  // Read before the key is pressed, so the time includes making the window and filling its first
  // pane.
  const start = await clock(planner)
  await planner.keyboard.press('Control+,')
  const settings = await program.window('settings')
  await settings.waitForSelector('.st-pane[data-pane] section')
  return { settings, took: (await clock(settings)) - start }
}

async function closeSettings(settings: Page): Promise<void> {
  // Waiting starts before the key is pressed; otherwise a quick close could go by unnoticed.
  const closed = settings.waitForEvent('close')
  // The window is gone before it can answer.
  await settings.keyboard.press('Control+w').catch(() => {})
  await closed
  await sleep(300)
}

/** From a key to the end of what it sets off in the planner's window. */
async function keystroke(planner: Page): Promise<number> {
  await planner.click('[data-share-comment] > div')
  const figure = await repeated(61, async (round) => {
    await planner.evaluate(() => {
      // Set up before the key is pressed. The time starts at the keydown and ends when a message,
      // sent at the input event, arrives.
      const took = new Promise<number>((done) => {
        const begin = () => {
          const start = performance.now()
          const end = () => {
            // A message arrives as a task of its own, so the handlers of the input event and their
            // microtasks have finished by then.
            const { port1, port2 } = new MessageChannel()
            port1.addEventListener('message', () => done(performance.now() - start))
            // A port with a listener added this way delivers nothing until it is started.
            port1.start()
            port2.postMessage(null)
          }
          addEventListener('input', end, { once: true })
        }
        // Caught on its way down from the window, so the time is running before handlers on the
        // field itself see the key.
        addEventListener('keydown', begin, { capture: true, once: true })
      })
      // Kept on the window and not returned: evaluate would wait for a returned promise, and the
      // key that settles it would never be pressed.
      Object.assign(window, { took })
    })
    await planner.keyboard.press(round % 2 ? 'Backspace' : 'x')
    await sleep(40)
    // This second call does wait for the promise, and so gives the time of this round's key.
    return planner.evaluate(() => (window as unknown as { took: Promise<number> }).took)
  })
  await planner.keyboard.press('Escape')
  await sleep(1500)
  return figure
}

async function changeHand(planner: Page, settings: Page, round: number): Promise<number> {
  // Deliberately not awaited yet: the observer has to be in place before the click, and the pause
  // below gives it time for that.
  const redrawn = planner.evaluate(
    () =>
      new Promise<number>((done) => {
        // The first changed attribute is enough. The timeout set within the frame callback then
        // runs after that frame's callbacks, so the work of redrawing is part of the time.
        const watch = new MutationObserver(() => {
          watch.disconnect()
          requestAnimationFrame(() => setTimeout(() => done(performance.timeOrigin + performance.now())))
        })
        watch.observe(document.querySelector('[data-page-kind]')!, { attributes: true, subtree: true })
      }),
  )
  await sleep(300)
  // Counted from 0, even rounds click the third card and odd ones the second, so every round
  // changes something. Clicking the chosen card again might change nothing, and the observer would
  // wait for ever.
  const start = await settings
    .getByRole('radio')
    // The one after the hand in use, then back.
    .nth(2 - (round % 2))
    .evaluate((card: HTMLElement) => {
      // Read in the window right before the click, which keeps the way from the test to the
      // browser out of the figure.
      const now = performance.timeOrigin + performance.now()
      card.click()
      return now
    })
  const figure = (await redrawn) - start
  await sleep(500)
  return figure
}

async function walk(full: FullPlanner) {
  const folder = await folderWith({ entry: full.entry, text: bookToText(withSameDaysNow(full.data)) })
  const program = await startProgram(folder.path, { QUILLMOOR_LANG: 'ko' })
  try {
    const planner = await program.window('main')
    await planner.waitForSelector('[data-page-kind]')
    await sleep(1500)
    // The first keys are the slowest.
    await keystroke(planner)
    // One half of the comparison. The other is taken after the settings have closed, so a slow
    // drift of the machine weighs on both sides: 4.0 and 4.4 ms make 4.2, and 4.5 ms beside the
    // settings then gives 1.07.
    const before = await keystroke(planner)
    const { settings } = await openSettings(program, planner)
    // Has to be read before another pane is opened. The lookbehind lets the pane of the books
    // pass, while any other name with "-pane-" counts.
    const foreign = await settings.evaluate(
      () =>
        performance.getEntriesByType('resource').filter(({ name }) => /notices|libraries|(?<!books)-pane-/.test(name))
          .length,
    )
    // Gives the new pane time to come to rest, so that its own building is not taken for changes
    // caused by writing.
    await sleep(1000)
    // The list stays in the page and keeps growing behind the handle; its length is read only
    // after the keys have been typed.
    const changes = await settings.evaluateHandle(() => {
      const seen: MutationRecord[] = []
      const options = { attributes: true, childList: true, characterData: true, subtree: true }
      new MutationObserver((records) => seen.push(...records)).observe(document.querySelector('.st-pane')!, options)
      return seen
    })
    const beside = await keystroke(planner)
    const paneChanges = await changes.evaluate((seen) => seen.length)
    await closeSettings(settings)
    const alone = (before + (await keystroke(planner))) / 2
    const opening = await repeated(7, async () => {
      const opened = await openSettings(program, planner)
      await closeSettings(opened.settings)
      return opened.took
    })
    // This window stays open for all the rounds below, so the cost of opening it is not part of
    // them.
    const last = (await openSettings(program, planner)).settings
    await last.getByRole('button', { name: '글씨체', exact: true }).click()
    const hand = await repeated(11, (round) => changeHand(planner, last, round))
    return { opening, foreign, typing: beside / alone, paneChanges, hand }
  } finally {
    await program.end()
    await folder.remove()
  }
}

const figure = figuresOf(walk)

/**
 * No row here sets anyPlanner, so the runner measures each with planners of 1, 3 and 10 years.
 */
export default [
  { name: 'open the settings', goal: { growth: 1.15 }, ...figure('opening') },
  { name: 'other panes and licences loaded with the first', unit: 'count', goal: { most: 0 }, ...figure('foreign') },
  { name: 'a keystroke with the settings open ÷ closed', unit: '×', goal: { most: 1.1 }, ...figure('typing') },
  { name: 'changes in the pane while writing', unit: 'count', goal: { most: 0 }, ...figure('paneChanges') },
  { name: 'choose another hand until the page is redrawn', goal: { growth: 1.15 }, ...figure('hand') },
] satisfies Bench[]
