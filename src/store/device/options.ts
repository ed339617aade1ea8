// Switches of this device that the settings offer and the pages follow.
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { setSharedStore } from '../shared/view-state.ts'
import { deviceChoice } from './device-choice.ts'

const offUnlessChosen = (key: string) =>
  deviceChoice<boolean>(key, { read: (text) => text === '1', write: (on) => (on ? '1' : null) })

/** `off` is the text that is stored for it. */
export const onUnlessRefused = (key: string, off: string) =>
  deviceChoice<boolean>(key, { read: (text) => text !== off, write: (on) => (on ? null : off) })

/** Changes a choice of the settings, and counts that it was changed. */
export const countedSetter =
  (setting: string, choice: { set(on: boolean): void }) =>
  (on: boolean): void => {
    usageSettingChanged(setting)
    choice.set(on)
  }

/** Monthly pages show where a few days of leave make a long weekend. */
const bridgeHolidays = offUnlessChosen('quillmoor:bridgeHolidays')
/** A window whose address says "1" or "0" keeps to that, whatever is chosen. */
const namedBridgeHolidays =
  typeof location === 'undefined' ? null : new URLSearchParams(location.search).get('bridgeHolidays')
const bridgeHolidaysHere = (chosen: boolean) => namedBridgeHolidays === '1' || (namedBridgeHolidays !== '0' && chosen)
export const bridgeHolidaysOn = (): boolean => bridgeHolidaysHere(bridgeHolidays.get())
export const useBridgeHolidays = (): boolean => bridgeHolidaysHere(bridgeHolidays.use())
export const setBridgeHolidays = bridgeHolidays.set

/** Whether to ask before a page moves to another day. */
const redate = onUnlessRefused('askBeforeRedate', 'false')
export const askBeforeRedate = redate.get
export const useAskBeforeRedate = redate.use
export const setAskBeforeRedate = countedSetter('ask_redate', redate)

/** Whether to ask before weekdays lose their pages. */
const weekend = onUnlessRefused('askBeforeWeekend', 'false')
export const askBeforeWeekend = weekend.get
export const useAskBeforeWeekend = weekend.use
export const setAskBeforeWeekend = countedSetter('ask_weekend', weekend)

/** Two days side by side are wanted. The host learns of it through the shared state. */
const deskSpread = offUnlessChosen('quillmoor:deskSpread')
export const readDeskSpread = deskSpread.get
export const useDeskSpread = deskSpread.use

export function setDeskSpread(on: boolean): void {
  deskSpread.set(on)
  setSharedStore({ spreadOn: on })
}
