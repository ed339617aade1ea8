// The app's folder, as the services ask for it.
import { messageOf } from '../../core/base/errors.ts'
import { type TextInPieces, wholeText } from '../../bridge/records.ts'
import type { DataFiles } from '../../services/data/files.ts'
import { isMissing } from './calls.ts'
import type { NativeFiles } from './native.ts'

/** What is handed to the shell or a worker is copied while the page stands still: this much takes a moment that nobody notices. */
const SLICE_LENGTH = 32 * 1024

const piecesOf = (whole: string | TextInPieces) => (typeof whole === 'string' ? [whole] : whole.pieces)

export const lengthOf = (whole: string | TextInPieces): number =>
  piecesOf(whole).reduce((sum, { length }) => sum + length, 0)

/**
 * No slice ends between the two halves of a character: each is encoded by itself. A text in pieces is never joined whole, which
 * takes longer than all else that a save does at once.
 */
export function* slicesOf(whole: string | TextInPieces): Generator<{ text: string; last: boolean }> {
  let parts: string[] = []
  let room = SLICE_LENGTH
  for (const piece of piecesOf(whole))
    for (let from = 0, to = 0; from < piece.length; from = to) {
      if (room <= 0) {
        yield { text: parts.join(''), last: false }
        parts = []
        room = SLICE_LENGTH
      }
      to = Math.min(from + room, piece.length)
      if (piece.codePointAt(to - 1)! > 0xffff) to++
      parts.push(piece.slice(from, to))
      room -= to - from
    }
  yield { text: parts.join(''), last: true }
}

export function nativeFileApi(native: NativeFiles, root: string): DataFiles {
  let appends = true
  let count = 0

  /** False when the shell takes texts only whole. */
  async function writeInSlices(
    path: string,
    whole: string | TextInPieces,
    mayLand?: Promise<unknown>,
  ): Promise<boolean> {
    const temporary = `${path}.tmp-${Date.now()}-${++count}`
    try {
      for (const { text, last } of slicesOf(whole)) await native.appendText({ path: temporary, text, flush: last })
      await mayLand
      await native.rename({ from: temporary, to: path })
    } catch (error) {
      await native.remove({ path: temporary, recursive: false }).catch(() => {})
      if (!isMissing(error)) throw error
      appends = false
    }
    return appends
  }

  return {
    fullPath: (path) => (path === '' ? root : `${root}/${path}`),
    async readText(path) {
      try {
        const { status, text, code, error } = await native.readText({ path })
        if (status === 'ok') return { status, text: text?.replace(/^\uFEFF/, '') ?? '' }
        if (status === 'missing') return { status }
        return { status: 'error', error: `${code || 'EIO'}: ${error || 'unreadable'}` }
      } catch (error) {
        return { status: 'error', error: `EIO: ${messageOf(error)}` }
      }
    },
    async writeAtomic(path, text, mayLand) {
      const written = appends && lengthOf(text) > SLICE_LENGTH && (await writeInSlices(path, text, mayLand))
      await mayLand
      if (!written) await native.writeAtomic({ path, text: wholeText(text) })
    },
    copyNoReplace: async (from, to) => (await native.copyNoReplace({ from, to })).copied,
    sameBytes: async (a, b) => (await native.sameBytes({ a, b })).same,
    list: async (path) => (await native.list({ path })).names,
    async stat(path) {
      const { exists, dir = false, size = 0, mtime = 0 } = await native.stat({ path })
      return exists ? { dir, size, mtime } : null
    },
    mkdirs: (path) => native.mkdirs({ path }),
    rename: (from, to) => native.rename({ from, to }),
    copyFile: (from, to) => native.copyFile({ from, to }),
    remove: (path, recursive = false) => native.remove({ path, recursive }),
  }
}
