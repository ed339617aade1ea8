// Any colour at all: by its shade and hue, by its digits, or from the screen.
import { type KeyboardEvent, type PointerEvent, useState } from 'react'
import { clamp01 } from '../../../../core/base/numbers.ts'
import type { Rect } from '../../../../core/base/rect.ts'
import { hex6, hexToHsv, type Hsv, hsvToHex } from '../../../../core/cover/colours.ts'
import { coverText } from '../../../../core/cover/texts.ts'
import { translate } from '../../../../core/texts/translate.ts'
import { KitButton } from '../../../../ui/controls/buttons.tsx'
import { isEnterKey } from '../../../../ui/input/composition.ts'
import { HOLDS_VALUE } from '../../../../ui/input/values.ts'
import { ARROW_DELTAS } from '../../../../ui/input/key-code.ts'
import { IconButton } from './blocks.tsx'
import { EditorPopover } from './popover.tsx'

/**
 * Read from the global object because not every browser has it. The button that calls
 * pickFromScreen is drawn only where it exists, and the `!` in that function relies on this.
 */
const { EyeDropper } = globalThis as { EyeDropper?: new () => { open(): Promise<{ sRGBHex: string }> } }

/**
 * Drops whatever is not a hex digit, then keeps the first six: "#1a2b3c4d" gives "1A2B3C". A short
 * text stays short ("#12g" gives "12"), so callers test the result with hex6 before they use it as
 * a colour.
 */
const digitsOf = (text: string) =>
  text
    .replace(/[^0-9a-f]/gi, '')
    .slice(0, 6)
    .toUpperCase()

interface PickerProps {
  readonly anchor: Rect
  /**
   * Hex digits without "#", because the sign is put in front of them for the text field. It is
   * read at the first render only, so a later change of it does not move an open picker.
   */
  readonly start: string
  readonly onPick: (colour: string) => void
  readonly onClose: () => void
}

export function CustomColourPicker({ anchor, start, onPick, onClose }: PickerProps) {
  // The colour and the text are kept apart so that a half-typed code can stand in the field while
  // the last full colour stays in force. The colour is held as HSV, not as hex, since a grey or
  // black hex code has no hue: the hue handle would jump when the shade is dragged to such a
  // place.
  const [{ hsv, typed }, setState] = useState({ hsv: hexToHsv(start), typed: `#${start}` })
  const [hue, saturation, value] = hsv
  // `pure` is the hue at full saturation and value. It fills the shade area and the hue handle,
  // while `colour` is what would be picked.
  const [colour, pure] = [hsvToHex(hsv), hsvToHex([hue, 1, 1])]
  // Moving a slider rewrites the text too, so an unfinished code in the field is replaced.
  const setHsv = (next: Hsv) => setState({ hsv: next, typed: `#${hsvToHex(next)}` })
  const setTyped = (text: string) => {
    const digits = digitsOf(text)
    // A field that is given another text than it holds cannot take it back.
    const isClean = /^#?[0-9a-f]*$/i.test(text)
    // "#12g" is not clean: the field shows "#12" and the colour stays as it was. "#1a2b3c" is kept
    // as typed, small letters included, and sets the colour.
    setState({ hsv: hex6(digits) ? hexToHsv(digits) : hsv, typed: isClean ? text : `#${digits}` })
  }
  // Hands over the colour of the sliders, not the text. With "#12" in the field, the button still
  // picks the last full colour.
  function pick() {
    onPick(colour)
    onClose()
  }
  // Makes the key handler of both sliders; `step` turns a direction into the next colour, in
  // larger steps with Shift. Hue goes round: from 2, a step of -5 gives (2 + 360 - 5) % 360 = 357,
  // where the added 360 keeps the remainder from being negative. Saturation and value stop at 0
  // and 1 instead.
  const keys = (step: (dx: number, dy: number, wide: boolean) => Hsv) => (event: KeyboardEvent) => {
    const way = ARROW_DELTAS[event.key]
    if (way) setHsv(step(...way, event.shiftKey))
    else if (isEnterKey(event)) pick()
    else return
    // Only arrows and Enter get here. Other keys have returned already, so Tab still leaves the
    // slider.
    event.preventDefault()
  }
  async function pickFromScreen() {
    // The promise is rejected when the person cancels. That becomes null, which fails the hex6
    // test below, and nothing changes.
    const picked = await new EyeDropper!().open().catch(() => null)
    // Only fills the field and moves the sliders; the colour still has to be confirmed like any
    // other.
    if (hex6(picked?.sRGBHex.slice(1))) setTyped(picked!.sRGBHex)
  }
  return (
    <EditorPopover
      label={coverText('customColor')}
      anchor={anchor}
      placement="below"
      className="ce-picker"
      onClose={onClose}
    >
      <div
        className="qm-ui ce-shades"
        role="slider"
        tabIndex={0}
        aria-label={coverText('shade')}
        aria-valuenow={Math.round(100 * saturation)}
        aria-valuetext={`#${colour}`}
        style={{ backgroundColor: `#${pure}` }}
        {...dragging((x, y) => setHsv([hue, clamp01(x), 1 - clamp01(y)]))}
        onKeyDown={keys((dx, dy, wide) => [
          hue,
          clamp01(saturation + dx * (wide ? 0.1 : 0.02)),
          clamp01(value - dy * (wide ? 0.1 : 0.02)),
        ])}
      >
        <i style={{ left: `${100 * saturation}%`, top: `${100 * (1 - value)}%`, background: `#${colour}` }} />
      </div>
      <div
        className="qm-ui ce-hues"
        role="slider"
        tabIndex={0}
        aria-label={coverText('hue')}
        aria-valuemin={0}
        aria-valuemax={360}
        aria-valuenow={Math.round(hue)}
        {...dragging((x) => setHsv([clamp01(x) * 359.9, saturation, value]))}
        onKeyDown={keys((dx, dy, wide) => [(hue + 360 + (dx - dy) * (wide ? 30 : 5)) % 360, saturation, value])}
      >
        <i style={{ left: `${hue / 3.6}%`, top: '50%', background: `#${pure}` }} />
      </div>
      <div className="ce-row">
        <i className="ce-chip" style={{ background: `#${colour}` }} />
        <input
          className="ce-field"
          aria-label={coverText('hexColor')}
          spellCheck={false}
          data-limit={7}
          {...HOLDS_VALUE}
          style={{ textTransform: 'uppercase' }}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
          onKeyDown={(event) => {
            // Stricter than the button: Enter on an unfinished code does nothing, since pick()
            // would give a colour other than the one in the field.
            if (!isEnterKey(event) || !hex6(digitsOf(typed))) return
            // The button that gets the focus back must not be pressed by the same key.
            event.preventDefault()
            pick()
          }}
        />
        {EyeDropper && (
          <IconButton icon="dropper" label={coverText('pickFromScreen')} onClick={() => void pickFromScreen()} />
        )}
      </div>
      <div className="ce-pairs">
        <KitButton onClick={onClose}>{translate('취소')}</KitButton>
        <KitButton kind="primary" onClick={pick}>
          {coverText('useColor')}
        </KitButton>
      </div>
    </EditorPopover>
  )
}

/** Tells where a held pointer is, in shares of the control's width and height. */
export function dragging(onPlace: (x: number, y: number) => void) {
  function follow({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
    // Measured at each event, so it holds when the popover has moved. With left 100 and width 200,
    // a pointer at 150 gives 0.25.
    const { left, top, width, height } = currentTarget.getBoundingClientRect()
    // Without capture the pointer is only passing over, and the move is ignored. A captured
    // pointer may go beyond the edges and give shares below 0 or above 1, so callers have to clamp
    // them.
    if (currentTarget.hasPointerCapture(pointerId)) onPlace((clientX - left) / width, (clientY - top) / height)
  }
  return {
    onPointerDown(event: PointerEvent) {
      // Must come before follow(), which ignores a pointer that is not captured; in this order a
      // mere press sets a value already. The browser releases the capture when the pointer goes
      // up, so no handler is needed for that.
      event.currentTarget.setPointerCapture(event.pointerId)
      follow(event)
    },
    onPointerMove: follow,
  }
}
