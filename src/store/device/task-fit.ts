// What long tasks do on this device: run on below their line, or shrink to stay on it. A task may have a way of its own.
import { type LongTaskMode, taskFitOr } from '../../core/tasks/rows.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from './device-choice.ts'

const choice = deviceChoice<LongTaskMode>('quillmoor:taskFit', {
  read: (text) => taskFitOr(text),
  write: (fit) => (fit === 'wrap' ? null : fit),
})

export const taskFitMode = choice.get
export const useTaskFitMode = choice.use

export function setTaskFitMode(fit: LongTaskMode): void {
  usageSettingChanged('task_fit')
  choice.set(fit)
}
