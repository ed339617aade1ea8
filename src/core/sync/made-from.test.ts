/*
 * Offers madeFrom two values that a day's file may stem from, the start and one with the edits of
 * both sides, and diffs the file's present value against its answer. What either of the two
 * explains must not come out of diffFlat, and what neither has must. Each case passes through
 * flat, madeFrom and diffFlat in that order.
 */
import { expect, test } from 'vitest'
import { type Draft, produce } from '../base/produce.ts'
import { emptyDay } from '../records/day.ts'
import type { Day, Task } from '../records/types.ts'
import { Hlc } from './clock.ts'
import { diffFlat } from './diff.ts'
import { flattenDay } from './flatten.ts'
import { madeFrom } from './made-from.ts'

const id = (n: number) => `AAAAAAAA-0000-4000-8000-00000000000${n}`
const task = (n: number, text = `task ${n}`): Task => ({ id: id(n), text, mark: 0, row: n })
const start: Day = { ...emptyDay(), comment: 'start', tasks: [task(1), task(2)] }
type Edit = (day: Draft<Day>) => unknown
/**
 * The edits run one after another on the same start. void drops what an edit returns, such as the
 * new length from push.
 */
const flat = (...edits: Edit[]) =>
  flattenDay(edits.reduce((day, edit) => produce(day, (draft) => void edit(draft)), start))

/** Written here, together with `theirs` in what was to be stored last. */
const mine: Edit = (day) => Object.assign(day, { comment: 'mine', dayOff: true, memos: ['mine', '', ''] })
const cases: [name: string, theirs: Edit, since: Edit, edited: string[]][] = [
  ['a word that is not there yet', (day) => (day.memos[1] = 'theirs'), () => {}, []],
  ['a word that is still the older one', (day) => (day.tasks[0]!.text = 'theirs'), () => {}, []],
  ['a task that is not there yet', (day) => day.tasks.push(task(3)), () => {}, []],
  ['a task that is still there', (day) => day.tasks.pop(), () => {}, []],
  ['a word that nobody knows', (day) => (day.memos[1] = 'theirs'), (day) => (day.memos[2] = 'new'), ['m2']],
  ['a task that nobody knows', (day) => day.tasks.pop(), (day) => day.tasks.push(task(4)), [id(4)]],
  ['the removal of a task that all know', (day) => (day.memos[1] = 'theirs'), (day) => day.tasks.shift(), [id(1)]],
]
for (const [name, theirs, since, edited] of cases)
  test(`${name} ${edited.length ? 'is an edit' : 'is none'}`, () => {
    const now = flat(mine, since)
    // now holds mine without theirs, so it equals neither value. Where m2 is 'new' and both have
    // it blank, m2 alone is left over.
    const base = madeFrom('day', [flat(), flat(mine, theirs)], now)
    const { f, c } = diffFlat('day', base, now, new Hlc('a'.repeat(16), null, () => 1))
    expect([...Object.keys(f), ...Object.keys(c.tasks ?? {})]).toEqual(edited)
  })
