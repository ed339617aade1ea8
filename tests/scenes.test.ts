// Menus, cards and settings in small windows, with the longest names that people may give: what does not fit ends in "…", and no words
// lie on others. Whoever hears the program is told what each thing is, and whoever presses everything twice gets no more than with one
// press. EVERY_SCENE=settings looks at every scene of that name, in its own size.
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findBrowser } from '../scripts/browser.mjs'
import type { ListedScene } from '../src/core/snap/scenes.ts'
import { pressedTwice } from './pressed-twice.ts'
import { typeAtOnce } from './quick-hands.ts'
import { serveViews } from './serve-views.ts'
import { strayWords } from './stray-words.ts'

type Place = readonly [name: string, file: string, width: number, height: number]

const places: readonly Place[] = [
  ['settings_books_long', 'settings-scenes.tsx', 680, 1700],
  ['settings_pens_long', 'settings-scenes.tsx', 680, 1700],
  ['settings_dday_long', 'settings-scenes.tsx', 680, 1700],
  ['settings_repeat_long', 'settings-scenes.tsx', 680, 1700],
  ['planner_editor_small', 'settings-scenes.tsx', 680, 460],
  ['shelf_small', 'shelf-scenes.tsx', 358, 560],
  ['dday_full', 'dday-scenes.tsx', 358, 560],
  ['tasks_menu', 'task-scenes.tsx', 358, 560],
  ['tasks_move', 'task-scenes.tsx', 358, 560],
  ['date_menu_add', 'page-tool-scenes.tsx', 358, 560],
  ['bookmarks_list_small', 'page-tool-scenes.tsx', 358, 560],
  ['pads_drawer_small', 'pad-scenes.tsx', 358, 560],
  ['phone_small', 'phone-scenes.tsx', 320, 568],
  ['touch_shelf_small', 'touch-shelf-scenes.tsx', 320, 568],
]

/** These lie over others; of a row that can be drawn aside, the buttons lie below. */
const apart = '[role=dialog], [role=menu], .qm-float, .qm-swipe-actions'
/** What is written on a page is held against its fields by a test of its own. A hint shows further sentences only where they fit whole. */
const without = '.qm-page-layer, .pad-bar-hint > span + span'

let views: Awaited<ReturnType<typeof serveViews>>
let browser: Browser
/** Those without a page, each with a cache and a window of its own. As a second page opens there, the window moves under the first. */
const idle: BrowserContext[] = []

beforeAll(async () => {
  views = await serveViews()
  browser = await chromium.launch({ executablePath: findBrowser() ?? undefined })
})
afterAll(async () => {
  await browser.close()
  views.end()
})

async function newContext(): Promise<BrowserContext> {
  const context = await browser.newContext()
  await context.addInitScript(() => {
    for (const event of ['snap.list', 'snap.ready'])
      addEventListener(event, ({ detail }: CustomEventInit) => Object.assign(globalThis, { [event]: detail }))
  })
  return context
}

/** Opens the view of scenes, and answers with what it tells about itself. */
async function openScenes(width: number, height: number, query: Readonly<Record<string, string>>, event: string) {
  const context = idle.pop() ?? (await newContext())
  const page = await context.newPage()
  page.once('close', () => idle.push(context))
  page.setDefaultTimeout(120_000)
  await page.setViewportSize({ width, height })
  const search = new URLSearchParams({ view: 'snap', weekStart: 'monday', ...query })
  await page.goto(`${views.origin}/?${search}`)
  const told = await page.waitForFunction((name) => (globalThis as Record<string, unknown>)[name], event)
  return { page, told: await told.jsonValue() }
}

async function placesNamed(pattern: string): Promise<Place[]> {
  const { page, told } = await openScenes(640, 480, {}, 'snap.list')
  await page.close()
  const wanted = (told as ListedScene[]).filter(({ name, lang }) => !lang && new RegExp(pattern).test(name))
  return wanted.map(({ name, file, width, height }) => [name, file.slice(2), width, height])
}

async function faultsAt([name, file, width, height]: Place, lang: string): Promise<string[]> {
  const query = { shot: name, file: `./${file}`, lang, words: 'long' }
  const { page } = await openScenes(width, height, query, 'snap.ready')
  const faults = await page.evaluate(strayWords, { apart, without })
  await page.close()
  return faults.map((fault) => `${name} ${lang}: ${fault}`)
}

const { EVERY_SCENE } = process.env
/** All scenes take long. */
const timeout = EVERY_SCENE ? 3_600_000 : 900_000

/** Three at a time. */
async function faultsOfAll(places: readonly Place[], look: (place: Place) => Promise<string[]>): Promise<string[]> {
  const waiting = [...places]
  const faults: string[] = []
  const lookAtNext = async (): Promise<void> => {
    const place = waiting.shift()
    if (!place) return
    faults.push(...(await look(place)))
    return lookAtNext()
  }
  await Promise.all([lookAtNext(), lookAtNext(), lookAtNext()])
  return faults
}

test.each(['ko', 'en'])('in %s no words go astray beside the paper', { timeout }, async (lang) => {
  const shown = EVERY_SCENE ? await placesNamed(EVERY_SCENE) : places
  expect(await faultsOfAll(shown, (place) => faultsAt(place, lang))).toEqual([])
})

/** Names and roles, and what the keys reach without its being there. */
const HEARD = [
  'aria-command-name',
  'aria-dialog-name',
  'aria-hidden-focus',
  'aria-input-field-name',
  'aria-roles',
  'aria-toggle-field-name',
  'button-name',
  'image-alt',
  'label',
  'link-name',
  'nested-interactive',
  'role-img-alt',
  'select-name',
]
/** Pictures, most of them slow to draw: what can be pressed there has scenes of its own. */
const PICTURES = /^(art|book|book3d|demo|picture|tilt|turn)-/

interface Axe {
  run(options: { runOnly: readonly string[] }): Promise<{
    violations: readonly { id: string; nodes: readonly { html: string }[] }[]
  }>
}

async function unheardAt([name, file, width, height]: Place): Promise<string[]> {
  const { page } = await openScenes(width, height, { shot: name, file: `./${file}`, lang: 'en' }, 'snap.ready')
  await page.addScriptTag({ path: 'node_modules/axe-core/axe.min.js' })
  const { violations } = await page.evaluate(
    (rules) => (globalThis as unknown as { axe: Axe }).axe.run({ runOnly: rules }),
    HEARD,
  )
  await page.close()
  return violations.flatMap(({ id, nodes }) => nodes.map(({ html }) => `${name}: ${id}: ${html}`))
}

test('whoever hears a scene is told what each thing on it is', { timeout }, async () => {
  const all = await placesNamed(EVERY_SCENE ?? '')
  const area = ([, , width, height]: Place) => width * height
  // The smallest of each file is drawn soonest.
  const smallest = new Map(all.toSorted((a, b) => area(b) - area(a)).map((place) => [place[1], place]))
  const shown = EVERY_SCENE ? all : [...smallest.values()].filter(([, file]) => !PICTURES.test(file))
  expect(await faultsOfAll(shown, unheardAt)).toEqual([])
})

test('a second press does no more than the first, and what it opens closes with its page', { timeout }, async () => {
  const known = new Set<string>()
  const faultsOf = async ([name, file, width, height]: Place) => {
    const { page } = await openScenes(width, height, { shot: name, file: `./${file}`, lang: 'en' }, 'snap.ready')
    const faults = await pressedTwice(page, known)
    await page.close()
    return faults.map((fault) => `${name}: ${fault}`)
  }
  const isUsual = ([name]: Place) => !name.endsWith('_long')
  const shown = EVERY_SCENE ? await placesNamed(EVERY_SCENE) : places.filter(isUsual)
  expect(await faultsOfAll(shown, faultsOf)).toEqual([])
})

/** All that asks for something. */
const QUESTIONS = '_(ask|consent|delete|dialog|discard|edit|join|move|question|reminder|request|rules|stop|swap)$'

/** What the keys of a sentence reach beyond its first letter while a button has the focus. */
async function reachedByWords(page: Page): Promise<string[]> {
  const reached = await page.evaluateHandle(() => {
    const keys: string[] = []
    for (const type of ['keydown', 'click'] as const)
      document.addEventListener(type, (event) => keys.push('key' in event ? event.key : type), true)
    const panel = [...document.querySelectorAll('[role$="dialog"]')].at(-1) ?? document.body
    ;[...panel.querySelectorAll<HTMLElement>('button:enabled')].at(-1)!.focus()
    return keys
  })
  await typeAtOnce(page, 'no way\n')
  return (await reached.jsonValue()).slice(1)
}

/** What the keys that edit make of a field beneath a question, which was written in last. */
async function editedBeneath(page: Page): Promise<string[]> {
  // Some are parts of a page.
  if (!(await page.locator('[role$="dialog"]').count())) return []
  const field = await page.evaluateHandle(() => {
    const beneath = document.createElement('textarea')
    document.body.prepend(beneath)
    // As if the question had come only after the words: others would close it.
    beneath.toggleAttribute('data-typed-ahead')
    beneath.focus()
    return beneath
  })
  await page.keyboard.type('written')
  await field.evaluate((beneath) => {
    beneath.toggleAttribute('data-typed-ahead')
    const panel = [...document.querySelectorAll('[role$="dialog"]')].at(-1) ?? document.body
    ;[...panel.querySelectorAll<HTMLElement>('button:enabled')].at(-1)!.focus()
  })
  const keys = ['Control+z', 'Control+Shift+Z', 'Control+y', 'Control+z', 'Tab', 'Backspace', 'ArrowUp', 'k']
  for (const key of keys) await page.keyboard.press(key)
  const left = await field.evaluate((beneath) => `${beneath.value}${beneath === document.activeElement ? '|' : ''}`)
  return left === 'written' ? [] : [`"${left}" beneath it`]
}

test(
  'words that are typed on over a question press nothing, and no key edits what lies beneath',
  { timeout },
  async () => {
    const faultsOf = async ([name, file, width, height]: Place) => {
      const { page } = await openScenes(width, height, { shot: name, file: `./${file}`, lang: 'en' }, 'snap.ready')
      const faults = [...(await reachedByWords(page)), ...(await editedBeneath(page))]
      await page.close()
      return faults.map((fault) => `${name}: ${fault}`)
    }
    expect(await faultsOfAll(await placesNamed(EVERY_SCENE ?? QUESTIONS), faultsOf)).toEqual([])
  },
)
