// The planner as paper on the stand-in, for tests and measurements.
import { writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import type { FullPlanner } from '../bench/full-planner.ts'
import { folderWith } from '../bench/planner-folder.ts'
import { runOnStandIn } from './stand-in.ts'

export type OpenPaper = Awaited<ReturnType<typeof openPaper>>

export async function openPaper(planner: Pick<FullPlanner, 'entry' | 'text'>, how: Parameters<typeof runOnStandIn>[1]) {
  const folder = await folderWith(planner)
  // Written before the start, so that neither the welcome nor the tour lies over the paper.
  await writeFile(
    join(folder.path, 'app-settings.json'),
    JSON.stringify({ onboardingDone: true, plannerTourDone: true }),
  )
  const program = await runOnStandIn(folder.path, how)
  const [main, rings, palette] = [
    await program.window('main'),
    await program.window('rings'),
    await program.window('palette'),
  ]
  await main.page.waitForSelector('[data-page-kind]')
  await palette.page.waitForSelector('.pal-card.open')
  // A page can be ready before its window is shown, so the windows are waited for as well.
  while (![main, rings, palette].every(({ visible }) => visible)) await sleep(50)
  return { ...program, folder, main, rings, palette }
}

/** Drags it to and fro, and counts what that took. */
export function dragPaper(paper: OpenPaper, steps: number) {
  const { main, rings, palette } = paper
  const shown = paper.desktop.windows.all()
  // Places relative to the paper, with the sizes, in one string: it stays the same as long as both
  // windows keep up.
  const distances = () =>
    [rings, palette].map(({ rect }) => [rect.x - main.rect.x, rect.y - main.rect.y, rect.width, rect.height]).join()
  const [before, batches, pushes] = [distances(), paper.asked('batch').length, shown.map(({ push }) => push)]
  const count = { drifted: 0, messages: 0 }
  // Counts what would be sent to the views and holds it back.
  for (const window of shown) window.push = () => void count.messages++
  for (let step = 0; step < steps; step++) {
    // Twenty steps left and twenty right, two down and two up: after every 40 steps the paper is
    // back where it began.
    paper.dragStep(main, { x: step % 40 < 20 ? -1 : 1, y: step % 4 < 2 ? 1 : -1 })
    if (distances() !== before) count.drifted++
  }
  // The views can be reached again before the drag is ended, so they do hear of the new place.
  for (const [index, window] of shown.entries()) window.push = pushes[index]!
  main.emit('moved')
  return { ...count, batches: paper.asked('batch').length - batches }
}
