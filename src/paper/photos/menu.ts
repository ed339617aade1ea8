// What a photo offers when it is right-clicked.
import { frameColour } from '../../core/photos/frames.ts'
import { DIARY_PHOTO_FRAMES, storedTone, tonesOf } from '../../core/photos/record.ts'
import { photoText } from '../../core/photos/texts.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { deletePhoto, editPhotoCaption, type PhotoOnPage, recropPhoto, refitPhoto, replacePhoto } from './changes.ts'

/**
 * Reads `photo.read` anew at each call, so the check marks, the tones and the caption item follow
 * the frame that the photo has when the menu is drawn.
 */
export function photoMenu(on: PhotoOnPage): MenuItem[] {
  const { page, photo } = on
  const { fr, tone } = photo.read
  const frames = DIARY_PHOTO_FRAMES.map((frame) => ({
    label: photoText(`frame.${frame}`),
    checked: frame === fr,
    // Tones belong to a frame. Choosing the frame that is already set hands its present tone back,
    // so a photo with a black tone does not lose it; another frame starts with null, its usual
    // tone.
    onSelect: () => refitPhoto(on, { fr: frame, ft: frame === fr ? storedTone(fr, tone) : null }, 'photoFrame'),
  }))
  const tones = tonesOf(fr).map((own) => ({
    label: photoText(`tone.${own}`),
    swatch: frameColour(fr, own),
    checked: own === tone,
    onSelect: () => refitPhoto(on, { ft: storedTone(fr, own) }, 'photoFrame'),
  }))
  const order = (where: 'front' | 'back') => ({
    label: photoText(`photo.${where}`),
    onSelect: () => void page.planner.diary.orderPhoto(page.bookId, photo.ns, photo.id, where),
  })
  // An empty array spread into the list adds nothing: a frame without tones gets no tone submenu,
  // and a frame other than 'instant' no caption item. The separators stand outside these
  // conditions, so neither of them ends up beside the other.
  return [
    { label: photoText('photo.recrop'), onSelect: () => void recropPhoto(on) },
    { kind: 'submenu', nest: true, label: photoText('photo.frame'), items: frames },
    ...(tones.length ? [{ kind: 'submenu', nest: true, label: photoText('photo.tone'), items: tones } as const] : []),
    ...(fr === 'instant' ? [{ label: photoText('photo.caption'), onSelect: () => void editPhotoCaption(on) }] : []),
    { kind: 'separator' },
    order('front'),
    order('back'),
    { kind: 'separator' },
    { label: photoText('photo.replace'), onSelect: () => void replacePhoto(on) },
    { label: photoText('photo.delete'), danger: true, onSelect: () => deletePhoto(on) },
  ]
}
