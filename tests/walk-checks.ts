// What holds after each step of a walk, whatever was pressed: a press changes the day that it names, what is shown of a day is stored for
// it, no word goes by a step that is not meant to remove one, Ctrl+Z takes back one step and nothing else, and "today" opens today.
import type { JSHandle, Page } from 'playwright'
import { shownDayFor } from '../src/core/page-plan/hidden-days.ts'
import type { PlannerStore } from '../src/store/planner-store.ts'
import { misdrawn } from './walk-drawn.ts'
import { startWatch } from './walk-watch.ts'

/**
 * The planner's window hands its store to the parts that load later, and so to the walk. It may just be starting anew; nothing else ends
 * this script when the store does not come.
 */
const findStore = `(async () => {
  for (let tries = 0; tries < 600; tries++, await new Promise((next) => setTimeout(next, 100)))
    for (const { name } of performance.getEntriesByType('resource'))
      if (/-(shared|windows)-[^/]*\\.js$/.test(name))
        for (const part of Object.values(await import(name))) if (part?.subscribeLocalEdits) return part
  throw new Error('No file of the planner window hands over its store')
})()`

/** Whoever types over picked words, or presses Delete, takes them away. */
const replacing = new Set(['write', 'compose', 'key', 'more'])
const removing = /되돌|Undo|지우|지움|떼기|없애|비우|오려|잘라|바꾸|Delete|Remove|Clear|Cut|Erase|Change/i
/** What a person takes for one thing done. */
const ONE_STEP = new Set(['press', 'pressAnywhere', 'drag', 'write', 'tick', 'paint', 'stick'])
const toTasks = /^할 일로 바꾸기$|^Turn Into Tasks?$/i
/** These change the tasks that already stand on later days. */
const toLaterDays = /^반복 (고치기|멈추기)$|^(Edit Repeat|Stop Repeating)$/i
/** Whether a repeat is changed with one of its tasks is asked after the typing, and goes back together with it. */
const answersTyping = /^반복 고치기$|^Edit Repeat$/i
const STEPS_TO_TODAY = 25

/** Answers what to do after each step. What does not hold joins the errors. */
export function checksAfterSteps(page: Page, errors: string[], random: () => number) {
  let steps = 0

  async function standWatch(): Promise<void> {
    if (await page.evaluate(() => 'walkWatch' in window)) return
    const planner = (await page.evaluateHandle(findStore)) as JSHandle<PlannerStore>
    const walkWatch = await page.evaluateHandle(startWatch, planner)
    await page.evaluate((watch) => void Object.assign(window, { walkWatch: watch }), walkWatch)
  }

  return async (act: string, done: string): Promise<void> => {
    await standWatch()
    const { isOther, pressed, editedDays, ...seen } = await outcome(page)
    const by = `by "${seen.undoLabel}"`
    errors.push(...seen.amiss)
    const isUndoing = act === 'undo' || seen.hasUndone
    if (!isOther && !isUndoing) errors.push(...seen.stuckAmiss)
    if (seen.lost.length > 0 && !isUndoing && !replacing.has(act) && !removing.test(`${done} ${seen.undoLabel}`))
      errors.push(`${seen.lost.join()} lost ${by}`)
    // A press in another window is none on a day.
    const isHere = /^\d+  /.test(done)
    // The lines of a pad that belongs to no single day become tasks of today.
    const meant = toTasks.test(seen.undoLabel ?? '') ? [...pressed, seen.today] : pressed
    const isDated = isHere && !toLaterDays.test(seen.undoLabel ?? '')
    if (!isOther && isDated && !isUndoing && pressed.at(-3) && editedDays.length > 0)
      if (!editedDays.some((day) => meant.includes(day)))
        errors.push(`${pressed.join()} pressed, ${editedDays.join()} changed ${by}`)

    if (act === 'press' && !seen.isCovered) errors.push(...(await openedAmiss(page)))

    // Whoever looks for a line to write on may have painted a cell before, or made a pad with a button.
    const isTwoThings = done.split('["line"').length > 2 || done.includes(' write ["qm-ui"')
    const isOneThing = ONE_STEP.has(act) && !seen.hasUndone && !isTwoThings && !answersTyping.test(seen.undoLabel ?? '')
    const isOneStep = isOneThing && seen.changes.length > 0 && seen.canUndo
    if (isOneStep && !seen.wasWriting && !seen.isCovered && random() < 0.5) {
      if (seen.isWriting) await page.keyboard.press('Escape')
      // A line that was only begun is gone by now, and with it all that there was to take back.
      const { changes: standing, canUndo } = seen.isWriting ? await outcome(page) : seen
      if (standing.length > 0 && canUndo) {
        await page.keyboard.press('Control+z')
        const { changes } = await outcome(page)
        if (changes.length > 0) errors.push(`Ctrl+Z has left ${changes.join(', ')} ${by}`)
      }
    }
    // Nothing is written on the pages while something lies over them.
    if (seen.isCovered && random() < 0.5) await page.keyboard.press('Escape')
    if (++steps % STEPS_TO_TODAY === 0 && errors.length === 0) await openToday(page, errors)
    await page.evaluate(() => walkWatch.next())
  }
}

/** What has come of a step, once nothing more comes. A page that still turns shows the words of the one before. */
async function outcome(page: Page) {
  // A field that is left tidies its text by a timer. On a busy machine that would come with the next step, and pass for what it did.
  await page.evaluate(() => new Promise((next) => setTimeout(next)))
  const look = async () => {
    const seen = await page.evaluate(() => walkWatch.look())
    return { ...seen, amiss: [...seen.amiss, ...(await misdrawn(page))] }
  }
  let seen = await look()
  for (let tries = 0; tries < 100 && (seen.changes.length > 0 || seen.amiss.length > 0); tries++) {
    const before = JSON.stringify(seen)
    await page.waitForTimeout(200)
    seen = await look()
    if (seen.amiss.length === 0 && JSON.stringify(seen) === before) break
  }
  return seen
}

/** A press on a day of a week or month that opens a day opens that one. */
async function openedAmiss(page: Page): Promise<string[]> {
  for (let tries = 0; tries < 5; tries++) {
    const { pressed, days } = await page.evaluate(() => walkWatch.opened())
    if (!pressed) return []
    if (days.length > 0) {
      const { data, book } = await page.evaluate(() => walkWatch.place())
      return book && !days.includes(shownDayFor(data, book, pressed))
        ? [`${pressed} pressed, ${days.join()} opened`]
        : []
    }
    await page.waitForTimeout(100)
  }
  return []
}

async function openToday(page: Page, errors: string[]): Promise<void> {
  let seen = ''
  // An input method ends its syllable when such a key comes. The walk has none, and a syllable that is half made keeps the keys.
  const syllable = await page.evaluate(() => walkWatch.syllable())
  if (syllable) await page.keyboard.insertText(syllable)
  for (let tries = 0; tries < 60; tries++) {
    // The planner's arrangement asks before it closes. On a busy machine that comes only after a while.
    const unsaved = page.getByRole('button', { name: /^(저장하지 않기|Don’t Save)$/ })
    if (await unsaved.count()) await unsaved.press('Enter', { timeout: 5000 }).catch(() => {})
    else await page.keyboard.press('Escape')
    await page.keyboard.press('Control+t')
    await page.waitForTimeout(Math.min(500, 100 * (tries + 1)))
    const { data, book, today, days } = await page.evaluate(() => walkWatch.place())
    const day = book && shownDayFor(data, book, today)
    if (!day || days.includes(day)) return
    seen = `${[...new Set(days)].join()} instead of ${day}`
  }
  errors.push(`"Today" shows ${seen}`)
}
