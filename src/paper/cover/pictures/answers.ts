// The planner window's answers about the covers of many planners.
import type { CoverBook } from '../../../core/cover/model.ts'
import { extBagOf } from '../../../core/records/ext-bag.ts'
import type { ExtBag } from '../../../core/records/types.ts'
import { findBook } from '../../../store/kernel.ts'
import { plannerStore } from '../../../store/planner-store.ts'
import { MOST_ASKED } from './cache.ts'

/** Thumbnails, faces and looks are asked for together; each file is decoded once for all three, which arrive apart. */
const reads = new Map<string, Promise<ExtBag | null>>()
const LINGER_MS = 1000
let answering = 0
let forgetting: ReturnType<typeof setTimeout> | undefined

plannerStore.subscribeBookWritten((id) => reads.delete(id))
plannerStore.subscribeSaved((id) => reads.delete(id))

async function coverBookOf(id: string): Promise<CoverBook | null> {
  const state = plannerStore.getState()
  const entry = findBook(state, id)
  if (!entry) return null
  if (state.dataOf === entry.id) return { ...entry, ext: extBagOf(state.data) }
  let read = reads.get(entry.id)
  if (!read) {
    read = plannerStore.peekBook(entry.id, { needle: '"cover"' }).then((data) => data && extBagOf(data))
    reads.set(entry.id, read)
  }
  const ext = await read
  return ext && { ...entry, ext }
}

/** One after the other. A planner that has no answer, or fails, is left out. */
export async function answerForEach<Answer>(
  ids: readonly unknown[],
  answer: (book: CoverBook, id: string) => Answer | null | Promise<Answer | null>,
): Promise<Record<string, Answer>> {
  const answers: [string, Answer][] = []
  answering++
  clearTimeout(forgetting)
  for (const id of new Set(ids.filter((one) => typeof one === 'string').slice(0, MOST_ASKED))) {
    try {
      const book = await coverBookOf(id)
      const value = book && (await answer(book, id))
      if (value) answers.push([id, value])
    } catch (error) {
      console.warn('[cover] no picture of a cover was made', error)
    }
  }
  if (--answering === 0) forgetting = setTimeout(() => reads.clear(), LINGER_MS)
  return Object.fromEntries(answers)
}

export { coverFaceJpeg, coverPhotoThumb } from './making.ts'
