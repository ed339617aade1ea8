// Korean, Japanese and Chinese text is composed from several keys. While that goes on, Enter and Escape
// belong to the input method and not to the field.

import { useState } from 'react'

export interface CompositionFlag {
  current: boolean
}

interface KeyLike {
  readonly key?: string
  readonly keyCode?: number
  readonly isComposing?: boolean
  readonly nativeEvent?: { readonly isComposing?: boolean; readonly keyCode?: number }
}

export function isComposing(event: KeyLike, flag?: CompositionFlag): boolean {
  return Boolean(
    flag?.current ||
    event.isComposing ||
    event.nativeEvent?.isComposing ||
    event.keyCode === 229 ||
    event.nativeEvent?.keyCode === 229,
  )
}

export const isEnterKey = (event: KeyLike, flag?: CompositionFlag) => event.key === 'Enter' && !isComposing(event, flag)

export const isEscapeKey = (event: KeyLike, flag?: CompositionFlag) =>
  event.key === 'Escape' && !isComposing(event, flag)

/** Handlers for a field that keep `flag` true while text is being composed. */
export function compositionHandlers(flag: CompositionFlag) {
  return {
    onCompositionStart: () => void (flag.current = true),
    onCompositionEnd: () => void (flag.current = false),
  }
}

/** The flag and its handlers for one field of a component. */
export function useComposition() {
  const [held] = useState(() => {
    const flag: CompositionFlag = { current: false }
    return { flag, handlers: compositionHandlers(flag) }
  })
  return held
}
