// Where sync shows outside the settings: on the palette, on the shelf, over a field, and in a notice.
import { useEffect, useState } from 'react'
import { DeskHome } from '../../book/shelf/desk-home.tsx'
import type { SnapScene } from '../../core/snap/scenes.ts'
import { syncShellStatus } from '../../core/sync/status-texts.ts'
import { INITIAL_SYNC_VIEW, type SyncView } from '../../core/sync/view.ts'
import { currentLanguage, translate } from '../../core/texts/translate.ts'
import { RemoteTypingHint } from '../../paper/fields/remote-hint.tsx'
import { PaperViewContext, plainPaper } from '../../paper/frame/page-context.ts'
import { PageFace } from '../../paper/page-face.tsx'
import { sampleDay, samplePlanner } from '../../paper/sample-planner.ts'
import { commentEditKey, taskEditKey } from '../../store/edit-keys.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { syncViewStore } from '../../store/shared/sync-view.ts'
import { deletedElsewhereNotice, lostNotices, openBookDeletedNotice } from '../../sync/controller/adapter.ts'
import { editMarkStore } from '../../ui/state/edit-marks.ts'
import { beginEdit } from '../../ui/state/editing.ts'
import { SettingsButton } from '../palette/settings-button.tsx'
import { NoticeList } from '../shell/notices.tsx'
import { useSnapReady } from './ready.ts'
import { drawnBy, inBothLanguages } from './scenes.ts'
import { fillShelf } from './shelf-scenes.tsx'
import '../palette/palette.css'

/**
 * Draws the traces sync leaves outside the settings, from states made up here. The palette and
 * notice scenes hand their values straight to the components and are ready at once. The shelf and
 * field scenes write to the shared stores first, and report ready when the shelf is filled or a
 * short timer has run out.
 */
export const scenes = [
  ...drawnBy(BadgesScene, inBothLanguages([{ name: 'sync_palette', width: 560, height: 380 }])),
  ...drawnBy(ShelfScene, inBothLanguages([{ name: 'sync_shelf', width: 639, height: 1000 }])),
  ...drawnBy(NoticesScene, inBothLanguages([{ name: 'sync_deleted', width: 639, height: 300 }])),
  ...drawnBy(
    FieldScene,
    ['task:typing', 'task:held', 'comment:typing', 'comment:held'].flatMap((variant) =>
      inBothLanguages([{ name: `sync_${variant.replace(':', '_')}`, width: 639, height: 1000, variant }]),
    ),
  ),
]

/**
 * Taken once and used both for the last sync and as the present time of the badges, so their
 * distance stays exactly 180,000 ms, three minutes, however late a row is drawn.
 */
const now = Date.now()
/**
 * The change is spread last and wins over the defaults: { state: 'offline', pending: 3 } replaces
 * the idle state but stays ready, known and in a group.
 */
const viewOf = (change: Partial<SyncView>): SyncView => ({
  ...INITIAL_SYNC_VIEW,
  ready: true,
  known: true,
  inGroup: true,
  state: 'idle',
  lastSyncAt: now - 180_000,
  ...change,
})

/**
 * The order here is the order of the rows. Seven rows of 47 px and twice 24 px of padding make 377
 * px of the picture's 380, so an eighth state needs a higher picture.
 */
const states: readonly Partial<SyncView>[] = [
  { state: 'off' },
  { state: 'idle' },
  { state: 'syncing' },
  { state: 'offline', pending: 3 },
  { state: 'error' },
  { state: 'idle', recoveryPending: true },
  { state: 'removed' },
]

function BadgesScene() {
  useSnapReady(true)
  return (
    <div className="qm-ui" style={{ position: 'fixed', inset: 0, padding: 24, background: '#f6f4ef' }}>
      {states.map((state, at) => {
        // There may be no status for a state; the button is drawn all the same and the text beside
        // it stays empty.
        const status = syncShellStatus(viewOf(state), now)
        return (
          <div key={at} style={{ display: 'flex', alignItems: 'center', gap: 16, height: 47, fontSize: 13 }}>
            <SettingsButton status={status} />
            {status?.spoken}
          </div>
        )
      })}
    </div>
  )
}

function ShelfScene() {
  const [filled, setFilled] = useState(false)
  // The sync view is set before the shelf is filled, and DeskHome mounts after both, so its first
  // render already finds books and status.
  useEffect(() => {
    syncViewStore.setState(viewOf({}))
    void fillShelf(2).then(() => setFilled(true))
  }, [])
  useSnapReady(filled)
  return filled && <DeskHome kind="daily" onNewPlanner={() => {}} />
}

function NoticesScene() {
  useSnapReady(true)
  const book = { name: translate('내 플래너') }
  // One book is used for the notice of a single planner and, three times over, for the notice of
  // several.
  const messages = [
    openBookDeletedNotice(),
    ...lostNotices({ texts: ['coffee 4,500'], painted: ['1. 3. 9:00–10:30'], brought: ['rice 30,000'] }),
    deletedElsewhereNotice([book]),
    deletedElsewhereNotice([book, book, book]),
  ]
  // The text doubles as the id, so the ids differ just as long as no two messages read the same.
  const notices = messages.map((message) => ({ id: message, level: 'info', message }) as const)
  return <NoticeList notices={notices} onDismiss={() => {}} onAction={() => {}} />
}

function FieldScene({ scene }: { scene: SnapScene }) {
  const [isMarked, setMarked] = useState(false)
  // Runs during the first render, before PageFace below reads the planner store. An effect would
  // come too late, as the children render before it. The state itself is not used.
  useState(() => {
    const { entry, data } = samplePlanner(currentLanguage())
    plannerStore.useMemoryBook(entry, data)
  })
  useEffect(() => {
    // "task:held" marks the fourth task of the sample day as held, while "comment:typing" puts the
    // key of the day's comment under key instead of held.
    const [field, mark] = scene.variant!.split(':')
    const task = plannerStore.getState().day(sampleDay).tasks[3]!
    const key = field === 'task' ? taskEditKey(sampleDay, task.id) : commentEditKey(sampleDay)
    beginEdit(key)
    editMarkStore.setState(mark === 'held' ? { held: key } : { key })
    // The third argument is handed on to the callback, so this calls setMarked(true) after 300 ms.
    // The cleanup drops the timer if the scene changes or goes away sooner.
    const timer = setTimeout(setMarked, 300, true)
    return () => clearTimeout(timer)
  }, [scene])
  useSnapReady(isMarked)
  return (
    <PaperViewContext value={{ ...plainPaper, strands: 'always' }}>
      <PageFace kind="daily" day={sampleDay} week={sampleDay} front={null} interactive />
      <RemoteTypingHint />
    </PaperViewContext>
  )
}
