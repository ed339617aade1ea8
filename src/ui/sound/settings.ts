// What this device allows of sounds and vibration.
import { createStore } from 'zustand/vanilla'
import { bridgeKind, isPhoneApp } from '../../bridge/current.ts'
import type { Book3dFlag } from '../../core/book3d/decide.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { readFlag } from '../../store/device/book3d-flag.ts'
import { storedText, storeText } from '../../store/device/device-choice.ts'
import { storeHook } from '../state/store-hook.ts'

export interface SoundSettings {
  readonly on: boolean
  readonly turn: boolean
  readonly book: boolean
  readonly pen: boolean
  /** Soft, normal or loud. */
  readonly level: 0 | 1 | 2
  readonly inSilent: boolean
  readonly haptic: boolean
}

export const SOUND_DEFAULTS: SoundSettings = {
  on: true,
  turn: true,
  book: true,
  pen: false,
  level: 1,
  inSilent: false,
  haptic: true,
}

/**
 * The `Record` type demands a key for each setting, and `setSoundSettings` walks this table to
 * store them, so a new setting needs its entry here.
 */
export const SOUND_KEYS: Readonly<Record<keyof SoundSettings, string>> = {
  on: 'quillmoor:sound.on',
  turn: 'quillmoor:sound.turn',
  book: 'quillmoor:sound.book',
  pen: 'quillmoor:sound.pen',
  level: 'quillmoor:sound.level',
  inSilent: 'quillmoor:sound.inSilent',
  haptic: 'quillmoor:haptic.on',
}

export function loadSoundSettings(): SoundSettings {
  const flag = (name: Exclude<keyof SoundSettings, 'level'>) => {
    const text = storedText(SOUND_KEYS[name])
    // '1' is on and '0' is off; anything else, also a missing value, takes the default. With
    // nothing stored, `turn` is true and `pen` false.
    return text === '1' || (text !== '0' && SOUND_DEFAULTS[name])
  }
  // Compared as text, because `Number('')` would turn an empty value into the valid level 0.
  const level = ([0, 1, 2] as const).find((known) => String(known) === storedText(SOUND_KEYS.level))
  return {
    on: flag('on'),
    turn: flag('turn'),
    book: flag('book'),
    pen: flag('pen'),
    level: level ?? SOUND_DEFAULTS.level,
    inSilent: flag('inSilent'),
    haptic: flag('haptic'),
  }
}

/**
 * Storage is read once, when the store is created; a later change made directly in storage does
 * not reach it.
 */
export const soundSettingsStore = createStore<SoundSettings>(loadSoundSettings)
export const useSoundSettings = storeHook(soundSettingsStore)

export function setSoundSettings(patch: Partial<SoundSettings>): void {
  const names = Object.keys(patch)
  if (names.includes('haptic')) usageSettingChanged('haptic')
  // However many sound settings a patch holds, they count as one change; a patch with `haptic` and
  // `level` reports both names.
  if (names.some((name) => name !== 'haptic')) usageSettingChanged('sound')
  soundSettingsStore.setState(patch)
  const settings = soundSettingsStore.getState()
  // Writes all settings from the merged state, not just the patched ones. `Number` turns true into
  // '1' and leaves level 2 as '2', the forms that `loadSoundSettings` understands.
  for (const [name, key] of Object.entries(SOUND_KEYS))
    storeText(key, String(Number(settings[name as keyof SoundSettings])))
}

/** Only the phone app vibrates, and a touch browser in which the 3D book is forced. */
export function soundFormAllowed(): boolean {
  // Where there is no document, the next line would throw.
  if (typeof document === 'undefined') return false
  const { device } = document.documentElement.dataset
  if ((device !== 'phone' && device !== 'tablet') || bridgeKind() === 'desktop') return false
  return isPhoneApp() || readFlag() === 'on'
}

/**
 * 'auto' passes here, but in a touch browser `soundFormAllowed` has already asked for 'on'.
 */
export const hapticsAllowed = (gate: { flag: Book3dFlag; mobile: boolean; prefs: SoundSettings }): boolean =>
  gate.flag !== 'off' && gate.mobile && gate.prefs.haptic
