// Keeps true what others read of the open book: its pages, and the memo page of the desktop.

import { useLayoutEffect, useMemo } from 'react'
import { roundedRect } from '../../core/window/rects.ts'
import type { BookSides } from '../../core/page-plan/book-layout.ts'
import type { PlannerData } from '../../core/records/types.ts'
import { deskSpreadTurning, deskSpreadView } from '../../paper/pads/desk/spread-state.ts'
import { usePagesOfPlanner } from '../../store/planner-store.ts'
import { useToday } from '../../ui/state/today.ts'
import type { BookState } from './book-place.ts'
import { bookView } from './book-view.ts'
import { deskPadsOn, memoTargetOfSpread } from './memo-layouts.ts'
import type { OpenBookProps } from './open-book.tsx'

/**
 * Reports values derived from the open book to shared stores and to the callbacks in the props.
 * Each object is turned into JSON and parsed again only when that text changes, so an equal value
 * keeps its identity. useTold depends on this: its layout effects run when the value is a
 * different one, not on each render. When the component goes away, the listeners are told a
 * resting value such as null, false or 0.
 */
const useParsed = <Value>(text: string) => useMemo(() => JSON.parse(text) as Value, [text])

/** The same object for as long as it says the same. */
export const useSame = <Value extends object | null>(value: Value) => useParsed<Value>(JSON.stringify(value))

/** For what only the pages decide, and what lies on them. */
export function usePagesJson<Value extends object | null>(read: (data: PlannerData) => Value): Value {
  // Which memo page shows depends on it.
  useToday()
  // The selector gives back a string, so results with the same content compare equal. Whatever
  // read returns has to survive JSON, which drops undefined fields.
  return useParsed<Value>(usePagesOfPlanner(({ data }) => JSON.stringify(read(data))))
}

export function useBookReports(props: OpenBookProps, state: BookState, sides: BookSides, memoSteps: boolean): void {
  const { geo, deskMemo, onMemoView, onDeskMemoClose, onDeskMemoCount } = props
  const { book, focus, turn, lifted } = state

  const view = usePagesJson((data) => book && bookView({ ...state, data }, book, sides, Boolean(turn ?? lifted)))
  useTold(showView, view, null)
  useTold(showMemoTurn, memoSteps && lifted !== null, false)

  const target = usePagesJson((data) => {
    const found = deskMemo === undefined ? null : memoTargetOfSpread({ ...state, data })
    return found && { P: found.P, pads: deskPadsOn(data, found.memo).length }
  })
  useTold(onDeskMemoCount, target?.pads ?? 0, 0)
  // Without a target the left side is undefined, so a set focus counts as strayed too. A deskMemo
  // of false still has its pads counted above, but only true can ask to be closed.
  const strayed = deskMemo === true && target?.P !== focus
  useLayoutEffect(() => void (strayed && onDeskMemoClose?.()), [strayed, onDeskMemoClose])

  const page = sides.left?.memo
  useTold(
    onMemoView,
    useSame(page ? { page, verso: roundedRect(geo.verso), recto: roundedRect(geo.recto) } : null),
    null,
  )
}

const showView = (view: ReturnType<typeof bookView> | null) => deskSpreadView.setState({ view })
const showMemoTurn = (on: boolean) => deskSpreadTurning.setState({ on })

function useTold<Value>(tell: ((value: Value) => void) | undefined, value: Value, whenGone: Value): void {
  useLayoutEffect(() => tell?.(value), [tell, value])
  // Kept apart from the effect above, whose value changes often. With one shared effect, the
  // cleanup would tell whenGone between any two values.
  useLayoutEffect(() => () => tell?.(whenGone), [tell, whenGone])
}
