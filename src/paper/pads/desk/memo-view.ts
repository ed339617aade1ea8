// Whether the memo page of a tablet is open. The device remembers it, unless a drag has opened it just for itself.
import { createStore } from 'zustand/vanilla'
import { usageSettingChanged } from '../../../core/usage/usage.ts'
import { deviceChoice } from '../../../store/device/device-choice.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

export const MEMO_VIEW_KEY = 'quillmoor:tabletMemoView'

export interface MemoView {
  readonly on: boolean
  /** Open only for the drag that is going on. */
  readonly temp: boolean
}

/**
 * Only "1" reads as open; closed is written as null, so a device without a stored value starts
 * closed.
 */
const chosen = deviceChoice(MEMO_VIEW_KEY, { read: (text) => text === '1', write: (on) => (on ? '1' : null) })

export const memoViewStore = createStore<MemoView>(() => ({ on: chosen.get(), temp: false }))
const useMemoViewState = storeHook(memoViewStore)
export const useMemoView = () => useMemoViewState(({ on }) => on)

const open = (): MemoView => ({ on: true, temp: false })
/**
 * Open for a drag only, { on: true, temp: true } becomes closed; open for good, { on: true, temp:
 * false } stays open.
 */
const asBeforeDrag = ({ on, temp }: MemoView): MemoView => ({ on: on && !temp, temp: false })

const transitions = {
  menuTapPad: open,
  toMemo: open,
  taskToPad: open,
  dropMemo: open,
  // An open view is kept as it is: marked temp, it would be shut by the cancel of this drag.
  dragPadStart: (view) => (view.on ? view : { on: true, temp: true }),
  dropElsewhere: asBeforeDrag,
  cancel: asBeforeDrag,
  tab: ({ on }) => ({ on: !on, temp: false }),
} satisfies Record<string, (view: MemoView) => MemoView>

export function memoViewEvent(event: keyof typeof transitions): MemoView {
  const before = memoViewStore.getState()
  const view = transitions[event](before)
  if (view.on !== before.on || view.temp !== before.temp) memoViewStore.setState(view)
  // Compared with the stored choice, not with the view before: dropMemo after a temporary opening
  // leaves `on` true, yet the choice is still closed and has to be written now.
  if (!view.temp && view.on !== chosen.get()) {
    chosen.set(view.on)
    usageSettingChanged('tablet_memo_view')
  }
  return view
}
