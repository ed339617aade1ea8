// Somebody else moves, skips or deletes a page that lies open here. What is being written on a day stays there, and all else is gone from sight.
import { splitPartKey } from '../../core/inserts/attachments.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { isSkipped } from '../../core/page-plan/hidden-days.ts'
import type { PageKey, PlannerData } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { placeOfEditKey } from '../../store/edit-keys.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { isWritingOn } from '../../ui/state/editing.ts'

export interface OpenPages {
  editingKey(): string | null
  /** By the planner that is shown. */
  pagesInSight(): readonly PageKey[]
}

export const leftPageNotice = (isWritten: boolean): string =>
  isWritten
    ? translate('다른 기기에서 이 장을 다른 날로 옮기거나 생략했어요. 지금 쓰는 글은 여기 남아요.')
    : translate('다른 기기에서 여기 펼쳐 둔 장을 다른 날로 옮기거나 뺐어요.')

/** To be asked before the planner shows what others have changed. */
export function tellOfLeftPage(store: PlannerStore, open: OpenPages, before: PlannerData, after: PlannerData): void {
  if (before.ext === after.ext) return
  const hasLeft = (page: PageKey) => {
    const [kind, place] = [page.slice(0, 2), splitPartKey(page).at.slice(2)]
    if (kind === 'd:') return isSkipped(after, place) && !isSkipped(before, place)
    const [was, now] = [before, after].map((data) => findInsertPage(data, place)?.item.at)
    return kind === 'i:' && was !== undefined && now !== was
  }
  const key = open.editingKey()
  const day = placeOfEditKey(key)
  const isWritten = day !== undefined && isWritingOn(day, { key }) && hasLeft(`d:${day}`)
  if (!isWritten && !open.pagesInSight().some(hasLeft)) return
  const message = leftPageNotice(isWritten)
  // It stays until it was read: whoever writes looks at their own words, and whoever has left the page open may be elsewhere.
  const isTold = store.getState().notices.some((notice) => notice.message === message)
  if (!isTold) store.pushNotice({ level: 'info', message, stays: true })
}
