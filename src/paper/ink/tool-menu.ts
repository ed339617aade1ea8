// The paper tools as rows of a page's menu.
import { diaryText } from '../../core/diary/texts.ts'
import { INK_WIDTHS, InkLimits, type InkTool, MARKER_COLOURS, PEN_COLOURS } from '../../core/ink/limits.ts'
import { inkText } from '../../core/ink/texts.ts'
import { toolText } from '../../core/monthly/texts.ts'
import type { MenuItem } from '../../ui/overlays/menus.tsx'
import {
  chooseInk,
  defaultInkTool,
  inkToolHere,
  isDiaryShown,
  paperInk,
  pressInkTool,
  toggleInk,
} from '../../ui/state/paper-tools.ts'
import { pickPhotosForFront } from '../photos/entry.ts'

/**
 * Builds menu rows from the state of the paper tools and hands each choice back to that state. The
 * submenu puts the tools first, then the optional box and photo rows, and ends with the same rows
 * that head the menu while a tool is in hand. The state is read once for each build, so the check
 * marks are a snapshot and a menu has to be built anew to show a change.
 */
export function inkToolLabel(tool: InkTool): string {
  if (tool === 'paint') return diaryText('tool.paint')
  return inkText(tool === 'eraser' ? 'tool.eraser' : `tool.${tool}`)
}

export const INK_TOOL_KEYS: Partial<Record<InkTool, string>> = { pen: ' (P)', eraser: ' (E)' }

/** The colours and widths of the tool in hand. */
export function inkStyleItems(): MenuItem[] {
  const held = paperInk.getState()
  const tool = inkToolHere(held.tool)
  // Only the pen and the marker have styles to choose; for any other tool the list is empty, and
  // callers can spread it without a test.
  if (tool !== 'pen' && tool !== 'marker') return []
  const colours = (tool === 'pen' ? PEN_COLOURS : MARKER_COLOURS).map((name) => ({
    label: inkText(`color.${name}`),
    swatch: `#${InkLimits.colors[name]}`,
    checked: held[tool] === name,
    // The colour goes under the tool's own name, the same key that `checked` reads: for the pen
    // that is `{ tool: 'pen', pen: name }`.
    onSelect: () => chooseInk({ tool, [tool]: name }),
  }))
  const widths = INK_WIDTHS.map((width) => ({
    label: inkText(`width.${width}`),
    checked: held.width === width,
    onSelect: () => chooseInk({ width }),
  }))
  const nested = (label: string, items: readonly MenuItem[]): MenuItem => ({
    kind: 'submenu',
    nest: true,
    label,
    items,
  })
  // Widths are offered for the pen alone, so the marker gets a single submenu.
  return [
    nested(toolText('tools.color'), colours),
    ...(tool === 'pen' ? [nested(toolText('tools.width'), widths)] : []),
  ]
}

/** At the head of the menu while a tool is in hand. */
export function paperToolMenuItems(keys = ''): MenuItem[] {
  if (!paperInk.getState().on) return []
  // `keys` is only text behind the label; it binds no key.
  return [...inkStyleItems(), { label: toolText('tools.hand') + keys, onSelect: () => toggleInk(false) }]
}

export function paperToolsSubmenu(addBox?: () => void): MenuItem {
  const { on, tool: held } = paperInk.getState()
  // The middle place goes to whatever the default tool is at the moment of building. A tool is
  // checked only while `on` is set too, because the state names a held tool even when ink is off.
  const tools = (['pen', defaultInkTool(), 'eraser'] as const).map((tool) => ({
    label: inkToolLabel(tool) + (INK_TOOL_KEYS[tool] ?? ''),
    checked: on && inkToolHere(held) === tool,
    onSelect: () => pressInkTool(tool),
  }))
  const box = addBox ? [{ label: inkText('tool.box'), onSelect: addBox }] : []
  // The box row depends on the caller passing a callback, the photo row on the diary being shown.
  const photo = isDiaryShown() ? [{ label: toolText('tools.photo'), onSelect: pickPhotosForFront }] : []
  const items: MenuItem[] = [...tools, ...box, ...photo, { kind: 'separator' }, ...paperToolMenuItems(' (Esc)')]
  return { kind: 'submenu', nest: true, label: toolText('tools.menu'), items }
}
