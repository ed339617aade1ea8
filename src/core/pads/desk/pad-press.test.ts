/*
 * Plays presses on a pad against `PadPointerMachine` and compares what its owner was told, word by
 * word and in order. `press` replaces real timers with a map that it runs by the times written in
 * the steps, so no test waits. The second table skips the machine and asks `classifyPadPress`
 * directly about single facts.
 */
import { expect, test } from 'vitest'
import { classifyPadPress, PadPointerMachine, type PressFacts } from './pad-press.ts'

interface Pad {
  selected?: boolean
  writing?: boolean
  otherWriting?: boolean
  refusesPeel?: boolean
}

/** Steps such as "200 move 17": at that time the finger is so far from where it landed. Answers what the owner was told. */
function press(pad: Pad, steps: string): string {
  const told: string[] = []
  const tell = (word: string) => () => void told.push(word)
  const timers = new Map<() => void, number>()
  const machine = new PadPointerMachine(
    {
      target: 'deskPad',
      selected: () => !!pad.selected,
      writing: () => !!pad.writing,
      otherWriting: () => !!pad.otherWriting,
      // `push` returns the new length, so a granted peel is noted and answers true in one
      // expression. A refused one notes nothing and answers false.
      peel: () => !pad.refusesPeel && told.push('peel') > 0,
      tap: (result) => void told.push(result),
      pass: tell('pass'),
      menu: tell('menu'),
      lift: tell('lift'),
      carry: tell('carry'),
      drop: tell('drop'),
      settle: tell('settle'),
      cancel: tell('cancel'),
    },
    { x: 0, y: 0, t: 0 },
    (run, delayMs) => {
      // The press lands at time 0, so a delay can be compared directly with the time of a step.
      timers.set(run, delayMs)
      return () => void timers.delete(run)
    },
  )
  for (const step of steps.split(', ')) {
    const [time, event, x = 0] = step.split(' ')
    // Timers that are due run before the event of the step, earliest first. The loop walks a copy,
    // as a callback may set or clear timers, and `delete` answers false for one that was cleared
    // meanwhile, which is then skipped.
    for (const [run, due] of [...timers].sort((a, b) => a[1] - b[1]))
      if (due <= Number(time) && timers.delete(run)) run()
    machine[event as 'move' | 'up' | 'cancel']({ x: Number(x), y: 0, t: Number(time) })
  }
  // A press that has ended must leave no timer behind to fire later.
  expect(timers.size).toBe(0)
  return told.join(' ')
}

// Each row gives a title, the state of the pad, the steps and the words expected. "300 up" first
// runs what is due by 300, which peels the pad, and then the release writes and settles; at 100
// nothing is peeled yet, so only `write` is told.
test.each<[string, Pad, string, string]>([
  ['a tap writes', {}, '100 up', 'write'],
  ['a slow tap writes and settles', {}, '300 up', 'peel write settle'],
  [
    'a hold opens the menu, and a pull then carries',
    {},
    '480 move 16, 500 move 17, 600 up 40',
    'peel menu lift carry drop',
  ],
  ['a quick swipe is left to the page', {}, '200 move 17, 900 up 40', 'pass'],
  ['a quick swipe moves a selected pad', { selected: true }, '200 move 17, 900 cancel', 'carry cancel'],
  ['a pad being written on has no menu', { writing: true }, '900 up', 'caret'],
  ['a tap ends other writing first', { otherWriting: true }, '100 up', 'endOnly'],
  ['a refused peel ends the press', { refusesPeel: true }, '900 up', 'pass'],
  ['a cancelled peel settles', {}, '300 cancel', 'peel settle pass'],
])('%s', (_, pad, steps, told) => expect(press(pad, steps)).toBe(told))

// Each row overrides a resting iOS press on a pad. The same pencil movement of 11 is a scribble
// there but writes on Android.
test.each<[Partial<PressFacts>, string]>([
  [{ fingers: 2 }, 'pass'],
  [{ sincePencilMs: 299 }, 'ignored'],
  [{ pencil: true, moved: 11 }, 'scribble'],
  [{ pencil: true, moved: 11, platform: 'android' }, 'write'],
  [{ target: 'sticker' }, 'select'],
])('a press with %j means %s', (facts, result) => {
  expect(classifyPadPress({ platform: 'ios', target: 'pad', moved: 0, heldMs: 0, ...facts }).result).toBe(result)
})
