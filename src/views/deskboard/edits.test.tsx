// What the two desk windows hand over of the words typed in them.
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BoardEntry, BoardModel } from '../../core/pads/desk/lists.ts'
import type { BoardAct, SideAct } from '../../core/pads/desk/records.ts'
import { createPadWriter } from '../deskside/writer.ts'
import { createBoardEdits } from './edits.ts'

let acts: (BoardAct | SideAct)[]
const send = (act: BoardAct | SideAct) => void acts.push(act)
const told = () =>
  acts.flatMap((act) => ('text' in act ? `${'done' in act && act.done ? 'done' : act.t} ${act.text}` : []))
const model = (texts: Record<string, string>) =>
  ({
    pinned: [],
    day: Object.entries(texts).map(([id, text]) => ({ id, text }) as BoardEntry),
  }) as unknown as BoardModel

beforeEach(() => {
  acts = []
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
})
afterEach(() => void vi.useRealTimers())

test('the board sends a finished text once, and then shows what comes from elsewhere', () => {
  const board = createBoardEdits(send)
  board.follow(model({ a: 'milk' }))
  board.type('a', 'milk, tea')
  board.finish('a')
  board.follow(model({ a: 'milk, tea' }))
  board.follow(model({ a: 'milk' }))
  expect(board.store.getState().edits).toEqual({})
  board.close()
  expect(told()).toEqual(['done milk, tea'])
})

test('the fresh sheet becomes one pad, whose words are handed over when it is deleted under them', () => {
  const board = createBoardEdits(send)
  board.typeOnSheet('j')
  board.typeOnSheet('jam')
  board.follow(model({ [board.store.getState().sheet!]: 'j' }))
  board.follow(model({}))
  board.close()
  vi.advanceTimersByTime(1000)
  expect(told()).toEqual(['newText j', 'done jam'])
})

test('in the column, words that are taken back still end their draft; a pad that was only looked at sends nothing', () => {
  const writer = createPadWriter(send)
  writer.begin({ id: 'a', text: 'milk' }, { caret: 6, fill: 2 })
  writer.end()
  expect(told()).toEqual([])
  writer.begin({ id: 'a', text: 'milk' })
  writer.type('milk!')
  vi.advanceTimersByTime(30_000)
  writer.type('milk')
  writer.end()
  vi.advanceTimersByTime(60_000)
  expect(told()).toEqual(['draft milk!', 'text milk!', 'done milk'])
})
