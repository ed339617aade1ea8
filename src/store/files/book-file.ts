// The file of a planner, made and read in slices so that the person can go on typing meanwhile. The data never changes in place, so
// the file is that of the moment when the save began.
import type { TextInPieces } from '../../bridge/records.ts'
import { bookTextInSteps, parseBookInSteps } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { slicer } from '../slices.ts'

export const bookFile = async (data: PlannerData): Promise<TextInPieces> => ({
  pieces: await inSlices(bookTextInSteps(data)),
})

/** Fails on a text that is no planner. */
export const bookOfFile = (text: string): Promise<PlannerData> => inSlices(parseBookInSteps(text))

async function inSlices<Result>(steps: Generator<void, Result>): Promise<Result> {
  const slice = slicer()
  for (;;) {
    const step = steps.next()
    if (step.done) return step.value
    if (slice.isUp()) await slice.next()
  }
}
