/*
 * Runs `turnSound` under different devices, flags and settings and counts the haptic ticks, then
 * checks how stored settings are read back.
 */
import { expect, test, vi } from 'vitest'
import { BOOK3D_KEY } from '../../store/device/book3d-flag.ts'
import { hapticFeedback } from '../input/haptics.ts'
import { turnSound } from './player.ts'
import { loadSoundSettings, setSoundSettings, SOUND_DEFAULTS, SOUND_KEYS } from './settings.ts'

const turns: [name: string, device: string, flag: string, haptic: boolean, cancel: boolean, ticks: number][] = [
  ['a finished turn ticks once', 'phone', 'on', true, false, 1],
  ['a page that falls back does not', 'phone', 'on', true, true, 0],
  ['nor with the switch off', 'tablet', 'on', false, false, 0],
  ['nor in a plain browser', 'phone', 'auto', true, false, 0],
  ['nor on the desktop', 'desktop', 'on', true, false, 0],
]
test.each(turns)('%s', (_, device, flag, haptic, cancel, ticks) => {
  // The reset drops the calls of the row before, so that the count starts at zero.
  const tick = vi.spyOn(hapticFeedback, 'tick').mockReset()
  document.documentElement.dataset.device = device
  localStorage.setItem(BOOK3D_KEY, flag)
  setSoundSettings({ haptic })
  turnSound({ cancel })
  // Removed before the assertion, so a failing row leaves no flag behind.
  localStorage.removeItem(BOOK3D_KEY)
  expect(tick).toHaveBeenCalledTimes(ticks)
})

test('settings are kept, and what is not understood reads as the default', () => {
  setSoundSettings({ haptic: false })
  // The level must be 0 to 2 and a switch '0' or '1', so '3' reads as 1 and 'true' as false.
  localStorage.setItem(SOUND_KEYS.level, '3')
  localStorage.setItem(SOUND_KEYS.pen, 'true')
  expect(loadSoundSettings()).toEqual({ ...SOUND_DEFAULTS, haptic: false })
})
