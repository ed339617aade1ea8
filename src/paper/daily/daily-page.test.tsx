/*
 * Mounts a daily page in a browser and checks it from both ends: what the planner store holds and
 * what stands in the DOM. Before a test runs, the sample planner becomes the store's memory book,
 * a new root is mounted and the sample day is shown. The tests then press and type like a user or
 * write to the store inside flushSync, so that the DOM is up to date when it is read. Store and
 * edit state are shared by the whole module, which is why setup puts fresh sample data in and
 * teardown ends the open edit. Some tests count drawn components instead, to keep small changes
 * from drawing the page again.
 */
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { builtinMeasure } from '../../core/lettering/advances.ts'
import { setDefaultMeasurer } from '../../core/lettering/measure.ts'
import { currentPos } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { endEdit } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../sample-planner.ts'
import { PageToolHosts } from '../tools/hosts.tsx'

let root: Root
/**
 * Renders into the root that is already mounted, so a second call updates the standing page
 * instead of building a new one. The tests on leafing and on the page that is only looked at
 * depend on this.
 */
const show = (day: string, interactive = true) =>
  flushSync(() =>
    root.render(
      <>
        <PageFace kind="daily" day={day} week={day} front={null} interactive={interactive} />
        <PageToolHosts />
      </>,
    ),
  )
const day = () => plannerStore.getState().day(sampleDay)
/**
 * Looked up at the moment of the call, so a test does not hold on to an element that a later
 * render has replaced.
 */
const page = () => document.querySelector<HTMLElement>('[data-daily-day]')!
/**
 * Goes one element deeper than the marked wrapper, because the wrapper has display: contents and
 * therefore no box to click or measure.
 */
const commentBox = () => page().querySelector<HTMLElement>('[data-share-comment] > div')!

beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
  show(sampleDay)
})
afterEach(() => {
  endEdit()
  root.unmount()
})

test('a comment is written where it stands, line by line, and taken back', async () => {
  await userEvent.click(commentBox())
  // Control+A selects the sample comment first, so the typed text replaces it instead of being
  // added to it.
  await userEvent.keyboard('{Control>}a{/Control}천천히{Enter}그리고 즐겁게')
  expect(day().comment).toBe('천천히\n그리고 즐겁게')

  // The trailing Enter would leave an empty third line. Escape closes the editor, keeps the two
  // written lines and drops the empty one.
  await userEvent.keyboard('{Enter}{Escape}')
  expect(page().querySelector('textarea')).toBeNull()
  expect(day().comment).toBe('천천히\n그리고 즐겁게')
  expect(commentBox().textContent).toBe('천천히\n그리고 즐겁게')

  // One undo is enough to bring back the sample comment, so everything typed in the edit counts as
  // a single step.
  flushSync(() => plannerStore.undo())
  expect(commentBox().textContent).toBe('서두르지 말고,\n하나씩 끝까지')
})

test.each([
  ['긴', '아주 '],
  ['줄에', '둘째 '],
  ['끝', '드디어 '],
])('a press in front of “%s” in a comment writes there, wherever its lines end', async (word, typed) => {
  // The three words cover three places: inside the long first line, at its end just before the
  // line break, and on the last line. Each stands once in the text, so indexOf and the later
  // replace mean the same spot.
  const text = '여기에는 한 줄을 넘어서 이어지는 긴 이야기를 적어 두고 다음 줄에\n끝'
  flushSync(() => plannerStore.setComment(sampleDay, text))
  // The offsets below count within this first text node, so the comment has to be drawn as one
  // node.
  const shown = document.createTreeWalker(commentBox(), NodeFilter.SHOW_TEXT).nextNode()!
  const range = document.createRange()
  range.setStart(shown, shown.textContent!.indexOf(word))
  range.setEnd(shown, shown.textContent!.indexOf(word) + 1)
  const [letter, box] = [range.getBoundingClientRect(), commentBox().getBoundingClientRect()]
  // The point lies one pixel inside the left edge of the letter and halfway down it, which sets
  // the caret in front of the letter. A click position counts from the corner of the clicked
  // element: a letter at x 120 in a box at x 100 gives 21.
  const position = { x: letter.x + 1 - box.x, y: letter.y + letter.height / 2 - box.y }
  await userEvent.click(commentBox(), { position })
  await userEvent.keyboard(typed)
  expect(day().comment).toBe(text.replace(word, typed + word))
})

test('Enter in a comment that takes no further line parts the words', async () => {
  flushSync(() => plannerStore.setComment(sampleDay, ''))
  await userEvent.click(commentBox())
  await userEvent.keyboard('12{Enter}30{Enter}45{Enter}60{Enter}75{Enter}90{Enter}105')
  // Splitting at white space accepts a line break or a space between two numbers, so the test does
  // not fix the line at which the box is full. It fails when two numbers run together, as in
  // 90105.
  expect(day().comment.split(/\s/)).toEqual(['12', '30', '45', '60', '75', '90', '105'])
})

test('a day off hides the comment behind its stamp and keeps it', async () => {
  const toggle = page().querySelector('[aria-label^="COMMENT: "]')!
  await userEvent.click(toggle)
  const rows = () => [...document.querySelectorAll<HTMLElement>('[role^="menuitem"]')]
  await userEvent.click(rows().find((row) => row.textContent?.includes('DAY OFF'))!)
  expect(day()).toMatchObject({ dayOff: true, comment: '서두르지 말고,\n하나씩 끝까지' })
  expect(page().textContent).not.toContain('서두르지')
})

test('a heading with a menu takes a press on any part of its letters', () => {
  // Probes six points, one pixel inside the left and right edge at a quarter, half and three
  // quarters of the height. elementFromPoint returns the topmost element, so a layer lying over
  // part of the letters breaks the result. The points must also meet one and the same menu button.
  const menuAt = (heading: string) => {
    const word = [...page().querySelectorAll('text')].find(({ textContent }) => textContent === heading)!
    const { left, right, top, height } = word.getBoundingClientRect()
    const places = [0.25, 0.5, 0.75].flatMap((part) =>
      [left + 1, right - 1].map((x) => [x, top + part * height] as const),
    )
    const menus = places.map(([x, y]) => document.elementFromPoint(x, y)?.closest('[aria-haspopup="menu"]'))
    return menus.every((menu) => menu && menu === menus[0])
  }
  show(sampleEmptyDay)
  // Collects the headings that fail, so a failed expectation names them.
  expect(['COMMENT', 'TIMETABLE'].filter((heading) => !menuAt(heading))).toEqual([])
  flushSync(() => plannerStore.swapPage(sampleEmptyDay, 'tlog'))
  expect(menuAt('TIME OF DAY')).toBe(true)
})

test('a press on the date leads to any day of the planner', async () => {
  await userEvent.click(page().querySelector('[data-page-date]')!)
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowRight}')
  // The calendar starts from the sample day, 11 March 2026. PageDown moves to 11 April and ArrowUp
  // one week back, to 4 April.
  await userEvent.keyboard('{PageDown}{ArrowUp}{Tab}{Enter}')
  expect(currentPos().day).toBe('2026-04-04')
  expect(document.querySelector('[role="dialog"]')).toBeNull()
})

test('a habit is ticked on the day and stands in the plan of its month', async () => {
  flushSync(() => plannerStore.runMonthPlanOp('2026-03', { k: 'habitName', i: 2, text: '스트레칭' }))
  const box = () => page().querySelector<HTMLElement>('[data-habit-daily] button')!
  await userEvent.click(box())
  expect(box()).toHaveAccessibleName('스트레칭, 3월 11일, 함')
  // The habit with index 2 is kept under h2 in the record of the month, and the tick of the 11th
  // under its d11. The daily page writes to that record and keeps no copy of its own.
  expect(plannerStore.getState().data.ext['month-2026-03']!.h2).toMatchObject({ d11: 1 })
  flushSync(() => plannerStore.setHabitRowShown(false))
  expect(page().querySelector('[data-habit-daily]')).toBeNull()
})

test('tasks are laid out again once a missing face has loaded', () => {
  const { text } = day().tasks[0]!
  // True while one div holds exactly the text of the task. Once the text is broken over lines, no
  // single div matches.
  const onOneLine = () => [...page().querySelectorAll('div')].some((line) => line.innerHTML === text)
  expect(onOneLine()).toBe(true)
  // Letters four times as wide no longer fit one line, but the page learns of it through the
  // loadingdone event that follows.
  setDefaultMeasurer((part) => 4 * builtinMeasure(part))
  flushSync(() => document.fonts.dispatchEvent(new Event('loadingdone')))
  // Put back before the expectation, so a failed check cannot leave the wide letters to later
  // tests. The page keeps what it has drawn, as nothing renders in between.
  setDefaultMeasurer()
  expect(onOneLine()).toBe(false)
})

test('a page that is only looked at cannot be written on', async () => {
  show(sampleDay, false)
  expect(page().querySelector('textarea, [role="button"]')).toBeNull()
})

test('a typed character draws its line again and not the page', async () => {
  const { id, text } = day().tasks[0]!
  const drawn = await componentsDrawnBy(() => flushSync(() => plannerStore.setTaskText(sampleDay, id, `${text}!`)))
  expect(drawn.filter((name) => name === 'DailyTaskRow')).toHaveLength(1)
  expect(drawn).not.toEqual(expect.arrayContaining(['DailyRuling']))
  // A loose upper bound: small parts inside the row may be drawn too, a whole page of them may
  // not.
  expect(drawn.length).toBeLessThan(20)
})

test('leafing to another day keeps the sheet', async () => {
  const drawn = await componentsDrawnBy(() => show(sampleEmptyDay))
  expect(page().dataset.dailyDay).toBe(sampleEmptyDay)
  expect(drawn).not.toContain('PaperSheet')
  expect(drawn).not.toContain('DailyRuling')
})

test('a saying with its source stands as two proverb lines in a partner’s planner alone', () => {
  const { entry, data } = samplePlanner('ko')
  const isProverb = (code: string, comment: string) => {
    // Replaces the whole ext part, so the partner link is the one thing in it that can differ
    // between the cases.
    plannerStore.useMemoryBook(entry, { ...data, ext: { partner: { link: { c: code } } } })
    flushSync(() => plannerStore.setComment(sampleDay, comment))
    return commentBox().querySelector('[data-proverb]') !== null
  }
  const [code, saying] = ['A'.repeat(22), '“티끌 모아 태산”\n오늘도 한 문제']
  // The first case meets every condition, and the others break one each: a code that is too short,
  // a third line, and a missing closing quote.
  const cases = [
    isProverb(code, saying),
    isProverb('short', saying),
    isProverb(code, `${saying}\n더`),
    isProverb(code, saying.replace('”', '')),
  ]
  expect(cases).toEqual([true, false, false, false])
})
