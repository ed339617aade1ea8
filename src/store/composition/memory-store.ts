// Stores for planners that are only looked at. Nothing that is done to them reaches a file.
import type { BookEntry, PlannerData } from '../../core/records/types.ts'
import { createPlannerStore, type PlannerStore } from '../planner-store.ts'

export function showInStore(store: PlannerStore, book: BookEntry, data: PlannerData): PlannerStore {
  store.showCopy({ books: [book], activeID: book.id, sampleSeeded: false }, data)
  return store
}

export const memoryPlannerStore = (book: BookEntry, data: PlannerData): PlannerStore =>
  showInStore(createPlannerStore(), book, data)
