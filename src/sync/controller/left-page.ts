// Somebody else moves, skips or deletes a page that lies open here, or on which somebody here has written meanwhile. What is being written on a
// day stays there. What was added to a page that has moved follows it, and all else is gone from sight.
import { weekStartNumber } from '../../core/calendar/weeks.ts'
import { followPage } from '../../core/edits/follow-page.ts'
import { splitPartKey } from '../../core/inserts/attachments.ts'
import { findInsertPage } from '../../core/inserts/pages.ts'
import { isSkipped, movedTo, SKIPPED } from '../../core/page-plan/hidden-days.ts'
import { dayHasWriting } from '../../core/page-plan/written-days.ts'
import { extNamespace } from '../../core/records/ext-bag.ts'
import type { DayKey, PageKey, PlannerData } from '../../core/records/types.ts'
import { changedRecordKeys } from '../../core/sync/planner-parts.ts'
import { dayLabel } from '../../core/texts/dates.ts'
import { translate } from '../../core/texts/translate.ts'
import { unnotedWeekStart } from '../../store/device/week-start.ts'
import { placeOfEditKey } from '../../store/edit-keys.ts'
import type { PlannerStore } from '../../store/planner-store.ts'
import { isWritingOn } from '../../ui/state/editing.ts'
import type { SyncEngine } from '../engine/engine.ts'

export interface OpenPages {
  editingKey(): string | null
  /** By the planner that is shown. */
  pagesInSight(): readonly PageKey[]
  /** Nobody here has asked for it. */
  showDay(day: DayKey): void
}

export const leftPageNotice = (isWritten: boolean): string =>
  isWritten
    ? translate('다른 기기에서 이 장을 다른 날로 옮기거나 생략했어요. 지금 쓰는 글은 여기 남아요.')
    : translate('다른 기기에서 여기 펼쳐 둔 장을 다른 날로 옮기거나 뺐어요.')

export const followedNotice = (from: DayKey, to: DayKey): string =>
  translate('다른 기기에서 {from} 장을 {to}로 옮겼어요. 그동안 여기서 적은 것도 그 장으로 옮겼어요.', {
    from: dayLabel(from),
    to: dayLabel(to),
  })

function hasLeft(before: PlannerData, after: PlannerData, page: PageKey): boolean {
  const [kind, place] = [page.slice(0, 2), splitPartKey(page).at.slice(2)]
  if (kind === 'd:') return isSkipped(after, place) && !isSkipped(before, place)
  const [was, now] = [before, after].map((data) => findInsertPage(data, place)?.item.at)
  return kind === 'i:' && was !== undefined && now !== was
}

export class LeftPages {
  readonly #store: PlannerStore
  readonly #open: OpenPages
  /** Days whose page somebody else has taken away, by planner. */
  readonly #left = new Map<string, Set<DayKey>>()

  constructor(store: PlannerStore, open: OpenPages) {
    this.#store = store
    this.#open = open
  }

  /** To be asked before the planner has what others have changed. */
  note(id: string, before: PlannerData, after: PlannerData, isShown: boolean): void {
    if (before.ext === after.ext) return
    const book = id.toUpperCase()
    const key = isShown ? this.#open.editingKey() : null
    const day = placeOfEditKey(key)
    const isWritten = day !== undefined && isWritingOn(day, { key }) && hasLeft(before, after, `d:${day}`)
    const [skippedBefore, skipped] = [before, after].map((data) => extNamespace(data, SKIPPED)) as [object, object]
    for (const each of skipped === skippedBefore ? [] : Object.keys(skipped))
      if (!(each in skippedBefore) && !(isWritten && each === day))
        this.#left.set(book, (this.#left.get(book) ?? new Set()).add(each))
    if (isShown && (isWritten || this.#open.pagesInSight().some((page) => hasLeft(before, after, page))))
      this.#tell(leftPageNotice(isWritten))
  }

  /** To be asked whenever all has been read. */
  follow(engine: SyncEngine): void {
    const { dataOf } = this.#store.getState()
    const left = dataOf === null ? undefined : this.#left.get(dataOf.toUpperCase())
    for (const from of left ?? []) {
      const { data } = this.#store.getState()
      const to = movedTo(data, from)
      const isOurs = to !== null && dayHasWriting(data, from) && engine.followsPage(dataOf!, from)
      if (isOurs === null || (isOurs && !this.#bring(engine, from, to!))) continue
      left!.delete(from)
    }
  }

  #bring(engine: SyncEngine, from: DayKey, to: DayKey): boolean {
    const { data: before, dataOf } = this.#store.getState()
    const weekStart = weekStartNumber(unnotedWeekStart())
    const isOpen = this.#open.pagesInSight().includes(`d:${from}`)
    const isMoved = this.#store.applyLinked((data) => followPage(data, from, to, weekStart))
    if (!isMoved) return false
    // What lies open stays there without a word on it.
    if (isOpen && this.#open.editingKey() === null) this.#open.showDay(to)
    engine.liveEdit(changedRecordKeys(dataOf!, before, this.#store.getState().data), before)
    for (const { id, message } of this.#store.getState().notices)
      if (message === leftPageNotice(false)) this.#store.dismissNotice(id)
    this.#tell(followedNotice(from, to))
    return true
  }

  /** It stays until it was read: whoever writes looks at their own words, and whoever has left the page open may be elsewhere. */
  #tell(message: string): void {
    const isTold = this.#store.getState().notices.some((notice) => notice.message === message)
    if (!isTold) this.#store.pushNotice({ level: 'info', message, stays: true })
  }
}
