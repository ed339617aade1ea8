// The field whose alignment the keys, the palette and the host's edit menu change.
import { createStore } from 'zustand/vanilla'
import { getBridge } from '../../bridge/current.ts'
import { type LineAlign, nextAlign } from '../../core/lettering/ruled-text.ts'
import { combinationOf, type Key } from '../../ui/input/key-code.ts'
import { storeHook } from '../../ui/state/store-hook.ts'

export interface AlignTarget {
  readonly key: string
  readonly align: LineAlign
  readonly set: (align: LineAlign) => void
}

const alignTargetStore = createStore<{ readonly target: AlignTarget | null }>(() => ({ target: null }))
const useTarget = storeHook(alignTargetStore)

/** The target while it is this field. */
export const useAlignTarget = (key: string) => useTarget(({ target }) => (target?.key === key ? target : null))

const tellHost = (align: LineAlign | null) => getBridge().paper?.editAlign(align)
let listening = false

/** Answers what gives the target up again. */
export function setAlignTarget(target: AlignTarget): () => void {
  alignTargetStore.setState({ target })
  if (!listening) getBridge().paper?.onAlign(alignTargetTo)
  listening = true
  tellHost(target.align)
  return () => {
    if (alignTargetStore.getState().target?.key !== target.key) return
    alignTargetStore.setState({ target: null })
    tellHost(null)
  }
}

/** False when no field with alignments is being written. */
export function alignTargetTo(align: LineAlign): boolean {
  const { target } = alignTargetStore.getState()
  target?.set(align)
  return target !== null
}

export function applyAlignToTarget(): boolean {
  const { target } = alignTargetStore.getState()
  return target !== null && alignTargetTo(nextAlign(target.align))
}

const keys: Readonly<Record<string, LineAlign>> = {
  'Ctrl+Shift+BracketLeft': 'l',
  'Ctrl+Shift+Backslash': 'c',
  'Ctrl+Shift+BracketRight': 'r',
}

export const alignShortcutOf = (event: Key): LineAlign | null => keys[combinationOf(event)] ?? null
