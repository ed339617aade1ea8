/*
 * Plays made-up key events to the listeners of `tellPressesFromRepeats` and checks which keydowns
 * end up as presses of their own. The rows are in the order of hearing, so their times may run
 * backwards. The listener changes the event objects themselves, which is why they are kept and
 * read only after the last one was heard.
 */
import { expect, test, vi } from 'vitest'
import { tellPressesFromRepeats } from './page-repeats.ts'

type Told = readonly [as: 'pressed' | 'repeated' | 'lifted', at: number]

// In "heard to lift before its presses", the lift at 12 is later than the press at 0 and stays
// noted. The repeat at 120 finds it and becomes a press, while the lift at 120 is kept for the
// repeat at 240.
test.each<[what: string, told: readonly Told[], presses: readonly number[]]>([
  [
    'pressed again',
    [
      ['pressed', 0],
      ['lifted', 60],
      ['repeated', 900],
      ['lifted', 960],
      ['repeated', 1800],
    ],
    [0, 900, 1800],
  ],
  [
    'held',
    [
      ['pressed', 0],
      ['repeated', 600],
      ['repeated', 640],
      ['lifted', 650],
    ],
    [0],
  ],
  [
    'pressed again after it was held',
    [
      ['pressed', 0],
      ['repeated', 600],
      ['lifted', 650],
      ['repeated', 700],
    ],
    [0, 700],
  ],
  [
    'heard to lift before its presses',
    [
      ['lifted', 12],
      ['pressed', 0],
      ['lifted', 120],
      ['repeated', 120],
      ['repeated', 240],
    ],
    [0, 120, 240],
  ],
  [
    'heard to lift twice before its presses',
    [
      ['lifted', 12],
      ['lifted', 132],
      ['pressed', 0],
      ['repeated', 120],
    ],
    [0, 120],
  ],
  [
    'pressed in another window before',
    [
      ['lifted', 30],
      ['repeated', 200],
    ],
    [200],
  ],
  [
    'told twice for each press',
    [
      ['pressed', 0],
      ['lifted', 60],
      ['repeated', 200],
      ['repeated', 200],
    ],
    [0, 200, 200],
  ],
])('a key that is %s', (_, told, presses) => {
  const listeners = new Map<string, (event: object) => void>()
  vi.stubGlobal('addEventListener', (type: string, listen: (event: object) => void) => listeners.set(type, listen))
  // The stub has to stand before this call, which adds its listeners at once; afterwards the map
  // holds them.
  tellPressesFromRepeats()
  vi.unstubAllGlobals()
  const heard = told.map(([as, timeStamp]) => {
    const type = as === 'lifted' ? 'keyup' : 'keydown'
    const event = { type, code: 'ArrowRight', timeStamp, isTrusted: true, repeat: as === 'repeated' }
    listeners.get(type)!(event)
    return event
  })
  expect(heard.flatMap(({ type, repeat, timeStamp }) => (type === 'keydown' && !repeat ? timeStamp : []))).toEqual(
    presses,
  )
})
