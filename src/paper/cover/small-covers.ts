// What the covers of planners show when they are drawn small. A planner that is not open is read once.

import { useEffect } from 'react'
import { createStore } from 'zustand/vanilla'
import { type CoverPattern, coverDesignOf } from '../../core/cover/design.ts'
import { coverCropBox, coverPhotoOf } from '../../core/cover/photo.ts'
import { extBagOf, type HasExt } from '../../core/records/ext-bag.ts'
import { plannerStore, usePlannerStore } from '../../store/planner-store.ts'
import { storeHook } from '../../ui/state/store-hook.ts'
import { imageDataUrl } from '../../core/images/stored.ts'

export interface SmallCover {
  /** Null for a pattern that this version does not know. */
  readonly pattern?: CoverPattern | null
  /** A picture's address. */
  readonly photo?: string
}

const covers = createStore<{ readonly [id: string]: SmallCover }>(() => ({}))
const useCovers = storeHook(covers)
const plain: SmallCover = {}

/** Nothing until it is known, and where the cover has only its colour. */
export function useSmallCover(bookId: string): SmallCover {
  const id = bookId.toUpperCase()
  const open = usePlannerStore(({ dataOf, data }) => (dataOf?.toUpperCase() === id ? extBagOf(data) : null))
  useEffect(() => {
    if (open) void learn(id, { ext: open })
    else void read(id)
  }, [id, open])
  return useCovers((known) => known[id]) ?? plain
}

async function learn(id: string, data: HasExt): Promise<void> {
  covers.setState({ [id]: await smallCover(data) })
}

const asked = new Set<string>()

async function read(id: string): Promise<void> {
  if (asked.has(id) || covers.getState()[id]) return
  if (!asked.size) plannerStore.subscribeBookWritten((written, data) => void learn(written.toUpperCase(), data))
  asked.add(id)
  const data = await plannerStore.peekBook(id, { needle: '"cover"' })
  if (data) await learn(id, data)
  else asked.delete(id)
}

async function smallCover(data: HasExt): Promise<SmallCover> {
  const { art } = coverDesignOf(data)
  if (art.kind === 'pattern') return { pattern: art.pt }
  const photo = art.kind === 'photo' && (await thumbnail(data))
  return photo ? { photo } : plain
}

/** The face of a small book, at twice the size of the largest one. */
const size = { width: 150, height: 244 }
const thumbnails = new Map<string, string>()

async function thumbnail(data: HasExt): Promise<string | null> {
  const found = coverPhotoOf(data)
  if (!found) return null
  const { photo, crop } = found
  const key = JSON.stringify([photo.id, crop])
  const known = thumbnails.get(key)
  if (known) return known
  const picture = new Image()
  picture.src = imageDataUrl(photo)
  try {
    await picture.decode()
  } catch {
    return null
  }
  const canvas = Object.assign(document.createElement('canvas'), size)
  const { x, y, width, height } = coverCropBox(photo.w, photo.h, crop, size.width / size.height)
  canvas.getContext('2d')?.drawImage(picture, x, y, width, height, 0, 0, size.width, size.height)
  const url = canvas.toDataURL('image/jpeg', 0.85)
  thumbnails.set(key, url)
  return url
}
