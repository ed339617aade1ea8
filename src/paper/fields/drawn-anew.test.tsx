// The settings' window may change what the planner looks like while somebody writes in it, and a tablet that is turned begins its page anew.
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { setCurrentHandFont } from '../../core/lettering/current-font.ts'
import type { PageKind } from '../../core/records/types.ts'
import { setWeekStart } from '../../store/device/week-start.ts'
import { addTaskEditKey, commentEditKey, linkEditKey, taskEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { partsLoaded } from '../../ui/first-need.tsx'
import { beginEdit, endEdit } from '../../ui/state/editing.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'

let root: Root
beforeEach(() => {
  const { entry, data } = samplePlanner('ko')
  plannerStore.useMemoryBook(entry, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
// Handwriting and start of the week outlive the page, so they are set back for the next test.
afterEach(() => {
  endEdit()
  root.unmount()
  setCurrentHandFont('classic')
  setWeekStart('monday')
})

const task = () => taskEditKey(sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id)
/**
 * The same `key` updates the page that stands there; another one makes React drop it and build a
 * new one. `flushSync` has it in the document before the next step.
 */
const show = (kind: PageKind, key: string) =>
  flushSync(() => root.render(<PageFace key={key} kind={kind} day={sampleDay} week={sampleDay} front={null} />))
/**
 * The first two leave the page mounted and change what it reads; the last replaces it.
 */
const changes: Readonly<Record<string, (kind: PageKind) => void>> = {
  'another handwriting': () => setCurrentHandFont('pen'),
  'weeks from Sunday': () => setWeekStart('sunday'),
  'a tablet that is turned': (kind) => show(kind, 'turned'),
}
/**
 * The arrow puts the caret between the two letters, so the x gives qxz. A caret that fell to the
 * end would give qzx, one at the start xqz.
 */
const inTheMiddle = ['qz{ArrowLeft}', 'qxz'] as const
/**
 * The link is typed without the arrow, so there the x belongs at the end.
 */
const fields: [name: string, kind: PageKind, key: () => string, typed: string, written: string][] = [
  ['a task', 'daily', task, ...inTheMiddle],
  ['a comment', 'daily', () => commentEditKey(sampleDay), ...inTheMiddle],
  ['a link', 'daily', () => linkEditKey(sampleDay, 0), 'qz', 'qzx'],
  ['a task for a day of the month', 'monthly', () => addTaskEditKey(sampleDay.slice(0, 7), sampleDay), ...inTheMiddle],
  ['a task of the week', 'weekly', task, ...inTheMiddle],
]
for (const [name, kind, key, typed, written] of fields)
  for (const [change, make] of Object.entries(changes))
    test(`whoever writes ${name} goes on at the same place with ${change}`, async () => {
      show(kind, 'begun')
      // The weekly and monthly faces are imported when needed; until they are there, no field can
      // take the edit.
      await partsLoaded()
      flushSync(() => beginEdit(key()))
      await userEvent.keyboard(typed)
      flushSync(() => make(kind))
      await userEvent.keyboard('x')
      flushSync(endEdit)
      // Looks through the whole planner as text, so one check serves every kind of field, wherever
      // its words are kept.
      await expect.poll(() => JSON.stringify(plannerStore.getState().data)).toContain(written)
    })
