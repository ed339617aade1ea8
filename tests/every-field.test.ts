// Every place where one can write keeps the same promises: it takes each letter or tells of its limit, is stored soon and without being left,
// takes back what was typed, and loses nothing to Enter, Escape, a press elsewhere or another window. The program runs as in a browser, where
// it starts soonest; what counts is what lies in its files.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { parseSync } from 'vite'
import { findBrowser } from '../scripts/browser.mjs'
import { groupBy } from '../src/core/base/lists.ts'
import { addDaysToKey } from '../src/core/calendar/day-key.ts'
import { formatDayKey, stampOfDay } from '../src/core/calendar/local-dates.ts'
import type { InsertKind } from '../src/core/inserts/kinds.ts'
import { createInsertPageAt } from '../src/core/inserts/pages.ts'
import { layoutFromPlan, type PagePlan } from '../src/core/page-plan/page-plan.ts'
import { libraryToText } from '../src/core/records/library.ts'
import { bookToText } from '../src/core/records/planner.ts'
import type { PlannerDraft } from '../src/core/records/types.ts'
import { inFiles, pause, shownPage, storedFiles, until, VIEW_STATE, viewState } from './browser-planner.ts'
import { everyKindPlanner } from './every-kind.ts'
import { openPhone, usedPlanner } from './phone/testing.ts'
import { holdTimers, typeAtOnce } from './quick-hands.ts'
import { serveViews } from './serve-views.ts'
import { paperRests } from './touch.ts'

const today = formatDayKey(new Date())
/** Tomorrow, or yesterday where this month's page may end with today. */
const nearby = addDaysToKey(today, addDaysToKey(today, 1).slice(0, 7) === today.slice(0, 7) ? 1 : -1)

interface Place {
  /**
   * "d", "w", "m" or the front page "f", perhaps with a look ("w:diary"); a kind of inserted page, which then lies behind today; a pane of the settings; or
   * a scene, for what only a host or a server can show: such a field stores nothing.
   */
  readonly at: string
  /**
   * What to press, one after the other, until a field is open: selectors, perhaps with "right:", "twice:" or "over:" before them and a
   * spot in their box (" @0.4,0.6") behind, or a "key:".
   */
  readonly steps: readonly string[]
  /** It takes what is written with Enter, and Escape gives it up. */
  readonly form?: true
  /** What to tap on a phone until a form's field is open; null where phones have none, or one on the paper itself. */
  readonly onPhone?: readonly string[] | null
  readonly digits?: true
  /** What it stores is none of its letters, and is tried where times are read. */
  readonly isTime?: true
}

const place = (name: string) => `[data-page] [data-writing-place$="|${name}"]:not([inert] *)`
const first = (key: string, nth = 0) => `[data-page] [data-writing-place^="${key}|"]:not([inert] *) >> nth=${nth}`
const dday = '[data-page] >> text=/^D-\\d+$/'
const payment = '[data-page] [data-ledger-auto-tap] >> nth=0'
const manage = '[data-page] [data-ledger-manage]'
const newPayment = ['key:Control+]', 'role=button[name="정기 결제 · 설정"]', '.qm-sheet >> text=/정기 결제 더하기/']
const pane = (name: string) => ['key:Control+,', `[data-settings-row="${name}"]`]

const places: Readonly<Record<string, readonly Place[]>> = {
  'paper/fields/daily-field.tsx': [
    { at: 'd', steps: ['[data-page] [data-free-row="5"] @0.4,0.5'] },
    { at: 'd', steps: [`twice:${first('tn')}`] },
  ],
  // Down leads from it into the tasks, and fills them.
  'paper/daily/comment-box.tsx': [{ at: 'd', steps: [first('c')] }],
  'paper/tasks/detail-sheet.tsx': [{ at: 'd', steps: ['[data-page] [data-task-detail-mark]'] }],
  'paper/links/link-editor.tsx': [{ at: 'd', steps: ['[data-page] [data-links] >> text=액자 가게'] }],
  'paper/ddays/attached-row.tsx': [{ at: 'd:dday', steps: [dday, '[aria-label="D-day 이름"]'] }],
  'paper/ddays/create-form.tsx': [
    {
      at: 'd:dday',
      steps: [dday, '[aria-label^="새 D-day 이름"]'],
      form: true,
      onPhone: ['.daily-dday', '[aria-label^="새 D-day 이름"]'],
    },
  ],
  'paper/ddays/parts.tsx': [{ at: 'd:dday', steps: [dday, '[aria-label^="D-day 날짜:"]'], isTime: true }],
  'paper/ddays/repeat-editor.tsx': [
    {
      at: 'settings/dday',
      steps: ['[data-dday-repeat]', 'text="2주마다"', '[aria-label^="2주마다의 시작:"]'],
      isTime: true,
    },
  ],
  'paper/repeats/editor.tsx': [
    { at: 'scene/repeat/repeat_weekly', steps: ['text="이 날까지"', '[aria-label^="끝:"]'], isTime: true },
  ],
  'paper/pads/text-editor.tsx': [{ at: 'd', steps: ['[data-page] [data-paper-pad]'] }],
  'paper/diary/week-diary.tsx': [{ at: 'w:diary', steps: [first('wdia', 2)] }],
  'paper/monthly/plan/column.tsx': [{ at: 'm', steps: [place('memo')] }],
  'paper/monthly/plan/lines.tsx': [{ at: 'm', steps: [place('todo4')] }],
  'paper/monthly/plan/habits.tsx': [{ at: 'm', steps: [place('habit2')] }],
  'paper/monthly/add-task.tsx': [
    {
      at: 'm',
      steps: [`over:[data-page] [data-month-press="${nearby}"]`, `[data-page] [data-month-press="${nearby}"] .mp-plus`],
      form: true,
      onPhone: null,
    },
  ],
  'paper/monthly/events/editor.tsx': [
    {
      at: 'm:events',
      steps: [`[data-page] [data-month-press="${nearby}"]`],
      form: true,
      onPhone: ['text="월간"', `[data-month-press="${nearby}"]`],
    },
    ...['[aria-label="시각"]', '[aria-label^="시작:"]', '[aria-label^="끝:"]'].map((field) => ({
      at: 'm:events',
      steps: [`[data-page] [data-month-press="${nearby}"]`, field],
      isTime: true as const,
    })),
  ],
  'paper/diary/module-row.tsx': [{ at: 'diary', steps: [place('line')] }],
  'paper/inserts/kinds/diary.tsx': [{ at: 'diary', steps: [place('text')] }],
  'paper/inserts/fields.tsx': [
    { at: 'diary', steps: [place('title')] },
    { at: 'note', steps: [place('title')] },
  ],
  'paper/inserts/kinds/note.tsx': [{ at: 'note', steps: [place('text')] }],
  'paper/boxes/text-boxes.tsx': [{ at: 'note:grid', steps: ['[data-page] [data-page-kind] @0.4,0.6'] }],
  'paper/inserts/kinds/cornell.tsx': [
    { at: 'cornell', steps: [place('cue')] },
    { at: 'cornell', steps: [place('text')] },
    { at: 'cornell', steps: [place('sum')] },
  ],
  'paper/inserts/kinds/quote.tsx': [
    { at: 'quote', steps: [place('text')] },
    { at: 'quote', steps: [place('by')] },
  ],
  'paper/inserts/task-row.tsx': [{ at: 'todo', steps: [place('task0')] }],
  'paper/inserts/kinds/month-plan.tsx': [
    { at: 'mplan', steps: [place('title')] },
    { at: 'mplan', steps: [place('c9')] },
    { at: 'mplan', steps: [place('text')] },
  ],
  'paper/inserts/kinds/week-plan.tsx': [
    { at: 'wplan', steps: [first('wg')] },
    { at: 'wplan', steps: [place('d2')] },
    { at: 'wplan', steps: [place('text')] },
  ],
  'paper/inserts/kinds/week-review.tsx': [
    { at: 'wsum', steps: [first('wr')] },
    { at: 'wsum', steps: [place('text')] },
  ],
  'paper/inserts/kinds/month-review.tsx': [{ at: 'msum', steps: [place('text')] }],
  'paper/ledger/sheets/day-row.tsx': [
    { at: 'ledger', steps: [place('li0')] },
    { at: 'ledger', steps: [place('lc0')] },
    { at: 'ledger', steps: [place('la0')], digits: true },
  ],
  'paper/ledger/sheets/day-sheet.tsx': [{ at: 'ledger', steps: [place('text')] }],
  'paper/ledger/dialogs/payment-form.tsx': [
    {
      at: 'ledger',
      steps: [payment, '[data-ledger-sub-name]'],
      form: true,
      onPhone: [...newPayment, '[data-ledger-sub-name]'],
    },
    {
      at: 'ledger',
      steps: [payment, '[data-ledger-sub-amount]'],
      form: true,
      digits: true,
      onPhone: [...newPayment, '[data-ledger-sub-amount]'],
    },
  ],
  'paper/ledger/spreads/note.tsx': [{ at: 'w:ledger', steps: [first('lg')] }],
  'paper/ledger/spreads/budget-cell.tsx': [
    { at: 'm:ledger', steps: ['[data-page] [data-ledger-budget-edit]'], digits: true, form: true, onPhone: null },
  ],
  'paper/ledger/dialogs/categories.tsx': [
    { at: 'ledgerm', steps: [manage, '[aria-label="카테고리 이름"] >> nth=0'] },
    {
      at: 'ledgerm',
      steps: [manage, '[data-ledger-cat-new]'],
      form: true,
      onPhone: ['key:Control+]', 'text="관리"', '[data-ledger-cat-new]'],
    },
    { at: 'ledgerm:ledger', steps: [manage, '[data-ledger-cat-budget] >> nth=0'], digits: true },
  ],
  'paper/ledger/dialogs/settings.tsx': [
    { at: 'ledgerm', steps: [manage, 'input[aria-label="시작 잔액"]'], digits: true },
  ],
  'paper/pens/pen-quick-editor.tsx': [{ at: 'd', steps: ['twice:.pal-pen >> nth=2'] }],
  'paper/bookmarks/overlay.tsx': [
    { at: 'd', steps: ['key:b', 'right:.bm-jump', 'text="이름 바꾸기"'], form: true, onPhone: null },
  ],
  'paper/cover/editor/panels/title.tsx': [
    { at: 'scene/cover/cover_editor_title', steps: ['.ce-field >> nth=0'] },
    { at: 'scene/cover/cover_editor_title', steps: ['.ce-field >> nth=1'] },
    { at: 'scene/cover/cover_editor_title', steps: ['text="번호"', '.ce-field.number'], digits: true },
  ],
  'paper/cover/editor/panels/texts.tsx': [{ at: 'scene/cover/cover_editor_writing', steps: ['textarea.ce-field'] }],
  'paper/cover/editor/stage/writing-box.tsx': [
    { at: 'scene/cover/cover_editor_writing', steps: ['twice:.ce-writing'] },
  ],
  'book/shelf/editor/planner-editor.tsx': [
    {
      at: 'settings/books',
      steps: ['[title^="이름, 기간"], [aria-label^="이름, 기간"]', '[aria-label="플래너 이름"]'],
      form: true,
      onPhone: [...pane('books'), '[aria-label$="눌러서 편집"]', '[aria-label="플래너 이름"]'],
    },
  ],
  'book/shelf/editor/period-rows.tsx': ['시작일', '종료일'].map((name) => ({
    at: 'settings/books',
    steps: ['[title^="이름, 기간"], [aria-label^="이름, 기간"]', `[aria-label^="${name}:"]`],
    isTime: true,
  })),
  'print/form/parts.tsx': [{ at: 'scene/print/pdf_daily', steps: ['[aria-label^="부터:"]'], isTime: true }],
  'views/settings/panes/pens/pen-list.tsx': [{ at: 'settings/pens', steps: ['[aria-label="형광펜 7 이름"]'] }],
  'views/settings/panes/pens/set-library.tsx': [
    {
      at: 'settings/pens',
      steps: ['text="지금 펜을 세트로 저장"'],
      form: true,
      onPhone: [...pane('pens'), 'text="지금 펜을 세트로 저장"'],
    },
  ],
  'views/settings/panes/pens/set-editor.tsx': [
    { at: 'settings/pens', steps: ['text="고치기"', '.pp-set-editor [aria-label="세트 이름"]'] },
    { at: 'settings/pens', steps: ['text="고치기"', '.pp-set-editor [aria-label="이름"]'] },
  ],
  'views/settings/panes/ddays/saved-dday.tsx': [
    { at: 'settings/dday', steps: ['[aria-label="D-day 이름"] >> nth=0'] },
    { at: 'settings/dday', steps: ['[aria-label^="D-day 날짜:"]'], isTime: true },
  ],
  'views/settings/panes/markers/marker-row.tsx': [{ at: 'settings/markers', steps: ['[aria-label="이름"] >> nth=0'] }],
  'views/settings/panes/markers/markers-pane.tsx': [
    {
      at: 'settings/markers',
      steps: ['[placeholder="이름"]'],
      form: true,
      onPhone: [...pane('markers'), '[placeholder="이름"]'],
    },
  ],
  'book/gallery/header.tsx': [{ at: 'scene/gallery/gallery_hits', steps: ['[type="search"]'] }],
  'paper/stickers/finding.tsx': [{ at: 'scene/pad/pads_drawer_stickers', steps: ['[type="search"]'] }],
  'paper/photos/editor/frame-panel.tsx': [
    { at: 'scene/photo/photo_frame_step', steps: ['text="즉석 사진"', '.frame-caption'] },
  ],
  'paper/reminders/picker.tsx': [
    { at: 'scene/task/tasks_reminder', steps: ['[data-reminder-choice="custom"]', '.rm-custom .kit-field'] },
    {
      at: 'scene/task/tasks_reminder',
      steps: ['[data-reminder-choice="custom"]', '.rm-custom .kit-date-chip input'],
      isTime: true,
    },
  ],
  'paper/cover/editor/panels/colour-picker.tsx': [
    {
      at: 'scene/cover/cover_editor_title',
      steps: ['[aria-label^="직접 고르기"]', '[aria-label="16진 색"]'],
      digits: true,
    },
  ],
  'paper/cover/editor/panels/photos.tsx': [
    { at: 'scene/cover/cover_editor', steps: ['[title="즉석 사진"]', '[aria-label="사진 아래 글"]'] },
  ],
  'views/compose/steps/cover.tsx': [
    { at: 'scene/compose/compose_cover', steps: ['[aria-label="이름"]'] },
    { at: 'scene/compose/compose_cover', steps: ['[aria-label^="시작일:"]'], isTime: true },
    { at: 'scene/compose/compose_cover', steps: ['[aria-label^="종료일:"]'], isTime: true },
  ],
  'views/first-run/touch/steps.tsx': [{ at: 'scene/guide/first_run_narrow_planner', steps: ['.qm-fr-input'] }],
  'views/settings/sync/desktop/look.tsx': [{ at: 'scene/sync-pane/sync_join', steps: ['.sy-input >> nth=1'] }],
  'views/deskboard/board-card.tsx': [{ at: 'scene/desk-pad/desk_board', steps: ['textarea'] }],
  'views/deskside/pad-field.tsx': [{ at: 'scene/desk-pad/desk_side', steps: ['twice:.ds-pad >> nth=0'] }],
  'devices/touch/pads/pad-field.tsx': [{ at: 'scene/touch-pad/quick_pad', steps: ['.tp-field'] }],
  'views/pads/pad-row.tsx': [{ at: 'd', steps: ['text="꾸미기"', '.pad-bar-all', '.all-pads-words >> nth=0'] }],
  'paper/front/motto-page.tsx': [{ at: 'f', steps: ['[data-page] [data-motto-face] [data-writing-place]'] }],
  'paper/timetable/notes.tsx': [{ at: 'd', steps: [first('tn'), 'key:Enter'] }],
  'paper/timetable/log/memo.tsx': [{ at: 'd:tlog', steps: [first('tlm')] }],
  'paper/timetable/log/picker.tsx': [
    { at: 'd:tlog', steps: ['[data-page] [data-tlog-time] >> nth=0', '.tl-picker input'], isTime: true },
  ],
  'views/first-run/first-run-card.tsx': [
    { at: 'scene/shelf/first_run', steps: ['.fr-name'] },
    { at: 'scene/shelf/first_run', steps: ['[aria-label^="시작일:"]'], isTime: true },
    { at: 'scene/shelf/first_run', steps: ['[aria-label="종료일 정하기"]', '[aria-label^="종료일:"]'], isTime: true },
  ],
  'views/onboarding/pages/planner.tsx': [
    { at: 'scene/onboarding/onboarding_2_planner', steps: ['.ob-name'] },
    { at: 'scene/onboarding/onboarding_2_planner', steps: ['.ob-date input'], isTime: true },
  ],
  'views/settings/sync/desktop/history-panel.tsx': [
    { at: 'scene/sync-pane/sync_history', steps: ['.sy-history .kit-date-chip input'], isTime: true },
  ],
  'views/settings/sync/touch/look.tsx': [{ at: 'scene/sync-pane/sync_join_touch', steps: ['.qm-field >> nth=1'] }],
  'views/settings/sync/touch/status-view.tsx': [
    { at: 'scene/sync-pane/sync_status_touch', steps: ['text="그룹 지우기…"', 'text="계속"', '#sync-wipe-confirm'] },
  ],
  'views/shell/host-questions.tsx': [
    { at: 'scene/shell/save_place', steps: ['[aria-label="파일 이름"]'] },
    { at: 'scene/shell/save_place', steps: ['[aria-label="폴더"]'] },
  ],
}

/** These make a field of what they are given; whoever uses them has the row. The scanner has one in debug builds alone. */
const parts =
  /^(ui|views\/snap)\/|\/(paper-field|hand-field|ruled-editor|dialogs\/parts|panels\/controls|sync\/code-input|touch\/scanner)\.tsx$/
const fields = new Set(
  'textarea TextArea TextField KitTextField KitDateChip FlatDateChip FormField ClockField SettingField AmountField CommitTextField CodeInput PaperField HandTextField RuledTextField InsertTextField'.split(
    ' ',
  ),
)
const typedInto = new Set(['text', 'search', undefined])

interface Node {
  readonly type?: string
  readonly name?: { readonly name?: string }
  readonly attributes?: readonly {
    readonly name?: { readonly name: string }
    readonly value?: { readonly value: string }
  }[]
}

/** How many fields a file of the program makes. */
function fieldsIn(file: string): number {
  let count = 0
  const look = (node: Node | null): void => {
    if (typeof node !== 'object' || node === null) return
    if (node.type === 'JSXOpeningElement') {
      const tag = node.name?.name ?? ''
      const kind = node.attributes?.find(({ name }) => name?.name === 'type')?.value?.value
      if (fields.has(tag) || (tag === 'input' && typedInto.has(kind))) count++
    }
    for (const part of Object.values(node)) look(part)
  }
  look(parseSync(file, readFileSync(`src/${file}`, 'utf8')).program as Node)
  return count
}

test('every field of the program has a row', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(
    (file) => /(?<!\.test|\.bench-page)\.tsx$/.test(file) && !parts.test(file),
  )
  const made = files.map((file) => [file, fieldsIn(file)] as const).filter(([, count]) => count > 0)
  expect(
    Object.entries(places)
      .map(([file, rows]) => [file, rows.length])
      .toSorted(),
  ).toEqual(made.toSorted())
})

let views: Awaited<ReturnType<typeof serveViews>>
let browser: Browser
beforeAll(async () => {
  views = await serveViews()
  browser = await chromium.launch({ executablePath: findBrowser() ?? undefined })
  // All pages paste the same from one clipboard, which is empty for a moment while it is written.
  const context = await browser.newContext({ permissions: ['clipboard-write'] })
  const page = await context.newPage()
  await page.goto(`${views.origin}/pages.json`)
  await page.evaluate((text) => navigator.clipboard.writeText(text), long)
  await context.close()
})
afterAll(async () => {
  await browser.close()
  views.end()
})

const pageId = '0B0E7C1A-0000-4000-8000-00000000F1E1'
const timeLogs: PagePlan = { base: Array(7).fill('tlog'), off: [], inserts: [], w: 'todo', m: 'todo' }

/** A planner with every kind of record, and right behind today a new page of that kind. */
function filesFor(at: string): Record<string, string> {
  const [kind, look] = at.split(':') as [string, string?]
  const { entry, data } = everyKindPlanner(today)
  const inserted = /^ins-/
  const ext = Object.fromEntries(
    Object.entries(data.ext).map(([ns, records]) => [ns, inserted.test(ns) ? {} : records]),
  )
  let { days } = data
  if (look && /^(w|m|ledgerm)$/.test(kind)) ext.looks = { pages: { [kind.at(-1)!]: look } }
  if (look === 'tlog') {
    // A day with notes or links keeps its page.
    Object.assign(ext, layoutFromPlan(timeLogs, { ids: [pageId], now: entry.created }).ext, { links: {} })
    days = { ...days, [today]: { ...days[today]!, notes: [], memos: [], memoTags: [] } }
  }
  const planner = { ...data, days, ext } as PlannerDraft
  if (/^\w\w+$/.test(kind))
    createInsertPageAt(planner, today, kind as InsertKind, new Date(), pageId, look === 'grid' ? { look } : {})
  // A month has another behind it.
  const book = { ...entry, end: stampOfDay(addDaysToKey(today, 40)) }
  return {
    [`books/${entry.id}.json`]: bookToText(planner),
    'library.json': libraryToText({
      books: [kind === 'f' ? { ...book, start: stampOfDay(today) } : book],
      activeID: entry.id,
      sampleSeeded: true,
    }),
  }
}

async function open(context: BrowserContext, at: string): Promise<Page> {
  const page = await context.newPage()
  const address = (query: Record<string, string>) =>
    `${views.origin}/?${new URLSearchParams({ lang: 'ko', tutorials: 'off', ...query })}`
  const [place, name = '', shot = ''] = at.split('/') as [string, string?, string?]
  if (place === 'scene') {
    await page.addInitScript(() => addEventListener('snap.ready', () => Object.assign(globalThis, { isReady: true })))
    await page.goto(address({ view: 'snap', shot, file: `./${name}-scenes.tsx` }))
    await page.waitForFunction(() => 'isReady' in globalThis)
    return page
  }
  await page.goto(`${views.origin}/pages.json`)
  await inFiles(page, filesFor(at))
  await page.goto(address({ view: 'main' }))
  await page.waitForSelector('[data-page] [data-page-kind]')
  if (place === 'settings') {
    const pane = await context.newPage()
    await pane.goto(address({ view: 'settings', pane: name }))
    return pane
  }
  if (/^d\b/.test(at)) return page
  const before = await shownPage(page)
  await page.keyboard.press(/^[wm]\b/.test(at) ? at[0]! : at === 'f' ? 'Control+[' : 'Control+]')
  // Until the page lies.
  let last = before
  await until(async () => {
    await pause(200)
    const now = await shownPage(page)
    const lies = now === last && now !== before
    last = now
    return lies
  })
  return page
}

/** Whoever pauses that long has a part of the words saved. */
const SAVED_MS = 1800

/** A press that comes sooner is the second one of a double press. */
const NEXT_PRESS_MS = 700

const long = 'quag loam '.repeat(2000).trim()

/** The hands of somebody who writes at a place. */
function handsAt(page: Page, { steps, digits }: Pick<Place, 'steps' | 'digits'>) {
  const { keyboard, mouse } = page
  const spots = new Map<string, readonly [x: number, y: number]>()

  const found = (step: string) => page.locator(step.replace(/^(right|twice|over):/, '').split(' @')[0]!).first()
  async function press(step: string): Promise<void> {
    if (step.startsWith('key:')) return keyboard.press(step.slice(4))
    const place = found(step)
    // A line that is written is another element than the free one that was there.
    if (!spots.has(step) || (await place.isVisible())) {
      await place.waitFor()
      await place.scrollIntoViewIfNeeded()
      let box = await place.boundingBox()
      // Panels come gliding.
      for (let last = ''; JSON.stringify(box) !== last; box = await place.boundingBox()) {
        last = JSON.stringify(box)
        await pause(80)
      }
      const { x, y, width, height } = box!
      const [across, down] = / @(.+),(.+)/.exec(step)?.slice(1).map(Number) ?? []
      spots.set(step, [
        x + (across ? width * across : Math.min(width / 2, 40)),
        y + (down ? height * down : Math.min(height / 2, 14)),
      ])
    }
    const [x, y] = spots.get(step)!
    if (step.startsWith('over:')) return mouse.move(x, y)
    await mouse.click(x, y, {
      button: step.startsWith('right:') ? 'right' : 'left',
      clickCount: step.startsWith('twice:') ? 2 : 1,
    })
  }
  /** Without the blank that waits behind a text for the next word. Null while the page only keeps a field ready. */
  const written = () =>
    page.evaluate(() => {
      const field = document.activeElement!
      return field.matches('input, textarea:not([data-waiting-field="nobody"])')
        ? (field as HTMLInputElement).value.trimEnd()
        : null
    })
  const hasOneLine = () => page.evaluate(() => document.activeElement!.matches('input, .kit-line'))
  /** What is open already need not be opened. A press on what is still on its way, such as an editor that unfolds, is repeated. */
  async function begin(tries = 3): Promise<string> {
    let from = steps.length - 1
    while (from > 0 && (steps[from]!.startsWith('key:') || !(await found(steps[from]!).isVisible()))) from--
    for (const step of steps.slice(from)) await press(step)
    if (await until(async () => (await written()) !== null, 5000)) return (await written())!
    if (tries > 1) return begin(tries - 1)
    throw new Error(`no field opened at ${steps.at(-1)}`)
  }
  /** An amount is stored as a number of its hundredths. */
  const wordsOf = (words: string) => (digits ? `${7000 + words.charCodeAt(0) * 7}` : words)
  async function type(words: string, midway?: () => Promise<void>): Promise<void> {
    // A name may have no room for more.
    if (await hasOneLine()) await keyboard.press('Control+a')
    await keyboard.type(wordsOf(words).slice(0, 2))
    await midway?.()
    await keyboard.type(wordsOf(words).slice(2))
  }
  return { press, written, hasOneLine, begin, type, wordsOf }
}

/** Another program's window comes to the front, and goes again. */
async function callAway(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page)
  // Otherwise each page believes that it has the keyboard.
  const feign = (enabled: boolean) => session.send('Emulation.setFocusEmulationEnabled', { enabled })
  await feign(false)
  const other = await page.context().newPage()
  await other.bringToFront()
  await until(() => page.evaluate(() => !document.hasFocus()))
  await pause(100)
  await feign(true)
  await other.close()
  await session.detach()
}

/** As an input method under Linux: it takes each syllable out to put it in whole, with the next one right behind it. */
async function compose(page: Page, syllables: string): Promise<void> {
  const session = await page.context().newCDPSession(page)
  const show = (text: string) =>
    session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  for (const [at, text] of [...syllables].entries()) {
    await show(text)
    // Its person looks at the last one.
    if (at === syllables.length - 1) await pause(300)
    await show('')
    await session.send('Input.insertText', { text })
  }
  await session.detach()
}

/** A press ends the syllable, which goes in as it is. */
async function composeAndPress(page: Page, text: string): Promise<void> {
  const session = await page.context().newCDPSession(page)
  await session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await session.send('Input.insertText', { text })
  await session.detach()
}

/** The chord overtakes Ctrl, which ends the last syllable: the input method takes it out, and puts it in whole. */
async function undoInWord(page: Page): Promise<void> {
  await compose(page, '두')
  const session = await page.context().newCDPSession(page)
  const show = (text: string) =>
    session.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  for (const part of ['ㅂ', '부']) await show(part)
  const chord = { key: 'z', code: 'KeyZ', windowsVirtualKeyCode: 90, modifiers: 2, commands: ['undo'] }
  // Sent at once: an input method that takes long is not waited for.
  await Promise.all([
    session.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', ...chord }),
    show(''),
    session.send('Input.insertText', { text: '부' }),
  ])
  await session.detach()
}

let words = 0

/** Writes at a place as a person would, and answers which promises it breaks. */
async function brokenAt(page: Page, place: Place): Promise<string[]> {
  const { at, form, digits, isTime } = place
  const { keyboard, mouse } = page
  const { press, written, hasOneLine, begin, type, wordsOf } = handsAt(page, place)
  const broken: string[] = []
  const keeps = (promise: string, kept: boolean) => void (kept || broken.push(promise))
  const isStored = (words: string) => until(async () => (await inFiles(page)).includes(wordsOf(words)))
  async function undo(): Promise<string | null> {
    await keyboard.press('Control+z')
    return written()
  }
  async function escape(): Promise<void> {
    for (let time = 0; time < 3; time++) {
      await keyboard.press('Escape')
      await pause(120)
    }
  }
  /** On a busy page it comes a moment after its keys. */
  async function paste(): Promise<void> {
    const coming = await page.evaluateHandle(() => ({
      over: new Promise((done) => addEventListener('paste', () => setTimeout(done), { once: true, capture: true })),
    }))
    await keyboard.press('Control+v')
    await coming.evaluate(({ over }) => over)
  }
  const stores = !isTime && !at.startsWith('scene/')
  const isTold = () => page.locator('.qm-note').isVisible()
  /** What is told stays until then. */
  const readAll = () =>
    page.evaluate(() => {
      for (const note of document.querySelectorAll('.qm-note')) note.remove()
      for (const button of document.querySelectorAll<HTMLElement>('.sh-notice button')) button.click()
    })

  const before = await begin()
  await type('mole', () => callAway(page))
  keeps(
    'takes letters, whatever comes in mid-word',
    (await written())!.replaceAll(',', '').includes(wordsOf('mole')) || (await isTold()),
  )
  if (stores && !form) keeps('is stored while one writes', await isStored('mole'))
  // What was selected goes in a step of its own.
  keeps('Ctrl+Z takes back what was typed', (await undo()) === before || (await undo()) === before)
  if (!digits && !isTime) {
    // Nothing is selected.
    await keyboard.press('End')
    const was = await written()
    await undoInWord(page)
    const isBack = async () => (await written()) === was
    keeps('Ctrl+Z takes back a word of which an input method still holds a syllable', await until(isBack))
  }
  if (stores) {
    await type('dusk')
    const shown = await shownPage(page)
    await keyboard.press('Enter')
    await typeAtOnce(page, 'wm7')
    keeps('Enter keeps it', await isStored('dusk'))
    keeps('what follows Enter is no part of it', !(await inFiles(page)).includes('duskw'))
    keeps('what follows Enter is no command', (await shownPage(page)) === shown)
    await escape()
  }

  if (stores && !form) {
    const withKeys = () =>
      page.evaluate(() => {
        const holder = document.activeElement!
        const isNobodys = holder === document.body || holder.matches('[data-waiting-field]')
        return isNobodys ? null : `${holder.tagName} ${holder.ariaLabel ?? holder.textContent}`
      })
    await begin()
    await keyboard.press('Tab')
    // A card of a link has them a moment later.
    await pause(100)
    const next = await withKeys()
    await escape()
    await begin()
    const card = await page.evaluateHandle(() => document.activeElement!.closest('[role="dialog"]'))
    await keyboard.press('Enter')
    // It may lead on by itself, or close its card.
    const leads = (await written()) !== null || (await card.evaluate((each) => each?.isConnected === false))
    if (next !== null && !leads) {
      await keyboard.type('zork')
      await keyboard.press('Tab')
      keeps(
        'Tab leads on from it, also after words that found no place',
        await until(async () => (await withKeys()) === next),
      )
    }
    await escape()
  }

  await readAll()
  const there = await begin()
  if (digits || isTime) {
    await page.evaluate(() => (document.activeElement as HTMLElement).blur())
    await pause(NEXT_PRESS_MS)
    const value = await begin()
    const selected = () => page.evaluate(() => getSelection()!.toString())
    keeps('the press that opens a value selects it', (await selected()) === value)
    await pause(NEXT_PRESS_MS)
    await press(place.steps.at(-1)!)
    keeps('the next one puts the caret', (await written()) === value && (await selected()) === '')
    await keyboard.press('End')
    await keyboard.type(' ')
    await page.evaluate(() => (document.activeElement as HTMLElement).blur())
    await pause(NEXT_PRESS_MS)
    await begin()
    const held = await page.evaluate(() => (document.activeElement as HTMLInputElement).value)
    keeps('a blank behind a value goes as it is left', held === held.trim())
  }
  if (!digits) {
    await paste()
    const hasAll = async () => (await written())!.includes(long)
    const isLimited = !(await hasAll())
    keeps('tells of its limit', !isLimited || (await until(isTold)))
    keeps('Ctrl+Z takes back what was pasted', (await undo()) === there)
    if (isLimited) {
      await paste()
      const pasted = await written()
      await composeAndPress(page, '뽁')
      // The last row may have room for it.
      const isThere = async () => (await written())!.replace('뽁', '').trimEnd() === pasted
      keeps('a syllable that finds no room takes nothing with it', await until(isThere))
      let full: string | null = null
      await until(async () => {
        const before = full
        await paste()
        full = await written()
        return full !== there && (full === before || (await hasAll()))
      })
      await keyboard.press('Home')
      await keyboard.press('ArrowRight')
      await compose(page, '가나')
      // A busy page takes a moment to put back what it refuses.
      const isWhole = async () => (await written()) === full || (await hasAll())
      keeps('a syllable pushes nothing out of a full text', await until(isWhole))
      for (let time = 0; time < 4 && (await undo()) !== there; time++);
    }
  }
  if (stores && !form) {
    await type('tusk')
    await escape()
    keeps('Escape keeps it', await isStored('tusk'))
    if (!at.startsWith('settings/')) {
      const was = await begin()
      if (await hasOneLine()) await keyboard.press('Control+a')
      for (const letter of wordsOf('yak')) {
        await keyboard.type(letter)
        await pause(SAVED_MS)
      }
      await escape()
      // What was selected may go in a step of its own.
      const steps: string[] = []
      while (steps.length < 2 && steps.at(-1) !== was) {
        await keyboard.press('Control+z')
        steps.push(await begin())
        await escape()
      }
      keeps('Ctrl+Z takes back what was saved on the way', steps.at(-1) === was)
    }
    await begin()
    await type('lamb')
    await mouse.click(5, page.viewportSize()!.height - 5)
    keeps('a press elsewhere keeps it', await isStored('lamb'))
  }
  if (stores && !digits) {
    await readAll()
    await begin()
    // Whatever it takes of a name is the name.
    if (await hasOneLine()) {
      await keyboard.press('Control+a')
      await paste()
      const taken = (await written())!.trim()
      const isCut = !taken.includes(long)
      await keyboard.press('Enter')
      // A form has closed by then.
      await pause(500)
      // Beside the form, and on a busy computer still among the notices of one before.
      const cut = page.getByText('글이 길어서 들어가는 만큼만 적었어요.').first()
      keeps('tells of its limit also after Enter', !isCut || (await until(() => cut.isVisible())))
      keeps('stores all that it has taken', await until(async () => (await inFiles(page)).includes(taken)))
    }
  }
  if (!digits && !form && !isTime) {
    await begin()
    await keyboard.press('Control+End')
    // A press on the page may turn it.
    const liesOver = await page.evaluate(() =>
      document.activeElement!.matches(
        ':is([role="dialog"], [data-paper-pad], [data-desk-pad]) textarea:not(.kit-line)',
      ),
    )
    if (liesOver) keeps('a press under the words parts the next one from them', await partsByPress())
  }
  await escape()
  if (at.startsWith('scene/')) return broken
  // What lies over a page closes with it instead.
  await begin()
  if (await page.evaluate(() => document.activeElement!.closest('[data-page-pos]') !== null)) {
    const shown = await shownPage(page)
    await keyboard.press('Control+]')
    // A last page only gives way a little.
    const posOf = (pages: string) => pages.replaceAll(/ \{.*?\}/g, '')
    keeps('Ctrl+] turns its page', await until(async () => posOf(await shownPage(page)) !== posOf(shown)))
    await keyboard.press('Control+[')
    await until(async () => (await shownPage(page)) === shown)
    if (!digits) {
      await begin()
      await keyboard.press('Control+End')
      keeps('Down parts one word from the next, also where no line is left', await partsByDown())
    }
  }
  await escape()
  return broken

  async function partsByPress(): Promise<boolean> {
    const word = `x${++words}x`
    await keyboard.type(word)
    const { x, y, width, height } = (await page.locator('textarea:focus').boundingBox())!
    await mouse.click(x + Math.min(width / 2, 30), y + height + 6)
    await pause(100)
    await keyboard.type('y')
    return !(await written())?.includes(`${word}y`)
  }

  async function partsByDown(): Promise<boolean> {
    let last = ''
    for (let line = 0; line < 24; line++) {
      // Down may lead to what was written from another place.
      const word = `x${++words}x`
      await keyboard.type(word)
      const text = (await written())!
      if (last && text.includes(last + word)) return false
      if (last && text.includes(`${last} ${word}`)) return (await undo())!.endsWith(last)
      last = word
      await keyboard.press('ArrowDown')
      await pause(40)
    }
    return true
  }
}

const forms = Object.values(places)
  .flat()
  .filter(({ form }) => form)
const nameOf = ({ at, steps }: Place) => `${at} ${steps.at(-1)}`

test('every form says how it opens on a phone', () => {
  expect(forms.filter(({ onPhone }) => onPhone === undefined).map(nameOf)).toEqual([])
})

/** What could not be taken yet waits there for the next time that its form opens. */
const waitingForms = async (page: Page) => JSON.stringify(JSON.parse((await viewState(page)) ?? '{}').forms ?? {})

test.concurrent.each(forms.map((place) => [nameOf(place), place] as const))(
  'a window that closes keeps the form at %s',
  async (_, place) => {
    const context = await browser.newContext({ viewport: { width: 1400, height: 900 } })
    context.setDefaultTimeout(60_000)
    const page = await open(context, place.at)
    const { begin, type, wordsOf } = handsAt(page, place)
    await begin()
    await type('vole')
    // The page stays, so that the browser's database has the time that a host gives it.
    await page.evaluate(() => void dispatchEvent(new Event('pagehide')))
    const isKept = async () => (await inFiles(page)).concat(await waitingForms(page)).includes(wordsOf('vole'))
    expect(await until(isKept)).toBe(true)
    await context.close()
  },
)

/** A month's new task is none: it is in the planner from its first letter. */
const held = forms.filter(({ at }) => at !== 'm')
test.concurrent.each(held.map((place) => [nameOf(place), place] as const))(
  'a power cut leaves the form at %s its words',
  async (_, place) => {
    const context = await browser.newContext({ viewport: { width: 1400, height: 900 } })
    context.setDefaultTimeout(60_000)
    const page = await open(context, place.at)
    const { begin, type, wordsOf } = handsAt(page, place)
    await begin()
    await type('vole')
    const waits = async () => (await waitingForms(page)).includes(wordsOf('vole'))
    expect(await until(async () => (await waits()) || (await inFiles(page)).includes(wordsOf('vole')))).toBe(true)
    if (await waits()) {
      const waiting = (await viewState(page))!
      // Here its windows end in good order, which comes too late.
      for (const each of context.pages()) await each.goto(`${views.origin}/pages.json`)
      await storedFiles(page, { [VIEW_STATE]: waiting })
      const again = await open(context, place.at)
      const comesBack = () =>
        again.evaluate((words) => {
          const fields = [...document.querySelectorAll<HTMLInputElement>('input, textarea')]
          const field = fields.find(({ value }) => value.replaceAll(',', '').trim() === words)
          field?.focus()
          return field !== undefined
        }, wordsOf('vole'))
      // A button that becomes a field is one already, or will be once its window is drawn.
      if (!(await until(comesBack, 3000))) await Promise.race([until(comesBack), handsAt(again, place).begin()])
      expect(await until(comesBack)).toBe(true)
      await again.keyboard.press('Enter')
      expect(await until(async () => (await inFiles(again)).includes(wordsOf('vole')))).toBe(true)
      expect(await until(async () => !(await waitingForms(again)).includes(wordsOf('vole')))).toBe(true)
    }
    await context.close()
  },
)

test.concurrent.each(forms.flatMap((place) => (place.onPhone ? [[nameOf(place), place] as const] : [])))(
  'a phone keeps the form at %s',
  async (_, { onPhone, digits }) => {
    const phone = await openPhone(browser, { locale: 'ko-KR' })
    phone.give(
      usedPlanner(undefined, (data) => {
        data.ext = { ...data.ext, looks: { pages: { m: 'events' } } }
        createInsertPageAt(data, today, 'ledgerm', new Date(), pageId, {})
      }),
    )
    const { page, drag, tap } = await phone.open()
    await page.waitForSelector('[data-page] [data-page-kind]', { state: 'attached' })
    const { written, wordsOf } = handsAt(page, { steps: [], ...(digits && { digits }) })
    const isThere = async (at: number) =>
      at < onPhone!.length ? page.locator(onPhone![at]!).first().isVisible() : (await written()) !== null
    async function begin(): Promise<void> {
      let from = onPhone!.length
      while (from > 0 && (onPhone![from]?.startsWith('key:') || !(await isThere(from)))) from--
      for (const [index, step] of onPhone!.entries())
        // The first tap may only bring the paper nearer.
        for (let tries = 0; index >= from && tries < 4; tries++) {
          if (await until(() => isThere(index + 1), tries && 10_000)) break
          await paperRests(page)
          if (step.startsWith('key:')) {
            await page.keyboard.press(step.slice(4))
            continue
          }
          const target = page.locator(step).first()
          await target.scrollIntoViewIfNeeded()
          await tap(target)
        }
    }
    const files = () => phone.names(join(phone.folder, 'books')).map((name) => phone.read(`books/${name}`))
    const settings = () => phone.names(phone.folder).filter((name) => name.endsWith('.json'))
    const stored = async () => [...files(), ...settings().map(phone.read), await waitingForms(page)].join()
    /** A form that asks for what is missing stays open. */
    const inFields = () =>
      page.evaluate(() =>
        Array.from(document.querySelectorAll<HTMLInputElement>('input, textarea'), ({ value }) => value),
      )
    const lost: string[] = []
    const ways = {
      'an app that is put away': () => phone.pause(),
      async 'a pull'() {
        const { x, y, width } = (await page.locator('.qm-grab').last().boundingBox())!
        await drag({ x: x + width / 2, y: y + 2 }, { x: x + width / 2, y: y + 600 })
      },
      'the way back': () => phone.send('App.backButton'),
    }
    for (const [index, [way, leave]] of Object.entries(ways).entries()) {
      await begin()
      const words = wordsOf(['vole', 'wren', 'yak'][index]!)
      await page.keyboard.press('Control+a')
      await page.keyboard.type(words)
      await leave()
      // A sheet glides away with its words.
      await pause(1000)
      const isKept = async () =>
        (await stored()).replaceAll(',', '').includes(words) ||
        (index > 0 && (await inFields()).some((text) => text.replaceAll(',', '') === words))
      if (!(await until(isKept))) lost.push(way)
      if (index === 0) await phone.resume()
    }
    // Whoever came back has written something else in its place.
    const isOnce = await until(async () => !files().join().replaceAll(',', '').includes(wordsOf('vole')))
    await phone.end()
    expect([lost, isOnce]).toEqual([[], true])
  },
)

const rows = Object.entries(places).flatMap(([file, all]) => all.map((place) => ({ file, place })))
/** Escape may close what a scene shows. */
const pageOf = ({ at, steps }: Place) => (at.startsWith('scene/') ? `${at} ${steps.at(-1)}` : at)
/** As many as a busy computer goes through in the time of a test. */
const AT_ONCE = 5
const groups = [...groupBy(rows, ({ place }) => pageOf(place))].flatMap(([page, all]) =>
  Array.from(
    { length: Math.ceil(all.length / AT_ONCE) },
    (_, part) => [page, all.slice(part * AT_ONCE, (part + 1) * AT_ONCE)] as const,
  ),
)
test.concurrent.each(groups)('fields at %s', async (_, group) => {
  const context = await browser.newContext({ viewport: { width: 1400, height: 900 } })
  context.setDefaultTimeout(60_000)
  context.setDefaultNavigationTimeout(180_000)
  const page = await open(context, group[0]!.place.at)
  // A notice goes by itself after that time.
  await holdTimers(page, 5000)
  const broken: string[] = []
  for (const { file, place } of group) {
    const promises = await brokenAt(page, place).catch(({ message }: Error) => [message])
    broken.push(...promises.map((promise) => `${file}, ${place.steps.at(-1)}: ${promise}`))
  }
  await context.close()
  expect(broken).toEqual([])
})

/** Where a word stands on the open pages while nobody writes there. */
const restingWord = (page: Page, word: string) =>
  page.evaluate((sought) => {
    for (const sheet of document.querySelectorAll('[data-page]:not([inert] *)')) {
      const texts = document.createTreeWalker(sheet, NodeFilter.SHOW_TEXT)
      for (let text = texts.nextNode(); text; text = texts.nextNode()) {
        const at = text.nodeValue!.indexOf(sought)
        if (at < 0 || text.parentElement!.closest('textarea, [inert]')) continue
        const letters = document.createRange()
        letters.setStart(text, at)
        letters.setEnd(text, at + sought.length)
        return letters.getBoundingClientRect().toJSON() as DOMRect
      }
    }
    return null
  }, word)

const onPaper = groups.flatMap(([page, all]) => {
  const texts = all.filter(
    ({ place: { at, form, digits, isTime } }) => !at.startsWith('s') && !form && !digits && !isTime,
  )
  return texts.length ? [[page, texts] as const] : []
})
test.concurrent.each(onPaper)('a word that is pressed twice or drawn over is chosen at %s', async (_, group) => {
  const context = await browser.newContext({ viewport: { width: 1400, height: 900 } })
  context.setDefaultTimeout(60_000)
  context.setDefaultNavigationTimeout(180_000)
  const page = await open(context, group[0]!.place.at)
  const { keyboard, mouse } = page
  const broken: string[] = []
  async function leave(): Promise<void> {
    for (let time = 0; time < 3; time++) {
      await keyboard.press('Escape')
      await pause(120)
    }
  }
  for (const { file, place } of group) {
    const { begin, written } = handsAt(page, place)
    // At the edge of its last letter, and of its first one.
    for (const [before, word, part] of [
      ['ox elk yak', 'elk', 0.95],
      ['소 사슴 말', '사슴', 0.05],
      ['ox elk yak', 'elk', 'drawn'],
      ['소 사슴 말', '사슴', 'drawn'],
    ] as const) {
      await begin()
      await keyboard.press('Control+a')
      await keyboard.insertText(before)
      await leave()
      const box = await restingWord(page, word)
      // It stands in a field all the time.
      if (!box) continue
      const y = box.y + box.height / 2
      if (part === 'drawn') {
        await mouse.move(box.x + 1, y)
        await mouse.down()
        await mouse.move(box.x + box.width - 1, y, { steps: 4 })
        await mouse.up()
        // Some texts are moved so, or open only when the press is over.
        const chosen = await page.evaluate(() => getSelection()!.toString())
        if (!chosen) {
          await leave()
          continue
        }
      } else await mouse.dblclick(box.x + box.width * part, y, { delay: 40 })
      await keyboard.type('ant')
      const after = await written()
      // What opens a panel is no text of its own.
      const isThere = await page.evaluate(() => document.activeElement!.closest('[data-page], .diary-field') !== null)
      if (isThere && after !== before.replace(word, 'ant'))
        broken.push(`${file}, ${place.steps.at(-1)}: ${before} became ${after}`)
      await leave()
    }
  }
  await context.close()
  expect(broken).toEqual([])
})
