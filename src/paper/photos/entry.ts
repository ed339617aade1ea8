// The ways in which a photo is asked for. What imports and places it is loaded only then.
import { photoText } from '../../core/photos/texts.ts'
import { awaitWindow } from '../../ui/input/coming-window.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import { currentPhotoTarget, type PhotoTarget } from '../../ui/state/photo-targets.ts'
import { photoErrand } from './job.ts'

export function withPhotos(work: (adding: typeof import('./adding.ts')) => Promise<unknown>): void {
  const errand = photoErrand()
  import('./adding.ts')
    .then((adding) => errand.aborted || work(adding))
    .catch((error: unknown) => console.error('[photos] a photo was not added', error))
}

function pickFor(target: PhotoTarget): void {
  const goBack = awaitWindow()
  withPhotos(({ pickPhotos }) => pickPhotos(target, goBack))
}

/** For the diary page that was worked on last. */
export function pickPhotosForFront(): void {
  const target = currentPhotoTarget()
  if (target) pickFor(target)
}

export function addPhotoMenu(target: PhotoTarget): MenuItem {
  const pick = {
    label: photoText('photo.fromFile'),
    onSelect: () => pickFor(target),
  }
  const paste = {
    label: photoText('photo.paste'),
    onSelect: () => withPhotos(({ pastePhotos }) => pastePhotos(target)),
  }
  const canPaste = typeof navigator.clipboard?.read === 'function'
  return { kind: 'submenu', nest: true, label: photoText('photo.add'), items: canPaste ? [pick, paste] : [pick] }
}
