// Turns pages of a full planner in a real window and measures it; see `turning.bench.ts`.

import { createRoot } from 'react-dom/client'
import { fullPlanner } from '../../../tests/bench/full-planner.ts'
import { attachedCurl } from '../../book/turn/attached-curl.ts'
import type { PaperCurl } from '../../book/turn/paper-curl.ts'
import { renderPagePicture } from '../../paper/picture/page-picture.ts'
import '../../paper/text/fonts.css'
import { waitPaperFonts } from '../../paper/text/font-waits.ts'
import { flip } from '../../store/nav/flip.ts'
import { navStore } from '../../store/nav/nav-store.ts'
import { startNavSync } from '../../store/nav/sync.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { OpenPage } from './open-page.tsx'

const nextFrame = () => new Promise<number>(requestAnimationFrame)
const pause = (ms: number) => new Promise((done) => setTimeout(done, ms))
const curl = () => attachedCurl() as PaperCurl | null

async function until(test: () => boolean, wait: () => Promise<unknown> = nextFrame): Promise<void> {
  for (const end = performance.now() + 20_000; !test(); await wait())
    if (performance.now() > end) throw new Error(`nothing happened: ${JSON.stringify(curl()?.status)}`)
}

async function open() {
  const { entry, data, day } = fullPlanner(1)
  plannerStore.useMemoryBook(entry, data)
  startNavSync()
  navStore.getState().set({ day })
  createRoot(document.body.appendChild(document.createElement('div'))).render(<OpenPage />)
  await waitPaperFonts()
  await until(() => (curl()?.status.captures ?? 0) >= 3)
  return { day }
}

const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Turns back and forth, each time after `prepare`; gives what `measure` says of each turn. */
async function turns(prepare: () => void, measure: () => Promise<number>): Promise<number> {
  const figures: number[] = []
  for (let turn = 0; turn < 7; turn++) {
    await until(() => curl()!.status.phase === 'idle')
    await pause(1200)
    prepare()
    flip(turn % 2 === 0 ? 1 : -1)
    figures.push(await measure())
  }
  return median(figures)
}

async function untilMoved(): Promise<number> {
  const start = performance.now()
  await until(() => curl()!.status.phase === 'gliding' && curl()!.status.progress! > 0)
  return performance.now() - start
}

/** Milliseconds from the key until the page moves, with its pictures at hand. */
export async function firstMove(): Promise<number> {
  await open()
  return turns(() => {}, untilMoved)
}

/** The same right after something was written. */
export async function firstMoveAfterEdit(): Promise<number> {
  await open()
  let edits = 0
  return turns(
    () => plannerStore.setComment(navStore.getState().day, `${++edits}`),
    async () => {
      const start = performance.now()
      const before = navStore.getState().day
      // Without pictures in time the page changes by a flat turn.
      await until(() => (curl()!.status.progress ?? 0) > 0 || navStore.getState().day !== before)
      return performance.now() - start
    },
  )
}

/** Milliseconds of script in one frame of a turn. */
export async function glideFrame(): Promise<number> {
  await open()
  const { renderer } = curl()!.status
  console.log(renderer)
  const request = window.requestAnimationFrame
  const frames: number[] = []
  window.requestAnimationFrame = (callback) =>
    request((time) => {
      const gliding = curl()!.status.phase === 'gliding'
      const start = performance.now()
      callback(time)
      if (gliding) frames.push(performance.now() - start)
    })
  flip(1)
  await pause(50)
  await until(
    () => curl()!.status.phase !== 'gliding',
    () => pause(10),
  )
  window.requestAnimationFrame = request
  return median(frames)
}

/** The longest time for which the window answers nothing while pages are pictured after an edit. */
export async function longestBlock(): Promise<number> {
  const { day } = await open()
  await pause(500)
  const before = curl()!.status.captures
  plannerStore.setComment(day, 'an edit')
  await pause(100)
  let [longest, last] = [0, performance.now()]
  await until(
    () => {
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
      return curl()!.status.captures > before
    },
    () => pause(0),
  )
  return longest
}

/** Megabytes of the pictures of a page of full size and its neighbours. */
export async function pictureMemory(): Promise<number> {
  await open()
  return curl()!.status.textureBytes / 2 ** 20
}

/** Milliseconds of one picture with its fonts inside. */
export async function svgPicture(): Promise<number> {
  await open()
  const page = document.querySelector<HTMLElement>('[data-page] [data-page-kind]')!
  const canvas = document.createElement('canvas')
  const times: number[] = []
  for (let round = 0; round < 12; round++) {
    await pause(20)
    const start = performance.now()
    const steps = {}
    const picture = await renderPagePicture(
      page,
      { width: 1277, height: 2000, pixelWidth: 1277, pixelHeight: 2000 },
      { canvas, steps },
    )
    if (!picture.ok) throw new Error(picture.error)
    times.push(performance.now() - start)
    if (round === 11) console.log(JSON.stringify(steps))
  }
  return median(times)
}
