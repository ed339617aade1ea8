// The text of a planner file for saving.
import { bookToText } from '../core/records/planner.ts'
import type { PlannerData } from '../core/records/types.ts'

export async function bookTextInSlices(data: PlannerData): Promise<string> {
  return bookToText(data)
}
