// The crop in the editor, with an undo of its own: the planner knows nothing of it yet.
import { useState } from 'react'
import { sameJson } from '../../../core/base/same.ts'
import type { PhotoCrop } from '../../../core/photos/record.ts'

export interface CropEditing {
  readonly crop: PhotoCrop
  /** The picture's pixels. */
  readonly W: number
  readonly H: number
  /** A `passing` change, as of a drag, leaves nothing to undo. */
  readonly change: (next: (crop: PhotoCrop) => PhotoCrop, passing?: boolean) => void
  readonly undo: () => void
  readonly redo: () => void
}

interface History {
  readonly back: readonly PhotoCrop[]
  readonly crop: PhotoCrop
  readonly forward: readonly PhotoCrop[]
}

const MOST_STEPS = 100

export function useCropEditing(start: PhotoCrop, W: number, H: number): CropEditing {
  const [{ crop }, set] = useState<History>({ back: [], crop: start, forward: [] })
  return {
    crop,
    W,
    H,
    change: (next, passing = false) =>
      set((was) => {
        const crop = next(was.crop)
        if (sameJson(crop, was.crop)) return was
        return passing ? { ...was, crop } : { back: [...was.back, was.crop].slice(-MOST_STEPS), crop, forward: [] }
      }),
    undo: () =>
      set((was) =>
        was.back.length
          ? { back: was.back.slice(0, -1), crop: was.back.at(-1)!, forward: [was.crop, ...was.forward] }
          : was,
      ),
    redo: () =>
      set((was) =>
        was.forward.length
          ? { back: [...was.back, was.crop], crop: was.forward[0]!, forward: was.forward.slice(1) }
          : was,
      ),
  }
}
