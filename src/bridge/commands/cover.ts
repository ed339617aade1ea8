// Commands about the cover of any planner on the shelf, open or not.
import { isRecord } from '../../core/base/json.ts'
import type { CoverPattern, CoverTitle } from '../../core/cover/design.ts'
import type { CoverCrop, CoverPhoto } from '../../core/cover/photo.ts'
import { type Check, text, wholeBetween } from '../checks.ts'
import { answers, command, free, ifFits } from './command.ts'

/** Of a standard cover that is more than its colour. */
export interface SmallLook {
  /** Null is paper with a pattern that this version does not know. */
  readonly pattern?: CoverPattern | null
  readonly pos: CoverTitle['pos']
}

export interface StandardPhoto {
  readonly photo: CoverPhoto | null
  readonly crop: CoverCrop | null
}

const id = ifFits(text)
const anyRecord = ifFits(isRecord as Check<object>)
const ids = ifFits(Array.isArray as Check<readonly unknown[]>)
const byPlanner = <Answer>() => ({ ...free, ...answers<Readonly<Record<string, Answer>>>() })

export const coverCommands = {
  'cover.get': command({ id }, { ...free, ...answers<StandardPhoto>() }),
  'cover.setPhoto': command({ id, photo: anyRecord, crop: anyRecord, cover: ifFits(wholeBetween(0, 8)) }, free),
  'cover.setCrop': command({ id, crop: anyRecord }, free),
  'cover.setColor': command({ id }, free),
  'cover.looks': command({ ids }, byPlanner<SmallLook>()),
  'cover.thumbs': command({ ids }, byPlanner<string>()),
  'cover.faces': command(
    { ids, w: ifFits(Number.isInteger as Check<number>) },
    byPlanner<{ readonly key: string; readonly url: string }>(),
  ),
  'cover.openEditor': command({ id, tab: ifFits(text) }, free),
}
