/*
 * Drives the planner's keyboard handling in a real browser and checks which keys run a command,
 * which become words on a line of the day, and which end in a notice. Tests that need a planner
 * load a sample one into the shared plannerStore and set the kind and day where they matter; they
 * install the shortcuts, send keys or built events, and read the result from the stores, the
 * focused field or the gallery list. These stores and the writing state outlive a single test, so
 * leftovers that would change a result are cleared by hand, and listeners are stopped through
 * onTestFinished.
 */
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { getBridge } from '../../bridge/current.ts'
import { followPastes } from '../../paper/fields/pasted-lines.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, sampleEmptyDay, samplePlanner } from '../../paper/sample-planner.ts'
import { openDayToWrite, writeNewTask } from '../../paper/tasks/row-editing.ts'
import { isMorphing, navStore, setKindMorph } from '../../store/nav/nav-store.ts'
import { noteEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { keepEarlyKeys } from '../../ui/input/early-keys.ts'
import { bringPages, isPageComing } from '../../ui/input/gate.ts'
import { followWriting, wordBegins } from '../../ui/input/still-writing.ts'
import { endTypedAhead, restingField, typeAhead } from '../../ui/input/type-ahead.ts'
import { beginEdit, endEdit, writing } from '../../ui/state/editing.ts'
import { closeGalleryList, galleryListOpen } from '../../ui/state/gallery.ts'
import { nextFrame } from '../../ui/state/waiting.ts'
import { OpenPage } from '../main/open-page.tsx'
import { installShortcuts } from './shortcuts.ts'

// Called once at module level, so it covers the tests below without being installed and stopped in
// each.
followWriting()

/**
 * Read through a closure by bringPages in the first table. One row sets it to true, and the test
 * puts it back to false after the first word, so the second word and the later rows start with no
 * page on its way.
 */
let isComing = false

/** As on a cell of a timetable, which takes no letters while a highlighter is held. */
function pressOnPaper(): void {
  // The element has to be in the document, or the bubbling events would not reach listeners
  // further up. It is taken out again at once, so a press leaves nothing behind that a later test
  // could find.
  const paper = document.body.appendChild(document.createElement('div'))
  paper.dataset.pagePos = 'daily'
  for (const type of ['pointerdown', 'pointerup']) paper.dispatchEvent(new PointerEvent(type, { bubbles: true }))
  paper.remove()
}

/**
 * Asks the person to press the place to write in first. It is in Korean because the sample planner
 * is opened with 'ko', and the tests compare it as a whole string.
 */
const told = '쓰고 싶은 곳을 먼저 눌러 주세요.'

// Each row gives the title, the first word, and what happens before it is typed. The g matters:
// alone it opens the gallery list, as the end of the test shows, so a word such as "gog" would
// open it if its first letter were taken for a command.
test.each([
  // It comes first: nothing was done in this window yet.
  ['right after a start', 'gog', () => {}],
  ['after a wheel has turned pages', 'gog', () => void dispatchEvent(new WheelEvent('wheel'))],
  ['on a page', 'kq', () => {}],
  ['after something was made in a panel', 'gog', () => userEvent.click(document.body)],
  ['after something was taken back', 'gog', () => userEvent.keyboard('{Control>}z{/Control}')],
  ['while its page still comes', 'gog', () => void (isComing = true)],
  ['after a press on paper', 'gog', () => pressOnPaper()],
])('a word that is begun %s and has no field runs no command', async (_, letters, meanwhile) => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily' })
  navStore.getState().set({ day: sampleDay })
  const stops = [installShortcuts(), bringPages({ isComing: () => isComing })]
  onTestFinished(() => stops.forEach((stop) => stop()))
  // Some rows return a promise and others nothing; await takes both, so the word starts only after
  // the user's click or key has been carried out.
  await meanwhile()
  // However long the person looks at it.
  const now = performance.now.bind(performance)
  // Moves the clock a minute ahead while it keeps running, so a rule that depends on a short time
  // since the last key would have run out. The real function was bound beforehand; without that
  // the mock would call itself endlessly.
  vi.spyOn(performance, 'now').mockImplementation(() => now() + 60_000)
  onTestFinished(() => void vi.restoreAllMocks())
  await userEvent.keyboard(letters)
  isComing = false
  await userEvent.keyboard('gog')
  expect(galleryListOpen()).toBe(false)
  // Exactly one notice for two words: the second "gog" must neither add another nor run a command.
  expect(plannerStore.getState().notices.map(({ message }) => message)).toEqual([told])
  // The counterpart to the check above: after Escape a lone g does open the list, so the shortcuts
  // were listening all along and the closed list was no accident.
  await userEvent.keyboard('{Escape}g')
  expect(galleryListOpen()).toBe(true)
  closeGalleryList()
})

test('a word keeps the letter that a quick hand types before the page has answered the press', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  const stop = installShortcuts()
  onTestFinished(() => [stop, endTypedAhead, pressOnPaper].forEach((end) => end()))
  const field = restingField()
  field.focus()
  pressOnPaper()
  const begun: string[] = []
  wordBegins(() => void begun.push(typeAhead().takeWords()))
  // A built key event puts no text into the field. The letters can therefore reach typeAhead only
  // through the listeners, not through the field's value.
  const type = (key: string) => field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  type('v')
  // Gives the browser one task's time between the letters, so v falls before what the press has
  // set off with such a delay, and u after it.
  await new Promise((answered) => setTimeout(answered))
  type('u')
  // A single entry means that the word began once over both letters, and its content shows that
  // the v typed before the wait was not dropped.
  expect(begun).toEqual(['v'])
})

/**
 * Fills the real clipboard through a select and Ctrl+C. A textarea is needed because an input
 * element strips line breaks, and "gym\ntea" has to arrive as two lines.
 */
async function copy(text: string): Promise<void> {
  const field = document.body.appendChild(document.createElement('textarea'))
  field.value = text
  field.select()
  await userEvent.keyboard('{Control>}c{/Control}')
  field.remove()
}

/**
 * Also compared by identity of its text further down, to decide whether the clipboard must be
 * filled before the keys are sent.
 */
const PASTE = '{Control>}v{/Control}'

test.each([
  ['a word that is typed before the planner listens begins a line of the day that opens', 'gym{Enter}tea', false],
  ['so does a list that is pasted before the planner listens', PASTE, false],
  ['a letter that is typed alone before the planner listens is a command', 'g', true],
])('%s', async (_, keys, isCommand) => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily' })
  navStore.getState().set({ day: sampleEmptyDay })
  // Those of another test may still wait for their page.
  endTypedAhead()
  // This state is shared between tests. A value before any possible time keeps the typing of an
  // earlier test from counting as recent here.
  writing.at = -Infinity
  // Copied before early keys are kept, so that the Ctrl+C of the helper is not among the keys that
  // are held for the page.
  if (keys === PASTE) await copy('gym\ntea')
  // The order is the point of the test: keys are kept from here on, typed next, and only then is
  // the page rendered and are the shortcuts installed. The typed keys have no other listener of
  // this test yet.
  keepEarlyKeys()
  await userEvent.keyboard(keys)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<OpenPage />))
  const stops = [installShortcuts(), followPastes()]
  onTestFinished(() => (endEdit(), stops.forEach((stop) => stop()), root.unmount()))
  const lines = () => plannerStore.getState().day(sampleEmptyDay).tasks
  // Both "gym{Enter}tea" and the pasted "gym\ntea" must end as the same two tasks. It polls
  // because the lines may be written some time after the shortcuts are installed.
  if (!isCommand) await expect.poll(lines).toMatchObject([{ text: 'gym' }, { text: 'tea' }])
  // For the two rows with words the list has to be closed even though "gym" begins with g, the
  // very letter that opens it in the third row.
  await expect.poll(galleryListOpen).toBe(isCommand)
  closeGalleryList()
})

/**
 * Puts text in through the browser's debugging protocol without any key press, the way dictation
 * or a table of signs does. No keydown announces such words, so they need a focused field when
 * they arrive.
 */
const insert = (text: string) =>
  (cdp() as unknown as { send(method: string, what: object): Promise<void> }).send('Input.insertText', { text })

/** Where words without a field find one, and what stands there then. */
const places: readonly [place: string, lead: () => unknown, before: readonly string[]][] = [
  ['a press on a day in the month', () => openDayToWrite(plannerStore, sampleEmptyDay), []],
  [
    'Esc in the line before',
    async () => {
      // Escape leaves "milk" behind as a finished line. The words that come next must go to a line
      // of their own, which is why this place expects "milk" in front of them.
      writeNewTask(plannerStore, sampleEmptyDay, 0)
      await userEvent.keyboard('milk{Escape}')
    },
    ['milk'],
  ],
]
/**
 * The pasted words come from the clipboard that the test fills beforehand, one task for each line.
 * Dictated "gym bag" has no line break and so stays one task.
 */
const ways: readonly [way: string, come: () => Promise<unknown>, words: readonly string[]][] = [
  ['are pasted', () => userEvent.keyboard(PASTE), ['gym', 'tea']],
  ['are dictated', () => insert('gym bag'), ['gym bag']],
  ['are a picture from a table of signs', () => insert('🎒'), ['🎒']],
]

/**
 * Crosses two places with three ways into six cases. The spread order must match the test's
 * parameters: way, place, come, words, lead, before. Pasting after Esc, for example, carries
 * ['gym', 'tea'] as words and ['milk'] as before.
 */
const cases = places.flatMap(([place, ...at]) => ways.map(([way, ...come]) => [way, place, ...come, ...at] as const))

test.each(cases)('words that %s find their line after %s', async (_, __, come, words, lead, before) => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily' })
  navStore.getState().set({ day: sampleEmptyDay })
  // Copied before the page and its listeners exist, so this Ctrl+C cannot act on them.
  await copy('gym\ntea')
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<OpenPage />))
  const stops = [installShortcuts(), followPastes()]
  onTestFinished(() => (endEdit(), stops.forEach((stop) => stop()), root.unmount()))
  await expect.poll(() => document.querySelector('[data-free-row]')).not.toBeNull()
  await userEvent.keyboard('{Escape}')
  await lead()
  // Text put in without a key press goes to whatever has the focus. While that is still the body
  // there is nothing to take it, so the words wait for a field.
  await vi.waitUntil(() => document.activeElement !== document.body)
  await come()
  const lines = () => plannerStore.getState().day(sampleEmptyDay).tasks
  // After Esc in the line before, a paste gives milk, gym, tea in this order; after a press on the
  // day, just gym and tea. An array match also fixes the number of tasks.
  await expect.poll(lines).toMatchObject([...before, ...words].map((text) => ({ text })))
})

test('a word that an input method takes for a field that is gone is told of, too', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  onTestFinished(installShortcuts())
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  // As after a key that turns the page.
  writing.at = -Infinity
  // An input method reports key 'Process' and keyCode 229, so just the code tells which key it
  // was. The body is the target because no field is left. Two letters make it a word; G alone
  // could be a command.
  for (const code of ['KeyG', 'KeyO'])
    document.body.dispatchEvent(new KeyboardEvent('keydown', { code, key: 'Process', keyCode: 229, bubbles: true }))
  await expect.poll(() => plannerStore.getState().notices.map(({ message }) => message)).toEqual([told])
})

test('right behind a text of the timetable a digit or a letter that stays alone is a command, and words are none', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily', tool: 'note' })
  navStore.getState().set({ day: sampleEmptyDay })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(<OpenPage />))
  const stop = installShortcuts()
  onTestFinished(() => (endEdit(), stop(), root.unmount()))
  // Writes a note in the given slot, ends it with Enter and sends the keys in the same call, so
  // they follow right behind the text. The wait for a timetable field matters: without it "tea"
  // could be typed before the note has the focus.
  const writeAt = async (slot: number, keys: string) => {
    beginEdit(noteEditKey(sampleEmptyDay, plannerStore.addNote(sampleEmptyDay, [slot, slot])))
    await expect.poll(() => document.activeElement?.matches('[data-daily-field^="tn|"]')).toBe(true)
    await userEvent.keyboard(`tea{Enter}${keys}`)
  }
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  // The 3 could pick a pen, but a word follows it. So the notice has to come and the tool has to
  // stay 'note'.
  await writeAt(60, '3 eggs')
  await expect.poll(() => plannerStore.getState().notices.map(({ message }) => message)).toEqual([told])
  expect(sharedStore.getState().tool).toBe('note')
  await writeAt(72, '3')
  const { categories } = plannerStore.getState().data.prefs
  // The digit counts from one and the array from zero, so 3 picks categories[2].
  await expect.poll(() => sharedStore.getState()).toMatchObject({ tool: 'pen', category: categories[2]!.id })
  await writeAt(84, 'g')
  await expect.poll(galleryListOpen).toBe(true)
  closeGalleryList()
})

/** As an input method has it that composes in the field of the coming page. */
const composes = (code: string) =>
  document.activeElement!.dispatchEvent(
    new KeyboardEvent('keydown', { code, key: 'Process', keyCode: 229, bubbles: true }),
  )

test('a letter that stays alone while the window takes another shape opens its page right after, before a press', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ kind: 'daily' })
  // Stands in for the real window: the asked kind goes straight into the store, where the test can
  // watch it.
  vi.spyOn(getBridge().window, 'setKind').mockImplementation(async (kind) => sharedStore.setState({ kind }))
  onTestFinished(() => void vi.restoreAllMocks())
  // Holds the resolver of the latest out promise. A change of shape therefore lasts until the test
  // calls shape(), which lets letters arrive in the middle of it.
  let shape = () => {}
  const out = () => new Promise<void>((done) => (shape = done))
  // Ties the coming page to the morph: as long as isMorphing holds, bringPages regards a page as
  // on its way.
  const stops = [installShortcuts(), setKindMorph({ out, in() {} }), bringPages({ isComing: isMorphing })]
  onTestFinished(() => stops.forEach((stop) => stop()))
  const kind = () => sharedStore.getState().kind
  // Ends the running change and waits for the kind. With w and then m, "weekly" must arrive with a
  // new morph already under way, since the kept m starts it; after "monthly" nothing waits any
  // longer and the morph ends.
  const comes = async (next: string) => {
    shape()
    await expect.poll(kind).toBe(next)
    await expect.poll(isMorphing).toBe(next !== 'monthly')
  }
  await userEvent.keyboard('{Escape}w')
  await vi.waitUntil(() => document.activeElement !== document.body)
  composes('KeyM')
  // The person does not wait to see it alone.
  pressOnPaper()
  // The press on paper must not drop the page that is still on its way.
  expect(isPageComing()).toBe(true)
  await comes('weekly')
  await comes('monthly')

  // The second round sends plain keys instead of composed ones and has no press between: d starts
  // the change, and m is typed while it runs.
  await nextFrame()
  await userEvent.keyboard('{Escape}d')
  await userEvent.keyboard('m')
  await comes('daily')
  await comes('monthly')
})

test('Ctrl+A marks what is being written, and never the words around it', async () => {
  const [words, field] = [document.createElement('p'), document.createElement('input')]
  words.textContent = 'Deleted 6 tasks.'
  field.value = 'a task'
  document.body.append(words, field)
  const stop = installShortcuts()
  onTestFinished(() => [stop, () => words.remove(), () => field.remove()].forEach((end) => end()))
  const marked = async () => {
    await userEvent.keyboard('{Control>}a{/Control}')
    return getSelection()!.toString()
  }
  // Nothing has the focus here, and the browser left to itself would mark the paragraph as well.
  // An empty selection shows that it was kept from doing so.
  expect(await marked()).toBe('')
  field.focus()
  expect(await marked()).toBe('a task')
})

test('a key that a field keeps from a new pad or a bookmark says so, and what follows stays in the field', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  const field = document.body.appendChild(document.createElement('input'))
  const stop = installShortcuts()
  onTestFinished(() => (stop(), field.remove()))
  // Clears the notices first, so the returned list holds just what these keys have caused, and
  // focuses the field anew in case the keys before moved the focus.
  const toldAfter = async (keys: string) => {
    for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
    field.focus()
    await userEvent.keyboard(keys)
    return plannerStore.getState().notices.map(({ message }) => message)
  }
  const rests = '이 단축키는 글을 쓰는 동안 쉬어요. 먼저 Esc 를 눌러 주세요.'
  for (const keys of ['{Control>}n{/Control}', '{Control>}b{/Control}', '{Control>}{Alt>}1{/Alt}{/Control}'])
    expect(await toldAfter(keys), keys).toEqual([rests])
  // Plain digits are text in a field and bring no notice. The value below being exactly "12" also
  // shows that the chords before left no character behind.
  expect(await toldAfter('12')).toEqual([])
  expect(field.value).toBe('12')
})

test('a letter whose press an input method has kept until the key was up is a command all the same', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  onTestFinished(installShortcuts())
  await userEvent.keyboard('{Escape}')
  await vi.waitUntil(() => document.activeElement !== document.body)
  const field = document.activeElement as HTMLTextAreaElement
  // Only the keyup names the key; no keydown came before it. The input that follows brings ㅎ,
  // which shares the G key on the Korean layout, and the two together must still open the list.
  field.dispatchEvent(new KeyboardEvent('keyup', { code: 'KeyG', key: 'g', bubbles: true }))
  // A built input event does not change the value, so the letter is put in by hand as the input
  // method would have left it.
  field.value = 'ㅎ'
  field.dispatchEvent(new InputEvent('input', { data: 'ㅎ', bubbles: true }))
  await expect.poll(galleryListOpen).toBe(true)
  closeGalleryList()
})

test('Escape lets go of a stroke over a timetable, which paints nothing then', async () => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  const stop = installShortcuts()
  onTestFinished(() => (stop(), root.unmount()))
  const place = { day: sampleEmptyDay, week: sampleEmptyDay, front: null }
  flushSync(() => root.render(<PageFace kind="daily" {...place} scale={0.5} />))
  const hours = document.querySelector<HTMLElement>('[data-timetable]')!
  // A built pointer event belongs to no active pointer, and the browser's own method would throw
  // for its id.
  hours.setPointerCapture = () => {}
  const { left, top, height } = hours.getBoundingClientRect()
  // The second argument is a share of the timetable's height: 0.2 lies a fifth of the way down,
  // whatever the scale of the page.
  const point = (type: string, down: number) => {
    const at = { clientX: left + 4, clientY: top + down * height }
    flushSync(() => void hours.dispatchEvent(new PointerEvent(type, { ...at, pointerType: 'mouse', bubbles: true })))
  }
  // Draws from 0.2 to 0.4 of the height, with the keys pressed while the pointer is still down,
  // and tells whether any slot was painted; -1 is a slot without a pen.
  const stroke = async (keys: string) => {
    point('pointerdown', 0.2)
    point('pointermove', 0.4)
    if (keys) await userEvent.keyboard(keys)
    point('pointerup', 0.4)
    return plannerStore
      .getState()
      .day(sampleEmptyDay)
      .slots.some((pen) => pen !== -1)
  }
  // Escape has to come first: the plain stroke leaves painted slots, after which the answer would
  // be true in any case. That second stroke shows that the same movement does paint when it is not
  // let go.
  expect([await stroke('{Escape}'), await stroke('')]).toEqual([false, true])
})
