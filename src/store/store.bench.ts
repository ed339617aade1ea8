// What an edit, an undo, a change from outside and a save cost.
import { setTimeout as sleep } from 'node:timers/promises'
import { type Bench, timed } from '../../tests/bench/bench.ts'
import type { FullPlanner } from '../../tests/bench/full-planner.ts'
import { startHost, until } from '../../tests/bench/host.ts'
import { folderWith } from '../../tests/bench/planner-folder.ts'
import { bookToText, emptyPlannerData } from '../core/records/planner.ts'
import type { BookEntry, PlannerData } from '../core/records/types.ts'
import { bookFile } from './files/book-file.ts'
import { compositionView } from './summaries/composition-view.ts'
import { createPlannerStore } from './planner-store.ts'
import { bookStats } from './summaries/stats.ts'

const PICTURES = 12
/**
 * Twelve of these make the 12 MB. The number added to each keeps the pictures different from one
 * another.
 */
const PICTURE_TEXT = 'q'.repeat(1_000_000)

/** The planner with 12 MB of pictures, as records that no save has seen yet. */
function withPictures({ data }: FullPlanner): PlannerData {
  // A deep copy shares no object with the planner, so nothing remembered by a record's identity
  // can shorten the work measured.
  const fresh = structuredClone(data)
  const pictures = Array.from({ length: PICTURES }, (_, n) => [
    `dimg-${n}`,
    { i: { mime: 'image/png', b64: PICTURE_TEXT + n } },
  ])
  return { ...fresh, ext: { ...fresh.ext, ...Object.fromEntries(pictures) } }
}

/** A store with the planner open and so many steps to undo. */
function storeWith(planner: FullPlanner, steps: number) {
  // The given `after` never runs what it is handed, so no delayed work of the store falls into a
  // measurement.
  const store = createPlannerStore({ after: () => () => {} })
  store.useMemoryBook(planner.entry, planner.data)
  const days = Object.keys(planner.data.days)
  // Spreads the steps evenly over the days: with 365 days and 100 steps, step 1 edits day 3 and
  // step 99 day 361. With fewer days than steps, a day is edited more than once.
  for (let n = 0; n < steps; n++) store.setComment(days[Math.floor((n * days.length) / steps)]!, `${n}`)
  return { store, ...planner, task: planner.data.days[planner.day]!.tasks[0]!.id }
}

/** The mean of many keystrokes. */
async function perLetter(type: (letter: number) => void): Promise<number> {
  const letters = 50
  return (
    (await timed(() => {
      for (let letter = 0; letter < letters; letter++) type(letter)
    })) / letters
  )
}

/** The longest time for which nothing else could run. */
async function longestBlock(work: () => Promise<unknown>): Promise<number> {
  let longest = 0
  let last = performance.now()
  // Runs once in each turn of the event loop and books itself again, so the gap between two beats
  // is the time in which something else held the thread. Beats at 0, 3 and 45 ms give 42.
  const beat = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    timer = setImmediate(beat)
  }
  let timer = setImmediate(beat)
  await work()
  // Counts the stretch since the last beat too. Work that never yields lets no beat run at all and
  // would otherwise measure 0.
  longest = Math.max(longest, performance.now() - last)
  // The beat renews itself without end and would keep the process busy.
  clearImmediate(timer)
  return longest
}

/** Writes a comment in the real program and waits until it is saved; answers the longest time in which the window did nothing else. */
async function blockWhileWriting(entry: BookEntry, data: PlannerData): Promise<number> {
  const folder = await folderWith({ entry, text: bookToText(data) })
  const host = await startHost(folder.path, { headless: true })
  try {
    const [window] = host.windows()
    const comment = `document.querySelector('[data-share-comment] > div')`
    await until(window!, `${comment} !== null`)
    await window!.run(`${comment}.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))`)
    // The text goes in wherever the focus is, so typing must not begin before the comment has it.
    await until(window!, `document.activeElement.matches('[data-share-comment] *')`)
    // What is left over from the start is tidied up in the first seconds.
    await sleep(3000)
    // The function is sent as its source text, so it can use nothing from this module. The clock
    // starts only now, which leaves the start of the program out.
    await window!.run(`(${watchBlocks})()`)
    for (let burst = 0; burst < 3; burst++) {
      // Goes by whole characters, so each Korean syllable arrives as one insertion.
      for (const letter of '천천히, 꾸준히') {
        await window!.run(`document.execCommand('insertText', false, '${letter}')`)
        await sleep(80)
      }
      // The longer rest lets a save that waits for a pause in typing fall inside the measured
      // time, three times in all.
      await sleep(1200)
    }
    return Number(await window!.run('longestBlock'))
  } finally {
    // The program works in the folder, so it has to end before the folder is removed. Both happen
    // even when a step above fails.
    await host.end()
    await folder.remove()
  }
}

/** Runs in the window: a message that comes back late shows that something else was in its way. */
function watchBlocks(): void {
  const seen = globalThis as unknown as { longestBlock: number }
  const { port1, port2 } = new MessageChannel()
  let last = performance.now()
  seen.longestBlock = 0
  // Each message that arrives sends the next, so the two ports keep a steady beat. Messages are
  // used because browsers hold nested timers back by some milliseconds, which would blur short
  // blocks.
  port1.onmessage = () => {
    const now = performance.now()
    seen.longestBlock = Math.max(seen.longestBlock, now - last)
    last = now
    port2.postMessage(null)
  }
  // The first message sets the beat going; without it the longest block would stay 0.
  port2.postMessage(null)
}

export default [
  {
    name: 'longest block of the window while writing and saving',
    goal: { most: 50, mostAtTenYears: 100 },
    runs: 3,
    measure: (planner) => blockWhileWriting(planner.entry, withPictures(planner)),
  },
  {
    // What is left of it when there is next to nothing to save: drawing, and whatever else the machine is busy with.
    name: 'the same window with an empty planner',
    anyPlanner: true,
    runs: 3,
    // The same steps with next to no records; the difference from the entry above is what the
    // planner's size costs.
    measure: ({ entry }) => blockWhileWriting(entry, emptyPlannerData()),
  },
  {
    name: 'type a letter into a task',
    goal: { most: 2, mostAtTenYears: 4 },
    measure(planner) {
      const { store, day, task } = storeWith(planner, 0)
      // Set before the clock starts, so only the letters themselves are measured.
      store.setTypingScope('task')
      return perLetter((letter) => store.setTaskText(day, task, `${letter}`))
    },
  },
  {
    name: 'the same as a plain copy of the records',
    measure(planner) {
      let { data } = planner
      const { day } = planner
      return perLetter((letter) => {
        const record = data.days[day]!
        // Only the first task, at 0, is replaced; the others stay the same objects. With the
        // copied day and list of days, this is about the least that an unchanging record costs per
        // letter.
        const tasks = record.tasks.map((task, at) => (at ? task : { ...task, text: `${letter}` }))
        data = { ...data, days: { ...data.days, [day]: { ...record, tasks } } }
      })
    },
  },
  {
    name: 'undo one step',
    goal: { most: 5, mostAtTenYears: 10 },
    measure(planner) {
      const { store } = storeWith(planner, 100)
      return timed(() => store.undo())
    },
  },
  {
    name: 'redo one step',
    goal: { most: 5, mostAtTenYears: 10 },
    measure(planner) {
      const { store } = storeWith(planner, 100)
      // Without this step there would be nothing to redo. It stays outside the measured time.
      store.undo()
      return timed(() => store.redo())
    },
  },
  {
    name: 'take in a change from outside with 100 steps to undo',
    goal: { most: 20, mostAtTenYears: 40 },
    measure(planner) {
      const { store, day } = storeWith(planner, 100)
      // `void` makes the callback return nothing, so the assigned text is not taken for a result.
      return timed(() => store.applyLinked((data) => void (data.days[day]!.comment = 'changed elsewhere')))
    },
  },
  {
    name: 'count and describe the planner for other windows after one edit',
    measure(planner) {
      const { store, day, entry } = storeWith(planner, 0)
      const tell = () => {
        const { data } = store.getState()
        bookStats(data, entry)
        compositionView(data, entry, day)
      }
      // The first round is not measured, so the figure is that of a repeat after one edit and not
      // of a first count.
      tell()
      store.setComment(day, 'changed')
      return timed(tell)
    },
  },
  {
    name: 'text of the first save, with 12 MB of pictures',
    runs: 3,
    measure: (planner) => {
      // Made before the clock starts, as copying the planner is no part of the save.
      const data = withPictures(planner)
      return timed(() => bookFile(data))
    },
  },
  {
    name: 'longest block of the first save',
    goal: { most: 50, mostAtTenYears: 100 },
    runs: 3,
    measure: (planner) => {
      const data = withPictures(planner)
      return longestBlock(() => bookFile(data))
    },
  },
  {
    name: 'longest block of a save after one edit',
    goal: { most: 50, mostAtTenYears: 100 },
    runs: 3,
    async measure(planner) {
      const data = withPictures(planner)
      // The full first save, left out of the measurement. It has seen every record that the edit
      // below does not touch.
      await bookFile(data)
      const day = { ...data.days[planner.day]!, comment: 'changed' }
      // Only the edited day and the objects that lead to it are new; all other days and the
      // pictures are the very same objects as in the first save.
      const edited = { ...data, days: { ...data.days, [planner.day]: day } }
      return longestBlock(() => bookFile(edited))
    },
  },
  {
    name: 'the same planner through JSON.stringify',
    runs: 3,
    // A yardstick for the first save: the same data written in one go, without a pause.
    measure: (planner) => {
      const data = withPictures(planner)
      return timed(() => JSON.stringify(data))
    },
  },
  {
    name: 'the same planner as one canonical text',
    runs: 3,
    // The second yardstick uses `bookToText`, the function that also writes the folder for the
    // window's measurements.
    measure: (planner) => {
      const data = withPictures(planner)
      return timed(() => bookToText(data))
    },
  },
] satisfies Bench[]
