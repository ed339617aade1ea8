// Ties the director of an open book to the life of its drawing.

import { type PointerEvent, type RefObject, useLayoutEffect, useRef } from 'react'
import { deskSpreadHost } from '../../paper/pads/desk/spread-state.ts'
import { bringPages } from '../../ui/input/gate.ts'
import { takeBookInput, watchPointer } from './book-input.ts'
import type { TurnPlan } from './book-place.ts'
import type { BookStage } from './book-stage.ts'
import { SpreadCurl } from './spread-curl.ts'
import type { TurnDirector } from './turn-director.ts'

const directors = new WeakMap<Element, TurnDirector>()

/** For scenes and measurements, which hold a turn still or count its pictures. */
export const directorOf = (book: Element | null): TurnDirector | undefined => (book ? directors.get(book) : undefined)

interface Drawn extends Omit<BookStage, 'root'> {
  readonly root: RefObject<HTMLDivElement | null>
  readonly pixelRatio: number
  readonly turn: TurnPlan | null
  /** Changes when other pages lie open. */
  readonly shown: string
}

export function useTurns(director: TurnDirector, { root, pixelRatio, turn, shown, ...stage }: Drawn): void {
  const { overlay, memoSteps } = stage
  useLayoutEffect(() => {
    const ended = new AbortController()
    const { signal } = ended
    const book = root.current!
    directors.set(book, director)
    // A canvas that has given its GPU back cannot get it again.
    const canvas = document.createElement('canvas')
    canvas.style.visibility = 'hidden'
    const pointerDown = watchPointer(() => director.release(null), signal)
    director.takeCurl(SpreadCurl.create(canvas, director, pointerDown))
    if (director.curl) book.querySelector(':scope > .tb-curl')!.append(canvas)
    document.addEventListener('visibilitychange', () => document.hidden && director.settleNow(), { signal })
    const landing = bringPages({
      isComing: () => director.turnsByItself(),
      land: () => director.landNow(),
    })
    const stops = [director.place.follow(director), takeBookInput(director), landing]
    return () => {
      director.settleNow()
      ended.abort()
      for (const stop of stops) stop()
      director.takeCurl(null)
      canvas.remove()
    }
  }, [director, root])

  // Before the new stage is taken: a turn that runs was meant for the old one.
  useLayoutEffect(() => {
    director.settleNow()
    director.curl?.layout(overlay.spread, pixelRatio)
  }, [director, overlay, pixelRatio, memoSteps])

  useLayoutEffect(() => director.rendered({ ...stage, root: root.current! }, turn))
  useLayoutEffect(() => director.curl?.pageShown(), [director, shown])
}

/** A press on a page makes it the current one. A finger does so only when it lifts, since it may have come to turn the leaf. */
export function usePressFocus(director: TurnDirector) {
  const pressedAt = useRef(-1)
  const focus = ({ target, currentTarget }: PointerEvent) => {
    const layer = target instanceof Element ? target.closest<HTMLElement>('.tb-page.live') : null
    if (!layer || !currentTarget.contains(layer) || !director.stage) return
    const { x, y, width, height } = director.stage.geo[layer.dataset.qmSlot === 'verso' ? 'verso' : 'recto']
    deskSpreadHost()?.focusAt(x + width / 2, y + height / 2)
  }
  return {
    onPointerDownCapture(event: PointerEvent) {
      pressedAt.current = director.started
      if (event.pointerType !== 'touch') focus(event)
    },
    onPointerUpCapture(event: PointerEvent) {
      if (event.pointerType === 'touch' && pressedAt.current === director.started) focus(event)
    },
  }
}
