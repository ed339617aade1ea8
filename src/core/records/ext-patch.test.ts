/*
 * Lays a patch over a small bag and checks which records survive, which prototypes the results
 * have, and that an empty patch returns the same object.
 */
import { expect, test } from 'vitest'
import { mergeExtPatch } from './ext-patch.ts'

test('records of a patch lie over those with the same id, and nothing reaches what every object inherits', () => {
  const base = { layout: { weekend: { hide: [6] } }, looks: { pages: { v: 1 } } }
  // `JSON.parse` makes `__proto__` an ordinary own member; in an object literal it would set the
  // prototype instead.
  const patch = JSON.parse('{"layout":{"rules":{"k":"note"},"__proto__":{"bad":{}}},"__proto__":{"x":{"bad":1}}}')
  const merged = mergeExtPatch(base, patch)!
  expect(merged).toEqual({ layout: { weekend: { hide: [6] }, rules: { k: 'note' } }, looks: { pages: { v: 1 } } })
  expect([Object.getPrototypeOf(merged), Object.getPrototypeOf(merged.layout)]).toEqual([
    Object.prototype,
    Object.prototype,
  ])
  expect(mergeExtPatch(base, {})).toBe(base)
})
