// The file of a planner, made and read in slices so that the person can go on typing meanwhile. The data never changes in place, so
// the file is that of the moment when the save began.
import type { TextInPieces } from '../../bridge/records.ts'
import { bookTextPieces, parseBookInSteps, writeRecordTexts } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { slicer } from '../slices.ts'

export async function bookFile(data: PlannerData): Promise<TextInPieces> {
  const slice = slicer()
  for (const _ of writeRecordTexts(data)) if (slice.isUp()) await slice.next()
  return { pieces: bookTextPieces(data) }
}

/** Fails on a text that is no planner. */
export async function bookOfFile(text: string): Promise<PlannerData> {
  const slice = slicer()
  const steps = parseBookInSteps(text)
  for (;;) {
    const { done, value } = steps.next()
    if (done) return value
    if (slice.isUp()) await slice.next()
  }
}
