// The planners as the welcome's window reaches them. At a first start it holds them itself; later the planner window does.
import { getBridge } from '../../bridge/current.ts'
import type { FirstRunShelf } from '../../core/first-run/steps.ts'
import type { BookFields } from '../../core/page-plan/draft.ts'
import { createPlanner } from '../../store/library/planner-requests.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { mirrorStore, subscribeMirror } from '../../store/shared/mirror.ts'
import { requestSyncView } from '../../store/shared/sync-view.ts'
import { requestCommand } from '../../ui/commands.ts'
import type { PlannerOrder } from '../../ui/state/composer.ts'
import { seedComposeStore } from '../compose/own-window.ts'
import { backupEntries } from '../main/backup-entries.ts'

export interface WelcomeShelf {
  readonly owner: boolean
  /** Null until the planners are known. */
  read(): FirstRunShelf | null
  /** Tells of every change from now on; answers what ends it. */
  follow(changed: () => void): () => void
  /** Ends when the wizard can be opened, or a planner be made. */
  prepare(): Promise<unknown>
  /** Answers the id; null when it was not made. */
  create(order: PlannerOrder | BookFields): Promise<string | null>
  /** False when something is still unsaved; a notice has then said why. */
  save(): Promise<boolean>
}

export function ownShelf(): WelcomeShelf {
  let loading: Promise<void> | undefined
  let loaded = false
  const prepare = () =>
    (loading ??= (async () => {
      await plannerStore.load(getBridge().storage, { backupEntries })
      await plannerStore.seedSampleBookIfNeeded()
      loaded = true
    })())
  return {
    owner: true,
    prepare,
    read() {
      const { books, activeID = null } = plannerStore.getState().library
      return loaded ? { books, activeId: activeID } : null
    },
    follow(changed) {
      void prepare().then(changed)
      return plannerStore.subscribe((now, before) => now.library !== before.library && changed())
    },
    create: (order) =>
      createPlanner(order, 'plan' in order ? order : {}).catch((error: unknown) => {
        console.warn('[welcome] the planner was not made', error)
        return null
      }),
    save: () => plannerStore.saveNow(),
  }
}

export const mirroredShelf = (): WelcomeShelf => ({
  owner: false,
  prepare: () => seedComposeStore({ mode: 'create' }),
  read() {
    const { ready, books, activeId } = mirrorStore.getState()
    return ready ? { books, activeId } : null
  },
  follow(changed) {
    const stops = [mirrorStore.subscribe(changed), subscribeMirror(), requestSyncView()]
    return () => stops.forEach((stop) => stop())
  },
  async create(order) {
    const made = await ('plan' in order
      ? requestCommand('compose.create', order)
      : requestCommand('book.create', order))
    return made.ok ? (made.value ?? null) : null
  },
  save: async () => true,
})
