// What the two desk windows hand over of the words typed in them.
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import type { BoardEntry, BoardModel } from '../../core/pads/desk/lists.ts'
import type { BoardAct, BoardPush, SideAct } from '../../core/pads/desk/records.ts'
import { pause } from '../../ui/state/waiting.ts'
import { createSideController } from '../deskside/controller.ts'
import { createPadWriter } from '../deskside/writer.ts'
import { MemoBoard } from './board-view.tsx'
import { createBoardEdits } from './edits.ts'

/**
 * Checks which acts the board's edit store, the column's writer and the two views' controllers
 * send while words are typed. The tests share `acts`: `send` appends to it, `told` reduces it to
 * readable strings, and `latest` and `model` stand in for the planner's answer with the highest
 * `seq` sent so far. An answer therefore has to be built after the acts it should know of, and
 * before those it should not. The first tests call the stores directly; later ones mount MemoBoard
 * and use real keys, presses and composition.
 */
let acts: (BoardAct | SideAct)[]
const send = (act: BoardAct | SideAct) => void acts.push(act)
/**
 * Acts without a text drop out, and a `done` flag wins over the kind: a `text` act with `done:
 * true` and the words "milk" reads as "done milk".
 */
const told = () =>
  acts.flatMap((act) => ('text' in act ? `${'done' in act && act.done ? 'done' : act.t} ${act.text}` : []))
/** As the planner has it once it knows of everything that was sent. */
const latest = (text: string) => ({ text, seq: Math.max(0, ...acts.map((act) => ('seq' in act ? act.seq : 0))) })
/**
 * Each entry gets the same `seq`, so the whole model counts as one answer to all that was sent
 * before this call.
 */
const model = (texts: Record<string, string>) =>
  ({
    pinned: [],
    day: Object.entries(texts).map(
      ([id, text]) => ({ id, at: 'pin', look: 'base/butter', ...latest(text) }) as BoardEntry,
    ),
  }) as unknown as BoardModel

beforeEach(() => void (acts = []))

test('the board sends a finished text once, and then shows what comes from elsewhere', () => {
  const board = createBoardEdits(send)
  board.follow(model({ a: 'milk' }))
  board.type('a', 'milk, tea')
  board.finish('a')
  // This model carries the `seq` of the finishing act, so the finished edit is dropped here. If it
  // stayed, the "milk" of the next model would be hidden behind it.
  board.follow(model({ a: 'milk, tea' }))
  board.follow(model({ a: 'milk' }))
  expect(board.store.getState().edits).toEqual({})
  board.close()
  expect(told()).toEqual(['text milk, tea', 'done milk, tea'])
})

test('the fresh sheet becomes one pad, whose words are handed over when it is deleted under them', () => {
  const board = createBoardEdits(send)
  board.typeOnSheet('j')
  board.typeOnSheet('jam')
  // The pad has to appear in one model before its absence from the next counts as a deletion. A
  // pad that no model has held yet is merely still on its way, and its edit is kept.
  board.follow(model({ [board.store.getState().sheet!]: 'jam' }))
  board.follow(model({}))
  board.close()
  expect(told()).toEqual(['newText j', 'text jam', 'done jam'])
})

test('in the column, words that are taken back still end their draft; a pad that was only looked at sends nothing', () => {
  const writer = createPadWriter(send)
  writer.begin({ id: 'a', text: 'milk' }, { caret: 6, fill: 2 })
  writer.end()
  expect(told()).toEqual([])
  writer.begin({ id: 'a', text: 'milk' })
  writer.type('milk!')
  writer.type('milk')
  writer.end()
  expect(told()).toEqual(['text milk!', 'text milk', 'done milk'])
})

test('a pad that is opened again before the planner has answered goes on from its last words', () => {
  const writer = createPadWriter(send)
  // Nothing has been sent yet, so this copy has `seq` 0 and is older than the two acts that
  // follow. That is why `newest` is expected to prefer the typed words to its "milk".
  const before = { id: 'a', ...latest('milk') }
  writer.begin(before)
  writer.type('milk, tea')
  writer.end()
  writer.begin(writer.newest(before))
  writer.follow(writer.newest(before))
  expect(writer.store.getState().writing?.value).toBe('milk, tea')
  writer.type('milk, tea, jam')
  expect(acts.at(-1)).toMatchObject({ was: 'milk, tea', text: 'milk, tea, jam' })
  // Built after the last letter was sent, this pad is as new as the writer's own words. Once
  // `hear` has taken it in, `newest` has to return the very same object, which `toBe` checks by
  // identity.
  const joined = { id: 'a', ...latest('egg, milk, tea, jam') }
  writer.hear([joined])
  expect(writer.newest(joined)).toBe(joined)
})

test('a field follows what another window has written, but not behind its own last letter', () => {
  const writer = createPadWriter(send)
  const value = () => writer.store.getState().writing?.value
  writer.begin({ id: 'a', text: 'milk' })
  writer.follow(latest('milk, tea'))
  expect(value()).toBe('milk, tea')
  // Taken before the next letter, so its `seq` lies behind that letter. Built one line later, it
  // would count as an answer to it and replace the field's text.
  const before = latest('milk, tea')
  writer.type('milk, tea!')
  writer.follow(before)
  expect(value()).toBe('milk, tea!')
  writer.follow(latest('jam, milk, tea!'))
  writer.type(`${value()}!`)
  expect(acts.at(-1)).toMatchObject({ was: 'jam, milk, tea!', text: 'jam, milk, tea!!' })
})

/**
 * Mounts a board and gives it a first model. Both `flushSync` calls matter: the first lets the
 * board subscribe, so that `push` is its listener and no longer the empty function, and the second
 * has the pads in the page before the test looks for them.
 */
function openBoard(texts: Record<string, string> = {}): (push: BoardPush | null) => void {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  let push: (push: BoardPush | null) => void = () => {}
  const onBoard = (listener: typeof push) => {
    push = listener
    return () => {}
  }
  flushSync(() => root.render(<MemoBoard host={{ boardAct: send, onBoard }} />))
  const ready = { ...model(texts), book: 'ready' } as BoardModel
  flushSync(() => push({ model: ready, hand: null, opening: { look: 'base/butter', pad: null } }))
  return push
}

test.each([
  ['head', 10],
  ['lower edge', -3],
])(
  'a press on the %s of a pad on the board begins a line below its last words, unless it goes on with them',
  async (_, y) => {
    openBoard({ a: 'milk\neggs' })
    const pad = document.querySelector('.db-card:not(.fresh)')!
    const { height } = pad.getBoundingClientRect()
    // The remainder turns a negative offset into one from the lower edge: with a height of 200, 10
    // stays 10 and -3 becomes 197.
    const press = () => userEvent.click(pad, { position: { x: 20, y: (y + height) % height } })
    await press()
    await userEvent.keyboard(', tea')
    await press()
    await userEvent.keyboard('rice')
    // The comma goes on with "eggs" on the same line, while "rice" after the second press starts a
    // line of its own.
    expect(pad.querySelector('textarea')!.value).toBe('milk\neggs, tea\nrice')
  },
)

test.each(['{Control>}{Enter}{/Control}', '{Control>}n{/Control}'])(
  'behind %s undo on the fresh sheet is for what the planner did last',
  async (keys) => {
    openBoard()
    await userEvent.keyboard('milk{Control>}z{/Control}')
    expect(acts.some(({ t }) => t === 'undo')).toBe(false)
    // The given keys put "eggs" away and leave an empty sheet, so there are no typed letters for
    // the field to take back and the undo goes to the host.
    await userEvent.keyboard(`eggs${keys}{Control>}z{/Control}`)
    expect(acts.at(-1)).toEqual({ t: 'undo', redo: false })
  },
)

test('the board leaves an open syllable to the keys that close it, and then hands over the whole word', async () => {
  const push = openBoard()
  const input = cdp() as unknown as { send(method: string, params: object): Promise<void> }
  const compose = (text: string) => input.send('Input.imeSetComposition', { text, selectionStart: 1, selectionEnd: 1 })
  // Three stages of one syllable, each replacing the one before. The composition is still open
  // when the `null` push asks the board to go.
  for (const text of ['ㅇ', '야', '약']) await compose(text)
  push(null)
  expect(document.activeElement).toBeInstanceOf(HTMLTextAreaElement)
  await compose('')
  await input.send('Input.insertText', { text: '약' })
  await expect.poll(() => acts.at(-1)).toEqual({ t: 'closed' })
  expect(told().at(-1)).toBe('done 약')
  expect(acts.filter(({ t }) => t === 'newText')).toHaveLength(1)
})

test('the planner has the keys again after a pad, unless they have gone on to the palette', async () => {
  let focusPad: (id: string | null) => void = () => {}
  let show: (model: null) => void = () => {}
  const quiet = () => () => {}
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(true)
  onTestFinished(() => hasFocus.mockRestore())
  const controller = createSideController({
    window: 'clear',
    act: send,
    hover() {},
    outline() {},
    focusCycle() {},
    onSide: (listener) => ((show = listener), () => {}),
    onEndWriting: quiet,
    onWritten: quiet,
    onCarryOff: quiet,
    onFocusPad: (listener) => ((focusPad = listener), () => {}),
  })
  onTestFinished(controller.start())
  const rests = async () => {
    // The controller sends `rest` from a timer without delay, so a short pause is enough for it to
    // have run.
    await pause(50)
    return acts.filter(({ t }) => t === 'rest').length
  }
  // Both rows use the same controller and the same `acts`, so the numbers are running totals: no
  // `rest` after the first row, one after the second.
  for (const [leave, times] of [
    [() => focusPad(null), 0],
    [() => show(null), 1],
  ] as const) {
    focusPad('a')
    await rests()
    leave()
    expect(await rests()).toBe(times)
  }
})
