// The colours in which the state of sync shows.
import type { SyncTone } from '../../core/sync/status-texts.ts'
import { kitColors } from './colours.ts'

/** For signs and words among the controls. */
export const syncToneColour = (tone: SyncTone): string =>
  ({
    off: '#BDBAC2',
    busy: '#3A84F0',
    offline: '#A19DA6',
    ok: kitColors.ok,
    warn: kitColors.warn,
    error: kitColors.danger,
  })[tone]

/** For a dot on the shelf's paper, which needs brighter ones. */
export const SYNC_CHIP_COLOURS = {
  off: '#A8A6AE',
  ok: '#34C759',
  busy: '#0A84FF',
  offline: '#8E8E93',
  warn: '#FF9F0A',
  error: '#FF453A',
} satisfies Record<SyncTone, string>
