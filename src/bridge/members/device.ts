// What only a phone or a tablet tells and takes: its back button, its soft keyboard and the bars of its system. Their host lives in
// the view, so functions may be handed over.
import { isRecord } from '../../core/base/json.ts'
import type { Rect } from '../../core/base/rect.ts'
import { oneOf } from '../checks.ts'
import { call, event, type Listen, mayBeAbsent, type RulesOf, send, type Unsubscribe } from '../rule.ts'

export interface AppService {
  /** The newest handler is asked first; one that answers true has taken the press. */
  onBack(handler: () => boolean): Unsubscribe
  readonly onPause: Listen<[]>
  readonly onResume: Listen<[]>
  /** Whether the view wants the next back press. */
  setBackEnabled?(enabled: boolean): void
}

export interface KeyboardChange {
  readonly visible: boolean
  readonly height: number
  /** The step of the change, such as "will" or "did". */
  readonly phase?: string
  /** An input method shows, though it may cover nothing. */
  readonly shown?: boolean
  readonly hardKeyboard?: boolean
}

export interface KeyboardService {
  readonly onChange: Listen<[change: KeyboardChange]>
  show(): void
  hide(): void
}

export interface SystemAppearance {
  readonly dark: boolean
  readonly fontScale: number
}

export interface SystemService {
  /** Something is drawn that may take the place of the splash screen. */
  ready?(): void
  appearance(): Promise<SystemAppearance>
  readonly onAppearanceChange: Listen<[appearance: SystemAppearance]>
  setAppearance(mode: 'system' | 'light' | 'dark'): void
  /** The tone of the icons in the system's bars. */
  setBarStyle(icons: 'light' | 'dark'): void
  statusBar?(shown: boolean): void
  /** Where the system's edge gestures must not act, in whole pixels. */
  gestureExclusion?(rects: readonly Rect[]): void
}

export interface NetworkChange {
  readonly connected: boolean
  readonly type: string
}

export interface NetworkService {
  readonly onChange: Listen<[change: NetworkChange]>
}

export interface AccessibilityService {
  screenReader(): Promise<boolean>
}

/** What the device remembers of its first run and its tour. */
export interface DeviceFlagsService {
  /** Those of the keys that are stored. */
  read(keys: readonly string[]): Promise<Record<string, unknown>>
  /** A key without a value is removed. */
  write(patch: Readonly<Record<string, unknown>>): Promise<void>
}

const isSwitch = (given: unknown) => typeof given === 'boolean'

export const appRules: RulesOf<AppService> = {
  onBack: event('main'),
  onPause: event('main'),
  onResume: event('main'),
  setBackEnabled: mayBeAbsent(send(['main'], [isSwitch])),
}

export const keyboardRules: RulesOf<KeyboardService> = {
  onChange: event('main'),
  show: send(['main']),
  hide: send(['main']),
}

export const systemRules: RulesOf<SystemService> = {
  ready: mayBeAbsent(send(['main'])),
  appearance: call(['main'], [], undefined, { fails: true }),
  onAppearanceChange: event('main'),
  setAppearance: send(['main'], [oneOf('system', 'light', 'dark')]),
  setBarStyle: send(['main'], [oneOf('light', 'dark')]),
  statusBar: mayBeAbsent(send(['main'], [isSwitch])),
  gestureExclusion: mayBeAbsent(send(['main'], [Array.isArray])),
}

export const networkRules: RulesOf<NetworkService> = {
  onChange: event('main'),
}

export const accessibilityRules: RulesOf<AccessibilityService> = {
  screenReader: call(['main'], [], false),
}

export const deviceFlagsRules: RulesOf<DeviceFlagsService> = {
  read: call(['main'], [Array.isArray], {}),
  write: call(['main'], [isRecord], undefined),
}
