// Fills the planner store from the data folder when the planner window starts.
import { getBridge } from '../../bridge/current.ts'
import { startOfDay } from '../../core/calendar/localdates.ts'
import { translate } from '../../core/texts/translate.ts'
import { usagePerf } from '../../core/usage/usage.ts'
import { plannerStore } from '../../store/planner-store.ts'

let loading: Promise<void> | null = null

export function loadPlanner(): Promise<void> {
  loading ??= load()
  return loading
}

async function load(): Promise<void> {
  const { storage, shell } = getBridge()
  await plannerStore.load(storage, {
    async backupNames() {
      const backups = await shell.listBackups()
      return new Map(backups.flatMap(({ books }) => books.map(({ id, name }) => [id, name] as const)))
    },
  })
  const { library, blocked, libraryUnreadable } = plannerStore.getState()
  // Whoever starts for the first time has a planner to write in.
  if (library.books.length === 0 && blocked === null && !libraryUnreadable)
    await plannerStore.createBook({ name: translate('새 플래너'), start: startOfDay(new Date()) })
  usagePerf('launch', Math.round(performance.now()))
}
