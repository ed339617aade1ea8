/*
 * Checks drag and row planning on days drawn as short strings. dayOf turns a string into a day, a
 * plan is made from it and applied inside produce, and written draws the result for comparison.
 * The later tests ask the row plan itself which moves are open and what closing an empty line
 * changes.
 */
import { expect, test } from 'vitest'
import { produce } from '../base/produce.ts'
import type { Day, Task } from '../records/types.ts'
import { nearestSlot, planTaskReorder, type ReorderSubject } from './reorder.ts'
import { applyRowPlan, emptyRowRemoval, rowMoveInfo, rowPlanOfDay } from './row-plan.ts'

/** "Aa Ab . c": a and b with one highlighter, an empty line, c without any. */
function dayOf(lines: string): Day {
  // A dot makes no task but still uses up its index, so "a . b" puts b on row 2.
  const tasks = lines.split(' ').flatMap((line, row): Task[] => {
    if (line === '.') return []
    const pen = /^[A-Z]/.test(line)
    // The text keeps the whole token, which lets written show the highlighter again. The id is the
    // last letter alone and must differ within a day, as plans are keyed by it.
    return [{ id: line.slice(-1), text: line, mark: 0, row, ...(pen ? { cat: line.charCodeAt(0) } : {}) }]
  })
  return { tasks, slots: [], comment: '', memoTags: [], memos: [], notes: [], ddays: [], dayOff: false }
}

function written({ tasks }: Day): string {
  // Needs at least one task and the lowest one last. Empty lines after it are not drawn.
  const lines = Array.from({ length: tasks.at(-1)!.row! + 1 }, () => '.')
  for (const task of tasks) lines[task.row!] = task.text
  return lines.join(' ')
}

/**
 * The row is where the subject is dropped. In the fourth case the group lands on 2 and 3, so d
 * goes up to 1 and c to 0.
 */
const moves: [name: string, from: string, subject: ReorderSubject, row: number, to: string][] = [
  ['a task among those of its highlighter', 'Aa Ab Ac d', { kind: 'task', id: 'a' }, 2, 'Ab Ac Aa d'],
  ['but not out of them', 'Aa Ab Ac d', { kind: 'task', id: 'a' }, 9, 'Ab Ac Aa d'],
  ['a group over a task, which goes below it', 'a Bb Bc', { kind: 'group', id: 'b' }, 0, 'Bb Bc a'],
  ['a group down, over the tasks that make room', 'Aa Ab c d', { kind: 'group', id: 'a' }, 2, 'c d Aa Ab'],
  ['a task to an empty line', 'a . . b', { kind: 'task', id: 'a' }, 2, '. . a b'],
  ['a task up to one that still has room below', 'a . c d', { kind: 'task', id: 'd' }, 0, 'd a c'],
]
for (const [name, from, subject, row, to] of moves)
  test(`moving ${name}`, () => {
    const day = dayOf(from)
    const plan = planTaskReorder(day, subject, 'wrap')!
    // A group of three offers only rows 0 to 2, so a drop at row 9 takes the slot at 2.
    const { rows } = plan.slots[nearestSlot(plan, row)]!
    expect(written(produce(day, (draft) => applyRowPlan(draft, rows)))).toBe(to)
  })

test('every slot keeps all tasks apart, and the original one moves nothing', () => {
  for (const lines of ['Aa Ab . c Dd De f . Dg', 'a b c', '. . Aa . Ab']) {
    const day = dayOf(lines)
    for (const { id } of day.tasks)
      for (const kind of ['task', 'group'] as const) {
        const plan = planTaskReorder(day, { kind, id }, 'wrap')!
        // Compares identity: with no row changed, produce has to hand back the very same record.
        expect(produce(day, (draft) => applyRowPlan(draft, plan.slots[plan.original]!.rows))).toBe(day)
        for (const { rows } of plan.slots) {
          // A plan within a group lists only its members; other tasks keep their own row.
          const taken = day.tasks.map((task) => rows[task.id] ?? task.row!)
          expect(new Set(taken).size, `${lines}: ${kind} ${id}`).toBe(taken.length)
        }
      }
  }
})

test('a pen that the planner no longer has makes no group', () => {
  // Null lets every highlighter count, an empty set none, so a and b then become two runs of one.
  const info = (pens: Set<number> | null) => rowMoveInfo(rowPlanOfDay(dayOf('Aa Ab'), 'wrap', pens)).get('a')!
  expect(info(null)).toMatchObject({ grouped: true, isGroupHead: true, up: false, down: true, groupDown: true })
  expect(info(new Set())).toMatchObject({ grouped: false, up: false, down: true, groupDown: false })
})

test('taking out an empty line moves up what stands below', () => {
  const day = dayOf('a . b . c')
  // Only tasks below the line are listed, and the gap between b and c stays.
  expect(emptyRowRemoval(day, 1, 'wrap')).toEqual({ b: 1, c: 3 })
  expect(emptyRowRemoval(day, 2, 'wrap')).toBeNull()
  expect(emptyRowRemoval(day, 7, 'wrap')).toBeNull()
})
