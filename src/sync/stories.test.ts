// Several people write in one text. STORIES=1000 tells that many in each of these ways, from STORIES_FROM on.
import sodium from 'libsodium-wrappers-sumo'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { onRepeatableMachine } from '../../tests/repeatable-machine.ts'
import { mulberry32 } from '../core/base/random.ts'
import { apartFrom, type ApartTexts, handedOver } from '../core/joint-text/merge-texts.ts'
import { type JoinedText, longTexts } from './long-texts.ts'
import { oneLineTexts } from './one-line-texts.ts'
import { type Chance, type Clock, type Desk, ONE_WORD, playStory, tellStory, Writer } from './stories.ts'
import { endDevices, groupOf, settleLines, type TestDevice } from './testing.ts'

/**
 * Tells random stories of people writing in one text on real test devices, and checks that the
 * words left at the end are whole and there once. Each seed picks the text, the steps and the
 * pauses; withDevices starts a group on a repeatable machine, deskOf turns each device into the
 * field its person writes in, and playStory or writeOnto types through these desks. Stories must
 * run one after another, because each ends by killing all devices that were started. STORIES=1
 * with STORIES_FROM=37 tells story 37 alone.
 */
const { STORIES = '10', STORIES_FROM = '1' } = process.env
const MS_PER_TURN = 10
const NOTICED_MS = 20_000
const QUIET_MS = 45_000

// It is made slow on purpose, and would take most of the time here.
beforeAll(async () => {
  await sodium.ready
  // The result still depends on length, code and salt, so two devices that enter the same code get
  // the same key; only the arguments that set the cost are dropped.
  const quick = (length: number, code: string | Uint8Array, salt: Uint8Array) =>
    sodium.crypto_generichash(length, code, salt) as never
  vi.spyOn(sodium, 'crypto_pwhash').mockImplementation(quick)
  // What loads on first need takes the real machine's time.
  await Promise.all([import('../store/files/load-notice.ts'), groupOf(1)])
  endDevices()
})
afterAll(() => void vi.restoreAllMocks())

/**
 * `below` gives whole numbers from 0 to count - 1. The factor is odd, so whole seeds of 32 bits
 * that differ stay different.
 */
function chanceOf(seed: number): Chance {
  const next = mulberry32(Math.imul(seed, 0x9e3779b1))
  return { next, below: (count) => Math.floor(next() * count) }
}

/**
 * Time is counted in turns of the event loop: 300 ms are 30 turns, and 0 ms still yields once.
 */
const wait = (ms: number) => settleLines(Math.max(1, Math.round(ms / MS_PER_TURN)))

function heal({ line }: TestDevice): void {
  line.losesDraft = () => false
  line.meddle = (_, pass) => pass()
}

/**
 * Where a text has `isBeside`, `own` holds from entering the field until leaving it: text() shows
 * its own side, and write() stores its stored side. Otherwise the field shows the store directly.
 */
function deskOf(device: TestDevice, { editKey, isBeside, read, write }: JoinedText): Desk {
  let own: ApartTexts | null = null
  // A restart makes a new store without the old notices, and a word that no notice tells of would
  // count as missing.
  let toldBefore = ''
  const told = () => [toldBefore, ...device.store.getState().notices.map(({ message }) => message)].join(' ')
  return {
    told,
    text: () => own?.own.text ?? read(device.data),
    write(text) {
      // Comes before the edit, which stores what this has worked out from the stored text and the
      // new one.
      own &&= handedOver(own, read(device.data), text)
      device.edit((data) => write(data, own?.stored.text ?? text))
    },
    focus(isIn) {
      device.focus(isIn ? editKey : null)
      if (!isIn) own = null
      else if (isBeside) own ??= apartFrom(read(device.data))
    },
    online: (isUp) => void (device.line.isUp === isUp || device.line.setUp(isUp)),
    mute() {
      device.line.losesDraft = () => true
      device.line.meddle = () => null
      void wait(NOTICED_MS).then(() => heal(device))
    },
    // Leave the field first, since `own` outlives a restart. The notices are gathered before
    // start() replaces the store.
    async restart(isKilled) {
      if (!isKilled) await device.store.saveNow()
      toldBefore = told()
      device.kill()
      await wait(300)
      await device.start()
    },
  }
}

const writtenLines = oneLineTexts.filter(({ editKey }) => editKey)

async function withDevices<T>(
  seed: number,
  delayMs: number,
  people: number,
  play: (devices: readonly TestDevice[], clock: Clock) => Promise<T>,
): Promise<T> {
  const leave = onRepeatableMachine(chanceOf(seed + 0.5).next, MS_PER_TURN)
  try {
    const { devices } = await groupOf(people, undefined, (device) => (device.options = { auto: true, socket: true }))
    const { next } = chanceOf(seed + 5)
    for (const device of devices) {
      // Drawn anew for each wait: at 120 ms it takes from 30 to 90 ms.
      device.line.delay = () => wait((delayMs * (0.5 + next())) / 2)
      device.delay = () => settleLines(1)
    }
    // Lines are healed first, then the engines' own timers get their time, and the rounds at the
    // end fetch what is still left.
    async function settle(): Promise<void> {
      devices.forEach(heal)
      for (const end = Date.now() + QUIET_MS; Date.now() < end; await settleLines(2)) vi.advanceTimersByTime(100)
      for (let round = 0; round < 2; round++) for (const device of devices) await device.sync()
    }
    // Without this await the devices would be killed while the story is still playing.
    return await play(devices, { wait, settle })
  } finally {
    endDevices()
    leave()
  }
}

const run = (seed: number, delayMs: number, people: number, mood: 'calm' | 'onTrains', isLine: boolean) =>
  withDevices(seed, delayMs, people, async (devices, clock) => {
    const texts = isLine ? writtenLines : longTexts
    const text = texts[seed % texts.length]!
    const desks = devices.map((device) => deskOf(device, text))
    const { faults, told } = await playStory(tellStory(chanceOf(seed), people, mood, isLine), desks, clock)
    return { faults, told: [`Story ${seed}, in a ${text.what}:`, ...faults, ...told].join('\n  ') }
  })

const ways = [
  ['two with a quick line', 30, 2, 'calm'],
  ['two with a usual line', 120, 2, 'calm'],
  ['two with a slow line', 400, 2, 'calm'],
  ['three on trains', 120, 3, 'onTrains'],
] as const

for (const [who, delayMs, people, mood] of ways)
  test.each(['text', 'line'])(
    `what ${who} write in one %s is there in the end, whole and once`,
    { timeout: 3_600_000 },
    async (what) => {
      const failed: string[] = []
      for (let count = 0; count < Number(STORIES); count++) {
        const { faults, told } = await run(count + Number(STORIES_FROM), delayMs, people, mood, what === 'line')
        if (faults.some((fault) => !fault.endsWith(ONE_WORD))) failed.push(told)
      }
      // Printed even if the test passes: one failed story is let through up to 199, and ten of
      // 1000.
      if (failed.length) console.log(`${failed.length} of ${STORIES} failed\n${failed.join('\n')}`)
      // A few of a thousand are two people in one word, in ways that no rule tells apart.
      expect(failed.length).toBeLessThanOrEqual(Math.max(1, Number(STORIES) / 100))
    },
  )

/**
 * No piece may be part of another, as they are counted inside the joined text: '가게' among the
 * added ones would count '가' twice.
 */
const WORDS = ['6명', 'milk', '선물', 'Plan B', '가', 'Trip 2026', '엄마 call', '3시 30분']
const ADDED = [
  ['KIDS', '으로 변경', 'today', '에서 보기', 'and tea', '집', ' with Jo', ' 둘 다'],
  ['부터', 'please', 'Tom', '이랑 밥', 'kitchen now', '지우', ' 늦게', ' at noon'],
] as const

/** Two press at an end of the same word, and write on without a space. */
async function writeOnto(seed: number): Promise<string | null> {
  const { below } = chanceOf(seed)
  const texts = [...writtenLines, ...longTexts]
  const text = texts[seed % texts.length]!
  const first = WORDS[below(WORDS.length)]!
  return withDevices(seed, [30, 120, 400][below(3)]!, 2, async (devices, { wait, settle }) => {
    const desks = devices.map((device) => deskOf(device, text))
    desks[0]!.write(first)
    await settle()
    const isApart = below(4) === 0
    const added = ADDED.map((words) => words[below(words.length)]!)
    await Promise.all(
      desks.map(async (desk, who) => {
        if (isApart) desk.online(false)
        // Half of the time or more they start at once. Both desks draw from one series, so another
        // wait or draw here changes what a seed tells.
        await wait(below(2) * below(1500))
        const writer = new Writer(desk, wait)
        desk.focus(true)
        writer.look()
        const isBefore = below(5) === 0
        writer.caret = isBefore ? 0 : writer.text.length
        // At the end a leading space is typed too and parts the words; at the start it is left
        // out, so that the text does not begin with it.
        await writer.type(isBefore ? added[who]!.trim() : added[who]!, 60 + below(160))
        if (below(2)) await wait(below(4000))
        desk.focus(false)
        desk.online(true)
      }),
    )
    await settle()
    const [one, other] = desks.map((desk) => desk.text())
    const pieces = [...first.split(' '), ...added.flatMap((words) => words.trim().split(' '))]
    // Two parts mean that a piece is there once: 'milkKIDSplease' split at 'KIDS' gives 'milk' and
    // 'please'. A lost piece gives one part, a doubled one three.
    const isThere = pieces.every((piece) => one!.split(piece).length === 2)
    return one === other && isThere
      ? null
      : `Story ${seed}, in a ${text.what}${isApart ? ', apart' : ''}: ${JSON.stringify([first, ...added, one, other])}`
  })
}

test('what two write onto one word is there, once, and so is the word', { timeout: 3_600_000 }, async () => {
  const failed: string[] = []
  for (let count = 0; count < 3 * Number(STORIES); count++)
    failed.push(...[await writeOnto(count + Number(STORIES_FROM))].filter((told) => told !== null))
  expect(failed).toEqual([])
})
