// Somebody else moves or skips the page that is being written on here. What is being written stays there, and all else is gone from sight.
import { isSkipped } from '../../core/page-plan/hidden-days.ts'
import { translate } from '../../core/texts/translate.ts'
import { placeOfEditKey } from '../../store/edit-keys.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { isWritingOn } from '../../ui/state/editing.ts'

export const leftPageNotice = (): string =>
  translate('다른 기기에서 이 장을 다른 날로 옮기거나 생략했어요. 지금 쓰는 글은 여기 남아요.')

/** Returns a function that ends it. */
export function tellOfLeftPage(store: PlannerStore, editingKey: () => string | null): () => void {
  return store.subscribe((now, before) => {
    // Whoever takes a step back knows what it was.
    if (now.data === before.data || now.dataOf !== before.dataOf || now.isRestored) return
    const key = editingKey()
    const day = placeOfEditKey(key)
    if (!day || !isWritingOn(day, { key }) || !isSkipped(now.data, day) || isSkipped(before.data, day)) return
    // Whoever writes looks at their own words: it stays until it was read.
    store.pushNotice({ level: 'info', message: leftPageNotice(), stays: true })
  })
}
