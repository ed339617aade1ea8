/*
 * Checks that a bus keeps delivering in order through failures and changes, that one true answer
 * takes a gesture, and where hours divide.
 */
import { expect, test, vi } from 'vitest'
import { createEventBus, crossesHour, isTaken } from './events.ts'

test('every listener hears an event, whoever fails, leaves or comes meanwhile', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const bus = createEventBus<string, string>()
  const heard: string[] = []
  const stop = bus.on((event) => {
    // An emit walks a copy of the listeners, so the one added here first hears 'b'.
    stop()
    bus.on((late) => `late ${late}`)
    heard.push(event)
    return 'first'
  })
  bus.on(() => {
    throw new Error('broken')
  })
  bus.on(() => 'last')
  expect(bus.emit('a')).toEqual(['first', 'last'])
  expect(bus.emit('b')).toEqual(['last', 'late b'])
  expect(heard).toEqual(['a'])
  // Once for each emit: a listener that throws stays on the bus.
  expect(log).toHaveBeenCalledTimes(2)
  log.mockRestore()
})

test('one listener is enough to take a gesture over', () => {
  const bus = createEventBus<string, boolean>()
  expect(isTaken(bus, 'peel')).toBe(false)
  bus.on(() => false)
  bus.on(() => true)
  expect(isTaken(bus, 'peel')).toBe(true)
})

// Cells 5 and 6 fall in hours 0 and 1, 6 and 11 both in 1.
test('an hour has six cells', () => expect([crossesHour(5, 6), crossesHour(6, 11)]).toEqual([true, false]))
