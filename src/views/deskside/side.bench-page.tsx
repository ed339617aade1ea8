// What the pads beside the planner cost in a page; see `desk-pads.bench.ts`.
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { fullPlanner, withDeskPads } from '../../../tests/bench/full-planner.ts'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import type { SideModel } from '../../core/pads/desk/records.ts'
import { drawnPad } from '../../core/pads/desk/side-model.ts'
import { buildPadSnapshot, startPublishing } from '../../paper/pads/desktop/publish.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { SideHost } from './controller.ts'
import { DeskSide } from './side-view.tsx'

/**
 * Fills the shared stores with a planner of that many years, held as a memory book, and shows its
 * day. Each measurement calls it first.
 */
function open(years: number) {
  const planner = fullPlanner(years)
  plannerStore.useMemoryBook(planner.entry, withDeskPads(planner))
  navStore.getState().set({ day: planner.day, front: null })
  return planner
}

/** Each one that is built is written out, to compare it with the last. */
export async function snapshotsBuilt(years: number): Promise<number> {
  const { day } = open(years)
  // Taken before the replacement below, which calls it; calling JSON.stringify there would never
  // end.
  const { stringify } = JSON
  let built = 0
  JSON.stringify = (value, ...more: []) => {
    if (value?.pads || value?.pinned) built++
    return stringify(value, ...more)
  }
  const publisher = startPublishing({ publish() {}, publishBoard() {} })
  // What is built at the start is no cost of typing and is subtracted at the end.
  const atStart = built
  // Ten growing comments stand for ten keys. The wait after each gives the publisher time to
  // answer before the next.
  for (let keys = 1; keys <= 10; keys++) {
    plannerStore.setComment(day, 'x'.repeat(keys))
    await new Promise((done) => setTimeout(done, 60))
  }
  publisher.stop()
  JSON.stringify = stringify
  // If nothing was counted even at the start, the counting itself did not work, and NaN keeps that
  // from passing as a 0.
  return atStart > 0 ? built - atStart : NaN
}

/**
 * In units of 1024 characters of JSON, so 2048 characters give 2.
 */
export function snapshotSize(years: number): number {
  open(years)
  return JSON.stringify(buildPadSnapshot()).length / 1024
}

export async function restingDrawn(): Promise<number> {
  open(1)
  const [pad, ...resting] = buildPadSnapshot().pads.map((entry) => drawnPad(entry))
  const quiet = () => () => {}
  // Does nothing until the column subscribes through onSide, so the view has to be rendered before
  // the first step.
  let show: (model: SideModel) => void = () => {}
  const host: SideHost = {
    window: 'cut',
    act() {},
    hover() {},
    outline() {},
    focusCycle() {},
    onSide: (listener) => ((show = listener), () => {}),
    onEndWriting: quiet,
    onWritten: quiet,
    onFocusPad: quiet,
    onCarryOff: quiet,
  }
  flushSync(() => createRoot(document.body.appendChild(document.createElement('div'))).render(<DeskSide host={host} />))
  const step = (x: number) => {
    const carry = { pad: { ...pad!, x }, onPaper: false, refusal: null }
    const model = { origin: { x: 0, y: 0 }, pads: resting, tab: null, guide: null, carry }
    // The clone makes every pad a new object with equal content. Resting cards stay undrawn only
    // if the scene recognises them by content.
    flushSync(() => show(structuredClone({ ...model, reduced: true, hand: null, back: [] })))
  }
  // The first drawing of all pads happens here, outside the count.
  step(0)
  const steps = 200
  const drawn = await componentsDrawnBy(() => {
    for (let x = 1; x <= steps; x++) step(x)
  })
  // The carried one is drawn at every step.
  const cards = drawn.filter((name) => name.startsWith('DeskPadCard')).length
  // The result is the number of cards drawn beyond the carried one: 200 give 0 and 203 give 3.
  // Fewer than 200 means that the count missed draws, hence NaN.
  return cards < steps ? NaN : cards - steps
}
