// The colour of the day that is shown; on other pages the colour that all days follow.
import { type CSSProperties, type MouseEvent, useEffect, useId, useRef, useState } from 'react'
import { getBridge } from '../../bridge/current.ts'
import { CATEGORY_PALETTE, paletteColour, paletteColourName } from '../../core/page/colours.ts'
import { translate } from '../../core/texts/translate.ts'
import { clearDayColor, setDayColor, setDefaultColor, useDayColor } from '../../paper/tools/day-colour.ts'
import { useShared } from '../../store/shared/view-state.ts'
import { useHold, usePaletteCard } from './context.ts'
import { atPointer, openPaletteMenu } from './menu.ts'

/**
 * Hands the accent colour to the stylesheet as a custom property, hence the cast: `CSSProperties`
 * doesn't know `--dot`.
 */
const dot = (id: number) => ({ '--dot': paletteColour(id).accent }) as CSSProperties

/**
 * A button with the colour in force, which unfolds a list of all palette colours. A click in the
 * list colours the day, while a right click there or on the button opens a menu about the default
 * colour.
 */
export function PaletteDayColour() {
  const card = usePaletteCard()
  const colour = useDayColor()
  const { daily: ofDay, def: standard, current: shown, title: label } = colour
  const disabled = useShared(({ ext }) => ext.deskHome === true) || colour.disabled
  const [wanted, setOpen] = useState(false)
  // Derived rather than stored, so that disabling the control also hides the list, releases the
  // hold and removes the listeners below.
  const open = wanted && !disabled
  const place = useRef<HTMLDivElement>(null)
  const listId = useId()
  // The key differs from the 'menu' of `openPaletteMenu`, so a menu that closes over the list
  // gives up its own hold and not this one.
  useHold('concept', open)

  useEffect(() => {
    if (!open) return
    // A palette with a window of its own hears no keys before it has the focus.
    const { palette } = getBridge()
    // Lasts as long as the list is open; the cleanup takes the focusability back.
    palette.setFocusable(true)
    const onPress = (event: PointerEvent) => {
      // Presses inside are left to the buttons. If the main button's press closed the list here,
      // its click would then open it again.
      if (!place.current?.contains(event.target as Node)) setOpen(false)
    }
    const onKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return
      // Escape is used up by closing the list and goes no further to handlers below the window.
      event.stopPropagation()
      setOpen(false)
    }
    // Listening in the capture phase, it hears of a press even if a control further in stops the
    // event. The removal has to pass the same `true`, or the listener would remain.
    addEventListener('pointerdown', onPress, true)
    addEventListener('keydown', onKey, true)
    return () => {
      removeEventListener('pointerdown', onPress, true)
      removeEventListener('keydown', onKey, true)
      palette.setFocusable(false)
    }
  }, [open])

  const choose = (id: number) => {
    setOpen(false)
    setDayColor(colour, id)
  }
  const openMenu = (event: MouseEvent, id: number) => {
    event.preventDefault()
    const rows = [{ label: translate('기본 컬러로 정하기'), run: () => setDefaultColor(id) }]
    // Following the default is offered only where the day has a colour of its own to clear.
    if (ofDay) rows.push({ label: translate('이 날은 기본 컬러 따르기'), run: () => clearDayColor(colour.day) })
    void openPaletteMenu(card, rows, atPointer(event))
  }

  return (
    <div ref={place} className="pal-colour" data-tour="concept" inert={disabled}>
      <button
        type="button"
        className="qm-ui pal-button pal-colour-button"
        title={translate('{label}: {name} — 눌러서 컬러 고르기', { label, name: paletteColourName(shown) })}
        aria-label={`${label} ${paletteColourName(shown)}`}
        aria-haspopup="true"
        aria-expanded={open}
        aria-controls={listId}
        onClick={() => setOpen(!open)}
        onContextMenu={(event) => openMenu(event, shown)}
      >
        <span className={shown === standard ? 'pal-dot standard' : 'pal-dot'} style={dot(shown)} />
        <span className="pal-colour-text">
          <small>{label}</small> {paletteColourName(shown)}
        </span>
      </button>
      {open && (
        <div id={listId} className="pal-colours" role="group" aria-label={label}>
          {CATEGORY_PALETTE.map(({ id }) => {
            const name = paletteColourName(id)
            // The default and the shown colour are marked separately, by class and by
            // `aria-pressed`, since a day with its own colour can have them on two different dots.
            const isDefault = id === standard
            return (
              <button
                key={id}
                type="button"
                className={isDefault ? 'qm-ui pal-dot standard' : 'qm-ui pal-dot'}
                style={dot(id)}
                title={translate('{name}{0} — 오른쪽 클릭: 기본 컬러로', {
                  name,
                  0: isDefault ? translate(' · 기본') : '',
                })}
                aria-label={id === shown ? translate('{name} (선택됨)', { name }) : name}
                aria-pressed={id === shown}
                onClick={() => choose(id)}
                onContextMenu={(event) => openMenu(event, id)}
              />
            )
          })}
        </div>
      )}
    </div>
  )
}
