// What people do in a planner every day, and a press by chance seldom does: tick, paint, stick something on the paper, write on a line.
import type { Page } from 'playwright'
import type { Point } from '../src/core/base/rect.ts'
import type { Pointer } from './walk.ts'

const places = {
  paper: '[data-page-pos]',
  line: '[data-free-row], [data-task-line], [data-hand-field], [data-ruled-field], [data-week-day], [data-month-press]',
  mark: '[data-task-mark], [data-wdia-wx], [data-wdia-mood], [data-wdia-star]',
  hours: '[data-timetable]',
  drawer: '[data-decorate], [data-tour="tools.decorate"], .ph-tool-chip',
  inDrawer: '[data-drawer-item], [data-dec-look], [data-dec-sticker]',
  /** A phone shows all of a page first, and what is pressed there comes nearer. */
  nearer: '[data-tap]',
}

interface Hands {
  readonly pointer: Pointer
  readonly random: () => number
  readonly say: (...words: unknown[]) => void
}

export function habits({ pointer, random, say }: Hands) {
  const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!

  type Place = keyof typeof places

  async function find(page: Page, kind: Place): Promise<Point | null> {
    const at = oneOf(await page.evaluate(inSight, { what: places[kind], across: random(), down: random() })) ?? null
    say(kind, at && `${Math.round(at.x)},${Math.round(at.y)}`)
    return at
  }

  /** Where there is none, the person may go to a page that has one. */
  async function act(page: Page, kind: Place, go: (at: Point) => Promise<void>): Promise<void> {
    const at = await find(page, kind)
    if (at) return go(at)
    const nearer = await find(page, 'nearer')
    if (nearer) return pointer.press(page, nearer)
    if (random() < 0.3) for (const key of ['Escape', 'Control+2']) await page.keyboard.press(key)
  }

  const press = (page: Page, kind: Place) => act(page, kind, (at) => pointer.press(page, at))

  return {
    press,
    tick: (page: Page) => act(page, 'mark', (at) => pointer.draw(page, at, at)),
    /** Along the hours, or across a few. */
    paint: (page: Page) =>
      act(page, 'hours', (from) => {
        const [across, down] = random() < 0.5 ? [100, 0] : [20, 120]
        return pointer.draw(page, from, { x: from.x + across * (random() - 0.5), y: from.y + down * random() })
      }),
    async stick(page: Page): Promise<void> {
      let item = await find(page, 'inDrawer')
      if (!item) {
        await press(page, 'drawer')
        await page.waitForSelector(places.inDrawer, { timeout: 3000 }).catch(() => {})
        item = await find(page, 'inDrawer')
      }
      if (!item) return
      const paper = await find(page, 'paper')
      if (paper) await pointer.carry(page, item, paper)
    },
    /** Weeks are where the settings meet. */
    async browse(page: Page): Promise<void> {
      const to = oneOf(['1', '1', '1', '0', 'BracketLeft', 'BracketRight'])
      say(to)
      for (const key of ['Escape', `Control+${to}`]) await page.keyboard.press(key)
    },
  }
}

/** Runs in the page: a point on each part in the window of what lies open. Where a drawer lies over that point, a press would go there. */
function inSight({ what, across, down }: { what: string; across: number; down: number }): Point[] {
  return [...document.querySelectorAll(what)].flatMap((element) => {
    if (element.closest('[inert]')) return []
    const { left, top, right, bottom } = element.getBoundingClientRect()
    const [x, y] = [Math.max(left, 0), Math.max(top, 0)]
    const [width, height] = [Math.min(right, innerWidth) - x, Math.min(bottom, innerHeight) - y]
    if (width < 2 || height < 2) return []
    const at = { x: x + across * width, y: y + down * height }
    const lies = document.elementFromPoint(at.x, at.y)
    return lies && element.closest('[data-page-pos]') === lies.closest('[data-page-pos]') ? [at] : []
  })
}
