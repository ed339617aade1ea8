// What stays of the folded rail: a handle with the tool in hand, which says so when that changes.
import { useState } from 'react'
import type { Point } from '../../../core/base/rect.ts'
import { translate } from '../../../core/texts/translate.ts'
import type { RailSide } from '../../../core/touch/rail-layout.ts'
import { Icon } from '../../../ui/icons/icon.tsx'
import { PenBadge } from '../../touch/tool-art.tsx'
import { useCurrentToolLook } from '../../touch/tool-look.ts'
import { toolbarActions } from '../../touch/toolbar-actions.ts'

interface RailHandleProps {
  readonly side: RailSide
  readonly at: Point
  /**
   * The second argument is the pointer event's bit mask of pressed buttons, so the receiver can
   * tell a plain hover from a drag passing over.
   */
  readonly onHover: (over: boolean, buttons: number) => void
}

export function RailHandle({ side, at, onHover }: RailHandleProps) {
  const { look, name } = useCurrentToolLook()
  // Starts with changed false, so a handle that has just appeared shows no name and does not bump.
  const [told, setTold] = useState({ name, changed: false })
  // Setting state while rendering makes React render again at once with the new value. The
  // condition is false the second time, since told.name then equals name; without it this would
  // loop.
  if (told.name !== name) setTold({ name, changed: true })
  // The name serves as key, so each new tool mounts a fresh pill and label and their animations
  // can start over. Entering counts for a mouse only, as a touch unfolds the rail by its click.
  return (
    <button
      type="button"
      className={`qm-ui tb-handle ${side}`}
      style={{ left: at.x, top: at.y }}
      title={translate('도구 펼치기 (Ctrl+\\) — 지금 도구: {name}', { name })}
      aria-label={translate('도구 펼치기, 지금 도구: {name}', { name })}
      onClick={() => toolbarActions.fold(false)}
      onPointerEnter={({ pointerType, buttons }) => pointerType === 'mouse' && onHover(true, buttons)}
      onPointerLeave={({ buttons }) => onHover(false, buttons)}
    >
      <span key={name} className={`touch-glass tb-handle-pill ${told.changed ? 'bump' : ''}`}>
        <PenBadge look={look} size={20} />
        <i />
        <Icon name={side === 'left' ? 'chevronRight' : 'chevronLeft'} font={11} weight="bold" />
      </span>
      {told.changed && (
        <span key={`${name} told`} className="touch-glass tb-handle-name" aria-hidden>
          {name}
        </span>
      )}
    </button>
  )
}
