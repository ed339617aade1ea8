// What the backups know of each planner, for a library that has to be put together anew.
import { getBridge } from '../../bridge/current.ts'

export async function backupEntries() {
  const listed = await getBridge().shell.listBackups()
  // The newest comes first, and must have the last word. What was deleted once may have come back, and changed since.
  const backups = listed.filter(({ day }) => day !== 'deleted').toReversed()
  return new Map(
    backups.flatMap(({ books }) => books.flatMap(({ id, entry }) => (entry ? [[id, entry] as const] : []))),
  )
}
