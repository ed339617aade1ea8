// Where the paper tells what it does. No device has a sound engine, so nothing is heard; a finished turn can be felt.
import { readFlag } from '../../store/device/book3d-flag.ts'
import { hapticFeedback } from '../input/haptics.ts'
import { hapticsAllowed, soundFormAllowed, soundSettingsStore } from './settings.ts'

/** Each cue with the setting that stands for it. */
export const SOUND_CUES = { turn: 'turn', ring: 'turn', close: 'book', place: 'book', pull: 'book' } as const
export type SoundCue = keyof typeof SOUND_CUES

export interface CueOptions {
  /** A dragged page has fallen back. */
  readonly cancel?: boolean
  /** Several leaves turn at once, or another turn is waiting. */
  readonly fast?: boolean
  /** A delay in seconds. */
  readonly at?: number
}

export interface SoundPlayer {
  play(cue: SoundCue, options?: CueOptions): void
  penStart(tool: 'pen' | 'marker'): void
  penMove(speed: number, pressure: number): void
  penEnd(): void
  unlock(): void
}

const drop = () => {}
export const soundPlayer: SoundPlayer = { play: drop, penStart: drop, penMove: drop, penEnd: drop, unlock: drop }

export function turnSound(options: Omit<CueOptions, 'at'> = {}): void {
  soundPlayer.play('turn', options)
  if (options.cancel) return
  soundPlayer.play('ring', { at: 0.03 })
  if (hapticsAllowed({ flag: readFlag(), mobile: soundFormAllowed(), prefs: soundSettingsStore.getState() }))
    hapticFeedback.tick()
}
