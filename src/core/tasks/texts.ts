// What the menus and questions of tasks say.
import type { Prefs } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'

/**
 * Holds the Korean and English wording of the task menu, and picks the help on marks that fits a
 * planner's settings. There is one help text for each combination of the two settings, so a change
 * to the order of the marks has to be made in all four.
 */
export const taskMenuText = textTable({
  strike: ['취소선 긋기', 'Strike Through'],
  unstrike: ['취소선 지우기', 'Remove Strikethrough'],
  markHelp: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (carries over to the next day)',
  ],
  markHelpPartial: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (→ · △ 는 다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (→ and △ carry over to the next day)',
  ],
  markHelpMissed: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (→ · × 는 다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (→ and × carry over to the next day)',
  ],
  markHelpBoth: [
    '클릭: ○ 완료 → △ 일부 → × 못함 → → 미룸 (→ · △ · × 는 다음 날로 넘어가요)',
    'Click: ○ Done → △ Partly → × Missed → → Moved (→, △ and × carry over to the next day)',
  ],
})

/** The help below the mark menu, by what the planner carries over. */
export function markHelpText(prefs: Pick<Prefs, 'carryPartial' | 'carryMissed'>): string {
  if (prefs.carryPartial) return taskMenuText(prefs.carryMissed ? 'markHelpBoth' : 'markHelpPartial')
  // Reached only when partly done tasks stay, so `carryMissed` alone decides here.
  return taskMenuText(prefs.carryMissed ? 'markHelpMissed' : 'markHelp')
}
