// Drags, nudges and types with a full cover, and measures it; see `cover.bench.ts`.
import { componentsDrawnBy } from '../../../tests/drawn-components.ts'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import type { CoverBook } from '../../core/cover/model.ts'
import { moveCoverItem } from '../../store/cover-editor/items.ts'
import { startCoverEditing } from '../../store/cover-editor/run.ts'
import { coverEditor } from '../../store/cover-editor/state.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { PageFace } from '../page-face.tsx'
import '../text/fonts.css'
import { CoverEditorHost } from './editor/host.tsx'
import { followCovers } from './pictures/service.ts'
import { designedCover, sampleImage, withStickers } from './sample-covers.ts'

const many = <Item,>(length: number, make: (n: number) => Item) => Array.from({ length }, (_, n) => make(n))
const photo = (n: number) => ({ addPhoto: { image: sampleImage(n), at: { x: 300 + 100 * n, y: 300 + 200 * n } } })
const onePhoto = designedCover([photo(0)])
const full = withStickers(
  designedCover([...many(8, photo), ...many(6, () => ({ addText: { text: 'one page\na day' } }))]),
  many(30, (n) => ({ x: 120 + (n % 6) * 200, y: 1150 + Math.floor(n / 6) * 150, z: n })),
)

const root = createRoot(document.body.appendChild(document.createElement('div')))

async function open(years: number, cover: CoverBook | null, view: (day: string) => ReactNode) {
  const { entry, data, day } = fullPlanner(years)
  flushSync(() => root.render(null))
  plannerStore.useMemoryBook(entry, { ...data, ext: { ...data.ext, ...cover?.ext } })
  startCoverEditing(entry.id)
  flushSync(() => root.render(view(day)))
  await partsLoaded()
  await document.fonts.ready
  return day
}

const editor = () => <CoverEditorHost />

/** The median of ten steps, each until it is laid out: one alone is too short for the clock. */
async function timeOf(step: (n: number) => void): Promise<number> {
  const times: number[] = []
  for (let round = 0; round < 30; round++) {
    await new Promise(requestAnimationFrame)
    const start = performance.now()
    for (let n = 0; n < 10; n++) {
      flushSync(() => step(10 * round + n))
      document.body.getBoundingClientRect()
    }
    times.push((performance.now() - start) / 10)
  }
  return times.toSorted((a, b) => a - b)[times.length >> 1]!
}

/** Takes the first photo, and answers a move of it. */
function takePhoto(): (n: number) => void {
  const { x, y } = document.querySelector('.ce-cover [data-layer-id="L0"]')!.getBoundingClientRect()
  const send = (type: string, by: number) => {
    const init = { bubbles: true, pointerType: 'mouse', isPrimary: true, clientX: x + 5 + by, clientY: y + 5 + by }
    document.querySelector('.ce-surface')!.dispatchEvent(new PointerEvent(type, init))
  }
  flushSync(() => send('pointerdown', 0))
  flushSync(() => send('pointermove', 9))
  if (coverEditor().view.layer?.id !== 'L0') throw new Error('The photo was not taken')
  return (n) => send('pointermove', 10 + ((7 * n) % 150))
}

export async function dragging(years: number): Promise<number> {
  const times: number[] = []
  for (const cover of [onePhoto, onePhoto, full]) {
    await open(years, cover, editor)
    times.push(await timeOf(takePhoto()))
  }
  return times[2]! / times[1]!
}

export async function sideEffects(years: number): Promise<number> {
  await open(years, full, editor)
  const [move, { version }] = [takePhoto(), plannerStore.getState()]
  const drawn = await componentsDrawnBy(() => flushSync(() => move(5)))
  const layers = drawn.filter((name) => /^(?:Cover(?:Photo|Text|Title)Layer|StageItem|FreeFace)/.test(name))
  if (!layers.length) throw new Error(`The photo was not drawn: ${drawn.join()}`)
  return layers.length - 1 + plannerStore.getState().version - version
}

export async function nudging(years: number): Promise<number> {
  const day = await open(years, full, editor)
  for (let n = 0; n < 100; n++) plannerStore.setTheme(addDaysToKey(day, -n), n % 9)
  return timeOf((n) => moveCoverItem({ kind: 'photo', id: 'L0' }, n % 2 ? -2 : 2, 0))
}

export async function typing(years: number): Promise<number> {
  followCovers()
  const times: number[] = []
  for (const cover of [null, null, full, full, null]) {
    const day = await open(years, cover, (shown) => <PageFace kind="daily" day={shown} week={shown} front={null} />)
    times.push(await timeOf((n) => plannerStore.setComment(day, `rain ${n}`)))
  }
  return (times[2]! + times[3]!) / (times[1]! + times[4]!)
}
