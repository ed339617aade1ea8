// Files that the user chooses: saving a text, opening a backup, picking photos, and showing where a file lies.
import { open, readFile, realpath, stat } from 'node:fs/promises'
import { basename, dirname, extname } from 'node:path'
import type { PickedImage, SavedFile } from '../../bridge/contract.ts'
import { translate } from '../../core/texts/translate.ts'
import { DataFolder } from '../data/folder.ts'
import { safeFileName } from '../../core/base/file-name.ts'
import { explainFailure } from '../../services/data/failures.ts'
import { messageOf } from '../../core/base/errors.ts'
import { atomicWriteNow } from '../data/write.ts'
import type { DesktopWindow, SaveChoice } from '../desktop/contract.ts'
import { askUnlocked } from '../lock/gate.ts'
import type { ReadyThings } from '../windows/ready.ts'
import type { Host } from './host.ts'
import { noteSaveFolder, saveFolder } from './save-folder.ts'

/**
 * Lets a page save, open and show files that the person chooses. A save passes `mayAsk` and then
 * `saveWhereAsked`, which repeats the dialog until the write succeeds or the person gives up.
 * Chosen photos are kept as paths in `picked`, and the page gets only an index with which
 * 'shell.readPickedImage' fetches the bytes. Saved paths go into `exported`, which
 * 'shell.revealPath' looks at before it tests a path against the data folder.
 */
const mostTextBytes = 64 * 1024 * 1024
const mostImageBytes = 40 * 1024 * 1024
const mostImages = 12
const pieceBytes = 1024 * 1024
const canceled = { ok: false, canceled: true } as const

const imageTypes: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  bmp: 'image/bmp',
  heic: 'image/heic',
  heif: 'image/heif',
}

export function serveFiles(host: Host, ready: ReadyThings): void {
  const { bridge, desktop, folder } = host
  const { files, outside } = desktop
  /** What this run has written outside the data folder: the user may ask to see it there. */
  const exported = new Set<string>()
  /** The photos that the user has chosen: a page names no path of its own. */
  const picked: string[] = []

  /** Whoever asked in another window may write here by the time that all planners are read. */
  async function mayAsk(window: DesktopWindow): Promise<boolean> {
    // Nothing has to wait when the asking window has the focus or nobody is writing. Otherwise a
    // notice asks first, and turning it down counts as cancelling the save.
    if (desktop.windows.focused() === window || !(await ready.isWriting())) return true
    const words = { text: translate('파일을 저장할 준비가 됐어요.'), button: translate('저장') }
    // Closing the window withdraws the notice, since its dialog would have nothing to lie over.
    const wanted = await ready.tell(words, (withdraw) => window.on('closed', withdraw))
    if (wanted) window.focus()
    return wanted
  }

  bridge.serve({
    async 'shell.saveTextFile'({ window }, name, text, options): Promise<SavedFile> {
      if (!(await mayAsk(window))) return canceled
      const plain = options?.kind === 'text'
      const usualName = plain ? 'Quillmoor.txt' : translate('Quillmoor 백업.json')
      // Only the last part of the page's name is used: 'a\b\note.json' gives 'note.json', and an
      // empty name gives the usual one.
      const wanted = {
        title: (options?.title || translate('저장하기')).slice(0, 80),
        name: safeFileName(basename(name.replaceAll('\\', '/')) || usualName, extname(usualName)),
        folder: plain ? files.folder('downloads') : await saveFolder(host),
        filters: [
          plain
            ? { name: translate('텍스트 파일'), endings: ['txt'] }
            : { name: translate('Quillmoor 백업 (JSON)'), endings: ['json'] },
        ],
      }
      // The one plain text that is saved is the recovery code.
      const write = (path: string) => atomicWriteNow(path, text, { flush: true, secret: plain })
      const path = await saveWhereAsked((place) => files.save(window, place), wanted, write)
      if (path === null) return canceled
      // Only a backup's folder is remembered. Plain text starts in the downloads folder each time.
      if (!plain) noteSaveFolder(host, path)
      exported.add(path)
      return { ok: true, path, name: basename(path) }
    },

    async 'shell.openTextFile'({ window }) {
      const filters = [{ name: translate('Quillmoor 백업 (JSON)'), endings: ['json'] }]
      // A dismissed dialog and the fallback of `askUnlocked` both give an empty list, so `path` is
      // undefined.
      const [path] = await askUnlocked(() => files.open(window, { filters }), [])
      if (path === undefined) return canceled
      try {
        // The size is checked before reading, so a huge file is not loaded into memory. Exactly 64
        // MiB still passes.
        if ((await stat(path)).size > mostTextBytes)
          return { ok: false, error: translate('파일이 너무 커요 (64MB 넘음).') }
        return { ok: true, text: await readFile(path, 'utf8'), name: basename(path) }
      } catch (error) {
        return { ok: false, error: messageOf(error) }
      }
    },

    async 'shell.pickImageFiles'({ window }, many) {
      // Null in place of a list: the page may use a dialog of its own, and no path is kept here.
      if (files.allowOwnDialog) return files.allowOwnDialog(window).then(() => null)
      const paths = await askUnlocked(
        () =>
          files.open(window, {
            title: translate('사진 넣기'),
            button: translate('넣기'),
            many,
            filters: [
              { name: translate('사진'), endings: Object.keys(imageTypes) },
              { name: translate('모든 파일'), endings: ['*'] },
            ],
          }),
        [],
      )
      // Paths beyond the twelfth are dropped. Ids are given as the checks finish, so they need not
      // follow the order of the list.
      const images = await Promise.all(paths.slice(0, mostImages).map((path) => describeImage(path, picked)))
      return images.filter((image) => image !== null)
    },

    async 'shell.readPickedImage'(_, id, from) {
      const path = picked[id]
      // An id that was never given out has no path and answers null.
      if (path === undefined) return null
      const file = await open(path)
      try {
        // Reads at most 1 MiB from the offset `from`. A file of 2.5 MiB takes offsets 0, 1,048,576
        // and 2,097,152; at the end of the file the answer is empty.
        const { buffer, bytesRead } = await file.read(new Uint8Array(pieceBytes), 0, pieceBytes, from)
        return buffer.subarray(0, bytesRead)
      } finally {
        await file.close()
      }
    },

    async 'shell.revealPath'(_, path) {
      // Matched as the exact string that the save returned.
      if (exported.has(path)) return void (await outside.showFile(path))
      // A link in the data folder must not lead out of it.
      const [real, root] = await Promise.all([realpath(path), realpath(folder.root)]).catch(() => [])
      // A path that cannot be resolved leaves `real` undefined and is passed over in silence, like
      // one outside the folder.
      if (real === undefined || !new DataFolder(root!).contains(real)) return
      await ((await stat(real)).isDirectory() ? outside.openFile(real) : outside.showFile(real))
    },
  })
}

/** Asks for another place until the file is written; null when the person gives up. */
async function saveWhereAsked(
  ask: (place: SaveChoice) => Promise<string | null>,
  wanted: SaveChoice,
  write: (path: string) => Promise<void>,
): Promise<string | null> {
  const path = await askUnlocked(() => ask(wanted), null)
  if (path === null) return null
  try {
    await write(path)
    return path
  } catch (error) {
    const problem = translate('저장하지 못했어요: {message}', { message: explainFailure(error).message })
    // The failed place is offered again together with the reason, so the person can change only
    // what was wrong.
    return saveWhereAsked(ask, { ...wanted, name: basename(path), folder: dirname(path), problem }, write)
  }
}

/**
 * Answers null for folders and for paths that cannot be examined; the caller filters these out.
 */
async function describeImage(path: string, picked: string[]): Promise<PickedImage | null> {
  const file = await stat(path).catch(() => null)
  if (!file?.isFile()) return null
  // 'IMG.JPG' is looked up as 'jpg'. An unknown ending gives an empty type, since the dialog also
  // offers all files.
  const mime = imageTypes[extname(path).slice(1).toLowerCase()] ?? ''
  // `push` answers the new length, so the first photo gets 1 - 1 = 0. One that is too large keeps
  // its name and size but gets a null id and cannot be read.
  return { id: file.size > mostImageBytes ? null : picked.push(path) - 1, name: basename(path), mime, size: file.size }
}
