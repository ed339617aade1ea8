// The ledger's tools, which take the place of the pens while one of its sheets is shown.
import { LEDGER_PEN_KEYS, penHex } from '../../../core/ledger/categories.ts'
import { ledgerText } from '../../../core/ledger/texts.ts'
import { sendCommand } from '../../../ui/commands.ts'
import { hapticFeedback } from '../../../ui/input/haptics.ts'
import { showInfo } from '../../../ui/overlays/toast.ts'
import { isTouchForm } from '../../../ui/state/device.ts'
import { useLedgerToolsMirror } from '../../../ui/state/ledger-tools.ts'
import './tools.css'

/**
 * The variant sets a class and the pen's size. The axis sets a class too, and with h the wheel
 * scrolls the categories sideways.
 */
export interface LedgerToolGroupProps {
  readonly variant: 'palette' | 'rail' | 'tray'
  readonly axis: 'h' | 'v'
}

/**
 * Kept by the module, so all groups in this window share it and it lasts until the window loads
 * anew.
 */
let hintGiven = false

/** A finger finds no tooltip. */
function tellOnceWhereToTap(): void {
  if (isTouchForm() && !hintGiven) showInfo(ledgerText('ledgerCatToolTap'))
  // Set on the first call in either form, so the hint comes with the first tap or not at all.
  hintGiven = true
}

/** It fills the room that it is given; more categories than fit there scroll. */
export function LedgerToolGroup({ variant, axis }: LedgerToolGroupProps) {
  // Reads the mirrored summary and not the ledger's own store, so the group can stand in a window
  // that has no ledger page open.
  const tools = useLedgerToolsMirror()
  // Covers both a summary that has not arrived and one that says the tools are hidden.
  if (!tools?.shown) return null
  // Without a day view among the open pages the categories are disabled, while the pen and the
  // manage button stay as they are.
  const { day, tool, pen, cats } = tools
  return (
    <div
      className={`ld-tools ld-${variant} ld-${axis}`}
      role="group"
      aria-label={ledgerText('ledgerPen')}
      data-ledger-tools=""
    >
      <LedgerPenCell pen={pen} size={variant === 'palette' ? 46 : 40} />
      <div
        className="ld-cats"
        role="radiogroup"
        aria-label={ledgerText('cfgCats')}
        onWheel={({ currentTarget, deltaY }) => axis === 'h' && currentTarget.scrollBy({ left: deltaY })}
      >
        {cats.map(({ name, color }) => (
          <button
            key={name}
            type="button"
            className="qm-ui ld-cell ld-cat"
            role="radio"
            aria-checked={tool?.kind === 'cat' && tool.name === name}
            disabled={!day}
            title={`${ledgerText('ledgerCatTool', { name })} — ${ledgerText('ledgerCatToolHint')}`}
            data-ledger-cat-tool={name}
            onClick={() => {
              hapticFeedback.tap()
              // Nothing is marked here: the command goes out, and the button shows as checked once
              // the mirrored tool carries its name. Names also serve as keys, so no two categories
              // may share one.
              sendCommand('ledger.cat', { name })
              tellOnceWhereToTap()
            }}
          >
            <span className="ld-dot" style={{ background: penHex(color) }} />
            <span className="ld-name">{name}</span>
          </button>
        ))}
      </div>
      <button
        type="button"
        className="qm-ui ld-cell ld-manage"
        title={ledgerText('catManageTitle')}
        data-ledger-cat-manage=""
        onClick={() => sendCommand('ledger.manage', {})}
      >
        <svg width={12} height={12} viewBox="0 0 12 12" stroke="currentColor" strokeLinecap="round" aria-hidden>
          <path d="M1 2h10M1 6h10M1 10h10" strokeWidth={1.1} />
          <path d="M8 2h0M4 6h0M7 10h0" strokeWidth={3.4} />
        </svg>
        {ledgerText('ledgerCatManage')}
      </button>
    </div>
  )
}

/** Only shown: no row is coloured with it. */
function LedgerPenCell({ pen, size }: { pen: string; size: number }) {
  // The height of 0.3 times the size keeps the 60 by 18 proportions of the drawing: 46 gives 13.8.
  // In the row of colours the current pen is 6 wide and the others 4. Hidden from screen readers,
  // as it cannot be operated.
  return (
    <div className="ld-pen" data-ledger-pen={pen} aria-hidden>
      <svg width={size} height={0.3 * size} viewBox="0 0 60 18" fill={penHex(pen)}>
        <path d="M2 9L10 4H43a4.8 5 0 0 1 0 10H10Z" fill="#FBFAF7" stroke="rgba(0, 0, 0, 0.28)" strokeWidth={0.9} />
        <path d="M2 9L10 4V14Z" />
        <rect x={40} y={3.5} width={11} height={11} rx={2} />
        <path d="M51 5h7v8h-7zM18 7.6h18v2.8h-18z" opacity={0.85} />
      </svg>
      <span>
        {LEDGER_PEN_KEYS.map((key) => (
          <i key={key} style={{ background: penHex(key), width: key === pen ? 6 : 4 }} />
        ))}
      </span>
    </div>
  )
}
