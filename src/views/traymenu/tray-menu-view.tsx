// The window of the tray's menu, on a desktop that draws none itself.
import { useEffect } from 'react'
import { HostQuestions, startHostDrawings } from '../shell/host-questions.tsx'

export function TrayMenuView() {
  useEffect(startHostDrawings, [])
  return <HostQuestions />
}
