// Everything that is there once in the planner window, whatever page is open: overlays and services.
import { type ComponentType, useEffect } from 'react'
import { PenPopoverHost } from '../../paper/pens/pen-quick-editor.tsx'
import { ReminderPickerLayer } from '../../paper/reminders/picker.tsx'
import { TaskDetailLayer } from '../../paper/tasks/detail-sheet.tsx'
import { MoveTaskHost } from '../../paper/tasks/move/dialog.tsx'
import { MultiSelectBar } from '../../paper/tasks/select/bar.tsx'
import { ShareTaskHost } from '../../paper/tasks/sharing/share-list.tsx'
import { overlayPlace } from '../../ui/overlays/floating.tsx'
import { QuestionDialogHost } from '../../ui/overlays/question.tsx'
import { FirstRunGate } from '../first-run/first-run-gate.tsx'
import { HostQuestions } from './host-questions.tsx'
import { Notices } from './notices.tsx'
import { startServices } from './services.ts'

/** Overlays that are mounted once. Each shows itself when its own store asks for it. */
const overlays: readonly ComponentType[] = [
  FirstRunGate,
  Notices,
  HostQuestions,
  QuestionDialogHost,
  MultiSelectBar,
  MoveTaskHost,
  TaskDetailLayer,
  ReminderPickerLayer,
  PenPopoverHost,
  ShareTaskHost,
]

interface AppShellProps {
  /** While the window is locked: what is open stays as it is behind the cover. */
  hidden?: boolean
  /** Something else lies over it, such as the strip of a folded planner. */
  inert?: boolean
}

export function AppShell({ hidden = false, inert = hidden }: AppShellProps) {
  useEffect(startServices, [])
  useEffect(() => void (overlayPlace().inert = inert), [inert])
  return (
    <div style={{ display: hidden ? 'none' : 'contents' }} inert={inert}>
      {overlays.map((Overlay, index) => (
        <Overlay key={index} />
      ))}
    </div>
  )
}
