// The tools that write by hand, for as long as an inserted page is open.
import type { CSSProperties } from 'react'
import { diaryText } from '../../core/diary/texts.ts'
import { InkLimits, type InkTool } from '../../core/ink/limits.ts'
import { toolText } from '../../core/monthly/texts.ts'
import { photoText } from '../../core/photos/texts.ts'
import { INK_TOOL_KEYS, inkToolLabel } from '../../paper/ink/tool-menu.ts'
import { PalettePenArt, PEN_ART, WritingPenArt } from '../../paper/pens/tool-art.tsx'
import { useMirror } from '../../store/shared/mirror.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { sendCommand } from '../../ui/commands.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { defaultInkTool, type PaperToolsSummary, usePaperToolsMirror } from '../../ui/state/paper-tools.ts'
import { UprightArt } from './art.tsx'
import { ChipFace } from './chips.tsx'
import { usePaletteCard } from './context.ts'
import { ToolLabel } from './pens.tsx'

/**
 * `diary` adds the photo button, which makes this the longest form of the group. With `on` false
 * no tool in the unseen copy looks pressed.
 */
const largest: PaperToolsSummary = {
  shown: true,
  diary: true,
  on: false,
  tool: 'pen',
  pen: 'black',
  marker: 'yellow',
  paint: 0,
}

/** The unseen copy tells the stage how much room to keep for the group. */
export function PalettePaperTools() {
  // The stage subtracts the used group from the kept one: 120 pixels kept and 80 used leave a
  // reserve of 40. It looks both wrappers up once, when the body is attached, so the second stays
  // in the page even while it is empty; if it came and went, its size would no longer be observed.
  const tools = usePaperToolsMirror()
  return (
    <>
      <div data-reserve="" inert aria-hidden>
        <PaperToolGroup tools={largest} />
      </div>
      <div data-reserve-used="">{tools?.shown && <PaperToolGroup tools={tools} />}</div>
    </>
  )
}

/**
 * Draws both the visible group and the unseen copy, so a change to its layout alters the kept room
 * along with it. The second tool depends on `diary`, and the heading is left out in a row.
 */
function PaperToolGroup({ tools }: { tools: PaperToolsSummary }) {
  const { isRow } = usePaletteCard()
  // At the shelf the group becomes inert but stays in the page, so it goes on taking its room.
  const atHome = useShared(({ ext }) => ext.deskHome === true)
  const name = toolText('tools.group')
  return (
    <div
      className="pal-group pal-paper"
      data-paper-tools=""
      role="group"
      aria-label={name}
      title={toolText('tools.groupHelp')}
      inert={atHome}
    >
      {!isRow && <span aria-hidden>{name}</span>}
      <PaperTool tool="pen" tools={tools} />
      <PaperTool tool={defaultInkTool(tools.diary)} tools={tools} />
      {tools.diary && (
        <button
          type="button"
          className="qm-ui pal-chip"
          title={toolText('tools.photo')}
          onClick={() => sendCommand('ink.photo')}
        >
          <ChipFace icon={<KitIcon name="photo" size={13} />} text={photoText('tool.photo')} />
        </button>
      )}
    </div>
  )
}

function PaperTool({ tool, tools }: { tool: InkTool; tools: PaperToolsSummary }) {
  const { side } = usePaletteCard()
  // The painting colour is that of the category with the id in `paint`, else of the first
  // category. With no categories it is undefined, and the next line falls back to the marker's
  // colour.
  const paint = useMirror(({ categories }) => (categories.find(({ id }) => id === tools.paint) ?? categories[0])?.hex)
  // Hex values carry no # of their own. Only the paint tool looks at the category; the pen takes
  // its own colour, and any other tool the marker's.
  const colour = `#${(tool === 'paint' && paint) || InkLimits.colors[tool === 'pen' ? tools.pen : tools.marker]}`
  const Art = tool === 'pen' ? WritingPenArt : PalettePenArt
  const label = inkToolLabel(tool)
  return (
    <button
      type="button"
      className="qm-ui pal-pen"
      title={tool === 'paint' ? `${label} — ${diaryText('paint.hint')}` : label + (INK_TOOL_KEYS[tool] ?? '')}
      aria-label={label}
      aria-pressed={tools.on && tools.tool === tool}
      style={{ '--pen': colour } as CSSProperties}
      onClick={() => sendCommand('ink.tool', { tool })}
    >
      <UprightArt side={side} {...PEN_ART}>
        <Art colour={colour} flip={side === 'left'} />
      </UprightArt>
      <ToolLabel text={label} />
    </button>
  )
}
