// A person who does not know what they want: presses, types, drags, undoes and turns by chance, the same way for the same seed.
import { setTimeout as sleep } from 'node:timers/promises'
import type { BrowserContext, Page } from 'playwright'
import { mulberry32 } from '../src/core/base/random.ts'
import type { Point, Rect } from '../src/core/base/rect.ts'
import type { TouchDevice } from './touch.ts'
import { habits } from './walk-habits.ts'
import { ownWord } from './walk-watch.ts'

/** A mouse, or fingers. */
export interface Pointer {
  press(page: Page, at: Point): Promise<void>
  /** Asks for the menu of what lies there. */
  hold(page: Page, at: Point): Promise<void>
  drag(page: Page, from: Point, to: Point): Promise<void>
  /** A stroke by what the person writes with. */
  draw(page: Page, from: Point, to: Point): Promise<void>
  /** Takes something along that comes off when it is held. */
  carry(page: Page, from: Point, to: Point): Promise<void>
  /** What only this pointer can do. */
  readonly more: readonly ((page: Page, at: Point, random: () => number) => Promise<unknown>)[]
}

export const mouse: Pointer = {
  press: (page, { x, y }) => page.mouse.click(x, y),
  hold: (page, { x, y }) => page.mouse.click(x, y, { button: 'right' }),
  drag: strokeByMouse,
  draw: strokeByMouse,
  carry: strokeByMouse,
  more: [
    (page, { x, y }) => page.mouse.dblclick(x, y),
    (page, { x, y }, random) => page.mouse.move(x, y).then(() => page.mouse.wheel(0, random() < 0.5 ? -120 : 120)),
  ],
}

async function strokeByMouse(page: Page, from: Point, to: Point): Promise<void> {
  await page.mouse.move(from.x, from.y)
  await page.mouse.down()
  await page.mouse.move(to.x, to.y, { steps: 6 })
  await page.mouse.up()
}

/** Once a stylus has drawn, fingers paint no more, nor do they mark tasks. */
export function fingers(device: TouchDevice, hasStylus = true): Pointer {
  const drawNearby: Pointer['more'][number] = (_, at, random) =>
    device.stylus(at, { x: at.x + 120 * (random() - 0.5), y: at.y + 60 })
  return {
    press: (_, at) => device.tap(at),
    async hold(page, at) {
      await device.down(at)
      await page.waitForTimeout(700)
      await device.up()
    },
    drag: (_, from, to) => device.drag(from, to),
    draw: (_, from, to) => (hasStylus ? device.stylus(from, to) : device.drag(from, to)),
    async carry(page, from, to) {
      await device.down(from)
      await page.waitForTimeout(350)
      await device.move([to])
      await device.up()
    },
    more: [
      (_, at, random) => (random() < 0.5 ? device.pinch(at, 60, 200) : device.pinch(at, 200, 60)),
      ...(hasStylus ? [drawNearby] : []),
      (_, at) => device.downBriefly(at).then(device.cancel),
      () => device.turn(),
    ],
  }
}

/**
 * What the windows throw or log as an error, and the failures that they only warn of. A part that cannot be drawn logs so. A face that
 * is late on a busy machine is shown once it is there.
 */
export function listenForErrors(context: BrowserContext): string[] {
  const errors: string[] = []
  context.on('weberror', (thrown) => errors.push(thrown.error().stack ?? String(thrown.error())))
  context.on('console', (message) => {
    const failed = message.type() === 'warning' && /^(?!\[handFont\]).*(failed|could not)/.test(message.text())
    // The browser says this of a window that closes before anybody has touched it; it closes all the same.
    if (message.text().startsWith("Blocked attempt to show a 'beforeunload'")) return
    if (message.type() === 'error' || failed) errors.push(message.text())
  })
  return errors
}

/** Controls that end the program, shut the person out or start it anew. */
const avoided = oneOfWords(
  '종료(?!일)|잠금|잠그|최소화|창 닫기|다시 시작|언어|English|한국어|기기 설정 따르기|동기화|로그인|튜토리얼|둘러보기|처음 안내',
  'Quit|Lock|Minimize|Close Window|Restart|Language|Follow the device|Sync|Sign In|Tutorial|Tour|Welcome Guide',
)
/** Controls that lead to a place of its own, such as the shelf, the list of all pages, the cover's editor or the settings. */
const doors = oneOfWords(
  '모아보기|책장|설정|표지|꾸미기|통계|가계부|속지|구성하기|인쇄|두 쪽|사진|스티커|메모지|반복|새 플래너',
  'All Pages|Shelf|Settings|Cover|Decor|Statistics|Ledger|Insert|Arrange|Print|Two-Page|Photo|Sticker|Memo Pad|Repeat|New Planner',
)
const STEPS_INSIDE = 10

function oneOfWords(...words: string[]): RegExp {
  return new RegExp(words.join('|'))
}

const texts = [
  '장보기',
  'tea ',
  '12,500',
  '9-10:30',
  'https://a.example/b',
  '🙂👨‍👩‍👧',
  ' ',
  '긴 글을 이어 쓴다 '.repeat(12),
  '한 줄\n두 줄',
]
// oxfmt-ignore
const keys = [
  'Enter', 'Enter', 'Tab', 'Shift+Tab', 'Backspace', 'Delete', 'Space', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight', 'Control+a',
  'Control+b', 'Control+n', 'Control+c', 'Control+x', 'Control+v', 'p', 'e', 'g', '1', '3',
]
const turns = ['BracketRight', 'BracketRight', 'BracketRight', 'BracketLeft', 'BracketLeft', 't', '0', '1', '2', '2']

interface WalkOptions {
  readonly seed: number
  readonly steps: number
  /** The planner's window. Others that open beside it are walked through as well. */
  readonly main: Page
  readonly pointer: Pointer
  /** The walk ends with the step after which this is no longer empty. */
  readonly errors: readonly string[]
  /** Done now and then beside the rest. */
  readonly change?: (page: Page, random: () => number) => Promise<string>
  /** Looks at what came of each act; `done` tells what it was. */
  readonly after?: (act: string, done: string) => Promise<void>
}

/** Answers what was done, to be shown with a failure. */
export async function walk({ seed, steps, main, pointer, errors, change, after }: WalkOptions): Promise<string[]> {
  const random = mulberry32(seed)
  const oneOf = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)]!
  const within = ({ x, y, width, height }: Rect) => ({ x: x + random() * width, y: y + random() * height })
  const done: string[] = []
  const say = (...words: unknown[]) => void (done[done.length - 1] += ` ${JSON.stringify(words)}`)
  const { press, ...everyDay } = habits({ pointer, random, say })

  const controls = async (page: Page) =>
    (await page.evaluate(controlsInReach)).filter(({ name }) => !avoided.test(name))

  async function control(page: Page): Promise<Point> {
    const all = await controls(page)
    const written = all.filter(({ onPaper }) => onPaper)
    // Its checks are about what is written.
    const found = after && written.length > 0 && random() < 0.5 ? written : all
    // Sixty cells of a timetable must not outweigh one button.
    const sort = oneOf([...new Set(found.map((each) => each.sort))])
    const chosen = oneOf(found.filter((each) => each.sort === sort))
    if (!chosen) return place(page)
    say(chosen.sort, chosen.name.slice(0, 30))
    return chosen.at
  }

  /** Any point of the window but one on a control that is avoided. */
  async function place(page: Page): Promise<Point> {
    const window = await page.evaluate(() => ({ x: 1, y: 1, width: innerWidth - 2, height: innerHeight - 2 }))
    const at = within(window)
    const name = await page.evaluate(({ x, y }) => {
      const control = document.elementFromPoint(x, y)?.closest('button, label, [role^="menuitem"], [role="radio"]')
      return `${control?.ariaLabel} ${control?.textContent}`
    }, at)
    say(Math.round(at.x), Math.round(at.y))
    return avoided.test(name) ? { x: 1, y: 1 } : at
  }

  async function key(page: Page, name: string): Promise<void> {
    const focused = await page.evaluate(() => {
      const control = document.activeElement?.closest('button, [role^="menuitem"], [role="radio"]')
      return `${control?.ariaLabel} ${control?.textContent}`
    })
    say(name)
    await page.keyboard.press(avoided.test(focused) ? 'Escape' : name)
  }

  /** What is typed beside every field is lost on the program, so the person mostly finds one first. */
  async function findField(page: Page): Promise<void> {
    const writes = () => page.locator(':is(input, textarea):focus:not([data-waiting-field="nobody"])').count()
    if (random() < 0.2 || (await writes())) return
    // The fields of panels and other windows.
    if (page !== main || random() < 0.2) return pointer.press(page, await control(page))
    for (let tries = 0; tries < 3 && !(await writes()); tries++) {
      await press(page, 'line')
      await sleep(100)
    }
  }

  async function write(page: Page): Promise<void> {
    await findField(page)
    const text = after && random() < 0.6 ? ownWord(done.length) : oneOf(texts)
    say(text.slice(0, 20))
    await page.keyboard.insertText(text)
  }

  /** The syllable is left half made. */
  async function compose(page: Page): Promise<void> {
    await findField(page)
    const input = await page.context().newCDPSession(page)
    for (const text of ['ㅎ', '하'])
      await input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
    await input.detach()
  }

  const turn = (page: Page) => key(page, `Control+${oneOf(turns)}`)

  /** How many steps the person still stays in the place that they have entered. */
  let inside = 0
  const entered = new Map<string, number>()
  const timesEntered = ({ name }: { name: string }) => entered.get(name) ?? 0

  /** Where they have been least. */
  async function enter(page: Page): Promise<void> {
    inside = STEPS_INSIDE
    if (random() < 0.1) return key(page, oneOf(['Control+p', 'Control+Comma']))
    const found = (await controls(page)).filter(({ name }) => doors.test(name))
    const least = Math.min(...found.map(timesEntered))
    const door = oneOf(found.filter((each) => timesEntered(each) === least))
    if (!door) return
    entered.set(door.name, least + 1)
    say(door.name.slice(0, 30))
    await pointer.press(page, door.at)
  }

  const acts: Record<string, [weight: number, act: (page: Page) => Promise<unknown>]> = {
    press: [30, async (page) => pointer.press(page, await control(page))],
    enter: [6, enter],
    pressAnywhere: [8, async (page) => pointer.press(page, await place(page))],
    menu: [7, async (page) => pointer.hold(page, await (random() < 0.6 ? control : place)(page))],
    drag: [10, async (page) => pointer.drag(page, await (random() < 0.5 ? control : place)(page), await place(page))],
    more: [5, async (page) => oneOf(pointer.more)(page, await place(page), random)],
    write: [14, write],
    compose: [2, compose],
    key: [9, (page) => key(page, oneOf(keys))],
    escape: [6, (page) => key(page, 'Escape')],
    undo: [6, (page) => key(page, oneOf(['Control+z', 'Control+z', 'Control+y']))],
    turn: [5, turn],
    change: [change ? 3 : 0, async (page) => say(await change!(page, random))],
    leaveAndTurn: [6, (page) => key(page, 'Escape').then(() => turn(page))],
    tick: [8, everyDay.tick],
    paint: [8, everyDay.paint],
    stick: [6, everyDay.stick],
    browse: [8, everyDay.browse],
  }
  const leaves = new Set(['escape', 'turn', 'leaveAndTurn'])
  const lots = Object.entries(acts).flatMap(([name, [weight]]) => Array<string>(weight).fill(name))

  /** A link opens a tab in which there is nothing to do. */
  const isOtherWindow = (page: Page) => page !== main && new URL(page.url()).origin === new URL(main.url()).origin

  for (let step = 0; step < steps && errors.length === 0; step++) {
    const others = main.context().pages().filter(isOtherWindow)
    const drawn = oneOf(lots)
    const name = inside-- > 0 && leaves.has(drawn) ? 'press' : inside === -1 ? 'escape' : drawn
    const isElsewhere = !(name in everyDay) && random() < (inside > 0 ? 0.6 : 0.2)
    const page = (isElsewhere && oneOf(others)) || main
    done.push(`${step} ${new URL(page.url()).searchParams.get('view') ?? ''} ${name}`)
    // Other windows may close at any time. A sheet that slides under the finger may bring the button that starts the program anew.
    const goOn = async (error: unknown) => {
      const startsAnew = String(error).includes('because of a navigation')
      if (startsAnew) await main.waitForLoadState()
      else if (page === main || !page.isClosed()) throw new Error(done.slice(-20).join('\n'), { cause: error })
    }
    await acts[name]![1](page).catch(goOn)
    if (new URL(main.url()).pathname !== '/') throw new Error(`Left for ${main.url()}\n${done.slice(-20).join('\n')}`)
    // Now and then the person looks at what came of it; mostly they are quicker than the program.
    await sleep(random() < 0.3 ? 300 : 20)
    await after?.(name, done.at(-1)!).catch(goOn)
  }
  return done
}

/** Runs in the page: what can be pressed, and is not covered at its middle. */
function controlsInReach() {
  const roles = ['button', 'radio', 'switch', 'checkbox', 'tab', 'option', 'slider', 'gridcell', 'img', 'group']
  const controls = `button, input, textarea, [tabindex], [role^="menuitem"], ${roles.map((role) => `[role="${role}"]`).join()}`
  const onPaper =
    '[data-free-row], [data-task-line], [data-task-mark], [data-page-date], [data-paper-pad], [data-cover-pad]'
  return [...document.querySelectorAll<HTMLElement>(`${controls}, ${onPaper}`)].flatMap((element) => {
    const { x, y, width, height } = element.getBoundingClientRect()
    const at = { x: x + width / 2, y: y + height / 2 }
    const top = width > 0 && height > 0 ? document.elementFromPoint(at.x, at.y) : null
    if (!top || !element.contains(top)) return []
    const pressed = top.closest('button, label, [role^="menuitem"]') ?? element
    const name = pressed.ariaLabel ?? pressed.getAttribute('title') ?? pressed.textContent
    // Rows of a menu are each a sort of their own: a menu that is open is there to be chosen from.
    const sort = element.closest('[role="menu"]')
      ? name
      : `${element.classList[0] ?? Object.keys(element.dataset)[0] ?? element.role}`
    return [{ at, sort, name, onPaper: element.closest('[data-page-pos]') !== null }]
  })
}
