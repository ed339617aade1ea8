// What this window knows of the planners' covers, for drawing them small. It asks the planner window, for many at once.
import { useEffect, useLayoutEffect } from 'react'
import { createStore } from 'zustand/vanilla'
import type { SmallLook } from '../../../bridge/commands/cover.ts'
import { getBridge } from '../../../bridge/current.ts'
import type { BookEntry } from '../../../core/records/types.ts'
import { requestCommand } from '../../../ui/commands.ts'
import { storeHook } from '../../../ui/state/store-hook.ts'

export const MOST_ASKED = 60
const CHANGED_MESSAGE = 'cover.changed'
const BATCH_MS = 60
/** One width for all, so that one stored picture serves every window. */
const FACE_WIDTH = 180

type ById<Value> = Readonly<Record<string, Value | undefined>>

interface CoverPictures {
  /** Of standard covers with a photo. */
  readonly urls: ById<string>
  /** Of free covers. */
  readonly faces: ById<{ readonly url: string }>
  readonly looks: ById<SmallLook>
  /** Made in this window; they stand in where there is no face. */
  readonly localFaces: ById<string>
}

export const coverThumbStore = createStore<CoverPictures>(() => ({ urls: {}, faces: {}, looks: {}, localFaces: {} }))
const usePictures = storeHook(coverThumbStore)

/** The entry that each planner's pictures were asked for; a planner is missing here once they may be old. */
const askedFor = new Map<string, string>()
/** How many small books show each planner now. */
const shown = new Map<string, number>()
const pending = new Set<string>()
let timer: ReturnType<typeof setTimeout> | undefined
let asking = Promise.resolve()
let listening = false

export function useCoverPictures({ id, name, cover }: Pick<BookEntry, 'id' | 'name' | 'cover'>) {
  useLayoutEffect(() => {
    listenForChanges()
    shown.set(id, (shown.get(id) ?? 0) + 1)
    return () => void shown.set(id, shown.get(id)! - 1)
  }, [id])
  useEffect(() => {
    const entry = `${cover} ${name}`
    if (askedFor.get(id) !== entry) requestCoverPictures([id])
    askedFor.set(id, entry)
  }, [id, name, cover])
  return {
    photo: usePictures(({ urls }) => urls[id]),
    face: usePictures(({ faces, localFaces }) => faces[id]?.url ?? localFaces[id]),
    look: usePictures(({ looks }) => looks[id]),
  }
}

export function requestCoverPictures(ids: readonly string[]): void {
  for (const id of ids) pending.add(id)
  clearTimeout(timer)
  timer = setTimeout(() => {
    const all = [...pending]
    pending.clear()
    // One batch after the other: an old answer must not come after a newer one.
    for (let at = 0; at < all.length; at += MOST_ASKED) asking = asking.then(() => ask(all.slice(at, at + MOST_ASKED)))
  }, BATCH_MS)
}

async function ask(ids: readonly string[]): Promise<void> {
  const take = (map: keyof CoverPictures) => (answer: { ok: boolean; data?: ById<unknown> }) => {
    if (!answer.ok) return ids.forEach((id) => askedFor.delete(id))
    const answered = Object.fromEntries(ids.map((id) => [id, answer.data?.[id]]))
    coverThumbStore.setState((known) => ({ [map]: { ...known[map], ...answered } }))
  }
  await Promise.all([
    requestCommand('cover.thumbs', { ids }).then(take('urls')),
    requestCommand('cover.faces', { ids, w: FACE_WIDTH }).then(take('faces')),
    requestCommand('cover.looks', { ids }).then(take('looks')),
  ])
}

/** Nothing is painted for a planner that is not shown: it is asked for when it is. */
function refreshCoverPicture(id: string): void {
  if (shown.get(id)) requestCoverPictures([id])
  else askedFor.delete(id)
}

/** For the planner window, which tells all. */
export function announceCoverChange(id: string): void {
  refreshCoverPicture(id)
  getBridge().bus.post({ type: CHANGED_MESSAGE, payload: id })
}

function listenForChanges(): void {
  if (listening) return
  listening = true
  getBridge().bus.on(({ type, payload }) => {
    if (type === CHANGED_MESSAGE && typeof payload === 'string') refreshCoverPicture(payload)
  })
}

/** Takes over an object address, and releases the one before. */
export function setLocalFace(id: string, url?: string): void {
  const { localFaces } = coverThumbStore.getState()
  if (localFaces[id] && localFaces[id] !== url) URL.revokeObjectURL(localFaces[id])
  coverThumbStore.setState({ localFaces: { ...localFaces, [id]: url } })
}
