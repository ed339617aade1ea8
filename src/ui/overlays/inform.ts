// Tells something in whichever window the person is.
import { showsPlanner, viewOfWindow } from '../../bridge/view-names.ts'
import { sendCommand } from '../commands.ts'
import { isNoted, showNote } from './note.ts'

/** It has no room for words: the planner beside it tells them. */
const isPalette = () => viewOfWindow() === 'palette'

/** What shows notices comes with the planner's code, for which no small window should wait. */
export async function inform(text: string): Promise<void> {
  if (isPalette()) sendCommand('ui.inform', { text })
  else if (!informHere(text)) (await import('./toast.ts')).showInfo(text)
}

/**
 * Right where the person wrote, over nothing else. Where that goes with the same press or key, it is told wherever the window tells things.
 * Whoever goes on there has seen it, unless it `mustBeRead`: then it is told again whenever that place goes.
 */
export function informAt(field: Element | null, text: string, mustBeRead = false): void {
  const tell = () => void inform(text)
  if (!field?.isConnected) return tell()
  let isSeen = false
  const goOn = () => void (isSeen = !mustBeRead)
  for (const act of ['pointerdown', 'keydown']) addEventListener(act, goOn, { capture: true, once: true })
  showNote(text, field, () => isSeen || tell())
}

/** Whoever goes on with what was explained may not have looked up yet. What was closed stays closed. */
export async function keepInformed(text: string): Promise<void> {
  if (isPalette()) return sendCommand('ui.inform', { text, again: true })
  if (isNoted(text)) return showNote(text)
  const { isInformed, showInfo } = await import('./toast.ts')
  if (isInformed(text)) showInfo(text)
}

/** Where there is a place for notices it answers false: they come there. */
export function informHere(text: string): boolean {
  if (showsPlanner(viewOfWindow()) || document.querySelector('.sh-notices')) return false
  showNote(text)
  return true
}
