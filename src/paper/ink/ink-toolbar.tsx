// The tools for writing by hand as a bar over the paper, for the forms that have no palette.
import { type CSSProperties, type ReactNode, useEffect, useState } from 'react'
import { diaryText } from '../../core/diary/texts.ts'
import {
  DIARY_PAINT,
  INK_WIDTHS,
  InkLimits,
  type InkTool,
  type InkWidth,
  MARKER_COLOURS,
  PEN_COLOURS,
} from '../../core/ink/limits.ts'
import { inkText } from '../../core/ink/texts.ts'
import { photoText } from '../../core/photos/texts.ts'
import { usePlannerStore } from '../../store/planner-store.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { useScrollEdges } from '../../ui/lists/scroll-edges.ts'
import {
  chooseInk,
  chooseInkTool,
  defaultInkTool,
  inkToolHere,
  onPaperToolsClose,
  paperInk,
  toggleInk,
  useDiaryShown,
  usePaperInk,
} from '../../ui/state/paper-tools.ts'
import { PaletteEraserArt, PalettePenArt, WritingPenArt } from '../pens/tool-art.tsx'
import { pickPhotosForFront } from '../photos/entry.ts'
import { paintColourOf } from './drawing.ts'
import { useInkInHand } from './in-hand.ts'
import { useInkSession } from './session-store.ts'
import { INK_TOOL_KEYS, inkToolLabel } from './tool-menu.ts'
import './ink-toolbar.css'

export interface InkToolbarProps {
  /** Names the keys, where a keyboard is in use. */
  readonly keyHints?: boolean
  /** Further buttons, before the one that closes it. */
  readonly children?: ReactNode
  /** Its form gives it its place. */
  readonly style?: CSSProperties
}

/** Shown while a tool is in hand, and from the first touch of a stylus until it is closed. */
export function InkToolbar({ keyHints = false, children, style }: InkToolbarProps) {
  // The hooks below run even while the bar is hidden, as they stand before the early return. The
  // subscriptions therefore stay alive, and the bar can come back by itself.
  const held = usePaperInk((state) => state)
  const armed = useInkSession(({ stylusUsed }) => stylusUsed)
  const diary = useDiaryShown()
  const inHand = useInkInHand()
  const pens = usePlannerStore(({ data }) => data.prefs.categories)
  const [closed, setClosed] = useState(false)
  const edges = useScrollEdges()
  useEffect(() => onPaperToolsClose(() => toggleInk(false)), [])
  // Taking a tool in hand forgets an earlier closing. When the tool is put down again by some
  // other way than the bar's own button, a bar that a stylus has called up then stays in sight.
  useEffect(() => paperInk.subscribe(({ on }) => on && setClosed(false)), [])
  // A tool in hand outweighs `closed`. Without one, the bar needs a stylus that has been used and
  // must not have been closed since.
  if (!held.on && (!armed || closed)) return null

  // The held tool as this page takes it, which may differ from the stored one. It decides which
  // choices are offered, even when no tool is marked.
  const shown = inkToolHere(held.tool, diary)
  // Beside a timetable the highlighter that paints there is marked among the others.
  const marked = inHand ?? (held.on && held.tool !== 'paint' ? shown : null)
  const { colors, widths } = InkLimits
  // Each tool's choices keep their room, so that the tools stay under the finger. The eraser leaves those of the pen in sight.
  const drawing = ['pen', defaultInkTool(diary)] as const
  // With the eraser the pen's colours and widths stay usable, and pressing one of them takes up
  // the pen. Whatever is neither pen nor eraser offers the choices of the second tool.
  const offered = shown === 'pen' || shown === 'eraser' ? 'pen' : drawing[1]
  // The art shows each tool in the colour last chosen for it, so all of them are filled in
  // whichever one is held.
  const art: Record<InkTool, ReactNode> = {
    pen: <WritingPenArt colour={`#${colors[held.pen]}`} />,
    marker: <PalettePenArt colour={`#${colors[held.marker]}`} />,
    paint: <PalettePenArt colour={`#${paintColourOf(pens, held.paint)}`} />,
    eraser: <PaletteEraserArt />,
  }
  // The highlighter's hint is shown with or without a keyboard. The others name their key only
  // with `keyHints`, and add nothing where the table has no key for them.
  const hintOf = (tool: InkTool) =>
    tool === 'paint' ? ` — ${diaryText('paint.hint')}` : (keyHints && INK_TOOL_KEYS[tool]) || ''
  // Goes to the widths of the diary's highlighter alone. It speaks of a key, so it stays empty
  // without `keyHints`.
  const straight = keyHints
    ? ` · ${diaryText(/Mac/.test(navigator.userAgent) ? 'paint.straight.mac' : 'paint.straight.windows')}`
    : ''
  const pen = inkText('tool.pen')
  return (
    <div
      role="toolbar"
      data-ink-toolbar=""
      className="ink-bar"
      style={style}
      aria-label={diaryText('tool.pill')}
      title={diaryText('tool.pillHelp')}
    >
      <div role="radiogroup" aria-label={diaryText('tool.pill')}>
        {[...drawing, 'eraser' as const].map((tool) => (
          <button
            key={tool}
            type="button"
            role="radio"
            className="qm-ui ink-bar-tool"
            aria-checked={marked === tool}
            title={inkToolLabel(tool) + hintOf(tool)}
            onClick={() => chooseInkTool(tool)}
          >
            <span>{art[tool]}</span>
            {inkToolLabel(tool)}
          </button>
        ))}
      </div>
      <div className="ink-bar-choices">
        {drawing.map((tool) => (
          <div key={tool} ref={edges} className="ink-bar-colours qm-scroll-x" inert={tool !== offered}>
            {tool === 'paint'
              ? pens.map(({ id, name, hex }) => (
                  <Colour
                    key={id}
                    {...{ name, hex }}
                    title={`${name} — ${inkToolLabel('paint')}`}
                    chosen={hex === paintColourOf(pens, held.paint)}
                    onPress={() => chooseInk({ tool, paint: id })}
                  />
                ))
              : (tool === 'pen' ? PEN_COLOURS : MARKER_COLOURS).map((name) => (
                  <Colour
                    key={name}
                    name={inkText(`color.${name}`)}
                    hex={colors[name]}
                    chosen={held[tool] === name}
                    onPress={() => chooseInk({ tool, [tool]: name })}
                  />
                ))}
          </div>
        ))}
      </div>
      <div className="ink-bar-choices">
        <Widths
          off={offered !== 'pen'}
          chosen={held.width}
          sizeOf={(width) => widths[width] / 3.4}
          onPress={(width) => chooseInk({ tool: 'pen', width })}
        />
        {diary && (
          <Widths
            off={offered !== 'paint'}
            chosen={held.paintWidth}
            hint={straight}
            sizeOf={(width) => DIARY_PAINT.widths[width] / 20}
            onPress={(paintWidth) => chooseInk({ tool: 'paint', paintWidth })}
          />
        )}
      </div>
      <div>
        {diary && (
          <button
            type="button"
            className="qm-ui ink-bar-tool"
            aria-label={photoText('photo.add')}
            title={photoText('photo.add')}
            onClick={pickPhotosForFront}
          >
            <KitIcon name="photo" size={18} />
            {photoText('tool.photo')}
          </button>
        )}
        {children}
        <button
          type="button"
          className="qm-ui"
          aria-label={held.on ? `${pen} ×` : '×'}
          title={held.on ? `${pen} — ${keyHints ? 'P · Esc' : '×'}` : '×'}
          onClick={() => {
            toggleInk(false)
            // Putting the tool down isn't enough: after a stylus has been used, the bar would stay
            // in sight. The listener above ignores a store change with `on` false, so it doesn't
            // undo this.
            setClosed(true)
          }}
        >
          <KitIcon name="xmark" size={16} />
        </button>
      </div>
    </div>
  )
}

/** Where there are too many for the bar. */
const reveal = (colour: HTMLElement | null) => void colour?.scrollIntoView({ block: 'nearest', inline: 'nearest' })

/**
 * The ref changes only when `chosen` does, because `reveal` is one function for all renders. A
 * colour is thus scrolled into sight when it becomes the chosen one or first appears as such, and
 * other renders leave the row where the user has scrolled it.
 */
function Colour({
  name,
  hex,
  title = name,
  chosen,
  onPress,
}: {
  name: string
  hex: string
  title?: string
  chosen: boolean
  onPress: () => void
}) {
  return (
    <button
      ref={chosen ? reveal : null}
      type="button"
      className="qm-ui ink-bar-colour"
      aria-label={name}
      aria-pressed={chosen}
      title={title}
      onClick={onPress}
    >
      <i style={{ color: `#${hex}` }} />
    </button>
  )
}

/**
 * Holds no state: the chosen width comes from the caller, and a press goes back to it. One
 * component can therefore serve both the pen and the highlighter.
 */
interface WidthsProps {
  /** Another tool has the place. */
  readonly off: boolean
  readonly chosen: InkWidth
  readonly hint?: string
  /**
   * The height of the sample line in pixels, not the width that is stored. The callers scale their
   * tool's widths down to fit the button, each by its own divisor.
   */
  readonly sizeOf: (width: InkWidth) => number
  readonly onPress: (width: InkWidth) => void
}

/**
 * `inert` keeps the buttons in the layout but takes them out of reach of pointer and keys.
 * Removing them instead would shift the tools beside them.
 */
function Widths({ off, chosen, hint = '', sizeOf, onPress }: WidthsProps) {
  return (
    <div inert={off}>
      {INK_WIDTHS.map((width) => (
        <button
          key={width}
          type="button"
          className="qm-ui ink-bar-width"
          aria-label={inkText(`width.${width}`)}
          aria-pressed={width === chosen}
          title={inkText(`width.${width}`) + hint}
          onClick={() => onPress(width)}
        >
          <i style={{ height: sizeOf(width) }} />
        </button>
      ))}
    </div>
  )
}
