/*
 * Drives planner pages in a browser and checks where the keys lead: Tab, Shift+Tab, the arrows and
 * Enter between the writing places, pasted lines down a list, and words typed while no text is
 * open. Many of the tests are made from tables that pair a page with the names of the fields
 * expected on it. A test sets up the planner where it needs its own, shows a page, begins a text
 * by a press or by `beginEdit`, and sends keys. It then reads the result from the focus and the
 * edited key, which `fieldName` turns into the names in the tables, or from the planner's data.
 * Key handling needs `partsLoaded` to have been awaited in most of these paths, before the first
 * press.
 */
import { flushSync } from 'react-dom'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import type { InsertKind } from '../../core/inserts/kinds.ts'
import type { PagePlan } from '../../core/page-plan/page-plan.ts'
import type { ExtBag } from '../../core/records/types.ts'
import { noteEditKey, placeOfEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { isEditableTarget } from '../../ui/input/focus.ts'
import { askQuestion } from '../../ui/overlays/question.tsx'
import { beginEdit } from '../../ui/state/editing.ts'
import {
  choose,
  editedKey,
  find,
  menuLabels,
  openPlanned,
  openPlanner,
  plannerData,
  showPage,
  withPlannerPage,
} from '../inserts/testing.tsx'
import type { PageFaceProps } from '../page-face.tsx'
import { sampleDay, sampleEmptyDay } from '../sample-planner.ts'
import { followPastes } from './pasted-lines.ts'
import { followTab } from './reading-order.ts'

withPlannerPage()
// `followTab` runs at once, and what it returns is handed to `onTestFinished`, so that one test's
// key handling is ended before the next one begins its own.
beforeEach(() => onTestFinished(followTab()))

/** "1 2 3" with each number in place of the "#". */
const numbered = (fields: string, from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, at) => fields.replaceAll('#', `${from + at}`)).join(' ')

/** The fields of each kind, as they are read. */
const inserts: Readonly<Record<InsertKind, string>> = {
  note: 'title text',
  diary: 'title text line',
  cornell: 'title cue text sum',
  quote: 'text by',
  todo: `title ${numbered('task#', 0, 21)}`,
  mtask: numbered('task#', 0, 14),
  wplan: `goal ${numbered('d#', 1, 7)} text`,
  wsum: 'review text',
  mplan: `title ${numbered('c#', 1, 31)} text`,
  msum: 'text',
  ledger: `${numbered('li# lc# la#', 0, 11)} text`,
  ledgerw: '',
  ledgerm: '',
}

const plan = 'goal1 goal2 goal3 habit1 habit2 habit3 todo1 todo2 todo3 todo4 memo'
const day = (face: 'daily' | 'tasks' | 'tlog') => ({ base: Array(7).fill(face) })

/** The tasks of one day stand as one, and so do the texts of its timetable. */
const pages: readonly [name: string, fields: string, page: Partial<PageFaceProps>, plan?: Partial<PagePlan>][] = [
  ['a day', 'comment tasks note', {}],
  ['a checklist', 'comment tasks', { day: sampleEmptyDay }, day('tasks')],
  ['a time log', 'comment tasks memo', { day: sampleEmptyDay }, day('tlog')],
  ['a week', `goal ${'tasks '.repeat(3)}note ${'tasks '.repeat(4)}`.trim(), { kind: 'weekly' }],
  ['a week’s diary', numbered('cell', 1, 8), { kind: 'weekly' }, { w: 'diary' }],
  ['a week’s budget', 'goal line0 line1', { kind: 'weekly' }, { w: 'ledger' }],
  ['a month', plan, { kind: 'monthly' }],
  ['a month’s budget', 'budget', { kind: 'monthly' }, { m: 'ledger' }],
  ['the first page', 'motto', { front: 'motto' }],
]

/**
 * The first part of an edit key, turned into the word that the tables use. A kind that is missing
 * here is named by `fieldName` after another part of its key.
 */
const names: Readonly<Record<string, string>> = {
  c: 'comment',
  t: 'tasks',
  tn: 'note',
  tlm: 'memo',
  wg: 'goal',
  wr: 'review',
  wdia: 'cell',
}

function fieldName(): string {
  const [kind = 'budget', ...rest] = editedKey()?.split('|') ?? []
  // The parts are split at `|`. A key that begins with `c` gives `comment`, one that begins with
  // `lg` and has `0` as its third part gives `line0`, and an unlisted kind ending in `|li3` gives
  // `li3`. Without a key the defaults yield `budget`, so the answer alone does not prove that
  // something is being written.
  return names[kind] ?? (kind === 'lg' ? `line${rest[1]}` : (rest.at(-1) ?? kind))
}

/**
 * Trimmed, so that a label made of spaces counts as none where `walk` asks for a truthy one.
 */
const spokenName = () => document.activeElement!.ariaLabel?.trim()

const END = '{Control>}{Enter}{/Control}'

/** Presses the key until nothing is written any more. Where it has ended a text, or leads no further, Tab does, also after a letter. */
async function walk(key: string): Promise<string> {
  const seen: string[] = []
  let day: string | undefined
  for (let steps = 0; isEditableTarget(document.activeElement); steps++) {
    // A ring of fields would keep the focus in a text for ever. The longest list of named fields
    // in the tables, that of the ledger, has 12 rows of 3 and one text, which is 37, so 150 leaves
    // ample room for days with many task lines.
    expect(steps, 'it goes round and round').toBeLessThan(150)
    const name = fieldName()
    expect(spokenName(), `what is said in ${name}`).toBeTruthy()
    const before = day
    day = name === 'tasks' || name === 'note' ? `${name} ${placeOfEditKey(editedKey())}` : undefined
    // Neighbours of one day are folded into one name. Three tasks of the same day add `tasks`
    // once, while the first task of the next day has another place in its key and adds it again.
    // That is how a week comes to three, a note and four more. Other fields leave `day` undefined
    // and are added at every step.
    if (!day || day !== before) seen.push(name)
    const written = editedKey()
    await userEvent.keyboard(key)
    if (key !== END) continue
    // After the key that ends a text there are three outcomes. With no text open, a stray `b` is
    // typed first, and Tab must still find the next field. With the same key still edited, Tab
    // alone leads on. If another field is already open, nothing more is pressed, as a further Tab
    // would skip it.
    if (!isEditableTarget(document.activeElement)) await userEvent.keyboard('b{Tab}')
    else if (editedKey() === written) await userEvent.keyboard('{Tab}')
  }
  // The next key must not press a button.
  expect(document.activeElement).toBe(document.body)
  return seen.join(' ')
}

/** A press on its first line. */
async function write(place: HTMLElement): Promise<void> {
  // A press on a note depends on the tool in hand.
  if (place.matches('[data-note]')) return flushSync(() => beginEdit(place.dataset.writingPlace!))
  const line = place.querySelector<HTMLElement>(
    '[data-task-line], [data-free-row], [data-free-lines], [data-writing-place]',
  )
  await userEvent.click(line ?? place, { position: { x: 4, y: 4 } })
}

/**
 * A writing place inside another one is left out, so a list of tasks counts once. The page is
 * asked anew at every call: `pressThrough` keeps names and `answerThrough` positions, and both
 * look the element up again before they press it, since writing may have redrawn it.
 */
const places = () => [...document.querySelectorAll<HTMLElement>('[data-writing-place]:not([data-writing-place] *)')]

/**
 * An input method drops the letters after a press if another field gets the focus. Answers the places to which the one that is written in does
 * not go along. The text of a diary has its own.
 */
async function pressThrough(): Promise<string[]> {
  const left: string[] = []
  const leave = () => left.push(fieldName())
  await write(places()[0]!)
  // Places without height cannot be pressed and are left out. The names are gathered before the
  // first of these presses, so the round does not change while the page does.
  const shown = places().filter((place) => place.offsetHeight > 0 && !place.matches('[data-diary-body]'))
  for (const name of shown.map((place) => place.dataset.writingPlace)) {
    // The listener is there just for the duration of one press. The first `write` above and
    // whatever happens between two presses are not counted. A `focusout` during the press means
    // that the focus left the field, and `leave` notes which field was being written in.
    addEventListener('focusout', leave)
    await write(places().find((place) => place.dataset.writingPlace === name)!)
    removeEventListener('focusout', leave)
  }
  return left
}

/** A question comes while somebody writes. Answers the places in which the writing does not go on after it. */
async function answerThrough(): Promise<string[]> {
  const left: string[] = []
  const shown = places().filter((place) => place.offsetHeight > 0)
  for (const [at] of shown.entries()) {
    await write(places().filter((place) => place.offsetHeight > 0)[at]!)
    const [written, name] = [editedKey(), fieldName()]
    // Rendered in one go, so that the question is there before Escape is pressed. Otherwise Escape
    // could reach the text itself and end the writing.
    flushSync(() => askQuestion({ body: '?', ok: 'OK', onOk() {} }))
    await userEvent.keyboard('{Escape}')
    // A missing key is asked for first: null before and null after would be equal and look like
    // success. The focus is checked as well, because a key that is still edited does not show that
    // the next letter reaches its field.
    if (!written || editedKey() !== written || !isEditableTarget(document.activeElement)) left.push(name)
  }
  return left
}

async function goThrough(fields: string): Promise<void> {
  await partsLoaded()
  // An empty string in the tables means a page on which nothing can be written, as for `ledgerw`
  // and `ledgerm`. That is all that is checked for them, since `places()[0]` below needs at least
  // one place.
  if (fields) await expect.poll(places).not.toEqual([])
  else return expect(places()).toEqual([])
  await write(places()[0]!)
  expect(await walk('{Tab}')).toBe(fields)
  // Down a free column of a budget Enter passes the others by.
  if (fields !== inserts.ledger) {
    await write(places()[0]!)
    expect(await walk(END)).toBe(fields)
  }
  await write(places().at(-1)!)
  // Starts in the last place and must name the same fields in reverse. `goal line0 line1` has to
  // come out as `line1 line0 goal`, and the walk ends when Shift+Tab leaves the first field for no
  // other text.
  expect(await walk('{Shift>}{Tab}{/Shift}')).toBe(fields.split(' ').toReversed().join(' '))
  expect(await pressThrough()).toEqual([])
  expect(await answerThrough()).toEqual([])
}

for (const [name, fields, page, planned = {}] of pages)
  test(`Tab goes through ${name}, and back`, async () => {
    openPlanned(planned)
    await showPage(page, '[data-page-kind]')
    await goThrough(fields)
  })

// `inserts` is a Record over `InsertKind`, so a new kind fails the type check until its fields are
// listed there, and is then walked here without further work.
for (const [k, fields] of Object.entries(inserts))
  test(`Tab goes through an inserted page of the kind ${k}, and back`, async () => {
    openPlanned({}, { 'ins-2026-03': { P: { k, at: `d:${sampleDay}`, pos: 'after' } } })
    await showPage({ slot: 1 }, '[data-insert-page]')
    await goThrough(fields)
    // The title of a month's plan has one line.
    if (!fields.startsWith('title') || k === 'mplan') return
    // A list that is typed right behind the title goes on below it.
    await userEvent.keyboard('{Escape}')
    await write(places()[0]!)
    await userEvent.keyboard('a{Enter}b{Enter}')
    expect(fieldName()).toBe(k === 'cornell' ? 'text' : fields.split(' ')[1])
  })

const monthTasks = { 'ins-2026-03': { P: { k: 'mtask', at: `d:${sampleDay}`, pos: 'after' } } }
/**
 * Tests below pick from this table by index (0 and 1), by name and by a pattern on the selector. A
 * row put on top, a new wording or another selector changes what they run on.
 */
const lists: readonly [name: string, page: Partial<PageFaceProps>, line: string][] = [
  ['the tasks of a day', { day: sampleEmptyDay }, '[data-free-row]'],
  ['the tasks of a week', { kind: 'weekly' }, '[data-free-lines]'],
  ['the goals of a month', { kind: 'monthly' }, '[data-writing-place$="|goal1"]'],
  ['the habits of a month', { kind: 'monthly' }, '[data-writing-place$="|habit1"]'],
  ['the to-dos of a month', { kind: 'monthly' }, '[data-writing-place$="|todo1"]'],
  ['the tasks of a monthly list', { slot: 1 }, '[data-writing-place$="|task0"]'],
]
/**
 * A paste event made by a script inserts nothing by itself, so whatever is written comes from the
 * handler that `followPastes` installs. Dispatching is synchronous: when this returns, the handler
 * has run and its immediate effects can be read.
 */
function pasteText(text: string): void {
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', text)
  document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
}
for (const [name, page, line] of lists)
  test(`lines that are pasted go down ${name}, each in a line of its own`, async () => {
    onTestFinished(followPastes())
    openPlanned({}, monthTasks)
    await showPage(page, line)
    await partsLoaded()
    await userEvent.click(document.querySelector(line)!, { position: { x: 4, y: 4 } })
    await userEvent.keyboard('1')
    // Holds the awkward cases of a copied table: a leading space, an empty line, a tab between two
    // cells, a quoted cell with doubled quotes and a line break inside, and a tab at the end. The
    // `1` typed before and the `!` typed after show that the paste joins the text at the caret and
    // leaves the caret behind its last line.
    pasteText(' milk\r\n\r\nrice\t3\r\n"the ""old""\nhat"\t')
    await userEvent.keyboard('!')
    const written = JSON.stringify(plannerData())
    // The name of a habit is expected to end after 12 characters, `the "old" ha`, so neither the
    // `t` nor the `!` is kept. Each text is looked for with its JSON quotes around it, which finds
    // it just where it is a whole value and not part of a longer one.
    const kept = ['1 milk', 'rice 3', name.includes('habits') ? 'the "old" ha' : 'the "old" hat!']
    expect(kept.filter((text) => !written.includes(JSON.stringify(text)))).toEqual([])
  })

/**
 * The pattern keeps the tasks of a day, the goals of a month and the monthly list. The week is
 * entered anew with its day named, so that the line pressed is the topmost one of that day.
 */
const tops: typeof lists = [
  ...lists.filter(([, , line]) => /free-row|goal1|task0/.test(line)),
  ['the tasks of a week', { kind: 'weekly' }, `[data-week-day="${sampleEmptyDay}"] [data-free-lines]`],
  ['the memo of a month', { kind: 'monthly' }, '[data-writing-place$="|memo"]'],
]
for (const [name, page, line] of tops)
  test(`up in the topmost line of ${name} stays there, and the next words follow those that it has, but a word goes on as its line is moved`, async () => {
    openPlanned({}, monthTasks)
    await showPage(page, line)
    await partsLoaded()
    await userEvent.click(document.querySelector(line)!, { position: { x: 4, y: 4 } })
    await userEvent.keyboard('one{ArrowUp}{ArrowUp}two{Escape}')
    expect(JSON.stringify(plannerData())).toContain('"one two"')
    await userEvent.click(document.querySelector(line)!, { position: { x: 4, y: 4 } })
    // Moving the line up and down with Alt must leave the caret in the word, so `mil` and `k` make
    // `milk`. The plain arrows above are the contrast: after them `two` follows `one` with a space
    // between.
    await userEvent.keyboard('mil{Alt>}{ArrowUp}{ArrowDown}{/Alt}k{Escape}')
    expect(JSON.stringify(plannerData())).toContain('milk')
  })

// The numbers sit on both sides of two limits: a day takes 40 pasted lines singly and a week's day
// 10, and one line more makes them stand together. With 41 the expected pair is a note shown and
// no value that is just `shot 41`.
for (const [count, [name, page, line], tells] of [
  [40, lists[0]!, false],
  [41, lists[0]!, true],
  [10, lists[1]!, false],
  [11, lists[1]!, true],
] as const)
  test(`${count} lines that are pasted into ${name} ${tells ? 'tell that they stand together' : 'each have their own'}`, async () => {
    onTestFinished(followPastes())
    openPlanned({})
    await showPage(page, line)
    await partsLoaded()
    await userEvent.click(document.querySelector(line)!, { position: { x: 4, y: 4 } })
    pasteText(Array.from({ length: count }, (_, at) => `shot ${at + 1}`).join('\n'))
    await new Promise((done) => setTimeout(done))
    const note = document.querySelector('.qm-note')
    // Taken away here, so that a later test that looks for `.qm-note` does not find this one.
    note?.remove()
    expect([note !== null, JSON.stringify(plannerData()).includes(`"shot ${count}"`)]).toEqual([tells, !tells])
  })

// A month has four to-dos and three habits, as the order of its fields above shows, so six lines
// and four lines are too many. The first habit is also longer than the 12 characters that a name
// keeps.
for (const [list, text] of [
  ['the to-dos of a month', 'thaw\nadd buffer\nvortex\nspin at 12k g\nkeep the supernatant\nfreeze'],
  ['the habits of a month', 'stretching for as long as an hour\nwater\nwalk\nread'],
] as const)
  test(`lines that are pasted into ${list} and find no room are told as not written, and nothing else is said`, async () => {
    onTestFinished(followPastes())
    openPlanned({})
    const [, page, line] = lists.find(([name]) => name === list)!
    await showPage(page, line)
    await partsLoaded()
    await userEvent.click(document.querySelector(line)!, { position: { x: 4, y: 4 } })
    pasteText(text)
    expect(document.querySelector('.qm-note')!.textContent).toBe('글이 길어서 들어가는 만큼만 적었어요.')
    // Whatever else is told comes a moment later.
    await new Promise((done) => setTimeout(done, 100))
    expect(plannerStore.getState().notices).toEqual([])
  })

test('lines that are pasted behind a task of a full day each get a line of their own below the others', async () => {
  onTestFinished(followPastes())
  openPlanned({})
  const [, page, line] = lists[0]!
  await showPage(page, line)
  await partsLoaded()
  await userEvent.click(document.querySelector(line)!, { position: { x: 4, y: 4 } })
  pasteText(Array.from({ length: 15 }, (_, at) => `errand ${at + 1}`).join('\n'))
  // The caret is behind `errand 15` after the first paste, and two steps up bring it to `errand
  // 13`. Its text must become `errand 13 milk`, while `eggs` and `flour` go below the fifteen and
  // push nothing out.
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{End}')
  pasteText(' milk\neggs\nflour')
  const written = JSON.stringify(plannerData())
  expect(['errand 13 milk', 'eggs', 'flour'].filter((text) => !written.includes(JSON.stringify(text)))).toEqual([])
  expect(document.querySelector('.qm-note')).toBe(null)
})

test('up, down and Enter lead to the line above or below, where the next words go', async () => {
  const ledger = { 'ins-2026-03': { P: { k: 'ledger', at: `d:${sampleDay}`, pos: 'after' } } }
  // The answer holds the field reached after each key, without the one that was pressed. From
  // `la1`, down, up and up read `la2 la1 la0`, so the amounts of a ledger are followed down their
  // own column.
  const follow = async (field: string, ...keys: ('ArrowUp' | 'ArrowDown' | 'Enter')[]) => {
    await partsLoaded()
    await expect.poll(places).not.toEqual([])
    await userEvent.click(document.querySelector(`[data-writing-place$="|${field}"]`)!)
    const seen: string[] = []
    for (const key of keys) {
      await userEvent.keyboard(`{${key}}`)
      seen.push(fieldName())
    }
    return seen.join(' ')
  }
  openPlanned({}, ledger)
  await showPage({ slot: 1 }, '[data-insert-page]')
  expect(await follow('la1', 'ArrowDown', 'ArrowUp', 'ArrowUp')).toBe('la2 la1 la0')
  await showPage({ kind: 'monthly' }, '[data-page-kind]')
  expect(await follow('habit1', 'ArrowDown', 'Enter', 'ArrowUp')).toBe('habit2 habit3 habit2')
  expect(await follow('todo2', 'ArrowDown', 'Enter')).toBe('todo3 todo4')
  expect(await follow('todo3', 'ArrowDown', 'ArrowDown')).toBe('todo4 memo')
  expect((document.activeElement as HTMLTextAreaElement).value).toBe('')
})

test.each([
  ['note', 'text'],
  ['diary', 'text'],
  ['cornell', 'cue'],
  ['todo', 'task0'],
  ['mplan', 'c1'],
] as const)(
  'down from the last line of the title of a %s leads on to %s, where the next words go',
  async (kind, next) => {
    openPlanner(insert(kind, { title: 'fair' }))
    await showPage({ slot: 1 }, '[data-insert-page]')
    await partsLoaded()
    await userEvent.click(find('[data-writing-place$="|title"]'))
    // Also in the middle of a syllable. An input method that takes long is not waited for.
    const { send } = cdp() as unknown as { send(method: string, parameters: object): Promise<void> }
    await send('Input.imeSetComposition', { text: '장', selectionStart: 1, selectionEnd: 1 })
    const down = { type: 'rawKeyDown', key: 'ArrowDown', code: 'ArrowDown', windowsVirtualKeyCode: 40 }
    // Sent without waiting in between, so the arrow arrives while the syllable is still being
    // composed and its final text comes right behind. The syllable has to end in the title as
    // `fair장`; had it followed the focus, the next field would hold more than `rain`.
    await Promise.all([send('Input.dispatchKeyEvent', down), send('Input.insertText', { text: '장' })])
    await userEvent.keyboard('rain')
    expect([fieldName(), (document.activeElement as HTMLTextAreaElement).value]).toEqual([next, 'rain'])
    expect(JSON.stringify(plannerData())).toContain('"fair장"')
    if (kind === 'mplan') return
    await userEvent.click(find('[data-writing-place$="|title"]'))
    // The title now has two lines. Up and down move between them and stay in the title, and it
    // takes one more arrow down from the second line to leave it.
    await userEvent.keyboard('{Enter}of books{ArrowUp}{ArrowDown}')
    expect(fieldName()).toBe('title')
    await userEvent.keyboard('{ArrowDown}sun{Escape}')
    // Both forms are right. In a text of many lines `sun` gets a line of its own below `rain`,
    // which JSON writes as `rain\nsun`; in a list of tasks it may be a value by itself.
    expect(JSON.stringify(plannerData())).toMatch(/"(rain\\n)?sun"/)
  },
)

test.each([
  ['the comment of a day', {}, 'c'],
  ['the goal of a week', { kind: 'weekly' }, 'wg'],
] as const)(
  'down from the last line of %s leads to the first task, where the next words go',
  async (_, page, field) => {
    await showPage(page, '[data-page-kind]')
    await partsLoaded()
    flushSync(() => beginEdit(find(`[data-writing-place^="${field}|"]`).dataset.writingPlace!, 'press'))
    await userEvent.keyboard('sun{ArrowDown}')
    expect(fieldName()).toBe('tasks')
    await userEvent.keyboard('rain{Escape}')
    // The order of the two in the JSON is left open. What counts is that `rain` is the whole text
    // of a task and that `sun` ends the text it was typed into.
    expect(JSON.stringify(plannerData())).toMatch(/sun".*"text":"rain"|"text":"rain".*sun"/)
  },
)

test.each([
  ['a day of a week’s plan', 'wplan', 'd1', 3, 'd2'],
  ['the last day of a week’s plan', 'wplan', 'd7', 3, 'text'],
  ['the cue column of a lecture', 'cornell', 'cue', 60, 'sum'],
] as const)('down from the last row of %s leads to what is written below it', async (_, kind, field, rows, next) => {
  openPlanner(insert(kind, { [field]: Array(rows).fill('a').join('\n') }))
  await showPage({ slot: 1 }, '[data-insert-page]')
  await partsLoaded()
  flushSync(() => beginEdit(find(`[data-writing-place$="|${field}"]`).dataset.writingPlace!, 'press'))
  const area = document.activeElement as HTMLTextAreaElement
  // Puts the caret behind the last `a`, as the arrow leaves a text from its last row and from
  // higher up would move within it.
  area.setSelectionRange(area.value.length, area.value.length)
  await userEvent.keyboard('{ArrowDown}rain')
  expect([fieldName(), (document.activeElement as HTMLTextAreaElement).value]).toEqual([next, 'rain'])
})

test('up leads to the end of a text of many lines, where the next words have a line of their own', async () => {
  openPlanner(insert('diary', { text: 'rain\nsun', line: 'calm' }))
  await showPage({ slot: 1 }, '[data-insert-page]')
  await partsLoaded()
  await userEvent.click(find('[data-writing-place$="|line"]'))
  await userEvent.keyboard('{ArrowUp}wind{Escape}')
  expect(JSON.stringify(plannerData())).toContain(JSON.stringify('rain\nsun\nwind'))
})

test('the keys alone begin to write, mark what was written and begin again', async () => {
  await showPage({}, '[data-page-kind]')
  await partsLoaded()
  const mark = () => document.activeElement!.getAttribute('data-task-mark')
  // An element with the role `dialog` is enough to keep Tab from beginning a text. Once it is
  // removed, the same key leads to the comment.
  const panel = document.body.appendChild(document.createElement('div'))
  panel.role = 'dialog'
  await userEvent.keyboard('{Tab}')
  expect(editedKey()).toBeNull()
  panel.remove()
  await userEvent.keyboard('{Escape}{Tab}')
  expect(fieldName()).toBe('comment')
  await userEvent.keyboard('{Tab}{Tab}')
  const written = editedKey()!
  await userEvent.keyboard('{Escape}{Tab}')
  // Tab after Escape does not go on to the next text but to the mark of the task just written: the
  // id on the mark is one of the parts of the key noted before.
  expect(written.split('|')).toContain(mark())
  await userEvent.keyboard('{Shift>}{F10}{/Shift}')
  await expect.poll(() => menuLabels().length).toBeGreaterThan(9)
  await userEvent.keyboard('{Escape}')
  await userEvent.keyboard('{Escape}{Tab}')
  expect(fieldName()).toBe('comment')
  // Past the last field come the buttons, not the first field again.
  await walk('{Tab}')
  await userEvent.keyboard('{Tab}')
  expect([editedKey(), document.activeElement === document.body]).toEqual([null, false])
})

test('Tab leads on over the page of a line that was begun and left empty', async () => {
  await showPage({ day: sampleEmptyDay }, '[data-free-row]')
  await partsLoaded()
  await userEvent.click(find('[data-free-row="3"]'))
  await userEvent.keyboard('{Escape}{Tab}')
  expect(fieldName()).toBe('comment')
})

/**
 * The tests above call this inside their callbacks, which run after the module has been evaluated.
 * The tables below call it while the module loads, so it has to stand before them.
 */
const insert = (k: InsertKind, fields = {}) => ({
  'ins-2026-03': { P: { k, at: `d:${sampleDay}`, pos: 'after', ...fields } },
})
/**
 * Rows 0 and 2 have a name and an amount, row 1 lacks the amount. Behind the sign of row 0 Tab is
 * therefore expected in `li3`, the first free row, and behind that of row 1 in `la1`, the gap
 * itself.
 */
const rows = insert('ledger', { li0: 'clay', la0: '9', li1: 'glaze', li2: 'kiln', la2: '5' })
const week = { kind: 'weekly' } as const
const month = { kind: 'monthly' } as const
/** What is pressed, on which page, and the place where the words behind Tab go. The line is written before. */
const presses: readonly (readonly [
  name: string,
  page: Partial<PageFaceProps>,
  pressed: string,
  next: string,
  more?: { readonly line?: string; readonly ext?: ExtBag; readonly plan?: Partial<PagePlan> },
])[] = [
  ['bare paper', { day: sampleEmptyDay }, '[data-daily-day]', 'comment'],
  ['a task’s box', {}, '[data-task-mark]', 'tasks'],
  ['what lies beside the page, from its comment,', {}, 'body', 'tasks', { line: '[data-writing-place^="c|"]' }],
  ['the box of a week’s task', week, '[data-task-mark]', 'tasks', { line: '[data-free-lines]' }],
  ['the stars of a week', week, '[data-week-star="3"]', 'tasks'],
  ['a day’s mood', week, '[data-wdia-mood]', 'cell', { plan: { w: 'diary' } }],
  ['the stars of a week’s diary', week, '[data-wdia-star]', 'cell', { plan: { w: 'diary' } }],
  ['a day of a week’s ledger', week, '[data-ledger-drawn]', 'line0', { plan: { w: 'ledger' } }],
  ['what a month has spent', month, '[data-ledger-drawn]', 'line0', { plan: { m: 'ledger', mv: 'sum' } }],
  ['the sums of a month’s weeks', month, '[data-ledger-drawn]', 'nowhere', { plan: { m: 'ledger' } }],
  ['a page’s date, behind its last text', { slot: 1 }, '[data-insert-date]', 'nowhere', { ext: insert('note') }],
  [
    'a habit’s box at the foot of a day',
    {},
    '[data-habit-daily] button',
    'nowhere',
    { ext: { 'month-2026-03': { h1: { name: 'walk' } } } },
  ],
  ['a goal’s box', month, '[aria-label^="목표 1"]', 'goal2', { line: '[data-writing-place$="|goal1"]' }],
  ['a habit’s day', month, '[aria-label="a, 3월 1일"]', 'habit2', { line: '[data-writing-place$="|habit1"]' }],
  ['a list’s box', { slot: 1 }, '.dp-press', 'task4', { line: '[data-writing-place$="|task3"]', ext: insert('todo') }],
  ['the weather', { slot: 1 }, '[aria-label^="날씨"]', 'text', { ext: insert('diary') }],
  ['the sign of a whole row', { slot: 1 }, '[data-ledger-row="0"] [data-ledger-kind]', 'li3', { ext: rows }],
  ['the sign of a row without amount', { slot: 1 }, '[data-ledger-row="1"] [data-ledger-kind]', 'la1', { ext: rows }],
]
for (const [name, page, pressed, next, { line, ext, plan: planned = {} } = {}] of presses)
  test(`words that find no place after a press on ${name}, and Tab: the next ones go behind it, and into no text`, async () => {
    openPlanned(planned, ext)
    await showPage(page, line ?? pressed)
    await partsLoaded()
    // Some of the things to press depend on this `a`. The habit's day is found by the label `a, 3월
    // 1일`, which begins with the name that is typed here.
    if (line) {
      await userEvent.click(find(line), { position: { x: 4, y: 4 } })
      await userEvent.keyboard('a{Escape}')
    }
    await userEvent.click(find(pressed), { position: { x: 1, y: 1 } })
    await userEvent.keyboard('{CapsLock}lost{Tab}')
    const field = document.activeElement as HTMLTextAreaElement
    // Name and value are joined, so one comparison checks both. Had the lost word gone into the
    // comment, this would read `commentlost`, and a field that already had text would fail in the
    // same way.
    expect(isEditableTarget(field) ? fieldName() + field.value : 'nowhere').toBe(next)
  })

test('words behind a press on a day’s hours in a week, and Tab, begin a line of that day, or none where it is full', async () => {
  await showPage(week, '[data-timetable]')
  await partsLoaded()
  const day = find('[data-free-lines]').closest<HTMLElement>('[data-week-day]')!
  const writtenBehind = async () => {
    await userEvent.click(day.querySelector('[data-timetable]')!, { position: { x: 1, y: 1 } })
    await userEvent.keyboard('{CapsLock}lost{Tab}')
    return placeOfEditKey(editedKey())
  }
  expect(await writtenBehind()).toBe(day.dataset.weekDay)
  // Goes on in the line that the call before has opened, and fills as many lines as the day says
  // it has. The second call must then find no line of that day, nor any other text, to begin.
  await userEvent.keyboard(`${'a{Enter}'.repeat(Number(day.dataset.weekLines))}{Escape}`)
  expect(await writtenBehind()).toBeUndefined()
})

test('after a press on bare paper words that Tab adds to a written text are told', async () => {
  await showPage({}, '[data-daily-day]')
  await partsLoaded()
  await userEvent.click(find('[data-daily-day]'), { position: { x: 1, y: 1 } })
  await userEvent.keyboard('{Tab}wren')
  expect(document.querySelector('.qm-note')?.textContent).toBe('여기에는 더 쓸 줄이 없어요.')
  await userEvent.keyboard('{Escape}')
  // The closing quote pins `wren` to the end of the text that was there: the words are kept, and
  // the note says that no further line was free for them.
  expect(JSON.stringify(plannerData())).toContain('하나씩 끝까지 wren"')
  document.querySelector('.qm-note')!.remove()
})

/**
 * The keys are compared with the whole text of a printed head, so they must be spelled as drawn.
 * `nowhere` means that Tab opens no text. `LINKS` expects `0` because that kind is not in `names`,
 * and `fieldName` then answers the last part of the key.
 */
const heads: readonly (readonly [
  name: string,
  page: Partial<PageFaceProps>,
  next: Readonly<Record<string, string>>,
  ext?: ExtBag,
])[] = [
  ['a day', { day: sampleEmptyDay }, { DATE: 'comment', 'TOTAL TIME': 'nowhere', LINKS: '0' }],
  ['a week', week, { 'MY GOAL': 'goal' }],
  ['a month', month, { 'TO-DO': 'todo1', 'D-DAY': 'habit1', MEMO: 'memo', quillmoor: 'nowhere' }],
  ['Cornell notes', { slot: 1 }, { TITLE: 'title', CUES: 'cue', NOTES: 'text' }, insert('cornell')],
  ['a week’s plan', { slot: 1 }, { GOAL: 'goal', MEMO: 'text' }, insert('wplan')],
  ['a month’s plan', { slot: 1 }, { GOAL: 'title', WED: 'c4', MEMO: 'text' }, insert('mplan')],
]
for (const [name, page, next, ext] of heads)
  test(`after a press on a head that is printed on ${name} Tab leads to the text that stands under it or beside it`, async () => {
    openPlanner(ext)
    await showPage(page, '[data-page-kind] text')
    await partsLoaded()
    await expect.poll(places).not.toEqual([])
    const found: Record<string, string> = {}
    for (const head of Object.keys(next)) {
      const text = [...document.querySelectorAll('[data-page-kind] text')].find((each) => each.textContent === head)!
      const { left, top, width, height } = text.getBoundingClientRect()
      const at = { clientX: left + width / 2, clientY: top + height / 2 }
      const press = new PointerEvent('pointerdown', { ...at, bubbles: true, composed: true })
      // The press goes to whatever lies on top at the middle of the head, as a real one would, and
      // not to the printed text itself. It is a `pointerdown` alone, without a click, so no button
      // under it is set off.
      document.elementFromPoint(at.clientX, at.clientY)!.dispatchEvent(press)
      await userEvent.keyboard('{Tab}')
      found[head] = isEditableTarget(document.activeElement) ? fieldName() : 'nowhere'
      await userEvent.keyboard('{Escape}')
    }
    expect(found).toEqual(next)
  })

test('a page that was turned since the press begins at its top, and a menu belongs to what has opened it', async () => {
  await showPage({ day: '2026-03-13' }, '[data-daily-day]')
  await partsLoaded()
  // The timetable, behind which nothing is written.
  await userEvent.click(find('[data-daily-day]'), { position: { x: 330, y: 400 } })
  await showPage({ day: sampleEmptyDay }, `[data-daily-day="${sampleEmptyDay}"]`)
  await userEvent.keyboard('{Tab}')
  expect(fieldName()).toBe('comment')
  openPlanner(rows)
  await showPage({ slot: 1 }, '[data-ledger-catpick="1"]')
  await userEvent.click(find('[data-ledger-catpick="1"]'))
  await expect.poll(() => menuLabels().length).toBeGreaterThan(2)
  await choose(menuLabels()[0]!)
  await userEvent.keyboard('{Tab}')
  expect(fieldName()).toBe('la1')
  await showPage({ day: sampleEmptyDay }, '[data-free-row]')
  await userEvent.click(find('[data-free-row]'))
  await userEvent.keyboard('a{Escape}')
  // Its hint goes once it has a highlighter.
  await userEvent.click(find('.tk-hint'))
  await expect.poll(() => menuLabels().length).toBeGreaterThan(2)
  await choose(menuLabels()[0]!)
  await userEvent.keyboard('{Tab}b{Escape}')
  // The empty comment shows that Tab went on behind the task whose menu was open and did not begin
  // again at the top of the page. The list of tasks must match in length too, so no third one may
  // have been made.
  expect(plannerData().days[sampleEmptyDay]).toMatchObject({ comment: '', tasks: [{ text: 'a' }, { text: 'b' }] })
})

test('Shift+Tab leads to the text before what was pressed', async () => {
  await showPage({}, '[data-task-mark]')
  await partsLoaded()
  const back = async (pressed: Element) => {
    await userEvent.click(pressed)
    await userEvent.keyboard('{Shift>}{Tab}{/Shift}')
    return fieldName()
  }
  const mark = document.querySelectorAll<HTMLElement>('[data-task-mark]')[1]!
  expect(await back(mark)).toBe('tasks')
  // `tasks` alone would fit any line of the day. The id shows that the text before a mark is that
  // of its own task, not of the one above.
  expect(editedKey()!.split('|')).toContain(mark.dataset.taskMark)
  await userEvent.keyboard('{Escape}')
  expect(await back(find('[data-task-mark]'))).toBe('tasks')
  await userEvent.keyboard('{Escape}')
  await showPage(month, '[data-writing-place$="|goal2"]')
  await userEvent.click(find('[data-writing-place$="|goal2"]'))
  await userEvent.keyboard('a{Escape}')
  expect(await back(find('[aria-label^="목표 2"]'))).toBe('goal2')
})

test('after the goal of a month Tab leads to the first day that the planner has', async () => {
  await showPage({ kind: 'monthly', day: '2026-01-01' }, '[data-month]')
  await partsLoaded()
  await userEvent.keyboard('{Tab}{Escape}{Tab}')
  expect(document.activeElement!.closest('[data-month-press]')).toHaveProperty('dataset.monthPress', '2026-01-01')
})

test('Tab writes on down the hours of a timetable, and from a free one through the page', async () => {
  await showPage({ day: sampleEmptyDay }, '[data-timetable]')
  flushSync(() => plannerStore.pasteNote(sampleEmptyDay, [60, 60], 'Nina'))
  const first = plannerStore.addNote(sampleEmptyDay, [19, 19])
  flushSync(() => beginEdit(noteEditKey(sampleEmptyDay, first)))
  await userEvent.keyboard('Mary{Tab}Li{Enter}b{Tab}Ann{Tab}{Tab}!{Escape}')
  const notes = plannerData().days[sampleEmptyDay]!.notes.map(({ start, text }) => [start, text])
  // From 19 each Tab goes 6 further, to 25 and 31. Enter ends `Li`, so the `b` is lost and Tab
  // still leads on. Behind `Ann` the first Tab opens one more, which stays empty and is not kept,
  // and the second comes to `Nina`, where the `!` goes. The notes are listed as they were made,
  // not by their start.
  expect(notes).toEqual([
    [60, 'Nina!'],
    [19, 'Mary'],
    [25, 'Li'],
    [31, 'Ann'],
  ])
})
