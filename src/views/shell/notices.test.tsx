/*
 * Draws notices over a real page layout in a browser and checks where they lie, how long they stay
 * and who gets a press on them. Most tests draw NoticeList with a list of their own, and one draws
 * Notices on the planner store. What comes in the way is plain HTML put into the body, so that
 * only its role, place and focus matter. Moves are awaited by polling. Where time matters,
 * setTimeout is faked and the clock is pushed on by hand, after a frame in which effects can start
 * their timers.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { Notice } from '../../store/types.ts'
import { followPresses } from '../../ui/input/gate.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { NoticeList, Notices } from './notices.tsx'
import { UpdateOffer } from './update-toast.tsx'
import '../../ui/look/base.css'

/**
 * Edges that only touch do not count: a box that ends at 660 and one that begins at 660 lie clear
 * of each other.
 */
const overlaps = (one: DOMRect, other: DOMRect) =>
  one.left < other.right && one.right > other.left && one.top < other.bottom && one.bottom > other.top

/**
 * With border-box, the padding and border of a field stay inside the given size, so a width of
 * 100% does not reach past the page.
 */
const at = (style: string) => `position: fixed; box-sizing: border-box; ${style}`

/**
 * It stays, so outside the touch forms no timer takes it away while a test is still measuring.
 */
const notices = [{ id: 'one', level: 'info', message: 'Call the dentist', stays: true }] as const
const told = {
  'a notice': <NoticeList notices={notices} onDismiss={() => {}} onAction={() => {}} />,
  'the offer of an update': <UpdateOffer version="1.4.8" onLater={() => {}} />,
}

/**
 * Each stands where a notice rests at 1024 by 700: the tools, for example, cover 600 to 690 from
 * the top. The optional third entry gives the part to be kept clear, where that is less than the
 * whole element.
 */
const inUse: readonly (readonly [name: string, html: string, part?: () => DOMRect])[] = [
  ['a form', `<div role="dialog" style="${at('inset: 20px 33% 20px')}"><button>Save</button></div>`],
  ['tools', `<div role="toolbar" style="${at('inset: auto 0 10px; height: 90px')}"><button>Red</button></div>`],
  ['a question', `<div role="alert" style="${at('inset: auto 0 40px; height: 60px')}">Two pages?</div>`],
  ['a line that is written', `<input autofocus style="${at('left: 0; bottom: 30px; width: 100%')}">`],
  [
    'the end of a text that fills the page',
    `<textarea style="${at('inset: 0; width: 100%; height: 100%')}">${'line\n'.repeat(99)}</textarea>`,
    () => {
      // The text covers the whole page, so no notice could get clear of all of it. Only the lowest
      // 40 pixels count, 660 to 700 in a page of 700, where the last line lies after scrolling.
      const { left, bottom, width } = document.querySelector('textarea')!.getBoundingClientRect()
      return new DOMRect(left, bottom - 40, width, 40)
    },
  ],
]
// Two things told times five things in use make ten cases. The two names come first in each row
// because the title takes its words from there.
test.each(
  Object.entries(told).flatMap(([what, element]) =>
    inUse.map(([name, html, part]) => [what, name, element, html, part] as const),
  ),
)(
  '%s that stands before %s comes goes out of its way, and back once it is gone',
  async (_, __, element, html, part) => {
    await page.viewport(1024, 700)
    const place = document.body.appendChild(document.createElement('div'))
    const root = createRoot(document.body.appendChild(document.createElement('div')))
    onTestFinished(() => {
      root.unmount()
      place.remove()
    })
    root.render(element)
    await expect.poll(() => document.querySelector('.sh-notices > *')).not.toBeNull()
    const notice = document.querySelector('.sh-notices > *')!
    // Measured while still moving in, the place would not be the one that the notice has to come
    // back to at the end.
    for (const coming of notice.getAnimations()) coming.finish()
    const foot = notice.getBoundingClientRect()

    place.innerHTML = html
    const own = place.firstElementChild as HTMLElement
    // False for all but the input and the textarea. For these the caret goes to the end and the
    // text is scrolled down, so that writing goes on at the foot of the page.
    const field = own.matches('input, textarea') && (own as HTMLInputElement)
    if (field) {
      field.focus()
      field.setSelectionRange(field.value.length, field.value.length)
      field.scrollTop = field.scrollHeight
    }
    const box = part ?? (() => own.getBoundingClientRect())
    // Guards the test itself: if the thing did not come where the notice rested, the next check
    // would pass without any move.
    expect(overlaps(foot, box())).toBe(true)
    await expect.poll(() => overlaps(notice.getBoundingClientRect(), box())).toBe(false)
    // Getting out of the way must not push the notice off the page at the top or the sides.
    const { top, left, right } = notice.getBoundingClientRect()
    expect([top >= 0, left >= 0, right <= innerWidth]).toEqual([true, true, true])
    own.remove()
    await expect.poll(() => notice.getBoundingClientRect()).toEqual(foot)
  },
)

test('notices that have no room beside a form lie in one pile, the newest on top, and side by side once it has closed', async () => {
  // The form below leaves 80 pixels above it, 90 beneath, 93 on the left and 8 on the right: too
  // little for three notices, enough for one.
  await page.viewport(441, 691)
  const form = document.createElement('div')
  form.innerHTML = `<div role="dialog" style="${at('inset: 80px 8px 90px 93px')}"><input></div>`
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    root.unmount()
    form.remove()
  })
  let list = ['Buy milk', 'Call the dentist', 'Not saved'].map((message) => ({ ...notices[0], id: message, message }))
  const render = () => root.render(<NoticeList notices={list} onDismiss={(id) => close(id)} onAction={() => {}} />)
  const close = (closed: string) => {
    list = list.filter(({ id }) => id !== closed)
    render()
  }
  // Covered notices stay in the document and are only made invisible, so counting elements would
  // find all three. The option makes checkVisibility heed the visibility property too.
  const seen = () =>
    [...document.querySelectorAll('.sh-notice')].filter((each) => each.checkVisibility({ visibilityProperty: true }))
  const words = () => seen().map((each) => each.textContent)
  render()
  await expect.poll(words).toEqual(['Buy milk', 'Call the dentist', 'Not saved'])
  document.body.append(form)
  await expect.poll(words).toEqual(['Not saved'])
  expect(overlaps(seen()[0]!.getBoundingClientRect(), form.firstElementChild!.getBoundingClientRect())).toBe(false)
  // Closing the top notice by its button must not take the focus out of the field being written
  // in. Only one button can be found, since those of covered notices are hidden.
  const field = form.querySelector('input')!
  field.focus()
  await page.getByRole('button').click()
  await expect.poll(words).toEqual(['Call the dentist'])
  expect(document.activeElement).toBe(field)
  form.remove()
  await expect.poll(words).toEqual(['Buy milk', 'Call the dentist'])
})

test('a notice that lies under others in a pile has its whole time once it can be seen', async () => {
  // Only these two are faked: animation frames go on in real time, and the waits for them below
  // still end.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await page.viewport(441, 691)
  const form = document.body.appendChild(document.createElement('div'))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    vi.useRealTimers()
    root.unmount()
    form.remove()
  })
  form.innerHTML = `<div role="dialog" style="${at('inset: 80px 8px 90px 93px')}"></div>`
  let list: Notice[] = ['Buy milk', 'Call the dentist'].map((message) => ({ id: message, level: 'info', message }))
  const close = (closed: string) => {
    list = list.filter(({ id }) => id !== closed)
    root.render(<NoticeList notices={list} onDismiss={close} onAction={() => {}} />)
  }
  const isPile = () => document.querySelector('.sh-notices')?.matches('.pile')
  const told = () => [...document.querySelectorAll('.sh-notices > .sh-notice')].map((each) => each.textContent)
  close('')
  await expect.poll(isPile).toBe(true)
  await new Promise(requestAnimationFrame)
  // The whole time of the upper notice passes and it goes. The covered one has had no timer yet,
  // or it would have gone in the same step.
  vi.advanceTimersByTime(6000)
  await expect.poll(told).toEqual(['Buy milk'])
  await expect.poll(isPile).toBe(false)
  // The timer of the uncovered notice starts in an effect after drawing. Without this frame the
  // clock could be pushed on before there is a timer to run.
  await new Promise(requestAnimationFrame)
  // After 5900 of its 6000 milliseconds it must still be there, and 200 later, at 6100, it must be
  // gone.
  vi.advanceTimersByTime(5900)
  await new Promise(requestAnimationFrame)
  expect(told()).toEqual(['Buy milk'])
  vi.advanceTimersByTime(200)
  await expect.poll(told).toEqual([])
})

test('what is told again and again stays until some time after the last time', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    vi.useRealTimers()
    root.unmount()
  })
  root.render(<Notices />)
  const told = () => [...document.querySelectorAll('.sh-notice')].map((each) => each.textContent)
  // Twelve seconds in all, twice the time of one notice, so it lasts only if each telling starts
  // the time anew. The list must hold it once, not once per telling.
  for (let second = 0; second < 12; second++) {
    showInfo('The page is full')
    await expect.poll(told).toEqual(['The page is full'])
    await new Promise(requestAnimationFrame)
    vi.advanceTimersByTime(1000)
  }
  await expect.poll(told).toEqual(['The page is full'])
  // One second has already passed since the last telling, so five more complete the six.
  vi.advanceTimersByTime(5000)
  await expect.poll(told).toEqual([])
})

test('a notice over all pages stays where it is while they are scrolled', async () => {
  const pages = document.body.appendChild(document.createElement('div'))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    root.unmount()
    pages.remove()
  })
  // The dialog fills the page, so there is no place beside it, and only the gaps between its lines
  // could draw a notice elsewhere.
  pages.innerHTML = `<div role="dialog" style="${at('inset: 0; overflow: hidden; text-align: center')}"></div>`
  const gallery = pages.firstElementChild!
  // Other margins put the lines at other heights, as scrolling would.
  const show = (first: number) => {
    gallery.innerHTML = Array.from({ length: 40 }, (_, row) => `<p style="margin: ${first}px 0">Page ${row}</p>`).join(
      '',
    )
  }
  show(30)
  root.render(told['a notice'])
  await expect.poll(() => document.querySelector('.sh-notice')).not.toBeNull()
  // A font that arrives late would change the heights and so look like a move of the notice.
  await document.fonts.ready
  const column = document.querySelector<HTMLElement>('.sh-notices')!
  const places = new Set<string>()
  for (const first of [30, 45, 20, 60, 5]) {
    show(first)
    // Gives a new measurement time to happen before the place is read. The set then holds one
    // value only if none of the five layouts moved the column.
    for (let frames = 0; frames < 3; frames++) await new Promise(requestAnimationFrame)
    places.add(column.style.paddingBottom)
  }
  expect(places.size).toBe(1)
})

test('a press on the words of a notice is for the line beneath them, but opens no form there', async () => {
  followPresses()
  const line = document.body.appendChild(document.createElement('div'))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => {
    root.unmount()
    line.remove()
  })
  line.style.cssText = at('inset: 0')
  line.dataset.writingPlace = 'task'
  // Keeps who was reached and in what order, so a press that reached both the button and the line
  // would show as an extra entry.
  const pressed: string[] = []
  line.addEventListener('click', () => pressed.push('line'))
  root.render(<NoticeList notices={notices} onDismiss={() => pressed.push('button')} onAction={() => {}} />)
  await page.getByText('Call the dentist').click()
  await page.getByRole('button').click()
  expect(pressed).toEqual(['line', 'button'])
  // The same line now begins writing when pressed, and a press on the words must not reach it: the
  // list stays as it was.
  delete line.dataset.writingPlace
  line.dataset.beginsWriting = ''
  await page.getByText('Call the dentist').click()
  expect(pressed).toEqual(['line', 'button'])
})
