// What a folded palette or a bar shows of the tool in hand.
import { InkLimits, type InkTool, type MARKER_COLOURS } from '../../core/ink/limits.ts'
import type { Category } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import type { IconName } from '../../ui/icons/icon.tsx'
import { inkToolLabel } from '../ink/tool-menu.ts'

/**
 * Each variant carries exactly one key, so whoever draws a look can tell them apart by which key
 * is present. `pen` is a CSS colour with its `#`; `marker` is a key and not a colour.
 */
export type ToolLook =
  | { readonly pen: string }
  | { readonly eraser: true }
  | { readonly icon: IconName }
  | { readonly marker: string }

/**
 * Three tool names are matched first; whatever else comes in counts as a highlighter, whose look
 * depends on `category`.
 */
export function handleToolLook(
  tool: string,
  category: number,
  pens: readonly Category[],
  marker: { readonly key: string; readonly name: string },
): { readonly look: ToolLook; readonly name: string } {
  if (tool === 'eraser') return { look: { eraser: true }, name: translate('지우개') }
  if (tool === 'note') return { look: { icon: 'pencil' }, name: translate('글씨') }
  if (tool === 'meal') return { look: { marker: marker.key }, name: marker.name }
  // An id without a match still gets a colour, that of the first pen, but the name without a
  // category. With no pens at all the look is `#CFCFD4`.
  const pen = pens.find(({ id }) => id === category)
  return {
    look: { pen: `#${(pen ?? pens[0])?.hex ?? 'CFCFD4'}` },
    name: pen ? translate('{name} 형광펜', { name: pen.name }) : translate('형광펜'),
  }
}

/** Of one that only writes by hand. */
export const handToolLook = (
  tool: InkTool,
  marker: (typeof MARKER_COLOURS)[number],
): { readonly look: ToolLook; readonly name: string } => ({
  look: tool === 'marker' ? { pen: `#${InkLimits.colors[marker]}` } : { icon: 'pencil' },
  name: inkToolLabel(tool),
})
