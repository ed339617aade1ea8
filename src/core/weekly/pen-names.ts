// Where the names of pens stand in the bars that they painted.

import type { PaintedRun } from '../timetable/slots.ts'

/**
 * Each stretch of one pen, which may go on over several hours, is named once: in its first bar, or in the next one that has the room.
 * `place` answers null for a bar without room.
 */
export function penNames<Name>(runs: readonly PaintedRun[], place: (run: PaintedRun) => Name | null): Name[] {
  const names: Name[] = []
  let before: PaintedRun | undefined
  let named = false
  for (const run of runs) {
    const goesOn = before?.value === run.value && before.row === run.row - 1 && before.last === 5 && run.first === 0
    before = run
    if (goesOn && named) continue
    const name = place(run)
    named = name !== null
    if (name !== null) names.push(name)
  }
  return names
}
