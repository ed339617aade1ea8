// The installed program on Windows, as far as it can be measured without one.
import { createHash, randomBytes } from 'node:crypto'
import { setImmediate as nextTurn } from 'node:timers/promises'
import { createRegions } from '../../src/host/desktop/win32/regions.ts'
import { publish } from '../../src/host/updates/testing.ts'
import { dragPaper, openPaper } from '../electron/paper.ts'
import { type Bench, timed } from './bench.ts'

const steps = 200

export default [
  {
    name: 'drag steps of 200 at 150 % that miss their batch, drift or reach a view',
    unit: 'count',
    goal: { most: 0 },
    async measure(planner) {
      const paper = await openPaper(planner, { scale: 1.5 })
      try {
        // The paper is opened at a scale of 1.5, so positions in whole units can land between
        // device pixels. That is where rounding could add up to drift over 200 steps.
        const { batches, drifted, messages } = dragPaper(paper, steps)
        // Math.abs lets surplus batches count like missing ones: 198 or 202 batches for 200 steps
        // both add 2.
        return Math.abs(steps - batches) + drifted + messages
      } finally {
        await paper.end()
        await paper.folder.remove()
      }
    },
  },
  {
    name: 'calls, and regions left over, for 60 outlines asked while one call runs',
    unit: 'count',
    anyPlanner: true,
    goal: { most: 2 },
    measure() {
      const left = new Set<unknown>()
      const calls: ((taken: boolean) => void)[] = []
      let made = 0
      const regions = createRegions({
        // The region handed out is just its running number. It stays in the set until it is
        // removed or handed over, so whatever remains at the end was leaked.
        create: () => (left.add(++made), made),
        remove: (region) => left.delete(region),
        // Handing over ends the caller's ownership, so the region leaves the set here. The answer
        // is held back, which keeps the first call running while the other outlines are asked for.
        handOver: (_, region, done) => left.delete(region) && calls.push(done),
      })
      for (let width = 1; width <= 60; width++) regions.setRegion(1, [{ x: 0, y: 0, width, height: 1 }])
      // Answering one call may start another, which is pushed during this loop. Iterating an array
      // also reaches items appended meanwhile, so those are answered too.
      for (const done of calls) done(true)
      return calls.length + left.size
    },
  },
  {
    name: 'longest pause during an update of 100 MB, against hashing it in one piece',
    unit: '×',
    anyPlanner: true,
    runs: 3,
    goal: { most: 0.2 },
    async measure() {
      const installer = randomBytes(100e6)
      const publisher = await publish(installer)
      const inOnePiece = await timed(() => createHash('sha512').update(installer).digest())
      const updater = publisher.start()
      let [longest, isDone] = [0, false]
      void updater.check().then(() => updater.installAtEnd().then(() => (isDone = true)))
      // Each round measures how long one turn of the event loop takes. Work that blocks the thread
      // delays that turn, so the longest one is the longest pause.
      while (!isDone) longest = Math.max(longest, await timed(nextTurn))
      await publisher.end()
      // Dividing by the plain hashing time makes the result depend less on the speed of the
      // machine. Without exactly one launch the figure would describe an update that did not
      // happen, so it becomes NaN.
      return publisher.seen.launched.length === 1 ? longest / inOnePiece : NaN
    },
  },
] satisfies Bench[]
