// Where the files of pictures come from: a dialog, a drop or the clipboard.
import { getBridge } from '../../bridge/current.ts'
import { pickFiles } from '../../bridge/pick-files.ts'
import type { PickedImage } from '../../bridge/records.ts'
import { throughWindow } from '../input/coming-window.ts'

/** Stand-ins for chosen files that were too long to be read. */
export const unreadFiles = new WeakSet<Blob>()

const DESKTOP_TYPES = 'image/jpeg,image/png,image/webp,image/gif,image/bmp,.jpg,.jpeg,.png,.webp,.gif,.bmp'

export function isImageFile({ type, name }: Pick<File, 'type' | 'name'>): boolean {
  return type.startsWith('image/') || /\.(?:jpe?g|png|webp|gif|bmp|hei[cf]|avif|tiff?)$/i.test(name)
}

export function imageFilesOf(transfer: DataTransfer | null): File[] {
  if (!transfer) return []
  const items = [...transfer.items].flatMap((item) => item.getAsFile() ?? []).filter(isImageFile)
  return items.length ? items : [...transfer.files].filter(isImageFile)
}

/** Empty when nothing was chosen. A file that is too large comes all the same, and its import says so. */
export async function pickImageFiles(touchForm: boolean, multiple: boolean): Promise<File[]> {
  if (touchForm) return pickFiles('image/*', multiple)
  return throughWindow(() => pickOnDesktop(multiple))
}

async function pickOnDesktop(multiple: boolean): Promise<File[]> {
  try {
    const chosen = await getBridge().shell.pickImageFiles?.(multiple)
    if (!chosen) return await pickFiles(DESKTOP_TYPES, multiple)
    const files: File[] = []
    for (const picked of chosen) files.push(await fetchPicked(picked))
    return files
  } catch {
    return []
  }
}

async function fetchPicked({ id, name, mime, size }: PickedImage): Promise<File> {
  const pieces: Blob[] = []
  for (let at = 0; id !== null && at < size; at += pieces.at(-1)!.size) {
    const piece = await getBridge().shell.readPickedImage?.(id, at)
    if (!piece?.length) break
    pieces.push(new Blob([piece as Uint8Array<ArrayBuffer>]))
  }
  const file = new File(pieces, name, { type: mime })
  if (id === null) unreadFiles.add(file)
  return file
}
