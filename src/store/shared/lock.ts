// This window's copy of the app lock's state.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { Bridge } from '../../bridge/contract.ts'
import { getBridge } from '../../bridge/current.ts'
import type { LockStatus } from '../../bridge/records.ts'

export const lockStateStore = createStore<LockStatus>(() => ({
  form: 'pc',
  enabled: false,
  locked: false,
  authenticating: false,
  generation: 0,
  minutes: null,
  widgets: null,
  method: 'hello',
  availability: 'unsupported',
  remote: false,
  notice: null,
  coverNote: null,
}))

export const useLockState = <T>(selector: (lock: LockStatus) => T): T => useStore(lockStateStore, selector)

export const lockedNow = () => lockStateStore.getState().locked

/** A lock whose sign-in is broken is not offered, unless it is on: it must be possible to turn it off. */
export const lockOffered = ({ form, enabled, availability }: LockStatus): boolean =>
  getBridge().lock !== undefined && (form !== 'pc' || enabled || availability !== 'moduleBroken')

export function isLockShape(value: unknown): value is LockStatus {
  const { form, enabled, locked, generation } = (value ?? {}) as Partial<LockStatus>
  return (
    (form === 'pc' || form === 'mobile') &&
    typeof enabled === 'boolean' &&
    typeof locked === 'boolean' &&
    typeof generation === 'number'
  )
}

/** Follows the lock service of the bridge. Returns a function that stops it. */
export function followLockSource(source: Pick<NonNullable<Bridge['lock']>, 'initial' | 'onChange'> | undefined) {
  if (!source) return () => {}
  const take = (state: unknown) => {
    if (isLockShape(state)) lockStateStore.setState(state, true)
  }
  try {
    take(source.initial())
  } catch (error) {
    console.warn('[lock] no state at the start:', error)
  }
  return source.onChange(take)
}

/** In every form. */
export function whenUnlocked(): Promise<void> {
  return new Promise((unlocked) => {
    if (!lockedNow()) return unlocked()
    const stop = lockStateStore.subscribe(({ locked }) => {
      if (locked) return
      stop()
      unlocked()
    })
  })
}
