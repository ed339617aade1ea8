// What the backups know of each planner, for a library that has to be put together anew.
import { getBridge } from '../../bridge/current.ts'

export async function backupEntries() {
  // The newest comes first, and must have the last word.
  const backups = (await getBridge().shell.listBackups()).toReversed()
  return new Map(
    backups.flatMap(({ books }) => books.flatMap(({ id, entry }) => (entry ? [[id, entry] as const] : []))),
  )
}
