// Random walks through planners and devices whose settings meet. All rows of the table, over other seeds and longer:
// WALK_ROWS=all WALK_SEEDS=1,2,3 WALK_STEPS=400 npm test -- tests/settings-walk.test.ts
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { mulberry32 } from '../src/core/base/random.ts'
import { changeSetting, openRow } from './settings-row.ts'
import { settingsTable } from './settings-table.ts'
import { serveProgram } from './touch.ts'
import { checksAfterSteps } from './walk-checks.ts'
import { listenForErrors, walk } from './walk.ts'

/**
 * Number turns each part of the list into a seed: "1,2,3" gives three, and without the variable
 * there is one, 1.
 */
const seeds = (process.env.WALK_SEEDS ?? '1').split(',').map(Number)
const steps = Number(process.env.WALK_STEPS ?? 25)
const wanted = process.env.WALK_ROWS ?? '7,32'

const program = await serveProgram()
afterAll(() => program.end())

const rows = wanted === 'all' ? [...settingsTable.keys()] : wanted.split(',').map(Number)
/**
 * Each seed meets each row: seeds 1,2 with rows 7,32 make four cases. The numbers are places in
 * the table, counted from 0.
 */
const cases = seeds.flatMap((seed) => rows.map((row) => ({ seed, row, ...settingsTable[row]! })))

test.each(cases)(
  'row $row with seed $seed',
  { timeout: 480_000 + steps * 10_000 },
  async ({ seed, row, ...settings }) => {
    const { page: main, pointer } = await openRow(program, settings)
    onTestFinished(() => main.context().close())
    const errors = listenForErrors(main.context())
    const after = checksAfterSteps(main, errors, mulberry32(seed))
    // The walk's seed joins both numbers, so that rows differ under one seed: seed 1 with row 7
    // gives 107, with row 32 it gives 132.
    const done = await walk({ seed: seed * 100 + row, steps, main, pointer, errors, change: changeSetting, after })
    // On failure the message carries the settings and the last 25 entries of the walk.
    expect(errors, `${JSON.stringify(settings)}\n${done.slice(-25).join('\n')}`).toEqual([])
  },
)
