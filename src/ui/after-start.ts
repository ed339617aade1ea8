// What the first page of a start can do without comes right behind it, so that no key and no turn has to wait for it.
import type { ComponentType } from 'react'
import { create } from 'zustand'
import { onFirstNeed } from './first-need.tsx'

const useStarting = create(() => false)
const lateParts: { fetch(): Promise<void> }[] = []

/** Holds the late parts back until `firstPage` has ended. In a window that never asks for this, nothing waits. */
export function startUntil(firstPage: Promise<unknown>): void {
  useStarting.setState(true)
  void firstPage.then(() => {
    useStarting.setState(false)
    return fetchLateParts()
  })
}

/** One that fails says so where it is drawn. */
export const fetchLateParts = (): Promise<unknown> => Promise.allSettled(lateParts.map((part) => part.fetch()))

export function whenStarted(): Promise<void> {
  return new Promise((done) => (useStarting.getState() ? useStarting.subscribe(() => done()) : done()))
}

/** For a part that a first page seldom shows, and that must be there at once when it is asked for. */
export function beforeFirstNeed<Props extends object = object>(
  load: () => Promise<ComponentType<Props>>,
  useNeeded?: (props: Props) => boolean,
): ComponentType<Props> {
  const Part = onFirstNeed(load, useNeeded)
  lateParts.push(Part)
  return Part
}

/** For a part that is always mounted, and shows nothing at first. */
export const afterStart = <Props extends object = object>(load: () => Promise<ComponentType<Props>>) =>
  beforeFirstNeed(load, () => !useStarting())
