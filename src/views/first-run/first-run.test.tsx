/*
 * Runs the gate together with the wizard portal in a real browser page against the shared planner
 * store, which is loaded from a new folder before each test. The first test goes the whole way
 * from an empty shelf through card and wizard to a stored planner; the second opens the card by
 * the overlay flag and works it by keyboard. Steps that arrive late are polled, while direct
 * renders and events are flushed so that the next line already sees their result.
 */
import { flushSync } from 'react-dom'
import { createRoot, type Root } from 'react-dom/client'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { addDaysToKey } from '../../core/calendar/day-key.ts'
import { periodOf } from '../../core/calendar/period.ts'
import { todayKey } from '../../store/nav/moves.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { Folder } from '../../store/testing.ts'
import { PlannerWizardPortal } from '../compose/portal.tsx'
import { overlayStore } from '../../ui/state/overlay-requests.ts'
import { FirstRunGate } from './first-run-gate.tsx'

let root: Root

beforeEach(async () => {
  await plannerStore.load(new Folder())
  root = createRoot(document.body.appendChild(document.createElement('div')))
  flushSync(() =>
    root.render(
      <>
        <FirstRunGate />
        <PlannerWizardPortal />
      </>,
    ),
  )
})
afterEach(() => root.unmount())

/**
 * Doubles as the sign that the card is there: null means that no submit button is on the page.
 */
const submit = () => document.querySelector<HTMLButtonElement>('[type="submit"]')
/**
 * React remembers the last value through a setter of its own on the element. Writing through the
 * prototype's setter passes that by, so the input event counts as a change and onChange runs.
 */
const change = (field: HTMLInputElement, value: string) => {
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')!.set!.call(field, value)
  flushSync(() => field.dispatchEvent(new Event('input', { bubbles: true })))
}

test('the first planner gets the name and the days that were written on the card', async () => {
  // The card waits for the sample that it tells of.
  expect(submit()).toBeNull()
  await plannerStore.seedSampleBookIfNeeded()
  await expect.poll(submit).not.toBeNull()
  // No planner is active yet, so the card is not closable and Escape must leave it standing.
  await userEvent.keyboard('{Escape}')
  expect(submit()).not.toBeNull()

  // A single space is trimmed to nothing, which keeps the button disabled. The next name ends in a
  // space to show that the stored one does not.
  await userEvent.fill(document.querySelector('.fr-name')!, ' ')
  expect(submit()!.disabled).toBe(true)
  await userEvent.fill(document.querySelector('.fr-name')!, '봄 ')
  await userEvent.click(document.querySelector('[type="checkbox"]')!)
  // Looked up after the tick, because the second chip is only rendered while hasEnd is on.
  const [start, end] = document.querySelectorAll<HTMLInputElement>('.kit-date-chip input')
  // End today and start tomorrow puts the end one day before the start, so the error shows and the
  // button locks. Moving the start back to today gives a valid planner of a single day.
  change(end!, todayKey())
  change(start!, addDaysToKey(todayKey(), 1))
  expect([submit()!.disabled, document.querySelector('.fr-error') !== null]).toEqual([true, true])
  change(start!, todayKey())
  // This press only opens the wizard; the planner is made when the wizard's own primary button is
  // pressed.
  await userEvent.click(submit()!)
  await page.getByRole('button', { name: '7 보기', exact: true }).click()
  await userEvent.click(document.querySelector('.wz-foot .primary')!)
  await expect.poll(submit).toBeNull()
  const [own] = plannerStore.getState().userBooks()
  expect([own!.name, periodOf(own!)]).toEqual(['봄', { id: own!.id, start: todayKey(), end: todayKey() }])
})

test('the card for a further planner is used and left by key', async () => {
  await plannerStore.createBook({ name: '봄', start: new Date() })
  // Holds the focus before the card opens, so that the last check can tell whether the focus came
  // back.
  const opener = document.body.appendChild(document.createElement('button'))
  opener.focus()
  flushSync(() => overlayStore.getState().setOnboarding(true))
  await expect.poll(submit).not.toBeNull()
  const colour = () => document.querySelector('[role="radio"][aria-checked="true"]')?.getAttribute('aria-label')
  const first = colour()
  document.querySelector<HTMLElement>('[role="radio"][tabindex="0"]')!.focus()
  await userEvent.keyboard('{ArrowRight}')
  // The arrow must move the choice and the focus together: the colour has changed, and the focused
  // radio is the checked one.
  expect([colour() === first, document.activeElement?.getAttribute('aria-label')]).toEqual([false, colour()])
  // A press on the paper takes the focus from the fields, but the keys stay with the card.
  await userEvent.click(document.querySelector('.fr-card h2')!)
  await userEvent.keyboard('{Escape}')
  expect([submit(), document.activeElement]).toEqual([null, opener])
  opener.remove()
})
