// What becomes of a pad or sticker that a finger lets go over the desk of either touch form.
import type { Rect } from '../../base/rect.ts'
import { boardDrop } from '../../pads/desk/desk-board.ts'
import type { DropRefusal } from '../../pads/desk/drop-places.ts'
import { type MemoCarry, memoDrop } from '../../pads/desk/memo-drop.ts'
import { tabletMemoFrame } from '../../pads/desk/memo-tab.ts'
import { memoText } from '../../pads/desk/memo-texts.ts'
import { touchSideDrop } from '../../pads/desk/touch-side.ts'
import type { PageView } from '../../pads/on-page.ts'
import type { PadLoc } from '../../pads/records.ts'
import { sideText } from '../../pads/side-texts.ts'
import { PAD_PRESS } from '../../pads/spacing.ts'
import { padText } from '../../pads/texts.ts'
import type { PageKey } from '../../records/types.ts'
import type { PhoneDeskModel, TabletDeskModel, TouchDeskModel } from './model.ts'

export interface DeskCarry extends Pick<MemoCarry, 'from' | 'kind' | 'rect' | 'travel' | 'old' | 'day'> {
  /** The page under its middle, as the screen has it; none that takes pads when absent. */
  readonly over?: PageView | null
  /** The memo page is open only for this drag. */
  readonly tempMemo?: boolean
}

export type TouchRefusal = DropRefusal | 'weeklyPageOnly' | 'weeklyNoStick'

export type DeskDrop =
  | { readonly act: 'click' }
  /** Without a reason it has only returned to where it was taken from. */
  | { readonly act: 'back'; readonly why?: TouchRefusal | undefined }
  | { readonly act: 'paper' }
  /** `loc` is null when the pad lies there already. */
  | { readonly act: 'stick'; readonly at: PageKey; readonly rect: Rect; readonly loc: PadLoc | null }

export const judgeDrop = (model: TouchDeskModel, carry: DeskCarry): DeskDrop =>
  model.device === 'tablet' ? memoTabDrop(model, carry) : phoneDrop(model, carry)

const back = (why: TouchRefusal | undefined): DeskDrop => ({ act: 'back', why })
const liesOnDesk = ({ from }: DeskCarry) => from === 'desk' || from === 'memo'

function memoTabDrop(model: TabletDeskModel, carry: DeskCarry): DeskDrop {
  const { today, visible, menu, bars, memoPage } = model
  const papers = model.papers.map((rect) => ({ rect, page: carry.over ?? ({ kind: 'other' } as const) }))
  const scene = { frame: model.board.frame, page: memoPage ?? model.inFront, today, papers, visible, menu, bars }
  let drop = memoDrop(scene, { ...carry, slop: PAD_PRESS.android.slop })
  const beside = drop.act === 'desk' || ('why' in drop && drop.why === 'noRoom')
  // The memo page closes with the drop: the pad must lie right without it.
  if (beside && carry.tempMemo && model.memo)
    drop = boardDrop(carry.rect, tabletMemoFrame({ ...model, memo: false }).frame, visible, carry.old)

  if (drop.act === 'click') return drop
  if (drop.act === 'back' || drop.act === 'menu') return back(drop.why)
  if (drop.act === 'paper') return drop.at === 'cover' && liesOnDesk(carry) ? back('noPaperPads') : { act: 'paper' }
  if (model.kind === 'weekly' && carry.from !== 'desk') return back('weeklyPageOnly')
  return { act: 'stick', at: drop.act === 'memo' ? drop.at : 'pin', rect: drop.rect, loc: drop.loc }
}

const columnSources = { desk: 'top', memo: 'bottom', paper: 'paper', menu: 'drawer' } as const

function phoneDrop({ frame, inFront: page, today }: PhoneDeskModel, carry: DeskCarry): DeskDrop {
  const { rect, from } = carry
  const drop = touchSideDrop(frame, page, today, { ...carry, ...rect, s: rect.width, from: columnSources[from] })
  if (drop.act !== 'paper') return drop
  if (page.kind === 'weekly' && liesOnDesk(carry)) return back('weeklyNoStick')
  return carry.over ? { act: 'paper' } : back('noPaperPads')
}

const refusalTexts: Readonly<Partial<Record<TouchRefusal, () => string>>> = {
  weeklyNoStick: () => padText('touch.weeklyNoStick'),
  noDay: () => sideText('zone.noDay'),
  stickerOnlyPaper: () => sideText('refuse.sticker'),
  stickerNoPage: () => sideText('refuse.sticker'),
  outside: () => sideText('refuse.right'),
}

export const deskRefusalText = (why: TouchRefusal): string => refusalTexts[why]?.() ?? sideText('refuse.here')

export function tabletRefusalText(why: TouchRefusal): string {
  if (why === 'weeklyPageOnly') return memoText(why)
  if (why === 'noRoom') return memoText('pin.noRoom')
  return why === 'noDay' ? memoText('memo.noDay') : deskRefusalText(why)
}
