// The planner that a tour is started from in tests: written in, with inserted pages, and ended some weeks ago.
import type { Page } from 'playwright'
import { randomUuid } from '../src/core/base/ids.ts'
import { addDays, dayStartIso, formatDayKey } from '../src/core/calendar/local-dates.ts'
import { layoutFromPlan } from '../src/core/page-plan/page-plan.ts'
import { defaultPagePlan, PLANNER_TEMPLATES } from '../src/core/page-plan/templates.ts'
import { bookToText, emptyPlannerData } from '../src/core/records/planner.ts'
import type { BookEntry } from '../src/core/records/types.ts'
import { makeSampleWeeks } from '../src/core/samples/sample-weeks.ts'

export function touredPlanner(): { entry: BookEntry; text: string; last: string } {
  const last = addDays(new Date(), -45)
  const start = dayStartIso(addDays(last, -60))
  const plan = { ...defaultPagePlan, inserts: PLANNER_TEMPLATES.work.plan.inserts }
  const { ext } = layoutFromPlan(plan, { ids: Array.from({ length: 16 }, randomUuid), now: start })
  return {
    entry: {
      id: '0F8FAD5B-D9CB-469F-A165-70867728950E',
      name: 'Autumn',
      start,
      end: dayStartIso(last),
      created: start,
      cover: 4,
    },
    text: bookToText(makeSampleWeeks(last, { ...emptyPlannerData(), ext })),
    last: formatDayKey(last),
  }
}

/** The keys of the positions of the pages that lie open. */
export async function shownPage(page: Page): Promise<string> {
  const open = page.locator(':is([data-page], .tb-page.live) [data-page-pos]')
  await open.first().waitFor()
  return open.evaluateAll((pages) => pages.map((each) => each.getAttribute('data-page-pos')).join(' '))
}

export async function turnBackToInsert(page: Page): Promise<string> {
  for (;;) {
    const at = await shownPage(page)
    if (/:-?\d( |$)/.test(at)) return at
    await page.keyboard.press('ArrowLeft')
    while ((await shownPage(page)) === at || (await page.locator('.tb-openbook.turning').count()))
      await page.waitForTimeout(50)
  }
}

/** The bubble that is being shown, once it has glided to its place, and the holes of its curtain. */
export async function shownStep(page: Page, id: string) {
  const bubble = await page.waitForSelector(`.tour-shown:not([inert]) [data-tour-step="${id}"]`)
  // Nobody reads a step in less time than a double press takes, whose second one counts for nothing.
  await page.waitForTimeout(600)
  return bubble.evaluate(async (element) => {
    const moving = () =>
      document.getAnimations().filter((one) => one instanceof CSSTransition && one.playState === 'running')
    do await Promise.allSettled([...moving().map(({ finished }) => finished), new Promise(requestAnimationFrame)])
    while (moving().length)
    const boxOf = (of: Element) => of.getBoundingClientRect().toJSON() as DOMRect
    const { left, top, right, bottom } = boxOf(element)
    const buttons = [...element.querySelectorAll('button')].map(boxOf)
    return {
      whole:
        left >= 0 &&
        top >= 0 &&
        right <= innerWidth &&
        bottom <= innerHeight &&
        buttons.every((box) => box.right <= right && box.bottom <= bottom),
      holes: [...document.querySelectorAll('.tour-rim')].map(boxOf),
    }
  })
}

/** Whether something that the selector finds on the open page has its middle in one of the holes. */
export const liesInHole = (page: Page, selector: string, holes: readonly DOMRect[]): Promise<boolean> =>
  page.locator(selector).evaluateAll(
    (elements, holes) =>
      elements.some((element) => {
        const { x, y, width, height } = element.getBoundingClientRect()
        const [middleX, middleY] = [x + width / 2, y + height / 2]
        return (
          width > 0 &&
          holes.some(
            ({ left, right, top, bottom }) => left < middleX && middleX < right && top < middleY && middleY < bottom,
          )
        )
      }),
    holes,
  )
