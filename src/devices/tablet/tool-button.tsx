// The buttons that the tablet's rail and its bottom bar both have.
import type { ComponentProps } from 'react'
import { translate } from '../../core/texts/translate.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { Icon, type IconName } from '../../ui/icons/icon.tsx'
import { besideText } from '../../ui/input/press.ts'
import { TodayIcon } from '../touch/tool-art.tsx'
import { KIND_CHOICES, toolbarActions, useTurnAvailability, useUndoTitles } from '../touch/toolbar-actions.ts'

/**
 * `type` is left out because ToolButton sets it to "button" itself; a button without a type would
 * submit a form that it stands in.
 */
export interface ButtonProps extends Omit<ComponentProps<'button'>, 'type'> {
  /** What a screen reader says, and the tooltip unless there is a `title`. */
  readonly label: string
  readonly glyph?: IconName
  readonly caption?: string | undefined
  /**
   * Gives the class `on` and the heavier glyph, and reaches `aria-checked` only when the role is
   * `radio`.
   */
  readonly on?: boolean
}

/**
 * `rest` is spread after the fixed attributes, so a caller's `title` wins over the one made from
 * the label: KindButton has a long label but a short tooltip in this way. `className` is taken out
 * first and put between the shared classes, so a caller's value replaces `tb-rb` but not `qm-ui
 * touch-button`.
 */
export function ToolButton({ label, glyph, caption, on = false, className = 'tb-rb', children, ...rest }: ButtonProps) {
  return (
    <button
      type="button"
      className={`qm-ui touch-button ${className} ${on ? 'on' : ''}`}
      aria-label={label}
      aria-checked={rest.role === 'radio' ? on : undefined}
      title={label}
      {...rest}
    >
      {glyph && <Icon name={glyph} font={caption ? 15 : 17} weight={on ? 'semibold' : 'medium'} />}
      {children}
      {caption && <span className="touch-caption">{caption}</span>}
    </button>
  )
}

export const Separator = () => <span className="tb-separator" aria-hidden />

/** Shows the kind of page, and opens the menu of all kinds. */
export function KindButton(props: Pick<ButtonProps, 'on' | 'onClick'>) {
  // The shared kind is the key here, so each kind needs an entry in KIND_CHOICES; without one the
  // destructuring throws while rendering.
  const { name, glyph } = KIND_CHOICES[useShared((shared) => shared.kind)]
  return (
    <ToolButton
      label={translate('쪽 바꾸기, 지금 {kindName}', { kindName: name() })}
      title={translate('쪽 바꾸기')}
      glyph={glyph}
      caption={name()}
      aria-haspopup="menu"
      data-tour="chrome.kind"
      {...props}
    />
  )
}

/**
 * Without `arrows` the button for today is left alone. It stays enabled at both ends, while the
 * arrows follow `canPrev` and `canNext`.
 */
export function PageSteps({ arrows = true }: { arrows?: boolean }) {
  const { canPrev, canNext } = useTurnAvailability()
  return (
    <>
      {arrows && (
        <ToolButton
          label={translate('이전 장')}
          title={translate('이전 장 (←)')}
          glyph="chevronLeft"
          data-turn-control
          disabled={!canPrev}
          onClick={() => toolbarActions.flip(-1)}
        />
      )}
      <ToolButton
        label={translate('오늘')}
        title={translate('오늘로 (T)')}
        data-tour="chrome.today"
        onClick={toolbarActions.today}
      >
        <TodayIcon />
      </ToolButton>
      {arrows && (
        <ToolButton
          label={translate('다음 장')}
          title={translate('다음 장 (→)')}
          glyph="chevronRight"
          data-turn-control
          disabled={!canNext}
          onClick={() => toolbarActions.flip(1)}
        />
      )}
    </>
  )
}

export function UndoButtons({ redo }: { redo: boolean }) {
  // The titles serve as labels, and as no `title` is passed, ToolButton shows them as tooltips
  // too. What `besideText` returns is spread last, so it would win over an earlier prop of the
  // same name.
  const { canUndo, canRedo, undoTitle, redoTitle } = useUndoTitles()
  return (
    <>
      <ToolButton label={undoTitle} glyph="undo" data-undo disabled={!canUndo} {...besideText(toolbarActions.undo)} />
      {redo && <ToolButton label={redoTitle} glyph="redo" disabled={!canRedo} {...besideText(toolbarActions.redo)} />}
    </>
  )
}
