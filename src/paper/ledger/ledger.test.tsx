/*
 * Types, clicks and pastes into ledger sheets, month and week pages and dialogs in a real browser,
 * then compares what the planner stores with what the page shows. Each test opens a planner of its
 * own first, since the planner store is shared by the whole module; `stored` then reads a sheet,
 * `own` a record under `lgr`, and `band` a total on the page. Amounts on sheets stay the text that
 * was typed, while payments, budgets and balances are stored in hundredths. Tests that rely on the
 * ledger's own Tab order switch it on with `followTab`.
 */
import { flushSync } from 'react-dom'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { addMonthsToKey } from '../../core/calendar/months.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { weekColumnX } from '../../core/pads/geometry.ts'
import { locOnPage } from '../../core/pads/paper-page.ts'
import { rowsBelow, SHEET_ROWS } from '../../core/ledger/rows.ts'
import type { ExtBag, ExtRecord } from '../../core/records/types.ts'
import { todayKey } from '../../store/nav/moves.ts'
import type { PagePosition } from '../../store/nav/position.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { followWriting } from '../../ui/input/still-writing.ts'
import { closeFloating } from '../../ui/overlays/floating.tsx'
import { endEdit } from '../../ui/state/editing.ts'
import { ledgerToolsStore } from '../../ui/state/ledger-tools.ts'
import {
  bookId,
  choose,
  editedKey,
  find,
  labelled,
  openPlanned,
  openPlanner,
  plannerData,
  pressButton,
  showPage,
  withPlannerPage,
} from '../inserts/testing.tsx'
import { followTab } from '../fields/reading-order.ts'
import { letGoWithPlanner } from '../gestures/let-go.ts'
import { datedPaperPage } from '../pads/page-in-front.ts'
import { bookRenderKey } from '../picture/content-key.ts'
import { sampleDay } from '../sample-planner.ts'
import { closeLedgerDialog } from './dialog-store.ts'
import { LedgerDialogHost } from './dialogs/host.tsx'

withPlannerPage()

const month = sampleDay.slice(0, 7)
/**
 * Fields may replace the defaults, so a month's or a week's sheet is made here with another `k`.
 * The `t` tells several sheets of one day apart and orders them.
 */
const sheet = (fields: ExtRecord = {}, t = '1'): ExtRecord => ({
  k: 'ledger',
  at: `d:${sampleDay}`,
  pos: 'after',
  t,
  ...fields,
})
/**
 * 3,100,000 hundredths are 31,000 won. Split over a month of 31 days, that is 1,000 won a day, on
 * which several totals below rest.
 */
const rent = { k: 'sub', name: '월세', amt: 3_100_000, every: 'm', on: 1, from: `${month}-01`, mode: 'split' }
/**
 * Looks the sheet up anew at each call, so the result is never an older state. It throws if the
 * sheet is not there.
 */
const stored = (id = 'A') => findInsertPage(plannerData(), id)!.item
/**
 * Gives undefined for a record that does not exist, which the tests on deleting and on discarded
 * input ask for.
 */
const own = (id: string) => plannerData().ext.lgr?.[id]
const click = (selector: string) => userEvent.click(find(selector))
const band = (name: string) => find(`[data-ledger-band="${name}"]`).textContent
/**
 * Closes a dialog that an earlier page left open, then shows the page together with the host that
 * draws the ledger's dialogs.
 */
const show = (position: Parameters<typeof showPage>[0], selector: string) => {
  closeLedgerDialog()
  return showPage(position, selector, <LedgerDialogHost />)
}

/**
 * Opens a planner with these sheets in the sample month and shows the one at the slot; slot 1 is
 * the first sheet behind the day.
 */
function showSheet(sheets: Record<string, ExtRecord>, lgr: Record<string, ExtRecord> = {}, slot = 1) {
  openPlanner({ [`ins-${month}`]: sheets, lgr })
  return show({ slot }, '[data-ledger-band]')
}

function undoByKey(): void {
  // Steps back through the store itself; no key event is sent.
  plannerStore.undo()
}

test('Tab goes from a new amount to the next row that lacks something, and through written rows one by one', async () => {
  // `followTab` starts at once and returns what ends it, so the listener is gone before the next
  // test even if this one fails.
  onTestFinished(followTab())
  await showSheet({ A: sheet({ li1: '우유', la1: '700' }) })
  await click('[data-ledger-band-tap="e"]')
  // Row 1 is complete, so Tab from the new amount in row 0 passes it and lands on the item of row
  // 2; two more Tabs lead over its category to its amount.
  await userEvent.keyboard('12{Tab}빵{Tab}{Tab}34{Escape}')
  expect(stored()).toMatchObject({ la0: '12', li1: '우유', la1: '700', li2: '빵', la2: '34' })
  // Now row 0 has its amount already, and the same Tab goes to row 1 although nothing is lacking
  // there.
  await click('[data-ruled-field$="|la0"]')
  // An input method that heard of a change would begin anew in the middle of the next item.
  const heard = () => ['inputmode', 'spellcheck'].map((name) => document.activeElement!.getAttribute(name))
  const ofAmount = heard()
  await userEvent.keyboard('{Tab}')
  expect(editedKey()).toMatch(/li1$/)
  expect(heard()).toEqual(ofAmount)
})

// Row 1 holds an income with every field filled. After a correction in row 0, Enter has to pass it
// and stop at the item of row 2.
test.each([
  ['an item', 'li0'],
  ['a category', 'lc0'],
])('whoever corrects %s and writes on begins the next expense, and leaves the amount below alone', async (_, field) => {
  onTestFinished(followTab())
  const fee = { li1: '상담', lc1: '일', la1: '+120000', lk1: 'i' }
  await showSheet({ A: sheet({ li0: '주유', lc0: '차', la0: '50000', ...fee }) })
  await click(`[data-ruled-field$="|${field}"]`)
  await userEvent.keyboard('{End}!{Enter}')
  // The caret stands where the words go.
  expect(editedKey()).toMatch(/li2$/)
  await userEvent.keyboard('toll{Tab}car{Tab}2400{Enter}')
  // Spreading `fee` into the expectation proves that row 1 kept its item, category, amount and
  // kind.
  expect(stored()).toMatchObject({ ...fee, li2: 'toll', lc2: 'car', la2: '2400' })
  // Tab leads to the category of the same expense.
  await click('[data-ruled-field$="|li1"]')
  await userEvent.keyboard('{Tab}house{Escape}')
  // Words that are added to a category which has some already get a blank before them.
  expect(stored()).toMatchObject({ li1: '상담', lc1: '일 house' })
})

test('Enter and Tab lead to an amount that does not count, and the next one takes its place', async () => {
  onTestFinished(followTab())
  // Row 0 lacks an amount and row 1 has one that cannot be read, which is treated as lacking too.
  await showSheet({ A: sheet({ li0: 'tape', li1: 'buckets', la1: '3x6', li2: 'ice', la2: '7' }) })
  await click('[data-ruled-field$="|li1"]')
  // Enter leads from the item to '3x6', and 18 replaces that text instead of being added to it.
  await userEvent.keyboard('{Enter}18{Escape}')
  expect(stored()).toMatchObject({ li1: 'buckets', la1: '18', li2: 'ice', la2: '7' })
  // With '3x6' back in row 1, Tab from the amount of row 0 stops there, because that row is once
  // more incomplete.
  undoByKey()
  await click('[data-ruled-field$="|la0"]')
  await userEvent.keyboard('4{Tab}')
  expect(editedKey()).toMatch(/li1$/)
})

test('Enter asks for the item of an amount that came first, and the next payment begins at its amount again', async () => {
  onTestFinished(followTab())
  await showSheet({ A: sheet({ li1: '우유' }) })
  await click('[data-ledger-band-tap="e"]')
  // 3200 goes to row 0 and Enter asks for its item. The next amount skips row 1, whose item was
  // there before, and 7750 lands in row 2.
  await userEvent.keyboard('3200{Enter}주차{Enter}7750{Enter}')
  expect(editedKey()).toMatch(/li2$/)
  await userEvent.keyboard('커피{Enter}+500{Enter}900{Escape}')
  // The plus makes row 3 an income, stored as `lk3`. The 900 typed straight after it ends as the
  // amount of row 4 and does not become the item of row 3.
  expect(stored()).toEqual(
    sheet({ li0: '주차', la0: '3200', li1: '우유', li2: '커피', la2: '7750', la3: '+500', lk3: 'i', la4: '900' }),
  )
  // Whoever goes to an item by themselves may call it by a number.
  await click('[data-writing-place$="|li3"]')
  await userEvent.keyboard('4711{Enter}')
  expect([stored().li3, editedKey()]).toEqual(['4711', expect.stringMatching(/li4$/)])
})

test('amounts go on down the rows, and what cannot be read stays in its row', async () => {
  onTestFinished(followTab())
  const items = { li0: 'taxi', la0: '12', li1: 'bus', li2: 'bread', li3: 'milk' }
  await showSheet({ A: sheet(items) })
  await click('[data-ruled-field$="|la0"]')
  // Enter goes down to rows that have an item and lack an amount, so 45 and 'later' land in rows 1
  // and 2.
  await userEvent.keyboard('{End}3{Enter}45{Enter}later{Escape}')
  expect(stored()).toEqual(sheet({ ...items, la0: '123', la1: '45', la2: 'later' }))
  // Text that is no amount is kept as it was typed, and its row is marked instead of being
  // cleared.
  expect(find('[data-ledger-bad="2"]')).not.toBeNull()
})

// The cases pair a stored amount with keys and the text that must be left. Where the old text does
// not count, such as '300x50' or '?', typed digits replace it; where it counts, the edit is an
// ordinary one, so '120' becomes '125'.
test.each([
  ['Health', '{End}{Backspace}', 'Healt'],
  ['Health', '{End}y', 'Healthy'],
  ['Health', '{Home}7.99', '7.99Health'],
  ['Health', '{Control>}a{/Control}{Backspace}140', '140'],
  ['Health', '{Control>}a{/Control}{Backspace}later', 'later'],
  ['12 each', '{End}{Backspace}', '12 eac'],
  ['12 each', '{Home}{Delete}3', '32 each'],
  ['120', '{End}{Backspace}5', '125'],
  ['300x50', '450', '450'],
  ['5만x2', '10만', '10만'],
  ['12 eur', '15', '15'],
  ['?', '99', '99'],
  ['4 ', '{End}{Backspace}5', '5'],
  ['4', '{End} {Escape}', '4'],
  ['4', '{End} 500', '4 500'],
  ['30000', '오만원정', '오만원정'],
  ['30000', '{End} 외상', '30000 외상'],
  ['30만', '{Control>}a{/Control}+45만원', '+45만원'],
])('an amount of “%s” after %s is “%s”', async (before, keys, after) => {
  await showSheet({ A: sheet({ li0: 'patch', la0: before }) })
  await click('[data-ruled-field$="|la0"]')
  await userEvent.keyboard(`${keys}{Escape}`)
  expect(stored()).toMatchObject({ li0: 'patch', la0: after })
  // None of these edits may be taken for the start of another entry, as words over a counted
  // amount are in the test below.
  expect(stored().li1).toBeUndefined()
})

// Covers typing behind the amount, over a selection and into an emptied field. Each time the word
// becomes the item of row 1, and 700 stays in row 0 although the field was empty for a moment.
test('words typed over an amount that counts begin the next entry, and never take its place', async () => {
  onTestFinished(followTab())
  for (const keys of ['커피', '{Control>}a{/Control}커피', '{Control>}a{/Control}{Backspace}커피']) {
    // Every way starts from a fresh sheet, so the row begun by the one before cannot stand in for
    // it.
    await showSheet({ A: sheet({ li0: '빵', la0: '700' }) })
    await click('[data-ruled-field$="|la0"]')
    await userEvent.keyboard(`${keys}{Tab}{Tab}4500{Escape}`)
    expect(stored()).toMatchObject({ li0: '빵', la0: '700', li1: '커피', la1: '4500' })
  }
})

// Two of the texts are amounts written out in words, which count; the other two do not and get the
// mark.
test.each([
  ['일금 오만원정', '−50,000원'],
  ['壹萬五千', '−15,000원'],
  ['외상', '?'],
  ['1204호', '?'],
])('“%s” in the place of an amount stays there, however that is left', async (text, shown) => {
  onTestFinished(followTab())
  // Enter, Tab, Escape and a click elsewhere end the edit by different paths, and none may move
  // the text or drop it.
  const leave = [
    () => userEvent.keyboard('{Enter}'),
    () => userEvent.keyboard('{Tab}'),
    () => userEvent.keyboard('{Escape}'),
    () => click('[data-writing-place$="|li8"]'),
  ]
  for (const end of leave) {
    await showSheet({ A: sheet({ li0: '종이' }) })
    await click('[data-ruled-field$="|li0"]')
    // Two Tabs go from the item over the category to the amount.
    await userEvent.keyboard(`{Tab}{Tab}${text}`)
    await end()
    expect(stored()).toEqual(sheet({ li0: '종이', la0: text }))
    const bad = find('[data-ledger-bad="0"]')
    // A mark takes precedence; without one the total shows how the text was read.
    expect(bad ? '?' : band('SPEND')).toBe(shown)
  }
})

test('an amount that an arrow leads to goes on without a blank', async () => {
  onTestFinished(followTab())
  const items = { li0: 'fish', li1: 'leek', li2: 'rice' }
  await showSheet({ A: sheet({ ...items, la0: '53', la1: '1,', la2: '9000' }) })
  await click('[data-ruled-field$="|la1"]')
  // Digits join what stands there: '53' and 5600 give '535600', '1,' and 200 give '1,200'. The
  // last two arrows write nothing and must leave '9000원' alone.
  await userEvent.keyboard('{ArrowUp}5600{ArrowDown}200{ArrowDown}원{ArrowDown}{ArrowUp}{Escape}')
  expect(stored()).toMatchObject({ ...items, la0: '535600', la1: '1,200', la2: '9000원' })
})

// A row with an item alone has to survive the way to its category and back. The word typed on
// returning is added behind a blank, which gives 'fuel oil'.
test('an item stays while its first category is written and Shift+Tab leads back to it', async () => {
  onTestFinished(followTab())
  await showSheet({ A: sheet({ li0: 'fuel' }) })
  await click('[data-ruled-field$="|lc0"]')
  await userEvent.keyboard('car{Shift>}{Tab}{/Shift}oil{Escape}')
  expect(stored()).toMatchObject({ li0: 'fuel oil', lc0: 'car' })
})

test('amounts and categories that come after their items go down the rows with Tab, to the last one', async () => {
  onTestFinished(followTab())
  const items = Object.fromEntries(rowsBelow(SHEET_ROWS).map((row) => [`li${row}`, `${row}`]))
  // Row 10 has an amount already, so the way down leads from row 9 to row 11.
  await showSheet({ A: sheet({ ...items, la10: '1' }) })
  await click('[data-ruled-field$="|lc8"]')
  // From an amount the next two Tabs pass the item of the following row and reach its category.
  // After 6 three Tabs are needed, as row 11 gets no category.
  await userEvent.keyboard('식비{Tab}5{Tab}{Tab}교통{Tab}6{Tab}{Tab}{Tab}7{Tab}')
  expect(stored()).toEqual(
    expect.objectContaining({ ...items, lc8: '식비', la8: '5', lc9: '교통', la9: '6', la11: '7' }),
  )
  // Behind the last row nothing is being edited any more.
  expect(editedKey()).toBeNull()
})

test('Tab from the last free row leads to no other field, where the next payment would be lost', async () => {
  onTestFinished(followTab())
  // Eleven of the twelve rows are taken, so the press on the total begins in row 11.
  const written = Object.fromEntries(Array.from({ length: 11 }, (_, row) => [`la${row}`, '1']))
  await showSheet({ A: sheet(written) })
  await click('[data-ledger-band-tap="e"]')
  await userEvent.keyboard('12{Tab}')
  // Tab behind a new amount ends the edit, because a payment typed on blindly would otherwise land
  // in some other text of the page.
  expect([editedKey(), stored()]).toEqual([null, expect.objectContaining({ la11: '12' })])
  await click('[data-ruled-field$="|la11"]')
  // An amount that was there before is different: Tab from it goes on to the next field of the
  // page as usual.
  await userEvent.keyboard('{Tab}')
  expect(editedKey()).toMatch(/text$/)
})

test('a payment for which there is no row left goes into no other text', async () => {
  onTestFinished(followTab())
  followWriting()
  // All rows have amounts, so the press finds none to begin in, and the keys that follow must
  // vanish without a trace.
  const written = Object.fromEntries(rowsBelow(SHEET_ROWS).map((row) => [`la${row}`, '1']))
  await showSheet({ A: sheet(written) })
  await click('[data-ledger-band-tap="e"]')
  await userEvent.keyboard('12{Tab}bread{Tab}food')
  expect([editedKey(), stored()]).toEqual([null, sheet(written)])
})

test('a payment that is begun in the place of the last amount of a full sheet goes into no other text, nor does it change that', async () => {
  onTestFinished(followTab())
  followWriting()
  const written = Object.fromEntries(
    rowsBelow(SHEET_ROWS).flatMap((row) => [
      [`li${row}`, 'ice'],
      [`la${row}`, '1'],
    ]),
  )
  await showSheet({ A: sheet(written) })
  // The click is on the row before the last. Enter leads to the amount of the last row, where a
  // word would begin the next entry, but no row is left for one.
  await click(`[data-writing-place$="|la${SHEET_ROWS - 2}"]`)
  await userEvent.keyboard('{Enter}bread{Tab}food{Tab}12{Enter}')
  // The full comparison also shows that the counted amount on which the word was typed is
  // unchanged.
  expect([editedKey(), stored()]).toEqual([null, sheet(written)])
})

test('Enter behind the last amount of a sheet says that no row is left', async () => {
  const last = SHEET_ROWS - 1
  // Fills every row above the last, so the entry typed below takes the final free one.
  const written = rowsBelow(last).flatMap((row) => [
    [`li${row}`, 'ice'],
    [`la${row}`, '1'],
  ])
  await showSheet({ A: sheet(Object.fromEntries(written)) })
  await click(`[data-writing-place$="|li${last}"]`)
  await userEvent.keyboard('tea{Enter}5{Enter}')
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  // The notice is polled for, as it need not be there when the keys are done.
  await expect.poll(told).toEqual([expect.stringContaining('더 쓸 줄이 없어요')])
  // The entry itself is stored; it is just the row after it that is missing.
  expect([editedKey(), stored()]).toMatchObject([null, { [`li${last}`]: 'tea', [`la${last}`]: '5' }])
})

test('a press on a total starts a row at its amount, and the totals follow each key', async () => {
  await showSheet({ A: sheet() })
  await click('[data-ledger-band-tap="e"]')
  await userEvent.keyboard('1만')
  expect(band('SPEND')).toBe('−10,000원')
  // Row 0 becomes '1만 2천', that is 12,000. The minus of -500 is just the sign of an expense, and
  // '5천엔' is in another currency and gets a mark.
  await userEvent.keyboard(' 2천{Enter}-500{Enter}5천엔{Escape}')
  await click('[data-ledger-band-tap="s"]')
  await userEvent.keyboard('3000{Escape}')
  // The chip turns the 12,000 of row 0 from an expense into income, which leaves 500 as the
  // spending.
  await click('[data-ledger-row="0"] [data-ledger-kind]')
  expect(['SPEND', 'SAVE', 'INCOME'].map(band)).toEqual(['−500원', '3,000원', '+12,000원'])
  expect([1, 2, 3].map((row) => find(`[data-ledger-row="${row}"]`).textContent)).toEqual([
    '−500원',
    '?5천엔',
    '저축3,000원',
  ])

  // Removing the row takes its amount out of the total for savings as well.
  await userEvent.click(find('[data-ledger-row="3"] [data-ruled-field]'), { button: 'right' })
  await choose('이 줄 지우기')
  expect(band('SAVE')).toBe('0원')
})

test('a row that is left without words keeps no sign and no category for the next expense', async () => {
  onTestFinished(followTab())
  // Writing renews `t`, so it is compared as any string while the other fields have to match
  // exactly.
  const t = expect.any(String)
  await showSheet({ A: sheet({ lk0: 'i', li0: '용돈' }) })
  await click('[data-ruled-field$="|li0"]')
  // Emptying the item of a row that had nothing else must also remove its `lk0`, or the next
  // expense in that row would count as income.
  await userEvent.keyboard('{Control>}a{/Control}{Backspace}{Escape}')
  expect(stored()).toEqual({ ...sheet(), t })
  // Joins the kind of the chip with the text of the row, so a sign or a category that is merely
  // shown is noticed as well as a stored one.
  const shown = () => find('[data-ledger-kind]').dataset.ledgerKind + find('[data-ledger-row="0"]').textContent
  const empty = shown()
  // A press on the total for savings or income changes how the empty row looks, but Escape without
  // a word restores it and stores nothing.
  for (const kind of ['s', 'i']) {
    await click(`[data-ledger-band-tap="${kind}"]`)
    expect(shown()).not.toBe(empty)
    await userEvent.keyboard('{Escape}')
    await expect.poll(shown).toBe(empty)
    expect(stored()).toEqual({ ...sheet(), t })
  }
  // Item and kind left in one step, so a single undo brings both back.
  undoByKey()
  expect(stored()).toMatchObject({ lk0: 'i', li0: '용돈' })
  // Row 0 is taken again, so the new income begins in row 1 and keeps its kind when a category is
  // chosen before any amount.
  await click('[data-ledger-band-tap="i"]')
  await click('[data-ledger-catpick="1"]')
  await choose('식비')
  expect(stored()).toMatchObject({ lk1: 'i', lc1: '식비' })
  // Also of one that was begun as savings.
  await click('[data-ledger-band-tap="s"]')
  await click('[data-ledger-row="2"] [data-ledger-kind]')
  await click('[data-ledger-catpick="2"]')
  await choose('식비')
  expect(stored()).toMatchObject({ lk2: 'i', lc2: '식비' })
})

test('a minus that is typed is the one that an expense shows, and a refund from before stays one', async () => {
  // A stored '-300' in an expense row is a refund, which lowers the spending.
  await showSheet({ A: sheet({ la1: '-300', la2: '5000', lk2: 'i' }) })
  await click('[data-ledger-band-tap="e"]')
  await userEvent.keyboard('-75')
  const typed = (document.activeElement as HTMLTextAreaElement).value
  // The field keeps the typed minus while '75' is stored. The spending is 75 − 300 = −225, shown
  // as +225.
  expect([typed, stored().la0, band('SPEND')]).toEqual(['-75', '75', '+225원'])
  await click('[data-ruled-field$="|la1"]')
  await userEvent.keyboard('{End}0')
  await click('[data-ruled-field$="|la2"]')
  await userEvent.keyboard('{Home}-{Escape}')
  expect(stored()).toMatchObject({ la1: '-3000', la2: '5000' })
  // The minus before the income of row 2 turns it into an expense stored as '5000'. So the
  // spending is 75 − 3,000 + 5,000 = 2,075 and no income is left.
  expect(['SPEND', 'INCOME'].map(band)).toEqual(['−2,075원', '0원'])
  // What the field holds means the same once more.
  await click('[data-ruled-field$="|la1"]')
  // In a row that held a refund, typing the same text again means a refund and not the sign of an
  // expense.
  await userEvent.keyboard('{Control>}a{/Control}-3000{Escape}')
  expect(stored()).toMatchObject({ la1: '-3000' })
})

// The plus outweighs the press on the total for spending with which the row began. The chip has
// the last word: pressed later it makes the same amount an expense.
test('an amount that is begun with a plus is income, unless its chip is pressed afterwards', async () => {
  await showSheet({ A: sheet() })
  await click('[data-ledger-band-tap="e"]')
  await userEvent.keyboard('+845,000{Escape}')
  expect(['SPEND', 'INCOME'].map(band)).toEqual(['0원', '+845,000원'])
  await click('[data-ledger-row="0"] [data-ledger-kind]')
  expect(['SPEND', 'INCOME'].map(band)).toEqual(['−845,000원', '0원'])
})

test('an amount that is still to be written follows the press on its sign', async () => {
  await showSheet({ A: sheet() })
  await click('[data-ledger-band-tap="e"]')
  // The sign is changed while the row is still empty, so the choice has to wait for the amount
  // that follows.
  await click('[data-ledger-row="0"] [data-ledger-kind]')
  await userEvent.keyboard('500{Escape}')
  expect(['SPEND', 'INCOME'].map(band)).toEqual(['0원', '+500원'])
})

test('two amounts that are pasted as lines are not read as one, and the month marks the day whose sum lacks them', async () => {
  openPlanned({ m: 'ledger' }, { [`ins-${month}`]: { A: sheet() } })
  await show({ slot: 1 }, '[data-ledger-band]')
  await click('[data-ledger-band-tap="e"]')
  const field = document.activeElement as HTMLTextAreaElement
  // The value is set directly and announced by an input event, since a line break from the
  // keyboard would act as Enter.
  field.value = '500\n700'
  field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  await userEvent.keyboard('{Escape}')
  // Neither 1,200 nor 500,700 may be counted: the row shows both amounts with a gap and a mark,
  // and the total stays 0.
  expect([band('SPEND'), find('[data-ledger-row="0"]').textContent]).toEqual(['0원', '?500  700'])
  await show({ kind: 'monthly' }, '[data-ledger-cal-day]')
  // The mark reaches the calendar too, so the day's sum is not mistaken for a complete one.
  expect(find(`[data-ledger-cal-day="${sampleDay}"]`).textContent).toContain('?')
  expect(find(`[data-ledger-open-day="${sampleDay}"]`).title).toContain('금액을 읽지 못했어요')
})

test('whoever has written an amount in another currency is told why it is not counted', async () => {
  await showSheet({ A: sheet() })
  await click('[data-ledger-band-tap="e"]')
  await userEvent.keyboard('£32.10{Escape}')
  expect(band('SPEND')).toBe('0원')
  // The reason stands at the row as a title and comes once more as a notice.
  const why = '다른 통화라 세지 않았어요 — 원으로 적어 주세요'
  expect(find('[data-ledger-bad]').title).toBe(why)
  await expect.poll(() => plannerStore.getState().notices.map(({ message }) => message)).toContain(why)
})

/** As it is typed, and what a ledger in won and one in dollars show of it: what it counts, its mark, or nothing for a name. */
const written: [typed: string, won: string, dollars: string][] = [
  ['1,200', '1,200원', '$1,200.00'],
  ['62,00', '?', '$62.00'],
  ['28.000', '?', '?'],
  ['3만5천', '35,000원', '$35,000.00'],
  ['천원', '1,000원', '?'],
  ['삼만오천', '35,000원', '$35,000.00'],
  ['７，８００', '7,800원', '$7,800.00'],
  ['7 800', '7,800원', '$7,800.00'],
  ['₩7800', '7,800원', '?'],
  ['7800dnjs', '7,800원', '?'],
  ['4.50$', '?', '$4.50'],
  ['-2000', '2,000원', '$2,000.00'],
  ['(2000)', '?', '?'],
  ['12k', '?', '?'],
  ['3500*2', '?', '?'],
  ['3500x2', '?', '?'],
  ['1000+500', '?', '?'],
  ['7800원 현금', '?', '?'],
  ['780 현금', '?', '?'],
  ['12.000원', '?', '?'],
]
/**
 * Names with a number in them. They are not amounts, so as an item or a category they have to pass
 * without a mark.
 */
const numbered = ['3층', 'A4 500매']
/**
 * The keys that lead from the item of row 0 to the cell in which the text is typed: none, one Tab
 * or two, with an item written on the way.
 */
const ledgerCells = { item: '', category: '고등어{Tab}', amount: '고등어{Tab}{Tab}' }

// `at` picks the expectation, 0 for won and 1 for dollars. The comma in '62,00' gives a mark in
// won and $62.00 in dollars.
for (const [at, cur] of (['KRW', 'USD'] as const).entries())
  test.each(Object.entries(ledgerCells))(
    `money in ${cur} counts or is marked wherever it is typed: %s`,
    async (_, way) => {
      onTestFinished(followTab())
      const outcomes: Record<string, string> = {}
      // Only in the place of an amount they lack one.
      const names = numbered.map((name) => [name, ...Array(2).fill(way === ledgerCells.amount ? '?' : '')])
      const all = [...written, ...names]
      for (const [typed] of all) {
        // A new sheet for each text keeps the amounts from adding up; the currency is fixed in the
        // settings, so no typed amount settles it.
        await showSheet({ A: sheet() }, { cfg: { cur } })
        await click('[data-writing-place$="|li0"]')
        await userEvent.keyboard(`${way}${typed}{Escape}`)
        // Waits until the edit has ended, as the row is judged below in its final state.
        await expect.poll(editedKey).toBeNull()
        const counted = band('SPEND').replace('−', '')
        // The outcome is a mark, the counted total, or nothing when the total has no digit but 0.
        outcomes[typed!] = find('[data-ledger-bad]') ? '?' : /[1-9]/.test(counted) ? counted : ''
      }
      // All outcomes are compared at once, so a failure lists every text that went wrong.
      expect(outcomes).toEqual(Object.fromEntries(all.map(([typed, ...each]) => [typed, each[at]])))
    },
  )

/**
 * An object lists a key such as '4711' before its other keys, so that entry is typed first. Keys
 * and values follow the same order, which keeps the pairs together when items and amounts are
 * typed apart.
 */
const entries = {
  KRW: { '점심 국밥': '9,000', '103동 자판기 커피': '700', '4711': '1만2천', '1204호': '2만', 버스: '1,450' },
  USD: { lunch: '45', '2 coffees': '7.50', '4711': '30', '500ml water': '$1', bus: '2' },
}
type Keys = (item: string, amount: string) => string
/**
 * Takes the keys for one entry and gives a function that joins them for all entries, to be typed
 * in one go from the first item.
 */
const eachEntry =
  (keys: Keys) =>
  (rows: Record<string, string>): Record<string, string> => ({
    '[data-writing-place$="|li0"]': Object.entries(rows)
      .map((entry) => keys(...entry))
      .join(''),
  })
const down = (texts: readonly string[]) => texts.join('{Enter}')

// Each way answers with the places to click and the keys to type there, in order. Ways that go
// down a column click twice, once for the items and once for the amounts.
test.each([
  ['item, amount, Enter', eachEntry((item, amount) => `${item}{Tab}${amount}{Enter}`)],
  ['item, amount, Tab', eachEntry((item, amount) => `${item}{Tab}${amount}{Tab}`)],
  ['item, category, amount', eachEntry((item, amount) => `${item}{Tab}food{Tab}${amount}{Enter}`)],
  ['item, no category, amount', eachEntry((item, amount) => `${item}{Tab}{Tab}${amount}{Tab}`)],
  [
    'items first',
    (rows) => ({
      '[data-writing-place$="|li0"]': down(Object.keys(rows)),
      '[data-writing-place$="|la0"]': down(Object.values(rows)),
    }),
  ],
  [
    'items first, amounts among the categories',
    (rows) => ({
      '[data-writing-place$="|li0"]': down(Object.keys(rows)),
      '[data-writing-place$="|lc0"]': down(Object.values(rows)),
    }),
  ],
  [
    'amounts first',
    (rows) => ({
      '[data-ledger-band-tap="e"]': down(Object.values(rows)),
      '[data-writing-place$="|li0"]': down(Object.keys(rows)),
    }),
  ],
] satisfies [string, ReturnType<typeof eachEntry>][])('each payment counts beside its item: %s', async (_, write) => {
  onTestFinished(followTab())
  for (const cur of ['KRW', 'USD'] as const) {
    await showSheet({ A: sheet() }, { cfg: { cur } })
    // Every place gets its own click and a closing Escape, so the second column starts without an
    // open edit.
    for (const [place, keys] of Object.entries(write(entries[cur]))) {
      await click(place)
      await userEvent.keyboard(`${keys}{Escape}`)
    }
    const rows = rowsBelow(SHEET_ROWS).map((row) => [stored()[`li${row}`] ?? '', stored()[`la${row}`] ?? ''])
    // The pairs may stand in any rows; what matters is that each amount is beside its own item.
    expect(rows.filter((row) => row.join(''))).toEqual(expect.arrayContaining(Object.entries(entries[cur])))
    // Five filled rows rule out stray entries. The sums are 9,000 + 700 + 12,000 + 20,000 + 1,450
    // = 43,150 won and 45 + 7.50 + 30 + 1 + 2 = 85.50 dollars.
    expect([rows.filter((row) => row.join('')).length, band('SPEND')]).toEqual([
      5,
      cur === 'KRW' ? '−43,150원' : '−$85.50',
    ])
  }
})

test('an amount that is typed one column too early counts with each key, and one Ctrl+Z takes it back', async () => {
  onTestFinished(followTab())
  // Row 5 has the same number as category and as amount, and must count once; row 1 still waits
  // for its amount.
  await showSheet({ A: sheet({ li1: '붕대', li5: '김밥', lc5: '700', la5: '700' }) })
  await click('[data-writing-place$="|li0"]')
  await userEvent.keyboard('점심{Tab}24')
  // The 24 typed in the category is stored as the amount at once: 700 + 24 = 724.
  expect([stored().la0, band('SPEND')]).toEqual(['24', '−724원'])
  await userEvent.keyboard('시 식당')
  // More letters make it a name again, so the text returns to the category and its amount is taken
  // back.
  expect([stored().lc0, band('SPEND')]).toEqual(['24시 식당', '−700원'])
  await userEvent.keyboard('{Control>}a{/Control}+5,000')
  // Typed over with a signed number it becomes an amount once more, now an income, and the
  // category is empty.
  expect([stored().lc0 ?? '', band('INCOME')]).toEqual(['', '+5,000원'])
  // The field in which it was typed keeps showing the text although it is stored elsewhere, so
  // typing can go on.
  expect(document.activeElement).toHaveProperty('value', '+5,000')
  // The row below still lacks its amount.
  await userEvent.keyboard('{Enter}700{Escape}')
  expect(stored()).toMatchObject({ li0: '점심', la0: '+5,000', li1: '붕대', la1: '700' })
  undoByKey()
  // One step back removes the 700 of row 1 and leaves the amount of row 0 as it was.
  expect([stored().la0, stored().la1 ?? '']).toEqual(['+5,000', ''])
})

test('an item with which a row is begun in the place of its amount goes to its own, also when the page is turned right behind it', async () => {
  onTestFinished(followTab())
  await showSheet({ A: sheet() })
  await click('[data-ledger-band-tap="e"]')
  // The word typed in the amount's place becomes the item, and the Tabs then go on from there to
  // the category and the amount.
  await userEvent.keyboard('커피{Tab}{Tab}4500{Escape}')
  expect(stored()).toMatchObject({ li0: '커피', la0: '4500' })
  await click('[data-ledger-band-tap="e"]')
  // Here no key ends the edit: it is closed and the page changed at once, and the name must still
  // reach the item of row 1.
  await userEvent.keyboard('1204호')
  endEdit()
  await show({ slot: 0 }, 'body')
  await expect.poll(stored).toMatchObject({ li1: '1204호' })
})

test('a number in the place of an item or a category stays there once its amount is written', async () => {
  onTestFinished(followTab())
  await showSheet({ A: sheet() })
  await click('[data-writing-place$="|li0"]')
  // In the first row the number is the item, in the second the category. Both are followed by a
  // real amount, which settles that the number before it is a name.
  await userEvent.keyboard('7730{Tab}{Tab}1500{Tab}bus{Tab}7730{Tab}1500{Escape}')
  expect(stored()).toMatchObject({ li0: '7730', la0: '1500', li1: 'bus', lc1: '7730', la1: '1500' })
})

test('whoever leaves a row with its amount among the words is told', async () => {
  onTestFinished(followTab())
  await showSheet({ A: sheet() })
  await click('[data-writing-place$="|li0"]')
  // Tab stays within the row, where the amount may still come, so nothing is told yet.
  await userEvent.keyboard('점심 12,500{Tab}')
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  expect(told()).toEqual([])
  // Leaving the row is what brings the notice, and it quotes the words as they were written.
  await userEvent.keyboard('{Escape}')
  await expect.poll(told).toEqual([expect.stringContaining('‘점심 12,500’ 줄에는 아직 금액이 없어요')])
})

test('an amount that is pasted first is judged by the currency that it settles', async () => {
  await showSheet({ A: sheet() })
  await click('[data-writing-place$="|li0"]')
  const clipboardData = new DataTransfer()
  // Tab separates item and amount, so the price goes to `la0`. No currency is set yet, and it
  // becomes won even though the pasted amount has a dollar sign.
  clipboardData.setData('text/plain', 'Tools\t$12.30')
  // The paste is made up as an event, bubbling and cancelable as a real one is.
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  // The text stays as pasted but does not count in won.
  expect([stored().la0, band('SPEND')]).toEqual(['$12.30', '0원'])
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  await expect.poll(told).toEqual(['다른 통화라 세지 않았어요 — 원으로 적어 주세요'])
})

test('whoever types on after a table was pasted begins the next entry', async () => {
  onTestFinished(followTab())
  await showSheet({ A: sheet({ li2: '약', la2: '300' }) })
  await click('[data-writing-place$="|li0"]')
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '우유\t1,500\n버스\t900')
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  // After the paste in rows 0 and 1 typing goes on in row 3, as row 2 is taken. The 700 is typed
  // in the category's place and still ends as the amount.
  await userEvent.keyboard('빵{Tab}700{Escape}')
  expect(stored()).toMatchObject({ li0: '우유', li1: '버스', la1: '900', li2: '약', li3: '빵', la3: '700' })
})

test('pasted rows that find no line are named until the notice is closed', async () => {
  // Leaves one free row at the end for three pasted lines.
  const written = rowsBelow(SHEET_ROWS).slice(0, -1)
  await showSheet({ A: sheet(Object.fromEntries(written.map((row) => [`li${row}`, '빵']))) })
  const free = SHEET_ROWS - 1
  await click(`[data-writing-place$="|li${free}"]`)
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', '우유\t1,500\n버스\t-900\n보증금\t+3,360,000')
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  expect(stored()).toMatchObject({ [`li${free}`]: '우유', [`la${free}`]: '1,500' })
  // The two lines that found no place are named with their amounts. An income keeps its plus and
  // an expense shows no sign; blanks that do not break hold item and amount together.
  expect(plannerStore.getState().notices).toMatchObject([
    {
      level: 'warning',
      title: '남은 2줄은 빈 줄이 없어서 넣지 못했어요',
      message: '버스\u00a0900\u00a0· 보증금\u00a0+3,360,000',
    },
  ])
})

test('an opening balance settles the currency as the first amount does, and cents among won are told', async () => {
  await showSheet({ A: sheet() })
  // A start day alone holds no money, so it leaves the currency open.
  plannerStore.inserts.saveLedgerCfg(bookId(), { from: sampleDay })
  expect(own('cfg')).not.toHaveProperty('cur')
  // The opening balance is the first amount here, and the currency is stored along with it.
  plannerStore.inserts.saveLedgerCfg(bookId(), { open: 50_000 })
  expect(own('cfg')).toMatchObject({ open: 50_000, cur: 'KRW' })
  await click('[data-ledger-band-tap="e"]')
  // With won settled, an amount with cents gets a hint for those who meant dollars.
  await userEvent.keyboard('85.50{Escape}')
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  await expect.poll(told).toEqual([expect.stringContaining('달러라면')])
})

test('the second sheet of a day marks only its own rows, and takes the no-spend mark off both in one step', async () => {
  // Sheet A has an amount that cannot be read and the no-spend mark; sheet B, which is shown, has
  // neither.
  await showSheet({ A: sheet({ la0: '?', ns: true }), B: sheet({ la0: '5' }, '2') }, {}, 2)
  // The unread row of A must not show up as a mark on the page of B.
  expect(find('[data-ledger-bad]')).toBeNull()
  // The press is on B while the mark is stored in A, so it has to be found on the other sheet of
  // the day.
  await click('[data-ledger-ns="1"]')
  expect(stored().ns).toBeUndefined()
  undoByKey()
  expect(stored().ns).toBe(true)
})

test('a sweep files every row that it passes, and the category stays in hand when that makes the sheet', async () => {
  // The sheet is merely planned here and not stored yet; the first sweep has to create it.
  openPlanned({ inserts: [{ card: 'ledger', place: 'dayAfter' }] })
  await show({ slot: 1 }, '[data-ledger-band]')
  ledgerToolsStore.setState({ tool: { kind: 'cat', name: '교통' } })
  await expect.poll(() => find('[data-ledger-paint]')).not.toBeNull()
  const column = find('[data-ledger-paint]')
  // Aims at the middle of a row, the column being divided into twelve: row 4 lies at 4.5 twelfths
  // of its height.
  const at = (row: number) => ({ x: 5, y: ((row + 0.5) * column.getBoundingClientRect().height) / 12 })
  // Dragged upwards from row 4 to row 2, so row 3 counts as passed and rows 1 and 5 stay clear.
  await userEvent.dragAndDrop(column, column, { sourcePosition: at(4), targetPosition: at(2) })
  // The id is read from the page, since the sheet got it while being made.
  const made = stored(find('[data-insert-page]').dataset.insertPage)
  expect([1, 2, 3, 4, 5].map((row) => made[`lc${row}`])).toEqual([undefined, '교통', '교통', '교통', undefined])
  expect(ledgerToolsStore.getState().tool).not.toBeNull()

  // The window closes before the button is up.
  onTestFinished(letGoWithPlanner())
  const [sweeps, { left, top }] = [find('[data-ledger-paint]'), column.getBoundingClientRect()]
  // A made-up pointer cannot be captured.
  sweeps.setPointerCapture = () => {}
  for (const [type, row] of [
    ['pointerdown', 6],
    ['pointermove', 7],
  ] as const) {
    const spot = { clientX: left + at(row).x, clientY: top + at(row).y }
    // `flushSync` finishes the drawing after the press, so the move that follows meets handlers
    // that know of it.
    flushSync(() => sweeps.dispatchEvent(new PointerEvent(type, { pointerId: 7, bubbles: true, ...spot })))
  }
  // No `pointerup` was sent: leaving the planner itself has to store the rows swept so far.
  plannerStore.leave()
  expect(stored(find('[data-insert-page]').dataset.insertPage)).toMatchObject({ lc6: '교통', lc7: '교통' })
})

test('a row that the sheet cannot show moves into one that is cleared, and one undo takes back both', async () => {
  // Thirteen amounts on a sheet that shows twelve rows, so the one in row 12 is out of sight.
  const full = sheet(Object.fromEntries(Array.from({ length: 13 }, (_, row) => [`la${row}`, `${row}`])))
  await showSheet({ A: full })
  await click('[data-ledger-band-tap="i"]')
  // The hidden row does not make room: the press finds no free row, begins no edit and changes
  // nothing.
  expect([editedKey(), stored()]).toEqual([null, full])
  plannerStore.inserts.clearLedgerRow(bookId(), 'A', 4)
  // Clearing row 4 opens a place, and the amount '12' of the hidden row moves up into it a little
  // later.
  await expect.poll(() => stored().la4).toBe('12')
  undoByKey()
  // The move belongs to the same step as the clearing, so one undo restores all thirteen rows.
  expect(stored()).toEqual(full)
})

test('the month’s calendar shows what is written for days ahead in soft ink, counts none of it, and says up to which day', async () => {
  const today = todayKey()
  // The next month counted from the real day, so both sheets lie ahead whenever the test runs.
  const next = addMonthsToKey(today, 1).slice(0, 7)
  const rows = { la0: '7000', la1: '+500', lk1: 'i' }
  // 100,000 hundredths are 1,000 won, due on the 8th of that month.
  const phone = { ...rent, name: '휴대폰', mode: 'once', amt: 100_000, on: 8, from: `${next}-01` }
  const sheets = Object.fromEntries(['08', '09'].map((date) => [date, sheet({ at: `d:${next}-${date}`, ...rows })]))
  openPlanned({ m: 'ledger' }, { [`ins-${next}`]: sheets, lgr: { phone } })
  await show({ kind: 'monthly', day: `${next}-01` }, '[data-ledger-cal-day]')
  const cell = (date: string) => find(`[data-ledger-cal-day="${next}-${date}"]`)
  // The 8th shows 7,000 + 1,000 = 8,000 with the payment, the 9th 7,000 without one, and the 10th
  // nothing but its number.
  expect(['08', '09', '10'].map((date) => cell(date).textContent)).toEqual(['8+500−8,000', '9+500−7,000', '10'])
  // The one drawn path is on the 8th, the day that has the payment.
  expect(['08', '09'].map((date) => cell(date).querySelectorAll('path').length)).toEqual([1, 0])
  // The month's own sum stays at 0, although its cells show amounts.
  expect(find('[data-ledger-month-stat="SPENT"]').textContent).toMatch(/SPENT−?0$/)
  expect(find('[data-ledger-month-page]').textContent).toContain('1일부터 합산')
})

test('a payment is added from the day, and a form that could not be saved stays', async () => {
  await showSheet({ A: sheet() })
  await click('[data-ledger-auto-tap="new"]')
  // Enter in the name tries to save. Without an amount the form stays open, and the next keys
  // already go to the amount.
  await userEvent.keyboard('월세{Enter}')
  expect(find('.ld-alert').textContent).toBe('금액을 0보다 크게 적어 주세요')
  await userEvent.keyboard('39,90{Enter}')
  // '39,90' is no amount in won, which is told in other words than an absent one.
  expect(find('.qm-note').textContent).toBe('금액을 읽지 못했어요 — 12,000처럼 적어 주세요')
  await userEvent.fill(find('[data-ledger-sub-amount]'), '3만 1천')
  await click('[data-ledger-sub-chip="mode-split"]')
  await click('[data-ledger-sub-chip="on"]')
  // Escape folds the picker of the day alone; the form around it remains, as the saving below
  // shows.
  await userEvent.keyboard('{Escape}')
  expect(find('.ld-picker')).toBeNull()

  // Makes the store refuse once, to see that the form stays with its contents and says so.
  const refusal = vi.spyOn(plannerStore.inserts, 'saveLedgerSub').mockReturnValue(false)
  await pressButton('저장')
  expect(find('.ld-alert').textContent).toContain('저장하지 못했어요')
  refusal.mockRestore()
  await pressButton('저장')
  // The second try saves the same form: 31,000 won split over the month's 31 days are 1,000 for
  // this day.
  expect([find('[data-ledger-sub-form]'), band('SPEND')]).toEqual([null, '−1,000원'])
})

test('a payment that somebody else changes while its form is open keeps that, too', async () => {
  // The payment falls on the sample day, so it is listed there and can be opened from the sheet.
  const on = Number(sampleDay.slice(8))
  await showSheet({ A: sheet() }, { rent: { ...rent, on, mode: 'once' } })
  await click('[data-ledger-auto-tap="rent"]')
  // Changes the amount in the store while the form still holds the old one. Saving a new name must
  // not write that old amount back.
  plannerStore.inserts.saveLedgerSub(bookId(), 'rent', { ...own('rent')!, amt: 3_500_000 })
  await userEvent.fill(find('[data-ledger-sub-name]'), '월세와 관리비')
  await pressButton('저장')
  expect(own('rent')).toMatchObject({ name: '월세와 관리비', amt: 3_500_000 })
})

test('a press beside them keeps a payment that was typed, and a category that was not added yet', async () => {
  await showSheet({ A: sheet({ k: 'ledgerm' }) }, { rent })
  const pressBeside = () =>
    userEvent.click([...document.querySelectorAll('.kit-backdrop')].at(-1)!, { position: { x: 3, y: 3 } })
  const payments = () =>
    [...document.querySelectorAll<HTMLElement>('[data-ledger-sub-row]')].map(({ dataset }) => dataset.ledgerSubRow)
  await click('[data-ledger-manage]')
  await click('[data-ledger-sub-add]')
  await userEvent.keyboard('신문')
  // A name without an amount counts as something typed: the press tries to save, fails and leaves
  // the form open.
  await pressBeside()
  expect(find('.ld-alert').textContent).toBe('금액을 0보다 크게 적어 주세요')
  await userEvent.fill(find('[data-ledger-sub-amount]'), '9000')
  await pressBeside()
  expect([find('[data-ledger-sub-form]'), payments()]).toEqual([null, ['신문', '월세']])
  // A new form in which nothing was written closes without an alert and without a payment.
  await click('[data-ledger-sub-add]')
  await pressBeside()
  expect(find('[data-ledger-sub-form]')).toBeNull()

  await userEvent.fill(find('[data-ledger-cat-new]'), '선물')
  await userEvent.keyboard('{Enter}')
  const foot = (selector: string) => find(selector).getBoundingClientRect().bottom
  // After a category was added, the list has to scroll until the field for the next one stands
  // clear of the lower edge.
  expect(foot('.ld-scroll') - foot('[data-ledger-cat-new]')).toBeGreaterThan(8)
  await userEvent.keyboard('여행')
  // The second name was not confirmed with Enter; the press closes the settings and must add it
  // all the same.
  await pressBeside()
  expect(JSON.stringify(own('cfg'))).toMatch(/선물.*여행/)
})

test('a dialog that gets more to hold keeps its buttons under the pointer', async () => {
  // The size is shared with the other tests, so it is noted here and set back at the end.
  const before = [innerWidth, innerHeight] as const
  onTestFinished(() => page.viewport(...before))
  await page.viewport(1200, 1100)
  await showSheet({ A: sheet() })
  const places = async () => {
    // Positions are read once no animation is running, as a dialog that is still moving would give
    // passing values.
    await vi.waitFor(() => expect(document.getAnimations()).toEqual([]))
    const pressed = document.querySelectorAll('.ld-foot button, [data-ledger-cat-new] + button')
    return [...pressed].map((button) => Math.round(button.getBoundingClientRect().top))
  }
  ledgerToolsStore.setState({ manage: true })
  await expect.poll(() => find('[data-ledger-cat-new]')).not.toBeNull()
  const listed = await places()
  for (const name of ['선물', '여행']) await userEvent.type(find('[data-ledger-cat-new]'), `${name}{Enter}`)
  // Both buttons, the one in the foot and the one beside the new name, are where they were before
  // two categories came in.
  expect([listed.length, await places()]).toEqual([2, listed])
  await pressButton('완료')
  await click('[data-ledger-auto-tap="new"]')
  const formed = await places()
  // A weekly payment has seven chips in place of one and an unfolded picker adds whole rows, yet
  // the foot of the form must not move.
  await click('[data-ledger-sub-chip="every-w"]')
  expect(await places()).toEqual(formed)
  await click('[data-ledger-sub-chip="every-m"]')
  await click('[data-ledger-sub-chip][aria-expanded]')
  expect([find('.ld-picker') !== null, await places()]).toEqual([true, formed])
})

test.each(['ledgerm', 'ledgerw'])('%s shows the savings by which its last amount is less', async (k) => {
  await showSheet({ A: sheet({ k }), B: sheet({ la0: '9000', lk0: 'i', la1: '3000', lk1: 's' }, '2') })
  // 9,000 earned less 3,000 saved leaves 6,000. The same figure stands under another name on each
  // of the two sheets.
  expect([band('SAVE'), band(k === 'ledgerm' ? 'NET' : 'BALANCE')]).toEqual(['저축 3,000원', '6,000원'])
})

test('the settings write only what was changed, and a slip or Escape changes nothing', async () => {
  await showSheet({ A: sheet({ k: 'ledgerm' }) }, { cfg: { open: 500, sg: 900 }, rent })
  await click('[data-ledger-manage]')
  // The letter o in place of a zero makes the goal unreadable, so the dialog stays open and the
  // stored settings remain as they were.
  await userEvent.fill(labelled('저축 목표 (달마다)').querySelector('input')!, '5o')
  await pressButton('완료')
  expect([find('.ld-fault').textContent, own('cfg')]).toEqual([
    expect.stringContaining('읽지 못했어요'),
    { open: 500, sg: 900 },
  ])

  // Changes the goal behind the open dialog, as another device would. Saving the opening balance
  // must leave these 700 alone.
  plannerStore.inserts.saveLedgerCfg(bookId(), { sg: 700 })
  const opening = labelled('시작 잔액').querySelector('input')!
  await userEvent.fill(opening, '10만')
  // Enter stores the 100,000; the 9 typed afterwards is dropped by Escape, which also closes the
  // dialog.
  await userEvent.keyboard('{Enter}9{Escape}')
  expect(own('cfg')).toMatchObject({ open: 10_000_000, sg: 700 })
  // 100,000 won less the rent of 31,000 are the 69,000 at the end of the month.
  expect([find('.ld-dialog'), find('[data-ledger-end]').textContent]).toEqual([null, '69,000원'])
})

test('a category is renamed once, however often its name is saved while somebody writes it', async () => {
  const cl = ['적금', '용돈', '식비', '외식 비'].map((n) => ({ n, c: 'red' }))
  await showSheet({ A: sheet({ k: 'ledgerm' }) }, { cfg: { cur: 'KRW', cl } })
  await click('[data-ledger-manage]')
  // Types a name in parts and has the drafts saved after each one, as happens when somebody pauses
  // while writing.
  const rename = async (at: number, ...parts: string[]) => {
    await userEvent.click(document.querySelectorAll('[data-ledger-cat-row] [data-limit]')[at]!)
    await userEvent.keyboard('{Control>}a{/Control}')
    for (const part of parts) {
      await userEvent.keyboard(part)
      plannerStore.writeDrafts()
    }
    await userEvent.keyboard('{Enter}')
  }
  await rename(0, '교육', ' 자금')
  // This name is a word for savings on the way. That must leave no trace: the finished category
  // has no `s`, unlike the first one.
  await rename(1, '저축', '은행 수수료')
  // On the way it has the name of another one, which it cannot take.
  await rename(2, '외식', ' 비', ' 모임')
  // Each `f` is the name before the edit and not one of the halves saved between, so entries under
  // the old name can still be matched. The last category keeps its name, although another one
  // passed through it.
  expect(own('cfg')?.cl).toEqual([
    { n: '교육 자금', c: 'red', s: true, f: '적금' },
    { n: '저축은행 수수료', c: 'red', f: '용돈' },
    { n: '외식 비 모임', c: 'red', f: '식비' },
    { n: '외식 비', c: 'red' },
  ])
})

test('each payment that takes past months with it says so as it is deleted, and waits for its own answer: it can be paused instead', async () => {
  const gym = { ...rent, name: '헬스' }
  await showSheet({ A: sheet({ k: 'ledgerm' }) }, { rent, gym, ahead: { ...rent, name: '보험', from: '2099-01-01' } })
  const notices = () => plannerStore.getState().notices
  await click('[data-ledger-manage]')
  await click('[data-ledger-sub-row="보험"] .ld-delete')
  // This payment starts in 2099 and has no past, so it is deleted without a notice.
  expect([own('ahead'), notices()]).toEqual([undefined, []])
  await click('[data-ledger-sub-row="월세"] .ld-delete')
  await click('[data-ledger-sub-row="헬스"] .ld-delete')
  // An unrelated change in between must not take the two notices away.
  plannerStore.setComment(`${month}-01`, '맑음')
  expect(notices().map(({ message }) => message)).toEqual([
    expect.stringContaining('월세'),
    expect.stringContaining('헬스'),
  ])
  const { action } = notices()[0]!
  // The action of the first notice brings the rent back with an `off` day, that is paused, while
  // the other payment stays deleted.
  if (typeof action === 'object' && 'run' in action) action.run()
  expect([own('rent'), own('gym')]).toEqual([{ ...rent, off: expect.any(String) }, undefined])
  // Undoing the other deletion takes its notice along and leaves the one of the rent.
  while (own('gym') === undefined) plannerStore.undo()
  expect(notices().map(({ message }) => message)).toEqual([expect.stringContaining('월세')])
})

test('a regular payment that is changed tells of what was paid: today’s, and one that is ticked ahead', async () => {
  const [today, next] = [todayKey(), addMonthsToKey(todayKey(), 1).slice(0, 7)]
  // The payment is due on the real day, so it counts as already paid today.
  const due = { ...rent, mode: 'once', on: Number(today.slice(8)), from: today }
  const ahead = { ...due, on: 1, from: `${next}-01` }
  const subs = { due, ticked: { ...ahead, name: '대출' }, coming: { ...ahead, name: '보험' } }
  // The record of the next month lists one of the two coming payments as paid, which is what
  // separates them.
  await showSheet({ A: sheet({ k: 'ledgerm' }) }, { ...subs, [`m-${next}`]: { k: 'lm', paid: ['ticked'] } })
  await click('[data-ledger-manage]')
  for (const name of ['월세', '대출', '보험']) {
    // The first button of a row opens the form for editing.
    await click(`[data-ledger-sub-row="${name}"] button`)
    await userEvent.fill(find('[data-ledger-sub-amount]'), '300')
    await userEvent.keyboard('{Enter}')
  }
  expect(own('coming')).toMatchObject({ amt: 30_000 })
  const { notices } = plannerStore.getState()
  // A notice comes for the one due today and the one ticked ahead. The third was neither, so its
  // amount changes from 31,000 to 300 won in silence.
  expect(notices.map(({ message }) => message)).toEqual([
    expect.stringMatching(/월세.*31,000원 → 300원/),
    expect.stringMatching(/대출.*31,000원 → 300원/),
  ])
})

test('the budget of a category is only asked for where a month counts it, and stays stored elsewhere', async () => {
  const cl = [{ n: '식비', c: 'red', b: 700 }]
  const ext: ExtBag = { [`ins-${month}`]: { A: sheet({ k: 'ledgerm' }) }, lgr: { cfg: { cur: 'KRW', cl } } }
  for (const [m, fields] of [
    ['todo', 0],
    ['ledger', 1],
  ] as const) {
    openPlanned({ m }, ext)
    await show({ slot: 1 }, '[data-ledger-band]')
    await click('[data-ledger-manage]')
    await userEvent.fill(find('[aria-label="카테고리 이름"]'), '장보기')
    await pressButton('완료')
    // Renaming in a dialog without the field must still carry the stored `b` of 700 along.
    expect(own('cfg')!.cl).toMatchObject([{ n: '장보기', b: 700 }])
    await click('[data-ledger-manage]')
    expect(document.querySelectorAll('[data-ledger-cat-budget]')).toHaveLength(fields)
    await pressButton('완료')
  }
})

test('an amount that cannot be read leaves the one before it, and no part of itself', async () => {
  const cfg = { open: 500, sg: 900, cur: 'KRW', cl: [{ n: '식비', c: 'red', b: 700 }] }
  const budget = { k: 'lm', mb: 300 }
  openPlanned(
    { m: 'ledger' },
    { [`ins-${month}`]: { A: sheet({ k: 'ledgerm' }) }, lgr: { cfg, [`m-${month}`]: budget } },
  )
  await show({ slot: 1 }, '[data-ledger-band]')
  // Functions and not elements, so each field is looked up when it is needed and not before the
  // dialog is open.
  const fields = {
    open: () => labelled('시작 잔액').querySelector('input')!,
    goal: () => labelled('저축 목표 (달마다)').querySelector('input')!,
    category: () => find('[data-ledger-cat-budget]'),
  }
  await click('[data-ledger-manage]')
  // Saves a draft after 12, a fine amount, and goes on to seventeen digits, which are too many.
  // The 12 must not be left behind as if it had been meant.
  const typeTooMuch = async () => {
    await userEvent.keyboard('12')
    plannerStore.writeDrafts()
    await userEvent.keyboard('345678901234567')
    plannerStore.writeDrafts()
  }
  for (const field of Object.values(fields)) {
    await userEvent.clear(field())
    await typeTooMuch()
    await pressButton('완료')
    // Just `t` may differ; the four settings have the values from before the typing.
    expect([find('.ld-fault').textContent, own('cfg')]).toEqual([
      expect.stringContaining('읽지 못했어요'),
      { ...cfg, t: expect.anything() },
    ])
  }
  openPlanned({ m: 'ledger' }, { lgr: { [`m-${month}`]: budget } })
  await show({ kind: 'monthly', slot: 1 }, '[data-ledger-budget-edit]')
  await click('[data-ledger-budget-edit]')
  await typeTooMuch()
  // The budget of a month is edited on the page and not in the dialog, and keeps to the same rule.
  expect(own(`m-${month}`)).toMatchObject(budget)
})

// Both end what the dialog belongs to without a press on its own buttons, so it must not stay over
// what comes next.
for (const [name, leave] of [
  ['the lock', closeFloating],
  ['another planner', () => openPlanner({}, '5A3B1E00-0000-4000-8000-0000000000B2')],
] as const)
  test(`${name} closes a dialog`, async () => {
    await showSheet({ A: sheet() })
    await click('[data-ledger-auto-tap="new"]')
    expect(find('.ld-dialog')).not.toBeNull()
    leave()
    await expect.poll(() => find('.ld-dialog')).toBeNull()
  })

test('a month takes its budget, ticks and note, and its weeks get their share', async () => {
  openPlanned({ w: 'ledger', m: 'ledger' }, { lgr: { rent } })
  await show({ kind: 'monthly', slot: 1 }, '[data-ledger-budget-edit]')
  await click('[data-ledger-budget-edit]')
  await userEvent.keyboard('5{Escape}')
  // Escape drops the 5, and no record for the month is made.
  expect(own(`m-${month}`)).toBeUndefined()
  await click('[data-ledger-budget-edit]')
  await userEvent.keyboard('31')
  plannerStore.writeDrafts()
  // The saved draft reads 31 won, stored as 3,100 hundredths, before the rest of the number is
  // typed.
  expect(own(`m-${month}`)?.mb).toBe(3100)
  await userEvent.keyboard('만{Enter}')
  // However often it was saved on the way.
  plannerStore.undo()
  expect(own(`m-${month}`)).toBeUndefined()
  plannerStore.redo()
  await click('[role="checkbox"]')
  await click(`[data-ruled-field="lg|m-${month}|1"]`)
  await userEvent.keyboard('덜 쓰기')
  // The note begins on its second line, so the empty first one is kept as a line break in front.
  expect(own(`m-${month}`)).toMatchObject({ mb: 31_000_000, paid: ['rent'], next: '\n덜 쓰기' })
  await click(`[data-ruled-field="lg|m-${month}|0"]`)
  // Enter goes to the line below without adding one, and the exclamation mark is put at its end.
  await userEvent.keyboard('외식{Enter}!')
  expect(own(`m-${month}`)?.next).toBe('외식\n덜 쓰기!')

  await show({ kind: 'weekly' }, '[data-ledger-week-budget]')
  // Seven of 31 days get 310,000 × 7 / 31 = 70,000. The rent takes 1,000 a day, 7,000 in the week,
  // which is 10% and leaves 63,000.
  expect(find('[data-ledger-week-budget]').textContent).toBe('70,000원63,000원 남음7,000원 씀 · 10%')
})

test('a week lists the sheets of a day as they follow each other in the book', async () => {
  // The ids are out of order on purpose: the place before or behind the day decides first, then
  // `t`, so the sheet before the day leads although its `t` is the highest.
  const inBook = { C: sheet({ li0: 'first', la0: '1' }, '1'), B: sheet({ li0: 'second', la0: '2' }, '2') }
  const before = { A: sheet({ li0: 'third', la0: '3' }, '3'), D: sheet({ li0: 'front', la0: '4', pos: 'before' }, '4') }
  openPlanned({ w: 'ledger' }, { [`ins-${month}`]: { ...inBook, ...before } })
  await show({ kind: 'weekly' }, '[data-ledger-week-day]')
  expect(find(`[data-ledger-week-day="${sampleDay}"]`).textContent).toMatch(/front.*first.*second.*third/)
})

test('what is put on a week of the ledger belongs to the day under it, also where weekdays are off', async () => {
  // Three weekdays are hidden, so the columns move together and their number no longer equals the
  // weekday.
  const off = { layout: { weekend: { hide: [2, 6, 7] } } }
  openPlanner({ looks: { pages: { w: 'ledger' } }, ...off })
  await show({ kind: 'weekly' }, '[data-ledger-open-day]')
  const days = [...document.querySelectorAll<HTMLElement>('[data-ledger-open-day]')].map(
    ({ dataset }) => dataset.ledgerOpenDay,
  )
  const page = datedPaperPage(plannerStore.getState(), { kind: 'weekly', day: sampleDay, week: sampleDay, front: null })
  // Takes a point inside each visible column and asks to which day something put there would
  // belong.
  const places = days.map((_, at) => locOnPage(page, 0, 600, weekColumnX(at) + 130).at)
  expect(places).toEqual(days.map((day) => `d:${day}`))
})

test('a turning week is pictured anew after a sheet has changed, and the pages of a month are told apart', () => {
  openPlanned({ w: 'ledger', m: 'ledger' }, { [`ins-${month}`]: { A: sheet({ la0: '1' }) } })
  // A page is pictured under this key, so two states that look different need different keys, or
  // an old picture would be shown.
  const keyOf = (page: Partial<PagePosition>) =>
    bookRenderKey(undefined, plannerData(), { kind: 'weekly', day: sampleDay, week: sampleDay, front: null, ...page })
  const before = keyOf({})
  plannerStore.inserts.clearLedgerRow(bookId(), 'A', 0)
  // One cleared row is enough to change the key of the week that lists the sheet.
  expect(keyOf({})).not.toBe(before)
  // The calendar and the summary share kind and month and differ by the slot alone.
  expect(keyOf({ kind: 'monthly', slot: 1 })).not.toBe(keyOf({ kind: 'monthly' }))
})
