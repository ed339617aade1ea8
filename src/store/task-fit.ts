// What long tasks do on this device: run on below their line, or shrink to stay on it. A task may have a way of its own.
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { type LongTaskMode, taskFitOr } from '../core/tasks/rows.ts'
import { usageSettingChanged } from '../core/usage/usage.ts'

const KEY = 'quillmoor:taskFit'

export const taskFitStore = createStore<{ readonly fit: LongTaskMode }>(() => ({ fit: read() }))
export const taskFitMode = (): LongTaskMode => taskFitStore.getState().fit
export const useTaskFitMode = (): LongTaskMode => useStore(taskFitStore, (state) => state.fit)

export function setTaskFitMode(fit: LongTaskMode): void {
  usageSettingChanged('task_fit')
  try {
    if (fit === 'wrap') localStorage.removeItem(KEY)
    else localStorage.setItem(KEY, fit)
  } catch {
    // Without storage the choice lasts as long as the window.
  }
  show(fit)
}

function read(): LongTaskMode {
  try {
    return taskFitOr(globalThis.localStorage?.getItem(KEY))
  } catch {
    return 'wrap'
  }
}

function show(fit: LongTaskMode): void {
  if (fit !== taskFitMode()) taskFitStore.setState({ fit })
}

// Chosen in another window.
if (typeof addEventListener === 'function')
  addEventListener('storage', (event) => {
    if (event.key === KEY || event.key === null) show(read())
  })
