/*
 * Sends messages through the wires of both ends and compares what comes out with what went in.
 * Frames of sliced text pass through a Buffer first, because half a surrogate pair would not
 * survive UTF-8. The tests on pieces also add up frame lengths, since a wire that resent
 * everything would still deliver the right text.
 */
import { expect, test } from 'vitest'
import { createWire, type Message } from './wire.ts'

/**
 * 27 characters 400 times make 10,800, above the 4096 from which a text travels behind the JSON.
 * Its line breaks check that a frame is split at the first one only.
 */
const long = '가나다 "quoted" \n second line\n'.repeat(400)
const messages: [name: string, message: Message][] = [
  ['a small call', { way: 'call', id: 1, name: 'shared.get', value: [] }],
  ['a planner among the arguments', { way: 'call', id: 2, name: 'storage.writeBook', value: ['ID', long] }],
  ['a planner in a record', { way: 'answer', id: 2, value: { status: 'ok', text: long } }],
  ['a long text alone', { way: 'answer', id: 3, value: long }],
  ['an empty answer', { way: 'answer', id: 4 }],
  ['bytes inside records', { way: 'answer', id: 5, value: [{ name: 'a', bytes: Uint8Array.of(0, 127, 255) }] }],
  ['two long texts', { way: 'push', name: 'bus.on', value: [long, `${long}!`] }],
]

test.each(messages)('%s arrives as it was sent', (_, message) => {
  const wire = createWire()
  const frame = wire.encode(message)
  expect(wire.decode(frame)).toEqual(message)
  const slices = createWire().encodeSliced(message)
  expect(slices.map((slice) => wire.decode(Buffer.from(slice).toString())).at(-1)).toEqual(message)
})

test('no frame to a page is long, whatever the planner', () => {
  const [host, page] = [createWire(), createWire()]
  // The x puts the first half of each camera at an odd index, so a cut after 32,768 units would
  // fall inside a letter; that slice takes one unit more.
  for (const text of [`x${'📷'.repeat(100_000)}`, long.repeat(40)]) {
    const answer = { way: 'answer', id: 1, value: { status: 'ok', text } } as const
    const frames = host.encodeSliced(answer)
    expect(Math.max(...frames.map(({ length }) => length))).toBeLessThan(40_000)
    expect(frames.map((frame) => page.decode(Buffer.from(frame).toString())).at(-1)).toEqual(answer)
  }
})

test('a text in pieces arrives whole, and only what changed of it travels again', () => {
  const [page, host] = [createWire(), createWire()]
  const send = (pieces: readonly string[]) => {
    const call = { way: 'call', id: 1, name: 'storage.writeBook' } as const
    const frames = Array.from(page.encodeCall({ ...call, value: ['ID', { pieces }] }))
    // What the socket makes of half a letter.
    const heard = frames.map((frame) => host.decode(Buffer.from(frame).toString()))
    expect(heard.at(-1)).toEqual({ ...call, value: ['ID', pieces.join('')] })
    return frames.reduce((length, frame) => length + frame.length, 0)
  }
  const photo = `${'q'.repeat(101)}${'📷'.repeat(50_000)}`
  const months = Array.from({ length: 12 }, (_, month) => `${month}${long}`)
  const whole = send(['{', ...months, ',', photo, photo, '}'])
  expect(send(['{', ...months.with(3, `${long}!`), ',', photo, '}'])).toBeLessThan(whole / 10)
  expect(send(months)).toBeLessThan(whole / 10)
  // The text before this had no photo, and only the pieces of the last text are remembered, so the
  // photo travels in full again.
  expect(send([photo])).toBeGreaterThan(photo.length)

  const notes = Array.from({ length: 1000 }, (_, n) => `${n} ${'메모'.repeat(150)}`)
  expect(send(notes)).toBeGreaterThan(300_000)
  // The other 999 notes are over 200 characters and go as numbers; the new one is short and goes
  // inside the JSON.
  expect(send(notes.with(3, '다른 메모'))).toBeLessThan(10_000)

  // An end that heard none of it must not take the text for whole.
  const call = Array.from(page.encodeCall({ way: 'call', id: 2, value: [{ pieces: [photo] }] }))
  expect(() => createWire().decode(call.at(-1)!)).toThrow()
})

test('the script before the page carries the wire in its source', () => {
  // A function made this way sees only globals, so anything createWire used from its module would
  // fail here.
  const again: typeof createWire = new Function(`return ${createWire}`)()
  expect(again().decode(createWire().encode(messages[1]![1]))).toEqual(messages[1]![1])
})
