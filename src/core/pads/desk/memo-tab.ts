// The tab on the book that opens and closes the memo page. Screen pixels.
import { clamp } from '../../base/numbers.ts'
import { type Rect, rectRight, rectXYWH } from '../../base/rect.ts'
import type { DayKey } from '../../records/types.ts'
import type { PageView } from '../on-page.ts'
import { type BookOnDesk, type MemoFrame, memoFrame, memoPageDays } from './memo-page.ts'
import { memoText } from './memo-texts.ts'

/** `at` is the share of the book's edge at which the tab's middle stands. */
const MEMO_TAB = { deep: 28, long: 80, hit: 44, at: 0.82, minUp: 10, minH: 22 } as const

export interface MemoTab {
  readonly rect: Rect
  readonly hit: Rect
  readonly label: string
}

export interface MemoTabState {
  readonly axis: BookOnDesk['axis']
  readonly layout: BookOnDesk['layout']
  readonly memoView: boolean
  /** The pads of the page's days. */
  readonly count: number
  readonly hasMemo: boolean
  /** The top of what is in view. */
  readonly top: number
}

/**
 * It stands on the top edge, like a bookmark. Where the book reaches the top of the view, it slides down over the paper's
 * margin so that it can still be read. A page without days has none, unless there is a memo page left to close.
 */
export function memoTab(
  { K, M = K }: MemoFrame,
  { axis, layout, memoView, count, hasMemo, top }: MemoTabState,
): MemoTab | null {
  if (!hasMemo && !memoView) return null
  const { deep, long, hit, at, minUp, minH } = MEMO_TAB
  const edge = axis === 'v' && layout === 'single' ? M : K
  const x = clamp(edge.x + edge.width * at - long / 2, edge.x, rectRight(edge) - long)
  const up = clamp(edge.y - top, minUp, deep)
  const rect = rectXYWH(x, edge.y - up, long, Math.max(up, minH))
  const label = memoView
    ? memoText(layout === 'book' ? 'memo.tabBack' : 'memo.tabClose')
    : count > 0
      ? memoText('memo.tabCount', { n: count })
      : memoText('memo.tab')
  return { rect, label, hit: rectXYWH(x, Math.min(rect.y, Math.max(top, edge.y - hit)), long, hit) }
}

export type TabletDesk = BookOnDesk & {
  readonly memoPage: PageView | null
  readonly today: DayKey
  readonly visible: Rect
}

/** The tab belongs to the book's bounds, so that no pad is put over it. */
export function tabletMemoFrame(desk: TabletDesk, count = 0): { frame: MemoFrame; tab: MemoTab | null } {
  const { axis, layout, memo, memoPage, today, visible, attachments = [] } = desk
  const hasMemo = memoPageDays(memoPage, today).length > 0
  const tab = memoTab(memoFrame(desk), { axis, layout, memoView: memo, count, hasMemo, top: visible.y })
  return { frame: memoFrame({ ...desk, attachments: tab ? [...attachments, tab.rect] : attachments }), tab }
}
