/*
 * Puts a table of goals and figures through `holds`, with one named test for each row.
 */
import { expect, test } from 'vitest'
import type { Goal } from './bench.ts'
import { holds } from './goal.ts'

/**
 * Growth of 1.5 from 10 allows 15, so 12 holds and 16 misses. NaN fails because no comparison with
 * it is true.
 */
const cases: [name: string, goal: Goal, figures: number[], held: boolean][] = [
  ['a limit binds every size', { most: 2 }, [1, 2.1, 1], false],
  ['ten years may have a limit of their own', { most: 2, mostAtTenYears: 4 }, [1, 2, 4], true],
  ['growth counts from one year', { growth: 1.5 }, [10, 12, 16], false],
  ['nothing may stay nothing', { most: 0, growth: 1.5 }, [0, 0, 0], true],
  ['a failed measurement misses', { growth: 1.5 }, [NaN], false],
]
for (const [name, goal, figures, held] of cases) test(name, () => expect(holds(goal, figures)).toBe(held))
