// A step that has moved a whole page, or taken that back, when others have gone on with the page since.
import { produce } from '../../core/base/produce.ts'
import { editedKeys } from '../../core/base/tables.ts'
import { followOwn } from '../../core/edits/follow-page.ts'
import { movedTo, SKIPPED } from '../../core/page-plan/hidden-days.ts'
import { extNamespace, extRecord, extRemove, extSet } from '../../core/records/ext-bag.ts'
import type { DayKey, PlannerData, PlannerDraft } from '../../core/records/types.ts'

interface MovedPage {
  /** Of the note that tells where it has gone. */
  readonly day: DayKey
  readonly from: DayKey
  readonly to: DayKey
}

/** The pages that lie on another day at the far end of the step. */
const pagesBetween = (far: PlannerData, old: PlannerData): MovedPage[] =>
  editedKeys(extNamespace(old, SKIPPED), extNamespace(far, SKIPPED)).flatMap((day) => {
    const [from, to] = [movedTo(old, day) ?? day, movedTo(far, day) ?? day]
    return from === to ? [] : [{ day, from, to }]
  })

/**
 * Both sides of what came after the step, as if the page had always been where its far end has it. What a day says itself has no name by which it
 * could be found there. A page that somebody has moved on stays where that one has put it.
 */
export function withPagesOf(
  far: PlannerData,
  old: PlannerData,
  now: PlannerData,
): [old: PlannerData, now: PlannerData] {
  const pages = old.ext === far.ext || old === now ? [] : pagesBetween(far, old)
  if (!pages.length) return [old, now]
  const staying = pages.filter(({ from }) => movedTo(now, from) === null)
  const follow = (data: PlannerData, moved: readonly MovedPage[]) =>
    produce(data, (draft) => {
      for (const { from, to } of moved) followOwn(draft as PlannerDraft, from, to)
    })
  const then = produce(follow(old, pages), (draft) => {
    for (const { day } of pages.filter((page) => !staying.includes(page))) {
      const note = extRecord(far, SKIPPED, day)
      if (note) extSet(draft as PlannerDraft, SKIPPED, day, { ...note })
      else extRemove(draft as PlannerDraft, SKIPPED, day)
    }
  })
  return [then, follow(now, staying)]
}
