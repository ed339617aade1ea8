// The cover of the locked planner, its notices, and what the host asks.
import { useEffect } from 'react'
import { lockCoverText } from '../../core/lock/cover-texts.ts'
import { lockText } from '../../core/lock/texts.ts'
import type { Notice } from '../../store/types.ts'
import { LockCover } from '../lock/lock-screen.tsx'
import { lockCoverColor } from '../lock/lock-wiring.ts'
import { hostDrawings, HostQuestions } from '../shell/host-questions.tsx'
import { NoticeList } from '../shell/notices.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy } from './scenes.ts'

export const scenes = [
  ...drawnBy(LockScene, [
    { name: 'lock', width: 639, height: 1000 },
    { name: 'lock_en', width: 1277, height: 860, lang: 'en' },
  ]),
  ...drawnBy(NoticesScene, [{ name: 'notices', width: 639, height: 460 }]),
  ...drawnBy(SavePlaceScene, [{ name: 'save_place', width: 639, height: 460, optIn: true }]),
]

/**
 * The cover gets what it shows through its props and nothing is loaded first, so the scene reports
 * ready at its first render.
 */
function LockScene() {
  useSnapReady(true)
  return <LockCover colour={lockCoverColor(6)} note={lockCoverText('helloBusy')} busy={false} onUnlock={() => {}} />
}

/**
 * Three levels, of which only the error has a title and an action, so the list is seen with and
 * without them.
 */
const notices: readonly Notice[] = [
  { id: 'a', level: 'info', message: lockText('unavailableNow') },
  { id: 'b', level: 'warning', message: lockText('needDeviceLock.win') },
  {
    id: 'c',
    level: 'error',
    title: lockCoverText('locked'),
    message: lockCoverText('reinstall'),
    action: 'showBackups',
  },
]

function NoticesScene() {
  useSnapReady(true)
  return <NoticeList notices={notices} onDismiss={() => {}} onAction={() => {}} />
}

function SavePlaceScene() {
  useEffect(() => {
    const asked = new AbortController()
    // Nobody awaits the answer, as the picture is of the open question. React runs the effects of
    // a child before those of its parent, so `HostQuestions` is already mounted when this asks.
    void hostDrawings.savePlace({ folder: '/home/quill', name: 'planner.pdf' }, asked.signal)
    // Tells whoever holds the signal that the asker has gone with its scene.
    return () => asked.abort()
  }, [])
  useSnapReady(true)
  return <HostQuestions />
}
