/*
 * Puts the caret in a field, opens a menu and selects a note, then steps back until nothing is
 * left and checks that each step undoes just one of them.
 */
import { expect, test } from 'vitest'
import type { DayKey } from '../../core/records/types.ts'
import { selectedNote, selectNote } from '../state/selected-note.ts'
import { backStep, isBackBlocked } from './back-step.ts'

test('back leaves the field, then closes the menu, then clears the selection, and only then navigates', () => {
  const field = document.body.appendChild(document.createElement('input'))
  const menu = document.body.appendChild(Object.assign(document.createElement('div'), { role: 'menu' }))
  // The menu step only sends Escape to the window, so something has to close the menu in answer.
  addEventListener('keydown', ({ key }) => key === 'Escape' && menu.remove(), { once: true })
  selectNote({ day: '2026-03-05' as DayKey, id: 'note' })
  field.focus()

  // The step stands first in the array and is therefore taken before the state is read.
  const afterStep = () => [backStep(), document.activeElement === field, menu.isConnected, selectedNote() !== null]
  expect(afterStep()).toEqual([true, false, true, true])
  expect(afterStep()).toEqual([true, false, false, true])
  expect(isBackBlocked()).toBe(true)
  expect(afterStep()).toEqual([true, false, false, false])
  expect([backStep(), isBackBlocked()]).toEqual([false, false])
  field.remove()
})
