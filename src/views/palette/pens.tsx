// The highlighters of the planner, and what else draws on the timetable.
import { type CSSProperties, useEffect, useRef } from 'react'
import type { Category } from '../../core/records/types.ts'
import { translate } from '../../core/texts/translate.ts'
import { ERASER_ART, PaletteEraserArt, PalettePenArt, PEN_ART } from '../../paper/pens/tool-art.tsx'
import { useMirror } from '../../store/shared/mirror.ts'
import { sendCommand } from '../../ui/commands.ts'
import { chooseTool, takePen } from '../../ui/state/tool.ts'
import { FitLabel, UprightArt } from './art.tsx'
import { usePaletteCard } from './context.ts'
import { usePaletteTool } from './held-tool.ts'
import { paletteScrollTo } from './size.ts'

/** `height` shortens the list, which scrolls then. */
export function PalettePens({ height }: { height?: number | undefined }) {
  const pens = useMirror((mirror) => mirror.categories)
  const { pen: chosen } = usePaletteTool()
  const list = useRef<HTMLDivElement>(null)

  // Brings the chosen pen into view after the choice or the height has changed. Effects run after
  // the page is updated, so the pressed button found here is already the new one.
  useEffect(() => {
    const scroller = list.current
    // Without a height the list is not shortened and there is nothing to scroll, so no pen is
    // looked for.
    const pen = height === undefined ? null : scroller?.querySelector<HTMLElement>('[aria-pressed="true"]')
    // What somebody has just pressed stays under the pointer for a second press.
    if (!scroller || !pen || pen.matches(':hover')) return
    const { scrollTop, clientHeight, offsetTop } = scroller
    // The difference is the pen's place within the list, provided both offsets count from the same
    // ancestor. With a view of 92 scrolled to 0, a pen at 100 that is 30 high ends at 130, so the
    // list scrolls to 130 - 92 + 4 = 42.
    scroller.scrollTop = paletteScrollTo(scrollTop, clientHeight, pen.offsetTop - offsetTop, pen.offsetHeight)
  }, [chosen, height])

  // The outer element takes the shortened height while the inner one keeps its full height. The
  // stage compares the inner with its direct parent to learn how much is hidden, so nothing may
  // come between the two.
  return (
    <div ref={list} className="pal-pens" data-tour="pens" role="group" style={{ height }}>
      <div data-natural="pens">
        {pens.map((pen) => (
          <PalettePen key={pen.id} pen={pen} chosen={pen.id === chosen} />
        ))}
      </div>
    </div>
  )
}

/**
 * The second click of a double click has a `detail` of 2 and is passed over, so the pen is taken
 * once before the editor is asked for. A press by key has a `detail` of 0 and takes the pen like a
 * first click.
 */
function PalettePen({ pen: { id, name, hex }, chosen }: { pen: Category; chosen: boolean }) {
  const { side } = usePaletteCard()
  const colour = `#${hex}`
  return (
    <button
      type="button"
      className="qm-ui pal-pen"
      title={translate('{name} 형광펜 — 타임테이블 칠하기 · 클릭: 선택 · 더블클릭: 이름·색 바꾸기', { name })}
      aria-label={translate('{name} 형광펜', { name })}
      aria-pressed={chosen}
      data-twice=""
      style={{ '--pen': colour } as CSSProperties}
      onClick={({ detail }) => detail < 2 && takePen(id)}
      onDoubleClick={(event) => sendCommand('ui.penEditor', { id, screenY: event.screenY })}
    >
      <UprightArt side={side} {...PEN_ART}>
        <PalettePenArt colour={colour} flip={side === 'left'} />
      </UprightArt>
      <ToolLabel text={name} />
    </button>
  )
}

export function PaletteEraser() {
  const { side } = usePaletteCard()
  // The eraser is no category, so it is recognised by the tool's word, where a pen compares its
  // id.
  const isChosen = usePaletteTool().word === 'eraser'
  return (
    <button
      type="button"
      className="qm-ui pal-pen pal-eraser"
      data-tour="eraser"
      title={translate('지우개 (E) — 칠한 칸, 글씨, 밥시간을 지워요')}
      aria-label={translate('지우개')}
      aria-pressed={isChosen}
      onClick={() => chooseTool('eraser')}
    >
      <UprightArt side={side} {...ERASER_ART} upright={0.8}>
        <PaletteEraserArt flip={side === 'left'} />
      </UprightArt>
      <ToolLabel text={translate('지우개')} />
    </button>
  )
}

/**
 * Paper tools use this label too. In a row it gets a limit of 38 and may wrap; in a column it gets
 * 62 and stays on one line.
 */
export function ToolLabel({ text }: { text: string }) {
  const { isRow } = usePaletteCard()
  return isRow ? <FitLabel text={text} most={38} least={0.8} wraps /> : <FitLabel text={text} most={62} least={0.8} />
}
