// The keys of the gallery. On the desktop the search field keeps the focus all along, because an input method loses the first
// letter of a syllable when the focus moves under it; while it only waits, the keys that are no letters go to the pages.

import { isComposing } from '../../ui/input/composition.ts'
import { cycleTab } from '../../ui/input/focus.ts'
import { typeWords } from '../../ui/input/keyboard.ts'

export interface GalleryKeyTargets {
  readonly gallery: HTMLElement
  readonly field: HTMLElement
  /** The person is in the search field, rather than among the pages. */
  readonly searching: boolean
  readonly hasQuery: boolean
  move(dx: number, dy: number): void
  /** Answers what brings the size before it back. */
  zoom(step: number): () => void
  open(): void
  escape(): void
}

const arrows: Readonly<Record<string, readonly [dx: number, dy: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}
const zoomSteps: Readonly<Record<string, number>> = { '+': -1, '=': -1, '-': 1, '0': 0 }

/** Numbers such as "0417" and "+49" begin with keys that zoom. A digit that follows at once tells what was meant. */
const AT_ONCE_MS = 1000
const noSigns = { typed: '', until: 0, zoomBack() {} }
let signs = noSigns

export function handleGalleryKey(event: KeyboardEvent, to: GalleryKeyTargets): void {
  const { key, target } = event
  const before = event.timeStamp < signs.until ? signs : noSigns
  if (key !== 'Shift') signs = noSigns
  const modified = event.ctrlKey || event.metaKey || event.altKey
  const inField = target === to.field
  const writing = inField && to.searching
  const onButton = target instanceof HTMLButtonElement && target.closest('.pg-head') !== null
  const startSearch = () => !inField && to.field.focus()
  if (key === 'Process' || isComposing(event)) return void startSearch()

  const [arrow, step] = [arrows[key], zoomSteps[key]]
  if (key === 'Tab') return cycleTab(event, to.gallery)
  if (step !== undefined && (modified || !(writing || to.hasQuery))) {
    const zoomBack = to.zoom(step)
    if (!modified && inField)
      signs = {
        typed: before.typed + key,
        until: event.timeStamp + AT_ONCE_MS,
        zoomBack: before.typed ? before.zoomBack : zoomBack,
      }
  } else if (modified) return
  else if (key === 'Escape') to.escape()
  else if (arrow && !(writing && to.hasQuery && arrow[0])) to.move(...arrow)
  else if (key === 'Enter' ? to.hasQuery || !onButton : key === ' ' && !writing && !onButton) to.open()
  else {
    if (key.length === 1 && key !== ' ') startSearch()
    if (!before.typed || !/^\d$/.test(key)) return
    before.zoomBack()
    return typeWords(before.typed)
  }
  event.preventDefault()
}
