// What holds for as long as the cover editor shows: its focus, the clipboard, and when it must give way.
import { type RefObject, useEffect, useLayoutEffect } from 'react'
import { chooseCoverItem, endCoverEditing, storePendingEdits } from '../../../store/cover-editor/pending.ts'
import { closeCoverEditor, pruneStaleCoverImages } from '../../../store/cover-editor/run.ts'
import { coverEditor, coverEditorStore, type CoverRun } from '../../../store/cover-editor/state.ts'
import { catchUpGate, checkCaughtUp } from '../../../store/shared/catch-up-gate.ts'
import { useLockState } from '../../../store/shared/lock.ts'
import { imageFilesOf } from '../../../ui/images/files.ts'
import { pressEscape } from '../../../ui/input/back-step.ts'
import { isNobodys } from '../../../ui/input/type-ahead.ts'
import { addCoverFiles } from './add-files.ts'
import { isTypedInto } from './keys.ts'

const STATUS_MS = 4200

export function useEditorLife(run: CoverRun, hasPlanner: boolean): void {
  const locked = useLockState((lock) => lock.locked)
  useEffect(() => {
    if (locked || !hasPlanner) closeCoverEditor({ quiet: true })
  }, [locked, hasPlanner])

  useEffect(() => run.store.holdDraft(storePendingEdits), [run])

  // Before other devices were heard, a picture may look unused that one of their layers shows.
  useEffect(() => {
    const prune = () => void pruneStaleCoverImages(Date.now())
    if (checkCaughtUp()) return prune()
    const stop = catchUpGate.onOpen(() => {
      stop()
      prune()
    })
    return stop
  }, [run])

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined
    const stop = coverEditorStore.subscribe(({ line }, before) => {
      if (!line || line === before.line) return
      clearTimeout(timer)
      timer = setTimeout(() => coverEditorStore.setState({ line: null }), STATUS_MS)
    })
    addEventListener('paste', pastePictures)
    return () => {
      stop()
      clearTimeout(timer)
      removeEventListener('paste', pastePictures)
    }
  }, [])

  useLayoutEffect(() => {
    const name = run.embedded ? 'ce-embedded-on' : 'ce-on'
    document.body.classList.add(name)
    return () => document.body.classList.remove(name)
  }, [run])
}

/** The system's back button ends one thing at a time. An embedded editor with nothing left passes the press to its host. */
export function stepBack(closeSheet: (() => void) | null): boolean {
  const { open, writing, mode, sel } = coverEditor()
  if (document.querySelector('[data-ce-pop], [role="menu"]')) pressEscape()
  else if (writing || mode !== 'select') endCoverEditing()
  else if (sel) chooseCoverItem(null)
  else if (closeSheet) closeSheet()
  else if (open?.embedded) return false
  else closeCoverEditor()
  return true
}

function pastePictures(event: ClipboardEvent): void {
  const files = isTypedInto(event.target) ? [] : imageFilesOf(event.clipboardData)
  if (!files.length) return
  event.preventDefault()
  const { sel } = coverEditor()
  void addCoverFiles(files, sel?.kind === 'photo' ? { slot: sel.id } : {})
}

/**
 * Keys reach the editor only through the focus, so it takes that whenever nobody has it. An embedded one gives it back to nobody: Enter would
 * press again what led there, and not go on.
 */
export function useKeptFocus(root: RefObject<HTMLElement | null>, isEmbedded: boolean): void {
  useEffect(() => {
    const before = document.activeElement
    const take = () => root.current?.focus({ preventScroll: true })
    // A control that is removed or disabled loses the focus without telling.
    const lost = () => isNobodys() || document.activeElement?.matches(':disabled')
    const regain = () => requestAnimationFrame(() => lost() && take())
    const watcher = new MutationObserver(regain)
    if (!root.current?.contains(before)) take()
    if (root.current) watcher.observe(root.current, { childList: true, subtree: true, attributeFilter: ['disabled'] })
    addEventListener('focusout', regain)
    return () => {
      watcher.disconnect()
      removeEventListener('focusout', regain)
      if (!isEmbedded && before instanceof HTMLElement && !isNobodys(before)) before.focus({ preventScroll: true })
    }
  }, [root, isEmbedded])
}
