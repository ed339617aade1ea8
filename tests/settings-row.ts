// Opens the program on a device, and in it a planner, that both have the settings of a row.
import type { Page } from 'playwright'
import { toIsoSeconds } from '../src/core/calendar/local-dates.ts'
import { LAYOUT, WEEKEND } from '../src/core/page-plan/rules.ts'
import { bookToText } from '../src/core/records/planner.ts'
import type { ExtBag } from '../src/core/records/types.ts'
import { everyKindPlanner } from './every-kind.ts'
import type { Row } from './settings-table.ts'
import { givePlanner } from './touch-planner.ts'
import type { serveProgram } from './touch.ts'
import { fingers, mouse } from './walk.ts'

type Program = Awaited<ReturnType<typeof serveProgram>>

/** Where and when the planner is used, and its first and last day. In Santiago the clocks change at midnight: that day has none. */
const spans = {
  goesOn: { zone: 'Asia/Seoul', now: '2026-03-11T10:00+09:00', start: '2026-02-09T00:00+09:00', end: null },
  beginsMidweek: {
    zone: 'Asia/Seoul',
    now: '2026-03-12T10:00+09:00',
    start: '2026-03-11T00:00+09:00',
    end: '2026-06-30T00:00+09:00',
  },
  endsMidweek: {
    zone: 'Asia/Seoul',
    now: '2026-03-11T10:00+09:00',
    start: '2026-01-01T00:00+09:00',
    end: '2026-03-12T00:00+09:00',
  },
  beginsOnLeapDay: {
    zone: 'Asia/Seoul',
    now: '2028-02-29T23:30+09:00',
    start: '2028-02-29T00:00+09:00',
    end: '2029-02-28T00:00+09:00',
  },
  clocksChange: { zone: 'America/Santiago', now: '2026-09-06T10:00-03:00', start: '2026-09-06T01:00-03:00', end: null },
} satisfies Record<Row['span'], { zone: string; now: string; start: string; end: string | null }>

/** A planner with every kind of record, arranged as the row says. */
function plannerFor({ span, daily, weekly, hand, off }: Row) {
  const { now, start, end } = spans[span]
  const { entry, data } = everyKindPlanner(now.slice(0, 10))
  const t = stampOf(start)
  const { end: _, ...book } = { ...entry, start: t, created: t }
  const { skip, ...ext } = data.ext
  const layout = {
    ...ext[LAYOUT],
    ...(daily !== 'daily' && { base: { k: daily, place: { every: 'day', at: 'base' }, on: true, o: 0, t } }),
    ...(off === 'a weekday' && { [WEEKEND]: { hide: [7] } }),
  }
  const chosen: ExtBag = { [LAYOUT]: layout, looks: { pages: { w: weekly } }, paper: { font: { hf: hand, t } } }
  return {
    entry: end ? { ...book, end: stampOf(end) } : book,
    text: bookToText({ ...data, ext: { ...ext, ...(off === 'a skipped day' && { skip }), ...chosen } as ExtBag }),
  }
}

const stampOf = (time: string) => toIsoSeconds(new Date(time))

/** Runs in each page before its scripts. */
function setDevice({ later, stored }: { later: number; stored: Record<string, string> }): void {
  const given = Date
  window.Date = new Proxy(given, {
    construct: (_, time, made) => Reflect.construct(given, time.length ? time : [given.now() + later], made),
    get: (from, name) => (name === 'now' ? () => given.now() + later : Reflect.get(from, name)),
  })
  if (location.protocol.startsWith('http'))
    for (const [name, value] of Object.entries(stored)) localStorage[name] ??= value
}

/** A browser on a desk, or a device for fingers, with the settings of the row. */
export async function openRow(program: Program, row: Row) {
  const { form, lang, scale, weekStart, firstHour, pages, span, reducedMotion, slower } = row
  const touch =
    form === 'desktop' ? null : await program.open(form === 'lyingPhone' ? 'phone' : form, { lang, pixelRatio: scale })
  const page = touch?.page ?? (await openOnDesk(program, row))
  const { zone, now } = spans[span]
  const stored = {
    'quillmoor:tutorialFlags': JSON.stringify({ onboardingDone: true, tourDone: true }),
    ...(weekStart === 'sunday' && { 'quillmoor:weekStart': weekStart }),
    ...(firstHour !== 6 && { 'quillmoor:timetableStartHour': String(firstHour) }),
    ...(pages === 2 && { 'quillmoor:deskSpread': '1' }),
  }
  await page.context().addInitScript(setDevice, { later: Date.parse(now) - Date.now(), stored })
  // A link that is pressed opens in a tab of its own, which the person leaves at once.
  await page.context().route('https://**', (route) => route.fulfill({ contentType: 'text/html', body: '' }))
  page.context().on('page', (tab) => void (touch && tab.close()))
  await page.emulateMedia({ reducedMotion: reducedMotion ? 'reduce' : 'no-preference' })
  const session = await page.context().newCDPSession(page)
  await session.send('Emulation.setTimezoneOverride', { timezoneId: zone })
  await givePlanner(page, plannerFor(row))
  await page.locator('[data-page-pos]:not([inert] *)').first().waitFor()
  if (form === 'lyingPhone') await touch!.turn()
  await session.send('Emulation.setCPUThrottlingRate', { rate: slower })
  return { page, pointer: touch ? fingers(touch, /tablet/i.test(form)) : mouse }
}

/** Chooses the other value of a setting, as a second window of the program would. */
export function changeSetting(page: Page, random: () => number): Promise<string> {
  const [name, value] = random() < 0.7 ? ['quillmoor:weekStart', 'sunday'] : ['quillmoor:timetableStartHour', '9']
  return page.evaluate(
    ([key, other]) => {
      if (localStorage[key!]) localStorage.removeItem(key!)
      else localStorage[key!] = other
      dispatchEvent(new StorageEvent('storage', { key }))
      return `${key} ${localStorage[key!]}`
    },
    [name, value],
  )
}

async function openOnDesk(program: Program, { lang, scale }: Row): Promise<Page> {
  const context = await program.browser.newContext({
    viewport: { width: 1600, height: 1000 },
    deviceScaleFactor: scale,
  })
  const page = await context.newPage()
  page.setDefaultTimeout(120_000)
  await page.goto(`${program.address}/?lang=${lang}`)
  return page
}
