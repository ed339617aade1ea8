// Tasks that a linked partner plan wrote: what may be done with them, and what a tap on them does.
import { groupBy } from '../base/lists.ts'
import { remembered } from '../base/produce.ts'
import { partnerLinkOf } from '../partner/link.ts'
import { extEntries, extNamespace, type ExtNamespace, type HasExt } from '../records/ext-bag.ts'
import type { Mark } from '../records/types.ts'
import { textTable } from '../texts/text-table.ts'
import { translate } from '../texts/translate.ts'
import { MARK } from './marks.ts'

/** The namespace that holds one record for each item of a linked plan. */
export const PARTNER_ITEMS = 'partner-items'

/** Two taps within this time write in the task; one opens the item's page. */
export const DOUBLE_TAP_MS = 450

export interface PartnerLink {
  readonly itemId: string
  /** "lecture", "quiz" or another word. */
  readonly kind: string
  readonly url?: string
}

/** Every task line asks. */
const itemsByTask = remembered((items: ExtNamespace) =>
  groupBy(extEntries({ ext: { items } }, 'items'), ([, { t }]) => (typeof t === 'string' ? t.toUpperCase() : null)),
)

const itemsOf = (data: HasExt, taskId: string) =>
  itemsByTask(extNamespace(data, PARTNER_ITEMS)).get(taskId.toUpperCase()) ?? []

/** The item whose task this is. Tasks that were made for an event of the plan stay the person's own. */
export function partnerLinkOfTask(data: HasExt, taskId: string): PartnerLink | null {
  const [itemId, item] = itemsOf(data, taskId).find(([key]) => !key.startsWith('e:')) ?? []
  if (itemId === undefined || !item) return null
  const kind = typeof item.ty === 'string' ? item.ty : 'other'
  return typeof item.u === 'string' && item.u ? { itemId, kind, url: item.u } : { itemId, kind }
}

/** The item or event record that a task belongs to. */
export function partnerItemOfTask(data: HasExt, taskId: string): string | null {
  return itemsOf(data, taskId)[0]?.[0] ?? null
}

const LOCK_TEXTS = {
  lectureLocked: () => translate('강의를 다 듣고 나면, 나만의 언어로 정리해 볼 수 있어요 ✍️'),
  quizLocked: () => translate('문제를 다 풀고 나면, 나만의 언어로 정리해 볼 수 있어요 ✍️'),
  otherLocked: () => translate('다 끝내고 나면, 나만의 언어로 정리해 볼 수 있어요 ✍️'),
}
export type PartnerLockKey = keyof typeof LOCK_TEXTS

export function partnerLockText(key: PartnerLockKey): string {
  return LOCK_TEXTS[key]()
}

/** Used wherever a linked plan does not name its partner. */
export function defaultPartnerName(): string {
  return translate('토브렐')
}

export const partnerNameOf = (data: HasExt): string => partnerLinkOf(data)?.n || defaultPartnerName()

export const partnerTaskText = textTable({
  open: ['{name}에서 열기', 'Open in {name}'],
  marked: ['{name}에서 표시됨', 'Marked on {name}'],
  write: ['글 고치기', 'Edit Text'],
})

/** Why a task of the plan cannot be deleted yet. */
export function partnerDeleteLockText(partner = defaultPartnerName()): string {
  return translate('{name} 플랜의 할 일은 끝내거나 연결을 끊은 뒤에 지울 수 있어요', { name: partner })
}

export interface PartnerTaskPolicy extends Partial<PartnerLink> {
  readonly partner: boolean
  readonly tap: 'edit' | 'open' | 'notice'
  readonly edit: boolean
  readonly delete: boolean
  readonly notice: PartnerLockKey | null
}

const ORDINARY: PartnerTaskPolicy = { partner: false, tap: 'edit', edit: true, delete: true, notice: null }

/** A task of a plan can be written in and deleted once it is done, or the plan no longer lives. */
export function partnerTaskPolicy(data: HasExt, taskId: string, mark: Mark, live: boolean): PartnerTaskPolicy {
  const link = live ? partnerLinkOfTask(data, taskId) : null
  if (!link) return ORDINARY
  const done = mark === MARK.done
  const locked = link.kind === 'lecture' ? 'lectureLocked' : link.kind === 'quiz' ? 'quizLocked' : 'otherLocked'
  return {
    ...link,
    partner: true,
    tap: link.url ? 'open' : done ? 'edit' : 'notice',
    edit: done,
    delete: done,
    notice: done ? null : locked,
  }
}

/** A tap whose second may still come; `key` names the day and the task. */
export interface PartnerTap {
  readonly key: string
  readonly time: number
}

export type PartnerTapStep =
  | { readonly step: 'ordinary' | 'edit' | 'wait'; readonly last: PartnerTap | null }
  | { readonly step: 'notice'; readonly notice: PartnerLockKey; readonly last: null }

/** What a tap does. After "wait" the caller opens the item's page unless a second tap comes within `DOUBLE_TAP_MS`. */
export function partnerTapStep(
  policy: PartnerTaskPolicy,
  key: string,
  now: number,
  last: PartnerTap | null,
): PartnerTapStep {
  if (!policy.partner) return { step: 'ordinary', last }
  const second = last?.key === key && now - last.time < DOUBLE_TAP_MS
  if (policy.tap === 'open' && !second) return { step: 'wait', last: { key, time: now } }
  if (policy.edit) return { step: 'edit', last: null }
  return { step: 'notice', notice: policy.notice ?? 'otherLocked', last: null }
}
