import { expect, test } from 'vitest'
import { createWire, type Message } from './wire.ts'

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
})

test('a file among the arguments arrives as its text', async () => {
  const wire = createWire()
  const call = { way: 'call', id: 1, name: 'storage.writeBook' } as const
  const frame = wire.encodeFile({ ...call, value: ['ID', new Blob([long])] })
  expect(wire.decode(await frame.text())).toEqual({ ...call, value: ['ID', long] })
})

test('the script before the page carries the wire in its source', () => {
  const again: typeof createWire = new Function(`return ${createWire}`)()
  expect(again().decode(createWire().encode(messages[1]![1]))).toEqual(messages[1]![1])
})
