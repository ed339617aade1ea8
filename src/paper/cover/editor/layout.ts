// How the cover editor arranges itself in the room that it has.
import type { Size } from '../../../core/base/rect.ts'

export type EditorLayout = 'ce-phone' | 'ce-tall' | 'ce-wide'

export function coverEditorLayout(
  { width, height }: Size,
  how: Record<'touch' | 'phone' | 'embedded', boolean>,
): EditorLayout {
  if (how.touch && (how.phone || width < 600)) return 'ce-phone'
  const tall = how.embedded ? width < 640 : width < 880 || (height > 1.08 * width && width < 1100)
  return tall ? 'ce-tall' : 'ce-wide'
}
