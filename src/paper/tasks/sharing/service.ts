// Keeps the tasks that the window's planners share the same in all of them.
import { plannerStore } from '../../../store/planner-store.ts'
import { startSharedTasks } from './engine.ts'

export const startSharing = (): (() => void) => startSharedTasks(plannerStore)
