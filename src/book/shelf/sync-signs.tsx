// How sync stands, on the shelf: a dot on the way to the settings, and a line on a planner's card.
import { shelfText } from '../../core/shelf/texts.ts'
import type { SyncTone } from '../../core/sync/status-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { SYNC_CHIP_COLOURS } from '../../ui/look/sync-tones.ts'
import { openSettingsFor, useSyncStatus } from '../../ui/state/sync-status.ts'

/**
 * The dot shows the state by colour alone, so the tooltip and the label put the same state into
 * words.
 */
export function DeskSettingsChip() {
  const status = useSyncStatus()
  const fwText = shelfText('shelf.settings')
  // Stays undefined without a status; the tooltip then falls back to the name with its shortcut,
  // and the label to the bare name.
  const withSync = status?.line && translate('{fwText}, 동기화: {statusShort}', { fwText, statusShort: status.line })
  return (
    <button
      type="button"
      className="qm-ui dh-chip"
      title={withSync ?? `${fwText} (Ctrl+,)`}
      aria-label={withSync ?? fwText}
      onClick={() => openSettingsFor(status)}
    >
      <KitIcon name="gear" size={13} />
      <span>{fwText}</span>
      {status && <SyncDot tone={status.tone} />}
    </button>
  )
}

/** Samples never leave their device. */
export function CardSyncLine({ isSample }: { isSample: boolean }) {
  const status = useSyncStatus()
  // A sample is told to be off even while sync runs for the other planners. A missing status or
  // one without a line reads the same way.
  if (isSample || !status?.line) return <p className="dh-sync">{shelfText('card.syncOff')}</p>
  return (
    <p className="dh-sync">
      <SyncDot tone={status.tone} />
      {translate('동기화: {statusShort}', { statusShort: status.line })}
    </p>
  )
}

/**
 * The dot holds no text, so whoever places it has to give the state in words as well.
 */
function SyncDot({ tone }: { tone: SyncTone }) {
  return <i className="dh-sync-dot" style={{ background: SYNC_CHIP_COLOURS[tone] }} />
}
