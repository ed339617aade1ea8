// Several people write, move, delete and undo the same few things, or whole pages with what stands on them. SYNC_SEEDS=250 runs that many, from SYNC_FIRST on; SYNC_SEED=17 one.
import { expect, test } from 'vitest'
import { canonicalJson } from '../core/base/json.ts'
import { editDayRecord } from '../core/edits/day.ts'
import { extNamespace, extRemove, extSet } from '../core/records/ext-bag.ts'
import type { PlannerData, PlannerDraft } from '../core/records/types.ts'
import { bookId } from '../store/testing.ts'
import { addPiece, movePage, onDay, type Piece, piecesOf } from './moving-pages.ts'
import { prepareRandomRuns, type Random, randomOf, repeatably, seeds } from './random-runs.ts'
import { groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

prepareRandomRuns()

const STEPS = 24
/**
 * Three days in three different months. Events are kept by month and `thingsAt` does not look at
 * their day, so with two places in one month the same event would be listed at both.
 */
const PLACES = ['2026-03-02', '2026-04-03', '2026-05-04'] as const
const DATE = '2026-03-08T15:00:00Z'
/** The events of the month, and what stands on the day. */
const KINDS = {
  tasks: { text: 'text', rest: { mark: 0 } },
  notes: { text: 'text', rest: { kind: 'text', start: 60, end: 120 } },
  ddays: { text: 'title', rest: { date: DATE } },
  events: { text: 'text', rest: { c: 0 } },
} as const
type Kind = keyof typeof KINDS
interface Thing {
  readonly id: string
  readonly [field: string]: unknown
}

/**
 * `2026-03-02` becomes `mev-2026-03`, the namespace of that whole month.
 */
const eventsOf = (place: string) => `mev-${place.slice(0, 7)}`

function thingsAt(data: PlannerData, kind: Kind, place: string): readonly Thing[] {
  if (kind !== 'events') return (data.days[place]?.[kind] ?? []) as unknown as readonly Thing[]
  return Object.entries(extNamespace(data, eventsOf(place))).map(([id, event]) => ({ id, ...event }))
}

/**
 * Writes a thing over the one with the same id, or adds it. An event is set whole, with its day in
 * `s`. In a day's list the given fields are laid over those already there, so no second entry with
 * that id comes about.
 */
function put(data: PlannerDraft, kind: Kind, place: string, { id, ...thing }: Thing): void {
  if (kind === 'events') return extSet(data, eventsOf(place), id, { ...thing, s: place } as never)
  editDayRecord(data, place, (day) => {
    const list = day[kind] as unknown as Thing[]
    const at = list.findIndex((each) => each.id === id)
    if (at < 0) list.push({ id, ...thing })
    else list[at] = { ...list[at], ...thing, id }
  })
}

/**
 * The thing has to stand at `place`: for an id that is not in the list `findIndex` gives -1, which
 * `splice` would count from the end. The callers have the id from what `thingsAt` read there.
 */
function takeOut(data: PlannerDraft, kind: Kind, place: string, id: string): void {
  if (kind === 'events') extRemove(data, eventsOf(place), id)
  else
    editDayRecord(data, place, (day) => {
      const list = day[kind] as unknown as Thing[]
      list.splice(
        list.findIndex((each) => each.id === id),
        1,
      )
    })
}

const thingsIn = (data: PlannerData): Piece[] =>
  (Object.keys(KINDS) as Kind[]).flatMap((kind) =>
    PLACES.flatMap((place) =>
      thingsAt(data, kind, place).map((thing): Piece => ({
        name: `${kind} ${thing.id.slice(-2)} ${place.slice(5)}`,
        text: String(thing[KINDS[kind].text] ?? ''),
        // The whole thing goes in again as it was when the pieces were listed, with nothing but
        // its text changed. So a piece is to be used on the data from which it was listed.
        write: (draft, text) => put(draft, kind, place, { ...thing, [KINDS[kind].text]: text }),
        move(draft, random) {
          const to = random.pick(PLACES.filter((other) => other !== place))!
          takeOut(draft, kind, place, thing.id)
          // The id and the other fields go along, so it is the same thing in another place. For an
          // event `put` writes the new day over the old `s`.
          put(draft, kind, to, thing)
        },
        remove: (draft) => takeOut(draft, kind, place, thing.id),
      })),
    ),
  )

function addThing(data: PlannerDraft, random: Random, id: string, word: string): void {
  const kind = random.pick(Object.keys(KINDS) as Kind[])!
  put(data, kind, random.pick(PLACES)!, { id, [KINDS[kind].text]: word, ...KINDS[kind].rest })
}

/** Where the words of a day's own texts stand, such as its comment. */
const placesOf = (pieces: readonly Piece[]) =>
  new Map(
    pieces.flatMap(({ name, text }) =>
      name.split(' ')[0]! in onDay ? text.split(' ').map((word): [string, string] => [word, name]) : [],
    ),
  )

interface Moved {
  readonly add: typeof addThing
  readonly all: typeof thingsIn
  /** How often one thing is moved, and a whole page. */
  readonly moves: readonly [things: number, pages: number]
}
/**
 * The moves are weights for the draw below. A weight of 0 keeps a deed from being drawn, so single
 * things are moved among `things` without a page ever moving.
 */
const moved: Record<string, Moved> = {
  things: { add: addThing, all: thingsIn, moves: [8, 0] },
  pages: { add: addPiece, all: piecesOf, moves: [3, 6] },
}

/**
 * Plays one seed: three devices do random deeds, on and off the line, then all come together.
 * Since each word is made up once, its way can be followed: at the end it must stand there once,
 * unless somebody took it out.
 */
async function moveTogether(seed: number, { add: addOne, all, moves: [things, pages] }: Moved): Promise<void> {
  const wordsIn = (data: PlannerData) => all(data).flatMap(({ text }) => text.match(/\bw\w+/g) ?? [])
  const shown = (data: PlannerData) =>
    all(data)
      .map(({ name, text }) => `${name} "${text}"`)
      .join(', ')
  // The deeds, things, places and pauses all draw from this one sequence. A draw that is added or
  // put elsewhere gives the same seed another story.
  const random = randomOf(seed)
  const { devices, group } = await groupOf(3)
  const story: string[] = []
  const takenOut = new Set<string>()
  // Kept for `isOnBoth`. If device 0 takes `wc` from one day to a second, and device 1 takes it
  // from that same day to a third, `wc` may stand there twice.
  const moves: { readonly word: string; readonly from: string; readonly to: string; readonly by: number }[] = []
  let count = 0
  const newWord = () => {
    // Gives `wa` to `wz` for counts 0 to 25, then `waa`, `wbb` and so on. No two counts give the
    // same word, and `wordsIn` finds them by the leading w.
    const word = `w${'abcdefghijklmnopqrstuvwxyz'[count % 26]!.repeat(1 + Math.floor(count / 26))}`
    count++
    return word
  }
  // The id is worked out before `newWord` raises the count, so the first thing gets `bookId(50)`
  // and `wa`. Later ids differ because every new word raises the count.
  const add = (data: PlannerDraft) => addOne(data, random, bookId(50 + count), newWord())
  devices[0].edit((data) => {
    add(data)
    add(data)
  })
  await syncAll(devices)
  // A day that is full takes no further link.
  const written = new Set(wordsIn(devices[0].data))
  for (const [at, device] of devices.entries())
    device.store.subscribeLocalEdits((before, after) => {
      const left = wordsIn(after)
      // A word that a local edit drops has been taken out on purpose, so its absence is no loss
      // later. It stays in this set even if it comes back.
      for (const word of wordsIn(before)) if (!left.includes(word)) takenOut.add(word)
      for (const word of left) written.add(word)
      const places = placesOf(all(after))
      for (const [word, from] of placesOf(all(before))) {
        // A word that is gone from the texts of the days counts as not moved.
        const to = places.get(word) ?? from
        if (to !== from) moves.push({ word, from, to, by: at })
      }
      story.push(`  ${at}: ${shown(before)}\n    => ${shown(after)}`)
    })

  const onThing = (change: (data: PlannerDraft, each: Piece) => void) => {
    return ({ device }: { device: TestDevice }) => {
      // Picks when the deed is done, from what this device shows at that moment. With nothing
      // there the step passes without an edit.
      const each = random.pick(all(device.data))
      if (each) device.edit((data) => change(data, each))
    }
  }
  const deeds: [weight: number, name: string, move: (player: { device: TestDevice }) => unknown][] = [
    [
      8,
      'writes',
      onThing((data, each) => {
        const words = [each.text, newWord()]
        // In about three of ten cases the new word goes in front. `trim` is for an empty text,
        // where joining would leave a space at the edge.
        each.write(data, (random.chance(0.3) ? words.toReversed() : words).join(' ').trim())
      }),
    ],
    [pages, 'moves a page', ({ device }) => device.edit((data) => movePage(data, random))],
    [things, 'moves', onThing((data, each) => each.move?.(data, random))],
    [2, 'deletes', onThing((data, each) => each.remove?.(data))],
    [2, 'undoes', ({ device }) => device.store.undo()],
    [2, 'adds', ({ device }) => device.edit(add)],
    [4, 'loses the line', ({ device }) => device.line.setUp(false)],
    [4, 'gets the line back', ({ device }) => (device.line.setUp(true), device.sync())],
    [4, 'syncs', ({ device }) => device.sync()],
  ]
  const total = deeds.reduce((sum, [weight]) => sum + weight, 0)
  for (let step = 0; step < STEPS; step++) {
    const at = random.below(3)
    let left = random.below(total)
    // Takes weights off until the number falls below 0. Among `things`, 10 becomes 2 after
    // `writes`, stays 2 after the page with its weight of 0, and falls to -6 at `moves`, which is
    // the deed.
    const [, name, move] = deeds.find(([weight]) => (left -= weight) < 0)!
    story.push(`${at} ${name}`)
    // Not awaited, so that the next deeds fall into a sync that is still under way. A sync that
    // fails, as with the line down, does not end the run, but an error thrown at once by an edit
    // does.
    void Promise.resolve(move({ device: devices[at]! })).catch(() => {})
    await settleLines(50 + (random.chance(0.3) ? random.below(200) : 0))
  }
  for (const { line } of devices) line.setUp(true)
  await settleLines(300)
  await syncAll(devices, 4)

  const told = `seed ${seed}\n${story.join('\n')}\nFINAL\n${devices.map(({ data }) => shown(data)).join('\n')}`
  // Compares just the days and the ext records, the two parts in which the things and pages of
  // this test stand.
  const [first, ...others] = devices.map(({ data: { days, ext } }) => canonicalJson({ days, ext }))
  for (const other of others) expect(other, told).toBe(first)
  // One device is enough here, as all have just been found equal.
  const words = wordsIn(devices[0].data)
  // What has no name of its own stays on both days where two have moved its page to different ones: neither has asked for its removal.
  const isOnBoth = (word: string) =>
    moves.some((one) =>
      moves.some(
        (other) =>
          one.word === word &&
          other.word === word &&
          one.by !== other.by &&
          one.from === other.from &&
          one.to !== other.to,
      ),
    )
  // A word is doubled where an earlier place has it: in `wa wb wa` the third has index 2, but is
  // first found at 0. The story is printed with a failure, so that the seed can be followed.
  expect(
    {
      lost: [...written].filter((word) => !takenOut.has(word) && !words.includes(word)),
      doubled: words.filter((word, at) => words.indexOf(word) < at && !isOnBoth(word)),
    },
    told,
  ).toEqual({ lost: [], doubled: [] })
  // Nobody answers anybody any more.
  const { head } = group
  // Once all agree, a further sync must not move the group's head. Devices that keep correcting
  // one another would do so.
  await syncAll(devices)
  expect(group.head, told).toBe(head)
}

for (const [what, how] of Object.entries(moved))
  for (const seed of seeds)
    test(`what several write in ${what} that others move stands there once (seed ${seed})`, () =>
      repeatably(seed, 0.1, () => moveTogether(seed, how)))
