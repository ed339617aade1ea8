// The palette's way to the settings. On a device that syncs it wears a badge that says how that stands.
import type { SyncShellStatus } from '../../core/sync/status-texts.ts'
import { translate } from '../../core/texts/translate.ts'
import { sendCommand } from '../../ui/commands.ts'
import { KitIcon } from '../../ui/icons/icon.tsx'
import { syncToneColour } from '../../ui/look/sync-tones.ts'
import { openSettingsFor, useSyncStatus } from '../../ui/state/sync-status.ts'
import { GearIcon } from './art.tsx'

/**
 * Only this wrapper reads the live status; the button below takes it as a prop and can be drawn
 * with any given one.
 */
export function PaletteSettingsButton() {
  return <SettingsButton status={useSyncStatus()} />
}

/**
 * A null status leaves out the badge and keeps the plain label. Otherwise the spoken text becomes
 * a second line of the title and part of the label, since the badge itself shows only an icon and
 * a colour.
 */
export function SettingsButton({ status }: { status: SyncShellStatus | null }) {
  const title = translate('설정 (Ctrl+,) — 형광펜 이름·색, 기본 컬러, D-day, 팔레트 자리, 동기화')
  return (
    <button
      type="button"
      className="qm-ui pal-button pal-settings"
      data-tour="settings"
      title={status ? `${title}\n${status.spoken}` : title}
      aria-label={status ? translate('설정 — {spoken}', { spoken: status.spoken }) : translate('설정')}
      onClick={() => {
        // The command goes out first, then the settings open with the same status that the badge
        // was drawn from.
        sendCommand('ui.awaitWindow')
        openSettingsFor(status)
      }}
    >
      <GearIcon />
      {status && (
        <span className="pal-sync" data-tone={status.tone} style={{ color: syncToneColour(status.tone) }}>
          <KitIcon name="sync" size={10} />
        </span>
      )}
    </button>
  )
}
