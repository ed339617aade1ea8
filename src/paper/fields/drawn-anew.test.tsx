// The settings' window may change what the planner looks like while somebody writes in it.
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { setCurrentHandFont } from '../../core/lettering/current-font.ts'
import type { PageKind } from '../../core/records/types.ts'
import { setWeekStart } from '../../store/device/week-start.ts'
import { commentEditKey, linkEditKey, taskEditKey } from '../../store/edit-keys.ts'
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
afterEach(() => {
  endEdit()
  root.unmount()
  setCurrentHandFont('classic')
  setWeekStart('monday')
})

const task = () => taskEditKey(sampleDay, plannerStore.getState().day(sampleDay).tasks[0]!.id)
const changes = {
  'another handwriting': () => setCurrentHandFont('pen'),
  'weeks from Sunday': () => setWeekStart('sunday'),
}
const inTheMiddle = ['qz{ArrowLeft}', 'qxz'] as const
const fields: [name: string, kind: PageKind, key: () => string, typed: string, written: string][] = [
  ['a task', 'daily', task, ...inTheMiddle],
  ['a comment', 'daily', () => commentEditKey(sampleDay), ...inTheMiddle],
  ['a link', 'daily', () => linkEditKey(sampleDay, 0), 'qz', 'qzx'],
  ['a task of the week', 'weekly', task, ...inTheMiddle],
]
for (const [name, kind, key, typed, written] of fields)
  for (const [change, make] of Object.entries(changes))
    test(`whoever writes ${name} goes on at the same place with ${change}`, async () => {
      flushSync(() => root.render(<PageFace kind={kind} day={sampleDay} week={sampleDay} front={null} />))
      await partsLoaded()
      flushSync(() => beginEdit(key()))
      await userEvent.keyboard(typed)
      flushSync(make)
      await userEvent.keyboard('x')
      flushSync(endEdit)
      await expect.poll(() => JSON.stringify(plannerStore.getState().data)).toContain(written)
    })
