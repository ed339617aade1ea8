/*
 * Sends made-up key, pointer and paste events through the listeners of `followWriting` and checks
 * two results: the keys that still reach the page as commands, and the notices in the planner
 * store. Time is a number that moves by `pause` alone, so two seconds of thinking cost none. The
 * listeners, that clock, the `commands` array and the store live on from test to test. Each test
 * therefore begins with Enter in a fresh field, and those that look at notices mostly clear them
 * first.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { plannerStore } from '../../store/planner-store.ts'
import { coverPlaces, followWriting, refuseToWrite, runUnlessWord, tellWhoTypesOn } from './still-writing.ts'

followWriting()
const commands: string[] = []
// `followWriting` listens in the capture phase, so a key that it stops never gets here. What does
// arrive on the body counts as a command.
addEventListener('keydown', (event) => {
  if (event.target !== document.body) return
  commands.push(event.key)
  // This marks the letter as answered. Without it the `1` behind a `w` that ran would pass for the
  // second letter of a word and be swallowed.
  event.preventDefault()
})

let now = 0
vi.spyOn(performance, 'now').mockImplementation(() => now)
/**
 * An event carries the real time, and `timeStamp` cannot be set through the constructor. The guard
 * compares it with earlier letters, so it has to come from the same clock as `now`.
 */
const keyDown = (key: string, more: KeyboardEventInit = {}) =>
  Object.defineProperty(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true, ...more }), 'timeStamp', {
    value: now,
  })
const press = (key: string, more: KeyboardEventInit = {}, target: Element = document.body) =>
  target.dispatchEvent(keyDown(key, more))
/**
 * Moves the number only. No timeout fires by it.
 */
const pause = (ms: number) => void (now += ms)

beforeEach(() => {
  document.body.innerHTML = '<input>'
  press('Enter', {}, document.querySelector('input')!)
  commands.length = 0
})

/**
 * The limit is exclusive: three waits of 1500 ms with a letter after each never reach 2000 ms,
 * while a single one of exactly 2000 ms ends the writing.
 */
const cases: [name: string, meanwhile: () => void, commands: string[]][] = [
  ['are none', () => {}, []],
  ['are none while the person types on', () => [1, 2, 3].forEach(() => (pause(1500), press('a'))), []],
  ['are none in another alphabet', () => press('ㅈ', { code: 'KeyW' }), []],
  ['are some again after a pause', () => pause(2000), ['w', '1']],
  ['are some again after Escape', () => press('Escape'), ['Escape', 'w', '1']],
  ['are some again after an arrow', () => press('ArrowRight'), ['ArrowRight', 'w', '1']],
  ['are some again after a press', () => document.body.dispatchEvent(new Event('pointerdown')), ['w', '1']],
  ['are none beside a combination, which goes on working', () => press('z', { ctrlKey: true }), ['z']],
]
for (const [name, meanwhile, expected] of cases)
  test(`letters after an edit that Enter has ended ${name}`, () => {
    meanwhile()
    press('w')
    press('1')
    expect(commands).toEqual(expected)
  })

test('letters after a field that went from under the fingers are no commands', () => {
  const field = document.querySelector('input')!
  press('a', {}, field)
  field.remove()
  press('w')
  press('1')
  expect(commands).toEqual([])
})

test.each([
  ['another letter follows', 'go', []],
  ['another letter follows, after an arrow that may have led on to a line', 'go', [], 'ArrowDown'],
  ['it stays alone', 'g', ['run']],
  ['it is pressed again', 'gg', ['run', 'g']],
])('a letter that may begin a word and of which %s', (_, letters, ran, arrow = '') => {
  // A letter that may begin a word waits 400 ms on a real timeout, which `pause` does not move.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  press('Escape')
  // Escape has left the hands giving commands, where a letter would run at once. Enter makes a
  // word possible again, so the letter has to wait.
  press('Enter')
  if (arrow) press(arrow)
  pause(60_000)
  commands.length = 0
  const [first, ...more] = letters
  // The event is handed over without being dispatched, as by a handler of shortcuts. `push`
  // returns the new length, so the command answers true and counts as run.
  runUnlessWord(keyDown(first!, { code: 'KeyG' }), () => commands.push('run') > 0)
  // The code decides: `KeyO` behind `KeyG` makes a word and drops the waiting command, while a
  // second `KeyG` runs it first and then arrives itself.
  for (const key of more) press(key, { code: `Key${key.toUpperCase()}` })
  vi.runAllTimers()
  expect(commands).toEqual(ran)
})

test('a word after Escape has closed a card, such as that of the D-days, is no command', () => {
  document.body.innerHTML = '<div role="dialog"><input></div>'
  // Inside a dialog Escape does not switch to commands, so the `w` waits and the `e` takes it
  // along.
  press('Escape', {}, document.querySelector('input')!)
  pause(60_000)
  runUnlessWord(keyDown('w', { code: 'KeyW' }), () => commands.push('run') > 0)
  press('e', { code: 'KeyE' })
  expect(commands).toEqual([])
})

const told = () => plannerStore.getState().notices.map(({ message }) => message)
const clearNotices = () => plannerStore.getState().notices.forEach(({ id }) => plannerStore.dismissNotice(id))

test('whoever types on is told once for each line why nothing is written, and Enter then presses nothing', async () => {
  // In a row of several fields whoever types a name, Tab and an amount without a look writes one entry.
  tellWhoTypesOn('No line left', true)
  press('Enter')
  expect(commands).toEqual(['Enter'])
  // Tab is swallowed here only because the line was announced as an entry. Elsewhere it would move
  // on.
  for (const key of ['a', ' ', 'b', 'Tab', '+', '5', 'Enter']) press(key)
  await expect.poll(told).toContain('No line left')
  expect(commands).toEqual(['Enter'])
  for (const [end, wait] of [
    ['Enter', 0],
    [' ', 60_000],
  ] as const) {
    press(end)
    clearNotices()
    pause(wait)
    // After a minute the first letter is let through. On the root element the listener above does
    // not answer it, so the `a` behind it makes a word and a new line to tell of. On the body both
    // would be commands.
    if (wait) press('n', {}, document.documentElement)
    press('a', { code: 'KeyA' })
    await expect.poll(told).toEqual(['No line left'])
    clearNotices()
    press('b')
    press('Enter')
    // An empty list would satisfy a poll at once. The wait gives a notice that comes late the time
    // to show up.
    await new Promise((done) => setTimeout(done, 20))
    expect(told()).toEqual([])
  }
  // Enter has ended the words and the last letter is now too old to hold a key back, so Tab gets
  // through.
  pause(2000)
  press('Tab')
  expect(commands).toEqual(['Enter', 'Tab'])
})

test('an entry that finds no row goes nowhere as a whole, however long its person thinks, until they do something else', async () => {
  clearNotices()
  // Returns the shared array, which the next call empties: compare it before calling again.
  const commandsOf = (...slowly: string[]) => {
    press('Enter', {}, document.querySelector('input')!)
    tellWhoTypesOn('No line left', true)
    commands.length = 0
    press('w')
    for (const key of slowly) {
      press(key)
      pause(60_000)
    }
    return commands
  }
  // `w` and `e` make a word, and from then on no minute of waiting frees a key. Enter is still
  // swallowed but ends the word, so only the last Tab arrives.
  expect(commandsOf('e', 'Tab', 'c', ' ', 'Tab', '5', 'Enter', 'Tab')).toEqual(['Tab'])
  expect(commandsOf('e', 'Escape', 'Tab')).toEqual(['Escape', 'Tab'])
  expect(commandsOf('e', 'ArrowUp', 'Tab')).toEqual(['ArrowUp', 'Tab'])
  // A command that came too soon is no word.
  expect(commandsOf('w', 'w')).toEqual(['w'])
  await expect.poll(told).toEqual(['No line left'])
})

test.each([
  ['a list', 'next', '여기에는 더 쓸 줄이 없어요.'],
  ['a name', 'done', '쓰고 싶은 곳을 먼저 눌러 주세요.'],
])('whoever types on behind the last line of %s is told so', async (_, hint, reason) => {
  clearNotices()
  const field = document.querySelector('input')!
  // The guard reads the hint when Enter is pressed: `next` means a list whose lines have run out,
  // anything else gets the general advice.
  field.enterKeyHint = hint
  press('a', {}, field)
  press('Enter', {}, field)
  for (const key of 'abc') press(key)
  await expect.poll(told).toEqual([reason])
})

test('whoever types after a press on the page of memo pads is led to them', async () => {
  clearNotices()
  // Its paper takes no presses itself.
  document.body.insertAdjacentHTML('beforeend', '<div data-desk-spread><p data-memo-page></p></div>')
  // The press has to hit the spread itself, since its ancestors are not searched for this case.
  // Both events lie at the same point, so it is no drag.
  for (const type of ['pointerdown', 'pointerup'])
    document.querySelector('[data-desk-spread]')!.dispatchEvent(new PointerEvent(type, { bubbles: true }))
  for (const key of 'abc') press(key, {}, document.documentElement)
  await expect.poll(told).toEqual(['이 쪽에는 메모지를 붙여요. 쓰려면 메모지를 눌러 주세요.'])
})

test('what a person is told is told anew for as long as words go nowhere', async () => {
  clearNotices()
  refuseToWrite('The page is full')
  await expect.poll(told).toEqual(['The page is full'])
  // Kept to compare by identity: the message stays the same while the notice is replaced.
  const [first] = plannerStore.getState().notices
  press('a')
  await expect.poll(() => plannerStore.getState().notices[0]).not.toBe(first)
  expect(told()).toEqual(['The page is full'])
})

test('whoever is refused a place to write runs no commands with the words that were meant for it', async () => {
  pause(60_000)
  refuseToWrite('The sheet is full')
  for (const key of ['4', '0', '2', 'ㅎ', ' ', 'Enter']) press(key)
  expect(commands).toEqual([])
  await expect.poll(told).toContain('The sheet is full')
})

test('whoever pastes words where no field takes them is told so, unless something else does', async () => {
  clearNotices()
  const paste = () => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', 'a paragraph')
    const pasted = { clipboardData, bubbles: true, cancelable: true }
    document.body.dispatchEvent(new ClipboardEvent('paste', pasted))
  }
  // A page that waits beside the open one.
  document.body.insertAdjacentHTML('beforeend', '<div inert><p data-timetable></p></div>')
  // Added after the guard's own listener, it prevents the paste only once that one has looked. The
  // guard must therefore check again in a timeout.
  addEventListener('paste', (event) => event.preventDefault(), { once: true })
  paste()
  await new Promise((done) => setTimeout(done, 20))
  expect(told()).toEqual([])
  paste()
  await expect.poll(told).toEqual(['쓰고 싶은 곳을 먼저 눌러 주세요.'])
})

/**
 * `heard` joins the keys with a comma and a blank, so a pressed space bar shows as a blank of its
 * own. `pause` is no key but two seconds.
 */
const buttons: [name: string, keys: readonly string[], heard: string, isTold: boolean][] = [
  ['hears no more than the first letter of a sentence', ['n', 'o', ' ', 'w', 'Enter', 'Enter'], 'n', true],
  ['hears no more of one that begins with a short word', ['I', ' ', 'a', 'm'], 'I', true],
  ['is not pressed by Enter behind a letter', ['5', 'Enter'], '5', true],
  ['is pressed by Enter or a blank alone', ['Enter', ' ', ' '], 'Enter,  ,  ', false],
  ['is reached by a Tab among words, but not pressed by them', ['n', 'o', 'Tab', ' '], 'n, Tab', true],
  ['is pressed when Tab leads to it', ['n', 'o', 'pause', 'Tab', ' '], 'n, Tab,  ', true],
  ['is pressed once the person has paused', ['x', 'pause', ' '], 'x,  ', false],
  ['is pressed by whoever has just told it a letter', ['+', ' '], '+,  ', false],
]
test.each(buttons)('the button of a question %s', async (_, typed, heard, isTold) => {
  clearNotices()
  document.body.innerHTML = '<div role="dialog" aria-modal="true"><button></button></div>'
  const button = document.querySelector('button')!
  const keys: string[] = []
  button.addEventListener('keydown', (event) => {
    keys.push(event.key)
    // The button answers this one key, so the blank behind it may press. Behind an unanswered
    // letter it may not.
    if (event.key === '+') event.preventDefault()
    // As forms do.
    event.stopPropagation()
  })
  pause(60_000)
  for (const key of typed) {
    if (key === 'pause') pause(2000)
    else press(key, {}, button)
  }
  expect(keys.join(', ')).toBe(heard)
  await expect.poll(() => told().length > 0).toBe(isTold)
})

test('a blank behind a letter presses nothing that takes the focus in between, while Enter still confirms', () => {
  const field = document.querySelector('input')!
  // Both follow a letter typed in the field. Only the blank is held back, as Enter may confirm
  // what was filled in.
  for (const key of ['Enter', ' ']) {
    press('a', {}, field)
    press(key)
  }
  expect(commands).toEqual(['Enter'])
})

test('what leads back to writing is said until it has led there', async () => {
  // Timeouts stand still, so none can take the notice away: it goes because `uncover` ends it.
  // Naming the two functions leaves the mocked clock alone.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const uncover = coverPlaces(() => 'Open it to write')
  refuseToWrite()
  await expect.poll(told).toContain('Open it to write')
  uncover()
  await expect.poll(told).not.toContain('Open it to write')
})
