// The place of the phone's bars, as it was chosen on this device.
import { PHONE_BAR_PLACEMENTS, type PhoneBarPlacement } from '../../core/touch/bar-placement.ts'
import { usageSettingChanged } from '../../core/usage/usage.ts'
import { deviceChoice } from '../../store/device/device-choice.ts'

export const toolBarPlace = deviceChoice<PhoneBarPlacement>('quillmoor:phoneBars', {
  read: (text) => PHONE_BAR_PLACEMENTS.find((place) => place === text) ?? 'default',
  write: (place) => (place === 'default' ? null : place),
})

export const useToolBarPlace = toolBarPlace.use

export function setToolBarPlace(place: PhoneBarPlacement): void {
  usageSettingChanged('phone_bar')
  toolBarPlace.set(place)
}
