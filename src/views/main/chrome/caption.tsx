// The buttons of the window, on the paper itself.
import type { CSSProperties } from 'react'
import { type CaptionRow, captionLayout, captionLayoutFull } from '../../../core/window/palette-edge.ts'
import type { PageKind } from '../../../core/records/types.ts'
import { translate } from '../../../core/texts/translate.ts'
import { releasePressedButton } from '../../../ui/input/press.ts'
import './chrome.css'

/** On a square of ten units. */
const drawings = {
  minimise: 'M1 5.5h8',
  maximise: 'M2.2 1.2h5.6a1 1 0 0 1 1 1v5.6a1 1 0 0 1-1 1H2.2a1 1 0 0 1-1-1V2.2a1 1 0 0 1 1-1Z',
  restore:
    'M1.9 3.2h4.2a.8.8 0 0 1 .8.8v4.2a.8.8 0 0 1-.8.8H1.9a.8.8 0 0 1-.8-.8V4a.8.8 0 0 1 .8-.8ZM3.2 1h4.9A.9.9 0 0 1 9 1.9v4.9',
  close: 'M1.4 1.4l7.2 7.2M8.6 1.4L1.4 8.6',
  pin: 'M3.4 1h3.2M4 1l-.3 3.1L2.2 5.7v.8h5.6v-.8L6.3 4.1 6 1M5 6.5v3',
  fold: 'M1.6 6.8L5 3.4l3.4 3.4',
  unfold: 'M1.6 3.4L5 6.8l3.4-3.4',
} as const

export type CaptionIcon = keyof typeof drawings

/**
 * Filled marks a pressed button; the path is the same either way.
 */
function CaptionPicture({ icon, size, filled = false }: { icon: CaptionIcon; size: number; filled?: boolean }) {
  return (
    <svg viewBox="0 0 10 10" width={size} height={size} className={filled ? 'wc-icon filled' : 'wc-icon'} aria-hidden>
      <path d={drawings[icon]} />
    </svg>
  )
}

/** Symbols of the system's own window buttons, where its font is there. */
const glyphs: Partial<Record<CaptionIcon, string>> = {
  minimise: '\uE921',
  maximise: '\uE922',
  restore: '\uE923',
  close: '\uE8BB',
}
/**
 * Undefined means not looked for yet, null means looked for and not found.
 */
let glyphFont: string | null | undefined

/** Found once, by its width. */
export function captionGlyphFont(): string | null {
  if (glyphFont !== undefined) return glyphFont
  // Set before the search, so that a missing canvas context is remembered as well and not tried
  // again at each button.
  glyphFont = null
  const surface = document.createElement('canvas').getContext('2d')
  if (!surface) return null
  // A font that is not installed falls back to monospace and then measures the same as monospace
  // alone. A different width is therefore the sign that the font is there.
  const widthIn = (font: string) => {
    surface.font = `40px ${font}`
    return surface.measureText(glyphs.minimise! + glyphs.close).width
  }
  const plain = widthIn('monospace')
  // The first font found is kept, as glyphFont is no longer null for the second. Half a pixel of
  // difference is not enough to count as another font.
  for (const font of ['"Segoe Fluent Icons"', '"Segoe MDL2 Assets"'])
    if (!glyphFont && Math.abs(widthIn(`${font}, monospace`) - plain) > 0.5) glyphFont = font
  return glyphFont
}

interface CaptionButtonProps {
  label: string
  icon: CaptionIcon
  layout: Pick<CaptionRow, 'button' | 'height' | 'glyph'>
  onPress?: (() => void) | undefined
  pressed?: boolean
  /** Room before the button, in pixels. */
  lead?: number
}

/**
 * Without onPress the button is shown but disabled. That is how a caller keeps a place in the row
 * for something that can't be done now.
 */
export function CaptionButton({ label, icon, layout, onPress, pressed, lead = 0 }: CaptionButtonProps) {
  // Pin, fold and unfold have no glyph and are drawn as paths on any system; the search for the
  // font is not even started for them.
  const font = glyphs[icon] ? captionGlyphFont() : null
  const { button: width, height, glyph } = layout
  return (
    <button
      type="button"
      className={icon === 'close' ? 'qm-ui wc-button close' : 'qm-ui wc-button'}
      style={{ width, height, marginLeft: lead }}
      title={label}
      aria-label={label}
      aria-pressed={pressed}
      disabled={!onPress}
      // The field that is being written keeps the keyboard.
      onMouseDown={(event) => event.preventDefault()}
      onClick={onPress}
    >
      {font ? (
        <span style={{ font: `${glyph}px/1 ${font}` }}>{glyphs[icon]}</span>
      ) : (
        <CaptionPicture icon={icon} size={glyph} filled={pressed === true} />
      )}
    </button>
  )
}

/**
 * Pin and fold may be missing, and CaptionButtons then leaves both out.
 */
export interface CaptionActions {
  minimise(): void
  maximise(): void
  close(): void
  pin?: (() => void) | undefined
  fold?: (() => void) | undefined
}

interface CaptionButtonsProps {
  kind: PageKind
  /** Pixels for each unit of the page. */
  scale: number
  /**
   * Swaps the label and the picture of the middle button. The press calls maximise in both cases,
   * so that action has to work both ways.
   */
  fitted: boolean
  pinned: boolean
  focused?: boolean
  actions: CaptionActions
  /** The corner of the page. */
  style?: CSSProperties
}

/**
 * Shared with the folded strip, so that the pin has the same words in both places.
 */
export const pinLabel = (pinned: boolean) =>
  pinned ? translate('항상 위에 고정 끄기 (Ctrl+Alt+T)') : translate('항상 위에 고정 (Ctrl+Alt+T)')

export function CaptionButtons({ kind, scale, fitted, pinned, focused = true, actions, style }: CaptionButtonsProps) {
  const { minimise, maximise, close, pin, fold } = actions
  // The longer row needs both actions: with only one of the two, the short layout is taken and
  // neither button appears. The test for a count of 5 further down relies on this choice.
  const layout = pin && fold ? captionLayoutFull(kind, scale) : captionLayout(kind, scale)
  // Only left and top are taken from the style; the rest of it is dropped. They must be plain
  // numbers or numeric strings, since Number('12px') is NaN.
  const { left = 0, top = 0 } = style ?? {}
  // The corner of the page plus the offset of the row: a left of 100 and a layout x of 8 put the
  // group at 108.
  const place = { gap: layout.gap, left: Number(left) + layout.x, top: Number(top) + layout.y }
  return (
    <div
      className={focused ? 'wc-caption' : 'wc-caption away'}
      role="group"
      aria-label={translate('창')}
      style={place}
      onClickCapture={releasePressedButton}
    >
      <CaptionButton label={translate('최소화')} icon="minimise" layout={layout} onPress={minimise} />
      <CaptionButton
        label={fitted ? translate('이전 크기로 복원') : translate('최대화')}
        icon={fitted ? 'restore' : 'maximise'}
        layout={layout}
        onPress={maximise}
      />
      <CaptionButton label={translate('닫기')} icon="close" layout={layout} onPress={close} />
      {layout.count === 5 && (
        <>
          <CaptionButton
            label={pinLabel(pinned)}
            icon="pin"
            layout={layout}
            pressed={pinned}
            onPress={pin}
            lead={layout.groupGap}
          />
          <CaptionButton label={translate('접어 두기 (Ctrl+Alt+F)')} icon="fold" layout={layout} onPress={fold} />
        </>
      )}
    </div>
  )
}
