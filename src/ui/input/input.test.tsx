import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { followDoubleClicks } from './double-clicks.ts'
import { keepFocusPress, releasePressedButton } from './press.ts'
import { moveTitlesToData, restoreTitles } from './titles.ts'
import { beginEdit, editStore, endEdit, onEditKeyChange, setEditGate } from '../state/editing.ts'

test('titles moved for a pen speak through the accessible name and come back as they were', () => {
  const before = `
    <button title="Gear"></button>
    <button title="More">Text</button>
    <button aria-label="Name" title="Own"></button>
    <button aria-label="Name" aria-description="Own words" title="Described"></button>`
  document.body.innerHTML = before
  const [bare, text, named, described] = document.querySelectorAll('button')
  moveTitlesToData(document)
  expect(document.querySelector('[title]')).toBeNull()
  expect(bare!.getAttribute('aria-label')).toBe('Gear')
  expect(text!.getAttribute('aria-description')).toBe('More')
  expect(named!.getAttribute('aria-description')).toBe('Own')
  expect(described!.getAttribute('aria-description')).toBe('Own words')

  text!.title = 'Changed meanwhile'
  restoreTitles(document)
  expect(text!.title).toBe('Changed meanwhile')
  text!.title = 'More'
  expect(document.body.innerHTML).toBe(before)
})

test('a button that the mouse has pressed gives up the focus, also for its menu', async () => {
  document.body.innerHTML = '<main><button>date</button></main>'
  const page = document.querySelector('main')!
  const button = document.querySelector('button')!
  const release = ({ target, detail, button: pressed }: MouseEvent) =>
    releasePressedButton({ target: target!, currentTarget: page, detail, button: pressed })
  page.addEventListener('click', release)
  page.addEventListener('contextmenu', release)
  for (const pressed of ['left', 'right'] as const) {
    await userEvent.click(button, { button: pressed })
    expect(document.activeElement).toBe(document.body)
  }
  button.focus()
  await userEvent.keyboard('{Enter}')
  expect(document.activeElement).toBe(button)
})

test('one field is edited at a time; a press beside it gives the focus back unless the edit changed', () => {
  document.body.innerHTML = '<input>'
  const field = document.querySelector('input')!
  const press = { button: 0, preventDefault() {} }
  const changes: unknown[] = []
  const stop = onEditKeyChange((...keys) => changes.push(keys))

  beginEdit('a')
  field.focus()
  keepFocusPress(press, () => {})
  expect(document.activeElement).toBe(field)
  keepFocusPress(press, () => beginEdit('b'))
  expect(document.activeElement).not.toBe(field)

  setEditGate((key) => key !== 'c')
  beginEdit('c')
  expect(editStore.getState().key).toBe('b')
  setEditGate(null)
  endEdit()
  expect(changes).toEqual([
    [null, 'a'],
    ['a', 'b'],
    ['b', null],
  ])
  stop()
})

test('the second press of a double click neither reaches what came under the pointer nor undoes an opening or closing', () => {
  followDoubleClicks()
  document.body.innerHTML = '<button>Star</button>'
  const done: string[] = []
  function click(detail: number, clientX = 50): void {
    const button = document.querySelector('button')!
    button.onclick = () => void done.push(button.textContent)
    button.dispatchEvent(new MouseEvent('click', { detail, clientX, bubbles: true, cancelable: true }))
  }
  const show = (markup: string) => (document.body.innerHTML = markup)
  const cases: [first: string, second: string, answered: string[], x?: number][] = [
    ['<button>Star</button>', '<button>Delete</button>', ['Star']],
    ['<button>Next</button>', '<button>Next</button>', ['Next', 'Next']],
    ['<button>1</button>', '<button>2</button>', ['1', '2'], 90],
  ]
  for (const [first, second, answered, x] of cases) {
    show(first)
    click(1)
    show(second)
    click(2, x)
    expect(done.splice(0)).toEqual(answered)
  }

  const button = document.querySelector('button')!
  button.ariaExpanded = 'false'
  for (const nowOpen of [true, false]) {
    click(1)
    button.ariaExpanded = String(nowOpen)
    click(2)
  }
  expect(done).toEqual(['2', '2'])
})
