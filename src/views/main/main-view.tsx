// The planner window.
import { useEffect } from 'react'
import { saveBeforeClosing } from '../../store/closing.ts'

export function MainView() {
  useEffect(() => saveBeforeClosing(), [])
  return <main style={{ position: 'fixed', inset: 0, background: '#f6f4ef' }} />
}
