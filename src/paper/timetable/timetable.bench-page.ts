// Paints the timetable of a full day and measures the frames; see `timetable.bench.ts`.

import { createElement } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { PageFace } from '../page-face.tsx'
import '../text/fonts.css'
import { waitPaperFonts } from '../text/font-waits.ts'

const nextFrame = () => new Promise(requestAnimationFrame)

/** Milliseconds of a frame in which something happens, with its style, layout and painting. */
async function frameOf(work: () => void): Promise<number> {
  await nextFrame()
  const start = performance.now()
  work()
  const drawn = new MessageChannel()
  const done = new Promise((resolve) => (drawn.port1.onmessage = resolve))
  await new Promise((resolve) => requestAnimationFrame(resolve))
  drawn.port2.postMessage(null)
  // The wait for the next frame is not the stroke's.
  const waited = performance.now()
  await done
  return performance.now() - waited + (worked - start)
}

let worked = 0

async function open(years: number) {
  const { entry, data, day } = fullPlanner(years)
  plannerStore.useMemoryBook(entry, data)
  sharedStore.setState({ tool: 'pen', category: 3 })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() => root.render(createElement(PageFace, { kind: 'daily', day, week: day, front: null })))
  await waitPaperFonts()
  const timetable = document.querySelector<HTMLElement>('[data-timetable]')!
  timetable.setPointerCapture = () => {}
  return (type: string, cell: number) => {
    const { left, top, width, height } = timetable.getBoundingClientRect()
    const clientX = left + (((cell % 6) + 0.5) * width) / 6
    const clientY = top + ((Math.floor(cell / 6) + 0.5) * height) / 24
    const init = { pointerId: 1, pointerType: 'mouse', button: 0, bubbles: true, clientX, clientY }
    return frameOf(() => {
      flushSync(() => void timetable.dispatchEvent(new PointerEvent(type, init)))
      worked = performance.now()
    })
  }
}

/** The frames of a stroke down the whole day, cell by cell, and of its lift. The first stroke only warms up. */
async function stroke(years: number): Promise<{ moves: number[]; lift: number }> {
  const point = await open(years)
  let moves: number[] = []
  let lift = 0
  for (let round = 0; round < 2; round++) {
    moves = [await point('pointerdown', 0)]
    for (let cell = 1; cell < 144; cell += 2) moves.push(await point('pointermove', cell))
    lift = await point('pointerup', 143)
  }
  return { moves, lift }
}

export const longestFrame = async (years: number): Promise<number> => Math.max(...(await stroke(years)).moves)
export const lifting = async (years: number): Promise<number> => (await stroke(years)).lift
