// Pictures that are pasted into the planner window or dropped on it, and what ends all work on photos.
import { photoText } from '../../core/photos/texts.ts'
import { plannerStore } from '../../store/planner-store.ts'
import { lockStateStore } from '../../store/shared/lock.ts'
import { sharedStore } from '../../store/shared/view-state.ts'
import { imageFilesOf } from '../../ui/images/files.ts'
import { isEditableTarget, isOverlayOpen } from '../../ui/input/focus.ts'
import { nowMs } from '../../ui/input/motion.ts'
import { showInfo } from '../../ui/overlays/toast.ts'
import { onPaperToolsClose } from '../../ui/state/paper-tools.ts'
import { currentPhotoTarget } from '../../ui/state/photo-targets.ts'
import { withPhotos } from './entry.ts'
import { cancelPhotoJob, endPhotoErrands } from './job.ts'

const NOTICE_PAUSE_MS = 1500
/** Marks an editor that takes pictures by itself while it is there. */
const OTHER_TAKER = '[data-takes-pictures]'

export function servePhotos(): () => void {
  const stops = [
    installPhotoPasteDrop(),
    onPaperToolsClose(cancelPhotoJob),
    lockStateStore.subscribe((now, before) => now.locked && !before.locked && endPhotoErrands()),
    plannerStore.subscribe((now, before) => now.dataOf !== before.dataOf && endPhotoErrands()),
  ]
  return () => stops.forEach((stop) => stop())
}

/** A diary page takes its drops itself; this hears what nobody took. */
function installPhotoPasteDrop(): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let toldAt = -Infinity
  const tellOnlyDiary = () => {
    if (nowMs() - toldAt < NOTICE_PAUSE_MS) return
    toldAt = nowMs()
    showInfo(photoText('photo.onlyDiary'))
  }

  /** Left to the browser, the file would open in place of the planner. */
  const swallow = (event: DragEvent) => {
    if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return
    event.preventDefault()
    const onPage =
      event.target instanceof Element && event.target.closest('[data-page-kind]') && !event.target.closest(OTHER_TAKER)
    if (event.type === 'drop' && onPage && imageFilesOf(event.dataTransfer).length) tellOnlyDiary()
  }
  addEventListener('dragover', swallow, { signal })
  addEventListener('drop', swallow, { signal })

  const paste = (event: ClipboardEvent) => {
    if (event.defaultPrevented || isOverlayOpen() || document.querySelector(`${OTHER_TAKER}, main[inert]`)) return
    // A field takes text alone: what was copied as both stays its own, and it would swallow a mere picture without a word.
    const inField = isEditableTarget(event.target) || isEditableTarget(document.activeElement)
    if (inField && event.clipboardData?.getData('text')) return
    const [files, target] = [imageFilesOf(event.clipboardData), currentPhotoTarget()]
    if (!files.length || (!target && !['daily', 'weekly'].includes(sharedStore.getState().kind))) return
    event.preventDefault()
    if (target) withPhotos(({ addPhotosToPage }) => addPhotosToPage(files, target))
    else tellOnlyDiary()
  }
  addEventListener('paste', paste, { signal })
  return () => listening.abort()
}
