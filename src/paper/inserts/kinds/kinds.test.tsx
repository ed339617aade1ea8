/*
 * Writes on inserted pages of several kinds through the real fields, menus and dialogs, and checks
 * both what is stored and what is shown. Most tests add a page to the sample day or open a planner
 * with a rule, act on the page, and read the planner's data again. Where two people write at once,
 * the second is played by a step put straight into the store while a field is open. Some texts
 * belong to the week or to another day rather than to the page, and those tests look for them
 * there. The last ones measure the drawing itself: text that must fit its cell, and components
 * that must stay still.
 */
import { componentsDrawnBy } from '../../../../tests/drawn-components.ts'
import { flushSync } from 'react-dom'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { insertTasksOf } from '../../../core/inserts/insert-tasks.ts'
import { findInsertPage, listInsertPages, type PageRequest } from '../../../core/inserts/pages.ts'
import type { InsertKind } from '../../../core/inserts/kinds.ts'
import { changedPages } from '../../../core/page-plan/changed-pages.ts'
import { extSet } from '../../../core/records/ext-bag.ts'
import { chooseWeekStart } from '../../../store/device/week-start.ts'
import { undoLabel } from '../../../store/history/labels.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { sampleDay } from '../../sample-planner.ts'
import { waitPaperFonts } from '../../text/font-waits.ts'
import '../../text/fonts.css'
import {
  bookId,
  choose,
  find,
  labelled,
  menuLabels,
  openPlanned,
  openPlanner,
  plannerData,
  showInsert,
  withPlannerPage,
} from '../testing.tsx'

withPlannerPage()

/**
 * The answer has the shape that the write methods of the store take, so a test can go on writing
 * to the page without its fields.
 */
async function add(k: InsertKind): Promise<PageRequest & { page: string }> {
  const made = plannerStore.inserts.addOne(bookId(), sampleDay, k)
  await showInsert(1)
  return { page: made?.ok ? made.id : '', k, at: `d:${sampleDay}`, pos: 'after' }
}

/**
 * A click lands in the middle of an element by default, which in a field of several rows would not
 * be the first one.
 */
const firstRow = { position: { x: 20, y: 4 } }
const shownText = () => find('[data-insert-page]').textContent
const tasksOf = (day: string) =>
  plannerStore
    .getState()
    .day(day)
    .tasks.map(({ text }) => text)

test('a monthly task is typed as one step, gets a date and a progress, and is sent to its day', async () => {
  const { page } = await add('mtask')
  const tasks = () => insertTasksOf(plannerData(), page)
  await userEvent.click(labelled('할 일 1'))
  // Enter goes on to the next row, so two tasks are typed in one go. The single undo that follows
  // takes away the second task whole and leaves the first.
  await userEvent.keyboard('여권 갱신 신청{Enter}둘째 줄{Escape}')
  plannerStore.undo()
  expect(tasks()).toMatchObject([{ text: '여권 갱신 신청', row: 0 }])

  await userEvent.click(labelled('기한 없음'))
  // The label is matched by its beginning, so whatever follows the date in it does not matter.
  await userEvent.click(find('[role=dialog] [aria-label^="3월 20일"]'))
  expect([tasks()[0]!.due, find('[data-due-dots]').dataset.dueDots]).toEqual(['2026-03-20', '2026-03-20'])
  await userEvent.click(labelled('기한 03.20 FRI'), { button: 'right' })
  await choose('기한 날 할 일로 보내기')
  expect(tasksOf('2026-03-20')).toEqual(['여권 갱신 신청'])

  await userEvent.click(labelled('할 일 1'), { button: 'right' })
  await choose('진행률', '100%')
  // A progress of 100% is enough to count the task as done, before its mark is pressed.
  expect(shownText()).toContain('DONE ○ 1 / 1')
  await userEvent.click(labelled('여권 갱신 신청, 완료'))
  // Pressing the mark changes `mark` and leaves the progress as it was.
  expect(tasks()[0]).toMatchObject({ mark: 2, pr: 100 })
})

// A row taken by somebody else must not cost either writer a task, nor interrupt the typing.
test('two who fill the same row of a list at once both keep their tasks', async () => {
  const { page } = await add('mtask')
  const texts = () => insertTasksOf(plannerData(), page).map(({ row, text }) => `${row} ${text}`)
  // Puts a finished task into the same record as the list, as if it came from another device, and
  // draws at once so that the open field meets it between two letters.
  const arrive = (id: string, row: number, text: string) =>
    flushSync(() =>
      plannerStore.stepEdit(undoLabel('edit'), (data) =>
        extSet(data, findInsertPage(data, page)!.ns, id, { k: 'task', in: page, row, text }),
      ),
    )
  await userEvent.click(labelled('할 일 1'))
  await userEvent.keyboard('mi')
  // The row is taken after 'mi'. The open task makes way to row 1, and 'lk' still reaches it,
  // which gives 'milk'.
  arrive('0', 0, 'bread')
  await userEvent.keyboard('lk')
  arrive('1', 2, 'rent')
  await userEvent.keyboard('{Enter}')
  // Enter has passed over 'rent' in row 2 to row 3. Now 'call' takes that row as well, and 'eggs'
  // ends up in row 4.
  arrive('2', 3, 'call')
  await userEvent.keyboard('eggs{Escape}')
  expect(texts()).toEqual(['0 bread', '1 milk', '2 rent', '3 call', '4 eggs'])
  // Whoever had to make way stays there.
  await userEvent.click(labelled('할 일 1'))
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}{Escape}')
  // Emptying a task removes it, and the rest keep their rows: none moves up into the free row 0.
  expect(texts()).toEqual(['1 milk', '2 rent', '3 call', '4 eggs'])
})

// The list has 15 rows, 0 to 14. The sixteenth task claims row 14, which is taken, and finds no
// other, so it stays stored and is told of in a notice.
test('a full list tells of the task that it has no row for, and shows it once one is free', async () => {
  const { page, ...request } = await add('mtask')
  const rows = Array.from({ length: 15 }, (_, row) => row)
  for (const row of rows) plannerStore.inserts.writeTask(bookId(), { page, ...request }, row, `task ${row}`)
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  expect(told()).toEqual([])
  const { ns } = findInsertPage(plannerData(), page)!
  plannerStore.stepEdit(undoLabel('edit'), (data) =>
    extSet(data, ns, 'Z', { k: 'task', in: page, row: 14, text: 'bread' }),
  )
  await expect.poll(told).toEqual(['bread'])
  // Writing an empty text frees row 3. The waiting task is then shown, and its notice goes away by
  // itself.
  plannerStore.inserts.writeTask(bookId(), { page, ...request }, 3, '')
  await expect.poll(told).toEqual([])
  expect(shownText()).toContain('bread')
})

test('a due date must be a date, and setting it again is no step', async () => {
  const request = await add('mtask')
  plannerStore.inserts.writeTask(bookId(), request, 0, 'a')
  const { ns, id } = insertTasksOf(plannerData(), request.page)[0]!
  const now = new Date('2030-01-01T00:00:00Z')
  // In order: null clears nothing, as no date was set; 30 February does not exist; the year 50 is
  // refused; the fourth is taken; the fifth equals what is stored.
  const answers = [null, '2026-02-30', '0050-01-01', '2026-03-20', '2026-03-20'].map((due) =>
    plannerStore.inserts.setInsertTaskDue(bookId(), ns, id, due, { now }),
  )
  expect(answers).toEqual([false, false, false, true, false])
  // The time of the change is the `now` that was passed in, which shows that the one accepted date
  // was stamped.
  expect(insertTasksOf(plannerData(), request.page)).toMatchObject([{ due: '2026-03-20', t: '2030-01-01T00:00:00Z' }])
})

test('a promised week plan shares its goal with the week, and sends its lines', async () => {
  openPlanned({ inserts: [{ card: 'wplan', place: 'weekBefore' }] })
  // Slot -1 lies before the week, where the rule puts its page.
  await showInsert(-1, '2026-03-09')
  await userEvent.click(labelled('이번 주 목표'), firstRow)
  await userEvent.keyboard('푹 쉬기{Escape}')
  // The goal is stored with the week itself, so writing it does not turn the promised page into a
  // stored one.
  expect([plannerData().weeks['2026-03-09']?.goal, listInsertPages(plannerData())]).toEqual(['푹 쉬기', []])

  await userEvent.click(labelled('일요일 계획'), firstRow)
  // The second Enter leaves an empty line between the two plans; the menu offers an item for each
  // written line and none for the empty one.
  await userEvent.keyboard('등산{Enter}{Enter}장보기{Escape}')
  await userEvent.click(labelled('일요일 계획'), { button: 'right' })
  expect(menuLabels()).toEqual(['그 날 할 일로 보내기 — 등산', '그 날 할 일로 보내기 — 장보기'])
  await choose('그 날 할 일로 보내기 — 장보기')
  // The week begins on Monday 9 March, so its Sunday is the 15th.
  expect(tasksOf('2026-03-15')).toEqual(['장보기'])
})

test('the plan of a Sunday stays on its date, whatever day weeks begin on and when it was written', async () => {
  // Registered first so that it runs even if the test fails: the chosen week start outlives a
  // single test and would shift the weeks of the next.
  onTestFinished(() => chooseWeekStart('monday'))
  const rule = '0B1C2D3E-0000-4000-8000-0000000000A1'
  // An older page of the week of Monday 2 March. Its seventh day, `d7`, is Sunday 8 March, and the
  // words must stay on that date.
  const old = { k: 'wplan', at: 'w:2026-03-02', pos: 'before', t: '2026-03-01T00:00:00Z', r: rule, d7: '옛 글' }
  openPlanner({
    layout: { [rule]: { k: 'wplan', place: { every: 'week', at: 'before' }, on: true } },
    'ins-2026-03': { OLD: old },
  })
  /** Each Sunday of the month with its plan, as the pages show it that begin on these days. */
  const sundays = async (...pages: string[]) => {
    const shown = []
    for (const day of pages) {
      // Takes what stands between SUN and the next Monday, or the end of the text. In weeks that
      // begin on Monday the Sunday comes last, so both endings are needed.
      await showInsert(-1, day)
      shown.push(/SUN(3\..*?)(?:MON\d|$)/.exec(shownText()!)?.[1])
    }
    return shown
  }
  const write = async (words: string) => {
    await userEvent.click(labelled('일요일 계획'), firstRow)
    await userEvent.keyboard(`${words}{Escape}`)
  }
  expect(await sundays('2026-03-02', '2026-03-09')).toEqual(['3.8옛 글', '3.15'])
  // Writes on the page shown last, that of 9 March, and thus on Sunday the 15th.
  await write('등산')

  chooseWeekStart('sunday')
  // Each page now begins with its Sunday, and the same words must turn up there. The 8th is asked
  // for last so that the next writing goes to it, where the old page still holds the text.
  expect(await sundays('2026-03-15', '2026-03-01', '2026-03-08')).toEqual(['3.15등산', '3.1', '3.8옛 글'])
  // It can be written anew where it stands.
  await write('{Control>}a{/Control}{Backspace}새 글')
  // Undo finds these words in sight, though another page keeps them.
  const { data } = plannerStore.getState()
  plannerStore.undo()
  // The changed plan has to be reported by its date, not by the page that stores it, or undo would
  // not know that the words are in view.
  expect(changedPages(data, plannerData()).flat()).toContain('plan:2026-03-08')
  plannerStore.redo()
  expect(await sundays('2026-03-22')).toEqual(['3.22'])
  await write('낮잠')

  expect(await sundays('2026-03-08', '2026-03-15', '2026-03-22')).toEqual(['3.8새 글', '3.15등산', '3.22낮잠'])
  chooseWeekStart('monday')
  // Back on weeks from Monday, the three plans, written under different week starts, still stand
  // on their own dates.
  expect(await sundays('2026-03-02', '2026-03-09', '2026-03-16')).toEqual(['3.8새 글', '3.15등산', '3.22낮잠'])
})

// Stars and review are read from the record of the week that holds the sample day, not from the
// inserted page.
test('the stars and the review of a week’s review are the week’s own', async () => {
  await add('wsum')
  const week = () => plannerData().weeks['2026-03-09']
  await userEvent.click(labelled('별 3개'))
  await userEvent.click(labelled('한 주 돌아보기'), firstRow)
  await userEvent.keyboard('좋았다{Escape}')
  expect(week()).toMatchObject({ stars: 3, review: '좋았다' })
  // Pressing the star that is already set takes the rating back to 0.
  await userEvent.click(labelled('별 3개'))
  expect(week()?.stars).toBe(0)
})

test('what is more than a title takes goes on in the lines below, as one step, and so does the caret', async () => {
  const { page } = await add('note')
  // Sends a paste event with its own data to the focused field, so the clipboard of the system is
  // not needed.
  const paste = async (text: string) => {
    await userEvent.click(labelled('제목'))
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', text)
    document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }))
  }
  const written = () => {
    const { title, text } = findInsertPage(plannerData(), page)!.item
    return [title, text]
  }
  await paste('합창단\n김서연\n이준호\n')
  await userEvent.keyboard('a{Escape}')
  // The first line stays as title and the rest goes below. The line break at the end of the paste
  // leaves the caret in a new line, where the 'a' lands.
  expect(written()).toEqual(['합창단', '김서연\n이준호\na'])
  await paste('최민지\n정우진\n한소율')
  // The title is already written, so all three pasted lines go below the text that is there.
  expect(written()).toEqual(['합창단', '김서연\n이준호\na\n최민지\n정우진\n한소율'])
  // Three steps: the first paste, the letter, and the second paste. Three undos bring the page
  // back to empty.
  for (let step = 0; step < 3; step++) plannerStore.undo()
  expect(written()).toEqual([undefined, undefined])

  await userEvent.click(labelled('제목'))
  // 42 characters long. After 'a day' and a line break, 6 characters, it would make 48 in the
  // title, so the whole second line goes below.
  const sentence = 'today we went to the museum and saw it all'
  await userEvent.keyboard(`a day{Enter}${sentence}`)
  expect(written()).toEqual(['a day', sentence])
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard(`{Control>}a{/Control}${sentence}{Enter}and then home{Escape}`)
  // The title keeps the first 40 characters and drops the last two. What follows Enter is added
  // under the lines that already stand there.
  expect(written()).toEqual([sentence.slice(0, 40), `${sentence}\nand then home`])

  // In the middle it finds no room.
  const full = `a day\n${sentence.slice(0, 34)}`
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard(`{Control>}a{/Control}{Delete}{Escape}`)
  await userEvent.click(labelled('제목'))
  await userEvent.keyboard(`${full.replace('\n', '{Enter}')}{ArrowUp}{Home}xy{Escape}`)
  expect(written()).toEqual([full, `${sentence}\nand then home`])
})

test('what is too long for a cell of a month plan stays stored, and ends in "…" inside the cell', async () => {
  // The cut depends on measured widths, so the real fonts must be there before anything is drawn.
  await waitPaperFonts()
  const request = await add('mplan')
  const text = '아주 길어서 두 줄에는 다 들어가지 않는 하루의 계획을 적어 둔다'
  flushSync(() => plannerStore.inserts.writeField(bookId(), request, 'c5', text))
  // The shown words are drawn in the element just before the field that bears the label.
  const last = labelled('3월 5일').previousElementSibling as HTMLElement
  // The one pixel allows for rounding, as both widths are whole numbers.
  expect([last.textContent.at(-1), last.scrollWidth <= last.clientWidth + 1]).toEqual(['…', true])
  expect(findInsertPage(plannerData(), request.page)?.item.c5).toBe(text)
})

test.each([
  ['mplan', (request: PageRequest, text: string) => plannerStore.inserts.writeField(bookId(), request, 'c5', text)],
  ['mtask', (request: PageRequest, text: string) => plannerStore.inserts.writeTask(bookId(), request, 3, text)],
] as const)(
  'a letter on a page of kind %s draws its own field again, and no other nor the ruling',
  async (kind, write) => {
    const request = await add(kind)
    // The first write stores the page and may draw more. It is kept out of the count so that what
    // follows measures a single letter.
    write(request, 'a')
    const drawn = await componentsDrawnBy(() => flushSync(() => write(request, 'ab')))
    // The list must hold exactly one name. A second field, the ruling or `Host` in it would mean
    // that the shared `page` object had changed with the text.
    expect(drawn.filter((name) => /^(RuledTextField|InsertRuling|Host)\d*$/.test(name))).toEqual(['RuledTextField'])
  },
)
