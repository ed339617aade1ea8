// A list of things to do. No new ones are offered; those that were made go on working.

import type { InsertTask } from '../../../core/inserts/insert-tasks.ts'
import { insertText } from '../../../core/inserts/texts.ts'
import { todayKey } from '../../../store/nav/moves.ts'
import { InsertTitleField } from '../fields.tsx'
import type { InsertProps, ShownInsert } from '../shown-insert.ts'
import { deleteTaskItem, InsertTaskRows, progressItem, sendItem } from '../task-row.tsx'
import { type InsertKindRow, regionOfField } from './kind.ts'

export const todoKind: InsertKindRow = {
  head: 'TO-DO LIST',
  lines(ruler, { form }) {
    const { top, pitch, count, mediumEvery } = regionOfField(form, 'row')
    ruler.titleBand()
    // Each line closes its row from below: the first lies at top + pitch, the last at top + pitch
    // × count.
    for (let row = 1; row <= count; row++) ruler.across(row % mediumEvery! ? 'hair' : 'faint', top + pitch * row)
  },
  Body: TodoInsert,
}

function TodoInsert({ page }: InsertProps) {
  return (
    <>
      <InsertTitleField page={page} />
      <InsertTaskRows page={page} menu={rowMenu} />
    </>
  )
}

/**
 * Built anew at each call, so todayKey() gives the day on which the menu is asked for, even if the
 * planner stayed open past midnight.
 */
const rowMenu = (page: ShownInsert, task: InsertTask) => [
  sendItem(page, insertText('toToday'), todayKey(), task.text),
  progressItem(page, task),
  deleteTaskItem(page, task),
]
