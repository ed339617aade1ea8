// Several devices write at random while everything that can go wrong does. SYNC_SEEDS=2000 runs that many, from SYNC_FIRST on; SYNC_SEED=17 one.
import { expect, test, vi } from 'vitest'
import type { Answer } from '../../tests/sync-server/service.ts'
import { canonicalJson } from '../core/base/json.ts'
import { editDayRecord, editWeekRecord } from '../core/edits/day.ts'
import { clearInsertRow } from '../core/inserts/fields.ts'
import { ledgerRowsOf, rowsBelow } from '../core/ledger/rows.ts'
import { extPatch, extRecord, extRemove, extSet } from '../core/records/ext-bag.ts'
import { parseLibraryText } from '../core/records/library.ts'
import { emptyPlannerData, parseBookText } from '../core/records/planner.ts'
import type { PlannerData, PlannerDraft } from '../core/records/types.ts'
import { isShutOut } from '../core/sync/view.ts'
import { BESIDE, type Field, type Fields, itemsOf, type RecordState } from '../core/sync/state.ts'
import { commentEditKey } from '../store/edit-keys.ts'
import { updateSharedIn } from '../store/shared/settings.ts'
import { bookId } from '../store/testing.ts'

import { longTexts } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { prepareRandomRuns, randomOf, repeatably, seeds } from './random-runs.ts'
import { groupOf, settleLines, syncAll, type TestDevice } from './testing.ts'

const STEPS = 220
const DAYS = ['2026-03-02', '2026-03-03'] as const
const MINUTE_MS = 60_000
const HOUR_MS = 3_600_000
const DAY_MS = 86_400_000
prepareRandomRuns()

/** The engine runs by its own timers, and nobody asks for a round in the end. Otherwise it runs when it is told to. */
const runsByItself = (seed: number) => seed % 5 < 2

for (const seed of seeds)
  test(`devices end up the same and lose nothing that was saved (seed ${seed})`, () =>
    repeatably(seed, runsByItself(seed) ? 5 : 0.1, run))

for (const seed of seeds)
  test(`what several write into one text at once is there in the end, whole and once (seed ${seed})`, () =>
    repeatably(seed, 0.1, writeTogether))

/** Each begins and ends when it likes, above or below what is there; letters cross, and some drafts never arrive. */
async function writeTogether(seed: number): Promise<void> {
  const random = randomOf(seed)
  const [day] = DAYS
  const { devices } = await groupOf(2 + (seed % 2))
  const written: string[] = []
  const takenOut = new Set<string>()
  const story: string[] = []
  const textOn = ({ data }: TestDevice) => data.days[day]?.comment ?? ''
  for (const device of devices) {
    device.delay = device.line.delay = () => settleLines(1 + random.below(3))
    device.line.losesDraft = () => random.chance(0.1)
  }
  const write = async (device: TestDevice, at: number): Promise<void> => {
    for (let sentences = 1 + random.below(3); sentences > 0; sentences--) {
      await settleLines(random.below(60))
      device.focus(commentEditKey(day))
      const isAbove = random.chance(0.3)
      const words = `${'가나다'[at]}${written.length} ${random.pick(['비가 온다', 'the sun is out', '맑음'])}.`
      written.push(words)
      const typed = [...words].map((_, count) => words.slice(0, count + 1))
      if (random.chance(0.3)) typed.splice(3, 0, `${words.slice(0, 3)}x`)
      const before = textOn(device)
      for (const part of typed) {
        const text = [before, part].filter(Boolean)
        device.edit((data) =>
          editDayRecord(data, day, (record) => (record.comment = (isAbove ? text.toReversed() : text).join('\n'))),
        )
        story.push(`${at} ${JSON.stringify(textOn(device))}`)
        await settleLines(random.below(8))
        if (random.chance(0.1)) void device.run('sync.now', {})
      }
      const theirs = textOn(device)
        .split('\n')
        .filter((line) => written.includes(line) && line[0] !== '가나다'[at])
      if (theirs.length && random.chance(0.3)) {
        const gone = random.pick(theirs)!
        takenOut.add(gone)
        const left = textOn(device)
          .split('\n')
          .filter((line) => line !== gone)
        device.edit((data) => editDayRecord(data, day, (record) => (record.comment = left.join('\n'))))
        story.push(`${at} takes out ${gone}`)
        await settleLines(random.below(8))
      }
      device.focus(null)
      story.push(`${at} leaves ${JSON.stringify(textOn(device))}`)
    }
  }
  await Promise.all(devices.map(write))
  await settleLines(100)
  await syncAll(devices)
  // Those who wrote just now may bring back what was taken out, for as long as it may have crossed on the way. They hear of each other
  // meanwhile: what waits to be sent has no timer here.
  for (const end = Date.now() + 6000; takenOut.size && Date.now() < end; await syncAll(devices, 1))
    vi.advanceTimersByTime(250)
  await syncAll(devices, 3)
  const texts = devices.map(textOn)
  const told = `seed ${seed}\n${story.join('\n')}\nFINAL ${JSON.stringify(texts)}`
  expect(new Set(texts).size, told).toBe(1)
  const lines = texts[0]!.split('\n')
  if (!takenOut.size) expect(lines.toSorted(), told).toEqual(written.toSorted())
  expect(
    written.filter((line) => !takenOut.has(line) && !lines.includes(line)),
    told,
  ).toEqual([])
}

/** For longer than a healthy device waits before it sends, and not until it would look at the server anyway. */
async function leaveAlone(): Promise<void> {
  for (const end = Date.now() + MINUTE_MS; Date.now() < end; await settleLines(4)) vi.advanceTimersByTime(250)
}

/**
 * A text of every other kind of record. A line that makes way when two begin in it has tests of its own, and what shares its record would
 * come back with the words of another kind.
 */
const kinds = [...longTexts, ...oneLineTexts].filter(
  ({ what }) =>
    !/^(comment|motto|task|note of a task|week's.*|name of a pen|item of a ledger|(goal|to-do) of a month|habit)$/.test(
      what,
    ),
)

const SHEETS = 'ins-2026-03'
const SHEET = bookId(75)
/** So many that whoever makes way finds a free one. */
const MOST_ROWS = 6

/** Every written word of a planner, by its place. A row of a ledger may move, and a stroke in the timetable has a pen of its own. */
function wordsOf(book: string, data: PlannerData): Map<string, string> {
  const { days, weeks, prefs, ext } = data
  const words = new Map<string, string>()
  const put = (place: string, word: unknown) =>
    typeof word === 'string' && word.startsWith('word·') && words.set(`${book} ${place}`, word)
  for (const [key, day] of Object.entries(days)) {
    put(`${key} comment`, day.comment)
    day.memos.forEach((memo, at) => put(`${key} memo ${at}`, memo))
    day.slots.forEach((pen, at) => pen >= 0 && put(`${key} cell ${at}`, `word·${pen}`))
    for (const { id, text, dt } of day.tasks)
      for (const [name, word] of Object.entries({ text, dt })) put(`${key} ${id} ${name}`, word)
  }
  for (const [key, { goal, review }] of Object.entries(weeks))
    for (const [name, word] of Object.entries({ goal, review })) put(`${key} ${name}`, word)
  for (const pen of prefs.categories) put(`pen ${pen.id}`, pen.name)
  for (const [id, pad] of Object.entries(ext['pad-2026-03'] ?? {})) put(`pad ${id}`, pad.text)
  for (const { name, amount } of ledgerRowsOf(extRecord(data, SHEETS, SHEET) ?? {}, null)) {
    // Two that had to share a row: the words tell what was added.
    const [first, ...added] = Array.from(
      name.matchAll(/(word·\d+)(?: (\d+))?/g),
      ([, item, more]) => [item, Number(more ?? 0)] as const,
    )
    const rest = added.reduce((left, [, more]) => left - more, Number(amount))
    for (const [item, part] of first ? [[first[0], rest] as const, ...added] : [])
      put(`row of ${item}`, `${item} for ${part}`)
  }
  put('motto', prefs.mottoText)
  for (const { what, read } of kinds) put(what, read(data))
  return words
}

/** The items of a ledger that stand in two rows: their money would count twice. */
function doubledIn(data: PlannerData): string[] {
  const items = ledgerRowsOf(extRecord(data, SHEETS, SHEET) ?? {}, null).flatMap(
    ({ name }) => name.match(/word·\d+/g) ?? [],
  )
  return items.filter((item, at) => items.indexOf(item) < at)
}

interface Edit {
  readonly place: string
  readonly word: string | undefined
  /** What stood there on the device that made it. */
  readonly over: string | undefined
  readonly device: number
  isSaved: boolean
  /** Its device came into the group anew since, so it gives way, and has to lie in a backup. */
  yields: boolean
}

/** Who wrote what over what. A word that undo brought back may stand in more than one place of that story. */
class Ledger {
  /** False when clocks are set back by days: nobody goes on from the time before that. */
  readonly #keepsOrder: boolean
  readonly edits: Edit[] = []
  readonly authors = new Map<string, Set<number>>()
  readonly #story: string[]

  constructor(story: string[], { keepsOrder }: { keepsOrder: boolean }) {
    this.#story = story
    this.#keepsOrder = keepsOrder
  }

  note(device: number, place: string, over: string | undefined, word: string | undefined): Edit {
    if (word) this.authors.set(word, (this.authors.get(word) ?? new Set()).add(device))
    this.#story.push(`  ${device}: ${place}: ${over} > ${word}`)
    this.edits.push({ place, word, over, device, isSaved: false, yields: false })
    return this.edits.at(-1)!
  }

  noteAll(device: number, before: Map<string, string>, after: Map<string, string>): Edit[] {
    const changed = [...new Set([...before.keys(), ...after.keys()])].filter(
      (place) => before.get(place) !== after.get(place),
    )
    return changed.map((place) => this.note(device, place, before.get(place), after.get(place)))
  }

  /** Its other fields go with it, and come back with it, whoever wrote them. */
  isOfRemovedTask = (place: string): boolean =>
    this.edits.some((other) => other.place === place.replace(/ (dt|text)$/, ' text') && !other.word)

  /** Its note was written by somebody who did not know that it was removed, and so it is there again. Who took the note out may have died at once. */
  isBackForNote(place: string, final: Map<string, string>): boolean {
    const note = final.get(place.replace(/ text$/, ' dt'))
    return note !== undefined && !this.edits.some(({ over, word, isSaved }) => isSaved && over === note && !word)
  }

  writers = (place: string, word: string | undefined): Edit[] =>
    this.edits.filter((edit) => edit.place === place && edit.word === word)

  /** Whoever made the edit had seen that word there, or a later one. */
  isWrittenOver({ place, over }: Edit, word: string): boolean {
    // Undo may lead round in a circle.
    const passed = new Set<string>()
    while (over && over !== word && !passed.has(over) && this.writers(place, over).length === 1) {
      passed.add(over)
      over = this.writers(place, over)[0]!.over
    }
    return over === word
  }

  isRemoved = ({ place, word }: Edit): boolean =>
    this.edits.some((next) => next.place === place && next.over === word && !next.word)

  /** By undo, which brought back what had stood there before. */
  isTakenBack = ({ place, word }: Edit): boolean =>
    this.writers(place, word).some(({ over }) =>
      this.edits.some((next) => next.place === place && next.over === word && next.word === over),
    )

  /** What its device had written there is gone again, as if that had never been: words from before a crash may stand there. */
  #isTakingBack = ({ place, word, over, device }: Edit): boolean =>
    over !== undefined && this.writers(place, over).some((edit) => edit.device === device && edit.over === word)

  /** Several had written there together, and some of them took their words out again. */
  #isLeftOf({ place, word = '' }: Edit, left: string): boolean {
    const words = word.split(/\s+/)
    const isAccountedFor = (each: string) =>
      left.split(/\s+/).includes(each) ||
      this.edits.some((edit) => edit.place === place && edit.over === each && !edit.word)
    return words.length > 1 && words.every(isAccountedFor)
  }

  /** The places where something stands that a saved edit had knowingly written over. */
  losses(final: Map<string, string>, isExempt: (edit: Edit) => boolean): string[] {
    return this.edits.flatMap((edit) => {
      const { place } = edit
      const word = final.get(place)
      const isRemoved = place.endsWith(' dt') && this.isOfRemovedTask(place)
      // It shows the words that whoever wrote that note knew.
      const isGone = !edit.word || this.isRemoved(edit)
      if (isGone && place.endsWith(' text') && this.isBackForNote(place, final)) return []
      if (word && (this.#isTakingBack(edit) || (edit.word && this.isTakenBack(edit)))) return []
      const writers = this.writers(place, word)
      // Undo brought it back: who wrote over it before may have written at the same time.
      const isBack = word !== undefined && writers.some(this.#isTakingBack)
      if (!edit.isSaved || isRemoved || isBack || writers.length > (word ? 1 : 0) || isExempt(edit)) return []
      const since = this.edits.slice(this.edits.indexOf(edit)).filter((next) => next.place === place)
      if (word && since.some((next) => this.#isLeftOf(next, word))) return []
      const own = writers.find(({ device }) => word && device === edit.device)
      if (own && !this.#keepsOrder) return []
      const isOlder = own !== undefined && this.edits.indexOf(own) < this.edits.indexOf(edit)
      // An undo may bring back what several had written together.
      return !word || isOlder || (!own && this.isWrittenOver(edit, word))
        ? [`${place}: ${word} stands where ${edit.word} was saved`]
        : []
    })
  }
}

async function run(seed: number): Promise<void> {
  const random = randomOf(seed)
  const planners = { 1: emptyPlannerData(), 2: emptyPlannerData() }
  const { service, group, devices, recoveryCode } = await groupOf(3 + (seed % 3), planners, (device) => {
    if (runsByItself(seed)) device.options = { auto: true, socket: true }
  })
  const heard: string[] = []
  service.overhear = (text) => void heard.push(text)
  service.takesBatches = seed % 4 !== 0
  const deleted = new Set<string>()
  const story: string[] = []
  let count = 0
  const newWord = () => `word·${++count}`
  const delay = () => settleLines(random.chance(0.02) ? 100 : 1 + random.below(3))
  /** Earlier answers to the same requests, which somebody between device and server may have kept. */
  const answered = new Map<string, Answer>()
  /** What sets the server back; at first to nothing. */
  let setBack = () => service.forgetRecords()
  let isServerDown = false
  const clockStep = [0, 1000, 5 * MINUTE_MS, 2 * DAY_MS][Math.floor(seed / 4) % 4]!
  // Who has forgotten when a word was written, and has a clock that is behind, cannot write a later one.
  const forgets = clockStep === 0
  const ledger = new Ledger(story, { keepsOrder: clockStep < DAY_MS })
  /** What may stand twice for that: a device died while it could store nothing of its records anywhere. */
  const passedForNew = new Set<string>()
  const letTimePass = (ms: number) => devices.forEach((device) => (device.aheadMs += ms))
  const nodes = new Map<string, number>()

  const players = devices.map((device, at) => {
    const player = {
      device,
      at,
      unsaved: [] as Edit[],
      isReady: true,
      diesIn: Infinity,
      failsFor: 0,
      hasDatabase: true,
      isStoreSure: true,
      hasStored: true,
      /** Goes on in the field in which it was cut off. */
      goOn: null as ((data: PlannerDraft) => unknown) | null,
    }
    device.aheadMs = (random.below(5) - 2) * clockStep
    device.delay = device.line.delay = delay
    device.line.meddle = ({ method, url }, pass) => {
      if (isServerDown) return null
      const name = `${at} ${url}`
      const isRead = method === 'GET' && url.includes('/changes')
      if (isRead && answered.has(name) && random.chance(0.05)) return answered.get(name)!
      // A request that came twice is answered twice, and the second answer arrives.
      const answer = random.chance(0.02) ? (pass(), pass()) : pass()
      if (isRead && answer) answered.set(name, answer)
      return answer
    }
    device.line.losesDraft = () => random.chance(0.2)
    device.fate = (what) => {
      if (player.diesIn-- <= 0) {
        story.push(`${at} dies at ${what}`)
        return random.chance(0.5) ? 'dies before' : 'dies after'
      }
      const fails = player.failsFor-- > 0 || (what === 'database' && !player.hasDatabase)
      if (what === 'database') player.isStoreSure = player.hasStored = !fails
      // What the database refuses goes there.
      if (what === 'settings' && !fails) player.isStoreSure = true
      if (fails) story.push(`${at} cannot write ${what}`)
      return fails ? (random.chance(0.3) ? 'fails after landing' : 'fails') : 'lands'
    }
    return player
  })
  type Player = (typeof players)[number]

  /** All that it has written so far gives way. */
  const yieldAll = ({ at }: Player) => ledger.edits.forEach((edit) => (edit.yields ||= edit.device === at))
  /** What is no edit of the open planner is not told from what was there before. */
  const aside = ({ device }: Player, edit: Edit, wasImported = true) =>
    Object.assign(edit, { yields: !wasImported || !metaOf(device)?.imported })

  async function enterAnew(player: Player): Promise<void> {
    const { device } = player
    const { store } = device
    let isOver = false
    const restoring = device.run('sync.restore', { code: recoveryCode }).finally(() => (isOver = true))
    while (!isOver && !device.view.merging && device.isRunning && device.store === store) await settleLines(1)
    // It died and was started again at once. Whoever went on writing until this ends would write for ever.
    if (device.store !== store) return
    yieldAll(player)
    await writeDuring(player, restoring)
  }

  /** Nobody stops writing because something takes its time. */
  async function writeDuring({ device }: Player, step: Promise<unknown>, type = write): Promise<void> {
    const { store } = device
    let isOver = false
    const ended = step.finally(() => (isOver = true))
    ended.catch(() => {})
    // What was begun in a life that has ended never comes to its end.
    while (!isOver && device.isRunning && device.store === store) {
      if (random.chance(0.1) && store.getState().dataOf) device.edit(type)
      await settleLines(1)
    }
    await ended
  }

  const noteNode = ({ device, at }: Player) => {
    const meta = metaOf(device)
    if (meta) nodes.set(meta.nodeId, at)
  }

  function watch(player: Player): void {
    const { store } = player.device
    player.unsaved = []
    store.subscribeLocalEdits((before, after) => {
      const book = store.getState().dataOf!
      player.unsaved.push(...ledger.noteAll(player.at, wordsOf(book, before), wordsOf(book, after)))
    })
  }
  players.forEach(watch)

  async function restart(player: Player, { writes = true } = {}): Promise<void> {
    player.isReady = false
    player.diesIn = Infinity
    player.hasDatabase = true
    if (!metaOf(player.device)?.imported) yieldAll(player)
    // It died while its database failed. What could not be kept out of its files may now pass for written at this start.
    if (!player.isStoreSure)
      for (const [place, word] of holdingOf(player.device).words)
        if (ledger.authors.has(word)) {
          ledger.note(player.at, place, undefined, word)
          passedForNew.add(word.split(' for ')[0]!)
        }
    await player.device.start()
    watch(player)
    if (player.goOn && player.device.store.getState().dataOf) player.device.edit(player.goOn)
    player.goOn = null
    const syncing = player.device.sync()
    // What is removed before the engine has looked may come back, when it had just been added as the program ended.
    await (writes ? writeDuring(player, syncing, writeComment) : syncing)
    player.isReady = true
  }

  async function save(player: Player): Promise<void> {
    const edits = [...player.unsaved]
    if (await player.device.store.saveNow()) for (const edit of edits) edit.isSaved = true
  }

  const writeComment = (data: PlannerDraft) =>
    editDayRecord(data, random.pick(DAYS)!, (record) => (record.comment = newWord()))

  function writeKind(data: PlannerDraft): void {
    const { write, read, remove } = random.pick(kinds)!
    if (remove && read(data) && random.chance(0.2)) remove(data)
    else write(data, newWord())
  }

  /** A few cells of the first two hours. */
  function paint(data: PlannerDraft, day: string): void {
    const [from, pen] = [random.below(12), random.chance(0.2) ? -1 : ++count]
    editDayRecord(data, day, ({ slots }) => void slots.fill(pen, from, Math.min(from + 1 + random.below(4), 12)))
  }

  /** In the first free row, as people do. */
  function writeRow(data: PlannerDraft): void {
    if (!extRecord(data, SHEETS, SHEET)) extSet(data, SHEETS, SHEET, { k: 'ledger', at: `d:${DAYS[0]}`, pos: 'after' })
    const rows = ledgerRowsOf(extRecord(data, SHEETS, SHEET)!, null).map(({ row }) => row)
    const row =
      rows.length >= MOST_ROWS || (rows.length && random.chance(0.4))
        ? random.pick(rows)!
        : rowsBelow(12).find((at) => !rows.includes(at))!
    const isNew = !rows.includes(row)
    if (!isNew && (rows.length >= MOST_ROWS || random.chance(0.3))) clearInsertRow(data, SHEET, row)
    else extPatch(data, SHEETS, SHEET, { ...(isNew && { [`li${row}`]: newWord() }), [`la${row}`]: `${++count}` })
  }

  function write(data: PlannerDraft): void {
    const day = random.pick(DAYS)!
    const pad = random.pick(['constructor', 'b', 'c'])!
    const onTask = (change: (task: PlannerDraft['days'][string]['tasks'][number]) => unknown) =>
      editDayRecord(data, day, ({ tasks }) => tasks.length && change(random.pick(tasks)!))
    random.pick([
      () => writeComment(data),
      () => writeComment(data),
      () => editDayRecord(data, day, (record) => (record.memos[random.below(3)] = newWord())),
      () => paint(data, day),
      () => writeRow(data),
      () => writeRow(data),
      () =>
        editDayRecord(data, day, ({ tasks }) =>
          tasks.push({ id: bookId(1000 + ++count), text: newWord(), mark: 0, row: random.below(4) }),
        ),
      () => onTask((task) => (task.text = newWord())),
      () => onTask((task) => (task.dt = newWord())),
      () => random.chance(0.4) && editDayRecord(data, day, ({ tasks }) => tasks.splice(random.below(tasks.length), 1)),
      () => editWeekRecord(data, DAYS[0], (week) => (week.goal = newWord())),
      () => (random.pick(data.prefs.categories)!.name = newWord()),
      () => (data.prefs.mottoText = newWord()),
      () => writeKind(data),
      () => writeKind(data),
      () => writeKind(data),
      () =>
        random.chance(0.8)
          ? extSet(data, 'pad-2026-03', pad, { text: newWord() })
          : extRemove(data, 'pad-2026-03', pad),
    ])!()
  }

  const anyBook = ({ store }: TestDevice) => random.pick(store.getState().userBooks())
  const moves: [weight: number, name: string, move: (player: Player) => unknown][] = [
    [30, 'writes', ({ device }) => device.store.getState().dataOf && device.edit(write)],
    [3, 'undoes', ({ device }) => device.store.undo()],
    [
      3,
      'moves the caret',
      ({ device }) => device.focus(random.chance(0.6) ? commentEditKey(random.pick(DAYS)!) : null),
    ],
    [14, 'saves', save],
    [18, 'syncs', ({ device }) => device.run('sync.now', {})],
    [4, 'opens a planner', ({ device }) => device.store.activate(anyBook(device)?.id ?? '')],
    [
      3,
      'writes in any planner',
      async (player) => {
        const { device, at } = player
        const { id = '' } = anyBook(device) ?? {}
        const wasImported = metaOf(device)?.imported === true
        let edits: Edit[] = []
        await device.store.editBook(id, (data) => {
          const before = wordsOf(id, data)
          write(data)
          edits = ledger.noteAll(at, before, wordsOf(id, data))
        })
        player.unsaved.push(...edits.map((edit) => aside(player, edit, wasImported)))
      },
    ],
    [
      2,
      'renames a planner',
      (player) => {
        const { device, at } = player
        const book = anyBook(device)
        if (book)
          device.store.updateBook(book.id, (entry) =>
            player.unsaved.push(
              aside(player, ledger.note(at, `${book.id} name`, entry.name, (entry.name = newWord()))),
            ),
          )
      },
    ],
    [
      2,
      'changes a shared setting',
      async (player) => {
        const { device, at } = player
        const [name, word] = [random.pick(['pens', 'markers'])!, newWord()]
        const edit = aside(player, ledger.note(at, `shared ${name}`, undefined, word))
        const change = (settings: Record<string, unknown>) => (
          Object.assign(edit, { over: settings[name] }),
          { ...settings, [name]: word }
        )
        edit.isSaved = (await updateSharedIn(device.backend, change, { publish: false })) !== null
        // As the window does.
        device.controller.saved({ library: true })
      },
    ],
    [
      0.7,
      'makes a planner',
      ({ device }) =>
        device.store.createBook({
          id: bookId(++count + 5000),
          name: 'new',
          start: new Date(2026, 2, 1),
          prepare: (data) => void (data.prefs.categories = emptyPlannerData().prefs.categories),
        }),
    ],
    [
      0.5,
      'deletes a planner',
      ({ device }) => {
        const { id = bookId(1) } = anyBook(device) ?? {}
        return id !== bookId(1) && deleted.add(id) && device.store.deleteBook(id)
      },
    ],
    [2, 'loses the line', ({ device }) => device.line.setUp(false)],
    [
      4,
      'gets the line back',
      ({ device }) => {
        device.line.setUp(true)
        if (!device.view.live) device.controller.waking.networkChanged(true)
      },
    ],
    [2, 'loses an answer', () => service.answersToLose++],
    [2, 'has a full disk', (player) => (player.failsFor = 1 + random.below(4))],
    [
      1,
      'loses its database for the rest of its life',
      (player) => Object.assign(player, { hasDatabase: false, diesIn: 2 + random.below(8) }),
    ],
    [
      // Nobody goes on from a clock that was set back by days.
      clockStep < DAY_MS ? 2 : 0,
      'is killed in the middle of a word',
      async (player) => {
        const { device } = player
        // Nor from one that the disk refused at the same time.
        if (!player.hasStored) return
        const { store } = device
        // Elsewhere somebody would soon write over it.
        const type = (data: PlannerDraft) => editWeekRecord(data, DAYS[0], (week) => (week.review = newWord()))
        for (let letters = 3; letters > 0 && store.getState().dataOf; letters--) device.edit(type)
        player.goOn = type
        // The others see it before this disk has stored anything.
        device.delay = () => settleLines(100)
        await settleLines(10 + random.below(20))
        // It may have died by itself, and be starting again.
        if (device.store === store) device.kill()
        device.delay = delay
      },
    ],
    [4, 'is doomed', (player) => (player.diesIn = random.below(6))],
    [2, 'lets time pass', () => letTimePass(12_000)],
    [1, 'has its clock set', ({ device }) => (device.aheadMs += (random.below(5) - 2) * clockStep)],
    [
      Number(forgets),
      'loses the records of its engine',
      async (player) => {
        const { device } = player
        letTimePass(HOUR_MS)
        device.kill()
        noteNode(player)
        await device.database.clear()
      },
    ],
    [
      Number(forgets),
      'leaves, and comes back by the recovery code',
      async (player) => {
        letTimePass(HOUR_MS)
        await player.device.run('sync.leave', {})
        if (!player.device.view.inGroup) await enterAnew(player)
      },
    ],
    [1, 'sees the server backed up', () => (setBack = service.backUpRecords())],
    [
      1,
      'sees the server set back',
      async () => {
        // A second one would come after the end, when nobody looks any more.
        if (isServerDown) return
        // It takes longer than any device's round.
        isServerDown = true
        while (devices.some(({ isRunning, view }) => isRunning && view.state === 'syncing')) await settleLines(5)
        isServerDown = false
        const reached = devices.filter(({ line }) => line.isUp)
        for (const { line } of reached) line.setUp(false)
        setBack()
        answered.clear()
        for (const { line } of reached) line.setUp(true)
      },
    ],
  ]
  const total = moves.reduce((sum, [weight]) => sum + weight, 0)

  for (let step = 0; step < STEPS; step++) {
    const player = random.pick(players)!
    let left = random.below(total * 10) / 10
    const [, name, move] = moves.find(([weight]) => (left -= weight) < 0) ?? moves[0]!
    if (player.isReady) story.push(`${player.at} ${player.device.isRunning ? name : 'starts'} (after ${count})`)
    // Nothing is waited for: each move runs on beside the next ones. Some fail, with a disk that does.
    if (player.isReady) void Promise.resolve((player.device.isRunning ? move : restart)(player)).catch(() => {})
    await settleLines(random.below(12))
  }

  service.answersToLose = 0
  for (const player of players) Object.assign(player, { diesIn: Infinity, failsFor: 0, hasDatabase: true })
  await settleLines(300)
  while (isServerDown) await settleLines()
  for (const { line } of devices) line.meddle = (_, pass) => pass()
  for (const player of players) {
    const { device } = player
    while (!player.isReady) await settleLines()
    device.line.setUp(true)
    device.focus(null)
    device.aheadMs += 60_000
    if (!device.isRunning) await restart(player)
    while (device.view.merging) await settleLines()
    // One that could not forget the group it left hears of it now.
    await device.run('sync.now', {})
    if (isShutOut(device.view.state)) await device.run('sync.forget', {})
    if (!device.view.inGroup) await enterAnew(player)
    await save(player)
  }
  await (runsByItself(seed) ? leaveAlone() : syncAll(devices, 4))
  // The minute may end in the middle of a round.
  while (devices.some(({ view }) => view.state === 'syncing')) await settleLines(1)

  /** It gave way, and lies in a backup, or what was written over it does. */
  const isKept = (edit: Edit): boolean => {
    const { place, word, yields, device } = edit
    return (
      yields &&
      (!word ||
        isBackedUp(devices[device]!, word) ||
        // A later word of another device had taken its place there before.
        ledger.edits.some(
          (other) =>
            other.place === place &&
            other.device !== device &&
            other.word &&
            !ledger.isWrittenOver(edit, other.word) &&
            isBackedUp(devices[device]!, other.word),
        ) ||
        ledger.edits
          .slice(ledger.edits.indexOf(edit) + 1)
          .some((next) => next.place === place && next.over === word && isKept(next)))
    )
  }
  const told = `seed ${seed}\n${story.join('\n')}\n`
  // A deletion that is forgotten with the server's records may have been in part.
  const isWhole = (id: string) => !forgets || !deleted.has(id)
  const holdings = devices.map((device) => holdingOf(device, isWhole))
  for (const { all } of holdings) expect(all, told).toEqual(holdings[0]!.all)
  expect(
    holdings[0]!.doubled.filter((item) => !passedForNew.has(item)),
    told,
  ).toEqual([])
  expect(
    devices.map(({ view }) => [view.state, view.pending]),
    told,
  ).toEqual(devices.map(() => ['idle', 0]))
  expect(
    ledger.losses(
      holdings[0]!.words,
      (edit) =>
        deleted.has(edit.place.split(' ')[0]!) || (forgets && (!edit.word || ledger.isRemoved(edit))) || isKept(edit),
    ),
    told,
  ).toEqual([])

  // At rest, and after a start, nothing more is written anywhere. What the database once refused may still be dropped from the settings.
  const { head } = group
  for (const device of devices) device.writes.length = 0
  for (const player of players) await restart(player, { writes: false })
  expect(
    [group.head, devices.flatMap(({ writes }) => writes.filter((what) => !['database', 'settings'].includes(what)))],
    told,
  ).toEqual([head, []])

  const { keys, credentials } = devices[0]
  players.forEach(noteNode)
  const states = [...group.records].flatMap(([rid, versions]) =>
    versions.map(({ ct }) => keys.decryptRecord(rid, ct).s),
  )
  const usurped = states
    .flatMap(writtenIn)
    // Of what gives way nobody is said to have written it.
    .filter(([, stamp]) => !stamp.startsWith('0'.repeat(12)))
    .filter(([word, stamp]) => {
      const writer = nodes.get(stamp.slice(16))
      return writer !== undefined && ledger.authors.get(word as string)?.has(writer) === false
    })
    .filter(([word]) => !ledger.edits.some((edit) => edit.word === word && ledger.isOfRemovedTask(edit.place)))
  expect(
    usurped.map(([word, stamp]) => `${String(word)} by ${nodes.get(stamp.slice(16))}`),
    told,
  ).toEqual([])

  const secrets = ['word·', credentials!.key, bookId(1), DAYS[0]]
  const logged = devices.flatMap(({ logged }) => logged)
  expect(
    secrets.filter((secret) => heard.some((text) => text.includes(secret))),
    told,
  ).toEqual([])
  expect(
    logged.filter((line) => /word·|TypeError|RangeError/.test(line) || line.includes(credentials!.key)),
    told,
  ).toEqual([])
}

const metaOf = ({ database }: TestDevice) =>
  JSON.parse(database.meta ?? 'null') as { nodeId: string; imported: boolean } | null

const isBackedUp = ({ backups }: TestDevice, word: string) => {
  const [name, amount] = word.split(' for ')
  // Others' words may stand in the same text.
  const isWritten = new RegExp(`${name}(?!\\d)`)
  const isIn = (text: string) =>
    (isWritten.test(text) && (!amount || text.includes(`"${amount}"`))) ||
    new RegExp(`[[,]${word.replace('word·', '')}[,\\]]`).test(text)
  return backups.some((files) => [...files.values()].some(isIn))
}

/** What somebody wrote. A text that several have written in is what their edits give, which lie beside it. */
function writtenIn({ f, c }: RecordState): Field[] {
  const isJoined = (path: string, stamp: string) =>
    ['=', '@'].some((given) => c[BESIDE]?.[path]?.f[given]?.[1] === stamp)
  const own = (fields: Fields, path = '') =>
    Object.entries(fields).flatMap(([name, field]) => (isJoined(path + name, field[1]) ? [] : [field]))
  const items = Array.from(itemsOf({ f, c }), ([coll, id, item]) =>
    coll === BESIDE
      ? Object.values(item.f).map(([edit, stamp]): Field => [Array.isArray(edit) ? edit[1] : edit, stamp])
      : own(item.f, `${coll}/${id}/`),
  )
  return [own(f), ...items].flat()
}

/** All that is on a device's disk and should be the same on every other. */
function holdingOf({ files }: TestDevice, isWhole: (id: string) => boolean = () => true) {
  const books = parseLibraryText(files.get('library')!)
    .books.filter(({ id }) => isWhole(id))
    .toSorted((one, other) => one.id.localeCompare(other.id))
  const planners = books.map(({ id }) => (files.has(id) ? parseBookText(files.get(id)!) : emptyPlannerData()))
  const shared = JSON.parse(files.get('shared') ?? '{}') as Record<string, string>
  const words = new Map([
    ...planners.flatMap((data, at) => [...wordsOf(books[at]!.id, data)]),
    ...books.map(({ id, name }) => [`${id} name`, name] as const),
    ...Object.entries(shared).map(([name, word]) => [`shared ${name}`, word] as const),
  ])
  // A week in which nothing is left may stay in the file as an empty one.
  const written = planners.map((data) => ({
    ...data,
    weeks: Object.entries(data.weeks).filter(([, { goal, review }]) => goal || review),
  }))
  return {
    words,
    doubled: planners.flatMap(doubledIn),
    all: JSON.parse(canonicalJson({ books, written, shared })) as unknown,
  }
}
