// What lies under the paper of the touch forms, and how they approach a memo pad.
import { type DeskThemeId, normaliseDeskTheme } from '../../core/desk/theme-ids.ts'
import { usageCount, usageFirstUse, usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from './device-choice.ts'
import { countedSetter, onUnlessRefused } from './options.ts'

export interface DeskChoice {
  readonly theme: DeskThemeId
  readonly eveningLight: boolean
}

const theme = deviceChoice<DeskThemeId>('quillmoor:deskTheme', {
  read: normaliseDeskTheme,
  // The default is stored as no text at all, so choosing it removes the key.
  write: (id) => (id === 'default' ? null : id),
})
/**
 * Only a stored "0" reads as off; with nothing stored the light is on.
 */
const eveningLight = onUnlessRefused('quillmoor:deskEveningLight', '0')

/**
 * Builds a new object at each call, so compare its fields, not the object.
 */
export const readDeskTheme = (): DeskChoice => ({ theme: theme.get(), eveningLight: eveningLight.get() })

/**
 * A patch that changes both parts calls the listener twice, first with the new theme beside the
 * old light.
 */
export function followDeskTheme(listener: () => void): () => void {
  const stops = [theme.follow(listener), eveningLight.follow(listener)]
  return () => stops.forEach((stop) => stop())
}

/**
 * Both hooks run before `select`, so a change of either part renders the component again, even one
 * that `select` ignores.
 */
export function useDeskTheme<Part>(select: (desk: DeskChoice) => Part): Part {
  return select({ theme: theme.use(), eveningLight: eveningLight.use() })
}

/**
 * A part left out stays as it is; `false` is a choice, hence the tests against undefined.
 */
export function setDeskTheme(patch: { readonly theme?: string; readonly eveningLight?: boolean }): void {
  if (patch.theme !== undefined) {
    // Normalised first, so that the count and the store get the same id.
    const id = normaliseDeskTheme(patch.theme)
    usageCount(`bg.change/${id}`)
    usageSettingChanged('background')
    usageFirstUse('bg')
    theme.set(id)
  }
  if (patch.eveningLight !== undefined) {
    usageSettingChanged('evening_light')
    eveningLight.set(patch.eveningLight)
  }
}

/** The desk zooms onto a memo pad before it is written on. */
const writeZoom = onUnlessRefused('quillmoor:writeZoom', '0')
export const writeZoomOn = writeZoom.get
export const useWriteZoom = writeZoom.use
export const setWriteZoom = countedSetter('zoom_writing', writeZoom)

/** Pinching on below the smallest paper leads to the shelf. */
const pinchToShelf = onUnlessRefused('quillmoor:pinchToShelf', '0')
export const pinchToShelfOn = pinchToShelf.get
export const usePinchToShelf = pinchToShelf.use
export const setPinchToShelf = countedSetter('pinch_shelf', pinchToShelf)
