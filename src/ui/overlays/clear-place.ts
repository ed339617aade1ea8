// Where notices go: to the foot of the window, and there out of the way of what a person is just in. Where there is no room for all they lie in one
// pile, the newest on top.
import { type RefObject, useEffect, useLayoutEffect, useState } from 'react'
import { sameJson } from '../../core/base/same.ts'
import { overlayPlace } from './floating.tsx'
import { covers, followPainting, openPanels, type Sides, wordsIn, writtenPart } from './in-use.ts'

const GAP = 8
/** In a narrower column words are hard to read. */
const NARROWEST = 200
/** A whole panel counts more than any words: better over the page beside a form than over a free corner of it. */
const PANEL = 1000
/** So many pixels above the foot count like a word: there they are looked for. */
const WORD_PX = 50
/** What lies under the newest notice can't be read, which counts like so many words. */
const PILE = 3

interface Place {
  readonly paddingLeft: string
  readonly paddingRight: string
  readonly paddingBottom: string
  readonly isPile: boolean
}

const foot: Place = { paddingLeft: '', paddingRight: '', paddingBottom: '', isPile: false }

function putAt(column: HTMLElement, { isPile, ...style }: Place): void {
  column.classList.toggle('pile', isPile)
  Object.assign(column.style, style)
}

function cardsIn(column: HTMLElement): Sides[] {
  const { left: x, top: y } = column.getBoundingClientRect()
  const cards = [...(column.children as HTMLCollectionOf<HTMLElement>)]
  // They may still be on their way in.
  return cards.slice(column.matches('.pile') ? -1 : 0).map((card) => {
    const [left, top] = [x + card.offsetLeft, y + card.offsetTop]
    return { left, top, right: left + card.offsetWidth, bottom: top + card.offsetHeight }
  })
}

/** Near the foot, and over as little as can be. Where it is `shown` it stays while it can't go back there: it need not move for each line. */
function findPlace(
  column: HTMLElement,
  shown: Place,
  panels: readonly Sides[],
  written: readonly Sides[],
  words: readonly Sides[],
): Place {
  const busy = [...panels, ...written]
  const isClear = cardsIn(column).every((card) => card.top >= GAP && !busy.some(covers(card)))
  const { left: start, right: end } = column.getBoundingClientRect()
  const besides = panels.flatMap(({ left, right }) => [
    ...(left - start >= NARROWEST ? [{ ...foot, paddingRight: `${end - left + GAP}px` }] : []),
    ...(end - right >= NARROWEST ? [{ ...foot, paddingLeft: `${right - start + GAP}px` }] : []),
  ])
  let [best, least] = [foot, Infinity]
  const spread = [foot, ...besides]
  const piled = column.children.length > 1 ? spread.map((place) => ({ ...place, isPile: true })) : []
  for (const place of [...spread, ...piled]) {
    putAt(column, place)
    const cards = cardsIn(column)
    const room = Math.min(...cards.map(({ top }) => top)) - GAP
    const hidden = place.isPile ? PILE : 0
    for (let up = 0; hidden + up / WORD_PX < least && (up === 0 || up <= room); up += GAP) {
      const covering = cards.map(({ top, bottom, ...sides }) =>
        covers({ ...sides, top: top - up, bottom: bottom - up }),
      )
      const count = (those: readonly Sides[]) => those.filter((each) => covering.some((isOver) => isOver(each))).length
      const cost = count(busy) * PANEL + count(words) + hidden + up / WORD_PX
      if (cost < least) [best, least] = [{ ...place, paddingBottom: up ? `${up}px` : '' }, cost]
    }
  }
  return isClear && !sameJson(best, foot) ? shown : best
}

/** `ref` is the column of the notices, as wide as the window. Answers whether they lie in a pile. */
export function useClearPlace(ref: RefObject<HTMLElement | null>, isTold: boolean): boolean {
  const [isPile, setIsPile] = useState(false)
  useEffect(followPainting, [])
  useLayoutEffect(() => {
    const column = ref.current
    if (!column || !isTold) return
    let [shown, around] = [foot, '']
    const look = () => {
      // Its button is just being pressed.
      if (column.matches(':active, :focus-within')) return
      const [panels, written] = [openPanels(column), writtenPart()]
      const [own, ...boxes] = [column, ...panels].map((each) => each.getBoundingClientRect())
      // What only changes within a panel, such as pages that are scrolled, moves no notice.
      const now = JSON.stringify([own, boxes, written, column.children.length])
      if (now === around) return
      around = now
      const place = findPlace(column, shown, boxes, written, panels.flatMap(wordsIn))
      putAt(column, place)
      changes.takeRecords()
      setIsPile(place.isPile)
      if (sameJson(place, shown)) return
      shown = place
      // A press that was on its way is for what lay there.
      for (const card of column.children)
        card.animate({ pointerEvents: ['none', 'none'] }, { id: 'qm-unseen', duration: 500 })
    }
    let frame = 0
    const soon = () => {
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(look)
    }
    const changes = new MutationObserver(soon)
    changes.observe(document.body, { childList: true, subtree: true })
    // A panel may find its place after it has come.
    changes.observe(overlayPlace(), { childList: true, subtree: true, attributeFilter: ['style'] })
    const listeners = new AbortController()
    for (const name of ['focusin', 'focusout', 'selectionchange', 'resize'])
      for (const target of [document, window]) target.addEventListener(name, soon, { signal: listeners.signal })
    look()
    return () => {
      cancelAnimationFrame(frame)
      changes.disconnect()
      listeners.abort()
      putAt(column, foot)
      setIsPile(false)
    }
  }, [ref, isTold])
  return isPile
}
