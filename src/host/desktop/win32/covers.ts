// What else of a locked planner could be seen: its previews in the task bar, and the system's dialogs over it.
import type { Size } from '../../../core/base/rect.ts'
import type { Handle, Koffi } from './library.ts'

export interface Covers {
  /** While on, the task bar asks the window for its previews instead of picturing it. */
  askForPreviews(window: Handle, on: boolean): void
  /** Answers with a sheet of one colour, given as "#RRGGBB". */
  sendPreview(window: Handle, which: 'thumbnail' | 'peek', size: Size, color: string): void
  closeDialogs(owners: readonly Handle[]): void
}

const attributes = { onlyOwnPictures: 7, hasOwnPictures: 10 }
const dialogClass = '#32770'
const ownerOf = 4
const closeMessage = 0x10

export function bindCovers(koffi: Koffi): Covers {
  const [dwm, user, gdi] = [koffi.load('dwmapi.dll'), koffi.load('user32.dll'), koffi.load('gdi32.dll')]
  const setAttribute = dwm.func('int32_t __stdcall DwmSetWindowAttribute(intptr_t, uint32_t, void *, uint32_t)')
  const forgetPreviews = dwm.func('int32_t __stdcall DwmInvalidateIconicBitmaps(intptr_t)')
  const setThumbnail = dwm.func('int32_t __stdcall DwmSetIconicThumbnail(intptr_t, intptr_t, uint32_t)')
  const setPeek = dwm.func('int32_t __stdcall DwmSetIconicLivePreviewBitmap(intptr_t, intptr_t, void *, uint32_t)')
  const createBitmap = gdi.func(
    'intptr_t __stdcall CreateDIBSection(intptr_t, void *, uint32_t, void *, intptr_t, uint32_t)',
  )
  const fillBitmap = gdi.func('int32_t __stdcall SetBitmapBits(intptr_t, uint32_t, void *)')
  const deleteObject = gdi.func('int __stdcall DeleteObject(intptr_t)')
  const findWindow = user.func('intptr_t __stdcall FindWindowExW(intptr_t, intptr_t, str16, str16)')
  const relative = user.func('intptr_t __stdcall GetWindow(intptr_t, uint32_t)')
  const post = user.func('int __stdcall PostMessageW(intptr_t, uint32_t, uintptr_t, intptr_t)')

  return {
    askForPreviews(window, on) {
      for (const attribute of Object.values(attributes)) setAttribute(window, attribute, Int32Array.of(Number(on)), 4)
      forgetPreviews(window)
    },
    sendPreview(window, which, { width, height }, color) {
      // BITMAPINFOHEADER: rows from the top, one plane of 32 bits.
      const head = Int32Array.of(40, width, -height, 1 | (32 << 16), 0, 0, 0, 0, 0, 0)
      const bitmap: Handle = createBitmap(0, head, 0, Buffer.alloc(8), 0, 0)
      if (!bitmap) return
      const pixels = new Uint32Array(width * height).fill(0xff000000 | Number.parseInt(color.slice(1), 16))
      fillBitmap(bitmap, pixels.byteLength, pixels)
      if (which === 'thumbnail') setThumbnail(window, bitmap, 0)
      else setPeek(window, bitmap, null, 0)
      deleteObject(bitmap)
    },
    closeDialogs(owners) {
      const isOurs = (window: Handle): boolean => {
        const owner: Handle = relative(window, ownerOf)
        // A dialog may have asked a question of its own.
        return Boolean(owner) && (owners.some((each) => BigInt(each) === BigInt(owner)) || isOurs(owner))
      }
      for (let dialog: Handle = 0; (dialog = findWindow(0, dialog, dialogClass, null));)
        if (isOurs(dialog)) post(dialog, closeMessage, 0, 0)
    },
  }
}
