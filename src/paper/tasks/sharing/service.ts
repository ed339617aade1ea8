// Keeps the tasks that the window's planners share the same in all of them.
import { plannerStore } from '../../../store/planner-store.ts'
import { createSharedTaskEngine } from './engine.ts'
import { runSharedTasks } from './running.ts'

export const startSharing = (): (() => void) => runSharedTasks(createSharedTaskEngine(plannerStore))
