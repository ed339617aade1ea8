// Two people write in the rows of one sheet.
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { SHEET_ROWS } from '../../core/ledger/rows.ts'
import { extPatch } from '../../core/records/ext-bag.ts'
import type { ExtRecord } from '../../core/records/types.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { answerOthersWords } from '../../ui/state/edit-marks.ts'
import { followTab } from '../fields/reading-order.ts'
import { editedKey, find, openPlanner, plannerData, showPage, withPlannerPage } from '../inserts/testing.tsx'
import { sampleDay } from '../sample-planner.ts'

withPlannerPage()

/**
 * Inserts are kept by month, so the key takes the first seven characters of the day: 2030-04-09
 * would give ins-2030-04.
 */
const ns = `ins-${sampleDay.slice(0, 7)}`
/** As it comes from another device. */
const arrive = (fields: ExtRecord) => plannerStore.applyLinked((draft) => extPatch(draft, ns, 'A', fields))

// Three rows show three states: an amount arriving in the open amount field, one arriving while
// the item is still being typed, and a row that was only pressed.
test('a row that was begun stays whole when an amount arrives in it, and an untouched one is left as a whole', async () => {
  onTestFinished(followTab())
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  await userEvent.keyboard('약국{Tab}{Tab}')
  // The amount arrives while the empty field has the focus. Waiting until the field shows 250
  // makes sure that 700 is typed over it and not before it.
  arrive({ la0: '250' })
  await expect.poll(() => document.activeElement).toHaveProperty('value', '250')
  await userEvent.keyboard('700{Escape}')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li0: '약국', la0: '700' })

  await userEvent.click(find('[data-ruled-field$="|li1"]'))
  await userEvent.keyboard('빵집')
  arrive({ la1: '8000' })
  await userEvent.keyboard('{Tab}{Tab}4500{Escape}')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li1: '빵집', la1: '4500' })

  // Nothing was typed in row 2, so the writer gives it up when an item arrives there. Row 3 is
  // taken by the same change, so editing goes on in row 4, still in the amount column.
  await userEvent.click(find('[data-ruled-field$="|la2"]'))
  arrive({ li2: 'bus', li3: 'cinema' })
  await expect.poll(editedKey).toMatch(/la4$/)
})

// Row 1 gets its item before Enter is pressed, so Enter leads to the amount that is missing there.
test('the amount that somebody else writes where Enter has led stays when the next item is begun there', async () => {
  onTestFinished(followTab())
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  await userEvent.keyboard('약국{Tab}{Tab}250')
  arrive({ li1: 'market' })
  await userEvent.keyboard('{Enter}')
  // Both values are awaited in the focused field, which shows that it keeps following the other
  // writer while nothing is typed in it.
  for (const la1 of ['5', '51']) {
    arrive({ la1 })
    await expect.poll(() => document.activeElement).toHaveProperty('value', la1)
  }
  // A letter is no amount, so it begins an item in row 2, and 51 has to survive that.
  await userEvent.keyboard('빵{Escape}')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li1: 'market', la1: '51', li2: '빵' })
})

test('the sign with which somebody begins a row goes with their amount, whatever others do there until then', async () => {
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  // A missing sign reads as e here, so an expense and a row without a stored sign look the same;
  // the end of the test therefore looks at `lk4` and `lk5` directly.
  const rows = () => {
    const { item } = findInsertPage(plannerData(), 'A')!
    return [0, 1, 2, 3].map((row) => `${item[`lk${row}`] ?? 'e'} ${item[`la${row}`] ?? ''}`)
  }
  const begin = (kind: string) => userEvent.click(find(`[data-ledger-band-tap="${kind}"]`))
  await begin('i')
  // Nobody else learns of it before.
  expect(rows()[0]).toBe('e ')
  // Emptying the amount for a moment must not lose the sign that was chosen for the row.
  await userEvent.keyboard('7{Backspace}500{Escape}')
  // The other one has written first.
  await begin('i')
  // An amount arrives in the begun row 1, so editing moves to row 2 and takes the i along. Row 1
  // stays an expense of 40.
  arrive({ la1: '40' })
  await expect.poll(editedKey).toMatch(/la2$/)
  await userEvent.keyboard('8800{Escape}')
  await begin('e')
  // The sign arrives in a row already begun as e, and the writer's own choice wins once the amount
  // is there.
  arrive({ lk3: 'i' })
  await userEvent.keyboard('7{Escape}')
  expect(rows()).toEqual(['i 500', 'e 40', 'i 8800', 'e 7'])
  // One that was left in an empty row is nobody's.
  arrive({ lk4: 'i' })
  expect(find('[data-ledger-row="4"] [data-ledger-kind]').dataset.ledgerKind).toBe('e')
  // Row 5 gets its sign by a press here, unlike row 4, whose sign came from elsewhere. After a
  // word is written in both, only row 5 keeps an i.
  await userEvent.click(find('[data-ledger-row="5"] [data-ledger-kind]'))
  for (const row of [4, 5]) {
    await userEvent.click(find(`[data-ruled-field$="|li${row}"]`))
    await userEvent.keyboard('gift{Escape}')
  }
  const { item } = findInsertPage(plannerData(), 'A')!
  expect([item.lk4, item.lk5]).toEqual([undefined, 'i'])
})

test('Enter passes over the gaps in a row that somebody else is just writing', async () => {
  onTestFinished(followTab())
  onTestFinished(() => answerOthersWords(null))
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  await userEvent.keyboard('약국')
  answerOthersWords((_, text) => (text === 'market' ? { from: 0, isSeen: true } : null))
  arrive({ li1: 'market' })
  // Row 1 has gaps as well, but Enter stops at the missing amount of the writer's own row 0.
  await userEvent.keyboard('{Tab}Food{Enter}')
  await expect.poll(editedKey).toMatch(/la0$/)
  await userEvent.keyboard('{Escape}')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li0: '약국', lc0: 'Food', li1: 'market' })
})

test.each([
  ['la0', '12', '3400'],
  ['lc0', 'Fo', 'Culture'],
])(
  'whoever presses %s of an item while somebody else is just writing there writes in that row',
  async (field, theirs, mine) => {
    onTestFinished(() => answerOthersWords(null))
    openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', li0: 'coffee', [field]: theirs } } })
    await showPage({ slot: 1 }, '[data-ledger-band]')
    // The answer ends as soon as the text differs from theirs, so what is typed here does not
    // count as foreign.
    answerOthersWords((key, text) => (key.endsWith(field) && text === theirs ? { from: 0, isSeen: false } : null))
    await userEvent.click(find(`[data-ruled-field$="|${field}"]`))
    await userEvent.keyboard(`${mine}{Escape}`)
    const { item } = findInsertPage(plannerData(), 'A')!
    // Only item, category and amount fields are compared, and as a whole: a second row begun by
    // mistake would fail the test as much as a wrong value.
    expect(Object.fromEntries(Object.entries(item).filter(([name]) => /^l[ica]/.test(name)))).toEqual({
      li0: 'coffee',
      [field]: mine,
    })
  },
)

test('whoever has seen the amount that somebody else has just written adds a digit to it', async () => {
  onTestFinished(() => answerOthersWords(null))
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', li0: 'coffee', la0: '4500' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  answerOthersWords((_, text) => (text === '4500' ? { from: 0, isSeen: true } : null))
  for (const keys of ['{End}0', '{Home}1']) {
    await userEvent.click(find('[data-ruled-field$="|la0"]'))
    await userEvent.keyboard(`${keys}{Escape}`)
  }
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li0: 'coffee', la0: '145000' })
})

test('whoever comes back to a row of their own has seen the amount that somebody else wrote there, and adds to it', async () => {
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  // Presses a point 5 pixels inside the right edge of the field, at half its height, and not the
  // element itself.
  const write = async (field: string, words: string) => {
    const { right, top, height } = find(`[data-ruled-field$="|${field}"]`).getBoundingClientRect()
    await userEvent.click(document.body, { position: { x: right - 5, y: top + height / 2 } })
    await userEvent.keyboard(`${words}{Escape}`)
  }
  await write('li0', '톨비')
  // No answer about foreign words is set here: having written in row 0 before is what lets 48 be
  // continued to 4800.
  arrive({ la0: '48' })
  await write('la0', '{End}00')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li0: '톨비', la0: '4800' })
})

test('a key that leads to an amount selects it: nothing is typed on at its end', async () => {
  onTestFinished(followTab())
  openPlanner({
    [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', li0: '우유', la0: '3300', li1: '빵', la1: '700' } },
  })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  // Without the selection the amounts would become 33001200 and 700800.
  await userEvent.keyboard('{Tab}{Tab}1200{Enter}800{Escape}')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ la0: '1200', la1: '800' })
})

test('Enter leads from the amount of an item to the next item', async () => {
  onTestFinished(followTab())
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', li3: '빵', la3: '700' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  const rows = () => {
    const { item } = findInsertPage(plannerData(), 'A')!
    return [0, 1, 2, 3].map((row) => [item[`li${row}`], item[`la${row}`]])
  }
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  // The last item begins with a digit, so it also shows that Enter leads to an item field and that
  // 3M tape is not taken for an amount. Row 3 was there from the start and must stay as it is.
  await userEvent.keyboard('milk{Tab}{Tab}4000{Enter}eggs{Tab}{Tab}2500{Enter}3M tape{Enter}')
  const written = [
    ['milk', '4000'],
    ['eggs', '2500'],
    ['3M tape', undefined],
    ['빵', '700'],
  ]
  expect(rows()).toEqual(written)
})

test('a row for which a full sheet has no room is told of for as long as it waits, and shows once one is free', async () => {
  // Fills the item of each row the sheet has, so the one that arrives next finds none free.
  const full = Object.fromEntries([...Array(SHEET_ROWS).keys()].map((row) => [`li${row}`, '빵']))
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', ...full } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  // Notices from before are kept as the base, so the test checks only what is added and that it
  // goes again.
  const before = told()
  arrive({ li12: '택시', la12: '20' })
  await expect.poll(told).toEqual([...before, '택시 20'])
  // Null clears the item of row 4, which frees the row. The waiting entry then moves there with
  // item and amount together, and the longer timeout allows for a move that does not come at once.
  arrive({ li4: null })
  const sheet = () => findInsertPage(plannerData(), 'A')!.item
  await expect.poll(sheet, { timeout: 15_000 }).toMatchObject({ li4: '택시', la4: '20' })
  await expect.poll(told).toEqual(before)
})

const brushes = { li0: 'Brushes', la0: '9000' }
// The columns are what the press does, the fields that arrive, what is typed in the next row
// before the press, whether the foreign words count as seen, and the fields left at the end.
test.each([
  ['corrects it', brushes, '', true, { li0: 'Brushes', la0: '9900' }],
  [
    'corrects it, also from a row that they have begun',
    brushes,
    '빵',
    true,
    { li0: 'Brushes', la0: '9900', li1: '빵' },
  ],
  ['writes it where it is missing', { li0: 'Brushes' }, '', true, { li0: 'Brushes', la0: '9900' }],
  ['means their own row as long as that cannot have been seen', brushes, '', false, { ...brushes, la1: '9900' }],
])(
  'whoever presses the amount of a row from which somebody else has just sent them on %s',
  async (_, theirs, mine, isSeen, left) => {
    followPresses()
    onTestFinished(() => answerOthersWords(null))
    openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
    await showPage({ slot: 1 }, '[data-ledger-band]')
    await userEvent.click(find('[data-ruled-field$="|li0"]'))
    // Only the words that arrive are answered for; the writer's own get null. The answer is set
    // before they arrive, since their arrival is what sends the writer on to row 1.
    answerOthersWords((_, text) => (Object.values(theirs).includes(text) ? { from: 0, isSeen } : null))
    arrive(theirs)
    await expect.poll(editedKey).toMatch(/li1$/)
    if (mine) await userEvent.keyboard(mine)
    // The press lands on row 0 in all four cases. If the words count as seen, 9900 is written
    // there; if not, it goes to `la1`, in the row the writer was sent on to.
    await userEvent.click(find('[data-ruled-field$="|la0"]'))
    await userEvent.keyboard('9900{Escape}')
    const { item } = findInsertPage(plannerData(), 'A')!
    expect(Object.fromEntries(Object.entries(item).filter(([name]) => /^l[ia]/.test(name)))).toEqual(left)
  },
)

// The amounts stand in a row with an item of its own, and each call opens a fresh planner, so no
// case sees what another has typed.
test('a new amount takes the place of the one that is pressed, unless its first key goes on with that', async () => {
  const typedOver = async (la0: string, keys: string, presses = 1, lk0?: 'i') => {
    openPlanner({
      [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after', li0: '수강료', la0, ...(lk0 && { lk0 }) } },
    })
    await showPage({ slot: 1 }, '[data-ledger-band]')
    // The first press goes to the field on the page, a further one to the editor that has opened
    // over it.
    for (let press = 0; press < presses; press++)
      await userEvent.click(find(press ? '[data-insert-field]' : '[data-ruled-field$="|la0"]'))
    await userEvent.keyboard(`${keys}{Escape}`)
    return findInsertPage(plannerData(), 'A')!.item.la0
  }
  // A leading plus adds to an expense, so 12000 becomes 12000+3000, but in an income it is only
  // the sign of a new amount. A minus before an expense is dropped. A word leaves the amount
  // alone, and a second press or the End key lets typing go on in the old text: three times
  // Backspace takes ` 2개` off the last one.
  expect({
    amount: await typedOver('2만8천', '29000'),
    expense: await typedOver('12000', '-13000'),
    income: await typedOver('+845,000', '+850,000'),
    incomeByChip: await typedOver('845000', '+850000', 1, 'i'),
    sum: await typedOver('12000', '+3000'),
    blank: await typedOver('12000', ' +3000'),
    name: await typedOver('12000', '커피'),
    second: await typedOver('12000', '{End}7', 2),
    unread: await typedOver('12000원 2개', '{End}{Backspace}{Backspace}{Backspace}'),
  }).toEqual({
    amount: '29000',
    expense: '13000',
    income: '+850,000',
    incomeByChip: '+850000',
    sum: '12000+3000',
    blank: '12000 +3000',
    name: '12000',
    second: '120007',
    unread: '12000원',
  })
})

test('whoever has just gone on below the row that somebody else began, too, and presses the amount there writes that of their own', async () => {
  followPresses()
  openPlanner({ [ns]: { A: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } })
  await showPage({ slot: 1 }, '[data-ledger-band]')
  await userEvent.click(find('[data-ruled-field$="|li0"]'))
  arrive({ li0: 'market' })
  await expect.poll(editedKey).toMatch(/li1$/)
  // Row 1 now has words of the writer's own but no amount, which is what the next press on row 0
  // is taken to mean.
  await userEvent.keyboard('빵')
  await userEvent.click(find('[data-ruled-field$="|la0"]'))
  await userEvent.keyboard('700{Escape}')
  // The same press now means what it points at: `la1` has its 700, so 9000 goes to row 0.
  await userEvent.click(find('[data-ruled-field$="|la0"]'))
  await userEvent.keyboard('9000{Escape}')
  expect(findInsertPage(plannerData(), 'A')!.item).toMatchObject({ li0: 'market', la0: '9000', li1: '빵', la1: '700' })
})
