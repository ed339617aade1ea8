import { beforeEach, expect, test } from 'vitest'
import { createBrowserBridge } from './browser.ts'

const id = '0f8fad5b-d9cb-469f-a165-70867728950e'
const oldKey = `quillmoor:undo/${id.toUpperCase()}.json`
const journal = () => createBrowserBridge().undoJournal!

beforeEach(() => journal().remove(id))

test('recent page work outlasts a sudden end, which takes what the local storage was given last', async () => {
  await journal().write(id, 'cleared')
  localStorage.clear()
  expect(await journal().read(id)).toBe('cleared')
})

test('recent page work of an earlier version is still there, until newer work or none takes its place', async () => {
  localStorage.setItem(oldKey, 'earlier')
  expect(await journal().read(id)).toBe('earlier')
  await journal().write(id, 'newer')
  expect([await journal().read(id), localStorage.getItem(oldKey)]).toEqual(['newer', null])

  localStorage.setItem(oldKey, 'earlier')
  await journal().remove(id)
  expect(await journal().read(id)).toBe(null)
})
