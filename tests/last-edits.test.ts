// The store over the real files, on a disk in memory: the program ends at any moment, and the next run finds what was written.
import { beforeEach, expect, test, vi } from 'vitest'
import type { TextInPieces } from '../src/bridge/records.ts'
import { wholeText } from '../src/bridge/records.ts'
import { extRemove, extSet } from '../src/core/records/ext-bag.ts'
import { libraryToText } from '../src/core/records/library.ts'
import { bookToText, parseBookText } from '../src/core/records/planner.ts'
import type { PlannerData } from '../src/core/records/types.ts'
import { undoLabel } from '../src/store/history/labels.ts'
import { createPlannerStore } from '../src/store/planner-store.ts'
import { bookEntry, bookId, handClock, plannerWith } from '../src/store/testing.ts'
import { findFault } from '../src/services/data/faults.ts'
import type { DataFiles } from '../src/services/data/files.ts'
import { PendingWork } from '../src/services/data/pending.ts'
import { PlannerFiles } from '../src/services/data/planners.ts'

/**
 * Drives the store and the planner files through random edits over a disk that is only a map from
 * path to text, and ends the program with work still under way. The map outlives the run, so the
 * next run reads what was left. For each planner `since` lists the states it may be found in, and
 * a finished write rules out the states before its own. The choices come from one seed, which a
 * failed check names.
 */
type Disk = Map<string, { readonly text: string; readonly mtime: number }>

/**
 * Counts up across all disks in place of a clock, so a later write has a higher time than an
 * earlier one.
 */
let writes = 0

/** Each step takes a while, and a planner's file far longer. Once the program has ended, none does anything. */
function diskFiles(disk: Disk, pick: (limit: number) => number) {
  const state = { ended: false, full: false }
  async function step<T>(work: () => T, longest = 2): Promise<T> {
    for (let turns = pick(longest + 1); turns > 0; turns--) await new Promise((next) => setImmediate(next))
    // The end is looked at after the waiting, so a step that was under way does nothing either. A
    // promise that never settles stops its caller there, as in a process that is gone: not even
    // its error handling runs.
    return state.ended ? new Promise(() => {}) : work()
  }
  const names = (folder: string) => [...disk.keys()].filter((path) => path.startsWith(folder))
  // Both changes happen in one step, so a rename is never found half done.
  const move = (from: string, to: string) => step(() => void (disk.set(to, disk.get(from)!), disk.delete(from)))
  const files: DataFiles = {
    readText: (path) =>
      step(() => (disk.has(path) ? { status: 'ok', text: disk.get(path)!.text } : { status: 'missing' })),
    async writeAtomic(path, text, mayLand) {
      const isPlanner = /^books\/[^.]+\.json$/.test(path)
      await step(() => {}, isPlanner ? 30 : 2)
      // A full disk refuses a planner's file each time, and any other file about half the time.
      if (state.full && (isPlanner || pick(2))) throw new Error('ENOSPC: no space left on device')
      // Nothing lands before this promise is fulfilled. If it is rejected, the old text stays.
      await mayLand
      await step(() => void disk.set(path, { text: wholeText(text), mtime: ++writes }))
    },
    // Leaves an existing target alone and answers false. Otherwise the map returned by `set`
    // becomes true.
    copyNoReplace: (from, to) => step(() => !disk.has(to) && !!disk.set(to, disk.get(from)!)),
    sameBytes: (one, other) => step(() => disk.get(one)?.text === disk.get(other)?.text),
    list: (folder) => step(() => names(`${folder}/`).map((path) => path.slice(folder.length + 1))),
    stat: (path) =>
      step(() => {
        const file = disk.get(path)
        return file ? { dir: false, size: file.text.length, mtime: file.mtime } : null
      }),
    mkdirs: () => step(() => {}),
    rename: move,
    copyFile: (from, to) => step(() => void disk.set(to, disk.get(from)!)),
    remove: (path) => step(() => void disk.delete(path)),
    fullPath: (path) => path,
  }
  return { files, state }
}

/** Whole numbers below a limit; the same for the same seed. */
function numbers(seed: number): (limit: number) => number {
  let state = seed
  // The state must not be 0, or it would stay 0. From seed 1 the first state is 48,271, which
  // gives 7 for a limit of 12.
  return (limit) => (state = (state * 48_271) % 2_147_483_647) % limit
}

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}))

test('whenever the program ends, the next run finds each planner as it was at the last pause or later', async () => {
  const seed = Number(process.env.SEED ?? (Date.now() % 1_000_000) + 1)
  const pick = numbers(seed)
  const ids = [bookId(1), bookId(2)]
  for (let round = 0; round < Number(process.env.ROUNDS ?? 5); round++) {
    const disk: Disk = new Map()
    const put = (path: string, text: string) => disk.set(path, { text, mtime: ++writes })
    const books = [bookEntry(1), bookEntry(2)]
    put('library.json', libraryToText({ books, activeID: ids[0], sampleSeeded: true }))
    for (const id of ids) put(`books/${id}.json`, bookToText(plannerWith('a')))
    /** What each planner has been since it was last known to be on the disk. */
    const since = new Map(ids.map((id) => [id, [bookToText(plannerWith('a'))]]))
    for (let run = 0; run < 4; run++) {
      const where = `seed ${seed}, round ${round}, run ${run}`
      const { files, state } = diskFiles(disk, pick)
      const check = async (...question: Parameters<typeof findFault>) => findFault(...question)
      const planners = new PlannerFiles({ files, check, pending: new PendingWork(), now: () => new Date(2026, 2, 2) })
      for (const id of ids) {
        const read = await planners.readBook(id)
        // Parsed and written out again, so that it compares with the noted texts in the same form.
        // A status other than ok is in no list and fails the check.
        const found = read.status === 'ok' ? bookToText(parseBookText(read.text)) : read.status
        expect(since.get(id), `${where}, planner ${id}`).toContain(found)
        // What was found is now the one state known to be on the disk.
        since.set(id, [found])
      }
      const clock = handClock()
      const store = createPlannerStore(clock.surroundings)
      const note = ({ dataOf: id, data }: { dataOf: string | null; data: PlannerData }) => {
        const text = bookToText(data)
        // A change that leaves the text alone adds nothing, but going back to an earlier text adds
        // it again.
        if (id && since.get(id)!.at(-1) !== text) since.get(id)!.push(text)
      }
      /** Once a write has ended, nothing older than its text is to be found. */
      const oldest = new Map<string, number>()
      async function known(id: string, text: string, write: Promise<void>): Promise<void> {
        // Taken before the wait, because edits made meanwhile may add the same text at a later
        // place, and this write proves nothing about that one.
        const at = since.get(id)!.lastIndexOf(text)
        await write
        // Writes may end in another order than they began, so the place never moves back. A failed
        // write does not get here.
        oldest.set(id, Math.max(oldest.get(id) ?? 0, at))
      }
      await store.load({
        readLibrary: () => planners.readLibrary(),
        writeLibrary: (text) => planners.writeLibrary(text),
        readBook: (id) => planners.readBook(id),
        writeBook: (id, text: string | TextInPieces) => known(id, wholeText(text), planners.writeBook(id, text)),
        // The edits are not a whole text, so the state they lead to is taken from the store at the
        // moment of the call.
        keepEdits: (id, edits) => known(id, bookToText(store.getState().data), planners.keepEdits(id, edits)),
        deleteBook: (id) => planners.deleteBook(id),
        listBooks: () => planners.listBooks(),
      })
      note(store.getState())
      store.subscribe(note)
      // Between 10 and 49 actions, about half of them edits: 7 to 11 are, and so is 6 in three
      // cases of four.
      for (let action = 10 + pick(40); action > 0; action--) {
        const what = pick(12)
        if (what < 2) await clock.pass(pick(900))
        else if (what === 2) void store.saveNow()
        else if (what === 3) void store.activate(ids[pick(2)]!)
        else if (what === 4) state.full = pick(4) === 0
        else if (what === 5) store.undo()
        else if (what === 6 && pick(4) === 0) store.saveWithoutWaiting()
        else
          store.stepEdit(undoLabel('motto'), (data) => {
            // With so few texts and days, edits often meet the same place or bring back an earlier
            // state.
            const text = 'abc'[pick(3)]!
            const day = `2026-03-0${1 + pick(3)}`
            const edits = [
              () => void (data.prefs.mottoText = text),
              () => void delete data.weeks[day],
              () => void (data.weeks[day] = { goal: text, review: '', stars: 0 }),
              () => extSet(data, text, day, { text }),
              () => extRemove(data, text, day),
            ]
            edits[pick(edits.length)]!()
          })
        for (let turns = pick(9); turns > 0; turns--) await new Promise((next) => setImmediate(next))
      }
      // Nothing is awaited first, so writes may be caught at any of their steps.
      state.ended = true
      // If a, b and c were noted and the write of b had ended, b and c remain, and finding a in
      // the next run is a fault.
      for (const [id, at] of oldest) since.set(id, since.get(id)!.slice(at))
    }
  }
}, 300_000)
