// The file of a planner, made in slices so that the person can go on typing meanwhile. The data never changes in place, so the file
// is that of the moment when the save began.
import type { TextInPieces } from '../../bridge/records.ts'
import { bookTextPieces, writeRecordTexts } from '../../core/records/planner.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { slicer } from '../slices.ts'

export async function bookFile(data: PlannerData): Promise<TextInPieces> {
  const slice = slicer()
  for (const _ of writeRecordTexts(data)) if (slice.isUp()) await slice.next()
  return { pieces: bookTextPieces(data) }
}
