// Steps that can still be undone after a restart, a file for each planner.
import { textUpTo } from '../checks.ts'
import { call, snapshots, write, type RulesOf } from '../rule.ts'

export interface UndoJournalService {
  read(id: string): Promise<string | null>
  write(id: string, text: string): Promise<void>
  remove(id: string): Promise<void>
}

export const undoJournalRules: RulesOf<UndoJournalService> = {
  read: call(['main'], [textUpTo(200)], null, snapshots),
  write: write(['main'], textUpTo(200), textUpTo(16 * 1024 * 1024)),
  remove: write(['main'], textUpTo(200)),
}
