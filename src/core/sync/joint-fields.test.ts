/*
 * Lets several simulated devices edit one text or line, pass their states around, and expects them
 * to end up with the same words. A write becomes a delta, gets its logs from shareEdit and goes
 * into the device's own state; a get merges a copy of another device's state and shows the result.
 * All devices draw on one running time, so a later write has a later time whoever makes it. The
 * last test needs no device and calls dropWithoutLogs on bare drafts.
 */
import { expect, test } from 'vitest'
import { mulberry32 } from '../base/random.ts'
import { DEFAULT_STAMP, Hlc, makeStamp, stampForAll } from './clock.ts'
import { liftDelta } from './deltas.ts'
import { diffFlat } from './diff.ts'
import { dropWithoutLogs, type KnownText, mergeJoining, shareEdit } from './joint-fields.ts'
import { type ParsedKey, parseKey } from './keys.ts'
import type { FlatValue } from './schema.ts'
import { BESIDE, emptyState, type Fields, mergeInto, type RecordState, validateState } from './state.ts'

const ID = '0B0E7C1A-0000-4000-8000-00000000A11C'
const [PAD, EVENT] = ['pad', 'mev'].map((ns) => parseKey(`e/${ID}/${ns}-2026-03`)!) as [ParsedKey, ParsedKey]
const flatOf = (text: string | null): FlatValue => ({
  s: {},
  c: { i: text === null ? [] : [{ id: ID, f: { text } }] },
})
const sent = (state: RecordState) => validateState(JSON.parse(JSON.stringify(state)))

let time = 1e12
class Device {
  readonly state = emptyState()
  readonly #clock: Hlc
  /**
   * The base of the next edit. It may lag behind the state, as when a test merges into that
   * directly.
   */
  #shown: FlatValue = flatOf(null)
  #known: KnownText[] = []
  readonly #name: string
  /** An earlier version of the program knows no logs. */
  readonly #isEarlier: boolean
  readonly #key: ParsedKey

  /**
   * The name has to be one hex digit: repeated 8 times it is the run, and the edits of a line
   * count only under names of 24 hex digits, 16 of time and 8 of run.
   */
  constructor(name: string, isEarlier = false, key = PAD) {
    this.#key = key
    this.#name = name
    this.#isEarlier = isEarlier
    this.#clock = new Hlc(name.repeat(16), null, () => ++time)
  }
  get text(): unknown {
    const pad = this.state.c.i?.[ID]
    return pad && pad.a > (pad.d ?? '') ? (pad.f.text?.[0] ?? '') : null
  }
  write(text: string | null): void {
    const next = flatOf(text)
    const delta = diffFlat('ext', this.#shown, next, this.#clock, { state: this.state })
    liftDelta(delta, this.state, this.#clock.node)
    // Has to come before the merge: shareEdit compares with the state as it was, and writes logs
    // and joined text into the delta itself.
    if (!this.#isEarlier)
      this.#known.push(
        ...shareEdit(this.#key, this.state, delta, {
          base: this.#shown,
          known: this.#known,
          run: this.#name.repeat(8),
        }),
      )
    mergeInto(this.state, delta)
    this.#shown = next
  }
  get(other: Device): void {
    const merge = this.#isEarlier
      ? mergeInto
      : (state: RecordState, theirs: RecordState) => mergeJoining(this.#key, state, theirs)
    merge(this.state, sent(other.state))
    this.#shown = flatOf(this.text as string | null)
  }
}

test.each([
  ['text', PAD],
  ['line', EVENT],
])('in turns with an earlier version of the program, which knows no joint %s, nothing is lost', (_, key) => {
  // A failure names the seed. Put in here, it repeats the same choices, but all rounds draw from
  // one sequence, so the earlier rounds have to run, too.
  const seed = Date.now() % 1e9
  const random = mulberry32(seed)
  const below = (count: number) => Math.floor(random() * count)
  for (let round = 0; round < 100; round++) {
    const devices = [new Device('a', false, key), new Device('b', true, key), new Device('c', false, key)] as const
    for (let turn = 0; turn < 12; turn++) {
      const writer = devices[below(3)]!
      for (let edits = 1 + below(3); edits > 0; edits--) {
        const text = String(writer.text ?? '')
        const from = below(text.length + 1)
        // Puts in one piece and takes out up to three characters: 'one two' with from 3, a line
        // break and 2 taken out becomes 'one', the break, 'wo'.
        writer.write(text.slice(0, from) + ['', 'one', ' two', '\n', '가'][below(5)] + text.slice(from + below(4)))
        // Now and then one of them has to wait.
        if (below(2)) devices[below(3)]!.get(writer)
      }
      const { text } = writer
      // All are level again before the next turn, so nobody writes apart and the writer's text is
      // exactly what must come out.
      for (const one of devices) for (const other of devices) if (one !== other) other.get(one)
      for (const device of devices) expect(device.text, `seed ${seed}, round ${round}`).toBe(text)
    }
  }
})

test('a text that is deleted takes its logs along; who goes on writing in it keeps what it says there, once', () => {
  const [one, other, third] = [new Device('a'), new Device('b'), new Device('c')]
  one.write('milk')
  one.write('milk and eggs')
  for (const device of [other, third]) device.get(one)
  one.write(null)
  expect(JSON.stringify(one.state.c[BESIDE])).not.toContain('milk')
  for (const [device, words] of [
    [other, 'milk and eggs, bread'],
    [third, 'two milk and eggs'],
  ] as const) {
    // Not get, which would show the deletion: the device still shows 'milk and eggs' when it
    // writes. Both begin anew from that under a stamp made from the removal, so those words are
    // the same letters on both.
    mergeJoining(PAD, device.state, sent(one.state))
    device.write(words)
  }
  for (const device of [other, third, one])
    for (const from of [one, other, third]) if (from !== device) device.get(from)
  expect([one, other, third].map(({ text }) => text)).toEqual(Array(3).fill('two milk and eggs, bread'))
})

test('what several devices write by themselves, such as the note of a task that they carry on, stands there once', () => {
  const devices = [new Device('a'), new Device('b')] as const
  // A whole text put where none was is logged under a name from its hash, so both devices hold one
  // and the same log.
  for (const device of devices) device.write('bring the red folder')
  devices[0].write('bring the red folder today')
  devices[1].get(devices[0])
  devices[0].get(devices[1])
  expect(devices.map(({ text }) => text)).toEqual(Array(2).fill('bring the red folder today'))
})

test('letters that arrive before the text that they make do not give way to what a device had when it came into the group', () => {
  const [writer, other, newcomer] = [new Device('a'), new Device('b'), new Device('c')]
  for (const [at, device] of [writer, other, newcomer].entries()) {
    // Gives 0, 0 and 9: the newcomer's 'rain' is later than that of the other two.
    const had = makeStamp(0, Math.floor(at / 2) * 9, 'd'.repeat(16))
    mergeInto(device.state, { ...emptyState(), c: { i: { [ID]: { a: had, f: { text: ['rain', had] } } } } })
    // Brings nothing new, but makes 'rain' the base of the next write.
    device.get(device)
  }
  writer.write('rain, sun')
  // Only the logs arrive. The joined text must take its stamp from them, as the older one of
  // 'rain' here is earlier than the newcomer's.
  mergeJoining(PAD, other.state, sent({ ...emptyState(), c: { [BESIDE]: writer.state.c[BESIDE]! } }))
  newcomer.get(other)
  expect([other, newcomer].map(({ text }) => text)).toEqual(['rain, sun', 'rain, sun'])
})

test.each([PAD, EVENT])(
  'a draft with a text of several waits for its record where nothing lies beside that yet',
  (key) => {
    const textOf = (stamp: string) => ({ text: ['rice and kimchi', stampForAll(stamp)] }) as const
    const draftOf = (f: Fields): RecordState => ({ ...emptyState(), c: { i: { [ID]: { a: '', f } } } })
    // With an empty record only the stamp decides: the first draft loses its text, the second
    // keeps it.
    const drafts = [makeStamp(1e12, 0, 'a'.repeat(16)), DEFAULT_STAMP].map((stamp) => draftOf(textOf(stamp)))
    for (const draft of drafts) dropWithoutLogs(key, emptyState(), draft)
    // What the planner has written by itself is nobody's, too.
    expect(drafts).toEqual([draftOf({}), draftOf(textOf(DEFAULT_STAMP))])
  },
)
