/*
 * Asks in a real browser page where a message ends up: as a `.qm-note` in the document, or among
 * the notices of `plannerStore`. The query of the address decides which kind of window the page
 * passes for, and the forms are plain HTML written into the body. The tests share one document and
 * one store, so a note or notice left by an earlier one is cleared where it would spoil an exact
 * comparison.
 */
import { afterEach, expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { plannerStore } from '../../store/planner-store.ts'
import { tellFull } from '../input/limits.ts'
import { followWriting } from '../input/still-writing.ts'
import '../look/base.css'
import { pause } from '../state/waiting.ts'
import { inform, informAt } from './inform.ts'
import { showNote } from './note.ts'
import { showInfo } from './toast.ts'

const planners = location.href
// With `?view=settings` left in the address, `informHere` would go on showing notes where later
// tests expect notices in the store.
afterEach(() => history.replaceState(null, '', planners))

test('what is told in a window without a place for notices shows there, once, also where that is cut to what it draws', async () => {
  // A list and not the first match, so that a second note with the same words would show as a
  // second entry.
  const told = () => [...document.querySelectorAll('.qm-note[data-cut]')].map((note) => note.textContent)
  history.replaceState(null, '', '?view=settings')
  // The same words go both ways, straight through `showInfo` and through `inform`, and must still
  // give one note.
  showInfo('The planner is locked.')
  await inform('The planner is locked.')
  expect(told()).toEqual(['The planner is locked.'])
  const { top, bottom } = document.querySelector('.qm-note')!.getBoundingClientRect()
  expect(top > 0 && bottom <= innerHeight).toBe(true)

  // Now `informHere` answers false and `inform` hands the text to `showInfo`. The exact list below
  // also proves that the earlier words never reached the store.
  history.replaceState(null, '', planners)
  await inform('In the planner window.')
  expect(plannerStore.getState().notices.map(({ message }) => message)).toEqual(['In the planner window.'])
})

test('a word that is typed into a window of forms, where no field takes it, is told there; a single key is not', async () => {
  history.replaceState(null, '', '?view=settings')
  // The note of the test before may still stand, and `told` has to start from nothing.
  document.querySelector('.qm-note')?.remove()
  followWriting()
  const told = () => document.querySelector('.qm-note')?.textContent
  await userEvent.keyboard('x')
  // Absence can't be polled for, as the first look would already pass: the note gets half a second
  // to appear.
  await new Promise((passes) => setTimeout(passes, 500))
  expect(told()).toBe(undefined)
  await userEvent.keyboard('word')
  await expect.poll(told).toBe('쓰고 싶은 곳을 먼저 눌러 주세요.')
})

test('what is said covers no words, no field and no button of a form, nor the foot of a window, while there is room', async () => {
  const covered = () => {
    const { left, right, top, bottom } = document.querySelector('.qm-note')!.getBoundingClientRect()
    // Boxes that only share an edge don't count: a note that ends at 60 leaves a field that begins
    // at 60 free.
    const isUnder = (each: DOMRect) => each.left < right && each.right > left && each.top < bottom && each.bottom > top
    return [...document.querySelectorAll('b, input, button')].filter((each) => isUnder(each.getBoundingClientRect()))
  }
  for (const top of [0, 20, 300]) {
    document.body.innerHTML = `<div role="dialog" style="position: fixed; top: ${top}px; left: 20px; height: 100px">
      <b>Add Event</b><br><input id="title"><br><input><button>Save</button></div>`
    const field = document.querySelector('#title')!
    showNote('It is full.', field)
    // The height stands in the comparison so that a failure names the form it came from.
    expect([top, covered()]).toEqual([top, []])
  }
  // The line is as wide as the window, so the note can't move aside and has to stand higher.
  document.body.innerHTML =
    '<b style="position: fixed; bottom: 4px; inset-inline: 0; text-align: center">Esc to close</b>'
  showNote('Press where you want to write.')
  expect(covered()).toEqual([])
})

test('what is said stands on the line of its field between full ones, and goes along when they are scrolled', () => {
  const row = (name: string) => `<p style="display: flex; margin: 0; height: 48px; font: 14px sans-serif">${name}
    <input style="width: 110px; height: 26px; margin-left: auto"></p>`
  // Eight rows of 48 make 384 pixels in a box of 240, which leaves about 144 to scroll: enough for
  // the 40 below.
  document.body.innerHTML = `<div role="dialog" style="position: fixed; top: 60px; left: 20px; width: 330px; height: 240px; overflow: auto">
    ${['Name of the payment, as it is listed', 'Day', 'Starts', 'Ends', 'All that is known about it so far', '', '', ''].map(row).join('')}</div>`
  const field = document.querySelectorAll('input')[2]!
  showNote('Couldn’t read that date (e.g. Mar 26, 2027)', field)
  const offField = () => {
    const [note, box] = [document.querySelector('.qm-note')!, field].map((each) => each.getBoundingClientRect())
    // Half the difference of the sums is the distance between the two middles: a note from 150 to
    // 180 at a field from 156 to 182 gives -4.
    return Math.round((note!.top + note!.bottom - box!.top - box!.bottom) / 2)
  }
  const off = offField()
  expect(Math.abs(off)).toBeLessThan(12)
  const scroller = field.closest('div')!
  scroller.scrollTop = 40
  // The browser sends its own scroll event only with a later frame, while the place of the note is
  // read at once.
  scroller.dispatchEvent(new Event('scroll'))
  expect([scroller.scrollTop, offField()]).toEqual([40, off])
})

test.each([
  ['left', -1920],
  ['right', 1920],
])('what is said stands beside its field on a second screen to the %s, too', (_, availLeft) => {
  const { screenX } = window
  onTestFinished(() => {
    Object.assign(window, { screenX })
    Reflect.deleteProperty(screen, 'availLeft')
  })
  // An own property hides the getter of the prototype, and deleting it brings that back, for which
  // it must be configurable.
  Object.defineProperty(screen, 'availLeft', { value: availLeft, configurable: true })
  Object.assign(window, { screenX: availLeft + 20 })
  document.body.innerHTML = '<input style="position: fixed; top: 200px; left: 120px; width: 90px">'
  showNote('It is full.', document.querySelector('input'))
  // The note is placed in window pixels, so it keeps the 120 of its field although the window lies
  // at -1900 or 1940.
  expect(document.querySelector('.qm-note')!.getBoundingClientRect().left).toBe(120)
})

// The first place leaves the document, the second stays in it unseen, so being connected is not
// enough to keep a note.
test.each([
  ['a card that closes', '<div role="dialog"><input></div>', (place: HTMLElement) => place.remove()],
  [
    'a page that is turned',
    '<p data-page-pos=""><input></p>',
    (place: HTMLElement) => (place.style.visibility = 'hidden'),
  ],
])('what is said about a field goes with %s, and not with the field', async (_, html, goes) => {
  document.body.innerHTML = html
  const field = document.querySelector('input')!
  const place = field.parentElement!
  showNote('It is full.', field)
  field.remove()
  // A note that went with its field would be gone by the end of this wait.
  await pause(200)
  const told = () => document.querySelector('.qm-note')?.textContent
  expect(told()).toBe('It is full.')
  goes(place)
  await expect.poll(told).toBe(undefined)
})

test('whoever closes a form right after its text was cut is told of it where the form was', async () => {
  document.body.innerHTML = '<div role="dialog"><input></div>'
  tellFull(document.querySelector('input')!)
  document.querySelector('[role="dialog"]')!.remove()
  const told = () => plannerStore.getState().notices.map(({ message }) => message)
  // The store may still hold notices of earlier tests, so the text only has to be among them.
  await expect.poll(told).toContain('글이 길어서 들어가는 만큼만 적었어요.')
})

// A key marks the text as seen in `informAt`, and nothing follows when the form goes. Without one,
// the text is told again as a notice.
test.each([
  ['whoever has gone on in the form', ['keydown'], []],
  ['nobody, as the same press closed it', [], ['Which day is that?']],
])('what a field refused was seen by %s', async (_, acts, told) => {
  for (const { id } of plannerStore.getState().notices) plannerStore.dismissNotice(id)
  document.body.innerHTML = '<div role="dialog"><input></div>'
  informAt(document.querySelector('input'), 'Which day is that?')
  // It is sent to the window itself, where `informAt` listens, so no field needs the focus.
  for (const act of acts) dispatchEvent(new KeyboardEvent(act, { key: 'Tab', code: 'Tab' }))
  document.querySelector('[role="dialog"]')!.remove()
  await expect.poll(() => document.querySelector('.qm-note')).toBeNull()
  // The notice comes only after `toast.ts` has loaded, later than the note goes. The wait also
  // gives an unwanted one time to show.
  await pause(50)
  expect(plannerStore.getState().notices.map(({ message }) => message)).toEqual(told)
})
