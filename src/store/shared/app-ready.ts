// What comes from outside, such as a link or the tap on a reminder, waits here until the planner window can follow it.
import { createStore } from 'zustand/vanilla'
import { plannerStore } from '../planner-store.ts'
import { lockedNow, lockStateStore } from './lock.ts'

const gate = createStore(() => false)

/** A planner has been open and unlocked in this run. */
export const appReadyNow = gate.getState
export const markAppReady = (): void => gate.setState(true)

/** A service of the planner window, behind those that find its first page. Answers what stops it. */
export function watchAppReady(): () => void {
  function check(): void {
    const { status, dataOf } = plannerStore.getState()
    if (status === 'ready' && dataOf !== null && !lockedNow()) markAppReady()
  }
  const stops = [plannerStore.subscribe(check), lockStateStore.subscribe(check)]
  check()
  return () => stops.forEach((stop) => stop())
}

/** Ends a moment after the gate has opened, when the page that was opened with it is drawn. */
export async function whenAppReady(): Promise<void> {
  if (appReadyNow()) return
  await new Promise((opened) => gate.subscribe(opened))
  await new Promise((drawn) => setTimeout(drawn))
}
