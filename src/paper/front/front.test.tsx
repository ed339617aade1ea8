/*
 * Runs the cover and the motto page in a real browser against the app's planner store, which holds
 * a sample book in memory. `show` draws into one root for the whole test, so a second call changes
 * the page that is already there. The tests change the data through the store or by typing, then
 * read both the page and the store.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { setCoverDesignIn } from '../../core/cover/design.ts'
import { undoLabel } from '../../store/history/labels.ts'
import { plannerStore } from '../../store/planner-store.ts'
import type { FrontPage } from '../../store/nav/position.ts'
import { endEdit, onEditKeyChange } from '../../ui/state/editing.ts'
import { PaperViewContext, plainPaper, type PaperView } from '../frame/page-context.ts'
import { PageFace } from '../page-face.tsx'
import { sampleDay, samplePlanner } from '../sample-planner.ts'

let root: Root
let stop: () => void
/**
 * `flushSync` finishes the drawing before `show` returns, so the next line can already query the
 * page.
 */
const show = (front: FrontPage, mode: PaperView['mode'] = 'live') =>
  flushSync(() =>
    root.render(
      <PaperViewContext value={{ ...plainPaper, mode }}>
        <PageFace kind="daily" day={sampleDay} week={sampleDay} front={front} />
      </PaperViewContext>,
    ),
  )
/**
 * Looked up anew at each call, so no test holds on to an element that a later drawing has
 * replaced.
 */
const page = () => document.querySelector<HTMLElement>('[data-page-kind]')!

beforeEach(() => {
  // Passes the key of the field being edited on to the store as its typing scope, as the motto
  // test types into a real field and then undoes it.
  stop = onEditKeyChange((_, key) => plannerStore.setTypingScope(key), { first: true })
  const { entry, data } = samplePlanner('ko')
  // The end is moved into 2027 so that the cover has to name two years and a period that crosses
  // them.
  plannerStore.useMemoryBook({ ...entry, end: '2027-02-28T00:00:00Z' }, data)
  root = createRoot(document.body.appendChild(document.createElement('div')))
})
afterEach(() => {
  // The edit ends while the key listener is still registered, so the store can still hear of it.
  endEdit()
  stop()
  root.unmount()
})

test('a cover names its planner and its days, and follows its design', () => {
  show('cover')
  expect(page().textContent).toContain('2026 하루 기록')
  expect(page().textContent).toMatch(/2026 – 2027.*2026\. 1\. 1\. – 2027\. 2\. 28\./)
  flushSync(() =>
    plannerStore.stepEdit(undoLabel('edit'), (data) =>
      setCoverDesignIn(data, { card: 'tape', sub: '봄 학기', period: false, tag: 'no' }),
    ),
  )
  // There is no new `show` before this: the mounted cover has to follow the store by itself.
  expect(page().querySelector('[data-cover-card]')?.getAttribute('data-cover-card')).toBe('tape')
  // `textContent` joins neighbouring elements without a space, hence the subtitle directly before
  // the number.
  expect(page().textContent).toContain('봄 학기No. 01')
  expect(page().textContent).not.toContain('2027. 2.')
  show('cover', 'print')
  expect(page().querySelector('[data-cover-paper]')).toBeNull()
})

test('the motto is written where it stands, in several lines, as one step', async () => {
  show('motto')
  // The `title` is there only on a live page outside the touch form, so this selector also needs a
  // field that can be edited.
  await userEvent.click(page().querySelector('[data-motto-face] [title] > div')!)
  await userEvent.keyboard('오늘의 한 걸음이{Shift>}{Enter}{/Shift}내일의 길이 된다{Escape}')
  expect(plannerStore.getState().data.prefs.mottoText).toBe('오늘의 한 걸음이\n내일의 길이 된다')
  expect(page().querySelector('textarea')).toBeNull()
  // One undo takes back both lines at once, and the motto is then absent again, not an empty
  // string.
  flushSync(() => plannerStore.undo())
  expect(plannerStore.getState().data.prefs.mottoText).toBeUndefined()
  // With the motto gone the live page would show its hint; a printed page must not carry it.
  show('motto', 'print')
  expect(page().textContent).not.toContain('적어 보세요')
})
